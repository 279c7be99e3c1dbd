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
        const bool waits = SettingDlg::Calls("feedback") || SettingDlg::Calls("facebook") || SettingDlg::Calls("dc");
        auto dot = Owner().Find("redPoint");
        dot->Get<RedPoint>()->pressing = waits ? RedPoint::Waits : RedPoint::CanWait;
        dot->SetActive(waits || SettingDlg::Calls("helpDropBtn"));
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
