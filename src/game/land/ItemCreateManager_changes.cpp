#include <set>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/EventManager.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"

// The things that lead to a storybook friend are of no more use when the friend is there. Families 1 to 10 belong to the
// first ten friends, 111 to 114 to the next.
static bool FriendIsHere(const std::string& family) {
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

// What it becomes may be of no use any more, either.
std::string ItemCreateManager::ChangeItemInfo(const ItemInfo& info) {
    auto rule = ofUse.find(info.itemType);
    bool isOver = rule != ofUse.end() ? !rule->second()
                                      : FriendIsHere(info.itemType) || IsEventFamily(info.itemType) || FarmIsBuilt(info.kindType);
    Rec<ItemChangeInfo> change = isOver ? ItemRows::GetChangeInfo(info.itemId) : nullptr;
    if (!change || change->nItemId.empty())
        return info.itemId;
    Rec<ItemInfo> next = ItemRows::GetItemInfoById(change->nItemId);
    return next && ofUse.contains(next->itemType) ? ChangeItemInfo(*next) : change->nItemId;
}

void ItemCreateManager::ChangeItemByType(const std::string& itemType) {
    // What an event's players have earned stays with them.
    static const std::set<std::string> kKept{"10022", "10528", "10656", "10849", "10851", "10852", "10954", "10139", "11118",
                                             "11218", "11428", "11728", "11928", "12218", "12428", "12528", "12538", "12618"};
    for (Object* item : GetItemListByItemType(itemType)) {
        ItemInfo info = *item->Get<BaseMoveCtl>()->Info();
        std::string newId = ChangeItemInfo(info);
        if (newId == info.itemId || kKept.contains(info.itemId))
            continue;
        if (Object* changed = ChangeItem(item, newId))
            changed->Get<BaseItem>()->PlayComoseEffect();
    }
}

void ItemCreateManager::ChangeItemByKindType(int kindType) {
    for (Object* item : GetItemListByKindType(kindType))
        if (auto change = ItemRows::GetChangeInfo(item->Get<BaseMoveCtl>()->Tile()->itemId))
            ChangeItem(item, change->nItemId);
}

// What still leads to friends who are awake.
static void ChangeLeftovers(ItemCreateManager& board) {
    for (int number = 1; number <= PlayerView::Now().roleLevel(); ++number)
        board.ChangeItemByType(ToText(number <= 10 ? number : number + 100));
}

void ItemCreateManager::OnFriendCame(const EventData&) { ChangeLeftovers(*this); }

void ItemCreateManager::IsComplete() {
    ChangeLeftovers(*this);
    FeiJIItem::CreateFeiJi();
}
