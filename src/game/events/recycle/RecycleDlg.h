#pragma once

#include "game/core/EventManager.h"
#include "game/events/recycle/RecycleDataCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardTrack.h"

// The tidy-up week: the gifts for points, the two statues whose things are wanted, and the three errands.
class RecycleDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnShow() override;
    void OnHide() override;
    void ClickPointEvent(int line);
    void ClickExchangeBtn(int slot);
    void ClickFreshBtn(int slot);
    void ClickNext();

private:
    void Hear(bool on);
    void OnFresh(const EventData&) { Refresh(); }
    void OnTaken(const EventData&) { ShowNext(); }
    void Refresh();
    void ShowNext();
    void SitDown();
    void Hop();
    void ShowErrand(int slot);
    void ShowOffer(int slot, Object& offer);
    void ShowRefresh();

    int m_points = -1;  // as the bird has heard
    Ref<RewardTrack> m_gifts = Owner().GetDown<RewardTrack>(true);
};
