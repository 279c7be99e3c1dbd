#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Hands over an avatar or a frame. It belongs to the player from the moment the panel opens; a tap sends it to the head
// button.
class GetHeadPanel : public Component {
public:
    void OpenPanel(int headId);                 // a frame
    void OpenPanel(const std::string& headurl);  // an avatar, by its picture
    void ClickPanelEvent();

    std::function<void()> closepanelback;

private:
    void HeadDoScale(const std::string& picture);
    void GetReward() const;

    Ref<Object> headicon = Child("icon");
};
