/*
 * Checks the drop rolls by writing small tables as CSV text, setting the player's state through
 * PlayerView::Now() and comparing the drops as text. Apart from the two counted draws, each group
 * has one entry or only zero weights, which makes the outcome fixed. State set through PlayerView
 * stays for the rest of a test, so the order of the expectations matters.
 */
#include "LookupFixture.h"
#include "game/core/DropTypeInfo.h"
#include "game/core/Weighted.h"
#include "game/core/rows/BoxInfo.h"

namespace {
class DropTest : public LookupFixture {
protected:
    // Writes words such as 5x3 in the order the drops iterate, with a space after the last one
    // too, so the expected texts also pin the order.
    static std::string Told(const GameModelManager::Drops& drops) {
        std::string text;
        for (const auto& [id, count] : drops)
            text += id + "x" + std::to_string(count) + " ";
        return text;
    }
    static std::string Told(const std::vector<DropTypeInfo>& lines) {
        std::string text;
        for (const auto& line : lines)
            text += std::to_string(line.itemdId) + "x" + std::to_string(line.dropNum) + " ";
        return text;
    }
};
}

// PickEntry lets the entry of weight 0 win 1 time in 5 although the weights add up to 5, while
// PickPlace gives 1 of 1 + 4, also a fifth. With 5000 draws the standard deviation is about 28, so
// a margin of 120 rarely fails by chance.
TEST_F(DropTest, TheLightestEntryWinsOneChanceMore) {
    int light = 0;
    for (int i = 0; i < 5000; ++i)
        light += Weighted::PickEntry("2,5;1,0") == "1";
    EXPECT_NEAR(light, 1000, 120);
    EXPECT_EQ(Weighted::PickEntry(""), "");
    int first = 0;
    for (int i = 0; i < 5000; ++i)
        first += Weighted::PickPlace({1, 4}) == 0;
    EXPECT_NEAR(first, 1000, 120);
}

TEST_F(DropTest, DropsRollTheirPartsInOrder) {
    List("dropList",
         "dropId,desc,fixedDrop,randomDropNum,randomDrop,roleNum,diaoXiangNum,diaoXiangWeight,roleCaiLiaos,"
         "diaoXiangCaiLiaos,seasondropstr\n"
         "1,,\"5,2;6,1\",\"2,2~1,1\",\"7,1~5,1\",,,,,,\n"
         "2,,,\"1,1\",\"1021,1\",,,,,,\n"
         "3,,,\"1,1\",\"10812,1\",,,,,,\n"
         "4,,,,,\"2,1\",\"1,1\",\"1,1\",\"[\"\"\"\",\"\"9,1\"\"]\",\"[\"\"30,1\"\",\"\"31,1\"\"]\",\n"
         "5502,,\"20112,3\",,,,,,,,\n");
    // The tilde separates groups: the first gives two of item 7, the second one of item 5, which
    // adds to the fixed two and makes 5x3.
    EXPECT_EQ(Told(tables().GetDropItemList(1)), "5x3 6x1 7x2 ");
    EXPECT_EQ(Told(tables().GetDropItemList(2)), "1021x1 ");
    PlayerView::Now().bookState = [](const std::string& id) { return id == "1029" ? 1 : 0; };
    EXPECT_EQ(Told(tables().GetDropItemList(2)), "1031x1 ");
    EXPECT_EQ(Store::Int("qingwaComp"), 1);
    PlayerView::Now().chapter = [] { return 3; };
    EXPECT_EQ(Told(tables().GetDropItemList(3)), "10832x1 ");
    EXPECT_EQ(tables().DropAllItemType(3), std::vector<std::string>{"10832"});
    // Level 1 leads to the second text of roleCaiLiaos, and roleNum 2 makes 9x2 of it.
    PlayerView::Now().roleLevel = [] { return 1; };
    EXPECT_EQ(Told(tables().GetDropItemList(4)), "9x2 30x1 ");
    EXPECT_EQ(tables().DropMaterials(4), (std::vector<std::string>{"9", "30"})) << "who has one friend looks before they fell";
    PlayerView::Now().fairytownDrops = [] { return std::string("a;b;c"); };
    EXPECT_EQ(Told(tables().GetDropItemList(5502)), "bx3 ");
    EXPECT_EQ(Told(tables().GetDropItemList(999)), "");
}

TEST_F(DropTest, SeasonsRollTheCountsOnceMore) {
    List("dropList",
         "dropId,randomDropNum,randomDrop,seasondropstr\n"
         "1,\"2,2\",\"7,1\",\"8,1|9,1\"\n");
    // The bar separates stages. The count of 2 applies to the stage's entries as well as to the
    // common ones.
    EXPECT_EQ(Told(tables().GetDropItemList(1)), "7x2 8x2 ") << "before the season the first stage counts";
    PlayerView::Now().seasonStage = [] { return 2; };
    EXPECT_EQ(Told(tables().GetDropItemList(1)), "7x2 9x2 ");
    PlayerView::Now().seasonStage = [] { return 5; };
    EXPECT_EQ(Told(tables().GetDropItemList(1)), "7x2 9x2 ") << "a stage that the row doesn't know";
}

TEST_F(DropTest, AnItemThatHasDroppedAlreadyOnlyCountsUp) {
    List("dropList",
         "dropId,fixedDrop,randomDropNum,randomDrop\n"
         "1,\"1021,1\",\"1,1\",\"1021,1\"\n"
         "2,,\"1,1\",\"1021,1\"\n");
    // In row 1 the fixed 1021 is already among the drops, so the rolled one just adds 1. In row 2
    // nothing came before it, so the roll gives no item and stores 2 instead.
    PlayerView::Now().bookState = [](const std::string& id) { return id == "1041" ? 2 : 0; };
    EXPECT_EQ(Told(tables().GetDropItemList(1)), "1021x2 ");
    EXPECT_FALSE(Store::Has("qingwaComp"));
    EXPECT_EQ(Told(tables().GetDropItemList(2)), "");
    EXPECT_EQ(Store::Int("qingwaComp"), 2);
}

TEST_F(DropTest, TheZooDropsAnimalsThatLiveThere) {
    ZooList("zooDropList",
            "zooDropId,fixedDrop,randomDropNum,randomDrop,greenDrop,blueDrop\n"
            "1,\"5,1\",\"1,1\",\"6,1\",\"3,3\",\"2,2\"\n");
    ZooList("zooZooList", "itemId,quality,level,type\n100,1,1,1\n101,1,2,1\n200,1,1,2\n300,2,1,3\n");
    EXPECT_EQ(Told(tables().GetZooDropListById(1)), "5x1 6x1 ") << "nobody lives there yet";
    // Type 2 doesn't live there, so 200 stays out. Quality 1 takes its count from greenDrop,
    // giving 100x3, and quality 2 from blueDrop, giving 300x2.
    PlayerView::Now().zooAnimals = [] { return std::vector{1, 3}; };
    EXPECT_EQ(Told(tables().GetZooDropListById(1)), "5x1 6x1 100x3 300x2 ");
    EXPECT_EQ(tables().GetMaxLevelZooInfo(100), tables().ZooZooInfo().Get(101));
    EXPECT_FALSE(tables().GetMaxLevelZooInfo(5));
}

TEST_F(DropTest, StatueBoxesTellWhatTheyHold) {
    List("tuJianList",
         "bigType,type,paixu,itemId\n1,3,6,71\n1,3,1,72\n1,4,5,73\n1,4,4,74\n1,4,99,40\n2,1,6,81\n2,1,2,82\n1,15,6,99\n");
    List("statueAssiseds",
         "statueId,roleId,items\n1,10,\"[\"\"11\"\",\"\"12\"\"]\"\n2,20,\"[\"\"21\"\",\"\"22\"\"]\"\n3,30,[]\n");
    PlayerView::Now().roleLevel = [] { return 2; };
    // Role level 2 reads the type 3 rows and level 3 the type 4 rows. Box 2139 takes the high
    // paixu there, 71 with 6 and later 73 with 5, passing over 40 with 99.
    EXPECT_EQ(Told(tables().GetDropTypeList(2139)), "1940x2 3230x3 2076x1000 71x1 81x4 ");
    EXPECT_EQ(Told(tables().GetDropTypeList(7)), "72x2 82x3 ");
    PlayerView::Now().roleLevel = [] { return 3; };
    EXPECT_EQ(Told(tables().GetDropTypeList(2139)), "1940x2 3230x3 2076x1000 73x1 81x4 ") << "the finest of five";
    PlayerView::Now().roleLevel = [] { return 14; };
    EXPECT_EQ(Told(tables().GetDropTypeList(2139)), "1940x2 3230x3 2076x1000 2446x1 81x4 ") << "all roles are here";
    // Box 2145 takes the second id of a statue's items. Open level 1 reaches two statues, and box
    // 7 still gives a line for both.
    EXPECT_EQ(Told(tables().GetStatueBoxDrop(2145)), "12x7 ");
    PlayerView::Now().statueOpenLevel = [] { return 1; };
    EXPECT_EQ(Told(tables().GetStatueBoxDrop(2145)), "12x7 22x7 ");
    EXPECT_EQ(tables().GetStatueBoxDrop(2145)[1].roleId, 20);
    EXPECT_EQ(Told(tables().GetStatueBoxDrop(7)), "7x0 7x0 ");
}

TEST_F(DropTest, TownBoxesHoldTheGoodsOfThePartThatIsBuilt) {
    std::vector<std::string> written{"20111,4", "20112,2", "20113,1"};
    EXPECT_EQ(tables().ChangeItemList("7", written), written);
    EXPECT_TRUE(tables().ChangeItemList("20001", written).empty()) << "nothing is being built";
    PlayerView::Now().fairytownDrops = [] { return std::string("31;32;33"); };
    EXPECT_EQ(tables().ChangeItemList("20001", written), (std::vector<std::string>{"31,4", "32,2", "33,1"}));
}

TEST_F(DropTest, ChestsGiveOneOfEachGroup) {
    BoxInfo chest;
    chest.list1 = {"1,3"};
    // With both weights at 0 the pick is settled: the first entry wins.
    chest.list3 = {"2,0", "3,0"};
    EXPECT_EQ(chest.GetDropList(), (std::vector<std::string>{"1", "2"}));
}
