// What fields and animals give is for the orders: a tap puts it into the bag, later on all that lies about with it.

#include "engine/core/Object.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ButtonFlights.h"

// It is in the bag before anything moves.
static void Collect(Object& item, float wait) {
    const std::string id = item.Get<BaseItem>()->Info()->itemId;
    GameData::Instance().AddToBagDic(id, 1);
    Hooks::mainTask(9, id);
    Hooks::dailyTask(7, 1);
    Hooks::weeklyTask(16, 1);
    if (id == "930")
        Hooks::newbieTask(11, 1);
    // The flight needs the item's position, so it starts before the item goes. The last argument
    // is true just for the tapped one, whose wait is 0.
    ButtonFlights::FlyItemToBag(id, item.Position(), wait, wait == 0);
    item.Send("DestroyItem");
}

static bool CollectCrops(BaseItem& tapped) {
    constexpr int kOrders = 1, kOneByOne = 5;
    constexpr float kPause = 0.08f;
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (!player.FunIsOpen(kOrders))
        return false;
    // All are gathered before the first is collected, since Collect destroys items and the
    // manager's lists are being walked here. The tapped one comes first and flies without a wait.
    ItemCreateFactory::Items crops{&tapped.Owner()};
    if (player.playerLevel > kOneByOne)
        for (int kind : {ItemInfo::Crop, ItemInfo::FarmGood})
            for (Object* item : ItemCreateManager::Instance()->GetItemListByKindType(kind))
                if (item != &tapped.Owner() && !item->Get<BaseItem>()->Tile()->limit)
                    crops.push_back(item);
    // Many crops fly closer together: the last of 20 waits 19 * 0.08 = 1.52 seconds, the last of
    // 21 only 20 * 0.04 = 0.8.
    float pause = crops.size() < 21 ? kPause : kPause / 2;
    for (size_t i = 0; i < crops.size(); ++i)
        Collect(*crops[i], float(i) * pause);
    // Told once with the whole number, unlike the tasks in Collect, which count one by one.
    Hooks::monthlyPassTask(5, int(crops.size()));
    Sounds::Play("collect_crop");
    return true;
}

static const bool s_taps = ItemCreateManager::taps.OfKind(ItemInfo::Crop, CollectCrops, Texts::tapToCollect) &&
                           ItemCreateManager::taps.OfKind(ItemInfo::FarmGood, CollectCrops, Texts::tapToCollect);
