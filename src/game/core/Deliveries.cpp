#include "game/core/Deliveries.h"

#include "engine/core/Lists.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ShopModel.h"
#include "game/core/rows/ItemInfo.h"

namespace {
class ToTheMainMap : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return ShopModel::Instance().shopStateInfo->feiJiList; }
    void Save() override { ShopModel::Instance().shopStateInfo.Save(); }
};
}

Deliveries& Deliveries::Here() { return s_here ? *s_here : Main(); }

Deliveries& Deliveries::Main() {
    static ToTheMainMap main;
    return main;
}

void Deliveries::Add(const Rec<FeiJiInfo>& info) {
    if (!Holds(List(), info))
        List().push_back(info);
    Save();
}

bool Deliveries::TakeOut(FeiJiInfo& plane, Vec3) {
    size_t animals = std::erase_if(plane.itemList, [](const std::string& id) {
        Rec<ItemInfo> item = GameModelManager::Instance().GetItemInfoById(id);
        if (!item || !item->isZoo)
            return false;
        Hooks::toZoo(id, 1);
        return true;
    });
    if (animals > 0)
        Save();
    return true;
}

void Deliveries::Remove(const Rec<FeiJiInfo>& info) {
    std::erase(List(), info);
    Save();
}
