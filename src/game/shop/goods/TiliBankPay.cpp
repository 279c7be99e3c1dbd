/*
 * Draws the dialog of a stamina bank, sells what it holds and, once, drops the lock before its
 * price. The opener looks for a bank, the caller's or the main map's while that one is for sale,
 * and leaves it in the dialog's pointer. InitUI fills the view from the bank's terms and savings,
 * and PanelInit plays the lock's fall and saves that it has been seen.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/shop/goods/TiliBank.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/UITipsManager.h"

namespace {
// The piggy bank, and what is in it. The lock before its price falls as soon as there is enough.
class TiliBankPay : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickBank(int full);

    StaminaBank* bank = nullptr;

private:
    std::string Holds() const;
};
}
COMPONENT(TiliBankPay, BaseDialog, ClickBank);

// The main map's, unless the caller has another one.
static StaminaBank* BankOf(const Value& data) {
    auto* bank = data.If<StaminaBank*>();
    return bank ? *bank : TiliBank::Instance().IsFor() ? &TiliBank::Instance() : nullptr;
}

static const bool s_opener = DialogManager::Add("OpenTiliBankDlg", {
    .layout = "TiliBankPay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value& data) { return BankOf(data) ? "TiliBankPay" : ""; },
    .pass = [](Object& dialog, const Value& data) { dialog.Get<TiliBankPay>()->bank = BankOf(data); }});

void TiliBankPay::InitUI() {
    if (!bank)
        return CloseAction();
    const auto& terms = bank->GetTerms();
    int saved = bank->Inside().useTili;
    At<Label>("view/num").SetText(ToText(saved));
    At<Label>("view/least/num").SetText(ToText(terms.least));
    At<Label>("view/full/num").SetText(ToText(terms.full));
    At<Slider>("view/bar").SetValue(float(saved) / float(terms.full));
    Object &bar = At<Object>("view/bar"), &least = At<Object>("view/least");
    // How far the mark stands from the middle of the bar, as a part of its width: with least 90
    // and full 120 it is 0.75 - 0.5 = 0.25, so on a bar 400 wide the mark goes 100 to the right of
    // the bar's position.
    float part = float(terms.least) / float(terms.full) - 0.5f;
    least.SetLocalPosition({bar.LocalPosition().x + part * bar.Size().x, least.LocalPosition().y});
    At<Image>("view/unit").SetPicture(terms.icon);
    if (saved >= terms.full)  // no more is saved
        At<Label>("view/words").SetText(Holds());
    At<Label>("view/tag/text").SetText(Texts::Of(terms.praise));
    At<Countdown>("view/time").Until(bank->EndTime(), [this] { CloseAction(); });
    At<PayButton>("view/buyBtn").Sell(terms.price, terms.goods, [this] { CloseAction(); }, bank->Ticket());
    At<Label>("view/lock/price").SetText(PayButton::PriceOf(terms.price));
    // The lock still shows when enough is saved but its fall hasn't been seen: PanelInit needs it
    // there to let it fall.
    Owner().Find("view/lock")->SetActive(!bank->Inside().isSolkAni);
}

void TiliBankPay::PanelInit() {
    // The order matters: the mark is set only when there is enough. The exchange gives back the
    // old mark, so the fall plays the first time and later calls leave here.
    if (!bank->IsEnough() || std::exchange(bank->Inside().isSolkAni, true))
        return;
    // Saved before the fall begins, so that a dialog closed halfway doesn't play it again.
    bank->SaveBank();
    auto lock = Owner().Find("view/lock");
    Sounds::Play("map_unlock");
    MoveLocalY(lock, lock->LocalPosition().y - 160, 0.6f).SetEase(Ease::InSine);
    RotateTo(lock, 40, 0.6f);
    FadeTo(lock, 0, 0.6f).OnEnd([lock] { lock->SetActive(false); });
}

std::string TiliBankPay::Holds() const {
    constexpr int kHolds = 4119;
    return Replace(Texts::Of(kHolds), "|param1|", ToText(bank->GetTerms().full));
}

// Anything but 0 tells how much the bank holds; 0 says in the locked tone that it isn't enough
// yet.
void TiliBankPay::ClickBank(int full) {
    constexpr int kNotEnough = 4118;
    constexpr float kSeconds = 2.5f;
    UITipsManager::ShowTextTips(full ? Holds() : Texts::Of(kNotEnough), kSeconds, full ? Tone::Plain : Tone::Locked);
}
