// What planes bring to an island.

#include "game/core/Deliveries.h"
#include "game/island/IsolaDataCtl.h"
#include "game/island/IsolaItemCreateCtl.h"
#include "game/island/LandDNpcItem.h"
#include "game/land/FeiJIItem.h"

namespace {
// An island ends, and takes with it what is there. Only its own things go there.
class ToTheIsland : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return IsolaDataCtl::Instance().isolaStateInfo->feijiList; }
    void Save() override { IsolaDataCtl::Instance().SaveIsolaStateInfo(); }
    void Add(const Rec<FeiJiInfo>& info) override {
        auto home = std::make_shared<FeiJiInfo>();
        for (const std::string& itemId : std::exchange(info->itemList, {}))
            (IsolaDataCtl::IsOfIslands(itemId) ? info : home)->itemList.push_back(itemId);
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
}
