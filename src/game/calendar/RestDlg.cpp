#include "game/calendar/RestDlg.h"

#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/core/Hooks.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

COMPONENT(RestDlg, BaseDialog);

Object* RestDlg::Open(const std::string& layout, const std::vector<ItemReawrdInfo>& left, const ItemReawrdInfo& coins) {
    auto* dialog = DialogManager::Open<RestDlg>(layout);
    if (!dialog)
        return nullptr;
    dialog->m_left = left;
    dialog->m_coins = coins;
    return &dialog->Owner();
}

void RestDlg::InitUI() {
    Rewards::Show(&At<Object>("view/left"), m_left);
    At<RewardCell>("view/coins").Show(m_coins);
}

void RestDlg::OnDestroy() { Hooks::rewardFlies(ToText(m_coins.itemId), View::ShownNow().Centre(), m_coins.itemNum); }
