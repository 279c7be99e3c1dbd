/*
 * Plays an endless demonstration: a hand drags a crystal onto a pair, and a new piece pops up in
 * its place. PanelInit starts it once the panel is in, and for one second more ClickClose does
 * nothing.
 */
#include "game/ui/BaoshiTips.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"

COMPONENT(BaoshiTips, BaseDialog, ClickClose);
static const bool s_opener =
    DialogManager::Add("OpenBaoshiTip", {.layout = "BaoshiTip", .again = DialogManager::Again::Nothing});

constexpr int kStandsIn = 833;

void BaoshiTips::InitUI() {
    At<Label>("view/titleTf").SetText(Texts::WithSprites(kStandsIn, ItemIds::wildcard));
}

void BaoshiTips::PanelInit() {
    After(&Owner(), 1, [this] { isclose = true; });
    Start(ShowHow());
}

Task BaoshiTips::ShowHow() {
    // Read once, before anything moves; every round begins by putting the hand and the crystal
    // back here.
    const Vec3 crystal = baoshi->LocalPosition(), pair = k1->LocalPosition(), aside = hand->LocalPosition();
    const Vec3 grip(34, -34);
    for (;;) {
        hand->SetLocalPosition(aside);
        baoshi->SetLocalPosition(crystal);
        for (Object* shown : {hand.Get(), baoshi.Get(), k1.Get()})
            shown->SetActive(true);
        ani->SetActive(false);
        k2->SetLocalScale(0);
        MoveLocal(hand, crystal + grip, 0.5f);
        // Each wait is 0.2 seconds longer than the move before it, so the move is over and rests
        // for a moment before the next step.
        co_await Seconds(0.7f);
        MoveLocal(hand, pair + grip, 0.6f);
        MoveLocal(baoshi, pair, 0.6f);
        co_await Seconds(0.8f);
        for (Object* hidden : {hand.Get(), baoshi.Get(), k1.Get()})
            hidden->SetActive(false);
        ani->SetActive(true);
        ScaleTo(k2, 1, 0.476f).SetEase(Ease::OutBack);
        co_await Seconds(1.5f);
    }
}

void BaoshiTips::ClickClose() {
    if (isclose)
        CloseAction();
}
