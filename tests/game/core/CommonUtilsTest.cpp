/*
 * Pins down the small helpers for texts, times, prices, rewards, pictures and flights by examples
 * at their borders. The tables are written by the tests themselves, and the player's state is put
 * in through the functions of PlayerView, so no game has to run. Tests of time set the clock by
 * hand and reckon in the time zone that is in force.
 */
#include "game/core/CommonUtils.h"

#include "LookupFixture.h"
#include "game/core/BezierUtils.h"
#include "game/core/Decimal.h"
#include "game/core/ListExtend.h"
#include "game/core/LocalTime.h"
#include "game/core/SharedRecords.h"
#include "game/core/Texts.h"
#include "tests/TimeZone.h"

namespace {
class CommonUtilsTest : public LookupFixture {
protected:
    void SetUp() override {
        LookupFixture::SetUp();
        Write("texts/a.csv", "id,zhongwen,yingwen\n491,天,d\n492,时,h\n493,分,m\n494,秒,s\n");
    }
    // Unless a test sets a zone of its own, days are those of UTC and begin at a multiple of
    // 86400.
    const TimeZone utc{"UTC"};
};
}

TEST_F(CommonUtilsTest, TextsFollowTheLanguage) {
    // The decimal mark is a text as well: a point in yingwen and a comma in deyu, which is why
    // "dy" turns 2.5% into 2,5%.
    Write("texts/b.csv", "id,yingwen,deyu\n90040,.,\",\"\n");
    EXPECT_EQ(Texts::Of(491), "d");
    PlayerView::Now().language = [] { return std::string("cn"); };
    EXPECT_EQ(Texts::Of(491), "天");
    EXPECT_EQ(CommonUtils::GetSysLanguage(), "CN");
    PlayerView::Now().language = [] { return std::string("hy"); };
    EXPECT_EQ(Texts::Of(491), "") << "an empty cell is an empty text";
    PlayerView::Now().language = [] { return std::string("de"); };
    EXPECT_EQ(Texts::Of(491), "d") << "an unknown code is English";
    EXPECT_EQ(Texts::Of(7), "1");
    EXPECT_EQ(Decimal("2.5%"), "2.5%");
    PlayerView::Now().language = [] { return std::string("dy"); };
    EXPECT_EQ(Decimal("2.5%"), "2,5%");
}

TEST_F(CommonUtilsTest, CountdownsReadAsTheyShould) {
    struct Case { int seconds; const char *time, *day, *dialog, *whole, *frame; };
    // 90061 is 86400 + 3600 + 60 + 1 seconds: 25 hours on the clock, 1d 1h, or 1d alone. A time
    // below zero reads like 0. The last column shows the clock below an hour and only the largest
    // unit from there on.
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

TEST_F(CommonUtilsTest, DaysAndWeeksChangeAtLocalMidnight) {
    constexpr int64_t kThursday = 20811ll * 86400;
    ASSERT_EQ(TimeUtil::TimeToStr(kThursday), "2026-12-24");
    EXPECT_FALSE(CommonUtils::isSameDay()) << "nothing stored yet";
    Clock::SetNow(kThursday + 5);
    // Stores this moment, and isSameDay compares with it from now on.
    CommonUtils::ConverDateTimeToLong(CommonUtils::GetNowTime());
    EXPECT_TRUE(CommonUtils::isSameDay());
    EXPECT_EQ(CommonUtils::GetDayFreshLeft(), 86395);
    // The week begins on Monday, four days after Thursday's midnight, of which 5 seconds have
    // passed.
    EXPECT_EQ(TimeUtil::GetFreshTime(), 4 * 86400 - 5);
    Clock::SetNow(kThursday - 1);
    EXPECT_FALSE(CommonUtils::isSameDay());
    EXPECT_TRUE(CommonUtils::IsSameWeek());
    Clock::SetNow(kThursday + 4 * 86400);
    EXPECT_FALSE(CommonUtils::IsSameWeek());
    EXPECT_TRUE(TimeUtil::IsSameWeek(kThursday + 7 * 86400, kThursday + 8 * 86400)) << "also when a year begins amid it";
}

TEST_F(CommonUtilsTest, DaysAreAsLongAsTheirClockSays) {
    constexpr int64_t kSunday = 20541ll * 86400;  // 2026-03-29, when summer time begins
    const TimeZone berlin("CET-1CEST,M3.5.0,M10.5.0/3");
    // Midnight in this zone is an hour before that of UTC, so it is half past twelve at night. The
    // day has 23 hours, and 22 and a half of them are left.
    Clock::SetNow(kSunday - 3600 + 1800);
    ASSERT_EQ(TimeUtil::TimeToStr(Clock::Now()), "2026-03-29");
    EXPECT_EQ(CommonUtils::GetDayFreshLeft(), 22 * 3600 + 1800);
    EXPECT_EQ(TimeUtil::TimeToStr(CommonUtils::RecycleOpenTime()), "2026-03-31") << "on a Sunday it lies ahead";
    Clock::Shift(6 * 86400);
    EXPECT_EQ(TimeUtil::TimeToStr(CommonUtils::RecycleOpenTime()), "2026-03-31") << "on a Saturday behind";
    Clock::SetNow(kSunday + 8 * 3600);  // ten o'clock
    // At ten o'clock only nine hours of this day have passed, as the clock skipped one. The day
    // before had 24, so 9 + 24 = 33 hours still lead to yesterday and 34 to the day before it.
    for (auto [hoursAgo, days] : {std::pair(9, 0), {10, 1}, {33, 1}, {34, 2}})
        EXPECT_EQ(LocalTime::DaysSince(Clock::Now() - hoursAgo * 3600), days) << hoursAgo;
    EXPECT_EQ(LocalTime::AtHour(0), kSunday - 3600);
    EXPECT_EQ(LocalTime::AtHour(8), kSunday + 6 * 3600);
    EXPECT_EQ(LocalTime::AtHour(24 + 8), kSunday + 30 * 3600);
    Clock::Shift(Clock::kDay);  // yesterday had 23 hours
    // Ten hours reach back to Monday's midnight and 23 more to Sunday's, so the border lies at 33
    // again.
    for (auto [hoursAgo, days] : {std::pair(10, 0), {11, 1}, {33, 1}, {34, 2}})
        EXPECT_EQ(LocalTime::DaysSince(Clock::Now() - hoursAgo * 3600), days) << hoursAgo << " on Monday";
}

TEST_F(CommonUtilsTest, WaitsAndPricesCostWhatTheyShould) {
    // 30 seconds are free and 31 cost a gem. Longer waits cost less by the minute: 3 gems for
    // three minutes, but 4 for five.
    for (auto [seconds, gems] : {std::pair(30, 0), {31, 1}, {119, 1}, {120, 2}, {180, 3}, {300, 4}, {202 * 60, 102},
                                 {203 * 60, 103}, {10000000, 10601}})
        EXPECT_EQ(CommonUtils::GetCostByTime(seconds), gems) << seconds;
    EXPECT_EQ(CommonUtils::GetPriceText("4.99"), " US$ 4.99");
    EXPECT_EQ(CommonUtils::GetFormerPriceText("4.99", 10), " US$ 10.00");
    CommonUtils::IsChinese = true;
    EXPECT_EQ(CommonUtils::GetPriceText("4.99"), " ￥ 30.00");
    EXPECT_EQ(CommonUtils::GetFormerPriceText("4.99", 10), " ￥ 60.00");
    EXPECT_EQ(CommonUtils::GetPriceText("5.00"), " US$ 5.00") << "no price of the store";
    // A static switch, which would reach into later tests if it stayed on.
    CommonUtils::IsChinese = false;
    for (auto [number, text] : {std::pair(9999, "9999"), {10000, "10k"}, {12345, "12k"}})
        EXPECT_EQ(CommonUtils::ChangNumToString(number), text);
    // The results are half the time, rounded down to a multiple of five: 99 gives 49.5 and then
    // 45.
    for (auto [time, half] : {std::pair(101, 50), {99, 45}, {9, 0}})
        EXPECT_EQ(CommonUtils::GetReduceSeasonTime(time), half);
    for (auto [text, whole] : {std::pair("", false), {"-12", true}, {" +7 ", true}, {"+-7", false},
                               {"99999999999", false}, {"1.5", false}})
        EXPECT_EQ(CommonUtils::IsNumeric(text), whole) << text;
    EXPECT_EQ(CommonUtils::GetRoleItemIdByRoleLv(5) + CommonUtils::GetRoleItemIdByRoleLv(6), "5051");
}

TEST_F(CommonUtilsTest, RewardsLeaveOutWhatThePlayerCannotUse) {
    List("itemList", "itemId,itemType,level,sortIndex,kindType\n1,3,0,0,0\n2,77,0,5,0\n3,77,9,0,0\n4,24,0,0,0\n");
    GameModelManager::Drops drops;
    for (const char* id : {"1", "2", "3", "4", "none"})
        drops[id] = 2;
    // Item 4 is left out at both levels, and so are item 3 with its level 9 and "none", which is
    // in no table. The rest is ordered by sortIndex from high to low. Role level 3 drops item 1 as
    // well.
    PlayerView::Now().roleLevel = [] { return 2; };
    EXPECT_EQ(CommonUtils::AddCreateItemToList(drops), (std::vector<std::string>{"2", "2", "1", "1"}));
    PlayerView::Now().roleLevel = [] { return 3; };
    EXPECT_EQ(CommonUtils::AddCreateItemToList(drops), (std::vector<std::string>{"2", "2"}));
}

TEST_F(CommonUtilsTest, ShufflingMovesEveryEntry) {
    std::vector<int> two{1, 2}, none;
    EXPECT_EQ(ListExtend::SortRandom(two), (std::vector<int>{2, 1}));
    EXPECT_TRUE(ListExtend::SortRandom(none).empty());
    std::vector<int> many{0, 1, 2, 3, 4, 5, 6, 7};
    auto shuffled = ListExtend::GetRandomChilds(many, 8);
    EXPECT_EQ(many[3], 3);
    for (int i = 0; i < 8; ++i)
        EXPECT_NE(shuffled[size_t(i)], i);
    EXPECT_EQ(ListExtend::GetRandomChilds(many, 3).size(), 3u);
}

TEST_F(CommonUtilsTest, RolesAndIslandsHaveTheirPictures) {
    List("itemList", "itemId,pic\n10,hood\n2454,x\n");
    EXPECT_EQ(CommonUtils::GetHeadNameById("10"), "itemIcon/hood");
    PlayerView::Now().dressHead = [](const std::string& id) { return id == "10" ? "hoodInRed" : ""; };
    EXPECT_EQ(CommonUtils::GetHeadNameById("10"), "UIIcon/hoodInRed");
    EXPECT_EQ(CommonUtils::LoadRoleSpineAni("60"), CommonUtils::LoadRoleSpineAni("51"));
    EXPECT_EQ(CommonUtils::LoadRoleSpineAni("61"), "");
    // An island's names follow from its number, as 777 shows. The others are exceptions: 301 sells
    // without a number, 506 sells like 405, and 611 uses the tasks of 507.
    for (auto [island, sell, task] : {std::tuple(301, "LandActivitySell", "LandMainTaskRewardPanel301"),
                                      {506, "LandActivity405Sell", "LandMainTaskRewardPanel506"},
                                      {611, "LandActivity611Sell", "LandMainTaskRewardPanel507"},
                                      {777, "LandActivity777Sell", "LandMainTaskRewardPanel777"}}) {
        PlayerView::Now().islandActivity = [island = island] { return island; };
        EXPECT_EQ(CommonUtils::GetLandSellName(), sell);
        EXPECT_EQ(CommonUtils::GetLandTaskName(), task);
    }
}

TEST_F(CommonUtilsTest, FlightsBendBesideTheirWay) {
    // The middle of the way is (0, 5), and the bend moves it by 5 in x.
    EXPECT_EQ(CommonUtils::CalcControlPos({0, 0}, {0, 10}, 5, 2), Vec3(5, 5));
    EXPECT_EQ(CommonUtils::CalcControlPos({0, 3}, {8, 3}, 5, 2), Vec3(4, 3)) << "along the direction it can't bend";
    EXPECT_EQ(CommonUtils::CalcControlPosUp({0, 0}, {8, 0}, -2, {0, 1}), Vec3(4, -2));
    auto path = BezierUtils::GetBeizerPointList({0, 0}, {5, 5}, {0, 10}, 12);
    ASSERT_EQ(path.size(), 12u);
    EXPECT_EQ(path.back(), Vec3(0, 10));
    // The start isn't among the points: the sixth of twelve lies at t = 6 / 12. There the curve is
    // half of (5, 5) plus a quarter of (0, 10), which makes (2.5, 5).
    EXPECT_EQ(path[5], Vec3(2.5f, 5));
    EXPECT_TRUE(BezierUtils::GetBeizerPointList(0, {{1, 1}}).empty());
}

TEST_F(CommonUtilsTest, RunsAreCountedByTheirTheme) {
    std::vector<Rec<OpenTimesInfo>> themes;
    for (int id : {4, 7, 4})
        OpenTimesInfo::Opened(themes, id);
    ASSERT_EQ(themes.size(), 2u);
    EXPECT_EQ(themes[0]->opentimes, 2);
    EXPECT_EQ(themes[1]->opentimes, 1);
}
