/*
 * Drives dialogs with simulated touches and counts which of them are heard, refused or passed on
 * to what lies below. Open builds a dialog with a panel and one button, and CountingDlg records
 * when it is filled, has arrived and is answered. Most tests are about time: a tap shortly after
 * another, or on something that has just appeared, may be ignored, and the length of the pause
 * depends on what the button shows. Waits are given in frames, 60 to a second. Long waits between
 * rounds keep the taps of one round from affecting the next.
 */
#include "game/ui/BaseDialog.h"

#include "engine/anim/Tween.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/Texts.h"
#include "game/ui/Costly.h"
#include "game/ui/Wallet.h"
#include "tests/engine/Screen.h"

namespace {
// Counts what a dialog is asked to do.
class CountingDlg : public BaseDialog {
public:
    // InitUI is expected once in a dialog's life, but PanelInit after each entrance, so the two
    // are counted apart.
    void InitUI() override { ++filled; }
    void PanelInit() override { ++arrived; }
    void Answer() { ++answers; }

    int filled = 0, arrived = 0, answers = 0;
};

class TouchCounter : public Component, public Touchable {
public:
    // Without this a swipe couldn't be told from a tap by the two counters.
    bool TakesDrags() const override { return true; }
    void OnClick(const Touch&) override { ++clicks; }
    void OnDragBegin(const Touch&) override { ++drags; }

    int clicks = 0, drags = 0;
};
}
// Open's button names Answer as text, so that text and this entry have to change together.
COMPONENT(CountingDlg, BaseDialog, Answer);
COMPONENT(TouchCounter, Component);

namespace {
class BaseDialogTest : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        display = Object::Create("display", canvas);  // which lies behind all dialogs
    }
    void TearDown() override {
        // The window outlives a test, and one of them resizes it.
        Window::Resize(1334, 750);
        ScreenTest::TearDown();
    }
    // With a button in the panel's middle
    CountingDlg* Open(bool withBg = true) {
        // The dialog is put together detached and gets its component last, so all parts are in
        // place when it joins the canvas and its entrance begins.
        auto root = Object::Detached("dialog");
        if (withBg) {
            Object* bg = Object::Attach(Object::Detached("bg"), root.get());
            // Covers the screen around the panel, so that a tap beside it is a tap on this button.
            // The panel spans x -270 to 330 and y -150 to 250: (-500, 300) hits the background and
            // (30, 50) the answer button.
            bg->SetSize({2400, 1100});
            bg->Add<Image>();
            auto& button = bg->Add<Button>();
            button.click = "CickBtnCloseEvent";
            button.gives = false;
        }
        Object* view = Object::Attach(Object::Detached("view"), root.get());
        view->SetSize({600, 400});
        view->SetLocalPosition({30, 50});
        view->Add<Image>();
        Object* answer = Object::Attach(Object::Detached("answer"), view);
        answer->SetSize({100, 60});
        answer->Add<Image>();
        answer->Add<Button>().click = "Answer";
        root->Add<CountingDlg>();
        return Object::Attach(std::move(root), canvas)->Get<CountingDlg>().Get();
    }
    // A button of the display
    Button& Door() {
        // The door lies at (-500, 300), just where the tests tap to close a dialog, so a tap that
        // comes through the closed dialog opens it.
        Object* door = Object::Create("door", display);
        door->SetSize({100, 60});
        door->SetLocalPosition({-500, 300});
        door->Add<Image>();
        return door->Add<Button>();
    }
    // Runs meanwhile right after each tap, before the wait, as a shop changes its button on a
    // sale. The wait is two frames short of the given time: 0.5 seconds make 28 frames.
    void TapInTurn(int taps, float apart, const std::function<void()>& meanwhile = [] {}) {
        for (int tap = 0; tap < taps; ++tap) {
            Tap(30, 50);
            meanwhile();
            Frames(int(60 * apart) - 2);
        }
    }

    Object* display = nullptr;
};
}

TEST_F(BaseDialogTest, ItSlidesInAndTakesTouchesOutsideOnlyThen) {
    CountingDlg* dialog = Open();
    auto view = dialog->Owner().Find("view");
    // The panel waits far below the screen and keeps its x, as only y is animated.
    EXPECT_EQ(view->LocalPosition(), Vec3(30, -1200));
    EXPECT_EQ(dialog->filled, 0) << "the opener still sets its fields";
    Frames(12);
    EXPECT_EQ(dialog->filled, 1);
    EXPECT_EQ(view->LocalPosition().x, 30);
    // After 12 frames the panel is still on its way, and a tap beside it does nothing. The same
    // tap works after 20 more.
    Tap(-500, 300);
    EXPECT_FALSE(dialog->Closing());
    Frames(20);
    EXPECT_EQ(view->LocalPosition(), Vec3(30, 50));
    EXPECT_EQ(dialog->arrived, 1);
    Tap(-500, 300);
    EXPECT_TRUE(dialog->Closing());
}

TEST_F(BaseDialogTest, APalmThatRestsBesideThePanelClosesNothing) {
    CountingDlg* dialog = Open();
    Frames(30);
    Press(-500, 300);
    // 150 frames are two and a half seconds, too long for a tap on the background, while one
    // second still closes. The button has no such limit.
    Frames(150);
    Release();
    EXPECT_FALSE(dialog->Closing());
    Press(30, 50);
    Frames(150);
    Release();
    EXPECT_EQ(dialog->answers, 1) << "a button may be held";
    Press(-500, 300);
    Frames(60);
    Release();
    EXPECT_TRUE(dialog->Closing()) << "a slow finger";
}

TEST_F(BaseDialogTest, ATapThatClosesIsHeardWhateverElseIs) {
    for (bool taps : {true, false}) {
        CountingDlg* dialog = Open();
        Frames(60);
        Sounds::Play("get_xp");
        Frames(12);
        // The click belongs to the tap: closing from code must not play it. The tap goes first, so
        // the second round also needs its click to have ended by then.
        taps ? Tap(-500, 300) : dialog->CloseAction();
        EXPECT_EQ(Sounds::Playing("button_click"), taps);
    }
}

TEST_F(BaseDialogTest, OneWithFiguresGrowsInAndWakesThemUp) {
    CountingDlg* dialog = Open();
    // Switched off before the first frame, so that the figure is in panelAni by the time the
    // entrance starts. That list decides whether the panel grows from scale 0 or slides.
    dialog->Owner().SetActive(false);
    auto view = dialog->Owner().Find("view");
    Figure& figure = Object::Create("figure", view)->Add<Figure>();
    figure.SetData("fairy");
    dialog->panelAni.emplace_back(&figure);
    // Open has already moved the panel below the screen for sliding in, so it is put back to where
    // it should grow.
    view->SetLocalPosition({30, 50});
    dialog->Owner().SetActive(true);
    EXPECT_EQ(view->LocalScale().x, 0);
    Frames(15);
    EXPECT_EQ(view->LocalPosition(), Vec3(30, 50));
    EXPECT_EQ(figure.Playing(), "stand1");
    Frames(int(60 * figure.Length("stand1")) + 5);
    EXPECT_EQ(figure.Playing(), "stand2");
    EXPECT_EQ(view->LocalScale().x, 1);
    EXPECT_EQ(dialog->arrived, 1);
}

TEST_F(BaseDialogTest, PanelsShrinkOnScreensTwiceAsWideAsHigh) {
    struct Case { int width, height; float scale; };
    // The ratios are 2.22, 1.78, 3 and 1.33. Only the first shrinks the panel, so there is an
    // upper bound as well as a lower one.
    for (Case wanted : {Case{2400, 1080, 0.88f}, {1920, 1080, 1}, {3240, 1080, 1}, {1000, 750, 1}}) {
        Window::Resize(wanted.width, wanted.height);
        CountingDlg* dialog = Open(false);
        Frames(30);
        EXPECT_FLOAT_EQ(dialog->Owner().Find("view")->LocalScale().x, wanted.scale) << wanted.width;
        dialog->Owner().Destroy();
    }
}

TEST_F(BaseDialogTest, OneThatLeavesTakesNoInputAndCallsBackOnce) {
    CountingDlg* dialog = Open();
    Frames(30);
    Tap(30, 50);
    EXPECT_EQ(dialog->answers, 1);
    int called = 0;
    // Turns false when the dialog is destroyed, which lets the callback check that this hasn't
    // happened yet.
    Ref<Object> object = &dialog->Owner();
    // One finger rests on the button while another closes the dialog.
    Press(30, 50);
    dialog->CloseAction([&] {
        ++called;
        EXPECT_TRUE(object) << "it is there until the frame's end";
    });
    // The dialog is already closing, so this call is dropped together with its callback, and the
    // count stays at 1.
    dialog->CloseAction([&] { ++called; });
    Release();
    Tap(30, 50);
    Tap(-500, 300);
    EXPECT_EQ(dialog->answers, 1);
    Frames(20);
    EXPECT_EQ(called, 1);
    EXPECT_FALSE(object);
}

// The first touch of what lies below works, but not the second one of a double tap.
TEST_F(BaseDialogTest, OneThatLeavesLetsTouchesThrough) {
    CountingDlg *below = Open(), *above = Open();
    Frames(30);
    Tap(-500, 300);
    ASSERT_TRUE(above->Closing());
    // The upper dialog no longer takes touches, so this one falls on the lower background. It is
    // the second half of a double tap and must not close that too.
    Tap(-500, 300);
    EXPECT_FALSE(below->Closing());
    // Another place than the last tap, so it is heard at once, even while the upper dialog is
    // still leaving.
    Tap(30, 50);
    EXPECT_EQ(below->answers, 1);
    EXPECT_EQ(above->answers, 0);
    Frames(30);
    ASSERT_EQ(below->answers, 1);
    // This dialog goes before it has come in. It still counts as something that lay above, so the
    // button needs a pause before it hears again.
    Open()->CloseAction([] {});
    Tap(30, 50);
    EXPECT_EQ(below->answers, 1) << "nothing comes between it and what follows";
    Frames(40);
    Tap(30, 50);
    EXPECT_EQ(below->answers, 2);
}

TEST_F(BaseDialogTest, ASecondTapOnWhatHasClosedItOpensNothingOnTheDisplay) {
    int opened = 0;
    Door().clicked.Listen(display, [&] { ++opened; });
    Open();
    Frames(60);
    // The first tap closes the dialog and the next two fall on the door. The third is still
    // refused about 50 frames after the closing, yet 40 quiet frames are enough afterwards: the
    // pause runs from the last tap.
    for (int tap = 0; tap < 3; ++tap) {
        Tap(-500, 300);
        Frames(24);
    }
    EXPECT_EQ(opened, 0);
    Frames(16);
    Tap(-500, 300);
    EXPECT_EQ(opened, 1);
}

// As all buttons show a price, or what they do
static void Say(CountingDlg& dialog, const std::string& icon, const std::string& text) {
    // The row is made on the first call and changed by later ones, so a test can alter the price
    // of a button that is being tapped. An empty icon is hidden.
    auto button = dialog.Owner().Find("view/answer");
    if (!button->Find("row")) {
        Object* row = Object::Create("row", button.Get());
        Object::Create("icon", row)->Add<Image>();
        Object::Create("text", row)->Add<Label>();
    }
    button->At<Image>("row/icon").SetPicture(icon);
    button->At<Object>("row/icon").SetActive(!icon.empty());
    button->At<Label>("row/text").SetText(text);
}

// Taken from the game's texts, so that the cases follow a change of wording.
static std::string Find() { return Texts::Of(290); }

TEST_F(BaseDialogTest, WhatLayBehindIsntMeantBeforeThereWasAPause) {
    // The tap is lost after unheard seconds and counts after heard seconds, so the two enclose the
    // limit. It lies between 0.25 and 0.35 for what is plain or cheap, and between 0.55 and 0.65
    // for what is dear, locked, leads away or is no raised button.
    struct Case { const char *does, *icon; std::string text; float unheard, heard; bool gives = true; };
    for (const Case& c : {Case{"acts", "", "Trade", 0.25f, 0.35f}, {"takes stamina", "itemIcon/2078", "8", 0.25f, 0.35f},
                          {"is cheap", "itemIcon/2015", "20", 0.25f, 0.35f}, {"is dear", "itemIcon/2075", "Again 60", 0.55f, 0.65f},
                          {"is locked", "", "", 0.55f, 0.65f}, {"leads away", "", Find(), 0.55f, 0.65f},
                          {"is a picture", "", "", 0.55f, 0.65f, false}}) {
        SCOPED_TRACE(c.does);
        CountingDlg* below = Open();
        auto answer = below->Owner().Find("view/answer");
        Say(*below, c.icon, c.text);
        answer->Get<Button>()->gives = c.gives;
        // The std::string makes this compare the text and not two pointers.
        if (c.does == std::string("is locked"))
            Object::Create("lock", answer.Get());
        for (float seconds : {0.1f, c.unheard, c.heard}) {
            CountingDlg* above = Open();
            Frames(60);
            Tap(30, 50);
            above->Owner().Destroy();
            Frames(int(60 * seconds));
            const float rests = answer->LocalPosition().y;
            Press(30, 50);
            Frames(3);
            // The button sinks under the finger even when the tap won't count, unless gives is
            // off.
            EXPECT_EQ(answer->LocalPosition().y < rests, c.gives) << "it is felt";
            Release();
            // Comparing floats exactly is fine here, as seconds is a copy of c.heard. The exchange
            // also sets the counter back for the next wait.
            EXPECT_EQ(std::exchange(below->answers, 0), seconds == c.heard) << seconds;
            Frames(130);
        }
        below->Owner().Destroy();
        Frames(130);
    }
}

TEST_F(BaseDialogTest, QuickTapsOnOneButtonBuyOneThing) {
    // The button shows text until the first tap and then from that tap on. With 0.5 seconds
    // between taps, a price of 20 is heard five times out of five, but 350 with the same icon once
    // out of three. Where "Free" turns into 20, even 1.2 seconds are too short and 1.6 are enough.
    struct Case { const char *name, *icon; std::string text, then; int taps; float apart; int heard; };
    for (const Case& c : {Case{"the same again", "", "Trade", "Trade", 10, 0.17f, 10}, {"stamina", "itemIcon/2078", "8", "8", 4, 0.15f, 4},
                          {"something else", "", "Trade", Find(), 2, 0.5f, 1}, {"and seen", "", "Trade", Find(), 2, 0.65f, 2},
                          {"and nobody looks up", "", "Trade", Find(), 10, 0.17f, 1}, {"cheap", "itemIcon/2015", "349", "349", 4, 0.15f, 1},
                          {"each meant", "itemIcon/2015", "20", "20", 5, 0.5f, 5}, {"taps on", "itemIcon/2015", "20", "20", 7, 0.17f, 2},
                          {"many coins", "itemIcon/2015", "350", "350", 3, 0.5f, 1}, {"gems", "itemIcon/2075", "1", "1", 3, 0.5f, 1},
                          {"seen", "itemIcon/2075", "1", "1", 2, 0.65f, 2}, {"goes on", "itemIcon/3001", "15", "15", 5, 0.5f, 2},
                          {"a price where none was", "itemIcon/2015", "Free", "20", 2, 1.2f, 1},
                          {"which is read", "itemIcon/2015", "Free", "20", 2, 1.6f, 2}}) {
        SCOPED_TRACE(c.name);
        CountingDlg* shop = Open();
        Say(*shop, c.icon, c.text);
        Frames(130);
        TapInTurn(c.taps, c.apart, [&] {
            Say(*shop, c.icon, c.then);
            // Going off and on within one frame must not count as having just come, or ten quick
            // taps on "Trade" wouldn't all be heard.
            for (bool isShown : {false, true})  // as shops do after each sale
                shop->Owner().Find("view/answer")->SetActive(isShown);
        });
        EXPECT_EQ(shop->answers, c.heard);
        shop->Owner().Destroy();
    }
}

TEST_F(BaseDialogTest, AStoryGoesOnWithEachTap) {
    CountingDlg* story = Open();
    // With gives on, a changed text would make the next quick tap wait. With it off, all four taps
    // count, though they are only 10 frames apart.
    story->Owner().Find("view/answer")->Get<Button>()->gives = false;
    Frames(60);
    for (const char* line : {"Once", "upon", "a", "time"}) {
        Say(*story, "", line);
        Tap(30, 50);
        Frames(10);
    }
    EXPECT_EQ(story->answers, 4);
}

TEST_F(BaseDialogTest, ANeighbourHearsAtOnceButNotWhatHasJustCome) {
    CountingDlg* page = Open();
    // The copy keeps the click to Answer, so both buttons raise the same counter. They end up at x
    // 5 to 55 and 59 to 109, side by side.
    Object* tab = page->Owner().Find("view/answer")->Copy();
    tab->SetLocalPosition({54, 0});
    tab->SetSize({50, 60});
    page->Owner().Find("view/answer")->SetSize({50, 60});
    Frames(60);
    Tap(30, 50);
    Frames(6);
    Tap(84, 50);
    EXPECT_EQ(page->answers, 2);
    Frames(60);
    tab->SetActive(false);
    Tap(30, 50);
    Frames(6);
    // The tab has been there for three frames when it is tapped, so that tap is lost and the count
    // goes from 2 to 3 by the other button alone.
    tab->SetActive(true);
    Frames(3);
    Tap(84, 50);
    EXPECT_EQ(page->answers, 3);
}

// A wall of ice is knocked down as fast as one taps.
TEST_F(BaseDialogTest, ANeighbourOfWhatHasGoneHearsAtOnceButNotWhatLayBehind) {
    struct Case { const char* name; float lies, first, second; int heard; };
    // Taps at 30 and 84 hit the two blocks in their middles and both count. On the edge they fall
    // at 53 and 62: the second hits the other block too, but only 9 away from the first, so it is
    // taken for a double tap.
    for (const Case& c : {Case{"beside it", 54, 0, 54, 2}, {"behind it", 0, 0, 0, 1}, {"a double tap on the edge", 54, 23, 32, 1}}) {
        SCOPED_TRACE(c.name);
        CountingDlg* wall = Open();
        Object *block = wall->Owner().Find("view/answer"), *other = block->Copy();
        for (Object* one : {block, other})
            one->SetSize({50, 60});
        other->SetLocalPosition({c.lies, 0});
        // Drawn first, the copy lies behind the block and gets no tap until the block is gone,
        // even when both share a place.
        other->SetFirst();
        Frames(60);
        block->Get<Button>()->clicked.Listen(block, [block] { block->Destroy(); });
        Tap(30 + c.first, 50);
        Frames(6);
        Tap(30 + c.second, 50);
        EXPECT_EQ(wall->answers, c.heard);
        wall->Owner().Destroy();
        Frames(60);
    }
}

TEST_F(BaseDialogTest, ASecondTapOnWhatHasJustTurnedGreyIsNotRefused) {
    CountingDlg* dialog = Open();
    Button* claim = dialog->Owner().Find("view/answer")->Get<Button>().Get();
    claim->clicked.Listen(claim, [claim] { claim->SetInteractive(false); });
    Frames(60);
    Tap(30, 50);
    // The button is grey from the first tap on. A tap 20 frames later stays silent, as it may
    // belong to the first; after 40 more the refusal is heard.
    for (bool later : {false, true}) {
        Frames(later ? 40 : 20);
        Tap(30, 50);
        EXPECT_EQ(Sounds::Playing("gold_shortage"), later);
    }
}

TEST_F(BaseDialogTest, WhereAPanelWasAMomentAgoTheMapHearsOfSwipesOnly) {
    Object* thing = Object::Create("thing");
    thing->Add<Collider>().SetBox({-2, -2, 4, 4});
    auto& told = thing->Add<TouchCounter>();
    struct Case { const char* name; float x, moves; int later; bool clicks, drags; };
    // Both 30 and 120 lie where the panel was, so what counts is the distance to the last tap: 90
    // is far enough to be heard after 15 frames. At the same spot a tap needs a longer pause, but
    // a swipe is passed on at once.
    for (const Case& c : {Case{"a double tap", 30, 0, 15, false, false}, {"beside it", 120, 0, 15, true, false},
                          {"later", 30, 0, 40, true, false}, {"a swipe", 30, 50, 15, false, true}}) {
        SCOPED_TRACE(c.name);
        CountingDlg* dialog = Open(false);
        Frames(60);
        Tap(30, 50);
        dialog->Owner().Destroy();
        Frames(c.later);
        told.clicks = told.drags = 0;
        Press(c.x, 50);
        MoveTo(c.x, 50 + c.moves);
        Release();
        EXPECT_EQ(told.clicks == 1, c.clicks);
        EXPECT_EQ(told.drags == 1, c.drags);
        Frames(60);
    }
}

TEST_F(BaseDialogTest, WhoeverTapsOnFromWhatWasThereBeforeIsHeardInTheEnd) {
    CountingDlg* shop = Open();
    Say(*shop, "itemIcon/2075", "500");
    CountingDlg* above = Open();
    Frames(130);
    Tap(30, 50);
    above->Owner().Destroy();
    // Someone who keeps tapping would otherwise put off the end of the pause with each tap. The
    // fourth one is heard although none of the gaps was longer than the others.
    for (int heard : {0, 0, 0, 1}) {
        Frames(28);
        Tap(30, 50);
        EXPECT_EQ(shop->answers, heard);
    }
}

TEST_F(BaseDialogTest, WhoeverMissesAPriceByAFingersWidthOnlyTapsAgain) {
    for (const char* lies : {"a shelf", "a picture"}) {
        SCOPED_TRACE(lies);
        Tap(-600, -300);  // on what opens the shop
        CountingDlg* shop = Open();
        Say(*shop, "itemIcon/2075", "500");
        Object* part = Object::Create("part", &shop->At<Object>("view"));
        // The part spans x 80 to 140 and the button ends at 80. The first tap at 85 just misses
        // the button, the second at 70 hits it, and the miss must not make it wait.
        part->SetLocalPosition({80, 0});
        part->SetSize({60, 60});
        part->Add<Image>();
        if (lies == std::string("a shelf")) {
            Object::Create("content", part)->SetSize({60, 60});
            part->Add<ScrollView>();
        }
        Frames(30);
        Tap(85, 50);
        Frames(8);
        Tap(70, 50);
        EXPECT_EQ(shop->answers, 1);
        shop->Owner().Destroy();
        Frames(130);
    }
}

// From the moment it opens, wherever the finger was
TEST_F(BaseDialogTest, APriceCanBeReadBeforeItIsPaid) {
    for (int frames : {12, 22}) {
        Tap(-600, -300);
        CountingDlg* shop = Open();
        Say(*shop, "itemIcon/2078", "8");
        // The panel is put in its place at once. Otherwise the early tap would miss the button,
        // and the test would pass without any pause.
        Tweens::Kill(shop->Owner().Find("view"));
        shop->Owner().Find("view")->SetLocalPosition({30, 50});
        Frames(frames);
        Tap(30, 50);
        // The limit lies between 12 and 22 frames after opening, so one tap is lost and the other
        // counts.
        EXPECT_EQ(shop->answers, frames > 18);
        shop->Owner().Destroy();
    }
}

TEST_F(BaseDialogTest, ThreeTapsOpenADialogAndDontCloseIt) {
    Ref<CountingDlg> dialog;
    Door().clicked.Listen(display, [&] { dialog = Open(); });
    // The first tap opens the dialog and the others fall on its background. By the third the panel
    // has arrived, so it is the pause and not the entrance that keeps the dialog open.
    for (int tap = 0; tap < 3; ++tap) {
        Tap(-500, 300);
        Frames(25);
    }
    ASSERT_TRUE(dialog);
    EXPECT_FALSE(dialog->Closing());
    Frames(40);
    Tap(-500, 300);
    EXPECT_TRUE(dialog->Closing()) << "whoever means it";
}

TEST_F(BaseDialogTest, WhatCostsSomethingIsPaidWithOneFingerAndAfterNoSwipe) {
    CountingDlg* shop = Open();
    shop->Owner().Find("view/answer")->Add<Costly>();
    Frames(30);
    Object* list = Object::Create("list", canvas);
    list->SetSize({500, 300});
    list->Add<Image>();
    Object::Create("content", list)->SetSize({500, 900});
    list->Add<ScrollView>();
    // The list covers this spot, so the swipe and the tap that stops it both land there. Neither
    // may start a pause, as the next tap has to count right after the list has gone.
    Press(30, 50);
    MoveTo(30, 90);
    Release();
    Tap(30, 50);
    list->Destroy();
    Tap(30, 50);
    EXPECT_EQ(shop->answers, 1) << "neither a swipe nor what stops a list is a tap";
    Frames(40);
    Press(30, 50);
    // A second finger comes down on the same button before the first has left. Both are released,
    // but together they pay once.
    Input::Press(1, Pixel(40, 50));
    Frames(2);
    Input::Release(1);
    Release();
    EXPECT_EQ(shop->answers, 2) << "with two fingers";
}

TEST_F(BaseDialogTest, AHiddenOneComesInAgainButIsFilledOnce) {
    CountingDlg* dialog = Open();
    Frames(30);
    // Hiding switches the dialog off and keeps it, so it can be shown again with what InitUI has
    // filled in.
    dialog->HidePanel();
    Frames(30);
    EXPECT_FALSE(dialog->Owner().Active());
    dialog->Owner().SetActive(true);
    EXPECT_FALSE(dialog->Closing());
    Frames(30);
    EXPECT_EQ(dialog->arrived, 2);
    EXPECT_EQ(dialog->filled, 1);
    Tap(30, 50);
    EXPECT_EQ(dialog->answers, 1);
}

TEST_F(BaseDialogTest, OpenersAnswerOnlyForDialogsThatExist) {
    using Again = DialogManager::Again;
    // While such a dialog is open, Nothing makes a second call return null, and Same returns the
    // open one.
    DialogManager::Add("OpenOnce", {.layout = "DialogDec", .name = "once", .again = Again::Nothing});
    DialogManager::Add("OpenSame", {.layout = "DialogDec", .name = "same", .again = Again::Same});
    DialogManager::Add("OpenNowhere", {.layout = "NoSuchLayout"});
    EXPECT_EQ(DialogManager::Call("OpenWhatNobodyHasBuilt", 3), nullptr);
    EXPECT_EQ(DialogManager::Call("OpenNowhere"), nullptr);
    EXPECT_NE(DialogManager::Call("OpenOnce"), nullptr);
    EXPECT_EQ(DialogManager::Call("OpenOnce"), nullptr);
    Object* same = DialogManager::Call("OpenSame");
    EXPECT_EQ(DialogManager::Call("OpenSame"), same);
    same->Get<BaseDialog>()->CloseAction();
    // No frame passes after CloseAction, so the old dialog still exists, but it no longer counts
    // as open and a new one is made.
    EXPECT_NE(DialogManager::Call("OpenSame"), same) << "one on its way out isn't there any more";
}

TEST_F(BaseDialogTest, ItClosesWithWhatItBelongsToAndNothingIsPaidThen) {
    CountingDlg* dialog = Open();
    bool run = true, work = true;
    dialog->LastsWhile([&] { return run; });
    dialog->LastsWhile([&] { return work; });
    Frames(40);
    EXPECT_FALSE(dialog->Closing());
    // One failed condition is enough, whichever was added. StillAsks has to ask the conditions
    // itself, as the dialog notices only on a later frame.
    work = false;
    EXPECT_FALSE(Wallet::StillAsks(dialog)) << "already before the frame that closes it";
    Frames(2);
    EXPECT_TRUE(dialog->Closing());
}
