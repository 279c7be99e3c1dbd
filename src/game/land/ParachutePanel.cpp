/*
 * Sells one item for gems and brings it to the board. init has to run first, since the tap and the
 * drop read the item, price and parcel that it stores. A tap looks for an idle tile, then hands
 * the wallet a callback to Drop, which places the item, removes the parcel and closes the dialog.
 */
#include "game/land/ParachutePanel.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/net/AdManager.h"
#include "game/ui/Rewards.h"
#include "game/ui/Wallet.h"

COMPONENT(ParachutePanel, BaseDialog, onClickedBuyBtn);

void ParachutePanel::init(const std::string& itemId, int price, bool isDiscount, Parachute* parcel) {
    m_itemId = itemId;
    Discount = isDiscount;
    m_parcel = parcel;
    // Whole-number division rounds an odd price down: 25 gems become 12.
    m_price = isDiscount ? price / 2 : price;
    At<Label>("view/photo/before").SetText(ToText(price));
    At<Label>("view/btn/row/text").SetText(ToText(m_price));
    Owner().Find("view/photo")->SetActive(isDiscount);
    At<Image>("view/icon").SetPicture(ItemRows::IconOf(itemId));
}

void ParachutePanel::onClickedBuyBtn() {
    if (Closing())
        return;
    if (!ItemCreateFactory::Shown()->Map().hasIdleTile()) {
        Hooks::showTip(Texts::boardIsFull);
        return CloseAction();
    }
    AdManager::GameBuryingPoint(Discount ? "964" : "963");
    Wallet::Pay({ItemIds::kGems, m_price}, this, [this] { Drop(); });
}

void ParachutePanel::Drop() {
    Sounds::Play("drop_object");
    // Without a parcel the item starts from the dialog's own place.
    Vec3 from = m_parcel ? m_parcel->Owner().Position() : Owner().Position();
    // Whoever had to buy gems first may have filled the land meanwhile.
    if (!ItemCreateFactory::Shown()->CreateItemByPosition(m_itemId, from))
        Rewards::Give({{ToInt(m_itemId), 1}}, from);
    if (m_parcel)
        m_parcel->Owner().Destroy();
    CloseAction();
}
