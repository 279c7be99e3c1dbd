#pragma once

#include "engine/core/Component.h"

// Leads to a look at what the next level opens; a red point stays until the player has had it.
class PreviewBtn : public Component {
public:
    void UpdateView();
    void ClickPreviewBtn();
};
