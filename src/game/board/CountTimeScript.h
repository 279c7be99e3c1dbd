#pragma once

#include <functional>
#include <string>

#include "engine/anim/Tween.h"
#include "engine/data/Record.h"
#include "game/core/EventType.h"
#include "game/core/Hooks.h"
#include "game/ui/CdDialog.h"

class ItemCreateFactory;
struct ItemInfo;

// Work that takes time, as the item on which it is done knows it. What a player pays or watches reaches the saved record,
// also when the item has left the screen meanwhile.
struct TimedJob {
    std::string itemId;
    std::function<int()> left;               // seconds
    std::function<void(int seconds)> hurry;  // takes so many off
    Rec<int> videos;                         // that may still shorten it
    std::function<void()> stop;              // it is given up; none where nobody can
    std::function<void()> over;              // the time has run out, and the clock is gone
    int building = 0;                        // seconds that it takes to build this; 0 for other work
    int waitsFor = 0;                        // a text that says what comes when the time is over; 0 where that is plain
};

// A pack that finishes long work at once. Whoever sells them hears of the work with OPENFINISHNOWDLG when it begins, and
// with OPNEFINISHDLGEVENT when the player asks.
struct FinishNowOffer {
    int id = 0;
    std::string itemId, localPos;
    std::function<int()> left;  // seconds
};

// The clock over an item on which somebody works. A tap ends the last half minute for nothing; before that it opens the
// dialog with the other ways out.
class CountTimeScript : public Component {
public:
    static CountTimeScript* Create(Object* item, TimedJob job);

    // Somebody has taken much off the work: shows it running down over the item.
    static Tween RunDown(Object* item, int before, int after, std::function<void()> then);

    // For what gives several times, and rests in between: its clock tells that in place of the price
    void ShowTimes(int given, int all);
    // The work has just begun.
    void OfferFinishNow() const;
    void ClickForFree();
    // Whether it runs for such an item, there or, without a place, anywhere.
    bool IsFor(const std::string& itemId, const std::string& localPos = {}) const;
    void FinishNow();
    // Goes at once and tells nobody.
    void End();

    // What building something will bring while an event gives stars for it
    static inline HookOf<MapKind, int(const ItemInfo& info, int seconds)> stars;
    // The pack that fits an item's work, if there is any.
    static inline Hook<int(const std::string& itemId)> finishNowPack;

private:
    ItemCreateFactory& Board() const;
    const std::string& Cell() const;
    bool MayWatch() const;
    Task Count();
    void Recount();
    void Show(int left);
    void Tell(int left);  // to whoever asks how long it takes
    void OpenCdDialog();
    void Announce(EventType event) const;

    TimedJob m_job;
    int m_pack = 0;  // that finishes it at once
    Ref<CdDialog> m_cdDlg;
};
