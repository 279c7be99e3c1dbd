#pragma once

#include "game/core/PlayInfo.h"

// What happens to the player's profile with consequences elsewhere. Each counter exists twice: the saved profile is the
// truth, the display copy is what the screen shows. Whoever grants or spends changes the saved one at that moment; the
// shown one follows through AddCoin, AddDiamond, AddTiLiNum, AddMagic and AddExp, at once or when the reward's icon
// reaches the counter.
class PlayInfoCtl {
public:
    // Works on whatever profile the holder has, also after a log-out or a restore.
    explicit PlayInfoCtl(const Rec<PlayInfo>& playInfo) : m_playInfo(playInfo) {}

    // Statues
    void JihuoDiaoXiang(const std::string& itemId);
    bool StatuesIsActive(const std::string& itemId) const;
    std::string GetCurrentJiHuoStatueId() const;

    // Workers
    void AddExtraWorker(int time);
    void RemoveExtraWorker();
    int GetFreeWorkNum() const;
    Rec<WorkerInfo> GetFreeTimeWorker();
    Rec<WorkerInfo> GetWorkWorkerById(int workerId) const;
    Rec<WorkerInfo> GetWorkerInfoByLocal(const std::string& local) const;
    void ResetWorkerState(int workerId);
    // He goes along when the thing that he works on is moved.
    void MoveWorker(const Rec<WorkerInfo>& worker, const std::string& local);
    void ResetWorkByLeftTime();
    std::string GetWorkPostByLeftTime() const;

    // Red workers
    Rec<RedWorkerInfo> GetRedWorkerByLocals(const std::string& localPos) const;
    void AddRedWorkerId(const Rec<RedWorkerInfo>& info);
    void RemoveRedWork(const Rec<RedWorkerInfo>& info);
    Rec<RedWorkerInfo> GetRedWorkByTime(int leftTime) const;
    Rec<RedWorkerInfo> GetRedWorkLongTime();

    // What the counters show, and tasks count. What the player owns stands in PlayInfo and changes first.
    void AddExp(int expNum);
    void AddCoin(int money);
    void AddDiamond(int diamond);
    void AddTiLiNum(int value);
    void AddMagic(int value);
    // Saved gems.
    void AddPlayInfoDiamond(int diamond);
    // Energy, saved and shown.
    void SumMagic(int value);
    // Stamina, saved and shown; ask GetTiLiIsEnough first, which opens the stamina shop when it is short.
    void CostTiLi(int value);
    // The next point that comes back by itself is under way from now on.
    void AwaitTiLi();
    bool GetTiLiIsEnough(int tiLi);

    // Functions, stories, land
    void AddOpenFun(int funId);
    void AddStoryId(int storyId);
    void AddBuyLandType(int mapType);
    bool LandIsOpen(int mapType) const;

    // Skins of decoratable scenery
    int GetAoxianIsGet(const std::string& path);
    void UpdateAoxianInfo();
    void AddAoxianItem(const Rec<AoxianDecorateInfo>& info);
    std::string GetAoxianImg(const std::string& type) const;
    void SaveAoxianUse(const std::string& path, int type);

private:
    const Rec<PlayInfo>& m_playInfo;
};
