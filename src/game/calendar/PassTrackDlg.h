#pragma once

#include "game/calendar/PassTrack.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardTrack.h"

// The dialog of an event with a golden row. Its layout has "view/track", "view/state" and "view/btns", and names the dialog
// that sells the pass; for that the template "passdialog" is enough.
class PassTrackDlg : public BaseDialog {
public:
    void InitUI() override;
    void GetAllReward() { m_track->TakeAll(); }
    void OpenJQPanel();

    int event = 0;  // by one of its numbers in the calendar
    std::string pass;

protected:
    virtual void Refresh();
    TimedEvent* Event() const { return TimedEvent::Of(event); }
    PassTrack& Track() const { return dynamic_cast<PassTrack&>(*Event()); }

private:
    Ref<RewardTrack> m_track = Child("view/track");
};
