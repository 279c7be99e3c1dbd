#pragma once

#include "game/calendar/GiftTrack.h"
#include "game/calendar/Guests.h"
#include "game/calendar/MergeChain.h"
#include "game/ui/Guide.h"

// What the reindeer unload next, and for how many cookies
struct ChristmasKuang {
    int id = 0;
    int needBg = 0;
    std::string kuangId;
    RECORD(ChristmasKuang, id, needBg, kuangId);
};

// How many cookies turn up for work that costs so much stamina
struct ChristmasBingan {
    int id = 0;
    std::string tili;         // "5,9"
    std::string num, weigth;  // "0,1,2": one of them, each as likely as the others
    RECORD(ChristmasBingan, id, tili, num, weigth);
};

struct ChristmasData {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    int binganNum = 0;                  // cookies that wait to be eaten
    int tilinum = 0;                    // spent while he was looking for a place to land
    std::vector<std::string> roleList;  // what has been made of snow
    int isOpenShowDlg = 0;              // -1 when he has landed and nobody has been told, then 1
    int kuangLevel = 0;
    int64_t kuangStartTime = 0;
    int curLevel = 0, isShowBtnJt = 0;
    bool isCloseGetBg = false;  // the player wants no more cookies
    bool isComplete = false;    // the Snow Maiden has been seen
    int isShowBgJt = 0, isOpenPanel = 0;
    RECORD(ChristmasData, openTime, jifenSum, getRewardList, binganNum, tilinum, roleList, isOpenShowDlg, kuangLevel, kuangStartTime,
           curLevel, isShowBtnJt, isCloseGetBg, isComplete, isShowBgJt, isOpenPanel);
};

// Two days with Father Winter, who only wanted to ask the way. Some stamina, and he lands. From then on whatever works on the
// land brings cookies, for which his reindeer unload presents; and what lies in these is merged to somebody of snow, for points.
class ChristmasEvent : public TrackEvent<ChristmasData> {
public:
    static constexpr int kId = 49, kBells = 20, kCookie = 11231;
    static constexpr const char *kPiles = "233", *kMaiden = "11218", *kSparks = "235";
    static const std::vector<std::string>& Cookies();  // in all their looks

    static ChristmasEvent& Instance();
    ChristmasEvent();

    bool HasLanded() const { return run && run->tilinum >= kBells; }
    // Bells come nearer; then points count.
    std::pair<int, int> Goal() const override { return HasLanded() ? TrackEvent::Goal() : std::pair(run ? run->tilinum : 0, kBells); }
    bool IsTrackDone() const { return Points() >= Gifts().back().needed; }

    const ChristmasKuang& NextPile() const;
    const Guests piles{*this, {.family = kPiles, .next = [this] { return WantedPile(); }, .comes = [this] { PayCookies(); }}};
    void SwitchCookies();

    const MergeChain maiden{*this, &ChristmasData::roleList,
                            {.first = {11211}, .icon = "christmasIcon", .pays = [this] { return !IsTrackDone(); },
                             .made = [this](const ItemInfo&, Object&) { Celebrate(); }}};

    static Guide& FirstPile();
    static Guide& FirstSpark();

protected:
    std::vector<Gift> OwnGifts() const override;
    void Prepare(const ActivityServerInfo&) override { KeepQuiet(); }
    void BoardStands() override;
    std::vector<ItemReawrdInfo> Left() const override { return {{kCookie, run->binganNum}}; }

private:
    void Ring(int stamina);
    void Land();
    int Bake(int stamina) const;
    std::string WantedPile() const;
    void PayCookies();
    void Celebrate();

    Ref<Object> m_landing;  // the land on which the player sees it; then he tells why
};
