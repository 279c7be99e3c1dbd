/*
 * Works out what a chest holds for the player as things stand now, and whether it may be opened
 * yet. ContentsOf and FillChest pass the ids from the tables through AsItComes, so that things of
 * no more use show up as what replaces them. WhyClosed turns the levels of a chest's things into a
 * sentence, where an empty one means open; StaysClosed and both LockClosed build on that answer.
 */
#include "game/ui/BoxContents.h"

#include <algorithm>
#include <functional>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Dict.h"
#include "engine/draw/Label.h"
#include "game/core/BoxModel.h"
#include "game/core/CommonUtils.h"
#include "game/core/DropTypeInfo.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"
#include "game/core/rows/BoxInfo.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/MapTileInfo.h"
#include "game/ui/RewardCell.h"

std::vector<std::string> ForThisPlayer(const BoxInfo& box) {
    constexpr const char* kMonuments = "33";
    auto& tables = GameModelManager::Instance();
    Rec<ItemInfo> chest = tables.GetItemInfoById(box.baoxiangId);
    if (chest && chest->itemType == kMonuments) {
        Rec<DropInfo> drop = tables.GetDropInfo(chest->dropId);
        return drop ? Split(EntryAt(drop->diaoXiangCaiLiaos, PlayerView::Now().statueOpenLevel()), ';') : std::vector<std::string>();
    }
    int friends = GameData::Instance().playInfo->roleLevel;
    // roleLevel counts from 1 and the list from 0: level 3 reads listTeShu[2]. Level 0, or one
    // past the end of the list, gives nothing.
    bool some = friends >= 1 && friends <= int(box.listTeShu.size());
    return some ? Split(box.listTeShu[size_t(friends) - 1], ';') : std::vector<std::string>();
}

// Follows the change rows until a thing is of use, has no row, or needs a higher level than the
// player's. The rows must not lead back to an id already passed, or this wouldn't end.
std::string AsItComes(const std::string& itemId) {
    const Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    const bool isOver = item && item->level <= PlayerView::Now().playerLevel() && !CommonUtils::IsOfUse(*item);
    const Rec<ItemChangeInfo> change = isOver ? ItemRows::GetChangeInfo(itemId) : nullptr;
    return change ? AsItComes(change->nItemId) : itemId;
}

bool HasStatueParts(const std::string& chestId) {
    const Rec<ItemInfo> chest = ItemRows::GetItemInfoById(chestId);
    return chest && chest->itemType == FamilyIds::statueChests;
}

std::vector<DropTypeInfo> OffersOf(const std::string& chestId) {
    if (!HasStatueParts(chestId))
        return DropRows::GetDropTypeList(ToInt(chestId));
    auto offers = DropRows::GetStatueBoxDrop(ToInt(chestId));
    std::ranges::stable_sort(offers, std::greater(), &DropTypeInfo::roleId);
    return offers;
}

std::vector<std::string> ContentsOf(const std::string& chestId) {
    const Rec<BoxInfo> box = GameModelManager::Instance().boxDic().Get(chestId);
    std::vector<std::string> entries, ids;
    if (box && BoxInfo::Offers(box->boxType))
        for (const DropTypeInfo& offer : OffersOf(chestId))
            entries.push_back(ToText(offer.itemdId));
    else if (box)
        for (const auto& group : {ForThisPlayer(*box), DropRows::ChangeItemList(chestId, box->list1), box->list2, box->list3, box->list4})
            std::ranges::copy(group, std::back_inserter(entries));
    for (const std::string& entry : entries) {
        // An offer has no comma: find then gives npos, and substr takes the whole id.
        const std::string id = AsItComes(entry.substr(0, entry.find(',')));
        // Asked of what the thing has become, not of the entry. Entries that become the same thing
        // are listed once, where the first stood.
        if (const Rec<ItemInfo> item = ItemRows::GetItemInfoById(id); item && CommonUtils::IsOfUse(*item))
            AddOnce(ids, id);
    }
    return ids;
}

std::vector<std::string> FillChest(int dropId) {
    DropRows::Drops things;
    // Counts add up under the new id: 2 of one thing and 3 of another that both become the same
    // make 5.
    for (const auto& [id, count] : DropRows::GetDropItemList(dropId))
        things[AsItComes(id)] += count;
    return CommonUtils::AddCreateItemToList(things);
}

// From which level on something of this group is of use
static int LevelOf(const std::vector<std::string>& group) {
    std::vector<int> levels;
    for (const std::string& entry : group)
        if (const Rec<ItemInfo> item = ItemRows::GetItemInfoById(entry.substr(0, entry.find(','))))
            levels.push_back(item->level);
    // 0 closes no chest, so a group that is empty or has no known items sets no condition.
    return levels.empty() ? 0 : std::ranges::min(levels);
}

std::string WhyClosed(const std::string& chestId) {
    constexpr int kOpensWithTheTown = 140000, kOpensAtLevel = 9003;
    if (const Rec<ItemInfo> item = ItemRows::GetItemInfoById(chestId); item && item->isZoo)
        return ForTheZoo::whyClosed(*item);
    const Rec<BoxInfo> box = GameModelManager::Instance().boxDic().Get(chestId);
    if (!box)
        return "";
    const auto first = DropRows::ChangeItemList(chestId, box->list1);
    if (!box->list1.empty() && first.empty())
        return Texts::Of(kOpensWithTheTown);
    // The group that comes later decides: with levels 5 and 12, a player of level 10 reads 12, and
    // at 12 nothing is said any more. list2 to list4 have no say.
    const int level = std::max(LevelOf(first), LevelOf(ForThisPlayer(*box)));
    return level > PlayerView::Now().playerLevel() ? Replace(Texts::Of(kOpensAtLevel), "|param1|", ToText(level)) : "";
}

// A chest with a limit, or with a state in open already, isn't held back, whatever WhyClosed would
// say.
bool StaysClosed(const MapTileInfo& chest, OpenChests& open) {
    return !chest.limit && !open.GetBoxStateInfo(chest.localPos) && !WhyClosed(chest.itemId).empty();
}

std::vector<std::string> LockClosed(const Object& goods) {
    Dict<std::string, std::vector<std::string>> says;  // and who does
    for (RewardCell* cell : goods.AllDown<RewardCell>(true)) {
        const std::string id = ToText(cell->Reward().itemId), why = WhyClosed(id);
        if (why.empty() || !cell->Owner().Active() || cell->GetState() == RewardCell::Taken)
            continue;
        cell->SetState(RewardCell::Locked);
        AddOnce(says[why], Texts::Sprite(id));
    }
    std::vector<std::string> lines;
    // Chests with the same reason share one line, their pictures side by side.
    for (const auto& [why, pictures] : says)
        lines.push_back(Join(pictures, "") + " " + why);
    return lines;
}

void LockClosed(const Object& goods, Label& words, const std::string& before) {
    const auto closed = LockClosed(goods);
    // Built from before, not from what the label shows, so a repeated call doesn't add the reasons
    // twice.
    words.SetText(closed.empty() ? before : before + "\n" + Join(closed, "   "));
}
