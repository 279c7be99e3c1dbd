/*
 * Shows the mystery shop's goods as cells on shelves and sells them for coins or gems.
 * InitItemList builds the whole list from the saved goods, and it runs again after a resize, after
 * a paid refresh and when the countdown ends. UpdateByInfo draws a single cell, both there and
 * after a purchase, and ShowCat has to follow it because it reads which cells are marked as sold.
 * The moon and the refresh button depend on the clock, so they are also checked once a second.
 */
#include "game/shop/goods/MySteryShopDlg.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/shop/goods/Sold.h"
#include "game/ui/CostDiamond.h"
#include "game/ui/Countdown.h"
#include "game/ui/DescDialog.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/Shelves.h"
#include "game/ui/StallKeeper.h"
#include "game/ui/Wallet.h"

COMPONENT(MySteryShopDlg, BaseDialog, ClickFreshBtn, ClickBackBtn);

constexpr int kRefreshGems = 30;

void MySteryShopDlg::InitUI() {
    Label& refresh = At<Label>("view/freshBtn/row/text");
    refresh.SetText(refresh.GetText() + " " + Texts::Sprite(ItemIds::gems) + " " + ToText(kRefreshGems));
    InitItemList();
    Hooks::eachSecond.Add(this, [this] {
        ShowMoon();
        ShowRefresh();
    });
}

// IsOpen comes first, since it replaces goods whose time is up. Child 0 of the list is the model
// for the cells: it is kept and copied, and the rest are removed.
void MySteryShopDlg::InitItemList() {
    MySteryShop& shop = MySteryShop::Instance();
    shop.IsOpen();
    auto list = Owner().Find("view/list");
    while (list->ChildCount() > 1)
        list->ChildAt(1)->Destroy();
    const Shelves& shelves = At<Shelves>("view/shelves");
    shelves.Carry(*list);
    for (const auto& good : shop.data->mySteryShopItemInfos) {
        Object* cell = list->ChildAt(0)->Copy(list);
        cell->SetActive(true);
        shelves.Fit(*cell);
        // The listener holds the good itself, not its place in the list, so a new draw can't put
        // another good under this button.
        cell->At<Button>("buyBtn").clicked.Listen(this, [=, this] { Buy(good, cell); });
        cell->At<Button>("about").clicked.Listen(this, [=, this] { Describe(*good, cell); });
        UpdateByInfo(*cell, *good);
    }
    ShowCat();
    ShowMoon();
    ShowRefresh();
    // Cleared only after the cells are drawn, because UpdateByInfo reads it for the red point. The
    // marks therefore last until a cell is drawn again.
    if (std::exchange(shop.data->firstopen, false))
        shop.data.Save();
    // When it runs out, the rebuilding calls IsOpen, which draws the new goods and sets the next
    // end.
    At<Countdown>("view/time").Until(shop.FreshAt(), [this] { InitItemList(); });
}

void MySteryShopDlg::OnResize() {
    if (Owner().Find("view/list")->ChildCount() > 1)  // it is open
        InitItemList();
}

// In the glass ball, which has a full one when new goods come.
void MySteryShopDlg::ShowMoon() {
    constexpr int kPhases = 4;
    // The upper clamp keeps the picture's number from falling below 0. New goods show moon_3, and
    // after half the stay 5400 * 4 / 10800 is 2, which gives moon_1. A clock set back counts as
    // the start.
    const auto passed = std::clamp<int64_t>(Clock::Since(MySteryShop::Instance().data->freshTime), 0, MySteryShop::kStay - 1);
    At<Image>("view/moon").SetPicture("stall/moon_" + ToText(kPhases - 1 - int(passed * kPhases / MySteryShop::kStay)));
}

// There is one cat, and by night only her eyes shine: further gaps stay empty.
void MySteryShopDlg::ShowCat() {
    bool seen = false;
    for (Object* cell : Owner().Find("view/list")->Children()) {
        const bool sold = cell->Find("soldOut")->Active();
        cell->Find("soldOut/cat")->SetActive(sold && !seen);
        seen |= sold;
    }
}

void MySteryShopDlg::UpdateByInfo(Object& cell, const MySteryShopItemInfo& good) {
    auto& tables = GameModelManager::Instance();
    std::string id = ToText(good.itemId);
    const bool isSoldOut = good.IsSoldOut();
    auto write = [&](const char* path, const std::string& text) { cell.At<Label>(path).SetText(text); };
    cell.At<Image>("icon").SetPicture(tables.IconOf(id));
    StandOnCounter(*cell.Find("icon"), cell.Find("shade")->LocalPosition().y);
    for (const char* part : {"icon", "num", "shade"})
        cell.Find(part)->SetActive(!isSoldOut);
    cell.Find("name")->SetAlpha(isSoldOut ? 0.6f : 1);
    write("name", Texts::Of(ToInt(tables.GetItemInfoById(id)->itemName)));
    write("num", "x" + ToText(good.itemnum));
    // MakeGood leaves a price in one currency at most, so this alone decides the button, its icon
    // and the amount.
    bool coins = good.buycoin > 0;
    cell.At<Image>("buyBtn").SetPicture(coins ? "skin/btn_main" : "skin/btn_pay");
    cell.At<Image>("buyBtn/row/icon").SetPicture(tables.IconOf(coins ? ItemIds::coins : ItemIds::gems));
    write("buyBtn/row/text", ToText(coins ? good.buycoin : good.buydiamond));
    write("discount/text", "-" + ToText(good.discount) + "%");
    cell.Find("discount")->SetActive(good.discount > 0 && !isSoldOut);
    cell.Find("buyBtn")->SetActive(!isSoldOut);
    cell.Find("soldOut")->SetActive(isSoldOut);
    cell.Find("redpoint")->SetActive(good.istips == 1 && MySteryShop::Instance().data->firstopen);
}

// It is sold at the price that was tapped, whatever the shop has by the time of the answer.
void MySteryShopDlg::Buy(const Rec<MySteryShopItemInfo>& good, Object* cell) {
    // Runs once the price is paid. By then the list may have been rebuilt and the cell destroyed,
    // so the cell is held as a Ref and tested; the good is marked and saved either way, and the
    // item then flies from the list instead.
    auto give = [this, good, cell = Ref<Object>(cell)] {
        good->isbuy = true;
        MySteryShop::Instance().data.Save();
        auto icon = cell ? cell->Find("icon") : Owner().Find("view/list");
        if (good->itemId == ItemIds::kStamina)
            Sounds::Play("get_energy");
        else
            Sounds::Play("buy_market");
        FlyItemToUIShip(icon, ToText(good->itemId), good->itemnum);
        Sold::Count(ToText(good->itemId));
        At<StallKeeper>("view/keeper").Thank();
        if (cell) {
            UpdateByInfo(*cell, *good);
            ShowCat();
        }
    };
    // A good can have been sold since its cell was drawn; then the cell is brought up to date and
    // nothing is paid.
    if (good->IsSoldOut())
        return UpdateByInfo(*cell, *good);
    // Coins are taken without a question, while gems go through CostDiamond with the picture,
    // amount and name.
    if (good->buycoin > 0)
        return Wallet::Pay({ItemIds::kCoins, good->buycoin}, this, give);
    std::string picture = cell->At<Image>("icon").PictureName();
    CostDiamond::Ask({picture, "x" + ToText(good->itemnum), cell->At<Label>("name").GetText()}, good->buydiamond, this, give);
}

void MySteryShopDlg::Describe(const MySteryShopItemInfo& good, Object* cell) {
    constexpr int kText = 2;
    if (good.desctyp == kText)
        DialogManager::Open<DescDialog>("DialogDec")->UpdateDesc(ToText(good.desccontent), false, Texts::about);
    else
        ClickDescPage(ItemRows::GetItemInfoById(ToText(good.itemId)), cell);
}

static bool HasNewGoodsSoon() { return FreshConfigDlg::ComesSoon(MySteryShop::Instance().FreshAt()); }

void MySteryShopDlg::ShowRefresh() { At<Button>("view/freshBtn").SetInteractive(!HasNewGoodsSoon()); }

void MySteryShopDlg::ClickFreshBtn() {
    constexpr int kInGems = 2, kRefreshNow = 448, kAllGoods = 592;
    if (HasNewGoodsSoon())  // time has gone on while the game was away
        return ShowRefresh();
    // The goods are drawn only after the gems are paid, and before the list is built, so that
    // IsOpen finds a new freshTime and leaves them alone.
    auto refresh = [self = Ref<MySteryShopDlg>(this)] {
        Wallet::Pay({ItemIds::kGems, kRefreshGems}, self, [self] {
            MySteryShop::Instance().FreshShopData();
            self->InitItemList();
        });
    };
    auto question = DialogManager::Open<FreshConfigDlg>("FreshConfigDlg");
    question->InitConfigUI(kRefreshGems, kInGems, kRefreshNow, kAllGoods, refresh);
    // freshTime serves as the mark of this set of goods. If they are replaced while the question
    // is open, it no longer holds, and the player doesn't pay to clear away goods that have just
    // come.
    question->LastsWhile([goods = MySteryShop::Instance().data->freshTime] {
        return MySteryShop::Instance().data->freshTime == goods && !HasNewGoodsSoon();
    });
}

// The check keeps a second tap during closing from opening the shop twice.
void MySteryShopDlg::ClickBackBtn() {
    if (Closing())
        return;
    CloseAction();
    DialogManager::Call("OpenShopDialg", backpage);
}
