/*
 * Checks lookups in small csv tables and the helpers for texts, countdowns, calendar days, prices
 * and weighted draws. SetUp writes one table of texts and seeds the random numbers; a test adds
 * its lists, sets the callbacks of PlayerView that stand for the player's state, and compares the
 * answers. Several expectations hold only with that seed and with UTC as the local time.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/Files.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/PlayerView.h"
#include "game/core/Weighted.h"

// Tables of this test's own, in a folder of its own.
class LookupTest : public testing::Test {
protected:
    void SetUp() override {
        // An array and not a pointer to the literal, because mkdtemp writes the name it has chosen
        // over the six X.
        char name[] = "/tmp/fablemere-XXXXXX";
        folder = mkdtemp(name);
        std::filesystem::create_directories(folder + "/tables/ItemExcel");
        std::filesystem::create_directories(folder + "/texts");
        content = ContentFolder();
        SetFolders(folder, AssetFolder());
        GameModelManager::Reset();
        PlayerView::Now() = {};
        Store::DeleteAll();
        setenv("TZ", "UTC", 1);
        // Makes the C library take up the new TZ; the midnights expected below are those of UTC.
        tzset();
        Random::Seed(1);
        Write("texts/a.csv", "id,zhongwen,yingwen\n491,天,d\n492,时,h\n493,分,m\n494,秒,s\n");
    }
    void TearDown() override {
        SetFolders(content, AssetFolder());
        GameModelManager::Reset();
        PlayerView::Now() = {};
        Clock::Reset();
        std::filesystem::remove_all(folder);
    }
    void Write(const std::string& file, const std::string& text) { ASSERT_TRUE(WriteFile(folder + "/" + file, text)); }
    void List(const std::string& list, const std::string& text) { Write("tables/ItemExcel/" + list + ".csv", text); }
    // Writes the drops as one line in the order Drops hands them out, such as "5x3 6x1 ", so one
    // comparison covers ids, counts and order.
    static std::string Told(const GameModelManager::Drops& drops) {
        std::string text;
        for (const auto& [id, count] : drops)
            text += id + "x" + std::to_string(count) + " ";
        return text;
    }
    std::string folder, content;
    GameModelManager& tables() { return GameModelManager::Instance(); }
};

TEST_F(LookupTest, TextsFollowTheLanguage) {
    EXPECT_EQ(CommonUtils::SetLanguageText(491), "d");
    PlayerView::Now().language = [] { return std::string("cn"); };
    EXPECT_EQ(CommonUtils::SetLanguageText(491), "天");
    EXPECT_EQ(CommonUtils::GetSysLanguage(), "CN");
    PlayerView::Now().language = [] { return std::string("hy"); };
    EXPECT_EQ(CommonUtils::SetLanguageText(491), "") << "an empty cell is an empty text";
    PlayerView::Now().language = [] { return std::string("de"); };
    EXPECT_EQ(CommonUtils::SetLanguageText(491), "d") << "an unknown code is English";
    // No row has the id 7, and the answer is then "1" and not an empty text.
    EXPECT_EQ(CommonUtils::SetLanguageText(7), "1");
}

TEST_F(LookupTest, CountdownsReadAsTheyShould) {
    struct Case { int seconds; const char *time, *day, *dialog, *whole, *frame; };
    // 3725 is 3600 + 2 * 60 + 5. The day form shows two units, the dialog form goes down to the
    // smallest it needs, the whole form keeps the largest. The frame form is the whole one from an
    // hour up and the clock one below. A negative time reads as zero.
    for (const Case& c : {Case{3725, "01:02:05", "1h 2m", "1h 2m 5s", "1h", "1h"},
                          {90061, "25:01:01", "1d 1h", "1d 1h 1m", "1d", "1d"},
                          {-5, "00:00", "0m 0s", "0m 0s", "0s", "00:00"},
                          {59, "00:59", "0m 59s", "0m 59s", "59s", "00:59"},
                          {60, "01:00", "1m 0s", "1m 0s", "1m", "01:00"},
                          {86399, "23:59:59", "23h 59m", "23h 59m 59s", "23h", "23h"}}) {
        EXPECT_EQ(TimeUtil::FormatTime(c.seconds), c.time);
        EXPECT_EQ(TimeUtil::FormatTimeToDay(c.seconds), c.day);
        EXPECT_EQ(TimeUtil::FormaTimeToDlg(c.seconds), c.dialog);
        EXPECT_EQ(TimeUtil::FormaTimeToZhenShu(c.seconds), c.whole);
        EXPECT_EQ(TimeUtil::FormaTimeToKuang(c.seconds), c.frame);
    }
}

TEST_F(LookupTest, DaysAndWeeksChangeAtLocalMidnight) {
    // Day 20811 after 1970-01-01, itself a Thursday, is a Thursday too, since 20811 = 7 * 2973.
    constexpr int64_t kThursday = 20811ll * 86400;
    ASSERT_EQ(TimeUtil::TimeToStr(kThursday), "2026-12-24");
    EXPECT_FALSE(CommonUtils::isSameDay()) << "nothing stored yet";
    Clock::SetNow(kThursday + 5);
    // Called for what it leaves behind: the same question was answered with false above and is
    // true after it.
    CommonUtils::ConverDateTimeToLong(CommonUtils::GetNowTime());
    EXPECT_TRUE(CommonUtils::isSameDay());
    EXPECT_EQ(CommonUtils::GetDayFreshLeft(), 86395);
    // The week ends at Monday's midnight, four days after Thursday's, less the 5 seconds gone.
    EXPECT_EQ(TimeUtil::GetFreshTime(), 4 * 86400 - 5);
    Clock::SetNow(kThursday - 1);
    EXPECT_FALSE(CommonUtils::isSameDay());
    EXPECT_TRUE(CommonUtils::IsSameWeek());
    Clock::SetNow(kThursday + 4 * 86400);
    EXPECT_FALSE(CommonUtils::IsSameWeek());
    // These are Thursday, December 31, and Friday, January 1: one week from Monday to Sunday, yet
    // counted as two.
    EXPECT_FALSE(TimeUtil::IsSameWeek(kThursday + 7 * 86400, kThursday + 8 * 86400)) << "a new year begins a week";
}

TEST_F(LookupTest, WaitsAndPricesCostWhatTheyShould) {
    // The values sit on both sides of a step: 31 to 119 seconds cost 1, 120 costs 2. Only the
    // first pair is spelled out, and the list takes its type from it, so the first entry must keep
    // its std::pair.
    for (auto [seconds, gems] : {std::pair(30, 0), {31, 1}, {119, 1}, {120, 2}, {180, 3}, {300, 4}, {202 * 60, 102}, {203 * 60, 103}, {10000000, 10601}})
        EXPECT_EQ(CommonUtils::GetCostByTime(seconds), gems) << seconds;
    EXPECT_EQ(CommonUtils::GetPriceText("4.99"), " US$ 4.99");
    for (auto [number, text] : {std::pair(9999, "9999"), {10000, "10k"}, {12345, "12k"}})
        EXPECT_EQ(CommonUtils::ChangNumToString(number), text);
    // These three results agree with 5 for each full ten: 99 has nine tens and gives 45, where a
    // plain half would be 49.
    for (auto [time, half] : {std::pair(101, 50), {99, 45}, {9, 0}})
        EXPECT_EQ(CommonUtils::GetReduceSeasonTime(time), half);
    // A sign and blanks around the number are allowed; 99999999999 is refused, being beyond a
    // 32-bit int.
    for (auto [text, whole] : {std::pair("", false), {"-12", true}, {" 7 ", true}, {"99999999999", false}, {"1.5", false}})
        EXPECT_EQ(CommonUtils::IsNumeric(text), whole) << text;
    EXPECT_EQ(CommonUtils::GetRoleItemIdByRoleLv(5) + CommonUtils::GetRoleItemIdByRoleLv(6), "5051");
}

TEST_F(LookupTest, TheLightestEntryWinsOneChanceMore) {
    int light = 0;
    for (int i = 0; i < 5000; ++i)
        light += Weighted::PickEntry("2,5;1,0") == "1";
    // One in five of 5000 draws is 1000 although the entry's weight is 0. The standard deviation
    // is about 28, so 120 leaves more than four of them.
    EXPECT_NEAR(light, 1000, 120);
    EXPECT_EQ(Weighted::PickEntry(""), "");
    int first = 0;
    for (int i = 0; i < 5000; ++i)
        first += Weighted::PickPlace({1, 4}) == 0;
    EXPECT_NEAR(first, 1000, 120);
}

TEST_F(LookupTest, DropsRollTheirPartsInOrder) {
    // A ~ parts groups, and the counts pair with the items by place: in row 1 two draws give 7
    // twice and one draw adds a 5 to the two fixed ones, hence 5x3. Once C++ and csv quotes are
    // undone, the list in row 4 reads ["","9,1"].
    List("dropList",
         "dropId,desc,fixedDrop,randomDropNum,randomDrop,roleNum,diaoXiangNum,diaoXiangWeight,roleCaiLiaos,diaoXiangCaiLiaos,seasondropstr\n"
         "1,,\"5,2;6,1\",\"2,2~1,1\",\"7,1~5,1\",,,,,,\n"
         "2,,,\"1,1\",\"1021,1\",,,,,,\n"
         "3,,,\"1,1\",\"10812,1\",,,,,,\n"
         "4,,,,,\"2,1\",\"1,1\",\"1,1\",\"[\"\"\"\",\"\"9,1\"\"]\",\"[\"\"30,1\"\",\"\"31,1\"\"]\",\n"
         "5502,,\"20112,3\",,,,,,,,\n");
    EXPECT_EQ(Told(tables().GetDropItemList(1)), "5x3 6x1 7x2 ");
    EXPECT_EQ(Told(tables().GetDropItemList(2)), "1021x1 ");
    // With 1029 in the book, the same row gives 1031 in place of 1021 and notes it in the store.
    PlayerView::Now().bookState = [](const std::string& id) { return id == "1029" ? 1 : 0; };
    EXPECT_EQ(Told(tables().GetDropItemList(2)), "1031x1 ");
    EXPECT_EQ(Store::Int("qingwaComp"), 1);
    PlayerView::Now().chapter = [] { return 3; };
    EXPECT_EQ(Told(tables().GetDropItemList(3)), "10832x1 ");
    EXPECT_EQ(tables().DropAllItemType(3), std::vector<std::string>{"10832"});
    PlayerView::Now().roleLevel = [] { return 1; };
    // At role level 1 the 9 comes from the second place of its list, the 30 from the first place
    // of its own.
    EXPECT_EQ(Told(tables().GetDropItemList(4)), "9x2 30x1 ");
    PlayerView::Now().fairytownDrops = [] { return std::string("a;b;c"); };
    // The fixed 20112 gives way to b, the middle one of the three, and keeps its count of 3.
    EXPECT_EQ(Told(tables().GetDropItemList(5502)), "bx3 ");
    EXPECT_EQ(Told(tables().GetDropItemList(999)), "");
}

TEST_F(LookupTest, RewardsLeaveOutWhatThePlayerCannotUse) {
    List("itemList", "itemId,itemType,level,sortIndex,kindType\n1,3,0,0,0\n2,77,0,5,0\n3,77,9,0,0\n4,24,0,0,0\n");
    GameModelManager::Drops drops;
    for (const char* id : {"1", "2", "3", "4", "none"})
        drops[id] = 2;
    PlayerView::Now().roleLevel = [] { return 2; };
    // An id stands in the list once for each piece, and the higher sortIndex comes first. Item 3
    // asks for level 9, 4 is left out at both levels, and "none" has no row. Item 1 disappears as
    // the role level goes from 2 to 3.
    EXPECT_EQ(CommonUtils::AddCreateItemToList(drops), (std::vector<std::string>{"2", "2", "1", "1"}));
    PlayerView::Now().roleLevel = [] { return 3; };
    EXPECT_EQ(CommonUtils::AddCreateItemToList(drops), (std::vector<std::string>{"2", "2"}));
    EXPECT_EQ(tables().GetPicByItemId("none"), "none");
    std::vector<int> two{1, 2};
    // The order follows from the seed in SetUp, so another draw added before this line can change
    // it.
    EXPECT_EQ(ListExtend::SortRandom(two), (std::vector<int>{2, 1}));
}
