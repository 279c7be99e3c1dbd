#include "server/Accounts.h"

#include <sqlite3.h>

#include <ctime>

#include "engine/data/Digest.h"

constexpr int kKeptDocuments = 5;

// One statement, its values bound in order. Rows are read with Next().
class Query {
public:
    template <class... Values>
    Query(sqlite3* file, const char* sql, const Values&... values) {
        sqlite3_prepare_v2(file, sql, -1, &m_statement, nullptr);
        int place = 0;
        (Bind(++place, values), ...);
    }
    ~Query() { sqlite3_finalize(m_statement); }
    bool Next() { return sqlite3_step(m_statement) == SQLITE_ROW; }
    bool Run() { return sqlite3_step(m_statement) == SQLITE_DONE; }
    int64_t Number(int column) const { return sqlite3_column_int64(m_statement, column); }
    std::string Text(int column) const {
        auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
        return text ? std::string(text, size_t(sqlite3_column_bytes(m_statement, column))) : "";
    }

private:
    void Bind(int place, const std::string& value) {
        sqlite3_bind_text(m_statement, place, value.data(), int(value.size()), SQLITE_TRANSIENT);
    }
    void Bind(int place, int64_t value) { sqlite3_bind_int64(m_statement, place, value); }

    sqlite3_stmt* m_statement = nullptr;
};

struct Accounts::Impl {
    sqlite3* file = nullptr;
    ~Impl() { sqlite3_close(file); }
};

Accounts::Accounts() : m_impl(std::make_unique<Impl>()) {}
Accounts::~Accounts() = default;

bool Accounts::Open(const std::string& path) {
    return sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &m_impl->file) == SQLITE_OK
        && sqlite3_exec(m_impl->file,
                        "PRAGMA journal_mode = WAL; PRAGMA foreign_keys = ON;"
                        "CREATE TABLE IF NOT EXISTS users (id INTEGER PRIMARY KEY, platform TEXT UNIQUE, nickname TEXT,"
                        " token TEXT, login INTEGER);"
                        "CREATE TABLE IF NOT EXISTS progress (number INTEGER PRIMARY KEY, user INTEGER NOT NULL"
                        " REFERENCES users (id) ON DELETE CASCADE, time INTEGER, document TEXT);"
                        "CREATE INDEX IF NOT EXISTS progress_user ON progress (user, number)",
                        nullptr, nullptr, nullptr) == SQLITE_OK;
}

Accounts::User Accounts::SignIn(const std::string& platformId, const std::string& nickname, const std::string& token) {
    std::lock_guard lock(m_mutex);
    // A player number looks like one from the first account on.
    Query(m_impl->file,
          "INSERT INTO users (id, platform, nickname, token, login)"
          " SELECT max(100000, ifnull(max(id), 0)) + 1, ?1, ?2, ?3, ?4 FROM users WHERE true"
          " ON CONFLICT (platform) DO UPDATE SET token = excluded.token, login = excluded.login",
          platformId, nickname, Sha256(token), int64_t(std::time(nullptr)))
        .Run();
    Query user(m_impl->file, "SELECT id, platform, nickname, login FROM users WHERE platform = ?", platformId);
    return user.Next() ? User{int(user.Number(0)), user.Text(1), user.Text(2), user.Number(3)} : User();
}

Accounts::User Accounts::Find(const std::string& token) {
    std::lock_guard lock(m_mutex);
    if (token.empty())
        return {};
    Query user(m_impl->file, "SELECT id, platform, nickname, login FROM users WHERE token = ?", Sha256(token));
    return user.Next() ? User{int(user.Number(0)), user.Text(1), user.Text(2), user.Number(3)} : User();
}

void Accounts::Delete(int user) {
    std::lock_guard lock(m_mutex);
    Query(m_impl->file, "DELETE FROM users WHERE id = ?", int64_t(user)).Run();
}

bool Accounts::SaveProgress(int user, const std::string& document) {
    std::lock_guard lock(m_mutex);
    if (!Query(m_impl->file, "INSERT INTO progress (user, time, document) VALUES (?, ?, ?)", int64_t(user),
               int64_t(std::time(nullptr)), document)
             .Run())
        return false;
    return Query(m_impl->file,
                 "DELETE FROM progress WHERE user = ?1 AND number NOT IN"
                 " (SELECT number FROM progress WHERE user = ?1 ORDER BY number DESC LIMIT ?2)",
                 int64_t(user), int64_t(kKeptDocuments + 1))
        .Run();
}

std::string Accounts::Progress(int user) {
    std::lock_guard lock(m_mutex);
    Query newest(m_impl->file, "SELECT document FROM progress WHERE user = ? ORDER BY number DESC LIMIT 1", int64_t(user));
    return newest.Next() ? newest.Text(0) : "";
}

std::vector<std::string> Accounts::OlderProgress(int user) {
    std::lock_guard lock(m_mutex);
    std::vector<std::string> documents;
    Query older(m_impl->file, "SELECT document FROM progress WHERE user = ? ORDER BY number DESC LIMIT -1 OFFSET 1", int64_t(user));
    while (older.Next())
        documents.push_back(older.Text(0));
    return documents;
}
