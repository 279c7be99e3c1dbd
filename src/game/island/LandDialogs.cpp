/*
 * Turns the island's events into stories, trade panels and plot panels. Hear binds the events to
 * their handlers while the component is shown. Trades go through PopupQueue and wait there, while
 * the other handlers call their targets directly.
 */
#include "game/island/LandDialogs.h"

#include "game/island/LandPlotPanel.h"
#include "game/island/LandStatueItem.h"
#include "game/island/LandStories.h"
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

void LandDialogs::OnOpenNpcExchange(const EventData& event) {
    // The index is taken out of the event now, as the panel may open later; event value 1 becomes
    // index 0.
    PopupQueue::OpenDiaogByName("LandNpcExchangPanel", Trade, [index = event.data.To<int>() - 1] {
        return DialogManager::Call("OpenLandExchangePanel", index);
    });
}

void LandDialogs::OnCompletePlotEvent(const EventData& event) {
    LandStatueItem::AddPiece();
    LandPlotPanel::Show(event.data.To<int>());
}
