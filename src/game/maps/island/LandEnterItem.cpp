// The way to the islands: a story tells of them and opens the one that stays, and the travel panel has a card for the
// island that is open.

#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/maps/EnterSceneItem.h"
#include "game/maps/OpenIsland.h"
#include "game/maps/OwnEvening.h"
#include "game/maps/ZooJumpPanel.h"
#include "game/maps/island/IslandBook.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/story/Stories.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/SideButtons.h"

constexpr int kHeardOf = 6;  // the player's level; one later they can be reached
constexpr int kStory = 2390;

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// The player may go there, and nobody has told them yet.
static bool IsAwaited() {
    constexpr int kIslands = 13;
    const GameData& game = GameData::Instance();
    const auto& first = Data().isolaStateInfo->fixedLandInfo;
    return game.playInfo->playerLevel > kHeardOf && game.playInfo->FunIsOpen(kIslands) && !(first && first->activityId);
}

// Whoever closed the game during the story hears it again, and whoever did so at its end has the island all the same.
static void TellOfIslands() {
    if (!IsAwaited())
        return;
    if (!Holds(GameData::Instance().playInfo->storyList, kStory)) {
        if (HasSleptOnIt("islands"))
            Stories::Play(kStory);
    } else if (Store::Int("storyId") != kStory) {
        IslandRuns::InitFixLandInfo();
    }
}

// While the story waits, is told, or the way there is shown, no new event begins. It is asked anew each second, before they are.
static void SayWhetherTheyAreNew() {
    GameData::Instance().isIsolaLandGuid = Holds(Stories::Due(), kStory) || ZooJumpPanel::Leads();
}

static bool CanBeSeen() {
    int level = GameData::Instance().playInfo->playerLevel;
    if (level <= kHeardOf || IsAwaited())
        return level >= kHeardOf;
    return Data().Invites();
}

static bool Calls() {
    static const std::set<std::string> kHeardIn{"MainScene", "ZoomScene"};
    return kHeardIn.contains(CommondInfo::NameScene) && Data().Invites() && Data().isolaStateInfo->CountTiLiEnough();
}

static const bool s_way = [] {
    Hooks::eachSecond.Add([] {
        TellOfIslands();
        SayWhetherTheyAreNew();
    });
    OpenIsland::tell.Add([](OpenIsland& open) {
        if (Data().Invites())
            open = {IsolaAtlasPanel::NameOf(Data().IslandId()), IsolaMapData::PictureOf(Data().IslandId())};
    });
    Stories::AddSequel(kStory, [] {
        IslandRuns::InitFixLandInfo();
        SideButtons::Update();
        ZooJumpPanel::ShowZooOpenGuid(ZooJumpPanel::Island);
    });
    return ZooJumpPanel::Add({"landEnter", 10, ZooJumpPanel::Island, CanBeSeen, Calls});
}();

namespace {
class LandEnterItem : public EnterSceneItem {
public:
    void ShowByScene() override;

protected:
    bool IsOpen() const override { return EnterSceneItem::IsOpen() && Data().Invites(); }
    bool StaminaIsFull() const override { return Data().isolaStateInfo->CountTiLiEnough(); }
};
}
COMPONENT(LandEnterItem, EnterSceneItem);

// The first island won't wait for whoever goes home, also when there is something left to do.
static const bool s_asks = EnterSceneItem::asksFirst.Add([](const std::string& scene) {
    constexpr int kLeave = 100701, kSinks = 92880;
    const bool asks = IsolaDataCtl::IsThere() && Data().EndsAtHome();
    if (asks)
        QuestionDlg::Warn(kLeave, Texts::Of(kSinks), Texts::no, Texts::yes, [=] { BaseDialog::ChangToScene(scene); });
    return asks;
});

void LandEnterItem::ShowByScene() {
    auto island = Data().Island();
    bool open = IsOpen(), ends = open && island->gameTime > 0 && island->GetLeftTime() > 0;
    if (open) {
        scene = IsolaDataCtl::SceneOf(*island);
        At<Label>("title").SetText(Texts::Of(ToInt("100" + ToText(island->activityId))));
        At<Image>("view/island").SetPicture(IsolaMapData::PictureOf(island->activityId));
    }
    EnterSceneItem::ShowByScene();
    Owner().Find("view/time")->SetActive(ends);
    if (ends)
        At<Countdown>("view/time").Until(island->openTime + island->gameTime, [this] { ShowByScene(); });
}
