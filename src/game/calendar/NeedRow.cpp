#include "game/calendar/NeedRow.h"

#include "engine/core/Strings.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/RewardCell.h"

COMPONENT(NeedRow, Component);

static void Fill(Object& place, const ItemReawrdInfo& need) {
    auto* board = ItemCreateManager::Instance();
    int held = board ? board->GetItemNumById(ToText(need.itemId)) : 0;
    if (auto cell = place.Get<RewardCell>())
        cell->Show(need);
    else
        place.At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(need.itemId)));
    place.At<Label>("num").SetText(ToText(held) + "/" + ToText(need.itemNum));
    place.Find("check")->SetActive(held >= need.itemNum);
}

void NeedRow::Show(const std::vector<ItemReawrdInfo>& needs) { FillRow(Owner(), needs, Fill); }
