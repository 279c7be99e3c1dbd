#include <utility>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/land/MapBgCtl.h"

namespace {
// Stands beside a stretch of the shore: it rises above the dark while another coast is tried on there, without the clouds about
// its foot. A sign would only be in the way, wherever that is, and is gone meanwhile.
class SeaboardChangLayer : public Component {
public:
    void OnCreate() override { EventManager::addEventListener(EventType::SEABOARDPREVIEWEVENT, {this, &SeaboardChangLayer::OnPreview}); }

    int shore = 0;  // beside which it stands

private:
    void OnPreview(const EventData& event);
    void Raise(Sprite& look, bool raised);

    bool m_isRaised = false, m_isGone = false;
};
}
COMPONENT(SeaboardChangLayer, Component);
SETTINGS(SeaboardChangLayer, shore);

void SeaboardChangLayer::OnPreview(const EventData& event) {
    const bool on = event.data.To<int>() == 1;
    if (auto look = Owner().Get<Sprite>())
        Raise(*look, on && Scene::Find<MapBgCtl>()->previewed == shore);
    else if (on ? Owner().Active() : m_isGone)
        Owner().SetActive(!(m_isGone = on));
}

void SeaboardChangLayer::Raise(Sprite& look, bool raised) {
    constexpr int kHigher = 20;
    if (std::exchange(m_isRaised, raised) == raised)
        return;
    look.SetLayer(raised ? Layer::feiji : Layer::Default);
    look.SetOrder(look.Order() + (raised ? kHigher : -kHigher));
}
