// What planes bring to an island, and what drifts by.

#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/Deliveries.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/Parachute.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/LandDNpcItem.h"
#include "game/maps/island/OwnItems.h"

namespace {
// An island ends, and takes with it what is there. Only its own things go there.
class ToTheIsland : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return IsolaDataCtl::Instance().isolaStateInfo->feijiList; }
    void Save() override { IsolaDataCtl::Instance().SaveIsolaStateInfo(); }
    void Add(const Rec<FeiJiInfo>& info) override {
        auto home = std::make_shared<FeiJiInfo>();
        for (const std::string& itemId : std::exchange(info->itemList, {}))
            (IslandRows::IsOfIslands(itemId) ? info : home)->itemList.push_back(itemId);
        if (!home->itemList.empty())
            Main().Add(home);
        if (!info->itemList.empty())
            Deliveries::Add(info);
    }
};
}

Deliveries* IsolaItemCreateCtl::Parcels() const {
    static ToTheIsland island;
    return &island;
}

void IsolaItemCreateCtl::IsComplete() {
    LandDNpcItem::UpdateWaiting(*this);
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
