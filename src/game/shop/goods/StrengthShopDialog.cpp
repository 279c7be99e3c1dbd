#include "game/shop/goods/StrengthShopDialog.h"

#include <algorithm>

#include "game/core/GameData.h"
#include "game/shop/goods/BuyTiLiItem.h"

COMPONENT(StrengthShopDialog, BaseDialog, ClickCloseEvent);

static const bool s_opener = DialogManager::Add("OpenStrengthShop", {
    .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return TiLiShop::Here() ? "StrengthShopDlg" : ""; },
    .pass = [](Object&, const Value&) { TiLiShop::AddOpenTimes(); }});

void StrengthShopDialog::InitUI() {
    const TiLiShop* shop = TiLiShop::Here();
    LastsWhile([shop] { return TiLiShop::Here() == shop; });
    shop->UpdateBuyTiLiList();
    auto row = Owner().Find("view/ways");
    Object* model = row->ChildAt(0);
    for (const auto& cell : shop->cells())
        if (cell->isOpen) {
            Object* way = model->Copy(row);
            way->SetActive(true);
            way->Get<BuyTiLiItem>()->UpdateTiLiView(*shop, cell);
        }
    model->Destroy();
    // A single one is handed over by the fairy.
    bool single = row->ChildCount() == 1;
    Owner().Find("view/fairy")->SetActive(single);
    if (single)
        row->SetLocalPosition({110, row->LocalPosition().y});
    constexpr float kLeast = 580, kEach = 224;
    m_baseView->SetSize({std::max(kLeast, float(row->ChildCount()) * kEach + 44), m_baseView->Size().y});
}

// Who has just been lucky may say how they like the game.
void StrengthShopDialog::ClickCloseEvent() {
    const PlayInfo& player = *GameData::Instance().playInfo;
    bool lucky = guaguacaitili > 99 && player.playerLevel > 4 && player.CanOpenScored();
    CloseAction([lucky] {
        if (lucky)
            DialogManager::Call("OpenScoringDlg");
    });
}
