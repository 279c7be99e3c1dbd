/*
 * Finds the process that serves a given database by searching /proc, and copies the database out
 * of that process's open files, whatever has become of their names. Of compares command lines,
 * then picks the file and its journal by their first bytes. The paths it keeps lead through the
 * process's descriptors, so they hold only while it runs and has them open.
 */
#include "server/RunningServer.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <map>
#include <stdexcept>
#include <string_view>
#include <thread>

#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "server/Options.h"

namespace fs = std::filesystem;

// Which database a server was started with; none when the program is another one, or does something else.
static fs::path DatabaseOf(const fs::path& process) {
    std::string line;
    // Each argument ends with a zero byte; the last one goes, so that splitting leaves no empty
    // word behind it.
    if (ReadFile(process / "cmdline", line) && line.ends_with('\0'))
        line.pop_back();
    const std::vector<std::string> words = Split(line, '\0');
    if (fs::path(words[0]).filename() != "fablemere-server")
        return {};
    const auto options = ReadOptions({words.begin() + 1, words.end()});
    if (!options || !options->command.empty())
        return {};
    std::string place = fs::read_symlink(process / "cwd");
    // Linux adds this to the link of a removed folder. With it, a relative database path would
    // never match the wanted one.
    if (constexpr std::string_view kGone = " (deleted)"; place.ends_with(kGone))
        place.resize(place.size() - kGone.size());
    return fs::weakly_canonical(place / fs::path(options->settings.database));
}

// The first open file that begins like this: those who only read open later. From outside, a service's files have other
// names.
static fs::path FirstOpen(const fs::path& process, std::string_view beginning) {
    // Sorted by descriptor as a number, so 9 comes before 10; the directory promises no order.
    std::map<int, fs::path> files;
    for (const fs::directory_entry& open : fs::directory_iterator(process / "fd"))
        if (open.is_regular_file())
            files[std::atoi(open.path().filename().c_str())] = open.path();
    for (const auto& [number, file] : files) {
        std::string start(beginning.size(), '\0');
        // A file shorter than the beginning fails the read and doesn't count.
        if (std::ifstream(file, std::ios::binary).read(start.data(), std::streamsize(start.size())) && start == beginning)
            return file;
    }
    return {};
}

std::optional<RunningServer> RunningServer::Of(const std::string& database) {
    const fs::path wanted = fs::weakly_canonical(fs::absolute(database));
    std::optional<RunningServer> found;
    for (const fs::directory_entry& process : fs::directory_iterator("/proc")) {
        RunningServer server;
        // Names such as "self" or "meminfo" give 0 and are passed over.
        server.m_process = std::atoi(process.path().filename().c_str());
        try {
            if (server.m_process == 0 || DatabaseOf(process) != wanted)
                continue;
            server.m_file = FirstOpen(process, "SQLite format 3");
            server.m_journal = FirstOpen(process, "\x37\x7f\x06");
        } catch (const fs::filesystem_error&) {  // it has ended meanwhile, or is somebody else's
        }
        if (server.m_file.empty())
            continue;
        if (found)
            throw std::runtime_error("two servers have " + database + " open: " + std::to_string(found->m_process) + " and "
                                     + std::to_string(server.m_process));
        found = server;
    }
    return found;
}

bool RunningServer::Has(const std::string& database) const {
    auto lies = [](const fs::path& open, const std::string& name) {
        std::error_code isMissing;
        // Compares the files themselves, not their names; a missing one gives false instead of
        // throwing.
        return fs::equivalent(open, name, isMissing);
    };
    return lies(m_file, database) && (m_journal.empty() || lies(m_journal, database + "-wal"));
}

bool RunningServer::SavesOn(const std::string& database) const {
    // The path is looked up from the server's own root, where it may lead to another file than it
    // does here.
    return Has("/proc/" + std::to_string(m_process) + "/root" + fs::absolute(database).string());
}

uintmax_t RunningServer::Size() const { return fs::file_size(m_file) + (m_journal.empty() ? 0 : fs::file_size(m_journal)); }

namespace {
// A server stands still as long as this lives. A child lets it go on, however this program ends.
class Halt {
public:
    explicit Halt(pid_t server) {
        sigset_t all, before;
        sigfillset(&all);
        // The child inherits the blocked signals, so an interrupt can't end it before it has woken
        // the server.
        sigprocmask(SIG_SETMASK, &all, &before);
        if (pipe2(m_line, O_CLOEXEC) != 0 || (m_child = fork()) < 0)
            throw std::runtime_error(std::strerror(errno));
        if (m_child == 0) {
            setsid();
            // With its own copy of this end open, the child would wait for ever.
            close(m_line[1]);
            for (char none; read(m_line[0], &none, 1) > 0;) {  // it ends when nobody holds the other end
            }
            kill(server, SIGCONT);
            _exit(0);
        }
        sigprocmask(SIG_SETMASK, &before, nullptr);
        // Only now, when the child stands ready to undo it.
        kill(server, SIGSTOP);
        std::this_thread::sleep_for(std::chrono::milliseconds(100));  // until each of its threads does
    }
    Halt(const Halt&) = delete;
    ~Halt() {
        // Ends the child's read; the wait then lasts until SIGCONT is sent. If this program dies,
        // the kernel closes the end instead.
        close(m_line[1]);
        waitpid(m_child, nullptr, 0);
        close(m_line[0]);
    }

private:
    int m_line[2];
    pid_t m_child;
};

// A server's open file, which is still there when the server has ended.
class Kept {
public:
    explicit Kept(const fs::path& file) : m_number(open(file.c_str(), O_RDONLY | O_CLOEXEC)) {}
    Kept(const Kept&) = delete;
    ~Kept() { close(m_number); }
    void CopyTo(const std::string& name) const {
        // Opening by this path reads from the start and works for a deleted file too.
        fs::copy_file("/proc/self/fd/" + std::to_string(m_number), name, fs::copy_options::overwrite_existing);
    }

private:
    int m_number;
};
}

void RunningServer::CopyTo(const std::string& file) const {
    // Opened before the halt, and closed after it, as destruction runs backwards. Without a
    // journal the path is empty and the number -1, which is never copied from.
    const Kept whole(m_file), journal(m_journal);
    const Halt halt(m_process);
    // Both are copied within one halt, so that the journal fits the file.
    whole.CopyTo(file);
    if (!m_journal.empty())
        journal.CopyTo(file + "-wal");
}
