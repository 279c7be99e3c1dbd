#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"

// A step on the way to the whole fairyland: it wakes when its treasure first stands on the land.
struct ZuruvLandLevelInfo {
    int level = 0;  // from 1, in the order of the table
    int needItemId = 0;
    std::string rewards;    // "item,count;item,count"
    int activePartsId = 0;  // the part of the land that it opens, 1 to 5, or 0
    int lanId = 0;          // a hint, or 0
    std::string rewardIcon;
    int activityplace = 0;  // the piece of the banner that it uncovers
    RECORD(ZuruvLandLevelInfo, level, needItemId, rewards, activePartsId, lanId, rewardIcon, activityplace);
};

// A look for one of the parts. It is an item too, which gives it its name and its picture.
struct ZuruvLandDecorationInfo {
    static constexpr int kDefault = 1;

    int decorationId = 0;
    int type = 0;  // kDefault: the part wears it when it opens
    int partsId = 0;
    int needscore = 0;
    int nameid = 0;
    RECORD(ZuruvLandDecorationInfo, decorationId, type, partsId, needscore, nameid);
};

class FairylandRows {
public:
    static const std::vector<Rec<ZuruvLandLevelInfo>>& Levels();
    static Rec<ZuruvLandLevelInfo> RowOf(int level);
    // What a part wears at first, or 0.
    static int DefaultDecoration(int partsId);
    static std::vector<Rec<ZuruvLandDecorationInfo>> DecorationsOf(int partsId);
    static Rec<ZuruvLandDecorationInfo> DecorationOf(int decorationId);
};
