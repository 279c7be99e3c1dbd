/*
 * Lets a finger carry an item from cell to cell and drop it to merge, swap places or go home.
 * OnDrag gathers the like items below the finger into isCheck through FindGroup, and OnDragEnd
 * either hands them to Merge or sends them back with StopGroup. While it hovers, the item keeps
 * its old worldtile, so Settle can return it. Once Merge sets moveComplete, drags and searches
 * pass the item by.
 */
#include "game/board/PrefabItem.h"

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/input/Collider.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(PrefabItem, Component);

GameMapCtl& PrefabItem::Board() const { return *Owner().GetUp<GameMapCtl>(); }

void PrefabItem::OnCreate() { Owner().Add<Collider>().SetPolygons({{{-0.6f, 0}, {-0.45f, 0.7f}, {0.45f, 0.7f}, {0.6f, 0}, {0, -0.3f}}}); }

// Starting from its own cell, the item stays put until the finger reaches another one.
void PrefabItem::OnPress(const Touch&) { lastVec3Int = worldtile.LocalPlace; }

// The further it is, the faster it goes.
void PrefabItem::Head(Vec3 place) {
    // The time stays below one second: 2 units take 0.5, 6 units take 0.75.
    float way = (place - Owner().Position()).XY().Length();
    Tweens::Kill(&Owner());
    MoveTo(&Owner(), place, way / (way + 2)).SetEase(Ease::Linear);
}

void PrefabItem::Settle(const WorldTile& tile) {
    worldtile = tile;
    Head(PlaceOn(tile));
}

void PrefabItem::OnDrag(const Touch& touch) {
    Cell cell = Grid::At(touch.world);
    if (cell == lastVec3Int || moveComplete)
        return;
    lastVec3Int = cell;
    Head(Grid::ToWorld(cell) + Vec3(0, 0.25f));
    FindGroup(cell);
}

void PrefabItem::StopGroup() {
    for (const auto& member : isCheck)
        if (member && !member->moveComplete)
            member->Settle(member->worldtile);
    isCheck.clear();
}

void PrefabItem::FindGroup(Cell cell) {
    constexpr float kLeans = 0.15f;
    StopGroup();
    PrefabItem* target = Board().GetItemByLocalPlace(cell);
    auto fits = [this](const PrefabItem* item) { return item && item != this && item->itemId == itemId && !item->moveComplete; };
    if (!fits(target) || ItemRows::GetItemInfoById(itemId)->composeId.empty())
        return;
    isCheck.push_back(target);
    // The loop goes by index because push_back may move the storage while the group spreads to
    // neighbours of neighbours. Without Holds, two neighbours would add each other for ever.
    for (size_t next = 0; next < isCheck.size(); ++next)
        for (Cell edge : {Cell{-1, 0}, Cell{1, 0}, Cell{0, 1}, Cell{0, -1}}) {
            PrefabItem* item = Board().GetItemByLocalPlace(isCheck[next]->worldtile.LocalPlace + edge);
            if (fits(item) && !Holds(isCheck, Ref<PrefabItem>(item)))
                isCheck.push_back(item);
        }
    for (size_t i = 1; i < isCheck.size(); ++i) {
        Object& member = isCheck[i]->Owner();
        Vec3 way = target->Owner().Position() - member.Position();
        // The factor cuts the way to a length of 0.15: for 3 units it is 0.05.
        MoveTo(&member, member.Position() + way * (kLeans / way.XY().Length()), 1).SetEase(Ease::Linear).SetLoops(-1, Loop::BackAndForth);
    }
}

void PrefabItem::OnDragEnd(const Touch& touch) {
    if (moveComplete)
        return;
    // Another finger may have taken some of them into its own merge.
    std::erase_if(isCheck, [](const auto& member) { return !member || member->moveComplete; });
    // Two in the group and the carried one make the three that a merge needs.
    if (isCheck.size() > 1) {
        Start(Merge());
        return;
    }
    StopGroup();
    const WorldTile* tile = Board().TileAt(Grid::At(touch.world));
    PrefabItem* other = tile ? Board().GetItemByLocalPlace(tile->LocalPlace) : nullptr;
    if (!tile || (other && other->moveComplete))
        return Settle(worldtile);
    WorldTile goal = *tile;
    // The other item gets this one's old tile first, since Settle(goal) overwrites worldtile.
    if (other && other != this)
        other->Settle(worldtile);
    Settle(goal);
}

// Three make one of the next kind, five make two. What is left over stays beside them.
Task PrefabItem::Merge() {
    constexpr float kMeet = 1;
    GameMapCtl& board = Board();
    Vec3 place = PlaceOn(isCheck.front()->worldtile);
    std::vector<Ref<PrefabItem>> all = std::exchange(isCheck, {});
    // A member may be carried by another finger and hold a group of its own, which goes home
    // first.
    for (const auto& item : all)
        item->StopGroup();
    all.push_back(this);
    for (const auto& item : all) {
        item->moveComplete = true;
        Tweens::Kill(&item->Owner());
        MoveTo(&item->Owner(), place, kMeet).SetEase(Ease::Linear);
    }
    co_await Seconds(kMeet);
    // Four give one new and one old, six give two new, eight give two of each.
    const int count = int(all.size()), made = count == 5 ? 2 : count / 3, left = count == 5 ? 0 : count % 3;
    // Both rows are looked up before the loop destroys this item, whose itemId is needed here.
    Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId), next = ItemRows::GetItemInfoById(info->composeId);
    for (const auto& item : all) {
        board.RemoveInList(*item);
        item->Owner().Destroy();
    }
    for (int i = 0; i < made + left; ++i)
        board.createItem(i < made ? *next : *info, all[size_t(i)]->worldtile);
}
