/*
 * Plays short scenes on top of EventTest and checks what they leave behind: the calls a FakeDevice
 * has counted, the player's gems, the rows in Store and the dialogs in the Scene. SetUp hands a
 * new fake to Device after the base class is ready, and TearDown takes it away before the base
 * class ends, so a test counts from zero. Taps and clicks take effect over frames, which is why
 * the tests let some pass before they look.
 */
#include "game/land/ItemCreateManager.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/player/settings/FollowPanel.h"
#include "game/ui/RewardCell.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/FakeDevice.h"
#include "tests/game/ui/TestPanel.h"

namespace {
// What a phone hears of the player's steps
class ReportsTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        // Device takes over the ownership, so the plain pointer is kept before the move. It is
        // good until TearDown hands nullptr to Device::Use.
        auto own = std::make_unique<FakeDevice>();
        device = own.get();
        Device::Use(std::move(own));
    }
    void TearDown() override {
        Device::Use(nullptr);
        EventTest::TearDown();
    }
    static void TapNew(const std::string& itemId) {
        Object* item = ItemCreateManager::Instance()->CreateItemByPosition(itemId, {});
        item->Send("ClickPrefaItem");
        Frames(60);
    }
    FakeDevice* device = nullptr;
};
}

TEST_F(ReportsTest, TheFirstMealAndTheOrbAfterItAreReportedOnce) {
    Store::Delete("buryingPoint");
    TapNew("1900");
    EXPECT_EQ(device->Count("BuryingPoint 20308"), 0) << "no meal yet";
    // Two rounds show the "once": both items are tapped twice after the first meal, and yet both
    // counts must end at 1.
    for (int i = 0; i < 2; ++i) {
        TapNew("2150");
        TapNew("1900");
    }
    EXPECT_EQ(device->Count("BuryingPoint 20307"), 1);
    EXPECT_EQ(device->Count("BuryingPoint 20308"), 1);
}

TEST_F(ReportsTest, TestersHearTheFirstStoryAgain) {
    TestPanel tester;
    Enter();
    for (int i = 0; i < 2; ++i) {
        TestPanel::Press(20);
        Frames(120);
        auto story = Scene::Find("Canvas/StroyDialogNew");
        ASSERT_TRUE(story);
        story->Destroy();
        Frames(60);
    }
}

TEST_F(ReportsTest, AFriendsStoryThatWaitsForThePlayerEndsItsTask) {
    TaskModel::Instance().CreateTaskInfo(1080);
    Store::SetInt("task1080", 2);
    Enter();
    EXPECT_FALSE(TaskModel::Instance().taskStateDic.Has(1080));
    EXPECT_FALSE(Store::Has("task1080"));
}

TEST_F(ReportsTest, NoTreeIsShownToWhomABoulderIsMissing) {
    constexpr int kTwoBoulders = 6010;
    ASSERT_TRUE(TaskModel::RowOf(kTwoBoulders));
    EXPECT_EQ(TaskDialog::GoalOf(*TaskModel::RowOf(kTwoBoulders)), "") << "they lie under the next clouds";
}

TEST_F(ReportsTest, TasksLeadToThePagesWherePlayersMeet) {
    TaskInfo task;
    task.taskType = 27;
    TaskDialog::Lead(task);
    Frames(2);
    ASSERT_TRUE(Scene::Find<FollowPanel>());
    const Ref<FollowPanel> panel = Scene::Find<FollowPanel>();
    EXPECT_EQ(panel->paneltype, FollowType::Discord);
    auto says = [&] { return panel->At<Label>("view/btn/row/text").GetText(); };
    const int gems = player().zuanShi;
    // The first and the third click open the page, the one between them takes the thanks. That
    // makes the two openDc expected below.
    for (const char* word : {"Follow", "Claim", "Follow"}) {
        EXPECT_EQ(says(), word);
        panel->ClickFollow();
        Play(3);
        if (std::string(word) == "Claim")
            Close("NewGetRewardDlg");
        EXPECT_EQ(SideButtons::Of("SetBtn")->Find("redPoint")->Active(), says() == "Claim") << "thanks wait behind it";
    }
    // The reward was taken in the loop already, so taking it again from the cell must leave the
    // gems at 50 more.
    panel->Owner().Find("view/rewards")->ChildAt(0)->Get<RewardCell>()->take();
    EXPECT_EQ(player().zuanShi, gems + 50) << "it is thanked for once";
    EXPECT_EQ(device->Count("openDc"), 2) << "and leads there again";
    Close("Canvas/FollowPanel");
    for (auto [follows, thanked] : {std::pair(false, 1), {true, 2}, {true, 2}}) {  // on the way out, and once
        DialogManager::Call("FollowPanel", int(FollowType::FB));
        Frames(2);
        if (follows)
            Scene::Find<FollowPanel>()->ClickFollow();
        Scene::Find("FollowPanel/view/close")->Get<Button>()->Click();
        Play(2);
        EXPECT_EQ(player().zuanShi, gems + 50 * thanked);
        Close("NewGetRewardDlg");
    }
    task.taskType = 28;
    TaskDialog::Lead(task);
    EXPECT_EQ(device->Count("openTw"), 1);
}
