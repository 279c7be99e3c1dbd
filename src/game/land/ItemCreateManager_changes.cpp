/*
 * Decides which items have lost their purpose and turns them into what the change table names.
 * IsOfUse judges by family and kind, ChangeItemInfo follows the table to the id an item should
 * have now, and ChangeItemByType applies that to the board. The leftovers of friends are swept
 * when the board is complete and again whenever a friend comes. The same judgement serves the
 * reward texts.
 */
#include <set>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/EventManager.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"
#include "game/ui/RewardWords.h"

// The things that lead to a storybook friend are of no more use when the friend is there. Families 1 to 10 belong to the
// first ten friends, 111 to 114 to the next.
static bool FriendIsHere(const std::string& family) {
    // With a roleLevel of 12, families 1 to 10 and 111 to 112 are done with, because 112 is not
    // above 12 + 100, but 113 is.
    int number = ToInt(family), friends = PlayerView::Now().roleLevel();
    return (number >= 1 && number <= 10 && number <= friends) || (number >= 111 && number <= 114 && number <= friends + 100);
}

static bool FarmIsBuilt(int kindType) {
    return (kindType == 9 || kindType == 10) && PlayerView::Now().farmState(kindType) >= 3;
}

bool ItemCreateManager::IsEventFamily(const std::string& itemType) {
    static const std::set<std::string> kFamilies{
        "60",  "63",  "65",  "67",  "69",  "79",  "74",  "75",  "76",  "81",  "83",  "85",  "89",
        "202", "206", "207", "208", "209", "212", "213", "214", "215", "227", "228", "234", "244",
        "245", "248", "252", "253", "264", "265", "266", "268", "271", "272", "276", "71",  "278"};
    return kFamilies.contains(itemType);
}

// A rule in ofUse decides alone for its family, so an event family can be of use while its rule
// holds. Without a rule, an event family counts as useless.
static bool IsOfUse(const ItemInfo& info) {
    auto rule = ItemCreateManager::ofUse.find(info.itemType);
    if (rule != ItemCreateManager::ofUse.end())
        return rule->second();
    return !FriendIsHere(info.itemType) && !ItemCreateManager::IsEventFamily(info.itemType) && !FarmIsBuilt(info.kindType);
}

// What it becomes may be of no more use either.
std::string ItemCreateManager::ChangeItemInfo(const ItemInfo& info) {
    Rec<ItemChangeInfo> change = IsOfUse(info) ? nullptr : ItemRows::GetChangeInfo(info.itemId);
    Rec<ItemInfo> next = change ? ItemRows::GetItemInfoById(change->nItemId) : nullptr;
    return next ? ChangeItemInfo(*next) : info.itemId;
}

// Registered during static initialisation. Unknown items and those of event families yield an
// empty text.
static const bool s_comes = RewardWords::comes.Add([](const ItemReawrdInfo& reward) {
    Rec<ItemInfo> thing = ItemRows::GetItemInfoById(ToText(reward.itemId));
    return thing && !ItemCreateManager::IsEventFamily(thing->itemType) ? ItemCreateManager::ChangeItemInfo(*thing) : "";
});

// An open chest keeps what it still has for the player.
void ItemCreateManager::ChangeItemByType(const std::string& itemType) {
    for (Object* item : GetItemListByItemType(itemType)) {
        if (auto chest = item->Get<OrdinaryItem>(); chest && chest->IsOpenChest())
            continue;
        ItemInfo info = *item->Get<BaseMoveCtl>()->Info();
        std::string newId = ChangeItemInfo(info);
        if (Object* changed = newId != info.itemId ? ChangeItem(item, newId) : nullptr)
            changed->Get<BaseItem>()->PlayComoseEffect();
    }
}

// Unlike ChangeItemByType, this does not ask whether the item is still of use, takes a single step
// in the table and plays no effect.
void ItemCreateManager::ChangeItemByKindType(int kindType) {
    for (Object* item : GetItemListByKindType(kindType))
        if (auto change = ItemRows::GetChangeInfo(item->Get<BaseMoveCtl>()->Tile()->itemId))
            ChangeItem(item, change->nItemId);
}

// What still leads to friends who are awake.
static void ChangeLeftovers(ItemCreateManager& board) {
    // The loop counts friends, not families: number 10 stands for family 10, number 11 for family
    // 111.
    for (int number = 1; number <= PlayerView::Now().roleLevel(); ++number)
        board.ChangeItemByType(ToText(number <= 10 ? number : number + 100));
}

void ItemCreateManager::OnFriendCame(const EventData&) { ChangeLeftovers(*this); }

void ItemCreateManager::IsComplete() {
    KanFaModel::Instance().ForgetFelled();
    ChangeLeftovers(*this);
    FeiJIItem::CreateFeiJi();
}
