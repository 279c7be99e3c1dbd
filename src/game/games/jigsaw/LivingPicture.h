#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"

// The picture of a jigsaw, whole again. Something in it moves, once, and whenever somebody taps it.
class LivingPicture : public Component, public Touchable {
public:
    void SetPicture(int chapter, int level);
    // Returns how many seconds it takes.
    float Play();
    void OnClick(const Touch&) override { Owner().SendUp("PlayPicture"); }

private:
    struct Part {
        Ref<Object> object;
        Vec2 home;
        bool comesLater = false;
    };
    static void SendHome(const Part& part);

    int m_chapter = 0, m_level = 0;
    std::vector<Part> m_parts;
};
