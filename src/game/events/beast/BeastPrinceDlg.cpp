#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/calendar/TrackDlg.h"
#include "game/calendar/TrailReward.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/beast/CastleMap.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/GuideBase.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }
static std::string IconOf(int itemId) { return GameModelManager::Instance().IconOf(ToText(itemId)); }

static const bool s_opener = DialogManager::Add("OpenBeastPrinceDlg", {
    .layout = "BeastPrinceDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Shows what lights are for. Some of its steps end with a tap anywhere.
class BeastMask : public GuideBase {
public:
    void OnHide() override { Owner().Destroy(); }
    void ClickMask() {
        Owner().Destroy();
        if (m_next)
            m_next();
    }
    // Takes every tap, and goes on with the first.
    void AnyTap(std::function<void()> next = {}) {
        Owner().Find("anywhere")->SetActive(true);
        m_next = std::move(next);
    }

private:
    std::function<void()> m_next;
};
}
COMPONENT(BeastMask, GuideBase, ClickMask);

static BeastMask* ShowMask(Object& parent, Object& target, int text, int away = 20) {
    Object* mask = Layouts::Create("beastMask", &parent);
    constexpr float kHigh = 120, kInTheMiddle = -20;
    Object* said = mask->Find("said");
    said->SetActive(text != 0);
    if (mask->ToLocal(target.Position()).y > kHigh)
        said->SetLocalPosition({0, kInTheMiddle});
    mask->Find("said/text")->Get<Label>()->SetText(CommonUtils::SetLanguageText(text));
    mask->Get<GuideBase>()->Guid(&target, GuideBase::Rounded);
    mask->Get<GuideBase>()->ShowArrowUI(&target, GuideBase::kBelow, away);
    return mask->Get<BeastMask>();
}

// The light itself, as long as it lies on the map. Whoever can't find it isn't kept for ever.
static Object* ShowLight() {
    constexpr int kTapIt = 97900, kPastIt = 56;
    constexpr float kLongEnough = 8;
    auto* board = ItemCreateManager::Instance();
    Object* light = board ? board->GetItemByItemId(BeastPrinceEvent::kLamp) : nullptr;
    if (!light)
        return nullptr;
    Object* spot = light->Find("spot") ? light->Find("spot") : Object::Create("spot", light);
    spot->SetSize({1.1f, 1.1f});
    spot->SetLocalPosition({0, 0.2f});
    BeastMask* mask = ShowMask(*Scene::Find("Canvas"), *spot, kTapIt, kPastIt);
    After(&mask->Owner(), kLongEnough, [mask] { mask->AnyTap(); });
    return &mask->Owner();
}

static Object* ShowButton() {
    constexpr int kALight = 99900;
    Object* button = Scene::Find("PrefabmainPanel/activitynode/beastpricebtn");
    return button ? &ShowMask(*Scene::Find("Canvas"), *button, kALight)->Owner() : nullptr;
}

static const bool s_popups = [] {
    PopupQueue::AddOpener(4003, [](const DlgInfo&) { return DialogManager::Open("BestPrinceComplete", "role_jihuo"); });
    return PopupQueue::AddOpener(4002, [](const DlgInfo&) -> Object* {
        auto step = BeastPrinceEvent::Guide();
        return step == BeastPrinceEvent::LightFound ? ShowLight() : step == BeastPrinceEvent::LightTaken ? ShowButton() : nullptr;
    });
}();

namespace {
// Gifts for points, the prince's wish, and the way through his castle
class BeastPrinceDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickFindBtn();
    void ClickChangeBtn();
    void ClickCandleItem();
    void ClickHelpBtn() { DialogManager::Open("BeastPrinceDescDlg"); }
    void PanelInit() override;

protected:
    void Refresh() override;

private:
    Task ShowNews();
    void ShowFirstRoom();
    void ShowReward(TrailReward& reward);
    Task ShowGoal();

    Ref<CastleMap> m_castle = Child("view/castle");
    Ref<Object> m_mask;
};

// The spell is broken: how he has changed, from the first day to the last
class BeastPrinceComplete : public BaseDialog {
public:
    void InitUI() override { RePlayAction(); }
    void RePlayAction() { Start(PlayAction()); }

private:
    Task PlayAction();
};

// The prince on the map, with his wish in a bubble. What he is given flies to him, and he throws something back.
class BeastNpc : public Component {
public:
    void OnCreate() override;
    void OnFirstFrame() override;
    void UpdateItem();
    void ClickTips() { Castle().Open(); }

private:
    void StandAbout();
    Task Swap(std::string given, Vec3 from, Ref<Object> gift);

    Ref<Figure> m_role = Child("role");
    TaskRef m_swap;
};
}
COMPONENT(BeastPrinceDlg, TrackDlg, ClickFindBtn, ClickChangeBtn, ClickCandleItem, ClickHelpBtn);
COMPONENT(BeastPrinceComplete, BaseDialog, RePlayAction);
COMPONENT(BeastNpc, Component, ClickTips);

void BeastPrinceDlg::InitUI() {
    if (!Castle().HasRun())
        return CloseAction();
    if (Object* mask = Scene::Find("Canvas/beastMask"))
        mask->Destroy();
    m_castle->Show();
    m_castle->opened.Listen(this, [this](TrailReward& reward) { ShowReward(reward); });
    At<Object>("view/state/tickets/yun").SetActive(!Castle().run->yunIsopen);
    TrackDlg::InitUI();
}

void BeastPrinceDlg::PanelInit() {
    if (Castle().HasRun())
        Start(ShowNews());
}

// The first light of a run blows away the cloud over their counter, and the first of all shows what lights are for.
Task BeastPrinceDlg::ShowNews() {
    constexpr int kKeptHere = 23551;
    if (Castle().run->exchangIsOpen && Castle().IsNew(&BeastPrinceData::yunIsopen)) {
        Object& cloud = At<Object>("view/state/tickets/yun");
        Sounds::Play("map_unlock");
        ScaleTo(&cloud, 1.7f, 0.7f);
        FadeTo(&cloud, 0, 0.7f);
        co_await Seconds(0.8f);
    }
    if (Closing() || !Castle().HasRun())
        co_return;
    if (BeastPrinceEvent::Guide() == BeastPrinceEvent::LightTaken && Castle().CanStep() && m_castle->NextRoom()) {
        BeastMask* mask = ShowMask(Owner(), At<Object>("view/state/tickets"), kKeptHere);
        mask->AnyTap([this] { ShowFirstRoom(); });
        m_mask = &mask->Owner();
    } else if (Castle().IsOpen() && Castle().Held() > 0 && Castle().IsNew(&BeastPrinceData::firstOpen)) {
        SideButtons::PointAt(&At<Object>("view/wish/changeBtn"));
    }
}

void BeastPrinceDlg::ShowFirstRoom() {
    constexpr int kOneRoom = 99901;
    if (Object* room = m_castle->NextRoom(); room && Castle().CanStep())
        m_mask = &ShowMask(Owner(), *room, kOneRoom)->Owner();
}

void BeastPrinceDlg::ShowReward(TrailReward& reward) {
    constexpr float kIsThere = 0.6f;
    if (BeastPrinceEvent::Guide() == BeastPrinceEvent::LightTaken)
        After(&reward.Owner(), kIsThere, [&reward] {
            if (Object* button = reward.Owner().Find("view/btns/linqubtn"); button && button->Shown() && !reward.Closing())
                ShowMask(reward.Owner(), *button, 0);
        });
}

// Then the player sees what all of it is for, until they tap anywhere.
Task BeastPrinceDlg::ShowGoal() {
    constexpr int kLightThemAll = 23552;
    co_await Seconds(0.8f);
    Object* goal = m_castle->ShowGoal();
    co_await Seconds(0.7f);
    if (Closing())
        co_return;
    BeastMask* mask = ShowMask(Owner(), *goal, kLightThemAll);
    mask->AnyTap();
    m_mask = &mask->Owner();
}

void BeastPrinceDlg::Refresh() {
    bool seen = Castle().HasRun() && !Castle().run->rewardIds.empty();
    if (seen && BeastPrinceEvent::Guide() == BeastPrinceEvent::LightTaken) {
        BeastPrinceEvent::SetGuide(BeastPrinceEvent::RoomSeen);
        Start(ShowGoal());
    }
    if (m_mask && (seen || !Castle().CanStep()))
        m_mask->Destroy();
    if (!Castle().HasRun())
        return;
    TrackDlg::Refresh();
    const BeastPrinceData& run = *Castle().run;
    TextAt("view/state/tickets/num")->SetText("x" + ToText(run.candlenum));
    At<Image>("view/wish/need").SetPicture(IconOf(run.taskNeeedId));
    At<Image>("view/wish/reward").SetPicture(IconOf(run.taskExchangeId));
    TextAt("view/wish/num")->SetText(ToText(Castle().Held()) + "/1");
    At<Button>("view/wish/changeBtn").SetInteractive(Castle().IsOpen() && Castle().Held() > 0);
    m_castle->Refresh();
}

void BeastPrinceDlg::ClickFindBtn() {
    if (Castle().IsOpen())
        Castle().FindSource();
    CloseAction();
}

// Everybody sees the swap on the map.
void BeastPrinceDlg::ClickChangeBtn() {
    if (Closing() || !Castle().Swap())
        return;
    Sounds::Play("get_duihuanhuobi");
    CloseAction();
}

// Who has no lights is led to where they come from.
void BeastPrinceDlg::ClickCandleItem() {
    if (Castle().HasRun() && Castle().Tickets() == 0)
        ClickFindBtn();
}

Task BeastPrinceComplete::PlayAction() {
    constexpr int kFirst = 10131, kPrince = 10139;
    auto& stage = At<Image>("view/stage");
    At<Object>("view/desc").SetActive(false);
    At<Object>("view/replayBtn").SetActive(false);
    for (int item = kFirst; item <= kPrince; ++item) {
        stage.SetPicture(IconOf(item));
        stage.Owner().SetLocalScale(0);
        ScaleTo(&stage.Owner(), item == kPrince ? 1.4f : 1, 0.2f).SetEase(Ease::OutBack);
        At<Object>("view/desc").SetActive(item == kPrince);
        co_await Seconds(1);
    }
    At<Object>("view/replayBtn").SetActive(true);
}

void BeastNpc::OnCreate() {
    GiftTrack::changed.Add(0, this, [this] { UpdateItem(); });
    BeastPrinceEvent::swapped.Add(0, this, [this](const std::string& given, Vec3 from, Object* gift) {
        m_swap = Start(Swap(given, from, gift));
    });
}

void BeastNpc::OnFirstFrame() {
    m_role->OnClipEnd(this, [this](const std::string&) { StandAbout(); });
    StandAbout();
    UpdateItem();
}

void BeastNpc::StandAbout() { m_role->Play(0, Random::Range(0, 100) < 30 ? "stand1" : "stand2", false); }

void BeastNpc::UpdateItem() {
    if (!Castle().IsOpen())
        return;
    int held = Castle().Held();
    Owner().Find("tips/icon")->Get<Image>()->SetPicture(IconOf(Castle().run->taskNeeedId));
    Owner().Find("tips/num")->Get<Text>()->SetText(ToText(held) + "/1");
    Owner().Find("tips/gou")->SetActive(held > 0);
}

// The gift lies on the map already, and comes to light when he has thrown it, or at the latest after a while.
Task BeastNpc::Swap(std::string given, Vec3 from, Ref<Object> gift) {
    constexpr float kDialogLeaves = 0.4f, kFlight = 0.9f, kHeight = 1.6f;
    auto show = [gift] {
        if (gift)
            gift->SetAlpha(1);
    };
    if (gift) {
        gift->SetAlpha(0);
        After(gift, 2 * (kDialogLeaves + kFlight), show);
    }
    Object* tips = Owner().Find("tips");
    tips->SetActive(false);
    co_await Seconds(kDialogLeaves);
    Vec3 hands = Owner().Position() + Vec3(0, 0.6f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position());
    Object* piece = FlyingReward::Create(given, 0, &Owner(), from);
    Vec3 bend = CommonUtils::CalcControlPosUp(from, hands, kHeight, {0, 1});
    PathTo(piece, BezierUtils::GetBeizerPointList(from, bend, hands, 12), kFlight, false)
        .SetEase(Ease::InOutSine)
        .OnEnd([piece] { piece->Destroy(); });
    co_await Seconds(kFlight);
    m_role->Play(0, "stand-2", false);
    PunchScale(&m_role->Owner(), 0.2f, 0.3f);
    Sounds::Play("gift_open");
    show();
    if (gift) {
        Vec3 place = gift->Position();
        gift->SetPosition(hands);
        gift->Get<BaseItem>()->FlyToEndPos(place);
    }
    co_await Seconds(0.5f);
    tips->SetActive(true);
    UpdateItem();
}
