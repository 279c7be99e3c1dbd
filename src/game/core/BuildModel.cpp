/*
 * Creates, finds and removes building sites through the List and Save of each board. A site stores
 * when it began and how long it takes, so the time left is computed on demand and nothing has to
 * count down.
 */
#include "game/core/BuildModel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/core/Models.h"
#include "game/core/rows/MapTileInfo.h"

constexpr int kShortWork = 3000;

static const bool s_model = Models::Add<BuildModel>();

// A duration of 600 begun 200 seconds ago leaves 400; after 700 seconds it is 0, not -100.
int BuildInfo::Left() { return int(std::max<int64_t>(0, leftTime - Clock::Since(currentTime))); }

BuildModel& BuildModel::Instance() {
    static BuildModel model;
    return model;
}

Rec<BuildInfo> BuildSites::CreateBuildInfo(const ItemInfo& itemInfo, const std::string& localPos) {
    auto info = std::make_shared<BuildInfo>();
    info->itemId = itemInfo.itemId;
    info->localPos = localPos;
    info->currentTime = Clock::Now();
    info->leftTime = itemInfo.needTime;
    // 3000 seconds still count as short and allow one video, 3001 allow three.
    info->watchTvTime = itemInfo.needTime <= kShortWork ? 1 : 3;
    info->state = BuildInfo::Waiting;
    List().push_back(info);
    Save();
    return info;
}

Rec<BuildInfo> BuildSites::GetBuildinfoByLocalPos(const std::string& localPos) {
    return First(List(), [&](const auto& info) { return info->localPos == localPos; });
}

bool BuildSites::MayGive(const MapTileInfo& tile) {
    return tile.IsOpen() && !tile.limit && !GetBuildinfoByLocalPos(tile.localPos);
}

void BuildSites::RemoveBuildInfo(const Rec<BuildInfo>& info) {
    std::erase(List(), info);
    Save();
}
