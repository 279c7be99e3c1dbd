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
// 1. What the player's own deed brings is asked for without a date, and comes at once, after the moment that shows the deed.
// 2. Whoever else has something to show says when its matter is gone. The soonest gone comes first.
// 3. What is over, or waits to be taken, is gone already: it comes before all else, and costs nothing.
// 4. What stays, such as a price, a recipe or a friend who chats, counts as gone a week after it was asked for, and is kept over
//    restarts until it was seen.
// 5. All that isn't gone already costs a coin. There are two, and one that was spent is back after an hour.
// 6. What nobody asked for comes only in a rest: no finger for 2.5 seconds, nothing flies, no panel is open;
// 7. and only when the map has lain free for half a minute. Each page, a feast and "Find" begin that half minute anew.
// 8. Who has just come may see two pages before they touch the map, without that half minute, but nothing that stays.
// 9. An end that left nothing to take is told within a day, or not at all: its owner sees to that.
class PopupQueue : public Component {
public:
    using Opener = std::function<Sought<Object>(const DlgInfo&)>;
    // When the matter of a popup is gone: one of these, or a moment.
    static constexpr int64_t kDeed = 0, kOver = 1, kStays = std::numeric_limits<int64_t>::max();

    // Whoever owns a popup adds its opener, by the popup's number.
    static bool AddOpener(int dlgId, Opener opener, CodePlace code = CodePlace::Here());
    static bool HasOpener(int dlgId);

    void AddDlgToList(const DlgInfo& info, int64_t gone = kDeed);
    // The same, unless it is on the screen or waits already; then the earlier date counts.
    static void AskFor(const DlgInfo& info, int64_t gone = kDeed);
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
        int64_t gone;
        bool stays;
    };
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
};
