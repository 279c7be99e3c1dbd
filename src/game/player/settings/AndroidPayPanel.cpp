/*
 * Shows one product with its price and hands the payment to AdManager. The opener looks for the
 * product in the price list before it names a layout, then looks it up again to give its data to
 * Init. Below turns distances from the lower edge into positions for both slides, and the panel is
 * destroyed only when the slide out has ended.
 */
#include "game/player/settings/AndroidPayPanel.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/Platfrom.h"
#include "game/ui/DialogManager.h"

COMPONENT(AndroidPayPanel, Component, OnClickedWxPayBtn, OnClickedAlipayBtn, OnClickedCloseBtn);

static Rec<PriceData> PriceOf(const Value& product) {
    return Platfrom::Instance().PriceInfoBack(product.To<std::string>());
}

static const bool s_opener = DialogManager::Add("ShowPayPanel", {
    .again = DialogManager::Again::Nothing,
    .choose = [](const Value& product) {
        // Relies on PriceOf giving a record for unknown products, too: an empty product_id marks
        // them.
        bool known = !PriceOf(product)->product_id.empty();
        if (!known)
            Hooks::showTip(Texts::serverIsAway);  // the list hasn't come yet
        return known ? "AndroidPayPanel" : "";
    },
    .pass = [](Object& panel, const Value& product) {
        Rec<PriceData> price = PriceOf(product);
        panel.Get<AndroidPayPanel>()->Init(price->product_id, price->description, price->money);
    }});

constexpr float kHidden = 480, kShown = 208;  // below the screen's edge, and above it

void AndroidPayPanel::Init(const std::string& i_product_id, const std::string& i_description, float i_money) {
    product_id = i_product_id;
    money = i_money;
    DescText->SetText(i_description);
    PriceText->SetText("¥" + ToText(i_money));
}

// Positions count from the middle, so the lower edge is at minus half the height. With a height of
// 1280, kHidden gives -640 - 480 = -1120 and -kShown gives -640 + 208 = -432.
float AndroidPayPanel::Below(float way) const { return -Owner().Size().y / 2 - way; }

void AndroidPayPanel::OnFirstFrame() {
    bg->SetLocalPosition({0, Below(kHidden)});
    MoveLocalY(bg, Below(-kShown), 0.3f).SetEase(Ease::OutCubic);
}

void AndroidPayPanel::OnClickedWxPayBtn() { AdManager::PayByWx(product_id, money); }
void AndroidPayPanel::OnClickedAlipayBtn() { AdManager::PayByZfb(product_id, money); }

void AndroidPayPanel::OnClickedCloseBtn() {
    MoveLocalY(bg, Below(kHidden), 0.3f).SetEase(Ease::InSine).OnEnd([this] { Owner().Destroy(); });
}
