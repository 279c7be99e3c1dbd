#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

// Motions of things that belong to a picture and are never touched. Each runs by itself while it is seen.

// Comes, goes its way and is gone, again and again: a bubble, smoke, a ring on the water, a bee with its pail.
class Passing : public Component {
public:
    void OnCreate() override;
    void OnShow() override { Start(Pass()); }
    void OnHide() override;

    std::string way;         // "40,20 90,60", counted from its place; without one it stays there
    float seconds = 3;
    float pause = 0;         // at least so long until it comes again, at most twice
    float first = 0;         // so long until it comes for the first time; below 0 it has been on its way so long
    float from = 1, to = 1;  // its size in the beginning and in the end
    bool steady = false;     // always equally fast

private:
    Task Pass();

    std::vector<Vec3> m_way;
    Vec3 m_home;
    float m_alpha = 1;
};

// Turns round and round: rays, a wheel, a mill's sails.
class Turning : public Component {
public:
    void OnFirstFrame() override;

    float seconds = 24;  // for one turn; below 0 the other way
};

// An hourglass: it is turned over, its sand runs down, and it is turned over again.
class Hourglass : public Component {
public:
    void OnShow() override;
    void OnHide() override;
};

// Lifts its children one after another, again and again: the body of a dragon, a crowd, bunting.
class Rippling : public Component {
public:
    void OnFirstFrame() override;

    float lift = 6;
    float seconds = 1.4f;  // up, or down
    float lag = 0.12f;     // of each behind the one before
};

// Light that is never quite still: a window, a lamp, a fire.
class Flickering : public Component {
public:
    void OnFirstFrame() override;

    float low = 0.55f;  // the part of its light that stays
    float seconds = 0.8f;
};
