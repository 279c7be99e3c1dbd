/*
 * Holds the session's shared static state and answers three questions from it: whether a reply is
 * unread, which news applies now, and how the player is signed in. The answers are worked out at
 * each call, so they follow changes to the lists, the clock and the player's level.
 */
#include "game/core/CommondInfo.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/core/GameData.h"

Rec<LoginInfo> CommondInfo::loginInfo;
Rec<VEKUserInfo> CommondInfo::vekUserInfo;
Rec<GameServerData> CommondInfo::serverData;
std::string CommondInfo::NameScene;
Dict<int, Rec<ActivityServerInfo>> CommondInfo::activityDic;
std::vector<Rec<FeedBackInfo>> CommondInfo::feedBackInfos;
std::vector<Rec<CummunityInfo>> CommondInfo::cummunityInfos;

bool CommondInfo::hasNoReadInfo() {
    return std::any_of(feedBackInfos.begin(), feedBackInfos.end(),
                       [](const Rec<FeedBackInfo>& info) { return info->is_read == 0 && info->is_reply == 1; });
}

std::vector<Rec<CummunityInfo>> CommondInfo::GetCummunityInfos() {
    std::vector<Rec<CummunityInfo>> infos;
    int64_t now = Clock::Now();
    // Both the start and the end second belong to the period, and news for a higher level is held
    // back.
    for (const auto& info : cummunityInfos)
        if (info->level <= GameData::Instance().playInfo->playerLevel && info->start <= now && now <= info->end)
            infos.push_back(info);
    return infos;
}

int CommondInfo::GetLoginState() {
    if (!vekUserInfo)
        return 0;
    return vekUserInfo->isGuest ? 1 : 2;
}
