#pragma once

#include "game/calendar/PassTrack.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardTrack.h"

// The dialog of an event with levels. Its layout has a track and "view/btns" ("claimBtn"; with a golden row "passBtn" and
// "pass", and names the dialog that sells it, for which the template "passdialog" is enough). In "view/lights", a
// `ProgressPicture`, a part is done with each level. An `EventState` shows the rest.
class PassTrackDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGetReward() { m_track->TakeAll(); }
    void OpenJQPanel();

    int event = 0;  // by one of its numbers in the calendar
    std::string pass;

protected:
    virtual void Refresh();
    TimedEvent* Event() const { return TimedEvent::Of(event); }
    PassTrack& Track() const { return dynamic_cast<PassTrack&>(*Event()); }

    Ref<RewardTrack> m_track = Owner().GetDown<RewardTrack>(true);
};
