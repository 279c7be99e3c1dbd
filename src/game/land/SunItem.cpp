/*
 * Moves a sun across the sky in a straight line and hands out what it carries when clicked.
 * UpdateEndPos gives it its way and type first; SetActSun or SetRed may then load it with stamina
 * or an item, which Clicked looks at before the type. Other suns create something on the board, as
 * a gift at once or after a video. The flight stops while the sun is held, its offer is open or a
 * video runs.
 */
#include "game/land/SunItem.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Veil.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/Weighted.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/SunManager.h"
#include "game/land/SunShineDialog.h"
#include "game/net/AdManager.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/Moment.h"
#include "game/ui/Rewards.h"

COMPONENT(SunItem, Floating);

constexpr float kSpeed = 0.8f;  // world units a second
constexpr float kHalf = 52;     // of its size

void SunItem::UpdateEndPos(Vec3 pos, int type) {
    int season = GameData::Instance().isChristmas;
    Owner().Find("winter")->SetActive(season == 1);
    Owner().Find("halloween")->SetActive(season == 2);
    m_endPos = pos;
    sunType = type;
    Vec3 way = pos - Owner().Position();
    // A way of (3, 4) is 5 long and gives a speed of (0.48, 0.64). The lower bound of 0.1 keeps a
    // sun that is already at its end from dividing by zero.
    m_speed = way * (kSpeed / std::max(0.1f, way.Length()));
    Owner().Find("sunADVideo")->SetActive(type == Video);
    Owner().Add<Collider>().SetBox({-kHalf, -kHalf, 2 * kHalf, 2 * kHalf});
}

// Those that bring a lot glow deeper.
void SunItem::SetActSun(int tili, int step) {
    constexpr int kMuch = 10;
    constexpr Color kOrange{255, 176, 96};
    tilinums = tili;
    nextTiliLevel = step;
    Owner().Find("ani1")->SetActive(false);
    Owner().Find("tili")->SetActive(true);
    if (tili >= kMuch)
        At<Image>("tili/light").SetTint(kOrange);
}

void SunItem::SetRed(const std::string& itemId) {
    constexpr Color kRed{255, 128, 128};
    m_addItemId = itemId;
    At<Image>("ani1/sun").SetTint(kRed);
}

// Goals mean those of the main map, unless a video was watched.
static bool IsOfMainMap(const Object& sun) {
    const auto sky = sun.GetUp<SunManager>();
    return sky && sky->Board() && sky->Board()->Kind() == MapKind::Main;
}

static bool Overlaps(const Object& sun, const Veil& veil) {
    // The middle of each side and the centre are tested, so a hole that touches just a corner
    // doesn't count.
    constexpr Vec2 kSides[]{{kHalf, 0}, {-kHalf, 0}, {0, kHalf}, {0, -kHalf}, {}};
    return std::ranges::any_of(kSides, [&](Vec2 side) { return veil.InHole(sun.ToWorld(side)); });
}

// It would hang before what the magnet gathers, or what a lesson shows.
static bool IsInTheWay(const Object& sun) {
    return CommondInfo::usemagent || std::ranges::any_of(Scene::FindAll<Veil>(), [&](const Veil* veil) { return Overlaps(sun, *veil); });
}

// Behind a page, and in the dark beside what a lesson shows
static bool WaitsToBeSeen(const Object& sun) { return IsOfMainMap(sun) && IsOutOfSight(sun) && !IsInTheWay(sun); }

void SunItem::OnUpdate() {
    if (m_held || m_offer || inWatchTv || WaitsToBeSeen(Owner()))
        return;
    Owner().SetPosition(Owner().Position() + m_speed * Clock::Delta());
    // Past the end, what is left in x points against the speed: at 5.01 with the end at 5 and a
    // speed of 0.8 the product is below zero. The way has to run sideways for this.
    if ((m_endPos.x - Owner().Position().x) * m_speed.x < 0)
        Owner().Destroy();
}

Rec<SunShineInfo> SunItem::GetSelectInfo(int type, const std::vector<Rec<SunShineInfo>>& except) const {
    const auto sky = Owner().GetUp<SunManager>();
    const auto& rows = ProducerRows::sunShineList();
    std::vector<std::string> candidates;
    for (size_t i = 0; i < rows.size(); ++i) {
        const SunShineInfo& row = *rows[i];
        // Row 4 with a weight of 20 becomes "4,20"; the text that is picked is turned back into
        // the index of the row.
        if (row.type == type && sky && sky->Gives(row) && !Holds(except, rows[i]))
            candidates.push_back(ToText(int(i)) + "," + ToText(row.weight));
    }
    return candidates.empty() ? nullptr : rows[size_t(ToInt(Weighted::PickInOrder(candidates)))];
}

void SunItem::OnPress(const Touch& touch) {
    Floating::OnPress(touch);
    // The base class decides on m_held, so the sound has to wait for it.
    if (m_held)
        Sounds::Play("drift_click");
}

static void CountSun() {
    Hooks::newbieTask(18, 1);
    Hooks::weeklyTask(9, 1);
    Hooks::dailyTask(15, 1);
}

bool SunItem::LacksRoom() const {
    const auto sky = Owner().GetUp<SunManager>();
    // Stamina and sent items need no tile. A sun without a sky or a board counts as lacking room,
    // which lets Clicked use both without asking again.
    return tilinums == 0 && m_addItemId.empty() && (!sky || !sky->Board()->Map().hasIdleTile());
}

void SunItem::Clicked() {
    // The order decides: stamina goes before an item, and both before the question of room, which
    // doesn't concern them.
    if (tilinums > 0)
        return TakeStamina();
    if (!m_addItemId.empty())
        return SendAway();
    if (LacksRoom())
        return Hooks::showTip(Texts::boardIsFull);
    if (sunType == Video)
        return OfferVideo();
    Rec<SunShineInfo> row = GetSelectInfo(Gift);
    // With nothing to give, the sun isn't used up and flies on.
    if (!row)
        return;
    Sounds::Play("firefly_tap");
    Owner().GetUp<SunManager>()->Board()->CreateItemByPosition(row->itemIds, Owner().Position());
    if (IsOfMainMap(Owner()))
        CountSun();
    Owner().Destroy();
}

void SunItem::TakeStamina() {
    Sounds::Play("get_energy");
    if (nextTiliLevel > 0)  // others leave the pixies where they are
        GameData::Instance().playInfo->AddSunEnergyActIndex(nextTiliLevel);
    Rewards::Earn(ItemIds::kStamina, tilinums, Owner().Position());
    Owner().Destroy();
}

void SunItem::SendAway() {
    Sounds::Play("firefly_tap");
    Rewards::Grant({{ToInt(m_addItemId), 1}});
    ButtonFlights::FlyAway(m_addItemId, Owner().Position());
    CountSun();
    Owner().Destroy();
}

void SunItem::OfferVideo() {
    constexpr size_t kChoices = 3;
    // Collects up to three different rows, fewer if no more fit. The list stays with the sun, so
    // another click offers the same choice.
    while (m_sunShineList.size() < kChoices)
        if (auto row = GetSelectInfo(Video, m_sunShineList))
            m_sunShineList.push_back(row);
        else
            break;
    m_offer = DialogManager::Open<SunShineDialog>("SunDiaLog");
    if (m_offer)
        m_offer->UpdateList(m_sunShineList, this);
}

// What finds no room comes by plane, also when the map is left meanwhile.
static void Deliver(ItemCreateFactory* board, const std::string& itemId, int num, Vec3 from) {
    // CreateItemByList is expected to take out what it has placed: if 3 of 5 find room, 2 are left
    // for the plane. Without a board all of them go that way.
    std::vector<std::string> items(size_t(num), itemId);
    if (board && board->Map().hasIdleTile())
        board->CreateItemByList(items, Grid::At(from).Key(), from);
    if (items.empty())
        return;
    Rewards::Grant({{ToInt(itemId), int(items.size())}});
    Rewards::Fly({}, from);
}

void SunItem::WatchTv(const std::string& itemId, int num) {
    // Set before the video starts, so that the sun keeps its place meanwhile.
    inWatchTv = true;
    const auto sky = Owner().GetUp<SunManager>();
    Ref<ItemCreateFactory> board = sky ? sky->Board() : nullptr;
    const char* point = sky ? sky->VideoPoint() : "958";
    // Board, point and place are taken along now, because the sun may be gone when the video ends.
    // The reward is delivered even then; just the steps on the sun itself ask for it.
    AdManager::playRewardAds([self = Ref<SunItem>(this), board, itemId, num, point, from = Owner().Position()] {
        Deliver(board, itemId, num, from);
        AdManager::GameBuryingPoint(point);
        CountSun();
        if (self)
            self->Owner().Destroy();
    }, [self = Ref<SunItem>(this)] {
        if (self)
            self->inWatchTv = false;
    });
}
