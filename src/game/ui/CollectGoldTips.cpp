/*
 * Asks whether taps should collect at once or ask first; it closes before answering, so a second
 * tap answers nothing.
 */
#include "game/ui/CollectGoldTips.h"

#include "game/core/Texts.h"

COMPONENT(CollectGoldTips, BaseDialog, ClickAtOnce, ClickAsk);

constexpr int kKeepOrCollect = 19550;

void CollectGoldTips::InitUI() {
    At<Label>("view/tf").SetText(Texts::WithSprites(kKeepOrCollect, itemId));
}

void CollectGoldTips::CloseWith(bool asks) {
    if (Closing())
        return;
    CloseAction();
    if (chosen)
        chosen(asks);
}
