#include "game/ui/Purse.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/draw/Label.h"
#include "game/ui/World.h"

static bool IsBehindWorld(const Object& part) {
    const auto& layers = Scene::Find("Canvas")->Children();
    auto own = std::ranges::find_if(layers, [&](const Object* layer) { return layer == &part || part.IsUnder(*layer); });
    return own != layers.end() && std::any_of(own + 1, layers.end(), [](const Object* layer) {
        const Object* view = layer->Shown() ? layer->Find("view") : nullptr;
        return view && view->Get<World>();
    });
}

namespace {
class Purse : public Component {
public:
    void OnUpdate() override {
        if (!counter || !IsBehindWorld(*counter) || Clock::Time() > until)
            return Owner().Destroy();
        const std::string& now = counter->Find("num")->Get<Label>()->GetText();
        if (auto shown = Owner().Find("num")->Get<Label>(); shown->GetText() != now)
            shown->SetText(now);
    }
    // Also for what comes while it is there
    void Stay() {
        constexpr double kSeconds = 3;
        until = Clock::Time() + kSeconds;
    }

    Ref<Object> counter;
    double until = 0;
};
}
COMPONENT(Purse, Component);

Object* LandsIn(Object* counterIcon) {
    constexpr float kBelow = 74;
    if (auto purse = counterIcon->GetUp<Purse>()) {
        purse->Stay();
        return counterIcon;
    }
    Object* counter = counterIcon->Parent();
    if (!counter->Find("num") || !IsBehindWorld(*counterIcon))
        return counterIcon;
    Object* front = counter->CopyLook(Scene::Find("Canvas"));
    for (Object* part : front->Children())
        part->SetActive(part->Name() == "num" || part->Name() == counterIcon->Name());
    front->SetName("purse");
    front->SetPosition(counter->Position());
    front->SetLocalPosition(front->LocalPosition() - Vec3(0, kBelow));
    ScaleTo(front, 0, 0.2f).From().SetEase(Ease::OutBack);
    auto& purse = front->Add<Purse>();
    purse.counter = counter;
    purse.Stay();
    return front->Find(counterIcon->Name());
}
