/*
 * Tests the season: its stages by the calendar, the things that open its columns, the golden row,
 * its end and the sale of its pass, its dialogs, and the gold that lifts clouds from the map. Most
 * tests announce a season begun some days ago, make things by their item number, and then look at
 * the state, the dialogs or the player's ledger. Quiet clears away popups in between, since these
 * would cover what is tested next. Season and board are shared instances.
 */
#include "PassTest.h"
#include "engine/core/Lists.h"
#include "engine/widgets/RecyclingList.h"
#include "game/player/avatars/HeadModel.h"
#include "game/board/BaseItem.h"
#include "game/core/BuildModel.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"
#include "game/core/rows/SeasonUnLockInfo.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/ui/RewardTrack.h"
#include "game/ui/Rewards.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/Readable.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/ItemRows.h"

namespace {
class SeasonTest : public PassTest {
protected:
    // Stages are their lengths in days, separated by commas. A negative number of days means that
    // the season is still to come.
    static void Began(int64_t daysAgo, const char* stages) { Announce(Season::kId, daysAgo * kDay, stages); }
    // Null when no gold is waiting on the map to be tapped.
    static Object* Sparks() { return Scene::Find("seasonmagic").Get(); }
};
}

TEST_F(SeasonTest, StagesFollowTheCalendarAndBeginAnew) {
    struct Case { int64_t daysAgo; const char* stages; int stage; };
    // With "3,4,3" day 5 is two days into the second stage, and day 11 is past the ten days of the
    // round, so it is stage 1 again. Ten days into seven stages of one day leave three, which is
    // stage 4. A stage of no length is skipped, and lengths that add up to nothing make no season.
    for (const Case& a : {Case{-1, "3,4,3", 0}, {0, "3,4,3", 1}, {5, "3,4,3", 2}, {9, "3,4,3", 3}, {11, "3,4,3", 1},
                          {10, "1,1,1,1,1,1,1", 4}, {3, "3,0,3", 3}, {3, "0,0", 0}, {3, "", 0}}) {
        season.seasonInfo.Clear();
        Began(a.daysAgo, a.stages);
        EXPECT_EQ(PlayerView::Now().seasonStage(), a.stage) << a.daysAgo << " days into " << a.stages;
        EXPECT_EQ(season.HasRun(), a.stage != 0);
    }
}

TEST_F(SeasonTest, ThingsOfTheSeasonCountOnceAndOpenTheirColumn) {
    Began(5, "3,4,3");
    int stamina = player().tiLi;
    // Day 5 lies in the second stage, so a thing of the first one and a chest must leave the count
    // at zero. The next thing then opens column 1.
    Make("2304");  // of the first stage
    Make("2406");  // a chest
    EXPECT_EQ(season.ThingsMade(), 0);
    EXPECT_EQ(season.StateOf(1, false), RewardCell::Waiting);
    // Made twice, listed once, and the stamina rises by 5 for both together. Column 2 still waits,
    // and the golden gift is locked because no pass was bought.
    Make("2315");
    Make("2315");
    EXPECT_EQ(season.seasonInfo->seasonRewardList, std::vector<std::string>{"2315"});
    EXPECT_EQ(player().tiLi, stamina + 5);
    EXPECT_EQ(season.StateOf(1, false), RewardCell::Ready);
    EXPECT_EQ(season.StateOf(2, false), RewardCell::Waiting);
    EXPECT_EQ(season.StateOf(1, true), RewardCell::Locked);
}

TEST_F(SeasonTest, TwoThingsAtOnceAreBothSeenBeforeTheirColumns) {
    Began(5, "3,4,3");
    Quiet();
    PopupQueue::GreetAgain();
    for (const char* thing : {"2315", "2316"})
        Make(thing);
    // Keeps the order of what was seen: r for a reward, S for the season's dialog. A dialog that
    // came between the two rewards would give "rSr" and fail.
    std::string seen;
    for (int i = 0; i < 40 && seen.size() < 3; ++i) {
        Play(0.5f);
        if (auto reward = Scene::Find("SeasonRewardComplete")) {
            seen += "r";
            reward->Send("ClickCloseEvent");
        } else if (Scene::Find("SeasonDlg")) {
            seen += "S";
            Play(2);
            TakePicture("column");
            EXPECT_NE(Scene::Find("Canvas/buttonArrow"), nullptr) << "at the column that has opened";
            Close("SeasonDlg");
        }
    }
    EXPECT_EQ(seen, "rrS");
}

TEST_F(SeasonTest, TheGoldenRowHasAGiftForEachDay) {
    Began(0, "3,4,3");
    season.BuyPass();
    int seconds = 600;
    // The building time goes in as 600 and is changed in place to 300.
    ItemPrefaScript::buildTime(*ItemCreateManager::Instance()->CreateItemByPosition("2304", {})->Get<ItemPrefaScript>(), seconds);
    EXPECT_EQ(seconds, 300) << "the pass builds the season's things in half the time";
    EXPECT_EQ(season.DailyGifts(), 1);
    Clock::Shift(kDay + 1);
    EXPECT_EQ(season.DailyGifts(), 2);
    // Takes the gifts of both days, so the cell counts as taken until another day has passed. Then
    // one more is ready in the same cell.
    season.Take(0, true, 2);
    EXPECT_EQ(season.StateOf(0, true), RewardCell::Taken);
    Clock::Shift(kDay + 1);
    EXPECT_EQ(season.DailyGifts(), 1);
    EXPECT_EQ(season.StateOf(0, true), RewardCell::Ready);
}

// A day may also end while the dialog is open.
TEST_F(SeasonTest, ADaysGiftIsGivenOnce) {
    constexpr const char* kJuice = "2091";
    Began(5, "28");
    Quiet();
    season.BuyPass();
    // On day 5 there are six gifts, counting the first day, though the pass was bought just now.
    // Taking five leaves one for the dialog.
    season.Take(0, true, 5);
    season.Open();
    Play(1);
    auto track = Scene::Find("SeasonDlg")->GetDown<RewardTrack>(true);
    Ledger before = Owned();
    track->TakeAll();
    EXPECT_EQ(Owned()[kJuice] - before[kJuice], 1);
    // The dialog and its track stay open across the day's end. The second TakeAll must find the
    // new gift, and that one alone.
    Clock::Shift(kDay);
    track->TakeAll();
    EXPECT_EQ(Owned()[kJuice] - before[kJuice], 2);
    EXPECT_EQ(season.DailyGifts(), 0);
}

// It has just left the page, and is still on its way to its place.
TEST_F(SeasonTest, ShowMeLeadsToTheChestThatHasJustBeenTaken) {
    Began(0, "28");
    Quiet();
    season.Open();
    Play(1);
    Scene::Find("SeasonDlg")->GetDown<RewardTrack>(true)->TakeAll();
    Play(2);
    Scene::Find("SeasonDlg")->Send("ClickFindBtn");
    Play(3);
    TakePicture("aboard");
    const auto planes = Scene::FindAll<FeiJIItem>();
    ASSERT_EQ(planes.size(), 1u);
    // There is just one plane, so the first is the right one. The view must have come to within
    // half a unit of it.
    const Vec2 off = planes[0]->Owner().Position().XY() - View::ShownNow().Centre();
    EXPECT_LT(off.Length(), 0.5f);
}

// A tap on a treasure tells how its column opens, until it does.
TEST_F(SeasonTest, AMissingTreasureExplainsItself) {
    Began(0, "28");
    Quiet();
    Make("2304");
    season.Open();
    Play(1);
    // Taps the mark on a column's treasure and says whether a tip came up.
    auto tells = [](int column) {
        Tap(Scene::Find("SeasonDlg")->GetDown<RecyclingList>(true)->CellOf(column)->Find("stand/mark/tap")->Position());
        return Scene::Find("PrefabUITips") != nullptr;
    };
    // The column that has opened goes first. A tip left over from the other one would make it look
    // as if it explained itself too.
    EXPECT_FALSE(tells(1));
    EXPECT_TRUE(tells(2));
}

TEST_F(SeasonTest, WhatBelongsToAnotherSeasonCanBeTraded) {
    Began(0, "28");
    Quiet();
    auto* board = ItemCreateManager::Instance();
    // Puts a chest on the board, opens its dialog and says whether it can be traded. The dialog
    // stays open, so the caller either clears it away or goes on with it.
    auto tap = [&](const char* chest) {
        board->CreateItemByPosition(chest, board->Owner().Position());
        Play(1);
        board->GetItemByItemId(chest)->Send("ClickPrefaItem");
        Play(1);
        TakePicture(std::string("chest") + chest);
        return Scene::Find("OpenBoxDlgNew")->Find("view/changeBtn")->Active();
    };
    // In the first stage 2405 belongs to the current season and can't be traded, while 2408
    // further down can.
    EXPECT_FALSE(tap("2405"));
    Quiet();
    auto hint = [&](const char* treasure) { return board->CreateItemByPosition(treasure, {})->Get<BaseItem>()->TapHint(); };
    EXPECT_EQ(hint("2304"), 0) << "it is kept";
    EXPECT_EQ(hint("2315"), Texts::tapToCollect);
    Quiet();
    board->GetItemByItemId("2315")->Send("ClickPrefaItem");
    Play(1);
    TakePicture("treasure");
    EXPECT_EQ(board->GetItemByItemId("2315")->At<Label>("SeasonSellUI/view/title").GetText(), Texts::Of(936)) << "what it is worth";
    ASSERT_TRUE(tap("2408"));
    EXPECT_EQ(Scene::Find("OpenBoxDlgNew/view/said/text")->Get<Label>()->GetText(), Replace(Texts::Of(1807), "|param1|", Texts::Sprite("season_gold1")));
    TapOn("OpenBoxDlgNew/view/changeBtn");
    Play(1);
    // The trade takes the chest off the board and leaves one entry of 10 gold waiting in the
    // player's list.
    EXPECT_EQ(board->GetItemByItemId("2408"), nullptr);
    ASSERT_EQ(player().seasonMagicList.size(), 1u);
    EXPECT_EQ(player().seasonMagicList.front()->addSeasonGold, 10);

    // Two fingers open it and trade it, and what is inside finds no room.
    ASSERT_TRUE(tap("2408"));
    // Fills every free tile, so that opening the chest has nowhere to put its things.
    for (const auto& cell : board->Map().GetNearTile({}, board->Map().ManyCellsLeft()))
        board->CreateItemByIdLocal("60", cell->localPos);
    // Both clicks are sent with no time between them. The chest must survive, and the list must
    // still hold just the one entry of the first trade, so it isn't both opened and paid for.
    Scene::Find("OpenBoxDlgNew")->Send("ClickOpenEvent");
    Scene::Find("OpenBoxDlgNew")->Send("ClickChangeBtn");
    Play(1);
    EXPECT_TRUE(board->GetItemByItemId("2408")) << "it keeps its things";
    EXPECT_EQ(player().seasonMagicList.size(), 1u);
}

// From the last way to the first
TEST_F(SeasonTest, ItShowsWhereItsThingsAreToBeHad) {
    Began(0, "28");
    Quiet();
    auto* board = ItemCreateManager::Instance();
    // Presses the find button and sees whether the arrow over this thing is shown a second later.
    // The four seconds after that give the arrow time to go, so that it doesn't answer for the
    // next try.
    auto leadsTo = [](const Object& thing) {
        DialogManager::Call("OpenSeasonDlg");
        Play(1);
        TapOn("SeasonDlg/view/findBtn");
        Play(1);
        auto arrow = thing.Find("jianTou");
        const bool isShown = arrow && arrow->Active();
        Play(4);
        return isShown;
    };
    auto drop = [&](const char* item) { return board->CreateItemByPosition(item, board->Owner().Position()); };
    // What was dropped before stays on the board. Each later thing must therefore win over those
    // already there: the chest to trade, then three alike, a building site, a plane and at last a
    // chest of this season.
    EXPECT_TRUE(leadsTo(*drop("2408"))) << "it can be traded";
    std::vector<Object*> three{drop("2304"), drop("2304"), drop("2304")};
    // Any one of the three may be pointed at, since they are alike.
    EXPECT_TRUE(leadsTo(*three[0]) || leadsTo(*three[1]) || leadsTo(*three[2]));
    Object* site = drop("2306");
    BuildModel::Instance().CreateBuildInfo(*site->Get<BaseItem>()->Info(), site->Get<BaseItem>()->Tile()->localPos);
    EXPECT_TRUE(leadsTo(*site));
    Rewards::Give({{2402, 1}});
    Play(3);
    auto plane = Scene::Find<FeiJIItem>();
    ASSERT_TRUE(plane);
    plane->Owner().Find("jianTou")->SetActive(false);  // as when it has stood there for a while
    EXPECT_TRUE(leadsTo(plane->Owner()));
    EXPECT_TRUE(leadsTo(*drop("2402")));
}

// Until they have seen how it ended, players can still buy what they have earned.
TEST_F(SeasonTest, ThePassIsNeverPaidForInVain) {
    Began(0, "3,4,3");
    Make("2304");
    // One second past the first stage of three days. Nobody has been shown the end yet, so the
    // purchase still goes to the old season and makes its golden gift ready.
    Clock::Shift(3 * kDay + 1);
    season.BuyPass();
    EXPECT_TRUE(season.IsOver());
    EXPECT_EQ(season.StateOf(1, true), RewardCell::Ready);
    season.BuyPass();  // once more
    // By now the old season is settled and stage 2 has begun. The second purchase has to be found
    // there, and it must be used up when stage 3 begins.
    Meet();
    Meet();
    EXPECT_EQ(season.seasonInfo->stage, 2);
    EXPECT_TRUE(season.HasPass()) << "the second one is for the next season";
    Later(4 * kDay);
    EXPECT_EQ(season.seasonInfo->stage, 3);
    EXPECT_FALSE(season.HasPass());
}

// Who took every gift may still buy the golden row for what they made.
TEST_F(SeasonTest, ItsEndShowsItselfWhateverWasTaken) {
    Began(0, "3,4,3");
    Make("2304");
    Quiet();
    // Both free gifts, the one of the start and the one of the treasure, are gone before the
    // season ends. The dialog must open by itself all the same, with no call to Open.
    season.Take(0, false, 0);
    season.Take(1, false, 0);
    Clock::Shift(3 * kDay + 1);
    Play(3);
    EXPECT_NE(Scene::Find("SeasonDlg"), nullptr);
    Quiet();
    EXPECT_EQ(season.seasonInfo->stage, 2);
}

TEST_F(SeasonTest, WhatIsFreeIsTakenBeforeThePassIsOfferedOnceMore) {
    Began(0, "3,4,3");
    Quiet();
    for (const char* thing : {"2304", "2305", "2306", "2307", "2308"})
        Make(thing);
    Quiet();
    Clock::Shift(3 * kDay + 1);
    // Opened after the end but before it was settled, with free gifts still waiting. The offer
    // must hold back until TakeAll has collected them.
    Object* dialog = season.Open();
    Play(3);
    EXPECT_FALSE(Scene::Find("SeasonVoucher"));
    dialog->GetDown<RewardTrack>(true)->TakeAll();
    Play(2);
    ASSERT_TRUE(Scene::Find("SeasonVoucher"));
    season.BuyPass();
    // The dialog that is already open must notice the purchase and have golden gifts ready.
    EXPECT_TRUE(dialog->GetDown<RewardTrack>(true)->AnyReady());
}

TEST_F(SeasonTest, LateInItThePassIsSoldForWhatWasMade) {
    Began(0, "3,4,3");
    Make("2304");
    Quiet();
    // Moves to the last minute of the stage, where the buy button leads to the sale for what was
    // made.
    Clock::Shift(season.LeftTime() - 60);
    season.Open()->Send("ClickBuyBtn");
    Play(1);
    ASSERT_TRUE(Scene::Find("SeasonVoucher"));
    EXPECT_EQ(Scene::Find("SeasonVoucher/view/rewards")->ChildCount(), 2) << "the days' gifts, and one for the treasure";
    EXPECT_EQ(Scene::Find("SeasonVoucher/view/desc")->Get<Label>()->GetText(), Texts::Of(4013));
    TakePicture("late");
}

TEST_F(SeasonTest, APassBoughtInATrialHoldsForTheSeasonAfterIt) {
    Announce(Season::kTrial);
    ASSERT_TRUE(season.IsOpen());
    EXPECT_EQ(season.LeftTime(), 3 * kDay);
    season.BuyPass();
    // The real season is announced while the trial runs, and the time left must still be the
    // trial's three days. Its two stages are taken over once those have passed.
    Began(0, "28,28");
    EXPECT_EQ(season.LeftTime(), 3 * kDay) << "that waits for the trial's end";
    Later(3 * kDay + 1);
    EXPECT_EQ(season.seasonInfo->stageList.size(), 2u);
    // The pass bought in the trial also covers the first stage after it, and ends with that one 28
    // days later.
    EXPECT_TRUE(season.HasPass());
    Later(28 * kDay);
    EXPECT_FALSE(season.HasPass());
}

TEST_F(SeasonTest, ItsAvatarIsTheLastGift) {
    Began(0, "3,4,3");
    season.BuyPass();
    // The seven things of the first stage open its last column, whose golden gift is the avatar.
    // It is handed over when the stage ends.
    for (const char* thing : {"2304", "2305", "2306", "2307", "2308", "2309", "2310"})
        Make(thing);
    Later(3 * kDay);
    EXPECT_TRUE(HeadModel::Instance().stateInfo->IsInHeardList("touxiang_jijie1"));
    // Three and seven days make up the ten of the round, so it is stage 1 again. The avatar is
    // owned by now, and the last golden gift must be 2139 instead.
    Later(7 * kDay);
    ASSERT_EQ(season.seasonInfo->stage, 1);
    EXPECT_EQ(season.Columns().back().paid.front().itemId, 2139) << "and a year later there is something else";
}

TEST_F(SeasonTest, ItsDialogsTellWhatIsMadeAndWhatItIsFor) {
    Began(0, "28");
    for (const char* thing : {"2304", "2305"})
        Make(thing);
    Quiet();
    struct Way { const char* from; const char* button; const char* to; };
    // English comes last, so the language is back to normal when the loop ends.
    for (const char* language : {"yy", "dy", "ry", "en"}) {
        Speak(language);
        DialogManager::Call("OpenSeasonDlg");
        Play(1);
        for (const Way& way : {Way{"SeasonDlg", "helpBtn", "SeasonRewardDlg"}, {"SeasonRewardDlg", "xunzhao", "SeasonHelpDlg"},
                               {"SeasonShowPanel", "showBtn", "SeasonDescShow"}}) {
            // The second way starts from the dialog that the first one opened. The third starts
            // from a panel that neither of them opens, so it is opened here.
            if (!Scene::Find(way.from))
                DialogManager::Open(way.from);
            Play(1);
            TakePicture(std::string(way.from) + language);
            Scene::Find(way.from)->At<Button>("view/" + std::string(way.button)).Click();
            Play(1);
            auto opened = Scene::Find(way.to);
            ASSERT_TRUE(opened) << way.to;
            LooksRight(*opened);
            TakePicture(std::string(way.to) + language);
        }
        std::string made;
        for (Object* cell : Scene::Find("SeasonRewardDlg/view/things")->Children())
            made += cell->Find("wenhao")->Active() ? '?' : '+';
        EXPECT_EQ(made, "++?????");
        // Closed in the reverse of the order in which they opened, so that the next language finds
        // none of them and builds its own.
        for (const char* dialog : {"SeasonDescShow", "SeasonShowPanel", "SeasonHelpDlg", "SeasonRewardDlg", "SeasonDlg"})
            Scene::Find(dialog)->Destroy();
        Play(0.1f);
    }
}

// A tap pays at once, whatever becomes of the game while the gold flies.
TEST_F(SeasonTest, GoldLiftsTheCloudsOneByOne) {
    Began(0, "28");
    Quiet();
    auto& clouds = SeasonRows::GetSeasonList();
    auto* board = ItemCreateManager::Instance();
    Object* meadow = board->CreateItemByPosition("2309", board->Owner().Position());
    ASSERT_NE(meadow, nullptr);
    // The meadow was put on the board directly, so its arrival is reported by hand as something
    // made. That is what leaves the sparks waiting.
    ItemCreateManager::arrived(Came::Made, *ItemRows::GetItemInfoById("2309"), meadow);
    ASSERT_NE(Sparks(), nullptr);
    Enter();
    ASSERT_NE(Sparks(), nullptr) << "it waits, also after a restart";
    Quiet();
    Tap(Sparks()->Position());
    // The whole 32 are there right after the tap, with no time played, and the waiting list is
    // already empty.
    EXPECT_EQ(player().seasonGold, 32);
    EXPECT_TRUE(player().seasonMagicList.empty());
    Enter();
    Play(1);
    // After the restart the first two clouds have been paid for out of the 32, and the third is
    // the next to open. The rest of the gold is kept.
    EXPECT_EQ(player().seasonGold, 32 - clouds[0]->needPoint - clouds[1]->needPoint);
    EXPECT_EQ(SeasonRows::GetCurOpenSeason(), clouds[2]);
}

TEST_F(SeasonTest, TheNextCloudStaysWhileTheDisplayIsAway) {
    player().playerLevel = Season::kFirstLevel;
    Began(0, "28");
    Quiet();
    Object* price = nullptr;
    // Several clouds may be in the scene. The next one to open is the one whose price is shown.
    for (const Canvas* cloud : Scene::FindAll<Canvas>())
        if (cloud->Owner().Name() == "seasonCloud" && cloud->Owner().Find("price")->Active())
            price = cloud->Owner().Find("price");
    ASSERT_TRUE(price);
    // A scale of zero stands for the display being away. The price must fade with it, while the
    // cloud that holds it stays fully visible.
    Scene::Find("PrefabmainPanel")->SetLocalScale(0);
    Play(0.5f);
    EXPECT_EQ(price->Alpha(), 0);
    EXPECT_EQ(price->Parent()->WorldAlpha(), 1);
}

TEST_F(SeasonTest, CloudsStirAndTellWhenTheyOpenToWhoComesTooEarly) {
    constexpr int kFromLevelTen = 1065, kWhenItBegins = 151553;
    Quiet();
    auto cloud = Scene::Find("seasonCloud/cloud");
    ASSERT_TRUE(cloud);
    // Clicks the cloud at a given level and expects three things: it swells by more than a
    // twentieth, the tip shows this text, and three seconds later it has its old size and no
    // season panel has opened.
    auto tells = [&](int level, int text) {
        SCOPED_TRACE(text);
        player().playerLevel = level;
        cloud->Get<Button>()->Click();
        Play(0.2f);
        EXPECT_GT(cloud->LocalScale().x, 1.05f);
        EXPECT_EQ(Scene::Find("Canvas/PrefabUITips")->At<Label>("Text").GetText(), Texts::Of(text));
        Play(3);
        EXPECT_EQ(cloud->LocalScale().x, 1);
        EXPECT_FALSE(Scene::Find("SeasonShowPanel"));
    };
    // While no season is announced, the level makes no difference. Below the first level and above
    // it the player gets the same answer.
    tells(Season::kFirstLevel - 1, kWhenItBegins);
    tells(Season::kFirstLevel + 3, kWhenItBegins);
    // The last try left the player above the border, so the level goes down again before the
    // season is announced. With a season running, the level is the reason the tip must give.
    player().playerLevel = Season::kFirstLevel - 1;
    Began(0, "28");
    Quiet();
    tells(Season::kFirstLevel - 1, kFromLevelTen);
}
