#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "game/core/EventManager.h"

// The round buttons beside a map. Each part of the game brings its own: a layout, with a script where it needs one, and
// the row of the display to which it belongs. It hears "UpdateView" whenever something may have changed for it. Columns at
// the display's edges show the first ones of each row (SideColumn.h).
//     static const bool s_button = SideButtons::Add({"gongnengList", 1, "tujian", [] {
//         return GameData::Instance().playInfo->FunIsOpen(3);
//     }});
class SideButtons : public Component {
public:
    struct Button {
        std::string row;
        int order;  // in the row, the most important first
        std::string layout;
        std::function<bool()> shown;  // asked again with each new function and each new level
        std::string name = {};        // where several buttons share a layout
    };
    static bool Add(Button button);
    // For what appears and goes by itself: asks all of them again, once for all that changes while a frame's tasks run.
    static void Update();
    // Before something points at a button: it may lie in a drawer.
    static void Reveal(const Object* button);
    // One that can be seen, by its layout
    static Object* Of(const std::string& layout);

    void OnShow() override;
    void OnUpdate() override;
    void OnLateUpdate() override;
    void OnHide() override;
    // A red dot somewhere on the display has come or gone.
    void DotChanged();

private:
    static void Settle();
    void Changed();
    void Refresh(bool whilePlaying);
    void OnNews(const EventData&) { Changed(); }
    void LightDots();

    bool m_gathers = false;  // until the frame's end
    bool m_changed = false;
    bool m_looksSoon = false;
};
