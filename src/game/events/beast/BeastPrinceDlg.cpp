#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/beast/CastleMap.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }
static std::string IconOf(int itemId) { return GameModelManager::Instance().IconOf(ToText(itemId)); }

static const bool s_opener = DialogManager::Add("OpenBeastPrinceDlg", {
    .layout = "BeastPrinceDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

static const bool s_popups = [] {
    return PopupQueue::AddOpener(4003, [](const DlgInfo&) { return DialogManager::Open("BestPrinceComplete", "role_jihuo"); });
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

    Ref<CastleMap> m_castle = Child("view/castle");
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
    m_castle->Show();
    At<Object>("view/state/tickets/yun").SetActive(!Castle().run->yunIsopen);
    TrackDlg::InitUI();
}

void BeastPrinceDlg::PanelInit() {
    if (Castle().HasRun())
        Start(ShowNews());
}

// The first light of a run blows away the cloud over their counter.
Task BeastPrinceDlg::ShowNews() {
    if (Castle().run->exchangIsOpen && Castle().IsNew(&BeastPrinceData::yunIsopen)) {
        Object& cloud = At<Object>("view/state/tickets/yun");
        Sounds::Play("map_unlock");
        ScaleTo(&cloud, 1.7f, 0.7f);
        FadeTo(&cloud, 0, 0.7f);
        co_await Seconds(0.8f);
    }
    if (Closing() || !Castle().HasRun())
        co_return;
    if (!Castle().CanStep() && Castle().IsOpen() && Castle().Held() > 0 && Castle().IsNew(&BeastPrinceData::firstOpen))
        SideButtons::PointAt(&At<Object>("view/wish/changeBtn"));
}

void BeastPrinceDlg::Refresh() {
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
