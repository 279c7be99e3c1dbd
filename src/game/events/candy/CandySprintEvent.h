#pragma once

#include "game/calendar/Guests.h"
#include "game/calendar/MergeChain.h"
#include "game/calendar/PassTrack.h"
#include "game/ui/Guide.h"

// How many merge points the next mill takes
struct CandySprintKuang {
    std::string id;
    int needJf = 0;
    RECORD(CandySprintKuang, id, needJf);
};

// A window of the gingerbread house
struct CandySprintRewardInfo {
    enum Type { Paid = 1, Free = 2 };

    std::string id;
    std::string needId;    // the window beside it, which opens first
    int type = Paid;
    std::string reward;    // "1720,1;2078,10"; eight things are one for each stage of the season
    std::string needItem;  // "11127,2"
    std::string icon;      // what one sees of a free one
    RECORD(CandySprintRewardInfo, id, needId, type, reward, needItem, icon);
};

struct CandySprintData {
    int64_t openTime = 0;
    int jifenSum = 0;
    int curLevel = 0;
    std::vector<int> getRewardListo;
    bool isbuyJQ = false;
    std::vector<int> getRewardListt;
    int changeItemNum = 0;                // lollies that open windows
    std::vector<std::string> getChangePro;  // open windows
    std::vector<std::string> candyList;
    int mergeJf = 0;    // towards the next mill
    int kuangLevel = 0;
    int kuangNum = 0;   // mills that wait for room
    int64_t kuangStartTime = 0;
    int isOpenLeftPanel = 0;
    bool isGetFinReward = false;  // what lies under the roof is taken
    bool headkIsGet = false;      // the player had the frame already when the run began
    int isOpenShowDlg = 0, isShowTwoDesc = 0, curPanel = 0;
    float contentPostX = 0;
    RECORD(CandySprintData, openTime, jifenSum, curLevel, getRewardListo, isbuyJQ, getRewardListt, changeItemNum, getChangePro,
           candyList, mergeJf, kuangLevel, kuangNum, kuangStartTime, isOpenLeftPanel, isGetFinReward, headkIsGet, isOpenShowDlg,
           isShowTwoDesc, curPanel, contentPostX);

    PassTrack::Fields Track() { return {jifenSum, curLevel, getRewardListo, &getRewardListt, &isbuyJQ}; }
};

// Three days behind a gingerbread man who runs away. Whatever is merged fills a jar, and a full jar sets up a sugar mill. Its
// sweets are merged to trees, for points; its lollies open the windows of his house, one after another.
class CandySprintEvent : public PassEvent<CandySprintData> {
public:
    static constexpr int kId = 48, kFrame = 50;
    static constexpr const char *kMill = "11101", *kMills = "226", *kTree = "11118", *kLolly = "11127";

    static CandySprintEvent& Instance();
    CandySprintEvent();

    const std::vector<Rec<PassLevel>>& Levels() const override;
    bool Calls() const override { return HasReward() || CanOpenWindow(); }

    // The jar
    std::pair<int, int> Jar() const;
    static int WorthOf(const std::string& made);  // of a merge, for the jar: of many things nothing
    // A large merge may fill it twice.
    void AddMergeJf(int num);
    const Guests mills{*this, {.family = kMills, .next = [this] { return run->kuangNum > 0 ? kMill : ""; }, .comes = [this] { SetUpMill(); }}};
    const MergeChain trees{*this, &CandySprintData::candyList, {.first = {11111}, .icon = "candyIcon",
                           .pays = [this] { return !AllPassed(); }}};

    // The house
    using Window = CandySprintRewardInfo;
    static const std::vector<Rec<Window>>& Windows();
    bool IsWindowOpen(const Window& window) const;
    // The one beside it is open, or it is the first.
    bool IsReachable(const Window& window) const;
    static int PriceOf(const Window& window);
    static std::vector<ItemReawrdInfo> GiftOf(const Window& window);
    bool CanOpen(const Window& window) const;
    // The first for which there are lollies, or none
    Rec<Window> NextWindow() const;
    bool CanOpenWindow() const { return IsOpen() && NextWindow(); }
    // Pays for it. What lies behind it is for the caller to hand over.
    std::vector<ItemReawrdInfo> OpenWindow(const Window& window);
    bool IsHouseOpen() const;
    // What lies under the roof: for who had the frame already, something for the land
    ItemReawrdInfo Roof() const;
    // The same for the player, once in a run
    std::vector<ItemReawrdInfo> TakeRoof();
    void BakeNewHouse();

    static Guide& FirstLolly();
    enum Lesson { LollyLies, ButtonWaits, WindowWaits, WindowIsOpen };

    using PassTrack::GiftOf;

protected:
    void Prepare(const ActivityServerInfo&) override;
    void BoardStands() override;
    int Frame() const override { return kFrame; }
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;

private:
    int JarSize() const;
    void SetUpMill();
    void JoinMill() const;
};
