/*
 * Watches a mine come, stand and go again in the course of its day. SetUp opens the land it needs,
 * starts the game anew with it and announces the Crystal mine, whose dialog shows within a few
 * seconds. The mine itself lands once that dialog is closed, so most tests begin with these two
 * steps. Afterwards they move the clock, work the mine out or fill the popup queue, and compare
 * the run's starTime and resetOpenTime with what stands on the land.
 */
#include "engine/widgets/Button.h"
#include "game/calendar/EventItems.h"
#include "game/events/mines/MineEvents.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/PointAt.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class MineEventsTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        // The land is entered in the player's data and saved before Enter, because the game is
        // built from what was saved.
        player().openMapTypeList.push_back(8);
        GameData::Instance().playInfo.Save();
        Enter();
        Quiet();  // what is told of the new land
        Announce(MineEvents::Crystal);
    }
    // Run, mine, dialog and button are looked up at each call, since a restart or a harvest
    // replaces them and a kept pointer would be stale.
    static MineEvents::Run Run() { return MineEvents::Instance().GetMineInfoById(MineEvents::Crystal); }
    static Object* Mine() { return Run() ? MineEvents::MineOf(Run()) : nullptr; }
    static Object* Dialog() { return Scene::Find("Canvas/SuperMineDesc").Get(); }
    static Object* Button() { return Scene::Find("Canvas/PrefabmainPanel/serverbtn/mineBtn23").Get(); }
    static void Later(int seconds) {
        Clock::Shift(seconds);
        Play(3);
    }
    // As its last harvest does
    static void WorkItOut() {
        auto run = Run();
        Mine()->Send("DestroyItem");
        run->isComplete = true;
        MineraItem::workedOut(run);
        Play(4);  // the next one is looked at meanwhile
    }
};
}

TEST_F(MineEventsTest, TellsOfItselfAndStandsThereWhenItsDialogIsClosed) {
    Play(3);
    ASSERT_TRUE(Dialog());
    EXPECT_TRUE(Button());
    EXPECT_FALSE(Mine());
    TakePicture("mine");
    bool otherComes = false;
    // The comma sets the flag and then returns nullptr, so this popup only records that its turn
    // has come and opens nothing.
    PopupQueue::OpenDiaogByName("other", 1, [&] { return otherComes = true, nullptr; });
    Dialog()->Send("ClickFindBtn");
    Play(2);
    // The queue is held back while the camera follows the landing. Two seconds after the button it
    // still waits; after four it has gone on.
    EXPECT_FALSE(otherComes) << "it would take the camera with it";
    Play(2);
    EXPECT_TRUE(otherComes);
    ASSERT_TRUE(Mine());
    EXPECT_FALSE(Dialog());
    TakePicture("mine-stands");
    Enter();
    Play(2);
    EXPECT_TRUE(Mine());
    // The restart must find the saved mine again and not put a second one beside it.
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemListByItemType("50").size(), 1);
}

// The line at the bottom tells of what they asked for.
TEST_F(MineEventsTest, WhoAsksForSomethingElseWhileItComesDownIsntCalledBack) {
    Object* other = ItemCreateManager::Instance()->CreateItemByPosition("1720", {});
    Play(3);
    Close("Canvas/SuperMineDesc");
    Play(5);
    ASSERT_TRUE(Mine());
    // In the first round the player asks for another item one second after the unveiling, so the
    // arrow must not come back to the mine. The second round shows that it does come when nobody
    // interferes.
    for (const bool asks : {true, false}) {
        EventItems::Unveil(Mine());
        Play(1);
        if (asks)
            PointAt(*other);
        Play(1);
        EXPECT_EQ(bool(Mine()->Find("jianTou")), !asks);
    }
}

TEST_F(MineEventsTest, OneWhoseDialogWasNeverClosedIsThereAfterTheNextStart) {
    Play(3);
    ASSERT_TRUE(Dialog());
    Enter();
    Quiet();
    EXPECT_TRUE(Mine());
}

TEST_F(MineEventsTest, ItsButtonLeadsToWhatKeepsSomebodyFromWorkingThere) {
    Play(3);
    Close("Canvas/SuperMineDesc");
    Play(3);
    ASSERT_TRUE(Mine());
    const auto isLedThere = [] {
        // The leading colons are needed, because the fixture's own Button function hides the
        // widget's name.
        Button()->Get<::Button>()->Click();
        Play(1);
        Dialog()->Send("ClickFindBtn");
        Play(1);
        const bool leads = bool(Mine()->Find("jianTou"));
        Play(4);
        return leads;
    };
    EXPECT_TRUE(isLedThere());
    for (const auto& worker : player().workers)
        worker->state = 1;
    EXPECT_FALSE(isLedThere()) << "all are busy";
}

TEST_F(MineEventsTest, StaysHalfAnHourAndComesAgainEveryHourOfItsDay) {
    Play(3);
    Close("Canvas/SuperMineDesc");
    Play(3);
    ASSERT_TRUE(Mine());
    int64_t first = Run()->starTime;
    // Each call adds three played seconds. The checks fall about 1803, 3506 and 3609 seconds after
    // this point: past the half hour, just short of the full hour and just beyond it.
    Later(1800);
    EXPECT_FALSE(Mine());
    EXPECT_FALSE(Button());
    Later(1700);
    EXPECT_EQ(Run()->starTime, first);
    Later(100);
    EXPECT_GT(Run()->starTime, first + 3600);
    // The mines of an hour are counted from 1 again, so the new hour doesn't carry on the old
    // count.
    EXPECT_EQ(Run()->resetOpenTime, 1);
    EXPECT_TRUE(Mine());
    EXPECT_FALSE(Dialog()) << "only the first of a day is announced";
    Later(86400);
    EXPECT_FALSE(Mine()) << "tomorrow isn't its day";
}

TEST_F(MineEventsTest, ComesAgainAtOnceForThoseWithStaminaToSpareSomeTimesADay) {
    Play(3);
    Close("Canvas/SuperMineDesc");
    Play(3);
    // The first mine counts as 1, and five more follow as soon as the one before is worked out.
    // When the sixth is done the count stays at 6 and nothing comes until later.
    for (int times = 1; times < 6; ++times) {
        ASSERT_EQ(Run()->resetOpenTime, times);
        WorkItOut();
        ASSERT_TRUE(Mine()) << "after " << times;
    }
    WorkItOut();
    EXPECT_FALSE(Mine());
    EXPECT_EQ(Run()->resetOpenTime, 6);
}

TEST_F(MineEventsTest, WaitsForStaminaForACellAndForItsLand) {
    Play(3);
    Close("Canvas/SuperMineDesc");
    Play(3);
    // With 99 stamina the player has too little to spare for another mine at once.
    player().tiLi = 99;
    WorkItOut();
    EXPECT_FALSE(Mine());

    // Gold meets two obstacles in turn: first its land is closed, then the land is open but has no
    // free cell. In both cases not even a run may begin, or its time would pass unseen.
    std::erase(player().openMapTypeList, 8);
    Announce(MineEvents::Gold);
    Play(3);
    EXPECT_FALSE(MineEvents::Instance().GetMineInfoById(MineEvents::Gold));
    player().openMapTypeList.push_back(8);
    GlobalManager::mainMapCtl().ClearIdleList();
    Play(3);
    EXPECT_FALSE(MineEvents::Instance().GetMineInfoById(MineEvents::Gold));
}

TEST_F(MineEventsTest, WhoWorksThereIsntToldThatItHasOpened) {
    Play(3);
    Close("Canvas/SuperMineDesc");
    Play(4);
    PopupQueue::AskFor({700, MineEvents::Crystal}, Clock::Now() + 600);
    Mine()->Send("ClickPrefaItem");
    Play(2);
    // A tap on the mine takes its news out of the queue. News asked for again while somebody works
    // there must not open the dialog either.
    EXPECT_FALSE(Scene::Find<PopupQueue>()->IsInDlg(700, MineEvents::Crystal)) << "the player has found it";
    Mine()->Send("ClickCaiJi");
    PopupQueue::AskFor({700, MineEvents::Crystal});
    Play(3);
    EXPECT_FALSE(Dialog());
}

// What tells of it may find no turn: then it lands alone.
TEST_F(MineEventsTest, StandsThereWhileItsNewsWaitsAndGoesForGoodWhenItIsDugUp) {
    auto& queue = *Scene::Find<PopupQueue>();
    Close("Canvas/SuperMineDesc");
    Quiet();
    // Two mines are announced at once, without waiting for their dialogs. After the time below
    // both have to stand on the land, though nobody has closed anything.
    for (int other : {MineEvents::Gold, MineEvents::Moon})
        Announce(other, 0);
    Play(8);
    Clock::Shift(120);
    Quiet();
    Play(8);
    for (int other : {MineEvents::Gold, MineEvents::Moon}) {
        SCOPED_TRACE(other);
        auto run = MineEvents::Instance().GetMineInfoById(other);
        ASSERT_TRUE(run);
        EXPECT_TRUE(MineEvents::MineOf(run));
        // Opening the dialog from the button counts as having been told, so the entry in the queue
        // has to go.
        DialogManager::Call("OpenSuperMineDlg", other);
        EXPECT_FALSE(queue.IsInDlg(700, other)) << "its button has told it";
        Close("Canvas/SuperMineDesc");
        MineEvents::MineOf(run)->Send("DestroyItem");
        // LeadTo is what the open dialog would still call. Repeated over several seconds it must
        // not put back a mine that was dug up.
        for (int second = 0; second < 5; ++second) {
            MineEvents::LeadTo(run);
            EXPECT_FALSE(MineEvents::MineOf(run)) << "its dialog was still open when it was dug up";
            Play(1);
        }
        EXPECT_FALSE(MineEvents::IsOpen(run)) << "its button leads nowhere";
    }
    Later(3600);
    EXPECT_TRUE(MineEvents::MineOf(MineEvents::Instance().GetMineInfoById(MineEvents::Gold))) << "the next one comes in its hour";
}
