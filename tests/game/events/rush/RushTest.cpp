/*
 * Spends stamina through a tree until event 50 starts, and compares what the same four drops grow
 * to before, during and after its 300 seconds. The second test sets the clock back during the
 * event and expects the time left to stay within that length.
 */
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class RushTest : public EventTest {};
}

TEST_F(RushTest, StaminaWithinTheHourLetsTreesGiveMore) {
    Announce(50, 80000);
    TimedEvent& hour = *TimedEvent::Of(50);
    Quiet();
    auto tree = ItemCreateManager::Instance()->CreateItemByPosition("1340", {})->Get<KanFaItem>();
    // Takes a fresh list at each call, since rolled adds to it. Three of 320 give one more (1.5
    // cut to 1), the single 420 gives none (0.5 cut to 0), so 4 become 5.
    auto roll = [&] {
        std::vector<std::string> drops{"320", "320", "320", "420"};
        KanFaItem::rolled(*tree, drops);
        return drops.size();
    };
    EXPECT_EQ(roll(), 4u);
    tree->UserTiLiScore(49);
    EXPECT_EQ(hour.Goal(), std::pair(49, 50));
    EXPECT_EQ(roll(), 4u);
    tree->UserTiLiScore(1);
    EXPECT_EQ(roll(), 5u) << "half as many again of each, in whole pieces";
    Play(1);
    EXPECT_NE(Scene::Find("TimesDropDlg"), nullptr);
    EXPECT_EQ(hour.LeftTime(), 300 - 1);
    Close("TimesDropDlg");
    TakePicture("rush");
    EXPECT_TRUE(tree->Owner().Find("ItemMark"));
    Clock::Shift(300);
    Play(1.1f);
    EXPECT_EQ(roll(), 4u);
    EXPECT_FALSE(hour.IsOpen()) << "the same day has but one";
}

TEST_F(RushTest, PoursNoLongerWhenTheClockHadBeenAhead) {
    Announce(50);
    TimedEvent& hour = *TimedEvent::Of(50);
    ItemCreateManager::Instance()->CreateItemByPosition("1340", {})->Get<KanFaItem>()->UserTiLiScore(50);
    ASSERT_EQ(hour.LeftTime(), 300);
    Clock::Shift(-30 * Clock::kDay);
    Clock::LearnTrueTime(Clock::Now());
    TimedEvent::EachSecond();
    EXPECT_EQ(hour.LeftTime(), 300);
}
