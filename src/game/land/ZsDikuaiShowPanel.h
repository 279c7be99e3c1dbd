#pragma once

#include "game/ui/BaseDialog.h"

// Tells how many gems are still to be spent before the next cell of the pirates' island opens.
class ZsDikuaiShowPanel : public BaseDialog {
public:
    void InitUI() override;
};
