/*
 * Keeps the lists of built and waiting houses and answers questions about them. A house goes into
 * waitactivityparts when it comes home, and ActivityPartEvent moves it to activityparts; the
 * statue is part 0 and a mere flag. Nothing here saves, so whoever changes a record must save it.
 */
#include "game/maps/town/FairytownData.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "game/core/rows/FairytownConfig.h"
#include "game/core/rows/SeasonRows.h"

static auto HousesOf(int areaId) { return SeasonRows::GetZuruvTownConfig(areaId); }

std::string FairytownAreaInfo::StatueOf(int areaid) { return areaid == 1 ? "390" : areaid == 2 ? "490" : ""; }

bool FairytownAreaInfo::PartIsOpen(int partId) const { return Holds(activityparts, partId); }
bool FairytownAreaInfo::WaitForOpen(int partId) const { return Holds(waitactivityparts, partId); }

bool FairytownAreaInfo::AllPartIsCompete() const {
    return std::ranges::all_of(HousesOf(areaid), [this](const auto& house) {
        return PartIsOpen(house->partid) || WaitForOpen(house->partid);
    });
}

bool FairytownAreaInfo::BuildCompleteNoState() const {
    return std::ranges::all_of(HousesOf(areaid), [this](const auto& house) { return PartIsOpen(house->partid); });
}

// From the third street on StatueOf gives "", so there the houses alone decide.
bool FairytownAreaInfo::AllPartComplete() const { return BuildCompleteNoState() && (statuebuild || !HasStatue()); }

void FairytownAreaInfo::AddToWaitActivityParts(int partId) { waitactivityparts.push_back(partId); }

void FairytownAreaInfo::ActivityPartEvent(int partId) {
    if (partId == 0) {
        statuebuild = true;
        return;
    }
    std::erase(waitactivityparts, partId);
    // Adding once keeps a repeated event from counting a house twice.
    AddOnce(activityparts, partId);
}

Rec<FairytownAreaInfo> FairytownData::GetZuruvTownArenInfo(int areaId) const {
    return First(fairytownAreaInfos, [=](const auto& area) { return area->areaid == areaId; });
}

Rec<FairytownAreaInfo> FairytownData::AddFairytownAreaInfo(int areaId) {
    // A street that has a record gets that one back, so no second record arises for the same id.
    if (auto area = GetZuruvTownArenInfo(areaId))
        return area;
    auto area = std::make_shared<FairytownAreaInfo>();
    area->areaid = areaId;
    return fairytownAreaInfos.emplace_back(std::move(area));
}

bool FairytownData::PrePartIsComplete(int partId, int areaId) const {
    if (partId == 1 && areaId == 1)
        return true;
    // Part 1 asks for the whole street before, without its statue; part 4 of street 3 asks just
    // for part 3 of street 3. A street without a record counts as not built.
    auto area = GetZuruvTownArenInfo(partId == 1 ? areaId - 1 : areaId);
    return area && (partId == 1 ? area->BuildCompleteNoState() : area->PartIsOpen(partId - 1));
}

bool FairytownData::ItemIsInWaitList(int itemId) const {
    return std::ranges::any_of(fairytownAreaInfos, [=](const auto& area) {
        return std::ranges::any_of(HousesOf(area->areaid), [&](const auto& house) {
            return house->needid == itemId && area->WaitForOpen(house->partid);
        });
    });
}
