/*
 * Drives whole stretches of an island visit the way a player would: by taps, dialogs and sent
 * clicks. Most tests put an island in place with Visit, set fields of its state by hand, and land,
 * so that what follows from that state can be checked on the board, in the task list and in the
 * dialogs. The island's state is read through data, which the scene's controllers change too.
 * Dialogs left open are closed before the next step, and each step is given some frames, because
 * stories, clouds and panels take time to come and go.
 */
#include "IslandPlayer.h"
#include "engine/core/Scene.h"
#include "engine/draw/Window.h"
#include "engine/widgets/ScrollView.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandDmapCtl.h"
#include "game/maps/island/LandPlotPanel.h"
#include "game/maps/island/LandStories.h"
#include "game/story/Stories.h"
#include "tests/game/play/Readable.h"

// On the clock keeper's island the stories are played on a stage, act by act, and one reads only what is said.
TEST_F(IslandPlayer, WatchesTheClockGoAgain) {
    Visit({728, LandActivityInfo::Wide});
    // Act 1 isn't asked for anywhere below, since Follow is called only from act 2 on. It has to
    // come from landing with this at 0.
    Info().firstEnter = 0;
    Land();
    // Taps through one act. It stops at the task box or after 8 taps, checks that the stage itself
    // is hidden by then, and taps once more to close the dialog.
    auto read = [](Object* story) {
        for (int tap = 0; tap < 8 && !story->Find("taskbox")->Active() && story->Active(); ++tap) {
            story->Send("OnClickStep");
            Frames(40);
            if (!Scene::Find(story->Name()))
                return;
        }
        EXPECT_FALSE(story->Find("InScene728")->Active()) << "the tasks lie before the island";
        story->Send("OnClickStep");
        Frames(60);
    };
    // Each act is read in another language and window width, so three acts cover three layouts:
    // act 1 takes "yy" at 1334, act 2 "dy" at 1000, act 3 "ry" at 1624, all 750 high.
    constexpr struct { const char* language; int width; } kReaders[] = {{"yy", 1334}, {"dy", 1000}, {"ry", 1624}};
    for (int act = 1; act <= 3; ++act) {
        Speak(kReaders[act - 1].language);
        Window::Resize(kReaders[act - 1].width, 750);
        Frames(1);
        // A dialog left from before would lie over the act. Closing takes a while, so each one
        // gets its frames before the next search.
        while (auto other = Scene::Find<BaseDialog>()) {
            other->CloseAction();
            Frames(60);
        }
        // Act 2 asks for story 99102 with 52, act 3 for 99103 with 53.
        if (act > 1)
            LandStories::Follow(99100 + act, 50 + act);
        Frames(60);
        // Two pictures, 60 frames apart, show whether the stage moves between them.
        TakePicture("act" + ToText(act) + "a");
        Frames(60);
        TakePicture("act" + ToText(act) + "b");
        auto story = Scene::Find("StroyDialogNoRole");
        ASSERT_NE(story, nullptr) << act;
        EXPECT_TRUE(story->Find("InScene728")->Active());
        LooksRight(*story);
        read(story);
        EXPECT_EQ(Scene::Find("StroyDialogNoRole"), nullptr) << act;
    }
    // Story 99104 comes after the three acts and opens the ordinary dialog, not the stage.
    LandStories::Follow(99104, 55);
    Frames(30);
    EXPECT_NE(Scene::Find("StroyDialogNew"), nullptr) << "the others are told as everywhere";
}

// On one island each new part holds a piece of the statue: the first tap brings it near, the next one builds it in.
TEST_F(IslandPlayer, TakesUpThePieceOfANewPart) {
    Visit({407, LandActivityInfo::Stars});
    data.Island()->completeplots = {1};
    // Without this record no story is taken up again on landing, and nothing stands between the
    // player and the new part.
    Store::Delete(Stories::BeingTold(IsolaDataCtl::SceneOf(*data.Island())));
    Land();
    while (auto other = Scene::Find<BaseDialog>()) {
        other->CloseAction();
        Frames(60);
    }
    // Kept so that the end can ask for exactly one piece more, whatever the island began with.
    int pieces = data.Island()->headPieceNum;
    Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(2);
    Frames(120);
    // The Ref turns false once the panel is gone, which is what the check after the second tap
    // relies on.
    Ref<LandPlotPanel> panel = Scene::Find<LandPlotPanel>();
    ASSERT_TRUE(panel);
    TakePicture("plot1");
    EXPECT_FALSE(panel->Owner().Find("view")->Active());
    // The same call does two things: the first time it shows the view and takes plot_2 out of
    // itemParent, the second time it closes the panel, and the piece is counted by then.
    panel->ClickClose();
    Frames(90);
    TakePicture("plot2");
    EXPECT_TRUE(panel->Owner().Find("view")->Active());
    EXPECT_EQ(Scene::Find("itemParent/plot_2"), nullptr);
    panel->ClickClose();
    Frames(60);
    EXPECT_FALSE(panel);
    EXPECT_EQ(data.Island()->headPieceNum, pieces + 1);
}

// The first piece comes with a story, whenever the game was closed before that was read to its end.
TEST_F(IslandPlayer, GetsTheFirstPieceHoweverTheyLeft) {
    Visit({407, LandActivityInfo::Stars});
    // In the first pass the record of the story being told is erased before the game comes back,
    // in the second it stays. Either way the story has to be there again, with no piece given yet.
    for (bool whileItIsTold : {false, true}) {
        SCOPED_TRACE(whileItIsTold);
        if (!whileItIsTold)
            Store::Delete(Stories::BeingTold(IsolaDataCtl::SceneOf(*data.Island())));
        Return();
        Frames(60);
        ASSERT_NE(Scene::Find("StroyDialogNew"), nullptr);
        EXPECT_EQ(data.Island()->headPieceNum, 0);
    }
    // Each step may be the last, so the dialog is looked up anew until there is none. Only then is
    // the piece counted.
    while (auto story = Scene::Find("StroyDialogNew")) {
        story->Send("OnClickStep");
        Frames(40);
    }
    EXPECT_EQ(data.Island()->headPieceNum, 1);
    // One more return makes sure that neither the story nor its piece comes a second time.
    Return();
    Frames(60);
    EXPECT_EQ(Scene::Find("StroyDialogNew"), nullptr);
    EXPECT_EQ(data.Island()->headPieceNum, 1);
}

// Each theme has words of its own for everything that is said on all islands; those of a statue are of four kinds.
TEST_F(IslandPlayer, HearsSomethingElseOnEachIsland) {
    // Equal texts fall together in the set while told goes on counting. Two islands with 4 stories
    // each and two with 3 make 14, so a single repeated text would leave 13 in the set.
    std::set<std::string> heard;
    size_t told = 0;
    for (Run run : {Run{506, LandActivityInfo::Costumes}, {702, LandActivityInfo::Wide}, {401, LandActivityInfo::Stars}, {402, LandActivityInfo::Stars}}) {
        Visit(run);
        const bool hasStatue = run.kind == LandActivityInfo::Stars;
        // Islands with a statue are asked for three stories, the others for four different ones,
        // so the lists can't be shared.
        for (int story : hasStatue ? std::vector{99111, 99114, 99118} : std::vector{99120, 99101, 99105, 99106}) {
            SCOPED_TRACE(ToText(run.island) + " " + ToText(story));
            while (auto other = Scene::Find<BaseDialog>()) {
                other->CloseAction();
                Frames(60);
            }
            LandStories::OpenStoryDlg(story);
            Frames(30);
            ASSERT_TRUE(Scene::Find("StroyDialogNew"));
            // Only the words on the first page are compared; the rest is tapped away so that the
            // next story finds no open dialog.
            heard.insert(Scene::Find("StroyDialogNew/desc/text")->Get<Label>()->GetText());
            ++told;
            while (auto open = Scene::Find("StroyDialogNew")) {
                open->Send("OnClickStep");
                Frames(40);
            }
        }
    }
    EXPECT_EQ(heard.size(), told);
    // The four islands above are samples. This goes through the whole table, so a new row without
    // talks is noticed.
    for (const auto& island : IsolaExcelData::landConfigList.Rows())
        EXPECT_GT(IsolaMapData::LookOf(island->activityId).talks, 0) << island->activityId;
}

// Where the tasks send for something that lies under clouds, and for what is mended with it.
TEST_F(IslandPlayer, FindsTheBucketAndMendsTheWell) {
    Visit({704, LandActivityInfo::Wide});
    IslandTasks::UpdateMainTaskInfo(53);
    // Looks the task up by its number each time, because the list changes as tasks are done and
    // new ones come.
    auto task = [this](int id) { return First(data.Island()->mainTaskIds, [=](const auto& state) { return state->taskId == id; }); };
    ASSERT_TRUE(task(64));
    EXPECT_FALSE(task(64)->Done());
    // Opening parts 4 and 6 is what completes task 64. Telling the game that 64 is done then
    // brings task 65, the mending.
    for (int part : {4, 6})
        Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(part);
    Frames(60);
    EXPECT_TRUE(task(64)->Done());
    IslandTasks::UpdateMainTaskInfo(64);
    const std::string well = "704066", bucket = "704074";
    Board().GetItemByItemId(well)->Get<BaseItem>()->Tile()->limit = false;
    // One click on the bucket has to do three things: mend the well, complete task 65 and use the
    // bucket up.
    Board().GetItemByItemId(bucket)->Send("ClickAddBtnEvent");
    Frames(90);
    EXPECT_TRUE(data.Island()->FixItemIsFixed(well));
    EXPECT_TRUE(task(65)->Done());
    EXPECT_FALSE(Board().GetItemByItemId(bucket));
}

// An update has brought the bucket and the well during a visit on which all else was done. Land that was open had neither.
TEST_F(IslandPlayer, GetsTheGiftOfAVisitThatIsOlderThanItsLastTasks) {
    // Tasks already done in the old visit. With land still closed the two new ones are added, 13 +
    // 2 = 15; with all land open it stays at 13 and the visit counts as complete.
    constexpr int kBefore = 13;
    const std::vector<std::string> added{"704066", "704074"};
    for (bool isAllOpen : {false, true}) {
        Visit({704, LandActivityInfo::Wide});
        // Parts 2 to 8 are opened only in the second pass; in the first the condition ends the
        // loop at once.
        for (int part = 2; isAllOpen && part <= 8; ++part)
            Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(part);
        // Takes both things off the cells and out of the list of opened items, so that the state
        // looks as it did before they existed.
        for (const auto& [key, cell] : Cells())
            if (Holds(added, cell->itemId))
                cell->itemId.clear();
        std::erase_if(Info().mapOpenItemList, [&](int item) { return Holds(added, ToText(item)); });
        data.Island()->mainTaskIds.clear();
        data.Island()->completetasknum = kBefore;
        Land();
        // A reference and not a copy, so the checks after the later landings see what each of them
        // has left in the list.
        const auto& tasks = data.Island()->mainTaskIds;
        EXPECT_EQ(tasks.size(), isAllOpen ? 0u : 1u);
        EXPECT_EQ(IslandTasks::CountAll(), isAllOpen ? kBefore : kBefore + 2);
        EXPECT_EQ(data.Island()->freeCompleteState, isAllOpen);
        Land();
        EXPECT_EQ(tasks.size(), isAllOpen ? 0u : 1u) << "given once";
        if (!isAllOpen)
            continue;
        EXPECT_TRUE(IslandTasks::UpdateMainTaskInfo(64).empty()) << "there is no well to mend";
        // A mending task put in by hand, for a well that isn't on this board. Landing has to take
        // it away, or the visit could never be completed.
        LandMainTaskState well{.taskId = 65, .totalNnum = 1, .taskType = LandMainTaskState::Repair};
        data.Island()->mainTaskIds.push_back(std::make_shared<LandMainTaskState>(well));
        Land();
        EXPECT_TRUE(tasks.empty()) << "it was given before an update";
    }
}

// More than four tasks don't fit into the list. It has to scroll, stay clear of the button below
// it, and still let the last task be tapped.
TEST_F(IslandPlayer, ReachesTheLastOfManyTasks) {
    Visit({704, LandActivityInfo::Wide});
    Frames(240);  // its page waits until the finger has rested
    while (auto other = Scene::Find<BaseDialog>()) {
        other->CloseAction();
        Frames(60);
    }
    for (int done : {51, 52, 53})
        IslandTasks::UpdateMainTaskInfo(done);
    auto list = Scene::Find("landtasknode");
    list->Send("UpdateView");
    Frames(5);
    TakePicture("tasks");
    ScrollView& tasks = list->At<ScrollView>("tasks");
    ASSERT_GT(data.Island()->mainTaskIds.size(), 4u);
    EXPECT_GT(tasks.Range(), 0);
    // The height of a part's edge in view units: side 0 gives the lower edge, side 1 the upper
    // one. The list's lower edge must lie above the button's upper edge.
    auto edge = [](Object* part, float side) { return part->Position().y / View::unit + part->Box().y + side * part->Box().h; };
    EXPECT_GT(edge(list->Find("tasks"), 0), edge(Scene::Find("ui/enterBtn"), 1));
    tasks.SetPosition(0);
    Frames(20);
    TakePicture("lasttask");
    // Children are counted from 0, so with five tasks the last one is child 4.
    Object* last = tasks.Content()->ChildAt(int(data.Island()->mainTaskIds.size()) - 1);
    MapTest::Tap(last->Position());
    Frames(30);
    EXPECT_TRUE(Scene::Find("LandTaskDialog"));
}

// Who has what they wish for goes, and then the second request is heard. Nobody gets past the rocks on the way to the bridge.
TEST_F(IslandPlayer, HelpsTheCookAndWalksAroundRocks) {
    Visit({703, LandActivityInfo::Wide});
    for (int part : {3, 7})
        Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(part);
    Frames(60);
    ASSERT_TRUE(Board().GetItemByItemId("703082"));
    // Two of one thing and one of another are what 703086 wishes for. With them in the bag a click
    // on it makes both 703086 and 703082 disappear.
    data.Island()->AddItemToBagInfo(703032, 2);
    data.Island()->AddItemToBagInfo(703033, 1);
    Board().GetItemByItemId("703086")->Send("ClickTips");
    Frames(10);
    EXPECT_FALSE(Board().GetItemByItemId("703086"));
    EXPECT_FALSE(Board().GetItemByItemId("703082"));

    ASSERT_TRUE(Scene::Find<LandDmapCtl>()->LandFindPaths(*Board().GetItemByItemId("703065")->Get<BaseItem>()));
    Frames(200);
    // The steps of the path are turned into grid cells, so that they can be compared with the
    // cells on which the rocks stand.
    std::set<Cell> way;
    for (const Object* step : Scene::Find("paths")->Children())
        way.insert(Grid::At(step->Position()));
    EXPECT_GT(way.size(), 1u);
    for (const Object* rock : Board().GetItemListByItemId("703075"))
        EXPECT_FALSE(way.contains(Grid::At(rock->Position())));
    // The path ends at something that has to be cleared first, and that thing must carry the
    // arrow.
    Object* obstacle = Board().GetItemByLoacl(Grid::At(Scene::Find("paths")->Children().back()->Position()));
    EXPECT_TRUE(obstacle->Find("jianTou")) << "what has to go may be smaller than its neighbours";
}
