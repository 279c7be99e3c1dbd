/*
 * Splits an amount into shares, gives each to an icon and flies it in two curves to the widget
 * tagged with the item's id. The entry points differ in the number of icons and in the function
 * that chooses the way, and all go through Fly, Create and Send. A share is counted by Settle, on
 * landing or on destruction, whichever comes first. Where no widget can take the icons, the whole
 * amount is counted at once.
 */
#include "game/ui/FlyingReward.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/Currency.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/Purse.h"

COMPONENT(FlyingReward, Component);

// Registers during static initialisation, so callers of the hook can send icons without knowing
// this class; the comma expression only yields a value to initialise.
static const bool s_flies = (Hooks::rewardFlies.Add(FlyingReward::FlySceneGoldItem), true);

constexpr int kMostIcons = 5;
constexpr float kBetween = 0.08f;  // seconds from icon to icon
constexpr int kSegments = 12;

namespace {
// An icon's way: to a turning point near its start, then to where it lands. Lengths are canvas units; both curves bend
// towards `side`.
struct Way {
    // An offset from the icon's start, not a position: Send adds the two.
    Vec3 turn;
    Vec3 side;
    float hopBend, hopSeconds;
    float flightBend, flightSeconds;
    Ease ease;
};
}

static Way CalmWay(const std::string& itemId) {
    // The sign turns both curves over: stamina and experience get bends of 56 and -15, the rest
    // -56 and 15.
    float up = itemId == ItemIds::stamina || itemId == ItemIds::experience ? -1 : 1;
    // Nothing here is random, so icons of one call share a path and only their waits keep them
    // apart.
    return {{50.5f, -50.5f}, {0, 1}, -56 * up, 0.3f, 15 * up, 0.96f, Ease::OutQuad};
}

// Experience and stamina scatter to the right, other currencies to the left; an event's points rise first.
static Way ScatteredWay(const std::string& itemId) {
    bool right = itemId == ItemIds::experience || itemId == ItemIds::stamina;
    bool left = !right && Currency::Of(ToInt(itemId));
    // Fly asks for a way per icon, so each gets its own turning point.
    Vec3 turn(float(Random::Range(-37, 111)), -float(Random::Range(55, 111)));
    if (left)
        turn.x = -turn.x;
    else if (!right)
        turn = Vec3(-float(Random::Range(-27, 111)), float(Random::Range(37, 111)));
    float bend = left ? 1 : -1;
    return {turn, {1, 0}, -139 * bend, 0.4f, 101 * bend, 0.4f, Ease::Linear};
}

static Tween Along(Object* icon, Vec3 from, Vec3 to, Vec3 side, float bend, float seconds) {
    Vec3 control = CommonUtils::CalcControlPosUp(from, to, bend, side);
    return PathTo(icon, BezierUtils::GetBeizerPointList(from, control, to, kSegments), seconds, false, true);
}

static void Send(Object* icon, Object* spot, const std::string& itemId, const Way& way, float wait) {
    // All three points are in the space of the icon's parent. The end is taken once, so a spot
    // that moves later isn't followed.
    Vec3 start = icon->LocalPosition(), turn = start + way.turn, end = icon->Parent()->ToLocal(spot->Position());
    icon->SetLocalScale(0);
    Sequence flight = Sequence::On(icon);
    // The delay of Later is read now, so it holds even if that object is gone before the flight
    // starts.
    flight.Wait(FlyingReward::Later::Seconds() + wait);
    flight.Append(Along(icon, start, turn, way.side, way.hopBend, way.hopSeconds).SetEase(way.ease));
    flight.Join(ScaleTo(icon, 1, 0.15f).SetEase(Ease::OutBack));
    flight.Append(Along(icon, turn, end, way.side, way.flightBend, way.flightSeconds).SetEase(way.ease));
    flight.Join(ScaleTo(icon, 0.8f, way.flightSeconds));
    // Only the first icon has a wait of 0, so a group sounds once; Later's delay isn't part of
    // wait and doesn't change that. The spot is held as a Ref because it may vanish during the
    // flight.
    flight.OnEnd([=, icon = Ref<Object>(icon), spot = Ref<Object>(spot)] {
        if (const Currency* currency = Currency::Of(ToInt(itemId)); currency && wait == 0)
            Sounds::Play(currency->sound);
        if (spot && !Tweens::Running(spot))
            PunchScale(spot, 0.2f, 0.3f);
        // Counts the share now; the Settle in OnDestroy then finds 0 and adds nothing.
        icon->Get<FlyingReward>()->Settle();
        icon->Destroy();
    });
}

Object* FlyingReward::GetTagetIcon(const std::string& itemId) {
    auto canvas = Scene::Find("Canvas");
    // Goes from the last child to the first, so the topmost layer wins. Without a canvas it starts
    // at -1 and the result is null.
    for (int i = canvas ? canvas->ChildCount() - 1 : -1; i >= 0; --i) {
        Object* layer = canvas->ChildAt(i);
        if (!layer->Shown())
            continue;
        if (Object* spot = layer->tag == itemId ? layer : Scene::FindTagged(itemId, *layer))
            return spot;
    }
    return nullptr;
}

static void Fly(const std::string& itemId, Vec3 from, int amount, int icons, Way (*way)(const std::string&)) {
    if (amount < 1 || icons < 1)
        return;
    Object* spot = FlyingReward::GetTagetIcon(itemId);
    if (!spot)
        return FlyingReward::FlyComplete(itemId, amount);
    spot = LandsIn(spot);
    for (int i = 0; i < icons; ++i) {
        // The remainder goes to the first icons, one each: 17 on five icons gives 4, 4, 3, 3, 3.
        int share = amount / icons + (i < amount % icons);
        Object* icon = FlyingReward::Create(itemId, share, Scene::Find("Canvas"), from);
        Send(icon, spot, itemId, way(itemId), kBetween * float(i));
    }
}

void FlyingReward::FlyGoldItem(const std::string& itemId, Vec3 startPos, int money) {
    // Small amounts get an icon per unit: 3 sends three icons, 40 sends five.
    FlyGoldTiliItem(itemId, startPos, money, std::min(money, kMostIcons));
}

void FlyingReward::FlyGoldTiliItem(const std::string& itemId, Vec3 startPos, int money, int flyNum) {
    Fly(itemId, startPos, money, flyNum, CalmWay);
}

// Here flyNum is the whole amount; the number of icons is derived from it.
void FlyingReward::FlySceneGoldItem(const std::string& itemId, Vec3 startPos, int flyNum) {
    Fly(itemId, startPos, flyNum, std::min(flyNum, kMostIcons), ScatteredWay);
}

Object* FlyingReward::Create(const std::string& itemId, int share, Object* parent, Vec3 from) {
    Object* icon = Object::Create("reward", parent);
    icon->SetSize({54, 54});
    Image& image = icon->Add<Image>();
    image.touch = false;
    image.SetPicture(ItemRows::IconOf(itemId));
    FlyingReward& reward = icon->Add<FlyingReward>();
    reward.m_itemId = itemId;
    reward.m_share = share;
    icon->SetPosition(from);
    return icon;
}

bool FlyingReward::AnyFlies() {
    auto canvas = Scene::Find("Canvas");
    // Looks only at direct children of the canvas, where Fly puts its icons; those of FlyUIGold
    // hang from its own object.
    return canvas && std::ranges::any_of(canvas->Children(), [](const Object* part) { return part->Get<FlyingReward>() != nullptr; });
}

void FlyingReward::Settle() {
    // The share is zeroed before it is counted, so further calls do nothing.
    if (int share = std::exchange(m_share, 0))
        FlyComplete(m_itemId, share);
}

void FlyingReward::FlyComplete(const std::string& itemId, int addNum) {
    // An id without a currency changes nothing. The currency's show is a pointer to a member of
    // playInfoCtl, called here with the amount.
    if (const Currency* currency = Currency::Of(ToInt(itemId)))
        (GameData::Instance().playInfoCtl.*currency->show)(addNum);
}
