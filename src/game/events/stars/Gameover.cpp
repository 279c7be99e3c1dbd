#include "game/events/stars/Gameover.h"

#include "game/events/stars/StarEvent.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"

COMPONENT(Gameover, BaseDialog, ClickClose);

void Gameover::InitUI() {
    StarEvent* event = StarEvent::Current();
    if (!event || !event->Needed())
        return CloseAction();
    int level = event->run->nowLevel;
    const ItemReawrdInfo gift = event->RewardOf(level, false);
    At<RewardCell>("view/row/free").Show(gift);
    At<RewardCell>("view/row/paid").Show(event->RewardOf(level, true));
    At<Object>("view/row/paid").SetActive(event->run->isbuyJQ);
    At<PayButton>("view/buyBtn").AskFor(CostDiamond::Gift(gift), event->PriceOfLevel(), [this, event] {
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
