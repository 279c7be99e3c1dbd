/*
 * Throws the dice along the event's road and checks that what they bring is saved at once, shown
 * in the right order and paid exactly once. The tests write straight into the run's record to
 * reach rare states, then either call the rules themselves or drive the dialogs by taps and time.
 * Roll() puts what was won into run->landed, where it waits until TakeLanded() or the dialog hands
 * it over, and a cured mountain blocks further throws until its prize is taken. By the sea the
 * same road is played for shores, and run->childid tells which one.
 */
#include "game/events/dice/DiceEvent.h"

#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "game/calendar/EventItems.h"
#include "game/events/Shores.h"
#include "game/events/coast/SeaboardView.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Guide.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/ui/Stance.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/Lawn.h"
#include "tests/game/play/Readable.h"

namespace {
class DiceTest : public EventTest {
protected:
    static DiceEvent& Road() { return DiceEvent::Instance(); }
    void SetUp() override {
        EventTest::SetUp();
        // Marks the first opening as already done, so the guide doesn't cover the buttons. Tests
        // about the guide set it back to 0.
        Store::SetInt("dicefirstopen", 1);
        Announce(DiceEvent::kId);
        Quiet();
    }
    static void Spend(int stamina) { Hooks::tiLiSpent(MapKind::Main, stamina); }
    // Throws until the token lands on such a square. Chances are drawn anew until it does.
    template <class Fits>
    static DiceEvent::Throw RollTo(Fits fits) {
        for (;;) {
            Road().run->dicenum = 5;
            DiceEvent::Throw thrown = Road().Roll();
            if (!thrown.number || fits(thrown))
                return thrown;
            Road().TakeLanded();
            Road().run->currentminelife = Road().Chapter().life;
        }
    }
    // Compares the gain of each item with its own row, so an id should stand in the list only
    // once. With two rows of 3 for the same item, the gain of 6 would match neither.
    static void Has(Ledger before, const std::vector<ItemReawrdInfo>& rewards) {
        for (const ItemReawrdInfo& reward : rewards)
            EXPECT_EQ(Owned()[ToText(reward.itemId)] - before[ToText(reward.itemId)], reward.itemNum) << reward.itemId;
    }
};
}

TEST_F(DiceTest, WhatWaitsComesOneAfterTheOther) {
    Store::SetInt("dicefirstopen", 0);
    // Six points complete the first level, so the score dialog has something to show and takes its
    // place in the queue after today's dice and before the guide.
    Road().AddPoints(6);
    Road().Open();
    Play(2);
    ASSERT_TRUE(Scene::Find("GetDicePanel"));
    EXPECT_FALSE(Scene::Find("DiceActivityDlg/guideMask"));
    EXPECT_FALSE(Scene::Find("DiceScoreDlg"));
    Close("GetDicePanel");
    Play(1);
    EXPECT_TRUE(Scene::Find("DiceScoreDlg"));
    EXPECT_FALSE(Scene::Find("DiceActivityDlg/guideMask"));
    Close("DiceScoreDlg");
    Play(1);
    EXPECT_TRUE(Scene::Find("DiceActivityDlg/guideMask"));
    TapOn("DiceActivityDlg/view/dice/roll");
    Play(1.5f);
    TakePicture("dice_first");
    EXPECT_FALSE(Scene::Find("DiceActivityDlg/guideMask")) << "the first throw can be seen";
    Play(7);
    EXPECT_TRUE(Scene::Find("DiceActivityDlg/guideMask"));
    TapOn("DiceActivityDlg/view/state/points");
    Play(2);
    TakePicture("dice_aim");
    EXPECT_TRUE(Scene::Find("DiceScoreDlg/guideMask")) << "and this is what the points are for";
    // The explanation counts as seen once it has been clicked away, which is why the next Open()
    // must not bring it again.
    Scene::Find("DiceScoreDlg/guideMask")->Send("ClickAnywhere");
    Close("DiceScoreDlg");
    Road().Open();
    Play(2);
    EXPECT_FALSE(Scene::Find("DiceScoreDlg/guideMask"));
}

TEST_F(DiceTest, WhoHasNeverThrownIsShownHowInTheNextRunToo) {
    Store::SetInt("dicefirstopen", 0);
    // Plays one fresh start: the guide's memory is dropped, a new run begins and today's dice are
    // closed, as they come before the guide. The calls below build on each other. Closing
    // everything or tapping on the dark doesn't count as learning; only a throw followed by the
    // look at the points does.
    auto isShownHow = [] {
        Guide::ForgetPlayer();  // the game has ended since the last run
        BeginAgain(Road().run);
        Road().Open();
        Play(2);
        Close("GetDicePanel");
        Play(1);
        return bool(Scene::Find("DiceActivityDlg/guideMask"));
    };
    EXPECT_TRUE(isShownHow());
    Quiet();
    EXPECT_TRUE(isShownHow());
    Play(5);
    Tap(View::ToWorld({20, 20}));  // on the dark: enough of it
    Play(1);
    Quiet();
    EXPECT_TRUE(isShownHow()) << "they haven't thrown them";
    TapOn("DiceActivityDlg/view/dice/roll");
    Play(8);
    TapOn("DiceActivityDlg/view/state/points");
    Play(2);
    Scene::Find("DiceScoreDlg/guideMask")->Send("ClickAnywhere");
    Quiet();
    EXPECT_FALSE(isShownHow());
}

TEST_F(DiceTest, TheButtonIsGreenAsLongAsThereAreDice) {
    Road().Open();
    Play(1);
    // Goes up and down again, so both changes of colour are seen. The count is written directly,
    // so changed() has to be sent by hand for the button to notice.
    for (int dice : {0, 1, 0}) {
        Road().run->dicenum = dice;
        GiftTrack::changed();
        EXPECT_EQ(Scene::Find("DiceActivityDlg/view/dice/roll")->Get<Image>()->PictureName(), dice ? "skin/act_green" : "skin/act_blue");
    }
}

TEST_F(DiceTest, AFullGaugeBringsTwoDice) {
    Spend(99);
    EXPECT_EQ(Road().run->dicenum, 0);
    Spend(1);
    EXPECT_EQ(Road().run->dicenum, 2);
    // At 29 a full gauge still brings its two dice, even though that makes 31. At 31 the next one
    // brings nothing: the limit is checked before the dice are added and doesn't cut the pair in
    // half.
    Road().run->dicenum = 29;
    Spend(100);
    EXPECT_EQ(Road().run->dicenum, 31);
    Spend(100);
    EXPECT_EQ(Road().run->dicenum, 31) << "no more until some are thrown";
}

TEST_F(DiceTest, EveryChapterHasARoadAndAPrize) {
    for (int shore : {0, DiceEvent::kBay}) {
        Road().run->childid = shore;
        Road().run->chapternum = 0;
        // Taking the prize moves chapternum on, so the loop follows it. In the last chapter the
        // number stays: after chapter 4 the counter is 5 and chapternum still 4, which ends the
        // loop.
        for (int chapter = 0; Road().run->chapternum == chapter; ++chapter) {
            SCOPED_TRACE(ToText(shore) + " " + ToText(chapter));
            auto squares = Road().Squares();
            ASSERT_EQ(int(squares.size()), DiceEvent::kSquares);
            for (int i = 0; i < DiceEvent::kSquares; ++i)
                EXPECT_EQ(squares[size_t(i)]->index, i);
            // A life of 0 means cured, and the prize can be taken without a single throw.
            Road().run->currentminelife = 0;
            EXPECT_FALSE(Road().TakeChapterPrize().empty());
        }
    }
}

TEST_F(DiceTest, AThrowIsSavedBeforeTheTokenMoves) {
    Road().run->dicenum = 1;
    // Starts well along the road, so that a throw can also carry the token past the end, where the
    // index begins again at 0.
    Road().run->currentIndex = 22;
    DiceEvent::Throw thrown = Road().Roll();
    ASSERT_GT(thrown.number, 0);
    EXPECT_EQ(Road().run->currentIndex, (22 + thrown.number) % DiceEvent::kSquares);
    // A level reached takes its points out of linescore, and the first ones cost six each. A throw
    // of 8 leaves linescore 2 and one level: 2 + 6 * 1 = 8.
    EXPECT_EQ(Road().run->linescore + 6 * Road().run->currentScoreState, thrown.number);
    // The throw costs the only die, and a pair brings two: 1 - 1 + 2 = 2.
    EXPECT_EQ(Road().run->dicenum, thrown.pair ? 2 : 0);
    Road().run->dicenum = 0;
    EXPECT_EQ(Road().Roll().number, 0);
}

TEST_F(DiceTest, WhatWasStillFlyingWaitsForThePlayer) {
    RollTo([](const auto& thrown) { return !thrown.pair && !Road().run->landed.empty(); });
    std::vector<ItemReawrdInfo> landed = Rewards::Read(Join(Road().run->landed, ";"));
    Ledger before = Owned();
    // Reads the record back from the save, so only what Roll() itself has stored is left. The
    // rewards must still be in it, and closing the dialog then pays them.
    Road().run.Read();  // the game was killed while the token moved
    Road().Open();
    Close("DiceActivityDlg");
    Quiet();
    Has(before, landed);
    EXPECT_TRUE(Road().run->landed.empty());
}

TEST_F(DiceTest, FrightsCureTheMountainAndTheNextChapterBegins) {
    // The life of 1 lasts only if the first throw fits, because RollTo() fills it up after a miss.
    // A fright may then leave the mountain uncured, so the loop sets the life again and tries once
    // more.
    while (!Road().IsCured()) {
        Road().run->currentminelife = 1;
        RollTo([](const auto& thrown) { return thrown.fright > 0; });
    }
    EXPECT_EQ(Road().Roll().number, 0) << "its prize comes first";
    Road().Open();
    Play(2);
    TapOn("GetDicePanel/view/close");  // today's dice come first
    Play(2);
    TakePicture("dice_cured");
    // Read before the dialog hands it over, because the chapter moves on as soon as the prize is
    // taken.
    auto prize = Road().ChapterPrize();
    Ledger before = Owned();
    TapOn("DiceChapterReward/view/close");
    TapOn("DiceChapterReward/view/close");
    Play(2);
    Has(before, prize);
    EXPECT_EQ(Road().run->chapternum, 1);
    EXPECT_EQ(Road().run->currentminelife, Road().Chapter().life);
    TakePicture("dice_chapter2");
}

TEST_F(DiceTest, CanBeReadInEveryLanguage) {
    Road().dice.TakeFree();
    ReadInManyLanguages({"DiceActivityDlg", "DiceScoreDlg", "DiceDescDlg", "DiceDescDlg1101", "DiceChapterOpen", "GetDicePanel"});
}

TEST_F(DiceTest, EachShoreIsExplained) {
    constexpr int kRock = 2;
    struct { int shore, text; } const kShores[] = {{DiceEvent::kBay, 7990}, {DiceEvent::kPier, 7984}};
    for (const auto& [shore, text] : kShores) {
        Road().run->childid = shore;
        Object* help = DialogManager::Open("DiceDescDlg1101");
        Play(1);
        EXPECT_EQ(help->Find("view/pages/list/content")->ChildAt(kRock)->At<Label>("text").GetText(), Texts::Of(text));
        // The page is filled according to the shore when the dialog opens, so the old one has to
        // be gone before the next shore is tried.
        help->Destroy();
        Frames(2);
    }
}

TEST_F(DiceTest, TheLastChapterComesAgainAndAgain) {
    // The expected chapter after each prize, counted from 0. The fourth prize leads to chapter 4,
    // and the prizes after it are given without moving on.
    for (int chapter : {1, 2, 3, 4, 4, 4}) {
        Road().run->currentminelife = 0;
        EXPECT_FALSE(Road().TakeChapterPrize().empty());
        EXPECT_EQ(Road().run->chapternum, chapter);
    }
}

TEST_F(DiceTest, ACompleteSetLeavesTheMapAndTheNextOneBegins) {
    auto* board = ItemCreateManager::Instance();
    EventItems::Restore("11021");
    std::set<std::string> stances;
    for (int set = 0; set < DiceEvent::kSets; ++set) {
        // insert() reports false for a stance that was there before, so three different ones are
        // needed in three rounds.
        EXPECT_TRUE(stances.insert(Stance::Of("speekid_111")).second) << "the knight has changed";
        std::string last = Road().Set().Items().back();
        EventItems::Restore(last);
        // A second copy beside the one just restored. PutTogether() has to clear both, or the
        // look-up below would still find one.
        board->CreateItemByPosition(last, {});
        Road().run->completeLineItems.push_back(last);
        ASSERT_TRUE(Road().IsSetDone());
        // True only for the third set, although the first two are put together just the same. The
        // result tells that all sets are done, not that something happened.
        EXPECT_EQ(Road().PutTogether(), set == 2);
        Frames(2);
        EXPECT_FALSE(board->GetItemByItemId(last));
        EXPECT_FALSE(Road().PutTogether());
        EXPECT_NE(board->GetItemByItemId(set == 0 ? "1970" : set == 1 ? "1980" : "1990"), nullptr) << "a second one";
        // What lies on the map is exchanged for the next set's first thing, 11031 and then 11041.
        // After the last set no further one follows, and 1959 takes its place.
        EXPECT_TRUE(board->GetItemByItemId(set == 2 ? "1959" : set == 1 ? "11041" : "11031")) << "what is left changes with it";
    }
    EXPECT_EQ(Road().CoughsUp(11012).front().itemId, 1959);
}

TEST_F(DiceTest, WhoMakesTheLastThingOfASetSeesItPutTogether) {
    // Two sets count as done, so the third one is current, and 11047 is its last thing.
    Road().run->scoreLine = 2;
    EventItems::Restore("11047");
    const ItemInfo& king = *ItemRows::GetItemInfoById("11047");
    Object* item = ItemCreateManager::Instance()->GetItemByItemId("11047");
    ASSERT_TRUE(item);
    Ledger before = Owned();
    // Reports the item as if it had just been made by the player. It was restored above by another
    // way, and that alone doesn't start the celebration.
    ItemCreateManager::arrived(Came::Built, king, item);
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/DiceScoreDlg"));
    TakePicture("dice_set");
    EXPECT_EQ(Road().run->scoreLine, 3);
    Close("DiceScoreDlg");
    Has(before, {{DiceEvent::kLuckyDice, 1}});
    Play(2);
    TakePicture("dice_story");
}

// The sets and the last chapter are for those who play a lot, the track for everybody.
TEST_F(DiceTest, HasGiftsForEverybodyUntilItsEnd) {
    constexpr int kDays = 4, kPortion = 20;
    // A copy of the untouched run. Each simulated player starts from it, since all of them share
    // the one record.
    const DiceData fresh = *Road().run;
    int sets = 0, chapters = 0;
    auto play = [&](Crowd& crowd, int) {
        Lawn lawn;
        crowd.Play([&] {
            lawn = {};
            *Road().run = fresh;
        }, [&](int& gifts) {
            // Forgets when the free dice were last taken, so each simulated morning brings them
            // again.
            if (crowd.IsMorning())
                Road().run->lastfreedice = 0;
            Road().dice.TakeFree();
            Spend(kPortion);
            // Roll() gives 0 both when the dice are spent and when a prize is waiting. The second
            // condition keeps the loop going in the latter case: the prize is taken, and the
            // throws can go on.
            while (Road().Roll().number || Road().IsCured()) {
                lawn.Keep(Road().TakeLanded());
                lawn.Keep(Road().TakeChapterPrize());
                for (auto [first, last] : {std::pair(11021, 11025), std::pair(11031, 11036), std::pair(11041, 11047)})
                    Road().AddPoints(lawn.Merge(first, last));
                const auto set = Road().Set().Items();
                if (Road().run->scoreLine == DiceEvent::kSets || lawn.things[ToInt(set.back())] == 0)
                    continue;
                // Counts the set as done and, if another follows, carries the leftover things over
                // to it. Their ids lie ten apart, so three of 11022 become three of 11032 and the
                // old count drops to 0. The last thing of the set isn't carried over, as it was
                // what completed the set.
                if (++Road().run->scoreLine < DiceEvent::kSets)
                    for (const std::string& thing : set)
                        lawn.things[ToInt(thing) + 10] += thing == set.back() ? 0 : std::exchange(lawn.things[ToInt(thing)], 0);
            }
            sets = std::max(sets, Road().run->scoreLine);
            chapters = std::max(chapters, Road().run->chapternum);
            gifts = Road().run->currentScoreState;
            return kPortion;
        });
    };
    ExpectGiftsForAll(int(Road().Levels().size()), kDays, play);
    // The highest values over all simulated players: somebody at least must get through all sets
    // and reach the last chapter within the days given.
    EXPECT_EQ(sets, DiceEvent::kSets);
    EXPECT_EQ(chapters, 4);
}

TEST_F(DiceTest, DiceThatAreLeftBecomeCoinsAndWhatWaitsIsPaid) {
    Road().AddPoints(14);
    ASSERT_EQ(Road().run->currentScoreState, 2);
    Road().run->dicenum = 7;
    // Asked for while the run still exists, as the gift is read from its track.
    std::vector<ItemReawrdInfo> gift = Road().GiftOf(0, false);
    Ledger before = Owned();
    Clock::Shift(5 * 86400);
    Quiet();
    EXPECT_FALSE(Road().HasRun());
    // Seven dice are left at five coins each: 7 * 5 = 35.
    EXPECT_EQ(Owned()["2015"] - before["2015"], 35);
    Has(before, gift);
}

// The counter doesn't tell the number before the die does.
TEST_F(DiceTest, PointsArriveHopByHop) {
    Road().dice.TakeFree();
    Road().Open();
    Play(1);
    const auto shown = [] { return Scene::Find("DiceActivityDlg/view/state/points/num")->Get<Label>()->GetText(); };
    const std::string before = shown();
    TapOn("DiceActivityDlg/view/dice/roll");
    // Both parts are added because a throw that exactly completes a level leaves linescore at 0. A
    // 6 gives 0 points and one level, which is still more than 0.
    EXPECT_GT(Road().run->linescore + Road().run->currentScoreState, 0) << "it is saved";
    Play(0.5f);
    EXPECT_EQ(shown(), before);
    Play(7);
    EXPECT_NE(shown(), before);
}

TEST_F(DiceTest, ATroveIsLookedAtBeforeItGoesAboard) {
    Road().dice.TakeFree();
    Road().run->dicenum = 5;
    const DiceData before = *Road().run;
    uint32_t seed = 0;
    // Looks for a seed whose throw brings one of the items 11015 to 11017. The record is put back
    // after each try, the successful one too, so the search leaves no trace in the run.
    for (bool found = false; !found; *Road().run = before) {
        ASSERT_LT(++seed, 5000u);
        Random::Seed(seed);
        Road().run->currentIndex = int(seed) % DiceEvent::kSquares;
        Road().Roll();
        found = std::ranges::any_of(Road().Landed(), [](const ItemReawrdInfo& reward) { return reward.itemId >= 11015 && reward.itemId <= 11017; });
    }
    Road().run->currentIndex = int(seed) % DiceEvent::kSquares;
    Road().Open();
    Play(1);
    // Seeded right before the click, since opening the dialog may draw numbers as well. With the
    // same seed and the same square, the dialog's throw repeats the one found above.
    Random::Seed(seed);
    Scene::Find("DiceActivityDlg/view/dice/roll")->Get<Button>()->Click();
    // Waits up to 20 * 0.5 = 10 seconds, because the time until the panel comes depends on how far
    // the token has to go.
    for (int i = 0; i < 20 && !DialogManager::IsOpen("GetDiceMInePanel"); ++i)
        Play(0.5f);
    ASSERT_TRUE(DialogManager::IsOpen("GetDiceMInePanel"));
    Play(1);
    TakePicture("trove");
    EXPECT_FALSE(Road().run->landed.empty()) << "it is the player's also when the game ends now";
    Close("GetDiceMInePanel");
    Play(2);
    EXPECT_TRUE(Road().run->landed.empty());
}

// As when another player's game is loaded
TEST_F(DiceTest, TheOpenTrackOutlivesItsRun) {
    Road().AddPoints(5);
    DialogManager::Call("OpenDiceActivityScoreDlg");
    Play(1);
    // Leaves the record as if there had never been a run, while the dialog is still showing it.
    // The redraw that follows must cope with that and neither close nor fail.
    Road().run.OnNeverMet();
    GiftTrack::changed();
    Play(1);
    EXPECT_TRUE(Scene::Find("DiceScoreDlg"));
    EXPECT_EQ(Road().Progress(), 0);
}

TEST_F(DiceTest, AnEndUnderTheOpenDialogPaysOnce) {
    Road().dice.TakeFree();
    Road().Open();
    Play(1);
    Ledger before = Owned();
    TapOn("DiceActivityDlg/view/dice/roll");
    // Read at once after the tap, while the token is still moving. Later the dialog will have
    // handed the rewards over, and the list would be empty.
    auto landed = Rewards::Read(Join(Road().run->landed, ";"));
    Clock::Shift(5 * 86400);
    Play(6);
    ASSERT_TRUE(Road().HasRun()) << "as long as somebody looks at it";
    EXPECT_FALSE(Scene::Find("DiceActivityDlg/view/dice/roll")) << "nobody throws any more";
    landed.push_back({2015, 5 * Road().run->dicenum});
    // Adds up what is due for each item, as the coins for leftover dice may meet coins that were
    // won on the road. A second payment would make the gain too large.
    std::map<std::string, int> due;
    for (const ItemReawrdInfo& reward : landed)
        due[ToText(reward.itemId)] += reward.itemNum;
    TapOn("DiceActivityDlg/view/close");
    Quiet();
    EXPECT_FALSE(Road().HasRun());
    for (const auto& [item, count] : due)
        EXPECT_EQ(Owned()[item] - before[item], count) << item;
}

TEST_F(DiceTest, TheShoreIsLookedAtOnTheMapAndTheRoadComesBack) {
    // The run that SetUp() began must be over before the one by the sea can be announced.
    Clock::Shift(5 * 86400);
    Quiet();
    Announce(DiceEvent::kByTheSea);
    Quiet();
    DialogManager::Call("OpenDiceActivityScoreDlg");
    Play(2);
    // Counts the finished parts that can be seen, over all shores in the scene. Shown() adds 1 or
    // 0, and a part without a "done" child is left out.
    auto parts = [] {
        int parts = 0;
        for (SeaboardView* coast : Scene::FindAll<SeaboardView>())
            for (int part = 1; part <= Shores::kParts; ++part)
                if (auto done = coast->Owner().Find(ToText(part) + "/done"))
                    parts += done->Shown();
        return parts;
    };
    TapOn("DiceScoreDlg/view/fdj");
    Play(1);
    ASSERT_TRUE(Scene::Find("SeaboardPreviewDlg"));
    EXPECT_EQ(parts(), Shores::kParts);
    TakePicture("shore_preview");
    // The score dialog may be hidden or gone altogether while the map is looked at; only its being
    // visible would be wrong.
    EXPECT_FALSE(Scene::Find("DiceScoreDlg") && Scene::Find("DiceScoreDlg")->Shown());
    TapOn("SeaboardPreviewDlg/view/backBtn");
    Play(1.5f);
    ASSERT_TRUE(Scene::Find("DiceScoreDlg"));
    EXPECT_TRUE(Scene::Find("DiceScoreDlg")->Shown());
    TakePicture("shore_back");
    TapOn("DiceScoreDlg/view/gifts/list/content/12/stand/free");
    Play(1);
    EXPECT_TRUE(Scene::Find("SeaboardPreviewDlg"));
    // Gift 12 is the second plan when counted from 0, so its preview shows two parts, whereas the
    // magnifier showed the whole shore.
    EXPECT_EQ(parts(), 2) << "as it is when the second plan has come";
    TakePicture("shore_plan");
}

TEST_F(DiceTest, AShoreThatIsHalfWonComesBackForTheRest) {
    constexpr int kPlans = 12;  // levels up to the first plan
    // Ends the current run and announces the next. Each call moves on to the other shore as long
    // as that one isn't complete either.
    auto begin = [] {
        Clock::Shift(5 * 86400);
        Quiet();
        Announce(DiceEvent::kByTheSea);
        Quiet();
    };
    begin();
    ASSERT_EQ(Road().run->childid, DiceEvent::kBay);
    Road().run->currentScoreState = kPlans;
    Road().PayAll();
    Play(1);
    EXPECT_TRUE(Scene::Find("SeaboardBasisGetDlg")) << "it is shown as soon as the map can be seen";
    TakePicture("shore_part");
    begin();
    EXPECT_EQ(Road().run->childid, DiceEvent::kPier);
    begin();
    ASSERT_EQ(Road().run->childid, DiceEvent::kBay);
    // Counted from 0, gift 11 is the place of the first plan. That plan is already won, so another
    // gift stands there, while gift 12 is still a plan.
    EXPECT_EQ(Road().GiftOf(kPlans - 1, false).front().itemId, 2075) << "nobody needs a plan twice";
    EXPECT_EQ(Road().GiftOf(kPlans, false).front().itemId, 11832);
    // Three levels more bring the three plans that are left, and with the one from the first visit
    // the shore is complete.
    Road().run->currentScoreState = kPlans + 3;
    Road().PayAll();
    EXPECT_EQ(Shores::partsWon(DiceEvent::kBay), Shores::kParts);
}

TEST_F(DiceTest, BySeaItIsPlayedForShoresInTurnUntilAllAreWon) {
    Clock::Shift(5 * 86400);
    Quiet();
    CommondInfo::activityDic.Clear();
    Announce(DiceEvent::kByTheSea);
    Quiet();
    std::vector<std::pair<int, int>> plans;
    // The callback writes into plans. The witness it is tied to is declared after plans and so is
    // destroyed before it.
    struct Witness : Living {
    } witness;
    Shores::planWon.Add(1, &witness, [&](int shore, int part) { plans.push_back({shore, part}); });
    for (int shore : {DiceEvent::kBay, DiceEvent::kPier}) {
        Announce(DiceEvent::kByTheSea);
        ASSERT_TRUE(Road().IsByTheSea());
        EXPECT_EQ(Road().run->childid, shore);
        Quiet();
        EXPECT_EQ(SideButtons::Of("diceenterbtn")->At<Label>("called").GetText(), Texts::Of(7994)) << "as its page";
        if (shore == DiceEvent::kBay) {
            Road().Visit();
            Play(1);
            EXPECT_TRUE(Scene::Find("Canvas/StroyDialogNew")) << "the harbour master comes first";
            Quiet();
        }
        DialogManager::Call("OpenDiceActivityScoreDlg");
        Play(1);
        TakePicture("dice_plans" + ToText(shore));
        TapOn("DiceScoreDlg/view/fdj");
        Play(1);
        TakePicture("dice_shore" + ToText(shore));
        Quiet();
        // Enough for the whole track, so PayAll() hands out every plan of this shore and the next
        // round must bring the other one.
        Road().AddPoints(1000);
        Road().PayAll();
        Quiet();
        Road().Open();
        Play(2);
        Close("GetDicePanel");
        TakePicture("dice_sea" + ToText(shore));
        Road().run->currentminelife = 0;
        Object* prize = DialogManager::Open("DiceChapterReward");
        Play(1.5f);
        TakePicture("dice_rock" + ToText(shore));
        EXPECT_TRUE(prize->Find("view/shore")->Shown()) << "the rock gives way, not the mountain";
        Close("DiceChapterReward");
        Close("DiceActivityDlg");
        Quiet();
        auto built = Scene::Find(shore == DiceEvent::kBay ? "seaboard_1_1101" : "seaboard_2_1102");
        ASSERT_TRUE(built);
        EventManager::dispatchEvent(EventType::MOVECAMERA, built->Find("things")->Position());
        Play(2);
        TakePicture("shore" + ToText(shore));
        Clock::Shift(5 * 86400);
        Quiet();
    }
    // Two shores with four parts each make eight, each reported once. The order counts as well:
    // the last to come is part 4 of the pier.
    EXPECT_EQ(plans.size(), 8u);
    EXPECT_EQ(plans.back(), std::pair(int(DiceEvent::kPier), 4));
    Announce(DiceEvent::kByTheSea);
    EXPECT_FALSE(Road().HasRun()) << "both are won";
}
