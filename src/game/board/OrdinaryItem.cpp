#include "game/board/OrdinaryItem.h"

#include "engine/core/Object.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemTaps.h"
#include "game/board/Workers.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"

COMPONENT(OrdinaryItem, BaseItem, GoBackWork, DestroyPanel, StartJianZao, DelayShowCdUI);

// A record that something else has left on its cell isn't its own.
template <class R>
static R OwnRecord(R record, const std::string& itemId) {
    return record && record->itemId == itemId ? record : nullptr;
}

void OrdinaryItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Only now: later the cell may still have the record of another item that is just changing places with this one.
    if (!m_tileInfo) {
        m_buildInfo = OwnRecord(Board().Sites().GetBuildinfoByLocalPos(tileInfo->localPos), tileInfo->itemId);
        m_boxStateInfo = OwnRecord(Board().Chests().GetBoxStateInfo(tileInfo->localPos), tileInfo->itemId);
        if (m_buildInfo && m_buildInfo->state == BuildInfo::Running)
            m_worker = Board().Staff().At(tileInfo->localPos);
        if (m_buildInfo)
            EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &OrdinaryItem::ShowWhoComes});
    }
    BaseItem::updateItemSprite(tileInfo);
    if (m_buildInfo)
        FollowSite();
    if (m_boxStateInfo)
        FollowChest();
}

// A merge would lose what an open chest still holds, and a site isn't yet what it will be.
bool OrdinaryItem::CanMerge() const { return !m_boxStateInfo && !m_buildInfo && BaseItem::CanMerge(); }

void OrdinaryItem::ClickPrefaItem() {
    ClickAni();
    if (!m_itemInfo)
        return;
    if (m_tileInfo->limit)
        return ShowLimitOpenTips();
    if (m_buildInfo)
        return ShowCdUI();
    if (!Board().Taps().Tap(*this))
        Sounds::Play("object_tap");
}

int OrdinaryItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    if (m_buildInfo)
        return m_buildInfo->state == BuildInfo::Waiting ? Texts::sendWorker : Texts::workerIsBusy;
    return Board().Taps().HintOf(*m_itemInfo);
}

void OrdinaryItem::DestroyPanel() { ItemPanel::Close(&Owner()); }

void OrdinaryItem::GoBackWork() {
    if (auto info = std::exchange(m_boxStateInfo, nullptr))
        Board().Chests().RemoveFromList(info);
    if (m_buildInfo) {
        if (m_countDown)
            m_countDown->End();
        FreeWorker();
        Board().Sites().RemoveBuildInfo(std::exchange(m_buildInfo, nullptr));
    }
}
