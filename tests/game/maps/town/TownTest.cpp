/*
 * Follows the town from its invitation to its last street, on the player's land as well as in the
 * town's own scene. A house first lies on the land as an item, is then sent home, where it waits,
 * and is at last built in the order of its street; the helpers below take a street through these
 * steps without taps. Enter starts the game again at home and Visit loads the town, so tests go
 * back and forth between them to see what is kept. The records live in FairytownDataCtl, and what
 * it announces is gathered in news. Many tests also check what the player is shown: arrows, tasks,
 * stories, tips and names.
 */
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Pictures.h"
#include "engine/widgets/ScrollView.h"
#include "game/board/BaseItem.h"
#include "game/core/EventManager.h"
#include "game/core/GameServerData.h"
#include "game/core/PlayerView.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/StoryRows.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/GameCameraCtl.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/land/FuFeiDaoYu.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/maps/ZooJumpPanel.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/town/FairytownBuild.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/town/FairytownDialogs.h"
#include "game/maps/town/FairytownPartItem.h"
#include "game/maps/town/FairytownScene.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/display/MainUI.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/player/start/LoadTipsModel.h"
#include "game/story/Stories.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/GuideBase.h"
#include "game/ui/Pages.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/play/MapTest.h"
#include "tests/game/play/Readable.h"

namespace {
// A player who has been invited to the town.
class TownTest : public MapTest, public Living {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 12;
        player().openMapTypeList = {1, 2, 3, 4, 5};
        // Level, lands and told stories have to be in place before the town is asked whether it is
        // open. Story 10001 is the invitation, and 10002 is told in the town itself.
        player().storyList.insert(player().storyList.end(), {10001, 10002});
        GameData::Instance().playInfo.Save();
        Town().CheckFairytownIsopen();
        // These three are recorded in the order in which they arrive, so that a test can compare
        // the whole sequence.
        for (EventType type : {EventType::FAIRYTOWNAREABUILDCOMPLETE, EventType::OPENDRESSDLG, EventType::FAIRYTOWNBUILDCOMPLETE})
            EventManager::addEventListener(type, {this, &TownTest::OnNews});
    }
    void OnNews(const EventData& event) { news.emplace_back(event.type, event.data.To<int>()); }

    static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }
    static FairytownAreaInfo& Street(int areaId) { return *Town().fairytownData->GetZuruvTownArenInfo(areaId); }
    static void SendAllHome(int areaId) {
        // Houses are picked up by the number of their item and not by their part. Part 1 of the
        // first street is item 340.
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
            Town().PickUpItemPart(house->needid);
    }
    static void RaiseStatue(int areaId) {
        // The statue is made elsewhere, so its state is set to complete by hand before it is built
        // in. Part 0 stands for the statue.
        StatueModel::Instance().GetStateInfoByType(FairytownAreaInfo::StatueOf(areaId))->state = StatueStateInfo::CREATECOMPLETE;
        Town().BuildPartCompete(areaId, 0);
    }
    static void BuildAll(int areaId) {
        // The rows come in building order, which matters because a house out of turn is refused.
        // The statue goes last, and only where the street has one.
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
            Town().BuildPartCompete(areaId, house->partid);
        if (Street(areaId).HasStatue())
            RaiseStatue(areaId);
    }
    static void Visit() {
        // The name is set along with loading because other code asks it which map the player is
        // on.
        CommondInfo::NameScene = FairytownDataCtl::scene;
        Scene::Load(FairytownDataCtl::scene);
        Frames(30);
    }
    // The button of the first card on the travel page
    static Object* GoHome() { return Scene::Find("ZooJumpPanel")->At<ScrollView>("view/maps").Content()->ChildAt(0)->Find("go"); }
    static void Press(const std::string& path) {
        // Tapping a missing or hidden part would hit whatever else lies there, so this stops with
        // the path in the message.
        auto target = Scene::Find(path);
        ASSERT_TRUE(target && target->Shown()) << path;
        Tap(target->Position());
    }

    using News = std::vector<std::pair<EventType, int>>;
    News news;
};
}

TEST_F(TownTest, ATapSendsTheHouseHomeThatIsLookedForAndNoOther) {
    auto* board = ItemCreateManager::Instance();
    // Both things lie on the land, but only 340 is looked for; 350 comes after it and refuses the
    // tap until then.
    Object* shell = board->CreateItemByPosition("340", {});
    Object* fish = board->CreateItemByPosition("350", {});
    ASSERT_TRUE(shell && fish);
    Frames(90);
    EXPECT_EQ(Town().GetCurActivityItem(), 340);
    EXPECT_FALSE(ItemCreateManager::taps.Tap(*fish->Get<BaseItem>())) << "not its turn";
    // Moves the view so that the shell stands one unit above its middle, where the finger can
    // reach it.
    View::Main()->Owner().SetPosition(shell->Position() + Vec3(0, -1, -10));
    Frames(1);
    // While the finger is held down the hint must already tell what a tap will do. The tap itself
    // counts at the release.
    Input::Press(0, View::ToScreen(shell->Position()));
    Frames(4);
    EXPECT_TRUE(Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText().starts_with("Tap to send it home"));
    TakePicture("town_thing");
    Input::Release(0);
    Frames(20);
    TakePicture("town_thing_flies");
    EXPECT_FALSE(board->GetItemByItemId("340"));
    EXPECT_TRUE(Town().fairytownData->ItemIsInWaitList(340));
    EXPECT_EQ(Town().GetCurActivityItem(), 350);
    ASSERT_TRUE(Scene::Find("buttonArrow")) << "at the way there";

    Enter();  // as after a kill
    EXPECT_TRUE(Town().fairytownData->ItemIsInWaitList(340));
    EXPECT_FALSE(ItemCreateManager::Instance()->GetItemByItemId("340")) << "home or on the land, never both";
    // With one house already built the second may be sent home, but this time no arrow is shown.
    Street(1).activityparts = {1};
    EXPECT_TRUE(ItemCreateManager::taps.Tap(*ItemCreateManager::Instance()->GetItemByItemId("350")->Get<BaseItem>()));
    EXPECT_FALSE(Scene::Find("buttonArrow")) << "who has built one knows the way";
}

TEST_F(TownTest, WhoHasReadHowItAllBeginsIsShownTheWayHome) {
    // Story 10002 is missing here, so it is still to be told when the town is first visited.
    player().storyList = {31, 32, 33, 2390, 120200, 16010, 50, 70, 10001};
    GameData::Instance().playInfo.Save();
    Visit();
    Frames(60);
    ASSERT_TRUE(Scene::Find("StroyDialogNew"));
    Enter();  // closed in the middle of it
    // For about ten seconds at home the other stories are tapped through, and 10002 must not be
    // taken up among them, although it was broken off.
    for (int i = 0; i < 20; ++i) {
        EXPECT_NE(Store::Int(Stories::BeingTold()), 10002) << "it is about what is seen in the town";
        Frames(30);
        if (auto other = Scene::Find("StroyDialogNew"))
            other->Send("OnClickStep");
    }
    Visit();
    std::string asked;
    // Goes through the story until the arrow appears. The last picture seen in the task box is
    // kept, because the dialog is gone by the time it is checked.
    for (int i = 0; i < 40 && !Scene::Find("buttonArrow"); ++i) {
        if (auto story = Scene::Find("StroyDialogNew")) {
            if (auto icon = story->Find("taskbox/taskitem/task1/icon"); icon->Shown())
                asked = icon->Get<Image>()->PictureName();
            story->Send("OnClickStep");
        }
        Frames(40);
    }
    EXPECT_EQ(asked, ItemRows::IconOf("340")) << "what the task shows from then on";
    Frames(90);
    auto arrow = Scene::Find("buttonArrow");
    ASSERT_TRUE(arrow);
    TakePicture("wayhome");
    // The arrow has to point at the way home, yet its tip must not cover the travel button above.
    EXPECT_LT((arrow->Position() - Scene::Find("ui/mainbtn")->Position()).Length(), 1.5f);
    auto travel = Scene::Find("ui/enterBtn");
    EXPECT_FALSE(travel->Box().Holds(travel->ToLocal(arrow->Find("arrow")->Position()))) << "the button above it stays free";
    EXPECT_FALSE(Scene::Find("FairytownHelp"));
    Enter();  // at home, where its statue is made
    // Each round lasts at least four seconds, so this waits for up to six minutes of play, tapping
    // all the while.
    for (int seconds = 0; seconds < 90 && !Scene::Find("FairytownHelp"); ++seconds) {
        Tap(View::ShownNow().Centre());
        Frames(240);  // they rest now and then
        // The children are copied first, since destroying them changes the list that is being
        // walked through.
        for (Object* part : std::vector(Scene::Find("Canvas")->Children()))
            if (part->Name() != "PrefabmainPanel" && part->Name() != "FairytownHelp")
                part->Destroy();
    }
    EXPECT_TRUE(Scene::Find("FairytownHelp")) << "when they have played on";
}

// The shell is at home, and can be built right there.
TEST_F(TownTest, WhoHasSentTheFirstHouseIsntShownTheWayHome) {
    // The story is to be told on this visit, but the shell is sent home before it, so there is
    // nothing to go back for.
    std::erase(player().storyList, 10002);
    Street(1).mapisopen = true;
    Town().PickUpItemPart(340);
    Visit();
    bool isTold = false;
    for (int i = 0; i < 40; ++i) {
        if (auto story = Scene::Find("StroyDialogNew")) {
            isTold = true;
            story->Send("OnClickStep");
        }
        Frames(20);
        // Checked in every round, as an arrow that came and went would otherwise be missed.
        ASSERT_FALSE(Scene::Find("buttonArrow"));
    }
    // Without a story the missing arrow would prove nothing.
    EXPECT_TRUE(isTold);
}

TEST_F(TownTest, TheTipOnArrivalLeavesTheLastHouseInReach) {
    // Writes the finished streets straight into the records, so that no building, costume or story
    // is set off.
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId) {
        auto street = Town().fairytownData->AddFairytownAreaInfo(areaId);
        street->mapisopen = true;
        street->statuebuild = street->HasStatue();
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
            street->activityparts.push_back(house->partid);
    }
    auto& last = Street(FairytownDataCtl::kAreas);
    // Whether there is a tip depends on the map the player is on, so the name is lent for the two
    // questions and then put back.
    const std::string scene = std::exchange(CommondInfo::NameScene, FairytownDataCtl::scene);
    EXPECT_FALSE(LoadTipsModel::Instance().GetInfo()) << "nothing waits to be built";
    // Moves the last house from the built ones to the waiting ones. It is copied before it is
    // taken off the list.
    last.waitactivityparts = {last.activityparts.back()};
    last.activityparts.pop_back();
    EXPECT_TRUE(LoadTipsModel::Instance().GetInfo());
    CommondInfo::NameScene = scene;
    LoadTipsModel::Instance().begun = 90130;
    Visit();
    Frames(30);
    // The tip is compared with the mark of the one house that can be built right now.
    const Object *tip = Scene::Find("loadTip"), *build = nullptr;
    for (const FairytownBuild* mark : Scene::FindAll<FairytownBuild>())
        if (mark->Now() == FairytownBuild::Buildable)
            build = mark->Owner().Find("keyi");
    ASSERT_TRUE(tip && build && build->Shown());
    const float apart = std::abs(tip->Position().y - build->Position().y);
    // Two boxes are apart when their centres lie further from each other than half the sum of
    // their heights: with heights 1 and 3 that is more than 2.
    EXPECT_GT(apart, (tip->Size().y * tip->WorldScale().y + build->Size().y * build->WorldScale().y) / 2);
}

// Whichever house a task is about, its button leads to the thing that is waited for, and to the town when something can be built.
TEST_F(TownTest, ATaskLeadsToWhatTheTownWaitsFor) {
    auto task = TaskModel::RowOf(18201);
    auto* board = ItemCreateManager::Instance();
    Object* shell = board->CreateItemByPosition("340", {});
    Object* lily = board->CreateItemByPosition("360", {});
    ASSERT_TRUE(shell && lily);
    // The goal is the tile of the shell, although a lily lies there as well: 340 is the one whose
    // turn it is.
    EXPECT_EQ(TaskDialog::GoalOf(*task), shell->Get<BaseMoveCtl>()->Tile()->localPos);
    TaskModel::Instance().CreateTaskInfo(18201);
    // The list of tasks takes up the new one when this event is sent.
    EventManager::dispatchEvent(EventType::RECIVETASKCOMPLETE);
    EXPECT_EQ(Scene::Find("PrefabmainPanel/tasks/18201/icon")->Get<Image>()->PictureName(), ItemRows::IconOf("340")) << "nobody merges the lilies away";
    Street(1).mapisopen = true;
    Town().PickUpItemPart(340);
    // An empty goal means that there is nothing to look for on the land, and Lead then opens the
    // travel page instead.
    EXPECT_EQ(TaskDialog::GoalOf(*task), "") << "the house can be built";
    TaskDialog::Lead(*task);
    Frames(60);
    EXPECT_TRUE(Scene::Find("ZooJumpPanel/zooMask")) << "it points at the town's card";
    // The picture changes only when the house is built, not when it is sent home.
    EXPECT_EQ(TaskDialog::PictureOf(*task), ItemRows::IconOf("340")) << "it still is about that one";
    Town().BuildPartCompete(1, 1);
    EXPECT_EQ(TaskDialog::PictureOf(*task), ItemRows::IconOf("350"));
}

// Until then nobody knows what becomes of a shell that is tapped.
TEST_F(TownTest, TheInvitationOpensItAndWhatItWaitsForIsMarked) {
    Town().fairytownData->isopen = false;
    std::erase(player().storyList, 10001);
    // Both records are saved, because Enter reads them again and would bring back the open town
    // otherwise.
    GameData::Instance().playInfo.Save();
    Town().fairytownData.Save();
    Enter();
    auto* board = ItemCreateManager::Instance();
    Object* shell = board->CreateItemByPosition("340", {});
    Frames(60);
    EXPECT_FALSE(shell->Find("ItemMark"));
    Stories::Told(70);
    Stories::Ended(70);
    // The end of story 70 makes the invitation due. That alone doesn't open the town: the shell
    // still refuses the tap until 10001 has ended, too.
    EXPECT_TRUE(Holds(Stories::Due(), 10001));
    EXPECT_FALSE(ItemCreateManager::taps.Tap(*shell->Get<BaseItem>()));
    Stories::Told(10001);
    Stories::Ended(10001);
    Frames(60);
    EXPECT_TRUE(shell->Find("ItemMark")) << "it is looked for from now on";
}

TEST_F(TownTest, WhoeverNeverHeardOfTheCookiesIsInvitedAllTheSame) {
    struct Case {
        // name says what is tried, lands and told are the player's open lands and stories, and
        // invites is whether 10001 has to become due.
        const char* name;
        std::vector<int> lands, told;
        bool invites;
    };
    // Land 5 is needed, and then story 70. A player with land 6 who was never told 70 is invited
    // nevertheless, or would wait for a story that doesn't come any more.
    for (const Case& c : {Case{"no such land", {1, 2, 3, 4}, {}, false}, {"its story comes first", {1, 2, 3, 4, 5}, {}, false},
                          {"and has been told", {1, 2, 3, 4, 5}, {70}, true}, {"or never will be", {1, 2, 3, 4, 5, 6}, {}, true}}) {
        SCOPED_TRACE(c.name);
        // An invitation left over from the case before would still be due and make this one look
        // right.
        Stories::Drop(10001);
        Town().fairytownData->isopen = false;
        player().openMapTypeList = c.lands;
        player().storyList = c.told;
        Town().CheckFairytownIsopen();
        // In none of the cases is the town open yet, for the invitation has only become due and
        // hasn't been told.
        EXPECT_FALSE(Town().FairytownIsOpen());
        EXPECT_EQ(Holds(Stories::Due(), 10001), c.invites);
    }
}

TEST_F(TownTest, HousesAreBuiltInTheirOrder) {
    Street(1).mapisopen = true;
    // The street is open, but the house still has to be sent home before it can be built.
    EXPECT_FALSE(Town().CanBuild(1, 1)) << "still on the land";
    EXPECT_FALSE(Town().HasCanActivityPart());
    SendAllHome(1);
    EXPECT_TRUE(Town().HasCanActivityPart());
    EXPECT_TRUE(Town().CanBuild(1, 1));
    EXPECT_FALSE(Town().CanBuild(1, 2));
    // Part 3 is at home, but parts 1 and 2 are missing, so nothing is built. Part 1 is then built
    // twice and must be counted once.
    Town().BuildPartCompete(1, 3);
    EXPECT_TRUE(Street(1).activityparts.empty());
    Town().BuildPartCompete(1, 1);
    Town().BuildPartCompete(1, 1);
    EXPECT_EQ(Street(1).activityparts, std::vector{1});
    EXPECT_TRUE(Town().CanBuild(1, 2));
    EXPECT_EQ(Town().GetBuildCount(), 1);
}

TEST_F(TownTest, AWholeStreetBringsItsCostumeAndTheNextOne) {
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId) {
        SCOPED_TRACE(areaId);
        SendAllHome(areaId);
        // The first two streets are opened by hand. From the second on, each finished street opens
        // the next, as the news below confirms.
        if (areaId < 3)
            Town().fairytownData->AddFairytownAreaInfo(areaId)->mapisopen = true;
        // Emptied after the houses were sent home, so that only what building announces is
        // compared.
        news.clear();
        BuildAll(areaId);
        // The order counts: the finished street, then its costume where it has one, then the next
        // street. The first and the last street announce no next one.
        News expected{{EventType::FAIRYTOWNAREABUILDCOMPLETE, areaId}};
        if (int dress = FairytownDataCtl::DressOf(areaId)) {
            expected.emplace_back(EventType::OPENDRESSDLG, dress);
            EXPECT_TRUE(HeadModel::Instance().stateInfo->IsInHeardList(Wardrobe::HeadOf(dress))) << "its portrait";
        }
        if (areaId > 1 && areaId < FairytownDataCtl::kAreas)
            expected.emplace_back(EventType::FAIRYTOWNBUILDCOMPLETE, areaId + 1);
        EXPECT_EQ(news, expected);
        // The costumes of the first two streets aren't given here, those of the later ones are.
        EXPECT_EQ(player().HasDressId(FairytownDataCtl::DressOf(areaId)), areaId > 2);
    }
    EXPECT_EQ(Town().GetBuildCount(), FairytownDataCtl::CountHouses());
    EXPECT_EQ(RankingListDataCtl::counted(RankingListDataCtl::TownHouses), FairytownDataCtl::CountHouses());
    EXPECT_EQ(Town().GetCurActivityItem(), 0) << "nothing on the land is taken for a house any more";
    EXPECT_FALSE(Town().HasCanActivityPart());
    EXPECT_FALSE(PlayerView::Now().fairytownDrops().empty()) << "the town's chests still hold something";
}

TEST_F(TownTest, AStreetOpensOnTheLandWhenAllOfTheOneBeforeAreHome) {
    // All houses of street 1 are at home but none is built. That is enough for street 2, which
    // opens only when the player is back on the land.
    SendAllHome(1);
    Visit();
    EXPECT_FALSE(Town().fairytownData->GetZuruvTownArenInfo(2)) << "its clouds would be gone before anybody looks";
    Enter();
    ASSERT_TRUE(Town().fairytownData->GetZuruvTownArenInfo(2));
    EXPECT_TRUE(Street(2).mapisopen);
    // Asked again, it has nothing more to open.
    EXPECT_FALSE(Town().CheckRoleSkinHasGet());
    EXPECT_EQ(Town().GetMaxOpenAreaId(), 2);
    EXPECT_EQ(Town().GetCurActivityAreaId(), 1) << "nothing is built there yet";
    EXPECT_TRUE(PlayerView::Now().townDressEarned(201));
    EXPECT_FALSE(PlayerView::Now().townDressEarned(202));
}

TEST_F(TownTest, WhoeverHasSomethingToBuildIsTakenThere) {
    // The view runs from 0 to 1 across the screen, so a street is seen when its middle lies
    // between 0.25 and 0.75.
    auto sees = [](int areaId) {
        Vec2 place = View::Main()->WorldToView(FairytownScene::Instance()->Street(areaId)->Owner().Position());
        return std::abs(place.x - 0.5f) < 0.25f;
    };
    SendAllHome(1);
    Town().CheckRoleSkinHasGet();
    Visit();
    EXPECT_TRUE(sees(1) && !sees(2));
    // Builds the houses but not the statue, so street 1 remains unfinished and is still the
    // current one.
    for (const auto& house : SeasonRows::GetZuruvTownConfig(1))
        Town().BuildPartCompete(1, house->partid);
    Town().PickUpItemPart(Town().GetCurActivityItem());
    EXPECT_EQ(Town().GetCurActivityAreaId(), 1) << "its fountain takes long";
    Visit();
    // Three houses are built and the statue is missing, which makes 3 of 4. The view begins here
    // and moves on to street 2, where a house waits.
    EXPECT_EQ(Scene::Find("street/built")->Get<Label>()->GetText(), "3/4");
    Frames(60);
    EXPECT_TRUE(sees(2));
    EXPECT_EQ(Scene::Find("street/built")->Get<Label>()->GetText(), "0/5");
    // After this nothing can be built at once. The view still goes to street 2, because its next
    // house is the one looked for.
    Town().BuildPartCompete(2, 1);
    Visit();
    Frames(60);
    EXPECT_TRUE(sees(2)) << "its next house is looked for";
}

TEST_F(TownTest, ATaskThatComesAfterItsHouseIsDoneAlready) {
    Street(1).mapisopen = true;
    TaskModel::Instance().CreateTaskInfo(18201);
    const auto& first = *TaskModel::Instance().taskStateDic.Get(18201);
    // The open task is completed by the building itself; afterwards it is removed and created
    // anew, to see that it looks at what has already been built.
    EXPECT_FALSE(TaskModel::Instance().IsComplete(first));
    SendAllHome(1);
    BuildAll(1);
    EXPECT_EQ(first.completeTime, 1);
    TaskModel::Instance().taskStateDic.Remove(18201);
    TaskModel::Instance().CreateTaskInfo(18201);
    EXPECT_TRUE(TaskModel::Instance().IsComplete(*TaskModel::Instance().taskStateDic.Get(18201)));
}

TEST_F(TownTest, SpoiledRecordsOpenAndBuildNothing) {
    // Street 77 doesn't exist, the second entry for street 1 is a repetition, and parts 9 and -4
    // aren't in the table. Part 1 is built, so it can't wait as well. What remains is part 1 built
    // and part 2 waiting, and the next one sought is part 3, item 360.
    Store::SetText("fairytowndata", R"({"isopen":true,"curactivityarea":3,"curactivitypart":99,"fairytownAreaInfos":[
        {"areaid":77,"mapisopen":true},{"areaid":1,"activityparts":[1,9],"waitactivityparts":[1,2,-4],"mapisopen":true},{"areaid":1}]})");
    Enter();
    EXPECT_EQ(Town().fairytownData->fairytownAreaInfos.size(), 1u);
    EXPECT_EQ(Street(1).activityparts, std::vector{1});
    EXPECT_EQ(Street(1).waitactivityparts, std::vector{2});
    EXPECT_EQ(Town().GetCurActivityItem(), 360) << "the first that isn't home";
    // The record claims to be at part 3 of street 2, but in street 1 only part 1 is built. The
    // search starts from what is really missing, which is part 2, item 350.
    Store::SetText("fairytowndata", R"({"isopen":true,"curactivityarea":2,"curactivitypart":3,"fairytownAreaInfos":[{"areaid":1,"activityparts":[1]}]})");
    Enter();
    EXPECT_EQ(Town().GetCurActivityItem(), 350) << "one that was passed over would never come home";
}

TEST_F(TownTest, ItTravelsWithItsPlayer) {
    SendAllHome(1);
    // The progress is written to text and read back, as it is when it moves between devices.
    auto document = GameServerData::FromText(GameData::Instance().SetGameServerData());
    ASSERT_TRUE(document);
    // Everything is cleared in between, so what is found afterwards can only come from the
    // document.
    GameData::Instance().ClearData();
    EXPECT_FALSE(Town().FairytownIsOpen());
    GameData::Instance().ParseServerData(*document);
    EXPECT_TRUE(Street(1).AllPartIsCompete());
    // Renaming the key gives a document that knows nothing of the town. Reading it must close the
    // town that the former one had opened.
    auto before = GameServerData::FromText(Replace(document->Text(), "fairytownData", "somethingElse"));
    ASSERT_TRUE(before);
    GameData::Instance().ParseServerData(*before);
    EXPECT_FALSE(Town().FairytownIsOpen()) << "a progress that never had it doesn't get another one's";
}

// By finger: the house grows, its task is paid, the snail asks, the street's friend speaks, a costume comes, clouds part.
TEST_F(TownTest, BuildingTellsOneThingAfterTheOther) {
    // Two streets are finished beforehand and the third lacks only its fourth part, so a single
    // tap ends the street.
    for (int areaId = 1; areaId <= 2; ++areaId) {
        Town().fairytownData->AddFairytownAreaInfo(areaId)->mapisopen = true;
        SendAllHome(areaId);
        BuildAll(areaId);
    }
    SendAllHome(3);
    for (int part = 1; part <= 3; ++part)
        Town().BuildPartCompete(3, part);
    TaskModel::Instance().CreateTaskInfo(18203);
    Visit();
    Press("town/area3/part4/unopen/build/keyi");
    Frames(14);
    TakePicture("town_builds");
    // Only 14 frames after the tap the celebration has hardly begun, but the record is already
    // complete. A game closed now loses nothing.
    EXPECT_TRUE(Street(3).AllPartComplete()) << "saved before anybody sees it";
    std::vector<std::string> shown;
    // Looks every 10 frames for 30 seconds, 180 times in all.
    for (int frame = 0; frame < 60 * 30; frame += 10) {
        Frames(10);
        for (Object* child : Scene::Find("Canvas")->Children()) {
            bool tells = child->Get<BaseDialog>() || child->Name() == "StroyDialogNew" || child->Name() == "townBanner";
            // Hidden and dying dialogs don't count, and one that stays open over several looks is
            // noted once. The same name may come again after another one.
            if (!tells || !child->Shown() || child->Dying() || (!shown.empty() && shown.back() == child->Name()))
                continue;
            shown.push_back(child->Name());
        }
        // Each dialog is sent on as soon as it is seen, because the next one waits for it to
        // close.
        if (auto task = Scene::Find("TaskCompDlg"))
            task->Send("ClickBtnEvent");
        if (auto story = Scene::Find("StroyDialogNew"))
            story->Send("OnClickStep");
        for (const char* dialog : {"FairytownbuildComplete", "DressYiGuiDlg"})
            if (auto open = Scene::Find(dialog))
                open->Send("CickBtnCloseEvent");
        if (auto dress = Scene::Find("DressGetComplete"))
            dress->Send("ClickCloseEvent");
    }
    EXPECT_EQ(shown, (std::vector<std::string>{"TaskCompDlg", "StroyDialogNew", "FairytownbuildComplete", "DressGetComplete",
                                               "DressYiGuiDlg", "townBanner"}));
    EXPECT_TRUE(TaskModel::Instance().taskStateDic.Has(18204)) << "the letter goes on to the next street";
    EXPECT_TRUE(Scene::Find("town/area3/part4/open"));
    // The finished street has to come from the records now, with no animation before it.
    Visit();
    EXPECT_TRUE(Scene::Find("town/area3/done")) << "for good";
}

// With LOOK=FOLDER it leaves a picture of the town before, half way and complete.
TEST_F(TownTest, WhatIsBuiltStandsThereForGood) {
    // Kept across the three pictures, so each adds only the streets that the one before lacked:
    // none, then 7, then 7 more.
    int built = 0;
    for (auto [streets, name] : {std::pair(0, "town_before"), {7, "town_half"}, {14, "town_complete"}}) {
        for (; built < streets; ++built) {
            Town().fairytownData->AddFairytownAreaInfo(built + 1)->mapisopen = true;
            SendAllHome(built + 1);
            BuildAll(built + 1);
        }
        Visit();
        // A house counts when its open look is active. The sum has to agree with the number in the
        // records.
        int houses = 0;
        for (auto* street : Scene::Find("town")->AllDown<FairytownPartItem>())
            for (Object* thing : street->Owner().Children())
                houses += thing->Find("open") && thing->Find("open")->Active() ? 1 : 0;
        EXPECT_EQ(houses, Town().GetBuildCount());
        auto* view = View::Main();
        // The same place and size each time, so that the three pictures can be laid side by side.
        view->Owner().SetPosition({15.6f, 4.6f, -10});
        view->SetSize(10.5f);
        Frames(5);
        TakePicture(name);
    }
}

// With LOOK=FOLDER it leaves a picture of each.
TEST_F(TownTest, AWholeStreetStandsOnTheStage) {
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId) {
        SCOPED_TRACE(areaId);
        Enter();
        Town().fairytownData->AddFairytownAreaInfo(areaId)->mapisopen = true;
        SendAllHome(areaId);
        BuildAll(areaId);
        Town().fairytownData.Save();
        Visit();
        // A Ref, so that the end can tell whether the tap has closed it.
        Ref<Object> stage = FairytownbuildComplete::Open(areaId);
        Frames(170);
        TakePicture("street_" + ToText(areaId));
        // Gathers the names of all pictures on the stage, among which every house of the street
        // has to be found.
        std::set<std::string> seen;
        for (const Image* image : stage->AllDown<Image>())
            seen.insert(image->PictureName());
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId))
            EXPECT_TRUE(seen.contains("fairytown/" + ToText(house->needid))) << house->needid;
        EXPECT_TRUE(stage->Find("view/joke" + ToText(areaId))->Active());
        // One light for each street of the town, not for each house.
        EXPECT_EQ(stage->Find("view/stage/lights")->ChildCount(), FairytownDataCtl::kAreas);
        LooksRight(*stage);
        // The view stands 10 in front of the town, so adding 10 brings the tap back to its plane,
        // a little above the middle.
        Tap(View::Main()->Owner().Position() + Vec3(0, 1, 10));
        Frames(40);
        EXPECT_FALSE(stage) << "a tap anywhere goes on";
    }
}

TEST_F(TownTest, WhoIsLedToAHouseSeesTheNameOfItsStreet) {
    constexpr float kHeldBack = 2.3f;  // so far by the town's rim: then another street may be in the middle
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId)
        Town().fairytownData->AddFairytownAreaInfo(areaId)->mapisopen = true;
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId) {
        Visit();
        auto street = FairytownScene::Instance()->Street(areaId);
        auto name = [] { return Scene::Find("ui/street/name")->Get<Label>()->GetText(); };
        const std::string its = Texts::Of(SeasonRows::GetZuruvTownLanguage(areaId)->areaname);
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId)) {
            // Moves the view to every house, as an arrow or a task would, and compares the name
            // shown at the top with that of the street.
            const Vec3 place = street->PlaceOf(house->partid);
            Scene::Find<GameCameraCtl>()->ShowPlace(place);
            Frames(20);
            // How far the view was kept from its goal. A house at the edge that it can't reach
            // within 2.3 units is left out of the check.
            const float away = (View::Main()->Owner().Position() - place).XY().Length();
            if (away < kHeldBack) {
                EXPECT_EQ(name(), its) << house->partid;
            }
        }
        // Whatever GoOn chooses in this street, the name must still be right afterwards.
        street->GoOn();
        Frames(90);
        EXPECT_EQ(name(), its) << "what is still missing there";
    }
}

TEST_F(TownTest, TheHouseThatIsLookedForLeadsToItsTaskAndOnFromThere) {
    Street(1).mapisopen = true;
    GameData::Instance().playInfo->roleLevel = 3;  // who bring its parts
    TaskModel::Instance().CreateTaskInfo(18201);
    // Opens the town and taps either the ghost of the first house, a third of its height up, or
    // the waiting mark above it. Both have to lead to the same task.
    auto ask = [](bool byHouse) {
        Visit();
        auto house = Scene::Find("town/area1/part1/unopen/ghost");
        Tap(byHouse ? house->ToWorld({0, house->Size().y * 0.3f}) : Scene::Find("town/area1/part1/unopen/build/waiting")->Position());
        Frames(60);
        return Ref<Object>(Scene::Find("taskdialog"));
    };
    Ref<Object> task = ask(false);
    ASSERT_TRUE(task);
    // No shell lies on the land, so the task has no place to lead to and offers its explanation
    // instead.
    EXPECT_FALSE(task->Find("view/xunzhao")->Active()) << "nowhere yet";
    // Puts an island in place, which the second page of the help offers as a destination.
    IslandRuns::InitFixLandInfo();
    Press("taskdialog/view/shuoming");
    Frames(90);
    ASSERT_TRUE(Scene::Find("FairytwonDesc"));
    TakePicture("town_help");
    // Pages are counted from 0, so this turns to page2.
    Scene::Find("FairytwonDesc")->GetDown<Pages>()->pageTo(1);
    Frames(60);
    TakePicture("town_help_2");
    Press("FairytwonDesc/view/pages/list/content/page2/island/go");
    Frames(90);
    EXPECT_TRUE(Scene::Find<ZooJumpPanel>()) << "to the island";
    // With the island closed the page shows cards where the island had been.
    IsolaDataCtl::Instance().Island()->isColse = true;
    DialogManager::Open("FairytwonDesc");
    Frames(1);
    Scene::Find("FairytwonDesc")->GetDown<Pages>()->pageTo(1);
    Frames(60);
    EXPECT_TRUE(Scene::Find("FairytwonDesc/view/pages/list/content/page2/cards"));
    EXPECT_FALSE(Scene::Find("FairytwonDesc/view/pages/list/content/page2/island")) << "there is none to travel to";

    Enter();
    // Now there is a shell to be found, so the task leads to it and the explanation is no longer
    // offered.
    ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition("340", {}));
    Frames(60);
    task = ask(true);
    ASSERT_TRUE(task);
    task->Get<BaseDialog>()->CloseAction();
    Frames(40);
    // The third way to the same task is by the sign of the street and the button on its page.
    Press("ui/street");
    Frames(40);
    Press("FairytownPop/view/street/go");
    Frames(60);
    task = Scene::Find("taskdialog");
    ASSERT_TRUE(task) << "the street leads to it, too";
    EXPECT_FALSE(task->Find("view/shuoming")->Active());
    TakePicture("town_task");
    Press("taskdialog/view/xunzhao");
    Frames(90);
    EXPECT_TRUE(Scene::Find<ZooJumpPanel>()) << "it lies on another map";
}

TEST_F(TownTest, WhatSomebodyTravelsHomeForIsShownThere) {
    // All stories count as told, so that none opens over what is tested here.
    for (const auto& line : StoryRows::listStory())
        player().storyList.push_back(line->id);
    Street(1).mapisopen = true;
    TaskModel::Instance().CreateTaskInfo(18201);
    ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition("340", {}));
    constexpr int kDaysGift = 50;
    // Begins the search in the town: the button of the task opens the travel page, with the guide
    // pointing at the card for home.
    auto askInTown = [] {
        Visit();
        DialogManager::Open<TaskDialog>("taskdialog")->UpdateTaskInfo(18201);
        Frames(60);
        Press("taskdialog/view/xunzhao");
        Frames(90);
        const auto lead = Scene::Find("ZooJumpPanel/zooMask");
        ASSERT_TRUE(lead);
        EXPECT_TRUE(lead->Get<GuideBase>()->PointsAt(*GoHome()));
    };
    // Changes the map directly. Unless isGreeted is set, the day's gift is taken out of the queue,
    // so that it doesn't cover the land.
    auto travel = [](const std::string& scene, bool isGreeted = false) {
        CommondInfo::NameScene = scene;
        Scene::Load(scene);
        Frames(20);
        if (!isGreeted)
            PopupQueue::DropFromList(kDaysGift);
    };
    // Lets that much time pass, at 60 frames a second, and tells whether the arrow stands at the
    // shell. Calls one after another add up.
    auto isShownAfter = [](float seconds) {
        Frames(int(seconds * 60));
        return bool(ItemCreateManager::Instance()->GetItemByItemId("340")->Find("jianTou"));
    };
    askInTown();
    travel("MainScene");
    // After one second nothing is shown yet, after three the arrow is there.
    EXPECT_FALSE(isShownAfter(1)) << "they look about first";
    EXPECT_TRUE(isShownAfter(2));
    TakePicture("town_sought");

    const Vec2 kSea{740, 120};
    // Each case begins something on arrival and ends it later. waits tells whether the arrow holds
    // back meanwhile: it does for an open page and a moving finger, but not for one that rests.
    struct { const char* what; std::function<void()> begins, ends; bool waits; } const kCases[] = {
        {"a page", [] { DialogManager::Open("WuxianTili"); }, [] { Scene::Find("WuxianTili")->Destroy(); }, true},
        {"a hand that moves the land", [&] { Input::Press(0, kSea); Frames(2); Input::Move(0, kSea + Vec2(60, 0)); }, [] { Input::Release(0); }, true},
        {"a thumb that holds the phone", [&] { Input::Press(0, kSea); }, [] { Input::Release(0); }, false}};
    for (const auto& c : kCases) {
        askInTown();
        travel("MainScene");
        c.begins();
        EXPECT_EQ(isShownAfter(3), !c.waits) << c.what;
        c.ends();
        // Where it has waited, it must come within two and a half seconds of the end, so the wish
        // isn't forgotten.
        EXPECT_TRUE(!c.waits || isShownAfter(2.5f)) << c.what;
    }

    askInTown();
    Tap(GoHome()->Position());
    travel("MainScene", true);
    // Looks every half second, for ten seconds at most, until the gift covers the map. Up to then
    // the arrow has to stay away.
    for (int i = 0; i < 20 && !PopupQueue::MapCovered(); ++i)
        ASSERT_FALSE(isShownAfter(0.5f)) << "the day's gift would bury it";
    ASSERT_TRUE(PopupQueue::MapCovered());
    // With the dialogs gone the land can be seen, and the arrow that was put off comes after all.
    for (auto* dialog : Scene::FindAll<BaseDialog>())
        dialog->Owner().Destroy();
    EXPECT_TRUE(isShownAfter(3));

    askInTown();
    // Closing the travel page gives up the search, even when the player goes home a little later.
    Scene::Find<ZooJumpPanel>()->CloseAction();
    Frames(60);
    travel("MainScene");
    EXPECT_FALSE(isShownAfter(3)) << "who has closed the travel page has something else in mind";
    askInTown();
    // A stop on another map ends it as well, though the second journey does lead home.
    travel("ZoomScene");
    travel("MainScene");
    EXPECT_FALSE(isShownAfter(3)) << "and so has who goes to a third map";
}

TEST_F(TownTest, ItsNamesAndRemarksCanBeReadInEveryLanguage) {
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId)
        Town().fairytownData->AddFairytownAreaInfo(areaId)->mapisopen = true;
    for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
        SCOPED_TRACE(language);
        Speak(language);
        // "dy" gets the narrow window, where long words have the least room; the others share the
        // usual width.
        Window::Resize(language[0] == 'd' ? 1000 : 1334, 750);
        Visit();
        for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId) {
            auto street = Scene::Find("town/area" + ToText(areaId));
            // Goes from street to street, so that the sign at the top has to show each name once
            // in this language.
            View::Main()->Owner().SetPosition(street->Position() + Vec3(0, 0, -10));
            Frames(16);
            LooksRight(*Scene::Find("Canvas/ui"));
            auto remark = street->Find("role/wcanvas/qipao/text")->Get<Label>();
            // The remarks are a list of text numbers set apart by semicolons. Each is put into the
            // bubble by hand, for by itself it would show only some of them.
            for (const std::string& text : Split(SeasonRows::GetZuruvTownLanguage(areaId)->randomstr, ';')) {
                remark->SetText(Texts::Of(ToInt(text)));
                EXPECT_TRUE(IsReadable(*remark)) << remark->GetText();
            }
        }
    }
    // Puts the language back, since it would stay for the tests that come after.
    Speak("en");
}

TEST_F(TownTest, EveryStreetHasWhatItsTableTells) {
    Visit();
    std::set<std::string> grounds;
    for (int areaId = 1; areaId <= FairytownDataCtl::kAreas; ++areaId) {
        SCOPED_TRACE(areaId);
        auto area = Scene::Find("town")->Find("area" + ToText(areaId));
        ASSERT_TRUE(area);
        // insert fails for a ground that another street has already, so no two streets may share
        // one.
        EXPECT_TRUE(grounds.insert(area->Get<FairytownPartItem>()->ground).second) << "looks like another";
        // Only the first two streets have a statue.
        EXPECT_EQ(bool(area->Find("statue")), areaId < 3);
        EXPECT_TRUE(area->Find("done") && area->Find("role"));
        // A house that stands in the table but not in the scene could be sent home and then never
        // be built.
        for (const auto& house : SeasonRows::GetZuruvTownConfig(areaId)) {
            EXPECT_TRUE(area->Find("part" + ToText(house->partid) + "/unopen/build")) << house->partid;
            EXPECT_TRUE(Pictures::Find("fairytown/" + ToText(house->needid))) << house->needid;
        }
    }
}

// The land is dark meanwhile, and stays where it is.
TEST_F(TownTest, TheFountainStandsOutWhileTheInvitationIsTold) {
    // The fountain lies on the second land, which has to be opened before it is on the board.
    Scene::Find<GridManager>()->OpenMapByType(2);
    Frames(120);
    Object* fountain = ItemCreateManager::Instance()->GetItemByItemId("390");
    ASSERT_TRUE(fountain);
    Ref<Sprite> look = fountain->Get<Sprite>();
    // The invitation counts as told since SetUp, so it is taken back before it is asked for again.
    std::erase(player().storyList, 10001);
    PopupQueue::AskFor({MainUI::kStory, 10001});
    auto veil = Scene::Root().Find("mapveil");
    // Stops at the first frame in which the veil is active, as its beginning is what has to be
    // faint.
    for (int i = 0; i < 90 && !veil->Active(); ++i)
        Frames(1);
    EXPECT_LT(veil->Alpha(), 0.5f) << "it gets dark softly";
    Frames(60);
    auto story = Scene::Find("StroyDialogNew");
    ASSERT_TRUE(story);
    // The fountain is lifted to another layer, above the veil, while the islands must remain below
    // it.
    EXPECT_EQ(look->GetLayer(), Layer::feiji);
    EXPECT_TRUE(veil->Active());
    EXPECT_EQ(veil->Alpha(), 1);
    ASSERT_FALSE(Scene::FindAll<FuFeiDaoYu>().empty());
    for (auto* island : Scene::FindAll<FuFeiDaoYu>())
        EXPECT_TRUE(DrawOrder::Above(*veil->GetDown<Image>(), *island->Owner().GetDown<Figure>())) << island->mapType;
    EXPECT_TRUE(GameCameraCtl::lessonRuns());
    TakePicture("towninvitation");
    // Destroyed instead of read to its end: even then the fountain has to go back to its layer,
    // the veil has to fade and the land must be free to move again.
    story->Destroy();
    Frames(2);
    EXPECT_EQ(look->GetLayer(), Layer::Default);
    Frames(15);
    EXPECT_FALSE(veil->Active());
    EXPECT_FALSE(GameCameraCtl::lessonRuns());
}
