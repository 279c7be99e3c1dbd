#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class Object;
class OnePicture;
class Visual;

// All visuals that are shown, in the order in which they are drawn, and so which of them lies on top. Each has a number, under
// which others may keep more about it.
class DrawOrder {
public:
    // First its group (a sprite alone, a sorting group, a canvas) by layer, order and depth, then its place within the group
    struct Key {
        uint64_t group = 0;
        uint32_t groupTree = 0;
        uint32_t inside = 0;
        uint32_t tree = 0;

        uint64_t Layer() const { return group >> 60; }
        auto operator<=>(const Key&) const = default;
    };
    struct Place {
        Visual* visual = nullptr;  // none once it is hidden
        Key key;
        Ref<Object> mask;          // the nearest one above
        Ref<OnePicture> whole;     // the highest one above
        bool onCanvas = false;
    };

    static int Add(Visual& visual);
    static void Remove(int number);
    static const Place& Of(int number);
    // The numbers, first drawn first. What is hidden while one goes through them has no visual any more.
    static const std::vector<int>& Settled();

    // The topmost visual at a world point that stops touches and is accepted, from the nearest on. Hidden parts don't count.
    static Visual* Topmost(Vec2 world, const std::function<bool(Visual&)>& accept);
    // Whether a is drawn after, and so above, b.
    static bool Above(const Visual& a, const Visual& b);

private:
    struct Walk;
};
