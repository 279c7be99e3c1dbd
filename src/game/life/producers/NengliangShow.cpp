/*
 * Each of the four buttons leads the player to one source or use of energy and closes the dialog.
 * The orders are opened from the callback given to CloseAction, not before it.
 */
#include "game/life/producers/NengliangShow.h"

#include "game/core/rows/LandRows.h"
#include "game/land/NextMagic.h"
#include "game/land/UnderClouds.h"
#include "game/life/producers/Harvest.h"

COMPONENT(NengliangShow, BaseDialog, ClickBtnOne, ClickBtnTwo, ClickBtnThree, ClickBtnFour);

// Who has opened all land uses energy otherwise.
void NengliangShow::InitUI() { At<Object>("view/ways/land").SetActive(!LandRows::AllMapIsOpen()); }

void NengliangShow::ClickBtnOne() {
    Harvest().Lead();
    CloseAction();
}

void NengliangShow::ClickBtnTwo() {
    CloseAction([] { DialogManager::Open("DialogOrder"); });
}

void NengliangShow::ClickBtnThree() {
    // Orbs come first; only if LeadToOrbs returns false is the other lead given.
    if (!NextMagic::LeadToOrbs())
        NextMagic::Lead();
    CloseAction();
}

void NengliangShow::ClickBtnFour() {
    UnderClouds::LeadToNext();
    CloseAction();
}
