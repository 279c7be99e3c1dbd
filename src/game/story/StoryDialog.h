#pragma once

#include "game/story/BaseStoryDialog.h"

// A conversation across the screen: whoever speaks steps up on the left or on the right, with a bubble on that side, and
// the other one steps back. No part of the game opens it by itself; a layout with this script is a dialog of its own.
class StoryDialog : public BaseStoryDialog {
public:
    void OnCreate() override;

protected:
    void SetUpRoles() override;
    void ShowLine(const StoryInfo& line) override;
    void HideStoryDlg() override;

private:
    static constexpr int kSlots = 4;

    Object* Slot(int position) const;
    void UpdateRoleSp(const StoryInfo& line);

    int lastSpeakId = -1;
    Ref<Object> m_leftTrans, m_rightTrans;  // who stands there
    Ref<Object> leftDlg = Child("leftDlg"), rightDlg = Child("rightDlg");
};
