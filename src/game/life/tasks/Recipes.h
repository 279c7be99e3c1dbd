#pragma once

#include "game/ui/BaseDialog.h"

// The meals that friends may order from the player's new level on.
class Recipes : public BaseDialog {
public:
    static constexpr int popup = 4;

    void InitUI() override;
};
