#include "game/events/stars/Gameover.h"

#include "game/core/ItemIds.h"
#include "game/events/stars/StarEvent.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"

COMPONENT(Gameover, BaseDialog, ClickClose);

void Gameover::InitUI() {
    StarEvent* event = StarEvent::Current();
    if (!event || !event->Needed())
        return CloseAction();
    int level = event->run->nowLevel;
    At<RewardCell>("view/row/free").Show(event->RewardOf(level, false));
    At<RewardCell>("view/row/paid").Show(event->RewardOf(level, true));
    At<Object>("view/row/paid").SetActive(event->run->isbuyJQ);
    At<PayButton>("view/buyBtn").SellFor({ItemIds::kGems, event->PriceOfLevel()}, [this, event] {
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
