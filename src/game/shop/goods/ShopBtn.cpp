#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/shop/goods/DialogShop.h"
#include "game/shop/goods/ShopModel.h"
#include "game/ui/SideButtons.h"

namespace {
// Leads to the shop; its red point tells that something there costs nothing, and a bolt that some goods bring stamina today.
class ShopBtn : public Component {
public:
    void OnCreate() override {
        Hooks::eachSecond.Add(this, [this] { UpdateView(); });
    }
    void UpdateView() {
        Owner().Find("redPoint")->SetActive(bool(ShopModel::Instance().GetFreeInfo()));
        Owner().Find("tili")->SetActive(GameData::Instance().isOpenExtraTili);
    }
    void ClickShop() { DialogManager::Call("OpenShopDialg", int(DialogShop::Materials)); }
};
}
COMPONENT(ShopBtn, Component, UpdateView, ClickShop);

static const bool s_button = SideButtons::Add({"gongnengList2", 2, "shangdian", [] {
    return GameData::Instance().playInfo->FunIsOpen(PlayInfo::Shop);
}});
