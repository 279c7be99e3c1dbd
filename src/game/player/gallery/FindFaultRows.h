#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/data/Record.h"

// A point of a picture, in its units.
struct PicturePoint {
    float x = 0, y = 0;
    RECORD(PicturePoint, x, y);
    Vec2 At() const { return {x, y}; }
};

enum PictureGame { Differences = 1, HiddenThings = 2, Jigsaws = 3 };

// What the player still lacks for a level
enum LevelState { Open, NeedsFriend, NeedsLand, NeedsVideo, NeedsLevel, NeedsStar, NoSuchLevel };

struct FindFaultLevelInfo {
    int type = 0;
    int chapter = 0;
    int level = 0;
    int levelName = 0;
    int oneStarNeed = 0, twoStarNeed = 0, threeStarNeed = 0;  // finds, or pieces in their place; three stars are all
    int oneStarReward = 0, twoStarReward = 0, threeStarReward = 0;
    int unlockedType = 0;  // a LevelState, and its measure
    int unlockedCs = 0;
    int midi = 0;  // what is said when it is complete
    int chapterName = 0, chapterDesc = 0;
    std::string reward;  // of the chapter, in its first row
    RECORD(FindFaultLevelInfo, type, chapter, level, levelName, oneStarNeed, twoStarNeed, threeStarNeed, oneStarReward,
           twoStarReward, threeStarReward, unlockedType, unlockedCs, midi, chapterName, chapterDesc, reward);

    // How many stars so many finds are worth.
    int StarsFor(int found) const { return (found >= oneStarNeed) + (found >= twoStarNeed) + (found >= threeStarNeed); }
    int RewardOf(int star) const { return star == 1 ? oneStarReward : star == 2 ? twoStarReward : threeStarReward; }
    int AllRewards() const { return oneStarReward + twoStarReward + threeStarReward; }
};

// The outline of a place that can be tapped, around its middle.
struct HotAreaPointInfo {
    std::vector<PicturePoint> points;
    RECORD(HotAreaPointInfo, points);
};

// Where the differences of two pictures are: middle and size of each place, how large the ring around it gets, its outline.
struct FindDiffLevelInfo {
    int chapter = 0;
    int level = 0;
    std::vector<PicturePoint> postList, sizeList, scaleList;
    std::vector<HotAreaPointInfo> pointsList;
    RECORD(FindDiffLevelInfo, chapter, level, postList, sizeList, scaleList, pointsList);
};

// The same for the things that are hidden in a picture.
struct FindGoodsLevelInfo {
    int chapter = 0;
    int level = 0;
    std::vector<PicturePoint> postList, sizeList;
    std::vector<HotAreaPointInfo> polygonpoints;
    RECORD(FindGoodsLevelInfo, chapter, level, postList, sizeList, polygonpoints);
};
