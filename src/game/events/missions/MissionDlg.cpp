#include "engine/core/Strings.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/CommonUtils.h"
#include "game/events/missions/MissionEvent.h"

namespace {
// The places that are to be mended, and the gifts for it. At the end everybody is thanked.
class MissionDlg : public TrackDlg {
public:
    void ClickGoBtn();
    void ClickHelpBtn() { DialogManager::Open(Owner().Name() + std::string("Show")); }
    void ClickClose();

protected:
    void Refresh() override;
    MissionEvent& Mission() const { return MissionEvent::Of(event); }
};
}
COMPONENT(MissionDlg, TrackDlg, ClickGoBtn, ClickHelpBtn, ClickClose);

void MissionDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Mission().HasRun())
        return;
    Object& places = At<Object>("view/places");
    for (int i = 0; i < places.ChildCount(); ++i) {
        bool mended = i < Mission().Mended();
        places.ChildAt(i)->Find("text")->Get<Text>()->SetText(CommonUtils::SetLanguageText(Mission().GetKind().firstText + i));
        places.ChildAt(i)->Find("over")->SetActive(mended);
        places.ChildAt(i)->SetAlpha(mended ? 0.7f : 1);
    }
    At<Object>("view/goBtn").SetActive(!Mission().IsOver());
}

void MissionDlg::ClickGoBtn() {
    if (Mission().IsOpen())
        Mission().FindSource();
    CloseAction();
}

void MissionDlg::ClickClose() {
    bool done = Mission().HasRun() && Mission().IsOver() && Mission().AllMended();
    CloseAction([done, end = Mission().GetKind().end] {
        if (done)
            DialogManager::Open(end, "quest_completed");
    });
}
