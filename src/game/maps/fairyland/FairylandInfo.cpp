/*
 * Keeps the levels, parts and looks of the record in step with each other. Which parts are open
 * follows from the levels that are awake, so both Mend and ActivityLevel go through OpenPart.
 * Nothing is saved here; that is left to the caller.
 */
#include "game/maps/fairyland/FairylandInfo.h"

#include <algorithm>

#include "engine/core/Lists.h"

// What the tables don't know goes, and each part that a level has opened wears something that is its own.
void FairylandInfo::Mend() {
    // A level that was saved twice is kept once.
    std::vector<int> levels;
    for (int level : activityLevels)
        AddOnce(levels, level);
    activityLevels = levels;
    std::erase_if(levelRewards, [this](int level) { return !LevelIsActivated(level); });
    score = std::max(score, 0);
    decorations.resize(kParts);
    for (int part = 1; part <= kParts; ++part) {
        int& worn = decorations[size_t(part - 1)];
        // A look that isn't owned, has no row or belongs to another part is taken off. The 0 it
        // leaves lets OpenPart below put on the default.
        auto look = IsHadDecoration(worn) ? FairylandRows::DecorationOf(worn) : nullptr;
        if (!look || look->partsId != part)
            worn = 0;
    }
    // Emptied first, as OpenPart passes over parts that are already listed and would give them no
    // look.
    activityparts.clear();
    for (int level : activityLevels)
        OpenPart(FairylandRows::RowOf(level)->activePartsId);
}

void FairylandInfo::ActivityLevel(const ZuruvLandLevelInfo& levelInfo) {
    activityLevels.push_back(levelInfo.level);
    OpenPart(levelInfo.activePartsId);
}

// It puts on its first decoration.
void FairylandInfo::OpenPart(int part) {
    if (part == 0 || ActivityPartIsOpen(part))
        return;
    activityparts.push_back(part);
    const int decoration = FairylandRows::DefaultDecoration(part);
    AddAcquiredDecoration(decoration);
    // Only a bare part is dressed, so a look the player has chosen survives Mend.
    if (int& worn = decorations.at(size_t(part - 1)); worn == 0)
        worn = decoration;
}

bool FairylandInfo::LevelIsActivated(int level) const { return Holds(activityLevels, level); }

bool FairylandInfo::ActivityPartIsOpen(int partsId) const { return Holds(activityparts, partsId); }

bool FairylandInfo::IsAllLevelActivity() const {
    // Measured against the table, not a fixed number: a new row makes this false until its level
    // wakes, too.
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
