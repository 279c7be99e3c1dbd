#pragma once

#include "game/core/ItemReawrdInfo.h"
#include "game/events/TimedEvent.h"
#include "game/ui/RewardCell.h"

class BaseItem;
struct ItemInfo;

struct DressPumpkinLevelInfo {
    int id = 0;
    int needJf = 0;                       // for this level alone
    std::string rewardItem1, rewardNum1;  // free, and
    std::string rewardItem2, rewardNum2;  // paid; one for all stages of the season, or one for each: "1720,2401"
    RECORD(DressPumpkinLevelInfo, id, needJf, rewardItem1, rewardNum1, rewardItem2, rewardNum2);
};

struct DressPumpkinDropKInfo {
    int id = 0;
    int needTili = 0;
    std::string rewardKuang;
    RECORD(DressPumpkinDropKInfo, id, needTili, rewardKuang);
};

struct DressPumpkinInfo {
    int openTime = 0;
    int openDays = 0;
    int jifenSum = 0;
    int curLevel = 0;
    std::vector<int> getRewardListo, getRewardListt;  // levels whose free, and whose paid reward is taken
    bool isbuyJQ = false;
    int costTili = 0;
    int tiliLevel = 0;
    int curLine = 0;
    std::vector<std::string> dressList;  // what was made of the costumes
    std::string kuangId;                 // the patch that lies on the map
    int kuangStartTime = 0;
    int guidStep = 0;
    bool isCloseSumTili = false;
    bool isGetLastPumpkin = false;
    RECORD(DressPumpkinInfo, openTime, openDays, jifenSum, curLevel, getRewardListo, getRewardListt, isbuyJQ, costTili,
           tiliLevel, curLine, dressList, kuangId, kuangStartTime, guidStep, isCloseSumTili, isGetLastPumpkin);
};

// Some days before a costume ball. Spent stamina calls pumpkin patches, which stay for half an hour; what grows there is
// merged to the parts of a costume, and with the last part of one the next begins. Each part brings points for a track.
class DressPumpkinEvent : public EventOf<DressPumpkinInfo> {
public:
    static constexpr int kId = 47, kLines = 3, kFrameReward = 2800040;
    static constexpr const char* kPatches = "211";

    static DressPumpkinEvent& Instance();
    DressPumpkinEvent();

    bool HasReward() const override;

    // Levels
    static const std::vector<Rec<DressPumpkinLevelInfo>>& Levels();
    static ItemReawrdInfo RewardOf(int level, bool paid);
    RewardCell::State StateOf(int level, bool paid) const;
    void Claim(int level, bool paid);
    void AddDressPumpkinJf(int num);
    // Levels that are done, and the part of the next
    float Progress() const;

    // Patches
    const DressPumpkinDropKInfo& NextPatch() const;
    void AddDressPumpkinTili(int num);
    int64_t PatchEnd() const { return run && !run->kuangId.empty() ? run->kuangStartTime + 1800 : 0; }

    // Costumes
    static std::vector<std::string> PartsOf(int line);
    bool IsCostumeDone() const;
    // The next costume begins; true when that was the last one, whose prize is for the caller to hand over.
    bool PutOn();

    static inline Hook<void()> changed;

protected:
    int64_t Length() const override;
    int64_t WindowOf(int id) const override;
    void Prepare(const ActivityServerInfo& entry) override;
    void BoardStands() override { AddDressPumpkinTili(0); }
    void PayRest() override;

private:
    void Made(const ItemInfo& info, const Object& item);
    void LookAtPatch();
    void Save();
};
