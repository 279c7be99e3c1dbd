#pragma once

#include "game/calendar/PassTrack.h"
#include "game/core/Hook.h"
#include "game/core/Stamina.h"
#include "game/maps/valley/ExplorRecords.h"

// The expedition into the Lost Valley. Each player has it once, for five days, as soon as its function is open. It has stamina of
// its own, which also goes into a piggy bank from the second day on, a track with a golden row, and a sprint in its first three
// days. What is won and not taken is paid when it ends, also to those who are away.
class ExplorOpenCtl : public TimedEvent, public PassTrack, public StaminaBank {
public:
    static constexpr int id = 800, fullTiLi = 75, levels = 12;
    static constexpr int invitation = 79999;  // the story that leads there
    static constexpr const char* scene = "ExploreLand_800";
    static constexpr const char *stamina = "2101", *key = "50000";

    // Time is up: what was done by then counts. What else is won there and not taken yet is paid, and all is forgotten.
    static inline Hook<void(int64_t end)> ending;
    static inline Hook<void(std::vector<ItemReawrdInfo>& rewards)> settles;
    static inline Hook<void()> forgotten;

    static ExplorOpenCtl& Instance();
    ExplorOpenCtl();

    Saved<Rec<ExplorOpenData>> openData{"ExplorOpenData", WhenMissing::Skip, {}};
    Saved<std::vector<Rec<OpenTimesInfo>>> openTimesInfos{"ExplorOpenTimes", WhenMissing::CreateEmpty, {}};

    void CreateOpenInfo();
    bool ExplorIsOpen() const { return HasRun(); }
    // There has never been one.
    bool IsAwaited() const override;
    int64_t EndTime() const override { return Start() + Length(); }
    // Everything is found: it ends twelve hours after its begin, which mostly is at once. False when it ends sooner anyway.
    bool EndEarly();

    // Stamina, given or spent
    void UpdateTiLiData(int num);
    // What has come back by now
    void FreshTiliNum();
    Stamina TiLi() const { return {openData->tili, openData->recovertilitime, fullTiLi, 180}; }

    // The track
    const std::vector<Rec<PassLevel>>& Levels() const override;
    void AddPoints(int points) override;
    std::pair<int, int> Goal() const override { return HasRun() ? NextLevel() : std::pair(0, 0); }
    bool HasReward() const override { return HasRun() && AnyReady(); }

    // The sprint. Its levels count from 0.
    bool SprintIsOpen() const { return SprintEnd() > 0; }
    int64_t SprintEnd() const;  // 0 when it is over, or all is taken
    void AddExplorSprintCost(int costnum);
    ItemReawrdInfo SprintGift(int level) const;
    RewardCell::State SprintState(int level) const;
    void TakeSprint(int level);
    float SprintProgress() const;
    // All stamina that counts, and how much the next level needs; 0 after the last.
    std::pair<int, int> SprintGoal() const;
    bool SprintWaits() const;

    // The piggy bank
    const Terms& GetTerms() const override;
    TiliBankData& Inside() override { return *openData->tilibankdata; }
    void SaveBank() override { openData.Save(); }
    bool BankIsOpen() const;

    // Things of the blanket that the player has had, and of which the coins are taken
    void AddItemToHasGet(int itemId);
    bool BookWaits() const;
    int TakeBookCoins(int itemId);  // once

protected:
    int64_t OpenTime() const override { return openData ? openData->opentime : 0; }
    int64_t Length() const override { return openData ? openData->lasttime : GetPlan().length; }
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void MoveStart(int64_t now) override;
    void FollowTables() override;
    void Ending() override;
    void PayRest() override;
    std::vector<ItemReawrdInfo> Left() const override;
    void Forget() override;

    int TrackOf() const override { return id; }
    Fields State() const override;
    void SaveTrack() override;

private:
    int64_t Start() const;  // also while the device's clock is behind it
    void PutIntoBank(int spent);
};
