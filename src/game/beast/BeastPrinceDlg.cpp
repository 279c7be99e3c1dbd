/*
 * Shows the prince's event: the dialog with gifts, wish and castle, the closing show of his
 * change, and his figure on the map. What is shown comes from the one BeastPrinceEvent behind
 * Castle(); clicks are passed on to it, and Refresh and UpdateItem draw its state anew. Its run
 * may be missing, so it is checked before being read. Dialogs and popups are registered while
 * statics are initialised, and a mask leads new players from the button on the main screen to the
 * first room and then to the goal.
 */
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/beast/BeastPrinceEvent.h"
#include "game/beast/CastleMap.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/events/TrackDlg.h"
#include "game/ui/GuideBase.h"
#include "game/ui/PopupQueue.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }
static std::string IconOf(int itemId) { return GameModelManager::Instance().IconOf(ToText(itemId)); }

static const bool s_opener = DialogManager::Add("OpenBeastPrinceDlg", {
    .layout = "BeastPrinceDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Shows what lights are for. The last one of its steps ends with a tap anywhere.
class BeastMask : public GuideBase {
public:
    void ClickMask() { Owner().Destroy(); }
};
}
COMPONENT(BeastMask, GuideBase, ClickMask);

// Hands the mask back so that the caller can remove it. Its layout name is also the name under
// which InitUI looks for it on the canvas.
static Object* ShowMask(Object& parent, Object& target, int text) {
    Object* mask = Layouts::Create("beastMask", &parent);
    mask->Find("said/text")->Get<Label>()->SetText(CommonUtils::SetLanguageText(text));
    mask->Get<GuideBase>()->Guid(&target, GuideBase::Rounded);
    mask->Get<GuideBase>()->ShowArrowUI(&target, GuideBase::kBelow);
    return mask;
}

static const bool s_popups = [] {
    PopupQueue::AddOpener(4001, [](const DlgInfo&) { return DialogManager::Open("BeastPrinceDescDlg"); });
    PopupQueue::AddOpener(4003, [](const DlgInfo&) { return DialogManager::Open("BestPrinceComplete", "role_jihuo"); });
    // Without the main screen's button there is nothing to point at, and null tells the queue that
    // nothing was opened.
    return PopupQueue::AddOpener(4002, [](const DlgInfo&) -> Object* {
        constexpr int kALight = 99900;
        Object* button = Scene::Find("PrefabmainPanel/activitynode/beastpricebtn");
        return button ? ShowMask(*Scene::Find("Canvas"), *button, kALight) : nullptr;
    });
}();

namespace {
// Gifts for points, the prince's wish, and the way through his castle
class BeastPrinceDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickFindBtn();
    void ClickChangeBtn();
    void ClickHelpBtn() { DialogManager::Open("BeastPrinceDescDlg"); }
    void PanelInit() override;

protected:
    void Refresh() override;

private:
    Task ShowGoal();

    Ref<CastleMap> m_castle = Child("view/castle");
    // Either of the dialog's two lessons, the first room or later the goal.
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

// The prince on the map, with his wish in a bubble
class BeastNpc : public Component {
public:
    void OnCreate() override {
        // Tells of changes from now on; the first picture comes from OnFirstFrame.
        GiftTrack::changed.Add(0, this, [this] { UpdateItem(); });
    }
    void OnFirstFrame() override { UpdateItem(); }
    void UpdateItem();
    void ClickTips() { Castle().Open(); }
};
}
COMPONENT(BeastPrinceDlg, TrackDlg, ClickFindBtn, ClickChangeBtn, ClickHelpBtn);
COMPONENT(BeastPrinceComplete, BaseDialog, RePlayAction);
COMPONENT(BeastNpc, Component, ClickTips);

void BeastPrinceDlg::InitUI() {
    // Leaves before the castle and the base class are set up, as there is no run to show.
    if (!Castle().HasRun())
        return CloseAction();
    // The mask from popup 4002 hangs on the canvas and pointed at the way here, so it has done its
    // work. The dialog's own masks hang on the dialog and aren't meant.
    if (Object* mask = Scene::Find("Canvas/beastMask"))
        mask->Destroy();
    m_castle->Show();
    TrackDlg::InitUI();
}

// The first light of all leads to a room.
void BeastPrinceDlg::PanelInit() {
    constexpr int kOneRoom = 99901;
    Object* room = m_castle->NextRoom();
    // Needs a light to spend and a room to spend it on; otherwise the mask would ask for a tap
    // that can't be made.
    if (BeastPrinceEvent::ShowsFirstRoom() && Castle().CanStep() && room)
        m_mask = ShowMask(Owner(), *room, kOneRoom);
}

// Then the player sees what all of it is for, until they tap anywhere.
Task BeastPrinceDlg::ShowGoal() {
    constexpr int kLightThemAll = 23552;
    co_await Seconds(0.8f);
    Object* goal = m_castle->ShowGoal();
    co_await Seconds(0.7f);
    // The dialog may have been closed during the waits, and a mask on a closing dialog would be of
    // no use.
    if (Closing())
        co_return;
    m_mask = ShowMask(Owner(), *goal, kLightThemAll);
    m_mask->Find("anywhere")->SetActive(true);
}

void BeastPrinceDlg::Refresh() {
    // A first reward in this run means that the first room has been opened.
    bool seen = Castle().HasRun() && !Castle().run->rewardIds.empty();
    if (seen && BeastPrinceEvent::ShowsFirstRoom()) {
        // Noted before the task starts, as that runs on for over a second and another Refresh may
        // come meanwhile.
        BeastPrinceEvent::FirstRoomSeen();
        Start(ShowGoal());
    }
    // Stands before the check for a run, so that a mask also goes when the run has ended. Since
    // seen stays true, a further Refresh takes away the goal's mask as well.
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
    // The wish is for one piece, so holding 1 of 1 is enough; the event must still be open too.
    At<Button>("view/wish/changeBtn").SetInteractive(Castle().IsOpen() && Castle().Held() > 0);
    m_castle->Refresh();
}

void BeastPrinceDlg::ClickFindBtn() {
    // The dialog closes in either case; the search for a source is started only while the event is
    // open.
    if (Castle().IsOpen())
        Castle().FindSource();
    CloseAction();
}

void BeastPrinceDlg::ClickChangeBtn() {
    // A tap while the dialog is closing swaps nothing, and the sound is kept for a swap that
    // worked.
    if (!Closing() && Castle().Swap())
        Sounds::Play("get_duihuanhuobi");
}

Task BeastPrinceComplete::PlayAction() {
    constexpr int kFirst = 10131, kPrince = 10139;
    auto& stage = At<Image>("view/stage");
    At<Object>("view/desc").SetActive(false);
    // Hidden until the end, so that a second show can't be started over a running one.
    At<Object>("view/replayBtn").SetActive(false);
    // Nine pictures, 10131 to 10139, a second each. Every one grows from nothing within 0.2
    // seconds; the last grows to 1.4 instead of 1 and brings the description with it.
    for (int item = kFirst; item <= kPrince; ++item) {
        stage.SetPicture(IconOf(item));
        stage.Owner().SetLocalScale(0);
        ScaleTo(&stage.Owner(), item == kPrince ? 1.4f : 1, 0.2f).SetEase(Ease::OutBack);
        At<Object>("view/desc").SetActive(item == kPrince);
        co_await Seconds(1);
    }
    At<Object>("view/replayBtn").SetActive(true);
}

void BeastNpc::UpdateItem() {
    // Keeps the last picture when the event isn't open, and doesn't touch the run then.
    if (!Castle().IsOpen())
        return;
    Owner().Find("tips/icon")->Get<Image>()->SetPicture(IconOf(Castle().run->taskNeeedId));
    // The tick follows the same count that allows the swap in the dialog.
    Owner().Find("tips/gou")->SetActive(Castle().Held() > 0);
}
