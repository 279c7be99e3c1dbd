/*
 * Presses the numbered rows of the test panel during a visit to the valley and compares the saved
 * data, the blanket and the boxes before and after. The panel has to exist before Enter, and
 * starting values are noted before the first press, since the checks are about differences.
 */
#include "tests/game/maps/valley/ValleyVisit.h"
#include "tests/game/ui/TestPanel.h"

TEST_F(ValleyVisit, TestersHavePointsStaminaAndFinds) {
    TestPanel panel;
    Enter();
    int score = Ctl().openData->score, sprint = Ctl().openData->explorSprintData->completetili, stamina = Ctl().openData->tili;
    TestPanel::Press(51, "1");
    TestPanel::Press(52, "1");
    TestPanel::Press(53, "30");
    // Reading the slot again shows that the rows stored their gains and didn't just change them in
    // memory.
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

TEST_F(ValleyVisit, TestersTakeWhatABoxSells) {
    TestPanel panel;
    Enter();
    const auto& first = *Box("special", 1)->Box();
    Model().OpenArea(first.arenaid);
    int gems = GameData::Instance().playInfo->zuanShi;
    TestPanel::Press(54);
    Frames(2);
    Object* tips = nullptr;
    for (const auto& box : Scene::FindAll<ExplorBoxItem>())
        if (auto shown = box->Owner().Find("collecttips"))
            tips = shown;
    ASSERT_TRUE(tips);
    Rec<ExplorBoxPlace> box = tips->Parent()->Get<ExplorBoxItem>()->Box();
    EXPECT_FALSE(Model().BoxIsOpen(*box));
    tips->At<Button>("view").Click();
    Frames(2);
    EXPECT_TRUE(Model().BoxIsOpen(*box));
    // The box is opened through its tips, and the gems must be the same as before.
    EXPECT_EQ(GameData::Instance().playInfo->zuanShi, gems);

    Forget();  // the expedition is settled, and a dialog still covers the valley
    for (int row : {51, 52, 53, 54})
        TestPanel::Press(row, "5");
    EXPECT_FALSE(Ctl().HasRun());
}
