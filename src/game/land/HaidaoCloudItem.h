#pragma once

#include "game/core/rows/ZuanshiDikuaiInfo.h"
#include "game/land/PlotCloud.h"

struct EventData;

// The cloud over a cell that gems open. All gems spent anywhere count towards the first one still closed, which tells
// how far it is; the last one opens at a tap.
class HaidaoCloudItem : public PlotCloud {
public:
    static void Create(const Rec<ZuanshiDikuaiInfo>& plot, Object* parent);

    void OnShow() override;
    void OnFirstFrame() override { Update(); }
    void OnHide() override;

    void ClickEvent();
    void ClickOpenBtn();

private:
    void OnGemsSpent(const EventData&) { Update(); }
    void Update();
    void ShowProgress();
    void OpenZsDikuaiTile();
    void Lift();

    Rec<ZuanshiDikuaiInfo> m_unlockInfo;
};
