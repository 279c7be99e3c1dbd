#pragma once

#include "game/events/stars/StarEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardTrack.h"

class Host;

// The track of the star event that runs: a tower that players build with its stars. When it closes for the last time it first offers what can still be had: the level
// that was begun, or the paid row of a track that is complete.
class ElfContest : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickGetReward();
    void ClickClose();
    void OpenBuyVou();
    void OpenJieshao();

    int event = 0;  // its number in the calendar

private:
    void Refresh();
    bool OffersMore();
    void Settle();
    Task CloseSoon();

    StarEvent* m_event = nullptr;
    bool m_offered = false;
    bool m_stands = false;  // the tower, as far as it goes
    TaskRef m_leaving;
    Ref<RewardTrack> m_track = Owner().GetDown<RewardTrack>(true);
    Ref<Host> m_host = Owner().GetDown<Host>(true);
};
