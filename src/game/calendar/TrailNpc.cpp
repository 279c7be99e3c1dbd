/*
 * Shows on a map figure how many tickets the player has against the price of the next step, and
 * hides the tips once the trail is done.
 */
#include "game/calendar/TrailNpc.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/calendar/Trail.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(TrailNpc, EventFigure);

void TrailNpc::Refresh() {
    auto* trail = dynamic_cast<Trail*>(TimedEvent::Of(event));
    if (!trail || !trail->IsWalkable())
        return;
    Owner().Find("tips")->SetActive(!trail->IsTrailDone());
    // Past the end there is no next step whose price could be read below.
    if (trail->IsTrailDone())
        return;
    At<Image>("tips/icon").SetPicture(ItemRows::IconOf(trail->Ticket()));
    At<Label>("tips/num").SetText(
        ToText(trail->Tickets()) + "/" + ToText(Trail::PriceOf(*trail->Steps()[trail->NextStep()])));
    Owner().Find("tips/check")->SetActive(trail->CanStep());
}
