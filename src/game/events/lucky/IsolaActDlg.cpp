/*
 * Shows the lagoon dialog with its trail, tickets, island life and gifts. InitUI ties the trail to
 * the event and Refresh redraws from the event's state; the dialog itself only remembers whether
 * the trail was done before. ClickStep opens the next reward, looks for more tickets or, on a
 * finished trail, asks for another round. The opener tries Beckons first, and when that sends the
 * player to the figure on the map, the dialog isn't chosen.
 */
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/calendar/TrailReward.h"
#include "game/calendar/TrailRoad.h"
#include "game/core/Texts.h"
#include "game/events/lucky/IsolaActEvent.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/ActButton.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/UITipsManager.h"

static IsolaActEvent& Lucky() { return IsolaActEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenIsolaActDlg", {
    .layout = "IsolaActDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Lucky().Beckons() ? "" : "IsolaActDlg"; }});

namespace {
// The lagoon with its trail, what was made of island life, and gifts for points.
class IsolaActDlg : public TrackDlg {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickStep();
    void ClickGoal();

protected:
    void Refresh() override;

private:
    void EndOfTrail();

    Ref<TrailRoad> m_trail = Child("view/road/trail");
    bool m_wasDone = false;
};
}
COMPONENT(IsolaActDlg, TrackDlg, ClickStep, ClickGoal);

void IsolaActDlg::InitUI() {
    if (!Lucky().HasRun())
        return CloseAction();
    // Noted before anything is drawn, so a trail that was finished earlier doesn't bring up the
    // question on opening; finishing it while the dialog is open does.
    m_wasDone = Lucky().IsTrailDone();
    At<Host>("view/shore/host").hasNothing = Lucky().Tickets() == 0 && !m_wasDone;
    m_trail->Show(Lucky());
    TrackDlg::InitUI();
}

void IsolaActDlg::PanelInit() {
    if (Lucky().IsOpen() && Lucky().CanStep())
        IsolaActEvent::FirstTrail().Begin();
}

void IsolaActDlg::Refresh() {
    constexpr int kTake = 97316, kStart = 313;
    if (!Lucky().HasRun())
        return;
    TrackDlg::Refresh();
    At<ChainRow>("view/life").Show(Lucky().life);
    m_trail->Refresh();
    bool done = Lucky().IsTrailDone();
    At<ActButton>("view/act").Show(done ? kStart : Lucky().CanStep() ? kTake : Texts::find, "lucky/hands", Lucky().Tickets());
    // The button stays after the event has closed, as long as a step can still be taken.
    At<Object>("view/act").SetActive(Lucky().IsOpen() || Lucky().CanStep());
    auto steps = Lucky().Steps();
    At<Label>("view/isle/steps/count").SetText(ToText(int(Lucky().NextStep())) + "/" + ToText(int(steps.size())));
    At<Object>("view/isle/goal/check").SetActive(HeadModel::Instance().IsHasKuang(IsolaActEvent::kFrame));
    // The exchange stands first so that m_wasDone follows each refresh, also back to false after a
    // new round. Otherwise the next finish would go unnoticed.
    if (!std::exchange(m_wasDone, done) && done)
        EndOfTrail();
}

// Whoever has just won the frame looks at it first.
void IsolaActDlg::EndOfTrail() {
    auto ask = [] {
        constexpr int kAnotherRound = 992, kEndOfTrail = 993, kStart = 313;
        if (Lucky().IsOpen())
            QuestionDlg::Ask(kAnotherRound, Texts::Of(kEndOfTrail), Texts::cancel, kStart, [] {
                // Checked again, because the event can end while the question is on the screen.
                if (Lucky().IsOpen())
                    Lucky().StartOver();
            });
    };
    // An open frame panel gets the question as its callback for closing. Without a panel, or with
    // one that is already closing, it is asked at once.
    if (auto frame = Scene::Find<GetHeadPanel>(); frame && !frame->Closing())
        frame->closepanelback = ask;
    else
        ask();
}

// Without tickets it leads to more.
void IsolaActDlg::ClickStep() {
    if (Closing() || !Lucky().HasRun())
        return;
    if (Lucky().IsTrailDone())
        return EndOfTrail();
    if (Lucky().CanStep())
        return void(TrailReward::Open(Lucky()));
    if (Lucky().IsOpen())
        Lucky().Find();
    CloseAction();
}

void IsolaActDlg::ClickGoal() {
    constexpr int kWalkItAll = 996;
    UITipsManager::ShowTextTips(Texts::Of(kWalkItAll), 3);
}
