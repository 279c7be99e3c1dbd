#pragma once

#include "game/board/Floating.h"
#include "game/core/rows/ZooItemOpenInfo.h"
#include "engine/data/Record.h"

class ZoomItemCreateCtl;

// A firefly that came with a level of the zoo. It hovers over the map until the player taps it; then it flies to the land that
// waits for it and opens its cells.
class ZooMagicItem : public Floating {
public:
    static void CreateAll(ZoomItemCreateCtl& board);
    static ZooMagicItem* Create(const Rec<ZooItemOpenInfo>& info, ZoomItemCreateCtl& board);
    // The level brings one, if its row has one and it isn't there yet.
    static Rec<ZooItemOpenInfo> Grant(int shownLevel);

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
