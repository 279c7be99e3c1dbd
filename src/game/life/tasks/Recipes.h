#pragma once

#include "game/ui/BaseDialog.h"

// The meals that friends may order from a level on.
class Recipes : public BaseDialog {
public:
    static constexpr int popup = 4;

    void InitUI() override;

    int level = 0;  // the next one may have come since
};
