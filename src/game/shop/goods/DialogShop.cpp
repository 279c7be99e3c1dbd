#include "game/shop/goods/DialogShop.h"

#include <algorithm>

#include "engine/core/Scene.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ShopInfo.h"
#include "game/shop/goods/MySteryShopDlg.h"

COMPONENT(DialogShop, GoodsShop, ClickMySteryshopBtn);

static const bool s_opener = DialogManager::Add("OpenShopDialg", {
    .layout = "DialogShop", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& page) { dialog.Get<DialogShop>()->currentPage = page.To<int>(); }});

// The next one to be built, or the last that was
static std::string CurrentStatue() {
    GameData& game = GameData::Instance();
    std::string statue = game.playInfoCtl.GetCurrentJiHuoStatueId();
    const auto& built = game.playInfo->diaoXiangList;
    return statue.empty() && !built.empty() ? built.back() : statue;
}

ShopModel::Rows DialogShop::RowsOf(int page) const {
    switch (page) {
        case Coins: return ShopModel::GetShowListByType(ShopInfo::Coins);
        case Statues: return ShopModel::GetJianCaiList(CurrentStatue());
        case Others: return ShopModel::GetOtherList();
        case Magic: return ShopModel::GetShowListByType(ShopInfo::Magic);
        default: break;
    }
    ShopModel::Rows rows = ShopModel::GetShowListByType(ShopInfo::Materials);
    std::erase_if(rows, [](const auto& row) { return row->levelLimit > GameData::Instance().playInfo->playerLevel; });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->levelLimit; });
    return rows;
}

// Elsewhere only coins are of use at once: the other goods would wait at home.
static bool IsAtHome() { return Scene::Name() == "MainScene"; }

// A page without anything for this player has no tab.
void DialogShop::AwakeUI() {
    bool open = IsAtHome() && GameData::Instance().playInfo->FunIsOpen(PlayInfo::Shop);
    for (int page : {Materials, Statues, Others})
        Owner().Find(TabOf(page))->SetActive(open && !RowsOf(page).empty());
    Owner().Find(TabOf(Magic))->SetActive(IsAtHome() && LandRows::AllMapIsOpen());
}

// Something that costs nothing is shown first.
void DialogShop::InitUI() {
    auto mark = [this] { Owner().Find(TabOf(Others) + "/free")->SetActive(bool(ShopModel::Instance().GetFreeInfo())); };
    Hooks::eachSecond.Add(this, mark);
    ShopModel::Instance().FreshTime();
    mark();
    if (currentPage == Materials && ShopModel::Instance().GetFreeInfo())
        currentPage = Others;
    GoodsShop::InitUI();
    constexpr int kHalloween = 2, kOrdersBringCoins = 120;
    TextAt("view/diorama/says/text")->SetText(Texts::WithSprites(kOrdersBringCoins));
    Owner().Find("view/wsjFw")->SetActive(GameData::Instance().isChristmas == kHalloween);
    Owner().Find("view/mysteryshopbtn")->SetActive(IsAtHome() && MySteryShop::Instance().IsOpen());
    Owner().Find("view/mysteryshopbtn/redpoint")->SetActive(MySteryShop::Instance().HaseReadPoint());
}

void DialogShop::ClickMySteryshopBtn() {
    if (Closing())
        return;
    CloseAction();
    DialogManager::Open<MySteryShopDlg>("MysteryShpDlg")->backpage = currentPage;
}
