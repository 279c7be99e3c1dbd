#pragma once

#include <algorithm>

#include "game/calendar/FellingHour.h"
#include "game/calendar/MergeChain.h"
#include "game/ui/Guide.h"

class KanFaItem;

struct StreetData {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    int tilinum = 0;                    // noise that was made; enough of it wakes him
    int isCloseGetK = 0;                // the player wants no more stalls
    std::vector<std::string> roleList;  // neighbours who have come down
    int isFirstGet = 0;                 // the first box of chalks was shown
    int64_t buffStartTime = 0;          // of the last music
    bool isComplete = false;            // the king has come
    int setStep = 0;                    // the player was shown where stalls are switched off
    int dropBoxNum = 0;                 // presents that he has drawn and still has to hand over
    std::vector<std::string> kuangList; // stalls that have found no room yet
    RECORD(StreetData, openTime, jifenSum, getRewardList, tilinum, isCloseGetK, roleList, isFirstGet, buffStartTime, isComplete,
           setStep, dropBoxNum, kuangList);

    void AfterLoad() { dropBoxNum = std::clamp(dropBoxNum, 0, 1000); }
};

// Two days with a painter whose pictures come to life. He sleeps until the player has spent some stamina. From then on stalls
// open where things are harvested; they give neighbours, who are merged into a band for points, and chalk, for which he draws
// presents. While he paints there is music, and trees and rocks are felled at once.
class StreetEvent : public TrackEvent<StreetData> {
public:
    static constexpr int kId = 52, kNoise = 20;
    static constexpr const char *kStalls = "243", *kChalks = "11414", *kKing = "11428";

    static StreetEvent& Instance();
    StreetEvent();

    bool IsAwake() const { return run && run->tilinum >= kNoise; }
    // Noise wakes him; then points count.
    std::pair<int, int> Goal() const override { return IsAwake() ? TrackEvent::Goal() : std::pair(run ? run->tilinum : 0, kNoise); }
    // The band is whole.
    bool IsTrackDone() const { return Points() >= Gifts().back().needed; }
    void SwitchStalls();

    const MergeChain band{*this, &StreetData::roleList,
                          {.first = {11421}, .icon = "streetIcon", .pays = [this] { return !IsTrackDone(); },
                           .made = [this](const ItemInfo& info, Object&) { Came(info); }}};

    // Boxes of chalks that lie on the map; the first that can be tapped
    static int Chalks();
    void Paint();
    // What he has drawn comes onto the map, as much as there is room for. Then the music may begin.
    void DropPresents();

    FellingHour music{*this, "StreetBuff", "streetBuffBtn"};

    static Guide& FirstStall();
    static Guide& FirstChalks();

protected:
    std::vector<Gift> OwnGifts() const override;
    void BoardStands() override;
    void LeadIn() override;
    void Ending() override;

private:
    void MakeNoise(int stamina);
    void Came(const ItemInfo& info);
    void OpenStall(const KanFaItem& felled);
    void SetUpStalls(const std::string& cell, Vec3 from);
    void TryAgain();
};
