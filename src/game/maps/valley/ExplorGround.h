#pragma once

#include <unordered_set>
#include <vector>

#include "game/board/PathFinder.h"

// The ground of the valley: which part a place belongs to, and where explorers can walk. It knows no screen. Places are measured
// in canvas units from the middle of the camp, or in world units.
class ExplorGround {
public:
    static constexpr int parts = 7;
    static constexpr float before = 0.3f;  // so far in front of a thing one works on it
    static Vec2 MiddleOf(int part);
    // -1 outside the valley
    static int PartAt(Vec2 units);
    static Vec3 ToWorld(int part, int x, int y);
    // A rectangle around a part, in world units
    static Rect Around(int part);

    // Its mist has gone: one can walk there.
    void Open(int part);
    // Nobody walks over these cells.
    void Spare(Cell corner, int wide, int high);
    // Nobody walks through water that lies so far around a place.
    void Flood(Vec3 middle, Vec2 around);
    // Something stands there, or has gone.
    void Block(Vec3 place, bool stands);

    // Through the middles of steps half as wide as a cell. It ends where one comes nearest to the goal, and never where
    // somebody else stands, or is about to.
    std::vector<Vec3> Find(Vec3 from, Vec3 to, Vec3 taken) const;
    // One can go there, and is seen there: behind a part's far view are only ways.
    bool IsFree(Vec3 place) const;

private:
    static Cell StepAt(Vec3 place) { return Grid::At(place * 2); }
    static Vec3 PlaceOf(Cell step) { return Grid::Centre(step) * 0.5f; }
    template <class Call>
    static void EachStepAround(Vec3 middle, Vec2 around, Call call);

    void Remove(Cell step);

    mutable PathFinder m_paths{PathFinder::Crosswise};
    std::unordered_set<Cell> m_spared;
};
