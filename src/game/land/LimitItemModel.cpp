/*
 * Keeps one record for each pair of cell and item id, found by a linear search and made on first
 * request. GetChangeId draws the day's reward into the record, and ResetLimitInfo drops it and
 * starts the next day. Neither calls Save; adding and removing records do.
 */
#include "game/land/LimitItemModel.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "game/core/Models.h"

static const bool s_model = Models::Add<LimitItemModel>();

// Started 1,000 seconds over a day ago, it gives -1,000: due.
int64_t LimitItemInfo::GetLeftTime() { return Clock::kDay - Clock::Since(startTime); }

void LimitItemInfo::GetChangeId(const Rec<HourLimiInfo>& row) {
    hourLimiInfo = row;
    auto rewards = row->GetRewardList();
    std::erase(rewards, "");
    // An empty list has no index to draw.
    changeId = rewards.empty() ? "" : rewards[size_t(Random::Range(0, int(rewards.size())))];
}

void LimitItemInfo::ResetLimitInfo() {
    ++changTimes;
    startTime = Clock::Now();
    changeId.clear();
}

LimitItemModel& LimitItemModel::Instance() {
    static LimitItemModel model;
    return model;
}

Rec<LimitItemInfo> LimitItemModel::GetLimitInfo(const std::string& localpos, int itemId) {
    auto known = First(limitItemInfos, [&](const auto& info) { return info->localpos == localpos && info->itemId == itemId; });
    if (known)
        return known;
    auto info = std::make_shared<LimitItemInfo>(LimitItemInfo{.localpos = localpos, .itemId = itemId});
    limitItemInfos.push_back(info);
    limitItemInfos.Save();
    return info;
}

void LimitItemModel::RemoveLimitInfo(const Rec<LimitItemInfo>& info) {
    std::erase(limitItemInfos, info);
    limitItemInfos.Save();
}
