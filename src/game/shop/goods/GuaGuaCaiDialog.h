#pragma once

#include "game/ui/BaseDialog.h"

// Twelve cards, and one to scratch each time. No amount comes twice in a day.
class GuaGuaCaiDialog : public BaseDialog {
public:
    void InitUI() override;
    void OnClickEvent(int index);

    // The stamina under the next card
    static int Draw();
    // What may well lie under it, the largest first: one in a hundred, or more
    static std::vector<int> Likely();

private:
    void ShowAll();
    void ShowCard(int index);
    void ShowTurn();
    void LookAgain();
    void ShowAir();
    void LetGo(int stamina);
    void Scratch(int index, int stamina);
    Object* CardAt(int index) const;

    bool isReward = false;     // nothing more to scratch until the next turn
    std::vector<int> m_shown;  // what the cards say
    float m_height = 0;        // of the balloons, before anything is won
};
