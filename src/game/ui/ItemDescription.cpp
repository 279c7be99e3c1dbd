#include "engine/anim/Tween.h"
#include "engine/core/Object.h"

namespace {
// A description that slides out beside its button, and back. The button's arrow shows the way it will go next.
class ItemDescription : public Component {
public:
    void OnCreate() override;
    void clickBtnEvent();

private:
    static constexpr float kSeconds = 0.3f;

    void Turn() { m_arrow->SetLocalScale({ismoveout ? 1.f : -1.f, 1, 1}); }

    bool ismoveout = false;
    float m_out = 0;  // where the block stands then
    Ref<Object> m_block = Child("block"), m_arrow = Child("btn/jiantou");
};
}
COMPONENT(ItemDescription, Component, clickBtnEvent);

void ItemDescription::OnCreate() {
    m_out = m_block->LocalPosition().x;
    m_block->SetLocalPosition({0, m_block->LocalPosition().y});
    m_block->SetAlpha(0);
    Turn();
}

// Whoever taps again meanwhile turns it round where it is.
void ItemDescription::clickBtnEvent() {
    ismoveout = !ismoveout;
    Tweens::Kill(m_block);
    FadeTo(m_block, ismoveout ? 1 : 0, kSeconds);
    MoveLocalX(m_block, ismoveout ? m_out : 0, kSeconds).OnEnd([this] { Turn(); });
}
