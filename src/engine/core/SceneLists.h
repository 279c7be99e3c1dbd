#pragma once

#include <cstdint>
#include <memory>

class Component;
class Object;

// What the scene keeps about its objects, told by them as they change. For the engine's own use.
class SceneLists {
public:
    static void Named(Object& object, bool exists);
    static void Typed(Component& component, bool exists);
    static void Running(Component& component, bool running);
    static void Leaving(Object& object);
    // Keeps a removed component until the frame's end: it may be running still.
    static void Retire(std::unique_ptr<Component> component);
    // The tree or a depth has changed: what is drawn before what must be worked out again.
    static void TreeChanged() { ++s_order; }
    static void OrderChanged() { ++s_order; }
    static uint32_t Order() { return s_order; }

private:
    static inline uint32_t s_order = 1;
};
