/*
 * Drives the one shared BinguoEvent, reached through Hotel(), with a hotel of 25 rooms in five
 * rows of five: points turn into eggs, an egg wakes somebody in a room, and a full line of five
 * rooms pays its prize once. SetUp announces the album and then the event, so a test begins with
 * an open run. Tests write into run where real play would take too long. What was paid is checked
 * as the difference between Owned() and a Ledger, which therefore has to be taken before the step
 * that pays.
 */
#include "game/events/bingo/BinguoEvent.h"

#include <iostream>
#include <map>
#include <numeric>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/data/Store.h"
#include "engine/draw/Window.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/play/Readable.h"

namespace {
class BinguoTest : public EventTest {
protected:
    static BinguoEvent& Hotel() { return BinguoEvent::Instance(); }
    void SetUp() override {
        EventTest::SetUp();
        PetSystemCtl::Instance().Record().isOpen = true;
        Announce(BinguoEvent::kAlbum);
        Announce(BinguoEvent::kId);
        Quiet();
        // GoogleTest skips the body of a test whose SetUp fails fatally, so nothing below touches
        // a run that never began.
        ASSERT_TRUE(Hotel().IsOpen());
        Hotel().run->openShow = 1;
    }
    // Adds as many eggs as it uses, so those that a test already had are still there afterwards.
    // The ASSERT leaves only this helper: the calling test is marked as failed but runs on.
    static void WakeAll(int rooms) {
        Hotel().run->qiuNum += rooms;
        for (int i = 0; i < rooms; ++i)
            ASSERT_GT(Hotel().Wake(), 0);
    }
    // Sums by item, because two lines may pay the same one: prizes of 2 and 3 of an item must show
    // up as a gain of 5.
    static std::map<std::string, int> PrizesOf(const std::vector<int>& lines) {
        std::map<std::string, int> prizes;
        for (int line : lines)
            prizes[ToText(BinguoEvent::PrizeOf(line).itemId)] += BinguoEvent::PrizeOf(line).itemNum;
        return prizes;
    }
    // Looks only at the items named in prizes. An empty map checks nothing, so callers must make
    // sure that there are lines to pay.
    static void Has(Ledger before, const std::map<std::string, int>& prizes) {
        for (const auto& [item, count] : prizes)
            EXPECT_EQ(Owned()[item] - before[item], count) << item;
    }
};
}

TEST_F(BinguoTest, PacksOfCardsBringEggs) {
    Hotel().run->jifenSum = 7;
    Hotel().AddPoints(25);
    // An egg costs ten points: 7 + 25 = 32 makes three eggs and leaves 2.
    EXPECT_EQ(Hotel().run->qiuNum, 3);
    EXPECT_EQ(Hotel().run->jifenSum, 2);
    Rewards::Grant({{12011, 1}, {12013, 1}, {12015, 1}});
    // The packs add 35 points to the 32. Eggs times ten plus the rest is 67 however the points
    // came in.
    EXPECT_EQ(Hotel().run->qiuNum * 10 + Hotel().run->jifenSum, 32 + 2 + 8 + 25);
    Play(4);
    TakePicture("bingo_packs");
    Quiet();
    TakePicture("bingo_button");
}

// Each room belongs to its floor and its column, and the corners and the middle to diagonals.
TEST_F(BinguoTest, TwelveLinesHaveBreakfast) {
    std::map<int, int> lines;
    for (int line = 0; line < BinguoEvent::kLines; ++line) {
        for (int room : BinguoEvent::RoomsOf(line))
            ++lines[room];
        EXPECT_TRUE(ItemRows::GetItemInfoById(ToText(BinguoEvent::PrizeOf(line).itemId))) << line;
    }
    EXPECT_EQ(lines.size(), 25u);
    EXPECT_EQ(lines[13], 4);
    EXPECT_EQ(lines[5], 3);
    EXPECT_EQ(lines[2], 2);
    // Neighbours differ by 1 on a floor, by 5 in a column, and by 6 or 4 on the diagonals. The
    // order of the lines matters beyond this test, as getRewardList keeps paid lines by these
    // numbers.
    EXPECT_EQ(BinguoEvent::RoomsOf(0), (BinguoEvent::Line{21, 22, 23, 24, 25}));
    EXPECT_EQ(BinguoEvent::RoomsOf(5), (BinguoEvent::Line{1, 7, 13, 19, 25}));
    EXPECT_EQ(BinguoEvent::RoomsOf(10), (BinguoEvent::Line{5, 10, 15, 20, 25}));
    EXPECT_EQ(BinguoEvent::RoomsOf(11), (BinguoEvent::Line{5, 9, 13, 17, 21}));
}

// With each of them the sixth egg brings a breakfast, also to whoever has little time.
TEST_F(BinguoTest, EveryCardComesBeforeOneComesAgain) {
    std::set<int> cards;
    for (int run = 0; run < 8; ++run) {
        // The first card is the one that SetUp began with, so only seven new runs are needed for
        // eight cards.
        if (run > 0)
            BeginAgain(Hotel().run);
        cards.insert(Hotel().run->index);
        WakeAll(5);
        EXPECT_FALSE(Hotel().HasReward()) << Hotel().run->index;
        WakeAll(1);
        EXPECT_TRUE(Hotel().HasReward()) << Hotel().run->index;
    }
    EXPECT_EQ(cards.size(), 8u);
    BeginAgain(Hotel().run);
    // The ninth run finds every card used. The stored text then holds its index alone, which shows
    // that the list was started afresh.
    EXPECT_EQ(Store::Text("binguoindex"), ToText(Hotel().run->index)) << "a new round";
}

TEST_F(BinguoTest, AnEggWakesSomebodyAndALineIsPaidOnce) {
    WakeAll(6);
    // Taken before the dialog opens, since afterwards these lines are paid and no longer ready.
    auto lines = Hotel().ReadyLines();
    Ledger before = Owned();
    Hotel().run.Read();  // the game was killed while the egg flew
    Hotel().Open();
    Play(2);
    TakePicture("bingo_line");
    Hotel().run->qiuNum = 1;
    TapOn("BinguoDlg/view/act");
    Play(1.6f);
    TakePicture("bingo_egg");
    Play(1);
    TakePicture("bingo_awake");
    Close("BinguoDlg");
    Quiet();
    // The seventh egg may complete a further line, which is paid as well. AddOnce keeps those
    // already listed from being counted twice.
    for (int line : Hotel().run->getRewardList)
        AddOnce(lines, line);
    Has(before, PrizesOf(lines));
    EXPECT_TRUE(Hotel().ReadyLines().empty());
}

// A newer game may have another order for the same card.
TEST_F(BinguoTest, WhoeverIsAwakeStaysSoAndAnEggWakesAnother) {
    // A room named twice, one beyond 25 and an empty entry are dropped on reading; the others keep
    // their order. Three stay awake, so 22 more fill the hotel.
    Hotel().run->chosedNum = {"25", "3", "3", "99", "7", ""};
    Hotel().run.Save();
    Hotel().run.Read();
    EXPECT_EQ(Hotel().run->chosedNum, (std::vector<std::string>{"25", "3", "7"}));
    WakeAll(22);
    EXPECT_EQ(Hotel().ReadyLines().size(), 12u);
}

TEST_F(BinguoTest, AHotelThatIsAwakeStaysSo) {
    WakeAll(25);
    Hotel().run->qiuNum = 3;
    EXPECT_EQ(Hotel().ReadyLines().size(), 12u);
    EXPECT_EQ(Hotel().run->chosedNum.back(), "25") << "the sloth";
    Ledger before = Owned();
    Hotel().Open();
    Play(3);
    TakePicture("bingo_all");
    EXPECT_FALSE(Scene::Find("BinguoDlg")->Find("view/act")->Active()) << "nobody is left to be woken";
    // Eggs are not used up while the dialog is open. Closing it ends the run and turns each of the
    // three into 5 of item 2015.
    EXPECT_EQ(Hotel().run->qiuNum, 3);
    TapOn("BinguoDlg/view/close");
    Quiet();
    std::vector<int> all(12);
    std::iota(all.begin(), all.end(), 0);
    Has(before, PrizesOf(all));
    EXPECT_EQ(Owned()["2015"] - before["2015"], 15) << "the eggs that nobody needed";
    EXPECT_FALSE(Hotel().HasRun());
    // Gives the event a chance to begin a new run, which it must not take.
    TimedEvent::EachSecond();
    EXPECT_FALSE(Hotel().HasRun()) << "not again this week";
}

TEST_F(BinguoTest, ItEndsWithTheAlbumAndPaysWhatWaits) {
    EXPECT_LE(Hotel().LeftTime(), 7 * Clock::kDay);
    WakeAll(11);
    auto lines = Hotel().ReadyLines();
    ASSERT_FALSE(lines.empty());
    Ledger before = Owned();
    Clock::Shift(8 * Clock::kDay);
    Quiet();
    EXPECT_FALSE(Hotel().HasRun());
    Has(before, PrizesOf(lines));
    Announce(BinguoEvent::kId, 4 * Clock::kDay);
    EXPECT_FALSE(Hotel().HasRun()) << "too late to begin";
    Clock::Shift(20 * Clock::kDay + 1);
    Announce(BinguoEvent::kId);
    EXPECT_FALSE(Hotel().HasRun()) << "the album ends too soon";
}

// With so many packs a day, and a kill every evening
TEST_F(BinguoTest, EagerPlayersWakeEverybodyAndCasualOnesHaveBreakfast) {
    struct Week {
        int packsADay, linesFrom, linesTo;
    };
    // Only the first element names Week; the bare braces after it take the same type.
    for (auto [packsADay, linesFrom, linesTo] : {Week{2, 1, 4}, {4, 12, 12}}) {
        Hotel().run.OnNeverMet();
        Announce(BinguoEvent::kId);
        std::vector<int> paid;
        // Each day is a minute short, so the seventh still falls within a week that began at the
        // first.
        for (int day = 0; day < 7; ++day, Clock::Shift(Clock::kDay - 60)) {
            // The packs rotate through five kinds: with four a day, day 2 grants 12013, 12014,
            // 12015 and 12011.
            for (int i = 0; i < packsADay; ++i)
                Rewards::Grant({{12011 + (day + i) % 5, 1}});
            while (Hotel().Wake()) {
            }
            for (int line : Hotel().ReadyLines()) {
                EXPECT_FALSE(Hotel().TakeLine(line).empty());
                // Fails if a line is offered again after it was taken, also after the restart that
                // Enter stands for.
                EXPECT_TRUE(AddOnce(paid, line));
            }
            Frames(1);
            Enter();
        }
        std::cout << packsADay << " packs a day: " << paid.size() << " lines\n";
        EXPECT_GE(int(paid.size()), linesFrom);
        EXPECT_LE(int(paid.size()), linesTo);
    }
}

TEST_F(BinguoTest, CanBeReadInEveryLanguage) {
    // Seven are awake, so at least one line is complete when the layouts are shown.
    WakeAll(7);
    for (auto [language, width] : {std::pair{"dy", 1000}, {"ry", 1624}, {"fy", 1334}, {"yy", 1334}})
        for (const char* layout : {"BinguoDlg", "BinguoShow"}) {
            SCOPED_TRACE(language);
            Speak(language);
            Window::Resize(width, 750);
            Frames(1);
            Object* dialog = DialogManager::Open(layout);
            Play(1.5f);
            LooksRight(*dialog);
            TakePicture(std::string(layout) + ToText(width) + language);
            Close(dialog->Name());
        }
}
