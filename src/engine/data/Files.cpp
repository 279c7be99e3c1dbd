#include "engine/data/Files.h"

#include <cstdio>
#include <filesystem>
#include <memory>

bool ReadFile(const std::string& path, std::string& text) {
    std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
    if (!file)
        return false;
    text.clear();
    std::error_code unknown;
    if (const auto size = std::filesystem::file_size(path, unknown); !unknown)
        text.reserve(size);
    char buffer[1 << 16];
    while (size_t got = std::fread(buffer, 1, sizeof buffer, file.get()))
        text.append(buffer, got);
    return !std::ferror(file.get());
}

bool WriteFile(const std::string& path, std::string_view text) {
    std::string beside = path + ".new";
    FILE* file = std::fopen(beside.c_str(), "wb");
    if (!file)
        return false;
    bool good = std::fwrite(text.data(), 1, text.size(), file) == text.size();
    good &= std::fclose(file) == 0;
    if (good && std::rename(beside.c_str(), path.c_str()) == 0)
        return true;
    std::remove(beside.c_str());
    return false;
}

static std::string s_content = "content";
static std::string s_assets = "assets";

const std::string& ContentFolder() { return s_content; }
const std::string& AssetFolder() { return s_assets; }

void SetFolders(std::string content, std::string assets) {
    s_content = std::move(content);
    s_assets = std::move(assets);
}
