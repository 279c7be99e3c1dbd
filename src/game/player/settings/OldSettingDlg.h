#pragma once

#include "engine/core/Component.h"
#include "engine/widgets/Slider.h"

// A smaller panel with nothing but the volumes and the legal pages. Nothing in this build leads here.
class OldSettingDlg : public Component {
public:
    void OnCreate() override;
    void OnFirstFrame() override;
    void ClickClose();
    void ClickAgreeMent() { OpenPage("v1/index/otherGameContent/itemid/126"); }
    void ClickProfily() { OpenPage("v1/index/otherGameContent/itemid/127"); }

private:
    void OpenPage(const std::string& path);

    Ref<Slider> musicSlider = Child("view/music"), effectSlider = Child("view/effect");
};
