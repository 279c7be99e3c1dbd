#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// A character's place in a story of two sides: at rest, in front while it speaks, or behind while the other one does.
class SotryRoleItem : public Component {
public:
    void OnCreate() override;
    void SetRoleItemSize(Vec3 normal, Vec3 big);
    void SetToUp(int side);
    void SetToDown();
    void SetToBack();

    static constexpr int kRight = 1, kLeft = 2;

    int speakId = 0;
    Ref<Object> parentUP, parentDown;  // layers before and behind the bubbles
    Ref<Object> leftPos, rightPos;
    Ref<Object> startPos;  // where it rests; without, where it stood at first

private:
    Vec3 m_startPos;
    Ref<Object> m_startParent;
    Vec3 m_normal{1, 1, 1}, m_big{1, 1, 1};
};
