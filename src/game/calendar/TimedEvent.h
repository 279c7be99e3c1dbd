#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "game/core/ActivityServerInfo.h"
#include "game/core/EventManager.h"
#include "game/core/SaveSlot.h"

struct ItemInfo;

// An event that the server's calendar opens for a while. Its plan tells when a run may begin and how it shows itself; the
// event's own class, in a room of its own, tells what a run is about. While the main map is shown, every event is looked
// at once a second: it begins, or it ends and is settled. An end that came while the player was away is settled when they
// are back.
class TimedEvent : public Living {
public:
    struct Plan {
        int order = 0;               // in which events that may begin in the same second do so
        std::vector<int> ids = {};   // in the calendar: the first one with a start counts. One without any begins as soon
                                     // as it may
        int64_t length = 0;          // of a run, in seconds from the start that the calendar tells
        int64_t window = 0;          // of these, those in which it may still begin
        int level = 7;               // of the player
        bool needsCell = false;      // a free one on the main map
        bool duringIslandGuide = false;
        std::function<bool()> mayBegin = {};

        // What it shows
        std::string dialog = {};  // its opener's name
        int popup = 0;            // under which the dialog comes by itself when a run begins, or has ended with something
                                  // left to claim
        std::string help = {};    // pages that come before it when a run begins, and tell how all goes
        int story = 0;            // is told when a run begins
        std::string button = {};  // its layout, in the strip
        int place = 0;            // of the button; the highest comes first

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

    bool IsOpen() const { return LeftTime() > 0; }
    // A run is on, or waits to be settled.
    bool HasRun() const { return OpenTime() != 0; }
    // Seconds; 0 when no run is on.
    int64_t LeftTime() const;
    const Plan& GetPlan() const { return m_plan; }
    // Its run waits to be settled: time is up, or it has come to its end earlier.
    virtual bool IsOver() const { return OpenTime() && !IsOpen(); }

    // Something that was won waits to be taken.
    virtual bool HasReward() const { return false; }
    // Whether its button stands in the strip
    virtual bool ShowsButton() const { return IsOpen(); }
    // The points that its button shows, and how many the next gift needs; 0 for none.
    virtual std::pair<int, int> Goal() const { return {}; }
    // Opens its dialog; none without a run. When that closes and the run is over, what the player hasn't taken is paid, and
    // the run is gone.
    Object* Open();

    // All of them, in their order.
    static const std::vector<TimedEvent*>& All();
    static TimedEvent* Of(int id);
    // The running one with which a family leaves the map
    static TimedEvent* Owning(const std::string& family);
    // Looks at each. What one does wrong stops none of the others.
    static void EachSecond();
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
    // One that can end before its time was up remembers the start, so that it doesn't begin with that one again.
    virtual bool HasPlayed(int64_t /*start*/) const { return false; }
    // A new record for a run that begins.
    virtual void Begin(int64_t start, const ActivityServerInfo& entry) = 0;
    // What a run needs besides, when everybody knows of it.
    virtual void Begun() {}
    // The main map is there, after a start, a journey or a look at the dialog, and the run is on.
    virtual void BoardStands() {}
    // What the run still has to do when it is over, before the player sees how it went.
    virtual void Ending() {}
    // Asks for the popup that a run begins and ends with.
    virtual void ShowPopup() const;
    // Gives the player what they had won and not taken.
    virtual void PayRest() {}
    // Nothing of the run stays.
    virtual void Forget() = 0;

private:
    void Look();
    void TryToBegin();
    Object* ComeByItself();
    void BeginAt(int64_t start, const ActivityServerInfo& entry);
    void Tell(EventType news) const;
    void End();
    void Finish();
    void OnBoard(const EventData&);
    void LookAtBoard();
    void ShowFigure() const;
    void ClearMap() const;
    void ClearParcels() const;
    void Settle();

    Plan m_plan;
    int64_t m_told = 0;    // the run that has left the map already
    bool m_isNew = false;  // nobody has seen its dialog since the run began
    Ref<Object> m_dialog;  // while it is open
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
