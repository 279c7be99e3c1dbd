#include <utility>
#include <vector>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/core/EventManager.h"
#include "game/land/MapBgCtl.h"

namespace {
// Stands beside a stretch of the shore: it rises above the dark while another coast is tried on there. A sign would only be in
// the way wherever it is, and is gone meanwhile.
class SeaboardChangLayer : public Component {
public:
    void OnCreate() override { EventManager::addEventListener(EventType::SEABOARDPREVIEWEVENT, {this, &SeaboardChangLayer::OnPreview}); }
    void OnFirstFrame() override {
        if (IsMeant())  // it came with the coast that is tried on
            Lift();
    }

    std::string shores;  // the stretches beside which it stands

private:
    bool IsMeant() const { return Holds(Split(shores, ','), ToText(Scene::Find<MapBgCtl>()->previewed)); }
    void OnPreview(const EventData& event);
    void Lift();
    void Lower();

    std::vector<std::pair<Ref<Sprite>, Layer>> m_lifted;
    bool m_isGone = false;
};
}
COMPONENT(SeaboardChangLayer, Component);
SETTINGS(SeaboardChangLayer, shores);

constexpr int kHigher = 20;

void SeaboardChangLayer::OnPreview(const EventData& event) {
    const bool on = event.data.To<int>() == 1;
    if (!Owner().Get<Canvas>())
        on && IsMeant() ? Lift() : Lower();
    else if (on ? Owner().Active() : m_isGone)
        Owner().SetActive(!(m_isGone = on));
}

void SeaboardChangLayer::Lift() {
    for (Sprite* look : m_lifted.empty() ? Owner().AllDown<Sprite>() : std::vector<Sprite*>()) {
        m_lifted.emplace_back(look, look->GetLayer());
        look->SetLayer(Layer::feiji);
        look->SetOrder(look->Order() + kHigher);
    }
}

void SeaboardChangLayer::Lower() {
    for (const auto& [look, layer] : std::exchange(m_lifted, {}))
        if (look) {
            look->SetLayer(layer);
            look->SetOrder(look->Order() - kHigher);
        }
}
