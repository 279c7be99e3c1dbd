#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"

// A street of the fairy town: which of its houses are home, and which have come back and wait for their builder.
class FairytownAreaInfo {
public:
    int areaid = 0;
    std::vector<int> activityparts;      // built, in that order
    std::vector<int> waitactivityparts;  // sent home from the land, and not built yet
    bool mapisopen = false;              // the clouds over it have gone
    bool statuebuild = false;            // the first two streets have a statue as well
    bool hasgetskinreward = false;       // its friend has got a costume
    RECORD(FairytownAreaInfo, areaid, activityparts, waitactivityparts, mapisopen, statuebuild, hasgetskinreward);

    static constexpr int kStatue = 0;  // as a part
    // The statue of the main map that stands in this street too, or "".
    static std::string StatueOf(int areaid);
    bool HasStatue() const { return !StatueOf(areaid).empty(); }

    bool PartIsOpen(int partId) const;
    bool WaitForOpen(int partId) const;
    bool AllPartIsCompete() const;      // all of them have come home, built or not
    bool BuildCompleteNoState() const;  // all houses are built
    bool AllPartComplete() const;       // and the statue is raised

    void AddToWaitActivityParts(int partId);
    // Built: 0 is the statue.
    void ActivityPartEvent(int partId);
};

// The town as its player has rebuilt it, and the house that is looked for next.
class FairytownData {
public:
    std::vector<Rec<FairytownAreaInfo>> fairytownAreaInfos;
    bool isopen = false;
    int curactivityarea = 0, curactivitypart = 0;
    RECORD(FairytownData, fairytownAreaInfos, isopen, curactivityarea, curactivitypart);

    Rec<FairytownAreaInfo> GetZuruvTownArenInfo(int areaId) const;
    // The same, or a new one.
    Rec<FairytownAreaInfo> AddFairytownAreaInfo(int areaId);
    // Houses are built one after the other, street by street.
    bool PrePartIsComplete(int partId, int areaId) const;
    // It has come home, and waits for its builder.
    bool ItemIsInWaitList(int itemId) const;
};
