/*
 * Answers how many stars an action of the star events earns, and hands out the lists that go with
 * those events. Three tables are looked up by key: a time, a merge id and a box id. Stars for
 * orders come from a map in the code instead. Times without a row of their own are graded by the
 * steps around them.
 */
#include "game/core/rows/StarRows.h"

#include <unordered_map>

#include "game/core/rows/BoxActStarInfo.h"
#include "game/core/rows/BuildActInfo.h"
#include "game/core/rows/BuildActStarInfo.h"
#include "game/core/rows/MergeActStarInfo.h"

constexpr int kEightHours = 28800;

// These five share one row type, so only the table's name tells them apart.
static Table<BuildActInfo> s_building("buildActList");
static Table<BuildActInfo> s_merging("mergeActList");
static Table<BuildActInfo> s_boxes("boxActList");
static Table<BuildActInfo> s_orders("orderActList");
static Table<BuildActInfo> s_stamina("useTiliActList");
static KeyedTable s_buildStars("buildActStarList", &BuildActStarInfo::time);
static KeyedTable s_mergeStars("mergeActStarList", &MergeActStarInfo::mergeId);
static KeyedTable s_boxStars("boxActStarList", &BoxActStarInfo::boxId);

StarRows::List<BuildActInfo>& StarRows::buildActList() { return s_building.Rows(); }
StarRows::List<BuildActInfo>& StarRows::mergeActList() { return s_merging.Rows(); }
StarRows::List<BuildActInfo>& StarRows::boxActList() { return s_boxes.Rows(); }
StarRows::List<BuildActInfo>& StarRows::orderActList() { return s_orders.Rows(); }
StarRows::List<BuildActInfo>& StarRows::useTiliActList() { return s_stamina.Rows(); }
const Dict<int, Rec<BuildActStarInfo>>& StarRows::buildActStarDic() { return s_buildStars.ByKey(); }
const Dict<int, Rec<MergeActStarInfo>>& StarRows::mergeActStarDic() { return s_mergeStars.ByKey(); }
const Dict<int, Rec<BoxActStarInfo>>& StarRows::boxActStarDic() { return s_boxStars.ByKey(); }

// The step below a time counts for it; shorter times earn what the first step does.
int StarRows::GetBuildActStarByTime(int time) {
    if (Rec<BuildActStarInfo> exact = s_buildStars.Find(time))
        return exact->starNum;
    // Comes after the exact match, so a row for eight hours or more still goes before this flat
    // amount.
    if (time >= kEightHours)
        return 1080;
    Rec<BuildActStarInfo> before;
    // Relies on the steps coming in rising order. With steps 60, 120 and 300, a time of 90 stops
    // at 120 and gets the row of 60. A time of 30 stops there too, since the first row is never
    // compared.
    for (const auto& [step, row] : buildActStarDic()) {
        if (before && step > time)
            return before->starNum;
        before = row;
    }
    // Reached when no row after the first lies above the time, as in an empty table.
    return 0;
}

int StarRows::GetMergeActStarById(int mergeId) {
    Rec<MergeActStarInfo> row = s_mergeStars.Find(mergeId);
    return row ? row->starNum : 0;
}

// Reads the same rows as GetMergeActStarById, but takes starNum1.
int StarRows::GetCandySprintStarById(int mergeId) {
    Rec<MergeActStarInfo> row = s_mergeStars.Find(mergeId);
    return row ? row->starNum1 : 0;
}

int StarRows::GetBoxActStarById(int boxId, int type) {
    Rec<BoxActStarInfo> row = s_boxStars.Find(boxId);
    if (!row)
        return 0;
    // Every type other than 1 gets starNum2.
    return type == 1 ? row->starNum1 : row->starNum2;
}

// A food that isn't in the map earns 0.
int StarRows::GetOrderActStarById(int foodId) {
    static const std::unordered_map<int, int> kStars{
        {2150, 10}, {2160, 10}, {2170, 10}, {2180, 20}, {2190, 10}, {2200, 10}, {2210, 20}, {2220, 10}, {2230, 30},
        {2240, 30}, {2250, 30}, {2260, 30}, {2251, 20}, {2252, 10}, {2253, 20}, {2254, 30}, {2255, 30}, {2256, 30},
        {2257, 20}, {2258, 30}, {2151, 30}, {2152, 40}, {2153, 40}, {2154, 50}, {2155, 50}, {2156, 60}};
    auto stars = kStars.find(foodId);
    return stars == kStars.end() ? 0 : stars->second;
}
