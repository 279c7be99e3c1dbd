#pragma once

#include <vector>

#include "engine/data/Record.h"
#include "game/maps/fairyland/FairylandRows.h"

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
    // What leads into tables is known here: each part is as its levels have left it.
    void Mend();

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

private:
    void OpenPart(int part);
};
