#include "game/life/producers/NengliangShow.h"

#include "game/core/rows/LandRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/OrbsToMerge.h"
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
    OrbsToMerge::Exist() ? OrbsToMerge::Show() : ItemCreateManager::Instance()->ShowJIantou();
    CloseAction();
}

void NengliangShow::ClickBtnFour() {
    UnderClouds::LeadToNext();
    CloseAction();
}
