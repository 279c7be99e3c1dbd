#pragma once

#include "engine/core/Strings.h"
#include "game/calendar/ButtonCount.h"
#include "game/calendar/FruitTrees.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/events/riddle/Pot.h"

struct MagicRewardInfo {
    int index = 0;
    int id = 0;         // of the level; several rows may share one, and one of them is drawn
    int colorNum = 0;   // colours in the pot, and
    int ganraoNum = 0;  // others that aren't
    std::string rewardItem, rewardNum;  // "1720,2015", "1,50"
    int guoIndex = 1;   // which pot it is, 1 to 4
    RECORD(MagicRewardInfo, index, id, colorNum, ganraoNum, rewardItem, rewardNum, guoIndex);
};

struct MagicData {
    int64_t openTime = 0;
    int guoshiNum = 0;      // cherries
    int removeItemNum = 0;  // brooms
    int score = 0;
    int rewardLevel = 0;
    std::vector<std::string> roleList;
    std::vector<int> getRewardList;
    int level = 0;
    int trueNum = 0, errorNum = 0;
    std::string rewardItem, rewardNum;
    int guoIndex = 1;
    std::vector<int> trueList, allList;
    std::vector<Rec<ListInfo>> chosedList;
    int guidStep = 0;
    int64_t cdtime = 0;  // when a video last brought a broom
    int maxCoinBuy = 1, coinBuy = 0;
    int maxZsBuy = 3, zsBuy = 0;
    int isOpenPanel = 0;
    int errorGuid = 0;  // whoever gets stuck has been helped once
    int robe = 0;       // the colour that was found last
    RECORD(MagicData, openTime, guoshiNum, removeItemNum, score, rewardLevel, roleList, getRewardList, level, trueNum, errorNum,
           rewardItem, rewardNum, guoIndex, trueList, allList, chosedList, guidStep, cdtime, maxCoinBuy, coinBuy, maxZsBuy, zsBuy,
           isOpenPanel, errorGuid, robe);

    PassTrack::Fields Track() { return {score, rewardLevel, getRewardList}; }

    void AfterLoad();
};

// Two days with Madam Indigo's pot, which has swallowed her colours. Cherries from the land invite them back, one by one, and
// a broom sweeps out one that isn't in the pot. Each level brings something; what is merged of the apprentice's things
// brings points for a track.
class MagicEvent : public PassEvent<MagicData>, public ButtonCount {
public:
    static constexpr int kId = 55, kAllColours = 8;  // the robe of who has won all seven levels
    static constexpr const char *kCherry = "12106", *kBroom = "12107", *kTree = "12105", *kLesson = "magicguid";

    static MagicEvent& Instance();
    MagicEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    bool Calls() const override { return HasReward() || (run && run->guoshiNum > 0); }
    int Counted() override { return run ? run->guoshiNum : 0; }
    const MergeChain apprentice{*this, &MagicData::roleList, {.first = {12211}, .icon = "magicIcon",
                                                              .pays = [this] { return !AllPassed(); }}};

    Pot Riddle() const { return Pot({run->errorNum, run->trueList, run->allList, run->chosedList}); }
    std::vector<ItemReawrdInfo> Prize() const;
    // A new player's first two levels, in which whatever they choose is right
    bool IsLesson() const;

    // Moves of the player, saved at once
    struct Move {
        int slot = -1;                      // -1: the colour doesn't come
        std::vector<bool> right = {};       // when the row is full
        std::vector<ItemReawrdInfo> prize = {};  // of a level that is won; it is the player's, and the next level has begun
        int cherries = 0;  // the pot gives a newcomer's back, or there would be none left for the second level
    };
    Move Invite(int colour);
    int SendBack(int slot);
    int Sweep();

    void UpdateGuoshiNum(const std::string& item, int count);
    int GetCdLeftTime() const;
    void TakeVideoBroom();
    bool BuyBrooms(bool forGems);
    // Leads to more cherries or brooms.
    void Find(const std::string& item);

protected:
    void LeadIn() override;
    std::vector<ItemReawrdInfo> Left() const override { return {{ToInt(kCherry), run->guoshiNum}, {ToInt(kBroom), run->removeItemNum}}; }
    void Prepare(const ActivityServerInfo&) override;

private:
    void InitLevelInfo();

    FruitTrees m_trees;
};
