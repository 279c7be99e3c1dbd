/*
 * Sells wares for the album's points. ShowWares draws them in the order of PetAlbum::Wares(), and
 * that position is also the index a buy button passes to ClickBuyBtn, which pays, gives the goods
 * and draws everything anew. Closing may first ask a question, once for each opening of the
 * dialog, if points worth spending would be lost.
 */
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/Texts.h"
#include "game/events/petcards/PetAlbum.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/DescDialogTwo.h"
#include "game/ui/RewardCell.h"
#include "game/ui/UITipsManager.h"

static PetAlbum& Album() { return PetAlbum::Instance(); }

namespace {
// Where the points of double cards are spent; when the album is over, for things that still are of use.
class PetCardScoreShop : public BaseDialog {
public:
    void InitUI() override;
    void ClickBuyBtn(int index);
    void ClickRedBtn(int lanid);
    void ClickClose();

private:
    void ShowWares();

    bool m_isShowTips = false;  // it has reminded the player of what is left
};
}
COMPONENT(PetCardScoreShop, BaseDialog, ClickBuyBtn, ClickRedBtn, ClickClose);

void PetCardScoreShop::InitUI() {
    if (!Album().HasRun())
        return CloseAction();
    // When the time runs out the wares are drawn again, as GoodsOf may then answer differently.
    At<Countdown>("view/time").Until(Clock::Now() + Album().LeftTime(), [this] { ShowWares(); });
    ShowWares();
}

void PetCardScoreShop::ShowWares() {
    constexpr float kAside = 58;
    if (!Album().HasRun())
        return;
    At<Label>("view/score/num").SetText(ToText(Album().run->score));
    int index = 0;
    for (const PetAlbum::Ware& ware : PetAlbum::Wares()) {
        std::string place = "view/" + ToText(index++);
        const auto& goods = Album().GoodsOf(ware);
        At<RewardCell>(place + "/0").Show(goods[0]);
        // A single good sits in the middle at 0; with two, the first moves to -58 and the second
        // slot is shown.
        At<Object>(place + "/0").SetLocalPosition({goods.size() > 1 ? -kAside : 0, At<Object>(place + "/0").LocalPosition().y});
        At<Object>(place + "/1").SetActive(goods.size() > 1);
        if (goods.size() > 1)
            At<RewardCell>(place + "/1").Show(goods[1]);
        At<Label>(place + "/buyBtn/row/text").SetText(ToText(ware.cost));
        // Grey is only a look; whether a purchase goes through is decided by Pay.
        At<Image>(place + "/buyBtn").SetLook(Album().run->score < ware.cost ? Look::Grey : Look::Normal);
    }
}

void PetCardScoreShop::ClickBuyBtn(int index) {
    constexpr int kTooFew = 8210;
    const PetAlbum::Ware& ware = PetAlbum::Wares().at(size_t(index));
    // Held by value from before the payment, so what is given is what was looked up then. If Pay
    // refuses, nothing is given.
    auto goods = Album().GoodsOf(ware);
    if (Closing())
        return;
    if (!Album().Pay(ware))
        return void(UITipsManager::ShowTextTips(Texts::Of(kTooFew), 2.5f, Tone::No));
    for (const ItemReawrdInfo& good : goods)
        Give(good, At<Object>("view/" + ToText(index)).Position());
    ShowWares();
}

void PetCardScoreShop::ClickRedBtn(int lanid) {
    if (Object* about = DialogManager::Call("OpenPetSystemDlg", "PetScoreShowDesc"))
        about->Send("ShowPanel", lanid);
}

// What is left is gone with the album.
void PetCardScoreShop::ClickClose() {
    constexpr int kPointsLeft = 8364;
    bool loses = Album().IsOver() && Album().run->score >= PetAlbum::kLeastPrice;
    // The flag is set only when points would be lost. The first such click finds it false and
    // asks; the next finds it true and closes at once.
    auto question = loses && !std::exchange(m_isShowTips, true) ? DialogManager::Open<DescDialogTwo>("DialogDecTwo") : nullptr;
    if (!question)
        return CloseAction();
    question->UpdateDesc(Texts::goodToKnow, kPointsLeft);
    // The question may outlive the shop, so the reference is checked before use.
    question->cancelCallBack = [shop = Ref<PetCardScoreShop>(this)] {
        if (shop)
            shop->CloseAction();
    };
}
