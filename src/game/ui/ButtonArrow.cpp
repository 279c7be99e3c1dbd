#include "game/ui/ButtonArrow.h"

#include <cmath>
#include <optional>
#include <utility>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Visual.h"
#include "engine/input/Touch.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"
#include "game/ui/Moment.h"
#include "game/ui/SideButtons.h"
#include "game/ui/Token.h"

namespace {
// Goes with what it points at, and hides while anything covers that.
class ButtonArrow : public Component {
public:
    void OnUpdate() override {
        if (!target || !target->Shown())
            return Owner().Destroy();
        Owner().SetPosition(target->Position());  // the column may still be coming in
        Owner().Find("arrow")->SetActive(!IsOutOfSight(*target));
    }
    Ref<Object> target;
};
}
COMPONENT(ButtonArrow, Component);

// Whether a finger would press something else there, on the display or dialog in which the button stands
static bool HitsAnother(const Object& button, const Object& screen, Vec3 place) {
    const Visual* top = DrawOrder::Topmost(place.XY(), [&](const Visual& visual) {
        return visual.Owner().IsUnder(screen) && !visual.Owner().GetUp<Intangible>();
    });
    for (const Object* at = top ? &top->Owner() : nullptr; at && at != &button && !button.IsUnder(*at); at = at->Parent())
        if (at->Get<Button>() || at->Get<Toggle>())
            return true;
    return false;
}

// Whether an arrow whose middle is there lies on no other button, and on the screen
static bool IsFree(const Object& button, Vec2 middle, const Object& canvas) {
    constexpr float kHalf = 35, kTouches = 29;
    if (std::abs(middle.x) > canvas.Size().x / 2 - kHalf || std::abs(middle.y) > canvas.Size().y / 2 - kHalf)
        return false;
    const Object* screen = &button;
    while (screen->Parent() && screen->Parent() != &canvas)
        screen = screen->Parent();
    for (float x : {-kTouches, 0.f, kTouches})
        for (float y : {-kTouches, 0.f, kTouches})
            if (HitsAnother(button, *screen, canvas.ToWorld(middle + Vec2{x, y})))
                return false;
    return true;
}

// What a tap on a token does is written below it.
static Object* WordUnder(const Object& button) {
    auto word = button.Get<Token>() ? button.Find("act") : nullptr;
    return word && word->Active() ? word.Get() : nullptr;
}

// The side from which an arrow points at a button, in degrees from above to the left: into the screen where that is free
static std::optional<float> FreeSide(const Object& button, const Object& canvas) {
    constexpr float kAway = 90, kWord = 50, kFromItsWords = 90;
    if (button.Find("buttonSays"))
        return kFromItsWords;
    const Vec2 at = canvas.ToLocal(button.Position());
    std::pair<float, Vec2> sides[] = {
        {0.f, {0, kAway}}, {180.f, {0, -kAway - (WordUnder(button) ? kWord : 0)}}, {90.f, {-kAway, 0}}, {270.f, {kAway, 0}}};
    if (!button.Get<Token>()) {
        if (at.y > 0)
            std::swap(sides[0], sides[1]);
        if (at.x < 0)
            std::swap(sides[2], sides[3]);
    }
    for (const auto& [side, way] : sides)
        if (IsFree(button, at + way, canvas))
            return side;
    return {};
}

void PointAtButton(Object* button, float seconds) {
    constexpr float kOnIt = 8;
    if (!button)
        return;
    SideButtons::Reveal(button);
    auto canvas = Scene::Find("Canvas");
    Object* arrow = Layouts::Create("buttonArrow", canvas);
    const std::optional<float> side = FreeSide(*button, *canvas);
    if (!side)
        arrow->Find("arrow")->SetLocalPosition({0, kOnIt});
    else if (Object* word = side == 180 ? WordUnder(*button) : nullptr)
        button = word;
    arrow->Add<ButtonArrow>().target = button;
    arrow->SetPosition(button->Position());
    arrow->SetLocalRotation(side.value_or(0));
    arrow->Destroy(seconds);
}
