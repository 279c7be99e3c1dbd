#pragma once

#include "game/story/BaseStoryDialog.h"

// Up to four characters talk. Whoever speaks stands in front, with the name above the line.
class StoryDialogNew : public BaseStoryDialog {
public:
    void OnCreate() override;

protected:
    void SetUpRoles() override;
    void ShowLine(const StoryInfo& line) override;
    void HideStoryDlg() override;

private:
    static constexpr int kSlots = 4;

    Sought<Object> Slot(int position) const;
    void UpdateRoleSp(const StoryInfo& line);
    void SetToUp(int position);

    int lastSpeakId = -1;
    Rec<StoryInfo> m_slots[kSlots];  // the first line of each
    Ref<Object> descTran = Child("desc");
};
