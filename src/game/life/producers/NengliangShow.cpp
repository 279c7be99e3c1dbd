#include "game/life/producers/NengliangShow.h"

#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/LandRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/OrbsToMerge.h"
#include "game/land/UnderClouds.h"
#include "game/life/producers/FarmItem.h"

COMPONENT(NengliangShow, BaseDialog, ClickBtnOne, ClickBtnTwo, ClickBtnThree, ClickBtnFour);

static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }

// Who has opened all land uses energy otherwise.
void NengliangShow::InitUI() { At<Object>("view/ways/land").SetActive(!LandRows::AllMapIsOpen()); }

static void PointAt(Object* place) {
    if (!place)
        return;
    place->Send("ShowJianTou", 3.f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, place->Position());
}

void NengliangShow::ClickBtnOne() {
    Object* harvest = nullptr;
    for (int kind : {ItemInfo::Crop, ItemInfo::FarmGood})
        harvest = harvest ? harvest : Board().GetItemByKindType(kind);
    if (!harvest)
        harvest = FarmItem::Soonest(Board().GetItemListByKindType(ItemInfo::Field));
    PointAt(harvest ? harvest : Board().GetItemByItemId(ItemIds::cowShed));
    CloseAction();
}

void NengliangShow::ClickBtnTwo() {
    CloseAction([] { DialogManager::Open("DialogOrder"); });
}

void NengliangShow::ClickBtnThree() {
    OrbsToMerge::Exist() ? OrbsToMerge::Show() : Board().ShowJIantou();
    CloseAction();
}

void NengliangShow::ClickBtnFour() {
    UnderClouds::LeadToNext();
    CloseAction();
}
