/*
 * Leads from a key to something that needs it. updateItemSprite gathers the ids of those things, a
 * tap toggles a panel, and ClickUseBtn searches the board for the first id and shows where it is.
 * On a tile with a limit, taps go to the base class and no ids are gathered.
 */
#include "game/maps/island/TreasureKeyItem.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemPanel.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"

COMPONENT(TreasureKeyItem, IsolaItem, ClickUseBtn);

static const bool s_class = IsolaItemCreateCtl::items.OfFamily("2015", Use<TreasureKeyItem>);

void TreasureKeyItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    IsolaItem::updateItemSprite(tileInfo);
    // Filled while still empty, so that later sprite updates don't add the same ids again.
    if (!tileInfo->limit && xiufuitems.empty())
        for (const auto& npc : IslandRows::GetNpcFixItems(tileInfo->itemId))
            xiufuitems.push_back(ToText(npc->itemId));
}

void TreasureKeyItem::ClickPrefaItem() {
    if (m_tileInfo->limit)
        return IsolaItem::ClickPrefaItem();
    ClickAni();
    Sounds::Play("object_tap");
    ItemPanel::Toggle("TreasureKeyTips", &Owner());
}

// First on free cells, as long as their treasure is closed; then where the way isn't clear yet.
void TreasureKeyItem::ClickUseBtn() {
    DestroyPanel();
    if (xiufuitems.empty())
        return;
    Rec<LandActivityInfo> island = IsolaDataCtl::Instance().Island();
    auto waits = [&](bool limit) {
        return Board().Where([&](const MapTileInfo& tile, const ItemInfo& info) {
            return info.itemId == xiufuitems.front() && tile.limit == limit &&
                   (limit || !island || !island->BaoZangIsOpen(tile.localPos));
        });
    };
    // Free cells are tried first. Without an island record the treasure test is passed over, and a
    // free tile with that id counts as closed.
    auto found = waits(false);
    if (found.empty())
        found = waits(true);
    if (!found.empty())
        IslandSources::Show(found.front());
}
