/*
 * Takes a field through harvests, growth, withering and clearing. Follow() ties it to its record
 * in FarmModel, and the state there decides what a tap does: harvest, show the growth, touch the
 * clock or offer to clear. FarmModel changes the state, and ShowState() has to follow so that
 * picture, clock, worker and tips agree with it. When time is up, WorkOver() makes a growing field
 * ripe and a clearing one cleared; the last harvest removes the item.
 */
#include "game/life/producers/FarmItem.h"

#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/board/ItemPanel.h"
#include "game/board/Workers.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/DropRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/GrowthPanel.h"
#include "game/ui/Rewards.h"

COMPONENT(FarmItem, ProducerItem, GoBackWork, ShowJianTouGuide, ClickCaiJi);

static const bool s_class = ItemCreateManager::items.OfKind(ItemInfo::Field, Use<FarmItem>);

using State = FarmStateInfo;

static FarmModel& Farms() { return FarmModel::Instance(); }

// Nobody needs crops before the first orders come.
static bool OrdersAreOpen() {
    constexpr int kOrders = 1;
    return GameData::Instance().playInfo->FunIsOpen(kOrders);
}

void FarmItem::OnCreate() {
    EventManager::addEventListener(EventType::OPENFASTFRAMINGACT, {this, &FarmItem::ReduceTime});
    EventManager::addEventListener(EventType::OPENFUNEVENT, {this, &FarmItem::OnFunctionOpen});
}

void FarmItem::OnFunctionOpen(const EventData&) {
    // The event can come before Follow() has found a record, and then there is nothing to draw.
    if (m_stateInfo)
        ShowState();
}

// Something makes growing quicker from now on.
void FarmItem::ReduceTime(const EventData&) {
    // Only growth is shortened; a clearing that runs keeps its length.
    if (!m_stateInfo || m_stateInfo->state != State::Growing)
        return;
    m_stateInfo->leftTime = FarmModel::GrowingTime(m_stateInfo->leftTime);
    Save();
}

// Goes straight to BaseItem, so nothing of a large producer's look is added; ShowState() sets the
// picture.
void FarmItem::ShowLook() { BaseItem::ShowLook(); }

// The record goes where the field goes.
void FarmItem::Follow() {
    if (!m_stateInfo)
        m_stateInfo = Farms().GetFarmStateInfo(m_tileInfo->localPos);
    // A record already kept for this cell is taken over. Only where there is none does a new one
    // begin, ripe at once.
    if (!m_stateInfo)
        m_stateInfo = Farms().Create(m_tileInfo->itemId, m_tileInfo->localPos);
    else if (m_stateInfo->localplace != m_tileInfo->localPos)
        Farms().Move(m_stateInfo, m_tileInfo->localPos);
}

void FarmItem::GoBackWork() {
    if (!m_stateInfo)
        return;
    EndClock();
    FreeWorker();
    // The member is emptied as the record leaves the list, so a second call stops at the check
    // above. Clock and worker are let go while the record is still there.
    Farms().Remove(std::exchange(m_stateInfo, nullptr));
}

void FarmItem::ShowState() {
    ShowMarks();
    Rec<FarmInfo> row = m_stateInfo->Row();
    int state = m_stateInfo->state;
    // This refers into the record or the row, so row has to stay a named pointer: Row() may hand
    // out a fresh one that nobody else holds.
    const std::string& picture = state == State::Ripe ? m_stateInfo->itemId : state == State::Growing ? row->icon1 : row->icon2;
    Owner().Get<Sprite>()->SetPicture("itemIcon/" + picture);
    if (state == State::Growing || state == State::Clearing)
        ShowClock();
    // The worker stands there just while the field is being cleared. Asking for m_worker keeps
    // repeated calls from adding a second one.
    if (state != State::Clearing && m_worker)
        Workers::Leave(std::exchange(m_worker, nullptr));
    else if (state == State::Clearing && !m_worker)
        m_worker = ProducerLook::AddWorker(&Owner(), {0.5f, -0.22f});
    // Both states have goods to take, but only the first of them is shown, and none on a limited
    // tile or before orders open.
    bool ready = state == State::Ripe || state == State::Cleared;
    if (ready && !m_stateInfo->itemList.empty() && !m_tileInfo->limit && OrdersAreOpen())
        ShowItemTips(m_stateInfo->itemList.front());
    else
        HideItemTips();
    if (ready && GameData::Instance().guidId == 8)
        ShowJianTouGuide();
}

void FarmItem::ShowJianTouGuide() {
    if (m_stateInfo->state == State::Ripe)
        Owner().Send("ShowJianTouGuid");
}

int FarmItem::TapHint() const {
    constexpr int kWornOut = 151551;
    if (m_tileInfo->limit || !OrdersAreOpen())
        return BaseItem::TapHint();
    switch (m_stateInfo->state) {
    case State::Withered: return kWornOut;
    case State::Clearing: return Texts::workerIsBusy;
    case State::Growing: return kNotReadyYet;
    default: return Texts::tapToCollect;
    }
}

// To clear it away
bool FarmItem::LacksWorker() const { return TakesStamina() && !Board().Staff().AnyFree(); }

void FarmItem::Tapped() {
    if (!OrdersAreOpen())
        return;
    switch (m_stateInfo->state) {
    case State::Growing:
        return GrowthPanel::Toggle(&Owner(), *m_stateInfo->Row(), m_stateInfo->clickTime, Work(), [this] { ClickClock(); });
    case State::Clearing: return ClickClock();
    case State::Withered: return ShowChanChuUI();
    // Ripe and cleared fields both come here.
    default: Harvest();
    }
}

void FarmItem::Harvest() {
    Owner().Send("HideJianTou");
    // If the goods don't all find a place, the state stays, so no growth starts and no experience
    // is paid.
    if (!Place(m_stateInfo->itemList))
        return ShowState();
    if (m_stateInfo->state == State::Ripe) {
        Farms().Harvested(m_stateInfo);
        ShowState();
        return OfferFinishNow();
    }
    // Only a cleared field gets this far, as a ripe one has returned above. The item goes last,
    // since its owner is still needed for the reward.
    int exp = m_stateInfo->Row()->addExp2;
    Rewards::Earn(ItemIds::kExperience, exp, Owner().Position());
    ShowAddItem(ItemIds::experience, exp);
    Owner().Send("DestroyItem");
}

// Clearing

void FarmItem::ShowChanChuUI() {
    constexpr int kClear = 960;
    Object* panel = ItemPanel::Toggle("CaiJiTips", &Owner());
    if (!panel)
        return;
    Rec<FarmInfo> row = m_stateInfo->Row();
    panel->At<Label>("view/time").SetText(Texts::Of(kClear) + "  " + TimeUtil::FormatTime(row->needTime2));
    ItemPanel::ShowGoods(*panel, DropRows::DropAllItemType(row->dropId2));
    panel->Find("view/bar")->SetActive(false);
    panel->At<Label>("view/btn/row/text").SetText(ToText(row->needTiLi));
}

void FarmItem::ClickCaiJi() {
    int cost = m_stateInfo->Row()->needTiLi;
    // The worker is checked before Clear(), which takes the stamina; the other way round, stamina
    // could be spent with nobody to send.
    if (!HasFreeWorker() || !Farms().Clear(m_stateInfo))
        return;
    SendWorker();
    UserTiLiScore(cost);
    DestroyPanel();
    ShowState();
}

void FarmItem::WorkOver() {
    if (m_stateInfo->state == State::Growing)
        Farms().Ripen(m_stateInfo);
    else if (m_stateInfo->state == State::Clearing)
        Farms().Cleared(m_stateInfo);
    FreeWorker();
    EndClock();
    DestroyPanel();
    PlayComoseEffect();
    // Comes after the state has changed, and so also takes away the worker who cleared the field.
    ShowState();
}
