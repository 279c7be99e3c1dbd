/*
 * Carries leftover stamina over to a new island and explains when it will be carried.
 * ShowExtendEnergy does the booking, and its dialog only presents the amount and passes on to the
 * closing callback, which LandDesc uses to begin the island's guide. Apart from that, a side
 * button and its dialog both ask IslandFinds::AllItemIsComplete whether everything has been found.
 */
#include "game/maps/island/LandEnergy.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/SideButtons.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
// Tells whether the rest will go on to the next island.
class LandEnergyTransform : public BaseDialog {
public:
    void InitUI() override;
    void ClickCloseEvent() {
        // The level is updated only once the dialog closes.
        CloseAction([] { IslandStars::UpdateLevel(); });
    }
};

class LandExtendEnergy : public BaseDialog {
public:
    void InitUI() override { At<Label>("view/num").SetText("+" + ToText(stamina)); }
    void ClickOkBtnEvent();

    int stamina = 0;
    std::function<void()> closecallback;
};

// Grey until all is found: only then the rest sails along.
class LandEnergyBtn : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void UpdateView() { At<Image>("icon").SetLook(IslandFinds::AllItemIsComplete() ? Look::Normal : Look::Grey); }
    void ClickBtnEvent() { DialogManager::Call("OpenEnergyTransform"); }

private:
    // The look is refreshed by this event; between two of them the button keeps its last look.
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::UPDATEATLASREWARDEVENT, &LandEnergyBtn::OnFound}}); }
    void OnFound(const EventData&) { UpdateView(); }
};
}
COMPONENT(LandEnergyTransform, BaseDialog, ClickCloseEvent);
COMPONENT(LandExtendEnergy, BaseDialog, ClickOkBtnEvent);
COMPONENT(LandEnergyBtn, Component, UpdateView, ClickBtnEvent);

static const bool s_opener =
    DialogManager::Add("OpenEnergyTransform", {.layout = "LandEnergyTransform", .again = DialogManager::Again::Nothing});

// The state is read inside the function, when the button is asked for, and not while statics are
// set up.
static const bool s_button = SideButtons::Add({"landbtn", 9, "landEnergyBtn", [] { return Data().isolaStateInfo->enertyispen; }});

void LandEnergyTransform::InitUI() {
    constexpr int kCollect = 8389, kSailsAlong = 8390;
    // Asked once, so that check mark and text agree.
    bool all = IslandFinds::AllItemIsComplete();
    At<Object>("view/check").SetActive(all);
    At<Label>("view/desc").SetText(Texts::Of(all ? kSailsAlong : kCollect));
}

void LandEnergy::ShowExtendEnergy(std::function<void()> closed) {
    IsolaStateInfo& info = *Data().isolaStateInfo;
    // Reading and clearing in one step: a second call finds 0 and can't credit the same stamina
    // again.
    int stamina = std::exchange(info.extendTili, 0);
    info.AddBoughtTili(stamina);
    // Credited and saved before the dialog opens, so nothing is lost if the game ends while it is
    // showing.
    Data().SaveIsolaStateInfo();
    auto dialog = DialogManager::Open<LandExtendEnergy>("EnertyExtentd");
    dialog->stamina = stamina;
    dialog->closecallback = std::move(closed);
}

void LandExtendEnergy::ClickOkBtnEvent() {
    // A second tap during closing would let the reward fly again, and the callback has been moved
    // away by then.
    if (Closing())
        return;
    Hooks::rewardFlies(ItemIds::islandSpark, At<Object>("view/icon").Position(), stamina);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    CloseAction(std::move(closecallback));
}
