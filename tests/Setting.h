#pragma once

#include <cstdlib>

// What the environment says, such as SEED=3
inline int Setting(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}
