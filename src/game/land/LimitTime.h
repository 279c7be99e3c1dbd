#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "game/core/Hook.h"

// Something stays on the board only for a while, and tells how long still. What the player hasn't finished with waits; then
// it goes.
class LimitTime : public Component {
public:
    struct Stay {
        std::function<int64_t()> left;  // seconds
        std::function<bool()> busy;     // it can't go yet
        std::function<void()> over;
    };
    // Seconds until all of a family go, however long one of them might stay; 0 for none
    static inline Hook<int64_t(const std::string& family)> allGoIn;
    // In the place of what it has told so far
    static void Show(Object* item, Stay stay);
    static Sought<Object> Of(const Object* item);
    // What an item says at its foot hangs one below the other: how far it is worked off, how long it stays, and what else.
    static void Arrange(const Object& item);

private:
    Task Watch(Stay stay);
};
