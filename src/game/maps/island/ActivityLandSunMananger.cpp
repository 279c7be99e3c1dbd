/*
 * Sends suns over the current island at random intervals and keeps their energy in the island's
 * saved record. OnFirstFrame takes over the stored time of the last flight and updates the energy;
 * UpdateCreateItem starts a flight once the pause has passed, and CreateSunItem stores the energy
 * that SendFlight gives back. Without a current island nothing happens; CreateSunItem doesn't test
 * for one itself and relies on UpdateCreateItem for that.
 */
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "game/core/rows/SunShineInfo.h"
#include "game/land/SunManager.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
// The suns of an island. They bring what can be merged there, and tire while the player stays.
class ActivityLandSunMananger : public SunManager {
public:
    void OnFirstFrame() override;
    ItemCreateFactory* Board() const override { return Scene::Find<IsolaItemCreateCtl>().Get(); }
    bool Gives(const SunShineInfo& row) const override {
        return Data().Island() && row.sceneType == Data().Island()->activityId && IslandCells::MaptypeIsOpen(row.level);
    }

protected:
    void UpdateSunNengliang() override;
    void UpdateCreateItem() override;
    void CreateSunItem() override;
    Way WayOf(int way) const override;

private:
    static int Pause() { return Random::Range(360, 580); }
    int m_pause = Pause();
};
}
COMPONENT(ActivityLandSunMananger, SunManager);

void ActivityLandSunMananger::OnFirstFrame() {
    if (!Data().Island())
        return;
    m_LastTime = Data().Island()->suntime;
    UpdateSunNengliang();
}

void ActivityLandSunMananger::UpdateSunNengliang() {
    auto island = Data().Island();
    if (!island)
        return;
    // Time at rest is counted from sunNengliangTime, which then moves to now; left as it was, the
    // next call would count the same time again.
    island->sunNengliang = Rested(island->sunNengliang, Clock::Since(island->sunNengliangTime));
    island->sunNengliangTime = Clock::Now();
    Data().SaveIsolaStateInfo();
}

void ActivityLandSunMananger::UpdateCreateItem() {
    auto island = Data().Island();
    if (!island || Clock::Since(m_LastTime) <= m_pause)
        return;
    m_pause = Pause();
    island->suntime = Clock::Now();
    CreateSunItem();
}

// From the right, where there are fewer buttons than counters and tasks on the left, one well behind the other
SunManager::Way ActivityLandSunMananger::WayOf(int way) const {
    // Way 0 runs from (1.08, 0.52) to (-0.12, 0.7), way 1 from (1.58, 0.45) to (-0.12, 0.63): each
    // further one starts 0.5 more to the right, and odd ones have 0.07 less in both heights.
    float row = float(way), lane = way % 2 == 0 ? 0 : 0.07f;
    return {{1.08f + 0.5f * row, 0.52f - lane}, {-0.12f, 0.7f - lane}};
}

void ActivityLandSunMananger::CreateSunItem() {
    static const Odds kOdds{.rested = {40, 90}, .tired = {80}, .between = {30, 85, 95}};
    LandActivityInfo& island = *Data().Island();
    island.sunNengliang = SendFlight(island.sunNengliang, kOdds);
    Data().SaveIsolaStateInfo();
}
