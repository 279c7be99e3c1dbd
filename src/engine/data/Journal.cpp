#include "engine/data/Journal.h"

#include <sqlite3.h>

#include <filesystem>

#include "engine/core/Strings.h"

bool Journal::DiskHas(int64_t bytes, const std::string& path) {
    std::error_code error;
    const auto room = std::filesystem::space(std::filesystem::path(path).parent_path(), error);
    return error || room.available >= uintmax_t(bytes);
}

// The pages that were in it, or -1
static int Home(sqlite3* file) {
    int pages = 0, home = 0;
    const int result = sqlite3_wal_checkpoint_v2(file, nullptr, SQLITE_CHECKPOINT_PASSIVE, &pages, &home);
    return result == SQLITE_OK && pages == home ? pages : -1;
}

bool Journal::BringHome(sqlite3* file) { return Home(file) >= 0; }
bool Journal::GiveWay(sqlite3* file) { return Home(file) > 0; }

static int FreePages(sqlite3* file) {
    int pages = 0;
    auto read = [](void* into, int, char** values, char**) {
        *static_cast<int*>(into) = ToInt(values[0]);
        return 0;
    };
    sqlite3_exec(file, "PRAGMA freelist_count", read, &pages, nullptr);
    return pages;
}

static sqlite3_file* Disk(sqlite3* file) {
    sqlite3_file* journal = nullptr;
    sqlite3_file_control(file, "main", SQLITE_FCNTL_JOURNAL_POINTER, &journal);
    return journal && journal->pMethods ? journal : nullptr;
}

static int64_t SizeOf(sqlite3_file* journal) {
    sqlite3_int64 size = 0;
    return journal && journal->pMethods->xFileSize(journal, &size) == SQLITE_OK ? size : 0;
}

// What comes and goes leaves free pages in the file, and a journal as long. Bytes behind the last page would be cut off
// whenever the journal is brought home.
void Journal::KeepRoom(sqlite3* file) {
    constexpr int kFewPages = kRoom / 4096 / 2;
    if (FreePages(file) >= kFewPages && SizeOf(Disk(file)) >= kRoom)
        return;
    if (!DiskHas(4 * kRoom, sqlite3_db_filename(file, "main")))
        return;
    const std::string come = "CREATE TABLE IF NOT EXISTS room AS SELECT zeroblob(" + ToText(kRoom) + ")";
    sqlite3_exec(file, (come + "; DROP TABLE room").c_str(), nullptr, nullptr, nullptr);
}

// Its first bytes say that it is one. Only when the disk knows that they are gone may it become shorter: half a journal would be
// taken for a whole one.
void Journal::Empty(sqlite3* file) {
    const char nothing[32] = {};
    sqlite3_file* journal = Disk(file);
    const int64_t size = SizeOf(journal);
    if (size == 0)
        return;
    const sqlite3_io_methods& disk = *journal->pMethods;
    if (disk.xWrite(journal, nothing, sizeof nothing, 0) == SQLITE_OK && size > kRoom &&
        disk.xSync(journal, SQLITE_SYNC_NORMAL) == SQLITE_OK)
        disk.xTruncate(journal, kRoom);
}
