#include "tests/game/maps/valley/ValleyVisit.h"
#include "tests/game/ui/TestPanel.h"

TEST_F(ValleyVisit, TestersHavePointsStaminaAndFinds) {
    TestPanel panel;
    Enter();
    int score = Ctl().openData->score, sprint = Ctl().openData->explorSprintData->completetili, stamina = Ctl().openData->tili;
    TestPanel::Press(51, "1");
    TestPanel::Press(52, "1");
    TestPanel::Press(53, "30");
    Ctl().openData.Read();
    EXPECT_EQ(Ctl().openData->score, score + 1);
    EXPECT_EQ(Ctl().openData->explorSprintData->completetili, sprint + 1);
    EXPECT_EQ(Ctl().openData->tili, stamina + 30);

    size_t free = Blanket().idleList.size();
    ASSERT_GT(free, 0u);
    TestPanel::Press(21, "60");
    EXPECT_EQ(Blanket().idleList.size(), free - 1);
    TestPanel::Press(22, "60");
    Frames(2);
    EXPECT_EQ(Blanket().idleList.size(), free);
}
