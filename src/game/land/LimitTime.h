#pragma once

#include <functional>

#include "engine/core/Component.h"

// Something stays on the board only for a while, and tells how long still. What the player hasn't finished with waits; then
// it goes.
class LimitTime : public Component {
public:
    struct Stay {
        std::function<int64_t()> left;  // seconds
        std::function<bool()> busy;     // it can't go yet
        std::function<void()> over;
    };
    // In the place of what it has told so far
    static void Show(Object* item, Stay stay);
    static Sought<Object> Of(const Object* item);
    // What else the item says of itself stands below its time.
    static void MakeRoom(const Object* item);

private:
    Task Watch(Stay stay);
};
