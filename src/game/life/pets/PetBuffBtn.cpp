// On an island one sees the pets that help there, and for how long.

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "game/core/CommonUtils.h"
#include "game/life/pets/PetConfig.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/Countdown.h"
#include "game/ui/SideButtons.h"
#include "game/ui/UITipsManager.h"

namespace {
// A button for one pet, petactId. It counts down while that pet's lantern burns, and a touch tells
// what the pet helps with at its level.
class PetBuffBtn : public Component {
public:
    void UpdateView();
    void ClickObj();
    int petactId = 0;
};
}
COMPONENT(PetBuffBtn, Component, UpdateView, ClickObj);
SETTINGS(PetBuffBtn, petactId);

constexpr int kFinder = 12026, kCarrier = 12028;

// Exists for the two calls to Add, which its initialisation makes. The inner lambda keeps its own
// copy of pet, since it is asked after helps has returned.
static const bool s_buttons = [] {
    auto helps = [](int pet) { return [pet] { return PetSystemCtl::Instance().GetAddBuffNum(pet) > 0; }; };
    return SideButtons::Add({"landbtn", 30, "petBuffbtn12026", helps(kFinder)}) &&
           SideButtons::Add({"landbtn", 31, "petBuffbtn12028", helps(kCarrier)});
}();

void PetBuffBtn::UpdateView() {
    Rec<PetBuffGridData> grid = PetSystemCtl::Instance().GetPetGridById(petactId);
    if (!grid)
        return;
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    // At the end of the countdown PetSystemCtl is told to bring the lanterns' times up to date.
    time.Until(Clock::Now() + grid->GetLeftTime(), [] { PetSystemCtl::Instance().UpdatePetBuffLeftTime(); });
}

void PetBuffBtn::ClickObj() {
    constexpr float kLong = 3;
    auto& pets = PetSystemCtl::Instance();
    if (pets.GetPetGridById(petactId))
        UITipsManager::ShowTextTips(PetConfig::Of(petactId)->Help(pets.data->GetPetDataById(petactId)->level), kLong);
}
