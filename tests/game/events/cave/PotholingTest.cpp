/*
 * Checks the cave event, in which the player hands in the items of a wish, gets a present and lets
 * a man down floor by floor. Bring lays the items of the current wish on the board, and HandIn
 * uses them up, adds a point and moves on to the next wish. Enough points raise rewardLevel, and
 * each floor reached gives a reward that can be chosen.
 */
#include "game/calendar/Trade.h"
#include "game/events/cave/PotholingEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class PotholingTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(64);
        Quiet();
    }
    void TearDown() override {
        // The event is a singleton and outlives the test, so its run would otherwise be carried
        // into the next one.
        event.run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    void Bring() const {
        for (const auto& [id, count] : event.Needs())
            for (int i = 0; i < count; ++i)
                Board().CreateItemByPosition(ToText(id), {});
    }
    PotholingEvent& event = PotholingEvent::Instance();
};
}

TEST_F(PotholingTest, EachWishLetsHimDownAndIsPaid) {
    ASSERT_TRUE(event.IsOpen());
    EXPECT_FALSE(event.HandIn());
    for (int given = 1; given <= 3; ++given) {
        // Needs and presents are noted before HandIn, which puts the next wish in their place.
        auto needs = event.Needs();
        auto gifts = event.MayGive();
        Bring();
        auto count = [&] {
            int held = 0;
            for (const std::string& gift : gifts)
                held += Board().GetItemNumById(gift);
            return held;
        };
        int before = count();
        ASSERT_TRUE(event.HandIn());
        for (const auto& need : needs)
            EXPECT_EQ(Trade::Held(need.itemId), 0);
        // One present comes for each wish, whichever of the possible ones it is.
        EXPECT_EQ(count(), before + 1);
        EXPECT_EQ(event.run->curTask->taskId, given + 1);
        Play(3);
    }
    EXPECT_EQ(event.run->rewardLevel, 1);
    EXPECT_EQ(event.run->jifenSum, 0);
}

TEST_F(PotholingTest, EachPresentThatHeShowsMayCome) {
    constexpr int kEnough = 150;
    const Rec<PotholingTaskInfo> wish = event.run->curTask;
    auto missing = event.MayGive();
    for (int given = 0; given < kEnough && !missing.empty(); ++given) {
        // The same wish is put back each time, so that all rounds draw from its presents. One that
        // comes once in twenty draws would be missed 150 times in a row in about one of 2200 runs.
        event.run->curTask = wish;
        Bring();
        ASSERT_TRUE(event.HandIn());
        for (const std::string& gift : event.MayGive())
            for (Object* came : Board().GetItemListByItemId(gift)) {
                std::erase(missing, gift);
                // Taken off the board, so a present counts only for the round in which it came.
                came->Send("DestroyItem");
            }
    }
    // The message is put together only on failure, so front() isn't called on an empty list.
    EXPECT_TRUE(missing.empty()) << missing.front() << " never came";
}

TEST_F(PotholingTest, TheDialogComesOnceForAWishThatCanBeMet) {
    Bring();
    Play(2);
    ASSERT_NE(Scene::Find("PotholingDlg"), nullptr);
    TakePicture("cave");
    Close("PotholingDlg");
    Bring();
    Play(2);
    EXPECT_EQ(Scene::Find("PotholingDlg"), nullptr);
}

TEST_F(PotholingTest, TheFourthFloorShowsTheLast) {
    event.run->rewardLevel = 3;
    // One point short of the goal, so a single wish leads from level 3 past the fourth floor
    // straight to 5. Floors count from 0, which makes 3 and 4 the last two.
    event.run->jifenSum = event.Goal().second - 1;
    event.run->curTask->need = "12711,1";
    Bring();
    ASSERT_TRUE(event.HandIn());
    EXPECT_EQ(event.run->rewardLevel, 5);
    for (int floor : {3, 4})
        EXPECT_EQ(event.StateOf(floor), RewardCell::Ready);
    Bring();
    ASSERT_TRUE(event.HandIn());
    EXPECT_EQ(event.run->jifenSum, 0) << "he can't get any deeper";
}

TEST_F(PotholingTest, AFloorGivesWhatWasChosenAlsoAfterTheEnd) {
    event.run->rewardLevel = 1;
    auto choices = event.Choices(0);
    ASSERT_GE(choices.size(), 3u);
    DialogManager::Open("PotholingDlg", "")->Send("ClickChange", 0);
    Play(1);
    // The second choice is tapped, since the first one could be paid without any choice being
    // heard.
    Tap(Scene::Find("PotholingReward/view/choices")->ChildAt(1)->Position());
    EXPECT_EQ(event.Chosen(0).itemId, choices[1].itemId);
    Ledger before = Owned();
    Clock::Shift(86400);
    Play(3);
    Quiet(true);
    Play(1);
    EXPECT_FALSE(event.HasRun());
    EXPECT_EQ(Owned()[ToText(choices[1].itemId)] - before[ToText(choices[1].itemId)], choices[1].itemNum);
}
