#pragma once

#include <cstdlib>
#include <ctime>
#include <optional>
#include <string>

// Where the player lives while there is one of these, wherever the test runs.
class TimeZone {
public:
    explicit TimeZone(const char* zone) {
        if (const char* before = std::getenv("TZ"))
            m_before = before;
        Set(zone);
    }
    TimeZone(const TimeZone&) = delete;
    ~TimeZone() { Set(m_before ? m_before->c_str() : nullptr); }

private:
    static void Set(const char* zone) {
        zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
        tzset();
    }
    std::optional<std::string> m_before;
};
