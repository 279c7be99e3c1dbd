#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"
#include "game/ui/BaseDialog.h"

// Shows what the player has won. It is theirs already, and flies off when the dialog closes. Its layout is one of the template
// "grandprize", with the event's own words; "|param1|" in the title is the level.
class PrizeDlg : public BaseDialog {
public:
    // Pays the prize and shows it; then goes on, unless the player has left for another map.
    static Object* Win(const std::string& layout, int level, const std::vector<ItemReawrdInfo>& prize, std::function<void()> then = {});
    // The same for one that is paid already
    static Object* Show(const std::string& layout, int level, const std::vector<ItemReawrdInfo>& prize, std::function<void()> then = {});
    void InitUI() override;
    void OnDestroy() override;
    void ClickClose();

private:
    int m_level = 0;
    std::vector<ItemReawrdInfo> m_prize;
    std::function<void()> m_then;
};
