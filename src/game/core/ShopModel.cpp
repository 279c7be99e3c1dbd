/*
 * Keeps the deliveries in the saved shop record and writes that record after each change.
 */
#include "game/core/ShopModel.h"

#include "engine/core/Lists.h"
#include "game/core/Models.h"

[[maybe_unused]] static const bool s_model = Models::Add<ShopModel>(5);

ShopModel& ShopModel::Instance() {
    static ShopModel model;
    return model;
}

bool ShopModel::InFeiJiList(const Rec<FeiJiInfo>& info) const { return Holds(shopStateInfo->feiJiList, info); }

void ShopModel::AddFeiJiList(const Rec<FeiJiInfo>& info) {
    if (!InFeiJiList(info))
        shopStateInfo->feiJiList.push_back(info);
    // Saves even when the delivery was listed already, as what it holds may have changed.
    shopStateInfo.Save();
}

void ShopModel::RemoveFeiJiInList(const Rec<FeiJiInfo>& info) {
    std::erase(shopStateInfo->feiJiList, info);
    shopStateInfo.Save();
}
