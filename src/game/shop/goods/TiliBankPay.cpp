#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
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
    void ClickHelpBtn() { DialogManager::Open("TiliBankShow"); }
};
}
COMPONENT(TiliBankPay, BaseDialog, ClickBank, ClickHelpBtn);

static const bool s_opener = DialogManager::Add("OpenTiliBankDlg", {
    .layout = "TiliBankPay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return TiliBank::Instance().IsFor() ? "TiliBankPay" : ""; }});

static TiliBank& Bank() { return TiliBank::Instance(); }

void TiliBankPay::InitUI() {
    int saved = Bank().run->useTili;
    TextAt("view/num")->SetText(ToText(saved));
    TextAt("view/least/num")->SetText(ToText(TiliBank::kLeast));
    TextAt("view/full/num")->SetText(ToText(TiliBank::kFull));
    At<Slider>("view/bar").SetValue(float(saved) / TiliBank::kFull);
    At<Countdown>("view/time").Until(Bank().EndTime(), [this] { CloseAction(); });
    At<PayButton>("view/buyBtn").Sell("4.99", TiliBank::goods, [this] { CloseAction(); }, Bank().Ticket());
    Owner().Find("view/lock")->SetActive(!Bank().run->isSolkAni);
}

void TiliBankPay::PanelInit() {
    if (Bank().run->useTili < TiliBank::kLeast || std::exchange(Bank().run->isSolkAni, true))
        return;
    Bank().run.Save();
    Object* lock = Owner().Find("view/lock");
    Sounds::Play("xiaoyouxi_weijiesuo");
    MoveLocalY(lock, lock->LocalPosition().y - 160, 0.6f).SetEase(Ease::InSine);
    RotateTo(lock, 40, 0.6f);
    FadeTo(lock, 0, 0.6f).OnEnd([lock] { lock->SetActive(false); });
}

void TiliBankPay::ClickBank(int full) {
    constexpr int kNotEnough = 4118, kHolds = 4119;
    constexpr float kSeconds = 2.5f;
    std::string text = CommonUtils::SetLanguageText(full ? kHolds : kNotEnough);
    UITipsManager::ShowTextTips(Replace(text, "|param1|", ToText(TiliBank::kFull)), kSeconds);
}
