#pragma once

#include "game/core/rows/ItemRows.h"
#include "game/life/producers/StatueModel.h"
#include "game/ui/BaseDialog.h"

// What a new star of a statue changes: two stars side by side, today's and the next one to begin with. One can leaf through all five.
class CreatureUpgradesDialog : public BaseDialog {
public:
    void UpdatePanel(const Rec<StatueStateInfo>& statue);
    void ClickNext() { Leaf(1); }
    void ClickBack() { Leaf(-1); }
    void ClickGift(const std::string& itemId) { ClickDescPage(ItemRows::GetItemInfoById(itemId), &Owner()); }

private:
    void Leaf(int way);
    void ShowPair();
    void ShowStar(Object& side, int star, bool isNext);
    void ShowGifts(Object& side, int star, bool isNext);
    void ShowPlate(const Object& plate, int star, int before);
    void ShowWay();

    Rec<StatueStateInfo> m_statue;
    int m_star = 1;  // the left one
};
