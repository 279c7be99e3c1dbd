#pragma once

#include "game/shop/offers/EndlessChain.h"
#include "game/ui/BaseDialog.h"

// Shows a few gifts of a chain at a time. When the first one is taken, its card pops and the others move up.
class EndlessPayDlg : public BaseDialog {
public:
    // An opener for a chain that is shown in this layout, which has the cards in "view/content". Once the chain has gone it
    // opens nothing.
    static bool AddOpener(const std::string& opener, const std::string& layout, EndlessChain& (*chain)());
    void InitUI() override;
    // What the player has just been given, out of its card
    void GetReward(int id, const std::vector<ItemReawrdInfo>& goods);

private:
    int FirstRow() const;
    void InitPanel();
    void UpdateItem(Object& card, int row);
    Task DoAni();

    EndlessChain* m_chain = nullptr;
    std::vector<EndlessChain::Level> m_levelList;
    int m_first = 0;  // the row on the first card
    std::vector<Vec3> m_places;
    Ref<Object> m_content = Child("view/content");
    TaskRef m_sliding;
};
