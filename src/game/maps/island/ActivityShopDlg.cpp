#include <algorithm>

#include "engine/core/Strings.h"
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
    void NewGoods() override;
    void PageShown(int wares) override;

private:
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
    ShopModel::newPeriod.Add(RestockIsland);
    return DialogManager::Add("OpenIsolaShop", {
        .layout = "IsolaShopDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
        .pass = [](Object& dialog, const Value& page) { dialog.Get<ActivityShopDlg>()->currentPage = page.To<int>(); }});
}();

void ActivityShopDlg::AwakeUI() {
    LastsWhile([] { return Data().GoesOn(); });
    ShopModel::Instance().FreshTime();
    Owner().Find("view/tabs/row/tiliBtn")->SetActive(Data().isolaStateInfo->tiLiShopIsOpen);
}

ShopModel::Rows ActivityShopDlg::RowsOf(int page) const {
    auto island = Data().Island();
    if (page == Coins || !island)
        return ShopModel::GetShowListByType(ShopInfo::Coins);
    ShopModel::Rows rows = IsolaExcelData::activityShopList.All(
        [&](const auto& row) { return row.type == island->activityId && IslandCells::MaptypeIsOpen(row.levelLimit); });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->levelLimit; });
    return rows;
}

// Coins have a large counter to themselves, with the sea below it. Elsewhere lies what was washed ashore.
void ActivityShopDlg::PageShown(int wares) {
    constexpr int kPlaces = 10, kThings = 7;
    At<Image>("view/shelves/boards/back").SetPicture(currentPage == Coins ? "stall/island_coins" : "stall/island_back");
    if (currentPage != Coins)
        ShowKeepsakes("stall/washed_", wares, kPlaces, kThings);
}

void ActivityShopDlg::NewGoods() {
    GoodsShop::NewGoods();
    RestockIsland();
}

void ActivityShopDlg::ClickTiLi() {
    CloseAction([] { DialogManager::Call("OpenStrengthShop"); });
}
