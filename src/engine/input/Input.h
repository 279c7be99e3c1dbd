#pragma once

#include <functional>
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class Component;

// Where fingers, mouse and keys come in, from the window as from a script, and go on to whatever is touched.
class Input {
public:
    static void Press(int id, Vec2 screen);
    static void Move(int id, Vec2 screen);
    static void Release(int id);
    // Canvas units by which a finger slips in the frame in which it is lifted. Scripts and tests have a person's.
    static constexpr float kPerson = 1.5f;
    static inline float slips = 0;
    static void Cancel(int id);
    static void CancelAll();
    static void Wheel(float steps);
    static void Type(const std::string& text);
    enum class Key { Back, Erase, Enter };
    static void Strike(Key key);

    // Hands on what has come since the last frame.
    static void Step();
    static void Reset();

    // Typed text goes to the component that asked last, until it lets go or ends or something else is touched.
    struct Typist {
        Ref<Component> owner;
        std::function<void(const std::string&)> text;
        std::function<void(Key)> key;
        std::function<void()> lost;  // somebody else writes now, or nobody
    };
    static void Focus(Typist typist);
    static void Unfocus(const Component& owner);
    static bool Focused(const Component& owner);
    // The back key, when nobody types.
    static void OnBack(std::function<void()> callback);
};
