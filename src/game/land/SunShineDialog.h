#pragma once

#include "game/land/SunItem.h"
#include "game/ui/BaseDialog.h"

// Three gifts of a sun, of which the player takes one by watching a video.
class SunShineDialog : public BaseDialog {
public:
    void UpdateList(const std::vector<Rec<SunShineInfo>>& rows, SunItem* sun);
    void ClickWatchTV(int place);

private:
    std::vector<std::pair<std::string, int>> m_gifts;
    Ref<SunItem> m_parent;
};
