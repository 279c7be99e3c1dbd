/*
 * Puts the things of events on the main map and takes the player's eye to them. Place and Restore
 * both find a cell through Stand; what is placed comes down at once in Unveil, while what is
 * restored may only get the kUnseen mark, for which LeadBackTo lets it come down later. Leading
 * moves the map, while PointOut leaves it alone when the place is in sight already. Further
 * functions hook into taps and spent stamina on behalf of events, or hand over what these still
 * owe. At the end, rows of gift tables are turned into gifts for a track.
 */
#include "game/calendar/EventItems.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/calendar/EventFigure.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/InSight.h"
#include "game/land/ItemButton.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/MoreRoom.h"
#include "game/land/PointAt.h"
#include "game/ui/HelpPages.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

static const char* const kUnseen = "unseen";  // below a stand to which nobody has been led yet

// Null both for an id without a row and for a type that no event owns.
static TimedEvent* OwnerOf(const std::string& itemId) {
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    return info ? TimedEvent::Owning(info->itemType) : nullptr;
}

// As near as it can be without standing in the way of its event's figure, or out of sight, and in nobody else's where there is room
static Object* Stand(const std::string& itemId, Vec3 place) {
    constexpr int kAround = 24;
    auto& board = *ItemCreateManager::Instance();
    TimedEvent* event = OwnerOf(itemId);
    // Without a figure, be it that the plan names none or that it isn't on the board, the rule
    // about distance falls away and only sight counts.
    auto figure = event && !event->GetPlan().figure.empty() ? board.Owner().Find(event->GetPlan().figure) : nullptr;
    // The default Vec3() means that no place was given. The search then starts at the figure, or
    // at the origin itself if there is none.
    auto cells = board.Map().GetNearTile(Grid::At(place == Vec3() && figure ? figure->Position() : place), kAround);
    const InSight sight;
    // Only the distance on the ground counts, as XY() drops the depth. With a room of 1.3, a cell
    // 1 away from the figure is refused and one 1.5 away passes.
    auto isFree = [&](const auto& cell) {
        return (!figure || (cell->Stand() - figure->Position()).XY().Length() > EventFigure::room) && sight.Holds(*cell);
    };
    // Demands fall step by step: first a cell that is free and in no figure's way, then one that
    // is merely free, and at last the first of all, even if it is hidden. The first match wins, so
    // the order from GetNearTile decides.
    auto suits = std::ranges::find_if(cells, [&](const auto& cell) { return isFree(cell) && !EventFigure::Needs(cell->Stand()); });
    if (suits == cells.end())
        suits = std::ranges::find_if(cells, isFree);
    // This must come before the line below, which takes the front of the list when nothing suits.
    // Place answers the null by asking for more room, Restore by doing nothing.
    if (cells.empty())
        return nullptr;
    return board.CreateItemByIdLocal(itemId, (suits == cells.end() ? cells.front() : *suits)->localPos);
}

void EventItems::Place(const std::string& itemId, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return;
    // Looked up first, so that a second call leads to the item instead of creating another one.
    if (Object* item = board->GetItemByItemId(itemId))
        return LeadTo(item);
    if (Object* item = Stand(itemId, place))
        return Unveil(item);
    MoreRoom::Ask();
}

void EventItems::ShowPlace(Vec3 place) {
    ItemPanel::CloseAny();  // it would call the map back to itself
    EventManager::dispatchEvent(EventType::MOVECAMERA, place);
}

// What comes by itself leaves it in sight as long as an arrow does.
constexpr float kPointed = 3;
void EventItems::LeadTo(Vec3 place) {
    LookOn(kPointed);
    ShowPlace(place);
}

// Null is allowed, so an id that isn't on the board simply leads nowhere.
void EventItems::LeadBackTo(Object* item) {
    if (!item)
        return;
    LookOn(kPointed);
    // The mark goes before the item comes down, so this happens once; the next call gets past here
    // and ends with the map's move or an arrow.
    if (auto unseen = item->Find(kUnseen)) {
        unseen->Destroy();
        return Unveil(item);
    }
    if (ItemPanel::IsOpen(item) || item->Get<BaseItem>()->LacksWorker())  // the player has found it before, or nobody can go there
        return EventManager::dispatchEvent(EventType::MOVECAMERA, item->Get<BaseMoveCtl>()->Home());
    PointAt(*item);
}

void EventItems::LeadBackTo(const std::string& itemId) {
    if (auto* board = ItemCreateManager::Instance())
        LeadBackTo(board->GetItemByItemId(itemId));
}

void EventItems::LeadTo(Object* item) {
    if (!MustWait(item))
        LeadBackTo(item);
}

static bool IsSeen(Vec3 place) { return !PopupQueue::MapHidden() && InSight::OnScreen(place); }

// An arrow asks for a tap: there is none where that would only be refused by now.
static void Invite(Object* item) {
    if (const auto& thing = *item->Get<BaseItem>(); !thing.LacksWorker() && !thing.LacksRoom())
        item->Send("ShowJianTou", kPointed);
}

void EventItems::PointOut(Object* item) {
    if (!IsSeen(item->Get<BaseMoveCtl>()->Home()))
        return LeadBackTo(item);
    LookOn(kPointed);
    Invite(item);
}

void EventItems::PointOut(Vec3 place) {
    constexpr Vec3 kHead{0, 1};  // of whoever stands there
    // Feet and head are tested apart: a figure whose feet are in sight but whose head is cut off
    // still makes the map move.
    if (!IsSeen(place) || !IsSeen(place + kHead))
        ShowPlace(place);
}

// Asks the plans, not whether their events are open. A type counts if a plan lists it as removed
// or as changed; an unknown id doesn't.
bool EventItems::IsOfEvents(const std::string& itemId) {
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    return info && std::ranges::any_of(TimedEvent::All(), [&](const TimedEvent* event) {
        return Holds(event->GetPlan().removed, info->itemType) || Holds(event->GetPlan().changed, info->itemType);
    });
}

// What is full was harvested before an event began, unless something of one is in it.
static bool MayBringSome(const Object* item) {
    const FellingItem::Progress& progress = item->Get<KanFaItem>()->Work();
    return *progress.state != FellingItem::Progress::Done || std::ranges::any_of(*progress.drops, EventItems::IsOfEvents);
}

Object* EventItems::Work(bool toTheEnd) {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return nullptr;
    auto work = board->Where([](const MapTileInfo& tile, const ItemInfo& info) { return !tile.limit && info.kindType == ItemInfo::Felling; });
    // Felling without a row or a roleType is left out. FellingHour::Helps makes the same test, so
    // what is found here is also what such an hour speeds up.
    std::erase_if(work, [](const Object* item) {
        const auto row = item->Get<KanFaItem>()->Row();
        return !row || !row->roleType;
    });
    // The filter is applied only if something passes it. Otherwise the list would become empty,
    // and nobody would be led anywhere although there are still full trees to harvest.
    if (!toTheEnd && std::ranges::any_of(work, MayBringSome))
        std::erase_if(work, std::not_fn(MayBringSome));
    return FellingItem::Soonest(work);
}

void EventItems::LeadToWork() { LeadTo(Work()); }

void EventItems::LeadToLastWork() { LeadTo(Work(true)); }

// Only ever compared with an earlier value of itself, so it needs no reset. The bool below exists
// to register the counting at start-up.
static int s_arrows = 0;  // that have stood over anything on the map
static const bool s_counts = ItemSceneTips::pointedAt.Add(MapKind::Main, [](const Object&) { ++s_arrows; });

// A parachute lets it down and flies off. Whoever is led to something else meanwhile isn't called back.
void EventItems::Unveil(Object* item) {
    constexpr float kSky = 3.4f, kHangs = 0.5f, kSinks = 1.1f, kDrops = 0.2f, kLeaves = 0.8f;
    // Both sink together for 1.1 seconds to half a unit above the ground. There the item drops for
    // 0.2 and lands after 1.3 seconds, while the parachute rises and fades for 0.8 and is gone
    // after 1.9.
    const Vec3 home = item->Get<BaseMoveCtl>()->Home(), sky = home + Vec3(0, kSky), low = home + Vec3(0, kHangs);
    ShowPlace(home);
    // It hangs on the item's parent, not on the item, because the two part halfway and move in
    // opposite directions.
    Object* chute = Layouts::Create("standchute", item->Parent());
    chute->SetPosition(sky);
    Sequence flight = Sequence::On(chute);
    flight.Append(MoveTo(chute, low, kSinks).SetEase(Ease::OutSine)).Append(MoveTo(chute, sky, kLeaves).SetEase(Ease::InSine));
    flight.Join(FadeTo(chute, 0, kLeaves)).OnEnd([chute] { chute->Destroy(); });
    // Raised for the way down only; the end of the fall sets it back to 0.
    item->Get<BaseItem>()->UpdateSortOrder(200);
    item->SetPosition(sky);
    Sequence fall = Sequence::On(item);
    fall.Append(MoveTo(item, low, kSinks).SetEase(Ease::OutSine)).Append(MoveTo(item, home, kDrops).SetEase(Ease::InQuad));
    // The count of arrows is copied as the fall begins. If it was 4 then and is 5 on landing, the
    // player has been pointed to something meanwhile, and no arrow follows.
    fall.SetId("board", item).OnEnd([item = Ref(item), before = s_arrows] {
        auto stand = item->Get<BaseItem>();
        stand->UpdateSortOrder(0);
        stand->PlayEffect("ItemLands");
        stand->PlayEffect("ItemPops");
        // An earlier tween under this id has to end first, or two of them would pull at the same
        // scale.
        Tweens::KillId("lift", item, true);
        PunchScale(item, 0.15f, 0.3f).SetId("lift", item);
        if (s_arrows == before)
            Invite(item);
    });
}

// Where nothing hides it, unless the map had to go there.
Object* EventItems::Send(const TimedEvent& event, const std::string& itemId) {
    auto* board = ItemCreateManager::Instance();
    const Vec3 eyes = View::ShownNow().Centre();
    Object* button = SideButtons::Of(event.GetPlan().button);
    const Rec<MapTileInfo> clear = InSight::Nearest(Grid::At(eyes));
    // The nearest clear cell is taken only if it is on the screen; otherwise the cell under the
    // middle of the view, hidden or not, so that the item still lands where the player looks.
    const std::string cell = clear && InSight::OnScreen(clear->Stand()) ? clear->localPos : Grid::At(eyes).Key();
    return board->CreateItemByItemId(itemId, cell, button ? button->Position() : eyes);
}

Object* EventItems::Spot(Object& item) {
    Object* known = item.Find("spot").Get();
    // Created once and found again afterwards. Size and place are set on each call, so one that
    // was there before gets the same measures.
    Object* spot = known ? known : Object::Create("spot", &item);
    spot->SetSize({1.1f, 1.1f});
    spot->SetLocalPosition({0, 0.2f});
    return spot;
}

// After a start things take some frames to come.
static bool Holds(const GameMapInfoManager& map, const std::string& itemId) {
    return std::any_of(map.m_openDic.begin(), map.m_openDic.end(), [&](const auto& cell) { return cell.second->itemId == itemId; });
}

void EventItems::Restore(const std::string& itemId, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (!board || board->GetItemByItemId(itemId) || Holds(board->Map(), itemId))
        return;
    Object* item = Stand(itemId, place);
    // Marked only while the event is news; otherwise LeadBackTo treats it as something the player
    // knows.
    if (TimedEvent* event = OwnerOf(itemId); item && event && event->IsNews())
        Object::Create(kUnseen, item);
}

bool EventItems::Wither(const std::string& itemId) {
    auto* board = ItemCreateManager::Instance();
    Object* item = board ? board->GetItemByItemId(itemId) : nullptr;
    // Without a board nothing can be told, so that counts as still there.
    if (!item)
        return board && !Holds(board->Map(), itemId);
    const auto& work = item->Get<KanFaItem>()->Work();
    // Both are needed: work may have stopped while drops still lie in it, and these would be lost
    // with the item.
    if (*work.state != FellingItem::Progress::Idle || !work.drops->empty())
        return false;
    item->Send("DestroyItem");
    return true;
}

void EventItems::Deliver(std::vector<std::string>& waiting) {
    std::vector<ItemReawrdInfo> rewards;
    // The list is emptied before anything is given, so a second call gives nothing twice. An id
    // that is in it twice makes two rewards of one each.
    for (const std::string& item : std::exchange(waiting, {})) {
        Rec<ItemChangeInfo> change = ItemRows::GetChangeInfo(item);
        rewards.push_back({ToInt(change ? change->nItemId : item), 1});
    }
    Rewards::Give(rewards);
}

void EventItems::ShowPoints(BaseItem& item, const std::string& tag, int points) {
    Hooks::rewardFlies(tag, item.Owner().Position(), points);
    item.ShowAddItem(tag, points);
}

void EventItems::StaminaFlies(int event, const std::string& tag, Some<MapKind> maps, std::function<bool()> counts) {
    // The tag and the condition are copied, since the hook outlives this call. The condition is
    // asked each time stamina is spent, not when the hook is added.
    BaseItem::tiLiUsed.Add(event, maps, [=](BaseItem& item, int stamina) {
        if (counts())
            Hooks::rewardFlies(tag, item.Owner().Position(), stamina);
    });
}

void EventItems::StaminaRises(int event, const std::string& tag, Some<MapKind> maps, std::function<bool()> counts) {
    BaseItem::tiLiUsed.Add(event, maps, [=](BaseItem& item, int stamina) {
        if (counts())
            ShowPoints(item, tag, stamina);
    });
}

void EventItems::HandIn(const Items& items, std::function<bool(const std::string&)> wanted,
                        std::function<void(const std::string&)> pay) {
    ItemCreateManager::taps.OfIds(items, [=](BaseItem& tapped) {
        if (!wanted(tapped.Info()->itemId))
            return false;
        ItemCreateFactory::Items all;
        // Asked again for each id, as the tapped one says nothing about the others. This happens
        // before anything is paid, so whatever GetItemsToGive yields for a wanted id goes, even if
        // the first payment already meets the need.
        for (const std::string& item : items)
            if (wanted(item))
                std::ranges::copy(tapped.Board().GetItemsToGive(item), std::back_inserter(all));
        tapped.Board().CollectAll(
            &tapped.Owner(), all, [&](const ItemInfo& info, Vec3) { pay(info.itemId); },
            [](const ItemInfo& info, Vec3 from) { Hooks::rewardFlies(info.itemId, from, 1); });
        return true;
    }, Texts::tapToCollect);
}

void EventItems::ShowEffect(const char* layout, Vec3 place) {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return;
    Object* effect = Layouts::Create(layout, &board->Owner());
    // The offset in the layout is scaled by the same unit as the effect itself, or the effect
    // would stand beside its place.
    effect->SetPosition(place + effect->LocalPosition() * View::unit + Vec3(0, 0, -1));
    effect->SetLocalScale(View::unit);
}

// The result is always true and only lets a static variable do the registering, as s_counts does
// above.
bool EventItems::Explain(const std::vector<const char*>& families, const std::string& help, int page) {
    for (const char* family : families)
        ItemCreateManager::taps.OfFamily(family, [=](BaseItem& item) {
            ItemButton::Toggle(&item.Owner(), [=] { Help(help, page); });
            return false;
        });
    return true;
}

void EventItems::Help(const std::string& help, int page) {
    DialogManager::Open<HelpPages>(help)->only = page;
}

GiftTrack::Gift GiftRow::AsGift() const {
    // The two lists run side by side: the stage of the season picks the item from one and its
    // number from the other.
    return {needJf, {{ToInt(GiftTrack::ForSeason(rewardList)), ToInt(GiftTrack::ForSeason(rewardNumList))}}};
}

GiftTrack::Gift ChosenGiftRow::AsGift() const {
    constexpr int kMonuments = 14, kFirstFriends = 2;
    if (type == Season)
        return {needJf, GiftTrack::ParseRewards(GiftTrack::ForSeason(rewardList))};
    // Monument levels are held between 0 and 13, so level 20 still gets entry 13. Friends count
    // from role level 2: level 5 gets entry 3, and levels 1 and 2 both get entry 0.
    int entry = type == Monument ? std::clamp(PlayerView::Now().statueActiveLevel(), 0, kMonuments - 1)
                                 : std::max(GameData::Instance().playInfo->roleLevel - kFirstFriends, 0);
    // Here the first string holds all the entries, parted by semicolons, so the row needs at least
    // that one; at() throws on an empty list.
    return {needJf, GiftTrack::ParseRewards(EntryAt(Split(rewardList.at(0), ';'), entry))};
}
