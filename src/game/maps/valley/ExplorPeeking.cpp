/*
 * Shifts the pupils from their resting place towards the nearer explorer. A tap on the thing that
 * carries them sends Knocked down, and the fingers vanish and later fade back in.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/maps/valley/ExplorTargetCtl.h"

namespace {
// Eyes that look after the explorer who is nearest, and fingers that let go when somebody knocks.
class ExplorPeeking : public Component {
public:
    void OnFirstFrame() override;
    void OnUpdate() override;
    void Knocked();

private:
    Ref<Object> m_pupils = Child("pupils"), m_fingers = Child("fingers");
    Ref<ExplorTargetCtl> m_walkers;
    Vec3 m_middle;
};
}
COMPONENT(ExplorPeeking, Component, Knocked);

void ExplorPeeking::OnFirstFrame() {
    m_walkers = Scene::Find<ExplorTargetCtl>();
    m_middle = m_pupils->LocalPosition();
}

void ExplorPeeking::OnUpdate() {
    constexpr Vec2 kRoom{3, 4};
    Vec3 nearest{1e6f, 0};
    for (const auto& explorer : m_walkers->Both())
        if (Vec3 away = explorer->Owner().Position() - Owner().Position(); away.Length() < nearest.Length())
            nearest = away;
    // An explorer 3 across and 4 up gives a look of 0.6 and 0.8, which moves the pupils by 1.8 and
    // 3.2. Nearer than 0.1 the shift shrinks, and nothing is divided by zero.
    Vec3 look = nearest * (1 / std::max(0.1f, nearest.Length()));
    m_pupils->SetLocalPosition(m_middle + Vec3(look.x * kRoom.x, look.y * kRoom.y));
}

void ExplorPeeking::Knocked() {
    constexpr float kFright = 1.6f;
    // A fade still waiting from an earlier knock would bring the fingers back too soon.
    Tweens::Kill(m_fingers.Get());
    m_fingers->SetAlpha(0);
    FadeTo(m_fingers.Get(), 1, 0.4f).SetDelay(kFright);
}
