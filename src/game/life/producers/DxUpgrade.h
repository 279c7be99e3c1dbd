#pragma once

#include "game/ui/BaseDialog.h"

// A statue has got one more star. It stays for a second at least.
class DxUpgrade : public BaseDialog {
public:
    static void Show(const std::string& itemId, int stars);
    void ClickClose();

private:
    void Fill(const std::string& itemId, int stars);

    double m_shownAt = 0;
};
