#pragma once

#include <string>

// What the store holds for the device itself. All else under a key of its own belongs to the progress that is played there: it
// travels in the cloud document, and goes when another progress takes its place. Whoever keeps something new for the device adds its
// key to the list in the source.
class DeviceKeys {
public:
    static bool Has(const std::string& key);
    // Also when its player logs out, and somebody else begins.
    static bool StayAtLogOut(const std::string& key);
    // Also when their account has ended: the next story keeps the names of the last one, for which something paid may still be on its way.
    static bool StayAtEnd(const std::string& key);
};
