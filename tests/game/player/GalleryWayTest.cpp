/*
 * Plays the picture gallery on a running map through taps, stored flags and counted frames, and
 * checks when players are guided to it, within it and out of it. The tests lean on shared state:
 * the findFaultData record of FindFaultDataCtl, the player's role level and values in Store. They
 * set this up before they enter the map, have the player greeted or open a dialog, and then play
 * enough frames for a guide to appear or to stay away.
 */
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/core/Texts.h"
#include "game/land/GuideDlg.h"
#include "game/player/gallery/EndPanel.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/LevelScreen.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "tests/game/play/MapTest.h"
#include "tests/game/ui/TestPanel.h"

namespace {
class GalleryWayTest : public MapTest {
protected:
    // Hands out a reference, so the tests can set the flag as well as read it.
    static bool& Waits() { return FindFaultDataCtl::Instance().findFaultData->isIngoodsguide; }
    static Object* Guide() { return Scene::Find("Canvas/guideMask").Get(); }
};
}

TEST_F(GalleryWayTest, WhoHasLeftBeforeTheFirstHiddenThingIsLedBackOnce) {
    constexpr int kLooksAround = 14 * 60;
    player().roleLevel = 2;
    GameData::Instance().playInfo.Save();
    SideButtons::Update();
    Frames(180);
    EXPECT_FALSE(Guide());
    Waits() = true;
    Frames(kLooksAround);
    EXPECT_FALSE(Guide()) << "not on the way out";
    // The flag is saved and the map entered anew. The same flag that brought no guide during the
    // 840 frames above has to bring one now.
    FindFaultDataCtl::Instance().SaveFindFaultData();
    Enter();
    PopupQueue::GreetAgain();
    Frames(kLooksAround);
    ASSERT_TRUE(Guide());
    EXPECT_EQ(Guide()->At<Label>("said/text").GetText(), Texts::Of(8991));
    EXPECT_TRUE(View::ShownNow().Holds(Guide()->Find("arrowui")->Position().XY())) << "the button stands at the lower edge";
    TakePicture("galleryway");
    Tap(SideButtons::Of("findFaultbtn")->Position());
    Frames(60);
    auto gallery = Scene::Find("FindFaultDlg");
    ASSERT_TRUE(gallery);
    gallery->Destroy();
    // The flag is set again by hand, so if no guide comes this time, something other than the flag
    // holds it back.
    Waits() = true;
    FindFaultDataCtl::Instance().SaveFindFaultData();
    Enter();
    PopupQueue::GreetAgain();
    Frames(kLooksAround);
    EXPECT_FALSE(Guide());
}

TEST_F(GalleryWayTest, WhoHasHadEnoughOfHiddenThingsIsLedThereNoMore) {
    auto& model = FindFaultDataCtl::Instance();
    auto leads = [] {
        DialogManager::Call("OpenFindFaultDlg", 1);
        Frames(60);
        return Scene::Find("FindFaultDlg")->Find("guidebase")->Active();
    };
    auto leave = [] {
        Scene::Find("FindFaultDlg")->Send("ClickHome");
        Frames(10);
    };
    for (bool taps : {true, false}) {
        SCOPED_TRACE(taps ? "by a tap on the dark" : "by leaving twice");
        // Store outlives a round of the loop. Without this, the second way could start with what
        // the first one left there.
        Store::Delete("leftHiddenThings");
        player().roleLevel = 2;
        model.GetFindFualtInfo(Differences, 1, 1, true)->starNum = 3;
        ASSERT_TRUE(leads());
        // After a tap, a single leave ends the guidance. Without one, the guide is back after the
        // first leave and gone only after the second.
        if (taps) {
            Frames(300);
            Tap(Scene::Find("FindFaultDlg")->ToWorld({-400, -100}));
            Frames(30);
            EXPECT_TRUE(Scene::Find("FindFaultDlg/btns/btn1/chose")->Active()) << "they stay where they are";
        } else {
            leave();
            EXPECT_TRUE(leads());
        }
        leave();
        EXPECT_FALSE(leads());
        leave();
        EXPECT_FALSE(Waits());
    }
}

TEST_F(GalleryWayTest, WhatIsSaidLeavesItsArrowInSight) {
    player().roleLevel = 2;
    FindFaultDataCtl::Instance().GetFindFualtInfo(Differences, 1, 1, true)->starNum = 3;
    DialogManager::Call("OpenFindFaultDlg", 1);
    // Each path is what gets tapped once its step has been checked. The empty one is for the last
    // step, after which nothing is tapped.
    for (const char* next : {"FindFaultDlg/btns/btn2", "FindFaultDlg/view/content/chapter1", ""}) {
        Frames(60);
        auto guide = Scene::Find("guidebase");
        ASSERT_TRUE(guide) << next;
        // Looks on 60 frames in a row, so words that cover the arrow only for a moment fail as
        // well.
        for (int frame = 0; frame < 60; ++frame, Frames(1)) {
            auto words = guide->Find("panel");
            // The box is in the panel's own coordinates, so the arrow's position is converted
            // before the two are compared.
            ASSERT_FALSE(words->Box().Holds(words->ToLocal(guide->Find("arrowui")->Position()))) << next;
        }
        if (*next)
            Tap(Scene::Find(next)->Position());
    }
}

TEST_F(GalleryWayTest, AStoryLeadsNewcomersIntoTheFirstPictureAndOneButtonBackToTheLand) {
    TestPanel panel;
    player().roleLevel = 0;
    Enter();
    // A reference, so the checks further down see each change the game makes to the step.
    int& step = FindFaultDataCtl::Instance().findFaultData->differentguidindex;
    for (int level : {1, 2}) {
        step = level == 1 ? 0 : 3;
        PopupQueue::GreetAgain();  // they have been at play for a while
        TestPanel::Press(25);
        Frames(120);
        auto story = Scene::Find("StroyDialogNew");
        ASSERT_TRUE(story);
        TakePicture("story" + ToText(level));
        // Six taps are the limit. The loop looks for the story before each tap, so it sends
        // nothing to one that has closed.
        for (int tap = 0; tap < 6 && Scene::Find("StroyDialogNew"); ++tap) {
            story->Send("OnClickStep");
            Frames(60);
        }
        Frames(60);
        auto picture = Scene::Find("FindDifferent");
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Get<LevelScreen>()->level, level);
        LevelScreen::CloseAll();
        Frames(60);
    }

    EndPanel::Open(Differences, 1, 2, 60);
    Frames(60);
    auto end = Scene::Find("EndPanel");
    EXPECT_FALSE(end->Find("view/home")->Active() || end->Find("view/close")->Active());
    TakePicture("way out");
    GameData::Instance().guidId = 0;
    Tap(end->Find("view/leave")->Position());
    EXPECT_EQ(step, 4);
    Frames(60);
    EXPECT_FALSE(Scene::Find("EndPanel") || Scene::Find("FindDifferent"));
    EXPECT_TRUE(GuideDlg::Shown()) << "the first merges wait there";

    // Nothing is tapped between this opening and the check, so opening the panel has to take the
    // step from 4 to 5 by itself.
    EndPanel::Open(Differences, 1, 2, 60);
    Frames(60);
    EXPECT_EQ(step, 5);
    EXPECT_TRUE(Scene::Find("EndPanel/view/home"));
    EXPECT_FALSE(Scene::Find("EndPanel/view/leave")) << "the lesson is over";
}

TEST_F(GalleryWayTest, MagnifiersFlyToItsButton) {
    player().roleLevel = 2;
    SideButtons::Update();
    Frames(60);
    Rewards::Give({{FindFaultDataCtl::kMagnifier, 1}});
    auto icon = Scene::Find("reward");
    ASSERT_TRUE(icon);
    Vec3 last;
    // The handle turns empty when the icon is gone, so what remains in last is the place where it
    // was on its final frame.
    for (; icon; Frames(1))
        last = icon->Position();
    EXPECT_LT((last - SideButtons::Of("findFaultbtn")->Position()).Length(), 0.3f);
}
