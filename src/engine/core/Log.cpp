#include "engine/core/Log.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <ctime>
#include <exception>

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

void LogThrown(std::string_view place) {
    ++s_thrown;
    try {
        throw;
    } catch (const std::exception& error) {
        LogWarn("%.*s: %s", int(place.size()), place.data(), error.what());
    } catch (...) {
        LogWarn("%.*s: something was thrown", int(place.size()), place.data());
    }
}
