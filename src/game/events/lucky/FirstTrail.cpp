/*
 * Leads a new player into the lagoon event with two guides, each kept in a local static and so
 * built once. Beckons starts the first, which points at the figure on the map. FirstTrail gives
 * the second, which goes from the isle to the button and on to the next stop in the dialog. Stored
 * numbers remember what the player has seen.
 */
#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/TrailRoad.h"
#include "game/events/lucky/IsolaActEvent.h"

static Sought<Object> Part(const char* path) { return Scene::Find(std::string("IsolaActDlg/view/") + path); }

static Sought<Object> Isle() { return Part("isle/land"); }
static Sought<Object> Hands() { return Part("act"); }
static Object* NextStop() {
    auto trail = Part("road/trail");
    return trail ? trail->Get<TrailRoad>()->Next() : nullptr;
}

// The same number tells later that the first ball was picked.
constexpr const char* kSeen = "isIsolaActGuid";

static Sought<Object> Mermaid() {
    const EventFigure* she = EventFigure::Of(IsolaActEvent::Instance());
    return she ? she->Owner().Find("spot") : nullptr;
}

constexpr const char* kMet = "isolaActMet";

Guide& IsolaActEvent::FirstMeeting() {
    static Guide guide(Guide::Kept(kMet), [] { return Instance().IsOpen() && Instance().IsNews(); },
                       {{.mark = 1, .find = Mermaid, .arrow = GuideBase::kAbove}});
    return guide;
}

bool IsolaActEvent::Beckons() const {
    constexpr int kMetHer = 2;
    // Mermaid has to be checked here, because her position is read next. The answer true tells the
    // opener that the guide has taken the dialog's place.
    if (!IsOpen() || !IsNews() || !Mermaid() || Store::Int(kSeen) || Store::Int(kMet) == kMetHer || FirstMeeting().Leads())
        return false;
    EventItems::ShowPlace(Mermaid()->Position());
    FirstMeeting().Begin();
    return true;
}

Guide& IsolaActEvent::FirstTrail() {
    // The max turns 0 into 1 but keeps a higher number that the key may hold by then: 2 stays 2.
    static Guide guide({[] { return Store::Int(kSeen); }, [](int) { Store::SetInt(kSeen, std::max(1, Store::Int(kSeen))); }},
                       [] { return Instance().IsOpen() && Instance().CanStep(); }, {
        {.mark = 1, .find = Isle, .text = 23628, .ends = Guide::AnyTouch},
        {.find = Hands, .text = 23629, .ends = Guide::AnyTouch, .arrow = GuideBase::kAbove},
        {.find = NextStop}});
    return guide;
}
