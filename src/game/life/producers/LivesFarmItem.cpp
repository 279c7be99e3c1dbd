/*
 * Runs an animal house on the map, from gathering its parts through building it to keeping animals
 * in it. Its state is a record of LivesFarmsModel: changes go through the model, and ShowState
 * draws the house from the record, so Follow must have fetched that first. Swallow takes in parts
 * or animals dropped on the house, BuildBegins, WorkStopped and WorkOver carry the building along,
 * and Tapped answers according to the state. In a finished house LiveFarmProduce looks after each
 * stall and reports a harvest back through Harvested.
 */
#include "game/life/producers/LivesFarmItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/Feast.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/LiveFarmProduce.h"
#include "game/life/producers/StatueDlg.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"

COMPONENT(LivesFarmItem, ProducerItem, Harvested);

// Setting this constant at program start is what registers the class for both houses; the value
// itself carries nothing.
static const bool s_class =
    ItemCreateManager::items.OfIds({ItemIds::cowShed, ItemIds::coop}, Use<LivesFarmItem>);

using State = LivesFarmsStateInfo;

static LivesFarmsModel& Farms() { return LivesFarmsModel::Instance(); }
static std::string Icon(const std::string& itemId) { return ItemRows::IconOf(itemId); }

void LivesFarmItem::OnCreate() {
    EventManager::addEventListener(EventType::ACTIVELIVEFARMS, {this, &LivesFarmItem::OnPartsChanged});
}

void LivesFarmItem::OnPartsChanged(const EventData& event) {
    // The event may carry the record of another house, and then nothing needs redrawing.
    if (auto* farm = event.data.If<Rec<State>>(); farm && *farm == m_info)
        ShowState();
}

// The record is found by the item's id, not by its cell.
void LivesFarmItem::Follow() { m_info = Farms().GetLiveFarmSateInfoByItemId(m_tileInfo->itemId); }

void LivesFarmItem::ShowState() {
    ShowMarks();
    // Each state adds only what it needs, so the parts and bubble of the state before must be
    // cleared first.
    Shape().HideParts();
    Shape().HideBubble();
    switch (m_info->state) {
    case State::Assembled:
        Shape().Show(Stage::Waiting);
        Shape().ShowParts(m_info->preItemId, State::kParts, 0);
        return Shape().ShowBuilder(WhoComes());
    case State::Building:
        Shape().Show(Stage::Building);
        return ShowClock();
    case State::Built:
        Shape().Show(Stage::Working);
        return ShowStalls();
    default:
        Shape().Show(Stage::Dreaming);
        Shape().ShowParts(m_info->preItemId, m_info->curItemNum, m_info->preItemNum);
        if (!m_tileInfo->limit)
            Shape().ShowWish(Icon(m_info->preItemId), ToText(m_info->curItemNum) + "/" + ToText(State::kParts));
    }
}

// Sending a spent animal home is what costs stamina in a finished house.
bool LivesFarmItem::TakesStamina() const {
    return std::ranges::any_of(m_info->liveFarmsList, [](const auto& stall) { return stall->state == LivesFramsInfo::Spent; });
}

// Beside it stands what it has room for, or who waits.
void LivesFarmItem::ShowStalls() {
    if (!m_stalls) {
        m_stalls = Layouts::Create("LiveFarmStalls", &Owner());
        // UpdateSortOrder passes over stalls that don't exist yet, so new ones have to be put in
        // order here.
        UpdateSortOrder(0);
    }
    int taken = 0;
    for (const auto& stall : m_info->liveFarmsList) {
        // Adds one for each stall that isn't empty. A spent animal still counts, because it holds
        // its stall until it is sent home.
        taken += stall->state != LivesFramsInfo::Empty;
        // The stall's position picks the child of the layout, so the order of the list doesn't
        // matter, but each position needs a child.
        m_stalls->ChildAt(stall->position)->Get<LiveFarmProduce>()->UpdateLiveFarmInfo(stall, *this);
    }
    std::string animal = Icon(LivesFarmsModel::AnimalOf(m_info->itemId));
    // With two stalls taken the bubble shows 2 out of all. Once all are taken it shows how many
    // animals wait, such as "+3", or nothing if none do.
    if (taken < State::kStalls)
        Shape().ShowWish(animal, ToText(taken) + "/" + ToText(State::kStalls));
    else if (m_info->leftItemNum > 0)
        Shape().ShowWish(animal, "+" + ToText(m_info->leftItemNum));
}

void LivesFarmItem::UpdateSortOrder(int index) {
    // The base class goes first, since the stalls take their layer and order from the house's
    // sprite. One above it puts the animals in front of the house.
    ProducerItem::UpdateSortOrder(index);
    if (!m_stalls)
        return;
    auto sprite = Owner().Get<Sprite>();
    m_stalls->Get<SortingGroup>()->SetLayer(sprite->GetLayer());
    m_stalls->Get<SortingGroup>()->SetOrder(sprite->Order() + 1);
}

int LivesFarmItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    if (HasGoods())
        return Texts::tapToCollect;
    // Reached only when no stall has goods, so a house with one animal ready and another growing
    // invites the player to collect.
    if (std::ranges::any_of(m_info->liveFarmsList, [](const auto& stall) { return stall->state == LivesFramsInfo::Growing; }))
        return kNotReadyYet;
    return m_info->state == State::Assembled ? Texts::sendWorker : m_info->state == State::Building ? Texts::workerIsBusy : 0;
}

bool LivesFarmItem::HasGoods() const {
    return std::ranges::any_of(m_info->liveFarmsList, [](const auto& stall) { return stall->HasGoods(); });
}

// Of all animals, as far as there is room
void LivesFarmItem::TakeGoods() {
    // Ends at the first stall whose goods can't be placed; the rest keep theirs for another tap.
    for (const auto& stall : m_info->liveFarmsList)
        if (stall->HasGoods() && !m_stalls->ChildAt(stall->position)->Get<LiveFarmProduce>()->Take())
            return;
}

// Where the animals have gone that find no stall.
static void ExplainWaiting(const std::string& farmId) {
    constexpr int kCows = 1804, kHens = 1805;
    if (Object* tips = DialogManager::Open("LiveFarmTips"))
        tips->At<Label>("view/desc").SetText(Texts::Of(farmId == ItemIds::coop ? kHens : kCows));
}

// The order of the cases decides what a tap means when several apply. Goods come before waiting
// animals, so those are explained only when there is nothing to collect.
void LivesFarmItem::Tapped() {
    if (AwaitsBuilder())
        ShowBuildPanel();
    else if (m_info->state == State::Building)
        ClickClock();
    else if (HasGoods())
        TakeGoods();
    else if (m_info->leftItemNum > 0)
        ExplainWaiting(m_info->itemId);
    else
        StatueDlg::Explain(m_info->state == State::Built ? *ItemRows::GetItemInfoById(LivesFarmsModel::AnimalOf(m_info->itemId)) : *m_itemInfo);
}

// A finished house wants its animal even when all stalls are taken, and the surplus is counted in
// leftItemNum. Before that it wants parts, but only while it is collecting them.
bool LivesFarmItem::Wants(const ItemInfo& item) const {
    return m_info->state == State::Built ? item.itemId == LivesFarmsModel::AnimalOf(m_info->itemId)
                                         : m_info->state == State::Collecting && item.itemId == m_info->preItemId;
}

bool LivesFarmItem::Swallow(BaseMoveCtl& item) {
    if (!Wants(*item.Info()))
        return false;
    // Read before the model changes the record, so that the welcome below depends on what the
    // house was when the item was dropped.
    bool animal = m_info->state == State::Built;
    if (animal)
        Farms().TakeIn(m_info);
    else
        Farms().AddPart(m_info);
    TakeAway(item);
    Farms().CountParts();
    ShowState();
    if (animal)
        Welcome();
    return true;
}

// The first time that all stalls are taken the player is told where others go.
void LivesFarmItem::Welcome() {
    constexpr const char* kTold = "isOpenLiveTips";
    Sounds::Play("niupengjipeng");
    Sequence joy = Sequence::On(&Owner());
    joy.Append(ScaleTo(&Owner(), {1.1f, 0.9f, 1}, 0.2f)).Append(ScaleTo(&Owner(), 1, 0.2f)).SetLoops(3);
    // Comes after the animal was taken in, so the one that fills the last stall sets it off. The
    // stored mark is shared by both kinds of house, so the player is told once in all.
    if (m_info->GetEmptyFarmInfo() || Store::Int(kTold) != 0)
        return;
    Store::SetInt(kTold, 1);
    ExplainWaiting(m_info->itemId);
}

// Building

// What was gathered to build it is of no more use.
void LivesFarmItem::BuildBegins() {
    constexpr int kCowParts = 9, kHenParts = 10;
    Farms().Build(m_info);
    ItemCreateManager::Instance()->ChangeItemByKindType(m_info->itemId == ItemIds::coop ? kHenParts : kCowParts);
}

// Gives up the building: the model is told first, so that ShowState at the end draws the state it
// has gone back to.
void LivesFarmItem::WorkStopped() {
    Farms().Stop(m_info);
    FreeWorker();
    EndClock();
    ShowState();
}

void LivesFarmItem::WorkOver() {
    // A call that comes when the house isn't being built must not pay the rewards below again.
    if (m_info->state != State::Building)
        return;
    // Lives until the method ends and so spans all the rewards given below.
    const FlyingReward::Later later(kFeast);
    Farms().Complete(m_info);
    FreeWorker();
    EndClock();
    GameData::Instance().updateTuJianReward(m_itemInfo->itemId, 1, Owner().Position());
    PlayAddItem();
    Board().Pay(*m_itemInfo, Owner().Position());
    built(*this, m_itemInfo->needTime);
    Hooks::mainTask(15, m_info->itemId);
    if (m_info->itemId == ItemIds::cowShed)
        Hooks::newbieTask(24, 1);
    Sounds::Play("time_get");
    ShowState();
    Celebrate(*this);
}

// Animals

void LivesFarmItem::Harvested(const Rec<LivesFramsInfo>& stall) {
    // The model books the harvest and returns the experience to pay out. It has to run before
    // ShowState, which draws the stall's new state.
    Rewards::Earn(ItemIds::kExperience, Farms().Harvested(m_info, stall), Owner().Position());
    ShowState();
}
