/*
 * Moves the town's saved progress forward and answers for it elsewhere. The pair curactivityarea
 * and curactivitypart names the house that is looked for: PickUpItemPart puts it on its street's
 * waiting list, and LookForNext moves the pair on. BuildPartCompete turns a waiting house into a
 * built one, saves, and then tells tasks, events and rankings. CheckFairytownIsopen has to open
 * the town first, since until then GetCurActivityItem gives 0 and nothing can be picked up. The
 * constructor hooks the answers for tasks, rankings and chests onto the same record.
 */
#include "game/maps/town/FairytownDataCtl.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/TaskModel.h"
#include "game/core/Unseen.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/life/producers/StatueModel.h"
#include "game/maps/ZooJumpPanel.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/player/start/LoadTipsModel.h"
#include "game/story/Stories.h"

static const bool s_model = Models::Add<FairytownDataCtl>();

constexpr int kStatueRaised = 31;  // a type of tasks

FairytownDataCtl& FairytownDataCtl::Instance() {
    static FairytownDataCtl town;
    return town;
}

// The house of a street that a task names, if it is about that one: its last
static Rec<FairytownConfig> AskedFor(const TaskInfo& task, int areaId) {
    // Null stands for another type of task or a house of another street, so callers can use the
    // result as a yes or no.
    return task.taskType != TaskInfo::BuildStreet ? nullptr : First(SeasonRows::GetZuruvTownConfig(areaId), [&](const auto& house) {
        return ToText(house->needid) == task.canshu;
    });
}

// What its chests give while a house is looked for. Things of a street that needs a higher level would be left out: until then
// they are of the street before.
static std::string GoodsOf(const Rec<FairytownConfig>& house) {
    if (!house)
        return "";
    const Rec<ItemInfo> first = ItemRows::GetItemInfoById(Split(house->drops, ';').front());
    // The first drop stands for the whole list. If it is of no use yet in street 5, the last house
    // of street 4 is asked, and so on; the test on areaid ends this at street 1, whose drops are
    // given in any case.
    const bool isTooEarly = house->areaid > 1 && first && !CommonUtils::IsOfUse(*first);
    return isTooEarly ? GoodsOf(SeasonRows::GetZuruvTownConfig(house->areaid - 1).back()) : house->drops;
}

FairytownDataCtl::FairytownDataCtl() {
    fairytownData.onRead.Add([this] { DropUnknown(); });
    Hooks::gameReady.Add([this] { CheckFairytownIsopen(); });
    PlayerView::Now().fairytownDrops = [this] {
        // Chests that are still closed when all are home give what they gave last.
        const FairytownData& town = *fairytownData;
        return town.isopen ? GoodsOf(SeasonRows::GetZuruvTownConfigByAreaIdPartId(town.curactivityarea, town.curactivitypart)) : "";
    };
    PlayerView::Now().townDressEarned = [this](int picture) { return Holds(GetAtlastType(), picture); };
    RankingListDataCtl::counted.Add([this](int type) { return type == RankingListDataCtl::TownHouses ? GetBuildCount() : 0; });
    LoadTipsModel::allDone.Add([this](const std::string& scene) {
        // Both counts include the statues, so this holds once every house is built and both
        // statues are raised.
        return scene == FairytownDataCtl::scene && GetBuildCount() == CountHouses();
    });
    // One that was built before its task came is done already.
    TaskModel::isDone.Add([this](const TaskInfo& task) {
        return std::ranges::any_of(fairytownData->fairytownAreaInfos, [&](const auto& area) {
            auto house = AskedFor(task, area->areaid);
            return house && area->PartIsOpen(house->partid);
        });
    });
    TaskModel::begun.Add([this](const TaskInfo& task, int) {
        auto street = First(fairytownData->fairytownAreaInfos, [&](const auto& area) { return AskedFor(task, area->areaid); });
        return street ? GetActivityProgerss(street->areaid) : 0;
    });
    JoinBoard();
}

// What a file tells of streets and houses that don't exist here, or tells twice, would open or build something else.
void FairytownDataCtl::DropUnknown() {
    if (!fairytownData)
        return;
    auto& areas = fairytownData->fairytownAreaInfos;
    std::vector<int> seen;
    Unseen(fairytownData).Sort(areas, [](const auto& area) { return area->areaid >= 1 && area->areaid <= kAreas; });
    // AddOnce gives false for an id it has met already, so the first record of a street stays and
    // later ones go.
    std::erase_if(areas, [&](const auto& area) { return !AddOnce(seen, area->areaid); });
    for (const auto& area : areas) {
        auto houses = SeasonRows::GetZuruvTownConfig(area->areaid);
        std::vector<int> known;
        auto isHouse = [&](int part) { return std::ranges::any_of(houses, [=](const auto& house) { return house->partid == part; }); };
        auto isTwice = [&](int part) { return !AddOnce(known, part); };
        const std::string street = ToText(area->areaid);
        Unseen(fairytownData, street).Sort(area->activityparts, isHouse);
        Unseen(fairytownData, street + "waits").Sort(area->waitactivityparts, isHouse);
        std::erase_if(area->activityparts, isTwice);
        // Both lists share `known`, and the built houses are entered first, so built wins over
        // waiting: with 1, 2 built and 2, 3 waiting, just 3 goes on waiting. Swapping these two
        // lines would turn built houses back into waiting ones.
        std::erase_if(area->waitactivityparts, isTwice);
        // GetBuildCount adds one for this flag, so a street without a statue must not keep it.
        area->statuebuild = area->statuebuild && area->HasStatue();
    }
    // The stored pair may point to a house that no longer fits the lists, so it is worked out
    // anew.
    if (fairytownData->isopen)
        LookForNext();
}

// The first house that is still away. None is passed over: streets are whole one after the other.
void FairytownDataCtl::LookForNext() {
    // The saved pair itself is the loop's counter, so it is left pointing at the house where the
    // search stops. With 1 and 2 built and 3 waiting, that is 4. A street without a record counts
    // as wholly away, so the search stops at its first house.
    FairytownData& town = *fairytownData;
    for (town.curactivityarea = 1; town.curactivityarea <= kAreas; ++town.curactivityarea) {
        auto area = town.GetZuruvTownArenInfo(town.curactivityarea);
        for (const auto& house : SeasonRows::GetZuruvTownConfig(town.curactivityarea)) {
            town.curactivitypart = house->partid;
            if (!area || !(area->PartIsOpen(house->partid) || area->WaitForOpen(house->partid)))
                return;
        }
    }
    // With no house left to find, the street has run on to 15, one past kAreas. Code that uses
    // curactivityarea as a street has to allow for that, as GetAtlastType does.
    town.curactivitypart = 1;
}

// Opening

constexpr int kCookieTrail = 70, kInvitation = 10001;  // stories

// Who has heard what that land is about, or has gone on to another one, still has to be invited.
static void AwaitInvitation(const PlayInfo& player) {
    constexpr int kHeardOf = 5;
    const auto& lands = player.openMapTypeList;
    // Land 5 has been opened, but the latest in the list is another one, as in 1, 5, 6, and its
    // own story isn't due any more.
    const bool goesOn = Holds(lands, kHeardOf) && lands.back() != kHeardOf && !Stories::IsLandDue(kHeardOf);
    if (goesOn || Holds(player.storyList, kCookieTrail))
        Stories::Await(kInvitation);
}

void FairytownDataCtl::CheckFairytownIsopen() {
    FairytownData& town = *fairytownData;
    const PlayInfo& player = *GameData::Instance().playInfo;
    // Lets the method be called as often as one likes: an open town isn't set up twice.
    if (town.isopen)
        return;
    if (!Holds(player.storyList, kInvitation))
        return AwaitInvitation(player);
    town.isopen = true;
    town.AddFairytownAreaInfo(1);
    LookForNext();
    fairytownData.Save();
    // Comes last, so that listeners already find the new house that is looked for.
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);  // what it looks for may lie there already
}

// Whoever has just read what that land is about hears of the town next, and may go there then.
static const bool s_invitation = Stories::AddSequel(kCookieTrail, [] { Stories::Play(kInvitation); }) &&
                                 Stories::AddSequel(kInvitation, [] {
    // The town has to be open before the guide leads the player there.
    FairytownDataCtl::Instance().CheckFairytownIsopen();
    ZooJumpPanel::ShowZooOpenGuid(ZooJumpPanel::Fairytown);
});

void FairytownDataCtl::CheckAreaTwoOpen() {
    if (!FairytownIsOpen())
        return;
    auto area = fairytownData->AddFairytownAreaInfo(2);
    // The exchange gives the old value, so the town is saved just when the street really opens,
    // and not at every later call.
    if (!std::exchange(area->mapisopen, true))
        fairytownData.Save();
}

void FairytownDataCtl::OpenNextArea(int areaId) {
    // There is no check of the range here. Both callers stay below kAreas before they add one.
    fairytownData->AddFairytownAreaInfo(areaId)->mapisopen = true;
    fairytownData.Save();
    EventManager::dispatchEvent(EventType::FAIRYTOWNBUILDCOMPLETE, areaId);
}

bool FairytownDataCtl::CheckRoleSkinHasGet() {
    for (int areaId = 1; areaId < kAreas; ++areaId) {
        // It is enough that the houses have come home, built or not. The loop stops before the
        // last street, which has none after it, and one call opens at most one street.
        auto area = fairytownData->GetZuruvTownArenInfo(areaId), next = fairytownData->GetZuruvTownArenInfo(areaId + 1);
        if (!area || !area->AllPartIsCompete() || (next && next->mapisopen))
            continue;
        OpenNextArea(areaId + 1);
        return true;
    }
    return false;
}

// On their way home

Rec<FairytownConfig> FairytownDataCtl::GetCurConfig() const {
    const FairytownData& town = *fairytownData;
    return First(SeasonRows::GetZuruvTownConfig(town.curactivityarea),
                 [&](const auto& house) { return house->partid == town.curactivitypart; });
}

int FairytownDataCtl::GetCurActivityItem() const {
    auto house = FairytownIsOpen() ? GetCurConfig() : nullptr;
    return house ? house->needid : 0;
}

void FairytownDataCtl::PickUpItemPart(int itemId) {
    // GetCurActivityItem gives 0 when the town is closed or no house is looked for, so an id of 0
    // would match by mistake.
    if (itemId == 0 || itemId != GetCurActivityItem())
        return;
    FairytownData& town = *fairytownData;
    // The house has to be on the waiting list before LookForNext runs, or the search would stop at
    // the same house again.
    town.AddFairytownAreaInfo(town.curactivityarea)->AddToWaitActivityParts(town.curactivitypart);
    LookForNext();
    fairytownData.Save();
}

// Building

bool FairytownDataCtl::CanBuild(int areaId, int partId) const {
    auto area = fairytownData->GetZuruvTownArenInfo(areaId);
    if (!area || !area->mapisopen)
        return false;
    // The statue doesn't depend on the houses of its street, but on being complete in StatueModel.
    if (partId == 0)
        return area->HasStatue() && !area->statuebuild &&
               StatueModel::Instance().StatueHasComplete(FairytownAreaInfo::StatueOf(areaId));
    // Coming home isn't enough. When houses 1 and 2 both wait, just 1 can be built, and 2 follows
    // once 1 is built.
    return area->WaitForOpen(partId) && fairytownData->PrePartIsComplete(partId, areaId);
}

// Gives the costume's id even if the player has it already, and 0 if the street has none. The
// player is saved here, while the flag on the street is left for the caller to save.
int FairytownDataCtl::GetSkinReward(FairytownAreaInfo& area) {
    int dress = DressOf(area.areaid);
    auto& player = GameData::Instance().playInfo;
    if (dress == 0 || player->HasDressId(dress))
        return dress;
    area.hasgetskinreward = true;
    HeadModel::Instance().AddInfoToList(Wardrobe::HeadOf(dress));
    player->AddDressId(dress);
    player.Save();
    return dress;
}

void FairytownDataCtl::BuildPartCompete(int areaId, int partId) {
    // Also stops a second call for the same part: once built it no longer waits, and a raised
    // statue is refused as well.
    if (!CanBuild(areaId, partId))
        return;
    auto area = fairytownData->GetZuruvTownArenInfo(areaId);
    area->ActivityPartEvent(partId);
    bool whole = area->AllPartComplete();
    int dress = whole ? GetSkinReward(*area) : 0;
    // Saved before anyone is told, so that listeners meet the finished state.
    fairytownData.Save();
    if (partId == 0)
        Hooks::mainTask(kStatueRaised, FairytownAreaInfo::StatueOf(areaId));
    else
        Hooks::mainTask(TaskInfo::BuildStreet, ToText(SeasonRows::GetZuruvTownConfigByAreaIdPartId(areaId, partId)->needid));
    TaskModel::comesFurther();
    if (whole)
        EventManager::dispatchEvent(EventType::FAIRYTOWNAREABUILDCOMPLETE, areaId);
    if (dress)
        EventManager::dispatchEvent(EventType::OPENDRESSDLG, dress);
    // Street 1 is left out, because street 2 opens through CheckAreaTwoOpen or
    // CheckRoleSkinHasGet. The last street has no next.
    if (whole && areaId > 1 && areaId < kAreas)
        OpenNextArea(areaId + 1);
    Hooks::rankingChanged(RankingListDataCtl::TownHouses);
}

Rec<FairytownConfig> FairytownDataCtl::NextToBuild() const {
    for (int areaId = 1; areaId <= kAreas; ++areaId) {
        auto area = fairytownData->GetZuruvTownArenInfo(areaId);
        // Goes by the built houses alone, so one that is still away or just waiting is returned
        // too.
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
            if (!area || !area->PartIsOpen(house->partid))
                return house;
    }
    return nullptr;
}

int FairytownDataCtl::AreaToBuild() const {
    auto waits = [this](const FairytownAreaInfo& area) {
        return CanBuild(area.areaid, 0) || std::ranges::any_of(area.waitactivityparts, [&](int part) {
            return fairytownData->PrePartIsComplete(part, area.areaid);
        });
    };
    int first = 0;
    // Records lie in the order in which they were added, so the lowest id is picked out rather
    // than the first match.
    for (const auto& area : fairytownData->fairytownAreaInfos)
        if (FairytownIsOpen() && (first == 0 || area->areaid < first) && waits(*area))
            first = area->areaid;
    return first;
}

int FairytownDataCtl::AreaInWork() const {
    if (int building = AreaToBuild())
        return building;
    // When no house is left to look for, no street fits the pair, and the first unfinished one is
    // taken instead.
    auto area = fairytownData->GetZuruvTownArenInfo(fairytownData->curactivityarea);
    return area && area->mapisopen ? area->areaid : GetCurActivityAreaId();
}

// How far it has come

int FairytownDataCtl::GetMaxOpenAreaId() const {
    int last = 1;
    for (const auto& area : fairytownData->fairytownAreaInfos)
        if (area->mapisopen)
            last = std::max(last, area->areaid);
    return last;
}

int FairytownDataCtl::GetCurActivityAreaId() const {
    for (int areaId = 1; areaId <= kAreas; ++areaId) {
        auto area = fairytownData->GetZuruvTownArenInfo(areaId);
        // Street 1 counts even while its mapisopen is false, since CheckFairytownIsopen creates it
        // without setting that.
        if (area && !area->AllPartComplete() && (area->mapisopen || areaId == 1))
            return areaId;
    }
    return 1;
}

int FairytownDataCtl::GetBuildCount() const {
    int built = 0;
    for (const auto& area : fairytownData->fairytownAreaInfos)
        built += int(area->activityparts.size()) + (area->statuebuild ? 1 : 0);
    return FairytownIsOpen() ? built : 0;
}

int FairytownDataCtl::CountHouses() {
    constexpr int kStatues = 2;
    int houses = kStatues;
    for (int areaId = 1; areaId <= kAreas; ++areaId)
        houses += int(SeasonRows::GetZuruvTownConfig(areaId).size());
    return houses;
}

float FairytownDataCtl::GetActivityProgerss(int areaId) const {
    auto area = fairytownData->GetZuruvTownArenInfo(areaId);
    size_t houses = SeasonRows::GetZuruvTownConfig(areaId).size();
    // Waiting houses and the statue don't count: 3 built out of 12 give 0.25. The test on houses
    // also avoids dividing by zero.
    return area && houses ? float(area->activityparts.size()) / float(houses) : 0;
}

std::vector<int> FairytownDataCtl::GetAtlastType() const {
    std::vector<int> pictures;
    const FairytownData& town = *fairytownData;
    // With the pair at street 2, part 3, this gives the whole of street 1 and then 201, 202 and
    // 203. The minimum keeps the loop within the streets when the pair has run on to 15.
    for (int areaId = 1; town.isopen && areaId <= std::min(town.curactivityarea, kAreas); ++areaId)
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
            if (areaId < town.curactivityarea || house->partid <= town.curactivitypart)
                pictures.push_back(areaId * 100 + house->partid);
    return pictures;
}

int FairytownDataCtl::RoleOf(int areaId) {
    return ToInt(CommonUtils::GetRoleItemIdByRoleLv(std::clamp(areaId, 1, kAreas)));
}
