#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/CodePlace.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/Hook.h"
#include "game/ui/DlgInfo.h"

// What wants to show itself over a map comes one after another when nothing else covers the map and no finger is on it:
// first what has an order of its own, then the others by their rank, and of equal ones the newest. The next one's turn comes
// as soon as the object that the last opener made is gone or hidden, however it went; an opener that made none holds up nobody.
//
// Players come to play: of what they haven't asked for, two things may show themselves at a start, and two more in each hour
// after that. The others have buttons beside the map. Of all else that waits for them, finished tasks, stories and levels, they
// see no more than two screens before they may touch the map either, and the rest one by one while they play.
//
// What is gone first is told first: whoever asks for news says when its matter is gone.
//
// Nor does a deed bring one screen after the other. What belongs to it comes at once, with the tasks that it hands out, the
// functions that it opens and the level that it brings; all that the next tap doesn't need comes when they have played on.
class PopupQueue : public Component {
public:
    using Opener = std::function<Sought<Object>(const DlgInfo&)>;
    enum Rank {
        Last,    // has time until all others have been seen, and the player has played on for a while
        Offer,   // comes by itself: something to buy, or to read,
        Bundle,  // an offer without a button: it also comes after the next start,
        News,    // something that has begun; an end that leaves nothing to take
        Later,   // to hear or to learn, and not needed for the next tap: it also comes after the next start
        Ended,   // waits to be taken before it is gone
        Due,     // the same, and something new waits until it is gone
        Fleeting,  // news that is gone within a day: the queue itself sees that
        Done,    // a task: not right after another screen, so that one can tell of several
        Answer,  // to what the player has just done
    };
    // Whoever owns a popup adds its opener, by the popup's number.
    static bool AddOpener(int dlgId, Opener opener, CodePlace code = CodePlace::Here());
    static bool HasOpener(int dlgId);

    // What it is about is gone at that moment; 0 for what stays.
    void AddDlgToList(const DlgInfo& info, Rank rank = Answer, int64_t gone = 0);
    // The same, unless it is on the screen or waits already; then its higher rank counts.
    static void AskFor(const DlgInfo& info, Rank rank = Answer, int64_t gone = 0);
    // The lower the index, the earlier; of equal ones, the first. Nothing waits twice under the same name.
    static void OpenDiaogByName(const std::string& dlgname, int index, std::function<Sought<Object>()> open);
    // The player has opened it by its button: it needn't come by itself any more.
    static void DropFromList(int id);
    static void DropFromList(const DlgInfo& info);
    // For an opener whose screen would hide the counters: while rewards fly there, something that stands in for it and asks
    // for it again when the last one has landed; otherwise none.
    static Object* AfterLastCoin(const DlgInfo& info);
    // Whether such a one waits or is on the screen.
    bool IsInDlg(int type, int data) const;
    bool IsInDlgList(int id) const;
    // Nothing is on the screen, or will be within the next minutes.
    bool DliListIsNull() const { return !AnyMayOpen() && !Showing(); }
    static bool MapCovered();
    static bool Covers(const Object* part);
    // Whether a finger can't reach a thing of the map or of a dialog, whatever points at it.
    static bool IsCovered(const Object& thing, const Object* pointer = nullptr);
    // What covers it besides dialogs, lessons and guides
    static inline Hook<bool(const Object& part)> covers;
    // Something of the map's waits for the next tap: what has time isn't to come under the finger.
    static inline Hook<bool()> isBusy;
    // The player has come to the map, or back to the game.
    void Welcome();
    // As after an hour of play
    static void GreetAgain();

private:
    struct OpenListInfo {
        std::string dlgname;
        int index;
        std::function<Sought<Object>()> open;
    };
    struct Waiting {
        DlgInfo info;
        Rank asked;
        int64_t gone;      // when its matter is
        double since;
        int played;        // how long, when it was asked for or another one was to be seen
        int64_t promised;  // when, if it also comes after the next start
        Rank Now() const;
        bool IsRationed() const;
        bool IsOverdue() const;
        bool GoesBefore(const Waiting& older) const;
        bool MayComeInThisHour() const;
    };
    bool MayCome(const Waiting& waiting) const;
    bool IsQuietFor(const Waiting& waiting) const;
    Task UntilTheyPlay();
    bool AnyMayOpen() const;
    void OpenBest();
    void Begin();
    void BeginPeace();
    Task OpenDlog();
    void OpenNext();
    bool Showing() const;
    bool Covered() const;
    template <class Fits>
    bool Any(Fits fits) const;

    std::vector<Waiting> m_dliList;      // those that wait,
    std::vector<OpenListInfo> waitList;  // and those that wait in their own order
    DlgInfo m_dlgInfo;                   // the one on the screen, while its dialog lives
    Ref<Object> m_dialog;
    TaskRef m_opening, m_welcome;
    size_t m_greetings = 0;              // screens since the player came, until they touch the map
    double m_played = -1, m_peace = 0;   // when they did so, and until when what has waited since before that goes on waiting
};
