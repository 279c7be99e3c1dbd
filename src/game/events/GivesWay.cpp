/*
 * Hides a piece of scenery while the figure of an open event stands close to it, and shows it
 * again afterwards. The component looks once at its first frame and then each second, asking every
 * timed event through StandsNear.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "game/core/Hooks.h"
#include "game/events/TimedEvent.h"
#include "game/land/ItemCreateManager.h"

namespace {
// A part of the scenery that isn't there while somebody of an event stands in its place.
class GivesWay : public Component {
public:
    void OnFirstFrame() override {
        Hooks::eachSecond.Add(51, this, [this] { Look(); });
        // Without this the scenery would stay in view until the next second's call.
        Look();
    }

private:
    void Look();

    bool m_away = false;
};
}
COMPONENT(GivesWay, Component);

static bool StandsNear(const TimedEvent& event, Vec3 place) {
    constexpr float kNear = 0.9f;
    auto* board = ItemCreateManager::Instance();
    const std::string& name = event.GetPlan().figure;
    Object* figure = board && !name.empty() && event.IsOpen() ? board->Owner().Find(name) : nullptr;
    // Height is left out. Offsets of 0.5 and 0.7 make about 0.86 and count as near; 0.6 and 0.7
    // make about 0.92 and don't.
    return figure && (figure->Position() - place).XY().Length() < kNear;
}

void GivesWay::Look() {
    bool away = std::ranges::any_of(TimedEvent::All(), [this](const TimedEvent* event) { return StandsNear(*event, Owner().Position()); });
    // The exchange stores the new state and returns the old, so a fade starts only on a change and
    // not every second.
    if (std::exchange(m_away, away) != away)
        FadeTo(&Owner(), away ? 0 : 1, 0.4f);
}
