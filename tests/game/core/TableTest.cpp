/*
 * Writes small design tables for each test and checks what the lookups in tables() make of them:
 * which row wins, what a missing key gives, how rows are ordered and grouped, and which mistakes
 * are reported. Lists are written before the first lookup that needs them, because a table that
 * has been read is kept until it is reset or read again. Where an answer depends on the player,
 * the test puts its own function into PlayerView::Now() and the lookup asks that.
 */
#include "LookupFixture.h"
#include "engine/core/Log.h"
#include "game/core/ProgressRecords.h"
#include "game/core/Texts.h"
#include "game/core/rows/CastleInfo.h"
#include "game/core/rows/FairytownConfig.h"
#include "game/core/rows/HelpInfo.h"
#include "game/core/rows/HourLimiInfo.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/core/rows/StatueInfo.h"
#include "game/core/rows/SunEnergyInfo.h"
#include "game/core/rows/ZooHandbook.h"

using TableTest = LookupFixture;

// Joins the ids so that content and order are compared in one go. Each id is followed by a space,
// also the last.
static std::string Ids(const std::vector<Rec<TuJianInfo>>& pages) {
    std::string text;
    for (const auto& page : pages)
        text += page->itemId + " ";
    return text;
}

TEST_F(TableTest, MistakesInTablesAreToldOnce) {
    // Warnings are counted from here, so what was reported earlier doesn't matter. The second
    // lookup of the missing list must add none.
    int warnings = WarningCount();
    EXPECT_TRUE(tables().listTuJian().empty());
    EXPECT_TRUE(tables().listTuJian().empty());
    EXPECT_EQ(WarningCount(), warnings + 1) << "a missing list";
    List("itemList", "itemId,pic\n7,first\n7,second\n");
    EXPECT_EQ(tables().GetPicByItemId("7"), "first");
    EXPECT_EQ(tables().GetPicByItemId("8"), "8");
    EXPECT_EQ(WarningCount(), warnings + 2) << "a key that stands there twice";
    Write("texts/a.csv", "id,yingwen\n1,one\n");
    Write("texts/b.csv", "id,yingwen\n1,again\n2,two\n");
    EXPECT_EQ(tables().GetLanguageInfoById(1)->yingwen, "one");
    EXPECT_EQ(tables().GetLanguageInfoById(2)->yingwen, "two");
    EXPECT_EQ(WarningCount(), warnings + 3) << "a text that two files have";
}

TEST_F(TableTest, TextsFollowThePlayersLanguage) {
    Write("texts/a.csv", "id,yingwen,deyu\n1,one,eins\n");
    Write("texts/b.csv", "id,yingwen,deyu\n1,again,nochmal\n2,two,zwei\n");
    std::string language = "en";
    PlayerView::Now().language = [&] { return language; };
    // Text 1 stands in both files and the first file wins. Text 3 stands in neither and comes back
    // as "1" in both languages.
    EXPECT_EQ(Texts::Of(1) + Texts::Of(2) + Texts::Of(3), "onetwo1");
    language = "dy";
    EXPECT_EQ(Texts::Of(1) + Texts::Of(2) + Texts::Of(3), "einszwei1");
    // A language without a column falls back to yingwen.
    language = "nobody's";
    EXPECT_EQ(Texts::Of(2), "two");
}

TEST_F(TableTest, EachFeatureMayHaveAFileOfAList) {
    std::filesystem::create_directories(ContentFolder() + "/tables/ItemExcel/itemList");
    List("itemList", "itemId,pic\n7,first\n");
    // The columns are swapped on purpose: cells are matched by the names in the header, not by
    // their position. Row 7 is a duplicate, and the one in itemList.csv wins.
    List("itemList/zoo", "pic,itemId\ncow,9\nsecond,7\n");
    List("itemList/farm", "itemId,pic,kind\n8,hen,3\n");
    testing::internal::CaptureStderr();
    std::string ids;
    for (const auto& [id, item] : tables().itemDic())
        ids += id + item->pic + " ";
    std::string told = testing::internal::GetCapturedStderr();
    EXPECT_EQ(ids, "7first 8hen 9cow ");
    EXPECT_NE(told.find("itemList/farm.csv:1: ItemInfo has no field kind"), std::string::npos) << told;
    EXPECT_NE(told.find("itemList/zoo.csv:3: 7 stands in "), std::string::npos) << told;
    EXPECT_NE(told.find("ItemExcel/itemList.csv:2 already"), std::string::npos) << told;
}

TEST_F(TableTest, ProductsAreReadAgainAndTheOtherTablesKept) {
    Write("tables/qx_recharge_product.json", R"([{"drivers": "ios", "product_id": "4.99", "name": "a"},
                                                 {"drivers": "android", "product_id": "4.99", "name": "b"}])");
    List("itemList", "itemId,pic\n7,first\n");
    EXPECT_EQ(tables().GetProduct("android", "4.99")->name, "b");
    EXPECT_FALSE(tables().GetProduct("android", "5.99"));
    Rec<ItemInfo> item = tables().GetItemInfoById("7");
    Write("tables/qx_recharge_product.json", "[]");
    // Only the products are read anew. The same item pointer afterwards shows that the item table
    // was not rebuilt, so records handed out earlier stay the current ones.
    tables().InitExcleRead();
    EXPECT_FALSE(tables().GetProduct("android", "4.99"));
    EXPECT_EQ(tables().GetItemInfoById("7"), item);
}

TEST_F(TableTest, BuildTimesEarnTheStarsOfTheStepBelow) {
    List("buildActStarList", "time,starNum\n60,1\n600,2\n3600,3\n28800,4\n");
    // The highest step not above the time counts: 1000 lies between 600 and 3600 and earns 2,
    // 28799 still earns 3. Below the first step the first row holds, and 40000, beyond the last,
    // gives 1080, which no row contains.
    for (auto [time, stars] : {std::pair(60, 1), {30, 1}, {1000, 2}, {28799, 3}, {28800, 4}, {40000, 1080}})
        EXPECT_EQ(tables().GetBuildActStarByTime(time), stars) << time;
    List("buildActStarList", "time,starNum\n60,1\n3600,3\n");
    // The four-row list has been read already, so it has to be dropped before the shorter one
    // counts. Beyond the last of only two rows the answer is 0.
    GameModelManager::Reset();
    EXPECT_EQ(tables().GetBuildActStarByTime(5000), 0);
}

TEST_F(TableTest, ProducersAreFoundByStar) {
    List("statueList", "statueType,star,itemId\n1,4,a\n1,5,b\n2,5,c\n");
    // A star above those listed gets the highest row of its type, here 5 for 9. One below the
    // lowest gets null.
    EXPECT_EQ(tables().GetStatueInfoByStar(1, 9)->itemId, "b");
    EXPECT_FALSE(tables().GetStatueInfoByStar(1, 3));
    List("castleList", "itemId,starLevel,tili\n5,1,10\n5,1,20\n");
    EXPECT_EQ(tables().GetCastleInfoByItemId("5", 1)->tili, 20) << "the last row counts";
    // Unlike the statues, a castle that isn't listed comes back as an empty record, not as null.
    ASSERT_TRUE(tables().GetCastleInfoByItemId("5", 2));
    EXPECT_EQ(tables().GetCastleInfoByItemId("5", 2)->itemId, "");
    List("sunEnergyList", "num,weight1\n1,10\n2,20\n");
    // Steps count from zero, so 1 means the second row.
    PlayerView::Now().sunEnergyStep = [] { return 1; };
    EXPECT_EQ(tables().GetSunEnergyActTili()->weight1, 20);
    PlayerView::Now().sunEnergyStep = [] { return 9; };
    EXPECT_EQ(tables().GetSunEnergyActTili()->weight1, 20) << "there are no more steps";
    List("hourLimiinfos", "itemId,rewardstr,srewardstr\n8,1;2,5;6\n9,1;2,\n");
    PlayerView::Now().seasonStage = [] { return 1; };
    // At stage 1 the season's part gives its second entry, "6", and that stands before the common
    // rewards. Row 9 has no season's part and gives the common ones alone.
    EXPECT_EQ(tables().GetHourLimiInfo(8)->GetRewardList(), (std::vector<std::string>{"6", "1", "2"}));
    EXPECT_EQ(tables().GetHourLimiInfo(9)->GetRewardList(), (std::vector<std::string>{"1", "2"}));
}

TEST_F(TableTest, OrdersAreHandedOutAsCopies) {
    List("orderInfoList", "orderId,iconId,level\n1,2150,1\n2,2160,5\n");
    auto orders = tables().GetOrderListByLevel(4);
    ASSERT_EQ(orders.size(), 1u);
    // Changing the order that was handed out must not reach the table, or one player's remaining
    // time would show up in each later lookup.
    orders[0]->leftTime = 60;
    EXPECT_EQ(tables().GetOrderInfoByItemId("2150")->leftTime, 0);
}

TEST_F(TableTest, CloudsAndPlotsOpenInTheirOrder) {
    List("seasonUnLockList", "index,positionStr\n3,c\n1,a\n2,b\n");
    List("zsDikuaiList", "index,post\n2,b\n1,a\n");
    PlayerView::Now().cellOpen = [](const std::string& cell) { return cell == "a"; };
    // By index the order is a, b, c. With a open, b is next, although c stands first in the file.
    EXPECT_EQ(tables().GetCurOpenSeason()->positionStr, "b");
    EXPECT_EQ(tables().GetCurOpenZsDikuai()->post, "b");
    EXPECT_EQ(tables().zsDikuaiList()[0]->index, 1) << "the list itself is in order from now on";
    PlayerView::Now().cellOpen = [](const std::string&) { return true; };
    EXPECT_FALSE(tables().GetCurOpenSeason());
    List("mapUnLockList", "mapType\n1\n2\n25\n99\n");
    EXPECT_FALSE(tables().AllMapIsOpen());
    // Types 25 and 99 are still closed here and don't hold the answer back. The order of the open
    // types plays no part.
    PlayerView::Now().openMapTypes = [] { return std::vector{2, 1}; };
    EXPECT_TRUE(tables().AllMapIsOpen()) << "areas that are sold don't count";
}

TEST_F(TableTest, APriceThatCannotBeReadIsNone) {
    List("mapUnLockList", "mapType,needMagic\n1,0\n2,4.500\n");
    // The price must not be cut to 4 or fall to 0, since 0 is a valid price. A negative number
    // marks it as unreadable.
    EXPECT_EQ(tables().GetMainUnLock(1)->needMagic, 0);
    EXPECT_LT(tables().GetMainUnLock(2)->needMagic, 0) << "a slip is no gift";
}

TEST_F(TableTest, TheMapIsKnownByItsAreas) {
    List("mapTileList", "localPos,itemId,tileType\n\"1,0,0\",60,3\n\"2,0,0\",70,1\n\"3,0,0\",60,2\n");
    EXPECT_EQ(tables().GetItemMapConfigPos("60"), 2);
    EXPECT_EQ(tables().GetItemMapConfigPos("80"), -1);
    EXPECT_EQ(tables().GetMapTileInfoByTypePos(3, "1,0,0")->itemId, "60");
    // Type and position have to match together: "2,0,0" exists, but with type 1.
    EXPECT_FALSE(tables().GetMapTileInfoByTypePos(3, "2,0,0"));
    EXPECT_FALSE(tables().GetMapTileInfoByTypePos(9, "2,0,0"));
}

TEST_F(TableTest, ThePictureBookComesInPages) {
    List("itemList", "itemId,itemType\na,1\nb,301\nc,301\n");
    List("tuJianList",
         "bigType,type,paixu,itemId,dressId\n"
         "7,1001,2,a,0\n7,1001,1,b,5\n7,1002,1,c,6\n7,1008,1,d,0\n7,1001,3,e,0\n1,1001,1,f,5\n");
    EXPECT_EQ(Ids(tables().GetSeasonTuJianList({2, 1})), "c a b d e ");
    // Page f has dress 5 as well, but belongs to big type 1 and stays out.
    EXPECT_EQ(Ids(tables().GetTuJianListByDressId(7, {5, 6})), "b c ");
    PlayerView::Now().townDressEarned = [](int dressId) { return dressId == 6; };
    // Dress 5 isn't earned, so b is missing. Pages with dress 0 need none.
    EXPECT_EQ(Ids(tables().GetTypeSeavenBigType()), "a c d e ");
    auto runs = tables().GetTuJianTypeList(tables().GetTuJianBuyBigType(7));
    ASSERT_EQ(runs.size(), 4u);
    // Within type 1001, b comes before a because its paixu is lower, although a stands first in
    // the file.
    EXPECT_EQ(Ids(runs[0]), "b a ");
    EXPECT_EQ(Ids(runs[3]), "e ") << "a type that comes again makes a page of its own";
    EXPECT_TRUE(tables().GetTuJianTypeList({}).empty());
}

TEST_F(TableTest, TownZooAndHelpAreGrouped) {
    List("fairytownConfigs", "areaid,partid,drops\n1,1,a\n1,2,b\n2,1,c\n");
    EXPECT_EQ(tables().GetZuruvTownConfigByAreaIdPartId(1, 2)->drops, "b");
    // An unknown pair doesn't give null, so a caller can't tell from the pointer that nothing
    // matched.
    EXPECT_EQ(tables().GetZuruvTownConfigByAreaIdPartId(9, 9)->drops, "c") << "the table's last row";
    EXPECT_EQ(tables().GetZuruvTownConfig(1).size(), 2u);
    List("helpInfoList", "index,title\n1,50\n2,40\n3,50\n");
    // Each title is listed once, in the order of its first appearance.
    EXPECT_EQ(tables().GetHelpTitleList(), (std::vector{50, 40}));
    EXPECT_EQ(tables().GetHelpInfoByTitle(50).size(), 2u);
    ZooList("zooHandbookList", "bigType,type,itemId\n1,1,a\n1,2,b\n2,1,c\n1,1,d\n");
    const auto& book = tables().ZooHandbook();
    ASSERT_EQ(book.size(), 2u);
    ASSERT_EQ(book[0].size(), 2u);
    // The book is nested by big type, then type, then row. Row d joins a in the first group
    // although another big type stands between them.
    EXPECT_EQ(book[0][0][1]->itemId, "d");
    EXPECT_EQ(book[1][0][0]->itemId, "c");
}
