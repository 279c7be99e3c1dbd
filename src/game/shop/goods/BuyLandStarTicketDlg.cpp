/*
 * Shows the goods in a list that jumps to its far end after 0.6 seconds and glides back to the
 * start in 1.6.
 */
#include "game/shop/goods/BuyLandStarTicketDlg.h"

#include "engine/anim/Tween.h"
#include "engine/widgets/ScrollView.h"
#include "game/ui/Rewards.h"

COMPONENT(BuyLandStarTicketDlg, BaseDialog);

// All of it passes by once.
void BuyLandStarTicketDlg::InitItemList(const std::vector<ItemReawrdInfo>& goods) {
    auto& list = At<ScrollView>("view/list");
    Rewards::Show(list.Content(), goods);
    After(&Owner(), 0.6f, [&list] {
        list.SetOffset(list.Range());
        list.GlideTo(0, 1.6f);
    });
}
