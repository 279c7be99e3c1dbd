/*
 * Lets items of one family change into their successors with a tap once a certain creature has
 * been met. When an item of the finest type arrives, the smaller ones on its board are refreshed,
 * and updateItemSprite shows the successor on those that are past. Until then, or on a tile with a
 * limit, the base class handles the tap and its hint.
 */
#include "game/life/people/PondItem.h"

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommondInfo.h"
#include "game/core/Demand.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"

COMPONENT(PondItem, ItemPrefaScript);

constexpr const char *kSmaller = "31", *kFinest = "32";

static bool HasMet(const char* itemId) { return PlayerView::Now().bookState(itemId) != 0; }

// The id decides which creature counts: 1030 asks for the frog, 1031 and above for the snail.
static bool IsPast(const ItemInfo& info) {
    constexpr int kFirstSnail = 1031;
    return info.itemType == kSmaller && HasMet(ToInt(info.itemId) < kFirstSnail ? ItemIds::frog : ItemIds::snail);
}

static const bool s_class = [] {
    Demand::isMet.Add(::IsPast);
    ItemCreateManager::arrived.Add(kNew, [](const ItemInfo& info, Object* item) {
        if (info.itemType != kFinest)
            return;
        Store::SetInt("qingwaComp", HasMet(ItemIds::snail) ? 2 : 1);
        for (Object* other : item->Get<BaseItem>()->Board().GetItemListByItemType(kSmaller))
            other->Get<BaseItem>()->updateItemSprite(other->Get<BaseItem>()->Tile());
    });
    return ItemCreateManager::items.OfFamily(kSmaller, Use<PondItem>);
}();

bool PondItem::IsPast() const { return m_itemInfo && ::IsPast(*m_itemInfo); }

// Empty when the item has no change row.
std::string PondItem::Next() const {
    Rec<ItemChangeInfo> change = ItemRows::GetChangeInfo(m_itemInfo->itemId);
    return change ? change->nItemId : "";
}

// What is still being built needs no more time.
void PondItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    ItemPrefaScript::updateItemSprite(tileInfo);
    if (!IsPast() || tileInfo->limit)
        return;
    if (Site())
        buildSuccess();
    ShowSuccessor(Next());
}

void PondItem::ClickPrefaItem() {
    // The same two conditions as in updateItemSprite, so a tap changes just what shows a
    // successor; with usemagent set, the base class gets the tap.
    if (!IsPast() || m_tileInfo->limit || CommondInfo::usemagent)
        return ItemPrefaScript::ClickPrefaItem();
    Sounds::Play("drop_object");
    // The effect plays on the new item, and only if the change took place.
    if (Object* changed = Board().ChangeItem(&Owner(), Next()))
        changed->Get<BaseItem>()->PlayComoseEffect();
}

int PondItem::TapHint() const { return IsPast() && !m_tileInfo->limit ? Texts::tapToCollect : ItemPrefaScript::TapHint(); }
