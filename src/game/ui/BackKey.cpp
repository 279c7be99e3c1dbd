#include "game/ui/BackKey.h"

#include <ranges>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideColumn.h"

static bool CanBeTouched(const Button& button) {
    const Object& owner = button.Owner();
    Visual* top = DrawOrder::Topmost(owner.Position().XY(), [](Visual& visual) { return visual.Owner().GetUp<Canvas>() != nullptr; });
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

// A dialog has its cross; the gallery's halls lead back, or home. On the map, an open drawer is put away.
void BackKey::Press() {
    auto canvas = Scene::Find("Canvas");
    if (!canvas)
        return;
    for (Object* screen : std::views::reverse(canvas->Children())) {
        if (!PopupQueue::Covers(screen))
            continue;
        if (Leave(*screen, "close") || screen->Get<BaseDialog>() || Leave(*screen, "back") || Leave(*screen, "home"))
            return;
    }
    for (SideColumn* column : Scene::FindAll<SideColumn>())
        if (column->IsOpen())
            return column->Toggle();
}
