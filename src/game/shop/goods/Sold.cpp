/*
 * Hands over what was bought and reports purchases to the tasks. Give chooses between the dialog
 * of rewards and a direct handover, Count feeds the task hooks, and Useful filters a list before
 * it is given.
 */
#include "game/shop/goods/Sold.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"

void Sold::Give(const std::vector<ItemReawrdInfo>& goods) {
    View* view = View::Main();
    // Without a main view the goods start from a default Vec3.
    Give(goods, view ? view->Owner().Position() : Vec3());
}

void Sold::Give(const std::vector<ItemReawrdInfo>& goods, Vec3 from) {
    // An empty list counts as all counted, so it goes straight to Rewards::Give.
    bool counted = std::ranges::all_of(goods, [](const auto& one) { return Rewards::IsCounted(one.itemId); });
    Sounds::Play("gift_open");
    // If the dialog doesn't open, the goods still go through Rewards::Give below; returning
    // regardless would lose them.
    if (!counted && Scene::Name() != "LoadingScene" && DialogManager::Call("OpenNewRewardDialog", goods))
        return;
    Rewards::Give(goods, from);
}

void Sold::Count(const std::string& itemId) {
    constexpr const char* kGemChest = "2130";
    Hooks::dailyTask(3, 1);
    Hooks::weeklyTask(18, 1);
    if (itemId != kGemChest)
        return;
    Hooks::newbieTask(12, 1);
    Hooks::weeklyTask(2, 1);
}

std::vector<ItemReawrdInfo> Sold::Useful(std::vector<ItemReawrdInfo> goods) {
    std::erase_if(goods, [](const ItemReawrdInfo& one) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(one.itemId));
        // Items without a row are kept; only known zoo items go while ZoomScene doesn't exist.
        return item && item->isZoo && !Layouts::SceneExists("ZoomScene");
    });
    return goods;
}
