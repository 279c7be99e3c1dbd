#pragma once

#include "game/ui/BaseDialog.h"

// The ten languages. A choice counts for every text at once, so the map is opened anew.
class ChoseLangue : public BaseDialog {
public:
    void InitUI() override;
    void ClickSetLanguage(int num);
};
