/*
 * Fills a row with one cell for each given item of a merge chain. Items already made look normal
 * and count as taken, the others are see-through and waiting.
 */
#include "game/calendar/ChainRow.h"

#include "engine/core/Strings.h"
#include "engine/widgets/FillRow.h"
#include "game/core/rows/ProducerRows.h"
#include "game/ui/DialogManager.h"
#include "game/ui/RewardCell.h"

COMPONENT(ChainRow, Component);

void ChainRow::Show(const MergeChain& chain, const std::vector<std::string>& items) {
    FillRow(Owner(), items, [&](Object& cell, const std::string& id) {
        const int item = ToInt(id);
        const bool made = chain.IsMade(id);
        cell.Get<RewardCell>()->Show({item, 1}, made ? RewardCell::Taken : RewardCell::Waiting);
        cell.At<Image>("icon").SetLook(made ? Look::Normal : Look::SeeThrough);
        // The amount is always 1 here, so the number is hidden.
        cell.Find("num")->SetActive(false);
        // The last one gives presents, and who doesn't have it yet reads which.
        cell.Get<RewardCell>()->wait = nullptr;
        // Set only for items with an hour limit row; the reset above keeps a cell from holding on
        // to an earlier item's action.
        if (ProducerRows::GetHourLimiInfo(item))
            cell.Get<RewardCell>()->wait = [item] { DialogManager::Call("OpenLandHourRewardPanel", item); };
    });
}
