/*
 * Ties a daily item to its row and to a saved record of its days and present. Remember finds both,
 * Present draws what is due, and Taken resets the record for the next round. Each of these saves
 * the model when it has changed the record.
 */
#include "game/land/HourLimitItem.h"

#include "engine/core/Strings.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/LandHourRewardPanel.h"

COMPONENT(HourLimitItem, DailyItem);

static LimitItemModel& Model() { return LimitItemModel::Instance(); }

static const bool s_class = ItemCreateManager::items.OfFamily("903", Use<HourLimitItem>);
constexpr const char* kFairylandGate = "2454";
static const bool s_gate = ItemCreateManager::items.OfIds({kFairylandGate}, Use<HourLimitItem>);

void HourLimitItem::Remember() {
    _hourlimitInfo = ProducerRows::GetHourLimiInfo(ToInt(m_tileInfo->itemId));
    if (!_hourlimitInfo)
        return;
    if (!_limitItemInfo)
        _limitItemInfo = Model().GetLimitInfo(m_tileInfo->localPos, ToInt(m_tileInfo->itemId));
    // The record is looked up by cell and id, so after a move it must be given the new cell, or it
    // wouldn't be found there later.
    if (_limitItemInfo->localpos == m_tileInfo->localPos)
        return;
    _limitItemInfo->localpos = m_tileInfo->localPos;
    Model().limitItemInfos.Save();
}

// Drawn when the day is over, and kept until it is taken.
std::string HourLimitItem::Present() const {
    // A present already drawn is kept, and the new one is saved at once, so asking again can't
    // draw another.
    if (_limitItemInfo->changeId.empty() && !IsSpent() && _limitItemInfo->GetLeftTime() < 1) {
        _limitItemInfo->GetChangeId(_hourlimitInfo);
        Model().limitItemInfos.Save();
    }
    return _limitItemInfo->changeId;
}

void HourLimitItem::Taken() {
    _limitItemInfo->ResetLimitInfo();
    Model().limitItemInfos.Save();
}

void HourLimitItem::ShowPresents() const {
    DialogManager::Open<LandHourRewardPanel>("LandHourRewardPanel")->SetLimitInfo(_hourlimitInfo, _limitItemInfo);
}
