/*
 * Takes an island's two traders round a circle: they get a wish, the player pays for it, what they
 * give lies in the task's dropList until it fits on the board, and then the next wish comes. That
 * state belongs to the island's task and not to this item, so Owes and NeedsNow read it afresh
 * each time. StartExchange fills dropList and DropItem empties it; both save.
 */
#include "game/maps/island/LandNpcItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItemCreateCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

COMPONENT(LandNpcItem, LandPerson);

static const bool s_class = IsolaItemCreateCtl::items.OfFamily("2007", Use<LandNpcItem>) &&
                            IsolaItemCreateCtl::items.OfFamily("2008", Use<LandNpcItem>);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kGiveThem = 97002;

// Type 2007 is trader 1 and 2008 is trader 2; Find goes the other way and has to agree.
int LandNpcItem::Trader() const { return m_itemInfo->itemType == "2007" ? 1 : 2; }

LandNpcItem* LandNpcItem::Find(int trader) {
    auto board = ItemCreateFactory::Shown();
    return board ? PartOf<LandNpcItem>(board->GetItemByItemType(trader == 1 ? "2007" : "2008")) : nullptr;
}

// Null without an island, so whoever uses it has to check.
Rec<NpcExchangTask> LandNpcItem::Task() const {
    auto island = Data().Island();
    return island ? island->TaskOf(Trader()) : nullptr;
}

bool LandNpcItem::Owes() const { return Task() && !Task()->dropList.empty(); }

// Whoever has no wish yet gets one as soon as the player can reach them.
void LandNpcItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    LandPerson::updateItemSprite(tileInfo);
    // Goods that are still owed come first: a new wish is drawn only when neither they nor an old
    // wish are left.
    if (!tileInfo->limit && tileInfo->IsOpen() && !Owes() && NeedsNow().empty()) {
        IslandTasks::UpdateNpcTask(Trader());
        SideButtons::Update();
    }
    ShowNeeds();
}

LandNpcItem::Needs LandNpcItem::NeedsNow() const {
    Needs needs;
    // Without a task or its row the list stays empty, and empty means no wish wherever it is read.
    if (auto row = Task() ? IslandTasks::GetLandExchangTaskInfo(Task()->taskid) : nullptr)
        for (const ItemReawrdInfo& need : row->GetNeedItems())
            needs.emplace_back(ToText(need.itemId), need.itemNum);
    return needs;
}

// Nobody is invited to give away what they need for something that they have yet to make.
bool LandNpcItem::Invites() const {
    const auto& made = Data().isolaStateInfo->tempActivityItemList;
    return CheckAllComplete() && std::ranges::all_of(NeedsNow(), [&](const auto& need) {
        // An item with no composeId passes. One whose composeId isn't in tempActivityItemList yet
        // holds back the arrow, but not the trade, since StartExchange asks only CheckAllComplete.
        const std::string next = ItemRows::GetItemInfoById(need.first)->composeId;
        return next.empty() || Holds(made, ToInt(next));
    });
}

void LandNpcItem::ShowNeeds() {
    // The old tip goes first; then there is either nothing, the wish, or the first thing owed.
    HideItemTips();
    if (m_tileInfo->limit || !m_tileInfo->IsOpen() || NeedsNow().empty())
        return HideWish();
    if (!Owes())
        return ShowWish();
    HideWish();
    ShowItemTips(Task()->dropList.front());
}

int LandNpcItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    return Owes() ? Texts::tapToCollect : kGiveThem;
}

void LandNpcItem::ClickTips() {
    if (Owes())
        DropItem();
    else
        DialogManager::Call("OpenLandExchangePanel", Trader() - 1);
}

// All of it is done and saved before anything flies.
void LandNpcItem::StartExchange() {
    constexpr float kFlight = 0.4f;
    auto task = Task();
    auto row = task ? IslandTasks::GetLandExchangTaskInfo(task->taskid) : nullptr;
    // Owes also stops a second trade during the flight, as dropList is filled before it begins.
    if (!row || Owes() || !CheckAllComplete())
        return;
    EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position());
    for (const auto& [id, count] : NeedsNow())
        Take(id, count);
    // One entry for each piece: a reward of 3 of one item is entered three times, so each can find
    // a place by itself.
    for (const ItemReawrdInfo& reward : row->GetRewardItems())
        task->dropList.insert(task->dropList.end(), size_t(reward.itemNum), ToText(reward.itemId));
    Data().SaveIsolaStateInfo();
    if (Trader() == 1)
        IslandTasks::UpdateMainTaskNpcExchange();
    HideWish();
    Sounds::Play("order_complete");
    After(&Owner(), kFlight, [this] {
        ClickAni();
        PlayEffect("ItemBursts");
        DropItem();
    });
}

// What finds no room waits. With the last of it they want something new.
void LandNpcItem::DropItem() {
    auto task = Task();
    if (!task || task->dropList.empty())
        return;
    // What is placed leaves the list and the rest is still owed: with three pieces and room for
    // two, one stays and a tap tries again.
    if (Board().CreateItemByList(task->dropList, m_tileInfo->localPos, Owner().Position()))
        Sounds::Play("drop_object");
    // Drawn before the save and before ShowNeeds, so both already have the new wish.
    if (task->dropList.empty())
        IslandTasks::UpdateNpcTask(Trader());
    Data().SaveIsolaStateInfo();
    ShowNeeds();
}
