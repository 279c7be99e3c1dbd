#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/Hooks.h"
#include "game/land/ItemCreateManager.h"

namespace {
// A part of the scenery that isn't there while somebody of an event stands in its place.
class GivesWay : public Component {
public:
    void OnFirstFrame() override {
        Hooks::eachSecond.Add(this, [this] { Look(); });
        Look();
    }

private:
    void Look();

    bool m_away = false;
};
}
COMPONENT(GivesWay, Component);

// Where somebody stands now. All ask in the same second, and it is looked up once.
static const std::vector<Vec3>& Figures() {
    static std::vector<Vec3> places;
    static int64_t when = 0;
    if (std::exchange(when, Clock::Now()) == Clock::Now())
        return places;
    places.clear();
    auto* board = ItemCreateManager::Instance();
    for (const TimedEvent* event : TimedEvent::All())
        if (const std::string& name = event->GetPlan().figure; board && !name.empty() && event->IsOpen())
            if (auto figure = board->Owner().Find(name))
                places.push_back(figure->Position());
    return places;
}

void GivesWay::Look() {
    constexpr float kNear = 1.24f;
    bool away = std::ranges::any_of(Figures(), [this](Vec3 place) { return (place - Owner().Position()).XY().Length() < kNear; });
    if (std::exchange(m_away, away) != away)
        FadeTo(&Owner(), away ? 0 : 1, 0.4f);
}
