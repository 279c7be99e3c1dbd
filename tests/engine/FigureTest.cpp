/*
 * Checks how a figure gets from a name to moving pictures. Curves give values over a part of time
 * from 0 to 1, a Motion gathers curves, and Clips reads text descriptions of figures and clips and
 * finds them by name, or by likeness for names it doesn't know. A Figure plays such clips on
 * tracks, tells its listeners when one ends and paints its parts. Clips keeps its state between
 * calls, so the fixture drops it after a test.
 */
#include "Screen.h"

#include "engine/anim/Figure.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Pictures.h"

TEST(CurveTest, TurnsSoftlyAndHitsHard) {
    Curve hop;
    // The flag true makes a key hard: the curve meets it at speed, where the other keys are
    // rounded. Halfway to the top the value is 1 - 0.5 * 0.5 = 0.75.
    hop.Add(0, 0, true);
    hop.Add(0.5f, 1);
    hop.Add(1, 0, true);
    EXPECT_FLOAT_EQ(hop.At(0.25f), 0.75f) << "a thrown ball";
    EXPECT_FLOAT_EQ(hop.At(0.75f), 0.75f);
    Curve sway;
    sway.Add(0, -1);
    sway.Add(0.5f, 0);
    sway.Add(1, 1);
    EXPECT_LT(sway.At(0.1f), -0.9f) << "it starts slowly";
    // From -1 to 1 over the whole part is a slope of 2, so 0.02 of the way gives 0.04: the middle
    // key is passed at the average speed.
    EXPECT_NEAR(sway.At(0.51f) - sway.At(0.49f), 0.04f, 2e-3f) << "and doesn't stop on its way";
    for (auto [part, value] : {std::pair(-1.f, -1.f), {0.f, -1.f}, {0.5f, 0.f}, {1.f, 1.f}, {2.f, 1.f}})
        EXPECT_FLOAT_EQ(sway.At(part), value);
}

TEST(MotionTest, WhoRollsKeepsTheirMiddleWhereItIs) {
    constexpr float kHeight = 100;
    Motion motion;
    motion.curves[Motion::Roll].Add(0, 0);
    motion.curves[Motion::Roll].Add(1, -360);
    for (float part : {0.2f, 0.5f, 0.7f}) {
        // The origin is at the feet, so the middle is the point half the height above it, and
        // after half a turn the feet are at 100.
        const Vec2 middle = motion.At(part).Bend(kHeight) * Vec2(0, kHeight / 2);
        EXPECT_NEAR(middle.x, 0, 0.01f) << part;
        EXPECT_NEAR(middle.y, kHeight / 2, 0.01f) << part;
    }
    EXPECT_NEAR((motion.At(0.5f).Bend(kHeight) * Vec2()).y, kHeight, 0.01f) << "feet up";
}

namespace {
class FigureTest : public ScreenTest {
protected:
    // Figures and clips that a test has read would otherwise be found by the next one.
    void TearDown() override {
        ScreenTest::TearDown();
        Clips::Forget();
    }
    static Figure& Make(const std::string& data, const std::string& name = "figure") {
        Figure& figure = Object::Create(name)->Add<Figure>();
        figure.SetData(data);
        return figure;
    }
    // The 0.01 rounds a whole count up as well: half a second is 30.01 and gives 31 frames, so the
    // end is surely passed.
    static int SecondsAsFrames(float seconds) { return int(std::ceil(seconds * 60 + 0.01f)); }
};
}

TEST_F(FigureTest, EveryClipEndsAndTellsItsName) {
    Figure& figure = Object::Create("figure")->Add<Figure>();
    figure.SetData("nobody has drawn this");
    std::string ended;
    auto listen = [&](const std::string& clip) {
        ended += clip + " ";
        // Starts the next clip from inside the callback, under a name that nobody knows; it too
        // has to run and tell its end.
        if (clip == "work")
            figure.Play(0, "no such clip", false);
    };
    figure.OnClipEnd(&figure, listen);
    // The same owner listens twice and is still told once; otherwise "work" would stand there
    // twice.
    figure.OnClipEnd(&figure, listen);
    figure.Play(0, "work", false);
    Frames(int(60 * (figure.Length("work") + figure.Length("no such clip")) + 5));
    EXPECT_EQ(ended, "work no such clip ");
    ended.clear();
    figure.Play(0, "walk", true);
    figure.SetTrackTime(0, figure.Length("walk") * 0.5f);
    Frames(1);
    figure.Play(0, "stand", true);
    EXPECT_EQ(ended, "") << "a replaced clip doesn't end";
    figure.Play(0, "walk", true);
    // Two rounds and 3 frames to spare: enough for the second end and too few for a third.
    Frames(int(60 * figure.Length("walk") * 2 + 3));
    EXPECT_EQ(ended, "walk walk ") << "each round ends";
    figure.SetData("10");
    figure.Play(0, "work", false);
    Frames(120);
    EXPECT_EQ(ended, "walk walk ") << "new data drops the listeners";
}

TEST_F(FigureTest, KnownClipsHaveFittingLengths) {
    int warnings = WarningCount();
    std::string text;
    ASSERT_TRUE(ReadFile(ContentFolder() + "/figures/clips.txt", text)) << "run it from the source's folder";
    FigureData anybody;
    for (const std::string& line : Split(text, '\n')) {
        // Indented clips belong to one figure and don't pass here; the ones checked are those at
        // the start of a line.
        if (!line.starts_with("clip "))
            continue;
        std::string name = Split(line, ' ')[1];
        float seconds = Clips::Find(anybody, name)->seconds;
        EXPECT_TRUE(seconds >= 0.4f && seconds <= 3) << name;
    }
    EXPECT_EQ(WarningCount(), warnings);
}

TEST_F(FigureTest, UnknownClipsMoveLikeTheOneThatTheirNameContains) {
    // Find answers with the nearest clip where Has says no, so a caller can tell a known name from
    // a guess. The closer name wins: "stand2-guo" gives stand2 and not stand.
    FigureData anybody;
    for (auto [name, like] : {std::pair("43walk2", "walk"), {"b_run", "run"}, {"dakai_stand", "stand"},
                              {"dakai", "open"}, {"xiufu8", "repair"}, {"z-kaixin", "cheer"}, {"43kanfa", "chop"}, {"出现", "appear"},
                              {"z-stand1", "stand1"}, {"stand2-guo", "stand2"}, {"w10", "other"}, {"", "other"}}) {
        EXPECT_EQ(Clips::Find(anybody, name)->name, like) << name;
        EXPECT_EQ(Clips::Has(anybody, name), false) << name;
    }
}

TEST_F(FigureTest, AnyNameGivesAFigure) {
    for (auto [name, picture] : {std::pair("speekid_6072_SkeletonData", "figure/speekid_6072"),
                                 {"speekid_7141_SkeletonData", "figure/speekid_7141"},
                                 {"petspine/pet_cat_star_2_SkeletonData.asset", "figure/pet"},
                                 {"xiaotiane_SkeletonData", "friend/55"},
                                 {"skin/star_bit", "skin/star_bit"},
                                 {"nobody", "skin/halo"}}) {
        auto figure = Clips::Figure(name);
        ASSERT_EQ(figure->parts.size(), 1u) << name;
        EXPECT_EQ(figure->parts[0].picture, picture);
        EXPECT_EQ(figure, Clips::Figure(name));
    }
    EXPECT_TRUE(Clips::Figure("")->parts.empty()) << "where nobody was asked for, nobody covers what stands there";
    testing::internal::CaptureStderr();
    Make("little_rde", "girl");
    Frames(2);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "warning: no picture figure/little_rde of /girl\n");
}

TEST_F(FigureTest, DescribedFiguresHaveClipsOfTheirOwn) {
    Clips::Find({}, "stand");
    // starling refers to bird before bird is read, so the link can't be settled while reading.
    Clips::Read("test", "figure starling\n  part body world/tuft0\n  moves bird\n");
    // Indentation decides whose a clip is: sing belongs to bird, shared to everybody. The figure
    // has two names for one object.
    Clips::Read("test", "figure bird npc_7\n"
                        "  part wing world/tuft0 at=3,4 pivot=.9,.5 height=20 skin=winter behind\n"
                        "  clip sing 2\n"
                        "    wing.turn 0:0 .5:20! 1:0\n"
                        "clip shared .5 alias\n");
    auto bird = Clips::Figure("bird");
    EXPECT_EQ(bird, Clips::Figure("npc_7"));
    ASSERT_EQ(bird->parts.size(), 1u);
    EXPECT_EQ(bird->parts[0].place, Vec2(3, 4));
    EXPECT_TRUE(Clips::Has(*bird, "sing"));
    EXPECT_EQ(Clips::Find(*bird, "sing")->parts.at("wing").At(0.5f).turn, 20);
    EXPECT_FALSE(Clips::Has({}, "sing"));
    EXPECT_TRUE(Clips::Has(*Clips::Figure("starling"), "sing")) << "it imitates all that it hears";
    EXPECT_TRUE(Clips::Has({}, "shared"));
    // One mistake gives one warning. Among them are two keys at the same time, a comma for a point
    // and the letter O in place of a zero.
    for (const char* bad : {"clip x", "figure", "  turn 0:1", "clip x 1\n  turn 0:1 0:2", "clip x 1\n  spin 0:1",
                            "clip x 1\n  turn 5", "figure y\n  part body", "figure y\n  part body p wide=3", "clip x 0,8", "clip x 1\n  turn 0:0 1:2O"}) {
        int warnings = WarningCount();
        Clips::Read("test", bad);
        EXPECT_EQ(WarningCount(), warnings + 1) << bad;
    }
}

TEST_F(FigureTest, PeopleAreWholeBlinkAndShowTheirMood) {
    auto girl = Clips::Figure("xiaohongmao2");
    std::string layers;
    for (const FigurePart& part : girl->parts)
        layers += part.name + (part.mood.empty() ? "" : "-" + part.mood) + " ";
    // The order is from back to front: a load on the back comes first.
    EXPECT_EQ(layers, "back left right far body arm arm head head-blink head-happy head-sad head-oh ");
    for (const FigurePart& part : girl->parts)
        EXPECT_NE(Pictures::Find(part.picture), nullptr) << part.picture;
    EXPECT_EQ(Clips::Find(*girl, "cheer")->mood, "happy");

    // Who is seen from behind has no face, and their load in front of them.
    Clips::Read("test", "figure girl_away\n  person red fair people/f10_head holds=people/f10_holds back=people/f10_back away");
    layers.clear();
    for (const FigurePart& part : Clips::Figure("girl_away")->parts)
        layers += part.name + " ";
    EXPECT_EQ(layers, "left right far body arm arm back head ");

    // Closed eyes are one picture more.
    Figure& figure = Make("xiaohongmao2");
    figure.Play(0, "stand", true);
    Frames(2);
    int open = Drawing::LastFrame().quads, blinks = 0;
    for (int i = 0; i < 8 * 60; ++i) {
        // Looks at the frame before, so that a blink over several frames counts once, when its
        // extra picture first appears.
        bool closed = Drawing::LastFrame().quads > open;
        Frames(1);
        blinks += !closed && Drawing::LastFrame().quads > open;
    }
    EXPECT_TRUE(blinks == 2 || blinks == 3) << blinks;
    for (const char* bad : {"figure y\n  person red fair", "figure y\n  person red fair head hat=1"}) {
        int warnings = WarningCount();
        Clips::Read("test", bad);
        EXPECT_EQ(WarningCount(), warnings + 1) << bad;
    }
}

TEST_F(FigureTest, StandsStillWhilePausedHiddenOrDone) {
    Figure& figure = Make("10");
    std::string ended;
    figure.OnClipEnd(&figure, [&](const std::string& clip) { ended += clip + " "; });
    figure.Play(0, "hit", false);
    Frames(3);
    float time = figure.TrackTime();
    figure.paused = true;
    Frames(60);
    figure.paused = false;
    figure.Owner().SetActive(false);
    Frames(60);
    EXPECT_EQ(figure.TrackTime(), time);
    figure.Owner().SetActive(true);
    figure.speed = 2;
    Frames(SecondsAsFrames((figure.Length("hit") - time) / 2));
    EXPECT_EQ(ended, "hit ");
    // A clip that isn't repeated stays at its end and remains the one that Playing names.
    time = figure.TrackTime();
    Frames(100);
    EXPECT_EQ(figure.TrackTime(), time);
    EXPECT_EQ(ended, "hit ") << "once";
    figure.Play(1, "cheer", true);
    EXPECT_EQ(figure.Playing(0), "hit");
    EXPECT_EQ(figure.Playing(1), "cheer");
}

TEST_F(FigureTest, ThoseOutOfSightAreNotPainted) {
    Make("10", "near");
    Make("10", "far").Owner().SetPosition({1000, 0});
    Frames(2);
    EXPECT_EQ(Drawing::LastFrame().painted, 1);
}

namespace {
// Paints into a list of its own instead of the screen, so that the place of the first quad can be
// read. The at(0) throws where nothing was painted.
class Sketched : public Figure {
public:
    float Middle() {
        std::vector<PaintedQuad> quads;
        Painter painter(quads, 1);
        Paint(painter);
        const auto& corners = quads.at(0).places;
        return (corners[0].x + corners[1].x + corners[2].x + corners[3].x) / 4;
    }
};
}
COMPONENT(Sketched, Figure);

TEST_F(FigureTest, WhoHasAWidthOnAPageStaysWithinIt) {
    Clips::Find({}, "stand");
    Clips::Read("test", "figure pacer\n  part body skin/white height=100\n  clip pace 4\n    x 0:0 .25:2 .75:-2 1:0\n");
    for (float width : {0.f, 110.f}) {
        Object* pacer = Object::Create("pacer", canvas);
        pacer->SetSize({width, 0});
        Sketched& figure = pacer->Add<Sketched>();
        figure.SetHeight(100);
        figure.SetData("pacer");
        figure.Play(0, "pace", false);
        for (float side : {1.f, -1.f}) {
            // 2 - side gives 1 and 3 seconds, a quarter and three quarters of 4, where x is 2 and
            // -2 heights of 100. Times side, both must give the same number: 200 without a width,
            // and 43 within 110, which is short of the edge at 55.
            figure.SetTrackTime(0, 2 - side);
            EXPECT_NEAR(figure.Middle() * side, width > 0 ? 43 : 200, 1) << width;
        }
    }
}
