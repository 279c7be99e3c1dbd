/*
 * Two helpers for anything on a board that workers deal with: one stops an action for want of a
 * worker and says so, the other lets a worker's figure fade away.
 */
#include "game/board/Workers.h"

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "game/board/BaseItem.h"
#include "game/core/Texts.h"

bool Workers::AreMissedAt(Object* thing) {
    const auto item = PartOf<BaseItem>(thing);
    if (!item || !item->LacksWorker())
        return false;
    Hooks::showTip(Texts::workersAreBusy);
    return true;
}

void Workers::Leave(Object* worker) {
    constexpr float kSeconds = 0.18f, kSmaller = 0.6f;
    worker->Get<Figure>()->paused = true;
    // Hung on the board first: as a child of the item it would vanish with it before the fade has
    // run.
    worker->SetParent(&worker->GetUp<ItemCreateFactory>()->Owner());
    FadeTo(worker, 0, kSeconds);
    ScaleTo(worker, worker->LocalScale() * kSmaller, kSeconds);
    worker->Destroy(kSeconds);
}
