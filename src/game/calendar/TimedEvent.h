#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "game/core/ActivityServerInfo.h"
#include "game/core/EventManager.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/Saved.h"

struct ItemInfo;

// An event that the server's calendar opens for a while. Its plan tells when a run may begin and how it shows itself; the
// event's own class, in a room of its own, tells what a run is about. While the main map is shown, every event is looked
// at once a second: it begins, or it ends and is settled. An end that came while the player was away is settled when they
// are back.
//
// Its player is told of a run by a story, by pages and by its dialog, one after the other. Events that begin or end by
// themselves wait for their turn (PopupQueue.h), meanwhile at their buttons, and ask again at the next start. What the player's own
// action brings comes at once.
class TimedEvent : public Living {
public:
    enum class Tells { Never, First, Each };
    static constexpr int kFire = 30, kPrince = 35;  // others wait until no house burns, and no castle wants to be lit
    struct Plan {
        int order = 0;               // in which events that may begin in the same second do so; by default their numbers
        std::vector<int> ids = {};   // in the calendar: the first one with a start counts. One without any begins as soon
                                     // as it may
        int64_t length = 0;          // of a run, in seconds from the start that the calendar tells
        int64_t window = 0;          // of these, those in which it may still begin
        int level = 7;               // of the player
        bool needsCell = false;      // a free one on the main map
        bool duringIslandGuide = false;
        bool inStages = false;       // one start brings several runs, one after another
        std::vector<int> notDuring = {};  // other events that need everybody
        std::function<bool()> mayBegin = {};

        // What it shows
        std::string dialog = {};  // its opener's name
        int popup = 0;            // under which the dialog comes by itself when a run begins, or has ended with something
                                  // left to claim
        std::string help = {};    // pages that come before it when a run begins, and tell how all goes
        int story = 0;            // is told before these
        Tells gift = Tells::Never;  // the dialog also comes for a gift that the player has just reached
        bool farewell = false;    // it comes at the end also when nothing is left to claim
        std::string rest = {};    // last of all, a layout of the template "restdialog": what is left becomes coins
        std::string button = {};  // its layout, in the strip
        int place = 0;            // of the button; the highest comes first. By default the event's number

        std::string figure = {};  // the layout of somebody who stands on the main map meanwhile

        // What its end takes from the main map, by family, and from parcels that are still on their way
        std::vector<const char*> removed = {}, changed = {};
        std::vector<const char*> undelivered = {};

        EventType begins = EventType::OPENACTIVITYIDEVENT, ends = EventType::CLOSEACTIVITYIDEVET;
    };
    explicit TimedEvent(Plan plan);
    ~TimedEvent() override;
    TimedEvent(const TimedEvent&) = delete;
    TimedEvent& operator=(const TimedEvent&) = delete;

    // A run is on, or waits to be settled.
    bool HasRun() const { return OpenTime() != 0; }
    bool IsOpen() const { return LeftTime() > 0 && !IsDone(); }
    // It waits to be settled: time is up, or all is done.
    bool IsOver() const { return HasRun() && !IsOpen(); }
    // Seconds; 0 when no run is on.
    int64_t LeftTime() const;
    // A run can still be joined, or the calendar isn't known yet.
    virtual bool IsAwaited() const;
    // An hour is left for each day that it lasts, or less.
    bool EndsSoon() const { return IsOpen() && LeftTime() <= Length() / 24; }
    const Plan& GetPlan() const { return m_plan; }

    // Its player hasn't been told of it yet.
    bool IsNews() const { return Untold() >= News::Pages; }
    // Something that was won waits to be taken.
    virtual bool HasReward() const { return false; }
    // Its button says so, or that there is something else to do.
    virtual bool Calls() const { return HasReward(); }
    // Whether its button stands in the strip
    virtual bool ShowsButton() const { return IsOpen() || (HasRun() && HasReward()); }
    // Seconds to which its button counts down
    virtual int64_t ShownTime() const { return LeftTime(); }
    // The points that its button shows, and how many the next gift needs; 0 for none.
    virtual std::pair<int, int> Goal() const { return {}; }
    // Opens its dialog; none without a run. A run that is over stays until the player has closed this one and all that they
    // opened from it; then what they haven't taken is paid, and the run is gone.
    Object* Open();
    // The same for a player who comes by its button or its figure: what they haven't been told yet comes first.
    void Visit();

    // All of them, in their order.
    static const std::vector<TimedEvent*>& All();
    static TimedEvent* Of(int id);
    // The running one with which a family leaves the map
    static TimedEvent* Owning(const std::string& family);
    // Looks at each. What one does wrong stops none of the others.
    static void EachSecond();
    // The same, but those that begin or end have a frame each: much comes and goes with one.
    static Task LookInTurn();
    // An event's thing has appeared on the main map.
    static void ShowTime(const ItemInfo& info, Object* item);

protected:
    // When its run has begun; 0 for none.
    virtual int64_t OpenTime() const = 0;
    virtual int64_t Length() const { return m_plan.length; }
    // Of a run that began then. One that lies ahead has only just begun: the device's clock was put back, and may be put right
    // again.
    int64_t LeftSince(int64_t start) const;
    // It lies ahead of the true time, and begins now instead.
    virtual void MoveStart(int64_t /*now*/) {}
    // Those seconds after a start of this number in which a run may still begin
    virtual int64_t WindowOf(int /*id*/) const { return m_plan.window; }
    // All that there was to do is done before time is up.
    virtual bool IsDone() const { return false; }
    // Such a one remembers the start, so that it doesn't begin with that one again.
    virtual bool HasPlayed(int64_t /*start*/) const { return false; }
    // A new record for a run that begins.
    virtual void Begin(int64_t start, const ActivityServerInfo& entry) = 0;
    // Everybody knows of the new run.
    virtual void Begun() {}
    // The main map is there, and the run is on: it has just begun, the game has, or the player is back from a journey or from
    // its dialog. Puts what the run needs there, without a word; what is there already stays.
    virtual void BoardStands() {}
    // The player has been told of the run and looks at the map: leads them to where it begins, without a word: they
    // haven't asked.
    virtual void LeadIn() {}
    // What the run still has to do when it is over, before the player sees how it went.
    virtual void Ending() {}
    // What its player is told first; 0 for nothing
    virtual int Story() const { return m_plan.story; }
    // Asks for the popup that a run begins and ends with.
    virtual void ShowPopup() const;
    // Its run has begun, or was read: what it has reached holds also when its tables have changed since.
    virtual void FollowTables() {}
    // The run that begins isn't told of: it has nothing to show yet, or the server wants it so.
    void KeepQuiet() const { Remember(News::None); }
    // Asks for it because of something that the player has just done.
    void ShowNow();
    // They have reached so many gifts by now, and had so many before.
    void Reached(int before, int now);
    // A run that is over isn't settled before that: others may still have a say in how it went.
    virtual bool KnowsEnd() const { return true; }
    // Gives the player what they had won and not taken.
    virtual void PayRest() {}
    // What counts in this run only, and is left of it: an item's picture, and how many
    virtual std::vector<ItemReawrdInfo> Left() const { return {}; }
    // Nothing of the run stays.
    virtual void Forget() = 0;

private:
    // What the player hasn't been told yet, also after a kill; each is followed by those above it.
    enum class News { None, Gift, Pages, Story };
    News Untold() const;
    void Remember(News news) const;

    bool Look();  // whether its run has begun or ended
    std::pair<int, int64_t> NextStart() const;
    void TryToBegin();
    void BeginAt(int64_t start, const ActivityServerInfo& entry);
    Object* ComeByItself();
    void Tell(EventType news) const;
    std::vector<ItemReawrdInfo> Rest() const;
    void Closed(bool wasNew);
    void End();
    bool ShowsEnd() const;
    void Finish();
    Object* Settle();
    void OnBoard(const EventData&);
    void ShowFigure() const;
    void ClearMap() const;
    void ClearParcels() const;

    Plan m_plan;
    int64_t m_finished = 0;  // the run that has left the map already
    bool m_seen = false;     // how it ended
    bool m_explained = false;  // by the pages, which the player has closed when the dialog comes
    Ref<Object> m_dialog;    // while it is open
};

// An event with its record. A run's record begins with `openTime`; there is none between the runs:
//     struct BakeryInfo { int64_t openTime = 0; int loaves = 0; RECORD(BakeryInfo, openTime, loaves); };
template <IsRecord Run>
class EventOf : public TimedEvent {
public:
    EventOf(Plan plan, const std::string& key, DocumentMember::Place place)
        : TimedEvent(std::move(plan)), run(key, WhenMissing::Skip, std::move(place)) {}

    Saved<Rec<Run>> run;

protected:
    int64_t OpenTime() const override { return run ? run->openTime : 0; }
    void MoveStart(int64_t now) override {
        run->openTime = now;
        run.Save();
    }
    void Begin(int64_t start, const ActivityServerInfo& entry) override {
        run = std::make_shared<Run>();
        run->openTime = start;
        Prepare(entry);
        run.Save();
    }
    // Fills the new record.
    virtual void Prepare(const ActivityServerInfo&) {}
    void Forget() override { run.OnNeverMet(); }
};
