#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "engine/core/Object.h"

// A small panel over a board item. There is one at a time, and it goes when the player touches anything else, or the game leads
// them to what isn't seen together with it.
class ItemPanel : public Component {
public:
    // Opens it over an item, so far above its foot; none when it was open there already, for then it goes, unless it has only
    // just come.
    static Object* Toggle(const std::string& layout, Object* item, float above = 0);
    static bool IsOpen(const Object* item) { return s_open && !s_open->Dying() && s_open->Parent() == item; }
    // To another place on its item
    static void MoveOn(const Object* item, Vec3 place);
    static void Close(const Object* item);
    static void CloseAny();
    static Rect Covered();  // what the open one takes of the map when it has grown; nothing without one
    // What may change while it is open is shown at once, and again each half second, but never under a finger.
    static void Keep(Object& panel, std::function<void(Object& panel)> show);
    // What may come of the work that it offers
    static void ShowGoods(const Object& panel, std::vector<std::string> itemIds);
    // What takes so many seconds, and how many it took before something made it quicker. For the template "quicker".
    static void ShowTime(const Object& panel, int seconds, int before);

    void OnShow() override;
    void OnHide() override;
    void OnFirstFrame() override;
    void OnUpdate() override;

    bool mapStays = false;  // where the map would have to move for it, it doesn't come

private:
    Vec2 Lacks() const;
    void ComeIntoView();
    void OnMoveCamera(const struct EventData& event);
    bool WouldHide(Vec2 place) const;
    void StayInView();

    static inline Ref<Object> s_open;
    static inline double s_openedAt = 0;
    Vec2 m_eyes;  // where the camera was,
    Vec2 m_goal;  // and where it stays for the panel
    std::optional<Vec2> m_shown;  // to which the game has led meanwhile
    bool m_mapMoves = false;
    bool m_isLeft = false;  // by a finger that moves the map
};
