#include "game/land/ItemPrefaScript.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemTaps.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Texts.h"

COMPONENT(ItemPrefaScript, BaseItem, GoBackWork, DestroyPanel, StartJianZao, ClickUseRedWork, DelayShowCdUI);

// A record that something else has left on its cell isn't its own.
template <class R>
static R OwnRecord(R record, const std::string& itemId) {
    return record && record->itemId == itemId ? record : nullptr;
}

void ItemPrefaScript::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Only now: later the cell may still have the record of another item that is just changing places with this one.
    if (!m_tileInfo) {
        m_buildInfo = OwnRecord(BuildModel::Instance().GetBuildinfoByLocalPos(tileInfo->localPos), tileInfo->itemId);
        m_boxStateInfo = OwnRecord(BoxModel::Instance().GetBoxStateInfo(tileInfo->localPos), tileInfo->itemId);
        if (m_buildInfo)
            EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &ItemPrefaScript::UpdateRedIcon});
    }
    BaseItem::updateItemSprite(tileInfo);
    if (m_buildInfo)
        FollowSite();
    if (m_boxStateInfo)
        FollowChest();
}

// Three of the last of a family bring a storybook friend, whose face it bears.
void ItemPrefaScript::ShowLook() {
    BaseItem::ShowLook();
    if (m_roleIcon)
        m_roleIcon->Destroy();
    Rec<ItemInfo> next = m_itemInfo ? GameModelManager::Instance().GetItemInfoById(m_itemInfo->composeId) : nullptr;
    if (!next || !next->IsFriend() || Rests())
        return;
    m_roleIcon = Layouts::Create("RoleIcon", &Owner());
    m_roleIcon->Find("head")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(next->itemId));
}

// A merge would lose what an open chest still holds, and a site isn't yet what it will be.
bool ItemPrefaScript::CanMerge() const { return !m_boxStateInfo && !m_buildInfo && BaseItem::CanMerge(); }

void ItemPrefaScript::ClickPrefaItem() {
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

int ItemPrefaScript::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    if (m_buildInfo)
        return m_buildInfo->state == BuildInfo::Waiting ? Texts::sendWorker : Texts::workerIsBusy;
    return Board().Taps().HintOf(*m_itemInfo);
}

void ItemPrefaScript::DestroyPanel() { ItemPanel::Close(&Owner()); }

void ItemPrefaScript::GoBackWork() {
    if (auto info = std::exchange(m_boxStateInfo, nullptr))
        BoxModel::Instance().RemoveFromList(info);
    if (m_buildInfo) {
        if (m_countDown)
            m_countDown->End();
        FreeWorker();
        BuildModel::Instance().RemoveBuildInfo(std::exchange(m_buildInfo, nullptr));
    }
}
