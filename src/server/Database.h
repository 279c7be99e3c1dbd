#pragma once

#include <sys/types.h>

#include <array>
#include <condition_variable>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <utility>
#include <vector>

struct sqlite3;
struct sqlite3_stmt;

// False also when there is no such file.
bool HasBytes(const std::string& file);

// The server's one file. Whatever goes wrong with it throws.
class Database {
public:
    Database() = default;
    Database(const Database&) = delete;
    ~Database();
    // An empty name keeps all in memory. What a game has for itself is kept so that a full disk never ends it.
    void Open(const std::string& file, bool isInGame = false);
    // The same for a disk that takes nothing more: all is in memory, beginning with what the file holds.
    void OpenCopy(const std::string& file);
    // As it is: nothing is made or upgraded.
    void OpenToRead(const std::string& file);
    // Where a file lies, or would lie, to which a link may lead. Its journal is there, too.
    static std::string PlaceOf(const std::string& file);
    // What lies in the journal beside a file that nobody has open goes into the file, and the journal with it.
    static void BringHome(const std::string& file);
    // Puts a file aside that is damaged or too old, so that a new one can be begun. False when the trouble is another one.
    static bool SetAside(const std::string& file);
    // The whole work or, when it throws, nothing of it. One works at a time. It is on the disk when this returns; those
    // who waited meanwhile are written together.
    void Transaction(const std::function<void()>& work);
    // For work that changes nothing: it waits for nobody.
    void Look(const std::function<void(Database&)>& work);

private:
    friend class Query;
    struct Job {
        const std::function<void()>& work;
        std::exception_ptr trouble = nullptr;
        bool done = false;
    };
    void Begin();
    void LeaveJournal(bool leaves);
    void Do(const char* sql);
    using Neighbours = std::array<std::pair<dev_t, ino_t>, 2>;
    static Neighbours NeighboursOf(const std::string& file);
    bool HasMoved();
    void LeavePlace();
    void CheckPlace();
    void DoAll(const std::vector<Job*>& jobs);
    void DoOne(Job& job);
    size_t Version();
    bool IsTooOld();
    void Upgrade();
    std::unique_ptr<Database> TakeReader();

    sqlite3* m_file = nullptr;
    std::mutex m_mutex;
    std::condition_variable m_written;
    bool m_works = false;
    std::vector<Job*> m_waiting;
    std::string m_name;  // of the file; none when all is in memory
    std::optional<Neighbours> m_neighbours;  // they lie there as long as it is open, except in a game
    std::vector<std::unique_ptr<Database>> m_readers;  // that nobody uses now
};

// A value that isn't text.
struct Bytes {
    const std::string& value;
};

// One statement inside a transaction. Its values are bound in order, never part of the statement's text.
class Query {
public:
    template <class... Values>
    Query(Database& database, const char* sql, const Values&... values) : m_database(database) {
        Prepare(sql);
        int place = 0;
        (Bind(++place, values), ...);
    }
    Query(const Query&) = delete;
    ~Query();
    // Steps to the first row, then to the next one.
    bool Next();
    // Gives the number of rows that it changed.
    int Run();
    int64_t Number(int column) const;
    std::string Text(int column) const;

private:
    void Prepare(const char* sql);
    void Bind(int place, int value) { Bind(place, int64_t(value)); }
    void Bind(int place, int64_t value);
    void Bind(int place, const std::string& value);
    void Bind(int place, const Bytes& bytes);

    Database& m_database;
    sqlite3_stmt* m_statement = nullptr;
};
