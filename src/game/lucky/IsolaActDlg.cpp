/*
 * Shows the state of the lucky event in two places: a dialog with gifts, island life and the
 * trail, and a hint on the map with the tickets for the next step. Both read it from IsolaActEvent
 * whenever they redraw. The dialog itself remembers only which step came next, to notice when the
 * trail has moved. Paying for a step and handing over its gift is left to the IsolaActReward
 * dialog, which a tap on that step opens.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/RecyclingList.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/HeadModel.h"
#include "game/events/TrackDlg.h"
#include "game/lucky/IsolaActEvent.h"
#include "game/screen/QuestionDlg.h"
#include "game/ui/GetHeadPanel.h"

static IsolaActEvent& Lucky() { return IsolaActEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenIsolaActDlg", {
    .layout = "IsolaActDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// Gifts for points, what was made of island life, and the trail.
class IsolaActDlg : public TrackDlg {
public:
    void InitUI() override;
    void ClickFindBtn();
    void ClickStartBtn();
    void ClickHelpBtn() { DialogManager::Open("IsolaActShowDlg"); }

protected:
    void Refresh() override;

private:
    void ShowStep(int index, Object& cell);
    void ShowFrame();

    Ref<RecyclingList> m_trail = Child("view/trail");
    // The step that was next at the last look. InitUI sets it before anything is refreshed, so
    // that opening the dialog doesn't count as a move.
    size_t m_next = 0;
};

// Who tells of the trail, on the map, with the tickets that the next step takes
class IsolaActTips : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(0, this, [this] { UpdateItem(); });
    }
    // The hook tells only of changes, so the state at the start is drawn here.
    void OnFirstFrame() override { UpdateItem(); }
    void UpdateItem();
    void ClickTips() { Lucky().Open(); }
};
}
COMPONENT(IsolaActDlg, TrackDlg, ClickFindBtn, ClickStartBtn, ClickHelpBtn);
COMPONENT(IsolaActTips, Component, ClickTips);

void IsolaActDlg::InitUI() {
    if (!Lucky().HasRun())
        return CloseAction();
    m_next = Lucky().NextStep();
    m_trail->fill = [this](int index, Object& cell) { ShowStep(index, cell); };
    m_trail->SetCount(int(Lucky().Steps().size()));
    // Two earlier steps stay in view: with step 7 next, the list begins at 5. The cast comes
    // before the subtraction, since an unsigned 0 or 1 less 2 would wrap round to a huge number.
    m_trail->ScrollTo(std::max(0, int(m_next) - 2));
    TrackDlg::InitUI();
}

void IsolaActDlg::Refresh() {
    if (!Lucky().HasRun())
        return;
    TrackDlg::Refresh();
    const IsolaActInfo& run = *Lucky().run;
    TextAt("view/state/tickets/num")->SetText("x" + ToText(run.changeItemNum));
    Object& life = At<Object>("view/life");
    for (int i = 0; i < life.ChildCount(); ++i) {
        // The children of the layout stand for the chain in the same order. There may be fewer of
        // them than links in the chain but not more, or at() throws.
        const std::string& id = Lucky().LifeChain().at(size_t(i));
        bool made = Holds(run.isolaList, id);
        auto* icon = life.ChildAt(i)->Find("icon")->Get<Image>();
        icon->SetPicture(GameModelManager::Instance().IconOf(id));
        // What hasn't been on the map yet is drawn at 0x78 of 0xFF, a little less than half
        // opaque.
        icon->SetTint(made ? Color() : Color(0xFF, 0xFF, 0xFF, 0x78));
        life.ChildAt(i)->Find("gou")->SetActive(made);
    }
    m_trail->Refresh();
    // The exchange stores the new step and yields the old one, so this runs only when the trail
    // has moved. From 4 to 5 it scrolls to 3; after a new start it goes back to 0. The frame is
    // therefore offered when the last step is taken, and not whenever a finished trail is opened.
    if (size_t next = Lucky().NextStep(); std::exchange(m_next, next) != next) {
        m_trail->ScrollTo(std::clamp(int(next) - 2, 0, m_trail->Count() - 1), 0.5f);
        if (Lucky().IsTrailDone())
            ShowFrame();
    }
    // At most one of the two buttons shows, as one needs a finished trail and the other an
    // unfinished one. With enough tickets for the next step there is neither: the step itself is
    // to be tapped.
    At<Object>("view/btns/startbtn").SetActive(Lucky().IsOpen() && Lucky().IsTrailDone());
    At<Object>("view/btns/findbtn").SetActive(Lucky().IsOpen() && !Lucky().CanStep() && !Lucky().IsTrailDone());
}

// The player's own face stands on the step that comes next.
void IsolaActDlg::ShowStep(int index, Object& cell) {
    const IsolaActRewardInfo& step = *Lucky().Steps()[size_t(index)];
    bool taken = Holds(Lucky().run->getChangePro, step.id), next = index == int(Lucky().NextStep());
    auto* reward = cell.Find("reward")->Get<RewardCell>();
    reward->take = [] { DialogManager::Open("IsolaActReward"); };
    // The next step opens its dialog even while tickets are lacking, so that the player can see
    // what it gives. Those further on have nothing to call.
    reward->wait = next ? reward->take : std::function<void()>();
    // One cell has room for one gift, so it shows the first, which is the best where balls hide
    // them.
    reward->Show(IsolaActEvent::RewardsOf(step).at(0),
                 taken ? RewardCell::Taken : next && Lucky().CanStep() ? RewardCell::Ready : RewardCell::Waiting);
    cell.Find("ball")->SetActive(!taken && step.type != IsolaActRewardInfo::Fixed);
    cell.Find("price")->SetActive(!taken);
    cell.Find("price/num")->Get<Label>()->SetText("x" + ToText(IsolaActEvent::PriceOf(step)));
    cell.Find("me")->SetActive(next);
    cell.Find("me/head")->Get<Image>()->SetPicture("UIIcon/" + HeadModel::Instance().GetCurrentIcon());
}

// Only the first time; later the trail is its own reward.
void IsolaActDlg::ShowFrame() {
    std::string id = ToText(IsolaActEvent::kFrame);
    // The old id tells whether the frame was shown before. The new one is saved before the panel
    // opens, so it isn't offered again even if the panel doesn't come up.
    if (std::exchange(Lucky().run->finalyRewardId, id) == id)
        return;
    Lucky().run.Save();
    if (auto* panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel"))
        panel->OpenPanel(IsolaActEvent::kFrame);
}

void IsolaActDlg::ClickFindBtn() {
    if (Lucky().IsOpen())
        Lucky().FindIdol();
    CloseAction();
}

void IsolaActDlg::ClickStartBtn() {
    constexpr int kAnotherRound = 992, kEndOfTrail = 993, kNo = 1913, kStart = 313;
    // The event is asked for again within the answer, because it may have ended while the question
    // stood there.
    QuestionDlg::Ask(kAnotherRound, CommonUtils::SetLanguageText(kEndOfTrail), kNo, kStart, [] {
        if (Lucky().IsOpen())
            Lucky().StartOver();
    });
}

void IsolaActTips::UpdateItem() {
    if (!Lucky().IsOpen())
        return;
    bool done = Lucky().IsTrailDone();
    Owner().Find("tips")->SetActive(!done);
    // On a finished trail NextStep() equals the number of steps, so the lookup below would reach
    // past the end.
    if (done)
        return;
    // Tickets owned, then the price: "1/2" means that one is lacking.
    Owner().Find("tips/num")->Get<Label>()->SetText(
        ToText(Lucky().run->changeItemNum) + "/" + ToText(IsolaActEvent::PriceOf(*Lucky().Steps()[Lucky().NextStep()])));
    Owner().Find("tips/check")->SetActive(Lucky().CanStep());
}
