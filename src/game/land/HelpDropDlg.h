#pragma once

#include "engine/input/Touch.h"
#include "game/land/HelpDropSaveInfo.h"
#include "game/ui/BaseDialog.h"

// Where things are to land: the player drags groups of them to the islands that he has bought. A tap on a group tells
// what belongs to it, a tap on one that has its place takes it back.
class HelpDropDlg : public BaseDialog, public Touchable {
public:
    void InitUI() override;
    void ClickImgEvent(int place);
    void ClickBtnEvent(int group);
    void HideItemTips();

    bool TakesDrags() const override { return true; }
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;

private:
    Sought<Object> PlaceAt(int place) const;
    Sought<Object> GroupOf(int id) const;
    int PlaceUnder(Vec2 screen) const;  // -1 for none
    int GroupUnder(Vec2 screen) const;  // 0 for none
    void Show();
    void TakeUp(const Touch& touch);
    void Drop(int place);
    void FlyBack(Object* to);
    void MoveGuidHandle();

    HelpDropSaveInfo m_helpDropInfo;
    Ref<Object> m_groups = Child("view/groups"), m_tips = Child("view/rewardTips");
    Ref<Object> m_dragItem;  // under the finger
    int m_from = -1, m_group = 0;
    static constexpr int kNone = -1;
    int m_finger = kNone, m_waits = kNone;  // whose it is, and who takes up the next one when that has been put down
};
