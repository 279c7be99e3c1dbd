#include "game/ui/BackKey.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideColumn.h"

static Visual* TopAt(const Button& button) {
    return DrawOrder::Topmost(button.Owner().Position().XY(), [](Visual& visual) { return visual.Owner().GetUp<Canvas>() != nullptr; });
}

static bool CanBeTouched(const Button& button) {
    const Object& owner = button.Owner();
    Visual* top = TopAt(button);
    return button.Interactive() && top && (&top->Owner() == &owner || top->Owner().IsUnder(owner));
}

static bool Leave(const Object& screen, const char* by) {
    for (Button* button : screen.AllDown<Button>())
        if (button->Owner().Name() == by && CanBeTouched(*button)) {
            button->Click();
            return true;
        }
    return false;
}

// What a dialog shows in front of its cross goes with a touch of the shade around it.
static bool LeaveFront(const Object& screen) {
    for (Button* cross : screen.AllDown<Button>()) {
        Visual* top = cross->Owner().Name() == "close" ? TopAt(*cross) : nullptr;
        auto shade = top && top->Owner().IsUnder(screen) ? top->Owner().Get<Button>() : nullptr;
        if (shade && !shade->gives && !shade->click.empty()) {
            shade->Click();
            return true;
        }
    }
    return false;
}

// A page without a cross goes as it does with a tap beside it.
static void LeaveBeside(const Object& screen) {
    auto isCross = [](const Button* button) { return button->Owner().Name() == "close"; };
    auto shade = PartOf<Button>(screen.Find("bg"));
    if (shade && shade->Interactive() && std::ranges::none_of(screen.AllDown<Button>(), isCross))
        shade->Click();
}

// A dialog has its cross; the gallery's halls lead back, or home, and its games pause. On the map, what
// hangs over a thing is put away, or an open drawer.
void BackKey::Press() {
    auto canvas = Scene::Find("Canvas");
    if (!canvas)
        return;
    for (Object* screen : std::views::reverse(canvas->Children())) {
        if (!PopupQueue::Covers(screen))
            continue;
        if (Leave(*screen, "close") || LeaveFront(*screen))
            return;
        if (screen->Get<BaseDialog>())
            return LeaveBeside(*screen);
        if (Leave(*screen, "back") || Leave(*screen, "home") || Leave(*screen, "pause"))
            return;
    }
    if (onMap())
        return;
    for (SideColumn* column : Scene::FindAll<SideColumn>())
        if (column->IsOpen())
            return column->Toggle();
}
