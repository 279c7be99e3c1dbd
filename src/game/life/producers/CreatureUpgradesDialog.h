#pragma once

#include "game/life/producers/StatueModel.h"
#include "game/ui/BaseDialog.h"

// What a statue gives at each of its stars. Those that it doesn't have yet are grey.
class CreatureUpgradesDialog : public BaseDialog {
public:
    void PanelInit() override;
    void UpdatePanel(const Rec<StatueStateInfo>& statue);

private:
    void AddStar(const StatueInfo& row, bool reached);

    int m_stars = 0;
};
