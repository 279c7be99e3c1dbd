/*
 * Adds to ordinary items what the main map needs: a friend's face on some of them, its own way of
 * paying out certain prizes, progress for tasks, and rules for who builds and for how long. Chest
 * taps are registered at start-up and lead to ClickBoxEvent. Overrides fall back on OrdinaryItem
 * where the map has no rule of its own.
 */
#include "game/land/ItemPrefaScript.h"

#include <set>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/Parachute.h"
#include "game/ui/Rewards.h"

COMPONENT(ItemPrefaScript, OrdinaryItem, ClickUseRedWork, GatherLikes);

static bool Open(BaseItem& chest) {
    chest.Owner().Get<OrdinaryItem>()->ClickBoxEvent();
    return true;
}
static const bool s_taps =
    ItemCreateManager::taps.OfKind(ItemInfo::Chest, Open, Texts::tapToOpen) &&
    ItemCreateManager::taps.OfFamily("101", Open, Texts::tapToOpen) &&
    ItemCreateManager::taps.OfFamily(FamilyIds::statueChests, Open, Texts::tapToOpen);

// Three of the last of a family bring a storybook friend, whose face it bears.
void ItemPrefaScript::ShowLook() {
    OrdinaryItem::ShowLook();
    // The look can be shown more than once, so the old face goes first, or faces would pile up. It
    // also has to go when the item no longer qualifies for one.
    if (m_roleIcon)
        m_roleIcon->Destroy();
    Rec<ItemInfo> next = m_itemInfo ? ItemRows::GetItemInfoById(m_itemInfo->composeId) : nullptr;
    if (!next || !next->IsFriend() || Rests())
        return;
    m_roleIcon = Layouts::Create("RoleIcon", &Owner());
    m_roleIcon->At<Image>("head").SetPicture(ItemRows::IconOf(next->itemId));
}

// Chests

// What has no place on this map goes where it belongs.
void ItemPrefaScript::OpenColorBoxCallBack(int itemId, int itemnum) {
    constexpr int kExperienceBundle = 2076, kBundled = 1000;
    // Item 2076 turns into 1000 experience, whatever itemnum says. Any other prize without a row,
    // or whose row lacks isZoo, is left to OrdinaryItem; the rest is earned directly.
    Rec<ItemInfo> prize = ItemRows::GetItemInfoById(ToText(itemId));
    ItemReawrdInfo reward{itemId, itemnum};
    if (itemId == kExperienceBundle)
        reward = {ItemIds::kExperience, kBundled};
    else if (!prize || !prize->isZoo)
        return OrdinaryItem::OpenColorBoxCallBack(itemId, itemnum);
    Rewards::Earn(reward.itemId, reward.itemNum, Owner().Position());
    // OrdinaryItem isn't called on this path, so the chest is counted as opened and as emptied
    // here, before it is destroyed.
    ChestOpened(*m_itemInfo);
    ChestEmptied();
    Owner().Send("DestroyItem");
}

void ItemPrefaScript::ChestOpened(const ItemInfo& chest) {
    Hooks::dailyTask(4, 1);
    Hooks::newbieTask(8, 1);
    Hooks::weeklyTask(21, 1);
    if (chest.itemId == ItemIds::luckyChest)
        Hooks::newbieTask(19, 1);
}

void ItemPrefaScript::ChestEmptied() {
    Hooks::mainTask(8, m_itemInfo->itemId);
    emptied(*this);
}

// Sites

// An event's players build some things themselves, and one of them takes as long as it takes.
bool ItemPrefaScript::NeedsWorker() const {
    // These are compared with itemType, not with the item's id.
    static const std::set<std::string> kAlone{"67", "69", "74", "75", "81", "212", "213", "214"};
    return !kAlone.contains(m_itemInfo->itemType);
}

int ItemPrefaScript::BuildTime(int seconds) const {
    // Type "83" takes a worker yet keeps its full time, and type "67" takes none and keeps it too.
    // Both still pass through the buildTime hook, which may change the seconds.
    if (NeedsWorker() && m_itemInfo->itemType != "83")
        seconds = GameData::Instance().GetBuildTime(seconds);
    buildTime(*this, seconds);
    return seconds;
}

void ItemPrefaScript::Built() {
    Parachute::Built(m_itemInfo->itemId, m_tileInfo->localPos, Owner().Position());
    Hooks::mainTask(1, m_itemInfo->itemId);
    Hooks::mainTask(16, m_itemInfo->itemId);
    Hooks::newbieTask(15, 1);
}
