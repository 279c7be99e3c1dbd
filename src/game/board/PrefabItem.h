#pragma once

#include <string>
#include <vector>

#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "game/board/GameMapCtl.h"

// An item of the simplest board. Whoever carries it over a group of its kind sees the group lean together; let go there, they
// merge.
class PrefabItem : public Component, public Touchable {
public:
    void OnCreate() override;
    bool TakesPoint(Vec3) const override { return !moveComplete; }
    bool TakesDrags() const override { return true; }
    void OnPress(const Touch& touch) override;
    void OnDragBegin(const Touch& touch) override { Fingers::Carries(touch, this); }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

    // It belongs to a tile from now on, and goes there.
    void Settle(const WorldTile& tile);
    static Vec3 PlaceOn(const WorldTile& tile) { return tile.WorldLocation + Vec3(0, 0.25f); }

    std::string itemId;
    WorldTile worldtile;
    bool moveComplete = false;  // it is about to merge, and answers nobody

private:
    GameMapCtl& Board() const;
    void Head(Vec3 place);
    void FindGroup(Cell cell);
    void StopGroup();
    Task Merge();

    Cell lastVec3Int;
    std::vector<Ref<PrefabItem>> isCheck;  // the group, beginning with the one under the finger
};
