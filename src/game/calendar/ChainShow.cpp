/*
 * Plays a merged family on a stage, one item a second from `first` to `last`, then offers a
 * replay. Await puts the dialog in the popup queue, opening starts the show, and destroying it
 * starts the story, if there is one.
 */
#include "game/calendar/ChainShow.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/calendar/GrandStage.h"
#include "game/core/GameModelManager.h"
#include "game/story/Stories.h"
#include "game/ui/PopupQueue.h"

COMPONENT(ChainShow, BaseDialog, RePlayAction);
SETTINGS(ChainShow, first, last, story);

void ChainShow::Await(const std::string& layout, std::function<void()> comes) {
    PopupQueue::OpenDiaogByName(layout, 0, [layout, comes = std::move(comes)] {
        // Called when the queue reaches this popup, just before the dialog opens, not when Await
        // is called.
        if (comes)
            comes();
        return DialogManager::Open(layout, "role_jihuo");
    });
}

void ChainShow::OnDestroy() {
    if (story)
        Stories::Play(story);
}

void ChainShow::RePlayAction() { m_playing = Start(PlayAction()); }

Task ChainShow::PlayAction() {
    auto& shown = At<Image>("view/prize/icon");
    At<Object>("view/said").SetActive(false);
    // Hidden until the last item has been up for a second, so the button can't start a show while
    // one is running.
    At<Object>("view/replaybtn").SetActive(false);
    // Both ends count: items 101 to 105 need 5 lights, and the loop below takes 5 seconds for
    // them.
    LightGrandStage(*m_baseView, last - first + 1, float(last - first + 1));
    for (int item = first; item <= last; ++item) {
        ShowOnGrandStage(*m_baseView, GameModelManager::Instance().IconOf(ToText(item)));
        shown.Owner().SetLocalScale(0);
        ScaleTo(&shown.Owner(), item == last ? 1.4f : 1, 0.2f).SetEase(Ease::OutBack);
        At<Object>("view/said").SetActive(item == last);
        co_await Seconds(1);
    }
    At<Object>("view/replaybtn").SetActive(true);
}
