// What planes bring to an island, and what drifts by.

#include "engine/core/Random.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/MergeRule.h"
#include "game/core/Deliveries.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/Parachute.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/maps/island/LandDNpcItem.h"
#include "game/maps/island/OwnItems.h"

namespace {
// An island ends, and takes with it what is there. Only its own things go there, and crystals that help to merge: what is left
// of those comes home.
class ToTheIsland : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return IsolaDataCtl::Instance().isolaStateInfo->feijiList; }
    void Save() override { IsolaDataCtl::Instance().SaveIsolaStateInfo(); }
    void Add(const Rec<FeiJiInfo>& info) override {
        std::vector<std::string> forHome;
        for (const std::string& itemId : std::exchange(info->itemList, {}))
            (Stays(itemId) ? info->itemList : forHome).push_back(itemId);
        if (!forHome.empty())
            SendHome(forHome);
        if (!info->itemList.empty())
            Deliveries::Add(info);
    }

    // One that was won on the main map waits there. Statues are a keepsake for home.
    static bool TakeOver(const std::string& itemId) {
        constexpr const char* kStatues = "2006";
        IsolaDataCtl& data = IsolaDataCtl::Instance();
        if (!IslandRows::IsOfIslands(itemId) || !data.IsolaIsOpen() || ItemRows::GetItemInfoById(itemId)->itemType == kStatues)
            return false;
        Load(data.isolaStateInfo->feijiList, {itemId});
        data.SaveIsolaStateInfo();
        return true;
    }

private:
    static bool Stays(const std::string& itemId) {
        return IslandRows::IsOfIslands(itemId) || (itemId == MergeRule::wildcard && IsolaDataCtl::Instance().IsolaIsOpen());
    }
    // All that is sent to a map while the player is elsewhere waits there in one plane, which hasn't landed yet.
    static Rec<FeiJiInfo> Load(std::vector<Rec<FeiJiInfo>>& planes, const std::vector<std::string>& items) {
        auto plane = First(planes, [](const auto& waiting) { return waiting->pos.empty(); });
        if (!plane)
            plane = planes.emplace_back(std::make_shared<FeiJiInfo>());
        plane->itemList.insert(plane->itemList.end(), items.begin(), items.end());
        return plane;
    }
    static void SendHome(const std::vector<std::string>& items) { Main().Add(Load(Main().List(), items)); }
};
}

static const bool s_takes = (Deliveries::takenElsewhere.Add(0, ToTheIsland::TakeOver), true);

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
