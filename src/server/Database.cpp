#include "server/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdio>
#include <ctime>
#include <filesystem>
#include <iterator>
#include <stdexcept>
#include <utility>

#include "engine/core/Log.h"

namespace fs = std::filesystem;

// How the file has grown. A new step goes to the end, for files that have the others already.
static const char* const kSteps[] = {
    "CREATE TABLE IF NOT EXISTS users (id INTEGER PRIMARY KEY, platform TEXT UNIQUE, nickname TEXT, token TEXT,"
    " login INTEGER);"
    "CREATE TABLE IF NOT EXISTS progress (number INTEGER PRIMARY KEY, user INTEGER NOT NULL"
    " REFERENCES users (id) ON DELETE CASCADE, time INTEGER, document TEXT);"
    "CREATE INDEX IF NOT EXISTS progress_user ON progress (user, number);",

    "ALTER TABLE users ADD COLUMN born INTEGER NOT NULL DEFAULT 0;"
    "ALTER TABLE users ADD COLUMN logins INTEGER NOT NULL DEFAULT 0;"
    "ALTER TABLE users ADD COLUMN ranks TEXT NOT NULL DEFAULT '';"
    "CREATE INDEX users_token ON users (token);"
    "ALTER TABLE progress ADD COLUMN login INTEGER NOT NULL DEFAULT 0;"
    // The first hour: runs of timed events are counted from it.
    "CREATE TABLE server (born INTEGER NOT NULL);"
    "INSERT INTO server VALUES (strftime('%s', 'now') / 3600 * 3600);"
    // What a player has received once and for all: mails and gift codes.
    "CREATE TABLE received (user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, code TEXT NOT NULL,"
    " time INTEGER NOT NULL, PRIMARY KEY (user, code)) WITHOUT ROWID;"
    "CREATE TABLE offers (code TEXT PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " document TEXT NOT NULL);"
    "CREATE TABLE purchases (number TEXT PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " product TEXT NOT NULL, time INTEGER NOT NULL);"
    "CREATE TABLE questions (id INTEGER PRIMARY KEY AUTOINCREMENT,"
    " user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, question TEXT NOT NULL, contact TEXT NOT NULL,"
    " pictures TEXT NOT NULL, time INTEGER NOT NULL, reply TEXT NOT NULL DEFAULT '',"
    " reply_time INTEGER NOT NULL DEFAULT 0, is_read INTEGER NOT NULL DEFAULT 0);"
    "CREATE TABLE pictures (name TEXT PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " time INTEGER NOT NULL, bytes BLOB NOT NULL);"
    "CREATE TABLE teams (id INTEGER PRIMARY KEY AUTOINCREMENT, event INTEGER NOT NULL, start INTEGER NOT NULL,"
    " grade INTEGER NOT NULL);"
    "CREATE TABLE members (team INTEGER NOT NULL REFERENCES teams (id) ON DELETE CASCADE,"
    " user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, points INTEGER NOT NULL, PRIMARY KEY (team, user))"
    " WITHOUT ROWID;",

    // The number of the newest player: those of ended accounts are never given again.
    "ALTER TABLE server ADD COLUMN players INTEGER NOT NULL DEFAULT 100000;"
    "UPDATE server SET players = max(players, (SELECT ifnull(max(id), 0) FROM users));"
    // A player may be signed in on several devices.
    "CREATE TABLE sign_ins (token TEXT PRIMARY KEY, user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE,"
    " number INTEGER NOT NULL, time INTEGER NOT NULL) WITHOUT ROWID;"
    "CREATE INDEX sign_ins_user ON sign_ins (user, number);"
    "INSERT OR IGNORE INTO sign_ins SELECT token, id, logins, login FROM users WHERE token != '';"
    "DROP INDEX users_token;"
    "ALTER TABLE users DROP COLUMN token;"
    "ALTER TABLE users DROP COLUMN login;"
    // An order outlives the account that it was for, so that it is never granted again.
    "CREATE TABLE orders (number TEXT PRIMARY KEY, user INTEGER REFERENCES users (id) ON DELETE SET NULL,"
    " product TEXT NOT NULL, time INTEGER NOT NULL);"
    "CREATE INDEX orders_user ON orders (user);"
    "INSERT INTO orders SELECT number, user, product, time FROM purchases;"
    "DROP TABLE purchases;"
    // Documents are long: which of them are kept is found without reading any.
    "DROP INDEX progress_user;"
    "CREATE INDEX progress_user ON progress (user, login, number);"
    // What the rankings compare, in their order
    "CREATE TABLE places (user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, type INTEGER NOT NULL,"
    " value INTEGER NOT NULL, PRIMARY KEY (user, type)) WITHOUT ROWID;"
    "CREATE INDEX places_value ON places (type, value DESC, user);"
    "INSERT INTO places SELECT id, column1, ifnull(json_extract(ranks, '$.' || column2), 0) FROM users, (VALUES"
    " (0, 'player_level'), (1, 'role_level'), (2, 'zoom_level'), (3, 'zoom_qxd_num'), (4, 'handbook_num'),"
    " (5, 'head_num'), (6, 'headk_num'), (7, 'minigame_star_num'), (8, 'fairytown_build_num'), (9, 'role_dress_num'),"
    " (10, 'pet_num')) WHERE ranks != '';"
    "CREATE INDEX members_user ON members (user);"
    "CREATE INDEX teams_run ON teams (event, start, grade);",

    // What an order was for: whoever has lost it gets it again.
    "ALTER TABLE orders ADD COLUMN goods TEXT NOT NULL DEFAULT '';"
    "ALTER TABLE orders ADD COLUMN data TEXT NOT NULL DEFAULT '';"
    // The account with which a player has gone on, and the digest of the word with which they claim what they left behind.
    "ALTER TABLE users ADD COLUMN heir INTEGER REFERENCES users (id) ON DELETE SET NULL;"
    "ALTER TABLE users ADD COLUMN claim TEXT NOT NULL DEFAULT '';"
    "CREATE INDEX users_heir ON users (heir);"
    "CREATE INDEX users_claim ON users (claim) WHERE claim != '';",

    // Documents are packed. This is their size before, and the release of the game that has saved them.
    "ALTER TABLE progress ADD COLUMN size INTEGER NOT NULL DEFAULT 0;"
    "ALTER TABLE progress ADD COLUMN release INTEGER NOT NULL DEFAULT 0;",

    // What is told of a progress without a look into it: the last one of each sign-in. Its device may not have heard that it
    // arrived.
    "CREATE TABLE saves (user INTEGER NOT NULL REFERENCES users (id) ON DELETE CASCADE, login INTEGER NOT NULL,"
    " number INTEGER NOT NULL, digest TEXT NOT NULL, time INTEGER NOT NULL, played INTEGER NOT NULL,"
    " PRIMARY KEY (user, login)) WITHOUT ROWID;",

    // What is a player's is found without a look at what is others'.
    "CREATE INDEX pictures_user ON pictures (user);"
    "CREATE INDEX questions_user ON questions (user);"
    "CREATE INDEX offers_user ON offers (user);"
    // When somebody began to play, perhaps as a guest on the same device. Who is younger than a run has other teams.
    "ALTER TABLE users ADD COLUMN since INTEGER NOT NULL DEFAULT 0;"
    "UPDATE users SET since = born;"
    "ALTER TABLE teams ADD COLUMN young INTEGER NOT NULL DEFAULT 0;"
    // On which players have been here: a clock that is behind is known by them.
    "CREATE TABLE days (day INTEGER PRIMARY KEY);"
    "INSERT INTO days SELECT time / 86400 FROM sign_ins UNION SELECT time / 86400 FROM progress WHERE time > 0;",

    // For which story an order is: its name. Older games don't tell, and mean the account's own.
    "ALTER TABLE orders ADD COLUMN story TEXT NOT NULL DEFAULT '';",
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
    if (!isInGame)
        Do("PRAGMA journal_mode = WAL");
    else if (!file.empty())
        TurnFromWal();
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

// Beside a WAL lies an index that is mapped into memory: where a full disk has no room for its pages, touching them ends the
// program. Who has the file alone needs none, and can turn one that an older game has left. As long as such a game still has
// it, it stays as it is.
void Database::TurnFromWal() {
    sqlite3_exec(m_file, "PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr);
    Query shared(*this, "PRAGMA locking_mode = NORMAL");
    if (!shared.Next() || shared.Text(0) != "normal")
        throw std::runtime_error("its journal can't be brought home");
    // A journal that is gone must not come back with a loss of power: it would undo what was confirmed.
    Do("PRAGMA synchronous = EXTRA");
}

void Database::Begin() {
    Do("PRAGMA foreign_keys = ON");
    Upgrade();
}

// Whoever has a file alone lays nothing beside it to read it.
void Database::OpenCopy(const std::string& file) {
    if (sqlite3_open(":memory:", &m_file) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(m_file));
    sqlite3* stored = nullptr;
    sqlite3_open_v2(file.c_str(), &stored, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_exec(stored, "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);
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
    sqlite3* damaged = nullptr;
    sqlite3_open(file.c_str(), &damaged);
    int result = sqlite3_exec(damaged, "SELECT * FROM sqlite_schema", nullptr, nullptr, nullptr);
    sqlite3_close(damaged);
    if (result != SQLITE_NOTADB && result != SQLITE_CORRUPT)
        return false;
    std::string aside = file + ".damaged-" + std::to_string(std::time(nullptr));
    LogWarn("%s is damaged; it is kept as %s", file.c_str(), aside.c_str());
    std::rename((file + "-wal").c_str(), (aside + "-wal").c_str());
    return std::rename(file.c_str(), aside.c_str()) == 0;
}

size_t Database::Version() {
    Query version(*this, "PRAGMA user_version");
    return version.Next() ? size_t(version.Number(0)) : 0;
}

void Database::Upgrade() {
    Transaction([this] {
        for (size_t step = Version(); step < std::size(kSteps); ++step)
            Do((kSteps[step] + ("PRAGMA user_version = " + std::to_string(step + 1))).c_str());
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
