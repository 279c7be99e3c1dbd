/*
 * Each row becomes a gift on show and an entry in m_gifts, and its button carries the place of
 * that entry. A tap looks the gift up by this place, hands it to the sun that opened the offer and
 * closes the dialog.
 */
#include "game/land/SunShineDialog.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameModelManager.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"

COMPONENT(SunShineDialog, BaseDialog, ClickWatchTV);

// Some rows have something for each statue: the highest on open land counts.
static std::string ItemOf(const SunShineInfo& row) {
    auto ids = Split(row.itemIds, ',');
    return EntryAt(ids, PlayerView::Now().statueOpenLevel());
}

void SunShineDialog::UpdateList(const std::vector<Rec<SunShineInfo>>& rows, SunItem* sun) {
    m_parent = sun;
    auto& tables = GameModelManager::Instance();
    FillRow(At<Object>("view/list"), rows, [&](Object& gift, const auto& row, int place) {
        // The item is settled here once, so the sun later gets just what was shown, even if more
        // land has opened since.
        const auto& [itemId, num] = m_gifts.emplace_back(ItemOf(*row), row->num);
        gift.At<Image>("icon").SetPicture(tables.IconOf(itemId));
        gift.At<Label>("num").SetText("x " + ToText(num));
        if (Rec<ItemInfo> item = tables.GetItemInfoById(itemId))
            gift.At<Label>("name").SetText(Texts::Of(ToInt(item->itemName)));
        gift.At<Button>("finish").argument = ToText(place);
    });
}

void SunShineDialog::ClickWatchTV(int place) {
    // The sun may have gone while the dialog was open.
    if (Closing() || !m_parent)
        return;
    Sounds::Play("firefly_fall");
    const auto& [itemId, num] = m_gifts[size_t(place)];
    m_parent->WatchTv(itemId, num);
    CloseAction();
}
