// What testers give themselves in the valley.

#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/maps/valley/ExplorBoxItem.h"
#include "game/maps/valley/ExplorModel.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/ui/Rewards.h"
#include "game/ui/TestCtl.h"

constexpr const char* kValley = "ExploreLand";

static ExplorOpenCtl& Expedition() { return ExplorOpenCtl::Instance(); }

static bool AddTestScore(const std::string& typed) {
    Expedition().AddPoints(TestCtl::Amount(typed, 10));
    return Expedition().HasRun();
}

static bool AddTestScore2(const std::string& typed) {
    // Read before the points are added, so the answer tells whether the sprint was open when they
    // came and not what they made of it.
    bool runs = Expedition().SprintIsOpen();
    Expedition().AddExplorSprintCost(TestCtl::Amount(typed, 10));
    return runs;
}

static bool TestCompleteTask(const std::string& typed) {
    int more = TestCtl::Amount(typed, 0);
    // Amounts below 1 are refused, so this row can add but never take away.
    if (more < 1 || !Expedition().HasRun())
        return false;
    // What is given is the expedition's stamina; no task is touched here.
    Rewards::Give({{ToInt(ExplorOpenCtl::stamina), more}});
    return true;
}

// The first box that is for sale in open land tells what it holds, and gives it at a tap.
static bool ShowCollectTips(const std::string&) {
    if (!ExplorModel::Instance().IsOn())
        return false;
    // The first match in the order of FindAll is taken, and a box in a closed area is passed over
    // even if it is for sale. The camera is sent to the box before its tips open.
    for (const auto& box : Scene::FindAll<ExplorBoxItem>())
        if (box->Box()->IsSold() && ExplorModel::Instance().AreaIsOpen(box->Box()->arenaid)) {
            EventManager::dispatchEvent(EventType::MOVECAMERA, box->Owner().Position());
            box->ShowCollectTips();
            return true;
        }
    return false;
}

// The rows are added while the program's statics are set up. They are chained with &&, so a false
// from one would keep those after it from being added.
static const bool s_rows = TestCtl::Add(51, {"itemIcon/2101", "446", AddTestScore, kValley}) &&
                           TestCtl::Add(52, {"prop/axe", "803001", AddTestScore2, kValley}) &&
                           TestCtl::Add(53, {"itemIcon/2101", "99260", TestCompleteTask, kValley}) &&
                           TestCtl::Add(54, {"prop/present", "620", ShowCollectTips, kValley});
