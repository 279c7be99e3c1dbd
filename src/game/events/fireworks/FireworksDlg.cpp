#include "game/calendar/TrackDlg.h"
#include "game/events/fireworks/FireworksEvent.h"

namespace {
// Leads to the stand besides.
class FireworksDlg : public TrackDlg {
public:
    void OnClickFind() {
        if (Event()->IsOpen())
            FireworksEvent::Instance().FindStand();
        CloseAction();
    }
    void ClickHelpBtn() { DialogManager::Open("FireworksShowDlg"); }
};
}
COMPONENT(FireworksDlg, TrackDlg, OnClickFind, ClickHelpBtn);
