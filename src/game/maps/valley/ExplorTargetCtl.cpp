/*
 * Moves the two explorers about the valley and takes them through their work. Send picks a free
 * one and checks his way, the model then notes the job, Run brings him there, Arrive starts the
 * work, and Work waits until the model has no time left before it calls done. What is done by
 * itself skips the walk and is only waited for in GoesOn. The model decides how long work lasts,
 * so InitNpcInfo can take up again whatever was still running. In between, OnUpdate sends idle
 * explorers to a tapped place or on a stroll.
 */
#include "game/maps/valley/ExplorTargetCtl.h"

#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "engine/core/Object.h"
#include "game/board/GroundTap.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/maps/Walking.h"
#include "game/ui/UITipsManager.h"

COMPONENT(NpcState, Component);
COMPONENT(ExplorTargetCtl, Component);

constexpr int kAllBusy = 800848, kNoWay = 800856;

static ExplorModel& Model() { return ExplorModel::Instance(); }
static Vec3 WhereIs(int thing) {
    auto place = ExplorModel::PlaceOf(thing);
    return ExplorGround::ToWorld(place->arenaid, place->x, place->y);
}

// An explorer

void NpcState::OnCreate() {
    m_body = &Owner().Add<Figure>();
    m_since = Clock::Time();
}

void NpcState::PutAt(Vec3 place) {
    Owner().SetPosition(place);
    // The goal moves along, since the other explorer's way is found with regard to it.
    m_goal = place;
    ShowOrder();
}

void NpcState::ShowOrder() { m_body->SetOrder(int(std::lrint(-10 * Owner().Position().y))); }

void NpcState::Look(Vec3 at) { Owner().SetLocalScale({at.x < Owner().Position().x ? -1.f : 1.f, 1, 1}); }

// A negative m_since marks somebody who walks or works; he counts as not idle at all, so no stroll
// interrupts him.
float NpcState::Idle() const { return m_since < 0 ? 0 : float(Clock::Time() - m_since); }

// The way must not be empty. An earlier way is killed first, or two tweens would pull at the same
// position.
void NpcState::Follow(std::vector<Vec3> way, bool runs, std::function<void()> arrived) {
    constexpr float kRun = 3, kWalk = 0.65f;  // world units a second
    Tweens::KillId("way", &Owner());
    m_since = -1;
    m_goal = way.back();
    Sequence walk = Sequence::On(&Owner());
    // The legs are measured now but walked later, so from runs ahead of the real position. A leg
    // of 1.5 units takes 0.5 seconds at a run and about 2.3 at a walk.
    Vec3 from = Owner().Position();
    for (Vec3 to : way) {
        // Pose, side and drawing order are set when a leg begins, as its direction is only then
        // the one he takes.
        walk.Append(MoveTo(&Owner(), to, (to - from).Length() / (runs ? kRun : kWalk)).SetEase(Ease::Linear).OnStart([this, to, runs] {
            PlayOnTheWay(*m_body, to - Owner().Position(), runs ? "43run" : "43walk");
            Look(to);
            ShowOrder();
        }));
        from = to;
    }
    walk.SetId("way", &Owner()).OnEnd([this, arrived = std::move(arrived)] {
        ShowOrder();
        arrived();
    });
}

void NpcState::Stand() {
    PlayStanding(*m_body, "43stand");
    m_since = Clock::Time();
}

void NpcState::Work(int actiontype, Vec3 at) {
    Look(at);
    m_since = -1;
    // Whatever is neither chopping nor digging is shown as gathering.
    PlayStanding(*m_body, actiontype == ExplorItemConfig::Chop ? "43kanfa" : actiontype == ExplorItemConfig::Dig ? "43wajue" : "43caiji");
}

// Both of them

void ExplorTargetCtl::InitNpcInfo() {
    constexpr float kHeight = 86;
    const std::pair<int, int> kStarts[] = {{-245, -165}, {-180, -180}};
    for (const auto& info : Model().Explorers()) {
        Object* role = Object::Create("role" + ToText(info->roleId), &Owner());
        NpcState& npc = role->Add<NpcState>();
        npc.info = info;
        auto body = role->Get<Figure>();
        body->SetData("speekid_800" + ToText(info->roleId));
        body->SetHeight(kHeight);
        // There are two starts, taken by how many explorers exist already, so the model must not
        // have more than two.
        auto [x, y] = kStarts[m_npcs.size()];
        npc.PutAt(ExplorGround::ToWorld(0, x, y));
        npc.Stand();
        m_npcs.emplace_back(&npc);
    }
    // A loop of its own, because WayToWork asks for the other explorer and both must be in m_npcs
    // by then. Whoever was at work is put at the end of his way instead of walking it again.
    for (const auto& npc : m_npcs)
        if (npc->IsInWoking()) {
            npc->PutAt(WayToWork(*npc, npc->info->workobjindex).back());
            Start(Work(npc));
        }
    for (const auto& clock : Model().explorData->clocks)
        Start(GoesOn(clock));
}

NpcState* ExplorTargetCtl::GetFreeNpc(Vec3 place) const {
    NpcState* nearest = nullptr;
    for (const auto& npc : m_npcs) {
        auto away = [=](const NpcState& one) { return (one.Owner().Position() - place).Length(); };
        // Somebody on a stroll or called by a tap is free as well. At equal distance the later one
        // is taken.
        if (!npc->IsInWoking() && (!nearest || away(*npc) <= away(*nearest)))
            nearest = npc;
    }
    return nearest;
}

const NpcState& ExplorTargetCtl::OtherThan(const NpcState& npc) const { return *m_npcs[&npc == m_npcs[0] ? 1 : 0]; }

// Before it, so that one sees who works there
std::vector<Vec3> ExplorTargetCtl::WayToWork(const NpcState& npc, int thing) const {
    return WayOf(npc, WhereIs(thing) - Vec3(0, ExplorGround::before));
}

// Finds a way with regard to where the other one is going, not where he is now, so that they don't
// end on the same spot.
std::vector<Vec3> ExplorTargetCtl::WayOf(const NpcState& npc, Vec3 to) const {
    return ground.Find(npc.Owner().Position(), to, OtherThan(npc).Goal());
}

bool ExplorTargetCtl::Send(const ExplorSceneItemData& thing) {
    constexpr float kReach = 0.8f;
    Vec3 place = WhereIs(thing.itemindex);
    NpcState* npc = GetFreeNpc(place);
    if (!npc) {
        UITipsManager::ShowUiTips(Texts::Of(kAllBusy), Tone::No);
        return false;
    }
    auto way = WayToWork(*npc, thing.itemindex);
    // A way can end short of the thing, so its last point is measured. Both refusals come before
    // the model is touched, so a failed Send leaves no job behind.
    if ((way.back() - place).Length() >= kReach) {
        Hooks::showTip(kNoWay);
        return false;
    }
    // Nobody walks to these, yet they too needed a free explorer and a way to get this far.
    if (ExplorModel::RowOf(thing)->actiontype == ExplorItemConfig::ByItself) {
        Start(GoesOn(Model().StartBuildFun(thing)));
        return true;
    }
    Model().SetOut(*npc->info, thing);
    Run(*npc, std::move(way));
    return true;
}

// Nobody waits long for somebody who comes from far away.
void ExplorTargetCtl::Run(NpcState& npc, std::vector<Vec3> way) {
    constexpr size_t kFar = 18;
    if (way.size() > kFar) {
        // Only the last 18 points are run: of 25 the first 7 are dropped, and he is put on the
        // eighth.
        way.erase(way.begin(), way.end() - kFar);
        npc.PutAt(way.front());
    }
    npc.Follow(std::move(way), true, [this, &npc] { Arrive(npc); });
}

// The game may have slept on their way.
void ExplorTargetCtl::Arrive(NpcState& npc) {
    constexpr int kLongestWay = 20;  // seconds
    // The expedition or the job may have ended while he ran; then he only stands there.
    if (!Model().IsOn() || !npc.IsInWoking())
        return npc.Stand();
    // After a longer gap BeginWork is left out, and Work goes by the time that the model already
    // holds.
    if (Clock::Since(npc.info->worktime) < kLongestWay)
        Model().BeginWork(*npc.info);
    Start(Work(&npc));
}

// Work without a length takes one stroke.
Task ExplorTargetCtl::Work(NpcState* npc) {
    constexpr float kStroke = 0.8f;
    const int thing = npc->info->workobjindex, action = ExplorModel::RowOf(*Model().GetSceneItemData(thing))->actiontype;
    npc->Work(action, WhereIs(thing));
    Sounds::Play(action == ExplorItemConfig::Chop ? "qiaobingkuai" : "sound_collecting");
    works(npc->info);
    // The time is checked after each stroke, so the end can come up to 0.8 seconds late.
    do
        co_await Seconds(kStroke);
    while (Model().GetLeftTime(*npc->info) > 0);
    // He stands before done is called; otherwise a listener that sends him on at once would see
    // his new walk overridden by the standing pose.
    npc->Stand();
    done(npc->info);
}

// Taken by value, so that the coroutine keeps its own handle over the waits, even if the list of
// clocks that it came from changes.
Task ExplorTargetCtl::GoesOn(ExplorModel::Explorer clock) {
    constexpr float kLook = 0.5f;
    works(clock);
    do
        co_await Seconds(kLook);
    while (Model().GetLeftTime(*clock) > 0);
    done(clock);
}

void ExplorTargetCtl::ClickTileMoveAction(Vec3 target) {
    constexpr size_t kNear = 9;
    if (!ground.IsFree(target))
        return;
    NpcState* npc = GetFreeNpc(target);
    if (!npc)
        return UITipsManager::ShowUiTips(Texts::Of(kAllBusy), Tone::No);
    auto way = WayOf(*npc, target);
    // Counted in points of the way: from nine on he runs, for less he walks.
    bool runs = way.size() >= kNear;
    npc->Follow(std::move(way), runs, [npc] { npc->Stand(); });
}

void ExplorTargetCtl::Stroll(NpcState& npc) {
    constexpr float kFar = 1.6f;
    // Up to 1.6 units to a side and half as much up or down. If the spot isn't free he stays idle,
    // and the next update tries another.
    Vec3 target = npc.Owner().Position() + Vec3(Random::Range(-kFar, kFar), Random::Range(-kFar, kFar) / 2);
    if (ground.IsFree(target))
        npc.Follow(WayOf(npc, target), false, [&npc] { npc.Stand(); });
}

// A tap on free ground calls the nearer one; whoever stands about for some seconds goes for a stroll.
void ExplorTargetCtl::OnUpdate() {
    constexpr float kPatience = 4;
    if (!Model().IsOn())
        return;
    for (const auto& npc : m_npcs)
        if (!npc->IsInWoking() && npc->Idle() > kPatience + float(npc->info->roleId))
            Stroll(*npc);
    // Taps aren't even asked for until InitNpcInfo has created the explorers.
    if (const Touch* tap = m_npcs.empty() ? nullptr : GroundTap())
        ClickTileMoveAction(tap->world);
}
