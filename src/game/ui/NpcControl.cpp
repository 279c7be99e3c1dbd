/*
 * Walks a figure round a small rectangle that begins and ends at its first place, then lets it
 * stand for two seconds.
 */
#include <cmath>

#include "engine/anim/Figure.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"

namespace {
// The simplest walker, in the gallery: follows a way from corner to corner, and rests at its end before it sets out again.
class NpcControl : public Component {
public:
    void OnFirstFrame() override {
        m_home = Owner().LocalPosition();
        ChangeRoleState(STAND);
    }
    void OnUpdate() override {
        constexpr float kSpeed = 40, kRest = 2;
        static constexpr Vec2 kWay[] = {{130, 0}, {130, 16}, {0, 16}, {0, 0}};
        if (rolestate == STAND) {
            m_rested += Clock::Delta();
            if (m_rested < kRest)
                return;
            m_next = 0;
            rolestate = WORLK;
        }
        Vec2 way = m_home.XY() + kWay[m_next] - Owner().LocalPosition().XY();
        float step = kSpeed * Clock::Delta();
        // At 40 a second a frame of 0.05 seconds allows a step of 2: a longer way is cut to that,
        // a shorter one is taken whole, so that the figure lands on the corner and doesn't run
        // past it.
        if (way.Length() > step) {
            ChangMoveDirection(std::abs(way.x) > std::abs(way.y) ? (way.x < 0 ? LEFT : RIGHT) : way.y > 0 ? UP : DOWN);
            way = way * (step / way.Length());
        } else if (++m_next == int(std::size(kWay))) {
            ChangeRoleState(STAND);
        }
        Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(way.x, way.y));
    }

private:
    enum RoleState { STAND, WORLK };
    enum Direction { LEFT, RIGHT, UP, DOWN, NONE };

    void ChangeRoleState(RoleState state) {
        rolestate = state;
        // With NONE remembered, the first step after a rest counts as a turn whatever its
        // direction, and its walking clip replaces the standing one.
        movedirection = NONE;
        m_rested = 0;
        Owner().Get<Figure>()->Play(0, "43stand", true);
    }
    void ChangMoveDirection(Direction direction) {
        // In the order of Direction, which is the index here. NONE has no clip and must not be
        // passed.
        static constexpr const char* kClips[] = {"43walk", "b_walk", "b_walk2", "43walk2"};
        if (std::exchange(movedirection, direction) != direction)
            Owner().Get<Figure>()->Play(0, kClips[direction], true);
    }

    RoleState rolestate = STAND;
    Direction movedirection = NONE;
    Vec3 m_home;
    int m_next = 0;
    float m_rested = 0;
};
}
COMPONENT(NpcControl, Component);
