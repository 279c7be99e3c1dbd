/*
 * Lists the paid rewards that the pass opens now, asks for its price, and reports through decided
 * once the player has it or goes without. Buying, the end of the offer and closing all lead to
 * Decide. When the track is complete, closing first hides the panel and opens RefusePromotion,
 * whose answer either brings the panel back or ends it.
 */
#include "game/events/stars/BuyVoucher.h"

#include <utility>

#include "game/calendar/LatePass.h"
#include "game/core/Texts.h"
#include "game/events/stars/StarEvent.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"
#include "game/ui/SawEnough.h"

COMPONENT(BuyVoucher, BaseDialog, ClickClose);
COMPONENT(RefusePromotion, BaseDialog, ClickYesBtn, ClickNoBtn);

void BuyVoucher::InitUI() {
    StarEvent* event = StarEvent::Current();
    if (!event)
        return CloseAction();
    if (const int late = LatePass::Words(*event))
        At<Label>("view/desc").SetText(Texts::Of(late));
    std::vector<ItemReawrdInfo> rewards;
    for (int level = 0; level < event->LevelsToSell(); ++level)
        rewards.push_back(event->RewardOf(level, true));
    Rewards::Show(&At<Object>("view/rewards"), rewards);
    At<PayButton>("view/buyBtn").AskFor(CostDiamond::GoldenPass("stars/pass"), event->GetKind().price, [this, event] {
        event->BuyPass();
        Decide();
    });
    Start(LeaveWithTheRun(*event));
}

Task BuyVoucher::LeaveWithTheRun(const StarEvent& event) {
    // Wakes when the count on sale changes: the run ends, a level is reached under a late pass, or
    // the pass is bought. A purchase has already closed the dialog by then, hence the check before
    // Decide.
    co_await Until([&event, levels = event.LevelsToSell()] { return event.LevelsToSell() != levels; });
    if (!Closing())
        Decide();
}

void BuyVoucher::Decide() {
    CloseAction();
    decided();
}

void BuyVoucher::ClickClose() {
    StarEvent* event = StarEvent::Current();
    if (Closing())
        return;
    // The exchange stands last, so m_asked is set only when the question really opens.
    if (!event || !event->IsComplete() || SawEnough() || std::exchange(m_asked, true))
        return Decide();
    HidePanel([this] {
        auto question = DialogManager::Open<RefusePromotion>("RefusePromotion");
        question->answered.Listen(this, [this](bool without) {
            if (!without)
                return ShowAgain();
            decided();
            // The panel is hidden already, so it goes without CloseAction.
            Owner().Destroy();
        });
    });
}

void RefusePromotion::ClickYesBtn() {
    CloseAction([this] { answered(true); });
}

void RefusePromotion::ClickNoBtn() {
    CloseAction([this] { answered(false); });
}
