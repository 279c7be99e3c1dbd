/*
 * Tests drawing by building small object trees, running real frames and reading the colour of
 * single pixels back from the renderer, or by asking for sizes and counters where a pixel says too
 * little. The fixtures build on each other: a base one makes squares and reads pixels, others add
 * labels, a clock that the tests move by hand, or an application opened with its own settings.
 * Reading a pixel runs a frame first, so it also moves animations, loading and fades on, and the
 * order and number of reads matter. Drawing::patience, Drawing::now and the window size outlive a
 * test, so tests that change them for a special case put them back for the next ones.
 */
#include "Screen.h"

#include <SDL.h>

#include <chrono>
#include <optional>
#include <thread>
#include <tuple>

#include "engine/anim/Tween.h"
#include "engine/core/InPlace.h"
#include "engine/core/Log.h"
#include "engine/core/Utf8.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Glyphs.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/OnePicture.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Particles.h"
#include "engine/draw/Reduced.h"
#include "engine/widgets/Backdrop.h"
#include "engine/widgets/Effects.h"
#include "engine/widgets/Veil.h"
#include "engine/draw/Sdl.h"

namespace {
// Squares start in the middle and those made later lie above earlier ones when nothing else
// decides. The colour at (0, 0) therefore tells which of several squares is drawn on top.
class DrawingTest : public ScreenTest {
protected:
    // A plain square of 40 units in the middle.
    Image& Square(Object* parent, Color color) {
        Object* object = Object::Create("square", parent);
        // Without a parent the square lies on the map, which measures in world units, so its size
        // is multiplied by View::unit. With a parent the 40 is taken as it is, which suits
        // children of the canvas; a test that hangs a square on a map object has to set the size
        // again.
        object->SetSize(parent ? Vec2(40, 40) : Vec2(40, 40) * View::unit);
        Image& image = object->Add<Image>();
        image.SetPicture("skin/white");
        image.SetTint(color);
        return image;
    }
    // Draws one frame and then reads the pixel at a place counted from the middle. Two calls in
    // one expression are two frames, which matters for anything that moves or fades. Alpha is
    // dropped, so colours compare by what is seen.
    static Color At(float x, float y) {
        Frames(1);
        uint8_t rgba[4];
        Vec2 pixel = Pixel(x, y);
        // SDL counts rows from the top while Pixel counts them from the bottom, hence the
        // subtraction. Without it, places above and below the middle would be swapped, which tests
        // at y = 0 would hardly notice.
        SDL_Rect place{int(pixel.x), int(Window::Size().y - pixel.y), 1, 1};
        SDL_RenderReadPixels(WindowRenderer(), &place, SDL_PIXELFORMAT_RGBA32, rgba, 4);
        return {rgba[0], rgba[1], rgba[2]};
    }
    static constexpr Color kRed{255, 0, 0}, kBlue{0, 0, 255};
};
}

TEST_F(DrawingTest, OrderGoesByLayerThenOrderThenDepthThenTree) {
    Image& red = Square(nullptr, kRed);
    Image& blue = Square(nullptr, kBlue);
    EXPECT_EQ(At(0, 0), kBlue) << "the later in the tree";
    // A smaller z is nearer to the viewer, so -1 beats the 0 of the blue square although red comes
    // earlier in the tree. Each following step uses a stronger rule to overturn the result of the
    // one before: order beats depth, then layer beats order.
    red.Owner().SetLocalPosition({0, 0, -1});
    EXPECT_EQ(At(0, 0), kRed) << "the nearer one";
    blue.SetOrder(1);
    EXPECT_EQ(At(0, 0), kBlue);
    red.SetLayer(Layer::feiji);
    EXPECT_EQ(At(0, 0), kRed);
    Image& widget = Square(canvas, kBlue);
    EXPECT_EQ(At(0, 0), kBlue) << "the canvas lies above the map";
    EXPECT_TRUE(DrawOrder::Above(widget, red));
    // Taking away the top one at a time uncovers what lies below: without the widget the red
    // square shows through its layer, and with red scaled to nothing the blue one on the map
    // remains.
    widget.Owner().SetAlpha(0);
    EXPECT_EQ(At(0, 0), kRed);
    red.Owner().SetLocalScale(0);
    EXPECT_EQ(At(0, 0), kBlue);
}

TEST_F(DrawingTest, WhatHangsOnOneObjectFindsItsPlaceAmongWhatHangsOnOthers) {
    Object *first = Object::Create("first"), *last = Object::Create("last");
    // The red square hangs two levels deep and the blue one only one, so the comparison has to
    // climb to the ancestors that are siblings, first and last, rather than compare the squares
    // themselves.
    Image& red = Square(Object::Create("inner", first), kRed);
    Image& blue = Square(last, kBlue);
    EXPECT_EQ(At(0, 0), kBlue) << "the later in the tree";
    first->SetLast();
    EXPECT_EQ(At(0, 0), kRed);
    last->SetLocalPosition({0, 0, -1});
    EXPECT_EQ(At(0, 0), kBlue) << "the nearer one";
    // With false the object keeps its local position, so it takes on the depth of -1 from its new
    // parent. Both squares are then equally near, and the later child wins.
    red.Owner().Parent()->SetParent(last, false);
    EXPECT_EQ(At(0, 0), kRed) << "the later on the same object";
    last->SetActive(false);
    EXPECT_NE(At(0, 0), kRed);
    // Here the square keeps its place in the world, so blue stays at depth -1 under a parent at 0.
    // When last is shown again, red has the same depth, and first comes after last since SetLast,
    // so blue stays above.
    blue.Owner().SetParent(first);
    EXPECT_EQ(At(0, 0), kBlue);
    last->SetActive(true);
    EXPECT_FALSE(DrawOrder::Above(red, blue)) << "as near as the other, and earlier in the tree";
}

TEST_F(DrawingTest, SortingGroupsDrawTheirMembersTogether) {
    Object* front = Object::Create("front");
    front->Add<SortingGroup>().SetOrder(2);
    Square(nullptr, kBlue).SetOrder(1);
    Image& member = Square(front, kRed);
    member.Owner().SetSize(Vec2(40, 40) * View::unit);
    // The member's order counts only within its group. Outside, the group's 2 is compared with the
    // 1 of the blue square, so even -50 doesn't put the member behind it.
    member.SetOrder(-50);
    EXPECT_EQ(At(0, 0), kRed);
}

TEST_F(DrawingTest, ALightGlidesToItsNextPlaceButLetsTouchesThroughThereAtOnce) {
    Object* dark = Object::Create("dark", canvas);
    dark->SetSize({800, 600});
    Veil& veil = dark->Add<Veil>();
    veil.SetTint(kBlue);
    // The veil is blue all over, so any other colour at a point means that the hole is there.
    auto isLit = [](float x) { return At(x, 0) != kBlue; };
    auto takes = [&](float x) { return veil.TakesPoint(canvas->ToWorld({x, 0})); };
    veil.GlideTo({Veil::Shape::Circle, {-100, 0}, {120, 120}});
    EXPECT_TRUE(isLit(-100)) << "the first one is there from the beginning";
    veil.GlideTo({Veil::Shape::Circle, {100, 0}, {120, 120}});
    // Touches follow the new place before a single frame has run: the old place is covered again
    // and the new one is open. The picture lags behind, as the next check shows, and has arrived
    // after 12 frames, a fifth of a second.
    EXPECT_TRUE(takes(-100) && !takes(100));
    EXPECT_TRUE(isLit(-100) && !isLit(100));
    Frames(12);
    EXPECT_TRUE(!isLit(-100) && isLit(100));
    veil.SetHole(Veil::Hole{Veil::Shape::Circle, {-100, 0}, {120, 120}});
    EXPECT_TRUE(isLit(-100) && !isLit(100)) << "a changed window waits for nothing";
}

TEST_F(DrawingTest, MasksCutWhatLiesBelowThem) {
    Object* window = Object::Create("window", canvas);
    window->SetSize({20, 20});
    window->Add<Mask>();
    Square(window, kRed);
    // The window reaches 10 units from the middle and the square 20. The point at 5 lies within
    // both, while the one at 15 lies on the square but outside the mask, so it shows red only once
    // the mask is off.
    EXPECT_EQ(At(5, 5), kRed);
    EXPECT_NE(At(15, 0), kRed);
    window->Get<Mask>()->SetEnabled(false);
    EXPECT_EQ(At(15, 0), kRed);
}

TEST_F(DrawingTest, MasksWithinMasksCutToWhatBothLeave) {
    Object* outer = Object::Create("outer", canvas);
    outer->SetSize({20, 20});
    outer->Add<Mask>();
    Object* inner = Object::Create("inner", outer);
    inner->SetSize({40, 10});
    inner->Add<Mask>();
    Square(inner, kRed);
    // The outer mask leaves x from -10 to 10 and the inner one y from -5 to 5. The point (8, 0)
    // lies in both, (15, 0) only in the inner one and (0, 8) only in the outer one, so each
    // failure points to one mask.
    EXPECT_EQ(At(8, 0), kRed);
    EXPECT_NE(At(15, 0), kRed) << "cut by the outer one";
    EXPECT_NE(At(0, 8), kRed) << "cut by the inner one";
    outer->Get<Mask>()->SetEnabled(false);
    EXPECT_EQ(At(15, 0), kRed);
}

TEST_F(DrawingTest, CanvasesWithinCanvasesKeepTheirPlaceUnlessTheyHaveAnOrder) {
    canvas->Get<Canvas>()->SetOrder(5);
    Object* inner = Object::Create("inner", canvas);
    inner->Add<Canvas>();
    Square(inner, kRed);
    EXPECT_EQ(At(0, 0), kRed);
    Square(canvas, kBlue);
    EXPECT_EQ(At(0, 0), kBlue) << "the later in the tree";
    // Until now the inner canvas had no order of its own and was sorted like any other child. An
    // order of 6 lifts it out of the tree's sequence and above the 5 of the canvas around it.
    inner->Get<Canvas>()->SetOrder(6);
    EXPECT_EQ(At(0, 0), kRed);
}

TEST_F(DrawingTest, LooksChangeThePictureAndKeepItsShape) {
    Image& image = Square(canvas, Color());
    image.SetPicture("skin/btn_main");
    image.Owner().SetSize({100, 100});
    Color plain = At(0, 0), outside = At(49, 49);
    // The picture must have a colour of its own here, or the check for grey below would pass
    // without the look doing anything.
    ASSERT_GT(plain.g, plain.b);
    image.SetLook(Look::Grey);
    Color grey = At(0, 0);
    EXPECT_EQ(grey.r, grey.g);
    EXPECT_EQ(grey.g, grey.b);
    image.SetLook(Look::Glow);
    EXPECT_GT(At(0, 0).r, plain.r);
    image.SetLook(Look::Normal);
    // A flat colour at full strength replaces the picture's colours but not its transparency,
    // which is why the corner pixel taken before must come out unchanged.
    image.SetFlat(kBlue, 1);
    EXPECT_EQ(At(0, 0), kBlue);
    EXPECT_EQ(At(49, 49), outside) << "the corner stays clear";
}

TEST_F(DrawingTest, AGradientRunsFromTheHighestToTheLowestPoint) {
    Image& image = Square(canvas, Color());
    image.Owner().SetSize({40, 100});
    image.SetGradient(kRed, kBlue);
    // The image reaches from -50 to 50, so y = 45 lies a twentieth below the top: red is still
    // about 242 of 255 there. In the middle the two colours are mixed half and half.
    EXPECT_GT(At(0, 45).r, 220);
    EXPECT_NEAR(At(0, 0).r, 128, 5);
    EXPECT_GT(At(0, -45).b, 220);
}

TEST_F(DrawingTest, AGlowPulsesAndMendsItsSettings) {
    Image& image = Square(canvas, Color());
    auto& glint = image.Owner().Add<Glinting>();
    glint.color = Color(0, 0, 120);
    glint.rate = 2;
    glint.StartGlinting();
    Frames(30);
    // The square is white, and 30 frames are half a second. Halfway towards (0, 0, 120), red has
    // fallen from 255 to about 128.
    EXPECT_NEAR(At(0, 0).r, 128, 12) << "half blue after half a second";
    glint.StopGlinting();
    EXPECT_EQ(At(0, 0), Color());
    glint.maxBrightness = 3;
    glint.rate = 0;
    int warnings = WarningCount();
    glint.StartGlinting();
    // Both settings are out of range, the brightness above 1 and the rate at zero, and each gives
    // a warning of its own. Starting puts both to 1 instead of refusing to run.
    EXPECT_EQ(WarningCount(), warnings + 2);
    EXPECT_EQ(glint.maxBrightness, 1);
    EXPECT_EQ(glint.rate, 1);
}

// A picture file of one blue line.
static std::string BlueLine(int width) {
    // A BMP has 54 bytes of headers before its pixels, and rows of 24-bit pixels are padded to a
    // multiple of four bytes. The sum rounds down and adds four, so the room always suffices: 4
    // bytes for one pixel, 12004 for 4000 pixels, which need 12000.
    std::string file(54 + size_t(width) * 3 / 4 * 4 + 4, '\0');
    // Numbers in a BMP stand with their lowest byte first, so the width is split over two bytes:
    // 4000 becomes 160 and 15. The height of 1 and the other values fit in one byte, and the
    // remaining bytes stay zero.
    for (auto [at, value] : {std::pair(0, 'B'), {1, 'M'}, {10, char(54)}, {14, char(40)}, {18, char(width)},
                             {19, char(width >> 8)}, {22, char(1)}, {26, char(1)}, {28, char(24)}})
        file[size_t(at)] = value;
    // BMP pixels are stored as blue, green, red. Setting the first byte of each three gives pure
    // blue, the same as kBlue.
    for (size_t pixel = 54; pixel < file.size(); pixel += 3)
        file[pixel] = char(255);
    return file;
}

TEST_F(DrawingTest, PhotographsShrinkToTheScreen) {
    const Picture* photo = Pictures::Add("photo", BlueLine(4000));
    ASSERT_TRUE(photo);
    // The width is scaled down from 4000 to 1600, and the height, which would come to less than
    // one pixel, stays at 1. A width of 9000 is refused altogether, and Add returns null for it.
    EXPECT_EQ(photo->size, Vec2(1600, 1));
    EXPECT_FALSE(Pictures::Add("poster", BlueLine(9000)));
}

TEST_F(DrawingTest, PicturesComeBackAfterTheTexturesAreLost) {
    Image& packed = Square(canvas, kRed);
    ASSERT_TRUE(Pictures::Add("avatar", BlueLine(1)));
    EXPECT_FALSE(Pictures::Add("broken", "no picture"));
    Image& downloaded = Square(canvas, Color());
    downloaded.SetPicture("avatar");
    downloaded.Owner().SetLocalPosition({100, 0});
    Label& text = Object::Create("text", canvas)->Add<Label>();
    text.SetText("I");
    text.SetFontSize(60);
    text.Owner().SetLocalPosition({200, 0});
    // The first function loses nothing and shows that the scene is right to begin with. The plus
    // turns the lambdas into plain function pointers, so that they have one type with
    // Pictures::Reset and fit in one list. The three places cover a packed picture, a downloaded
    // one and letters.
    for (auto lose : {+[] {}, +[] { Pictures::TurnTo("next"); }, &Pictures::Reset}) {
        lose();
        EXPECT_EQ(At(200, 0), Color());
        EXPECT_EQ(At(0, 0), kRed);
        EXPECT_EQ(At(100, 0), kBlue);
    }
    // Checks that the red of the last rounds was drawn anew and isn't merely left over on the
    // screen from an earlier frame.
    packed.Owner().SetActive(false);
    EXPECT_NE(At(0, 0), kRed);
}

TEST(PictureTest, BordersShrinkOnlyWhereThereIsNoRoom) {
    Picture picture;
    picture.size = {100, 80};
    picture.drawn = {120, 100};  // with 10 units of shadow around
    picture.left = picture.top = picture.right = picture.bottom = 40;
    EXPECT_FLOAT_EQ(picture.BorderScale({300, 200}), 1);
    // One scale serves all four borders, so the tighter direction decides: a box of 300 by 40
    // halves them although the width has plenty of room.
    EXPECT_FLOAT_EQ(picture.BorderScale({300, 40}), 0.5f);
    EXPECT_FLOAT_EQ(picture.BorderScale({45, 80}), 0.75f);
}

TEST_F(DrawingTest, WhatIsHighThrowsItsShadowToTheUpperLeft) {
    Sprite& tower = Object::Create("tower")->Add<Sprite>();
    tower.SetPicture("skin/white");
    tower.SetHeight(100);
    tower.SetFlip(true);
    tower.SetTint(kRed);
    // Taken before the shadow is switched on, so the same pixel can be compared with and without
    // it. The sprite is flipped, yet the shadow must still fall to the left and leave the right
    // side as it was.
    Color ground = At(-70, -35);
    tower.SetShadow(true);
    EXPECT_EQ(At(0, 0), kRed);
    EXPECT_NE(At(-70, -35), ground);
    EXPECT_EQ(At(70, -35), ground);
}

TEST_F(DrawingTest, OnlyTheClearCornersOfALargePictureAreLeftOut) {
    // The first shape is a diamond, whose corners are each empty up to half the side. The second
    // fills its lower right corner, and one filled corner is enough to make the clear part 0 for
    // the whole picture.
    for (auto [shape, clear] : {std::pair{"50,0 100,50 50,100 0,50", 0.5f}, {"50,0 100,50 100,100 0,50", 0.f}}) {
        const std::string drawing = R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"><polygon fill="#00F" points=")";
        const Picture* picture = Pictures::Add(shape, drawing + shape + R"("/></svg>)");
        ASSERT_TRUE(picture);
        Sprite& sprite = Object::Create("thing")->Add<Sprite>();
        sprite.SetPicture(shape);
        sprite.SetHeight(400);
        // At a height of 400 the diamond holds the points whose x and y add up to at most 200.
        // These add up to 190 and 192, so cutting the corners off slightly too far would already
        // make them vanish.
        for (Vec2 inside : {Vec2(190, 0), Vec2(96, 96), Vec2(96, -96)})  // just so
            EXPECT_EQ(At(inside.x, inside.y), kBlue) << shape << " at " << inside.x << "," << inside.y;
        // The measure may err only downwards. Too small a clear corner costs some painting of
        // empty pixels, but too large a one would cut off visible parts.
        EXPECT_LE(picture->ClearCorner(), clear) << shape;
        EXPECT_GE(picture->ClearCorner(), clear - 0.05f) << shape;
        sprite.Owner().Destroy();
    }
}

TEST_F(DrawingTest, WhatLiesOutOfSightIsPaintedWhenItComesIntoView) {
    Image& square = Square(canvas, kRed);
    square.Owner().SetLocalPosition({5000, 0});
    Frames(1);
    square.SetTint(kBlue);
    Frames(1);
    // The new tint is noted but not painted while the square is far outside. The next check shows
    // that the change isn't forgotten: the first frame in view already has the blue.
    EXPECT_EQ(Drawing::LastFrame().painted, 0);
    square.Owner().SetLocalPosition({0, 0});
    EXPECT_EQ(At(0, 0), kBlue);
}

TEST_F(DrawingTest, PicturesLongGoneMakeRoomWhileTheOthersAreStillSeen) {
    std::vector<Image*> images;
    for (int i = 0; i < 100; ++i)
        images.push_back(&Object::Create("picture", canvas)->Add<Image>());
    Square(canvas, kRed);
    std::vector<std::string> names = Pictures::NamesWith({""});
    ASSERT_GT(names.size(), 1000u);
    int most = 0;
    bool gaveUp = false;
    // A hundred images take the names in turn, so a picture is given up by its image after a
    // hundred steps and its room can be used again. A frame is drawn only at each hundredth step,
    // by At, which also checks that the red square survives all the changes.
    for (size_t i = 0; i < names.size(); ++i) {
        Image& image = *images[i % images.size()];
        image.SetPicture(names[i]);
        image.SetNativeSize();
        // Moved aside, as pictures in their native size would otherwise be drawn near the middle,
        // where the red square is watched.
        image.Owner().SetLocalPosition({500, 0});
        Drawing::patience = i % 2000 < 1000 ? 0 : 0.0001f;  // at once, or over some frames
        if (i % images.size() == 0) {
            EXPECT_EQ(At(0, 0), kRed) << i;
        }
        // A count below the highest one so far proves that textures were released during the run,
        // not just at the end.
        gaveUp |= Pictures::TextureCount() < most;
        most = std::max(most, Pictures::TextureCount());
    }
    EXPECT_TRUE(gaveUp) << most;
    for (int i = 0; i < 100; ++i)
        EXPECT_EQ(At(0, 0), kRed);
    Drawing::patience = 0;
    EXPECT_LT(Pictures::TextureCount(), most);
}

// Whatever lies where: the next scene begins on a texture that holds most of it.
TEST_F(DrawingTest, AfterARenewalTooTheNextSceneHasALargeTexture) {
    // Squares of 500 fit four by four on a texture of 2048, so 16 at most. The 20 put before and
    // the 20 put during the renewal therefore need more than one such texture, and the next scene
    // must still start with a single shared one that is large.
    const std::vector<uint8_t> pixels(500 * 500 * 4);
    auto put = [&](int count) {
        for (int i = 0; i < count; ++i)
            Atlas::Put(pixels.data(), 500, 500);
    };
    put(20);
    Atlas::Renew();
    put(20);
    Atlas::EndRenewal();
    put(5);
    Pictures::TurnTo("next");
    EXPECT_GE(Atlas::Size(Atlas::WhiteTexture()).x, 2048);
    EXPECT_EQ(Atlas::SharedCount(), 1);
}

// A scene's pictures stay on the textures until a third one needs the room.
TEST_F(DrawingTest, WhoComesBackFindsThePicturesWhereTheyWere) {
    Image& image = Square(canvas, Color());
    // Shows a picture there and tells where it lies.
    auto turnTo = [&](const char* scene, const char* picture) {
        Pictures::TurnTo(scene);
        image.SetPicture(picture);
        Frames(1);
        // Find can be followed by Place only after a frame has drawn the picture, so that its
        // place is settled.
        const TexturePlace& place = Pictures::Find(picture)->Place(1);
        // The age belongs to the comparison: if it has changed, a picture that lands on the same
        // spot of a texture with the same number still counts as moved.
        return std::tuple(Atlas::Age(), place.texture, place.u0, place.v0);
    };
    const auto home = turnTo("home", "skin/btn_main");
    const Color seen = At(0, 0);
    turnTo("away", "skin/btn_red");
    EXPECT_NE(At(0, 0), seen);
    // One scene in between leaves the first one's pictures where they were. Further down two
    // scenes come in between, and then the place has to differ while the picture looks the same.
    EXPECT_EQ(turnTo("home", "skin/btn_main"), home);
    EXPECT_EQ(At(0, 0), seen);
    turnTo("away", "skin/btn_red");
    turnTo("further", "skin/btn_red");
    EXPECT_NE(turnTo("home", "skin/btn_main"), home);
    EXPECT_EQ(At(0, 0), seen);
}

namespace {
// While one plays, pictures are read beside the game.
class ReadingTest : public DrawingTest {
public:
    // Drawing reads this instead of the machine's clock while these tests run, so its time limits
    // depend on what is painted and not on how fast the machine is.
    static inline double time = 0;  // only work moves it on, however busy the machine is

protected:
    void SetUp() override {
        DrawingTest::SetUp();
        Drawing::patience = 0.004f;
        Drawing::now = [] { return time; };
    }
    // Puts back the statics that SetUp has changed. Left in place, the hand-moved clock would
    // stand still for the tests after this one.
    void TearDown() override {
        Drawing::patience = 0;
        Drawing::now = Drawing::MachineTime;
        DrawingTest::TearDown();
    }
    // The colours of the middle, one after another, until it has changed and stays as it is.
    static std::vector<Color> Changes() {
        std::vector<Color> seen{At(0, 0)};
        // Counts equal frames only after a first change, so a long wait for a picture isn't
        // mistaken for rest. Twenty equal frames end the loop, and 5000 rounds end it if nothing
        // ever changes; the list then holds one colour. Neighbours in the list differ, so its
        // length tells a sudden change (2) from a fade (more).
        for (int i = 0, still = 0; i < 5000 && still < 20; ++i) {
            // Real time has to pass for the reading beside the game, as the clock of these tests
            // doesn't move by itself.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Color now = At(0, 0);
            still = seen.size() > 1 && now == seen.back() ? still + 1 : 0;
            if (now != seen.back())
                seen.push_back(now);
        }
        return seen;
    }
};
}

namespace {
// Takes long to paint.
class Laborious : public Visual {
public:
    static void Put(Object* parent, int count = 1) {
        for (int i = 0; i < count; ++i) {
            Object* object = Object::Create("laborious", parent);
            object->SetSize({40, 40});
            object->Add<Laborious>();
        }
    }
    void Paint(Painter&) override {
        // Pretends that painting took 5 ms by moving the clock on. Nothing really waits, so the
        // number painted in a frame comes out the same on each run.
        ReadingTest::time += 0.005;
        ++painted;
    }
    static inline int painted = 0;
};
}

TEST_F(ReadingTest, WhatIsLateIsPaintedOverSomeFrames) {
    constexpr int kAll = 30, kMost = 9;
    Frames(10);
    Drawing::patience = 0.02f;
    Laborious::painted = 0;
    Laborious::Put(canvas, kAll);
    // The loop keeps the count from before each frame, so the difference is what that frame
    // painted. Thirty at 5 ms would take 150 ms at once; they must be spread out, yet all be done
    // within 13 frames.
    for (int frame = 0, before = 0; frame < 13; ++frame, before = Laborious::painted) {
        Frames(1);
        EXPECT_LE(Laborious::painted - before, kMost) << frame;
    }
    EXPECT_EQ(Laborious::painted, kAll) << "nothing waits for long";
}

TEST_F(ReadingTest, HalfOfEachFramePaintsWhatIsNew) {
    Frames(10);
    Drawing::patience = Drawing::usualPatience;
    Laborious::painted = 0;
    Laborious::Put(canvas, 8);
    for (int frame = 1; frame <= 4; ++frame) {
        Frames(1);
        // The limit is checked before starting another: after the first, 5 of 8 ms have passed and
        // a second one begins; after that it is 10 and the rest waits. Eight objects thus take
        // four frames.
        EXPECT_EQ(Laborious::painted, 2 * frame) << "5 ms each, until 8 have passed";
    }
}

// However late a frame is, and whatever else is new in it
TEST_F(ReadingTest, WhatTakesThePlaceOfSomethingSeenIsSeenAtOnce) {
    Frames(10);
    Image* seen = &Square(canvas, kRed);
    ASSERT_EQ(Changes().back(), kRed);
    // One laborious object takes 5 ms, more than the 4 ms of patience here, so it uses up the
    // frame. It is put in before each step, so that whatever still appears at once does so because
    // it replaces something seen.
    Laborious::Put(canvas);
    Object* copy = seen->Owner().CopyLook();
    seen->Owner().Destroy();
    EXPECT_EQ(At(0, 0), kRed);
    Laborious::Put(canvas);
    copy->Destroy();
    {
        // What is made or changed while this object lives counts as a replacement and doesn't
        // wait. The braces end it early, so that the red square further down is an ordinary
        // newcomer.
        const InPlace inPlace;
        seen = &Square(canvas, kBlue);
    }
    EXPECT_EQ(At(0, 0), kBlue);
    Laborious::Put(canvas);
    Square(canvas, kRed);
    EXPECT_EQ(At(0, 0), kBlue) << "what is only new may wait";
    Laborious::Put(canvas);
    const InPlace inPlace;
    seen->SetTint({0, 255, 0});
    // The red square that had to wait lies later in the tree and would cover this one as soon as
    // it is painted.
    seen->Owner().SetLast();
    EXPECT_EQ(At(0, 0), Color(0, 255, 0));
}

TEST_F(ReadingTest, ASceneIsSeenWhenItIsComplete) {
    Color before = At(0, 0);
    // While this object lives the new scene is held back, even with its square ready. It sits in
    // an optional so that the test can end it at a chosen moment by resetting it.
    std::optional<Drawing::Filling> filling(std::in_place);
    Pictures::TurnTo("next");
    Square(canvas, kRed);
    for (int i = 0; i < 50; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        ASSERT_EQ(At(0, 0), before) << "more is still to come";
    }
    filling.reset();
    // Exactly two colours: the complete scene replaces the old picture in one step, without a fade
    // and without a half-filled frame in between.
    EXPECT_EQ(Changes(), (std::vector{before, kRed}));
}

TEST_F(ReadingTest, WhatComesLaterFadesInAndStaysUntilItsNextPictureIsThere) {
    Pictures::TurnTo("next");
    Square(canvas, kBlue);
    Changes();
    Image& image = Square(canvas, Color());
    image.Owner().SetSize({100, 100});
    image.SetPicture("skin/btn_main");
    std::vector<Color> first = Changes();
    EXPECT_EQ(first.front(), kBlue) << "a frame doesn't wait";
    EXPECT_GT(first.size(), 4u);
    image.SetPicture("skin/btn_red");
    std::vector<Color> next = Changes();
    EXPECT_EQ(next.front(), first.back());
    // Old and new picture and nothing between them: a change of picture on a visible image waits
    // for the new one and then swaps, while the first appearance above went through several
    // shades.
    EXPECT_EQ(next.size(), 2u);
}

// The part of a picture's box that its quads cover.
static float Covered(const std::vector<PaintedQuad>& quads, Rect box) {
    float sum = 0;
    for (const PaintedQuad& quad : quads)
        for (int i = 0; i < 4; ++i) {
            Vec2 a = quad.places[i], b = quad.places[(i + 1) % 4];
            sum += (b.x * a.y - a.x * b.y) / 2;
        }
    return sum / (box.w * box.h);
}

TEST_F(DrawingTest, FillsShowTheirPartAndNoMore) {
    const Picture& picture = *Pictures::Find("skin/white");
    Rect box{-20, -10, 40, 20};
    for (float part : {0.f, 0.1f, 0.25f, 0.5f, 0.6f, 0.75f, 1.f})
        for (bool clockwise : {true, false}) {
            std::vector<PaintedQuad> quads;
            Painter(quads, 1).DrawSector(picture, box, part, clockwise);
            // Until the hand reaches the corner, it cuts off a triangle.
            float turn = part * 6.2831853f;
            if (turn <= std::atan2(box.w, box.h)) {
                // The hand has run along the top edge, so the part is a triangle half a box high
                // and tan(turn) times that wide. Its area divided by the box gives the formula:
                // for 0.1 of a turn in this 40 by 20 box, 0.727 * 20 / 40 / 8, about 0.045.
                EXPECT_NEAR(Covered(quads, box), std::tan(turn) * box.h / box.w / 8, 1e-3) << part;
            } else if (std::fmod(part, 0.25f) == 0) {
                // Beyond the corner the area is easy to tell only at quarter turns, where the part
                // shown equals the part of the turn whatever the shape of the box.
                EXPECT_NEAR(Covered(quads, box), part, 1e-3) << part;
            }
            for (const PaintedQuad& quad : quads)
                for (Vec2 place : quad.places)
                    EXPECT_TRUE(part > 0.5f || (clockwise ? place.x >= -1e-3 : place.x <= 1e-3));
        }
    for (Rect part : {Rect{0, 0, 0.3f, 1}, {0, 0, 1, 0.3f}, {0.5f, 0.5f, 0.25f, 0.5f}}) {
        std::vector<PaintedQuad> quads;
        Painter(quads, 1).DrawPart(picture, box, part);
        EXPECT_NEAR(Covered(quads, box), part.w * part.h, 1e-3);
    }
}

TEST_F(DrawingTest, OnlyWhatChangesIsPaintedAgain) {
    Image& image = Square(canvas, kRed);
    Square(canvas, kBlue);
    Frames(2);
    EXPECT_EQ(Drawing::LastFrame().painted, 0);
    image.Owner().SetLocalPosition({100, 0});
    Frames(1);
    EXPECT_EQ(Drawing::LastFrame().painted, 0) << "moving needs no paint";
    image.SetTint(kBlue);
    Frames(1);
    EXPECT_EQ(Drawing::LastFrame().painted, 1);
}

TEST_F(DrawingTest, APictureThatIsMissingIsToldOnceWithWhoWantsIt) {
    // Six visuals ask for pictures here and four of them for the same missing name, but one line
    // is expected in all. It names an owner, and as either kind may be drawn first, both texts are
    // accepted.
    testing::internal::CaptureStderr();
    for (const char* name : {"none/such", "", "none/such"}) {
        Object::Create("stamp", canvas)->Add<Image>().SetPicture(name);
        Object::Create("tree")->Add<Sprite>().SetPicture(name);
        Frames(2);
    }
    const std::string told = testing::internal::GetCapturedStderr();
    EXPECT_TRUE(told == "warning: no picture none/such of /Canvas/stamp\n" || told == "warning: no picture none/such of /tree\n") << told;
}

TEST_F(DrawingTest, CopiesAreDrawnAndLeaveTheirModelAlone) {
    Image& model = Square(canvas, kRed);
    Object* copy = model.Owner().CopyLook();
    copy->SetLocalPosition({100, 0});
    EXPECT_EQ(At(100, 0), kRed);
    copy->Destroy();
    // Lets a frame pass without the copy before the next square is made, so that anything the copy
    // shared with its model or gave back would show as a wrong colour in the checks below.
    Frames(1);
    Square(canvas, kBlue).Owner().SetLocalPosition({200, 0});
    EXPECT_EQ(At(0, 0), kRed);
    EXPECT_EQ(At(200, 0), kBlue);
}

namespace {
// With graphics as players have them
class BackdropTest : public DrawingTest {
protected:
    // Opens the application once for all tests of this fixture, with settings of its own instead
    // of those the other tests use.
    static void SetUpTestSuite() { ASSERT_TRUE(App::Open({.title = "test", .assets = ASSETS, .headless = true})); }
    void SetUp() override {
        DrawingTest::SetUp();
        // Tries out a small canvas texture, as a negative answer means that drawing into textures
        // isn't possible here. It is released at once, since the tests below count textures. The
        // local name hides the fixture's canvas object.
        const int canvas = Atlas::Canvas(-1, 8, 8);
        if (canvas < 0)
            GTEST_SKIP() << "these graphics can't draw for later";
        Atlas::Release(canvas);
    }
};
}

TEST_F(BackdropTest, ShowsTheWorldOutOfFocusAsItWas) {
    Image& field = Square(nullptr, kRed);
    field.Owner().SetSize(Vec2(400, 400) * View::unit);
    Square(canvas, kBlue);
    Frames(2);
    const int textures = Atlas::Count();
    Object* behind = Object::Create("behind", canvas);
    behind->SetSize(Canvas::designSize);
    behind->Add<Backdrop>();
    Frames(40);
    // The field is gone from the world now, so the red found below can only come from the picture
    // that the backdrop has kept.
    field.Owner().SetActive(false);
    // A blue square lies at this place on the canvas. It is missing from the kept picture, which
    // holds only the world, and comes back when the backdrop is destroyed.
    EXPECT_GT(At(0, 0).r, 240) << "no widgets";
    // The field ends at 200, so red at 215 shows that the picture is enlarged. At 250 the blurred
    // edge is about half red and half background, and at 320 only the background is left.
    EXPECT_GT(At(215, 0).r, 200) << "it has come nearer";
    EXPECT_NEAR(At(250, 0).r, (255 + App::background.r) / 2, 40) << "soft";
    EXPECT_NEAR(At(320, 0).r, App::background.r, 8);
    EXPECT_EQ(Drawing::LastFrame().painted, 0);
    EXPECT_EQ(Atlas::Count(), textures + 1);
    // A copy of the look must not take the shared picture with it when it goes. Afterwards the
    // texture count is back to where it began, so nothing is released twice or kept.
    behind->CopyLook()->Destroy();
    behind->Destroy();
    EXPECT_EQ(At(0, 0), kBlue);
    EXPECT_EQ(Atlas::Count(), textures);
}

TEST_F(BackdropTest, WhatCoversAllIsDrawnWithoutWhatLiesBelow) {
    Image& below = Square(canvas, kRed);
    Object* world = Object::Create("world", canvas);
    auto& whole = world->Add<OnePicture>();
    Image& ground = Square(world, kBlue);
    ground.Owner().SetSize(Canvas::designSize * 2);
    whole.seen = 0.25f;
    whole.comes = true;
    // A quarter of blue over red leaves 0.75 * 255 = 191 of the red and brings 64 of blue.
    EXPECT_NEAR(At(0, 0).r, 191, 2);
    EXPECT_NEAR(At(0, 0).b, 64, 2);
    below.SetTint(kBlue);
    // While something comes, what lies below is kept as a still picture, so its new tint has no
    // effect yet.
    EXPECT_NEAR(At(0, 0).r, 191, 2) << "it stands still meanwhile";
    below.SetTint(kRed);
    Window::Resize(1000, 750);
    EXPECT_NEAR(At(0, 0).r, 191, 2) << "a window of another size shows it as well";
    whole.seen = 1;
    EXPECT_EQ(At(0, 0), kBlue);
    // One quad for the whole frame shows that the square below was left out, not merely painted
    // over.
    EXPECT_EQ(Drawing::LastFrame().quads, 1);
    below.SetTint(kRed);
    whole.comes = false;
    whole.seen = 0.75f;
    // When leaving, the part below is drawn live again: a quarter of its present red, 64, shines
    // through.
    EXPECT_NEAR(At(0, 0).r, 64, 2) << "whoever looks back sees what is there now";
    whole.seen = 1;
    // Now that the ground is half transparent, what lies below has to be drawn again even though
    // the picture is fully there.
    ground.SetTint(kBlue.WithAlpha(0.5f));
    EXPECT_NEAR(At(0, 0).r, 127, 2) << "it covers nothing";
}

TEST_F(BackdropTest, WhatLeavesStaysOnePictureWhileAnotherOneComes) {
    Square(canvas, kRed);
    Object* leaving = Object::Create("leaving", canvas);
    leaving->Add<OnePicture>().seen = 0.5f;
    // The red square covers the blue one completely, so drawn as one picture no blue is left. If
    // each were faded by itself, half of the blue would pass through the half-seen red, and about
    // 48 would remain at the end instead of 0.
    Square(leaving, kBlue);
    Square(leaving, kRed);
    Object* coming = Object::Create("coming", canvas);
    auto& whole = coming->Add<OnePicture>();
    whole.seen = 0.25f;
    whole.comes = true;
    Square(coming, {0, 255, 0}).Owner().SetSize(Canvas::designSize * 2);
    const Color seen = At(0, 0);
    EXPECT_NEAR(seen.r, 191, 3);
    EXPECT_NEAR(seen.g, 64, 3);
    EXPECT_NEAR(seen.b, 0, 3) << "what it hides shines through";
}

TEST_F(BackdropTest, WhatWasOnTheScreenGoesOverIntoWhatComes) {
    Image& square = Square(canvas, kRed);
    // Called for its frame alone: the red has to be on the screen before there is anything to go
    // over from.
    At(0, 0);
    Drawing::GoOver(1);
    square.SetTint(kBlue);
    EXPECT_EQ(At(0, 0), kBlue) << "pictures that must be complete are so at once";
    const int textures = Atlas::Count();
    Drawing::patience = 0.02f;
    square.SetTint(kRed);
    At(0, 0);
    Drawing::GoOver(1);
    square.Owner().Destroy();
    Square(canvas, kBlue);
    EXPECT_EQ(At(0, 0), kRed);
    Frames(29);
    // The frame of the check above, these 29 and this one make 31, about half of the second that
    // the change takes, so half of the red is left. Thirty more finish it, and the texture that
    // held the old picture must be released.
    EXPECT_NEAR(At(0, 0).r, 127, 5);
    Frames(30);
    EXPECT_EQ(At(0, 0), kBlue);
    EXPECT_EQ(Atlas::Count(), textures);
    Drawing::patience = 0;
}

namespace {
// Takes its colour when its opener has set it.
class Filled : public Component {
public:
    // Runs later than Add, so a colour assigned right after adding the component is already there.
    // Setting the tint on creation would miss it.
    void OnFirstFrame() override { Owner().Get<Image>()->SetTint(color); }
    Color color;
};
}

TEST_F(DrawingTest, WhatATaskOpensIsFilledBeforeItIsDrawn) {
    After(canvas, 0.02f, [this] { Square(canvas, kRed).Owner().Add<Filled>().color = kBlue; });
    // Looks at each frame from before the task runs until the blue appears. A single red frame
    // would mean that the square was drawn before its component had its first turn.
    for (Color seen = At(0, 0); seen != kBlue; seen = At(0, 0))
        ASSERT_NE(seen, kRed);
}

TEST_F(DrawingTest, CanvasFollowsTheCameraAndTheWindow) {
    View::Main()->Owner().SetPosition({7, 3});
    View::Main()->SetSize(8);
    for (int width : {1334, 1624, 1000}) {
        Window::Resize(width, 750);
        Frames(1);
        EXPECT_NEAR(canvas->Position().x, 7, 1e-4);
        EXPECT_NEAR(canvas->Size().x, float(width), 0.5);
        EXPECT_NEAR(canvas->Size().y, 750, 1e-3);
        Vec3 corner = View::ToWorld({0, 0});
        // The camera's size of 8 is half the height it shows, so the lower edge lies 8 below its
        // centre. The width follows from the window: at 1334 by 750 the left edge is 14.23 to the
        // left of 7, at about -7.23.
        EXPECT_NEAR(corner.x, 7 - 8.f * float(width) / 750, 1e-4);
        EXPECT_NEAR(corner.y, 3 - 8, 1e-4);
        EXPECT_NEAR((View::ToScreen(corner)).Length(), 0, 1e-2);
        EXPECT_NEAR(View::Main()->WorldToView({7, 11}).y, 1, 1e-4) << "the upper edge";
        EXPECT_NEAR(canvas->ToLocal(View::Main()->ViewToWorld({1, 0.5f})).x, float(width) / 2, 0.5);
    }
    Window::Resize(900, 750);
    Frames(1);
    // The canvas is never narrower than 1000 in these cases. At 900 by 750 it keeps the window's
    // shape and grows in height instead: 750 * 1000 / 900 = 833.3.
    EXPECT_NEAR(canvas->Size().x, 1000, 0.5) << "what dialogs need";
    EXPECT_NEAR(canvas->Size().y, 833.3f, 0.5);
    // Later tests expect the usual window, and one of them reads pixels at fixed places.
    Window::Resize(1334, 750);
}

TEST_F(DrawingTest, TheMainCameraIsTheOneOfThatName) {
    View* main = View::Main();
    main->Owner().SetActive(false);
    View& interface = Object::Create("UICamera")->Add<View>();
    // With the main camera switched off the other one stands in for it, but gives way as soon as
    // the main one is active again.
    EXPECT_EQ(View::Main(), &interface);
    main->Owner().SetActive(true);
    EXPECT_EQ(View::Main(), main);
    main->Owner().SetPosition({40, 0});
    Frames(1);
    Vec2 middle = interface.WorldToScreen(canvas->Position());
    EXPECT_NEAR(middle.x, Window::Size().x / 2, 0.1f) << "widgets are where the interface's camera sees them";
}

namespace {
class LabelTest : public DrawingTest {
protected:
    // Tests pass {} as the room to measure a text that nothing shrinks or wraps.
    Label& Make(const std::string& text, Vec2 room) {
        Object* object = Object::Create("text", canvas);
        object->SetSize(room);
        Label& label = object->Add<Label>();
        label.SetFontSize(30);
        label.SetText(text);
        return label;
    }
};
}

TEST_F(LabelTest, TellsWhereItStandsInItsBox) {
    Label& label = Make("Hello", {400, 100});
    const Vec2 text = label.TextSize();
    auto standsAt = [&](float x, float y) {
        EXPECT_NEAR(label.TextBox().x, x, 0.01f);
        EXPECT_NEAR(label.TextBox().y, y, 0.01f);
    };
    // TextBox gives its lower left corner, counted from the middle of the label with y pointing
    // up. In a box of 400 by 100, left and top therefore mean -200 and 50 minus the text's height.
    standsAt(-text.x / 2, -text.y / 2);
    label.SetAlign(Label::Across::Left, Label::Along::Top);
    standsAt(-200, 50 - text.y);
    label.SetAlign(Label::Across::Right, Label::Along::Bottom);
    standsAt(200 - text.x, -50);
    label.SetText("Two lines\nand a <sprite name=\"2015\">");
    EXPECT_GT(label.TextBox().h, label.TextSize().y + 20) << "pictures need more room than letters";
}

TEST_F(LabelTest, ShrinksFirstThenWrapsAndStaysInItsBox) {
    Label& label = Make("Hello", {400, 40});
    Vec2 natural = label.TextSize();
    EXPECT_GT(natural.x, 50);
    // Four fifths of the natural width can still be reached with smaller letters, so the text
    // stays on one line. The longer text below would have to become too small and wraps instead.
    label.Owner().SetSize({natural.x * 0.8f, 40});
    EXPECT_LE(label.TextSize().x, natural.x * 0.8f + 0.5f);
    EXPECT_EQ(label.LineCount(), 1);
    Label& longer = Make("Three of a kind become one, and five give two of them", {200, 120});
    EXPECT_GT(longer.LineCount(), 1);
    EXPECT_LE(longer.TextSize().x, 200.5f);
    EXPECT_LE(longer.TextSize().y, 120.5f);
    Label& chinese = Make("三个相同的物品可以合成一个更高级的物品三个相同的物品", {120, 120});
    EXPECT_GT(chinese.LineCount(), 1) << "Chinese breaks anywhere";
    EXPECT_LE(chinese.TextSize().x, 120.5f);
}

TEST_F(LabelTest, StaysReadableWhereAllIsShownSmallerIfItHasRoom) {
    Label& roomy = Make("12/18", {120, 30});
    Label& narrow = Make("12/18", {120, 21});
    for (Label* label : {&roomy, &narrow}) {
        label->SetFontSize(18);
        label->Owner().Add<Reduced>().shown = 0.75f;
    }
    // At 0.75, size 18 would be seen as 13.5. With room the label grows to about 21.3, which is
    // seen as 16; the lower box has no room for that, so the size stays at 18.
    EXPECT_NEAR(roomy.ShownSize() * 0.75f, 16, 0.1f);
    EXPECT_NEAR(narrow.ShownSize(), 18, 0.2f);
}

TEST_F(LabelTest, UnderstandsItsTagsAndLeavesPlainTextAlone) {
    float plain = Make("Red", {}).TextSize().x;
    EXPECT_FLOAT_EQ(Make("<color=#E22727>Red</color>", {}).TextSize().x, plain);
    EXPECT_GT(Make("Red<sprite name=\"2015\">", {}).TextSize().x, plain);
    EXPECT_GT(Make("<b>Red", {}).TextSize().x, plain) << "an unknown tag is text";
    Label& name = Make("", {});
    name.SetPlainText("<color=#E22727>Red</color>");
    EXPECT_GT(name.TextSize().x, plain * 3);
    EXPECT_EQ(Make("a\nb", {}).LineCount(), 2);
    EXPECT_FLOAT_EQ(Make("\u202ARe\u200Dd\uFE0F\u202C", {}).TextSize().x, plain) << "unseen characters take no room";
    // Digits are equally wide, though a 1 is slimmer than an 8. Otherwise a running clock would
    // shift from second to second.
    EXPECT_FLOAT_EQ(Make("11:11", {}).TextSize().x, Make("20:48", {}).TextSize().x) << "a clock stands still";
}

TEST_F(LabelTest, NamesOfPlayersMayHoldLettersOfManyLanguages) {
    // A code point for private use, for which the font has no letter. Its width is that of the
    // substitute box, so a letter with a different width has a shape of its own.
    constexpr char32_t kNone = 0xE000;
    for (char32_t letter : std::u32string_view(U"Ελένηїєљђқә"))
        EXPECT_NE(Glyphs::Advance(letter), Glyphs::Advance(kNone)) << uint32_t(letter) << " is a box";
    auto joined = [](const char* text) { return CharacterCount(Glyphs::Join(text)); };
    EXPECT_EQ(Glyphs::Join("Zoë 茶 <b>"), "Zoë 茶 <b>");
    EXPECT_EQ(joined("👨‍👩‍👧"), 1) << "a family is one picture";
    EXPECT_EQ(joined("🇯🇵👍🏽1️⃣"), 3);
    const std::string alone = Glyphs::Join("ب"), word = Glyphs::Join("ببب");
    // The three letters stay three characters but take joined forms and stand in the order they
    // are seen, from left to right. The first letter is therefore at the end, in a form that
    // differs from the one it has alone.
    EXPECT_EQ(CharacterCount(word), 3);
    EXPECT_FALSE(word.ends_with(alone)) << "the first letter stands at the right, and reaches out to the next one";
    EXPECT_TRUE(Glyphs::Join("ب 21").ends_with(alone)) << "what follows stands at its left";
    EXPECT_TRUE(Glyphs::Join("ب 21").starts_with(Glyphs::Join("ب 2").substr(0, 4))) << "but a number's digits keep their order";
    // These bytes would stand for a number just above U+10FFFF, the end of Unicode. They count as
    // one character instead of four.
    EXPECT_EQ(CharacterCount(Glyphs::Join("\xF4\x90\x80\x80")), 1) << "no character, and no harm";
    for (const char* name : {"محمد 🎈", "👑Ana"}) {
        EXPECT_GT(Make(name, {}).TextSize().x, 40) << name;
        Frames(1);
    }
}

TEST_F(LabelTest, LinesBreakAsEachLanguageDoes) {
    struct {
        const char *text, *tooLong, *widest;
    } const cases[] = {
        {"Three of a kind", "Three of a k", "Three of a"},
        {"三輪満開、成", "三輪満開、", "三輪満"},            // no line begins with a comma
        {"三つ揃え「合成」", "三つ揃え「合", "三つ揃え"},    // none ends with an opening bracket
        {"합치기를 해보세요", "합치기를 해보", "합치기를"},  // Korean has blanks
        {"Together <sprite name=\"1\"><sprite name=\"1\">", "Together <sprite name=\"1\">", "Together"},  // pictures that touch
        {"On y va !", "On y va ", "On y"},                   // French signs stay with their word
        {"Level合成する", "Level合成す", "Level合成"},
        {"贈り物をひとつ届けよう", "贈り物をひとつ届け", "贈り物をひとつ"},  // between phrases where there is room
        {"把三朵花放在一起，看看吧", "把三朵花放在一起，看看", "把三朵花放在一起，"},
    };
    for (const auto& c : cases) {
        // The box is one unit narrower than the text up to tooLong, so the line must break before
        // that. The widest line shows where it did. Left alignment matters here, as centred text
        // breaks so that its lines become more even.
        Label& label = Make(c.text, {Make(c.tooLong, {}).TextSize().x - 1, 100});
        label.SetWrap(true);
        label.SetAlign(Label::Across::Left, Label::Along::Middle);
        EXPECT_EQ(label.LineCount(), 2) << c.text;
        EXPECT_NEAR(label.TextSize().x, Make(c.widest, {}).TextSize().x, 0.1f) << c.text;
    }
    // One letter too many for the box. A slightly smaller size takes it in; with the full stop
    // added below that no longer suffices, and the break moves back so that the last letter has
    // company.
    Label& last = Make("把三朵花都放在一起吧", {Make("把三朵花都放在一起", {}).TextSize().x + 1, 100});
    last.SetWrap(true);
    last.SetAlign(Label::Across::Left, Label::Along::Middle);
    EXPECT_EQ(last.LineCount(), 1) << "a little smaller, so that the last letter isn't left alone";
    last.SetText("把三朵花都放在一起吧。");
    EXPECT_NEAR(last.TextSize().x, Make("把三朵花都放在一", {}).TextSize().x, 0.1f) << "or another goes with it";
    Label& phrases = Make("花をみっつ、ひとつにする", {Make("ひとつにする", {}).TextSize().x - 4, 100});
    phrases.SetWrap(true);
    Label& phrase = Make("花をみっつ、", {});
    // The box is 4 units too narrow for the second phrase at size 30. Measuring the first phrase
    // at 29 shows that the label went down by one size and broke between the two.
    phrase.SetFontSize(29);
    EXPECT_NEAR(phrases.TextSize().x, phrase.TextSize().x, 0.1f) << "a little smaller, so that no Japanese word is broken";
    Label& even = Make("Merge three flowers now", {Make("Merge three flowers n", {}).TextSize().x, 100});
    even.SetWrap(true);
    EXPECT_EQ(even.LineCount(), 2);
    EXPECT_NEAR(even.TextSize().x, Make("Merge three", {}).TextSize().x, 0.1f) << "centred lines are much the same length";
    // The same text and width as above but aligned to the left, where lines would normally be
    // filled first and leave the last word by itself.
    Label& lost = Make("Merge three flowers now", {even.Owner().Size().x, 100});
    lost.SetAlign(Label::Across::Left, Label::Along::Middle);
    lost.SetWrap(true);
    EXPECT_NEAR(lost.TextSize().x, even.TextSize().x, 0.1f) << "no word is left alone";
    EXPECT_GT(Make("e V", {}).TextSize().x, Make("eV", {}).TextSize().x + 4) << "a blank is seen before any letter";
    Label& word = Make("Überraschungsgeschenkkorb", {100, 30});
    EXPECT_LE(word.TextSize().x, 100.5f) << "a word that is too long breaks within";
    Label& whole = Make("croissance", {});
    whole.SetFontSize(16);
    EXPECT_NEAR(Make("Fonds de croissance", {96, 26}).TextSize().x, whole.TextSize().x, 0.1f) << "others don't, also in a low box";
}

TEST_F(LabelTest, TextThatStandsStillLiesOnWholePixels) {
    Label& label = Make("Merge", {200, 60});
    auto shot = [&](Vec2 place) {
        label.Owner().SetLocalPosition(place);
        Frames(3);
        std::vector<uint32_t> pixels(200 * 60);
        // The label's 200 by 60 units in the middle of a window of 1334 by 750: (1334 - 200) / 2 =
        // 567 and (750 - 60) / 2 = 345.
        SDL_Rect box{567, 345, 200, 60};
        SDL_RenderReadPixels(WindowRenderer(), &box, SDL_PIXELFORMAT_RGBA32, pixels.data(), 200 * 4);
        return pixels;
    };
    auto sharp = shot({0, 0});
    // Offsets of less than half a pixel are rounded away once the label has stood still for some
    // frames, so the pixels are identical. The move by 3 proves that the comparison would notice a
    // difference.
    EXPECT_EQ(sharp, shot({0.3f, -0.4f}));
    EXPECT_NE(sharp, shot({3, 0}));
}

namespace {
class Listener : public Component {
public:
    // Counts instead of setting a flag, so that a stop told twice would be noticed.
    void OnParticleStop() { ++stops; }
    int stops = 0;
};
}
COMPONENT(Listener, Component, OnParticleStop);

TEST_F(DrawingTest, ParticlesTellWhenTheyStopAndStartAgainWhenShown) {
    Object* object = Object::Create("burst", canvas);
    Listener& listener = object->Add<Listener>();
    Particles& particles = object->Add<Particles>();
    ParticleStyle style;
    style.life = 0.2f;
    style.lifeSpread = 0;
    particles.SetStyle(style);
    // Six frames are a tenth of a second, half of a particle's life, so some must be visible.
    // After twenty more all have ended, and the stop is told once and not repeated while the
    // object stays idle.
    Frames(6);
    EXPECT_GT(Drawing::LastFrame().quads, 0);
    EXPECT_EQ(listener.stops, 0);
    Frames(20);
    EXPECT_EQ(listener.stops, 1);
    EXPECT_EQ(Drawing::LastFrame().quads, 0);
    Frames(20);
    EXPECT_EQ(listener.stops, 1);
    EXPECT_EQ(Drawing::LastFrame().painted, 0) << "idle costs nothing";
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_TRUE(particles.Playing());
}
