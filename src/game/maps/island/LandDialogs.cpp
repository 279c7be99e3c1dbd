/*
 * Turns events on an island into dialogs for as long as this component is shown. Stories open at
 * once, trades wait their turn in PopupQueue, and the plot panel follows a new piece of the
 * statue. It keeps no state of its own.
 */
#include "engine/core/Component.h"
#include "game/core/EventManager.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandPlotPanel.h"
#include "game/maps/island/LandStatueItem.h"
#include "game/maps/island/LandStories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

namespace {
// What an island has to show by itself
class LandDialogs : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }

private:
    // One list serves both directions, so whatever OnShow subscribes OnHide takes back.
    void Hear(bool on);
    void OnPlayStoryEvent(const EventData& event);
    void OnOpenNpcExchange(const EventData& event);
    void OnCompletePlotEvent(const EventData& event);
};
}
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

// Once for each wish, if it can still be met when its turn comes. An island that has ended says farewell instead.
void LandDialogs::OnOpenNpcExchange(const EventData& event) {
    // The trader is copied into the function, since it runs later, when the event is gone.
    PopupQueue::OpenDiaogByName("LandNpcExchangPanel", IslandPopups::Trade, [trader = event.data.To<int>()]() -> Object* {
        const IsolaDataCtl& data = IsolaDataCtl::Instance();
        // GoesOn stands first, because Island() is used unchecked behind it.
        bool waits = data.GoesOn() && IslandTasks::UpdateNpcTaskByType(trader) && !data.Island()->TaskOf(trader)->isOpened;
        // Traders count from 1 here and from 0 in the panel: trader 2 is sent as 1.
        return waits ? DialogManager::Call("OpenLandExchangePanel", trader - 1) : nullptr;
    });
}

void LandDialogs::OnCompletePlotEvent(const EventData& event) {
    // No panel if AddPiece reports that no piece was added.
    if (LandStatueItem::AddPiece())
        LandPlotPanel::Show(event.data.To<int>());
}
