#include "Screen.h"

#include <SDL.h>

#include "engine/draw/Drawing.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/Painter.h"
#include "engine/draw/Sdl.h"

class DrawingTest : public ScreenTest {
protected:
    // A plain square of 40 units in the middle.
    Image& Square(Object* parent, Color color) {
        Object* object = Object::Create("square", parent);
        object->SetSize(parent ? Vec2(40, 40) : Vec2(40, 40) * View::unit);
        Image& image = object->Add<Image>();
        image.SetPicture("skin/white");
        image.SetTint(color);
        return image;
    }
    static Color At(float x, float y) {
        Frames(1);
        uint8_t rgba[4];
        Vec2 pixel = Pixel(x, y);
        SDL_Rect place{int(pixel.x), int(Window::Size().y - pixel.y), 1, 1};
        SDL_RenderReadPixels(WindowRenderer(), &place, SDL_PIXELFORMAT_RGBA32, rgba, 4);
        return {rgba[0], rgba[1], rgba[2]};
    }
    static constexpr Color kRed{255, 0, 0}, kBlue{0, 0, 255};
};

TEST_F(DrawingTest, OrderGoesByLayerThenOrderThenDepthThenTree) {
    Image& red = Square(nullptr, kRed);
    Image& blue = Square(nullptr, kBlue);
    EXPECT_EQ(At(0, 0), kBlue) << "the later in the tree";
    red.Owner().SetLocalPosition({0, 0, -1});
    EXPECT_EQ(At(0, 0), kRed) << "the nearer one";
    blue.SetOrder(1);
    EXPECT_EQ(At(0, 0), kBlue);
    red.SetLayer(Layer::feiji);
    EXPECT_EQ(At(0, 0), kRed);
    Image& widget = Square(canvas, kBlue);
    EXPECT_EQ(At(0, 0), kBlue) << "the canvas lies above the map";
    EXPECT_TRUE(Drawing::Above(widget, red));
    widget.Owner().SetAlpha(0);
    EXPECT_EQ(At(0, 0), kRed);
    red.Owner().SetLocalScale(0);
    EXPECT_EQ(At(0, 0), kBlue);
}

TEST_F(DrawingTest, SortingGroupsDrawTheirMembersTogether) {
    Object* front = Object::Create("front");
    front->Add<SortingGroup>().SetOrder(2);
    Square(nullptr, kBlue).SetOrder(1);
    Image& member = Square(front, kRed);
    member.Owner().SetSize(Vec2(40, 40) * View::unit);
    member.SetOrder(-50);
    EXPECT_EQ(At(0, 0), kRed);
}

TEST_F(DrawingTest, MasksCutWhatLiesBelowThem) {
    Object* window = Object::Create("window", canvas);
    window->SetSize({20, 20});
    window->Add<Mask>();
    Square(window, kRed);
    EXPECT_EQ(At(5, 5), kRed);
    EXPECT_NE(At(15, 0), kRed);
    window->Get<Mask>()->SetEnabled(false);
    EXPECT_EQ(At(15, 0), kRed);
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

TEST_F(DrawingTest, CopiesAreDrawnAndLeaveTheirModelAlone) {
    Image& model = Square(canvas, kRed);
    Object* copy = model.Owner().CopyLook();
    copy->SetLocalPosition({100, 0});
    EXPECT_EQ(At(100, 0), kRed);
    copy->Destroy();
    Frames(1);
    Square(canvas, kBlue).Owner().SetLocalPosition({200, 0});
    EXPECT_EQ(At(0, 0), kRed);
    EXPECT_EQ(At(200, 0), kBlue);
}

TEST_F(DrawingTest, CanvasFollowsTheCameraAndTheWindow) {
    View::Main()->Owner().SetPosition({7, 3});
    View::Main()->SetSize(8);
    Frames(1);
    EXPECT_NEAR(canvas->Position().x, 7, 1e-4);
    EXPECT_NEAR(canvas->Size().y, 750, 1e-3);
    EXPECT_NEAR(canvas->Size().x, 1334, 0.5);
    Vec3 corner = View::ToWorld({0, 0});
    EXPECT_NEAR(corner.y, 3 - 8, 1e-4);
    Vec2 back = View::ToScreen(corner);
    EXPECT_NEAR(back.x, 0, 1e-2);
}

class LabelTest : public DrawingTest {
protected:
    Label& Make(const std::string& text, Vec2 room) {
        Object* object = Object::Create("text", canvas);
        object->SetSize(room);
        Label& label = object->Add<Label>();
        label.SetFontSize(30);
        label.SetText(text);
        return label;
    }
};

TEST_F(LabelTest, ShrinksFirstThenWrapsAndStaysInItsBox) {
    Label& label = Make("Hello", {400, 40});
    Vec2 natural = label.TextSize();
    EXPECT_GT(natural.x, 50);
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

TEST_F(LabelTest, UnderstandsItsTagsAndLeavesPlainTextAlone) {
    float plain = Make("Red", {}).TextSize().x;
    EXPECT_FLOAT_EQ(Make("<color=#E22727>Red</color>", {}).TextSize().x, plain);
    EXPECT_GT(Make("Red<sprite name=\"2015\">", {}).TextSize().x, plain);
    EXPECT_GT(Make("<b>Red", {}).TextSize().x, plain) << "an unknown tag is text";
    Label& name = Make("", {});
    name.SetPlainText("<color=#E22727>Red</color>");
    EXPECT_GT(name.TextSize().x, plain * 3);
    EXPECT_EQ(Make("a\nb", {}).LineCount(), 2);
}
