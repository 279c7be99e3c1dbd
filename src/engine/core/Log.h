#pragma once

#include <string>
#include <string_view>

// Writes a line to the error output. Warnings are counted, so that a test or a script can insist on none.
[[gnu::format(printf, 1, 2)]] void LogInfo(const char* format, ...);
[[gnu::format(printf, 1, 2)]] void LogWarn(const char* format, ...);
int WarningCount();
// Information lines are off unless asked for.
void SetLogInfo(bool on);

// Runs a callback of the game. What it throws is logged with its place, and the frame goes on.
template <class F>
void Guard(std::string_view place, F&& callback);

void LogThrown(std::string_view place);

template <class F>
void Guard(std::string_view place, F&& callback) {
    try {
        callback();
    } catch (...) {
        LogThrown(place);
    }
}
