#pragma once

#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"

// Sells the ticket that opens the paid row of an event's track, and shows what the row holds. The event says what it costs,
// in gems or in money, and what a buyer gets:
//     auto ticket = DialogManager::Open<BuyLandStarTicketDlg>("BuyLandTicket");
//     ticket->InitItemList(PaidRow());
//     ticket->Price().AskFor(CostDiamond::GoldenPass(), 500, [ticket] { OpenPaidRow(); ticket->CloseAction(); });
class BuyLandStarTicketDlg : public BaseDialog {
public:
    void InitItemList(const std::vector<ItemReawrdInfo>& goods);
    PayButton& Price() const { return At<PayButton>("view/buyBtn"); }
};
