#include "game/maps/island/LandActivityOpenCtl.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ParachutePanel.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/player/start/LoadingScene.h"
#include "game/ui/CdDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

constexpr int kTrack = 300, kEnd = 301;  // popups

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

static void Ask(int popup, int64_t gone = PopupQueue::kOver) {
    auto queue = Scene::Find<PopupQueue>();
    if (queue && !queue->IsInDlgList(popup == kTrack ? kEnd : kTrack))
        PopupQueue::AskFor({popup, popup}, gone);
}

// Time is up, and the player has seen what was left on the track, if there was anything.
static bool MayEnd() {
    const IsolaStateInfo& info = *Data().isolaStateInfo;
    const bool hasNothing = !info.starLevel && !info.isBuy;
    return Data().State() == LandActivityState::END && (info.hasBuydisCount || info.TrackIsDone() || hasNothing);
}

// Whoever is there when time is up pays for nothing more that would stay behind.
static void CloseOffers() {
    if (!IsolaDataCtl::IsThere())
        return;
    for (BaseDialog* offer : std::initializer_list<BaseDialog*>{Scene::Find<ParachutePanel>().Get(), Scene::Find<CdDialog>().Get()})
        if (offer && !offer->Closing())
            offer->CloseAction();
}

// What was built before time was up
static std::vector<Rec<ItemInfo>> TakeBuilt(const LandActivityInfo& island) {
    std::vector<Rec<BuildInfo>>& sites = Data().isolaStateInfo->buildList;
    auto built = std::ranges::stable_partition(sites, [end = island.openTime + island.gameTime](const Rec<BuildInfo>& site) {
        return site->state != BuildInfo::Running || site->Left() > 0 || site->currentTime + site->leftTime > end;
    });
    std::vector<Rec<ItemInfo>> things;
    for (const Rec<BuildInfo>& site : built)
        things.push_back(ItemRows::GetItemInfoById(site->itemId));
    sites.erase(built.begin(), built.end());
    std::erase(things, nullptr);
    return things;
}

// Whoever is there sees it. For all others it counts as well, and so does the stamina that has grown meanwhile.
static void CatchUp(const LandActivityInfo& island) {
    if (IsolaDataCtl::IsThere())
        return;
    Data().UpdateRecoverTiLi();
    for (const Rec<ItemInfo>& thing : TakeBuilt(island)) {
        IslandStars::AddStarNum(thing->addExp);
        IslandFinds::AddItemActivity(ToInt(thing->itemId), {});
        Rewards::Give({{ItemIds::kCoins, thing->addCoin}});
    }
}

// The player looks at what is left there, or has just done so: the farewell follows at once.
static bool s_looksBack = false;

static void EndInSilence() {
    IslandRuns::EndRun();
    PopupQueue::DropFromList(kEnd);
    SideButtons::Update();
}

// The next island waits for it. Where nobody has been, it is no more than news, and after a day not even that.
static void SayFarewell(const LandActivityInfo& island) {
    s_looksBack = s_looksBack || DialogManager::IsOpen("LandActivityDlg");
    if (IsolaDataCtl::IsThere() || Data().isolaStateInfo->KnowsPlayer(island))
        Ask(MayEnd() ? kEnd : kTrack, IsolaDataCtl::IsThere() || s_looksBack ? PopupQueue::kDeed : PopupQueue::kOver);
    else if (island.GetLeftTime() > -Clock::kDay)
        Ask(kEnd);
    else
        EndInSilence();
}

static void Welcome(LandActivityInfo& island) {
    island.isOpen = true;
    Data().SaveIsolaStateInfo();
    SideButtons::Update();
    PopupQueue::DropFromList(kEnd);  // of the last one
    Ask(kTrack, PopupQueue::News(island.openTime, island.GetLeftTime()));
}

void LandActivityOpenCtl::EachSecond() {
    constexpr int kFirstLevel = 7;
    if (GameData::Instance().playInfo->playerLevel < kFirstLevel)
        return;
    auto island = Data().Island();
    if (island && Data().isolaStateInfo->IsJoined(*island) && island->openTime > Clock::Now() && Clock::KnowsTrueTime()) {
        island->openTime = Clock::Now();  // the clock was wrong when it began
        Data().SaveIsolaStateInfo();
    }
    if (!Data().IsolaIsOpen()) {
        // Nobody's island becomes another while they are there.
        if (!IsolaDataCtl::IsThere())
            IslandRuns::UpdateLandIsOpen();
    } else if (Data().State() == LandActivityState::END) {
        CloseOffers();
        CatchUp(*island);
        IslandStars::ReachLastLevels();
        if (IslandRows::GetLandActivityConfig(island->activityId))
            SayFarewell(*island);
        else  // nobody can say farewell to it
            EndInSilence();
    } else if (island->gameTime && !island->isOpen) {
        Welcome(*island);
    } else if (Data().IsLeaving() && Scene::Name() == "MainScene") {
        Ask(kTrack);  // no other island comes before this one is closed
    }
}

Object* LandActivityOpenCtl::Open() {
    const bool ends = MayEnd();
    s_looksBack = !ends && Data().IsLeaving();
    return DialogManager::Call(ends ? "OpenLandEndDlg" : "OpenLandStarDlg");
}

// Whoever goes on with another phone may not have been asked yet.
static const bool s_begins = LoadingScene::begins.Add([] { return Data().EndsAtHome() ? IsolaDataCtl::SceneOf(*Data().Island()) : ""; });

static const bool s_clock = [] {
    Hooks::eachSecond.Add(LandActivityOpenCtl::EachSecond);
    Hooks::eachSecondAnywhere.Add([] {
        if (Scene::Name() == "ZoomScene")
            LandActivityOpenCtl::EachSecond();
    });
    // It may have been open when time ran out.
    PopupQueue::AddOpener(kTrack, [](const DlgInfo&) { return Data().Island() ? LandActivityOpenCtl::Open() : nullptr; });
    return PopupQueue::AddOpener(kEnd, [](const DlgInfo&) { return DialogManager::Call("OpenLandEndDlg"); });
}();
