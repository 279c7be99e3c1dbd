#include "engine/data/Store.h"

#include <sqlite3.h>

#include <cstdio>
#include <future>
#include <map>
#include <optional>
#include <set>
#include <utility>
#include <variant>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"

using Entry = std::variant<int64_t, double, std::string>;
// Keys with what they hold now; none for those that are gone.
using Changes = std::vector<std::pair<std::string, std::optional<Entry>>>;

struct StoreState {
    sqlite3* file = nullptr;
    sqlite3_stmt* put = nullptr;
    sqlite3_stmt* remove = nullptr;
    std::map<std::string, Entry, std::less<>> entries;
    std::set<std::string, std::less<>> changed;
    std::set<std::string, std::less<>> onTheirWay;
    std::future<std::string> written;  // the disk's complaint, if any
    std::future<void> work;            // ends a little later, when the file is in order again
    bool failing = false;
    bool damaged = false;
};

static StoreState& State() {
    static StoreState state;
    return state;
}

static bool Run(const char* sql) {
    return sqlite3_exec(State().file, sql, nullptr, nullptr, nullptr) == SQLITE_OK;
}

static bool Load() {
    sqlite3_stmt* rows = nullptr;
    if (sqlite3_prepare_v2(State().file, "SELECT key, value FROM entries", -1, &rows, nullptr) != SQLITE_OK)
        return false;
    int step;
    while ((step = sqlite3_step(rows)) == SQLITE_ROW) {
        std::string key(reinterpret_cast<const char*>(sqlite3_column_text(rows, 0)), size_t(sqlite3_column_bytes(rows, 0)));
        Entry& entry = State().entries[key];
        switch (sqlite3_column_type(rows, 1)) {
            case SQLITE_INTEGER: entry = sqlite3_column_int64(rows, 1); break;
            case SQLITE_FLOAT: entry = sqlite3_column_double(rows, 1); break;
            default:
                entry = std::string(static_cast<const char*>(sqlite3_column_blob(rows, 1)), size_t(sqlite3_column_bytes(rows, 1)));
        }
    }
    sqlite3_finalize(rows);
    return step == SQLITE_DONE;
}

static bool OpenFile(const std::string& path) {
    return sqlite3_open(path.c_str(), &State().file) == SQLITE_OK
        // What was committed outlives a killed process and a loss of power.
        && Run("PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; PRAGMA wal_autocheckpoint = 0;"
               "CREATE TABLE IF NOT EXISTS entries (key TEXT PRIMARY KEY, value) WITHOUT ROWID")
        && Load();
}

void Store::Open(const std::string& path) {
    Close();
    if (path.empty())
        return;
    if (!OpenFile(path)) {
        std::string aside = path + ".damaged-" + ToText(Clock::Now());
        LogWarn("%s is damaged; it is kept as %s", path.c_str(), aside.c_str());
        Close();
        std::rename(path.c_str(), aside.c_str());
        std::rename((path + "-wal").c_str(), (aside + "-wal").c_str());
        if (!OpenFile(path)) {
            LogWarn("%s can't be opened: progress lasts only until the game ends", path.c_str());
            Close();
            return;
        }
        State().damaged = true;
    }
    sqlite3_prepare_v2(State().file, "INSERT OR REPLACE INTO entries VALUES (?, ?)", -1, &State().put, nullptr);
    sqlite3_prepare_v2(State().file, "DELETE FROM entries WHERE key = ?", -1, &State().remove, nullptr);
}

void Store::Close() {
    if (State().file)
        Flush();
    State().work = {};
    sqlite3_finalize(State().put);
    sqlite3_finalize(State().remove);
    sqlite3_close(State().file);
    State() = {};
}

static const Entry* Find(std::string_view key) {
    auto found = State().entries.find(key);
    return found == State().entries.end() ? nullptr : &found->second;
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

void Store::SetAside(std::string_view key) {
    State().damaged = true;
    if (const Entry* entry = Find(key))
        Set(std::string(key) + ".damaged-" + ToText(Clock::Now()), Entry(*entry));
}

// On the disk's thread

static bool Put(const std::string& key, const std::optional<Entry>& entry) {
    sqlite3_stmt* statement = entry ? State().put : State().remove;
    sqlite3_bind_text(statement, 1, key.data(), int(key.size()), SQLITE_STATIC);
    if (entry) {
        if (auto* number = std::get_if<int64_t>(&*entry))
            sqlite3_bind_int64(statement, 2, *number);
        else if (auto* real = std::get_if<double>(&*entry))
            sqlite3_bind_double(statement, 2, *real);
        else if (auto* text = std::get_if<std::string>(&*entry))
            sqlite3_bind_text(statement, 2, text->data(), int(text->size()), SQLITE_STATIC);
    }
    bool done = sqlite3_step(statement) == SQLITE_DONE;
    sqlite3_reset(statement);
    return done;
}

static std::string PutAll(const Changes& changes) {
    bool good = Run("BEGIN IMMEDIATE");
    for (const auto& [key, entry] : changes)
        good = good && Put(key, entry);
    if (good && Run("COMMIT"))
        return "";
    std::string why = sqlite3_errmsg(State().file);
    Run("ROLLBACK");
    return why.empty() ? "unknown" : why;
}

// The journal goes into the file now and then. Nobody waits for that.
static void TidyUp() {
    constexpr int kOften = 8;
    static int s_writes = 0;
    if (++s_writes % kOften == 0)
        sqlite3_wal_checkpoint_v2(State().file, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

// On the game's

static std::vector<std::function<void()>>& Before() {
    static std::vector<std::function<void()>> works;
    return works;
}

void Store::BeforeFlush(std::function<void()> work) { Before().push_back(std::move(work)); }

void Store::Write() {
    for (const auto& work : Before())
        work();
    Finish();
    StoreState& state = State();
    if (!state.file || state.changed.empty())
        return;
    Changes changes;
    for (const std::string& key : state.changed) {
        const Entry* entry = Find(key);
        changes.emplace_back(key, entry ? std::optional(*entry) : std::nullopt);
    }
    state.onTheirWay = std::exchange(state.changed, {});
    std::promise<std::string> written;
    state.written = written.get_future();
    auto work = [changes = std::move(changes), written = std::move(written), before = std::move(state.work)]() mutable {
        if (before.valid())
            before.wait();
        written.set_value(PutAll(changes));
        TidyUp();
    };
    state.work = std::async(std::launch::async, std::move(work));
}

bool Store::Finish() {
    StoreState& state = State();
    if (!state.written.valid())
        return !state.failing;
    std::string why = state.written.get();
    if (!why.empty()) {
        state.changed.merge(state.onTheirWay);
        if (!state.failing)
            LogWarn("progress can't be written: %s", why.c_str());
    }
    state.failing = !why.empty();
    return !state.failing;
}

bool Store::Flush() {
    Write();
    return Finish();
}
