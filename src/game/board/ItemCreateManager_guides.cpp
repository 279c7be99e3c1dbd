/*
 * Does what follows when an item comes onto the board, and points the player to one.
 * UpdateTaskEvent passes the item to the newbie tasks, the player's data and, last, the appeared
 * hook. ShowJIantou searches listobj for an item, sends it the arrow and moves the camera there.
 */
#include <set>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemCreateManager.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/net/AdManager.h"

constexpr int kChest = 4, kStatue = 8;
constexpr int kChestsFound = 7;  // of a newbie's tasks

// The first two of these show themselves.
static void PointAtStoryChest(Object* item) {
    int shown = Store::Int("bxjt");
    if (shown >= 2)
        return;
    // The count is saved before the arrow shows, and the point sent follows it: 20303 the first
    // time, 20304 the second, nothing from the third on.
    Store::SetInt("bxjt", shown + 1);
    AdManager::GameBuryingPoint(ToText(20303 + shown));
    After(item, 0.5f, [item] { item->Send("ShowJianTou", 8.f); });
}

void ItemCreateManager::UpdateTaskEvent(const Rec<ItemInfo>& info, const Rec<MapTileInfo>& tileInfo, Object* item) {
    if (info->kindType == kChest)
        Hooks::newbieTask(kChestsFound, 1);
    bool isSite = info->needTime > 0 && BuildModel::Instance().GetBuildinfoByLocalPos(tileInfo->localPos);
    bool isProducer = info->kindType == kStatue || info->itemId == "1120" || info->itemId == "1230";
    // Sites and producers skip only this call; the steps after it still run for them.
    if (!isSite && !isProducer)
        GameData::Instance().updateTuJianReward(info->itemId, 1, item->Position());
    if (info->itemId == "1750")
        PointAtStoryChest(item);
    appeared(info, item);
}

void ItemCreateManager::ShowJIantou() {
    static const std::set<std::string> kOrbs{"1900", "1910", "1920", "1930", "1940", "1950"};
    auto first = [&](auto&& fits) {
        auto item = std::find_if(listobj.begin(), listobj.end(), [&](Object* item) { return item && fits(*item->Get<BaseItem>()->Info()); });
        return item == listobj.end() ? nullptr : item->Get();
    };
    // An orb anywhere in listobj comes before an item of type 99, even one that stands earlier in
    // the list.
    Object* item = first([](const ItemInfo& info) { return kOrbs.contains(info.itemId); });
    if (!item)
        item = first([](const ItemInfo& info) { return info.itemType == "99"; });
    if (!item)
        return;
    item->Send("ShowJianTou", 5.f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
}
