/*
 * Shows a card for each open way to stamina of the current map's shop and sizes the dialog to
 * their number. The opener picks the dialog only where a shop exists, which is why InitUI uses the
 * shop without a check.
 */
#include "game/shop/goods/StrengthShopDialog.h"

#include <algorithm>

#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/land/Pickups.h"
#include "game/shop/goods/BuyTiLiItem.h"

COMPONENT(StrengthShopDialog, BaseDialog, ClickCloseEvent);

static const bool s_opener = DialogManager::Add("OpenStrengthShop", {
    .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return TiLiShop::Here() ? "StrengthShopDlg" : ""; },
    .pass = [](Object&, const Value&) { TiLiShop::AddOpenTimes(); }});

void StrengthShopDialog::InitUI() {
    const TiLiShop* shop = TiLiShop::Here();
    LastsWhile([shop] { return TiLiShop::Here() == shop; });
    // Must come before the filter below, since the update can open or close ways.
    shop->UpdateBuyTiLiList();
    auto row = Owner().Find("view/ways");
    // A copy: erasing from it leaves the shop's own saved list whole, though the cells themselves
    // are shared.
    auto ways = shop->cells();
    std::erase_if(ways, [](const auto& way) { return !way->isOpen; });
    FillRow(*row, ways, [shop](Object& card, const auto& way) { card.Get<BuyTiLiItem>()->UpdateTiLiView(*shop, way); });
    // A single one is handed over by the fairy.
    bool single = ways.size() == 1;
    Owner().Find("view/fairy")->SetActive(single);
    if (single)
        row->SetLocalPosition({110, row->LocalPosition().y});
    constexpr float kLeast = 580, kEach = 224;
    // Three ways need 3 * 224 + 44 = 716; two would need 492 and get the least width, 580.
    m_baseView->SetSize({std::max(kLeast, float(ways.size()) * kEach + 44), m_baseView->Size().y});
    if (const std::string free = TellWhatLies(ItemIds::stamina, 1); !free.empty())  // any drink helps
        At<Label>("view/words").SetText(free);
}

// Who has just been lucky may say how they like the game.
void StrengthShopDialog::ClickCloseEvent() {
    const PlayInfo& player = *GameData::Instance().playInfo;
    // Worked out before closing and captured by value, so the callback doesn't need this dialog
    // any more.
    bool lucky = guaguacaitili > 99 && player.playerLevel > 4 && player.CanOpenScored();
    CloseAction([lucky] {
        if (lucky)
            DialogManager::Call("OpenScoringDlg");
    });
}
