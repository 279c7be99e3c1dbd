/*
 * Connects the coasts to Shores, which learns here whether a shore can be won, how many of its
 * parts stand, how to look at it and what winning it does. Win records the new parts and saves;
 * unless a run is building on the same stretch, it also chooses the shore, shows it and queues
 * Celebrate. Without a map a tip takes the place of showing and celebrating.
 */
#include <algorithm>

#include "engine/draw/Label.h"
#include "game/core/Texts.h"
#include "game/events/Shores.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/coast/SeaboardPreview.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/PopupQueue.h"

static SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }

// As soon as the map can be seen. Of several parts the last one is told.
static void Celebrate(int shore) {
    // One text for each number of parts: 3 parts take index 2, which is 7996, while 0 is raised to
    // 1 and takes 8119. Shores::kParts must not grow past these four entries.
    static constexpr int kReady[] = {8119, 8120, 7996, 8121};
    PopupQueue::OpenDiaogByName("shoreWon", 0, [shore] {
        const int parts = Coast().Built(shore);
        Object* told = SeaboardPreview::Open("SeaboardBasisGetDlg", shore, parts);
        told->At<Label>("view/said/text").SetText(Texts::Of(kReady[std::clamp(parts, 1, Shores::kParts) - 1]));
        return told;
    });
}

// It appears at once, unless its stretch is just being rebuilt: then the player chooses it when they like.
static void Win(int shore, int part) {
    constexpr int kOnTheMainMap = 7991;
    Rec<SeaboardConfig> coast = SeaboardEvent::GetSeaboardConfig(shore);
    if (!coast)
        return;
    // The part is a total, not an addition: part 3 with 1 standing adds 2, and part 1 with 2
    // standing adds 0 rather than a negative number.
    const int before = Coast().Built(shore), type = coast->type;
    Coast().state->AcquiredsSeaboard(shore, type, std::max(0, part - before));
    Coast().state.Save();
    if (Coast().HasRun() && SeaboardEvent::GetSeaboardConfig(Coast().Run().seaboardid)->type == type)
        return;
    Coast().Choose(type, shore);
    if (!ItemCreateManager::Instance())
        return Hooks::showTip(kOnTheMainMap);
    SeaboardEvent::ShowCoast(type, shore);
    Celebrate(shore);
}

static bool LookAt(int shore, int parts, const std::function<void()>& then) {
    if (!ItemCreateManager::Instance())
        return false;
    SeaboardPreview::Open("SeaboardPreviewDlg", shore, parts)->Get<SeaboardPreview>()->then = then;
    return true;
}

static const bool s_shores = [] {
    Shores::looksAt.Add(LookAt);
    Shores::canBeWon.Add([](int shore) { return SeaboardEvent::GetSeaboardConfig(shore) != nullptr; });
    Shores::partsWon.Add([](int shore) { return Coast().Built(shore); });
    Shores::planWon.Add(Win);
    return true;
}();
