#pragma once

#include <cstdlib>
#include <filesystem>
#include <string>

// A folder of a test's own, which goes with it.
class TempFolder {
public:
    TempFolder() {
        char name[] = "/tmp/fablemere-XXXXXX";
        path = mkdtemp(name);
    }
    TempFolder(const TempFolder&) = delete;
    ~TempFolder() { std::filesystem::remove_all(path); }

    std::string path;
};
