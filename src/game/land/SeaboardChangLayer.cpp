#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"

namespace {
// Stands beside a stretch of the shore: it rises above the dark while another coast is tried on there. A sign would only be in
// the way, and is gone meanwhile.
class SeaboardChangLayer : public Component {
public:
    void OnCreate() override { EventManager::addEventListener(EventType::SEABOARDPREVIEWEVENT, {this, &SeaboardChangLayer::OnPreview}); }
    void OnFirstFrame() override {
        if (CommondInfo::forbidclick)  // it came with the coast that is tried on
            Lift();
    }

private:
    void OnPreview(const EventData& event);
    void Lift();
    void Lower();

    std::vector<std::pair<Ref<Sprite>, Layer>> m_lifted;
    bool m_isGone = false;
};
}
COMPONENT(SeaboardChangLayer, Component);

constexpr int kHigher = 20;

void SeaboardChangLayer::OnPreview(const EventData& event) {
    const bool on = event.data.To<int>() == 1;
    if (!Owner().Get<Canvas>())
        on ? Lift() : Lower();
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
