#pragma once

#include "game/ui/BaseDialog.h"

// The meals that friends may order from a level on, or from several that have come in one go.
class Recipes : public BaseDialog {
public:
    static constexpr int popup = 4;

    void InitUI() override;

    std::vector<int> levels;
};
