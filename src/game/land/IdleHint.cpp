#include "game/land/IdleHint.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/input/Touch.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemSprite.h"
#include "game/board/Workers.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(IdleHint, Component);

constexpr double kPatience = 9;  // seconds

static bool InSight(const Object& item) {
    constexpr float kMargin = 0.12f;  // the counters and buttons
    Vec2 place = View::Main()->WorldToView(item.Position());
    return std::min({place.x, place.y, 1 - place.x, 1 - place.y}) > kMargin;
}

// Somebody waits for it as it is, and a merge would take it away.
static bool IsWanted(const Object& thing) {
    const BaseItem& item = *thing.Get<BaseItem>();
    std::vector<std::string> marks;
    BaseItem::marks(item.Board().Kind(), item, marks);
    return std::ranges::any_of(marks, [](const std::string& mark) { return mark.ends_with("/wanted"); });
}

static std::vector<Object*> FindThree(const ItemCreateFactory& board) {
    std::map<std::string, std::vector<Object*>> kinds;
    for (Object* item : board.GetMergeable())
        if (InSight(*item) && !IsWanted(*item))
            kinds[item->Get<BaseMoveCtl>()->Info()->itemId].push_back(item);
    std::vector<Object*> best;
    float shortest = INFINITY;
    for (auto& [id, items] : kinds)
        for (size_t i = 0; items.size() >= 3 && i < items.size(); ++i) {
            auto near = items;
            auto away = [from = items[i]->Position()](Object* item) { return (item->Position() - from).Length(); };
            std::partial_sort(near.begin(), near.begin() + 3, near.end(), [&](Object* a, Object* b) { return away(a) < away(b); });
            near.resize(3);
            if (float way = away(near[1]) + away(near[2]); way < shortest) {
                shortest = way;
                best = near;
            }
        }
    return best;
}

// A chest, something to pick up, work for somebody who stands about, or a harvest.
static std::vector<Object*> FindTap(ItemCreateFactory& board) {
    constexpr int kLittleStamina = 10;
    bool isMain = &board == ItemCreateManager::Instance();  // other maps have stamina of their own
    bool mayFell = board.Staff().AnyFree() && (!isMain || GameData::Instance().playInfo->tiLi >= kLittleStamina);
    for (int kind : {ItemInfo::Chest, ItemInfo::Pickup, ItemInfo::Felling})
        for (Object* item : board.GetItemListByKindType(kind))
            if (InSight(*item) && !item->Get<BaseMoveCtl>()->Tile()->limit && (kind != ItemInfo::Felling || mayFell))
                return {item};
    for (Object* item : board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; }))
        if (int hint = item->Get<BaseItem>()->TapHint(); hint == Texts::tapToCollect || (hint == Texts::sendWorker && mayFell))
            if (InSight(*item))
                return {item};
    return {};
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

// The nearest of three is shown on its way to a place beside the second, and what lies there on its way back.
static void ShowHowPlacesChange(const ItemCreateFactory& board, const std::vector<Object*>& three) {
    const BaseMoveCtl& mover = *three[0]->Get<BaseMoveCtl>();
    const Cell mate = Cell::Of(three[1]->Get<BaseMoveCtl>()->Tile()->localPos);
    for (Cell side : {Cell{1, 0}, Cell{0, 1}, Cell{-1, 0}, Cell{0, -1}}) {
        Object* there = board.GetItemByLoacl(mate + side);
        if (there == three[0])
            return;  // they are neighbours already
        auto occupant = PartOf<BaseMoveCtl>(there);
        if (!occupant || Holds(three, there) || !mover.MakesWay(*occupant))
            continue;
        Carry(*three[0], occupant->Home(), true);
        return Carry(*there, mover.Home(), false);
    }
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
    auto things = FindThree(board);
    if (!things.empty() && !board.Map().hasIdleTile())
        ShowHowPlacesChange(board, things);
    if (things.empty())
        things = FindTap(board);
    if (things.empty())
        nothingInSight();
    float delay = 0;
    for (Object* item : things)
        Hop(item, std::exchange(delay, delay + 0.12f));
}
