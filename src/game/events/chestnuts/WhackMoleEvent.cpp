/*
 * Runs the mole game on top of PassEvent. Knock spends a hammer on a burrow and books chestnuts
 * and points, LeaveLevel gives the prize once the mole is found and moves on, and TakeStored pays
 * the gifts for chestnuts. Progress lives in run, and Wood() builds a Burrows from its fields at
 * every call. Mend repairs that record whenever it is read, and PayRest collects what was earned
 * but not yet taken.
 */
#include "game/events/chestnuts/WhackMoleEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FromButton.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/Rewards.h"

static Table<PassLevel> s_levels("whackMoleLevelList", "acitivtyExcel");
static Table<WhackMoleRewardInfo> s_store("whackMoleRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<WhackMoleEvent>();
// Trains stop at the station every day.
static const bool s_class = ItemCreateManager::items.OfIds({"12428"}, Use<HourLimitItem>);

WhackMoleEvent& WhackMoleEvent::Instance() {
    static WhackMoleEvent event;
    return event;
}

WhackMoleEvent::WhackMoleEvent()
    : PassEvent({.order = 56, .ids = {kId}, .length = 4 * Clock::kDay, .window = 3 * Clock::kDay, .level = 8, .duringIslandGuide = true,
                 .dialog = "OpenWhackMoleDlg", .popup = 67, .rest = "WhackMoleEndDlg", .button = "whackMoleBtn", .place = 56,
                 .removed = {kMolehills}, .changed = {"268"}, .undelivered = {"12401", "12402", "12403"}},
                "whackmoledata", {100, "whackMoleData"}) {
    run.onRead.Add([this] { Mend(); });
    EventItems::Explain({kMolehills, "268"}, "WhackMoleShow");
    ItemCreateManager::arrived.Add({Came::Made}, [this](const ItemInfo& info, Object*) {
        if (!run)
            return;
        // The filter is only Came::Made, so an item of any family replaces the one noted before.
        run->hat = info.itemId;
        run.Save();
    });
}

const std::vector<Rec<PassLevel>>& WhackMoleEvent::Levels() const { return s_levels.Rows(); }
const std::vector<Rec<WhackMoleRewardInfo>>& WhackMoleEvent::Store() { return s_store.Rows(); }

void WhackMoleEvent::Prepare(const ActivityServerInfo&) {
    Wood().HideChestnuts();
    Wood().NextLevel();
}

void WhackMoleEvent::Mend() {
    constexpr int kMost = 1000;  // levels, in four days
    if (!run)
        return;
    run->getLiziNum = std::max(run->getLiziNum, 0);
    // Wood() dereferences shakenInfo, so a null one must be replaced before IsWhole is asked.
    if (!run->shakenInfo)
        run->shakenInfo = std::make_shared<WhackMoleTaskInfo>();
    if (Wood().IsWhole())
        return;
    // The level goes back by one before NextLevel is called: 5 becomes 4, 0 stays 0, and 5000 is
    // cut to 1000.
    run->level = std::clamp(run->level - 1, 0, kMost);
    if (run->hasLiziLevel.empty())
        Wood().HideChestnuts();
    Wood().NextLevel();
}

void WhackMoleEvent::Begun() {
    constexpr int kSomebodyIsIn = 92121;
    CallFromButton(*this, kSomebodyIsIn, 10);
}

Burrows::Found WhackMoleEvent::Knock(int door) {
    constexpr int kForThing = 2, kForMole = 5;
    if (!IsOpen() || hammers.Held() < 1)
        return {};
    Burrows::Found found = Wood().Knock(door);
    // A closed door returns before the hammer is used, so it costs nothing and brings no points.
    if (found.who == Burrows::Closed)
        return {};
    run->getLiziNum += found.who == Burrows::Chestnut;
    hammers.Use();
    // A chestnut brings no points, only one more in getLiziNum.
    AddPoints(found.who == Burrows::Mole ? kForMole : found.who == Burrows::Thing ? kForThing : 0);
    return found;
}

std::vector<ItemReawrdInfo> WhackMoleEvent::LeaveLevel() {
    if (!Wood().IsMoleFound())
        return {};
    // The prize is read first, because NextLevel takes the run off the level it belongs to.
    std::vector<ItemReawrdInfo> prize = Wood().Prize();
    Wood().NextLevel();
    run.Save();
    return prize;
}

// The store for the winter

RewardCell::State WhackMoleEvent::StateOf(const WhackMoleRewardInfo& gift) const {
    // Chestnuts are compared and not deducted: with 10 of them, gifts at 5 and at 10 are both
    // ready. Only this list of taken ids keeps a gift from being paid twice.
    if (Holds(run->liziReward, gift.id))
        return RewardCell::Taken;
    return run->getLiziNum >= gift.reward ? RewardCell::Ready : RewardCell::Waiting;
}

bool WhackMoleEvent::HasReward() const {
    // run is tested first because StateOf reads through it.
    return run && (AnyReady() || std::ranges::any_of(Store(), [this](const auto& gift) { return StateOf(*gift) == RewardCell::Ready; }));
}

std::vector<ItemReawrdInfo> WhackMoleEvent::TakeStored() {
    std::vector<ItemReawrdInfo> taken;
    for (const Rec<WhackMoleRewardInfo>& gift : Store())
        if (StateOf(*gift) == RewardCell::Ready) {
            run->liziReward.push_back(gift->id);
            std::ranges::copy(GiftTrack::ParseRewards(GiftTrack::ForSeason(gift->rewardList)), std::back_inserter(taken));
        }
    SaveTrack();
    return taken;
}

void WhackMoleEvent::PayRest() {
    Rewards::Give(TakeStored());
    Rewards::Give(LeaveLevel());
    PassEvent::PayRest();
}

std::vector<ItemReawrdInfo> WhackMoleEvent::Left() const {
    constexpr int kHammer = 56001;
    return {{kHammer, run ? run->cuiziNum : 0}};
}
