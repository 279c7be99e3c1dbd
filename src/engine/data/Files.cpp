/*
 * Reads and writes whole files, raises the limit on open files and holds the two folder paths.
 * WriteFile forces the new contents to disk under a second name before a rename puts them in place
 * of the old.
 */
#include "engine/data/Files.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <memory>

bool ReadFile(const std::string& path, std::string& text) {
    std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
    if (!file)
        return false;
    text.clear();
    std::error_code unknown;
    // The size only saves the text from growing step by step. The loop reads to the end, whatever
    // the size said.
    if (const auto size = std::filesystem::file_size(path, unknown); !unknown)
        text.reserve(size);
    char buffer[1 << 16];
    while (size_t got = std::fread(buffer, 1, sizeof buffer, file.get()))
        text.append(buffer, got);
    return !std::ferror(file.get());
}

static bool Settle(int file) {
#ifdef F_FULLFSYNC  // there a plain one leaves it in the memory of the disk
    // Where this call is refused, the plain fsync below has to do.
    if (fcntl(file, F_FULLFSYNC) == 0)
        return true;
#endif
    return fsync(file) == 0;
}

static bool SettleAt(const std::string& path) {
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return false;
    const bool good = Settle(file);
    close(file);
    return good;
}

// A file's name is an entry in its folder, which has to be settled separately from the contents. A
// bare name such as "a.txt" has no parent path, so the current folder stands in.
static bool SettleFolderOf(const std::string& path) {
    const std::string folder = std::filesystem::path(path).parent_path();
    return SettleAt(folder.empty() ? "." : folder);
}

bool SettleFile(const std::string& path) { return SettleAt(path) && SettleFolderOf(path); }

bool WriteFile(const std::string& path, std::string_view text) {
    std::string beside = path + ".new";
    FILE* file = std::fopen(beside.c_str(), "wb");
    if (!file)
        return false;
    bool good = std::fwrite(text.data(), 1, text.size(), file) == text.size();
    // First from the buffer of the FILE to the system, then from there to the disk; fsync alone
    // wouldn't see what is still in the buffer.
    good = good && std::fflush(file) == 0 && Settle(fileno(file));
    // &= instead of &&, so that the file is closed after a failed write too.
    good &= std::fclose(file) == 0;
    // The rename replaces an old file in one step. Until then that file is untouched, and on
    // failure only the one beside it is removed.
    if (good && std::rename(beside.c_str(), path.c_str()) == 0) {
        SettleFolderOf(path);
        return true;
    }
    std::remove(beside.c_str());
    return false;
}

size_t AllowOpenFiles(size_t count) {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    // Only ever raises the limit: with 256 now and at most 4096, asking for 1000 gives 1000 and
    // asking for 100 leaves 256.
    files.rlim_cur = std::max(files.rlim_cur, std::min<rlim_t>(count, files.rlim_max));
    setrlimit(RLIMIT_NOFILE, &files);
    return files.rlim_cur;
}

static std::string s_content = "content";
static std::string s_assets = "assets";

// These are references to the strings themselves, so one that is kept shows the new path after
// SetFolders.
const std::string& ContentFolder() { return s_content; }
const std::string& AssetFolder() { return s_assets; }

void SetFolders(std::string content, std::string assets) {
    s_content = std::move(content);
    s_assets = std::move(assets);
}
