#include "game/calendar/ChainRow.h"

#include "engine/core/Strings.h"
#include "game/core/rows/ProducerRows.h"
#include "game/ui/DialogManager.h"
#include "game/ui/RewardCell.h"

COMPONENT(ChainRow, Component);

void ChainRow::Show(const MergeChain& chain, const std::vector<std::string>& items) {
    while (Owner().ChildCount() < int(items.size()))
        Owner().ChildAt(0)->Copy();
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        Object* cell = Owner().ChildAt(i);
        cell->SetActive(i < int(items.size()));
        if (!cell->Active())
            continue;
        bool made = chain.IsMade(items[size_t(i)]);
        cell->Get<RewardCell>()->Show({ToInt(items[size_t(i)]), 1}, made ? RewardCell::Taken : RewardCell::Waiting);
        cell->At<Image>("icon").SetLook(made ? Look::Normal : Look::SeeThrough);
        cell->Find("num")->SetActive(false);
        // The last one gives presents, and who doesn't have it yet reads which.
        int item = ToInt(items[size_t(i)]);
        cell->Get<RewardCell>()->wait = nullptr;
        if (ProducerRows::GetHourLimiInfo(item))
            cell->Get<RewardCell>()->wait = [item] { DialogManager::Call("OpenLandHourRewardPanel", item); };
    }
}
