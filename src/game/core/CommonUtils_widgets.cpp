/*
 * Adjusts widgets and the camera to what is on the screen: it fits icons, fades and animates
 * objects, scrolls lists and loads pictures. Most methods act directly on the object they are
 * given. IsBytheScreen instead measures where a place appears in the view and sends the wanted
 * camera position as an event. DoEffect returns the running sequence, through which its caller can
 * control the reward's movement.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/input/Touch.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/AssetBundleManager.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"

void CommonUtils::ResizeIcon(float w, float h, Object* widget) {
    Vec2 size = widget->Size();
    // One factor for both sides keeps the proportions, and the 1 keeps small widgets from growing:
    // 200 x 50 in a box of 100 x 100 is scaled by 0.5.
    widget->SetLocalScale(std::min({1.f, w / size.x, h / size.y}));
}

void CommonUtils::SetFade(Object* object) {
    constexpr float kLeft = 150 / 255.f;
    // The alpha is replaced, not multiplied, so fading twice looks the same as once.
    for (Visual* visual : object->AllDown<Visual>(true))
        visual->SetTint(visual->Tint().WithAlpha(kLeft));
}

void CommonUtils::ScrollToItem(ScrollView* list, const Object* entry) {
    float offset = list->OffsetOf(*entry);
    if (list->horizontal)
        list->GlideTo(offset, 0.5f);
    else
        list->SetOffset(offset);
}

Sequence CommonUtils::DoEffect(Object* reward, Object* light) {
    constexpr float kHeight = 4, kLean = 5;
    // Read before the movement begins, since all swings are measured from this height.
    float rest = reward->LocalPosition().y;
    Sequence waiting = Sequence::On(reward);
    // Six strokes of 1.5 seconds go to 4 above and 4 below the resting height in turn.
    for (int swing = 0; swing < 6; ++swing)
        waiting.Append(MoveLocalY(reward, rest + (swing % 2 ? -kHeight : kHeight), 1.5f).SetEase(Ease::Linear));
    // The middle turn covers 10 degrees, twice the others, and gets twice the time, so the shake
    // keeps its pace.
    for (auto [degrees, seconds] : {std::pair(kLean, 0.1f), {-kLean, 0.2f}, {0.f, 0.1f}})
        waiting.Append(RotateTo(reward, degrees, seconds));
    // The last swing ends below the resting height; playing backwards from there avoids a jump at
    // each repeat.
    waiting.SetLoops(-1, Loop::BackAndForth);
    // The light turns by a tween of its own, outside the returned sequence.
    RotateTo(light, 180, 20).SetEase(Ease::Flash).SetLoops(-1, Loop::AddUp);
    return waiting;
}

void CommonUtils::IsBytheScreen(Vec3 place) {
    Vec2 view = View::Main()->WorldToView(place);
    Vec3 push;
    // The push starts at half a unit and grows with the distance past the limit: x = 0.07 gives
    // -0.05 * 10 - 0.5 = -1. The upper limit, 0.75, is reached sooner than those at the sides, and
    // the lower edge has none.
    if (view.x < 0.12f)
        push.x = (view.x - 0.12f) * 10 - 0.5f;
    if (view.x > 0.88f)
        push.x = (view.x - 0.88f) * 10 + 0.5f;
    if (view.y > 0.75f)
        push.y = (view.y - 0.75f) * 10 + 0.5f;
    // One request for both ways: a second one would take the place of the first.
    if (push != Vec3())
        EventManager::dispatchEvent(EventType::MOVECAMERA, View::Main()->Owner().Position() + push);
}

bool CommonUtils::IsPointerOverUIObject() {
    // One finger over a widget is enough; with no touches the answer is no.
    for (int i = 0; i < Touches::Count(); ++i)
        if (Touches::OverWidget(Touches::At(i)))
            return true;
    return false;
}

void CommonUtils::LoadExplorTaskIcon(Image* image, const std::string& path, Vec2 size) {
    AssetBundleManager::FitPicture(image, "explortaskIcon/" + path + ".png", size);
}

void CommonUtils::LoadFindFaultImage(Image* image, const std::string& path, Vec2 size) {
    const double begun = Clock::Running();
    AssetBundleManager::FitPicture(image, path, size);
    LogInfo("消耗时间path%.0f", (Clock::Running() - begun) * 1000);
}
