/*
 * Ties a frog or snail on the map to its record in LastFrogModel, which is found by item and
 * place. Remember has to carry a move over to the record, or a later search by the new place would
 * miss it.
 */
#include "game/life/people/FrogItem.h"

#include "game/core/ItemIds.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/MagicFrogDlg.h"

COMPONENT(FrogItem, DailyItem);

static LastFrogModel& Model() { return LastFrogModel::Instance(); }

static const bool s_class = ItemCreateManager::items.OfIds({ItemIds::frog, ItemIds::snail}, Use<FrogItem>);

void FrogItem::Remember() {
    if (!m_lastFrogInfo)
        m_lastFrogInfo = Model().GetLastFrogInfo(m_tileInfo->itemId, m_tileInfo->localPos);
    if (m_lastFrogInfo->localPos == m_tileInfo->localPos)
        return;
    m_lastFrogInfo->localPos = m_tileInfo->localPos;
    Model().lastFrogList.Save();
}

std::string FrogItem::Present() const {
    // GetChangeId draws and saves a meal, so it is asked only once the wait is over.
    return IsSpent() || m_lastFrogInfo->GetLeftTime() >= 1 ? "" : m_lastFrogInfo->GetChangeId();
}

void FrogItem::ShowPresents() const {
    DialogManager::Open<MagicFrogDlg>("MagicFrog")->m_lastFrogInfo = m_lastFrogInfo;
}
