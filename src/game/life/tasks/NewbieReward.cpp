/*
 * Brings out a fixed gift beside its chest and, on the click, asks the model whether it may still
 * be handed over before granting it.
 */
#include "game/life/tasks/NewbieReward.h"

#include "engine/anim/Tween.h"
#include "game/core/ItemIds.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

COMPONENT(NewbieReward, BaseDialog, ClickEvent);

static const std::vector<ItemReawrdInfo> kGift{{ItemIds::kStamina, 200}, {ItemIds::kCoins, 100}, {ItemIds::kGems, 20},
                                               {ItemIds::kMagicChest, 2}, {ItemIds::kMonumentChest, 1}};

void NewbieReward::PanelInit() {
    auto chest = Owner().Find("view/lihe");
    Spin(Owner().Find("view/rays"), 24);
    PunchScale(chest, 0.3f, 0.5f);
    Owner().Find("view/rewards")->SetActive(true);
    Rewards::Show(Owner().Find("view/rewards"), kGift, 0.65f);
    After(&Owner(), 1.5f, [this] { Owner().Find("view/okBtn")->SetActive(true); });
}

void NewbieReward::ClickEvent() {
    // SetTaskCom marks the gift as taken before anything is granted, so a second click gets false
    // and merely closes the dialog.
    if (NewbieTaskModel::Instance().SetTaskCom()) {
        Rewards::Grant(kGift);
        Rewards::Fly(kGift, Owner().Find("view/rewards")->Position());
        SideButtons::Update();
    }
    CloseAction();
}
