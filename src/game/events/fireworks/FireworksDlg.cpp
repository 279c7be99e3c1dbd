#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/TrackDlg.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/ProgressPicture.h"

static FireworksEvent& Night() { return FireworksEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenFireworksDlg", {
    .layout = "FireworksDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

// Those that can be lit
static ItemCreateFactory::Items Rockets() {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemListByItemId(FireworksEvent::kBest) : ItemCreateFactory::Items();
}

namespace {
// The sky over the castle, which every gift that is reached makes brighter
class FireworksDlg : public TrackDlg {
public:
    void InitUI() override {
        At<Host>("view/friend/host").hasNothing = Rockets().empty();
        TrackDlg::InitUI();
    }
    void ClickAct();

protected:
    void Refresh() override;
};
}
COMPONENT(FireworksDlg, TrackDlg, ClickAct);

void FireworksDlg::Refresh() {
    constexpr int kLight = 306, kFind = 800;
    TrackDlg::Refresh();
    if (!Night().HasRun())
        return;
    int rockets = int(Rockets().size());
    At<ActButton>("view/act").Show(rockets ? kLight : kFind, "night/rocket", rockets);
    At<Object>("view/act").SetActive(Night().IsOpen());
    At<ProgressPicture>("view/sky/fires").Show(float(Track().Reached()));
}

// To a rocket that is ready, or to the stand that has more
void FireworksDlg::ClickAct() {
    if (Closing())
        return;
    CloseAction();
    if (auto rockets = Rockets(); !rockets.empty())
        EventItems::LeadTo(rockets.front());
    else if (Night().IsOpen())
        Night().FindStand();
}
