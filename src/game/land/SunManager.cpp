/*
 * Once a second the list of flying suns is checked: while one is left nothing new is sent, and
 * when the last has gone the pause before the next flight begins. Energy grows with the minutes
 * gone by, decides how many suns a flight has and is partly spent by it. Gift, video and stamina
 * suns are all launched through Send, which also puts them on the list. The energy and its time
 * stamp are kept in the player's record, the time of the last flight in the store.
 */
#include "game/land/SunManager.h"

#include <algorithm>

#include "engine/app/App.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "game/core/GameData.h"
#include "game/core/Weighted.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/SunEnergyInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/net/Platfrom.h"
#include "game/ui/PopupQueue.h"

COMPONENT(SunManager, Component);

constexpr int kFirstLevel = 6;
constexpr int kVideoWay = 5;
constexpr const char* kLastFlight = "SunShineTime";

static PlayInfo& Player() { return *GameData::Instance().playInfo; }

ItemCreateFactory* SunManager::Board() const { return ItemCreateManager::Instance(); }

bool SunManager::Gives(const SunShineInfo& row) const {
    constexpr int kMainMap = 1;
    return row.sceneType == kMainMap && row.level <= Player().playerLevel;
}

void SunManager::OnCreate() {
    App::resumed.Listen(this, [this] { UpdateSunNengliang(); });
}

void SunManager::OnFirstFrame() {
    m_LastTime = ToInt64(Store::Text(kLastFlight));
    UpdateSunNengliang();
}

// A point for each minute
int SunManager::Rested(int energy, int64_t seconds) {
    constexpr int64_t kMost = 100;
    // With 95 points and 600 seconds that makes 105, cut to 100; 59 seconds add nothing, and
    // negative seconds count as none.
    return int(std::min(kMost, energy + std::max<int64_t>(0, seconds) / 60));
}

void SunManager::UpdateSunNengliang() {
    if (Player().playerLevel < kFirstLevel)
        return;
    // The energy has to be worked out before the time stamp moves to now, or no minutes would be
    // left to count.
    Player().sunNengliang = Rested(Player().sunNengliang, Clock::Since(Player().sunNengliangTime));
    Player().sunNengliangTime = Clock::Now();
    GameData::Instance().playInfo.Save();
}

void SunManager::OnUpdate() {
    m_dtTime += Clock::Delta();
    if (m_dtTime < 1)
        return;
    m_dtTime = 0;
    // Noted before the dead references are removed, so that the pause starts at the check that
    // finds the last sun gone, not at each later one.
    bool flying = !m_sunList.empty();
    std::erase_if(m_sunList, [](const auto& sun) { return !sun; });
    if (!m_sunList.empty())
        return PointAtFirst();
    if (flying)
        m_LastTime = Clock::Now();
    if (!PopupQueue::MapCovered())  // somebody sees them
        UpdateCreateItem();
}

void SunManager::UpdateCreateItem() {
    // The limit is drawn anew at each check, so no flight comes before 300 seconds, and a wait
    // close to 480 is rare.
    if (Player().playerLevel < kFirstLevel || Clock::Since(m_LastTime) < Random::Range(300, 480))
        return;
    CreateSunItem();
    Store::SetText(kLastFlight, ToText(Clock::Now()));
}

int SunManager::SendFlight(int energy, const Odds& odds) {
    constexpr int kLong = 50, kCosts = 14;
    // At 60 points a draw of 80 passes 25 and 75: 3 + 2 = 5 suns, and 46 points stay. At 20 points
    // a draw of 75 gives 2 + 2 = 4 suns and leaves 6.
    int luck = Random::Range(0, 100), count = energy >= kLong ? 3 : 2;
    for (int chance : energy >= kLong ? odds.rested : energy == 0 ? odds.tired : odds.between)
        count += luck >= chance;
    for (int way = 0; way < count; ++way)
        Send(way, SunItem::Gift);
    return std::max(0, energy - kCosts);
}

void SunManager::CreateSunItem() {
    static const Odds kOdds{.rested = {25, 75}, .tired = {60}, .between = {20, 70, 90}};
    Player().sunNengliang = SendFlight(Player().sunNengliang, kOdds);
    GameData::Instance().playInfo.Save();
    // With these odds a flight has five suns at most, on ways 0 to 4, so way 5 is free for the
    // video.
    if (Random::Range(0, 100) < Platfrom::Instance().GetMainSunVideoRate())
        Send(kVideoWay, SunItem::Video);
    setsOut(*this);
    if (GameData::Instance().isOpenEnchantedPixies == 1)
        CreateActItem();
}

void SunManager::PointAtFirst() const {
    constexpr const char* kShown = "sunJiantou";
    constexpr float kEdge = 0.28f;  // nearer to it the counters would cover the arrow
    if (Store::Int(kShown))
        return;
    const auto seen = std::ranges::find_if(m_sunList, [](const auto& sun) { return View::Shows(sun->Owner().Position(), kEdge); });
    if (seen == m_sunList.end())
        return;
    Store::SetInt(kShown, 1);
    (*seen)->Owner().Find("jiantou")->SetActive(true);
}

// Suns with stamina, as long as the boost runs that the player has bought.
void SunManager::CreateActItem() {
    Rec<SunEnergyInfo> step = ProducerRows::GetSunEnergyActTili();
    bool first = Store::Int("enchantedPixiesBuyType") == 1;
    // The table holds the chance as a fraction: 0.25 becomes 25 in a hundred.
    if (!step || Random::Range(0, 100) >= int((first ? step->gailv1 : step->gailv2) * 100))
        return;
    auto range = Split(first ? step->tilinum1 : step->tilinum2, ',');
    int count = 1 + Weighted::PickPlace({step->weight1, step->weight2, step->weight3});
    // The + 1 lets the upper number come up as well; a single number is both front and back.
    for (int way = 0; way < count; ++way)
        Send(way, SunItem::Gift, {1, 1})->SetActSun(Random::Range(ToInt(range.front()), ToInt(range.back()) + 1), step->num);
}

SunItem* SunManager::SendStamina() {
    int count = Random::Range(4, 6);
    for (int way = 0; way < count; ++way)
        Send(way, SunItem::Gift)->SetActSun(Random::Range(4, 7), 0);
    if (Random::Range(0, 2) == 1)
        Send(count, SunItem::Gift)->SetActSun(Random::Range(10, 13), 0);
    return m_sunList.back().Get();
}

// From the left to the right over the upper part of the screen, one well behind the other, each a little lower or higher
SunManager::Way SunManager::WayOf(int way) const {
    // Way 0 runs from (-0.08, 0.82) to (1.12, 0.74), way 1 from (-0.58, 0.75) to (1.12, 0.67);
    // both ends lie outside the view.
    float row = float(way), lane = way % 2 == 0 ? 0 : 0.07f;
    return {{-0.08f - 0.5f * row, 0.82f - lane}, {1.12f, 0.74f - lane}};
}

SunItem* SunManager::Send(int way, int type, Vec3 aside) {
    auto [from, to] = WayOf(way);
    Object* sun = Layouts::Create("prefab_sun", &Owner());
    sun->SetPosition(View::Main()->ViewToWorld(from) + aside);
    auto item = sun->Get<SunItem>();
    item->UpdateEndPos(View::Main()->ViewToWorld(to) + aside, type);
    m_sunList.emplace_back(item);
    return item;
}
