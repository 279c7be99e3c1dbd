/*
 * Works out which people of an island are still there and updates what depends on it.
 * UpdateWaiting first changes the things of the two wishing families whose person has gone, then
 * shows or hides each person of type Last that is on the board.
 */
#include "game/maps/island/IslandPeople.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandRows.h"

// Somebody under clouds has no item on the board yet but still counts as there, or others would
// stop waiting too early.
static bool IsThere(const ExchangNpcInfo& person, const ItemCreateFactory& board) {
    return board.GetItemByItemId(ToText(person.itemId)) || IslandCells::WaitsUnderClouds(ToText(person.itemId));
}

bool IslandPeople::HasGone(const std::string& family, const ItemCreateFactory& board) {
    // A family without a person hasn't gone, so its things stay unchanged.
    auto person = IslandRows::GetNpcDInfoByType(family);
    return person && !IsThere(*person, board);
}

// Changes what has waited until somebody was gone, and shows who waits until all others are.
void IslandPeople::UpdateWaiting(ItemCreateFactory& board) {
    for (const char* family : {FamilyIds::firstWishes, FamilyIds::secondWishes}) {
        if (!HasGone(family, board))
            continue;
        for (Object* item : board.GetItemListByItemType(family))
            if (auto change = ItemRows::GetChangeInfo(item->Get<BaseItem>()->Info()->itemId))
                board.ChangeItem(item, change->nItemId);
    }
    for (const auto& person : IsolaExcelData::exchangNpcInfos.Rows())
        if (Object* last = person->type == ExchangNpcInfo::Last ? board.GetItemByItemId(ToText(person->itemId)) : nullptr)
            last->SetActive(!IsolaExcelData::exchangNpcInfos.First([&](const ExchangNpcInfo& other) {
                // These three types hold nobody back. If two others share the activityid and one
                // is gone but one is under clouds, the last stays hidden.
                bool goes = other.type != ExchangNpcInfo::Treasure && other.type != ExchangNpcInfo::Last && other.type != ExchangNpcInfo::Repeating;
                return goes && other.activityid == person->activityid && IsThere(other, board);
            }));
}
