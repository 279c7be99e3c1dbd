#include "engine/data/Store.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <future>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <variant>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/data/Journal.h"
#include "engine/data/LongTexts.h"

using Entry = std::variant<int64_t, double, std::string>;
// Keys with what they hold now; none for those that are gone.
using Changes = std::vector<std::pair<std::string, std::optional<Entry>>>;

namespace {
struct StoreState {
    std::string path;
    sqlite3* file = nullptr;
    sqlite3_stmt* put = nullptr;
    sqlite3_stmt* remove = nullptr;
    LongTexts longTexts;
    std::map<std::string, Entry, std::less<>> entries;
    std::set<std::string, std::less<>> changed;
    std::set<std::string, std::less<>> onTheirWay;
    std::shared_future<std::string> written;  // the disk's complaint, if any
    std::future<void> work;                   // ends a little later, when the file is in order again
    int writes = 0;                           // into this journal
    double wroteAt = 0;                       // by Clock::Running
    bool settles = false;                     // the next write is to outlive a loss of power
    std::future<void> settling;
    bool failing = false;
    double triesAgain = 0;  // then, by Clock::Running
    bool locked = false;
    bool complete = false;  // as the file beside it says
    bool behind = false;
    bool damaged = false;
};
}

static StoreState& State() {
    static StoreState state;
    return state;
}

static bool Run(const char* sql) {
    return sqlite3_exec(State().file, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
}

// One that has just been made holds no table until the first write, and a full disk may not even have room for its journal.
static bool IsNewFile() {
    sqlite3_stmt* tables = nullptr;
    int found = sqlite3_prepare_v2(State().file, "SELECT 1 FROM sqlite_master", -1, &tables, nullptr);
    if (found == SQLITE_OK)
        found = sqlite3_step(tables);
    sqlite3_finalize(tables);
    return found == SQLITE_DONE || found == SQLITE_CANTOPEN;
}

// An entry that is no text but a row of bytes tells where the pieces of a long text are.
static int Load(const std::string& order = "") {
    sqlite3_stmt* rows = nullptr;
    int step = sqlite3_prepare_v2(State().file, ("SELECT key, value FROM entries" + order).c_str(), -1, &rows, nullptr);
    if (step == SQLITE_ERROR)
        return IsNewFile() ? SQLITE_OK : SQLITE_CORRUPT;
    if (step != SQLITE_OK)
        return step;
    int result = SQLITE_OK;
    while ((step = sqlite3_step(rows)) == SQLITE_ROW) {
        std::string key(reinterpret_cast<const char*>(sqlite3_column_text(rows, 0)), size_t(sqlite3_column_bytes(rows, 0)));
        auto text = [&] {
            return std::string(static_cast<const char*>(sqlite3_column_blob(rows, 1)), size_t(sqlite3_column_bytes(rows, 1)));
        };
        std::string whole;
        switch (sqlite3_column_type(rows, 1)) {
            case SQLITE_INTEGER: State().entries[key] = sqlite3_column_int64(rows, 1); break;
            case SQLITE_FLOAT: State().entries[key] = sqlite3_column_double(rows, 1); break;
            case SQLITE_BLOB:
                if (int why = State().longTexts.Read(State().file, key, text(), whole); why == SQLITE_OK)
                    State().entries[key] = std::move(whole);
                else
                    result = why;
                break;
            default: State().entries[key] = text();
        }
    }
    sqlite3_finalize(rows);
    return step == SQLITE_DONE ? result : step;
}

static int OpenFile() {
    State().entries.clear();
    State().changed.clear();
    int opened = sqlite3_open(State().path.c_str(), &State().file);
    if (opened != SQLITE_OK)
        return opened;
    // The file is this game's alone: a second one would mix its progress into it. What was committed outlives a killed
    // process. Only a loss of power may cost the last moments: no frame waits for the disk to settle.
    Run("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
        "PRAGMA wal_autocheckpoint = 0; PRAGMA fullfsync = 1");
    // The journal's file stays when the game ends: a full disk may have no room for a new one, and without it nothing is read.
    int stays = 1;
    sqlite3_file_control(State().file, "main", SQLITE_FCNTL_PERSIST_WAL, &stays);
    return Load();
}

static int LoadFrom(const std::string& file) {
    sqlite3* original = State().file;
    int result = sqlite3_open_v2(file.c_str(), &State().file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_URI, nullptr);
    if (result == SQLITE_OK)
        result = Load();
    sqlite3_close(std::exchange(State().file, original));
    return result;
}

// A full disk may have no room for a journal's file. Where there is none, the progress is whole without it.
static int ReadWithoutJournal() {
    if (std::filesystem::exists(State().path + "-wal"))
        return SQLITE_CANTOPEN;
    std::string address = "file:";
    for (char letter : State().path)
        address += letter == '%' ? "%25" : letter == '?' ? "%3f" : letter == '#' ? "%23" : std::string(1, letter);
    return LoadFrom(address + "?immutable=1");
}

// From a folder in which nothing can be written the progress is still read. The database would write beside it even for
// that, so it gets a copy.
static int ReadCopy() {
    std::string folder = (std::filesystem::temp_directory_path() / "fablemere-XXXXXX").string();
    if (!mkdtemp(folder.data()))
        return SQLITE_READONLY;
    std::error_code error;
    for (const char* part : {"", "-wal"})
        std::filesystem::copy_file(State().path + part, folder + "/progress" + part, error);
    int result = LoadFrom(folder + "/progress");
    std::filesystem::remove_all(folder, error);
    return result;
}

static void CloseFile() {
    State().work = {};
    sqlite3_finalize(State().put);
    sqlite3_finalize(State().remove);
    State().longTexts.Close();
    sqlite3_close(State().file);
    State() = {State().path};
}

static void SetFileAside() {
    const std::string& path = State().path;
    std::string aside = path + ".damaged-" + ToText(Clock::Now());
    LogWarn("%s is damaged; it is kept as %s", path.c_str(), aside.c_str());
    CloseFile();
    std::rename(path.c_str(), aside.c_str());
    std::rename((path + "-wal").c_str(), (aside + "-wal").c_str());
}

static void Set(std::string_view key, Entry value) {
    auto found = State().entries.find(key);
    if (found == State().entries.end())
        State().entries.emplace(key, std::move(value));
    else if (found->second == value)
        return;
    else
        found->second = std::move(value);
    State().changed.emplace(key);
}

bool Store::Open(const std::string& path) {
    Close();
    State().path = path;
    return Ready();
}

// Some disks have bytes left and take no more files.
static bool TakesNoFile() {
    const std::string tried = State().path + ".room";
    const int file = open(tried.c_str(), O_CREAT | O_WRONLY | O_CLOEXEC, 0600);
    const bool isFull = file < 0 && (errno == ENOSPC || errno == EDQUOT);
    if (file >= 0) {
        close(file);
        std::remove(tried.c_str());
    }
    return isFull;
}

// Once there is room for a new file, all that was played without one goes into it.
static void OpenAtLast() {
    auto played = std::move(State().entries);
    if (OpenFile() != SQLITE_OK)
        sqlite3_close(std::exchange(State().file, nullptr));
    for (auto& [key, entry] : played)
        Set(key, std::move(entry));
}

bool Store::Ready() {
    if (State().file || State().path.empty() || State().failing)
        return true;
    int result = OpenFile();
    // The file alone doesn't do: the database writes beside it, too.
    State().locked = sqlite3_db_readonly(State().file, "main") == 1 || result == SQLITE_READONLY;
    if (result != SQLITE_OK && State().locked)
        result = ReadCopy();
    else if (result == SQLITE_CANTOPEN && std::filesystem::exists(State().path))
        result = ReadWithoutJournal();
    // Nothing else, such as a full disk, is a reason to begin anew.
    bool damaged = result == SQLITE_CORRUPT || result == SQLITE_NOTADB;
    std::map<std::string, Entry, std::less<>> sound;
    if (damaged) {
        // What lies before the broken place has been read; now what lies behind it.
        Load(" ORDER BY key DESC");
        sound = std::move(State().entries);
        SetFileAside();
        result = OpenFile();
    }
    if (result != SQLITE_OK) {
        LogWarn("%s can't be opened: %s", State().path.c_str(), sqlite3_errstr(result));
        CloseFile();
        if (!damaged && std::filesystem::exists(State().path))
            return false;
        State().failing = TakesNoFile();
        if (!State().failing) {
            LogWarn("progress lasts only until the game ends");
            State().path.clear();
            State().locked = true;
        }
    }
    for (auto& [key, entry] : sound)
        Set(key, std::move(entry));
    State().complete = std::filesystem::exists(State().path + ".complete");
    State().damaged = damaged || (State().complete && State().entries.empty());
    State().behind = !State().complete && !State().entries.empty();
    return true;
}

void Store::Close() {
    if (State().file) {
        Flush();
        State().work = {};  // waits for it
        if (State().put)
            Journal::KeepRoom(State().file);
        if (Journal::BringHome(State().file))
            Journal::Empty(State().file);
    }
    CloseFile();
    State() = {};
}

// An empty file beside the store says that all is in it. On a full disk it can still be taken away.
static void Mark(bool complete) {
    if (complete == State().complete)
        return;
    State().complete = complete;
    const std::string mark = State().path + ".complete";
    if (!complete)
        return void(std::remove(mark.c_str()));
    if (FILE* file = std::fopen(mark.c_str(), "w"))
        std::fclose(file);
    Store::Settle();  // or a loss of power might leave the mark alone
}

static const Entry* Find(std::string_view key) {
    auto found = State().entries.find(key);
    return found == State().entries.end() ? nullptr : &found->second;
}

std::string Store::Text(std::string_view key, std::string_view otherwise) {
    const Entry* entry = Find(key);
    const std::string* text = entry ? std::get_if<std::string>(entry) : nullptr;
    return text ? *text : std::string(otherwise);
}

int64_t Store::Int64(std::string_view key, int64_t otherwise) {
    const Entry* entry = Find(key);
    const int64_t* number = entry ? std::get_if<int64_t>(entry) : nullptr;
    return number ? *number : otherwise;
}

int Store::Int(std::string_view key, int otherwise) { return int(Int64(key, otherwise)); }

float Store::Float(std::string_view key, float otherwise) {
    const Entry* entry = Find(key);
    const double* number = entry ? std::get_if<double>(entry) : nullptr;
    return number ? float(*number) : otherwise;
}

int64_t Store::Since(std::string_view key) {
    int64_t kept = Int64(key), moment = kept, seconds = Clock::Since(moment);
    if (moment != kept)
        SetInt(key, moment);
    return seconds;
}

bool Store::Has(std::string_view key) { return Find(key); }

std::vector<std::string> Store::Keys() {
    std::vector<std::string> keys;
    for (const auto& [key, entry] : State().entries)
        keys.push_back(key);
    return keys;
}

void Store::SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
void Store::SetInt(std::string_view key, int64_t value) { Set(key, value); }
void Store::SetFloat(std::string_view key, float value) { Set(key, double(value)); }

void Store::Delete(std::string_view key) {
    auto found = State().entries.find(key);
    if (found == State().entries.end())
        return;
    State().changed.emplace(key);
    State().entries.erase(found);
}

void Store::DeleteAll() {
    for (const std::string& key : Keys())
        Delete(key);
}

bool Store::Damaged() { return State().damaged; }
bool Store::Behind() { return State().behind; }

void Store::SetAside(std::string_view key) {
    State().damaged = true;
    if (const Entry* entry = Find(key))
        Set(std::string(key) + ".damaged-" + ToText(Clock::Now()), Entry(*entry));
}

static std::vector<std::function<void()>>& Before() {
    static std::vector<std::function<void()>> works;
    return works;
}

void Store::BeforeFlush(std::function<void()> work) { Before().push_back(std::move(work)); }

// On the disk's thread

// Also where there was no room for the tables when the file was made. By the first one it is known as a store.
static bool Prepare() {
    return State().put || (Run("CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID") && State().longTexts.Prepare(State().file) &&
                           sqlite3_prepare_v2(State().file, "DELETE FROM entries WHERE key = ?", -1, &State().remove, nullptr) == SQLITE_OK &&
                           sqlite3_prepare_v2(State().file, "INSERT OR REPLACE INTO entries (key, value) VALUES (?, ?)", -1, &State().put, nullptr) == SQLITE_OK);
}

static bool Put(const std::string& key, const std::optional<Entry>& entry) {
    LongTexts& longTexts = State().longTexts;
    const auto* text = entry ? std::get_if<std::string>(&*entry) : nullptr;
    const std::string before = longTexts.NumbersOf(key);
    if (!longTexts.Write(key, text ? std::string_view(*text) : ""))
        return false;
    const std::string pieces = longTexts.NumbersOf(key);
    if (!pieces.empty() && pieces == before)
        return true;
    sqlite3_stmt* statement = entry ? State().put : State().remove;
    sqlite3_bind_text(statement, 1, key.data(), int(key.size()), SQLITE_STATIC);
    if (entry) {
        if (auto* number = std::get_if<int64_t>(&*entry))
            sqlite3_bind_int64(statement, 2, *number);
        else if (auto* real = std::get_if<double>(&*entry))
            sqlite3_bind_double(statement, 2, *real);
        else if (!pieces.empty())
            sqlite3_bind_blob(statement, 2, pieces.data(), int(pieces.size()), SQLITE_STATIC);
        else
            sqlite3_bind_text(statement, 2, text->data(), int(text->size()), SQLITE_STATIC);
    }
    bool done = sqlite3_step(statement) == SQLITE_DONE;
    sqlite3_reset(statement);
    return done;
}

static std::string TryAll(const Changes& changes) {
    bool good = Prepare() && Run("BEGIN IMMEDIATE");
    for (const auto& [key, entry] : changes)
        good = good && Put(key, entry);
    good = good && Run("COMMIT");
    std::string why = good ? "" : sqlite3_errmsg(State().file);
    if (!good)
        Run("ROLLBACK");
    State().longTexts.Settle(good);
    return why;
}

// What the disk refuses may find room in the journal, once that has gone into the file.
static std::string PutAll(const Changes& changes) {
    const std::string why = TryAll(changes);
    return why.empty() || !Journal::GiveWay(State().file) ? why : TryAll(changes);
}

// On a thread of its own: the next writes don't wait for it. What a write has left in the journal outlives a loss of power with
// that, and what has gone into the file since had to settle first.
static void SettleJournal(const std::string& journal, const std::shared_future<std::string>& written, std::future<void> before) {
    if (before.valid())
        before.wait();
    if (written.get().empty())
        SettleFile(journal);
}

// On the game's thread

constexpr int kManyWrites = 24, kMostWrites = 96;
constexpr double kCalm = 0.5;

// The journal goes into the file, and a new one begins. The disk settles all of it, and the next write would wait for that: it
// is done when all is calm.
static void TidyUp() {
    State().writes = 0;
    State().work = std::async(std::launch::async, [before = std::move(State().work)]() mutable {
        before = {};
        Journal::KeepRoom(State().file);
        Journal::BringHome(State().file);
        Run("PRAGMA user_version = 0");
    });
}

static void Begin() {
    for (const auto& work : Before())
        work();
    Store::Finish();
    StoreState& state = State();
    if (!state.file && state.failing)
        OpenAtLast();
    if (!state.file)
        return;
    if (state.changed.empty() && !state.settles) {
        if (state.writes >= kManyWrites && Clock::Running() - state.wroteAt > kCalm)
            TidyUp();
        return;
    }
    Changes changes;
    for (const std::string& key : state.changed) {
        const Entry* entry = Find(key);
        changes.emplace_back(key, entry ? std::optional(*entry) : std::nullopt);
    }
    state.onTheirWay = std::exchange(state.changed, {});
    std::promise<std::string> written;
    state.written = written.get_future();
    auto work = [changes = std::move(changes), written = std::move(written), before = std::move(state.work)]() mutable {
        before = {};  // waits for it; kept, each write would hold on to all that went before
        written.set_value(PutAll(changes));
        changes = {};
    };
    state.work = std::async(std::launch::async, std::move(work));
    state.wroteAt = Clock::Running();
    if (++state.writes >= kMostWrites)
        TidyUp();
    if (std::exchange(state.settles, false))
        state.settling = std::async(std::launch::async, SettleJournal, state.path + "-wal", state.written, std::move(state.settling));
}

// A full disk may take long to refuse, and frames wait for its answer.
void Store::Write() {
    constexpr double kPause = 1;
    if (State().failing && Clock::Running() < State().triesAgain)
        return;
    State().triesAgain = Clock::Running() + kPause;
    Begin();
}

bool Store::Finish() {
    StoreState& state = State();
    if (!state.written.valid())
        return !state.failing;
    const std::string why = std::exchange(state.written, {}).get();
    if (!why.empty()) {
        state.changed.merge(state.onTheirWay);
        if (!state.failing)
            LogWarn("progress can't be written: %s", why.c_str());
    }
    state.failing = !why.empty();
    Mark(!state.failing);
    return !state.failing;
}

bool Store::Flush() {
    Begin();
    return Finish();
}

// The disk settles the journal before it goes into the file, and then the file.
bool Store::Secure() {
    bool written = Flush();
    State().work = {};  // waits for it
    return written && (!State().file || Journal::BringHome(State().file));
}

void Store::Settle() { State().settles = State().file; }

bool Store::Settled() {
    const std::future<void>& settling = State().settling;
    return !State().settles && (!settling.valid() || settling.wait_for(std::chrono::seconds(0)) == std::future_status::ready);
}

// Others write there too, the game's own server first of all: it may be refused before the next change is.
bool Store::Failing() { return State().failing || !Journal::DiskHas(Journal::kRoom, State().path); }
bool Store::Locked() { return State().locked; }
