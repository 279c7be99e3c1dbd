#pragma once

#include "game/calendar/GiftTrack.h"
#include "game/core/rows/ItemInfo.h"

// Something that helps, and whether it has been done. Once the thing that it takes is on the board, it is.
struct SaveDragonRewardInfo {
    enum State { Done, Pending, Claimed };

    int id = 0;
    std::string icon;
    int jifen = 0;
    int desc = 0;
    int state = Pending;
    RECORD(SaveDragonRewardInfo, id, icon, jifen, desc, state);
};

// A run of either event
struct SaveDragonInfo {
    int64_t openTime = 0;
    int jifenSum = 0;
    std::vector<int> getRewardList;
    bool isOver = false;
    std::vector<Rec<SaveDragonRewardInfo>> rewardList;
    int curTaskIndex = -1;
    std::string curTaskItem;    // what the animal asks for,
    std::string curTaskReward;  // and what it gives for that
    int isOpenDlg = 0;
    int isMoveContent = 0;
    int isPlayRewardStory = 0;
    int isShowRewardJiantou = 0;
    int changeBtnJt = 0;
    int baoxiangJt = 0;
    int kuangJt = 0;
    RECORD(SaveDragonInfo, openTime, jifenSum, getRewardList, isOver, rewardList, curTaskIndex, curTaskItem, curTaskReward,
           isOpenDlg, isMoveContent, isPlayRewardStory, isShowRewardJiantou, changeBtnJt, baoxiangJt, kuangJt);
};

// An animal in need: a little dragon with hurt wings, or whales on dry land. Things that are merged for it help step by
// step, and points for that bring gifts. Meanwhile it swaps treasures for what it likes.
class RescueEvent : public GoalEvent<SaveDragonInfo> {
public:
    static constexpr int kDragon = 34, kWhales = 39;
    struct Kind {
        int id;
        const char *key, *member;
        int place;
        int firstThing, firstText;  // they go up by one from task to task
        int allHelped;              // said once nothing is missing
        std::vector<int> points;    // of the tasks
        const char *source, *sources, *things, *chest, *wanted;
        const char *dialog, *layout, *help, *button, *figure;
        int popup;
        int opens, helps, saved;  // stories
        EventType begins, ends;
    };
    explicit RescueEvent(const Kind& kind);
    static RescueEvent& Of(int id);

    const Kind& GetKind() const { return m_kind; }
    std::vector<Gift> OwnGifts() const override;
    bool HasReward() const override;
    bool Calls() const override { return HasReward() || (Swaps() && Held() > 0); }

    const std::vector<Rec<SaveDragonRewardInfo>>& Tasks() const { return run->rewardList; }
    int TaskCompState() const;  // how many are done
    bool AllHelped() const { return TaskCompState() == int(Tasks().size()); }
    void ClaimTask(SaveDragonRewardInfo& task);
    void Find(const SaveDragonRewardInfo& task);
    // As long as it isn't saved it swaps.
    bool Swaps() const;
    bool Wants(const ItemInfo& info) const { return Swaps() && info.itemId == run->curTaskItem; }
    int Held() const;
    bool Swap();
    void FindWished();
    // Hints come once in a run: true when this one hasn't come yet.
    bool IsNew(int SaveDragonInfo::*hint);

    bool listSeen = false;  // since it was helped last

protected:
    void Prepare(const ActivityServerInfo&) override;
    bool IsDone() const override { return run && AllTaken(); }
    void Begun() override;
    void BoardStands() override;
    void LeadIn() override;
    void PayRest() override;

private:
    void MakeTasks();
    void SetSaveDragonCurTask();
    void CheckTaskRewardState();
    void Helped(int story);
    void LookForWish();

    const Kind& m_kind;
};
