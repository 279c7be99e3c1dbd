/*
 * Lets a sign answer a tap that landed on the thing below it. Shown signs register in s_signs;
 * Take asks them through Takes, keeps the topmost and calls its Tap. That clicks the sign's button
 * or, where there is none, raises taken and sends the message named by click.
 */
#include "game/board/SignTap.h"

#include <algorithm>
#include <vector>

#include "engine/core/Object.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/View.h"
#include "engine/draw/Visual.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/CommondInfo.h"
#include "game/ui/GuideBase.h"

COMPONENT(SignTap, Component, Answer);
SETTINGS(SignTap, click, sparesSmall);

static std::vector<SignTap*> s_signs;

// Over free ground a button hears its taps itself.
void SignTap::OnCreate() {
    if (auto button = Owner().Get<Button>())
        button->clicked.Listen(this, [this] { taken(Owner()); });
}

// The list holds plain pointers to shown signs, so OnHide has to take each one out again.
void SignTap::OnShow() { s_signs.push_back(this); }
void SignTap::OnHide() { std::erase(s_signs, this); }

static bool LiesOver(const Object& one, const Object& other) {
    // A sign without a Visual lies over nothing; a thing without one lies below any sign that has
    // one.
    const auto look = one.GetDown<Visual>(), below = other.GetDown<Visual>();
    return look && (!below || DrawOrder::Above(*look, *below));
}

static bool IsSmall(const Object& thing) {
    auto move = thing.GetUp<BaseMoveCtl>();
    return move && move->dragType == 0;
}

bool SignTap::Takes(Vec3 world, const Object& thing) const {
    const bool isSeen = Owner().WorldAlpha() > 0 && Owner().WorldScale().x != 0;
    auto covers = [this](Vec3 place) { return Owner().Box().Holds(Owner().ToLocal(place)); };
    if (!isSeen || !covers(world) || !LiesOver(Owner(), thing))
        return false;
    // A small thing keeps the tap only if the sign covers its middle as well; at its rim the sign
    // still answers.
    return !(sparesSmall && IsSmall(thing) && covers(thing.ToWorld(thing.Box().Centre())));
}

void SignTap::Answer() { Owner().SendNearest(click); }

void SignTap::Tap() {
    // For a button, the listener from OnCreate raises taken, so only the other path does it here.
    if (auto button = Owner().Get<Button>())
        return button->Click();
    taken(Owner());
    Answer();
}

// A lesson and the magnets mean the things themselves.
bool SignTap::Take(const Touch& touch, const Object& thing) {
    if (GameCameraCtl::lessonRuns() || GuideBase::AnyPointsAt(thing) || CommondInfo::usemagent || CommondInfo::zoousemagent)
        return false;
    const Vec3 place = View::ToWorld(touch.start);
    const Collider* hit = Collider::Topmost(place);  // the thing, or a bubble of its own
    // A sign has to lie over the bubble that was hit, not merely over the thing that carries it.
    const Object& seen = hit && hit->Owner().IsUnder(thing) ? hit->Owner() : thing;
    SignTap* top = nullptr;
    for (SignTap* sign : s_signs)
        if (!sign->Owner().IsUnder(thing) && sign->Takes(place, seen) && (!top || LiesOver(sign->Owner(), top->Owner())))
            top = sign;
    if (!top)
        return false;
    top->Tap();
    return true;
}
