// An island's prizes for those who find everything on it: a button for each shows how near it is.

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/Countdown.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
using Run = LandActivityInfo;
using Row = LandActivityConfig;

// One row for each prize button: when it shows, which picture it bears and which dialog a tap
// opens. These are plain function pointers, so the lambdas capture nothing, and Shown can tell a
// head prize by comparing picture with HeadPicture.
struct Prize {
    const char* button;
    int order;
    bool onMainMap;
    bool (*isOpen)(const Run& run, const Row& row);
    std::string (*picture)(const Row& row);
    const char* (*dialog)(const Run& run);
};
}

// Both ends count as inside.
static bool In(int id, int first, int last) { return id >= first && id <= last; }

static std::string HeadPicture(const Row& row) { return IslandPrize::PictureOfHead(IslandPrize::HeadOf(row)); }

// Only some islands have a head to win: ids 401 to 599, 602 to 614, 701 to 725, 728, 741 and 742.
// So 600 and 726 have none, whatever their rows say. The head must also be named in the row and
// not yet be the player's.
static bool HasHead(const Run& run, const Row& row) {
    int id = run.activityId;
    return id > 400 && (id < 600 || In(id, 602, 614) || In(id, 701, 725) || id == 728 || In(id, 741, 742))
           && !IslandPrize::HeadOf(row).empty()
           && !HeadModel::Instance().ActivityHeadIsGet(row.rewardTypeB, row.rewardTypeC);
}

static bool IsStatue(const Run& run) { return In(run.activityId, 401, 499); }

static const Prize kPrizes[] = {
    {"landDecorate", 5, true,
     [](const Run& run, const Row& row) {
         // A prize won beforehand keeps the button even where the row names no rewardTypeA, but
         // owning the prize or the end of the run takes it away.
         return (run.hadPrize || !row.rewardTypeA.empty()) && !IslandPrize(run.activityId).isOwned && Data().GoesOn();
     },
     [](const Row& row) { return IslandPrize(row.activityId).picture; }, [](const Run& run) { return IslandPrize(run.activityId).dialog; }},
    {"landHeadReward", 6, true, HasHead, HeadPicture,
     [](const Run& run) { return run.typindex >= Run::Costumes ? "LandHeadPanel" : "IsolaHeadUnlock"; }},
    {"landStatues", 7, false, [](const Run& run, const Row&) { return IsStatue(run) && run.headPieceNum < Run::kStatueParts; },
     [](const Row& row) { return ItemRows::IconOf(ToText(row.rewardId)); }, [](const Run&) { return "LandTypeTowDesc"; }},
    {"landDress", 8, true,
     [](const Run& run, const Row& row) {
         return run.typindex == Run::Costumes && row.GetDressId() && !GameData::Instance().playInfo->HasDressId(row.GetDressId());
     },
     [](const Row&) { return std::string("isle/dress"); }, [](const Run&) { return "LandDressPanel"; }},
};

// Heads of most islands are shown there alone.
static bool Shown(const Prize& prize, bool mainMap) {
    auto run = Data().Invites() ? Data().Island() : nullptr;
    auto row = run ? IslandRows::GetLandActivityConfig(run->activityId) : nullptr;
    if (!row || (mainMap && !prize.onMainMap) || !prize.isOpen(*run, *row))
        return false;
    // Island 605 shows its head button only in the landbtn group. Island 450, a statue island, and
    // the permanent one show it on the main map too.
    bool isHead = prize.picture == HeadPicture;
    return !mainMap || !isHead || IsStatue(*run) || run->activityId == Run::kPermanent;
}

// Each prize is registered twice, once for the main map's group and once for the island's own. The
// lambdas keep a reference to their row, which holds because kPrizes is static. The bool is there
// only to run this at startup.
static const bool s_buttons = [] {
    for (const Prize& prize : kPrizes) {
        SideButtons::Add({"activitynode", prize.order, prize.button, [&prize] { return Shown(prize, true); }});
        SideButtons::Add({"landbtn", prize.order, prize.button, [&prize] { return Shown(prize, false); }});
    }
    return true;
}();

namespace {
// One class serves all four buttons, and the name of its object decides which prize it stands for.
class LandPrizeBtn : public Component {
public:
    void OnShow() override { EventManager::addEventListener(EventType::UPDATEATLASREWARDEVENT, {this, &LandPrizeBtn::OnFound}); }
    void OnHide() override { EventManager::removeEventListener(EventType::UPDATEATLASREWARDEVENT, {this, &LandPrizeBtn::OnFound}); }
    void UpdateView();
    void ClickPrize() { DialogManager::Open(Mine().dialog(*Data().Island())); }

private:
    void OnFound(const EventData&) { UpdateView(); }
    // The object's name must be one of the button names in kPrizes, as the found row is used
    // without a check. Rename both together.
    const Prize& Mine() const {
        return *std::ranges::find_if(kPrizes, [this](const Prize& prize) { return Owner().Name() == prize.button; });
    }
};
}
COMPONENT(LandPrizeBtn, Component, UpdateView, ClickPrize);

// The statue counts its parts, the others what was found on the island.
void LandPrizeBtn::UpdateView() {
    auto run = Data().Island();
    auto row = run ? IslandRows::GetLandActivityConfig(run->activityId) : nullptr;
    if (!row)
        return;
    const IslandPrize prize(run->activityId);
    bool isStatue = Owner().Name() == "landStatues";
    int found = isStatue ? run->headPieceNum : prize.found, all = isStatue ? Run::kStatueParts : prize.all;
    At<Image>("icon").SetPicture(Mine().picture(*row));
    At<Slider>("bar").SetValue(all ? float(found) / float(all) : 0);
    // The statue reads as "3/8", the others as a whole percentage rounded down: 7 of 30 gives 23%,
    // and 199 of 200 still 99%, so 100% means that everything is found. A total of 0 gives 0% and
    // avoids a division by zero.
    At<Label>("bar/text").SetText(isStatue ? ToText(found) + "/" + ToText(all) : ToText(all ? found * 100 / all : 0) + "%");
    // The point lights only when everything is found; without the check of all, 0 of 0 would light
    // it too.
    Owner().Find("redPoint")->SetActive(all && found == all);
}
