/*
 * News reach players from a given level on, within a span of time that includes both its ends, and
 * feedback asks for attention if it was answered but not read.
 */
#include "game/core/CommondInfo.h"

#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "game/core/GameData.h"

TEST(CommondInfoTest, NewsAndRepliesReachWhomTheyConcern) {
    Clock::SetNow(1000);
    GameData::Instance().playInfo->playerLevel = 5;
    struct Case {
        int level, start, end;
        bool shown;
    };
    for (const Case& c : {Case{5, 1000, 1000, true}, Case{6, 0, 2000, false}, Case{1, 1001, 2000, false},
                          Case{1, 0, 999, false}}) {
        CommondInfo::cummunityInfos = {std::make_shared<CummunityInfo>(CummunityInfo{"", c.level, c.start, c.end})};
        EXPECT_EQ(CommondInfo::GetCummunityInfos().size(), size_t(c.shown)) << c.level << " " << c.start;
    }
    for (int read : {0, 1})
        for (int replied : {0, 1}) {
            auto info = std::make_shared<FeedBackInfo>();
            info->is_read = read;
            info->is_reply = replied;
            CommondInfo::feedBackInfos = {info};
            EXPECT_EQ(CommondInfo::hasNoReadInfo(), !read && replied);
        }
    // The lists are static and the clock is shared, so later tests would find what was left here.
    CommondInfo::cummunityInfos.clear();
    CommondInfo::feedBackInfos.clear();
    GameData::Instance().playInfo.Clear();
    Clock::Reset();
}
