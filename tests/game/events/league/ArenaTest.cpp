/*
 * Plays whole seasons of the league on a test land. SetUp starts a Merge season, and the tests
 * then write team, place and points straight into the event's run, move the clock and let seconds
 * pass, as a server and a player would make them change. What comes of it is read from the
 * dialogs, from the stored level and from a Ledger taken before the season ends. The event is a
 * singleton, so a test that wants another season has to get rid of the running one first, by
 * finishing it or with OnNeverMet.
 */
#include "game/events/league/ArenaEvent.h"

#include <map>

#include "engine/core/Clock.h"
#include "engine/data/Store.h"
#include "engine/draw/Window.h"
#include "engine/widgets/ScrollView.h"
#include "game/board/BaseItem.h"
#include "game/core/BuildModel.h"
#include "game/core/Deliveries.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/events/league/LeagueGuests.h"
#include "game/land/ItemCreateManager.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/Readable.h"

namespace {
class ArenaTest : public EventTest {
protected:
    static ArenaEvent& League() { return ArenaEvent::Instance(); }
    void SetUp() override {
        EventTest::SetUp();
        Begin(ArenaEvent::Merge);
    }
    // The calendar is emptied first, so that the given league is the one entry announced. A
    // failing ASSERT leaves this helper but not the test that called it.
    static void Begin(int league) {
        CommondInfo::activityDic.Clear();
        Announce(league);
        Quiet();
        ASSERT_TRUE(League().IsOpen());
        ASSERT_EQ(League().run->actiyityId, league);
    }
    // A team as the server would tell of it
    static void Place(int place) {
        League().run->teamId = 7;
        League().run->curRank = place;
        League().run->curScores = 100;
    }
    // Moving the clock alone changes nothing in the event; the tick afterwards lets it notice that
    // its time is over.
    static void End() {
        Clock::Shift(3 * Clock::kDay);
        TimedEvent::EachSecond();
    }
    // Counts are summed by item before they are compared, because a prize and several gifts may
    // hold the same item: entries of 3 and 5 must show as 8 more, and neither would match by
    // itself. The comparison is exact, so a reward paid twice fails as well as a missing one.
    // Items that aren't in the list go unchecked.
    static void Has(Ledger before, const std::vector<ItemReawrdInfo>& rewards) {
        std::map<std::string, int> due;
        for (const ItemReawrdInfo& reward : rewards)
            due[ToText(reward.itemId)] += reward.itemNum;
        for (const auto& [item, count] : due)
            EXPECT_EQ(Owned()[item] - before[item], count) << item;
    }
};
}

TEST_F(ArenaTest, EachLeagueCountsItsOwnWork) {
    auto* board = ItemCreateManager::Instance();
    Object* any = board->Owner().ChildAt(0);
    const ItemInfo& merged = *ItemRows::GetItemInfoById("110");
    // It holds any by reference, so the calls below pass on the object that the loop has picked
    // and not the first child.
    auto merge = [&] {
        ItemCreateManager::arrived(Came::Made, merged, any);
        return League().Points();
    };
    for (Object* thing : board->Owner().Children())
        if (thing->Get<BaseItem>())
            any = thing;
    EXPECT_GT(merge(), 0);
    int points = League().Points();
    // Stamina is spent during a Merge season, so the points must stay as they are.
    BaseItem::tiLiUsed(MapKind::Main, *any->Get<BaseItem>(), 9);
    EXPECT_EQ(League().Points(), points);
    // The Merge run has to go before Begin can find the other league in its place. From then on
    // the roles are swapped: a merge brings 0, and 9 stamina bring 9 points.
    League().run.OnNeverMet();
    Begin(ArenaEvent::Stamina);
    EXPECT_EQ(merge(), 0);
    BaseItem::tiLiUsed(MapKind::Main, *any->Get<BaseItem>(), 9);
    EXPECT_EQ(League().Points(), 9);
}

// What is being built already needs nobody.
TEST_F(ArenaTest, BuildersAreLedToWhatWaitsForThem) {
    // The running season is turned into a Build one by its number alone; its times and points
    // stay.
    League().run->actiyityId = ArenaEvent::Build;
    auto& board = *ItemCreateManager::Instance();
    auto& sites = BuildModel::Instance();
    // Puts the item on the land and a building site on the same cell, since a site is tied to its
    // item by the cell's name. The state then decides whether the site still waits for a builder.
    auto putSite = [&](const char* id, int state) {
        const std::string cell = board.CreateItemByPosition(id, {})->Get<BaseItem>()->Tile()->localPos;
        auto site = sites.CreateBuildInfo(*ItemRows::GetItemInfoById(id), cell);
        site->state = state;
        site->currentTime = Clock::Now();
        return site;
    };
    // Asks the dialog's button for the way and looks half a second later for an arrow on an item
    // with this id. The answer is kept before five more seconds are played, which set this
    // question apart from the next one.
    auto isLedTo = [&](const char* id) {
        League().Open();
        Play(1);
        Scene::Find("ArenaDlg")->Send("ClickGo");
        Play(0.5f);
        const auto things = board.GetItemListById(id);
        const bool led = std::ranges::any_of(things, [](const Object* thing) { return bool(thing->Find("jianTou")); });
        Play(5);
        return led;
    };
    // The loop runs over a copy, because RemoveBuildInfo changes the list itself.
    for (const auto& site : std::vector(sites.m_buildList))
        sites.RemoveBuildInfo(site);
    // The three targets are taken away in order of preference: a waiting site comes before items
    // that can be merged into a building, and those come before a site that is already being
    // built. The running site stands there from the start, so the first two answers show that it
    // is passed over.
    putSite("250", BuildInfo::Running)->leftTime = 3600;
    const auto waiting = putSite("252", BuildInfo::Waiting);
    EXPECT_TRUE(isLedTo("252"));
    sites.RemoveBuildInfo(waiting);
    for (int i = 0; i < 3; ++i)
        board.CreateItemByPosition("240", {});
    EXPECT_TRUE(isLedTo("240")) << "what they make has to be built";
    board.RemoveAllItemById("240");
    EXPECT_TRUE(isLedTo("250"));
}

TEST_F(ArenaTest, WhoeverHasEnoughPointsInTimeMayJoin) {
    int needed = League().Rules()->scores;
    League().run->curScores = needed - 1;
    EXPECT_FALSE(League().MayJoin());
    EXPECT_EQ(League().Goal(), std::pair(needed - 1, needed)) << "its button shows the way into a team";
    League().run->curScores = needed;
    EXPECT_TRUE(League().MayJoin());
    // Leaves exactly one day, the last moment at which joining is allowed. One second more and the
    // same points no longer suffice, and Goal turns from the points for joining to the next aim.
    Clock::Shift(League().LeftTime() - Clock::kDay);
    EXPECT_TRUE(League().MayJoin()) << "a whole day is left";
    Clock::Shift(1);
    EXPECT_FALSE(League().MayJoin());
    EXPECT_EQ(League().Goal().second, League().Next());
}

TEST_F(ArenaTest, ItsButtonCountsToTheEndOfJoiningUntilOneIsInATeam) {
    auto shows = [] { return SideButtons::Of("arenaBtn")->Find("time")->GetDown<Label>(true)->GetText(); };
    constexpr int kLeft = 780;
    // Moves the start back so that a day and 780 seconds are left. Joining closes one day before
    // the end, so the button should count down those 780 seconds, and it reads 779 after the first
    // one.
    League().run->openTime -= League().LeftTime() - Clock::kDay - kLeft;
    GiftTrack::changed();
    Play(1);
    EXPECT_EQ(shows(), TimeUtil::FormaTimeToEntrance(kLeft - 1));
    League().run->teamId = 7;
    // The field was written directly, so the change has to be announced by hand.
    GiftTrack::changed();
    Play(1);
    // About 778 seconds more than a day are left by now, yet the text is the same as for a whole
    // day, since the label leaves the smaller part out.
    const std::string season = TimeUtil::FormaTimeToEntrance(Clock::kDay);
    EXPECT_EQ(shows(), season);
    League().run->teamId = 0;
    GiftTrack::changed();
    // With 778 seconds left for joining, 780 pass. Without a team the button now has to show the
    // rest of the season instead of a time that has run out.
    Clock::Shift(kLeft);
    Play(2);
    EXPECT_EQ(shows(), TimeUtil::FormaTimeToEntrance(int(League().LeftTime()))) << "too late to join";
}

TEST_F(ArenaTest, TestersHaveTeamsOfTheirOwn) {
    // What the calendar calls the season, and under which number its teams come together
    for (auto [entry, number] : {std::pair{112, 112}, {1037, 112}, {1038, 1111}, {1041, 1114}, {1042, 112}, {1112, 1112}}) {
        League().run->activity_id = entry;
        EXPECT_EQ(League().TeamNumber(), number) << entry;
    }
}

TEST_F(ArenaTest, EveryLeagueHasRulesGiftsAndPrizes) {
    // The leagues are consecutive numbers from Build to Stamina, so one added outside these two
    // wouldn't be looked at here.
    for (int league = ArenaEvent::Build; league <= ArenaEvent::Stamina; ++league)
        for (int level = 1; level <= ArenaEvent::kLevels; ++level) {
            League().run->actiyityId = league;
            League().run->level = level;
            ASSERT_TRUE(League().Rules());
            EXPECT_EQ(League().Gifts().size(), 5u);
            // Places up to upRank rise and those up to keepRank stay. Were the two equal, nobody
            // could stay on a level.
            EXPECT_LT(League().Rules()->upRank, League().Rules()->keepRank);
            for (int place : {1, 2, 3, 4})
                EXPECT_GE(League().PrizeOf(place).size(), 3u);
        }
}

TEST_F(ArenaTest, PlacesDecideWhereTheNextSeasonBegins) {
    struct Case {
        int level, place, then;
    };
    // Level 3 shows both borders: place 7 rises and 8 stays, 17 stays and 18 falls. The ends hold,
    // as nobody falls below 1 or rises above 7, and place 0, which means that none is known,
    // changes nothing.
    for (auto [level, place, then] : {Case{1, 1, 2}, {1, 20, 1}, {3, 7, 4}, {3, 8, 3}, {3, 17, 3}, {3, 18, 2}, {7, 1, 7}, {7, 20, 6}, {4, 0, 4}}) {
        Store::SetInt("arenaLevel", level);
        League().run->level = level;
        // MoveOn works once for a season, so the mark is taken back for each case. The second call
        // below finds it set and returns 0.
        League().run->isLevelChange = false;
        Place(place);
        // The first case ends the season; the later ones find it over and needn't move the clock
        // again.
        if (League().IsOpen())
            Clock::Shift(3 * Clock::kDay);
        League().MoveOn();
        EXPECT_EQ(ArenaEvent::Level(), then) << level << ": " << place;
        EXPECT_EQ(League().MoveOn(), 0) << "once";
    }
}

// The others may have gone on since the game heard of the places last.
TEST_F(ArenaTest, WhoClosesTheSkyTooSoonStillGetsTheirPrize) {
    Place(17);
    End();
    League().Open();
    Play(1);
    Close("ArenaDlg");
    Play(3);
    ASSERT_TRUE(League().HasRun()) << "the places aren't known yet";
    // The place changes from 17 to 1 while the event still waits for the last word. The prize must
    // go by what is known when the wait ends, not by what was known when the dialog was closed.
    League().run->curRank = 1;
    Play(32);
    EXPECT_TRUE(Scene::Find("Canvas/ArenaRewardDlg"));
}

TEST_F(ArenaTest, ASeasonEndsWithAPrizeAndTheNextLeague) {
    // The player's level is stored apart from the one the season is played on, so both are set.
    // Place 2 then leads from 6 to 7.
    Store::SetInt("arenaLevel", 6);
    League().run->level = 6;
    Place(2);
    League().run->curScores = 300;
    // What is due is the prize for the place and each gift whose points were reached. It is worked
    // out now, since the run is gone at the end.
    auto prize = League().PrizeOf(2);
    for (const auto& gift : League().Gifts())
        if (gift.needed <= 300)
            prize.insert(prize.end(), gift.rewards.begin(), gift.rewards.end());
    Ledger before = Owned();
    End();
    Play(32);  // nobody answers, so the last place counts
    ASSERT_TRUE(Scene::Find("Canvas/ArenaRewardDlg"));
    TakePicture("league_prize");
    TapOn("ArenaRewardDlg/view/button");
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/SegmentChangeDialog"));
    TakePicture("league_up");
    TapOn("SegmentChangeDialog/view/button");
    Play(1);
    TapOn("ArenaDlg/view/close");  // takes the gifts
    Play(1);
    TapOn("ArenaDlg/view/close");
    Quiet();
    EXPECT_FALSE(League().HasRun());
    EXPECT_EQ(ArenaEvent::Level(), 7);
    Has(before, prize);
}

TEST_F(ArenaTest, WhoeverIsKilledInTheMiddleGetsItOnce) {
    Place(1);
    League().run->lastRank = 1;
    auto prize = League().PrizeOf(1);
    for (const auto& gift : League().Gifts())
        if (gift.needed <= 100)
            prize.insert(prize.end(), gift.rewards.begin(), gift.rewards.end());
    // The fields above were written directly; without saving them, Enter would bring back an older
    // run.
    League().run.Save();
    Ledger before = Owned();
    End();
    Play(32);
    TapOn("ArenaRewardDlg/view/button");
    // The game starts again after the prize was taken but before the change of level was
    // confirmed. The rest has to follow from the saved run, without paying the prize a second
    // time.
    Enter();
    Play(32);
    Quiet(true);
    EXPECT_FALSE(League().HasRun());
    EXPECT_EQ(ArenaEvent::Level(), 2);
    Has(before, prize);
}

// Many things wait to be seen, and visits are short.
TEST_F(ArenaTest, ASeasonWhoseEndNobodySawMakesWayForTheNext) {
    Place(1);
    // Place has just set 100 points, so this has to come after it. With the points of the last
    // gift, all of them are due.
    League().run->curScores = League().Gifts().back().needed;
    auto prize = League().PrizeOf(1);
    for (const auto& gift : League().Gifts())
        prize.insert(prize.end(), gift.rewards.begin(), gift.rewards.end());
    const Ledger before = Owned();
    const size_t planes = Deliveries::Main().List().size();
    End();
    for (int second = 0; second < 20; ++second)  // nobody tells the last places
        Hooks::eachSecond();
    TimedEvent::EachSecond();
    Clock::Shift(Clock::kDay);
    CommondInfo::activityDic.Clear();
    Announce(ArenaEvent::Stamina);
    EXPECT_EQ(League().run->actiyityId, ArenaEvent::Merge) << "its page may still come, as long as the next one can be joined tomorrow";
    // On the fifth day after the end was forced the old season can wait no longer: it is settled
    // without any dialog, and the new one starts on level 2, to which first place has led.
    Clock::Shift(Clock::kDay);
    TimedEvent::EachSecond();
    TimedEvent::EachSecond();
    EXPECT_EQ(League().run->actiyityId, ArenaEvent::Stamina);
    EXPECT_EQ(League().run->level, 2);
    Has(before, prize);
    EXPECT_EQ(Deliveries::Main().List().size(), planes + 2) << "one with all gifts, and one with the prize";
    Play(3);
    EXPECT_FALSE(Scene::Find("Canvas/ArenaDlg")) << "that of the last one was asked for";
}

TEST_F(ArenaTest, PagesCanBeReadInEveryLanguage) {
    ReadInManyLanguages({"ArenaDlg", "ArenDescDlg", "ArenaGradeDialog", "RankDescDialog"});
}

TEST_F(ArenaTest, AnEndUnderTheOpenDialogPaysOnce) {
    Place(15);  // no prize for that
    // With this list empty no gift counts as taken, so each one up to 100 points is still due.
    League().run->scoreRewardList = {};
    std::vector<ItemReawrdInfo> due;
    for (const auto& gift : League().Gifts())
        if (gift.needed <= 100)
            due.insert(due.end(), gift.rewards.begin(), gift.rewards.end());
    // With nothing due, the comparison at the end would pass without having looked at anything.
    ASSERT_FALSE(due.empty());
    League().Open();
    Play(2);
    Ledger before = Owned();
    Clock::Shift(3 * Clock::kDay);
    Play(40);
    ASSERT_TRUE(Scene::Find("Canvas/SegmentChangeDialog")) << "also without a connection";
    ASSERT_TRUE(League().HasRun());
    // The run still exists while its last dialogs are open, but the season is over: more work must
    // not bring further gifts.
    League().AddPoints(1000);
    EXPECT_EQ(League().Points(), 100);
    TapOn("SegmentChangeDialog/view/button");
    Play(1);
    // The first tap takes the gifts and the second closes the dialog. No time passes between them,
    // so a gift that could be taken twice would show.
    TapOn("ArenaDlg/view/close");
    TapOn("ArenaDlg/view/close");
    Quiet();
    EXPECT_FALSE(League().HasRun());
    Has(before, due);
}

TEST_F(ArenaTest, ATapOnTheBasketTakesTheParcelsInIt) {
    League().run->scoreRewardList = {};
    League().AddPoints(League().Gifts().front().needed);
    Object* sky = League().Open();
    Play(2);
    TakePicture("league_basket");
    ASSERT_TRUE(League().HasReward());
    Tap(sky->Find("view/sky/content/flyers")->ChildAt(0)->Find("parcels")->Position());
    EXPECT_FALSE(League().HasReward());
}

TEST_F(ArenaTest, FromItsThirdStreetOnTheTownLooksOn) {
    FairytownDataCtl& town = FairytownDataCtl::Instance();
    auto open = [&](int area) { town.fairytownData->AddFairytownAreaInfo(area)->mapisopen = true; };
    town.fairytownData->isopen = true;
    open(1);
    open(2);
    Object* sky = League().Open();
    Play(2);
    EXPECT_FALSE(sky->Find("view/town")->Active() || sky->Find("view/folk")->Active());
    Close("ArenaDlg");
    // Each round opens one more street and takes another width, so the town is also seen on a
    // narrow and on a wide screen. The figure in the street follows the newest area: 3 gives 1510,
    // 10 gives 1580 and 14 gives 1620.
    for (auto [area, width] : {std::pair{3, 1000}, {10, 1624}, {14, 1334}}) {
        open(area);
        Window::Resize(width, 750);
        Frames(1);
        sky = League().Open();
        Play(2);
        EXPECT_TRUE(sky->Find("view/town")->Active());
        EXPECT_TRUE(sky->Find("view/folk")->Active());
        EXPECT_EQ(LeagueGuests::street().folk, Wardrobe::FigureOf(area * 10 + 1480));
        LooksRight(*sky);
        TakePicture("league_town" + ToText(area));
        Close("ArenaDlg");
    }
    Object* rules = DialogManager::Open("ArenDescDlg");
    Play(1);
    EXPECT_TRUE(rules->Find("view/folk")->Active()) << "the first street isn't whole yet";
    TakePicture("league_rules");
}

// With the game's own server
TEST_F(ArenaTest, ATeamFliesTogetherAndLateAnswersHarmNobody) {
    TestStore store;
    League().run->activity_id = 500;  // which has begun on a server that is new
    // Points are enough to ask for a team; Settle then lets the server's answers arrive before
    // anything is checked.
    League().AddPoints(300);
    TestStore::Settle();
    ASSERT_TRUE(League().InTeam());
    EXPECT_EQ(League().Members().size(), 20u);
    EXPECT_EQ(League().run->curRank, 1);
    for (int width : {1000, 1624, 1334}) {
        Window::Resize(width, 750);
        Frames(1);
        Object* sky = League().Open();
        Play(3);
        LooksRight(*sky);
        TakePicture("league_sky" + ToText(width));
        // Scrolled this far from the player's own place, the page has to show them in a mark of
        // its own.
        sky->At<ScrollView>("view/sky").SetPosition(0.55f);
        EXPECT_TRUE(sky->Find("view/me")->Shown()) << "one always sees where one is";
        TakePicture("league_below" + ToText(width));
        Close("ArenaDlg");
        Quiet();
    }
    TakePicture("league_map");

    // Points that the line has lost arrive all the same.
    TestStore::Settle();  // closing the dialog tells them once more
    // One single call fails, so the 50 points are counted in the game but the team's list still
    // holds the old sum. The ticks below give the event time to tell them again.
    store.server.Break("v1/ActivityTeam/joinTeamToRefreshIntegral", {.status = 500, .times = 1});
    League().AddPoints(50);
    TestStore::Settle();
    auto told = [] {
        return std::ranges::any_of(League().Members(), [](const auto& member) { return member->integral == League().run->curScores; });
    };
    EXPECT_FALSE(told());
    for (int second = 0; second < 30; ++second)
        Hooks::eachSecond();
    TestStore::Settle();
    EXPECT_TRUE(told());

    // The place that counts is the last one that the server tells, not what the game knew.
    League().run->curRank = 17;
    League().run->scoreRewardList = {40, 120, 300};
    Clock::Shift(3 * Clock::kDay);
    TimedEvent::EachSecond();
    EXPECT_FALSE(League().PlacesStand());
    Play(1.5f);
    TestStore::Settle();
    Play(4);
    EXPECT_TRUE(Scene::Find("Canvas/ArenaRewardDlg"));
    EXPECT_EQ(League().run->curRank, 1);
    Quiet();

    // An answer that is still on its way when the season is gone
    Begin(ArenaEvent::Merge);
    League().run->teamId = 1;
    // The question is sent while a run exists, and the run is dropped before Settle delivers the
    // answer. The answer must neither need the run nor bring it back.
    League().Look();
    League().run.OnNeverMet();
    TestStore::Settle();
    EXPECT_FALSE(League().HasRun());
}
