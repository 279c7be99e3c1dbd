#include "game/core/BuildModel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/core/Models.h"

constexpr int kShortWork = 3000;

[[maybe_unused]] static const bool s_model = Models::Add<BuildModel>(2);

int BuildInfo::Left() { return int(std::max<int64_t>(0, leftTime - Clock::Since(currentTime))); }

BuildModel& BuildModel::Instance() {
    static BuildModel model;
    return model;
}

Rec<BuildInfo> BuildModel::CreateBuildInfo(const ItemInfo& itemInfo, const std::string& localPos) {
    auto info = std::make_shared<BuildInfo>();
    info->itemId = itemInfo.itemId;
    info->localPos = localPos;
    info->currentTime = Clock::Now();
    info->leftTime = itemInfo.needTime;
    info->watchTvTime = itemInfo.needTime <= kShortWork ? 1 : 3;
    info->state = BuildInfo::Waiting;
    m_buildList.push_back(info);
    m_buildList.SaveSoon();
    return info;
}

Rec<BuildInfo> BuildModel::GetBuildinfoByLocalPos(const std::string& localPos) const {
    return First(m_buildList, [&](const auto& info) { return info->localPos == localPos; });
}

void BuildModel::RemoveBuildInfo(const Rec<BuildInfo>& info) {
    std::erase(m_buildList, info);
    m_buildList.SaveSoon();
}
