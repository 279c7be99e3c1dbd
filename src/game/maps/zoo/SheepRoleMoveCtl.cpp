/*
 * Lets a sheep walk through the zoo without end, once the zoo has come far enough. Appear() is
 * tried on the first frame and again at each change of the zoo, until it has given her a body and
 * started Walk(). Walk() asks Legs() for a new round each time, and Legs() takes the turning
 * points from Route(), so a new level makes the walk longer from the next round on.
 */
#include "game/maps/zoo/SheepRoleMoveCtl.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "engine/world/Road.h"
#include "game/core/EventManager.h"
#include "game/maps/Walking.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooKeepingLessons.h"

COMPONENT(SheepRoleMoveCtl, Component, ShowArrowUI);
SETTINGS(SheepRoleMoveCtl, start, round, out, puddle);

void SheepRoleMoveCtl::OnFirstFrame() {
    EventManager::addEventListener(EventType::ZOOTEXTCHANGE, {this, &SheepRoleMoveCtl::OnZooChange});
    Appear();
}

// Has to name the same object and method as OnFirstFrame(), or the event would still call a
// component that is gone.
void SheepRoleMoveCtl::OnDestroy() { EventManager::removeEventListener(EventType::ZOOTEXTCHANGE, {this, &SheepRoleMoveCtl::OnZooChange}); }

// She shows herself when the shop opens, and at the latest when her notices have been up for some levels.
void SheepRoleMoveCtl::Appear() {
    constexpr int kLatest = 5;
    const RoleData& zoo = RoleData::Instance();
    // The figure is also the mark that she is here already. Without this check each change of the
    // zoo would start another Walk() on the same object.
    if (Owner().Get<Figure>() || (!zoo._sheepIsOpen && zoo.ShownLevel() < kLatest))
        return;
    constexpr float kHeight = 62;
    auto& body = Owner().Add<Figure>();
    body.SetData("zoo_agnes");
    body.SetHeight(kHeight);
    Owner().Add<Collider>().SetBox({-0.35f, -0.05f, 0.7f, 0.7f});
    Start(Walk());
    BasePanel::Teach("decorations", ZooKeepingLessons::DecorationsCome);
}

// There and back
std::vector<Vec2> SheepRoleMoveCtl::Route() const {
    constexpr int kFurther = 3, kFurthest = 5;
    std::vector<Vec2> places = Road::Places(start), way = Road::Places(Random::Range(0, 2) == 0 ? out : round);
    int level = RoleData::Instance()._level;
    // _level counts from 0, so at the levels shown as 1 to 3 she goes to one place of the way, at
    // 4 and 5 to two, and from 6 on to all of them.
    size_t turns = level < kFurther ? 1 : level < kFurthest ? 2 : way.size();
    places.insert(places.end(), way.begin(), way.begin() + std::ptrdiff_t(std::min(turns, way.size())));
    places.insert(places.end(), places.rbegin() + 1, places.rend());
    return places;
}

// The way over the puddle is a leg of its own.
std::vector<SheepRoleMoveCtl::Leg> SheepRoleMoveCtl::Legs() const {
    constexpr float kNear = 0.05f, kLeap = 0.6f;  // world units
    // Only the first place of the puddle counts. There has to be one, as at() throws on an empty
    // list.
    const Vec3 wet = Road::ToWorld(Road::Places(puddle).at(0));
    const std::vector<Vec2> places = Route();
    std::vector<Leg> legs;
    for (size_t i = 1; i < places.size(); ++i) {
        const Vec3 from = Road::ToWorld(places[i - 1]), to = Road::ToWorld(places[i]);
        const float length = (to - from).Length();
        // A detour over the puddle that is hardly longer than the leg means that it lies on the
        // leg. Midway on a leg of 2 units it may lie about 0.22 to the side.
        if ((wet - from).Length() + (to - wet).Length() > length + kNear) {
            legs.push_back({from, to});
            continue;
        }
        // Half a leap as a vector, 0.3 long. A leg of 2 with the puddle in its middle becomes 0.7
        // on foot, a leap of 0.6 and 0.7 on foot. Only the last part may end in a rest, so she
        // doesn't stop at the water.
        const Vec3 half = (to - from) * (kLeap / 2 / length);
        legs.push_back({.from = from, .to = wet - half, .turns = false});
        legs.push_back({.from = wet - half, .to = wet + half, .leaps = true, .turns = false});
        legs.push_back({wet + half, to});
    }
    return legs;
}

Task SheepRoleMoveCtl::Walk() {
    static constexpr const char* kRests[] = {"43stand", "43stand2", "43stand_sikao", "43stand_sikao2"};
    constexpr float kSpeed = 0.6f, kStep = 0.25f;  // world units a second, seconds
    constexpr int kStays = 75;                     // times out of a hundred
    auto body = Owner().Get<Figure>();
    for (;;)
        for (const Leg& leg : Legs()) {
            const Vec3 way = leg.to - leg.from;
            const char* clip = leg.leaps ? "jump" : "walk";
            Owner().SetPosition(leg.from);
            Owner().SetLocalScale({way.x < 0 ? 1.f : -1.f, 1, 1});
            PlayOnTheWay(*body, way, clip, !leg.leaps);
            // A leap lasts as long as its clip, so that she lands when it ends. A walk of 1.5
            // units takes 2.5 seconds.
            const float seconds = leg.leaps ? body->Length(clip) : way.Length() / kSpeed;
            MoveTo(&Owner(), leg.to, seconds).SetEase(Ease::Linear);
            // The tween moves her; this loop only waits for it and renews her drawing order on the
            // way. The last wait is cut to what is left, so both take the same time.
            for (float left = seconds; left > 0; left -= kStep) {
                Cell cell = Grid::At(Owner().Position());  // goes behind what stands nearer
                body->SetOrder(-(cell.x + cell.y));
                co_await Seconds(std::min(kStep, left));
            }
            if (!leg.turns || Random::Range(0, 100) >= kStays)
                continue;
            // A clip is never cut short, so a rest can last longer than the time drawn, by less
            // than its last clip.
            for (float left = Random::Range(20.f, 40.f); left > 0;) {
                const char* rest = kRests[Random::Range(0, int(std::size(kRests)))];
                PlayStanding(*body, rest, false);
                co_await Seconds(body->Length(rest));
                left -= body->Length(rest);
            }
        }
}

void SheepRoleMoveCtl::OnRelease(const Touch& touch) {
    if (!IsTap(touch))
        return;
    Sounds::Play("firefly_tap");
    Owner().Find("arrowUI")->SetActive(false);
    BasePanel::Open("ZooMysticlePanel");
}

void SheepRoleMoveCtl::ShowArrowUI() {
    constexpr float kSeconds = 10;
    auto arrow = Owner().Find("arrowUI");
    arrow->SetActive(true);
    After(arrow, kSeconds, [arrow] { arrow->SetActive(false); });
}
