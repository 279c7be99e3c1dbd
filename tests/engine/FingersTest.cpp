/*
 * Checks what two fingers mean together: a tap on a thing, a thing that is carried, or the map.
 * Thing and Sheet write what they are told into s_told, the tests play touches frame by frame
 * through Input, and the set is compared and emptied with std::exchange. Since it is shared,
 * anything left over would spoil the next case.
 */
#include <set>

#include "Screen.h"

#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"

static std::set<std::string> s_told;

namespace {
// As all things on a map do, it comes along after some units, and only with a finger that is alone; a tap that slips leaves it there.
class Thing : public Component, public Touchable {
public:
    // The flag outlives the release, so a new touch has to clear it.
    void OnPress(const Touch&) override { m_isCarried = false; }
    void OnHold(const Touch& touch) override {
        constexpr float kComes = 6;
        if (m_isCarried || !Fingers::IsAlone(touch) || (touch.screen - touch.start).Length() < kComes)
            return;
        m_isCarried = true;
        Fingers::Carries(touch, this);
    }
    void OnRelease(const Touch& touch) override {
        // A carry that is cancelled is left out: the touch must have ended by itself to be noted.
        if (m_isCarried && touch.strayed && touch.phase == Phase::Ended)
            s_told.insert(Owner().Name() + " carried");
    }
    void OnClick(const Touch&) override { s_told.insert(Owner().Name() + " tapped"); }

private:
    bool m_isCarried = false;
};

// A list, or a piece on a page
class Sheet : public Component, public Touchable {
public:
    bool TakesDrags() const override { return true; }
    void OnDragEnd(const Touch& touch) override { s_told.insert(touch.phase == Phase::Cancelled ? "put down" : "pushed"); }
};

class FingersTest : public ScreenTest {
protected:
    // x is in the same measure as Pixel in the touches, and View::unit turns it into that of the
    // world.
    static void Put(const char* name, float x) {
        Object* thing = Object::Create(name);
        thing->SetPosition({x * View::unit, 0});
        thing->Add<Collider>().SetBox({-0.3f, -0.3f, 0.6f, 0.6f});
        thing->Add<Thing>();
    }
};
}
COMPONENT(Thing, Component);
COMPONENT(Sheet, Component);

TEST_F(FingersTest, EachMeansWhatItsHandMeans) {
    // Past the last frame of every case: frame - 1000 is negative, and gone() holds it at 0.
    constexpr int kNever = 1000;
    auto lies = [](int) { return 0.f; };
    // Sways by 8 for two frames out of four, which is more than the 6 after which a Thing comes
    // along.
    auto trembles = [](int frame) { return frame % 4 < 2 ? 8.f : 0.f; };
    // Stops at 18 for a slip, where pulls goes on to 120 as a real drag.
    auto slides = [](int frame) { return std::min(float(frame) * 5, 18.f); };
    auto pulls = [](int frame) { return std::min(float(frame) * 8, 120.f); };
    struct Case {
        const char* name;
        std::function<float(int)> before;  // how far the first has come in each frame until the second one comes,
        int late;                          // after so many
        int first, second;                 // frames from then on until each of them goes away from the other, or never
        std::set<std::string> told;        // nothing where both mean the map
        int together = 50;                 // frames
        float reach = 120;                 // of the first
    };
    // In the second case the finger goes 0, 6, 12 and 15, and its tap still counts.
    for (const Case& c : {Case{"two thumbs that tap in turn", lies, 12, kNever, kNever, {"one tapped", "other tapped"}, 8},
                          {"one of them slips", lies, 4, 0, kNever, {"one tapped", "other tapped"}, 4, 15},
                          {"a tap beside a thumb that holds the phone", lies, 40, kNever, kNever, {"other tapped"}, 8},
                          {"two that come at once", lies, 0, 0, 0, {}},
                          {"only one of them moves", lies, 0, kNever, 0, {}},
                          {"the first one has begun to move", pulls, 8, kNever, kNever, {"other tapped"}},
                          {"and goes on", pulls, 8, 0, 0, {}},
                          {"soon", trembles, 16, 0, 0, {}},
                          {"slowly", trembles, 60, 0, 0, {}},
                          {"very slowly, and only the second one moves", trembles, 280, kNever, 0, {}},
                          {"beside a palm", trembles, 320, kNever, 0, {"other carried"}},
                          {"beside a palm that has slid as it landed", slides, 320, kNever, 0, {"other carried"}},
                          {"a thumb that lay there and moves along", lies, 320, 6, 0, {}},
                          {"a palm that slips a little", lies, 320, 6, 0, {"other carried"}, 50, 15},
                          {"a palm that slides later", lies, 320, 45, 0, {"other carried"}, 60},
                          {"while something is carried, and pauses", pulls, 320, 20, 0, {"one carried"}}}) {
        SCOPED_TRACE(c.name);
        Put("one", -200);
        Put("other", 200);
        Frames(40);
        float at = -200;
        Input::Press(0, Pixel(at, 0));
        for (int frame = 0; frame < c.late; ++frame) {
            Frames(1);
            // at keeps the last place, from which the next loop goes on without a jump.
            Input::Move(0, Pixel(at = -200 - c.before(frame), 0));
        }
        Input::Press(1, Pixel(200, 0));
        auto gone = [](int frames, float reach) { return std::clamp(float(frames) * 6, 0.f, reach); };
        for (int frame = 0; frame < c.together; ++frame) {
            Frames(1);
            // The first goes left and the second right, 6 a frame: with first = 20 it has gone 60
            // by frame 30.
            Input::Move(0, Pixel(at - gone(frame - c.first, c.reach), 0));
            Input::Move(1, Pixel(200 + gone(frame - c.second, 120), 0));
        }
        for (int finger : {1, 0}) {
            Input::Release(finger);
            Frames(1);
        }
        EXPECT_EQ(std::exchange(s_told, {}), c.told);
        for (const char* name : {"one", "other"})
            Scene::Find(name)->Destroy();
        // Destroy waits for the end of a frame; without this one the next case would begin with
        // the old things still there.
        Frames(1);
    }
}

TEST_F(FingersTest, AThumbThatRestsOnAPageLeavesTheMapToTheOtherHand) {
    Object* page = Object::Create("page", canvas);
    page->SetLocalPosition({-300, 0});
    page->SetSize({300, 300});
    page->Add<Image>();
    page->Add<Sheet>();
    Put("other", 200);
    for (float slides : {18.f, 120.f}) {
        SCOPED_TRACE(slides);
        Press(-300, 0);
        MoveTo(-300, slides);
        Frames(320);
        Input::Press(1, Pixel(200, 0));
        for (float way = 0; way < 100; way += 10) {
            Frames(1);
            Input::Move(1, Pixel(200 + way, 0));
        }
        Input::Release(1);
        Frames(1);
        // After a slip of 18 the thumb counts as resting, and its drag is cancelled when the other
        // hand carries something; after 120 it is a real drag, and nothing has been told about it
        // yet.
        EXPECT_EQ(std::exchange(s_told, {}), (slides < 20 ? std::set<std::string>{"other carried", "put down"} : std::set<std::string>{"other carried"}));
        MoveTo(-300, slides + 40);
        Release();
        EXPECT_EQ(std::exchange(s_told, {}), std::set<std::string>{"pushed"}) << "it may go on";
    }
}
