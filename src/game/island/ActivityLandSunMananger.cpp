/*
 * Decides when new suns come to an island and how many, from an energy kept in the island's state.
 * The energy grows with the minutes that have passed, and each batch of suns lowers it.
 * OnFirstFrame takes over the stored time and credits the minutes; afterwards UpdateCreateItem
 * starts a batch once a random pause is over.
 */
#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "game/core/rows/SunShineInfo.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaItemCreateCtl.h"
#include "game/land/SunManager.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
// The suns of an island. They bring what can be merged there, and tire while the player stays.
class ActivityLandSunMananger : public SunManager {
public:
    void OnFirstFrame() override;
    ItemCreateFactory* Board() const override { return Scene::Find<IsolaItemCreateCtl>(); }
    bool Gives(const SunShineInfo& row) const override {
        return Data().Island() && row.sceneType == Data().Island()->activityId && Data().MaptypeIsOpen(row.level);
    }

protected:
    void UpdateSunNengliang() override;
    void UpdateCreateItem() override;
    void CreateSunItem() override;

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

// A point for each minute away
void ActivityLandSunMananger::UpdateSunNengliang() {
    // There must be a current island here; OnFirstFrame checks that before it calls.
    LandActivityInfo& island = *Data().Island();
    int64_t minutes = Clock::Since(island.sunNengliangTime) / 60;
    // The sum is capped in 64 bits before it is narrowed, so a very long absence can't overflow
    // the int.
    island.sunNengliang = int(std::min<int64_t>(LandActivityInfo::kFullSun, island.sunNengliang + minutes));
    island.sunNengliangTime = Clock::Now();
    Data().SaveIsolaStateInfo();
}

void ActivityLandSunMananger::UpdateCreateItem() {
    auto island = Data().Island();
    if (!island || Clock::Since(m_LastTime) <= m_pause)
        return;
    m_pause = Pause();
    // This has to come before CreateSunItem, whose save then stores it too.
    island->suntime = Clock::Now();
    CreateSunItem();
}

// More energy shifts the odds towards more suns: a luck of 82 gives 4 at energy 50, 3 at energy 20
// and 3 at 0, while a luck of 35 gives 3, 3 and 2.
static int CountFor(int energy) {
    int luck = Random::Range(0, 100);
    if (energy >= 50)
        return luck < 40 ? 3 : luck < 90 ? 4 : 5;
    if (energy == 0)
        return luck < 80 ? 2 : 3;
    return luck < 30 ? 2 : luck < 85 ? 3 : luck < 95 ? 4 : 5;
}

void ActivityLandSunMananger::CreateSunItem() {
    constexpr int kCosts = 14;
    LandActivityInfo& island = *Data().Island();
    // The count is drawn from the energy before the cost: 50 still has the best odds and leaves
    // 36, while 5 falls to 0 and not below.
    int count = CountFor(island.sunNengliang);
    island.sunNengliang = std::max(0, island.sunNengliang - kCosts);
    Data().SaveIsolaStateInfo();
    for (int way = 0; way < count; ++way)
        Send(way, SunItem::Gift);
}
