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
    // This object came, left or lies at another depth, or it decides anew how what is below it is drawn. What shares its top
    // object is put into order again, and nothing else.
    static void OrderChanged(const Object& object);
    // Another number after each change: of all that there is, and of one top object with what is below it.
    static uint32_t Order() { return s_order; }
    static uint32_t OrderOf(const Object& top);

private:
    static inline uint32_t s_order = 1;
};
