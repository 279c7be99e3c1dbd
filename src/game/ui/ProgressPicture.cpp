/*
 * Draws progress on numbered child objects, each in the manner its tag names. A single number is
 * first split into one share per part, and both ways then meet in Show for a list. That compares
 * the new shares with those shown last and passes on only the parts that differ.
 */
#include "game/ui/ProgressPicture.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"

COMPONENT(ProgressPicture, Component);

constexpr float kGlide = 0.8f;

// Parts count from 1, so part 1 reads index 0. A part beyond the end of the list counts as not
// begun.
static float Done(const std::vector<float>& parts, int part) {
    return part <= int(parts.size()) ? std::clamp(parts[size_t(part - 1)], 0.f, 1.f) : 0;
}

void ProgressPicture::Show(const std::vector<float>& parts) {
    // The first time, every numbered part is set, even at 0, and none leaps.
    bool first = m_shown.empty();
    for (Object* child : Owner().Children())
        if (int part = ToInt(child->Name()); part > 0)
            if (float done = Done(parts, part); first || done != Done(m_shown, part))
                ShowPart(*child, done, !first && done == 1);
    m_shown = parts;
}

void ProgressPicture::Show(float done) {
    int last = 0;
    for (Object* child : Owner().Children())
        last = std::max(last, ToInt(child->Name()));
    // With four parts, 2.5 becomes 1, 1, 0.5 and 0.
    std::vector<float> parts;
    for (int part = 0; part < last; ++part)
        parts.push_back(std::clamp(done - float(part), 0.f, 1.f));
    Show(parts);
}

static void Fill(Image* image, float amount) {
    NumberTo(&image->Owner(), image->FillAmount(), amount, kGlide, [image](float now) { image->SetFillAmount(now); });
}

void ProgressPicture::ShowPart(Object& part, float done, bool leaps) const {
    bool whole = done == 1;
    if (part.tag == "rise")
        return void(MoveLocalY(&part, done * Owner().Size().y, kGlide).SetEase(Ease::InOutSine));
    // "light" is visible when whole and "before" when not, so one comparison serves both. Without
    // a leap the change takes no time.
    if (part.tag == "light" || part.tag == "before")
        FadeTo(&part, whole == (part.tag == "light") ? 1 : 0, leaps ? kGlide : 0);
    else
        for (auto* image : part.AllDown<Image>(true))
            if (part.tag == "level")
                Fill(image, done);
            else
                image->SetLook(whole ? Look::Normal : Look::Grey);
    if (leaps)
        PunchScale(&part, 0.12f, 0.5f);
}
