/*
 * Finds where on the player's land certain goods, or anything that grows if none are named, can be
 * had soonest. Cell ranks the tiles by how long the player must wait; ForSale and LandOfOne look
 * for a new source in the shop or on closed land. Lead tries the three in that order and does
 * nothing if all fail. Left counts the pieces still to come.
 */
#include "game/life/producers/Harvest.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/GridManager.h"
#include "game/land/SavedLand.h"
#include "game/land/UnderClouds.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/ui/DialogManager.h"

constexpr int kNothingGrows = 1'000'000;  // seconds

// The wait serves as a rank. A ripe field, or one without a record, gives 0; a growing one gives
// its seconds left plus 1, so that one with no time left but not yet ripe still comes after a ripe
// one.
static int WaitForField(const std::string& cell) {
    auto field = FarmModel::Instance().GetFarmStateInfo(cell);
    if (!field || field->state == FarmStateInfo::Ripe)
        return 0;
    return field->state == FarmStateInfo::Growing ? 1 + FarmStateInfo::JobOf(field).Left() : kNothingGrows;
}

// The best stall speaks for the house: one that is ready gives 0 at once, and two growing for 300
// and 120 more seconds give 121. Empty and spent stalls don't count, so a house with nothing else
// gets kNothingGrows.
static int WaitForAnimals(const std::string& house) {
    int least = kNothingGrows;
    for (const auto& stall : LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(house)->liveFarmsList)
        if (stall->state == LivesFramsInfo::Ready)
            return 0;
        else if (stall->state == LivesFramsInfo::Growing)
            least = std::min(least, 1 + LivesFramsInfo::JobOf(stall).Left());
    return least;
}

bool Harvest::Counts(const std::string& goods) const { return m_goods.empty() || Holds(m_goods, goods); }

static bool HasAnimals(const std::string& house) {
    const auto& stalls = LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(house)->liveFarmsList;
    return std::ranges::any_of(stalls, [](const auto& stall) { return stall->state != LivesFramsInfo::Empty; });
}

// Fields, and the houses of animals
std::vector<std::string> Harvest::Places() const {
    std::vector<std::string> places;
    for (const auto& [itemId, farm] : ProducerRows::farmDic())
        if (Counts(farm->chanChuId))
            places.push_back(LivesFarmsModel::HomeOf(itemId));
    return places;
}

static bool IsGathered(const ItemInfo& item) { return item.kindType == ItemInfo::Crop || item.kindType == ItemInfo::FarmGood; }

// Adds what fields and animals will still give to the pieces already lying on open tiles, each of
// which counts as one.
int Harvest::Left() const {
    int left = 0;
    for (const auto& [itemId, farm] : ProducerRows::farmDic())
        if (const std::string& goods = farm->chanChuId; Counts(goods))
            left += FarmModel::Instance().StillGives(goods) + LivesFarmsModel::Instance().StillGives(goods);
    for (const auto& [cell, tile] : GlobalManager::mainMapCtl().m_openDic)
        if (Rec<ItemInfo> item = ItemOn(*tile); item && IsGathered(*item) && Counts(item->itemId))
            ++left;
    return left;
}

std::string Harvest::Cell() const {
    const auto places = Places();
    bool grows = false;
    const std::string next = FirstCell([&](const MapTileInfo& tile, const ItemInfo& item) -> std::optional<CellRank> {
        const bool isHarvest = IsGathered(item);
        if (isHarvest ? !Counts(item.itemId) : !Holds(places, item.itemId))
            return {};
        const bool isField = item.kindType == ItemInfo::Field;
        // When anything will do, a house without animals is no goal. When goods are named it stays
        // in the list, ranked behind wherever something grows.
        if (m_goods.empty() && !isHarvest && !isField && !HasAnimals(item.itemId))
            return {};
        // Goods lying about get -1 and so come before ripe places at 0 and a field with 90 seconds
        // left at 91.
        const int wait = isHarvest ? -1 : isField ? WaitForField(tile.localPos) : WaitForAnimals(item.itemId);
        grows |= wait < kNothingGrows;
        return CellRank(wait, 0);
    });
    // If goods are named, nothing on the map grows them and the shop sells a source, the answer is
    // empty so that Lead goes on to the shop. Without such an offer the worn-out place is returned
    // after all.
    return grows || m_goods.empty() || ForSale().empty() ? next : "";
}

std::string Harvest::ForSale() const {
    return First(Places(), [](const std::string& place) { return shopSells(place); });
}

// Returns the first piece of land that holds one of the places and isn't open yet. Zero means
// there is none, so callers must test for it.
int Harvest::LandOfOne() const {
    for (const std::string& place : Places())
        if (const int land = LandRows::GetItemMapConfigPos(place); land > 0 && !GridManager::IsOpen(land))
            return land;
    return 0;
}

// For whatever grows nobody has to buy or clear land, or to build a house.
bool Harvest::Exists() const { return !Cell().empty() || (!m_goods.empty() && (!ForSale().empty() || LandOfOne() > 0)); }

void Harvest::Lead() const {
    if (const std::string cell = Cell(); !cell.empty())
        ShowCell(cell);
    else if (const std::string field = ForSale(); !field.empty())
        DialogManager::Call("OpenShopDialg", field);
    else if (const int land = LandOfOne())
        UnderClouds::LeadTo(land);
}
