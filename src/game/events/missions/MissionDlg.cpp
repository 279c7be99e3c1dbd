#include "engine/core/Strings.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/events/missions/MissionEvent.h"
#include "game/ui/ActButton.h"
#include "game/ui/ProgressPicture.h"
#include "game/ui/SideButtons.h"

namespace {
// What has to be saved, place by place: each shows "trouble" until it is "over".
class MissionPlaces : public Component {
public:
    void Show(const MissionEvent& mission);
};

// The places that are to be mended, and the gifts for it. At the end everybody is thanked.
class MissionDlg : public TrackDlg {
public:
    void PanelInit() override {
        if (Mission().HasRun() && Track().AnyReady())
            SideButtons::PointAt(&At<Object>("view/state/next"));
    }
    void ClickGoBtn();
    void ClickClose();

protected:
    void Refresh() override;
    MissionEvent& Mission() const { return MissionEvent::Of(event); }

private:
    Ref<MissionPlaces> m_places = Owner().GetDown<MissionPlaces>(true);
    Ref<ActButton> m_act = Child("view/act");
};

// The ship's crew is thankful, and then its gifts are next.
class MissionThanks : public BaseDialog {
public:
    void OnDestroy() override {
        if (MissionEvent& mission = MissionEvent::Of(event); mission.IsOpen() && mission.AllMended())
            mission.Open();
    }

    int event = 0;
};
}
COMPONENT(MissionPlaces, Component);
COMPONENT(MissionDlg, TrackDlg, ClickGoBtn, ClickClose);
COMPONENT(MissionThanks, BaseDialog);
SETTINGS(MissionThanks, event);

void MissionDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Mission().HasRun())
        return;
    m_places->Show(Mission());
    for (auto* picture : m_baseView->AllDown<ProgressPicture>())
        picture->Show(std::vector{float(Mission().Mended()) / float(Mission().GetKind().places)});
    bool goesOn = Mission().IsOpen() && !Mission().AllMended();
    m_act->Owner().SetActive(goesOn);
    At<Object>("view/task").SetActive(goesOn);
    TextAt("view/task/text")->SetText(Texts::Of(Mission().GetKind().firstText + Mission().Mended()));
}

void MissionPlaces::Show(const MissionEvent& mission) {
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        Object& place = *Owner().ChildAt(i);
        bool mended = i < mission.Mended();
        place.Find("over")->SetActive(mended);
        place.Find("trouble")->SetActive(!mended);
    }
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
