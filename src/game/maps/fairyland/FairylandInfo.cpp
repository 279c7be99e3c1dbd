#include "game/maps/fairyland/FairylandInfo.h"

#include <algorithm>

#include "engine/core/Lists.h"

void FairylandInfo::ActivityLevel(const ZuruvLandLevelInfo& levelInfo) {
    activityLevels.push_back(levelInfo.level);
    int part = levelInfo.activePartsId;
    if (part != 0 && !ActivityPartIsOpen(part)) {
        activityparts.push_back(part);
        int decoration = FairylandRows::DefaultDecoration(part);
        AddAcquiredDecoration(decoration);
        decorations.at(size_t(part - 1)) = decoration;
    }
}

bool FairylandInfo::LevelIsActivated(int level) const { return Holds(activityLevels, level); }

bool FairylandInfo::ActivityPartIsOpen(int partsId) const { return Holds(activityparts, partsId); }

bool FairylandInfo::IsAllLevelActivity() const {
    return std::ranges::all_of(FairylandRows::Levels(), [this](const auto& row) { return LevelIsActivated(row->level); });
}

bool FairylandInfo::RewardIsGet(int level) const { return Holds(levelRewards, level); }

bool FairylandInfo::HasNoGetReward() const {
    return std::ranges::any_of(FairylandRows::Levels(), [this](const auto& row) {
        return LevelIsActivated(row->level) && !RewardIsGet(row->level);
    });
}

void FairylandInfo::AddGetRewards(int level) { AddOnce(levelRewards, level); }

void FairylandInfo::AddAcquiredDecoration(int id) { AddOnce(acquiredDecorations, id); }

bool FairylandInfo::IsHadDecoration(int id) const { return Holds(acquiredDecorations, id); }
