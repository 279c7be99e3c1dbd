#pragma once

#include "game/calendar/GiftTrack.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardTrack.h"

// The dialog of an event with a gift track. Its layout tells the event and has a RewardTrack: in the template "world" the
// event fills the screen, in "trackdialog" it is a panel. An event that shows more derives from it.
class TrackDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGetReward() { m_gifts->TakeAll(); }

    int event = 0;  // by one of its numbers in the calendar

protected:
    virtual void Refresh();
    TimedEvent* Event() const { return TimedEvent::Of(event); }
    GiftTrack& Track() const { return dynamic_cast<GiftTrack&>(*Event()); }

    Ref<RewardTrack> m_gifts = Owner().GetDown<RewardTrack>(true);

private:
    size_t m_steps = 0;
};
