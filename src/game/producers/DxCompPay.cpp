/*
 * Registers a bundle for sale and the popup that offers it, both while the program's statics are
 * built. A popup entry's data becomes the roleId whose figure is shown beside the buy button.
 */
#include "game/producers/DxCompPay.h"

#include "engine/core/Strings.h"
#include "engine/core/Scene.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/net/Purchases.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

COMPONENT(DxCompPay, BaseDialog, ClickClose, ClickStay);

constexpr int kPopup = 38;

// Built at first use, so the order in which statics are set up doesn't matter.
static const std::vector<ItemReawrdInfo>& Bundle() {
    static const std::vector<ItemReawrdInfo> bundle{{2075, 500}, {2078, 500}, {2110, 2}};
    return bundle;
}

// The grant hangs on the goods' name, not on the dialog, so it needs no open dialog. The button's
// callback below only shows the gain and closes.
static const bool s_goods = Purchases::AddGoods("statuePack", [](const std::string&) { Rewards::Grant(Bundle()); });

static const bool s_popup = PopupQueue::AddOpener(kPopup, [](const DlgInfo& info) -> Object* {
    auto* dialog = DialogManager::Open<DxCompPay>("DxCompPay");
    if (!dialog)
        return nullptr;
    dialog->roleId = ToText(info.data);
    return &dialog->Owner();
});

void DxCompPay::InitUI() {
    At<Figure>("view/role").SetData(roleId);
    At<PayButton>("view/buyBtn").Sell("statue_completion_package_9.99", "statuePack", [this] {
        Sounds::Play("gift_open");
        Rewards::Fly(Bundle(), Owner().Position());
        CloseAction();
    });
}

void DxCompPay::ClickClose() { Owner().Find("view/sure")->SetActive(true); }

void DxCompPay::ClickStay() { Owner().Find("view/sure")->SetActive(false); }
