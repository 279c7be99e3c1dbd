#pragma once

#include "engine/core/Component.h"

// What lies below its object is seen through as one picture: nothing shows what it covers.
class OnePicture : public Component {
public:
    bool RulesDrawing() const override { return true; }
    void OnShow() override;
    void OnHide() override;

    float seen = 1;      // of it
    bool comes = false;  // nobody looks at what it is about to cover: that may stand still
};
