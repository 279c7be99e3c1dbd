#pragma once

#include <functional>
#include <string>
#include <utility>

#include "engine/core/Log.h"

// Hears, while it lives, of each child that a component asks for as it is made, and that isn't there: whoever builds a
// layout can tell where that was written.
class MissingChild {
public:
    using Hear = std::function<void(const std::string& path)>;

    explicit MissingChild(Hear hear) : m_outer(std::exchange(s_hear, std::move(hear))) {}
    ~MissingChild() { s_hear = std::move(m_outer); }
    MissingChild(const MissingChild&) = delete;

    static void Tell(const std::string& path) {
        if (s_hear)
            s_hear(path);
        else
            LogWarn("a component has no child \"%s\"", path.c_str());
    }

private:
    static inline Hear s_hear;
    Hear m_outer;
};
