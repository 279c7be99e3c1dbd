#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Label.h"

// Gives its object the size of the text that it shows, so that rows and bubbles close around it. The size that the
// object has at first is the most that it takes: there the text shrinks or wraps.
class FitText : public Component {
public:
    void OnCreate() override;
    // What a row leaves to it.
    void SetRoom(float width);

private:
    void Settle();

    Vec2 m_most;
    float m_room = 1e9f;
};

// A plate that grows with the text on it, and never gets narrower than it was drawn.
class FitPlate : public Component {
public:
    void OnCreate() override;
    void OnChildren() override { Settle(); }

    float rim = 136;  // what it takes beside the text

private:
    void Settle();

    float m_least = 0;
};

// A plate with a name on it, the first text among its parts. Where the name would have to shrink, it grows to the right, by so
// many units at most; its other parts keep their places from the left.
class NamePlate : public Component {
public:
    void OnFirstFrame() override;

    float most = 84;

private:
    void Settle();

    Ref<Label> m_name;
    float m_room = 0, m_grown = 0;
};
