#pragma once

#include "game/ui/BaseDialog.h"

// The gift for all tasks of the first levels: it can be taken as soon as its contents have come out.
class NewbieReward : public BaseDialog {
public:
    void PanelInit() override;
    void ClickEvent();
};
