/*
 * Shows the shop's goods page by page and renews them when their period ends or gems are paid.
 * RowsOf decides what a page holds; AwakeUI uses it to hide empty tabs, and FreshPanel to build
 * the list. InitUI settles the first page before drawing, and AwaitGoods then waits for the end of
 * the period. After each renewal the panel must be redrawn and the countdown set again, since both
 * depend on ShopModel's state.
 */
#include "game/shop/DialogShop.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/shop/BuyCaiLiaoItem.h"
#include "game/shop/MySteryShopDlg.h"
#include "game/ui/Countdown.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/Wallet.h"

COMPONENT(DialogShop, BaseDialog, ChangePage, OnClickFreshTime, ClickMySteryshopBtn);

constexpr int kRefreshGems = 99;

// The value passed by the caller becomes the page that InitUI starts from, though InitUI may still
// choose another.
static const bool s_opener = DialogManager::Add("OpenShopDialg", {
    .layout = "DialogShop", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& page) { dialog.Get<DialogShop>()->currentPage = page.To<int>(); }});

static std::string TabOf(int page) { return "view/tabs/row/tab" + ToText(page); }

// The next one to be built, or the last that was
static std::string CurrentStatue() {
    GameData& game = GameData::Instance();
    std::string statue = game.playInfoCtl.GetCurrentJiHuoStatueId();
    const auto& built = game.playInfo->diaoXiangList;
    // With no statue left to build and none built, the result is empty.
    return statue.empty() && !built.empty() ? built.back() : statue;
}

static ShopModel::Rows RowsOf(int page) {
    switch (page) {
        case DialogShop::Coins: return ShopModel::GetShowListByType(ShopModel::Coins);
        case DialogShop::Statues: return ShopModel::GetJianCaiList(CurrentStatue());
        case DialogShop::Others: return ShopModel::GetOtherList();
        case DialogShop::Magic: return ShopModel::GetShowListByType(ShopModel::Magic);
        default: break;
    }
    ShopModel::Rows rows = ShopModel::GetShowListByType(ShopModel::Materials);
    // Goods above the player's level are left out of the materials. The rest go by level, and the
    // stable sort keeps the model's order among equals.
    std::erase_if(rows, [](const auto& row) { return row->levelLimit > GameData::Instance().playInfo->playerLevel; });
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->levelLimit; });
    return rows;
}

// A page without anything for this player has no tab.
void DialogShop::AwakeUI() {
    // Materials, statues and others need both the shop function and goods to show. Magic depends
    // on the maps alone, and Coins is not touched, which makes it the page to fall back on.
    bool open = GameData::Instance().playInfo->FunIsOpen(PlayInfo::Shop);
    for (int page : {Materials, Statues, Others})
        Owner().Find(TabOf(page))->SetActive(open && !RowsOf(page).empty());
    Owner().Find(TabOf(Magic))->SetActive(GameModelManager::Instance().AllMapIsOpen());
}

// Something that costs nothing is shown first.
void DialogShop::InitUI() {
    Text* refresh = TextAt("view/fresh/freshBtn/row/text");
    // The price is added to the words already on the button.
    refresh->SetText(refresh->GetText() + " " + ToText(kRefreshGems));
    // Brings the goods up to date before the free item is looked for and the list is drawn.
    ShopModel::Instance().FreshTime();
    if (currentPage == Materials && ShopModel::Instance().GetFreeInfo())
        currentPage = Others;
    // Comes after the change for free goods, so a hidden Others page also ends at Coins.
    if (!Owner().Find(TabOf(currentPage))->Active())
        currentPage = Coins;
    At<Toggle>(TabOf(currentPage)).SetQuietly(true);
    FreshPanel();
    AwaitGoods();
    constexpr int kHalloween = 2;
    Owner().Find("view/wsjFw")->SetActive(GameData::Instance().isChristmas == kHalloween);
    Owner().Find("view/mysteryshopbtn")->SetActive(MySteryShop::Instance().IsOpen());
    Owner().Find("view/mysteryshopbtn/redpoint")->SetActive(MySteryShop::Instance().HaseReadPoint());
}

void DialogShop::ClickMySteryshopBtn() {
    if (Closing())
        return;
    CloseAction();
    // The present page goes along as backpage.
    DialogManager::Open<MySteryShopDlg>("MysteryShpDlg")->backpage = currentPage;
}

void DialogShop::ChangePage(int page) {
    if (page == currentPage)
        return;
    Sounds::Play("window_qieye");
    currentPage = page;
    FreshPanel();
}

// Rebuilds the list from copies of one model ware, which have to be switched on after copying. It
// can be called at any time, and it starts the list from the top again.
void DialogShop::FreshPanel() {
    Object* model = Owner().Find("view/ware");
    Object* content = At<ScrollView>("view/list").Content();
    content->DestroyChildren();
    for (const auto& row : RowsOf(currentPage)) {
        Object* ware = model->Copy(content);
        ware->SetActive(true);
        ware->Get<BuyCaiLiaoItem>()->UpdateShoInfo(row);
    }
    // Coins are not renewed, so that page has no refresh row and its list sits at -130 instead of
    // -40.
    bool changes = currentPage != Coins;
    Owner().Find("view/fresh")->SetActive(changes);
    Owner().Find("view/list")->SetLocalPosition({0, changes ? -40.f : -130.f});
    // The offset is reset first, as ShowFirstFree may scroll on from there; the other way round
    // its scrolling would be lost.
    At<ScrollView>("view/list").SetOffset(0);
    ShowFirstFree();
}

void DialogShop::ShowFirstFree() {
    auto& list = At<ScrollView>("view/list");
    // Stops at the first free ware; without one the list stays at its top.
    for (Object* ware : list.Content()->Children())
        if (ware->Get<BuyCaiLiaoItem>()->IsFree())
            return CommonUtils::ScrollToItem(&list, ware);
}

// A period that ends while one looks on brings new goods.
void DialogShop::AwaitGoods() {
    ShopStateInfo& state = *ShopModel::Instance().shopStateInfo;
    // The end is start plus length: 1000 and 600 give 1600. When it comes, FreshTime must run
    // before AwaitGoods, which reads the new end from the same state and so keeps the cycle going.
    At<Countdown>("view/fresh/time").Until(state.curTime + state.freshTime, [this] {
        ShopModel::Instance().FreshTime();
        FreshPanel();
        AwaitGoods();
    });
}

void DialogShop::OnClickFreshTime() {
    constexpr int kInGems = 2, kRefreshNow = 448, kAllGoods = 592;
    // The work is handed on in two stages, to the confirming dialog and then to the payment.
    // Goods, list and countdown change only in the callback given to Wallet::Pay, not on the click
    // itself.
    auto refresh = [self = Ref<DialogShop>(this)] {
        Wallet::Pay({ToInt(ItemIds::gems), kRefreshGems}, self, [self] {
            ShopModel::Instance().ResetFreshTime();
            self->FreshPanel();
            self->AwaitGoods();
        });
    };
    DialogManager::Open<FreshConfigDlg>("FreshConfigDlg")->InitConfigUI(kRefreshGems, kInGems, kRefreshNow, kAllGoods, refresh);
}
