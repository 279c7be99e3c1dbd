/*
 * Drives the colour guessing panel by sending its operations by name, then reads the outcome back
 * from the scene tree. The fixture opens the panel with button 7 of the test panel. Begin sends
 * both counts before it taps start, and Place waits a second after its colour so that the move is
 * over before a test looks at the rows.
 */
#include "engine/draw/Label.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/play/Readable.h"
#include "tests/game/ui/TestPanel.h"

namespace {
class GuessColorTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Frames(2);
        TestPanel::Press(7);
        Play(1);
        ASSERT_TRUE(Scene::Find("GuessColor"));
    }
    static Object* Part(const std::string& path) { return Scene::Find("GuessColor")->Find("view/" + path).Get(); }
    static void Do(const std::string& operation, int value) { Scene::Find("GuessColor")->Send(operation, value); }
    static void Begin(int hidden, int decoys) {
        Do("ChoseTrueNum", hidden);
        Do("ChoseErrorNum", decoys);
        TapOn("GuessColor/view/start");
        Play(0.2f);
    }
    static std::string Used() { return Part("useNum")->Get<Label>()->GetText(); }
    static int Rows() { return Part("rows/content")->ChildCount(); }
    // The objects are named after their colour numbers, so a number read here also finds its
    // choice again through ToText.
    static std::vector<int> Choices() {
        std::vector<int> colours;
        for (const Object* choice : Part("clickCont")->Children())
            colours.push_back(ToInt(choice->Name()));
        return colours;
    }
    static void Place(int colour) {
        Do("ClickColour", colour);
        Play(1);
    }

private:
    TestPanel m_panel;
};
}

TEST_F(GuessColorTest, ARowIsJudgedAndTheNextOneKeepsWhoIsRight) {
    Begin(3, 2);
    // Three hidden colours and two decoys make five choices.
    ASSERT_EQ(Choices().size(), 5u);
    ASSERT_EQ(Rows(), 1);
    LooksRight(*Scene::Find("GuessColor"));

    std::vector<int> colours = Choices();
    Place(colours[0]);
    EXPECT_EQ(Used(), "1");
    Do("ClickSlot", 0);
    Play(1);
    EXPECT_EQ(Used(), "0") << "taken back";
    for (int i = 0; i < 3; ++i)
        Place(colours[size_t(i)]);
    EXPECT_EQ(Used(), "3");
    TakePicture("guesscolor");

    // Each choice is tried in each slot, until nobody is left who could be placed.
    for (int tries = 0; tries < 60; ++tries)
        for (int colour : Choices())
            if (Part("clickCont")->Find(ToText(colour)) && Part("clickCont")->Find(ToText(colour))->Active())
                Place(colour);
    // Three checks in the last row show that the loop ended with a solved row and didn't just use
    // up its 60 tries.
    Object* last = Part("rows/content")->Children().back();
    for (int slot = 0; slot < 3; ++slot)
        EXPECT_TRUE(last->Find("slots/" + ToText(slot) + "/check")->Active()) << slot;

    TapOn("GuessColor/view/reset");
    EXPECT_EQ(Used(), "0");
    EXPECT_EQ(Rows(), 0);
    EXPECT_TRUE(Choices().empty());
}

// ChoseTrueNum isn't sent, so the three choices are all decoys and a click on one must leave the
// count of used colours at 0.
TEST_F(GuessColorTest, WithoutAHiddenColourNoneCanBePlaced) {
    Do("ChoseErrorNum", 3);
    TapOn("GuessColor/view/start");
    ASSERT_EQ(Choices().size(), 3u);
    Place(Choices()[0]);
    EXPECT_EQ(Used(), "0");
}
