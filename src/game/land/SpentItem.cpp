/*
 * Trades a used-up item for another one. Offer puts a panel over the item, its button opens
 * BalloonChange, and OK there swaps the item on its board. GivesWay names the reward for the
 * panel, the explanation and the swap alike.
 */
#include "game/land/SpentItem.h"

#include <set>

#include "engine/sound/Sounds.h"
#include "game/board/CollectUI.h"
#include "game/board/ItemPanel.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/LandRows.h"
#include "game/ui/DescDialog.h"

COMPONENT(BalloonChange, BaseDialog, ClickOkBtn);

// Who has the whole land needs no more magic for it.
const char* SpentItem::GivesWay(const std::string& itemId) {
    static const std::set<std::string> kSmaller{"10656", ItemIds::frog, "10849", "10851", "10852", "10139", "10228", "10429"};
    const bool inCoins = LandRows::AllMapIsOpen();
    // Two sizes and two states of the land make four rewards: "10849" gives "1930" while land is
    // still closed and "1990" after that.
    return kSmaller.contains(itemId) ? (inCoins ? "1990" : "1930") : (inCoins ? "2000" : "1940");
}

void SpentItem::Offer(BaseItem& item, std::function<void()> help) {
    Sounds::Play("object_tap");
    Object* panel = ItemPanel::Toggle("BalloonChangeItem", &item.Owner());
    if (!panel)
        return;
    auto offer = panel->Get<CollectUI>();
    offer->UpdateCost(GivesWay(item.Info()->itemId), "");
    offer->OfferHelp(std::move(help));
    // Held by Ref, as the item may be gone before the button or OK is pressed.
    offer->collectCallBack = [item = Ref<BaseItem>(&item)] {
        DialogManager::Open<BalloonChange>("BalloonChange")->item = item;
    };
}

void SpentItem::Explain(const BaseItem& item) {
    DialogManager::Open<DescDialog>("DialogDec")->UpdateDesc("663", false, Texts::about, GivesWay(item.Info()->itemId));
}

void BalloonChange::ClickOkBtn() {
    if (Closing())
        return;
    CloseAction();
    if (!item)
        return;
    // Worked out anew, so if the last land opens while the dialog is up, the reward changes with
    // it.
    const char* next = SpentItem::GivesWay(item->Info()->itemId);
    if (Object* changed = item->Board().ChangeItem(&item->Owner(), next))
        changed->Get<BaseItem>()->PlayComoseEffect();
}
