#pragma once

#include "game/ui/BaseDialog.h"

// Tells that energy, coins and gems may be collected at once or kept for a merge.
class CollectGoldTips : public BaseDialog {
public:
    void InitUI() override;
};
