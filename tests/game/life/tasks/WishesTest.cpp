#include <map>
#include <set>

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/StoryInfo.h"
#include "game/core/rows/TaskInfo.h"
#include "tests/game/core/ContentFixture.h"

namespace {
namespace {
// The story's tasks as they are written: wishes that lead from one friend to the next.
class WishesTest : public ContentFixture {
protected:
    // Which tasks each story hands out, by the task that it follows; 0 stands for what comes with land and friends.
    static std::map<int, std::vector<int>> HandedOut() {
        std::map<int, std::vector<int>> after;
        for (const auto& line : tables().listStory())
            for (const std::string& id : Split(line->taskIds, ','))
                if (!id.empty())
                    after[line->apperaType == "2" ? ToInt(line->apperaCanshu) : 0].push_back(ToInt(id));
        return after;
    }
    static bool Holds(const TaskInfo& task, const std::string& item) {
        auto items = Listed(task.canshu);
        return std::find(items.begin(), items.end(), item) != items.end();
    }
};
}
}

TEST_F(WishesTest, AnUnbrokenChainLeadsToTheLastFriend) {
    auto after = HandedOut();
    std::set<int> reached;
    std::vector<int> next = after[0];
    std::vector<std::string> friends;
    while (!next.empty()) {
        int task = next.back();
        next.pop_back();
        EXPECT_TRUE(reached.insert(task).second) << task << " is handed out twice";
        Rec<TaskInfo> row = tables().taskDic().Get(task);
        ASSERT_TRUE(row) << task;
        if (row->taskType == 2)
            friends.push_back(Listed(row->canshu).at(0));
        next.insert(next.end(), after[task].begin(), after[task].end());
    }
    // The first friend comes with the first lesson, and the invitation to the game's page by itself.
    EXPECT_EQ(reached.size() + 2, tables().taskDic().Count()) << "some are never handed out";
    std::vector<std::string> expected;
    for (int number = 2; number <= 14; ++number)
        expected.push_back(CommonUtils::GetRoleItemIdByRoleLv(number));
    EXPECT_EQ(friends, expected);
    // Those that open a friend's dialog have their numbers from elsewhere.
    for (auto [task, whom] : {std::pair(1080, "10"), {2140, "20"}, {3150, "30"}, {4160, "40"}, {5170, "50"}, {5450, "51"}, {5750, "52"},
                              {5838, "53"}, {5888, "54"}, {5911, "55"}, {7168, "56"}, {7276, "57"}, {7376, "58"}, {7484, "59"}})
        EXPECT_TRUE(Holds(*tables().taskDic().Get(task), whom)) << task;
}

// Whoever only follows friends needs it, too: all else lies folded behind the cards that lead there.
TEST_F(WishesTest, TheWayToTheShopIsSeenBeforeAllWishes) {
    constexpr int kOpensShop = 9060, kFirst = 2060;
    std::map<int, int> before;
    for (const auto& [task, handsOut] : HandedOut())
        for (int next : handsOut)
            before[next] = task;
    std::set<int> way;
    for (int task = before.at(kOpensShop); way.insert(task).second && task != kFirst;)
        task = before.at(task);
    for (const auto& [id, wish] : tables().taskDic())
        for (int task : way)
            EXPECT_TRUE(way.contains(id) || wish->sortIndex < tables().taskDic().Get(task)->sortIndex) << id << " hides " << task;
}

TEST_F(WishesTest, EachCanBeCountedAndShowsTheWay) {
    // Those whose counter is moved by now
    static const std::set<int> kCounted{1, 2, 3, 5, 6, 8, 10, 11, 12, 15, 24, 25, 26, 33};
    std::set<std::string> names;
    for (const auto& [id, task] : tables().taskDic()) {
        SCOPED_TRACE(id);
        EXPECT_TRUE(kCounted.contains(task->taskType));
        EXPECT_GT(task->jindu, 0);
        EXPECT_TRUE(names.insert(task->namestr).second || task->taskType == 5) << "a name of its own";
        for (const std::string& item : Listed(task->canshu))
            EXPECT_TRUE(item.empty() || tables().GetItemInfoById(item)) << item;
        // What is shown below it leads there, step by step.
        auto chain = Split(task->descStr, ',');
        if (task->taskType > 2)
            continue;
        EXPECT_TRUE(Holds(*task, chain.back()));
        for (size_t i = 1; i < chain.size(); ++i)
            EXPECT_EQ(tables().GetItemInfoById(chain[i - 1])->composeId, chain[i]);
    }
}

// The bar shows the one with the largest number, and folds all others away behind it.
TEST_F(WishesTest, WhatTakesDaysHidesNothingThatCanBeDoneNow) {
    constexpr int kOpenLand = 5, kDoneByThen = 2050;  // all up to this one are from the first minutes
    static const std::set<int> kTakeDays{TaskInfo::WakeStatue, TaskInfo::BuildFarm, TaskInfo::BuildStreet, kOpenLand};
    const int least = tables().taskDic().Get(kDoneByThen)->sortIndex;
    for (const auto& [id, task] : tables().taskDic())
        if (kTakeDays.contains(task->taskType)) {
            EXPECT_LT(task->sortIndex, least) << id;
        }
}

TEST_F(WishesTest, AStatuesWishComesWithTheLandWhereItStands) {
    std::map<std::string, int> lands;
    for (const auto& [land, tiles] : LandRows::MainMapTypeTileDic())
        for (const auto& tile : tiles)
            lands[tile->itemId] = land;
    for (const auto& line : tables().listStory()) {
        Rec<TaskInfo> task = tables().taskDic().Get(ToInt(line->taskIds));
        if (task && task->taskType == 3) {
            EXPECT_TRUE(line->apperaCanshu.ends_with("];" + ToText(lands[task->taskIcon]))) << task->taskId;
        }
    }
}
