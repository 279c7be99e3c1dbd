/*
 * Plays a short picture story of a worker who finishes a job. PanelInit starts it, and the steps
 * follow through the end callbacks of their tweens: carrying, the clock running down, the result.
 * A break in that chain would leave the later pictures unshown.
 */
#include "game/land/RedworkerTip.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/land/RedWorkerItem.h"

COMPONENT(RedworkerTip, BaseDialog, ClickClose);

constexpr float kSeconds = 300;  // of the work in the picture

void RedworkerTip::InitUI() { At<Label>("view/titleTf").SetText(Texts::WithSprites(RedWorkerItem::kWhatHeDoes)); }

// Not before the player has seen something.
void RedworkerTip::PanelInit() {
    // Until this second has passed, ClickClose ignores taps. It does not wait for the story to
    // end.
    After(&Owner(), 1, [this] { isclose = true; });
    CarryWorker();
}

void RedworkerTip::CarryWorker() {
    hand->SetActive(true);
    MoveLocal(hand, {94, -90}, 1.2f).OnEnd([this] { hand->SetActive(false); });
    // Hand and worker move equally long; the worker's arrival starts the clock.
    MoveLocal(redwork, {70, -50}, 1.2f).OnEnd([this] { RunDown(); });
}

void RedworkerTip::RunDown() {
    redwork->SetActive(false);
    item->Find("red")->SetActive(false);
    auto clock = item->Find("prefab_countTime");
    clock->SetActive(true);
    Ref<Label> left = Child("view/item/prefab_countTime/Timetext");
    // Five minutes run off in two seconds, so the label drops by about 150 a second. Fractions are
    // cut off before formatting.
    NumberTo(clock, kSeconds, 0, 2, [left](float seconds) { left->SetText(TimeUtil::FormatTime(int(seconds))); })
        .OnEnd([this] { ShowResult(); });
}

void RedworkerTip::ShowResult() {
    item->Find("prefab_countTime")->SetActive(false);
    item->Get<Image>()->SetLook(Look::Normal);
    PunchScale(item, 0.2f, 0.3f);
    effect->SetActive(true);
    item1->SetActive(true);
    ScaleTo(item1, 0.7f, 0.5f);
    MoveLocal(item1, {-103, -91}, 0.5f);
}

void RedworkerTip::ClickClose() {
    if (isclose)
        CloseAction(closed);
}
