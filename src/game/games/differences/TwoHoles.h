#pragma once

#include "engine/core/Object.h"
#include "engine/widgets/Veil.h"

// Darkens two pictures but for the same place in each. It goes with these when the pictures move.
class TwoHoles : public Veil {
public:
    void OnCreate() override { SetTint(Color(0x14, 0x16, 0x2A).WithAlpha(0.62f)); }
    void OnUpdate() override;
    void Show(Object* one, Object* other);

private:
    void TapDark() override { Owner().SendUp("TapDark"); }
    Hole Around(const Object& place) const;

    Ref<Object> m_one, m_other;
    Vec2 m_shown[4];
};
