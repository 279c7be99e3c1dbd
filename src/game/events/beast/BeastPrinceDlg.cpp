/*
 * Shows the prince's page and his wish on the map. InitUI sets up the cloud, the host and the
 * trail, PanelInit collects reached gifts and then plays what is new, and Refresh draws the wish,
 * the lamps and the goal from the run. The buttons hand over to the event, which swaps, or leads
 * to what is wanted.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/calendar/TrailReward.h"
#include "game/calendar/TrailRoad.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/UITipsManager.h"

static BeastPrinceEvent& Castle() { return BeastPrinceEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenBeastPrinceDlg", {
    .layout = "BeastPrinceDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// The event queues this number when the prince is complete, so it has to be the same as
// kPrincePopup there.
static const bool s_popups = [] {
    return PopupQueue::AddOpener(4003, [](const DlgInfo&) { return DialogManager::Open("BestPrinceComplete", "role_jihuo"); });
}();

namespace {
// His garden: gifts for points, his wish, and the lamps on the way to the castle
class BeastPrinceDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickChangeBtn();
    void ClickCandleItem();
    void ClickGoal();
    void PanelInit() override;

protected:
    void Refresh() override;

private:
    void ShowWay();
    Task ShowNews();

    Ref<TrailRoad> m_trail = Child("view/road/trail");
};

// The prince on the map, with his wish in a bubble
class BeastNpc : public EventFigure {
protected:
    void Refresh() override { ShowWish(ToText(Castle().run->taskNeeedId), Castle().Held()); }
    // After a swap the bubble is drawn again, and then the event checks whether what lies on the
    // map already fulfils the present wish.
    void Swapped() override {
        Refresh();
        if (Castle().IsOpen())
            Castle().UpdateTaskComplete();
    }
};
}
COMPONENT(BeastPrinceDlg, TrackDlg, ClickChangeBtn, ClickCandleItem, ClickGoal);
COMPONENT(BeastNpc, EventFigure);

void BeastPrinceDlg::InitUI() {
    // Without a run there is nothing to draw, and the trail and the base page aren't set up. The
    // methods below ask again, since they read the run too.
    if (!Castle().HasRun())
        return CloseAction();
    At<Object>("view/yun").SetActive(!Castle().run->yunIsopen);
    // The host has something to say when there are tickets to use or the whole trail is lit.
    At<Host>("view/path/host").hasNothing = Castle().Tickets() == 0 && !Castle().IsTrailDone();
    m_trail->Show(Castle());
    TrackDlg::InitUI();
}

// Whoever visits him is given what they have reached.
void BeastPrinceDlg::PanelInit() {
    if (!Castle().HasRun())
        return;
    ClickGetReward();
    Start(ShowNews());
}

// The first light of a run blows away the cloud over their counter.
Task BeastPrinceDlg::ShowNews() {
    // IsNew sets and saves the flag as it is asked, so it stands last: asked before a light was
    // made, it would use up the cloud's only show.
    if (Castle().run->exchangIsOpen && Castle().IsNew(&BeastPrinceData::yunIsopen)) {
        Object& cloud = At<Object>("view/yun");
        Sounds::Play("map_unlock");
        ScaleTo(&cloud, 1.7f, 0.7f);
        FadeTo(&cloud, 0, 0.7f);
        // A little longer than the 0.7 seconds of both tweens, so the cloud has gone before an
        // arrow appears.
        co_await Seconds(0.8f);
    }
    // During the wait the page may have begun to close or the run may have ended, so both are
    // checked again before the run is read.
    if (Closing() || !Castle().HasRun())
        co_return;
    // The swap is pointed out when no step can be taken, so that it doesn't compete with the
    // lamps. IsNew is last again, to keep the hint for a moment when it fits.
    if (!Castle().CanStep() && Castle().IsOpen() && Castle().Held() > 0 && Castle().IsNew(&BeastPrinceData::firstOpen))
        PointAtButton(&At<Object>("view/wish/changeBtn"));
}

void BeastPrinceDlg::Refresh() {
    if (!Castle().HasRun())
        return;
    TrackDlg::Refresh();
    const BeastPrinceData& run = *Castle().run;
    for (const auto& [part, item] : {std::pair("need", run.taskNeeedId), {"reward", run.taskExchangeId}}) {
        const std::string place = std::string("view/wish/") + part;
        At<RewardCell>(place).Show({item, 1});
        At<Object>(place + "/num").SetActive(false);
        // The label's path is joined without a slash: for "need" it is view/wish/needname, beside
        // the cell and not inside it. An item without a row leaves the label as it was.
        if (auto info = ItemRows::GetItemInfoById(ToText(item)))
            At<Label>(place + "name").SetText(Texts::Of(ToInt(info->itemName)));
    }
    // The amount held isn't capped, so with three on the map this reads 3/1.
    At<Label>("view/wish/num").SetText(ToText(Castle().Held()) + "/1");
    At<Button>("view/wish/changeBtn").SetInteractive(Castle().IsOpen());
    if (auto act = At<Object>("view/wish/changeBtn").GetDown<Label>())  // none while it ends
        act->SetText(Texts::Of(Castle().Held() > 0 ? Texts::trade : Texts::find));
    m_trail->Refresh();
    ShowWay();
}

void BeastPrinceDlg::ShowWay() {
    constexpr int kLight = 97324;
    const bool done = Castle().IsTrailDone();
    auto steps = Castle().Steps();
    // Counts the steps already taken: 4 of 12 read as 4/12 at the gate.
    auto lit = std::ranges::count_if(steps, [](const auto& step) { return Castle().IsTaken(*step); });
    At<Label>("view/gate/lit/count").SetText(ToText(int(lit)) + "/" + ToText(int(steps.size())));
    At<Image>("view/gate/goal/icon").SetPicture(Castle().GoalPicture());
    At<Object>("view/gate/goal/check").SetActive(done);
    At<Object>("view/act").SetActive(Castle().IsOpen());
    if (done)  // roses still count
        At<ActButton>("view/act").Show(Texts::find, "beast/rose", 0);
    else
        At<ActButton>("view/act").Show(Castle().CanStep() ? kLight : Texts::find, ItemRows::IconOf(BeastPrinceEvent::kLamp), Castle().Tickets());
}

// Everybody sees the swap on the map, or what leads to the wished thing.
void BeastPrinceDlg::ClickChangeBtn() {
    if (Closing() || !Castle().IsOpen())
        return;
    // Swap says no when it finds nothing to give; the same button then leads to the wished thing.
    if (Castle().Swap())
        Sounds::Play("get_duihuanhuobi");
    else
        Castle().FindWished();
    CloseAction();
}

// Who has no lights is led to more.
void BeastPrinceDlg::ClickCandleItem() {
    if (Closing() || !Castle().IsOpen())
        return;
    // Returns before CloseAction, unlike the way below that sends the player to the map.
    if (Castle().CanStep())
        return void(TrailReward::Open(Castle()));
    Castle().Find();
    CloseAction();
}

void BeastPrinceDlg::ClickGoal() {
    constexpr int kLightAll = 23552;
    // The frame's number belongs to avatar frames and not to items, so it has no item page and
    // gets a short tip instead.
    if (Castle().run->finalyRewardId == BeastPrinceEvent::kFrame)
        UITipsManager::ShowTextTips(Texts::Of(kLightAll), 3);
    else
        ClickDescPage(ItemRows::GetItemInfoById(ToText(Castle().run->finalyRewardId)), &At<Object>("view/gate/goal"));
}
