/*
 * Sells two bundles through one dialog class, driven by a table with a row for each. At program
 * start every row is registered as an offer, as a popup and as a trial. The popup's opener passes
 * on the role, and InitUI then finds its row again by the name of the dialog.
 */
#include "game/shop/offers/DxCompPay.h"

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

COMPONENT(DxCompPay, BaseDialog, ClickClose);

namespace {
struct Bundle {
    const char* dialog;
    int popup;
    const char *goods, *price;
    std::vector<ItemReawrdInfo> rewards;
    int trial, title;  // its form for a few days
    const char *trialKey, *picture;
};
}
// The functions registered below keep references to these rows, so the table must last as long as
// the program and stand above s_bundles.
static const Bundle kBundles[] = {
    {"DxCompPay", 38, "statuePack", "statue_completion_package_9.99", {{ItemIds::kGems, 500}, {ItemIds::kStamina, 500}, {ItemIds::kWildcard, 2}},
     89, 4089, "activity_test_89", "shop/gems_stamina_wild"},
    {"RoleAwakePay", 36, "awakePack", "character_completion_package_6.99", {{ItemIds::kGems, 600}, {ItemIds::kLuckyChest, 3}, {ItemIds::kMagicChest, 3}},
     90, 4088, "activity_test_90", "offers/awakening"}};

static const bool s_bundles = [] {
    for (const Bundle& bundle : kBundles) {
        Purchases::AddOffer(bundle.goods, [&bundle](const std::string&) {
            // The goods come out of the dialog if it is still in the scene; a payment that arrives
            // after it has closed is handed over without it.
            if (auto dialog = Scene::Find(bundle.dialog))
                Rewards::Give(bundle.rewards, dialog->Find("view/goods")->Position());
            else
                Sold::Give(bundle.rewards);
        });
        PopupQueue::AddOpener(bundle.popup, [&bundle](const DlgInfo& info) -> Object* {
            auto dialog = DialogManager::Open<DxCompPay>(bundle.dialog);
            // InitUI needs roleId to load the figure.
            dialog->roleId = ToText(info.data);
            return &dialog->Owner();
        });
        Trial::Add({.id = bundle.trial, .key = bundle.trialKey, .title = bundle.title, .picture = bundle.picture,
                    .cards = [&bundle] { return std::vector<Trial::Card>{{bundle.rewards, bundle.price}}; }});
    }
    return true;
}();

void DxCompPay::InitUI() {
    // The result isn't checked: a further dialog that uses this class needs a row with exactly its
    // name.
    const Bundle& bundle = *std::ranges::find(kBundles, Owner().Name(), &Bundle::dialog);
    At<Figure>("view/role").SetData(CommonUtils::LoadRoleSpineAni(roleId));
    Rewards::Show(Owner().Find("view/goods"), bundle.rewards, 0.35f);
    // ClickClose leaves by way of "view/sure", which has a buy button of its own, so both get the
    // same price and goods.
    for (const char* button : {"view/buyBtn", "view/sure/buyBtn"})
        At<PayButton>(button).Sell(bundle.price, bundle.goods, [this] {
            Sounds::Play("gift_open");
            CloseAction();
        });
}
