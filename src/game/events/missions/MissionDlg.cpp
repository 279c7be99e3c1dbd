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

// The ship's crew is thankful, and then its gifts are next.
class MissionThanks : public BaseDialog {
public:
    void OnDestroy() override {
        if (MissionEvent::Of(event).IsOpen())
            MissionEvent::Of(event).Open();
    }

    int event = 0;
};
}
COMPONENT(MissionDlg, TrackDlg, ClickGoBtn, ClickHelpBtn, ClickClose);
COMPONENT(MissionThanks, BaseDialog);
SETTINGS(MissionThanks, event);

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
    At<Object>("view/goBtn").SetActive(Mission().IsOpen() && !Mission().AllMended());
}

void MissionDlg::ClickGoBtn() {
    if (Mission().IsOpen())
        Mission().FindSource();
    CloseAction();
}

void MissionDlg::ClickClose() {
    bool done = Mission().HasRun() && Mission().IsOver() && Mission().GetKind().id == MissionEvent::kFire && Mission().AllMended();
    CloseAction([done, end = Mission().GetKind().end] {
        if (done)
            DialogManager::Open(end, "quest_completed");
    });
}
