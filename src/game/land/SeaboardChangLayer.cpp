#include "engine/core/Object.h"
#include "game/core/EventManager.h"

namespace {
// A sign that would only be in the way while another coast is tried on: it is gone meanwhile.
class SeaboardChangLayer : public Component {
public:
    void OnCreate() override { EventManager::addEventListener(EventType::SEABOARDPREVIEWEVENT, {this, &SeaboardChangLayer::OnPreview}); }

private:
    void OnPreview(const EventData& event) {
        const bool on = event.data.To<int>() == 1;
        if (on ? Owner().Active() : m_isGone)
            Owner().SetActive(!(m_isGone = on));
    }

    bool m_isGone = false;
};
}
COMPONENT(SeaboardChangLayer, Component);
