/*
 * Shows an island's shop on top of GoodsShop, with one page for coins and one for the island's own
 * goods. The opener passes in the page, RowsOf picks its rows, and purchases are counted in the
 * island's state under the key that KeyOf builds. RestockIsland empties materialShopBuyTimeDic, on
 * a new period of ShopModel as well as through NewGoods. A small button component opens the shop
 * at the materials page.
 */
#include <algorithm>

#include "engine/draw/Image.h"
#include "game/core/rows/ShopInfo.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/shop/goods/GoodsShop.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
// The shop of an island: coins, what the island itself has to sell, and the way to more stamina. The further one has got,
// the more there is.
class ActivityShopDlg : public GoodsShop {
public:
    enum Page { Coins, Materials };

    void AwakeUI() override;
    ShopModel::Rows RowsOf(int page) const override;
    int Bought(const ShopInfo& row) const override { return Data().isolaStateInfo->GetMaterialBuyTime(KeyOf(row)); }
    void AddBought(const ShopInfo& row) override { Data().AddMaterialBuyTime(KeyOf(row)); }
    bool CountsForTasks() const override { return false; }
    void ClickTiLi();

protected:
    int AsksToRefresh() const override;
    int64_t PeriodEnds() const override;
    void NewGoods() override;

private:
    void HangCloth();
    // Counts go by what is sold together with its first cost, so one good offered at two prices
    // has two counts. Without a cost the good alone is the key. forSell must hold at least one
    // entry, as at(0) throws otherwise.
    static std::string KeyOf(const ShopInfo& row) { return row.forSell.at(0) + (row.costList.empty() ? "" : row.costList[0]); }
};

class IslandShopBtn : public Component {
public:
    void ClickShop() { DialogManager::Call("OpenIsolaShop", int(ActivityShopDlg::Materials)); }
};
}
COMPONENT(ActivityShopDlg, GoodsShop, ClickTiLi);
COMPONENT(IslandShopBtn, Component, ClickShop);

static void RestockIsland() {
    if (Data().isolaStateInfo->materialShopBuyTimeDic.Empty())
        return;
    Data().isolaStateInfo->materialShopBuyTimeDic.Clear();
    Data().SaveIsolaStateInfo();
}

static const bool s_opener = [] {
    // Registered at start-up, so a new period clears the counts even if the shop has not been
    // opened.
    ShopModel::newPeriod.Add(RestockIsland);
    return DialogManager::Add("OpenIsolaShop", {
        .layout = "IsolaShopDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
        .pass = [](Object& dialog, const Value& page) { dialog.Get<ActivityShopDlg>()->currentPage = page.To<int>(); }});
}();

void ActivityShopDlg::AwakeUI() {
    LastsWhile([] { return Data().GoesOn(); });
    ShopModel::Instance().FreshTime();
    HangCloth();
}

// With no purchase on record there is nothing to fill up, and it gives 0.
int ActivityShopDlg::AsksToRefresh() const { return Data().isolaStateInfo->materialShopBuyTimeDic.Empty() ? 0 : kFillUp; }

// All goods sink with the island.
int64_t ActivityShopDlg::PeriodEnds() const {
    auto island = Data().Island();
    return island && Data().GoesOn() ? island->EndsWith(GoodsShop::PeriodEnds()) : GoodsShop::PeriodEnds();
}

ShopModel::Rows ActivityShopDlg::RowsOf(int page) const {
    auto island = Data().Island();
    // Without an island the materials page has no rows of its own and shows the coins, too.
    if (page == Coins || !island)
        return ShopModel::GetShowListByType(ShopInfo::Coins);
    ShopModel::Rows rows = IsolaExcelData::activityShopList.All(
        [&](const auto& row) { return row.type == island->activityId && IslandCells::MaptypeIsOpen(row.levelLimit); });
    // Stable, so goods with the same levelLimit keep the order of the table.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->levelLimit; });
    return rows;
}

// Two lengths of cloth cover the stall until the island sells stamina, too.
void ActivityShopDlg::HangCloth() {
    constexpr float kWide = 493, kDrawn = 500;
    const bool sellsStamina = Data().isolaStateInfo->tiLiShopIsOpen;
    Owner().Find("view/tabs/row/tiliBtn")->SetActive(sellsStamina);
    if (sellsStamina)
        return;
    // The tabs go to -246.5 and 246.5, so that two widths of 493 meet at 0 and take up 986
    // together, materials on the left and coins on the right.
    for (auto [page, cloth, side] : {std::tuple(Materials, "0", -0.5f), {Coins, "1", 0.5f}}) {
        Object& tab = At<Object>(TabOf(page));
        tab.SetLocalPosition({side * kWide, 0});
        tab.SetSize({kWide, tab.Size().y});
        for (auto [state, ending] : {std::pair("off", "_wide"), {"on", "_wide_down"}}) {
            tab.Find(state)->SetSize({kDrawn, kDrawn});
            tab.At<Image>(state).SetPicture("stall/island_" + std::string(cloth) + ending);
        }
    }
}

void ActivityShopDlg::NewGoods() {
    GoodsShop::NewGoods();
    RestockIsland();
}

void ActivityShopDlg::ClickTiLi() {
    CloseAction([] { DialogManager::Call("OpenStrengthShop"); });
}
