/*
 * Puts a line of text next to a display and takes it away after five seconds or at the first
 * touch. Show builds the tip beside the display. The first frame finds a height for it and fades
 * it in. Timer and touch both end in Leave, which fades it out and destroys it.
 */
#include "game/player/display/LoadTip.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Label.h"
#include "engine/input/Touch.h"
#include "engine/widgets/Button.h"
#include "game/core/Texts.h"
#include "game/player/start/LoadTipsModel.h"
#include "game/ui/PopupQueue.h"

COMPONENT(LoadTip, Component);

constexpr float kFades = 0.25f;

void LoadTip::Show(const Object& display) {
    // Taking the number also clears it, so a text whose turn falls on a covered map is dropped,
    // not kept for later.
    const int text = std::exchange(LoadTipsModel::Instance().begun, 0);
    if (!text || PopupQueue::MapCovered())
        return;
    Object* tip = Layouts::Create("loadTip", display.Parent());
    tip->At<Label>("Text").SetText(Texts::Of(text));
    tip->SetSiblingIndex(display.SiblingIndex() + 1);
}

// Whether there is something to tap behind it, on the display or on the map.
static bool HidesButton(const Object& tip) {
    auto placeOf = [](const Object& thing) {
        Vec2 size = thing.Size() * thing.WorldScale(), middle = thing.Position().XY();
        return Rect{middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
    };
    return std::ranges::any_of(Scene::FindAll<Button>(), [&, place = placeOf(tip)](const Button* button) {
        return button->Owner().Shown() && placeOf(button->Owner()).Touches(place);
    });
}

// In the middle, most maps have things to do.
void LoadTip::OnFirstFrame() {
    constexpr float kSeconds = 5, kAbove = 220, kBelow = -300, kOverButtons = -124;
    // The last entry repeats the first: if all three heights hide a button, the tip ends up at 220
    // again.
    for (float height : {kAbove, kBelow, kOverButtons, kAbove}) {
        Owner().SetLocalPosition({0, height});
        if (!HidesButton(Owner()))
            break;
    }
    FadeTo(&Owner(), 1, kFades);
    After(&Owner(), kSeconds, [this] { Leave(); });
}

void LoadTip::OnUpdate() {
    if (Touches::Count() > 0)
        Leave();
}

void LoadTip::Leave() {
    // Touches call this frame after frame and the timer may follow; the first call starts the fade
    // and the rest do nothing.
    if (std::exchange(m_leaves, true))
        return;
    FadeTo(&Owner(), 0, kFades);
    Owner().Destroy(kFades);
}
