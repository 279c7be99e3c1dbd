/*
 * Lets an item start at half its size, swell to 1.4 and shrink back, while a task draws it before
 * the others and hides its signs. Both take kFeast + kGoesBack, 0.95 seconds, so that size, order
 * and signs return together.
 */
#include "game/board/Feast.h"

#include <utility>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"

// What hangs over it would be as large, and lie before it.
static Task StandOut(BaseItem* item, float seconds) {
    constexpr int kBeforeAll = 550;  // also signs
    const int before = std::exchange(item->orderAtRest, kBeforeAll);
    item->UpdateSortOrder(kBeforeAll);
    std::vector<Ref<Object>> signs;
    for (Canvas* sign : item->Owner().AllDown<Canvas>())
        Hanging::Show(*signs.emplace_back(&sign->Owner()), false);
    co_await Seconds(seconds);
    item->orderAtRest = before;
    if (auto carried = item->Owner().Get<BaseMoveCtl>(); carried && carried->IsCarried())
        co_return;  // it goes back to its place when it is put down
    // A sign may have been destroyed during the wait, which its Ref then tells.
    for (const auto& sign : signs)
        if (sign)
            Hanging::Show(*sign, true);
    item->UpdateSortOrder(before);
}

void Celebrate(BaseItem& item) {
    constexpr float kGrows = 0.2f, kGoesBack = 0.3f, kSize = 1.4f, kSmall = 0.5f;
    Object* thing = &item.Owner();
    LookOn(kFeast + kGoesBack);
    item.PlayEffect("ItemGlory");
    Tweens::KillId("lift", thing);
    thing->SetLocalScale(kSmall);
    Sequence joy = Sequence::On(thing);
    // Growing for 0.2 seconds and resting for 0.45 make up kFeast; only then does it shrink.
    joy.Append(ScaleTo(thing, kSize, kGrows).SetEase(Ease::OutBack)).Wait(kFeast - kGrows);
    joy.Append(ScaleTo(thing, 1, kGoesBack).SetEase(Ease::InOutQuad)).SetId("lift", thing);
    item.Start(StandOut(&item, kFeast + kGoesBack));
}
