#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"

namespace {
// Somebody who recommends a pack. They come in first; then what belongs to them, their sisters in the layout, springs up.
class PayPanelOne : public Component {
public:
    void OnFirstFrame() override { Start(Enter()); }

    std::string hides;             // "tag words"
    std::string comes = "appear";  // the clip with which it does

private:
    Task Enter();
};
}
COMPONENT(PayPanelOne, Component);
SETTINGS(PayPanelOne, hides, comes);

Task PayPanelOne::Enter() {
    constexpr float kDialogRises = 0.25f, kWaits = 0.7f, kSprings = 0.3f;
    auto figure = Owner().Get<Figure>();
    std::vector<std::pair<Object*, Vec3>> hidden;
    for (const std::string& name : Split(hides, ' '))
        if (auto part = Owner().Parent()->Find(name)) {
            hidden.emplace_back(part, part->LocalScale());
            part->SetLocalScale(0);
        }
    Owner().SetAlpha(0);
    co_await Seconds(kDialogRises);
    Owner().SetAlpha(1);
    figure->Play(0, comes, false);
    figure->OnClipEnd(this, [figure](const std::string&) { figure->Play(0, "stand2", true); });
    co_await Seconds(kWaits - kDialogRises);
    for (auto [part, scale] : hidden)
        ScaleTo(part, scale, kSprings).SetEase(Ease::OutBack);
}
