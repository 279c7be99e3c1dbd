#pragma once

#include "game/ui/BaseDialog.h"

// A statue has given a rare animal.
class GetRedAnimalDlg : public BaseDialog {
public:
    // Nothing for one that isn't rare.
    static void Show(const std::string& animalId);
    void UpdatePanel(const std::string& itemId);
};
