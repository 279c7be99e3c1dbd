#pragma once

#include <vector>

#include "engine/core/Object.h"

// While it is shown, all that lies on the screen below it steps aside: one sees the land itself.
class LandInSight : public Component {
public:
    void OnShow() override;
    void OnHide() override;

private:
    std::vector<Ref<Object>> m_aside;
};
