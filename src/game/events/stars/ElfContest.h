#pragma once

#include "game/events/stars/StarEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardTrack.h"

// The track of the star event that runs. When it closes for the last time it first offers what can still be had: the level
// that was begun, or the paid row of a track that is complete.
class ElfContest : public BaseDialog {
public:
    void InitUI() override;
    void PanelInit() override;
    void ClickGetReward();
    void ClickClose();
    void OpenBuyVou();
    void OpenJieshao();

private:
    void Refresh();
    bool OffersMore();
    void Settle();
    Task CloseSoon();

    StarEvent* m_event = nullptr;
    bool m_offered = false;
    TaskRef m_leaving;
    Ref<RewardTrack> m_track = Child("view/track");
};
