#include "game/ui/NewGetRewardDlg.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/sound/Sounds.h"

COMPONENT(NewGetRewardDlg, BaseDialog, ClickCloseEvent);

// Takes the rewards, or a pair of these and what happens when it has closed.
static const bool s_opener = DialogManager::Add("OpenNewRewardDialog", {
    .layout = "NewGetRewardDlg", .pass = [](Object& dialog, const Value& data) {
        using RewardList = std::vector<ItemReawrdInfo>;
        using WithCallback = std::pair<RewardList, std::function<void()>>;
        auto [rewards, closed] = data.Is<RewardList>() ? WithCallback(data.To<RewardList>(), {}) : data.To<WithCallback>();
        dialog.Get<NewGetRewardDlg>()->InitRewardPanel(rewards, closed);
    }});

constexpr size_t kInLine = 7;
constexpr int kDress = 9983;  // its count is the costume's id

void NewGetRewardDlg::InitRewardPanel(const std::vector<ItemReawrdInfo>& itemReawrdInfos,
                                      std::function<void()> closeback) {
    clickClosecallback = std::move(closeback);
    for (const ItemReawrdInfo& reward : itemReawrdInfos)
        if (reward.itemId == kDress)
            _dressid = reward.itemNum;
        else
            _itemRewardInfos.push_back(reward);
    auto delivery = std::make_shared<FeiJiInfo>();
    Rewards::Grant(_itemRewardInfos, delivery);
    if (!std::ranges::all_of(_itemRewardInfos, [](const auto& reward) { return Rewards::IsCounted(reward.itemId); }))
        CallPlane(delivery);
    Object* cells = Owner().Find("view/rewards");
    Rewards::Show(cells, _itemRewardInfos, 0.45f);
    size_t lines = (_itemRewardInfos.size() + kInLine - 1) / kInLine;
    if (lines > 1)
        cells->SetLocalScale(1.55f / float(lines));
}

// Items come by plane, and nobody misses the chest then.
void NewGetRewardDlg::CallPlane(const Rec<FeiJiInfo>& delivery) {
    Ship& ship = CreateUiShip("uipanelship");
    ship.cargo = delivery;
    for (const ItemReawrdInfo& reward : _itemRewardInfos)
        ship.plane->Send("Carry", reward);
    ship.plane->Send("UpdateFeiJiInfo", delivery);
    MoveLocalX(ship.plane, -900, 0.6f).From().SetEase(Ease::OutCubic);
    Owner().Find("view/parcel")->SetActive(false);
}

// The parcel bounces in, bursts open, and can't be sent away before everybody has seen what was in it.
void NewGetRewardDlg::DoMoveView() {
    Object *parcel = Owner().Find("view/parcel"), *rays = Owner().Find("view/rays");
    parcel->SetLocalScale(0.1f);
    ScaleTo(parcel, 1, 0.4f).SetEase(Ease::OutBack).OnEnd([this, parcel] {
        PunchScale(parcel, 0.2f, 0.4f);
        Owner().Find("view/stars")->SetActive(true);
    });
    Spin(rays, 24);
    After(&Owner(), 0.8f, [this] { m_bgBtn->SetInteractive(true); });
}

void NewGetRewardDlg::ClickCloseEvent() {
    if (Closing())
        return;
    Sounds::Play("merge_hard_curr");
    std::erase_if(_itemRewardInfos, [](const auto& reward) { return !Rewards::IsCounted(reward.itemId); });  // these have a plane
    Rewards::Fly(_itemRewardInfos, Owner().Find("view/rewards")->Position());
    CloseAction([dress = _dressid, callBack = clickClosecallback] {
        if (dress != 0)
            DialogManager::Call("OpenGetDressComplete", dress);
        // The next one waits until the costume has been seen; this dialog is gone by then.
        if (callBack)
            After(nullptr, dress != 0 ? 1 : 0, callBack);
    });
}
