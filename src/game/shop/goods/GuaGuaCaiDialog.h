#pragma once

#include "game/ui/BaseDialog.h"

// Twelve cards, and one to scratch each time. No amount comes twice in a day.
class GuaGuaCaiDialog : public BaseDialog {
public:
    void InitUI() override;
    void OnClickEvent(int index);

    // The stamina under the next card
    static int Draw();

private:
    void ShowCard(int index, int stamina);
    Object* CardAt(int index) const;

    bool isReward = false;
};
