/*
 * Takes two small events through their whole life on a real map: announced, joined, looked at,
 * ended, paid and forgotten. Time passes by Clock::Shift, and TimedEvent::EachSecond makes the
 * events notice it, while Frames lets the popup queue show what waits. An ended run isn't dropped
 * at once: it is kept until its player has seen the end, and what was won is paid then. The tests
 * therefore compare coins and HasRun before and after a dialog closes, and call Enter where the
 * game would be started again.
 */
#include "game/calendar/TimedEvent.h"

#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/calendar/EventTest.h"

namespace {

struct FairInfo {
    int64_t openTime = 0;
    int loaves = 0, mugs = 0;
    RECORD(FairInfo, openTime, loaves, mugs);
};

constexpr int kFair = 901, kPopup = 9010;
constexpr const char* kBread = "4016";  // no other event takes it away
constexpr int64_t kHour = 3600;

// Loaves are worth a coin each, and mugs that are left five.
class Fair : public EventOf<FairInfo> {
public:
    // A run can be joined until 20 hours after its start and ends 24 hours after it, whenever the
    // player joined. Who comes in the last second of the window still has four hours and a second.
    Fair()
        : EventOf({.ids = {kFair}, .length = 24 * kHour, .window = 20 * kHour, .dialog = "OpenPreviewDlg", .popup = kPopup,
                   .help = "BalloonHelpDlg", .gift = Tells::Each, .rest = "BeerGameEndDlg", .removed = {kBread}},
                  "fairInfo", {990, "fairInfo"}) {}
    // Loaves that haven't been paid make the event show its own dialog at the end. Mugs don't
    // count here: they are reported by Left and shown in the rest dialog.
    bool HasReward() const override { return run->loaves > 0; }
    using EventOf::Reached;

    // Count how often the board was reported ready and the player was led to the start, since
    // neither leaves another trace.
    int visits = 0, led = 0;

protected:
    void BoardStands() override { ++visits; }
    void LeadIn() override { ++led; }
    // Adds one coin per loaf, so a second payment of the same run would show in the player's gold.
    void PayRest() override { GameData::Instance().playInfo->gold += run->loaves; }
    std::vector<ItemReawrdInfo> Left() const override { return {{1720, run->mugs}}; }
};

// Changes things for which the game has no rule.
class Market : public TimedEvent {
public:
    // It has no ids and may never begin by the calendar. Its run is there from the moment it is
    // constructed, as start is set to the present.
    Market() : TimedEvent({.length = kHour, .mayBegin = [] { return false; }, .changed = {"92"}}) {}
    int64_t start = Clock::Now();

protected:
    int64_t OpenTime() const override { return start; }
    void Begin(int64_t begun, const ActivityServerInfo&) override { start = begun; }
    // A start of 0 stands for no run.
    void Forget() override { start = 0; }
};

class TimedEventTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        // Level 7 is enough for the fair to begin, and level 6 isn't, as the first test shows.
        player().playerLevel = 7;
        player().isOpenExtraWorkerFirst = true;
        GameData::Instance().playInfo.Save();
    }
    // What shows itself is looked at for a second, and closed.
    static std::vector<std::string> Shown() {
        std::vector<std::string> names;
        for (int i = 0; i < 6; ++i) {
            Frames(60);
            for (Object* part : Scene::Find("Canvas")->Children())
                if (part->Get<BaseDialog>()) {
                    names.push_back(part->Name());
                    part->Destroy();
                }
        }
        return names;
    }
    // Replaces the fair's entry in the calendar and lets the events look at it at once. The starts
    // are times in seconds with commas between them.
    void Announce(const std::string& starts, int scope = 1) {
        auto entry = std::make_shared<ActivityServerInfo>();
        entry->activity_number = kFair;
        entry->activity_time = starts;
        entry->scope = scope;
        CommondInfo::activityDic[kFair] = entry;
        TimedEvent::EachSecond();
    }
    bool Waits() { return Scene::Find<PopupQueue>()->IsInDlg(kPopup, kPopup); }
    // A negative number gives a time that is still to come.
    static std::string Ago(int64_t seconds) { return ToText(Clock::Now() - seconds); }

    Fair fair;
};

}

TEST_F(TimedEventTest, BeginsWithTheEarliestStartThatCanStillBeJoined) {
    struct Case { std::string starts; int64_t ago; };
    // Texts without a time, a start in one second and a start exactly 20 hours old begin nothing,
    // while one second less than 20 hours does. Of the three starts in the last case, the one 50
    // hours old is too late, and the older of the other two wins: 23 hours are left.
    for (const Case& c : {Case{"", -1}, {"soon", -1}, {Ago(-1), -1}, {Ago(20 * kHour), -1}, {Ago(20 * kHour - 1), 20 * kHour - 1},
                          {Ago(0) + "," + Ago(50 * kHour) + "," + Ago(kHour), kHour}}) {
        fair.run.Clear();
        // Each case needs a fair that hasn't been played, or an earlier run would keep the next
        // from beginning.
        ForgetRuns();
        Announce(c.starts);
        EXPECT_EQ(fair.IsOpen(), c.ago >= 0) << c.starts;
        EXPECT_EQ(fair.LeftTime(), c.ago < 0 ? 0 : 24 * kHour - c.ago);
    }
    EXPECT_TRUE(Waits());
    fair.run.Clear();
    Announce(Ago(0), 3);
    EXPECT_FALSE(fair.IsOpen()) << "on other phones only";
    player().playerLevel = 6;
    Announce(Ago(0));
    EXPECT_FALSE(fair.IsOpen());
}

TEST_F(TimedEventTest, WhatWasWonIsPaidOnceWhenItIsOver) {
    fair.run = std::make_shared<FairInfo>();
    // The run is made by hand and saved, without an entry in the calendar, so it has to end by its
    // own start and length.
    fair.run->openTime = Clock::Now();
    fair.run->loaves = 5;
    fair.run.Save();
    int coins = player().gold;
    Clock::Shift(24 * kHour);
    Enter();  // the end came while the game was closed
    // Two seconds, as the end must neither pay by itself nor be asked for in a way that pays
    // twice.
    TimedEvent::EachSecond();
    TimedEvent::EachSecond();
    EXPECT_EQ(player().gold, coins) << "the player sees it first";
    ASSERT_TRUE(Waits());
    Frames(180);
    auto dialog = Scene::Find("PreviewDlg");
    ASSERT_NE(dialog, nullptr);
    dialog->Destroy();
    Frames(2);
    EXPECT_EQ(player().gold, coins + 5);
    // Reads the store again: the run must be gone from there too, or it would be paid once more
    // after the next start.
    fair.run.Read();
    EXPECT_FALSE(fair.run) << "nor does the next start find it";
    Announce(Ago(0));
    EXPECT_TRUE(fair.IsOpen()) << "the next one";
}

TEST_F(TimedEventTest, WhatThePlayerLooksAtStaysUntilTheyLeave) {
    Announce(Ago(0));
    ASSERT_TRUE(fair.Open());
    int coins = player().gold;
    // The end passes twice under the open dialog, once with nothing won and once with five loaves.
    // Even a run without a reward must stay, because the dialog still shows it.
    for (int loaves : {0, 5}) {
        fair.run->loaves = loaves;
        Clock::Shift(24 * kHour);
        TimedEvent::EachSecond();
        ASSERT_TRUE(fair.run);
    }
    Scene::Find("PreviewDlg")->Destroy();
    Frames(80);
    EXPECT_FALSE(fair.run);
    EXPECT_EQ(player().gold, coins + 5);
    EXPECT_FALSE(Scene::Find("PreviewDlg")) << "there is nothing more to see";
}

TEST_F(TimedEventTest, WhatIsOpenedFromItsDialogKeepsItToo) {
    Announce(Ago(0));
    fair.run->loaves = 5;
    Object* dialog = fair.Open();
    // Opened while the fair's dialog is up, so it counts as part of the same visit. The run is let
    // go, and its loaves are paid, when the last of the two has closed.
    Object* list = DialogManager::Open("DialogDec");
    Clock::Shift(24 * kHour);
    TimedEvent::EachSecond();
    EXPECT_FALSE(fair.IsOpen());
    dialog->Destroy();
    Frames(70);
    EXPECT_TRUE(fair.HasRun()) << "the list shows it";
    int coins = player().gold;
    list->Destroy();
    Frames(70);
    EXPECT_FALSE(fair.HasRun());
    EXPECT_EQ(player().gold, coins + 5);
}

TEST_F(TimedEventTest, ItsPlayerIsToldInTurnAlsoAfterAKill) {
    using Names = std::vector<std::string>;
    fair.led = 0;
    Announce(Ago(0));
    fair.run.Save();
    Frames(60);
    Enter();
    Frames(100);
    ASSERT_TRUE(Scene::Find("BalloonHelpDlg"));
    // The game starts again while the first dialog is still open, so that dialog doesn't count as
    // seen and comes again, ahead of the event's own.
    Enter();
    EXPECT_EQ(fair.led, 0);
    EXPECT_EQ(Shown(), (Names{"BalloonHelpDlg", "PreviewDlg"}));
    EXPECT_EQ(fair.led, 1) << "to where it begins, when the map can be seen";
    Enter();
    EXPECT_EQ(Shown(), Names{}) << "there is no news";

    // News of a reached gift brings up the event's dialog without the help, which has been seen.
    fair.Reached(1, 2);
    Frames(40);
    Scene::Find("PreviewDlg")->Destroy();
    Frames(1);
    Store::SetInt("untoldOpenPreviewDlg", 1);  // as if the game had been killed under its dialog
    Enter();
    EXPECT_EQ(Shown(), Names{"PreviewDlg"}) << "a gift that was reached just before the end";
    // Only the first greeting leads the player to the start, not a later gift.
    EXPECT_EQ(fair.led, 1);
}

// Whatever it has waited behind, since before they began to play
TEST_F(TimedEventTest, WhoOpensItHearsAllAtOnce) {
    // The greeting is asked for once with the queue's kDeed and once with a time a day ahead.
    for (int64_t gone : {PopupQueue::kDeed, Clock::Now() + Clock::kDay}) {
        SCOPED_TRACE(gone);
        ForgetRuns();
        Announce(Ago(0));
        Scene::Find<PopupQueue>()->Welcome();
        PopupQueue::AskFor({kPopup, kPopup}, gone);
        // Other dialogs come and go, and the map is tapped, while the greeting keeps waiting.
        for (const char* other : {"SettingDlg", "HelpDlg"}) {
            DialogManager::Open(other);
            Frames(2);
            Scene::Find(other)->Destroy();
        }
        Tap(View::ShownNow().Centre());
        ASSERT_TRUE(Waits());
        // Visiting doesn't jump over the help: it comes first, and the event's dialog follows when
        // it is closed.
        fair.Visit();
        Frames(30);
        ASSERT_TRUE(Scene::Find("BalloonHelpDlg"));
        Scene::Find("BalloonHelpDlg")->Destroy();
        Frames(60);
        EXPECT_TRUE(Scene::Find("PreviewDlg"));
        Shown();
        fair.run.Clear();
    }
}

TEST_F(TimedEventTest, WhoTravelsFromItsDialogIsntGreetedAgain) {
    Announce(Ago(0));
    // The mark in the store says that the greeting is still owed. Opening the dialog by hand has
    // to settle it, or it would come up again after the journey.
    ASSERT_TRUE(Store::Has("untoldOpenPreviewDlg"));
    ASSERT_TRUE(fair.Open());
    Scene::Load("LandActivity701Scene");
    Frames(2);
    Enter();
    EXPECT_EQ(Shown(), std::vector<std::string>{});
}

TEST_F(TimedEventTest, WhatIsLeftBecomesCoinsOnceSeenOrUnseen) {
    // Seen, the seven mugs become 35 coins only with the rest dialog. Unseen, the next run begins
    // first and would overwrite them, so they are paid at once and the dialog merely tells of it.
    // Both ways end with 35 coins, not 70.
    for (bool seen : {true, false}) {
        SCOPED_TRACE(seen);
        PopupQueue::GreetAgain();
        Announce(Ago(0));
        Shown();
        fair.run->mugs = 7;
        int coins = player().gold;
        Clock::Shift(24 * kHour);
        if (seen)
            TimedEvent::EachSecond();
        else  // the next run begins before anybody has looked
            Announce(Ago(0));
        EXPECT_EQ(player().gold, coins + (seen ? 0 : 35));
        EXPECT_EQ(Shown().at(0), "BeerGameEndDlg");
        EXPECT_EQ(player().gold, coins + 35);
        // What is there in the unseen case is the new run.
        EXPECT_EQ(fair.HasRun(), !seen);
        fair.run.Clear();
    }
}

TEST_F(TimedEventTest, WhoTravelsBeforeTheEndIsShownSeesItLater) {
    Announce(Ago(0));
    fair.run->loaves = 5;
    int coins = player().gold;
    DialogManager::Open("SettingDlg");  // has the turn
    Clock::Shift(24 * kHour);
    TimedEvent::EachSecond();
    ASSERT_TRUE(Waits());
    // The change of scene comes before the end has had its turn. The run must outlast it and ask
    // again on the main map, still unpaid.
    Scene::Load("LandActivity701Scene");
    Frames(2);
    Scene::Load("MainScene");
    EXPECT_EQ(player().gold, coins);
    Frames(150);
    if (auto dialog = Scene::Find("PreviewDlg"))
        dialog->Destroy();
    Frames(2);
    EXPECT_EQ(player().gold, coins + 5);
}

TEST_F(TimedEventTest, WhoHasSeenTheEndSeesItOnce) {
    Announce(Ago(0));
    Shown();
    fair.run->mugs = 7;
    fair.run->loaves = 5;
    Clock::Shift(24 * kHour);
    // The player opens the ended fair by hand, which counts as seeing its end. The mugs are still
    // to be shown, so the run stays after the dialog has closed.
    ASSERT_TRUE(fair.Open());
    DialogManager::Open("SettingDlg");  // what is left waits for the map
    Scene::Find("PreviewDlg")->Destroy();
    Frames(2);
    ASSERT_TRUE(fair.HasRun());
    EventManager::dispatchEvent(EventType::INITMAINITEMCOMPLETE);  // they have been on another map
    Shown();
    ASSERT_TRUE(fair.HasRun()) << "they have seen enough";
    PopupQueue::GreetAgain();
    // Only the rest dialog comes. The event's own would be here too if its end hadn't been marked
    // as seen.
    EXPECT_EQ(Shown(), std::vector<std::string>{"BeerGameEndDlg"});
}

TEST_F(TimedEventTest, LeavesTheMapAlsoWhenItsDialogClosesInItsLastSecond) {
    auto& board = *ItemCreateManager::Instance();
    ASSERT_TRUE(board.CreateItemByPosition("4841", {}));
    Announce(Ago(0));
    Object* dialog = fair.Open();
    Clock::Shift(24 * kHour);
    // EachSecond isn't called after the clock has moved, so closing the dialog has to notice the
    // end and clear the map by itself.
    dialog->Destroy();
    Frames(1);
    EXPECT_FALSE(fair.HasRun());
    EXPECT_FALSE(board.GetItemByItemType(kBread));
}

TEST_F(TimedEventTest, LeavesAlsoAFullMapWhileThePlayerIsAway) {
    auto& board = *ItemCreateManager::Instance();
    Announce(Ago(0));
    for (int i = 0; i < 5; ++i)
        ASSERT_TRUE(board.CreateItemByPosition("4841", {}));
    fair.run.Save();
    // Neither the calendar nor a running game tells of the end: the saved run is all that is left
    // to go by when the player returns.
    CommondInfo::activityDic.Clear();
    Clock::Shift(24 * kHour);
    Enter();
    Frames(100);
    EXPECT_FALSE(fair.HasRun());
    // The board is asked for anew, since the reference above was taken before Enter.
    EXPECT_FALSE(ItemCreateManager::Instance()->GetItemByItemType(kBread));
}

TEST_F(TimedEventTest, AClockThatIsPutBackAndForthChangesNothing) {
    Announce(Ago(0));
    const int64_t left = fair.LeftTime();
    auto shift = [](int64_t seconds) {
        Clock::Shift(seconds);
        TimedEvent::EachSecond();
    };
    // The run has just begun, so 24 hours are left. With the clock put back by one hour the plain
    // difference would give 25, so the time left has to stop at the full length, and it must be
    // the same again when the clock returns.
    for (int64_t back : {kHour, 25 * kHour, 10000 * kHour}) {
        shift(-back);
        EXPECT_EQ(fair.LeftTime(), left) << back;
        shift(back);
        EXPECT_EQ(fair.LeftTime(), left) << back;
    }
}

// It began while the clock was ahead; now that it is right, the event ends in its time.
TEST_F(TimedEventTest, BeginsAnewByTheTrueTime) {
    Announce(Ago(0));
    const int64_t left = fair.LeftTime();
    Clock::Shift(-500 * kHour);
    // The run's start now lies 500 hours ahead of a time that is known to be true. It has to count
    // from the present, or it would last those hours longer.
    Clock::LearnTrueTime(Clock::Now());
    TimedEvent::EachSecond();
    EXPECT_EQ(fair.LeftTime(), left);
    Clock::Shift(left - 1);
    EXPECT_TRUE(fair.IsOpen());
    // One second before the end it was open, so two more seconds put it one second past.
    Clock::Shift(2);
    EXPECT_FALSE(fair.IsOpen());
}

TEST_F(TimedEventTest, KeepsToTheMainMap) {
    Announce(Ago(0));
    fair.visits = 0;
    Enter();
    Frames(60);
    EXPECT_EQ(fair.visits, 1);
    // The message that the board is ready counts as a visit on the main map, but not from the
    // other scene below.
    EventManager::dispatchEvent(EventType::INITMAINITEMCOMPLETE);
    EXPECT_EQ(fair.visits, 2);
    Scene::Load("LandActivity701Scene");
    Frames(2);
    EventManager::dispatchEvent(EventType::INITMAINITEMCOMPLETE);  // of another map's board
    EXPECT_EQ(fair.visits, 2);
}

TEST_F(TimedEventTest, FestivalsDressTheMap) {
    constexpr int kChristmas = 61;
    int& look = GameData::Instance().isChristmas;
    auto snowman = [] {
        Frames(61);
        // The map is entered again before looking, so that it is dressed by the calendar as it
        // stands then.
        Enter();
        return Scene::Find("mainbg/snowman") != nullptr;
    };
    auto entry = std::make_shared<ActivityServerInfo>();
    entry->activity_time = Ago(kHour);
    // The length in days. The festival began an hour ago, so 21 days later it has been over for an
    // hour.
    entry->activity_param = "21";
    entry->scope = 1;
    CommondInfo::activityDic[kChristmas] = entry;
    EXPECT_TRUE(snowman());
    Clock::Shift(21 * 24 * kHour);
    EXPECT_FALSE(snowman());
    EXPECT_EQ(look, 0);
    EXPECT_EQ(Store::Int64("christmasClosetime"), 0);
}

TEST_F(TimedEventTest, WhatItsEndChangesNeedsNoOtherRule) {
    constexpr const char* kThing = "1090";
    auto& board = *ItemCreateManager::Instance();
    // Puts the thing on the first idle place of the main map.
    auto put = [&] { board.CreateItemByIdLocal(kThing, GlobalManager::mainMapCtl().idleList[0]->localPos); };
    auto lies = [&] { return board.GetItemByItemId(kThing) != nullptr; };
    {
        // The block ends the market's life before the last check, so its hold on the things it
        // changes has to go with it.
        Market market;
        put();
        board.ChangeItemByType("92");
        EXPECT_TRUE(lies()) << "it is played with";
        // The market lasts exactly an hour, and its end has to apply the change that was held back
        // while it ran.
        Clock::Shift(kHour);
        TimedEvent::EachSecond();
        EXPECT_FALSE(lies());
        EXPECT_FALSE(market.HasRun());
    }
    put();
    board.ChangeItemByType("92");
    EXPECT_TRUE(lies()) << "the rule has gone with the event";
}
