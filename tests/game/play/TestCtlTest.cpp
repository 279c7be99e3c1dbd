/*
 * Drives the numbered rows of the tester panel and checks what each press does to player data,
 * running events, the item board, the screen and the log. The fixture starts from the event-test
 * setup, and its Press helper lets frames pass so that a check straight after it sees the result.
 * Scenarios share singletons and the tester flag, so they set the values they depend on or measure
 * a difference from a reading taken beforehand. Calling Enter again shows what survives re-entry,
 * or how the scene looks once the flag has changed.
 */
#include "game/ui/TestCtl.h"

#include <functional>

#include "game/events/dice/DiceEvent.h"
#include "game/events/ice/KnockIceCubesEvent.h"
#include "game/events/league/ArenaEvent.h"
#include "game/events/petcards/PetAlbum.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/shop/passes/MonthlyPass.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/ui/TestPanel.h"

namespace {
class TestCtlTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Frames(2);
    }
    static void Press(int row, const std::string& typed = "") {
        TestPanel::Press(row, typed);
        Frames(10);
    }

private:
    // Google Test builds a new fixture for each test, so this member exists before SetUp runs and
    // goes before the EventTest base does.
    TestPanel m_panel;
};
}

TEST_F(TestCtlTest, OnlyTestersHaveThePanelAndItFolds) {
    auto panel = Scene::Find("Canvas/test");
    ASSERT_TRUE(panel);
    EXPECT_FALSE(panel->Find("Button")->Active());
    TapOn("Canvas/test/debugbtn");
    EXPECT_TRUE(panel->Find("Button")->Active());
    TapOn("Canvas/test/debugbtn");
    EXPECT_FALSE(panel->Find("Button")->Active());

    // Visibility is checked only after Enter, with the flag already cleared.
    CommondInfo::isintest = false;
    Enter();
    EXPECT_FALSE(Scene::Find("Canvas/test"));
}

TEST_F(TestCtlTest, WhatRowsGiveIsSaved) {
    PetSystemCtl::Instance().OpenPetSystem();
    // The cast gives the braced list a single element type, which the range-for needs.
    for (int event : {DiceEvent::kId, KnockIceCubesEvent::kId, int(ArenaEvent::Build), PetAlbum::kId})
        Announce(event);
    Announce(MonthlyPass::kId, 0, "28");
    // Fatal on purpose: the readers below dereference these runs, so going on without one would
    // crash.
    ASSERT_TRUE(DiceEvent::Instance().HasRun() && KnockIceCubesEvent::Instance().HasRun() && PetAlbum::Instance().HasRun() &&
                MonthlyPass::Instance().Run());
    auto pets = [] { return PetSystemCtl::Instance().Record(); };
    auto pass = [] { return MonthlyPass::Instance().Run()->curscore; };
    struct Case {
        int row;
        std::string typed;
        // Reads the live value at each call; gain is the expected difference, not a total.
        std::function<int()> has;
        int gain;
    };
    const std::vector<Case> cases{
        {2, "", [] { return player().nengLiang; }, 1000},
        {3, "", [] { return player().zuanShi; }, 10},
        {3, "75", [] { return player().zuanShi; }, 75},
        {4, "3", [] { return DiceEvent::Instance().run->linescore; }, 3},
        {5, "", [] { return DiceEvent::Instance().run->dicenum; }, 10},
        {6, "", [] { return KnockIceCubesEvent::Instance().run->cuizinum; }, 10},
        {8, "5", [=] { return pets().wannnengka; }, 100},
        {9, "1200", [] { return PetAlbum::Instance().run->score; }, 1200},
        {10, "", [=] { return pets().uplevelnum; }, 100},
        {10, "300", [=] { return pets().buffactivitynum; }, 300},
        {11, "", pass, 10},
        {12, "", [=] { return pets().raffleTickets; }, 100},
        {13, "", [] { return ArenaEvent::Level(); }, 1},
        {21, "60", [] { return int(ItemCreateManager::Instance()->GetItemListById("60").size()); }, 1},
        {17, "101_1", [] { return GameData::Instance().playInfoCtl.GetAoxianIsGet("101_1"); }, 1},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.row);
        int before = one.has();
        Press(one.row, one.typed);
        EXPECT_EQ(one.has() - before, one.gain);
    }
    // Collected after all presses because rows can share a counter: row 3 adds 10, then 75, so
    // both of its cases must find the same total, 85 above the start.
    std::vector<int> after;
    for (const Case& one : cases)
        after.push_back(one.has());
    Enter();
    for (size_t i = 0; i < cases.size(); ++i)
        EXPECT_EQ(cases[i].has(), after[i]) << cases[i].row;

    // Zeroed so that 2000 is an absolute result, checked after Read.
    player().curExp = 0;
    Press(1);
    GameData::Instance().playInfo.Read();
    EXPECT_EQ(player().curExp, 2000);
}

TEST_F(TestCtlTest, RowsTakeAwayAndChangeTheScreen) {
    auto* board = ItemCreateManager::Instance();
    Press(21, "60");
    ASSERT_FALSE(board->GetItemListById("60").empty());
    Press(22, "60");
    EXPECT_TRUE(board->GetItemListById("60").empty());
    int things = board->Count();
    Press(21, "no such thing");
    EXPECT_EQ(board->Count(), things);

    // Item 70 may already be on the board, so its count is relative; item 60 was just cleared, so
    // exactly 3 are expected.
    size_t had = board->GetItemListById("70").size();
    Press(24, "60,3;70,2;nothing,4");
    EXPECT_EQ(board->GetItemListById("60").size(), 3u);
    EXPECT_EQ(board->GetItemListById("70").size(), had + 2);
    Press(24, "60,9999");
    EXPECT_FALSE(board->Map().hasIdleTile()) << "as many as there is room for";

    // Row 15 sets gold rather than adding to it: 5000 becomes 10.
    player().gold = 5000;
    Press(15);
    EXPECT_EQ(player().gold, 10);

    auto buttons = Scene::Find("Canvas/PrefabmainPanel/btns");
    ASSERT_TRUE(buttons);
    Press(16);
    EXPECT_FALSE(buttons->Active());
    // The same row toggles, so a second press brings the buttons back.
    Press(16);
    EXPECT_TRUE(buttons->Active());

    GameData::Instance().currentLanguage = "ry";
    Press(14);
    EXPECT_EQ(GameData::Instance().currentLanguage, "en");
}

TEST_F(TestCtlTest, SomeEventsAreAnnouncedToTestersAlone) {
    CommondInfo::isintest = false;
    Announce(1112);
    Announce(1115);
    EXPECT_FALSE(ArenaEvent::Instance().HasRun() || KnockIceCubesEvent::Instance().HasRun());
    CommondInfo::isintest = true;
    // Nothing is announced again: the two earlier announcements must take effect on this tick, now
    // that the flag is on.
    TimedEvent::EachSecond();
    ASSERT_TRUE(ArenaEvent::Instance().HasRun() && KnockIceCubesEvent::Instance().HasRun());
    EXPECT_EQ(ArenaEvent::Instance().run->actiyityId, ArenaEvent::Merge);
}

TEST_F(TestCtlTest, TheLogTellsOfLoading) {
    int warnings = WarningCount();
    SetLogInfo(true);
    // No fatal assertion may stand between here and GetCapturedStderr, or an early return would
    // leave stderr captured.
    testing::internal::CaptureStderr();
    Press(64);
    Press(62);
    SetLogInfo(false);
    std::string log = testing::internal::GetCapturedStderr();
    EXPECT_NE(log.find("EmailDlg.prefab: loaded"), std::string::npos) << log;
    EXPECT_EQ(log.find("missing"), std::string::npos) << log;
    EXPECT_NE(log.find("网络信号异常"), std::string::npos) << "this start knows no address";
    EXPECT_EQ(WarningCount(), warnings);

    // The typed name picks the entry, and the tip shows a space where the stored text has a bar.
    Store::SetText("localversionstr", "zoo|2b");
    Press(63, "zoo");
    auto tip = Scene::Find("Canvas/PrefabUITips");
    ASSERT_TRUE(tip);
    EXPECT_EQ(tip->GetDown<Label>()->GetText(), "zoo 2b");
}
