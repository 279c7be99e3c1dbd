#pragma once

#include "engine/core/Scene.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/View.h"
#include "engine/draw/Visual.h"
#include "engine/widgets/Button.h"
#include "game/ui/ButtonArrow.h"
#include "tests/game/GameTest.h"

// The button that a tap on the screen presses there, or none
inline Object* ButtonAt(Vec2 place) {
    Visual* top = DrawOrder::Topmost(place, [](Visual& visual) { return visual.Owner().GetUp<Canvas>() && !visual.Owner().GetUp<Intangible>(); });
    auto button = top ? top->Owner().GetUp<Button>() : nullptr;
    return button ? &button->Owner() : nullptr;
}

// An arrow points at a button, and somebody taps the arrow: what else that presses, or "".
inline std::string PressedInsteadOf(Object& button, const std::string& picture) {
    while (auto before = Scene::Find("Canvas/buttonArrow"))
        before->Destroy();
    PointAtButton(&button);
    Frames(1);
    auto arrow = Scene::Find("Canvas/buttonArrow");
    if (!arrow || !arrow->Find("arrow")->Shown())
        return "no arrow";
    TakePicture(picture);
    const Object* pressed = ButtonAt(arrow->Find("arrow")->Position().XY());
    return !pressed || pressed == &button || pressed->IsUnder(button) || button.IsUnder(*pressed) ? "" : pressed->Path();
}
