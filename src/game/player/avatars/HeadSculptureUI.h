#pragma once

#include "game/player/avatars/HeadStateInfo.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/GuideBase.h"

// The player's avatars and, once there is one, the frames that go round them. A tap puts one in use at once; a locked
// avatar tells how it is won.
class HeadSculptureUI : public BaseDialog {
public:
    void AwakeUI() override;
    void PanelInit() override;
    void SetTaskType(int tasktype);
    void ChosePanel(int type);
    void choseHeadImg(int index);
    void ChoseHeadKuang(int id);
    void ClickCloseBtn();

private:
    void initHeadImg();
    void InitHeadKuang();
    void updataImage(const HeadInfo& info, Object& cell) const;
    void ShowUsed();
    void showTerm(const HeadInfo& info);
    static void ClickAni(Object* cell);
    void PointAt(Object* target, int side);

    Ref<Object> m_heads = Child("view/panel1/content");
    Ref<Object> m_frames = Child("view/panel2/content");
    Ref<Object> m_term = Child("view/term");
    Ref<GuideBase> m_guide;
};
