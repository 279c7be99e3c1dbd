/*
 * Fills a row of places with needed items, each showing what is held against what is asked.
 */
#include "game/calendar/NeedRow.h"

#include "engine/core/Strings.h"
#include "engine/widgets/FillRow.h"
#include "game/calendar/Trade.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/RewardCell.h"

COMPONENT(NeedRow, Component);

static void Fill(Object& place, const ItemReawrdInfo& need) {
    const int held = Trade::Held(need.itemId);
    if (auto cell = place.Get<RewardCell>())
        cell->Show(need);
    else
        place.At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(need.itemId)));
    // The count isn't capped: 5 held of 3 needed reads "5/3", and the check shows from 3 on.
    place.At<Label>("num").SetText(ToText(held) + "/" + ToText(need.itemNum));
    place.Find("check")->SetActive(held >= need.itemNum);
}

void NeedRow::Show(const std::vector<ItemReawrdInfo>& needs) { FillRow(Owner(), needs, Fill); }
