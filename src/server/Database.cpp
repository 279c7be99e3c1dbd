#include "server/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

// How the file has grown, from the first one that anybody had. A new step goes to the end, for files that have the others already,
// and only adds: a server that is set back goes on with the file.
constexpr size_t kFirstVersion = 8;
static const char* const kSteps[] = {
    // A player, the account with which they have gone on, and the digest of the word with which they claim what they left behind. They
    // may have begun to play before they were `born`, as a guest on the same device: who is younger than a run has other teams.
    "CREATE TABLE users (id INTEGER PRIMARY KEY, platform TEXT UNIQUE, nickname TEXT, born INTEGER NOT NULL DEFAULT 0,"
    " logins INTEGER NOT NULL DEFAULT 0, ranks TEXT NOT NULL DEFAULT '',"
    " heir INTEGER REFERENCES users (id) ON DELETE SET NULL, claim TEXT NOT NULL DEFAULT '',"
    " since INTEGER NOT NULL DEFAULT 0);"
    "CREATE INDEX users_heir ON users (heir);"
    "CREATE INDEX users_claim ON users (claim) WHERE claim != '';"
    // They may be signed in on several devices.
    "CREATE TABLE sign_ins (token TEXT PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " number INTEGER NOT NULL, time INTEGER NOT NULL) WITHOUT ROWID;"
    "CREATE INDEX sign_ins_user ON sign_ins (user, number);"
    // Documents are packed; `size` is theirs before. They are long: which of them are kept is found without reading any.
    "CREATE TABLE progress (number INTEGER PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " time INTEGER, document TEXT, login INTEGER NOT NULL DEFAULT 0, size INTEGER NOT NULL DEFAULT 0,"
    " release INTEGER NOT NULL DEFAULT 0);"
    "CREATE INDEX progress_user ON progress (user, login, number);"
    // What is told of a progress without a look into it: the last one of each sign-in. Its device may not have heard that it
    // arrived.
    "CREATE TABLE saves (user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, login INTEGER NOT NULL,"
    " number INTEGER NOT NULL, digest TEXT NOT NULL, time INTEGER NOT NULL, played INTEGER NOT NULL,"
    " PRIMARY KEY (user, login)) WITHOUT ROWID;"
    // The first hour: runs of timed events are counted from it. And the number of the newest player: those of ended accounts are
    // never given again.
    "CREATE TABLE server (born INTEGER NOT NULL, players INTEGER NOT NULL DEFAULT 100000);"
    "INSERT INTO server (born) VALUES (strftime('%s', 'now') / 3600 * 3600);"
    // On which players have been here: a clock that is behind is known by them.
    "CREATE TABLE days (day INTEGER PRIMARY KEY);"
    // What a player has received once and for all: mails and gift codes.
    "CREATE TABLE received (user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, code TEXT NOT NULL,"
    " time INTEGER NOT NULL, PRIMARY KEY (user, code)) WITHOUT ROWID;"
    "CREATE TABLE offers (code TEXT PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " document TEXT NOT NULL);"
    "CREATE INDEX offers_user ON offers (user);"
    // An order outlives the account that it was for, so that it is never granted again. Whoever has lost what it was for gets that
    // again, in the story that it was for.
    "CREATE TABLE orders (number TEXT PRIMARY KEY, user INTEGER REFERENCES users (id) ON DELETE SET NULL,"
    " product TEXT NOT NULL, time INTEGER NOT NULL, goods TEXT NOT NULL DEFAULT '', data TEXT NOT NULL DEFAULT '',"
    " story TEXT NOT NULL DEFAULT '');"
    "CREATE INDEX orders_user ON orders (user);"
    "CREATE TABLE questions (id INTEGER PRIMARY KEY AUTOINCREMENT,"
    " user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, question TEXT NOT NULL, contact TEXT NOT NULL,"
    " pictures TEXT NOT NULL, time INTEGER NOT NULL, reply TEXT NOT NULL DEFAULT '',"
    " reply_time INTEGER NOT NULL DEFAULT 0, is_read INTEGER NOT NULL DEFAULT 0);"
    "CREATE INDEX questions_user ON questions (user);"
    "CREATE TABLE pictures (name TEXT PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " time INTEGER NOT NULL, bytes BLOB NOT NULL);"
    "CREATE INDEX pictures_user ON pictures (user);"
    "CREATE TABLE teams (id INTEGER PRIMARY KEY AUTOINCREMENT, event INTEGER NOT NULL, start INTEGER NOT NULL,"
    " grade INTEGER NOT NULL, young INTEGER NOT NULL DEFAULT 0);"
    "CREATE INDEX teams_run ON teams (event, start, grade);"
    "CREATE TABLE members (team INTEGER NOT NULL REFERENCES teams (id) ON DELETE CASCADE,"
    " user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, points INTEGER NOT NULL, PRIMARY KEY (team, user))"
    " WITHOUT ROWID;"
    "CREATE INDEX members_user ON members (user);"
    // What the rankings compare, in their order
    "CREATE TABLE places (user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, type INTEGER NOT NULL,"
    " value INTEGER NOT NULL, PRIMARY KEY (user, type)) WITHOUT ROWID;"
    "CREATE INDEX places_value ON places (type, value DESC, user);",
};

// Whoever closes last brings home what has been written, and a reader can't.
Database::~Database() {
    m_readers.clear();
    if (m_neighbours && HasMoved())
        LeavePlace();
    sqlite3_close(m_file);
}

void Database::Do(const char* sql) {
    if (sqlite3_exec(m_file, sql, nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(m_file));
}

// Players' questions stand there. What is laid beside the file gets its rights.
static void CloseToOthers(const std::string& file) {
    constexpr mode_t kOwner = S_IRUSR | S_IWUSR;
    int made = file.empty() ? -1 : open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, kOwner);
    if (made < 0)
        return;
    fchmod(made, kOwner);
    close(made);
}

// A file's journal and the index of that: programs that don't share the index write over each other.
Database::Neighbours Database::NeighboursOf(const std::string& file) {
    auto find = [&](const char* end) {
        struct stat found{};
        stat((file + end).c_str(), &found);
        return std::pair(found.st_dev, found.st_ino);
    };
    return {find("-wal"), find("-shm")};
}

std::string Database::PlaceOf(const std::string& file) {
    fs::path place = fs::weakly_canonical(fs::absolute(file));
    while (fs::is_symlink(place))  // what it leads to is missing
        place = fs::weakly_canonical(place.parent_path() / fs::read_symlink(place));
    return place;
}

bool Database::HasMoved() {
    int hasMoved = 0;
    sqlite3_file_control(m_file, "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved;
}

bool HasBytes(const std::string& file) {
    struct stat found{};
    stat(file.c_str(), &found);
    return found.st_size > 0;
}

// SQLite brings home no journal of a file that was moved, and would mix it into another one that lies there now.
void Database::LeavePlace() {
    const bool isHome = sqlite3_wal_checkpoint_v2(m_file, nullptr, SQLITE_CHECKPOINT_FULL, nullptr, nullptr) == SQLITE_OK;
    if (isHome && HasBytes(m_name) && NeighboursOf(m_name) == m_neighbours)
        for (const char* end : {"-wal", "-shm"})
            std::remove((m_name + end).c_str());
}

// SQLite would begin a new file, and clear the journal of the one that is gone, which may only have been moved. Whoever only
// reads clears it, too.
static void CheckIsThere(const std::string& name) {
    if (name.empty() || HasBytes(name))
        return;
    const std::string file = Database::PlaceOf(name);
    if (access((file + ".new").c_str(), F_OK) == 0)
        throw std::runtime_error("a backup was only half brought back. Restore it once more");
    if (HasBytes(file + "-wal"))
        throw std::runtime_error("it was deleted or moved, and its journal is still there. Move it back, or restore a backup");
}

constexpr int kPatience = 2000;  // milliseconds, when another program writes

void Database::Open(const std::string& file, bool isInGame) {
    if (!isInGame)
        CheckIsThere(file);
    CloseToOthers(file);
    if (sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &m_file) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(m_file));
    if (sqlite3_db_readonly(m_file, "main") == 1)
        throw std::runtime_error("nothing can be written there");
    sqlite3_busy_timeout(m_file, kPatience);
    LeaveJournal(true);
    // Beside a WAL lies an index that is mapped into memory: where a full disk has no room for its pages, touching them ends the
    // program. A game has a journal that comes and goes, and must not come back with a loss of power: it would undo what was
    // confirmed.
    Do(isInGame ? "PRAGMA synchronous = EXTRA" : "PRAGMA journal_mode = WAL");
    Begin();
    if (isInGame)  // a disk that takes nothing more shows now, and not only when the player signs in
        Do(("PRAGMA user_version = " + std::to_string(Version())).c_str());
    LeaveJournal(false);
    m_name = file;
    if (!isInGame && !file.empty())
        m_neighbours = NeighboursOf(file);
}

// A file that can't be used may be half a copy: closing it would mix the whole one's journal into it.
void Database::LeaveJournal(bool leaves) { sqlite3_db_config(m_file, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, int(leaves), nullptr); }

void Database::Begin() {
    Do("PRAGMA foreign_keys = ON");
    Upgrade();
}

void Database::OpenCopy(const std::string& file) {
    if (sqlite3_open(":memory:", &m_file) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(m_file));
    sqlite3* stored = nullptr;
    sqlite3_open_v2(file.c_str(), &stored, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_backup* copying = sqlite3_backup_init(m_file, "main", stored, "main");
    const int result = copying ? sqlite3_backup_step(copying, -1) : SQLITE_ERROR;
    sqlite3_backup_finish(copying);
    sqlite3_close(stored);
    if (result != SQLITE_DONE)
        LogWarn("%s can't be read: %s", file.c_str(), sqlite3_errstr(result));
    Begin();
}

void Database::OpenToRead(const std::string& file) {
    CheckIsThere(file);
    if (sqlite3_open_v2(file.c_str(), &m_file, SQLITE_OPEN_READONLY, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(m_file));
    sqlite3_busy_timeout(m_file, kPatience);
}

void Database::BringHome(const std::string& file) {
    Database database;
    if (sqlite3_open_v2(file.c_str(), &database.m_file, SQLITE_OPEN_READWRITE, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(database.m_file));
    database.Do("PRAGMA journal_mode = DELETE");
}

bool Database::SetAside(const std::string& file) {
    {
        Database found;
        sqlite3_open(file.c_str(), &found.m_file);
        const int result = sqlite3_exec(found.m_file, "SELECT * FROM sqlite_schema", nullptr, nullptr, nullptr);
        if (result == SQLITE_OK ? !found.IsTooOld() : result != SQLITE_NOTADB && result != SQLITE_CORRUPT)
            return false;
    }
    const std::string aside = file + ".aside-" + std::to_string(std::time(nullptr));
    LogWarn("%s can't be used; it is kept as %s", file.c_str(), aside.c_str());
    return std::rename(file.c_str(), aside.c_str()) == 0;
}

size_t Database::Version() {
    Query version(*this, "PRAGMA user_version");
    return version.Next() ? size_t(version.Number(0)) : 0;
}

bool Database::IsTooOld() { return Version() < kFirstVersion && Query(*this, "SELECT * FROM sqlite_schema").Next(); }

void Database::Upgrade() {
    Transaction([this] {
        if (IsTooOld())
            throw std::runtime_error("it was made before the first release, and nobody can read it any more");
        for (size_t next = std::max(Version() + 1, kFirstVersion); next < kFirstVersion + std::size(kSteps); ++next)
            Do((kSteps[next - kFirstVersion] + ("PRAGMA user_version = " + std::to_string(next))).c_str());
    });
}

void Database::Transaction(const std::function<void()>& work) {
    Job own{work};
    std::unique_lock lock(m_mutex);
    m_waiting.push_back(&own);
    m_written.wait(lock, [&] { return own.done || !m_works; });
    if (!own.done) {
        std::vector<Job*> jobs = std::exchange(m_waiting, {});
        m_works = true;
        lock.unlock();
        DoAll(jobs);
        lock.lock();
        m_works = false;
        for (Job* job : jobs)
            job->done = true;
        m_written.notify_all();
    }
    if (own.trouble)
        std::rethrow_exception(own.trouble);
}

void Database::Look(const std::function<void(Database&)>& work) {
    if (m_name.empty())
        return Transaction([&] { work(*this); });
    struct Loan {
        Database& owner;
        std::unique_ptr<Database> reader;
        ~Loan() {
            std::lock_guard lock(owner.m_mutex);
            owner.m_readers.push_back(std::move(reader));
        }
    } loan{*this, TakeReader()};
    work(*loan.reader);
}

// There are as many as look at once.
std::unique_ptr<Database> Database::TakeReader() {
    if (std::lock_guard lock(m_mutex); !m_readers.empty()) {
        std::unique_ptr<Database> reader = std::move(m_readers.back());
        m_readers.pop_back();
        return reader;
    }
    auto reader = std::make_unique<Database>();
    reader->OpenToRead(m_name);
    return reader;
}

// What is written to a file that has lost its name is gone with the program.
void Database::CheckPlace() {
    if (HasMoved() || (m_neighbours && NeighboursOf(m_name) != m_neighbours))
        throw std::runtime_error("the database was deleted or moved: a backup still saves all of it as long as nobody stops the server");
}

void Database::DoAll(const std::vector<Job*>& jobs) {
    try {
        CheckPlace();
        Do("BEGIN IMMEDIATE");
        for (Job* job : jobs)
            DoOne(*job);
        Do("COMMIT");
    } catch (...) {
        sqlite3_exec(m_file, "ROLLBACK", nullptr, nullptr, nullptr);
        for (Job* job : jobs)
            job->trouble = std::current_exception();
    }
}

void Database::DoOne(Job& job) {
    Do("SAVEPOINT job");
    try {
        job.work();
    } catch (...) {
        job.trouble = std::current_exception();
        if (sqlite3_get_autocommit(m_file))  // a full disk has ended the whole transaction
            throw;
        Do("ROLLBACK TO job");
    }
    Do("RELEASE job");
}

void Query::Prepare(const char* sql) {
    if (sqlite3_prepare_v2(m_database.m_file, sql, -1, &m_statement, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(m_database.m_file));
}

Query::~Query() { sqlite3_finalize(m_statement); }

bool Query::Next() {
    int result = sqlite3_step(m_statement);
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        throw std::runtime_error(sqlite3_errmsg(m_database.m_file));
    return result == SQLITE_ROW;
}

int Query::Run() {
    while (Next()) {
    }
    return sqlite3_changes(m_database.m_file);
}

int64_t Query::Number(int column) const { return sqlite3_column_int64(m_statement, column); }

std::string Query::Text(int column) const {
    auto* bytes = static_cast<const char*>(sqlite3_column_blob(m_statement, column));
    return bytes ? std::string(bytes, size_t(sqlite3_column_bytes(m_statement, column))) : "";
}

void Query::Bind(int place, int64_t value) { sqlite3_bind_int64(m_statement, place, value); }

void Query::Bind(int place, const std::string& value) {
    sqlite3_bind_text(m_statement, place, value.data(), int(value.size()), SQLITE_TRANSIENT);
}

void Query::Bind(int place, const Bytes& bytes) {
    sqlite3_bind_blob(m_statement, place, bytes.value.data(), int(bytes.value.size()), SQLITE_TRANSIENT);
}
