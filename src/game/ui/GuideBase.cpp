/*
 * Keeps a lit hole over one target and decides frame by frame whether the veil around it holds or
 * lets go. Guid starts a lesson: it releases the former target, stores the new one and has Hold
 * and Frame bring up the veil and cut the hole. From then on OnUpdate tests the target and
 * switches through Hold, whose time stamps drive both the letting go and the player's patience.
 * TakesPoint settles which touches the veil swallows.
 */
#include "game/ui/GuideBase.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

COMPONENT(GuideBase, Veil);

constexpr float kCorner = 10.4f;
constexpr double kOutOfReach = 1, kPatience = 4;  // seconds
constexpr float kFade = 0.18f;

void GuideBase::OnCreate() {
    SetTint(Color(0x14, 0x16, 0x2A).WithAlpha(0.62f));
    m_arrowUI->SetActive(false);
}

void GuideBase::OnShow() {
    Veil::OnShow();
    Owner().SetAlpha(0);
    Fade(true);
}

void GuideBase::OnHide() {
    StandOut(false);
    Veil::OnHide();
}

void GuideBase::Fade(bool seen) {
    Tweens::Kill(&Owner());
    FadeTo(&Owner(), seen ? 1 : 0, kFade);
}

void GuideBase::Leave() {
    Drawing::GoOver(kFade);
    Owner().Destroy();
}

void GuideBase::Guid(Object* target, int maskType) {
    if (!target)
        return;
    if (target->Size() == Vec2())
        LogWarn("a lesson shows %s, which has no size", target->Path().c_str());
    SideButtons::Reveal(target);
    // This must come before m_target changes, or the former target would go on standing out with
    // nothing left to put it back.
    StandOut(false);
    m_target = target;
    m_maskType = maskType;
    m_guides = true;
    israycast = false;
    // Forgetting the old corners makes Frame cut anew when the same target comes again with
    // another mask type.
    m_framed = {};
    Hold(true);
    Frame();
}

// At scale 0 it lives on without being seen or touched.
void GuideBase::Hold(bool holds) {
    m_letGo = !holds;
    m_begun = m_reached = Clock::Time();
    Owner().SetLocalScale(holds ? 1 : 0);
    StandOut(holds);
}

void GuideBase::StandOut(bool stands) const {
    if (!m_target || !m_target->GetUp<Collider>())
        return;
    Collider::Mean(stands ? m_target.Get() : nullptr);
    thingStandsOut(*m_target, stands);
}

bool GuideBase::PointsAt(const Object& thing) const {
    const Object* item = m_letGo ? nullptr : m_pointed.item.Get();
    return item && (item == &thing || item->IsUnder(thing));
}

bool GuideBase::AnyPointsAt(const Object& thing) {
    return std::ranges::any_of(Scene::FindAll<GuideBase>(), [&](const GuideBase* lesson) { return lesson->PointsAt(thing); });
}

bool GuideBase::CanBeTouched() const {
    return m_target->Shown() && m_target->WorldScale().x != 0 && View::Shows(m_target->Position()) &&
           !PopupQueue::IsCovered(*m_target, &Owner());
}

void GuideBase::Frame() {
    Vec3 corners[4];
    m_target->Corners(corners);
    Vec2 low = Owner().ToLocal(corners[0]), high = Owner().ToLocal(corners[2]);
    if (std::exchange(m_framed, {low, high}) == std::pair(low, high))
        return;
    Vec2 centre = (low + high) * 0.5f, size = high - low;
    if (m_maskType == Circle)
        CreateCircleMask(centre, size.x / 2);
    else if (m_maskType == Rectangle)
        CreateRectangleMask(centre, size);
    else
        CreateCircleRectangleMask(centre, size, kCorner);
    if (m_pointed.item)
        ShowArrowUI(m_pointed.item, m_pointed.direction, m_pointed.away);
}

void GuideBase::OnUpdate() {
    if (!m_guides)
        return;
    if (!m_target) {
        // PointsAt and HasLetGo go by this flag, so it is set although the whole veil is switched
        // off next.
        m_letGo = true;
        return Owner().SetActive(false);
    }
    // If the target was last reachable at 10.0 s, the veil still holds at 11.0 and lets go in the
    // first update after that. Reachable again at 12.5, it is held and framed in that same update,
    // and the patience counts afresh until 16.5.
    const bool reached = CanBeTouched();
    if (reached && m_letGo)
        Hold(true);
    else if (reached)
        m_reached = Clock::Time();
    else if (!m_letGo && Clock::Time() - m_reached > kOutOfReach)
        Hold(false);
    if (!m_letGo)
        Frame();
}

void GuideBase::TapDark() {
    if (m_guides && HadEnough())
        LeadOn();
}

bool GuideBase::HadEnough() const { return Clock::Time() - m_begun > kPatience; }

void GuideBase::LeadOn() {
    auto button = m_target ? m_target->Get<Button>() : nullptr;
    if (givenUp) {
        Leave();
        givenUp();
    } else if (button && button->Interactive())
        button->Click();
    else
        Owner().SetActive(false);
}

void GuideBase::CreateCircleMask(Vec2 pos, float rad) { SetHole(Hole{Shape::Circle, pos, {2 * rad, 2 * rad}}); }

void GuideBase::CreateRectangleMask(Vec2 pos, Vec2 widthAndHeight) { SetHole(Hole{Shape::Box, pos, widthAndHeight}); }

void GuideBase::CreateCircleRectangleMask(Vec2 pos, Vec2 widthAndHeight, float raid) {
    SetHole(Hole{Shape::Box, pos, widthAndHeight, raid});
}

// On the other side where the screen ends: buttons stand at its edge.
void GuideBase::ShowArrowUI(Object* item, int direction, int doffy) {
    constexpr float kSwing = 23;
    // The wished direction is kept, not the side chosen below, so that each new framing of a
    // moving target can choose again.
    m_pointed = {item, direction, doffy};
    Tweens::Kill(m_arrowUI);
    m_arrowUI->SetActive(true);
    const Vec2 middle = Owner().ToLocal(item->Position());
    const float away = item->Size().y / 2 + float(doffy);
    // With an item 100 high, a doffy of 20 and direction 1, the arrow starts 70 above the middle
    // and swings to 93; half its own height comes on top for the test. It changes sides only if
    // the other one fits.
    auto fits = [&](int side) {
        const Vec2 end = middle + Vec2(0, (away + kSwing + m_arrowUI->Size().y / 2) * float(side));
        return View::Shows(Owner().ToWorld(end));
    };
    const float side = float(!fits(direction) && fits(-direction) ? -direction : direction);
    m_arrowUI->SetLocalPosition(middle + Vec2(0, away * side));
    m_arrowUI->SetLocalScale({1, side, 1});
    MoveLocalY(m_arrowUI, middle.y + (away + kSwing) * side, 0.8f).SetLoops(-1, Loop::BackAndForth);
}

// A dialog's cross, the gallery's buttons, and those beside a picture
bool GuideBase::LeadsOut(Vec3 world) const {
    static constexpr const char* kWays[] = {"view/close", "back", "home", "right"};
    return std::ranges::any_of(kWays, [&](const char* way) {
        auto button = Owner().Parent()->Find(way);
        return button && button->Shown() && button->Box().Holds(button->ToLocal(world));
    });
}

bool GuideBase::TakesPoint(Vec3 world) const {
    // The target's own box decides, not the shape of the hole: a tall target under a circle takes
    // touches beyond the lit part too. Ways out come first, so that even israycast can't block
    // them.
    return !LeadsOut(world) && (israycast || !m_target || !m_target->Box().Holds(m_target->ToLocal(world)));
}
