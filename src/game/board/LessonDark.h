#pragma once

#include <vector>

#include "engine/core/Math.h"
#include "engine/widgets/Veil.h"

// What is dark around a lesson on a board: all but the places that it is about, which it follows whatever the camera and the
// window do.
//
// It is never without a way out: who taps it when there was time to read what is said has had enough, and the lesson above hears
// "TapDark". That does for them what it asks for, or ends, whatever has become of the things that it is about.
class LessonDark : public Veil {
public:
    void OnCreate() override;
    void OnUpdate() override;

    // A step begins.
    void ShowAround(std::vector<Vec3> places);
    // The part of the screen that they take
    const Rect& Shown() const { return m_shown; }

    float patience = 4;  // seconds

private:
    void TapDark() override;
    Hole Around();

    std::vector<Vec3> m_places;
    Rect m_shown;
    double m_begun = 0;
};
