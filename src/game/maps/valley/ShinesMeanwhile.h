#pragma once

#include "engine/core/Object.h"
#include "engine/draw/Visual.h"

// On a panel over a thing: what the panel is about shines as long as it is open.
class ShinesMeanwhile : public Component {
public:
    void OnCreate() override;
    void OnDestroy() override;

private:
    Ref<Visual> m_thing;
};
