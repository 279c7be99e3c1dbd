// What testers give themselves on the main map out of the player's own profile, and how they see it without its buttons.

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/ui/Rewards.h"
#include "game/ui/TestCtl.h"

// The result tells whether something was given; a typed amount of zero or less gives nothing.
static bool Give(int itemId, int count) {
    if (count > 0)
        Rewards::Give({{itemId, count}});
    return count > 0;
}

static bool ResetGold(const std::string&) {
    constexpr int kFew = 10;
    GameData& game = GameData::Instance();
    // The difference must be worked out before gold is overwritten. From 500 it is -490, and
    // AddCoin gets that once the profile with 10 has been saved.
    int more = kFew - game.playInfo->gold;
    game.playInfo->gold = kFew;
    game.playInfo.Save();
    game.playInfoCtl.AddCoin(more);
    return true;
}

// Turns each part over by itself, so one that was hidden before appears while the others go. A
// second call brings back the first state.
static bool ChangeBtnState(const std::string&) {
    auto display = Scene::Find("Canvas/PrefabmainPanel");
    for (const char* part : {"leftColumn", "rightColumn", "goals", "gongnengList", "gongnengList2", "serverbtn", "btns",
                             "activitynode", "rightnode", "tasks"})
        if (auto buttons = display->Find(part))
            buttons->SetActive(!buttons->Active());
    return true;
}

// The && makes each row wait for the one before: an Add that returns false keeps the later ones
// from being added.
static const bool s_rows =
    TestCtl::Add(1, {"itemIcon/2077", "+2000", [](const std::string&) { return Give(ItemIds::kExperience, 2000); }}) &&
    TestCtl::Add(2, {"itemIcon/1955", "+1000", [](const std::string&) { return Give(ItemIds::kEnergy, 1000); }}) &&
    TestCtl::Add(3, {"itemIcon/2075", "+10", [](const std::string& typed) { return Give(ItemIds::kGems, TestCtl::Amount(typed, 10)); }}) &&
    TestCtl::Add(15, {"itemIcon/2015", "= 10", ResetGold}) &&
    TestCtl::Add(16, {"prop/hand", "150652", ChangeBtnState});
