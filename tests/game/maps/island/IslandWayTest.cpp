/*
 * Follows a player from home to the island: the story that opens it, the mask that leads there,
 * the card on the travel panel and the dot on the travel button. The fixture starts at level 7
 * with an island state that holds no island yet. The tests move the clock and let frames pass,
 * then look up scene objects by name to see what the game has done.
 */
#include "engine/draw/Label.h"
#include "game/core/Texts.h"
#include "game/maps/EnterSceneItem.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"
#include "tests/game/play/MapTest.h"

namespace {

class IslandWayTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        player().playerLevel = 7;
        player().isOpenExtraWorkerFirst = true;  // who came with it has been greeted
        player().storyList = {31, 32, 33};
    }
    void TearDown() override {
        data.isolaStateInfo.Clear();
        MapTest::TearDown();
    }
    // What the travel panel shows of the islands
    static Object* Card() {
        // An open panel is destroyed first, so the new card is built from the state as it is now.
        // A card from an earlier call must not be used after this. The result is null when the
        // panel has no card for the islands.
        if (auto open = Scene::Find("ZooJumpPanel"))
            open->Destroy();
        Frames(2);
        DialogManager::Call("OpenJumpPanel");
        Frames(60);
        return Scene::Find("ZooJumpPanel")->Find("view/maps/content/land").Get();
    }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
};

}

TEST_F(IslandWayTest, AStoryOpensTheIslandThatStays) {
    Frames(70);
    EXPECT_FALSE(data.Island());
    GameData::Instance().playInfoCtl.AddOpenFun(13);
    Frames(150);
    EXPECT_FALSE(Scene::Find("StroyDialogNew")) << "each map has an evening of its own";
    // The same 150 frames brought no story before, so it is the clock that lets it come and not
    // the frames.
    Clock::Shift(9 * 3600);
    Frames(150);
    ASSERT_TRUE(Scene::Find("StroyDialogNew"));
    EXPECT_FALSE(data.Island()) << "it is still being told";
    Scene::Find("StroyDialogNew")->Destroy();
    // The saved storyId goes before the story is ended, since an island is held back while its
    // story is still noted there.
    Store::Delete("storyId");
    Stories::Ended(2390);
    ASSERT_TRUE(data.Island());
    EXPECT_EQ(data.Island()->activityId, 701);
    Frames(130);
    EXPECT_FALSE(Scene::Find("zooMask")) << "nobody is led away who has just come";
    Tap(View::ShownNow().Centre());
    Frames(27 * 60);
    EXPECT_TRUE(Scene::Find("zooMask")) << "the player is led there";
    auto popups = Scene::Find<PopupQueue>();
    std::string opened;
    auto wait = [&](const char* name, int index) {
        // The callback only notes its name and gives the queue no object. The name is copied,
        // while opened is a reference and collects the order across all the calls.
        popups->OpenDiaogByName(name, index, [=, &opened]() -> Object* { return opened += name, nullptr; });
    };
    wait("b", 2);
    wait("c", 2);
    wait("a", 1);
    // The lower index opens first and equal ones keep the order of asking: a at 1, then b and c at
    // 2. Asking for b again at 0 neither opens it twice nor moves it ahead, which would have given
    // "bac".
    wait("b", 0);
    Frames(90);
    EXPECT_EQ(opened, "") << "nothing else comes meanwhile";
    Object* card = Card();
    ASSERT_TRUE(card);
    EXPECT_TRUE(card->Find("go")->Shown());
    auto panel = Scene::Find("ZooJumpPanel");
    // Hidden and not destroyed, because card points into this panel and is used again below.
    panel->SetActive(false);
    Frames(90);
    EXPECT_EQ(opened, "abc");
    panel->SetActive(true);
    EXPECT_FALSE(card->Find("view/time")->Shown());
    card->Get<EnterSceneItem>()->ClickGoBtnEvent();
    EXPECT_EQ(CommondInfo::NameScene, "LandActivity701Scene");
}

TEST_F(IslandWayTest, NewEventsWaitForTheStoryAndTheWayAndNotForTheJourney) {
    // A reference, so each check reads the flag as it stands at that moment. It has to stay up
    // through the story, a restart and the mask, and to fall once the mask is tapped away.
    const bool& wait = GameData::Instance().isIsolaLandGuid;
    GameData::Instance().playInfoCtl.AddOpenFun(13);
    Frames(150);
    Clock::Shift(9 * 3600);
    Frames(150);
    ASSERT_TRUE(Scene::Find("StroyDialogNew"));
    EXPECT_TRUE(wait);
    Enter();  // killed while it is told
    Frames(70);
    EXPECT_TRUE(wait);
    PopupQueue::GreetAgain();  // they have been at play for a while
    Scene::Find("StroyDialogNew")->Destroy();
    Stories::Told(2390);
    Stories::Ended(2390);
    Frames(300);
    ASSERT_TRUE(Scene::Find("zooMask"));
    EXPECT_TRUE(wait);
    Tap(View::ShownNow().Centre());  // enough of it: they stay at home
    Frames(70);
    EXPECT_FALSE(Scene::Find("zooMask"));
    EXPECT_FALSE(wait);
}

TEST_F(IslandWayTest, WhoLeftAtTheStorysLastWordHasTheIslandAllTheSame) {
    // The list already holds 2390, yet the saved storyId keeps the island away. Once that key is
    // gone the island comes within 70 frames, without a call to Ended.
    player().storyList.push_back(2390);
    GameData::Instance().playInfoCtl.AddOpenFun(13);
    Store::SetInt("storyId", 2390);
    Frames(70);
    EXPECT_FALSE(data.Island()) << "it is told again";
    Store::Delete("storyId");
    Frames(70);
    EXPECT_TRUE(data.Island());
}

TEST_F(IslandWayTest, TheCardTellsWhatIsMissing) {
    constexpr int kGrow = 1632, kTomorrow = 94060, kSailsSoon = 1183;
    GameData::Instance().playInfoCtl.AddOpenFun(13);
    // Level 6 is too low, so the dialog also shows the level. Level 7 is enough, and only the wait
    // is left to tell.
    for (auto [level, how] : {std::pair(6, kGrow), {7, kTomorrow}}) {
        player().playerLevel = level;
        Object* card = Card();
        EXPECT_EQ(card->At<Label>("needs").GetText(), Texts::Of(kSailsSoon));
        card->Get<EnterSceneItem>()->OnClickedLearnBtn();
        auto dialog = Scene::Find("SceneLearnDlg");
        EXPECT_EQ(dialog->At<Label>("view/how").GetText(), Texts::Of(how));
        EXPECT_EQ(dialog->Find("view/level")->Shown(), level == 6);
        dialog->Destroy();
    }
}

TEST_F(IslandWayTest, TheIslandsCardFollowsThePlayer) {
    EXPECT_FALSE(Card()) << "nobody has told of them";
    // Level 7 without function 13 has no card, but level 6 has one, with the button to learn more
    // in place of the one to go.
    player().playerLevel = 6;
    ASSERT_TRUE(Card());
    EXPECT_TRUE(Card()->Find("learn")->Shown());
    EXPECT_FALSE(Card()->Find("go")->Shown());
    player().playerLevel = 9;
    auto run = std::make_shared<LandActivityInfo>();
    run->activityId = 703;
    // The run opens 100 seconds from now. The card appears when openTime equals the present
    // moment, and goes when the run is closed, though its 1000 seconds have not passed.
    run->openTime = Clock::Now() + 100;
    run->gameTime = 1000;
    // The state shares this object, so the changes made through run below reach the card.
    data.isolaStateInfo->landActivityInfo = run;
    EXPECT_FALSE(Card()) << "it is only announced";
    run->openTime = Clock::Now();
    EXPECT_TRUE(Card()->Find("view/time")->Shown());
    run->isColse = true;
    EXPECT_FALSE(Card());
}

TEST_F(IslandWayTest, TheTravelButtonTellsWhereOneCouldPlayOn) {
    auto calls = [] {
        Frames(70);
        return Scene::Find("PrefabmainPanel/gongnengList/fudao")->Find("redPoint")->Shown();
    };
    IslandRuns::InitFixLandInfo();
    SideButtons::Update();
    EXPECT_TRUE(calls());
    data.isolaStateInfo->tiLiNum = 0;
    // Recovery counts from this moment, so no stamina has grown back and the 0 really means none.
    data.isolaStateInfo->recoverTiLiTime = Clock::Now();
    EXPECT_FALSE(calls()) << "the main map's own stamina is seen without it";
}
