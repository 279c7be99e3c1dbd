/*
 * Tests the pumpkin event 47, in which spent stamina brings patches to the board, points raise
 * levels and finished costumes follow one another. The fixture announces a fresh run of five days,
 * and the tests then spend stamina, place items or write to the run directly and let time pass
 * until the event reacts. Moving the clock by five days ends the run, after which unpaid prizes
 * must arrive and the run must be gone. The event, the board and the island data are shared by all
 * tests, so whoever changes them has to leave them clean.
 */
#include "engine/anim/Figure.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/pumpkins/DressPumpkinEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/net/Purchases.h"
#include "game/player/avatars/HeadModel.h"
#include "game/story/Stories.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/net/TestStore.h"

namespace {
class PumpkinTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(47, 0, "5");
        Quiet();
    }
    // The event is a singleton and would carry its run into the next test. It is cleared while the
    // base fixture still stands.
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    static int On(const std::string& id) { return Board().GetItemNumById(id); }
    static void Spend(int stamina) { GameData::Instance().playInfoCtl.CostTiLi(stamina); }
    DressPumpkinEvent& event = DressPumpkinEvent::Instance();
};
}

TEST_F(PumpkinTest, NobodyBeginsInTheLastTwoDays) {
    // More than two days must be left. Of five days, 3 * 86400 - 1 seconds gone leave 172801 and
    // the event opens; one second later exactly 172800 are left and it doesn't.
    struct { int64_t ago; const char* days; bool opens; } const kCases[] = {
        {3 * 86400 - 1, "5", true}, {3 * 86400, "5", false}, {0, "2", false}, {0, "", false}};
    for (const auto& c : kCases) {
        // SetUp has begun a run already, and one that is on would hide whether a new one may
        // begin.
        event.run.Clear();
        Announce(47, c.ago, c.days);
        EXPECT_EQ(event.IsOpen(), c.opens) << c.ago << " " << c.days;
    }
}

TEST_F(PumpkinTest, ThePumpkinTellsWhatItsGaugeIsFor) {
    int told = 0;
    Living listener;
    Hooks::showTip.Add(&listener, [&](int text) { told = text; });
    event.Open();
    Play(2);
    Scene::Find("DressPumpkinDlg/guideMask")->Send("ClickAnywhere");  // the lesson
    Play(0.5f);
    TapOn("DressPumpkinDlg/view/patch/picture");
    EXPECT_EQ(told, 862);
}

TEST_F(PumpkinTest, StaminaCallsOnePatchAtATimeAndAnIdleOneWithers) {
    Spend(29);
    EXPECT_EQ(On("10911"), 0);
    // 29 + 61 = 90 points of stamina pay for the first patch, which takes 30 and leaves 60. That
    // would cover the second, which takes 50, but it has to wait until the first has withered;
    // then 10 are left.
    Spend(61);
    EXPECT_EQ(On("10911"), 1);
    Play(1);
    EXPECT_EQ(On("10912"), 0);
    EXPECT_EQ(event.run->costTili, 60);
    Play(5);  // its time begins when it has been seen
    Clock::Shift(1800);
    Play(2.2f);
    EXPECT_EQ(On("10911"), 0);
    EXPECT_EQ(On("10912"), 1) << "there was stamina for it already";
    EXPECT_EQ(event.run->costTili, 10);
    event.run->isCloseSumTili = true;
    Spend(10);
    EXPECT_EQ(event.run->costTili, 10);
}

TEST_F(PumpkinTest, APatchThatIsDugUpMakesRoomWhateverTheClockSays) {
    Spend(90);
    // With the clock three days back, the time at which the patch would wither is out of reach.
    // Only its removal can make room for the next one.
    Clock::Shift(-3 * 86400);
    Play(3.1f);  // nothing else comes before one has seen the first
    EXPECT_EQ(On("10912"), 0);
    Board().GetItemByItemId("10911")->Send("DestroyItem");
    Play(1.1f);
    EXPECT_EQ(On("10912"), 1);
}

TEST_F(PumpkinTest, TheNextPatchFollowsTheOneThatIsWorkedOff) {
    Spend(90);
    // A Ref turns empty when its object is destroyed, which the check after the loop relies on; a
    // bare pointer would dangle once the third round has used up the patch.
    Ref<Object> patch = Board().GetItemByItemId("10911");
    for (int step = 0; step < 3; ++step) {
        patch->Send("ClickCaiJi");
        Play(12);
        patch->Send("ClickPrefaItem");
        Play(1.1f);
    }
    EXPECT_FALSE(patch);
    EXPECT_EQ(On("10912"), 1);
}

TEST_F(PumpkinTest, TheSweetestThingLeavesASurprise) {
    Object* sweet = Board().CreateItemByPosition("10954", {});
    const std::string cell = sweet->Get<BaseItem>()->Tile()->localPos;
    Play(1);
    sweet->Send("ClickPrefaItem");
    Frames(2);
    TakePicture("sweet");
    sweet->Find("SetOffUI")->Send("ClickSetOff");
    Play(2);
    EXPECT_EQ(event.run->jifenSum, 5);
    const std::string left = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cell)->itemId;
    EXPECT_TRUE(!left.empty() && left != "10954") << left;
}

TEST_F(PumpkinTest, EachCostumeEndsWithTheNextOne) {
    for (int line = 0; line < DressPumpkinEvent::kLines; ++line) {
        std::string last = DressPumpkinEvent::PartsOf(line).back(), first = DressPumpkinEvent::PartsOf(line)[0];
        EXPECT_FALSE(event.PutOn());
        Board().CreateItemByPosition(first, {});
        Board().CreateItemByPosition(last, {});
        event.run->dressList.push_back(last);
        EXPECT_TRUE(event.PutOn());
        // PutOn() only begins the change, and the old parts stay on the board during the talk.
        // ChangeParts() then turns each into its counterpart in the next costume, whose id is 10
        // higher.
        EXPECT_GE(On(first), 1) << "as long as she speaks";
        event.ChangeParts();
        EXPECT_EQ(event.run->curLine, line + 1);
        EXPECT_EQ(On(last) + On(first), 0);
        EXPECT_GE(On(ToText(ToInt(first) + 10)), 1);
    }
}

// What drops, and what was begun of the last costume
TEST_F(PumpkinTest, PartsCountHoweverTheyComeAndUnfinishedOnesBelongToTheNextCostume) {
    Object* first = Board().CreateItemByPosition("10921", {});
    EXPECT_TRUE(event.parts.IsMade("10921"));
    const std::string last = DressPumpkinEvent::PartsOf(0).back(), next = ToText(ToInt(last) + 10);
    const std::string cell = first->Get<BaseItem>()->Tile()->localPos;
    Board().CreateItemByPosition(last, {});
    first->Send("DestroyItem");
    // Puts an unfinished last part on the cell that the first one has left. The change has to
    // reach it there too, and not only finished parts.
    Board().Sites().CreateBuildInfo(*ItemRows::GetItemInfoById(last), cell);
    Board().CreateItemByIdLocal(last, cell);
    event.PutOn();
    event.ChangeParts();
    EXPECT_EQ(Board().GetItemByLocal(cell)->Get<BaseItem>()->Tile()->itemId, next);
    EXPECT_EQ(On(last), 0);
    EXPECT_TRUE(event.parts.IsMade(next));
}

// What waits in a patch belongs to the next costume, too.
TEST_F(PumpkinTest, SheIsDressedByATapAndTheLastCostumeBringsAPalaceOnce) {
    event.run->guidStep = 1;
    for (int line = 0; line < DressPumpkinEvent::kLines; ++line) {
        SCOPED_TRACE(line);
        Object* patch = Board().CreateItemByPosition("10911", {});
        *patch->Get<KanFaItem>()->Work().drops = {DressPumpkinEvent::PartsOf(line).front()};
        event.run->dressList.push_back(DressPumpkinEvent::PartsOf(line).back());
        Board().CreateItemByPosition(event.run->dressList.back(), {});
        Quiet();
        Ledger before = Owned();
        event.Open();
        Play(2);
        TakePicture("ball" + ToText(line));
        EXPECT_EQ(event.run->curLine, line) << "she waits";
        // Costume 1 is left without the tap, so the figure still wears pumpkinrole1, while the
        // taps on 0 and 2 lead to pumpkinrole1 and pumpkinrole3. The event moves on to the next
        // costume in all three cases, at the latest when the dialog is closed.
        if (line != 1)  // who just leaves loses nothing
            TapOn("DressPumpkinDlg/view/stage/dress");
        Play(1.5f);
        EXPECT_EQ(Scene::Find("DressPumpkinDlg/view/stage/host/figure")->Get<Figure>()->DataName(),
                  "pumpkinrole" + ToText(line + (line != 1)));
        TakePicture("ball_worn" + ToText(line));
        Close("DressPumpkinDlg");
        Play(1);
        EXPECT_EQ(event.run->curLine, line + 1);
        EXPECT_TRUE(Scene::Find("Canvas/StroyDialogNew"));
        // The parts change when this story ends, so what the patch holds can be checked only after
        // it.
        Stories::Ended(3720 + 10 * line);
        EXPECT_EQ(patch->Get<KanFaItem>()->Work().drops->front(), ToText(ToInt(DressPumpkinEvent::PartsOf(line).front()) + 10));
        EXPECT_EQ(Owned()["10961"] - before["10961"], line == 2);
        patch->Send("DestroyItem");
        Quiet();
    }
}

TEST_F(PumpkinTest, WhoNeverDressedHerGetsThePalaceAtTheEnd) {
    event.run->curLine = 2;
    event.run->dressList.push_back(DressPumpkinEvent::PartsOf(2).back());
    event.run.Save();
    Ledger before = Owned();
    Clock::Shift(5 * 86400);
    Play(2);
    Quiet();
    EXPECT_FALSE(event.HasRun());
    EXPECT_EQ(Owned()["10961"] - before["10961"], 1);
}

TEST_F(PumpkinTest, PointsPassOneLevelAtATime) {
    event.AddPoints(30);
    // The first level needs 30 - 22 = 8 points. The 22 left over would cover the second, which
    // needs 23 - 11 = 12, but one call passes one level at most, and so it takes another point to
    // move on.
    EXPECT_EQ(event.run->curLevel, 1);
    EXPECT_EQ(event.run->jifenSum, 22);
    event.AddPoints(1);
    EXPECT_EQ(event.run->curLevel, 2);
    EXPECT_EQ(event.run->jifenSum, 11);
}

TEST_F(PumpkinTest, WhatALargeMergeHasLeftOverCountsAtTheEnd) {
    // Exactly enough for two levels, of which one call passes only the first. The end has to pay
    // both gifts. Each is compared with the whole gain of an item, so the two must not share one.
    event.AddPoints(event.Levels()[0]->needJf + event.Levels()[1]->needJf);
    EXPECT_EQ(event.run->curLevel, 1);
    Ledger before = Owned();
    Clock::Shift(5 * 86400);
    Play(2);
    Quiet();
    EXPECT_FALSE(event.HasRun());
    for (int level : {0, 1})
        for (const auto& [item, num] : event.GiftOf(level, false))
            EXPECT_EQ(Owned()[ToText(item)] - before[ToText(item)], num) << level;
}

// As for whoever gets an older progress back, and hears of the payment before the server has told what is on.
TEST_F(PumpkinTest, APassThatWasPaidForBeforeIsForTheRunThatCanStillBeJoined) {
    TestStore store;
    for (bool isOn : {true, false}) {
        SCOPED_TRACE(isOn);
        event.run.Clear();
        CommondInfo::activityDic.Clear();
        Quiet();
        const int gems = player().zuanShi;
        // Nothing is announced yet, so the payment can't find a run and is kept as owed. The next
        // Announce() settles it: a run that can be joined gets the pass, one long over pays 320
        // gems instead, and either way nothing stays owed.
        Purchases::Buy("voucher_4.99", "eventPass", "47,voucher_4.99");
        store.Pay("early" + ToText(isOn), "p", "voucher_4.99");
        Play(2);
        EXPECT_EQ(player().zuanShi, gems);
        Announce(47, isOn ? 0 : 10 * 86400, "5");
        ASSERT_EQ(event.HasRun(), isOn);
        EXPECT_TRUE(!isOn || event.HasPass());
        Play(2);
        EXPECT_EQ(player().zuanShi - gems, isOn ? 0 : 320);
        EXPECT_EQ(Store::Text("owedPasses"), "");
    }
}

TEST_F(PumpkinTest, WhenTimeIsUpThePassIsSoldForWhatWasReached) {
    for (int reached : {0, 3}) {
        event.run.Clear();
        Announce(47, 0, "5");
        Quiet();
        event.run->curLevel = reached;
        Clock::Shift(5 * 86400);
        Play(2);
        auto dialog = Scene::Find("DressPumpkinDlg");
        ASSERT_NE(dialog, nullptr);
        EXPECT_EQ(dialog->Find("view/btns/passBtn")->Active(), reached > 0);
        dialog->Send("OpenJQPanel");
        Play(1);
        auto pass = Scene::Find("DressPumpkinJQ");
        // With no level reached there may be no pass dialog at all, which counts as no rewards.
        EXPECT_EQ(pass ? pass->Find("view/rewards")->ChildCount() : 0, reached);
        TakePicture("pumpkinPass" + ToText(reached));
        Quiet();
    }
}

TEST_F(PumpkinTest, WhatWasWonIsPaidAfterTheEnd) {
    event.run->curLevel = 15;
    // All costumes are done, so no palace is due and only the prizes of the levels and the pass
    // are left to pay.
    event.run->curLine = DressPumpkinEvent::kLines;
    event.run->isbuyJQ = true;
    event.run.Save();
    int gems = player().zuanShi;
    Clock::Shift(5 * 86400);
    Play(2);
    ASSERT_NE(Scene::Find("DressPumpkinDlg"), nullptr);
    for (const char* asks : {"patch", "setbtn"})
        EXPECT_FALSE(Scene::Find("DressPumpkinDlg/view")->Find(asks)->Shown()) << asks << ": nothing more comes";
    Close("DressPumpkinDlg");
    Play(1);
    EXPECT_FALSE(event.HasRun());
    EXPECT_GE(player().zuanShi, gems + 50);
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(40));
}

TEST_F(PumpkinTest, StaminaOfIslandsCounts) {
    auto& islands = IsolaDataCtl::Instance();
    islands.isolaStateInfo = std::make_shared<IsolaStateInfo>();
    IslandRuns::InitFixLandInfo();
    islands.isolaStateInfo->firstEnter = 2;
    Scene::Load("LandActivity701Scene");
    Frames(30);
    ASSERT_TRUE(Scene::Find("ui/landbtn/dressPumpkinbtn"));
    IsolaDataCtl::Instance().AddTiLiNum(-5, {});
    EXPECT_EQ(event.run->costTili, 5);
    event.run->dressList.push_back(DressPumpkinEvent::PartsOf(0).back());
    Scene::Find("ui/landbtn/dressPumpkinbtn")->Send("ClickEvent");
    Frames(60);
    TakePicture("pumpkinIsland");
    // The last part is in the list, and still she can't change here. For the same reason the
    // palace of a run that ends on the island comes only after Enter() has led back home.
    EXPECT_FALSE(event.PutOn()) << "its parts lie on the main map";
    event.run->curLine = 2;
    event.run->dressList.push_back(DressPumpkinEvent::PartsOf(2).back());
    event.run.Save();
    Clock::Shift(5 * 86400);
    Close("DressPumpkinDlg");
    Enter();
    PopupQueue::GreetAgain();
    Quiet();
    EXPECT_FALSE(event.HasRun());
    EXPECT_EQ(Owned()["10961"], 1) << "the palace waits at home";
    // The island state is shared as well and would make later tests believe that islands are open.
    islands.isolaStateInfo.Clear();
    GlobalManager::isolaMapCtl().m_openDic.Clear();
}
