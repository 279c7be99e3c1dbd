// What testers give themselves in the zoo.

#include <algorithm>
#include <utility>

#include "engine/core/Strings.h"
#include "game/core/GameModelManager.h"
#include "game/maps/zoo/BasePanel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/ui/TestCtl.h"

constexpr const char* kZoo = "ZoomScene";

static RoleData& Zoo() { return RoleData::Instance(); }

// What is missing for the next level. One that the player hasn't seen yet comes first.
static bool ClickTest(const std::string&) {
    int before = Zoo()._level;
    // The larger of the two, so that experience beyond what the level needs isn't lost.
    Zoo().SetExperience(std::max(Zoo()._experience, Zoo().CountLevelExperience()));
    return Zoo()._level > before;
}

static bool AddTestGold(const std::string&) {
    for (const char* kind : {"3001", "3002", "3003"})
        Zoo().AddGold(kind, 1000);
    return true;
}

// Zero and less are refused, so experience can't be lowered here.
static bool ClickAddExpText(const std::string& typed) {
    int more = TestCtl::Amount(typed, 0);
    if (more > 0)
        Zoo().SetExperience(Zoo()._experience + more);
    return more > 0;
}

// A number without a row among the animals is turned down before the panel opens. The panel gets
// the same pair of number and place as from a tapped balloon; here the place is just the origin.
static bool ClickTestBtnEvent(const std::string& typed) {
    int animal = ToInt(typed);
    if (!GameModelManager::Instance().ZooZooInfo().Get(animal))
        return false;
    BasePanel::Open("ZooSellAnimalPanel", std::pair(animal, Vec3()));
    return true;
}

// Each row is added only if the one before it was, as && stops at the first false.
static const bool s_rows = TestCtl::Add(31, {"skin/star_bit", "120207", ClickTest, kZoo}) &&
                           TestCtl::Add(32, {"itemIcon/3001", "+1000", AddTestGold, kZoo}) &&
                           TestCtl::Add(33, {"itemIcon/2077", "1053", ClickAddExpText, kZoo}) &&
                           TestCtl::Add(34, {"prop/heart", "150654", ClickTestBtnEvent, kZoo});
