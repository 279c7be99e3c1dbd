#pragma once

#include "engine/data/Record.h"

// An order of a role: what it wants, what it pays, and how far it has come.
struct OrderInfo {
    enum StateType { complete, materialEnough, materialNotEnough, inproduction, incd };

    int orderId = 0;
    std::string icon;
    std::string iconId;  // the food that the order yields
    std::vector<std::string> materialList;
    std::vector<std::string> materialNumList;
    int level = 0;
    std::vector<std::string> rewardList;
    std::vector<std::string> rewardNumList;
    std::vector<std::string> roleLevelList1;
    int needTime1 = 0;
    std::vector<std::string> roleLevelList2;
    int needTime2 = 0;
    std::string yuandiId;
    StateType state = materialNotEnough;
    int leftTime = 0;
    std::string roleId;
    int cdTime = 0;
    int64_t lastTime = 0;
    int64_t curentTime = 0;
    int sortIndex = 0;
    std::vector<std::string> rewardItems;

    bool IsWish() const { return state == materialEnough || state == materialNotEnough; }  // nobody cooks it yet
    RECORD(OrderInfo, orderId, icon, iconId, materialList, materialNumList, level, rewardList, rewardNumList,
           roleLevelList1, needTime1, roleLevelList2, needTime2, yuandiId, state, leftTime, roleId, cdTime, lastTime,
           curentTime, sortIndex, rewardItems);
};

// An item of the picture book: 1 found, its reward waits; 2 reward taken.
struct TuJianRewardInfo {
    std::string itemId;
    int state = 0;
    RECORD(TuJianRewardInfo, itemId, state);
};

// The pages where players meet
enum class FollowType { FB, Discord };

// The pages that the player follows, and whose reward is taken.
struct FollowData {
    std::vector<int> followlist;
    std::vector<int> cliamedlist;
    int64_t openfbtime = 0;  // when the page was offered last
    int64_t opendiscordtime = 0;
    RECORD(FollowData, followlist, cliamedlist, openfbtime, opendiscordtime);

    bool IsFollowed(FollowType type) const;
    bool IsClaimed(FollowType type) const;
    void AddFollowed(FollowType type);
    void AddCliamed(FollowType type);
    // Each page is offered at most once a month, and never to who follows it.
    bool NeedOpenFollow(FollowType type) const;
};
