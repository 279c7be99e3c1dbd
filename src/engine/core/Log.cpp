#include "engine/core/Log.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <exception>

static std::atomic<int> s_warnings = 0;  // the server warns too, beside the game
static bool s_info = false;

static void Write(const char* kind, const char* format, va_list arguments) {
    std::fprintf(stderr, "%s", kind);
    std::vfprintf(stderr, format, arguments);
    std::fputc('\n', stderr);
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

void SetLogInfo(bool on) { s_info = on; }

void LogThrown(std::string_view place) {
    try {
        throw;
    } catch (const std::exception& error) {
        LogWarn("%.*s: %s", int(place.size()), place.data(), error.what());
    } catch (...) {
        LogWarn("%.*s: something was thrown", int(place.size()), place.data());
    }
}
