/*
 * Offers to finish the begun level at the price the event names, showing its free reward and, for
 * those with the pass, the paid one.
 */
#include "game/events/stars/Gameover.h"

#include "game/events/stars/StarEvent.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"

COMPONENT(Gameover, BaseDialog, ClickClose);

void Gameover::InitUI() {
    StarEvent* event = StarEvent::Current();
    // A level to be reached must exist, since RewardOf looks it up by nowLevel.
    if (!event || !event->Needed())
        return CloseAction();
    int level = event->run->nowLevel;
    std::vector<ItemReawrdInfo> gifts{event->RewardOf(level, false), event->RewardOf(level, true)};
    At<RewardCell>("view/row/free").Show(gifts[0]);
    At<RewardCell>("view/row/paid").Show(gifts[1]);
    At<Object>("view/row/paid").SetActive(event->run->isbuyJQ);
    if (!event->run->isbuyJQ)
        gifts.pop_back();
    At<PayButton>("view/buyBtn").AskFor(CostDiamond::Gift(gifts), event->PriceOfLevel(), [this, event] {
        // The level counts before decided is sent, so listeners find its rewards ready.
        event->FinishLevel();
        ClickClose();
    });
}

void Gameover::ClickClose() {
    if (Closing())
        return;
    CloseAction();
    decided();
}
