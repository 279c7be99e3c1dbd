#include "game/land/HourLimitItem.h"

#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/LandHourRewardPanel.h"
#include "game/land/SpentItem.h"

COMPONENT(HourLimitItem, ItemPrefaScript);

static LimitItemModel& Model() { return LimitItemModel::Instance(); }

// Friendly things from far away
static const bool s_class = ItemCreateManager::items.OfFamily("903", Use<HourLimitItem>);

void HourLimitItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    ItemPrefaScript::updateItemSprite(tileInfo);
    _hourlimitInfo = GameModelManager::Instance().GetHourLimiInfo(ToInt(tileInfo->itemId));
    if (_hourlimitInfo && !tileInfo->limit && !Site())
        FollowPresents();
}

void HourLimitItem::Built() {
    ItemPrefaScript::Built();
    if (_hourlimitInfo)
        FollowPresents();
}

// The record goes where the item goes.
void HourLimitItem::FollowPresents() {
    if (!_limitItemInfo)
        _limitItemInfo = Model().GetLimitInfo(m_tileInfo->localPos, ToInt(m_tileInfo->itemId));
    if (_limitItemInfo->localpos != m_tileInfo->localPos) {
        _limitItemInfo->localpos = m_tileInfo->localPos;
        Model().limitItemInfos.Save();
    }
    ShowLimitTips();
    UpdateLimitInfo();
}

Task HourLimitItem::WatchTheDay() {
    for (;;) {
        co_await Seconds(1);
        UpdateLimitInfo();
    }
}

void HourLimitItem::UpdateLimitInfo() {
    if (!_limitItemInfo || _limitItemInfo->changTimes >= _hourlimitInfo->lastsdays || !_limitItemInfo->changeId.empty() ||
        _limitItemInfo->GetLeftTime() >= 1)
        return;
    _limitItemInfo->GetChangeId(_hourlimitInfo);
    Model().limitItemInfos.Save();
    ShowLimitTips();
}

void HourLimitItem::ShowLimitTips() {
    if (_limitItemInfo->changeId.empty())
        HideItemTips();
    else
        ShowItemTips(_limitItemInfo->changeId);
}

int HourLimitItem::TapHint() const {
    return _limitItemInfo && !_limitItemInfo->changeId.empty() ? Texts::tapToCollect : ItemPrefaScript::TapHint();
}

void HourLimitItem::ClickPrefaItem() {
    if (!_limitItemInfo)
        return ItemPrefaScript::ClickPrefaItem();
    ClickAni();
    if (!_limitItemInfo->changeId.empty())
        return ClickLimitItemDrop();
    if (_limitItemInfo->changTimes >= _hourlimitInfo->lastsdays)
        SpentItem::Offer(*this, [this] { ShowPresents(); });
    else
        ShowPresents();
}

void HourLimitItem::ShowPresents() const {
    if (auto* panel = DialogManager::Open<LandHourRewardPanel>("LandHourRewardPanel"))
        panel->SetLimitInfo(_hourlimitInfo, _limitItemInfo);
}

// Without a free cell it stays chosen.
void HourLimitItem::ClickLimitItemDrop() {
    std::vector<std::string> reward{_limitItemInfo->changeId};
    if (!Board().CreateItemByList(reward, _limitItemInfo->localpos, Owner().Position()))
        return;
    Sounds::Play("drop_object");
    _limitItemInfo->ResetLimitInfo();
    Model().limitItemInfos.Save();
    ShowLimitTips();
}

void HourLimitItem::GoBackWork() {
    ItemPrefaScript::GoBackWork();
    if (auto info = std::exchange(_limitItemInfo, nullptr))
        Model().RemoveLimitInfo(info);
}
