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

// How far the player's fairyland has come.
class FairylandInfo {
public:
    static constexpr int kParts = 5;

    std::vector<int> activityLevels;  // those that are awake, in their order of waking
    std::vector<int> levelRewards;    // those whose reward was taken
    std::vector<int> activityparts;
    std::vector<int> acquiredDecorations;
    int score = 0;
    std::vector<int> decorations = std::vector<int>(kParts);  // what each part wears
    bool isfirstopen = false;                                 // it was introduced to the player
    RECORD(FairylandInfo, activityLevels, levelRewards, activityparts, acquiredDecorations, score, decorations, isfirstopen);
    void AfterLoad() { decorations.resize(kParts); }

    // Wakes a level and opens its part, which puts on its first decoration.
    void ActivityLevel(const ZuruvLandLevelInfo& levelInfo);
    bool LevelIsActivated(int level) const;
    bool ActivityPartIsOpen(int partsId) const;
    bool IsAllLevelActivity() const;
    bool RewardIsGet(int level) const;
    // A level is awake whose reward waits.
    bool HasNoGetReward() const;
    void AddGetRewards(int level);
    void AddAcquiredDecoration(int id);
    bool IsHadDecoration(int id) const;
};
