/*
 * Offers brooms for a rewarded video, for coins or for gems, or sends the player back to look for
 * one. Refresh() reads the pause and the purchase counts from the MagicEvent run and ShowPrice()
 * sets up each buy button; a purchase changes the run, lets icons fly and calls Refresh() again.
 * The dialog keeps no counts of its own.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/net/AdManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"

static MagicEvent& Indigo() { return MagicEvent::Instance(); }

namespace {
// Where brooms come from: a video now and then, a few for coins, some more for gems; or the hill, where one may lie.
class GetRemoveItem : public BaseDialog {
public:
    void InitUI() override {
        LastsWhile([] { return MagicEvent::Instance().IsOpen(); });
        Refresh();
    }
    void ClickVideo();
    void ClickGoBack();

private:
    void Refresh();
    void ShowPrice(const std::string& way, const ItemReawrdInfo& price, int bought, int most);
    void Bring(const std::string& way, int brooms);
};
}
COMPONENT(GetRemoveItem, BaseDialog, ClickVideo, ClickGoBack);

void GetRemoveItem::Refresh() {
    if (!Indigo().IsOpen())
        return;
    int pause = Indigo().GetCdLeftTime();
    At<Object>("view/video/videoBtn").SetActive(pause == 0);
    At<Object>("view/video/time").SetActive(pause > 0);
    // When the pause runs out, the countdown calls Refresh() itself, which swaps the clock for the
    // video button.
    if (pause > 0)
        At<Countdown>("view/video/time").Until(Clock::Now() + pause, [this] { Refresh(); });
    ShowPrice("coins", {ItemIds::kCoins, 100}, Indigo().run->coinBuy, Indigo().run->maxCoinBuy);
    ShowPrice("gems", {ItemIds::kGems, 50}, Indigo().run->zsBuy, Indigo().run->maxZsBuy);
}

// The way is both a node name under "view/" and, as "gems", what picks the currency in
// BuyBrooms().
void GetRemoveItem::ShowPrice(const std::string& way, const ItemReawrdInfo& price, int bought, int most) {
    constexpr int kBought = 144002;
    At<Label>("view/" + way + "/limit").SetText(Texts::Of(kBought) + ToText(bought) + "/" + ToText(most));
    auto& button = At<PayButton>("view/" + way + "/buyBtn");
    if (bought >= most)
        return button.SetSold();
    auto give = [this, way] {
        // The difference tells how many icons fly: 2 brooms before and 5 after make 3.
        int before = Indigo().run->removeItemNum;
        if (Indigo().BuyBrooms(way == "gems"))
            Bring(way, Indigo().run->removeItemNum - before);
        Refresh();
    };
    if (price.itemId != ItemIds::kGems)
        return button.SellFor(price, give);
    button.AskFor({"riddle/broom", At<Label>("view/" + way + "/num").GetText()}, price.itemNum, give);
}

void GetRemoveItem::ClickVideo() {
    if (Closing())
        return;
    AdManager::playRewardAds([dialog = Ref(this)] {
        // The broom is granted even if the dialog has gone during the video; only the show needs
        // it.
        Indigo().TakeVideoBroom();
        if (dialog) {
            dialog->Bring("video", 1);
            dialog->Refresh();
        }
    }, {});
}

void GetRemoveItem::Bring(const std::string& way, int brooms) {
    // Without the pot's dialog nothing flies, but the brooms are counted already.
    auto to = Scene::Find("MagicDlg/view/broom");
    for (int i = 0; to && i < brooms; ++i) {
        Object* icon = At<Object>("view/" + way + "/icon").CopyLook(m_baseView);
        icon->SetPosition(At<Object>("view/" + way + "/icon").Position());
        MoveTo(icon, to->Position(), 0.5f).SetEase(Ease::InQuad).SetDelay(0.1f * float(i)).OnEnd([icon] { icon->Destroy(); });
    }
}

// Back to the land, where trees bear them
void GetRemoveItem::ClickGoBack() {
    if (Closing())
        return;
    CloseAction([] {
        // Sent by name, so FindBroom has to stay in MagicDlg's COMPONENT list.
        if (auto pot = Scene::Find("MagicDlg"))
            pot->Send("FindBroom");
    });
}
