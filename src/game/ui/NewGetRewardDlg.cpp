#include "game/ui/NewGetRewardDlg.h"

#include <algorithm>
#include <array>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/ui/ChestFace.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/RewardCell.h"

COMPONENT(NewGetRewardDlg, BaseDialog, ClickCloseEvent);

// Takes the rewards, or a pair of these and what happens when it has closed.
static const bool s_opener = DialogManager::Add("OpenNewRewardDialog", {
    .layout = "NewGetRewardDlg", .sound = "gift_open", .pass = [](Object& dialog, const Value& data) {
        using RewardList = std::vector<ItemReawrdInfo>;
        using WithCallback = std::pair<RewardList, std::function<void()>>;
        auto [rewards, closed] = data.Is<RewardList>() ? WithCallback(data.To<RewardList>(), {}) : data.To<WithCallback>();
        dialog.Get<NewGetRewardDlg>()->InitRewardPanel(rewards, closed);
    }});

constexpr float kFar = 1300, kFlight = 0.6f;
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
    Object& cells = At<Object>("view/train/rewards");
    Rewards::Show(&cells, _itemRewardInfos, kFlight / 2);
    Hang(cells);
}

// All swings find room below the banner, and each has its own beat.
void NewGetRewardDlg::Hang(Object& cells) const {
    constexpr float kBanner = 178, kRopes = 145, kSwings = 4.3f, kLines = 1.9f;
    const size_t count = _itemRewardInfos.size(), lines = (count + kInLine - 1) / kInLine;
    const float scale = std::min({1.f, kSwings / float(std::min(count, kInLine)), lines > 1 ? kLines / float(lines) : 1.f});
    cells.SetLocalScale(scale);
    cells.SetLocalPosition({cells.LocalPosition().x, kBanner - kRopes * scale});
    for (int i = 0; i < cells.ChildCount(); ++i) {
        constexpr float kTurn = 2.2f, kBeat = 1.5f, kLower[]{0, 34, 14};
        Object* swing = cells.ChildAt(i);
        if (const std::string item = ToText(swing->Get<RewardCell>()->Reward().itemId); ChestFace::IsChest(item))
            ChestFace::ShowAsleep(*swing->Find("icon"), item);
        for (Object* part : lines == 1 ? swing->Children() : std::vector<Object*>())
            part->SetLocalPosition(part->LocalPosition() - Vec3(0, kLower[i % 3]));
        RotateTo(swing, i % 2 ? kTurn : -kTurn, kBeat + 0.2f * float(i % 3)).Sway();
    }
}

// Somebody sleepy has climbed into the basket, another one each time.
static std::string Guest() {
    constexpr int kGuests = 3;
    static int times = 0;
    return "rewards/guest" + ToText(times++ % kGuests);
}

// The banner and its plane are seen whole, also on a narrow screen.
void NewGetRewardDlg::ScaleView() {
    constexpr float kWide = 1260;
    viewScale = std::min(1.f, Owner().Size().x / kWide);
    m_baseView->SetLocalScale(viewScale);
}

void NewGetRewardDlg::OnResize() {
    ScaleView();
    auto plane = Owner().Find("uipanelship");
    if (!plane)
        return;
    Tweens::Kill(plane);  // it may still be on its way in
    plane->SetLocalScale(At<Object>("view/feiji").LocalScale() * viewScale);
}

// What is seen in the basket of a plane
static std::array<Object*, 3> Aboard(const Object& plane) {
    return {plane.Find("view/front"), plane.Find("view/back"), plane.Find("view/count")};
}

// Items come by plane, and its basket is empty until they hop into it.
void NewGetRewardDlg::CallPlane(const Rec<FeiJiInfo>& delivery) {
    Ship& ship = CreateUiShip("uipanelship");
    ship.cargo = delivery;
    for (const ItemReawrdInfo& reward : _itemRewardInfos)
        ship.plane->Send("Carry", reward);
    ship.plane->Send("UpdateFeiJiInfo", delivery);
    for (Object* part : Aboard(*ship.plane))
        part->SetLocalScale(0);
    Tweens::Kill(ship.plane);
    ship.plane->SetLocalScale(At<Object>("view/feiji").LocalScale() * viewScale);
    Object* stowaway = Object::Create("guest", ship.plane->Find("view"));
    stowaway->SetSize({84, 84});
    stowaway->SetLocalPosition({10, -14});
    Image& animal = stowaway->Add<Image>();
    animal.SetPicture(Guest());
    animal.touch = false;  // a tap is for the plane
    stowaway->SetFirst();
    MoveLocalX(ship.plane, ship.plane->LocalPosition().x - kFar, kFlight).From().SetEase(Ease::OutCubic);
    At<Object>("view/train/parcel").SetActive(false);
    At<Object>("view/train/pilots").SetActive(ship.plane->Find("view/propeller")->Active());  // who flies an airship sits in its basket
}

// The plane pulls all of it in, and can't be sent away before everybody has seen what it brings.
void NewGetRewardDlg::DoMoveView() {
    constexpr float kSoft = 0.2f;
    m_bgBtn->Owner().SetAlpha(0);
    FadeTo(&m_bgBtn->Owner(), 1, kSoft);
    auto train = Owner().Find("view/train");
    MoveLocalX(train, train->LocalPosition().x - kFar, kFlight).From().SetEase(Ease::OutCubic);
    At<Image>("view/train/parcel/guest").SetPicture(Guest());
    After(&Owner(), 0.8f, [this] { m_bgBtn->SetInteractive(true); });
}

// Each icon hops off its swing into the basket, while the plane is on its way already.
static void HopInto(Object& plane, const std::vector<Object*>& icons) {
    constexpr float kHop = 0.3f, kHigh = 46, kEnds = 0.3f;
    constexpr Vec3 kBasket{0, -20};
    auto view = plane.Find("view");
    for (Object* icon : icons) {
        Object* piece = icon->CopyLook(view);
        icon->SetActive(false);
        piece->SetPosition(icon->Position());
        piece->SetLocalScale(icon->WorldScale().x / view->WorldScale().x);
        const Vec3 start = piece->LocalPosition(), top = (start + kBasket) * 0.5f + Vec3(0, kHigh);
        PathTo(piece, {top, kBasket}, kHop, true, true).SetEase(Ease::InOutSine);
        ScaleTo(piece, kEnds, kHop).SetEase(Ease::InQuad);
        piece->Destroy(kHop);
    }
    for (Object* part : Aboard(plane))
        ScaleTo(part, 1, 0.2f).SetEase(Ease::OutBack).SetDelay(kHop);
}

void NewGetRewardDlg::ClickCloseEvent() {
    if (Closing())
        return;
    Sounds::Play("merge_hard_curr");
    Object& swings = At<Object>("view/train/rewards");
    std::vector<Object*> aboard;
    for (size_t i = 0; i < _itemRewardInfos.size(); ++i) {
        const auto& [itemId, count] = _itemRewardInfos[i];
        auto swing = swings.ChildAt(int(i));  // the last ones of many may not hang yet
        auto icon = swing ? swing->Find("icon") : nullptr;
        if (Rewards::IsCounted(itemId))
            FlyingReward::FlyGoldItem(ToText(itemId), (icon ? *icon : swings).Position(), count);
        else if (icon)
            aboard.push_back(icon);
    }
    Rewards::Fly({}, swings.Position());  // what else waits
    auto plane = Owner().Find("uipanelship");
    CloseAction([dress = _dressid, callBack = clickClosecallback] {
        if (dress != 0)
            DialogManager::Call("OpenGetDressComplete", dress);
        // The next one waits until the costume has been seen; this dialog is gone by then.
        if (callBack)
            After(nullptr, dress != 0 ? 1 : 0, callBack);
    });
    if (plane)
        HopInto(*plane, aboard);
}
