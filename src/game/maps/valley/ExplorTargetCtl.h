#pragma once

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Signal.h"
#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorModel.h"

// One of the two explorers: stands, strolls, runs and works.
class NpcState : public Component {
public:
    void OnCreate() override;

    bool IsInWoking() const { return info->workdstate; }
    // Along these places, then `arrived`
    void Follow(std::vector<Vec3> way, bool runs, std::function<void()> arrived);
    void Stand();
    void Work(int actiontype, Vec3 at);
    // Where they are, or will be
    Vec3 Goal() const { return m_goal; }
    void PutAt(Vec3 place);
    float Idle() const;

    ExplorModel::Explorer info;

private:
    void Look(Vec3 at);
    void ShowOrder();

    Vec3 m_goal;
    Vec3 m_scale{1, 1, 1};
    double m_since = 0;  // when they began to stand about
    Ref<Figure> m_body;
};

// Sends the explorers, and keeps them busy with themselves meanwhile.
class ExplorTargetCtl : public Component {
public:
    void OnUpdate() override;

    // After the ground and the things are there: who was sent to something is at work there.
    void InitNpcInfo();
    // The nearest one sets out, if anybody is free and there is a way. Only then it is paid.
    bool Send(const ExplorSceneItemData& thing);
    // The nearest free one walks to a place of their own choosing, or the player's.
    void ClickTileMoveAction(Vec3 target);
    const std::vector<Ref<NpcState>>& Both() const { return m_npcs; }

    ExplorGround ground;
    // Work at a thing begins, or goes on by itself; then it is done.
    Signal<const ExplorModel::Explorer&> works, done;

private:
    NpcState* GetFreeNpc(Vec3 place) const;
    const NpcState& OtherThan(const NpcState& npc) const;
    std::vector<Vec3> WayOf(const NpcState& npc, Vec3 to) const;
    std::vector<Vec3> WayToWork(const NpcState& npc, int thing) const;
    void Run(NpcState& npc, std::vector<Vec3> way);
    void Arrive(NpcState& npc);
    Task Work(NpcState* npc);
    Task GoesOn(ExplorModel::Explorer clock);
    void Stroll(NpcState& npc);

    std::vector<Ref<NpcState>> m_npcs;
};
