/*
 * Gives the item factory what is particular to the main map: where its records live, how a merge
 * pays, where drops land and what they turn into. An item that comes onto an unlocked cell passes
 * through Arrives, which enters it in the picture book, counts it for tasks, fires the arrived
 * hook and at last tells the stories. Level-ups and new friends are heard between OnShow and
 * OnHide. The pointing methods at the end look an item up and hand it to PointAt.
 */
#include "game/land/ItemCreateManager.h"

#include <algorithm>
#include <set>

#include "engine/app/App.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/MergeExp.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/Deliveries.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/land/DragCtl.h"
#include "game/land/InSight.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/MaxMineraItem.h"
#include "game/land/Parachute.h"
#include "game/land/PointAt.h"
#include "game/story/Stories.h"
#include "game/ui/Rewards.h"

COMPONENT(ItemCreateManager, ItemCreateFactory, ShowJianTou);

constexpr int kFirstFriendTask = 1080;

void ItemCreateManager::OnCreate() {
    s_instance = this;
    Parachute::Begin();
    for (Signal<>* leaving : {&App::paused, &App::quitting})
        leaving->Listen(this, Parachute::NoteSites);
}

void ItemCreateManager::OnShow() {
    ItemCreateFactory::OnShow();
    Hear(true);
}

void ItemCreateManager::OnFirstFrame() { MaxMineraItem::Create(); }

void ItemCreateManager::OnHide() {
    ItemCreateFactory::OnHide();
    Hear(false);
}

// Adding and removing go through the same table, so what OnShow registers is just what OnHide
// takes away again.
void ItemCreateManager::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATELEVELUP, &ItemCreateManager::OnLevelUp},
        {EventType::COMPOSEROLEISOK, &ItemCreateManager::OnFriendCame},
    });
}

// What belongs to the board

GameMapInfoManager& ItemCreateManager::Map() const { return GlobalManager::mainMapCtl(); }

BuildSites& ItemCreateManager::Sites() const { return BuildModel::Instance(); }

OpenChests& ItemCreateManager::Chests() const { return BoxModel::Instance(); }

Deliveries* ItemCreateManager::Parcels() const { return &Deliveries::Main(); }

void ItemCreateManager::AddOrdinary(Object& item) const { item.Add<ItemPrefaScript>(); }

BaseMoveCtl& ItemCreateManager::AddMove(Object& item) const { return item.Add<DragCtl>(); }

// The experience earned is the points that MergeExp makes of addExp, while the coins are taken
// from the row unchanged.
void ItemCreateManager::Pay(const ItemInfo& info, Vec3 from) {
    const MergeExp experience = MergeExp::Of(info.addExp);
    experience.Keep();
    Rewards::Earn(ItemIds::kExperience, experience.points, from);
    Rewards::Earn(ItemIds::kCoins, info.addCoin, from);
}

// Farms and statues stand on their land before they are built. Then they come into the picture book.
static bool GrowsInPlace(const ItemInfo& info) {
    return info.kindType == ItemInfo::Statue || info.itemId == ItemIds::cowShed || info.itemId == ItemIds::coop;
}

// A statue, cow shed or coop counts as none while its book state is 0, however many stand on the
// map, because it is there before it is built. Other ids, and unknown ones, take the factory's
// count.
int ItemCreateManager::GetItemNumById(const std::string& id) const {
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(id);
    if (!info || !GrowsInPlace(*info))
        return ItemCreateFactory::GetItemNumById(id);
    return PlayerView::Now().bookState(id) != 0 ? int(GetItemListById(id).size()) : 0;
}

// What comes onto it

void ItemCreateManager::Arrives(const ItemInfo& info, Object* item, Came way) {
    constexpr Some<Came> kTold{Came::Freed, Came::Dropped, Came::Made, Came::Begun, Came::Left};
    const MapTileInfo& tile = *item->Get<BaseItem>()->Tile();
    // On a locked cell nothing is counted or told yet.
    if (tile.limit)
        return;
    // A thing on a cell with a building record is not entered yet, and one that grows in place is
    // left out here altogether.
    if (!GrowsInPlace(info) && !Sites().GetBuildinfoByLocalPos(tile.localPos))
        GameData::Instance().updateTuJianReward(info.itemId, 1, item->Position());
    CountTasks(info, way);
    arrived(way, info, item);
    if (kTold.Has(way))
        Stories::ItemMade(info.itemId);
}

// What a merge leaves counts like what it makes.
void ItemCreateManager::CountTasks(const ItemInfo& info, Came way) {
    constexpr Some<Came> kMerged{Came::Made, Came::Begun, Came::Left};
    if (kNew.Has(way) && info.kindType == ItemInfo::Chest)
        Hooks::newbieTask(7, 1);
    if (kNew.Has(way) && info.kindType == ItemInfo::RichTree)
        Hooks::newbieTask(22, 1);
    bool merged = kMerged.Has(way), first = merged && info.itemId == ItemIds::littleRed;
    // Chests and rich trees have been counted above for each way in kNew; from here on just merges
    // and drops matter.
    if (!merged && way != Came::Dropped)
        return;
    // A merged friend other than littleRed counts under 2, then 32 and 13. A merged thing with a
    // needTime of 60 that is no friend gets just 32 and 13, as it still has to be built, while one
    // with 0 also gets 1. A dropped thing gets 1 and 32, whatever its needTime.
    if (merged && info.IsFriend() && !first)
        Hooks::mainTask(2, info.itemId);
    else if (!merged || info.needTime == 0)
        Hooks::mainTask(1, info.itemId);
    Hooks::mainTask(32, info.itemId);
    if (merged)
        Hooks::mainTask(13, info.itemId);
    if (!first)
        return;
    // littleRed skipped the count under 2 above, since its task is created only here and has to
    // exist before that count is reported. It is finished 0.6 seconds later, by a timer tied to
    // this object.
    TaskModel::Instance().CreateTaskInfo(kFirstFriendTask);
    Hooks::mainTask(2, info.itemId);
    After(&Owner(), 0.6f, [] { TaskModel::Instance().Finish(kFirstFriendTask); });
}

void ItemCreateManager::Found(const std::string& itemId) { Stories::ItemFound(itemId); }

// A meal, or what somebody has to find and work off
static bool WantsToBeSeen(const std::string& itemId) {
    const Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    return TaskRows::GetOrderInfoByItemId(itemId) || (info && info->kindType == ItemInfo::RichTree && info->composeId.empty());
}

// In the area that the player prefers for it, if there is one; otherwise as near as can be, and some where one sees them.
Rec<MapTileInfo> ItemCreateManager::DropTile(const std::string& itemId, Cell from) const {
    // An area of 0 means no preference. Then a meal or a tree to be worked off goes where InSight
    // finds a cell, and the rest where the factory would put it.
    int mapType = preferredArea(itemId);
    if (mapType == 0)
        return WantsToBeSeen(itemId) ? InSight::Nearest(from) : ItemCreateFactory::DropTile(itemId, from);
    // The test handed to BesideTwin accepts cells of the preferred area alone, and GetDropTitle is
    // given the same area.
    auto isThere = [=](const MapTileInfo& tile) { return PlayerView::Now().inEventArea(mapType, tile.localPos); };
    return Map().GetDropTitle(BesideTwin(itemId, from, isThere), mapType);
}

// What belongs to an event stays as it is, but for those that leave things behind in chests, orders and trees.
std::string ItemCreateManager::DropsAs(const ItemInfo& info) const {
    static const std::set<std::string> kLeaveThings{"83", "209", "227", "228"};
    // An item of family "60" keeps its id, whereas one of "83" goes through ChangeItemInfo like a
    // thing that belongs to no event.
    return !IsEventFamily(info.itemType) || kLeaveThings.contains(info.itemType) ? ChangeItemInfo(info) : info.itemId;
}

// The second level comes with the first orb of energy, and a lesson waits for it.
void ItemCreateManager::OnLevelUp(const EventData&) {
    // The creation is part of the condition: at level 2 it is tried first, and if it yields no
    // item, the orb is given as a reward instead, so that it is not lost. At other levels neither
    // happens.
    if (GameData::Instance().playInfo->playerLevel == 2 && !CreateItemByPosition(ItemIds::smallestOrb, Grid::Centre({-3, -3})))
        Rewards::Give({{ToInt(ItemIds::smallestOrb), 1}});
}

// Pointing

Object* ItemCreateManager::PlaceOfWork(const std::string& localPos) const {
    // Items on the cell go first; the mine is compared by its own tile because the item list does
    // not find it.
    if (Object* item = GetItemByLocal(localPos))
        return item;
    const auto mine = Scene::Find<MaxMineraItem>();
    return mine && mine->Tile()->localPos == localPos ? &mine->Owner() : nullptr;
}

void ItemCreateManager::ShowJianTou(const std::string& localPos) {
    if (Object* item = PlaceOfWork(localPos))
        PointAt(*item);
}

void ItemCreateManager::ShowFriend() {
    const Items friends = GetItemListByItemType(ItemInfo::friends);
    // The smallest state value wins, and a friend without an order is ranked as incd. Among equals
    // the first in the list is taken, and with no friends on the map nothing is pointed at.
    const auto next = std::ranges::min_element(friends, {}, [](const Object* one) {
        const Rec<OrderInfo> order = GameData::Instance().GetOrderByRoleId(one->Get<BaseItem>()->Info()->itemId);
        return order ? order->state : OrderInfo::incd;  // and only says hello
    });
    if (next != friends.end())
        PointAt(**next);
}
