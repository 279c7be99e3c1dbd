#include "game/land/IdleHint.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/input/Touch.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemSprite.h"
#include "game/board/MergeRule.h"
#include "game/board/Workers.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MoreRoom.h"
#include "game/ui/BoxContents.h"
#include "game/ui/PopupQueue.h"

COMPONENT(IdleHint, Component);

using Items = ItemCreateFactory::Items;

constexpr double kPatience = 9;  // seconds

// Counters and buttons lie at the edge.
static bool IsSeen(const Object& item) { return View::Shows(item.Position(), 0.12f); }

// Whoever has tapped their way through the first lesson hasn't seen yet that one drags, nor that five make two.
static bool IsNew(const ItemCreateFactory& board) {
    constexpr size_t kFirstLand = 1;
    return &board == ItemCreateManager::Instance() && GameData::Instance().playInfo->openMapTypeList.size() <= kFirstLand;
}

// Of a kind, with the one that the others are nearest to in front. Five come before three, and then the shortest way together.
static Items FindLikes(const ItemCreateFactory& board) {
    constexpr int kFirst = 3;
    std::map<std::string, Items> kinds;
    for (Object* item : board.GetMergeable())
        if (IsSeen(*item) && !item->Get<BaseItem>()->IsWanted())
            kinds[item->Get<BaseMoveCtl>()->Info()->itemId].push_back(item);
    Items best;
    float shortest = INFINITY;
    for (auto& [id, items] : kinds) {
        const int there = int(items.size());
        const auto count = size_t(MergeRule::BestOf(*items[0]->Get<BaseMoveCtl>()->Info(), IsNew(board) ? std::min(there, kFirst) : there));
        for (size_t i = 0; count > 0 && count >= best.size() && i < items.size(); ++i) {
            auto near = items;
            auto away = [from = items[i]->Position()](Object* item) { return (item->Position() - from).Length(); };
            std::ranges::partial_sort(near, near.begin() + ptrdiff_t(count), {}, away);
            near.resize(count);
            float way = 0;
            for (Object* item : near)
                way += away(item);
            if (count > best.size() || way < shortest) {
                shortest = way;
                best = std::move(near);
            }
        }
    }
    return best;
}

template <class Fits>
static Object* First(const Items& items, Fits fits) {
    const auto found = std::ranges::find_if(items, [&](const Object* item) { return fits(*item->Get<BaseItem>()); });
    return found == items.end() ? nullptr : *found;
}

// A chest that opens, or something to pick up
static Object* FindGoods(const ItemCreateFactory& board, const Items& seen) {
    Object* chest = First(seen, [&](const BaseItem& item) {
        return item.Info()->kindType == ItemInfo::Chest && !StaysClosed(*item.Tile(), board.Chests());
    });
    return chest ? chest : First(seen, [](const BaseItem& item) { return item.Info()->kindType == ItemInfo::Pickup; });
}

// After these comes work for somebody who stands about, or a harvest if there is room for it.
static Object* FindTap(ItemCreateFactory& board) {
    constexpr int kLittleStamina = 10;
    const bool isMain = &board == ItemCreateManager::Instance();  // other maps have stamina of their own
    const bool mayFell = board.Staff().AnyFree() && (!isMain || GameData::Instance().playInfo->tiLi >= kLittleStamina);
    const bool hasRoom = board.Map().hasIdleTile();
    auto seen = board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; });
    std::erase_if(seen, [](const Object* item) { return !IsSeen(*item) || !item->Get<BaseItem>()->IsToSpare(); });
    if (Object* thing = hasRoom ? FindGoods(board, seen) : MoreRoom::Among(board, seen))
        return thing;
    return First(seen, [=](const BaseItem& item) {
        const int hint = item.TapHint();
        return (hint == Texts::tapToCollect && hasRoom) || (hint == Texts::sendWorker && mayFell);
    });
}

static void Hop(Object* item, float delay) {
    Sequence hop = Sequence::On(item);
    hop.Wait(delay);
    for (int i = 0; i < 2; ++i) {
        hop.Append(ScaleTo(item, {0.88f, 1.28f, 1}, 0.14f).SetEase(Ease::OutQuad));
        hop.Append(ScaleTo(item, {1.14f, 0.84f, 1}, 0.12f).SetEase(Ease::InQuad));
        hop.Append(ScaleTo(item, 1, 0.12f));
    }
    hop.SetId("lift", item);
}

// A picture of the thing, carried by a hand where there is one, goes its way and is gone.
static void Carry(const Object& thing, Vec3 to, bool byHand) {
    constexpr float kSeconds = 0.9f;
    Object* ghost = thing.CopyLook(thing.Parent());
    ghost->SetAlpha(0.75f);
    if (auto sprite = ghost->Get<ItemSprite>())
        sprite->PlaceAt(Layer::feiji, byHand ? 301 : 300);
    if (byHand) {
        Object* hand = Layouts::Create("ItemHand", ghost);
        hand->SetLocalScale(View::unit);
    }
    JumpTo(ghost, to, byHand ? 0.5f : 0.2f, 1, kSeconds).SetEase(Ease::InOutQuad).OnEnd([ghost] {
        FadeTo(ghost, 0, 0.4f);
        ghost->Destroy(0.4f);
    });
}

static Cell CellOf(const Object& thing) { return Cell::Of(thing.Get<BaseMoveCtl>()->Tile()->localPos); }

// One of them is carried onto the others, on the longest way there is. False where that merges nothing yet.
static bool ShowMerge(const Items& likes) {
    const Object *thing = nullptr, *goal = nullptr;
    float longest = 0;
    for (const Object* one : likes)
        for (const Object* other : likes)
            if (float way = (other->Position() - one->Position()).Length();
                way > longest && !one->Get<BaseMoveCtl>()->MergesWith(CellOf(*other)).empty()) {
                longest = way;
                thing = one, goal = other;
            }
    if (thing)
        Carry(*thing, goal->Get<BaseMoveCtl>()->Home(), true);
    return thing;
}

// The first is carried to the second, and whatever is in the way goes where it would.
static void ShowWayTogether(const ItemCreateFactory& board, const BaseMoveCtl& thing, const BaseMoveCtl& like) {
    const auto pair = thing.PlacesBeside(like);
    if (!pair)
        return;
    const auto show = [&](const BaseMoveCtl& mover, Cell place, bool byHand) {
        const Object* there = board.GetItemByLoacl(place);
        if (there == &mover.Owner())
            return;
        Carry(mover.Owner(), Grid::Stand(place), byHand);
        if (there && there != &thing.Owner() && there != &like.Owner())
            Carry(*there, mover.WayOut(place)->Stand(), false);
    };
    show(thing, pair->own, true);
    show(like, pair->others, false);
}

void IdleHint::OnUpdate() {
    if (Touches::Count() > 0 || PopupQueue::MapCovered()) {
        m_quietSince = Clock::Time();
        return;
    }
    if (Clock::Time() - m_quietSince < kPatience)
        return;
    m_quietSince = Clock::Time();
    auto& board = *Owner().Get<ItemCreateFactory>();
    auto things = FindLikes(board);
    if (!things.empty() && (IsNew(board) || !board.Map().hasIdleTile()) && !ShowMerge(things))
        ShowWayTogether(board, *things[0]->Get<BaseMoveCtl>(), *things[1]->Get<BaseMoveCtl>());
    if (things.empty())
        if (Object* thing = FindTap(board))
            things = {thing};
    if (things.empty())
        nothingInSight();
    float delay = 0;
    for (Object* item : things)
        Hop(item, std::exchange(delay, delay + 0.12f));
}
