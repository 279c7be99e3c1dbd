#pragma once

#include "game/ui/BaseDialog.h"

class Trail;

// A step of the trail. It shows what it gives or, where gifts hide in three balls, lets the player pick one. Who has picked
// and leaves takes the gift along.
class TrailReward : public BaseDialog {
public:
    static TrailReward* Open(Trail& trail);
    void InitUI() override;
    void ClickQiu(int ball);
    void ClickLinqutBtn();
    void ClickAgainBtn();
    void ClickFindBtn();
    void ClickClose();

private:
    void ShowBalls();
    Task Reveal(int ball, ItemReawrdInfo reward, bool picked);
    void Win(const ItemReawrdInfo& reward);
    void Take(const std::vector<ItemReawrdInfo>& rewards, Vec3 from);

    Trail* m_trail = nullptr;
    int m_picked = -1;
    ItemReawrdInfo m_reward, m_best;
    bool m_bestIsSure = false, m_taken = false;
};
