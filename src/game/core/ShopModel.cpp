#include "game/core/ShopModel.h"

#include <algorithm>

#include "game/core/Models.h"

[[maybe_unused]] static const bool s_model = Models::Add<ShopModel>(5);

ShopModel& ShopModel::Instance() {
    static ShopModel model;
    return model;
}

bool ShopModel::InFeiJiList(const Rec<FeiJiInfo>& info) const {
    const auto& list = shopStateInfo->feiJiList;
    return std::find(list.begin(), list.end(), info) != list.end();
}

void ShopModel::AddFeiJiList(const Rec<FeiJiInfo>& info) {
    if (!InFeiJiList(info))
        shopStateInfo->feiJiList.push_back(info);
    shopStateInfo.Save();
}

void ShopModel::RemoveFeiJiInList(const Rec<FeiJiInfo>& info) {
    std::erase(shopStateInfo->feiJiList, info);
    shopStateInfo.Save();
}
