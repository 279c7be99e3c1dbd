/*
 * Drives the widget system with simulated fingers, keys and frames, and compares what the widgets
 * report with what is expected. Components append words to one shared string, and a test reads and
 * empties it after each gesture, so the order of the words is tested along with their presence.
 * Objects are either built by hand with Box or written as XML and passed through Make, which also
 * collects the faults found in the layout. Gestures use canvas units with the origin in the centre
 * and y pointing up; frames have to pass before queued input and arranging take effect.
 */
#include <SDL.h>

#include "Screen.h"
#include "tests/TempFolder.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Slider.h"
#include "engine/widgets/Toggle.h"
#include "engine/widgets/Veil.h"

// Shared by Panel, Probed and some listeners. It is static because layouts create Panel by name
// and could not hand it a place to write to. Writers end each word with a space, which is why
// expected strings end with one as well.
static std::string s_told;
// Reading also empties the string, so each expectation covers only what happened since the one
// before it. A forgotten read would let old words leak into the next comparison.
static std::string Told() { return std::exchange(s_told, ""); }

namespace {
// The script that the XML names with script="Panel". Its operations only write down that they were
// called and with what, so a test can tell which button or toggle reached it.
class Panel : public Component {
public:
    void Choose(const std::string& what) { s_told += what + " "; }
    void Switch(bool on) { s_told += on ? "on " : "off "; }
    // Looked up while the object is being constructed, so the child must already exist by then. A
    // layout without such a child gets a fault from Layouts::Check, which several tests count on
    // or have to allow for.
    Ref<Label> title = Child("title");
    std::vector<Ref<Object>> rows;
    int number = 0;
};
}
// Choose and Switch become reachable from click= and change= in a layout by being listed here.
COMPONENT(Panel, Component, Choose, Switch);
// Fields listed here can be filled by a set element: number from plain digits, rows from a list of
// child names such as "@a,@b".
SETTINGS(Panel, rows, number);

namespace {
// Writes down touch events in the order in which they arrive. With drags left false it hears
// presses and clicks but leaves a drag to an ancestor that wants it, which is how a row inside a
// list behaves.
class Probed : public Component, public Touchable {
public:
    bool TakesDrags() const override { return drags; }
    void OnPress(const Touch&) override { s_told += "press "; }
    // A release and a cancelled touch arrive through the same call and differ only in the phase,
    // so they get different words here.
    void OnRelease(const Touch& touch) override { s_told += touch.phase == Phase::Cancelled ? "cancel " : "release "; }
    void OnClick(const Touch&) override { s_told += "click "; }
    void OnDragBegin(const Touch&) override { s_told += "begin "; }
    void OnDragEnd(const Touch&) override { s_told += "end "; }
    bool drags = false;
};
}
COMPONENT(Probed, Component);

namespace {
class WidgetTest : public ScreenTest {
protected:
    void SetUp() override {
        ScreenTest::SetUp();
        // Empties what an earlier test may have left unread, since the string outlives the
        // fixture.
        Told();
    }
    void TearDown() override {
        ScreenTest::TearDown();
        Layouts::Forget();
    }
    // The Image is what makes the object cover things: without a picture or another touchable it
    // would not stand in a finger's way. Position is that of the centre, so a box at 30 with width
    // 20 reaches from 20 to 40.
    Object* Box(Object* parent, float x, float y, float w, float h) {
        Object* object = Object::Create("box", parent);
        object->SetLocalPosition({x, y});
        object->SetSize({w, h});
        object->Add<Image>();
        return object;
    }
    // A layout of this test's own.
    Object* Make(const std::string& xml) {
        // The real content folder is remembered before the switch and set again at the end, so
        // only the calls in between read from the temporary one. Check has to run before that too,
        // because it looks up "test" and its templates again.
        TempFolder own;
        std::string folder = own.path, content = ContentFolder();
        std::filesystem::create_directories(folder + "/layouts/templates");
        WriteFile(folder + "/layouts/test.xml", xml);
        // In a template "$w|50" takes w from the use element, or 50 if none is given. "$click" has
        // no default, and leaving it out is no fault. The slot is where children of the use
        // element go.
        WriteFile(folder + "/layouts/templates/ok.xml",
                  R"(<button name="ok" w="$w|50" h="20" click="$click"><text name="caption" text="$text|OK"/><slot/></button>)");
        // Uses itself from inside the slot of another template, so the circle is not visible at
        // the top level of the file.
        WriteFile(folder + "/layouts/templates/loop.xml", R"(<node name="a"><use template="ok"><use template="loop"/></use></node>)");
        SetFolders(folder, AssetFolder());
        // Each Make writes a different layout under the same name, so what was loaded before must
        // be dropped first.
        Layouts::Forget();
        // The result hangs in the canvas and stays there. A test that calls Make repeatedly has
        // its earlier layouts still lying below the new one unless it destroys them.
        Object* object = Layouts::Create("test", canvas);
        faults = Layouts::Check("test");
        SetFolders(content, AssetFolder());
        return object;
    }
    // Faults of the latest Make only; each call replaces them.
    std::vector<std::string> faults;
};
}

TEST_F(WidgetTest, TheTopmostGetsTheTouchAndTheClickComesBeforeTheDragsEnd) {
    Object* below = Box(canvas, 0, 0, 100, 100);
    below->Add<Probed>().drags = true;
    Object* cover = Box(canvas, 30, 0, 20, 20);
    Tap(0, 0);
    EXPECT_EQ(Told(), "press release click ");
    Tap(30, 0);
    EXPECT_EQ(Told(), "") << "a plain picture covers what lies below";
    // Scaled to nothing, the cover takes up no room, so the press at 30 now reaches the box below.
    cover->SetLocalScale(0);
    Press(30, 0);
    MoveTo(0, 0);
    MoveTo(10, 0);
    Release();
    // The same object takes both press and drag, so the press is not cancelled and the finger
    // still ends in a click. The click arrives before the end of the drag, so a listener can still
    // see that a drag is under way.
    EXPECT_EQ(Told(), "press begin release click end ");
    Press(0, 0);
    // Destroyed between press and release: neither a release nor a cancel may be sent to it.
    below->Destroy();
    Frames(1);
    Release();
    EXPECT_EQ(Told(), "press ") << "what is gone hears nothing more";
}

TEST_F(WidgetTest, ADragGoesToTheNearestTakerAndTakesThePressAway) {
    Object* list = Box(canvas, 0, 0, 200, 200);
    list->Add<Probed>().drags = true;
    Box(list, 0, 0, 100, 40)->Add<Probed>();
    // The two distances lie on either side of where a drag begins. The row reaches from -20 to 20,
    // so even at 17 the finger is still on it, and the cancel comes from the drag and not from
    // leaving the row.
    for (float way : {13.f, 17.f}) {
        Press(0, 0);
        // Holding still first makes this a slow touch. A quick one is allowed to slip further and
        // still click, which would blur the result at 17.
        Frames(20);
        MoveTo(0, way);
        Release();
        EXPECT_EQ(Told(), way < 15 ? "press release click " : "press cancel begin end ") << "a thumb rolls a little when it taps";
    }
}

TEST_F(WidgetTest, MapObjectsAreTouchedThroughTheirColliders) {
    Object* item = Object::Create("item");
    // A triangle, so inside means x + y below 1: 0.2 + 0.2 is within, 0.8 + 0.8 is not, although
    // both points lie in its bounding box.
    item->Add<Collider>().SetPolygons({{{0, 0}, {0, 1}, {1, 0}}});
    item->Add<Probed>();
    // Tap takes canvas units while the polygon is in world units, hence the division by
    // View::unit.
    Tap(0.2f / View::unit, 0.2f / View::unit);
    EXPECT_EQ(Told(), "press release click ");
    Tap(0.8f / View::unit, 0.8f / View::unit);
    EXPECT_EQ(Told(), "") << "outside the polygon";
    Press(0.2f / View::unit, 0.2f / View::unit);
    Object* dialog = Box(canvas, 0, 0, 300, 300);
    Release();
    EXPECT_EQ(Told(), "press release ") << "a dialog has come between";
    // This press lands on the dialog. Once the dialog is gone the item lies free under the finger,
    // but it never got the press and so must not get the release or a click.
    Press(0.2f / View::unit, 0.2f / View::unit);
    EXPECT_TRUE(Touches::OverWidget(Touches::At(0)));
    dialog->Destroy();
    Release();
    EXPECT_EQ(Told(), "") << "what the dialog covered when the press began";
}

TEST_F(WidgetTest, ButtonsCallTheNearestOperationAndCoverWhenOff) {
    Object* panel = Make(R"(<image name="panel" w="300" h="200" script="Panel"><text name="title" text="Hi"/>
        <use template="ok" name="buy" x="50" click="Choose" text="Buy"/>
        <button name="arg" x="-50" w="40" h="40" click="Choose" arg="7"/></image>)");
    ASSERT_NE(panel, nullptr);
    // The message is evaluated only when the check fails, and then faults has a first entry; on
    // success faults[0] is never touched.
    EXPECT_TRUE(faults.empty()) << faults[0];
    EXPECT_EQ(panel->Get<Panel>()->title->GetText(), "Hi") << "children are there when a script is made";
    EXPECT_EQ(panel->At<Label>("buy/caption").GetText(), "Buy");
    Tap(-50, 0);
    EXPECT_EQ(Told(), "7 ");
    panel->At<Button>("arg").SetInteractive(false);
    // The panel now listens too. If a button that is switched off let the touch through, the panel
    // would write it down.
    panel->Add<Probed>();
    Tap(-50, 0);
    EXPECT_EQ(Told(), "");
}

// Both fingers press in one frame and lift in one frame. The first click puts a box over the whole
// canvas, so the second release finds its button covered, even though it was already waiting in
// the same frame.
TEST_F(WidgetTest, WhatOneFingerCoversNoOtherFingerReaches) {
    int clicks = 0;
    for (float x : {-100.f, 100.f})
        Box(canvas, x, 0, 50, 50)->Add<Button>().clicked.Listen(canvas->Get<Canvas>(), [&] {
            ++clicks;
            Box(canvas, 0, 0, 1000, 1000);
        });
    for (int finger : {0, 1})
        Input::Press(finger, Pixel(finger ? 100 : -100, 0));
    Frames(2);
    for (int finger : {0, 1})
        Input::Release(finger);
    Frames(2);
    EXPECT_EQ(clicks, 1);
}

// A finger that rests long while another one plays counts as a grip, not as a tap. Long rest alone
// is not enough to lose the click, as the last case shows.
TEST_F(WidgetTest, AThumbThatHoldsThePhoneClicksNothing) {
    int clicks = 0;
    for (float x : {-100.f, 100.f})
        Box(canvas, x, 0, 50, 50)->Add<Button>().clicked.Listen(canvas->Get<Canvas>(), [&] { ++clicks; });
    struct Case {
        const char* name;
        int alone, beside;  // frames for which the first finger lies there
        int clicks;
    };
    // In the first case the left finger lies for 60 + 10 + 10 = 80 frames and only the right one
    // clicks. In the second it lies for 12 + 8 + 8 = 28 frames and both click. In the third it
    // lies for 100 frames with no other finger, and still clicks.
    for (const Case& c : {Case{"while the other hand plays", 60, 10, 1}, {"two thumbs in turn", 12, 8, 2}, {"one slow finger", 100, 0, 1}}) {
        SCOPED_TRACE(c.name);
        clicks = 0;
        Press(-100, 0);
        Frames(c.alone);
        if (c.beside > 0) {
            Input::Press(1, Pixel(100, 0));
            Frames(c.beside);
            Input::Release(1);
            Frames(c.beside);
        }
        Release();
        EXPECT_EQ(clicks, c.clicks);
    }
}

TEST_F(WidgetTest, AForgottenPhoneMayGoDarkUntilItIsTouched) {
    // Each frame is told that a whole second has passed, so two minutes take 120 calls. The screen
    // must still be kept awake after the first wait and be free to go dark after the second.
    auto wait = [](int seconds) {
        for (int i = 0; i < seconds; ++i)
            App::Frame(1);
    };
    Tap(0, 0);
    wait(120);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled()) << "somebody watches";
    wait(120);
    EXPECT_TRUE(SDL_IsScreenSaverEnabled());
    Tap(0, 0);
    EXPECT_FALSE(SDL_IsScreenSaverEnabled());
}

TEST_F(WidgetTest, LayoutsTellTheirMistakesAndSetReferences) {
    // The two names in rows are children further down in the same layout, and one of them is
    // hidden; references have to be resolved after the children exist and must find hidden ones
    // too.
    Object* panel = Make(R"(<node name="panel" script="Panel"><set field="rows" value="@a,@b"/><set field="number" value="5"/>
        <node name="a"/><node name="b" hidden="1"/></node>)");
    ASSERT_NE(panel, nullptr);
    auto script = panel->Get<Panel>();
    EXPECT_EQ(script->number, 5);
    ASSERT_EQ(script->rows.size(), 2u);
    EXPECT_EQ(script->rows[1], panel->Find("b"));
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_EQ(faults[0], "layouts/test.xml:1: node \"panel\": Panel has no child \"title\"");
    Make(R"(<node script="Nobody" colour="1"><button click="Nothing"/><use template="none"/><blob/></node>)");
    EXPECT_EQ(faults.size(), 5u) << "script, attribute, operation, template, element";
    panel = Make("<node>\n<use template=\"ok\" txt=\"Hi\" alpha=\"0.5\"/><use template=\"ok\" name=\"no\" if=\"0\"/>\n<image script=\"No\"/><button name=\"buy\" click=\"No\"/></node>");
    EXPECT_EQ(panel->Find("no"), nullptr);
    ASSERT_EQ(faults.size(), 3u);
    EXPECT_EQ(faults[0], "layouts/test.xml:2: use \"\": the template doesn't ask for \"txt\"");
    EXPECT_TRUE(faults[1].starts_with("layouts/test.xml:3: image")) << faults[1];
    EXPECT_EQ(faults[2], "layouts/test.xml:3: button \"buy\": nobody has the operation No");
    Make(R"(<node><use template="loop"/></node>)");
    ASSERT_EQ(faults.size(), 1u);
    // The fault names the place in the template where the circle closes, then the layout that led
    // there.
    EXPECT_EQ(faults[0], "layouts/templates/loop.xml:1: use \"\": the template is used by itself, in layouts/test.xml:1");
    Make(R"(<image picture="none/such"/>)");
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_EQ(faults[0], "layouts/test.xml:1: image \"\": no picture \"none/such\"");
}

TEST_F(WidgetTest, ASlipInAValueIsToldWhereItWasMade) {
    // Ids 1 and 8 get the same text here, yet text 1 passes below while text 8 is told as missing.
    Layouts::SetTexts([](int id) { return std::string(id == 7 ? "Seven" : "1"); });
    // What must pass without a fault: a mirrored scale, a pair, blanks and a plus sign around a
    // number, an exponent, two anchor words, and false for hidden. "7 of 9" is not purely a
    // number, so it is shown as it stands and not looked up.
    Make(R"(<node scale="-1,1" pivot="0.5,0" x="-3" y=" +2.5 " w="1e3" anchor="wide top" hidden="false"><text text="7"/><text text="1"/><text text="7 of 9"/></node>)");
    EXPECT_TRUE(faults.empty()) << faults[0];
    // Pairs of a slip and its exact message. Scale may hold a pair such as -1,1, but 0,5 is taken
    // for a decimal written with a comma. "1O" ends in a letter, not a zero.
    struct { const char* slip; const char* fault; } const kSlips[] = {
        {R"(<node scale="0,5"/>)", "node \"\": scale=\"0,5\" is no number"},
        {R"(<node scale="0.5m"/>)", "node \"\": scale=\"0.5m\" is no number"},
        {R"(<image w="1O"/>)", "image \"\": w=\"1O\" is no number"},
        {R"(<node script="Panel"><set field="number" value="1,5"/></node>)", "node \"\": field \"number\" takes no \"1,5\""},
        {R"(<text text="8"/>)", "text \"\": no text 8"},
        {R"(<text color="white"/>)", "text \"\": color=\"white\" is no colour such as #FFE08A"},
        {R"(<text align="middel"/>)", "text \"\": align=\"middel\" is no word that is known here"},
        {R"(<node hidden="yes"/>)", "node \"\": hidden=\"yes\" is neither 1 for yes nor 0 for no"},
        {R"(<node anchor="left topp"/>)", "node \"\": anchor=\"left topp\" is no place such as \"left top\""},
        {R"(<figure data="nobody"/>)", "figure \"\": no figure \"nobody\""}};
    for (const auto& [slip, fault] : kSlips) {
        Make(std::string("<node>\n\n") + slip + "</node>");
        // Counts the one message instead of the size of the list, because a slip can come with
        // other faults: the entry with script="Panel" also lacks the title child.
        EXPECT_EQ(std::ranges::count(faults, std::string("layouts/test.xml:3: ") + fault), 1) << fault;
    }
    Make("<node>\n<use template=\"ok\">\n<node/></use><use template=\"ok\"\n text=\"8\"/></node>");
    ASSERT_EQ(faults.size(), 1u);
    EXPECT_EQ(faults[0], "layouts/templates/ok.xml:1: text \"caption\": no text 8, in layouts/test.xml:3");
    // The function is kept by Layouts and not by the fixture, so it is taken out again for the
    // tests that follow.
    Layouts::SetTexts({});
}

TEST_F(WidgetTest, ABrokenLayoutIsAnEmptyObject) {
    const int warnings = WarningCount();
    // A caller gets an object in any case, carrying the name that was asked for, and one warning
    // is logged for each of the two failures. The second name would lead out of the layout folder
    // and is refused the same way.
    EXPECT_EQ(Layouts::Create("no such layout", canvas)->Name(), "no such layout");
    EXPECT_EQ(Layouts::Create("../secret")->ChildCount(), 0);
    EXPECT_EQ(WarningCount(), warnings + 2);
    Object* broken = Make("<node><text></node>");
    EXPECT_EQ(broken->Name(), "test");
    // Find gives something that equals nullptr when there is no such child; using it throws
    // GoneError, so the caller stops there instead of working on nothing.
    EXPECT_THROW(broken->Find("text")->SetActive(false), GoneError) << "whoever looks for something in it ends there";
}

TEST_F(WidgetTest, WhoLooksAtALayoutIsToldItsFaultsOnce) {
    const std::string xml = R"(<button click="Nobody"/>)";
    int warnings = WarningCount();
    Make(xml);
    EXPECT_EQ(WarningCount(), warnings) << "players have nothing of it";
    // A global switch, put back right after the two calls. Make collects its faults through Check
    // with the switch on or off; only creating a layout with it on writes a warning. The second
    // call repeats the same fault and stays quiet, although the layout was forgotten in between.
    Layouts::checks = true;
    Make(xml);
    Make(xml);
    Layouts::checks = false;
    EXPECT_EQ(WarningCount(), warnings + 1);
}

TEST_F(WidgetTest, TheOldTabGoesOffBeforeTheNewOneGoesOn) {
    Object* tabs = Make(R"(<tabs script="Panel"><toggle name="a" w="40" h="40" x="-50" change="Switch"><node name="on"/></toggle>
        <toggle name="b" w="40" h="40" x="50" change="Switch"/></tabs>)");
    auto a = tabs->Find("a")->Get<Toggle>();
    EXPECT_FALSE(tabs->Find("a/on")->Shown());
    a->SetOn(true);
    // Setting what is already set calls nothing, so only one word is expected for the two calls.
    a->SetOn(true);
    EXPECT_EQ(Told(), "on ");
    EXPECT_TRUE(tabs->Find("a/on")->Shown());
    Tap(50, 0);
    EXPECT_EQ(Told(), "off on ");
    Tap(50, 0);
    EXPECT_EQ(Told(), "") << "one of them stays on";
    // Quietly still keeps the rule that one tab at most is on, so b goes off, but neither toggle
    // calls its operation.
    a->SetQuietly(true);
    EXPECT_FALSE(tabs->At<Toggle>("b").IsOn());
    EXPECT_EQ(Told(), "");
}

// With an arg the operation gets the text and not the state, so a call for the tab going off would
// look like a choice of it. Neither that nor a being on from the start may reach Choose.
TEST_F(WidgetTest, APageIsChosenOnlyByTheTabThatGoesOn) {
    Object* tabs = Make(R"(<tabs script="Panel"><toggle name="a" w="40" h="40" change="Choose" arg="apples" on="1"/>
        <toggle name="b" w="40" h="40" change="Choose" arg="pears"/></tabs>)");
    tabs->At<Toggle>("b").SetOn(true);
    EXPECT_EQ(Told(), "pears ");
}

TEST_F(WidgetTest, ScrollingListsKeepOnlyWhatIsSeen) {
    Object* scroll = Make(R"(<scroll w="200" h="100" recycle="1" gap="10"><node name="content" w="200" h="10">
        <text name="cell" w="200" h="40"/></node></scroll>)");
    auto view = scroll->Get<ScrollView>();
    auto list = scroll->Get<RecyclingList>();
    list->fill = [](int index, Object& cell) { cell.Get<Label>()->SetText(std::to_string(index)); };
    list->SetCount(100);
    // 100 rows of 40 and 99 gaps of 10 make 4000 + 990.
    EXPECT_NEAR(view->Content()->Size().y, 4990, 1);
    EXPECT_EQ(list->CellOf(0)->Get<Label>()->GetText(), "0");
    EXPECT_EQ(list->CellOf(5), nullptr);
    // Position runs from 1 at the top to 0 at the end, while Offset grows from 0 at the top.
    EXPECT_EQ(view->Position(), 1);
    view->SetPosition(0);
    EXPECT_EQ(list->CellOf(0), nullptr);
    EXPECT_EQ(list->CellOf(99)->Get<Label>()->GetText(), "99");
    EXPECT_LE(view->Content()->ChildCount(), 6);
    list->ScrollTo(50);
    EXPECT_NE(list->CellOf(50), nullptr);

    float before = view->Offset();
    Press(0, 0);
    for (int y = 10; y <= 60; y += 10)
        MoveTo(0, float(y));
    // The finger travels 60 upwards, but part of the way goes into recognising the drag, so less
    // than the full distance is asked for.
    EXPECT_GT(view->Offset(), before + 30) << "the content follows the finger";
    Release();
    // Starts beyond the top, where an offset below 0 has no content. The drag and its release are
    // what let it spring back.
    view->SetOffset(-80);
    Press(0, 0);
    MoveTo(0, -20);
    Release();
    Frames(120);
    EXPECT_NEAR(view->Offset(), 0, 0.5) << "it springs back from beyond its end";

    // A flick: after the release the offset is compared across two frames to see that the list
    // still rolls by itself. The press then has to hold it exactly where it is.
    Press(0, -40);
    MoveTo(0, 0);
    MoveTo(0, 40);
    Release();
    Frames(2);
    float rolling = view->Offset();
    Frames(2);
    EXPECT_GT(view->Offset(), rolling + 5);
    Press(0, 0);
    rolling = view->Offset();
    Frames(5);
    EXPECT_EQ(view->Offset(), rolling) << "a finger on a row stops it";
    Release();
}

TEST_F(WidgetTest, AListCanGrowUpwards) {
    Object* scroll = Make(R"(<scroll w="200" h="100" recycle="1" upwards="1" margin="10" reach="15">
        <node name="content" w="200" h="10"><node name="cell" w="200" h="40"/></node></scroll>)");
    auto view = scroll->Get<ScrollView>();
    auto list = scroll->Get<RecyclingList>();
    list->SetCount(20);
    // A higher sibling index is drawn later, so each entry lies in front of the one above it. That
    // order has to hold for cells made while scrolling as well.
    EXPECT_GT(list->CellOf(18)->SiblingIndex(), list->CellOf(19)->SiblingIndex()) << "also those that are new";
    list->ScrollTo(0);
    EXPECT_EQ(view->Position(), 0);
    // The window is 100 high, so its lower edge is at -50. A margin of 10 and half of a 40 high
    // cell put the centre of entry 0 at -20.
    EXPECT_NEAR(list->CellOf(0)->Position().y, scroll->ToWorld({0, -20}).y, 0.01) << "the first is the lowest";
    EXPECT_GT(list->CellOf(0)->SiblingIndex(), list->CellOf(1)->SiblingIndex()) << "and stands before the next";
    // Counted from the bottom, entry 5 lies at 10 + 5 * 40 = 210 to 250, and the window now shows
    // 150 to 250. The reach of 15 widens that to 135 to 265: entry 6 begins at 250 and gets a
    // cell, entry 7 begins at 290 and doesn't, entry 2 ends at 130 and has lost its own.
    view->SetOffset(list->OffsetOf(200));
    EXPECT_NEAR(list->CellOf(5)->Position().y, scroll->ToWorld({0, 30}).y, 0.01);
    EXPECT_NE(list->CellOf(6), nullptr) << "something of it reaches into sight";
    EXPECT_EQ(list->CellOf(7), nullptr);
    EXPECT_EQ(list->CellOf(2), nullptr);
    EXPECT_GT(list->CellOf(4)->SiblingIndex(), list->CellOf(5)->SiblingIndex());
}

TEST_F(WidgetTest, ArrangedChildrenSettleWithinTheFrame) {
    Object* row = Make(R"(<row w="300" h="50" gap="10" fit="1"><node w="50" h="20"/><node name="b" w="30" h="20"/><node w="20" h="20"/></row>)");
    Frames(1);
    // 50 + 30 + 20 and two gaps of 10 make 120. From the left edge at -60 the first child ends at
    // -10, so b lies from 0 to 30 with its centre at 15.
    EXPECT_EQ(row->Size().x, 120);
    EXPECT_EQ(row->Find("b")->LocalPosition().x, 15);
    row->ChildAt(0)->SetActive(false);
    // Settle arranges at once, without waiting for a frame. The hidden child takes neither room
    // nor a gap: 30 + 10 + 20 = 60, and b begins at -30.
    row->Get<Arrange>()->Settle();
    EXPECT_EQ(row->Size().x, 60);
    EXPECT_EQ(row->Find("b")->LocalPosition().x, -15);
    Object* price = Make(R"(<row w="120" h="40" gap="10"><node w="40" h="40"/><text name="text" text="4" w="200" h="40" size="30" fit="1"/></row>)");
    auto text = price->Find("text");
    Frames(1);
    EXPECT_LT(text->Size().x, 30) << "a text takes the room that it needs";
    text->Get<Label>()->SetText("4,500,000,000");
    Frames(1);
    // The row is 120 wide; the picture takes 40 and the gap 10, which leaves 70 for a text that
    // would like more.
    EXPECT_NEAR(text->Size().x, 70, 3) << "and no more than there is";
    EXPECT_NEAR(price->ChildAt(0)->LocalPosition().x, -40, 2);
    Object* buy = Make(R"(<row w="150" h="40" gap="10"><text text="8" w="200" h="40" size="30" fit="1"/><text name="long" text="4,500,000,000" w="200" h="40" size="30" fit="1"/></row>)");
    Frames(1);
    EXPECT_NEAR(buy->Find("long")->Size().x, 140 - buy->ChildAt(0)->Size().x, 3) << "a short text leaves the rest to a long one";
    Object* shrunk = Make(R"(<row w="90" h="40" gap="10" shrink="1"><node w="40" h="20"/><node w="40" h="20"/></row>)");
    // The copy becomes a third child: 3 * 40 + 2 * 10 = 140 has to fit into 90, so the row scales
    // itself by 90 / 140. The loop hides it after the first pass, and the remaining 40 + 10 + 40 =
    // 90 need no scaling.
    shrunk->ChildAt(0)->Copy(shrunk);
    for (bool all : {true, false}) {
        Frames(1);
        EXPECT_NEAR(shrunk->LocalScale().x, all ? 90 / 140.f : 1, 0.001f);
        EXPECT_NEAR(shrunk->Size().x * shrunk->LocalScale().x, 90, 0.01f) << "its room stays the same";
        shrunk->ChildAt(2)->SetActive(false);
    }
    Object* column = Make(R"(<column w="90" h="50" stretch="1"><node w="10" h="20"/></column>)");
    Frames(1);
    // Stretching works across the direction of the column: the width becomes 90, the height stays
    // 20.
    EXPECT_EQ(column->ChildAt(0)->Size(), Vec2(90, 20));
    // A copy arranges itself, also when its model was about to.
    row->ChildAt(0)->SetActive(true);
    Object* copy = row->Copy();
    Frames(1);
    EXPECT_EQ(copy->Size().x, 120);
    Object* grid = Make(R"(<grid w="100" h="100" columns="2" gap="0" align="top left"><node w="40" h="30"/><node w="40" h="30"/><node name="c" w="40" h="30"/></grid>)");
    Frames(1);
    // The third child opens the second line. From the corner at -50, 50 it spans -50 to -10 across
    // and 20 to -10 down, with its centre at -30, 5.
    EXPECT_EQ(grid->Find("c")->LocalPosition(), Vec3(-30, 5));
}

TEST_F(WidgetTest, APlateGrowsWithTheTextOnIt) {
    Object* plate = Make(R"(<image w="200" h="50" script="FitPlate"><text name="text" text="4" w="500" h="40" size="30" fit="1"/></image>)");
    auto text = plate->Find("text");
    Frames(1);
    EXPECT_EQ(plate->Size().x, 200);
    text->Get<Label>()->SetText("a long chapter of the story");
    Frames(1);
    EXPECT_GT(text->Size().x, 200);
    // The plate keeps its own width of 200 as the least and otherwise follows the text with 136 to
    // spare. The text may be wider than the plate was, so its room must not be limited by the old
    // width.
    EXPECT_EQ(plate->Size().x, text->Size().x + 136);
    Object* copy = plate->Copy();
    text->Get<Label>()->SetText("4");
    copy->At<Label>("text").SetText("4");
    Frames(1);
    EXPECT_EQ(plate->Size().x, 200);
    EXPECT_EQ(copy->Size().x, 200);
    copy->At<Label>("text").SetText("a long chapter of the story");
    // No frame passes between the new text and this question, so the plate has to be up to date by
    // the time its size is read.
    EXPECT_GT(copy->Size().x, 300) << "a copy grows again too";
}

TEST_F(WidgetTest, APlateGrowsToTheRightForALongName) {
    Object* plate = Make(R"(<image w="200" h="50" script="NamePlate"><image name="icon" x="-70" w="40" h="40"/><text name="name" text="Forge" x="20" w="120" h="40" size="30"/></image>)");
    Frames(1);
    EXPECT_EQ(plate->Size().x, 200);
    Label& name = plate->At<Label>("name");
    for (auto [text, whole] : {std::pair("Warm forge", true), {"A harbour until Tuesday", false}, {"Forge", true}}) {
        name.SetText(text);
        // The label is written at size 30; a smaller shown size means that the text had to shrink
        // because the plate may grow no further.
        EXPECT_EQ(name.ShownSize() > 29, whole) << text;
        EXPECT_LE(plate->Size().x, 284) << text;
        // A plate grows around its centre, so it has to move as well. At a width of 284 its centre
        // is at 42, as 42 - 142 = -100, and the icon then sits at -112 within it to stay at -70.
        EXPECT_FLOAT_EQ(plate->LocalPosition().x - plate->Size().x / 2, -100) << "its left edge stays";
        EXPECT_FLOAT_EQ(plate->LocalPosition().x + plate->Find("icon")->LocalPosition().x, -70) << "and so does its icon";
    }
    EXPECT_EQ(plate->Size().x, 200);
}

TEST_F(WidgetTest, ATouchBesideAllButtonsOnlyEndsWriting) {
    Object* sheet = Box(canvas, 0, 0, 800, 600);
    Object* button = Box(canvas, 0, 200, 50, 50);
    Object* field = Box(canvas, 0, 0, 200, 40);
    field->Add<InputField>();
    sheet->Add<Button>().gives = false;
    button->Add<Button>();
    sheet->Get<Button>()->clicked.Listen(sheet, [] { s_told += "sheet "; });
    button->Get<Button>()->clicked.Listen(sheet, [] { s_told += "button "; });
    // Starts writing in the field. The next tap hits only the sheet and is used up by ending the
    // writing; the same tap again is then an ordinary click. The small button differs from the
    // sheet in gives, and it clicks at once even while the field is being written in.
    Tap(0, 0);
    Tap(0, -200);
    EXPECT_EQ(Told(), "");
    Tap(0, -200);
    EXPECT_EQ(Told(), "sheet ");
    Tap(0, 0);
    Tap(0, 200);
    EXPECT_EQ(Told(), "button ") << "that one is meant";
}

TEST_F(WidgetTest, FieldsTakeTextAndVeilsLetTouchesThroughTheirHole) {
    Object* field = Make(R"(<input w="200" h="40" limit="4"><text name="Text"/><text name="Placeholder" text="Name"/></input>)");
    EXPECT_TRUE(field->Find("Placeholder")->Shown());
    Tap(0, 0);
    // The limit of 4 counts characters, not bytes: the fifth is dropped and erasing takes the
    // other exclamation mark. Counted in bytes, ë would use up two and one letter of the name
    // would be lost.
    Input::Type("Zoë!!");
    Input::Strike(Input::Key::Erase);
    Frames(1);
    EXPECT_EQ(field->Get<InputField>()->GetText(), "Zoë");
    // The bar is the cursor. It is only in the label while writing goes on and never in what
    // GetText returns.
    EXPECT_EQ(field->At<Label>("Text").GetText(), "Zoë|");
    Tap(0, 200);
    Input::Type("x");
    Frames(1);
    EXPECT_EQ(field->At<Label>("Text").GetText(), "Zoë") << "writing ends with a touch elsewhere";

    // This box reaches from -20 to 20, so it lies under both taps below; only the hole in the veil
    // decides which one gets through.
    Box(canvas, 0, 0, 40, 40)->Add<Probed>();
    Object* veil = Object::Create("veil", canvas);
    veil->SetSize({800, 600});
    veil->Add<Veil>().SetHole(Veil::Hole{Veil::Shape::Circle, {10, 0}, {20, 20}});
    Tap(-10, 0);
    EXPECT_EQ(Told(), "");
    Tap(10, 0);
    EXPECT_EQ(Told(), "press release click ");
}

TEST_F(WidgetTest, AFlickWithinOneFrameIsSeenWhole) {
    Object* list = Box(canvas, 0, 0, 200, 200);
    list->Add<Probed>().drags = true;
    Object* row = Box(list, 0, 0, 100, 20);
    row->Add<Probed>();
    // Press, move and release are queued before a single frame runs. The row reaches from -10 to
    // 10 and the finger ends at 60, so looking only at the last position would miss the row
    // altogether.
    Input::Press(0, Pixel(0, 0));
    Input::Move(0, Pixel(0, 60));
    Input::Release(0);
    Frames(2);
    EXPECT_EQ(Told(), "press cancel begin end ") << "the row is pressed where the finger came down";
}

TEST_F(WidgetTest, AllTouchablesOfAnObjectHearAndAHiddenOneIsLetGo) {
    Object* box = Box(canvas, 0, 0, 100, 100);
    box->Add<Probed>();
    box->Add<Probed>();
    Tap(0, 0);
    // Each event goes to both components before the next event is sent.
    EXPECT_EQ(Told(), "press press release release click click ");
    Press(0, 0);
    EXPECT_EQ(Touches::At(0).over, box);
    // Hiding takes the touch away at the next frame with a cancel, not a release, and the finger
    // is then over nothing. Its real release is heard by nobody.
    box->SetActive(false);
    Frames(1);
    EXPECT_EQ(Told(), "press press cancel cancel ");
    EXPECT_EQ(Touches::At(0).over, nullptr);
    Release();
    EXPECT_EQ(Told(), "");
}

TEST_F(WidgetTest, AFingerThatKeepsStillMeansWhatItPressed) {
    struct Case {
        const char* name;
        Vec2 moves;
        const char* comes;  // what meanwhile does
        const char* told;
    };
    // The button reaches up to 30 and its neighbour from 30 to 90. Pressed at 29, a button that
    // sinks slips out from under the finger, yet it is still meant. A roll to 41 is already on the
    // neighbour and still counts for the first; 69 is too far and clicks neither.
    for (const Case& c : {Case{"on its upper rim", {}, "", "yes "}, {"rolling onto its neighbour", {0, 12}, "", "yes "}, {"going away", {0, 40}, "", ""},
                          {"covered", {}, "cover", ""}, {"leaving", {}, "leave", ""}}) {
        SCOPED_TRACE(c.name);
        Object* panel = Make(R"(<image w="300" h="300" script="Panel"><button name="ok" w="60" h="60" click="Choose" arg="yes"/>
            <button y="60" w="60" h="60" click="Choose" arg="no"/></image>)");
        Press(0, 29);
        // Gives the button time to sink, so the finger is really beside it when it lifts.
        Frames(10);
        // Turned into a string because two character pointers would compare addresses, not words.
        if (c.comes == std::string("cover"))
            Box(panel, 0, 0, 300, 300);
        if (c.comes == std::string("leave"))
            panel->Add<Intangible>();
        MoveTo(c.moves.x, 29 + c.moves.y);
        Release();
        EXPECT_EQ(Told(), c.told);
        panel->Destroy();
        Frames(1);
    }
}

// It hangs on a canvas of its own.
TEST_F(WidgetTest, WhoMovesTheMapTapsNoFigureOnIt) {
    Object* figure = Object::Create("figure");
    // Brings the figure to canvas scale, so its collider of 120 by 120 is hit by the same units
    // that Press and MoveTo use.
    figure->SetLocalScale(View::unit);
    figure->Add<Canvas>().SetLayer(Layer::feiji);
    figure->Add<Collider>().SetBox({-60, -60, 120, 120});
    figure->Add<Probed>();
    struct Case { const char* name; float moves; int frames; bool zooms, clicks; };
    // The distance of 18 is a click within 5 frames but not after 20, so a slip is forgiven only
    // to a quick tap. Resting for 150 frames is no tap even without movement. In the last case the
    // first finger keeps still, but a second one moves from 200 to 300 and zooms.
    for (const Case& c : {Case{"a tap", 4, 5, false, true}, {"a quick one that slips", 18, 5, false, true},
                          {"a slow one", 18, 20, false, false}, {"a pull", 40, 5, false, false}, {"a rest", 0, 150, false, false},
                          {"two fingers", 0, 5, true, false}}) {
        SCOPED_TRACE(c.name);
        Press(0, 0);
        if (c.zooms) {
            Input::Press(1, Pixel(200, 0));
            Frames(1);
            Input::Move(1, Pixel(300, 0));
        }
        MoveTo(c.moves, 0);
        Frames(c.frames);
        Release();
        Input::Release(1);
        Frames(60);
        EXPECT_EQ(Told().find("click") != std::string::npos, c.clicks);
    }
}

TEST_F(WidgetTest, AFingerThatComesWhileAListRushesByOnlyStopsIt) {
    Object* scroll = Make(R"(<scroll w="300" h="200"><column name="content" w="300" h="10" fit="1"/></scroll>)");
    for (int i = 0; i < 60; ++i) {
        Object* row = Box(scroll->Find("content"), 0, 0, 300, 100);
        row->Add<Probed>();
    }
    Frames(1);
    auto list = scroll->Get<ScrollView>();
    // Two frames after the flick the list is still fast, after 200 it has slowed down.
    for (int later : {2, 200}) {
        SCOPED_TRACE(later);
        list->SetPosition(1);
        Press(0, -50);
        for (int y = -50; y <= 50; y += 20)
            MoveTo(0, float(y));
        Release();
        Frames(later);
        // The rows wrote down the flick itself; that is of no interest here.
        Told();
        const float before = list->Offset();
        Frames(1);
        // How far it went in one frame, times 60 frames for a second.
        const float speed = (list->Offset() - before) * 60;
        EXPECT_EQ(speed > 200, later == 2) << speed;
        Tap(0, 0);
        // While it rushes the touch only stops the list, and the row under the finger gets no
        // click. The second tap below finds it at rest and clicks in both cases.
        EXPECT_EQ(Told(), later == 2 ? "press release " : "press release click ");
        const float stopped = list->Offset();
        Frames(20);
        EXPECT_EQ(list->Offset(), stopped);
        Tap(0, 0);
        EXPECT_EQ(Told(), "press release click ");
    }
}

// Frames cut a finger's way anywhere, and the last bit of it may come with the release.
TEST_F(WidgetTest, AListRollsAsFastAsItWasPushedAndNotAfterARest) {
    Object* scroll = Make(R"(<scroll w="300" h="200"><node name="content" w="300" h="9000"/></scroll>)");
    auto list = scroll->Get<ScrollView>();
    // Pushes the list and returns how far it rolls after the release. begins is the length of the
    // first step and lastBit that of the final one, both as parts of a full step; rests is the
    // number of frames that the finger lies still before it.
    auto rolls = [&](float begins, float lastBit, int rests) {
        constexpr float kStep = 25;
        list->SetPosition(1);
        float y = -90;
        Press(0, y);
        // The first step is taken in the head of the loop, full steps follow until y reaches 40.
        // With begins at 1 it goes -65, -40, up to 60; with 0.5 it goes -77.5, -52.5, up to 47.5.
        for (MoveTo(0, y += kStep * begins); y < 40;)
            MoveTo(0, y += kStep);
        Frames(rests);
        // Input::Move is queued without a frame of its own, so this last bit arrives together with
        // the release.
        Input::Move(0, Pixel(0, y + kStep * lastBit));
        Release();
        const float before = list->Offset();
        Frames(300);
        return list->Offset() - before;
    };
    const float far = rolls(1, 0, 0);
    EXPECT_GT(far, 500);
    // Neither a short or long first step nor a small last bit may change the speed by more than a
    // tenth, since the finger was equally fast. A speed taken from the last movement alone would
    // fail at 0 and 0.1.
    for (float begins : {0.5f, 1.5f})
        for (float lastBit : {0.f, 0.1f, 0.9f})
            EXPECT_NEAR(rolls(begins, lastBit, 0), far, 0.1f * far) << begins << " " << lastBit;
    // After three frames of rest the list must not move at all, even if the finger twitches by 2.5
    // as it lifts.
    for (float lastBit : {0.f, 0.1f})
        EXPECT_EQ(rolls(1, lastBit, 3), 0);
    list->SetPosition(1);
    Press(0, 0);
    MoveTo(0, 18);
    Release();
    Frames(300);
    EXPECT_LT(list->Offset(), 20) << "a tap that has slipped";
}

TEST_F(WidgetTest, PressedButtonsSpringBackToWhereTheyBelong) {
    Object* arrow = Make(R"(<button w="60" h="60" x="5" scale="-1,0.5"/>)");
    Press(5, 0);
    Frames(10);
    EXPECT_LT(arrow->LocalPosition().y, -2);
    MoveLocalY(arrow, 30, 0);
    // Moved by someone else while it is pressed. On release it must spring back to this new place
    // and not to the one remembered from the press, and its mirrored, flattened scale must come
    // back as it was given.
    arrow->SetLocalPosition({5, 30});
    Frames(1);
    Release();
    Frames(30);
    EXPECT_EQ(arrow->LocalPosition(), Vec3(5, 30)) << "somebody else has moved it meanwhile";
    EXPECT_EQ(arrow->LocalScale().XY(), Vec2(-1, 0.5f));
}

TEST_F(WidgetTest, ATapOnWhatSinksIsHeardOnce) {
    struct Case { const char *name, *given, *plays, *heard; };
    // The button has a sound of its own, which gives way when the listener plays one, so only one
    // is heard. gives='0' takes that sound away, sound= puts another in its place, and a button
    // that is off plays gold_shortage and never calls the listener.
    for (const Case& c : {Case{"silent", "", "", "button"}, {"loud", "", "gift_open", "gift_open"}, {"sheet", "gives='0'", "", ""},
                          {"square", "gives='0' sound='object_tap'", "", "object_tap"},
                          {"grey", "off='1'", "gift_open", "gold_shortage"}}) {
        SCOPED_TRACE(c.name);
        Object* part = Make("<button w='60' h='60' " + std::string(c.given) + "/>");
        part->Get<Button>()->clicked.Listen(canvas->Get<Canvas>(), [&] { Sounds::Play(c.plays); });
        Tap(0, 0);
        for (const char* sound : {"button", "gift_open", "object_tap", "gold_shortage"})
            EXPECT_EQ(Sounds::Playing(sound), sound == std::string(c.heard)) << sound;
        part->Destroy();
        // Lets the sounds run out, so they aren't found playing in the next case.
        Frames(60);
    }
}

TEST_F(WidgetTest, ScrolledContentKeepsItsPlaceWhenItGrows) {
    Object* scroll = Make(R"(<scroll w="200" h="100"><column name="content" w="200" h="10" fit="1" gap="10">
        <node w="200" h="80"/><node w="200" h="80"/><node w="200" h="80"/></column></scroll>)");
    Frames(1);
    auto view = scroll->Get<ScrollView>();
    // Three children of 80 and two gaps of 10.
    EXPECT_EQ(view->Content()->Size().y, 260);
    EXPECT_EQ(view->Position(), 1) << "it begins at the top";
    view->SetOffset(50);
    // The content grows from 260 to 480 at its lower end, so the distance from the top stays right
    // as it is.
    view->Content()->ChildAt(2)->SetSize({200, 300});
    Frames(1);
    EXPECT_EQ(view->Offset(), 50);
    view->SetPosition(0);
    // At the end the offset was 480 - 100 = 380. Without the third child the content is 170 high
    // and allows only 70, so the view has to move back.
    view->Content()->ChildAt(2)->Destroy();
    Frames(2);
    EXPECT_EQ(view->Offset(), view->Range()) << "what is left fills the window";
}

TEST_F(WidgetTest, AListLeadsToWhatHasOnlyJustComeIntoIt) {
    Object* scroll = Make(R"(<scroll w="100" h="50" horizontal="1"><row name="content" w="100" h="50" fit="1"><node w="100" h="50"/></row></scroll>)");
    auto view = scroll->Get<ScrollView>();
    Frames(1);
    Object* first = view->Content()->ChildAt(0);
    first->Copy(view->Content());
    Object* last = first->Copy(view->Content());
    // No frame has passed since the copies were made, so the row must be arranged before the
    // answer is given: the third child begins at 2 * 100.
    EXPECT_EQ(view->OffsetOf(*last), 200);
    first->Copy(view->Content());
    // A fourth child widens the content to 400 and the range to 300. Going by the old width the
    // glide would end at 200.
    view->GlideTo(300, 0.1f);
    Frames(10);
    EXPECT_EQ(view->Offset(), 300);
}

TEST_F(WidgetTest, ListsTakeTheirCountBeforeTheyAreShown) {
    Object* page = Make(R"(<node hidden="1"><scroll name="list" w="200" h="100" recycle="1"><node name="content" w="200" h="10">
        <text name="cell" w="200" h="40"/></node></scroll></node>)");
    auto list = page->Find("list")->Get<RecyclingList>();
    int filled = 0;
    list->fill = [&](int, Object&) { ++filled; };
    list->SetCount(10);
    page->SetActive(true);
    // Rows of 40 begin at 0, 40 and 80 within a window of 100, so three are filled, and only once
    // although the count came while the page was hidden.
    EXPECT_EQ(filled, 3);
    Object* second = list->CellOf(1);
    ASSERT_NE(second, nullptr);
    list->SetCount(9);
    // A new count fills the three visible cells again, since their entries may have changed, but
    // doesn't exchange the cells.
    EXPECT_EQ(filled, 6);
    EXPECT_EQ(list->CellOf(1), second) << "cells stay with their entries";
}

TEST_F(WidgetTest, AListInAListPassesCrossDragsAndTheWheelOn) {
    Object* outer = Make(R"(<scroll w="200" h="200"><node name="content" w="200" h="600">
        <scroll name="shelf" y="200" w="200" h="150" horizontal="1"><node name="content" w="500" h="150"/></scroll></node></scroll>)");
    auto page = outer->Get<ScrollView>();
    auto shelf = outer->Find("content/shelf")->Get<ScrollView>();
    auto drag = [](float x, float y) {
        Press(0, 0);
        for (int i = 1; i <= 4; ++i)
            MoveTo(x * float(i) / 4, y * float(i) / 4);
        Release();
    };
    // The shelf lies under the finger: the page shows the upper 200 of its 600, whose middle is at
    // 200 in the content. Each drag leans 5 the other way, so the main direction has to decide,
    // and only one of the two lists may move.
    drag(-60, 5);
    EXPECT_GT(shelf->Offset(), 30);
    EXPECT_EQ(page->Offset(), 0);
    Frames(120);
    float along = shelf->Offset();
    drag(5, 60);
    EXPECT_GT(page->Offset(), 30);
    EXPECT_EQ(shelf->Offset(), along);
    Frames(120);
    page->SetPosition(1);
    // Now as large as its window, the shelf has nothing left to scroll.
    shelf->Content()->SetSize({200, 150});
    Input::Wheel(-1);
    Frames(1);
    EXPECT_EQ(page->Offset(), 60) << "a shelf that shows everything leaves the wheel to the page";
}

TEST_F(WidgetTest, ListsMixRowsOfSeveralKindsAndHeights) {
    Object* scroll = Make(R"(<scroll w="200" h="100" recycle="1"><node name="content" w="200" h="10">
        <node name="head" w="200" h="60"/><node name="cell" w="200" h="20"/></node></scroll>)");
    auto list = scroll->Get<RecyclingList>();
    // Names the child of content that serves as the model for an entry; here 0, 10 and 20 are
    // heads.
    list->kind = [](int index) { return index % 10 == 0 ? "head" : "cell"; };
    std::string shown;
    list->fill = [&](int index, Object& cell) { shown += std::to_string(index) + (cell.Size().y == 60 ? "H " : " "); };
    list->SetCount(30);
    EXPECT_EQ(scroll->Find("content")->Size().y, 3 * 60 + 27 * 20);
    // The head of 60 and two cells of 20 fill the window of 100 exactly. Entry 3 begins at its
    // edge and is not made.
    EXPECT_EQ(shown, "0H 1 2 ");
    shown.clear();
    list->ScrollTo(10);
    // Entry 10 begins at 60 + 9 * 20 = 240, and the window from 240 to 340 again holds one head
    // and two cells. Finding it needs the heights of all entries before it, not a multiple of one
    // height.
    EXPECT_EQ(shown, "10H 11 12 ");
    list->ScrollTo(29, 0.2f);
    Frames(20);
    EXPECT_NE(list->CellOf(29), nullptr);
    EXPECT_EQ(list->CellOf(10), nullptr);
    // Emptying the list from its far end has to bring the offset back as well, or it would point
    // beyond the content.
    list->SetCount(0);
    EXPECT_EQ(list->CellOf(0), nullptr);
    EXPECT_EQ(scroll->Get<ScrollView>()->Offset(), 0);
}
