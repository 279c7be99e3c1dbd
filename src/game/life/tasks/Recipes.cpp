#include "game/life/tasks/Recipes.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/ProgressRecords.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/life/tasks/Ways.h"
#include "game/ui/PopupQueue.h"

COMPONENT(Recipes, BaseDialog);

// The first one may still be on the fire.
static bool WasCooked(const OrderInfo& meal) {
    const GameData& game = GameData::Instance();
    return game.GetTuJianRewardInfo(meal.iconId) || std::ranges::any_of(game.orderInfoList, [&](const auto& order) {
               return order->iconId == meal.iconId && !order->IsWish();
           });
}

// The page waits for a quiet moment, and friends may order before it comes.
static std::vector<Rec<OrderInfo>> NewAt(const std::vector<int>& levels) {
    std::vector<Rec<OrderInfo>> orders = TaskRows::listOrder();
    std::erase_if(orders, [&](const auto& order) { return !Holds(levels, order->level) || WasCooked(*order); });
    return orders;
}

// Those that wait to be told of, too
static std::vector<int> WithOthers(int level) {
    std::vector<int> levels{level};
    const auto& queue = *Scene::Find<PopupQueue>();
    for (int other = 1; other <= GameData::Instance().playInfo->playerLevel; ++other)
        if (other != level && queue.IsInDlg(Recipes::popup, other)) {
            levels.push_back(other);
            PopupQueue::DropFromList({Recipes::popup, other});
        }
    return levels;
}

// The first levels have enough that is new, and nobody is told of orders before there are any.
static Object* Open(const DlgInfo& info) {
    constexpr int kFirst = 4;
    if (info.data < kFirst || !Way::Orders().exists() || NewAt({info.data}).empty())
        return nullptr;
    if (Object* waits = PopupQueue::AfterLastCoin(info))  // what the level has paid
        return waits;
    auto dialog = DialogManager::Open<Recipes>("recipes", "popup_new_recipe");
    dialog->levels = WithOthers(info.data);
    return &dialog->Owner();
}

static const bool s_opener = PopupQueue::AddOpener(Recipes::popup, Open);

void Recipes::InitUI() {
    float delay = 0.2f;
    const auto orders = NewAt(levels);
    if (constexpr int kOnlyOne = 150551; orders.size() == 1)
        At<Label>("view/caitiao/title").SetText(Texts::Of(kOnlyOne));
    FillRow(At<Object>("view/show"), orders, [&](Object& card, const auto& order) {
        card.At<Image>("icon").SetPicture(ItemRows::IconOf(order->iconId));
        if (Rec<ItemInfo> meal = ItemRows::GetItemInfoById(order->iconId))
            card.At<Label>("text").SetText(Texts::Of(ToInt(meal->itemName)));
        card.SetLocalScale(0);
        ScaleTo(&card, 1, 0.5f).SetEase(Ease::OutBack).SetDelay(std::exchange(delay, delay + 0.15f));
    });
}
