#pragma once

#include "game/story/BaseStoryDialog.h"

// Only what is said: the speakers play an act on a stage of their own.
class StroyDialogNoRole : public BaseStoryDialog {
public:
    void OnCreate() override;
    void OnResize() override;
    // The layout of the stage, with everybody under "cast", and a clip that each of them has.
    void ShowInSceneAni(const std::string& stage, const std::string& act);

protected:
    void ShowLine(const StoryInfo& line) override;
    void HideStoryDlg() override;

private:
    Ref<Object> descTran = Child("desc");
    Ref<Object> inSceneAni;
};
