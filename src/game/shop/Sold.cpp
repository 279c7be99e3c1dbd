/*
 * Hands over what was bought: the reward dialog gets goods that include something uncounted,
 * otherwise they are granted here and fly from the given place.
 */
#include "game/shop/Sold.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"

void Sold::Give(const std::vector<ItemReawrdInfo>& goods) {
    View* view = View::Main();
    Give(goods, view ? view->Owner().Position() : Vec3());
}

void Sold::Give(const std::vector<ItemReawrdInfo>& goods, Vec3 from) {
    bool counted = std::ranges::all_of(goods, [](const auto& one) { return Rewards::IsCounted(one.itemId); });
    Sounds::Play("gift_open");
    // An empty list passes as counted, and a dialog that doesn't take the call leads on to the
    // plain grant.
    if (!counted && Scene::Name() != "LoadingScene" && DialogManager::Call("OpenNewRewardDialog", goods))
        return;
    Rewards::Grant(goods);
    Rewards::Fly(goods, from);
}
