#pragma once

#include <string>
#include <vector>

#include "engine/anim/Figure.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"
#include "game/calendar/TimedEvent.h"

// Whoever stands on the main map while an event runs: the script of a plan's `figure`, or the ground of one with more to say.
// In its layout "role" is who it is and "tips" the bubble over it, with "icon", "num" and "gou", which nothing on the land
// hides. When somebody else stands in its place it looks for another. What lies before it is touched first, and a finger that
// moves on moves the map.
class EventFigure : public Component, public Touchable {
public:
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnClick(const Touch& touch) override;
    void Tapped();
    virtual void ClickTips() { Event().Visit(); }

    static constexpr float room = 1.3f;  // around its feet
    // Whether something on that place would be in the way of a figure, of one that comes later, too
    static bool Needs(Vec3 place);
    // An event's own, if it can be seen
    static EventFigure* Of(const TimedEvent& event);
    // Of the things that the player could give, the nearest to it; none without any
    static Object* Nearest(const TimedEvent& event, const std::string& itemId);
    // The player gives it some things, and gets something for them. All has changed hands before anything moves; then they fly
    // there, and the gift is thrown back.
    static void Swap(const TimedEvent& event, const std::vector<Object*>& given, const std::string& gift);

    int event = 0;
    float wide = 90, high = 120;  // what takes taps, above its feet

protected:
    // Its body and its bubble answer, the bubble only while it can be seen.
    void TakeTaps();
    TimedEvent& Event() const { return *TimedEvent::Of(event); }
    // Points, tasks or what the map holds have changed while the event is open.
    virtual void Refresh() {}
    // What happens when it has thrown something back
    virtual void Swapped() { Refresh(); }
    void ShowWish(const std::string& itemId, int held, int needed = 1);
    void StandAbout();
    // It is glad, once, and stands about again.
    void Rejoice();
    // It has changed, for everybody to see.
    void Become(const std::string& figure);

    Ref<Figure> m_role;  // "role", if it has one

private:
    void FindSpot();
    struct Given {
        std::string item;
        Vec3 from;
    };
    Task Catch(std::vector<Given> given, Ref<Object> gift);
    void FlyHere(const Given& given, float seconds);

    TaskRef m_catch;
};
