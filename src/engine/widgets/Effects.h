#pragma once

#include "engine/anim/Figure.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"

// Small motions that layouts give to their parts: script="ButtonScale". Each runs by itself.

// Goes up and down for ever, after a moment of its own.
class FloatingAnimation : public Component {
public:
    void OnFirstFrame() override;

    float floatHeight = 0.5f;  // in the world
    float floatDuration = 1;
};

// Swims or strolls to and fro for ever, and looks where it goes; its picture looks to the right.
class Roaming : public Component {
public:
    void OnFirstFrame() override;

    float distance = 200;  // along its parent; below 0 it sets out to the left
    float seconds = 8;     // for one way
    bool turns = true;

private:
    Task Roam();
};

// Sways around its pivot like weed in the water or a lantern in the wind.
class Swaying : public Component {
public:
    void OnFirstFrame() override;

    float turn = 4;  // degrees to each side
    float seconds = 2.4f;
};

// Lids over open eyes: they close for a moment now and then.
class Blinking : public Component {
public:
    void OnShow() override { Start(Blink()); }

private:
    Task Blink();
};

// Hovers as long as it is told to.
class XuanFuEffect : public Component {
public:
    void OnCreate() override { oldPos = Owner().LocalPosition(); }
    void OnShow() override;
    void SetInEffect(bool inEffect);

    bool isInEffect = false;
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

// What wants attention nods and shakes itself now and then.
class Beckoning : public Component {
public:
    void OnShow() override;
    void OnHide() override;
};

// Some figures that haunt a place: now and then a ghost appears for a moment, and a coal glows up.
class SpineAniCtl : public Component {
public:
    using Figures = std::vector<Ref<Figure>>;

    void OnCreate() override;
    void OnShow() override;

    Figures ghostList, briquetttesList;

private:
    Task Haunt();
    Task Burn();
};

// A glow that comes and goes over the picture beside it.
class Glinting : public Component {
public:
    void OnFirstFrame() override;
    void StartGlinting();
    void StopGlinting();

    Color color{255, 0, 255};  // only its hue and saturation count
    float minBrightness = 0, maxBrightness = 0.5f;
    float rate = 1;            // a second
    bool autoStart = false;

private:
    void Validate();
};

// Light that runs over its object once each time it is shown; the object masks it.
class Gleam : public Component {
public:
    void OnShow() override;

    float delay = 0.6f;

private:
    Ref<Object> light = Child("light");
};

// Shrinks under the finger, for what is no button.
class ButtonScale : public Component, public Touchable {
public:
    void OnFirstFrame() override { originalscale = Owner().LocalScale(); }
    void OnPress(const Touch&) override { Scale(scalefactor); }
    void OnRelease(const Touch&) override { Scale(1); }

    float scalefactor = 0.9f;
    float animationDruation = 0.2f;

private:
    void Scale(float factor);

    Vec3 originalscale{1, 1, 1};
};

// A place that can be touched but not seen.
class AreaItem : public Component {
public:
    void OnFirstFrame() override;
};

// Lets a finger draw on the line beside it.
class DrawLine : public Component {
public:
    void OnUpdate() override;
};

// An effect that nobody looks after ends with its last particle.
class StopParticleScript : public Component {
public:
    void OnParticleStop() { Owner().Destroy(); }
};
