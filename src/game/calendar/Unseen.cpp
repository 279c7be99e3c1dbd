/*
 * Keeps rewards whose flight has not been shown yet, so that none goes unseen. Keep adds them, Fly
 * strikes them off and animates them, and whatever is left when the component is destroyed flies
 * from the centre of the view. Rewards that no counter shows also get a plane that collects them.
 */
#include "game/calendar/Unseen.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"

COMPONENT(Unseen, Component);

void Unseen::OnDestroy() {
    if (!m_rewards.empty())
        Rewards::Fly(m_rewards, View::ShownNow().Centre());
}

void Unseen::Keep(const std::vector<ItemReawrdInfo>& rewards) { std::ranges::copy(rewards, std::back_inserter(m_rewards)); }

// Counters count what flies to them. Anything else goes aboard a plane that looks in; the one on the map has it already.
static void FlyAboard(Object& dialog, const std::vector<ItemReawrdInfo>& things, Vec3 from) {
    constexpr float kShown = 0.7f, kFlight = 0.5f, kStays = 2.2f, kWide = 84;
    Object* mark = dialog.Find("view/feiji");
    if (things.empty() || !mark)
        return;
    Object* plane = Layouts::Create("prefab_feiJi", &dialog);
    plane->SetPosition(mark->Position());
    plane->SetLocalScale(0);
    ScaleTo(plane, 0.8f, 0.3f).SetEase(Ease::OutBack);
    auto cargo = std::make_shared<FeiJiInfo>();
    // Spreads the icons evenly about the start: three lie at -84, 0 and 84, two at -42 and 42.
    for (size_t i = 0; i < things.size(); ++i) {
        Object* icon = FlyingReward::Create(ToText(things[i].itemId), 0, &dialog, from);
        icon->SetLocalPosition(icon->LocalPosition() + Vec3(kWide * (float(i) - float(things.size() - 1) / 2), 0));
        ScaleTo(icon, 2, 0.3f).SetEase(Ease::OutBack);
        ScaleTo(icon, 0.7f, kFlight).SetDelay(kShown);
        // Each icon keeps its own copy of the thing, as the list is gone by the time it lands; the
        // cargo is shared, so the plane's load grows with every arrival.
        MoveTo(icon, plane->Position(), kFlight).SetEase(Ease::InQuad).SetDelay(kShown).OnEnd([=, thing = things[i]] {
            icon->Destroy();
            cargo->Load(ToText(thing.itemId), thing.itemNum);
            plane->Send("UpdateFeiJiInfo", cargo);
            plane->Send("PlayFeiruEffect");
        });
    }
    // Leaves at 2.2 seconds, after the icons have landed at 0.7 + 0.5 = 1.2. A shorter stay could
    // destroy the plane while their callbacks still need it.
    MoveLocal(plane, plane->LocalPosition() + Vec3(500, 700), 0.9f).SetEase(Ease::InQuad).SetDelay(kStays).OnEnd([plane] { plane->Destroy(); });
}

void Unseen::Fly(const std::vector<ItemReawrdInfo>& rewards, Vec3 from) {
    for (const ItemReawrdInfo& reward : rewards) {
        // Strikes off one entry for each reward, and only with equal item and number: if the same
        // gift was kept twice and flies once, one remains.
        auto kept = std::ranges::find_if(m_rewards, [&](const auto& one) { return one.itemId == reward.itemId && one.itemNum == reward.itemNum; });
        if (kept != m_rewards.end())
            m_rewards.erase(kept);
    }
    Rewards::Fly(rewards, from);
    std::vector<ItemReawrdInfo> things;
    std::ranges::copy_if(rewards, std::back_inserter(things), [](const auto& reward) { return !Rewards::IsCounted(reward.itemId); });
    FlyAboard(Owner(), things, from);
}
