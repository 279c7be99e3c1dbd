#pragma once

#include <string>
#include <string_view>

bool ReadFile(const std::string& path, std::string& text);
// Whole or not at all: written beside it, then put in its place.
bool WriteFile(const std::string& path, std::string_view text);

// Where the game finds what designers made, and what the build prepared from it.
const std::string& ContentFolder();
const std::string& AssetFolder();
void SetFolders(std::string content, std::string assets);
