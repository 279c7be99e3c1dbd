// What planes bring to an island, and what drifts by.

#include "engine/core/Random.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/Deliveries.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/Parachute.h"
#include "game/maps/island/IslandPeople.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/OwnItems.h"

namespace {
// An island ends, and takes with it what is there. Only its own things go there, and crystals that help to merge: what is left
// of those comes home.
class ToTheIsland : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return IsolaDataCtl::Instance().isolaStateInfo->feijiList; }
    void Save() override { IsolaDataCtl::Instance().SaveIsolaStateInfo(); }
    bool Brings(const std::string& itemId) const override {
        return IslandRows::IsOfIslands(itemId) || (itemId == ItemIds::wildcard && IsolaDataCtl::Instance().IsolaIsOpen());
    }
};
}

static ToTheIsland& Planes() {
    static ToTheIsland island;
    return island;
}

// What was won on the main map waits there. Statues are a keepsake for home.
static bool WaitsOnTheIsland(const std::string& itemId) {
    return IslandRows::IsOfIslands(itemId) && IsolaDataCtl::Instance().IsolaIsOpen() &&
           ItemRows::GetItemInfoById(itemId)->itemType != FamilyIds::idols;
}

static const bool s_takes = [] {
    Deliveries::belongsElsewhere.Add(WaitsOnTheIsland);
    Deliveries::sentElsewhere.Add([](const std::string& itemId) { Planes().Await(itemId); });
    return true;
}();

Deliveries* IsolaItemCreateCtl::Parcels() const {
    return &Planes();
}

void IsolaItemCreateCtl::IsComplete() {
    IslandPeople::UpdateWaiting(*this);
    FeiJIItem::CreateFeiJi();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

// The first island's rows are there for all of them.
void IsolaItemCreateCtl::CreateBallnoon(const ItemInfo& info, Vec3 place, bool built) {
    auto island = IsolaDataCtl::Instance().Island();
    int atHome = island ? OwnItems::Moved(ToInt(info.itemId), island->activityId, OwnItems::home) : 0;
    auto row = ProducerRows::GetJumpSack(ToText(atHome));
    if (row && (built ? Random::Range(0.f, 1.01f) <= row->appearProbability : row->isCd == 0))
        Parachute::Launch(info.itemId, row->needDiamond, place);
}
