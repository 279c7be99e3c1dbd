#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/StatueInfo.h"
#include "game/life/producers/Job.h"

// A statue from its first part to its fifth star.
struct StatueStateInfo {
    enum StatueType { NOOPEN, WAITOPEN, WAITCREATE, INCREATE, CREATECOMPLETE, INPRODUCE, INREWARD, INCD };
    static constexpr int kParts = 4, kMostStars = 5, kOverflow = 1000;

    int statueType = 0;
    std::string itemId;
    int state = NOOPEN;
    int curStar = 1;
    int cdTime = 0;        // of the build or the rest that runs, counted from curTime
    int64_t curTime = 0;
    int preItemNum = 0;    // of its parts on the board
    std::vector<std::string> rewardList;  // what waits to be taken
    int curItemNum = 0;    // parts that it has
    std::string preItemId;
    int watchTime = 0;     // videos that may still shorten the build
    int curExp = 0;        // towards the next star
    int productionTime = 0;
    int workerId = 0;
    int finishid = 0;
    std::vector<std::string> animalList;  // the animals among them
    std::vector<std::string> buffList;
    int rewardNum = 0;     // earned with five stars, and not taken yet

    bool Built() const { return state > INCREATE; }
    // Percent by which a star raises the odds of animals and gifts.
    static int AnimalLuck(int star);
    static int GiftLuck(int star);
    // The row of its stars.
    Rec<StatueInfo> Row() const;
    static Job JobOf(const Rec<StatueStateInfo>& info);

    // A damaged save may know its part by another id, count stars beyond the last, or have missed that it is complete.
    void AfterLoad();
    RECORD(StatueStateInfo, statueType, itemId, state, curStar, cdTime, curTime, preItemNum, rewardList, curItemNum,
           preItemId, watchTime, curExp, productionTime, workerId, finishid, animalList, buffList, rewardNum);
};

// All fourteen statues, in the order in which the player meets them. What happens to one is done and saved here; the
// screen shows it afterwards.
class StatueModel {
public:
    using Statue = Rec<StatueStateInfo>;
    static StatueModel& Instance();

    Saved<std::vector<Statue>> statueList{"statueList", WhenMissing::CreateEmpty, {14, "statueList", "", WhenAbsent::Clear}};

    Statue GetStateInfoByType(const std::string& itemId);
    Statue GetStateInfoByPreItemId(const std::string& preItemId);
    // That which an item feeds.
    Statue OfFamily(const std::string& itemType);
    bool StatueHasComplete(const std::string& itemId);

    // How far the player has come, as a place in the list: the one that is worked towards; the last one whose things lie
    // on the board; how many can be built.
    int GetActiveLevel();
    int GetCurActivityStatueId();
    int GetHasOpenLevel();
    int GetHasJianZaoStataue();
    std::vector<Statue> RandomGetStatue(int count);
    // Seconds until the last of those that rest is ready again, or 0.
    int GetLongTime();

    // That whose parts the shop sells: the next one to be built, as soon as they are of use, or else the latest that has room for
    // another star. None once all have all their stars, or before the first part.
    std::string ForSale();
    bool AllHaveAllStars();

    // Parts on the board are counted anew, and the screen hears of those that have changed.
    void UpdateAllPreItem();

    // A part is brought to it. False when it wants none.
    bool AddPart(const Statue& statue);
    // A worker has come: its time begins with him.
    void Build(const Statue& statue);
    void Complete(const Statue& statue);
    // Its goods are rolled and it begins to rest. False when stamina is short; the first time is free.
    bool Produce(const Statue& statue);
    int CostOf(const StatueStateInfo& statue) const;
    // The last of its goods is taken: what experience that gives.
    int Harvested(const Statue& statue);
    void Rested(const Statue& statue);
    // It eats something of its family. True when that gives it a star.
    bool Feed(const Statue& statue, const std::string& itemId);
    void Save() { statueList.SaveSoon(); }

private:
    StatueModel();
    std::vector<Statue>& Statues();
    std::vector<Statue>& Sorted();
};
