#include "server/RunningServer.h"

#include <unistd.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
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
    if (ReadFile(process / "cmdline", line) && line.ends_with('\0'))
        line.pop_back();
    const std::vector<std::string> words = Split(line, '\0');
    if (fs::path(words[0]).filename() != "fablemere-server")
        return {};
    const auto options = ReadOptions({words.begin() + 1, words.end()});
    if (!options || !options->command.empty())
        return {};
    return fs::weakly_canonical(fs::read_symlink(process / "cwd") / options->settings.database);
}

// The first open file that begins like this: those who only read open later. From outside, a service's files have other
// names.
static fs::path FirstOpen(const fs::path& process, std::string_view beginning) {
    std::map<int, fs::path> files;
    for (const fs::directory_entry& open : fs::directory_iterator(process / "fd"))
        if (open.is_regular_file())
            files[std::atoi(open.path().filename().c_str())] = open.path();
    for (const auto& [number, file] : files) {
        std::string start(beginning.size(), '\0');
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
        return fs::equivalent(open, name, isMissing);
    };
    return lies(m_file, database) && (m_journal.empty() || lies(m_journal, database + "-wal"));
}

bool RunningServer::SavesOn(const std::string& database) const {
    return Has("/proc/" + std::to_string(m_process) + "/root" + fs::absolute(database).string());
}

uintmax_t RunningServer::Size() const { return fs::file_size(m_file) + (m_journal.empty() ? 0 : fs::file_size(m_journal)); }

// It goes on however this program ends.
static std::atomic<pid_t> s_halted = 0;

static void LetGo() {
    if (s_halted != 0)
        kill(s_halted, SIGCONT);
    s_halted = 0;
}

static void EndEarly(int) {
    LetGo();
    _exit(1);
}

void RunningServer::CopyTo(const std::string& file) const {
    for (int signal : {SIGINT, SIGTERM, SIGHUP})
        std::signal(signal, EndEarly);
    struct Halt {
        ~Halt() { LetGo(); }
    } halt;
    s_halted = m_process;
    kill(m_process, SIGSTOP);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));  // until each of its threads does
    fs::copy_file(m_file, file);
    if (!m_journal.empty())
        fs::copy_file(m_journal, file + "-wal");
}
