#include "game/maps/island/LandDialogs.h"

#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandPlotPanel.h"
#include "game/maps/island/LandStatueItem.h"
#include "game/maps/island/LandStories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(LandDialogs, Component);

void LandDialogs::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::PLAYSTORY, &LandDialogs::OnPlayStoryEvent},
        {EventType::OPENLANDACTIVITYSTORYEVENT, &LandDialogs::OnPlayStoryEvent},
        {EventType::OPENNPCEXCHANGEEVENT, &LandDialogs::OnOpenNpcExchange},
        {EventType::LANDCOMPLETEPLOTEVENT, &LandDialogs::OnCompletePlotEvent},
    });
}

void LandDialogs::OnPlayStoryEvent(const EventData& event) { LandStories::OpenStoryDlg(event.data.To<int>()); }

// Once for each wish, if it can still be met when its turn comes.
void LandDialogs::OnOpenNpcExchange(const EventData& event) {
    PopupQueue::OpenDiaogByName("LandNpcExchangPanel", Trade, [trader = event.data.To<int>()]() -> Object* {
        const IsolaDataCtl& data = IsolaDataCtl::Instance();
        bool waits = IslandTasks::UpdateNpcTaskByType(trader) && !data.Island()->TaskOf(trader)->isOpened;
        return waits ? DialogManager::Call("OpenLandExchangePanel", trader - 1) : nullptr;
    });
}

void LandDialogs::OnCompletePlotEvent(const EventData& event) {
    if (LandStatueItem::AddPiece())
        LandPlotPanel::Show(event.data.To<int>());
}
