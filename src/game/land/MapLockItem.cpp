#include "game/land/MapLockItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"
#include "game/land/MapOpen.h"
#include "game/ui/DialogManager.h"
#include "game/ui/MapSigns.h"

COMPONENT(MapLockItem, Component, OnClickEvent, ClickPay, ClickPrice, ShowJianTou);

constexpr const char* kEnergyPack = "LockYunPay";
constexpr int kLastOffer = 31, kClearNow = 615, kClearAll = 616;

static const PlayInfo& Player() { return *GameData::Instance().playInfo; }

// A part that its layout lacks ends what needs it, not the game.
void MapLockItem::Show(const char* child, bool shown) const { Ref<Object>(Owner().Find(child))->SetActive(shown); }

void MapLockItem::Write(const char* label, const std::string& text) const {
    Ref<Label>(PartOf<Label>(Owner().Find(label)))->SetText(text);
}

void MapLockItem::UpdateLockState(LevelState state, const Rec<MapUnLockInfo>& area) {
    m_mapUnLockInfo = area;
    m_home = GridManager::MiddleOf(area->mapType);
    m_seen = {};
    Show("need", state == LOCKE);
    Owner().Get<MapSign>()->TurnInto(Owner().Find(state == LOCKE ? "need" : "energy"));
    if (state == LOCKE)
        ShowNeeds();
    else
        ShowEnergy();
}

Rect MapLockItem::ClearOf(Rect seen) {
    constexpr float kLeft = 275, kRight = 112, kTop = 136, kBottom = 92;  // what the display covers, in its units
    float unit = seen.h / Canvas::designSize.y;
    return {seen.x + kLeft * unit, seen.y + kBottom * unit, seen.w - (kLeft + kRight) * unit, seen.h - (kTop + kBottom) * unit};
}

constexpr float kHalfWidth = 120 * View::unit, kAbove = 100 * View::unit, kBelow = 40 * View::unit;  // of one with a control

Vec3 MapLockItem::BesideDisplay(Vec3 place, Rect seen) {
    const float top = seen.y + seen.h;
    if (place.y >= top)  // no half button looks out from behind the counters
        return {place.x, std::max(place.y, top + kBelow), place.z};
    if (!seen.Holds(place.XY()))
        return place;
    auto keep = [](float at, float low, float high) { return low < high ? std::clamp(at, low, high) : (low + high) / 2; };
    const Rect clear = ClearOf(seen);
    return {keep(place.x, clear.x + kHalfWidth, clear.x + clear.w - kHalfWidth),
            keep(place.y, clear.y + kBelow, clear.y + clear.h - kAbove), place.z};
}

static bool IsReady(const Object& marker) { return marker.Find("open")->Active(); }

Rect MapLockItem::Covers(Vec3 place) const {
    constexpr Vec2 kNeeds = Vec2(196, 64) * View::unit;
    constexpr float kPriceFoot = 39 * View::unit, kPriceHeight = 60 * View::unit;
    if (Owner().Find("need")->Active())
        return {place.x - kNeeds.x / 2, place.y - kNeeds.y / 2, kNeeds.x, kNeeds.y};
    if (!IsReady(Owner()) && !Owner().Find("pay")->Active())
        return {place.x - kHalfWidth, place.y + kPriceFoot, 2 * kHalfWidth, kPriceHeight};
    return {place.x - kHalfWidth, place.y - kBelow, 2 * kHalfWidth, kBelow + kAbove};
}

// Of two that touch, the later one moves up or down, to where there is more room.
Vec3 MapLockItem::BesideOthers(Vec3 place, Rect seen) const {
    for (Object* other : Owner().Parent()->Children()) {
        if (other == &Owner())
            break;
        auto marker = other->Active() ? PartOf<MapLockItem>(other) : nullptr;
        if (!marker)
            continue;
        Rect there = marker->Covers(other->Position()), here = Covers(place);
        if (there.Touches(here))
            place.y += there.Centre().y < seen.Centre().y ? there.y + there.h - here.y : there.y - here.y - here.h;
    }
    return place;
}

// Where the display covers the middle of an area that can be opened, the marker stands beside it. One that only tells what the area
// asks for, or sells that, stays with its land, above the bubbles of its neighbours.
void MapLockItem::OnUpdate() {
    if (auto offer = Owner().Find("pay"); offer->Active())
        offer->SetLocalScale(Owner().Find("energy")->Alpha());  // it goes with the price
    Rect seen = View::ShownNow();
    if (seen == m_seen)
        return;
    m_seen = seen;
    const bool isReady = IsReady(Owner());
    Vec3 place = BesideOthers(isReady ? BesideDisplay(m_home, seen) : m_home, seen);
    if (!isReady)
        place.y += MapSign::RiseOver(Owner(), Covers(place));
    Owner().SetPosition(place);
}

// What the area asks of its player, and whether they have it.
void MapLockItem::ShowNeeds() {
    int role = m_mapUnLockInfo->needRole, level = m_mapUnLockInfo->needLevel;
    bool knowsFriend = Player().roleLevel >= role, isOldEnough = Player().playerLevel >= level;
    Show("need/row/role", role > 0);
    Show("need/row/role/met", knowsFriend);
    if (role > 0) {
        std::string head = CommonUtils::GetHeadNameById(CommonUtils::GetRoleItemIdByRoleLv(role));
        At<Image>("need/row/role/Icon").SetPicture(head);
    }
    Show("need/row/level", level > 1);
    Show("need/row/level/shut", !isOldEnough);
    Show("need/row/level/met", isOldEnough);
    Rec<MapUnLockInfo> before = isOldEnough ? MapOpen::ComesBefore(*m_mapUnLockInfo) : nullptr;
    Rec<LandPlace> place = before ? LandRows::PlaceOf(before->mapType) : nullptr;
    Show("need/row/before", place != nullptr);
    if (place)
        At<Image>("need/row/before/Icon").SetPicture(place->picture);
    Write("need/row/level/level", Replace(Texts::Of(90203), "{0}", ToText(level)));
    for (const char* later : {"energy", "open", "pay"})
        Show(later, false);
}

void MapLockItem::ShowEnergy() {
    int energy = Player().nengLiang, cost = m_mapUnLockInfo->needMagic;
    bool enough = energy >= cost, appears = enough && !Owner().Find("open")->Active();
    Write("energy/bar/text", ToText(energy) + "/" + ToText(cost));
    At<Slider>("energy/bar").SetValue(cost > 0 ? std::min(1.f, float(energy) / float(cost)) : 1);
    Show("energy", cost > 0);
    Show("open", enough);
    Show("pay", !enough && HasPayOffer());
    // The lesson leads here from the first orb, when the button has been there for a while.
    if (GameData::Instance().guidId == 2 && m_mapUnLockInfo->mapType == 2 && !Owner().Find("jianTou")) {
        ShowJianTou(1e9f);
        EventManager::dispatchEvent(EventType::MOVECAMERA, m_home);
    }
    Write("pay/row/text", Texts::Of(m_mapUnLockInfo->mapType == kLastOffer ? kClearAll : kClearNow));
    if (!appears)
        return;
    ScaleTo(Owner().Find("open"), 1.08f, 0.6f).Sway();
    int& shown = GameData::Instance().openYunNum;
    if (shown < m_mapUnLockInfo->mapType) {
        shown = m_mapUnLockInfo->mapType;
        EventManager::dispatchEvent(EventType::MOVECAMERA, m_home);
    }
}

// Some gates sell the energy that is missing: each as soon as the one before it has sold its own.
bool MapLockItem::HasPayOffer() const {
    static const std::vector<int> kChain{8, 10, 12, 15, 17, 31};
    const MapUnLockInfo& area = *m_mapUnLockInfo;
    auto place = std::find(kChain.begin(), kChain.end(), area.mapType);
    if (place == kChain.end() || Player().nengLiang + energySold(area.mapType) < area.needMagic)
        return false;
    if (*place == 8 || *place == 12)
        return true;
    auto bought = Split(Store::Text("lockyunpay"), ',');
    return Holds(bought, ToText(*(place - 1)));
}

void MapLockItem::ClickPay() {
    Show("pay/red", false);
    DialogManager::Call(kEnergyPack, m_mapUnLockInfo->mapType);
}

void MapLockItem::ClickPrice() { Owner().SendUp("ClickCloudsOf", m_mapUnLockInfo); }

bool MapLockItem::HasPriceAt(Vec3 world) const {
    auto price = Owner().Find("energy");
    return price->Shown() && price->WorldAlpha() > 0 && price->Box().Holds(price->ToLocal(world));
}

void MapLockItem::OnClickEvent() {
    if (m_isInCd || Player().nengLiang < m_mapUnLockInfo->needMagic)
        return;
    m_isInCd = true;
    Owner().SetActive(false);
    Owner().SendUp("ClickOpenEvent", m_mapUnLockInfo);
}

void MapLockItem::ShowJianTou(float seconds) {
    constexpr float kOverButton = 84, kOverPrice = 144;
    const bool isFree = Owner().Find("open")->Active() || !Owner().Find("energy")->Active();
    PointAt(Owner(), isFree ? kOverButton : kOverPrice, seconds);
}

void MapLockItem::PointAt(Object& sign, float height, float seconds) {
    constexpr float kSway = 14;
    if (auto old = sign.Find("jianTou"))
        old->Destroy();
    Object* arrow = Layouts::Create("jianTou", &sign);
    arrow->SetLocalScale(1);  // the canvas' own units hold for what hangs on it
    arrow->Get<MapSign>()->isMark = true;  // or the sign would give way to it
    arrow->SetLocalPosition({0, height});
    MoveLocalY(arrow, height - kSway, 0.5f).Sway();
    arrow->Destroy(seconds);
}
