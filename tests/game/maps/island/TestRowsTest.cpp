/*
 * Presses the buttons of the testers' panel and checks stars, levels, items and the arrow that
 * they bring.
 */
#include "tests/game/maps/island/IslandVisit.h"
#include "tests/game/ui/TestPanel.h"

TEST_F(IslandVisit, TestersHaveStarsAndOneItemAfterAnother) {
    TestPanel panel;
    Arrive(1);
    int stars = data.isolaStateInfo->starNum, level = data.isolaStateInfo->starLevel;
    TestPanel::Press(41, "1");
    data.isolaStateInfo.Read();
    EXPECT_EQ(data.isolaStateInfo->starNum, stars + 1);
    TestPanel::Press(41);
    EXPECT_GT(data.isolaStateInfo->starLevel, level);

    std::string first;
    // The condition stores the first item id it meets and holds for that one only.
    Board().Where([&](const MapTileInfo&, const ItemInfo& info) { return first.empty() && !(first = info.itemId).empty(); });
    size_t before = Board().GetItemListById(first).size();
    // Given the number before it, the button creates the next item that exists and writes its
    // number into the field.
    TestPanel::Press(42, ToText(ToInt(first) - 1));
    EXPECT_EQ(Board().GetItemListById(first).size(), before + 1);
    EXPECT_EQ(Scene::Find("Canvas/test")->At<InputField>("Button/InputField").GetText(), first);
    TestPanel::Press(22, first);
    Frames(2);
    EXPECT_TRUE(Board().GetItemListById(first).empty());

    TestPanel::Press(43);
    EXPECT_TRUE(Scene::Find("ui/enterBtn")->Find("buttonArrow"));
    // The arrow goes away by itself.
    Frames(190);
    EXPECT_FALSE(Scene::Find("ui/enterBtn")->Find("buttonArrow"));
}
