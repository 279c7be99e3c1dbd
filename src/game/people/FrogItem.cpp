/*
 * Ties a creature on the map to its saved record, which knows its place, its meal and the time
 * left. Follow() fetches the record and keeps its position current, WatchTheDay() brings up the
 * bubble when the wait is over, and a tap collects the meal, offers a trade or shows the meals.
 * The record is removed when the item goes back to work.
 */
#include "game/people/FrogItem.h"

#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/SpentItem.h"
#include "game/people/MagicFrogDlg.h"

COMPONENT(FrogItem, ItemPrefaScript);

static LastFrogModel& Model() { return LastFrogModel::Instance(); }

static const bool s_class = ItemCreateManager::items.OfIds({"1029", "1041"}, Use<FrogItem>);

void FrogItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    ItemPrefaScript::updateItemSprite(tileInfo);
    if (!tileInfo->limit && !Site())
        Follow();
}

void FrogItem::Built() {
    ItemPrefaScript::Built();
    Follow();
}

// The record goes where the frog goes.
void FrogItem::Follow() {
    // The record is looked up by place only once. After a move the one already held is given the
    // new position, so nothing is searched for where no record lies yet.
    if (!m_lastFrogInfo)
        m_lastFrogInfo = Model().GetLastFrogInfo(m_tileInfo->itemId, m_tileInfo->localPos);
    if (m_lastFrogInfo->localPos != m_tileInfo->localPos) {
        m_lastFrogInfo->localPos = m_tileInfo->localPos;
        Model().lastFrogList.Save();
    }
    ShowLastFrogTips();
}

Task FrogItem::WatchTheDay() {
    for (;;) {
        co_await Seconds(1);
        // Time passes without any event, hence the check each second; it rests once changeId is
        // filled.
        if (m_lastFrogInfo && m_lastFrogInfo->changeId.empty())
            ShowLastFrogTips();
    }
}

void FrogItem::ShowLastFrogTips() {
    if (IsReady())
        ShowItemTips(m_lastFrogInfo->GetChangeId());
    else
        HideItemTips();
}

int FrogItem::TapHint() const { return IsReady() ? Texts::tapToCollect : ItemPrefaScript::TapHint(); }

void FrogItem::ClickPrefaItem() {
    if (!m_lastFrogInfo)
        return ItemPrefaScript::ClickPrefaItem();
    ClickAni();
    // Spent comes first, as IsReady() is false for a spent record and the tap would just show the
    // meals.
    if (m_lastFrogInfo->IsSpent())
        SpentItem::Offer(*this, [this] { ShowMeals(); });
    else if (IsReady())
        ClickLastFrogDrop();
    else
        ShowMeals();
}

void FrogItem::ShowMeals() const {
    if (auto* dialog = DialogManager::Open<MagicFrogDlg>("MagicFrog"))
        dialog->m_lastFrogInfo = m_lastFrogInfo;
}

// Without a free cell it stays chosen.
void FrogItem::ClickLastFrogDrop() {
    std::vector<std::string> meal{m_lastFrogInfo->GetChangeId()};
    // UpdateInfo() must wait until the meal has found its cells; otherwise a full board would use
    // it up.
    if (!Board().CreateItemByList(meal, m_lastFrogInfo->localPos, Owner().Position()))
        return;
    Sounds::Play("drop_object");
    m_lastFrogInfo->UpdateInfo();
    ShowLastFrogTips();
}

void FrogItem::GoBackWork() {
    ItemPrefaScript::GoBackWork();
    // The member is emptied before the removal, so IsReady() turns false and a second call removes
    // nothing.
    if (auto info = std::exchange(m_lastFrogInfo, nullptr))
        Model().RemoveLastFrogInfo(info);
}
