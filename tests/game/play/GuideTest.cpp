/*
 * These tests lead a player through short lessons, made of a mask over the display, a thing to tap
 * and a remembered mark, and check when a lesson holds, lets go, returns or ends. SetUp places a
 * button and begins a one-step guide whose memory is the fixture's own mark, so a test can set the
 * mark and begin again to play a restart. Time passes only through Play and Frames, and an
 * expectation holds only after enough of it. Tests that bring their own guide end the fixture's
 * guide with Done first.
 */
#include "game/ui/Guide.h"

#include "engine/anim/Tween.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"
#include "game/calendar/EventItems.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/display/MainUI.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"

namespace {

Object* Thing() { return Scene::Find("Canvas")->Find("thing").Get(); }

// Players with clumsy fingers, who open whatever they find. A lesson points at something of the display.
class GuideTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Quiet();
        PopupQueue::GreetAgain();  // they have begun to play
        Place();
        Begin();
        ASSERT_TRUE(Holds());
    }
    // The guide reads and writes its progress through the two lambdas, so mark outlives each Guide
    // object. The only step has mark 1, and a learned lesson leaves 2 there, which IsLearned looks
    // for.
    void Begin() {
        guide = std::make_unique<Guide>(Guide::Memory{[this] { return mark; }, [this](int now) { mark = now; }}, [] { return true; },
                                        std::vector<Guide::Step>{{.mark = 1, .find = Thing, .text = 99900}});
        guide->Begin();
        Play(0.5f);
    }
    // The guide ends while the scene and the members that its lambdas use still exist, and it gets
    // a moment before the base class clears up.
    void TearDown() override {
        guide->Done(0);
        Play(0.1f);
        EventTest::TearDown();
    }
    void Place() {
        Object* thing = Object::Create("thing", Scene::Find("Canvas"));
        thing->SetSize({90, 90});
        thing->Add<Image>().SetPicture("skin/plus");
        thing->Add<Button>();
        thing->SetFirst();
        thing->SetLocalPosition({0, 100});
        thing->Get<Button>()->clicked.Listen(thing->Get<Button>(), [this] { ++taps; });
    }
    // A mask that is still there but has let go doesn't count, so a test needn't wait until it has
    // vanished.
    static bool Holds() {
        auto mask = Scene::Find("Canvas/guideMask");
        return mask && !mask->Get<GuideBase>()->HasLetGo();
    }
    bool IsLearned() const { return mark == 2; }

    std::unique_ptr<Guide> guide;
    int mark = 0, taps = 0;
};

TEST_F(GuideTest, CountsWhatTheButtonTakesAsATap) {
    // The finger goes down on one side of the centre and comes up on the other, 28 by 12 units
    // apart before scaling. Both the button and the lesson must still take that for one tap.
    const Vec2 at = View::ToScreen(Thing()->Position()), slip = Vec2(14, 6) * Window::Scale();
    Input::Press(0, at - slip);
    Frames(2);
    Input::Move(0, at + slip);
    Frames(2);
    Input::Release(0);
    Frames(2);
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(IsLearned());
}

TEST_F(GuideTest, CountsNoTapThatTheButtonHasNotHeard) {
    // The deaf button comes first because both rounds share one guide: once the lesson is learned,
    // the mark stays at 2 and the other round would prove nothing.
    for (bool hears : {false, true}) {
        Thing()->Get<Button>()->SetInteractive(hears);
        Tap(Thing()->Position());
        EXPECT_EQ(IsLearned(), hears);
    }
}

// What happens to the thing, and how it comes back
TEST_F(GuideTest, LetsGoOfWhatIsOutOfReachAndPointsAgain) {
    // A case must undo itself completely, since the next one starts from the lesson that holds
    // again at the end of this one.
    struct Case { const char* what; std::function<void()> happens, passes; };
    const Case cases[]{
        {"folded", [] { Thing()->SetLocalScale(0); }, [] { Thing()->SetLocalScale(1); }},
        {"hidden", [] { Thing()->SetActive(false); }, [] { Thing()->SetActive(true); }},
        {"away", [] { Thing()->SetLocalPosition({5000, 0}); }, [] { Thing()->SetLocalPosition({0, 100}); }},
        {"gone", [] { Thing()->Destroy(); }, [this] { Place(); }},
        {"under a dialog", [] { DialogManager::Open("SettingDlg"); }, [] { Close("SettingDlg"); }},
        {"under the gallery", [] { DialogManager::Call("OpenFindFaultDlg", 0); }, [] { Scene::Find("Canvas/FindFaultDlg")->Destroy(); }}};
    for (const Case& it : cases) {
        SCOPED_TRACE(it.what);
        it.happens();
        Play(1.3f);
        EXPECT_FALSE(Holds());
        EXPECT_FALSE(IsLearned());
        it.passes();
        Play(2.5f);
        EXPECT_TRUE(Holds());
    }
}

TEST_F(GuideTest, GoesOnAfterTheGameHasEndedInTheMiddleAndComesNoMoreWhenItIsOver) {
    // 1 means that the game ended during the step, so the lesson comes back; 2 means that the step
    // is over, so no mask may appear.
    for (int remembered : {1, 2}) {
        guide->Done(0);
        Play(0.1f);
        mark = remembered;
        Begin();
        EXPECT_EQ(Holds(), remembered == 1);
    }
}

TEST_F(GuideTest, TheNextPlayerOfADeviceBeginsAnew) {
    mark = 0;
    Hooks::playerChanged();
    // Ending the old player's lesson after the change must not write into the new player's memory,
    // which is why the mark is checked before the guide begins again.
    guide->Done(0);
    EXPECT_EQ(mark, 0) << "nobody has told them";
    guide->Begin();
    Play(2.5f);
    EXPECT_TRUE(Holds());
}

// An event asks its lesson to go on whenever its dialog has been closed.
TEST_F(GuideTest, WhoHasLeftItTwiceIsLedNoMoreWhoeverAsks) {
    guide->Done(0);
    Play(0.1f);
    mark = 0;
    // The second step points into a dialog that is opened and closed each time without its button
    // being tapped. So the lesson is left in the middle on each visit.
    Guide way({[this] { return mark; }, [this](int now) { mark = now; }}, [] { return true; },
              {{.mark = 1, .find = Thing}, {.target = "SettingDlg/view/headBtn"}});
    way.Begin();
    int led = 0;
    for (int visit = 0; visit < 4; ++visit) {
        Play(3);
        led += Holds();
        Tap(Thing()->Position());
        DialogManager::Open("SettingDlg");
        Play(1);
        Close("SettingDlg");
        way.GoOn();
    }
    // Of four visits only the first two may show the mask. After that the lesson must count as
    // learned although GoOn is still called.
    EXPECT_EQ(led, 2);
    ASSERT_TRUE(IsLearned());
}

TEST_F(GuideTest, ATapOnTheDarkLeadsOnWhenNothingElseHasForSomeSeconds) {
    // Two units below the thing, so the button itself hears none of these taps, as the last
    // expectation confirms.
    const Vec3 dark = Thing()->Position() + Vec3(0, -2);
    Tap(dark);
    EXPECT_FALSE(IsLearned());
    // The finger goes down early and is lifted after eight seconds. That lift must not lead on,
    // but a fresh tap after the same wait does.
    Input::Press(0, View::ToScreen(dark));
    Play(8);
    Input::Release(0);
    Play(0.1f);
    EXPECT_FALSE(IsLearned()) << "a palm that lay there is lifted";
    Tap(dark);
    EXPECT_TRUE(IsLearned());
    EXPECT_EQ(taps, 0);
}

// A map goes to what its lesson is about when somebody comes.
TEST_F(GuideTest, SpeaksBesideWhatOneIsJustBeingTakenTo) {
    guide->Done(0);
    Play(0.1f);
    mark = 0;
    Thing()->SetLocalPosition({-500, -100});
    // The thing is still moving when the lesson begins, so the text has to be placed by where the
    // thing will stop and not by where it was first seen.
    MoveLocal(Thing(), {0, 120}, 0.5f).SetEase(Ease::InOutSine);
    Begin();
    Play(0.5f);
    ASSERT_TRUE(Holds());
    const Object& said = *Scene::Find("Canvas/guideMask/said");
    EXPECT_FALSE(said.Box().Holds(said.ToLocal(Thing()->Position())));
}

TEST_F(GuideTest, WhatWaitsToShowItselfComesFirst) {
    guide->Done(0);
    Play(0.1f);
    mark = 0;
    DialogManager::Open("SettingDlg");
    // The reward is asked for while a dialog is open, and the lesson begins before that dialog
    // closes. Once it has closed, the reward must show first and the lesson only when the reward
    // is gone.
    PopupQueue::AskFor({MainUI::kRewards});
    Begin();
    Close("SettingDlg");
    Play(2);
    EXPECT_FALSE(Holds());
    ASSERT_TRUE(Scene::Find("NewGetRewardDlg"));
    Scene::Find("NewGetRewardDlg")->Destroy();
    Play(2.5f);
    EXPECT_TRUE(Holds());
}

// A bubble that something else has there, and an event's figure
TEST_F(GuideTest, AThingOnTheMapStandsBeforeAllElseAndTakesEachTap) {
    guide->Done(0);
    Thing()->Destroy();
    Object* bottle = nullptr;
    Object* bubble = Object::Create("bubble", &ItemCreateManager::Instance()->Owner());
    bubble->Add<Sprite>().SetPicture("skin/plus");
    bubble->Get<Sprite>()->SetLayer(Layer::feiji);
    bubble->SetSize({2, 2});
    bubble->Add<Collider>().SetBox(bubble->Box());
    Object* figure = Object::Create("figure", &ItemCreateManager::Instance()->Owner());
    figure->Add<Canvas>().SetLayer(Layer::Default);
    figure->SetSize({2, 2});
    figure->Add<Image>().SetPicture("skin/white");
    figure->Add<Button>();
    // Four rounds: both ways for a step to end, each with the bubble and with the figure in front.
    // Both are moved to the new bottle, but only one of them is active.
    for (auto ends : {Guide::Touch, Guide::AnyTouch})
        for (Object* before : {bubble, figure}) {
            SCOPED_TRACE(before->Name() + (ends == Guide::Touch ? ", a touch of it" : ", any touch"));
            bottle = ItemCreateManager::Instance()->CreateItemByPosition("2091", {});
            bubble->SetPosition(bottle->Position());
            figure->SetPosition(bottle->Position());
            bubble->SetActive(before == bubble);
            figure->SetActive(before == figure);
            View::Main()->Owner().SetPosition(Vec3(bottle->Position().XY()));
            mark = 0;
            Guide lesson({[this] { return mark; }, [this](int now) { mark = now; }}, [] { return true; },
                         {{.mark = 1, .find = [&] { return bottle ? EventItems::Spot(*bottle) : nullptr; }, .ends = ends}});
            lesson.Begin();
            Play(1);
            ASSERT_TRUE(Holds());
            EXPECT_TRUE(DrawOrder::Above(*bottle->Get<Sprite>(), *before->Get<Visual>()));
            const int stamina = player().tiLi;
            // Tapped away from the centre, yet within what covers the bottle. The ten stamina show
            // that the bottle itself got the tap, and not what lies over it.
            Tap(bottle->Position() + Vec3(0.4f, 0.6f));
            EXPECT_EQ(player().tiLi, stamina + 10);
            EXPECT_TRUE(IsLearned());
            // The lesson's find lambda reads this variable by reference. It is emptied before more
            // frames run, so the lesson can't ask for the spot of a bottle that the tap has used
            // up.
            bottle = nullptr;
            Play(0.1f);
        }
}

TEST_F(GuideTest, WhatItExplainsCanBeClosed) {
    guide->Done(0);
    Play(0.1f);
    DialogManager::Open("SettingDlg");
    Play(1);
    // This memory answers 0 and forgets what it is told, so the lesson leaves the fixture's mark
    // alone.
    Guide inside({[] { return 0; }, [](int) {}}, [] { return true; }, {{.mark = 1, .target = "SettingDlg/view/headBtn"}});
    inside.Begin();
    Play(0.5f);
    ASSERT_TRUE(Scene::Find("SettingDlg/guideMask"));
    Tap(Scene::Find("SettingDlg/view/close")->Position());
    Play(1);
    EXPECT_FALSE(Scene::Find("SettingDlg"));
    inside.Done(0);
    Play(0.1f);
}

}
