/*
 * Keeps what an island item still has to give in m_isolaDropInfo and puts it on the board as room
 * allows. The field is filled when the item first gets its tile, from the saved record or by a
 * bush's fresh roll, and later by CreateOtherDrop for givers. A tap or a short delay leads to
 * PlaceDrops, which keeps what didn't fit and clears the field once the list is empty. Merging is
 * refused until then.
 */
#include "game/maps/island/IsolaItem.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

COMPONENT(IsolaItem, OrdinaryItem, CreateOtherDrop);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kGiver = 200;  // the kind that gives something when it comes into being
constexpr int kWontBudge = 1488;

bool IsolaItem::IsBush() const { return m_itemInfo && m_itemInfo->itemType == "2013"; }

// A bush that still has all its fruit needs no record.
void IsolaItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Asked before the base call, because afterwards m_tileInfo is set and could no longer tell a
    // first call from a move.
    bool isNew = !m_tileInfo;
    OrdinaryItem::updateItemSprite(tileInfo);
    if (isNew) {
        m_isolaDropInfo = IslandCells::GetDropInfoByLocal(tileInfo->localPos);
        if (!m_isolaDropInfo && IsBush())
            m_isolaDropInfo = std::make_shared<IsolaDropInfo>(IsolaDropInfo{tileInfo->localPos, RollDrops()});
    } else if (m_isolaDropInfo && m_isolaDropInfo->localPos != tileInfo->localPos) {
        // The record is looked up by its cell, so it has to move with the item, or a later look-up
        // at the new cell would miss it.
        m_isolaDropInfo->localPos = tileInfo->localPos;
        Data().SaveIsolaStateInfo();
    }
    ShowDrops();
}

// A merge would lose what still waits.
bool IsolaItem::CanMerge() const { return !m_isolaDropInfo && OrdinaryItem::CanMerge(); }

void IsolaItem::ClickPrefaItem() {
    if (!m_itemInfo || m_itemInfo->itemType == FamilyIds::cliffs) {
        ClickAni();
        return UITipsManager::ShowUiTips(Texts::Of(kWontBudge), Tone::No);
    }
    if (!m_isolaDropInfo || m_tileInfo->limit || m_buildInfo)
        return OrdinaryItem::ClickPrefaItem();
    ClickAni();
    PlaceDrops();
}

int IsolaItem::TapHint() const {
    if (m_itemInfo->itemType == FamilyIds::cliffs)
        return kWontBudge;
    return m_isolaDropInfo && !m_tileInfo->limit ? Texts::tapToCollect : OrdinaryItem::TapHint();
}

void IsolaItem::GoBackWork() {
    if (auto drops = std::exchange(m_isolaDropInfo, nullptr))
        IslandCells::RemoveDropInfo(drops);
    OrdinaryItem::GoBackWork();
}

std::vector<std::string> IsolaItem::Unpack(const ItemInfo& info, Vec3 from) {
    DropRows::Drops things;
    // Coins and gems are paid within this loop, so every call pays them again. Of 50 coins and 2
    // of another id, only the 2 go on to the list.
    for (const auto& [id, count] : DropRows::GetDropItemList(info.dropId)) {
        if (id == ItemIds::coins || id == ItemIds::gems)
            Rewards::Earn(ToInt(id), count, from);
        else
            things[id] = count;
    }
    return CommonUtils::AddCreateItemToList(things);
}

// After the last level, nothing more that only earns stars. A bush shows what will come out of it on this island.
std::vector<std::string> IsolaItem::RollDrops() {
    auto items = Unpack(*m_itemInfo, Owner().Position());
    if (IsBush())
        for (std::string& id : items)
            id = Owner().GetUp<IsolaItemCreateCtl>()->DropsAs(*ItemRows::GetItemInfoById(id));
    if (Data().isolaStateInfo->starLevel >= IsolaStateInfo::kLastLevel && !IsBush())
        std::erase_if(items, [](const std::string& id) {
            return ItemRows::GetItemInfoById(id)->itemType == "2001";
        });
    return items;
}

void IsolaItem::CreateOtherDrop() {
    if (m_itemInfo->kindType != kGiver || m_itemInfo->dropId == 0)
        return;
    auto items = RollDrops();
    if (items.empty() || m_isolaDropInfo)
        return;
    m_isolaDropInfo = std::make_shared<IsolaDropInfo>(IsolaDropInfo{m_tileInfo->localPos, items});
    IslandCells::AddDropInToList(m_isolaDropInfo);
    updateCompose();
    // Within this half second a tap may have placed everything, or GoBackWork may have cleared the
    // field. PlaceDrops reads the field unchecked, hence the second look.
    After(&Owner(), 0.5f, [this] {
        if (m_isolaDropInfo)
            PlaceDrops();
    });
}

void IsolaItem::ShowSitePanel(Object& panel) {
    panel.At<Image>("view/btn/row/icon").SetPicture(IsolaDataCtl::staminaIcon);
}

void IsolaItem::PlaceDrops() {
    if (Board().CreateItemByList(m_isolaDropInfo->dropItemList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("drop_object");
    // What remains in the list found no room. It is recorded now, for a bush perhaps for the first
    // time, and waits for another tap.
    if (!m_isolaDropInfo->dropItemList.empty()) {
        IslandCells::AddDropInToList(m_isolaDropInfo);
        return ShowDrops();
    }
    // The field is null before updateCompose runs, so CanMerge no longer refuses on its account.
    // An emptied bush is destroyed instead.
    IslandCells::RemoveDropInfo(std::exchange(m_isolaDropInfo, nullptr));
    HideItemTips();
    if (!IsBush())
        return updateCompose();
    PlayEffect("ItemBursts");
    Owner().Send("DestroyItem");
}

void IsolaItem::ShowDrops() {
    if (m_isolaDropInfo && !m_isolaDropInfo->dropItemList.empty() && !m_tileInfo->limit)
        ShowItemTips(m_isolaDropInfo->dropItemList.front());
}
