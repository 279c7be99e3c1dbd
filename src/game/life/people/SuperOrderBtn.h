#pragma once

#include "engine/core/Component.h"

// The way to the king's banquet, with the time that is left.
class SuperOrderBtn : public Component {
public:
    void UpdateView();
    void ClickBtn();
};
