/*
 * Gives the shared item factory the zoo's own answers: which map, chests and deliveries to use,
 * what counts as met, what a merge pays and which parts an item gets. Progress is read from and
 * written to RoleData, and the base factory is asked about items the zoo's handbook doesn't know.
 * A new item passes through Arrives, which has Meet record it and then tells the arrived hook.
 * Once the board is complete, waiting cargo, planes and magic items are brought in, in that order.
 */
#include "game/maps/zoo/ZoomItemCreateCtl.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemFamily.h"
#include "game/core/BoxModel.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ZooHandbook.h"
#include "game/land/FeiJIItem.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooItemMoveCtl.h"
#include "game/maps/zoo/ZooMagicItem.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/ui/Rewards.h"

COMPONENT(ZoomItemCreateCtl, ItemCreateFactory);

static RoleData& Zoo() { return RoleData::Instance(); }

namespace {
class ZooChests : public OpenChests {
public:
    // The list is RoleData's own, handed out by reference, so changes made through it need nothing
    // more than Save to be kept.
    std::vector<Rec<BoxStateInfo>>& List() override { return Zoo().boxStateList; }
    void Save() override { RoleData::SaveRoleData(); }
};
}

GameMapInfoManager& ZoomItemCreateCtl::Map() const { return GlobalManager::zoomMapCtl(); }

OpenChests& ZoomItemCreateCtl::Chests() const {
    static ZooChests chests;
    return chests;
}

Deliveries* ZoomItemCreateCtl::Parcels() const { return &ZooCargo::Instance(); }

void ZoomItemCreateCtl::CountMerge() {
    Hooks::weeklyTask(10, 1);
    Hooks::dailyTask(17, 1);
}

// As the handbook has it; what isn't in there belongs to the main map's book.
ItemFamily ZoomItemCreateCtl::FamilyOf(const std::string& itemId) const {
    auto& tables = GameModelManager::Instance();
    ItemFamily family;
    // The item's own row gives the bigType and type that all rows of the family share. Only
    // family.first is filled here.
    auto page = tables.GetZooHandBookByItemId(itemId);
    if (!page)
        return ItemCreateFactory::FamilyOf(itemId);
    for (const auto& row : tables.GetZooHandBookByTypes(page->bigType, page->type))
        family.first.push_back(row->itemId);
    return family;
}

bool ZoomItemCreateCtl::HasMet(const std::string& itemId) const {
    return Zoo().GetHandbookInfo(itemId) != 0 || ItemCreateFactory::HasMet(itemId);
}

void ZoomItemCreateCtl::AddExperience(int count, Vec3 from) {
    if (count < 1)
        return;
    // SetExperience takes the new total and not the gain: with 40 so far and a count of 5 it gets
    // 45. The total stands before anything flies, so the flight is only for show.
    Zoo().SetExperience(Zoo()._experience + count);
    Hooks::rewardFlies(claws, from, count);
}

void ZoomItemCreateCtl::Pay(const ItemInfo& info, Vec3 from) {
    // A pickup earns neither experience nor coins, only its sound. Earned gives 0 for the same
    // kind, so the two have to change together.
    if (info.kindType == ItemInfo::Pickup)
        return Sounds::Play("merge_soft_curr");
    AddExperience(info.addExp, from);
    Rewards::Earn(ItemIds::kCoins, info.addCoin, from);
}

// No pet of the main map helps here.
std::pair<std::string, int> ZoomItemCreateCtl::Earned(const ItemInfo& info) const {
    return {claws, info.kindType == ItemInfo::Pickup ? 0 : info.addExp};
}

void ZoomItemCreateCtl::AddOrdinary(Object& item) const { item.Add<ZooPrefabItem>(); }

BaseMoveCtl& ZoomItemCreateCtl::AddMove(Object& item) const { return item.Add<ZooItemMoveCtl>(); }

// Some treasures belong to the picture book of the main map.
static bool IsOfTheMainBook(const std::string& itemId) {
    static const std::string kIds[] = {"1960", "1970", "1980", "1990", "2000", "2010", "2020", "2030", "2040", "2050", "2060", "2070", "2001"};
    return Holds(kIds, itemId);
}

// Meet runs before the hook, so whoever listens finds the item already recorded. A freed item
// isn't recorded again, but listeners still hear of it.
void ZoomItemCreateCtl::Arrives(const ItemInfo& info, Object* item, Came way) {
    if (way != Came::Freed)
        Meet(info, item);
    arrived(info, *this, way);
}

void ZoomItemCreateCtl::Meet(const ItemInfo& info, Object* item) {
    // Treasures of the main book go to GameData alone and leave the zoo's records untouched.
    if (IsOfTheMainBook(info.itemId))
        return GameData::Instance().updateTuJianReward(info.itemId, 1, item->Position());
    int id = ToInt(info.itemId);
    bool isNewDecoration = GameModelManager::Instance().ZooDecorateList().Has(id) && !Zoo().IsInDecorateList(id);
    if (isNewDecoration)
        Zoo()._decorateList[id] = 0;
    // A new decoration goes on even when the handbook already knows its id, so that its fresh
    // entry in the list is saved as well. Anything else that was met before ends here without a
    // save.
    if (!isNewDecoration && Zoo().GetHandbookInfo(info.itemId) != 0)
        return;
    Zoo().SetHandbookInfo(info.itemId, 1, item->Position());
    RoleData::SaveRoleData();
}

// What was earned elsewhere flies in, or waits beside the land until it may.
void ZoomItemCreateCtl::IsComplete() {
    if (!ZooCargo::LandingPlaceIsSwept())
        ZooCargo::SendWhatWaits();
    FeiJIItem::CreateFeiJi();
    Hooks::planesCome(ZooCargo::kAside);
    ZooMagicItem::CreateAll(*this);
}

ItemCreateFactory::Items ZoomItemCreateCtl::OnOpenLand(int itemId) {
    auto board = Shown();
    // With no board shown the list is empty, and InUse then counts only what is still in the air.
    return board ? board->GetItemsToGive(ToText(itemId)) : Items();
}

int ZoomItemCreateCtl::InUse(int itemId) {
    auto count = std::ssize(OnOpenLand(itemId));
    // One cargo may carry the same item several times, and each one counts: two on the board and a
    // cargo of 5, 5 and 7 make four in use for item 5.
    for (const auto& [key, cargo] : Zoo()._airList)
        count += std::ranges::count(cargo, itemId);
    return int(count);
}

bool ZoomItemCreateCtl::HasRoomForLarge(Cell anchor) const {
    // IsInIdleList gives a place in the list, so 0 is a free cell too and only a negative number
    // means taken. All four cells have to be free.
    return std::ranges::all_of(BaseMoveCtl::Square(anchor), [this](Cell cell) { return Map().IsInIdleList(cell.Key()) >= 0; });
}

Object* ZoomItemCreateCtl::CreateLarge(const std::string& itemId, Cell anchor) {
    // All four tiles are marked with the item before it is created on the anchor alone. Room isn't
    // checked here, so ask HasRoomForLarge with the same anchor first.
    for (Cell cell : BaseMoveCtl::Square(anchor)) {
        auto tile = Map().GetMapTileInfoByLocal(cell.Key());
        tile->flagItemId = itemId;
        Map().UpdateMapInfo(tile);
    }
    return CreateItemByIdLocal(itemId, anchor.Key());
}
