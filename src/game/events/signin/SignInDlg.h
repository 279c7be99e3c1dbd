#pragma once

#include "game/calendar/ShownLater.h"
#include "game/events/signin/GiftMirror.h"
#include "game/ui/BaseDialog.h"

// Seven drawers with a gift for each day, and a mirror that shows the costume, which is the last of them.
class SignInDlg : public BaseDialog {
public:
    void InitUI() override;
    void CickBtnCloseEvent();

private:
    Object& Drawer(int day) const;
    void Update();
    void UpdateRewardItem(Object& drawer, int day);
    void ShowToday(int day);
    void OpenDrawer();
    void ClickGetBtn(int day);

    ShownLater& m_later = Owner().Add<ShownLater>();
    Ref<GiftMirror> m_mirror = Child("view/mirror");
    Ref<Object> m_today = Child("view/today");
    bool m_dressed = false;  // the costume has been given, and is shown when the dialog is gone
};
