/*
 * Chooses where a flying icon lands while a dialog's world covers the map's counters. LandsIn
 * either gives the icon back or builds a purse, a copy of the counter on the canvas, and returns
 * the icon in that copy. The purse then looks after itself: each frame it copies the number from
 * the real counter, and it goes when its time is up or nothing covers that counter any more.
 * Grouped writes large amounts with spaces.
 */
#include "game/ui/Purse.h"

#include <algorithm>
#include <cstdlib>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/World.h"

// The world of a dialog that lies over a part of the map's display
static const Object* WorldOver(const Object& part) {
    const auto& layers = Scene::Find("Canvas")->Children();
    // The child of the canvas that is this part or holds it.
    auto own = std::ranges::find_if(layers, [&](const Object* layer) { return layer == &part || part.IsUnder(*layer); });
    // Goes from the last layer back to the part's own, which is left out, so only worlds in later
    // layers count. A part outside the canvas has no layer here, and the loop doesn't run.
    for (auto layer = layers.end(); own != layers.end() && --layer != own;)
        if (auto view = (*layer)->Shown() ? (*layer)->Find("view") : nullptr; view && view->Get<World>())
            return view;
    return nullptr;
}

namespace {
class Purse : public Component {
public:
    void OnUpdate() override {
        if (!counter || !WorldOver(*counter) || Clock::Time() > until)
            return Owner().Destroy();
        const std::string& now = counter->At<Label>("num").GetText();
        if (Label& shown = At<Label>("num"); shown.GetText() != now)
            shown.SetText(now);
    }
    // Also for what comes while it is there
    void Stay() {
        constexpr double kSeconds = 3;
        until = Clock::Time() + kSeconds;
    }

    Ref<Object> counter;
    double until = 0;
    int line = 0;
};
}
COMPONENT(Purse, Component);

// Several stand below one another: the first line that is free.
static int FreeLine() {
    int line = 0;
    auto isTaken = [&](const Object* part) {
        auto purse = part->Get<Purse>();
        return purse && purse->line == line;
    };
    while (std::ranges::any_of(Scene::Find("Canvas")->Children(), isTaken))
        ++line;
    return line;
}

// The map's own counters are in sight again at once.
static bool IsLeaving(const Object& world) {
    auto dialog = world.GetUp<BaseDialog>();
    return dialog && dialog->Closing();
}

Object* LandsIn(Object* counterIcon) {
    constexpr float kBelow = 74, kLine = 54;
    // The icon is in a purse already, so that one stays longer and no copy of a copy is made.
    if (auto purse = counterIcon->GetUp<Purse>()) {
        purse->Stay();
        return counterIcon;
    }
    Object* counter = counterIcon->Parent();
    const Object* world = WorldOver(*counterIcon);
    // Without a number to copy, without a world above, or with that dialog closing, the real
    // counter is the place to land.
    if (!counter->Find("num") || !world || IsLeaving(*world))
        return counterIcon;
    Object* front = counter->CopyLook(Scene::Find("Canvas"));
    // Of the copied counter only the amount and the icon that was asked for remain in sight.
    for (Object* part : front->Children())
        part->SetActive(part->Name() == "num" || part->Name() == counterIcon->Name());
    front->SetName("purse");
    auto place = world->Find("purses");  // a world may have one, where they hide nothing
    const int line = place ? FreeLine() : 0;
    front->SetPosition(place ? place->Position() : counter->Position());
    const float size = place ? world->LocalScale().x : 1;
    front->SetLocalPosition(front->LocalPosition() - Vec3(0, place ? kLine * size * float(line) : kBelow));
    front->SetLocalScale(front->LocalScale() * size);
    ScaleTo(front, 0, 0.2f).From().SetEase(Ease::OutBack);
    auto& purse = front->Add<Purse>();
    purse.counter = counter;
    purse.line = line;
    purse.Stay();
    return front->Find(counterIcon->Name());
}

std::string Grouped(int number) {
    std::string text = ToText(number);
    if (std::abs(number) < 10000)
        return text;
    // Stops before the first digit, and before a minus sign: -100000 becomes "-100 000", with no
    // space after the sign.
    for (int at = int(text.size()) - 3; at > (number < 0); at -= 3)
        text.insert(size_t(at), 1, ' ');
    return text;
}
