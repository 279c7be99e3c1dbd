#pragma once

#include "game/core/EventManager.h"
#include "game/land/KanFaItem.h"

// One run of a mine event. Whoever plans the runs keeps them.
struct MineActiviTyInfo {
    int mineId = 0;  // the event's
    int64_t starTime = 0;
    int totalTime = 1800;      // seconds that the mine stays
    int circulateTime = 3600;  // and until it may come again
    int itemId = 0;            // which mine it is
    bool isComplete = false;   // worked out, or dug up
    int resetOpenTime = 0;     // times that it has come on its day
    bool hasStood = false;     // on the map

    int64_t GetLeftTime() const;
    RECORD(MineActiviTyInfo, mineId, starTime, totalTime, circulateTime, itemId, isComplete, resetOpenTime, hasStood);
};

// A mine that an event has put on the map. It is worked as a rock is, goes when its run is over, and asks for the next run
// when it is worked out.
class MineraItem : public KanFaItem {
public:
    using Run = Rec<MineActiviTyInfo>;

    // The mine of a run, on a free cell near the middle of the map where one sees it; none when there is no room.
    static Object* Place(const Run& run);

    // Who plans the runs answers: the one of an event that began at a moment;
    static inline Hook<void(int mineId, int64_t starTime, Run& run)> runOf;
    // and saves that one is complete. The next may follow.
    static inline Hook<void(const Run& run)> workedOut;

    void OnCreate() override;
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;

protected:
    std::string UsedUp(const Step& last) override;

private:
    void OnRemoveMineEvent(const EventData& event);
    Rec<KanFaStateInfo> Record() const { return KanFaModel::Instance().GetKanFaStateInfo(m_tileInfo->localPos); }
    void RemoveSelfItem() { Owner().Send("DestroyItem"); }

    Run m_mineInfo;
};
