#pragma once

#include "engine/core/Signal.h"
#include "game/ui/BaseDialog.h"

class StarEvent;

// Sells the pass of the star event that runs, and shows what it opens.
class BuyVoucher : public BaseDialog {
public:
    void InitUI() override;
    void ClickClose();

    // It is bought, or the player goes without it.
    Signal<> decided;

private:
    void Decide();
    Task LeaveWithTheRun(const StarEvent& event);

    bool m_asked = false;  // whether they go without it: once is enough
};

// Asks once more when the track is complete: without the pass its second row is lost.
class RefusePromotion : public BaseDialog {
public:
    void ClickYesBtn();
    void ClickNoBtn();

    Signal<bool> answered;  // whether they go without it
};
