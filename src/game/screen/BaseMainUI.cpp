/*
 * Keeps the counters of the current map display up to date and sends reward icons to them.
 * FlyGoldItem is hooked to rewardFlies at startup and finds the display through s_current, which
 * OnCreate sets. A derived display supplies UpdateCounters and CounterOf; with the empty ones
 * here, rewards arrive without a flight.
 */
#include "game/screen/BaseMainUI.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/core/Hooks.h"
#include "game/net/AdManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/FlyingReward.h"

COMPONENT(BaseMainUI, Component, ClickHeadBtn);

[[maybe_unused]] static const bool s_flies = [] {
    Hooks::rewardFlies.Add(0, BaseMainUI::FlyGoldItem);
    return true;
}();

void BaseMainUI::OnCreate() { s_current = this; }

void BaseMainUI::OnShow() {
    EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &BaseMainUI::Told});
    // Changes told while the display was hidden went unheard, so the counters are read afresh.
    UpdateCounters();
}

void BaseMainUI::OnHide() { EventManager::removeEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &BaseMainUI::Told}); }

void BaseMainUI::UpdateCounters() {}

Object* BaseMainUI::CounterOf(const std::string&) const { return nullptr; }

void BaseMainUI::ClickHeadBtn() {
    DialogManager::Open("touxiang");
    AdManager::GameBuryingPoint("951");
}

void BaseMainUI::FlyGoldItem(const std::string& itemId, Vec3 from, int amount) {
    // Without a display, a counter for this item or a canvas, the whole amount arrives at once.
    Object* counter = s_current ? s_current->CounterOf(itemId) : nullptr;
    Object* canvas = counter ? Scene::Find("Canvas") : nullptr;
    if (!canvas)
        return FlyingReward::Arrive(itemId, amount);
    int icons = std::min(5, amount);
    for (int i = 0; i < icons; ++i) {
        // The first icons carry the remainder, so the shares add up exactly: 13 over five icons
        // gives 3, 3, 3, 2, 2. An amount of 3 makes three icons of 1.
        Object* icon = FlyingReward::Create(itemId, amount / icons + (i < amount % icons), canvas, from);
        icon->SetLocalScale(0.2f);
        Vec3 start = icon->LocalPosition(), end = canvas->ToLocal(counter->Position());
        Vec3 burst = start + Vec3(Random::Range(-70.f, 70.f), Random::Range(20.f, 90.f));
        Vec3 middle = (burst + end) * 0.5f + Vec3(Random::Range(-80.f, 80.f), 60);
        Sequence flight = Sequence::On(icon);
        // Each icon hovers 0.05 seconds longer than the one before, so they land one after
        // another.
        flight.Append(MoveLocal(icon, burst, 0.22f)).Join(ScaleTo(icon, 1, 0.22f).SetEase(Ease::OutBack)).Wait(0.05f * float(i));
        flight.Append(PathTo(icon, {middle, end}, 0.5f, true, true).SetEase(Ease::InQuad)).Join(ScaleTo(icon, 0.7f, 0.5f));
        flight.OnEnd([icon = Ref<Object>(icon), counter = Ref<Object>(counter)] {
            icon->Get<FlyingReward>()->Settle();
            icon->Destroy();
            Sounds::Play("get_currency");
            // The counter may be gone by now. One that is still moving isn't punched again, as
            // icons land in quick succession.
            if (counter && !Tweens::Running(counter))
                PunchScale(counter, 0.25f, 0.16f);
        });
    }
}
