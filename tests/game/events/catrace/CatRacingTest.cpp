/*
 * Runs the cat race against rivals whose progress is laid down in lists, while the player moves on
 * by spending stamina. SetUp marks the lesson as done, and Finish spends what the current race
 * needs, after which a prize waits until TakePrize or a tap on the reward dialog hands it over and
 * the next race begins. The tests check the order at the finish, that a prize is paid once, and
 * that it survives a restart or the end of the day. Clock::Shift moves rivals and days on without
 * waiting.
 */
#include "game/events/catrace/CatRacingEvent.h"

#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "game/core/ItemIds.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/play/Readable.h"

namespace {
class CatRacingTest : public EventTest {
protected:
    static CatRacingEvent& Race() { return CatRacingEvent::Instance(); }
    void SetUp() override {
        EventTest::SetUp();
        Store::SetInt("catracingguid", 9);
        Announce(CatRacingEvent::kId);
        // The flag lies in the run itself, so it can be set only after the event has been
        // announced.
        Race().run->guid = true;
        Quiet();
    }
    // Goes through the hook instead of the run's own counter, so the event hears of it as it does
    // of stamina spent on the main map.
    static void Spend(int stamina) { Hooks::tiLiSpent(MapKind::Main, stamina); }
    static void Finish() { Spend(Race().run->needTili); }
    // Everybody in the order in which they stand
    static std::vector<int> Order() {
        std::vector<int> order;
        for (const auto& runner : Race().Standings())
            order.push_back(runner.id);
        return order;
    }
};
}

TEST_F(CatRacingTest, EachRaceHasRivalsOfItsOwn) {
    std::set<int> rivals;
    for (const auto& rival : Race().run->playerList)
        rivals.insert(rival->id);
    // A set drops duplicates, so the sizes agree only if no rival comes twice in any of the races.
    EXPECT_EQ(int(rivals.size()), CatRacingEvent::kRivals * CatRacingEvent::Races());
    EXPECT_EQ(Race().run->randomTime.size(), Race().run->playero.size());
    EXPECT_TRUE(std::ranges::is_sorted(Race().run->players));
}

// In the order in which they are seen at the finish, and the player before those who get there at the same time.
TEST_F(CatRacingTest, PlacesStandOnceTheyAreTaken) {
    // The times are minutes from the start, and each list holds one rival's progress at those
    // times. The first is at the finish, 100, after 10 minutes and the second after 20, while the
    // last two never get beyond 2.
    Race().run->randomTime = {0, 10, 20};
    Race().run->playero = {5, 100, 100};
    Race().run->playert = {4, 5, 100};
    Race().run->playerf = Race().run->players = {1, 1, 2};
    EXPECT_EQ(Order(), (std::vector{1, 2, 3, 4, 5}));
    Clock::Shift(10 * 60);
    EXPECT_EQ(Order(), (std::vector{1, 2, 3, 4, 5}));
    Clock::Shift(10 * 60);
    // Nothing asks for the order between the shift and this line, so the player, number 5, and the
    // second rival are first seen at the finish together. The player goes before them, hence 1, 5,
    // 2.
    Spend(1000);
    EXPECT_EQ(Race().run->useTili, Race().run->needTili) << "the rest is of no use";
    EXPECT_EQ(Order(), (std::vector{1, 5, 2, 3, 4}));
    EXPECT_EQ(Race().Place(), 2);
}

TEST_F(CatRacingTest, ABoxIsHandedOverOnceAndTheNextRaceBegins) {
    Race().Open();
    Play(2);
    TapOn("CatRacingDlg/view/course/boxes/1");
    Play(0.5f);
    TakePicture("race");
    TapOn("CatRacingDlg/view/course/boxes/3");
    TapQuicklyOn("CatRacingDlg/view/course/boxes/3");
    Play(0.5f);
    EXPECT_TRUE(Scene::Find("CatRacingDlg/view/prize")->Active()) << "a second tap doesn't put it away";
    TakePicture("race_third");
    // Closed before the finish, so that the dialog found below must have come by itself.
    Close("CatRacingDlg");
    Finish();
    Play(1);
    ASSERT_TRUE(Scene::Find("Canvas/CatRacingDlg"));
    TakePicture("race_home");
    Play(3);
    ASSERT_TRUE(Scene::Find("Canvas/CatRacingReward"));
    TakePicture("race_prize");
    // The rivals have only just set off, so whoever finishes now is first.
    auto prize = Race().PrizeOf(1);
    EXPECT_TRUE(std::ranges::count(prize, ItemIds::kGems, &ItemReawrdInfo::itemId)) << "they are for the winner alone";
    Ledger before = Owned();
    TapOn("CatRacingReward/view/take");
    // A second tap without any time in between; the sums below show that it isn't paid again.
    TapOn("CatRacingReward/view/take");
    Play(2);
    for (const ItemReawrdInfo& reward : prize)
        EXPECT_EQ(Owned()[ToText(reward.itemId)] - before[ToText(reward.itemId)], reward.itemNum) << reward.itemId;
    EXPECT_EQ(Race().run->level, 2);
    ASSERT_TRUE(Scene::Find("Canvas/CatRacingNextLevel"));
    TakePicture("race_next");
}

TEST_F(CatRacingTest, CanBeReadInEveryLanguage) {
    ReadInManyLanguages({"CatRacingDlg", "CatRacingShow", "CatRacingNextLevel"});
}

TEST_F(CatRacingTest, TheLastRaceEndsTheDay) {
    for (int race = 1; race <= CatRacingEvent::Races(); ++race) {
        EXPECT_EQ(Race().run->level, race);
        // The stamina needed is read anew for each race, and the prize has to be taken before the
        // next level counts.
        Finish();
        EXPECT_FALSE(Race().TakePrize().empty());
    }
    EXPECT_FALSE(Race().IsOpen());
    EXPECT_TRUE(Race().TakePrize().empty());
    Quiet();
    // The tick on which a new run could begin is called by hand, so the check after it means
    // something.
    TimedEvent::EachSecond();
    EXPECT_FALSE(Race().IsOpen()) << "it doesn't begin anew on the same day";
}

TEST_F(CatRacingTest, AfterAKillThePrizeIsStillThere) {
    Finish();
    Play(1);
    auto prize = Race().PrizeOf(1);
    Enter();
    PopupQueue::GreetAgain();
    Play(6);
    ASSERT_TRUE(Scene::Find("Canvas/CatRacingReward"));
    Ledger before = Owned();
    // The reward is still on the screen when the day ends, and the tap after it must pay all the
    // same. Only then is the run gone.
    Clock::Shift(2 * 86400);  // and the day ends before it is taken
    Play(2);
    TapOn("CatRacingReward/view/take");
    Quiet();
    EXPECT_FALSE(Race().HasRun());
    for (const ItemReawrdInfo& reward : prize)
        EXPECT_EQ(Owned()[ToText(reward.itemId)] - before[ToText(reward.itemId)], reward.itemNum) << reward.itemId;
}

TEST_F(CatRacingTest, WhoWasGoneBeforeTheyTookIsGivenTheirPrizeAndTheNextRace) {
    // Three rivals have taken the boxes before the player is home, so the player comes fourth.
    Race().run->getReward = {1, 2, 3};
    Finish();
    Play(1);
    Object& box = *Scene::Find("CatRacingDlg/view/course/boxes/3");
    EXPECT_EQ(box.Get<Image>()->GetLook(), Look::Grey) << "a rival has it";
    Play(1.1f);
    EXPECT_EQ(box.Get<Image>()->GetLook(), Look::Normal) << "the fourth has one, too";
    TakePicture("race_fourth");
    Play(2.3f);
    ASSERT_TRUE(Scene::Find("Canvas/CatRacingReward"));
    // Entering anew while the reward is shown must bring it back once, and not again after it has
    // been taken.
    Enter();
    Play(3);
    TapOn("CatRacingReward/view/take");
    Play(2);
    EXPECT_EQ(Race().run->level, 2);
    EXPECT_TRUE(Scene::Find("Canvas/CatRacingNextLevel"));
    EXPECT_FALSE(Scene::Find("Canvas/CatRacingReward"));
}

TEST_F(CatRacingTest, APrizeThatWaitsIsPaidWhenTheDayEnds) {
    Finish();
    auto prize = Race().PrizeOf(1);
    Quiet();
    // Noted before the shift, as the end itself pays here, without a tap on the reward.
    Ledger before = Owned();
    Clock::Shift(2 * 86400);
    Quiet();
    EXPECT_FALSE(Race().HasRun());
    for (const ItemReawrdInfo& reward : prize)
        EXPECT_EQ(Owned()[ToText(reward.itemId)] - before[ToText(reward.itemId)], reward.itemNum) << reward.itemId;
}
