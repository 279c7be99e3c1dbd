/*
 * Presses the test panel's rows inside the zoo and checks levels, coins, the panel for selling and
 * the things on the board. Values are noted before the presses they are compared with.
 */
#include "game/maps/zoo/RoleData.h"
#include "tests/game/maps/zoo/ZooVisit.h"
#include "tests/game/ui/TestPanel.h"

TEST_F(ZooVisit, TestersHaveRowsOfTheZooAlone) {
    TestPanel panel;
    Enter();
    EXPECT_FALSE(Scene::Find("Canvas/test")->Find("Button/list/content/5")) << "dice are thrown on the main map";

    int level = Zoo()._level, green = Zoo()._greenGold, blue = Zoo()._blueGold, yellow = Zoo()._yellowGold;
    TestPanel::Press(32);
    TestPanel::Press(33, "7");
    int experience = Zoo()._experience;
    EXPECT_GE(experience, 7);
    TestPanel::Press(31);
    // The level and the coins are compared after another read, so they must have been saved.
    RoleData::Slot().Read();
    EXPECT_EQ(Zoo()._level, level + 1);
    EXPECT_EQ(Zoo()._greenGold, green + 1000);
    EXPECT_EQ(Zoo()._blueGold, blue + 1000);
    EXPECT_EQ(Zoo()._yellowGold, yellow + 1000);

    Settle();
    int animal = GameModelManager::Instance().ZooZooInfo().begin()->first;
    // The row opens the panel for the id of an animal and ignores the number 1.
    TestPanel::Press(34, "1");
    EXPECT_FALSE(Scene::Find("ZooSellAnimalPanel"));
    TestPanel::Press(34, ToText(animal));
    EXPECT_TRUE(Scene::Find("ZooSellAnimalPanel"));

    size_t things = Things();
    TestPanel::Press(21, ToText(animal));
    EXPECT_EQ(Things(), things + 1);
    TestPanel::Press(22, ToText(animal));
    Frames(2);
    EXPECT_TRUE(Standing(ToText(animal)).empty());
}
