#pragma once

#include <functional>
#include <string>

#include "game/ui/BaseDialog.h"

// Hands over an avatar or a frame. It belongs to the player from the moment the panel opens; a tap sends it to the head
// button. What an event was played for comes on that event's own stage, a layout of the template "grandprize".
class GetHeadPanel : public BaseDialog {
public:
    void OpenPanel(int headId);                 // a frame
    void OpenPanel(const std::string& headurl);  // an avatar, by its picture
    void ClickPanelEvent();

    std::function<void()> closepanelback;

private:
    void HeadDoScale(const std::string& picture);
    void GetReward() const;
};
