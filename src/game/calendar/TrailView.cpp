/*
 * Shows a trail as a scrolling list in a dialog and, further down, its tickets on a map figure.
 * Show must come before Refresh, since it sets the trail and the callback through which the list
 * fills its cells. Each cell is worked out afresh from the trail, so the view keeps only the index
 * of the next step, to notice when it has to scroll.
 */
#include "game/calendar/TrailView.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/TrailReward.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/RewardCell.h"

COMPONENT(TrailView, Component);

// Leaves two earlier steps in sight: next step 5 scrolls to 3, and steps 0 to 2 scroll to the
// start.
static int Before(size_t next) { return std::max(0, int(next) - 2); }

void TrailView::Show(Trail& trail) {
    m_trail = &trail;
    m_next = trail.NextStep();
    // Set before the count, so that no cell is asked for without it.
    m_list->fill = [this](int index, Object& cell) { Fill(index, cell); };
    m_list->SetCount(int(trail.Steps().size()));
    m_list->ScrollTo(Before(m_next));
}

void TrailView::Refresh() {
    // The way walked may have changed to one of another length.
    if (int count = int(m_trail->Steps().size()); count != m_list->Count())
        m_list->SetCount(count);
    m_list->Refresh();
    // Scrolls only when the next step has moved, so other refreshes leave the list where the
    // player has dragged it.
    if (size_t next = m_trail->NextStep(); std::exchange(m_next, next) != next)
        m_list->ScrollTo(std::min(Before(next), m_list->Count() - 1), 0.5f);
}

void TrailView::Fill(int index, Object& cell) const {
    Rec<TrailStep> step = m_trail->Steps()[size_t(index)];
    bool taken = m_trail->IsTaken(*step), next = size_t(index) == m_trail->NextStep();
    auto* reward = cell.Find("reward")->Get<RewardCell>();
    reward->take = [trail = m_trail] { TrailReward::Open(*trail); };
    // Only the next step opens its dialog while it cannot be taken yet.
    reward->wait = next ? reward->take : std::function<void()>();
    // For balls the first reward is the best of the three, so the cell shows what could be won.
    reward->Show(Trail::RewardsOf(*step).at(0),
                 taken ? RewardCell::Taken : next && m_trail->CanStep() ? RewardCell::Ready : RewardCell::Waiting);
    // Only steps not yet taken that hide their gift show a ball.
    cell.Find("ball")->SetActive(!taken && step->type != TrailStep::Fixed);
    cell.Find("price")->SetActive(!taken);
    cell.Find("price/icon")->Get<Image>()->SetPicture(ItemRows::IconOf(m_trail->Ticket()));
    cell.Find("price/num")->Get<Label>()->SetText("x" + ToText(Trail::PriceOf(*step)));
    cell.Find("me")->SetActive(next);
    cell.Find("me/head")->Get<Image>()->SetPicture("UIIcon/" + PlayerView::Now().avatar());
}

namespace {
// Who tells of a trail, on the map, with the tickets that its next step takes
class TrailNpc : public EventFigure {
protected:
    void Refresh() override;
};
}
COMPONENT(TrailNpc, EventFigure);

void TrailNpc::Refresh() {
    // The cast gives null both for no event and for an event that has no trail.
    auto* trail = dynamic_cast<Trail*>(TimedEvent::Of(event));
    if (!trail || !trail->IsWalkable())
        return;
    Owner().Find("tips")->SetActive(!trail->IsTrailDone());
    // NextStep would now point behind the last step, and the price below is read through it.
    if (trail->IsTrailDone())
        return;
    Owner().Find("tips/icon")->Get<Image>()->SetPicture(ItemRows::IconOf(trail->Ticket()));
    Owner().Find("tips/num")->Get<Label>()->SetText(
        ToText(trail->Tickets()) + "/" + ToText(Trail::PriceOf(*trail->Steps()[trail->NextStep()])));
    Owner().Find("tips/check")->SetActive(trail->CanStep());
}
