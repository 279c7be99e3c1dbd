#pragma once

#include <cstddef>
#include <string>
#include <string_view>

bool ReadFile(const std::string& path, std::string& text);
// Whole or not at all, after a loss of power too: written beside it, then put in its place. It takes as long as the disk needs.
bool WriteFile(const std::string& path, std::string_view text);
// Waits until what stands there, and that it stands there, outlives a loss of power.
bool SettleFile(const std::string& path);
// Lets this program have so many files and connections open at once, if the machine does. Gives how many it may have.
size_t AllowOpenFiles(size_t count);

// Where the game finds what designers made, and what the build prepared from it.
const std::string& ContentFolder();
const std::string& AssetFolder();
void SetFolders(std::string content, std::string assets);
