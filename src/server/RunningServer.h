#pragma once

#include <sys/types.h>

#include <filesystem>
#include <optional>
#include <string>

// A server that has a database open. It still has all of it when the files were deleted or moved.
class RunningServer {
public:
    // Throws when there are two.
    static std::optional<RunningServer> Of(const std::string& database);
    // What lies there is what it has open.
    bool Has(const std::string& database) const;
    // What lies there for itself is. A service keeps its folder when that is moved, and saves on in it.
    bool SavesOn(const std::string& database) const;
    uintmax_t Size() const;
    // The file, and its journal beside it. The server stands still meanwhile.
    void CopyTo(const std::string& file) const;

private:
    pid_t m_process = 0;
    std::filesystem::path m_file, m_journal;  // the journal has no name as long as it is empty
};
