#pragma once

#include <optional>
#include <string>
#include <vector>

#include "server/ApiServer.h"

// What stands behind the program's name.
struct Options {
    ServerSettings settings;
    std::vector<std::string> command;  // what else is to be done than to serve
};
// None when something isn't understood.
std::optional<Options> ReadOptions(const std::vector<std::string>& words);
