/*
 * Runs a house on the board through the two states of its ZooRoomInfo record. While it is Ready a
 * tap collects the present; while it is Resting a tap leads to a panel or tells the time left.
 * Collect() sends it to rest and EndRest() makes it ready again, and both call ShowState() last,
 * since effect and bubble are read from the changed record.
 */
#include "game/maps/zoo/ZooRoomItem.h"

#include "engine/core/Object.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemSprite.h"
#include "game/core/CommonUtils.h"
#include "game/core/Texts.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooLessons.h"
#include "game/maps/zoo/ZoomItemCreateCtl.h"
#include "game/ui/ButtonFlights.h"
#include "game/ui/UITipsManager.h"

COMPONENT(ZooRoomItem, ZooPrefabItem);

static const bool s_class = ZoomItemCreateCtl::items.OfKind(ItemInfo::ZooObstacle, Use<ZooRoomItem>);

void ZooRoomItem::OnShow() {
    ZooPrefabItem::OnShow();
    Start(WaitForPresent());
}

// Without a record nobody has moved in.
void ZooRoomItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    ZooPrefabItem::updateItemSprite(tileInfo);
    if (!tileInfo->IsOpen())
        return;
    // Looked up only for an open tile, so m_room stays empty until then and the other methods have
    // to check it.
    m_room = RoleData::Instance().GetZooRoomInfo(tileInfo->itemId);
    if (m_room)
        ShowState();
    else
        After(&Owner(), 0, [this] { Owner().Send("DestroyItem"); });
}

Task ZooRoomItem::WaitForPresent() {
    for (;;) {
        co_await Seconds(1);
        // The loop starts in OnShow(), perhaps before there is a record, hence the check on every
        // round.
        if (m_room && m_room->state == ZooRoomInfo::Resting && m_room->GetLeftTime() == 0)
            EndRest();
    }
}

void ZooRoomItem::EndRest() {
    m_room->state = ZooRoomInfo::Ready;
    m_room->totalTime = 0;
    RoleData::SaveRoleData();
    ShowState();
}

void ZooRoomItem::ShowState() {
    const bool isReady = m_room->state == ZooRoomInfo::Ready;
    Owner().Get<ItemSprite>()->ShowEffects(isReady ? "roomready" : "roomrests");
    if (isReady)
        ShowItemTips(m_room->rewardId);
    else
        HideItemTips();
}

int ZooRoomItem::TapHint() const { return m_room && m_room->state == ZooRoomInfo::Ready ? Texts::tapToCollect : 0; }

void ZooRoomItem::ClickPrefaItem() {
    constexpr int kAllAtOnce = 17;
    if (IsBusy())
        return ZooPrefabItem::ClickPrefaItem();
    ClickAni();
    Sounds::Play("object_tap");
    if (!m_room)
        return;
    if (m_room->state == ZooRoomInfo::Resting) {
        if (!BasePanel::Open("ZooQiDiPanel", Ref<ZooRoomItem>(this)))
            UITipsManager::ShowUiTips(TimeUtil::FormatTime(m_room->GetLeftTime()));
        return;
    }
    // At level 16 only the tapped house is asked, from 17 on every house on the board. Those still
    // resting turn it down in Collect().
    bool all = RoleData::Instance()._level >= kAllAtOnce;
    for (Object* house : all ? Board().GetItemListByKindType(ItemInfo::ZooObstacle) : ItemCreateFactory::Items{&Owner()})
        house->Get<ZooRoomItem>()->Collect();
}

int ZooRoomItem::Gold() const {
    constexpr int kForTheLesson = 15;  // enough for a first look into the shop
    return m_room->itemId == RoleData::firstHouse && m_room->IsNew() ? kForTheLesson : 1;
}

bool ZooRoomItem::Collect() {
    if (!m_room || m_room->state != ZooRoomInfo::Ready)
        return false;
    RoleData& zoo = RoleData::Instance();
    // Asked before Rest(), because the amount depends on whether the record is still new.
    const int gold = Gold();
    m_room->Rest();
    zoo.AddGold(m_room->rewardId, gold);
    ZooLessons::PresentIsTaken();
    PlayEffect("ItemStars");
    Sounds::Play("get_currency");
    ButtonFlights::FlyItemToBag(m_room->rewardId, Owner().Position());
    ShowState();
    return true;
}
