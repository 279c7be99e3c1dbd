#pragma once

#include "game/board/Floating.h"
#include "game/core/rows/ZooItemOpenInfo.h"

class ItemCreateFactory;

// A firefly that came with a level of the zoo. It hovers over the map until the player taps it; then it flies to the land that
// waits for it and opens its cells.
class ZooMagicItem : public Floating {
public:
    static void CreateAll(ItemCreateFactory& board);
    static ZooMagicItem* Create(const Rec<ZooItemOpenInfo>& info, ItemCreateFactory& board);

    void ShowArrowUI();

protected:
    void Clicked() override;
    void PutDown() override;

private:
    void Hover();
    void Land();

    Rec<ZooItemOpenInfo> m_magicInfo;
    bool m_used = false;
};
