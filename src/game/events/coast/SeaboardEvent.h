#pragma once

#include "engine/core/Math.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Hook.h"
#include "game/events/coast/SeaboardState.h"

class BaseItem;
class Guide;
class Object;

// A shore is rebuilt, part by part. An airship drops heaps of rubble for the stamina that the player spends; what lies in them
// is merged, and the airship sets the finished thing down on the shore. Four stalls make it a shore again, four sights make it
// famous. It stays on the map for good, and so does what was built of it in time.
class SeaboardEvent : public TimedEvent, public GiftTrack {
public:
    static constexpr int kOnce = 2001, kInTurn = 1000;  // in the calendar: the first coast, and those that take turns
    static constexpr const char* kHeaps = "236";
    static constexpr Vec3 kBasket{0, -0.7f};  // below the airship
    static constexpr Vec3 kBelow{0, -2};      // from the basket to where the airship doesn't hide a heap
    using Parts = std::vector<Rec<SeaboardRewardInfo>>;

    // A gift waits in its picture book. A shore has just been finished.
    static inline Hook<bool()> bookCalls;
    static inline Hook<void(int seaboardid)> finished;

    static SeaboardEvent& Instance();
    SeaboardEvent();

    Saved<Rec<SeaboardState>> state{"seaboarddata", WhenMissing::CreateEmpty, {78, "seaboardState", "", WhenAbsent::Clear}};
    SeaboardInfo& Run() const { return *state->seaboardInfo; }

    // Coasts
    static Rec<SeaboardConfig> GetSeaboardConfig(int seaboardid);
    static std::vector<Rec<SeaboardTileInfo>> GetSeaboardTileInfos(int type);
    // All that grows on a coast, from the first part to the last
    static Parts GetSeaboardActivityParts(int seaboardid);
    // What a stretch shows: the player's choice, or else what is being rebuilt there. 0 is the open sea.
    int CoastOn(int type) const;
    int Chosen(int type) const { return state->decorationseabaordids.at(size_t(type - 1)); }
    int BuildingOn(int type) const;
    void Choose(int type, int seaboardid);
    int Built(int seaboardid) const;  // how many of its parts stand
    bool IsBuilding(int seaboardid) const { return HasRun() && Run().seaboardid == seaboardid; }
    // The map shows what stands there now, or how a coast will look one day.
    static void ShowCoast(int type, int seaboardid, int decorations = 0, bool preview = false);

    // Building
    Rec<SeaboardRewardInfo> GetCurActivityPart() const;
    bool CanActivitySeaboard(const std::string& itemId) const;
    void ActivitySeaboardParts();  // adds the next one
    bool ActivitySeaboardAllPart() const;  // whether all stand
    // The player has seen the last part come to its place: what has come of it is told.
    void TellBuilt();

    static Sought<Object> Airship();
    int NeededTiLi() const;
    // What it drops now
    std::string GetMineId() const;
    // A heap is ready and has room.
    bool MayDrop() const;
    bool DropMine();
    // Leads to what comes next: the thing that the shore waits for, the heap, what is built or merges towards it, or the airship. On a
    // full land what makes room comes before the heap.
    void FindMine() const;
    bool NeedsStamina() const;  // nothing but the airship helps on
    Guide& FirstSteps() const;
    Guide& FirstLoad() const;

    std::vector<Gift> OwnGifts() const override;
    int Points() const override { return int(Run().activitypartids.size()); }
    void AddPoints(int parts) override;
    bool HasReward() const override { return HasRun() && AnyReady(); }
    bool Calls() const override;  // also for its picture book
    std::pair<int, int> Goal() const override { return {Run().usetili, NeededTiLi()}; }

protected:
    int64_t OpenTime() const override { return Run().allcomplete ? 0 : Run().openTime; }
    int64_t Length() const override { return Run().remaintime; }
    int64_t WindowOf(int id) const override;
    bool HasPlayed(int64_t start) const override;
    bool IsDone() const override;
    void MoveStart(int64_t now) override;
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void Begun() override;
    void BoardStands() override;
    void LeadIn() override;
    int Story() const override;
    void PayRest() override { PayAll(); }
    void Forget() override;

    int TrackOf() const override { return kInTurn; }
    std::vector<int>& Taken() const override { return Run().getrewardids; }
    void SaveTrack() override;

private:
    std::string NextLoad() const;  // the thing for the next part, or ""
    bool MayBegin() const;
    void Check();
    void GatherStamina(int stamina);
    bool BasisSeaboardComplete() const;
    bool LinePartsAllComplete() const;
    bool IsOfUse(int line) const { return IsOpen() && Run().line <= line; }
    std::string FormOf(const ItemInfo& info) const;
    bool TakesAsNext(const ItemInfo& info, Vec3 from) const;
    void AcquireCoast();
    void BeginNextLine();
    void ChangeLine() const;
    bool PutMine() const;
    void Deliver(BaseItem& item);
    bool IsShowing() const;

    double m_delivered = -1e9;  // when something was sent up that isn't in its place yet
};
