#include "game/ui/BackKey.h"

#include <ranges>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/ui/BaseDialog.h"

static bool CanBeTouched(const Button& button) {
    const Object& owner = button.Owner();
    Visual* top = DrawOrder::Topmost(owner.Position().XY(), [](Visual& visual) { return visual.Owner().GetUp<Canvas>() != nullptr; });
    return button.Interactive() && top && (&top->Owner() == &owner || top->Owner().IsUnder(owner));
}

void BackKey::Press() {
    Object* canvas = Scene::Find("Canvas");
    if (!canvas)
        return;
    for (Object* dialog : std::views::reverse(canvas->Children())) {
        if (!dialog->Shown() || !dialog->Get<BaseDialog>())
            continue;
        for (Button* button : dialog->AllDown<Button>())
            if (button->Owner().Name() == "close" && CanBeTouched(*button))
                return button->Click();
        return;
    }
}
