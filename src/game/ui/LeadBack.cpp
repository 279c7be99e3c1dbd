/*
 * Waits until a dialog is gone, then flies a shrinking copy of its side button from the canvas's
 * middle to the button's place.
 */
#include "game/ui/LeadBack.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/ui/SideButtons.h"

// Both parameters are copies, since the task outlives its caller. The button is looked up after
// the wait, as it may have gone meanwhile.
static Task Follow(Ref<Object> dialog, std::string name) {
    constexpr float kSeconds = 0.7f, kLarge = 2.4f;
    while (dialog)
        co_await NextFrame();
    const Object* button = SideButtons::Of(name);
    if (!button)
        co_return;
    auto canvas = Scene::Find("Canvas");
    Object* picture = button->CopyLook(canvas);
    if (auto time = picture->Find("time"))  // what stays has none
        time->SetActive(false);
    picture->SetLocalPosition({});
    picture->SetLocalScale(kLarge);
    ScaleTo(picture, 0.8f, kSeconds);
    Vec3 place(canvas->ToLocal(button->Position()));
    MoveLocal(picture, place, kSeconds).SetEase(Ease::InQuad).OnEnd([picture] { picture->Destroy(); });
}

void LeadBack(Object* dialog, const std::string& button) {
    if (auto display = Scene::Find<SideButtons>(); display && dialog)
        display->Start(Follow(dialog, button));
}
