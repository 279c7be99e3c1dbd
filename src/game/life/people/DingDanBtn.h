#pragma once

#include "engine/core/Component.h"

// Opens all orders. A green point tells that a meal is done, a red one that something can be cooked; while all that there
// is to do is to wait, an hourglass turns. A flame tells that meals take half their time.
class DingDanBtn : public Component {
public:
    void OnCreate() override;
    void UpdateView();
    void ClickDingDan();
};
