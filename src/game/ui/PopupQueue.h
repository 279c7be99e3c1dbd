#pragma once

#include <functional>
#include <limits>
#include <string>
#include <vector>

#include "engine/core/CodePlace.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/Hook.h"
#include "game/ui/DlgInfo.h"

// What wants to show itself over a map comes one after another, when nothing else covers the map and no finger is on it.
//
// 1. What the player's deed brings has no date, and comes at once, after the moment that shows it (LookOn in Moment.h). To press a page
//    is a deed, too.
// 2. Whoever else has something to show says when its matter is gone. The soonest gone comes first.
// 3. What is over, or waits to be taken, is gone already (kOver): it comes before all else, letters first (kLetter), and costs nothing.
// 4. What stays, such as a price, a recipe or the chat of a friend from an earlier visit, is gone a week after it was asked for, and
//    kept until it was seen (kStays).
// 5. All that isn't gone already costs a coin. There are two, and one that was spent is back after an hour.
// 6. What nobody asked for comes only in a rest: no finger or key for 2.5 seconds, nothing flies, no panel is open. A palm that
//    rests (Fingers.h) is no finger;
// 7. and half a minute after the last such page, a feast or "Find"; what costs a coin, also after pages that players open.
// 8. Who has just come may see two before they touch the map, without that half minute, but nothing that stays.
// 9. What the last visit has left is as unasked as all else then, and so is what such a page brings along.
// 10. An end that left nothing to take is told within a day, or not at all: its owner sees to that.
//
// What belongs together, such as all that a star of an island brings, has an order of its own before all this: OpenDiaogByName.
// What waits for an hour asks again whether it is still so, in its opener.
class PopupQueue : public Component {
public:
    using Opener = std::function<Sought<Object>(const DlgInfo&)>;
    // When the matter of a popup is gone: one of these, or a moment.
    static constexpr int64_t kDeed = 0, kLetter = 1, kOver = 2, kStays = std::numeric_limits<int64_t>::max();

    // Whoever owns a popup adds its opener, by the popup's number.
    static bool AddOpener(int dlgId, Opener opener, CodePlace code = CodePlace::Here());
    static bool HasOpener(int dlgId);

    void AddDlgToList(const DlgInfo& info, int64_t gone = kDeed);
    // The same, unless it is on the screen or waits already; then the earlier date counts.
    static void AskFor(const DlgInfo& info, int64_t gone = kDeed);
    // That something has begun is news for three days, or for as long as it lasts.
    static int64_t News(int64_t begun, int64_t left);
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
    // Nothing is on the screen, or comes as soon as the player rests.
    bool DliListIsNull() const { return !AnyMayOpen() && !Showing(); }
    // Asked each frame, it says when one has seen the open map for so long and nothing is about to come by itself. What doesn't find
    // its rest isn't waited for.
    class Quiet {
    public:
        explicit Quiet(double seconds);
        bool operator()();

    private:
        double m_seconds, m_free, m_since;  // since when one sees the map, and since when nothing is about to come
    };
    static bool MapCovered();
    // By more than a lesson, a moment or the magnet, through which one sees it
    static bool MapHidden();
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
        int64_t gone;
        bool stays, unasked;
    };
    bool IsUnasked(int64_t gone) const;
    bool Answers(const Waiting& waiting) const;
    bool HasTurn(const Waiting& waiting) const;
    bool MayCome(const Waiting& waiting) const;
    bool AllRests() const;
    Task UntilTheyPlay();
    bool AnyMayOpen() const;
    void OpenBest();
    void Begin();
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
    size_t m_greetings = 0;              // pages since the player came, until they touch the map
    double m_unasked = 0;                // when the player came, or last a page by itself
};
