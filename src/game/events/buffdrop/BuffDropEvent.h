#pragma once

#include "game/calendar/TimedEvent.h"
#include "game/core/ItemReawrdInfo.h"

struct BuffDropInfo {
    int64_t openTime = 0;
    int tiliSum = 0;
    int64_t buffStartTime = 0;
    int buffTime = 0;
    std::vector<int> getLevelList;
    int64_t curTime = 0;
    RECORD(BuffDropInfo, openTime, tiliSum, buffStartTime, buffTime, getLevelList, curTime);
};

struct BuffDropLevelInfo {
    int id = 0;
    int needTili = 0;
    int time = 0;            // minutes of rain
    std::string upNum;       // how many drops it betters, one way or the other,
    std::string weight;      // and how likely each is
    int reduceTime = 0;      // minutes until an idle point is lost
    int desc = 0;
    std::string icon;
    RECORD(BuffDropLevelInfo, id, needTili, time, upNum, weight, reduceTime, desc, icon);
};

// A rain of plenty: spent stamina fills a cloud, and each time it is full it rains for some minutes. Whatever gives things
// meanwhile gives some of them a step further on. A cloud that nobody fills dries up.
class BuffDropEvent : public EventOf<BuffDropInfo> {
public:
    static constexpr int kId = 43;

    static BuffDropEvent& Instance();
    BuffDropEvent();

    static const std::vector<Rec<BuffDropLevelInfo>>& Levels();
    const BuffDropLevelInfo& Next() const;
    bool BuffDropIsMaxLevel() const { return run->getLevelList.size() >= Levels().size(); }
    int64_t GetBuffLeftTime() const;
    void AddBuffDropCostTili(int stamina);
    // Filled so far, and what the next rain needs; 0 when all have come.
    std::pair<int, int> Goal() const override;
    // How many things of a harvest it betters, drawn anew each time
    static int GetBuffDropNum(const BuffDropLevelInfo& level);
    // Betters some of the things that something gives.
    void Better(std::vector<std::string>& drops);

    // The player has closed its dialog.
    static inline Hook<void()> seen;

protected:
    void Prepare(const ActivityServerInfo&) override;

private:
    static bool IsForPlayer();
    void TakeLevels();
    void DryUp();
    void ShowBettered(Object& item);

    struct Bettered {
        std::string now, before;
    };
    std::vector<Bettered> m_bettered;  // on their way to the map
};
