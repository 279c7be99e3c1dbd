#include "engine/core/Object.h"
#include "game/player/settings/SettingDlg.h"
#include "game/ui/RedPoint.h"

namespace {
// On the button that leads to the settings, on every map: its dot tells that something waits behind one of their doors.
class SettingsBtn : public Component {
public:
    void OnShow() override {
        Hear(true);
        UpdateView();
    }
    void OnHide() override { Hear(false); }
    void UpdateView() {
        const bool answer = SettingDlg::Calls("feedback"), thanks = SettingDlg::Calls("facebook") || SettingDlg::Calls("dc");
        auto dot = Owner().Find("redPoint");
        // An answer is rare, and those who asked wait for it: the dots of every day aren't to hide it.
        dot->Get<RedPoint>()->pressing = answer ? RedPoint::EndsToday : thanks ? RedPoint::Waits : RedPoint::CanWait;
        dot->SetActive(answer || thanks || SettingDlg::Calls("helpDropBtn"));
    }

private:
    void Hear(bool on) {
        EventManager::Hear(on, this, {
            {EventType::DOWNLOADEFEEDBACKLIST, &SettingsBtn::OnNews},
            {EventType::BUYLANDSUCCESS, &SettingsBtn::OnNews},
            {EventType::REOVEHELPGUID, &SettingsBtn::OnNews},
        });
    }
    void OnNews(const EventData&) { UpdateView(); }
};
}
COMPONENT(SettingsBtn, Component, UpdateView);
