#pragma once

#include "engine/anim/Figure.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Small motions that layouts give to their parts. Each runs by itself.

// Goes up and down for ever, after a moment of its own.
class FloatingAnimation : public Component {
public:
    void OnFirstFrame() override;

    float floatHeight = 0.5f;  // in the world
    float floatDuration = 1;
};

// Hovers as long as it is told to.
class XuanFuEffect : public Component {
public:
    void OnCreate() override { oldPos = Owner().LocalPosition(); }
    void SetInEffect(bool inEffect);

    float radius = 8;

private:
    Task Hover();

    Vec3 oldPos;
    float radian = 0;
    TaskRef m_hovering;
};

// One of its children twinkles now and then.
class StarBuLiBuLi : public Component {
public:
    void OnShow() override;

    float scaleTime1 = 0.25f, scaleTime2 = 0.35f;
    float minTime = 0.1f, maxTime = 0.5f;

private:
    Task Twinkle();
};

// A character that changes between two ways of standing about.
class QieAni : public Component {
public:
    void OnFirstFrame() override;

    int num = 1;
};

// An effect that nobody looks after ends with its last particle.
class StopParticleScript : public Component {
public:
    void OnParticleStop() { Owner().Destroy(); }
};
