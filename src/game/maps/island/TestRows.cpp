// What testers give themselves on islands.

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/widgets/InputField.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/ui/TestCtl.h"

// Adds three rows to the test panel, for stars, for items one after another and for an arrow at
// "ui/enterBtn". Each handler gets the typed text and returns false if it did nothing.
constexpr const char* kIslands = "LandActivity";

static bool ClickAddStar(const std::string& typed) {
    int stars = TestCtl::Amount(typed, 50);
    if (stars > 0)
        IslandStars::AddStarNum(stars);
    return stars > 0;
}

// A family is seen at a tap each: the field counts on to the next item.
static bool ClickAddItemBtn(const std::string& typed) {
    auto board = ItemCreateFactory::Shown();
    // The typed number is raised before it is used: "1403" creates 1404 and leaves 1404 in the
    // field, so the next tap creates 1405. Where a number has no row, or no tile is idle, the
    // field stays as it is.
    std::string next = ToText(ToInt(typed) + 1);
    if (!board || !ItemRows::GetItemInfoById(next) || !board->Map().hasIdleTile())
        return false;
    board->CreateItemByPosition(next, {});
    Scene::Find("Canvas/test/Button/InputField")->Get<InputField>()->SetText(next);
    return true;
}

// The way to other maps
static bool ShowJiantou(const std::string&) {
    constexpr float kSeconds = 3;
    auto button = Scene::Find("ui/enterBtn");
    // One arrow at a time; it goes by itself after three seconds.
    if (!button || button->Find("buttonArrow"))
        return false;
    Layouts::Create("buttonArrow", button)->Destroy(kSeconds);
    return true;
}

static const bool s_rows = TestCtl::Add(41, {"skin/star_bit", "+50", ClickAddStar, kIslands}) &&
                           TestCtl::Add(42, {"prop/spark", "1403", ClickAddItemBtn, kIslands}) &&
                           TestCtl::Add(43, {"prop/map", "96400", ShowJiantou, kIslands});
