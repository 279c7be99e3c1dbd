/*
 * Plays the forge event in the running scene and checks what becomes of land, dialogs and stock.
 * The fixture starts event 44 and gives tests the one ForgeEvent, whose run they read or overwrite
 * directly. A test changes stock, run or clock, lets the scene go on with Play, and then looks for
 * the effects. The run outlives the fixture object, so TearDown clears it before the base class
 * tidies up.
 */
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/Trade.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/story/BaseStoryDialog.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class ForgeTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(44);
        Quiet();
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    // Counts from what is held already, so a need of 3 with 1 held creates 2, and a need already
    // met creates nothing. A failed ASSERT leaves this helper but not the test that called it.
    void Supply() {
        for (const auto& [id, count] : event.Needs())
            for (int i = Trade::Held(id); i < count; ++i)
                ASSERT_TRUE(Board().CreateItemByPosition(ToText(id), {}));
    }

    ForgeEvent& event = ForgeEvent::Instance();
};
}

TEST_F(ForgeTest, TheSmithForgesForWhatHeWishes) {
    ASSERT_NE(Scene::Find("itemParent/forgeNpc"), nullptr);
    ASSERT_NE(Board().GetItemByItemId(ForgeEvent::kSmithy), nullptr);
    EXPECT_FALSE(EventFigure::Needs(Board().GetItemByItemId(ForgeEvent::kSmithy)->Position())) << "somebody else may come";
    EXPECT_FALSE(event.HandIn());
    Supply();
    Play(3);
    ASSERT_NE(Scene::Find("ForgeActDlg"), nullptr) << "it opens when the wish can be fulfilled";
    TakePicture("forge");
    auto need = event.Needs()[0];
    auto forged = event.Forges();
    // Read before the tap, because handing in moves curTask on to task 2 and lowers the stock.
    int points = event.run->curTask->rewardJf, held = Trade::Held(need.itemId);
    TapOn("ForgeActDlg/view/act");
    EXPECT_EQ(event.Points(), points);
    EXPECT_EQ(Trade::Held(need.itemId), held - need.itemNum);
    EXPECT_EQ(event.run->curTask->taskId, 2);
    Play(1);
    EXPECT_EQ(Board().GetItemByItemId(forged[0]), nullptr) << "he has something to say first";
    Enter();  // and says it also when the game was closed meanwhile
    // Stops as soon as the forged thing lies on the land; the limit of 20 taps turns a story that
    // never ends into a failure instead of a hang.
    for (int taps = 0; taps < 20 && !Board().GetItemByItemId(forged[0]); ++taps) {
        Tap(Scene::Find("Canvas")->Position());
        Play(3);  // what the last visit has left comes in a rest
    }
    EXPECT_NE(Board().GetItemByItemId(forged[0]), nullptr);
    EXPECT_TRUE(event.run->kuangDropList.empty());
    Quiet();
    TakePicture("smith");
    Clock::Shift(1800);
    Play(1.1f);
    EXPECT_EQ(Board().GetItemByItemId(forged[0]), nullptr) << "it cools down after half an hour";
}

TEST_F(ForgeTest, WhatHeForgesCoolsDownAsFarAsThereIsMetalForIt) {
    constexpr int kMetal = 10713;
    // The task asks for 3 + 1 = 4 pieces of metal, and the loop below supplies 10713 alone. The
    // expected fill is thus 1/4 in the first round and 3/4 in the second, the same for both reward
    // items.
    event.run->curTask = std::make_shared<ForgeTaskInfo>(
        ForgeTaskInfo{.index = 13, .taskId = 8, .need = "10713,3;10712,1", .rewardJf = 160, .rewardItem = "10722,10726"});
    event.run->isOpenDlg = true;
    event.AddPoints(95);  // half of the way from the first gift to the second
    for (int held : {1, 3}) {
        while (Trade::Held(kMetal) < held)
            ASSERT_TRUE(Board().CreateItemByPosition(ToText(kMetal), {}));
        event.Open();
        Play(1);
        auto view = Scene::Find("ForgeActDlg/view");
        ASSERT_TRUE(view);
        for (Object* thing : view->Find("smithy/work")->Children()) {
            EXPECT_TRUE(thing->Shown()) << "both lie there";
            EXPECT_FLOAT_EQ(thing->At<Image>("cold").FillAmount(), float(held) / 4);
        }
        // Cells whose glow is hidden are left out, so comparing the whole list checks two things
        // at once: that one horseshoe glows, and that it is half filled.
        std::vector<float> glows;
        for (Object* cell : view->Find("bench/gifts/list/content")->Children())
            if (auto shoe = cell->Find("stand/now/hot"); shoe && shoe->Shown())
                glows.push_back(shoe->Get<Image>()->FillAmount());
        EXPECT_EQ(glows, std::vector{0.5f}) << "one horseshoe is in the fire";
        Close("ForgeActDlg");
        Play(1);
    }
}

TEST_F(ForgeTest, WhatLiesThereForHimExplainsItself) {
    // What is clicked, the child that has to appear on it, and the dialog which a click on that
    // child opens.
    struct { std::string item, mark, opens; } const kThings[] = {
        {ForgeEvent::kSmithy, "CaiJiTips/view/help", "ForgeActDlg"},
        {"10721", "CaiJiTips/view/help", "ForgeShowDlg"},
        {"10711", "ItemButton/view", "ForgeShowDlg"}};
    for (const auto& thing : kThings) {
        Object* item = Board().GetItemByItemId(thing.item);
        if (!item)
            item = Board().CreateItemByPosition(thing.item, {});
        Play(1);
        item->Send("ClickPrefaItem");
        Frames(20);
        ASSERT_TRUE(item->Find(thing.mark)) << thing.item;
        TakePicture("explains" + thing.item);
        item->At<Button>(thing.mark).Click();
        Frames(2);
        EXPECT_TRUE(Scene::Find(thing.opens)) << thing.item;
        // The last two rows expect the same dialog, so a round must not leave its own behind for
        // the next one to find.
        Quiet();
    }
}

TEST_F(ForgeTest, UsedUpItComesBackWhenThePlayerHasLookedAtHisWishes) {
    Board().GetItemByItemId(ForgeEvent::kSmithy)->Send("DestroyItem");
    event.Open();
    Play(1);
    Close("ForgeActDlg");
    Play(1);
    EXPECT_TRUE(Board().GetItemByItemId(ForgeEvent::kSmithy));
}

TEST_F(ForgeTest, WhatHeForgedWaitsUntilOneSeesItLand) {
    event.run->kuangDropList = {"10721"};
    event.Open();
    // The settings open while ForgeActDlg is still there. Closing the latter therefore leaves
    // something in front of the land, and the drop has to wait.
    DialogManager::Open("SettingDlg");
    Play(1);
    Close("ForgeActDlg");
    Play(1);
    EXPECT_FALSE(Board().GetItemByItemId("10721")) << "behind the settings";
    Close("SettingDlg");
    Play(1);
    EXPECT_TRUE(Board().GetItemByItemId("10721"));
}

TEST_F(ForgeTest, WhatHeForgedComesByPlaneWhenTheLandIsFull) {
    event.run->kuangDropList = std::vector<std::string>(5, "10721");
    // Ends because the things created use up the idle tiles; afterwards nothing forged finds a
    // place by itself.
    while (GlobalManager::mainMapCtl().hasIdleTile())
        Board().CreateItemByPosition("320", {});
    int before = Board().GetItemNumById("10721");
    Ledger owned = Owned();
    Clock::Shift(86400);
    Play(2);
    Close("ForgeActDlg");
    EXPECT_FALSE(event.HasRun());
    // Adds the gain on the land to the gain in the ledger, so the five may be split between them
    // in any way, but none may be lost or paid twice.
    EXPECT_EQ(Board().GetItemNumById("10721") - before + Owned()["10721"] - owned["10721"], 5);
}

TEST_F(ForgeTest, HeLeavesWithHisSmithyAndPaysWhatWasWon) {
    event.AddPoints(60);
    event.run->kuangDropList = {"10721"};
    // Taken after the points are added, so the rise of 3 in 1960 is what the end of the event
    // pays.
    Ledger before = Owned();
    Clock::Shift(86400);
    Play(3);
    EXPECT_EQ(Scene::Find("itemParent/forgeNpc"), nullptr);
    EXPECT_EQ(Board().GetItemByItemId(ForgeEvent::kSmithy), nullptr);
    ASSERT_NE(Scene::Find("ForgeActDlg"), nullptr);
    Close("ForgeActDlg");
    EXPECT_EQ(Owned()["1960"] - before["1960"], 3);
    EXPECT_FALSE(event.HasRun());
    EXPECT_NE(Board().GetItemByItemId("10721"), nullptr) << "what he has forged is there all the same";
}
