// Whoever has much when a run ends keeps its worth, and sees it.
#include <set>

#include "EventTest.h"
#include "engine/draw/View.h"
#include "game/calendar/LatePass.h"
#include "game/calendar/PassTrackDlg.h"
#include "game/core/BuildModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/beast/BeastPrinceEvent.h"
#include "game/events/candy/CandySprintEvent.h"
#include "game/events/chapters/IsolaGradeEvent.h"
#include "game/events/christmas/ChristmasEvent.h"
#include "game/events/dice/DiceEvent.h"
#include "game/events/drinks/MakeDrinkEvent.h"
#include "game/events/lanterns/LotteryDrawEvent.h"
#include "game/events/lucky/IsolaActEvent.h"
#include "game/events/pumpkins/DressPumpkinEvent.h"
#include "game/events/riddle/MagicEvent.h"
#include "game/events/tavern/BeerGameEvent.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/shop/passes/MonthlyPass.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"
#include "tests/game/net/TestStore.h"

namespace {
// Most tests take the same path: Begin starts a run, the test puts something into it and notes
// what the player owns, and End lets time run out and waits until the run is gone. What the player
// owns is then compared.
class EndsTest : public EventTest {
protected:
    // Gives null if the event didn't open with this param, so callers check the result or try
    // another one. The id has to be one that TimedEvent::Of knows.
    static TimedEvent* Begin(int id, const char* param = "0,1,5") {
        Announce(id, 0, param);
        // The run has begun by now. An entry left in the list could begin another one after the
        // end.
        CommondInfo::activityDic.Clear();
        Quiet();
        TimedEvent* event = TimedEvent::Of(id);
        return event->IsOpen() ? event : nullptr;
    }
    static void End(const TimedEvent& event) {
        Clock::Shift(event.LeftTime() + 1);
        // Each Quiet plays eight seconds and closes what has opened, so nine of them give up to 72
        // seconds, and the loop stops as soon as the run is gone.
        for (int looks = 0; looks < 9 && event.HasRun(); ++looks)  // an end waits until the map has lain free for half a minute
            Quiet();
        Play(3);
        EXPECT_FALSE(event.HasRun());
        const GameData& game = GameData::Instance();
        // The counters on the screen have to agree with what the player really has once the three
        // seconds are over.
        EXPECT_EQ(game.UIInfo.gold, player().gold);
        EXPECT_EQ(game.UIInfo.zuanShi, player().zuanShi);
    }
    // Time runs out under its open page there.
    static void EndOnIsland(TimedEvent& event) {
        IslandRuns::InitFixLandInfo();
        CommondInfo::NameScene = "LandActivity701Scene";
        Scene::Load(CommondInfo::NameScene);
        Play(1);
        Close("StroyDialogNew");  // its welcome
        // Held by a Ref because the page may close itself when its time is over; it is destroyed
        // below only if it is still there.
        Ref<Object> page = event.Open();
        Clock::Shift(event.LeftTime() + 1);
        Play(2);
        if (page)
            page->Destroy();
        Play(1);
    }
    // A worker is busy with it.
    static void LetBuild(const std::string& thing) {
        // Puts the thing on the tile nearest to the middle, tells the map, and then enters it as a
        // running piece of work. The work is saved so that it outlasts the new start that the test
        // makes.
        GameMapInfoManager& map = GlobalManager::mainMapCtl();
        auto tile = map.GetNearTile({}, 1).front();
        tile->itemId = thing;
        map.UpdateOpenMapDic(tile);
        BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById(thing), tile->localPos)->state = BuildInfo::Running;
        BuildModel::Instance().Save();
        Frames(2);
    }
};
}

// The workers have finished it in time, but nobody was there to see it.
TEST_F(EndsTest, WhatWasBuiltWhileThePlayerWasAwayCounts) {
    constexpr int kSeason = 201, kBalloons = 32, kDragon = 34, kLuckyDays = 37, kDice = 46, kPumpkins = 47, kBuilders = 111;
    // The last two rows repeat an end with the player on the island; the other rows leave onIsland
    // at false.
    const struct {
        int id;
        const char *thing, *prize;
        bool onIsland = false;
    } kCases[] = {{kSeason, "2310", "2404"}, {kBalloons, "10022", "10023"}, {kDragon, "10228", "1920"},
                  {kLuckyDays, "10528", "2092"}, {kPumpkins, "10947", "10961"}, {kBuilders, "2310", "1090"},
                  {kDice, "11047", "11051", true}, {kPumpkins, "10947", "10961", true}};
    for (const auto& [id, thing, prize, onIsland] : kCases) {
        SCOPED_TRACE(id);
        TimedEvent* event = Begin(id, "5,5");
        ASSERT_TRUE(event);
        auto& pumpkins = DressPumpkinEvent::Instance().run;
        if (id == kPumpkins) {
            // The run is moved to its last line, counted from zero, and saved because Enter starts
            // the game anew from the records. The dice below get the same with their sets.
            pumpkins->curLine = DressPumpkinEvent::kLines - 1;
            pumpkins.Save();
        } else if (id == kDice) {
            DiceEvent::Instance().run->scoreLine = DiceEvent::kSets - 1;
            DiceEvent::Instance().run.Save();
        }
        LetBuild(thing);
        // Noted after the thing was placed, so that it doesn't count as something gained.
        Ledger before = Owned();
        if (onIsland)
            EndOnIsland(*event);
        Clock::Shift(event->LeftTime() + 1);
        // The new start comes after the time is up, so the finished work is first met when the run
        // is already over.
        Enter();
        PopupQueue::GreetAgain();
        End(*event);
        // Asking a Ledger for something that isn't in it gives zero, so a prize that the player
        // never had before is compared as well.
        EXPECT_GT(Owned()[prize], before[prize]);
    }
}

TEST_F(EndsTest, PiecesInHandBecomeCoins) {
    constexpr int kPieces = 7, kCoins = 5;
    const struct {
        int id;
        // A function instead of a reference, because the place is looked up only after Begin has
        // started the run that holds it.
        int& (*pieces)();
    } kCases[] = {{35, []() -> int& { return BeastPrinceEvent::Instance().run->candlenum; }},
                  {37, []() -> int& { return IsolaActEvent::Instance().run->changeItemNum; }},
                  {41, []() -> int& {
                       auto& jars = MakeDrinkEvent::Instance().run->yuanliao;
                       // The list may be shorter in a new run; with four entries back() is sure to
                       // exist and means the last kind.
                       jars.resize(4);
                       return jars.back();
                   }},
                  {45, []() -> int& { return IsolaGradeEvent::Instance().run->changeItemNum; }},
                  {49, []() -> int& { return ChristmasEvent::Instance().run->binganNum; }},
                  {54, []() -> int& { return BeerGameEvent::Instance().run->beerNum; }},
                  {55, []() -> int& { return MagicEvent::Instance().run->guoshiNum; }},
                  {55, []() -> int& { return MagicEvent::Instance().run->removeItemNum; }},
                  {57, []() -> int& { return LotteryDrawEvent::Instance().run->quanNum; }}};
    for (const auto& [id, pieces] : kCases) {
        SCOPED_TRACE(id);
        TimedEvent* event = Begin(id);
        ASSERT_TRUE(event);
        pieces() = kPieces;
        const int before = player().gold;
        End(*event);
        // Seven pieces at five coins make 35. More is allowed, since the end may pay for other
        // things too.
        EXPECT_GE(player().gold - before, kPieces * kCoins);
    }
}

TEST_F(EndsTest, LolliesFirstOpenWindows) {
    TimedEvent* event = Begin(48);
    ASSERT_TRUE(event);
    CandySprintEvent::Instance().run->changeItemNum = 20;
    const Ledger before = Owned();
    End(*event);
    // Compares how many different things are owned, not how much of them: a larger amount of
    // something the player already had would not do.
    EXPECT_GT(Owned().size(), before.size()) << "what lay behind them";
}

TEST_F(EndsTest, AllThatWasReachedIsPaidAndSeen) {
    int tracks = 0;
    for (TimedEvent* known : TimedEvent::All()) {
        if (known->GetPlan().ids.empty())
            continue;
        SCOPED_TRACE(known->GetPlan().ids.front());
        TimedEvent* event = Begin(known->GetPlan().ids.front());
        // Begin may have given null. The casts pass that on, so an event that isn't open is
        // skipped together with those that have no track.
        auto* gifts = dynamic_cast<GiftTrack*>(event);
        auto* levels = dynamic_cast<PassTrack*>(event);
        if (!gifts && !levels)
            continue;
        ++tracks;
        for (int gain = 0; gain < 20; ++gain)
            gifts ? gifts->AddPoints(100) : levels->AddPoints(100);
        // Noted only after the 2000 points are in, so any difference comes from the end of the
        // run.
        const Ledger before = Owned();
        End(*event);
        EXPECT_NE(Owned(), before);
    }
    EXPECT_GT(tracks, 20);
}

// Nobody pays for gifts that there is no time to reach.
TEST_F(EndsTest, LateInARunItsPassIsSoldForWhatWasReached) {
    constexpr int kAtOnce = 4013;
    int passes = 0, sales = 0;
    Store::SetInt("passGuide", 9);
    for (TimedEvent* known : TimedEvent::All()) {
        if (!dynamic_cast<PassTrack*>(known))
            continue;
        const int id = known->GetPlan().ids.front();
        SCOPED_TRACE(id);
        if (id == ExplorOpenCtl::id)
            ExplorOpenCtl::Instance().CreateOpenInfo();
        TimedEvent* event = nullptr;
        // The params are tried in turn until one opens the event; from then on the event is kept
        // and Begin isn't called again.
        for (const char* param : {"0,1,5", "5,5", "28"})
            event = event ? event : Begin(id, param);
        ASSERT_TRUE(event);
        auto& track = dynamic_cast<PassTrack&>(*event);
        if (!track.SellsPass())
            continue;
        ++passes;
        // With the whole run ahead the pass is sold for all its levels. With a minute left only
        // the levels already reached count, which are none at first.
        EXPECT_EQ(LatePass::Levels(track), int(track.Levels().size()));
        Clock::Shift(event->LeftTime() - 60);
        EXPECT_EQ(LatePass::Levels(track), 0);
        if (auto page = PartOf<PassTrackDlg>(event->Open())) {  // others have a page of their own for it
            Play(1);
            EXPECT_FALSE(page->At<Object>("view/btns").Find("passBtn")->Active());
            page->OpenJQPanel();
            EXPECT_FALSE(DialogManager::IsOpen(page->pass));
            // Just enough points for one level, so the sale may open now and has to show the gifts
            // of that level alone.
            track.AddPoints(track.NextLevel().second);
            page->OpenJQPanel();
            Play(1);
            auto sale = Scene::Find(page->pass);
            ASSERT_TRUE(sale);
            ++sales;
            EXPECT_EQ(sale->At<Label>("view/desc").GetText(), Texts::Of(kAtOnce));
            EXPECT_EQ(sale->Find(id == MonthlyPass::kId ? "view/reached" : "view/rewards")->ChildCount(), int(track.GiftOf(0, true).size()));
            TakePicture("late" + ToText(id));
        } else {
            // Events without this page need the level too, as the checks below expect exactly one
            // for both.
            track.AddPoints(track.NextLevel().second);
        }
        EXPECT_EQ(LatePass::Levels(track), 1);
        Quiet();
        track.BuyPass();
        // The golden gift of the level reached before the sale can be taken as soon as the pass is
        // bought.
        EXPECT_EQ(track.StateOf(0, true), RewardCell::Ready);
        End(*event);
    }
    EXPECT_GE(passes, 9);
    EXPECT_GE(sales, 3);
}

// The next run is months away.
TEST_F(EndsTest, APassThatOpensNothingComesInGems) {
    const struct {
        int id;
        const char *page, *price;
        int gems;
    } kPasses[] = {{46, "DiceJQ", "4.99", 320}, {47, "DressPumpkinJQ", "voucher_4.99", 320}, {48, "CandySprintJQ", "voucher_4.99", 320},
                   {56, "WhackMoleJQ", "voucher_4.99", 320}, {65, "MergeCakeJQ", "voucher_4.99", 320},
                   {ExplorOpenCtl::id, "ExplorVipBuyDlg", "activity_island_paid_package_2", 448}};
    for (const auto& [id, page, price, gems] : kPasses) {
        SCOPED_TRACE(page);
        TestStore store;
        if (id == ExplorOpenCtl::id)
            ExplorOpenCtl::Instance().CreateOpenInfo();
        else
            Announce(id, 0, "5");
        TimedEvent& event = *TimedEvent::Of(id);
        ASSERT_TRUE(event.IsOpen());
        // Three payments are begun and stay unanswered. They are settled below as first, second
        // and late, the last one when the run is over.
        for (int times = 0; times < 3; ++times) {
            Quiet();
            Object* sale = DialogManager::Open(page);
            Play(1);
            sale->At<PayButton>("view/buyBtn").ClickPay();  // the store is silent
        }
        // Settles one payment and gives the gems it brought. The name is made of page and time,
        // such as DiceJQsecond, so the same words twice mean the same payment twice.
        auto pay = [&, page = page, price = price](const char* time) {
            const int before = player().zuanShi;
            store.Pay(std::string(page) + time, "p", price);
            return player().zuanShi - before;
        };
        // The first payment opens the pass and brings no gems. The second finds it open and brings
        // gems instead, and settling that same one again brings nothing.
        EXPECT_EQ(pay("first"), 0);
        EXPECT_TRUE(dynamic_cast<PassTrack&>(event).HasPass());
        EXPECT_EQ(pay("second"), gems);
        EXPECT_EQ(pay("second"), 0);
        End(event);
        EXPECT_EQ(pay("late"), gems);
        EXPECT_EQ(Store::Text("owedPasses"), "");
        // This test announces without Begin, so the entry is still in the list and has to go
        // before the next pass.
        CommondInfo::activityDic.Clear();
    }
}

// They hold ordinary things. Those that hold an event's own become what these become.
TEST_F(EndsTest, ChestsStayWhenTheirEventHasGone) {
    static const std::set<std::string> kHoldItsOwn{"11126", "11801", "11802", "11803", "11804", "11805", "11806"};
    // Only families that an event changes at its end are looked at. A chest without change info
    // stays as it is, which is what the player should find.
    for (const TimedEvent* event : TimedEvent::All())
        for (const char* family : event->GetPlan().changed)
            for (const auto& [id, item] : ItemRows::itemDic())
                if (item->itemType == family && item->kindType == ItemInfo::Chest && !kHoldItsOwn.contains(id)) {
                    EXPECT_FALSE(ItemRows::GetChangeInfo(item->itemId)) << item->itemId;
                }
}

// It comes by plane, which waits in whatever world is on the screen by then.
TEST_F(EndsTest, WhatWasPaidDoesntHideTheWayOut) {
    constexpr float kApart = 190;
    for (const auto& [layout, button] : {std::pair{"IsolaActEndDlg", "view/act"}, {"StreetComplete", "view/button"}}) {
        SCOPED_TRACE(layout);
        Object* dialog = DialogManager::Open(layout);
        Play(1);
        Rewards::Give({{1720, 1}});
        Play(2);
        TakePicture(layout);
        auto plane = dialog->Find("uipanelship");
        ASSERT_TRUE(plane);
        // Measured in the dialog's own units, so the distance doesn't depend on how the window
        // scales it.
        EXPECT_GT((dialog->ToLocal(plane->Position()) - dialog->ToLocal(dialog->Find(button)->Position())).Length(), kApart);
        // The dialog stays open while the window changes, so the plane has to find its place again
        // each time. The next layout starts with the last width.
        for (int width : {1624, 1000, 1334}) {
            Window::Resize(width, 750);
            Play(0.1f);
            EXPECT_TRUE(View::ShownNow().Holds(plane->Position().XY())) << "a phone that is folded: " << width;
        }
        dialog->Get<BaseDialog>()->CloseAction();
        Play(2);
    }
}
