#pragma once

#include "game/core/EventManager.h"
#include "game/core/PlayInfo.h"
#include "game/ui/BaseDialog.h"

// Who plays, what they like to see, hear and be asked, and what happens with their account.
class SettingDlg : public BaseDialog {
public:
    void AwakeUI() override;
    void InitUI() override;
    void PanelInit() override;
    void OnShow() override;
    void OnHide() override;

    // Whoever hasn't chosen a name gets one when it is first shown.
    static void NamePlayer();

    // Player
    void OpenHeadDlg();
    void CopyId();

    // Switches
    void SetMusic();
    void SetEffect();
    void ClickNotification();
    void ClickCollectBtn();
    void ClickCollectTili();
    void SetFreeExchange();  // for testers

    // Account
    void ClickConnectBtn();
    void ClickGooGleLogin();
    void ClickLoginOut();
    void OnClickedWXLoginOutBtn();
    // The local market's own sign-in, after a yes to its terms
    void OnClickedAgreeBtn();
    void OnClickedWXLoginBtn();
    void ClickDeleteBtn();

    // Doors to other dialogs, by layout. One that isn't built yet has no door.
    void ClickDoor(const std::string& layout);
    void ClickCummunityBtn();
    void ClickFollow(int type);
    void ClickTuite();
    void ClickAgreeMent() { OpenPage("v1/index/userAgreement"); }
    void ClickProfily() { OpenPage("v1/index/privacyPolicy"); }
    void ClickEurOpeanEvent();

    // Marks what waits behind the doors.
    void ShowDots();
    static bool Calls(const std::string& door);

    // What the player was sent for, and what a hand points at: 1 the consent to videos, 2 the account, 25 the name, 26 the avatar.
    int tasktype = 0;

private:
    void Hear(bool on);
    void PointAt(const char* part, float along = 0);
    void ShowPlayer();
    void ShowAccount();
    void ShowSwitches();
    void OnNotifications(const EventData&) { ShowSwitches(); }
    void OnNewsBehindDoors(const EventData&) { ShowDots(); }
    void Choose(int PlayInfo::* setting, int value);
    void End_Value(const std::string& name);
    void OpenPage(const std::string& path);
    static std::string GetRandomName();

    Ref<Object> m_hand = Child("view/hand");
    Ref<Object> chineseTip = Child("view/bottom/chinese");
    bool IsAgree = false;
};
