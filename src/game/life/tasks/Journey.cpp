/*
 * Opens the page for a card and, once it has closed and the player is at rest, leads them on. The
 * wait runs on the scene's root, since it outlasts the page. If isThere turns false, the wait ends
 * without leading.
 */
#include "game/life/tasks/Journey.h"

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/input/Fingers.h"
#include "game/board/GameCameraCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

// A finger carries something, or moves the map. A thumb that holds the phone does neither.
static bool HandIsBusy() {
    const Touch* finger = NewestTouch();
    return !GameCameraCtl::canmove() || (finger && Pulls(*finger));
}

static Task Lead(Ref<Object> page, std::function<bool()> isThere, std::function<void()> lead) {
    constexpr double kLook = 2, kBreath = 0.5;
    co_await Until([=] { return !page; });
    co_await Until([=, isQuiet = PopupQueue::Quiet(kLook), calm = Clock::Time()]() mutable {
        // A hand busy until 10.0 s holds the lead back until at least 10.5.
        if (HandIsBusy())
            calm = Clock::Time() + kBreath;
        return (isQuiet() && calm <= Clock::Time()) || !isThere();
    });
    if (isThere())
        lead();
}

void Journey::LeadAfter(int card, std::function<bool()> isThere, std::function<void()> lead) {
    Tasks::Start(&Scene::Root(), Lead(DialogManager::Call("OpenJumpPanel", card), std::move(isThere), std::move(lead)));
}
