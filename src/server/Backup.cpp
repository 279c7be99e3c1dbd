#include "server/Backup.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <filesystem>
#include <stdexcept>

#include "server/Database.h"
#include "server/RunningServer.h"

namespace fs = std::filesystem;

static std::runtime_error Trouble(const std::string& file, const std::string& what) {
    return std::runtime_error(file + ": " + what);
}

namespace {
// An open file or folder.
class Handle {
public:
    Handle(const std::string& name, int flags) : m_number(open(name.c_str(), flags | O_CLOEXEC, S_IRUSR | S_IWUSR)) {
        if (m_number < 0)
            throw Trouble(name, std::strerror(errno));
    }
    Handle(const Handle&) = delete;
    ~Handle() { close(m_number); }
    operator int() const { return m_number; }

private:
    int m_number;
};

// A database that isn't whole yet. It leaves nothing that wasn't there; what a killed one has left it empties, since a server
// knows by that name that it must not begin anew.
class Draft {
public:
    explicit Draft(const std::string& name) : m_name(name), m_stays(fs::exists(name)) {
        umask(S_IRWXG | S_IRWXO);
        Clear();
    }
    Draft(const Draft&) = delete;
    ~Draft() { Clear(); }

    void CopyFrom(const std::string& file) {
        try {
            if (fs::is_directory(file))
                throw std::runtime_error("it is a folder");
            Database database;
            database.OpenToRead(file);
            CheckOwn(database);
            NeedRoom(SizeOf(database));
            Query(database, "VACUUM INTO ?", m_name).Run();
        } catch (const std::exception& error) {
            throw Trouble(file, error.what());
        }
    }
    void CopyFrom(const RunningServer& server) {
        NeedRoom(server.Size());
        server.CopyTo(m_name);
        Database::BringHome(m_name);
        Database database;
        database.OpenToRead(m_name);
        CheckOwn(database);
        Query check(database, "PRAGMA quick_check(1)");
        if (!check.Next() || check.Text(0) != "ok")
            throw std::runtime_error("what the server has open is damaged");
    }
    // A disk in the network may refuse another owner.
    void Settle(uid_t owner = uid_t(-1), gid_t group = gid_t(-1)) {
        const Handle file(m_name, O_RDWR);
        if (fchown(file, owner, group) != 0 || fchmod(file, S_IRUSR | S_IWUSR) != 0 || fsync(file) != 0)
            throw Trouble(m_name, std::strerror(errno));
    }
    // It gets its name when it is on the disk.
    void Become(const std::string& name) {
        fs::rename(m_name, name);
        fsync(Handle(fs::path(name).parent_path(), O_RDONLY));
    }

private:
    void Clear() {
        for (const char* end : {"-wal", "-shm", "-journal"})
            std::remove((m_name + end).c_str());
        m_stays ? truncate(m_name.c_str(), 0) : std::remove(m_name.c_str());
    }
    // Players save on the same disk, perhaps: it isn't filled in vain.
    void NeedRoom(uintmax_t size) {
        const std::string folder = fs::path(m_name).parent_path();
        const uintmax_t room = fs::space(folder).available;
        if (room < size)
            throw std::runtime_error("no room in " + folder + ": it needs " + std::to_string((size >> 20) + 1)
                                     + " MB, and there are " + std::to_string(room >> 20));
    }
    static uintmax_t SizeOf(Database& database) {
        Query size(database, "SELECT (page_count - freelist_count) * page_size"
                             " FROM pragma_page_count, pragma_freelist_count, pragma_page_size");
        return size.Next() ? uintmax_t(size.Number(0)) : 0;
    }
    static void CheckOwn(Database& database) {
        Query tables(database, "SELECT count(*) FROM sqlite_schema WHERE name IN ('users', 'progress')");
        if (!tables.Next() || tables.Number(0) != 2)
            throw std::runtime_error("it is no database of this server");
    }

    std::string m_name;
    bool m_stays;
};
}

// One more than the highest in the folder: clocks go back.
static int NextNumber(const std::string& folder) {
    int highest = 0;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        int number = 0;
        if (std::sscanf(entry.path().filename().c_str(), "fablemere-%d", &number) == 1)
            highest = std::max(highest, number);
    }
    return highest + 1;
}

std::string Backup(const std::string& database, const std::string& folder) {
    const Handle place(folder, O_RDONLY | O_DIRECTORY);
    if (flock(place, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK)
        throw Trouble(folder, "another backup is being written there");
    Draft draft(fs::path(folder) / "fablemere.part");
    const auto server = RunningServer::Of(database);
    if (!server && !fs::exists(database))
        throw Trouble(database, "it is missing, and no server has it open");
    if (!server || server->Has(database))
        draft.CopyFrom(database);
    else if (server->SavesOn(database))
        throw Trouble(database, "its folder was moved, and the server saves on in it. Move it back");
    else
        draft.CopyFrom(*server);
    char name[50], day[20];
    const time_t now = std::time(nullptr);
    std::strftime(day, sizeof day, "%F", std::localtime(&now));
    std::snprintf(name, sizeof name, "fablemere-%05d-%s.db", NextNumber(folder), day);
    const std::string whole = fs::path(folder) / name;
    draft.Settle();
    draft.Become(whole);
    return whole;
}

namespace {
// Nobody else opens a database as long as this lives. One that is missing is empty meanwhile.
class Hold {
public:
    Hold(const std::string& file, const struct stat& folder) : m_name(file), m_file(file, O_RDWR | O_CREAT) {
        constexpr off_t kLocks = 1 << 30, kLockCount = 512;  // where SQLite has them in each file
        struct flock all {};
        all.l_type = F_WRLCK;
        all.l_start = kLocks;
        all.l_len = kLockCount;
        if (fcntl(m_file, F_SETLK, &all) != 0)
            throw Trouble(file, "somebody has it open");
        if (!HasBytes(file) && fchown(m_file, folder.st_uid, folder.st_gid) != 0)
            throw Trouble(file, std::strerror(errno));
    }
    ~Hold() {
        if (!HasBytes(m_name))
            std::remove(m_name.c_str());
    }

private:
    std::string m_name;
    Handle m_file;
};
}

static constexpr const char* kJournals[] = {"-wal", "-journal"};

// A name beside the database that nothing has, except that a killed restore may have given it to the journal already.
static std::string NameAside(const std::string& database) {
    auto isFree = [&](const std::string& name) {
        std::error_code isMissing;
        return !fs::exists(name) && std::ranges::all_of(kJournals, [&](const std::string& end) {
            return !fs::exists(name + end) || fs::equivalent(name + end, database + end, isMissing);
        });
    };
    for (int number = 1;; ++number)
        if (const std::string name = database + ".before-" + std::to_string(number); isFree(name))
            return name;
}

// The database goes aside together with its journal. Whoever ends this anywhere finds them together, under one name or the
// other: a journal without its file has lost what it holds, and is mixed into whatever lies beside it.
static void PutAside(const std::string& database) {
    const std::string aside = NameAside(database);
    for (const std::string end : kJournals)
        if (HasBytes(database + end) && !fs::exists(aside + end))
            fs::create_hard_link(database + end, aside + end);
    if (HasBytes(database))
        fs::rename(database, aside);
    for (const char* end : {"-wal", "-journal", "-shm"})
        std::remove((database + end).c_str());
}

void Restore(const std::string& database, const std::string& backup) {
    if (RunningServer::Of(database))
        throw Trouble(database, "a server has it open. Make a backup, then stop it");
    const std::string file = Database::PlaceOf(database), folder = fs::path(file).parent_path();
    struct stat found {};
    if (stat(folder.c_str(), &found) != 0)
        throw Trouble(folder, "it is missing. The server makes it: start it once, and look whether the players are back."
                              " If not, stop it and do this again");
    const Hold hold(file, found);
    Draft draft(file + ".new");
    draft.CopyFrom(backup);
    draft.Settle(found.st_uid, found.st_gid);
    PutAside(file);
    draft.Become(file);
}
