#pragma once

#include <string>
#include <vector>

#include "game/calendar/EventState.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/Tables.h"
#include "game/core/Hook.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/Saved.h"
#include "game/events/stars/BuildActStateInfo.h"

// Five events in turn, one at a time: one kind of work earns stars, and stars fill twelve levels. Each level brings a
// gift of stamina, a reward, and a second one for those who have the pass. A run ends with its time or its last level, and
// is settled when the player has seen its dialog for the last time.
class StarEvent : public TimedEvent, public HasGifts {
public:
    enum Id { Build = 101, Merge = 102, Chest = 103, Order = 105, Stamina = 107 };
    struct Kind {
        Id id;
        int entry;  // in the calendar
        const char *key, *member;
        int place;  // in the cloud document
        Lookups::List<BuildActInfo>& (*levels)();
        int days;
        int price;          // of the pass, in gems
        const char* point;  // tells that it was bought
        int title, text;
        const char *picture, *land, *host;
        const char* world;  // the layout of its track
    };
    explicit StarEvent(const Kind& kind);

    static StarEvent& Of(int id);
    // The one whose run isn't settled yet, or none.
    static StarEvent* Current();

    const Kind& GetKind() const { return m_kind; }
    bool TookPart() const { return run->nowLevel || run->starNum; }
    bool IsComplete() const { return run->actState == BuildActStateInfo::Complete; }
    bool HasReward() const override { return TookPart(); }

    // Stars for what the player has done just now. They count at once; then they fly from there.
    void Add(int stars, Vec3 from);
    // The stars that the next level takes, and those that it still takes; 0 when there is none.
    int Needed() const;
    std::pair<int, int> Goal() const override { return {run->starNum, Needed()}; }
    std::vector<NextGift> AllGifts() const override;
    std::string Lead() const override;
    int Missing() const;
    // The levels that are done, and the part of the next: 2.5.
    float Progress() const;

    // Each level that is reached has a gift of stamina that waits to be taken, except the last one.
    int WaitingGifts() const;
    int GiftOf(int level) const;
    void TakeGift();

    ItemReawrdInfo RewardOf(int level, bool paid) const;
    RewardCell::State StateOf(int level, bool paid) const;
    bool IsReady(int level, bool paid) const { return StateOf(level, paid) == RewardCell::Ready; }
    bool AnyReady() const;
    void Claim(int level, bool paid);  // notes it; who calls hands it over
    // How many levels the pass opens for who buys it now. None when time is up, unless there is all of it to be had.
    int LevelsToSell() const;
    bool SellsPass() const { return LevelsToSell() > 0; }
    void BuyPass();
    // When time is up, the level that was begun can be finished for gems.
    int PriceOfLevel() const;
    void FinishLevel();

    // Its track comes, since the player has just taken a gift.
    void ShowTrack() const;

    // Stars, rewards or its state have changed.
    static inline Hook<void()> changed;

    Saved<Rec<BuildActStateInfo>> run;

protected:
    int64_t OpenTime() const override;
    void MoveStart(int64_t now) override;
    bool IsDone() const override;
    bool HasPlayed(int64_t start) const override;
    void Begin(int64_t start, const ActivityServerInfo& entry) override;
    void Begun() override;
    void BoardStands() override;
    void Ending() override;
    void ShowPopup() const override;
    void PayRest() override;
    void Forget() override;

private:
    bool MayBegin() const;
    void Changed();
    bool Reach();
    void Finished(Vec3 from);

    const Kind& m_kind;
    mutable int64_t m_finished = 0;  // when its last level was reached
};
