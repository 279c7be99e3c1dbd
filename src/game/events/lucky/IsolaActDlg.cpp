#include "engine/core/Strings.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/TrackDlg.h"
#include "game/calendar/TrailView.h"
#include "game/core/Texts.h"
#include "game/events/lucky/IsolaActEvent.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/start/QuestionDlg.h"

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
    void ShowFrame();

    Ref<TrailView> m_trail = Child("view/trail");
};
}
COMPONENT(IsolaActDlg, TrackDlg, ClickFindBtn, ClickStartBtn, ClickHelpBtn);

void IsolaActDlg::InitUI() {
    if (!Lucky().HasRun())
        return CloseAction();
    m_trail->Show(Lucky());
    TrackDlg::InitUI();
}

void IsolaActDlg::Refresh() {
    if (!Lucky().HasRun())
        return;
    TrackDlg::Refresh();
    const IsolaActInfo& run = *Lucky().run;
    TextAt("view/state/tickets/num")->SetText("x" + ToText(run.changeItemNum));
    At<ChainRow>("view/life").Show(Lucky().life);
    m_trail->Refresh();
    if (Lucky().IsTrailDone())
        ShowFrame();
    At<Object>("view/btns/startbtn").SetActive(Lucky().IsOpen() && Lucky().IsTrailDone());
    At<Object>("view/btns/findbtn").SetActive(Lucky().IsOpen() && !Lucky().CanStep() && !Lucky().IsTrailDone());
}

// Only the first time; later the trail is its own reward.
void IsolaActDlg::ShowFrame() {
    std::string id = ToText(IsolaActEvent::kFrame);
    if (std::exchange(Lucky().run->finalyRewardId, id) == id)
        return;
    Lucky().run.Save();
    if (auto* panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel"))
        panel->OpenPanel(IsolaActEvent::kFrame);
}

void IsolaActDlg::ClickFindBtn() {
    if (Lucky().IsOpen())
        Lucky().FindSource();
    CloseAction();
}

void IsolaActDlg::ClickStartBtn() {
    constexpr int kAnotherRound = 992, kEndOfTrail = 993, kNo = 1913, kStart = 313;
    QuestionDlg::Ask(kAnotherRound, Texts::Of(kEndOfTrail), kNo, kStart, [] {
        if (Lucky().IsOpen())
            Lucky().StartOver();
    });
}
