#pragma once

#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "game/core/Saved.h"
#include "game/core/rows/FairytownConfig.h"
#include "game/maps/town/FairytownData.h"

class BaseItem;

// The fairy town. Its houses have flown to the player's land, where people take them for clocks and cupcakes. They are looked
// for one after the other: a tap sends the right one home, and in the town it is built up again. A whole street brings its
// friend a costume, and opens the next.
class FairytownDataCtl : public Living {
public:
    static constexpr int kAreas = 14;
    static constexpr const char* scene = "FairytownScene";

    static FairytownDataCtl& Instance();
    FairytownDataCtl();

    Saved<Rec<FairytownData>> fairytownData{"fairytowndata", WhenMissing::CreateEmpty, {85, "fairytownData", "", WhenAbsent::Clear}};

    // As soon as the player has read the invitation.
    void CheckFairytownIsopen();
    bool FairytownIsOpen() const { return fairytownData->isopen; }

    // The house that is looked for; none when all are home.
    Rec<FairytownConfig> GetCurConfig() const;
    int GetCurActivityItem() const;
    // It has been sent home from the land.
    void PickUpItemPart(int itemId);

    // The second street opens with its statue on the main map.
    void CheckAreaTwoOpen();
    // When the land is shown, the street after one whose houses have all come home opens. True when there was one.
    bool CheckRoleSkinHasGet();

    // Whether a house, or with 0 the statue, can be built now.
    bool CanBuild(int areaId, int partId) const;
    // It is built and saved; the bus tells of a whole street, of its costume and of the next one.
    void BuildPartCompete(int areaId, int partId);
    // The first house that isn't built yet; none when all are.
    Rec<FairytownConfig> NextToBuild() const;
    // The first street in which there is something to build, or 0
    int AreaToBuild() const;
    bool HasCanActivityPart() const { return AreaToBuild() != 0; }
    // That one, or else the open street whose next house is looked for
    int AreaInWork() const;

    int GetMaxOpenAreaId() const;      // the last street that can be seen
    int GetCurActivityAreaId() const;  // the first that isn't whole yet
    int GetBuildCount() const;
    static int CountHouses();
    // Of a street, from 0 to 1
    float GetActivityProgerss(int areaId) const;
    // The houses that the player has heard of, as the picture book numbers them.
    std::vector<int> GetAtlastType() const;

    // Who looks after a street, and the costume for it, or 0.
    static int RoleOf(int areaId);
    static int DressOf(int areaId) { return areaId > 2 && areaId <= kAreas ? areaId * 10 + 1480 : 0; }

private:
    void JoinBoard();
    void OnBoard(const struct EventData&);
    bool SendHome(BaseItem& item);
    void OpenNextArea(int areaId);
    int GetSkinReward(FairytownAreaInfo& area);
    void DropUnknown();
    void LookForNext();
};
