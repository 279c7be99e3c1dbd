/*
 * Formats messages into single lines on the error output and counts warnings and caught
 * exceptions. Guard hands what a callback throws to LogThrown, which turns it into text and passes
 * it to LogWarn the first time that text appears. The counters are atomic because several threads
 * may log.
 */
#include "engine/core/Log.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <ctime>
#include <exception>
#include <mutex>
#include <set>
#include <string>

#include "engine/core/Thrown.h"

static std::atomic<int> s_warnings = 0;  // the server warns too, beside the game
static std::atomic<int> s_thrown = 0;
static bool s_info = false;

// A line at once: several threads write. Whoever reads information wants to know when it was.
static void Write(const char* kind, const char* format, va_list arguments) {
    char line[1000], time[32] = "";
    if (std::time_t now = std::time(nullptr); s_info) {
        std::tm parts{};
        std::strftime(time, sizeof time, "%Y-%m-%d %H:%M:%S ", localtime_r(&now, &parts));
    }
    // Text beyond 999 characters is cut off, not overrun.
    std::vsnprintf(line, sizeof line, format, arguments);
    std::fprintf(stderr, "%s%s%s\n", time, kind, line);
}

void LogInfo(const char* format, ...) {
    if (!s_info)
        return;
    va_list arguments;
    va_start(arguments, format);
    Write("", format, arguments);
    va_end(arguments);
}

void LogWarn(const char* format, ...) {
    ++s_warnings;
    va_list arguments;
    va_start(arguments, format);
    Write("warning: ", format, arguments);
    va_end(arguments);
}

int WarningCount() { return s_warnings; }
int ThrownCount() { return s_thrown; }

void SetLogInfo(bool on) { s_info = on; }

// What throws in each frame would bury all else.
static bool IsNew(const std::string& line) {
    static std::mutex s_mutex;
    static std::set<std::string> s_lines;
    std::lock_guard lock(s_mutex);
    return s_lines.insert(line).second;
}

void LogThrown(std::string_view place) {
    ++s_thrown;
    std::string line = std::string(place) + ": ";
    try {
        // Throws the current exception again to learn its type, so this must be called from inside
        // a catch block.
        throw;
    } catch (const std::exception& error) {
        line += error.what();
    } catch (...) {
        line += "something was thrown";
    }
    // A repeated text isn't printed but still counts as a warning; LogWarn does its own counting.
    if (IsNew(line))
        LogWarn("%s", line.c_str());
    else
        ++s_warnings;
}
