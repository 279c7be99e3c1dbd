#pragma once

#include "game/story/BaseStoryDialog.h"

// Only what is said: the speakers are figures of the map below.
class StroyDialogNoRole : public BaseStoryDialog {
public:
    void OnCreate() override;

protected:
    void ShowLine(const StoryInfo& line) override;
    void HideStoryDlg() override { descTran->SetActive(false); }

private:
    Ref<Object> descTran = Child("desc");
};
