/*
 * Sends a typed gift code to the server and deals with the answer. The dialog closes as soon as
 * the code is on its way, so ExchangBack is static and opens a new one if the code has to come
 * back. Otherwise it notes the gift, grants it, saves the progress and then lets the money fly.
 */
#include "game/player/letters/ExchangLiHeDlg.h"

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/net/Received.h"
#include "game/net/ServiceRecords.h"
#include "game/player/letters/Gifts.h"
#include "game/ui/Rewards.h"

COMPONENT(ExchangLiHeDlg, BaseDialog, ClickSendBtn);

// What only a newer game knows waits for the update.
void ExchangLiHeDlg::ExchangBack(const std::string& typed, const Rec<ExchangLiHeBackInfo>& gift, int reason) {
    constexpr int kUpdateFirst = 1341;
    // The counterpart of ShowTopMask in ClickSendBtn. It comes before all returns, or the mask
    // would stay after a refused code.
    Platfrom::HideTopMask();
    const bool isForLater = gift && !Gifts::AreKnown({gift->prop1, gift->prop2});
    if (isForLater)
        NetManager::GiveBackGift(gift->words);
    if (!gift || isForLater) {
        DialogManager::Open<ExchangLiHeDlg>("ExchangLiheDlg")->inputField->SetText(typed);
        return Hooks::showTip(gift ? kUpdateFirst : reason);
    }
    Received::Note(Received::Codes, gift->words);
    std::vector<ItemReawrdInfo> money =
        Gifts::Money({{ItemIds::kCoins, gift->gold}, {ItemIds::kGems, gift->diamond},
                      {ItemIds::kEnergy, gift->quintessence}, {ItemIds::kStamina, gift->physical_power}});
    Rewards::Grant(money);
    std::vector<ItemReawrdInfo> items = Gifts::Items({gift->prop1, gift->prop2});
    // Items are granted here just when the reward dialog couldn't be called.
    if (!items.empty() && !DialogManager::Call("OpenNewRewardDialog", items))
        Rewards::Grant(items);
    CloudNotes::Played();  // the server gives it only once, and this device may be lost
    NetManager::UpGameDataToServer({}, true);
    // Holds its own copy of the money, as it may run after this function has returned, when the
    // settings have closed.
    auto fly = [money] {
        if (View* view = View::Main())
            Rewards::Fly(money, view->Owner().Position());
    };
    // They would hide the counters.
    auto settings = PartOf<BaseDialog>(Scene::Find("Canvas/SettingDlg"));
    settings ? settings->CloseAction(fly) : fly();
}

void ExchangLiHeDlg::ClickSendBtn() {
    constexpr int kEnterOne = 1939;
    // "AB 12" is sent as "AB12", but typed keeps the blanks for showing it again. Blanks alone
    // count as nothing entered.
    const std::string typed = inputField->GetText(), code = Replace(typed, " ", "");
    if (code.empty())
        return Hooks::showTip(kEnterOne);
    Platfrom::ShowTopMask();
    NetManager::ClickExchangEvent(code, [typed](const Rec<ExchangLiHeBackInfo>& gift, int reason) { ExchangBack(typed, gift, reason); });
    CloseAction();
}
