/*
 * Checks the rules of the islands on the data alone, without loading a scene: which island the
 * calendar opens, when one ends, how stars and stamina count and what the end pays. A test usually
 * writes state or calendar entries directly, moves the clock and asks the game's functions for the
 * outcome. An announced event reaches the state through IslandRuns::UpdateLandIsOpen, so that call
 * follows the announcements before anything is checked. The fixture empties the state, the board
 * and the calendar around each test.
 */
#include <climits>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/ActivityServerInfo.h"
#include "game/core/CommondInfo.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandStories.h"
#include "game/net/NetRecords.h"
#include "game/player/letters/Gifts.h"
#include "game/ui/Rewards.h"
#include "tests/game/calendar/PlannedCalendar.h"
#include "tests/game/ui/PlayerTest.h"

namespace {

class IsolaDataTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        // This flag lives outside the state info, so a fresh state does not reset it. Left set by
        // an earlier test, it would hold back the next level.
        IslandStars::inLevelState = false;
        Board().m_openDic.Dict::Clear();
        CommondInfo::activityDic.Clear();
    }
    void TearDown() override {
        CommondInfo::activityDic.Clear();
        data.isolaStateInfo.Clear();
        Board().m_openDic.Clear();
        PlayerTest::TearDown();
    }
    static GameMapInfoManager& Board() { return GlobalManager::isolaMapCtl(); }
    IsolaStateInfo& Info() { return *data.isolaStateInfo; }

    // The beginning is given in seconds from now, negative for an event already under way, and is
    // stored as an absolute moment after the comma. Announcing the same event again replaces its
    // entry.
    void Announce(int event, int64_t begins) {
        auto entry = std::make_shared<ActivityServerInfo>();
        entry->activity_number = event;
        entry->scope = 1;
        entry->activity_time = "soon," + std::to_string(Clock::Now() + begins);
        CommondInfo::activityDic[event] = entry;
    }
    // The player has left the island that stays.
    void PermanentIsOver() {
        IslandRuns::InitFixLandInfo();
        // The calendar's islands wait until the first one is over, so it has to exist and be
        // closed.
        Info().fixedLandInfo->isColse = true;
        GameData::Instance().playInfo->playerLevel = 9;
    }
    void Put(const std::string& itemId, int count) {
        for (int i = 0; i < count; ++i) {
            auto tile = std::make_shared<MapTileInfo>();
            // The count is read before the tile goes in, so each tile gets a cell of its own: 0,
            // 1, 2 and so on along one row.
            tile->localPos = Cell{int(Board().m_openDic.Count()), 0}.Key();
            tile->itemId = itemId;
            tile->openType = 4;
            Board().m_openDic[tile->localPos] = tile;
        }
    }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
};

}

TEST_F(IsolaDataTest, TheCalendarOpensOneIslandAtATime) {
    PermanentIsOver();
    struct Case {
        int event;
        int64_t begins;
        int island;
    };
    // One second short of a day ahead opens 301, a full day ahead does not. One second short of
    // two days past still opens it, two full days do not, while 702 is still open then. The two
    // equal rows for 500 expect 501 and then 502, so something outlives the reset in the loop and
    // the order of the rows matters.
    const Case cases[] = {{301, Clock::kDay - 1, 301}, {301, Clock::kDay, 0}, {301, 0, 0},
                          {301, 1 - 2 * Clock::kDay, 301}, {301, -2 * Clock::kDay, 0},
                          {702, -2 * Clock::kDay, 702}, {702, -3 * Clock::kDay, 0}, {500, -5, 501}, {500, -5, 502}};
    for (const Case& now : cases) {
        Info().landActivityInfo = nullptr;
        CommondInfo::activityDic.Clear();
        Announce(now.event, now.begins);
        IslandRuns::UpdateLandIsOpen();
        EXPECT_EQ(Info().landActivityInfo ? Info().landActivityInfo->activityId : 0, now.island) << now.event << " " << now.begins;
    }
    // Nothing is reset here: 502 from the last row is still running, and a new event must not
    // replace it.
    Announce(300, -5);
    IslandRuns::UpdateLandIsOpen();
    EXPECT_EQ(data.Island()->activityId, 502);
}

TEST_F(IsolaDataTest, IslandsComeAndTheirSpringsGiveWhenMomentsHaveGrownLonger) {
    // This moment is beyond 2,147,483,647, the largest a signed 32-bit number can hold, so a time
    // cut to that size along the way would fail here.
    Clock::SetNow(2'200'000'000);
    PermanentIsOver();
    Announce(301, -5);
    IslandRuns::UpdateLandIsOpen();
    ASSERT_TRUE(Info().landActivityInfo);
    EXPECT_EQ(Info().landActivityInfo->activityId, 301);
    EXPECT_TRUE(TiLiItemInfo().GetIsCanCollect());
}

TEST_F(IsolaDataTest, AnIslandFromAWrongClockHoldsUpNobody) {
    PermanentIsOver();
    Announce(301, 10 * Clock::kDay);
    Clock::Shift(10 * Clock::kDay + 60);
    IslandRuns::UpdateLandIsOpen();
    ASSERT_EQ(data.Island()->activityId, 301);
    // With the clock set right, 301 begins ten days less a minute from now. That is too far off to
    // hold the place, so 402 may take it. 402 itself begins within a minute and therefore keeps it
    // against 300.
    Clock::Shift(-10 * Clock::kDay);
    Announce(402, 60);
    IslandRuns::UpdateLandIsOpen();
    EXPECT_EQ(data.Island()->activityId, 402);
    Announce(300, 60);
    IslandRuns::UpdateLandIsOpen();
    EXPECT_EQ(data.Island()->activityId, 402) << "it begins soon";
}

TEST_F(IsolaDataTest, AnIslandThatCantExistGivesWay) {
    auto wrong = std::make_shared<LandActivityInfo>();
    wrong->activityId = INT_MAX;
    Info().fixedLandInfo = wrong;
    // Writing the state out and reading it back is what drops the impossible island. Info() refers
    // to a new object from here on.
    data.isolaStateInfo = FromJson<IsolaStateInfo>(ToJson(Info()));
    EXPECT_EQ(data.IslandId(), 0);
    IslandRuns::InitFixLandInfo();
    EXPECT_EQ(data.IslandId(), LandActivityInfo::kPermanent);
    Info().fixedLandInfo->activityId = 799;
    data.isolaStateInfo = FromJson<IsolaStateInfo>(ToJson(Info()));
    EXPECT_EQ(data.IslandId(), LandActivityInfo::kPermanent) << "no other one stays";
}

TEST_F(IsolaDataTest, AnIslandWhereSomebodyHasBeenStaysWhateverTheClockSays) {
    PermanentIsOver();
    Announce(301, -5);
    IslandRuns::UpdateLandIsOpen();
    // Having been entered is what protects the run. In the test before, an island nobody had
    // entered gave way when the clock went back.
    data.Island()->enterred = true;
    Info().starLevel = 9;
    // Counted before the clock goes back, this beginning falls exactly on the moment the clock
    // then shows, so 300 is ready to open and still must not.
    Announce(300, -3 * Clock::kDay);
    Clock::Shift(-3 * Clock::kDay);
    IslandRuns::UpdateLandIsOpen();
    EXPECT_EQ(data.Island()->activityId, 301);
    EXPECT_EQ(data.State(), LandActivityState::OPEN);
    // The clock now stands 60 seconds before the test's start and 301 began 5 before it, so its
    // beginning is 55 seconds ahead and more than two days are left.
    Clock::Shift(3 * Clock::kDay - 60);
    EXPECT_EQ(Info().starLevel, 9);
    EXPECT_GT(data.Island()->GetLeftTime(), 2 * Clock::kDay);
}

TEST_F(IsolaDataTest, TheFirstIslandStaysUntilAllItHasIsTaken) {
    GameData::Instance().playInfo->playerLevel = 9;
    Announce(301, -5);
    IslandRuns::UpdateLandIsOpen();
    EXPECT_FALSE(data.Island());  // it comes first
    IslandRuns::InitFixLandInfo();
    EXPECT_EQ(data.State(), LandActivityState::OPEN);
    Clock::Shift(30 * Clock::kDay);
    EXPECT_EQ(data.State(), LandActivityState::OPEN);
    Info().starLevel = 12;
    EXPECT_EQ(data.State(), LandActivityState::OPEN);
    // Neither thirty days nor star level 12 ends this island. It ends when the rewards of all
    // twelve levels have been taken, and even then IsolaIsOpen stays true.
    for (int level = 1; level <= 12; ++level)
        IslandStars::AddGetNormalReward(level);
    EXPECT_EQ(data.State(), LandActivityState::END);
    EXPECT_TRUE(data.IsolaIsOpen());
}

TEST_F(IsolaDataTest, StarsFillOneLevelAfterAnother) {
    IslandRuns::InitFixLandInfo();
    int first = IslandRows::GetLandStarLevelInfo(1, 701)->needStar, second = IslandRows::GetLandStarLevelInfo(2, 701)->needStar;
    // Enough for two levels and one star over. The first level is taken at once, the second waits
    // for inLevelState to be cleared, and first + second + 1 less both needs leaves 1.
    IslandStars::AddStarNum(first + second + 1);
    EXPECT_EQ(Info().starLevel, 1);
    IslandStars::UpdateLevel();
    EXPECT_EQ(Info().starLevel, 1);  // until the player has seen it
    IslandStars::inLevelState = false;
    IslandStars::UpdateLevel();
    EXPECT_EQ(Info().starLevel, 2);
    EXPECT_EQ(Info().starNum, 1);
}

TEST_F(IsolaDataTest, TheEndPaysForWhatIsLeftAndKeepsWhatWasFound) {
    IslandRuns::InitFixLandInfo();
    IslandFinds::AddItemActivity(5601, {});
    Put("1959", 3);
    Put("2070", 1);
    Put("1990", 2);
    Info().openMapTypeList = {1, 2};
    Info().tiLiNum = 45;
    EXPECT_EQ(IslandRuns::CountEndReward(), std::pair(67, 181));
    // What found no room on the board
    Info().felledStateList = {std::make_shared<IsolaFelledStateInfo>(IsolaFelledStateInfo{.dropList = {"1970", "5601"}})};
    Info().boxList = {std::make_shared<BoxStateInfo>(BoxStateInfo{.dropList = {"1980"}})};
    Info().dropInfoList = {std::make_shared<IsolaDropInfo>(IsolaDropInfo{.dropItemList = {"1990"}})};
    data.Island()->npctwotask = std::make_shared<NpcExchangTask>(NpcExchangTask{.dropList = {"2020", "2000"}});
    data.Island()->landnpcinfos = {std::make_shared<LandNpcInfo>(LandNpcInfo{.dropList = {"2030"}})};
    data.Island()->basedrops = {"2040"};
    // Items still waiting in the drop lists count as well as those on the board: the first sum
    // grows by 133 to 200, the second by 14 to 195.
    EXPECT_EQ(IslandRuns::CountEndReward(), std::pair(67 + 3 + 10 + 30 + 90, 181 + 1 + 3 + 10));
    // Cuts the run to one second and lets that second pass, so its time is up when EndRun is
    // called.
    data.Island()->gameTime = 1;
    Clock::Shift(1);
    IslandRuns::EndRun();
    EXPECT_TRUE(data.Island()->isColse);
    EXPECT_TRUE(IslandFinds::ItemIsActivity(5601));
    EXPECT_EQ(Info().extendTili, 0);  // much of the island was never found
    EXPECT_EQ(Info().tiLiNum, 0);
    // Nothing is left to count after the end, so asking again can't pay twice.
    EXPECT_EQ(IslandRuns::CountEndReward(), std::pair(0, 0));
}

// They would look alike, and their people would say the same once more.
TEST_F(IsolaDataTest, AYearLongNoIslandRepeatsTheLast) {
    constexpr int kDays = 429;
    const PlannedCalendar calendar;
    PermanentIsOver();
    Clock::Shift(Clock::kDay / 2);
    int last = 0, ofStatue = 0, islands = 0;
    // The clock moves in the loop's own step, so a day also passes when the body is left early
    // because the island is the same.
    for (int day = 0; day < kDays; ++day, Clock::Shift(Clock::kDay)) {
        // Nothing in this loop ends a run, so one whose time is up is closed by hand to make room
        // for the next.
        if (Rec<LandActivityInfo> run = Info().landActivityInfo; run && run->openTime + run->gameTime <= Clock::Now())
            run->isColse = true;
        calendar.Announce();
        IslandRuns::UpdateLandIsOpen();
        const int island = data.IslandId();
        if (island == last)
            continue;
        SCOPED_TRACE(ToText(island) + " comes after " + ToText(last) + " on day " + ToText(day));
        EXPECT_NE(IsolaMapData::ThemeOf(island), IsolaMapData::ThemeOf(last));
        if (data.Island()->typindex == LandActivityInfo::Stars) {
            // Compared with the last island of this kind, even if others came between, because
            // ofStatue changes only here.
            EXPECT_NE(LandStories::AboutStatue(0), ofStatue);
            ofStatue = LandStories::AboutStatue(0);
        }
        last = island;
        ++islands;
    }
    // Keeps the loop from passing with hardly any islands to compare: more than 90 in 429 days is
    // one in less than five days.
    EXPECT_GT(islands, 90);
}

TEST_F(IsolaDataTest, ShopCountsOutliveARestart) {
    for (int i = 0; i < 3; ++i)
        data.AddMaterialBuyTime("2071,1");
    data.AddMaterialBuyTime("5641,1");
    // The test saves nothing itself, so the counts survive this only if AddMaterialBuyTime has
    // stored them.
    data.isolaStateInfo.Read();
    EXPECT_EQ(Info().GetMaterialBuyTime("2071,1"), 3);
    EXPECT_EQ(Info().GetMaterialBuyTime("5641,1"), 1);
}

TEST_F(IsolaDataTest, GiftsAndRemindersKnowWhetherAnIslandIsOpen) {
    auto reminded = [] {
        NoticeDataInfo notice;
        NoticeDataInfo::fill(notice);
        return notice.seventh_status == 1;
    };
    for (bool open : {false, true}) {
        if (open) {
            IslandRuns::InitFixLandInfo();
            EXPECT_FALSE(reminded()) << "the first one waits";
            // The first island brings no reminder as it comes. With a run of three days it is
            // treated like one that ends.
            data.Island()->gameTime = 3 * Clock::kDay;
        }
        Info().tiLiNum = 5;
        Info().recoverTiLiTime = Clock::Now();
        EXPECT_EQ(Gifts::islandRuns(), open);
        EXPECT_EQ(reminded(), open);
        // With an island open the gift lands on the 5 and makes 8. Without one the 5 stays, and
        // the 3 is put by in extendTili.
        Rewards::Grant({{2079, 3}});
        EXPECT_EQ(Info().tiLiNum, open ? 8 : 5);
    }
    data.Island()->gameTime = 3600;
    EXPECT_FALSE(reminded()) << "it ends before that";
    data.Island()->gameTime = 3 * Clock::kDay;
    Clock::Shift(Clock::kDay);
    Rewards::Grant({{2079, 120}});
    // A day is enough to grow from 8 to 75, and the gift of 120 is added above that without being
    // cut.
    EXPECT_EQ(Info().tiLiNum, 75 + 120) << "on top of what grew meanwhile";
    Rec<BuyTiLiInfo> video = Info().GetBuyTiLiList().back();
    video->buyTime = 3;
    Hooks::newDay();
    EXPECT_EQ(video->buyTime, 0);
    Clock::Shift(3 * Clock::kDay);
    Rewards::Grant({{2079, 3}});
    // One 3 comes from the first turn of the loop, before there was an island, the other from now,
    // four days into a run of three. Gifts made while it was open are not among them.
    EXPECT_EQ(Info().extendTili, 3 + 3) << "the next island gets what comes after the end, too";
}
