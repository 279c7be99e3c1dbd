/*
 * Holds the main map's shop state in one saved record: deliveries, stamina cells and what was
 * bought in the current period. The row lists are filtered from the table on each call, while
 * purchase counts are looked up under a key made from the row. FreshTime has to be called
 * regularly; once the period is over it empties the counts, saves, and then tells the subscribers
 * of newGoods and newPeriod.
 */
#include "game/shop/goods/ShopModel.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/Deliveries.h"
#include "game/core/Demand.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ShopInfo.h"
#include "game/net/NetRecords.h"
#include "game/core/rows/ShopRows.h"

static const bool s_model = Models::Add<ShopModel>();

namespace {
// Lends Deliveries the very list that AddFeiJiList and RemoveFeiJiInList work on. List returns a
// reference into the saved record, so a change made through it is kept once Save is called.
class ToTheMainMap : public Deliveries {
public:
    std::vector<Rec<FeiJiInfo>>& List() override { return ShopModel::Instance().shopStateInfo->feiJiList; }
    void Save() override { ShopModel::Instance().shopStateInfo.Save(); }
};
}

static void Remind(NoticeDataInfo& notice) {
    const ShopModel& shop = ShopModel::Instance();
    // A card that is Ready has nothing to wait for, so only one that is open and still waiting
    // gets a time.
    if (auto card = shop.GetTiliInfoByType(BuyTiLiInfo::ScratchCard); card && card->isOpen && card->getState != BuyTiLiInfo::Ready) {
        notice.second_status = 1;
        notice.second_time = card->GetNextFreshTime();
    }
    if (GameData::Instance().playInfo->FunIsOpen(PlayInfo::Shop)) {
        notice.fifth_status = 1;
        // Start plus length is the moment the period ends: begun at 1000 with 21600 seconds, it
        // gives 22600.
        notice.fifth_time = shop.shopStateInfo->curTime + shop.shopStateInfo->freshTime;
    }
}

static const bool s_joined = [] {
    // Static, because its address is handed on and has to outlive this lambda.
    static ToTheMainMap deliveries;
    Deliveries::KeepMain(&deliveries);
    NoticeDataInfo::fill.Add(Remind);
    return true;
}();

ShopModel& ShopModel::Instance() {
    static ShopModel model;
    return model;
}

// Brings a record into the shape that the other methods rely on; the constructor calls it too, so
// a new record has that shape as well. Afterwards there is exactly one cell for each type from
// ScratchCard to Video, in ascending order. Missing cells are created, while duplicates and other
// types are dropped.
void ShopStateInfo::AfterLoad() {
    // The two lists are read by the same index. With three keys and two values the third count
    // becomes 0; surplus values are cut off.
    buyTimeValueList.resize(buyTimeKeyList.size());
    guaguacaiList.resize(12);
    std::vector<Rec<BuyTiLiInfo>> cells;
    for (int type = BuyTiLiInfo::ScratchCard; type <= BuyTiLiInfo::Video; ++type) {
        auto known = First(tiliList, [=](const auto& cell) { return cell->type == type; });
        cells.push_back(known ? known : std::make_shared<BuyTiLiInfo>(BuyTiLiInfo{.type = type}));
    }
    tiliList = std::move(cells);
}

// Deliveries

bool ShopModel::InFeiJiList(const Rec<FeiJiInfo>& info) const { return Holds(shopStateInfo->feiJiList, info); }

void ShopModel::AddFeiJiList(const Rec<FeiJiInfo>& info) {
    // A delivery that is already listed isn't added again, but the record is saved all the same,
    // since its contents may have changed.
    if (!InFeiJiList(info))
        shopStateInfo->feiJiList.push_back(info);
    shopStateInfo.Save();
}

void ShopModel::RemoveFeiJiInList(const Rec<FeiJiInfo>& info) {
    std::erase(shopStateInfo->feiJiList, info);
    shopStateInfo.Save();
}

// Rows

template <class Fits>
static ShopModel::Rows RowsThat(Fits fits) {
    ShopModel::Rows rows;
    for (const auto& row : ShopRows::shopInfoList())
        if (fits(*row) && !Demand::isMet(*ItemRows::GetItemInfoById(row->forSell.at(0))))
            rows.push_back(row);
    return rows;
}

ShopModel::Rows ShopModel::GetShowListByType(int type) {
    return RowsThat([=](const ShopInfo& row) { return row.type == type; });
}

ShopModel::Rows ShopModel::GetJianCaiList(const std::string& statueId) {
    return RowsThat([&](const ShopInfo& row) { return row.type == ShopInfo::Statues && row.openStatueId == statueId; });
}

// Some of the other goods belong to a friend's chapter or to a season.
static bool IsOfNow(const ShopInfo& row) {
    const PlayInfo& player = *GameData::Instance().playInfo;
    // An empty openStatueId fits every roleLevel, and seasonType 0 every season. Otherwise both
    // must match the player's present state.
    return row.type == ShopInfo::Others &&
           (row.openStatueId.empty() || ToInt(row.openStatueId) == player.roleLevel) &&
           (row.seasonType == 0 || row.seasonType == PlayerView::Now().seasonStage());
}

static bool NeedsRedWorkers(const ShopInfo& row) {
    constexpr const char* kWorkersFamily = "24";
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(row.forSell.at(0));
    return item && item->itemType == kWorkersFamily;
}

ShopModel::Rows ShopModel::GetOtherList() {
    const PlayInfo& player = *GameData::Instance().playInfo;
    return RowsThat([&](const ShopInfo& row) {
        return IsOfNow(row) && player.playerLevel >= row.levelLimit &&
               (player.FunIsOpen(PlayInfo::RedWorkers) || !NeedsRedWorkers(row));
    });
}

Rec<ShopInfo> ShopModel::GetFreeInfo() const {
    // A free row counts as collected as soon as its count is above 0. It can be found again when
    // ResetFreshTime empties the counts.
    return First(ShopRows::shopInfoList(),
                 [&](const auto& row) { return row->isfree && IsOfNow(*row) && GetCaiLiaoBuyTime(*row) == 0; });
}

// The period

static std::string KeyOf(const ShopInfo& row) {
    // A row that sells "2130" for "1" gets "21301"; without a cost the key is the item alone.
    // Saved counts are found by this text, so changing its form would lose them.
    return row.forSell.at(0) + (row.costList.empty() ? "" : row.costList[0]);
}

int ShopModel::GetCaiLiaoBuyTime(const ShopInfo& row) const {
    const auto& keys = shopStateInfo->buyTimeKeyList;
    auto at = std::ranges::find(keys, KeyOf(row));
    return at == keys.end() ? 0 : shopStateInfo->buyTimeValueList[size_t(at - keys.begin())];
}

void ShopModel::AddBuyTime(const ShopInfo& row) {
    auto& keys = shopStateInfo->buyTimeKeyList;
    auto at = size_t(std::ranges::find(keys, KeyOf(row)) - keys.begin());
    // A new key is appended to both lists in one go, so that at, the old size, is the index of the
    // new pair.
    if (at == keys.size()) {
        keys.push_back(KeyOf(row));
        shopStateInfo->buyTimeValueList.push_back(0);
    }
    ++shopStateInfo->buyTimeValueList[at];
    shopStateInfo.Save();
}

// Some of the goods are free.
int64_t ShopModel::GetFreshLeft() {
    int64_t& began = shopStateInfo->curTime;
    // Of 21600 seconds, 1600 are left after 20000; the result is zero or negative once the period
    // is over. If the start counts as put back, no time has passed and the full length is left.
    return shopStateInfo->freshTime - (CommonUtils::IsPutBack(began) ? 0 : Clock::Since(began));
}

void ShopModel::FreshTime() {
    if (GetFreshLeft() > 0)
        return;
    // The reset comes first, so whoever hears newPeriod finds the counts empty and the new start
    // saved.
    ResetFreshTime();
    newPeriod();
}

void ShopModel::ResetFreshTime() {
    // Both lists must be emptied together, as they share their indexes. The hook below is called
    // after saving, so its subscribers already see the new period.
    shopStateInfo->buyTimeKeyList.clear();
    shopStateInfo->buyTimeValueList.clear();
    shopStateInfo->freshTime = ShopStateInfo::kPeriod;
    shopStateInfo->curTime = Clock::Now();
    shopStateInfo.Save();
    newGoods();
}

Rec<BuyTiLiInfo> ShopModel::GetTiliInfoByType(int type) const {
    return First(shopStateInfo->tiliList, [=](const auto& info) { return info->type == type; });
}
