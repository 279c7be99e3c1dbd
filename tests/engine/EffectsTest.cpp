/*
 * Drives screen effects, bars, lists and the scene loader the way a running game would. A test
 * builds objects on the canvas, lets time pass with Frames or touches them with Press, MoveTo and
 * Release, and then reads back scale, place, opacity or what a listener was told. Sixty frames
 * make a second, which ties the durations given in seconds to the frame counts. Where hiding,
 * showing and frames follow each other closely, their order is what the test is about.
 */
#include "Screen.h"

#include "engine/anim/Tween.h"
#include "engine/assets/AdvancedSceneLoader.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "engine/draw/Image.h"
#include "engine/draw/Particles.h"
#include "engine/widgets/Effects.h"
#include "engine/widgets/Motions.h"
#include "engine/widgets/ProgressBar.h"
#include "engine/widgets/ScrollGridVertical.h"
#include "engine/widgets/ScrollView.h"

namespace {
class EffectsTest : public ScreenTest {
protected:
    Object* Box(Object* parent, float w = 100, float h = 100) {
        Object* object = Object::Create("box", parent);
        object->SetSize({w, h});
        object->Add<Image>().SetPicture("skin/white");
        return object;
    }
};
}

TEST_F(EffectsTest, ABarHasAPieceForEachPartThatIsLeftAndItsLastOneBlinks) {
    Object* bar = Object::Create("bar", canvas);
    bar->SetSize({156, 30});
    for (const char* model : {"first", "middle", "last"})
        Object::Create(model, bar);
    auto& parts = bar->Add<ProgressBar>();
    auto shown = [&](const std::string& text) {
        parts.updatePressBar(text);
        std::string names;
        for (Object* piece : bar->Children())
            if (piece->Shown())
                names += piece->Name().substr(0, 1);
        return names;
    };
    // Of five parts two are gone, so three pieces show: one "first" and two "middle". The "last"
    // model comes in when nothing is gone, as with "3,0".
    EXPECT_EQ(shown("5,2"), "fmm");
    Object* last = bar->Children().back();
    EXPECT_EQ(last->Size().x, 30);
    Frames(30);
    EXPECT_NEAR(last->Alpha(), 0.3f, 0.05f);
    EXPECT_EQ(shown("3,0"), "fml");
    // More gone than there were still shows the first piece; a bar of no parts shows none.
    EXPECT_EQ(shown("3,7"), "f");
    EXPECT_EQ(shown("0,0"), "");
}

TEST_F(EffectsTest, WhatIsPressedShrinksAndComesBackFromWhereverItIs) {
    Object* box = Box(canvas);
    box->SetLocalScale(2);
    box->Add<ButtonScale>();
    Frames(1);
    Press(0, 0);
    Frames(6);
    float shrunk = box->LocalScale().x;
    EXPECT_LT(shrunk, 2);
    EXPECT_GT(shrunk, 1.8f);
    Release();
    // No frame has run since the release, so a jump back would show here.
    EXPECT_NEAR(box->LocalScale().x, shrunk, 0.1f);
    Frames(20);
    EXPECT_EQ(box->LocalScale().x, 2);
}

TEST_F(EffectsTest, AnEffectEndsWithItsLastParticleOrWhenItIsStopped) {
    // With a duration of 0 the burst is all there is, and at 0.2 seconds of life it is over after
    // 12 frames; a duration of -1 goes on until Stop.
    auto make = [&](float duration) {
        Object* effect = Object::Create("effect", canvas);
        effect->Add<StopParticleScript>();
        effect->Add<Particles>().SetStyle({.burst = 3, .perSecond = 5, .duration = duration, .life = 0.2f, .lifeSpread = 0});
        return Ref<Object>(effect);
    };
    Ref<Object> once = make(0), endless = make(-1);
    Frames(60);
    EXPECT_FALSE(once);
    ASSERT_TRUE(endless);
    endless->Get<Particles>()->Stop();
    Frames(1);
    EXPECT_FALSE(endless);
}

TEST_F(EffectsTest, AGridMakesAsFewCellsAsItNeedsAndTellsWhatEachShows) {
    int warnings = WarningCount();
    Object* grid = Box(canvas, 600, 500);
    grid->Add<ScrollGridVertical>().SetCellCount(4);
    EXPECT_EQ(WarningCount(), warnings + 1) << "no model";
    grid = Object::Create("grid", canvas);
    grid->SetSize({600, 500});
    Object::Create("cell", grid)->SetSize({200, 100});
    auto& cells = grid->Add<ScrollGridVertical>();
    int cellsMade = 0, filled = 0;
    cells.AddCellListener(&cells, [&](ScrollGridCell& cell) {
        EXPECT_EQ(cell.index, cell.x + cell.y * 3);
        // Cells are used again as the list moves, so the highest objIndex plus one tells how many
        // objects were made.
        cellsMade = std::max(cellsMade, cell.objIndex + 1);
        ++filled;
    });
    cells.SetCellCount(100);
    auto scroll = grid->Get<ScrollView>();
    // Three cells of 200 fit into 600, so 100 cells need 34 rows of 100. The window of 500 shows 5
    // rows, which makes 15 filled cells.
    EXPECT_EQ(scroll->Content()->Size().y, 3400);
    EXPECT_EQ(filled, 15);
    // Steps of 37 cut through the rows, where a sixth one comes into view: 6 rows of 3 allow 18
    // objects.
    for (float offset = 0; offset < 2900; offset += 37)
        scroll->SetOffset(offset);
    EXPECT_LE(cellsMade, 18);
    cells.SetCellCount(-1);
    filled = 0;
    cells.RefreshAllCells();
    EXPECT_EQ(filled, 0);
}

TEST_F(EffectsTest, AListGlidesUntilAFingerTakesHoldOfIt) {
    Object* window = Box(canvas, 200, 100);
    Object* content = Object::Create("content", window);
    content->SetSize({200, 1000});
    Object* entry = Box(content);
    auto& scroll = window->Add<ScrollView>();
    // (1000 - 100) / 2 = 450 brings the content's middle to the middle of the window.
    EXPECT_EQ(scroll.OffsetOf(*entry), 450) << "the entry stands in the middle";
    int ended = 0, letGo = 0;
    scroll.letGo.Listen(&scroll, [&](const Touch&) { ++letGo; });
    scroll.GlideTo(450, 0.2f).OnEnd([&] { ++ended; });
    Frames(15);
    EXPECT_EQ(scroll.Offset(), 450);
    // This glide would take 30 frames; the press after 5 breaks it off, so its OnEnd isn't called
    // and ended stays at 1.
    scroll.GlideTo(5000, 0.5f).OnEnd([&] { ++ended; });
    Frames(5);
    Press(0, 0);
    MoveTo(0, 20);
    Release();
    Frames(60);
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(letGo, 1);
}

TEST_F(EffectsTest, DragsAcrossAListGoToTheOneThatItNames) {
    auto list = [&](float x, bool horizontal) -> ScrollView& {
        Object* window = Box(canvas, 200, 100);
        window->SetLocalPosition({x, 0});
        Object::Create("content", window)->SetSize({1000, 1000});
        auto& scroll = window->Add<ScrollView>();
        scroll.horizontal = horizontal;
        scroll.SetOffset(0);
        return scroll;
    };
    ScrollView &page = list(-300, false), &shelf = list(0, true);
    shelf.outer = &page;
    Press(0, 0);
    // The finger goes mostly upwards on a list that scrolls sideways, so the drag passes to outer,
    // though the finger isn't over that window.
    MoveTo(5, 20);
    MoveTo(5, 40);
    EXPECT_EQ(shelf.Offset(), 0);
    EXPECT_GT(page.Offset(), 20);
    Release();
}

TEST_F(EffectsTest, WhatHoversGoesOnAfterItWasHiddenAndComesHome) {
    Object* box = Box(canvas);
    box->SetLocalPosition({10, 20});
    auto& hover = box->Add<XuanFuEffect>();
    hover.SetInEffect(true);
    Frames(2);
    EXPECT_NEAR(box->LocalPosition().y, 28, 0.1f);
    box->SetActive(false);
    box->SetActive(true);
    Frames(52);
    EXPECT_NEAR(box->LocalPosition().y, 20, 1);
    box->SetActive(false);
    // No frame moves a hidden object, so the call itself has to put it back.
    hover.SetInEffect(false);
    EXPECT_EQ(box->LocalPosition(), Vec3(10, 20));
}

TEST_F(EffectsTest, ALoaderBringsPicturesAndOpensScenesInPlaceOfOrBesideTheShownOne) {
    SetFolders("content", AssetFolder());
    auto& loader = Object::Create("loader")->Add<AdvancedSceneLoader>();
    std::vector<float> told;
    loader.PreloadSceneDependencies("gallery", [&](float part) { told.push_back(part); });
    EXPECT_EQ(loader.GetDependencyLoadStatus("nowhere"), std::pair(0, 0));
    for (int i = 0; i < 600 && (told.empty() || told.back() < 0.8f); ++i)
        Frames(1);
    auto [all, ready] = loader.GetDependencyLoadStatus("gallery");
    EXPECT_GT(all, 10);
    EXPECT_EQ(ready, all);
    EXPECT_TRUE(std::is_sorted(told.begin(), told.end()));

    // Half a second is 30 frames: after 20 the scene is there but the callback still waits, after
    // 40 it has come.
    loader.config.minLoadingTime = 0.5f;
    bool loaded = false;
    loader.LoadSceneAsync("gallery", LoadSceneMode::Single, [&] { loaded = true; });
    Frames(20);
    EXPECT_EQ(Scene::Name(), "gallery");
    EXPECT_FALSE(loaded) << "it takes the time that it should";
    Frames(20);
    EXPECT_TRUE(loaded);
    int tops = Scene::Root().ChildCount();
    loader.LoadSceneAsync("gallery", LoadSceneMode::Additive);
    EXPECT_EQ(Scene::Root().ChildCount(), tops + 2);
    loader.Cleanup();
    EXPECT_EQ(Scene::Root().ChildCount(), tops);
    EXPECT_EQ(loader.GetDependencyLoadStatus("gallery"), std::pair(0, 0));
    Layouts::Forget();
}

TEST_F(EffectsTest, WhatPassesComesGoesItsWayAndComesAgain) {
    Object* smoke = Box(canvas);
    smoke->SetLocalPosition({10, 20});
    // Hidden while it is set up, so that it starts with its way and seconds in place.
    smoke->SetActive(false);
    auto& passing = smoke->Add<Passing>();
    // The points count from the object's own place: from 10,20 the way leads over 60,50 to 110,20.
    passing.way = "50,30 100,0";
    passing.seconds = 1;
    passing.steady = true;
    smoke->SetActive(true);
    Frames(31);
    EXPECT_NEAR(smoke->LocalPosition().x, 60, 8);
    EXPECT_GT(smoke->LocalPosition().y, 40);
    EXPECT_EQ(smoke->Alpha(), 1);
    Frames(28);
    EXPECT_NEAR(smoke->LocalPosition().x, 110, 8);
    EXPECT_LT(smoke->Alpha(), 0.1f);
    Frames(10);
    EXPECT_LT(smoke->LocalPosition().x, 40) << "from its place";

    Object* bee = Box(canvas);
    bee->SetActive(false);
    auto& flying = bee->Add<Passing>();
    flying.way = "50,0 100,0";
    flying.seconds = 1;
    flying.steady = true;
    // Half a round is already behind it at the start, so it is near 50 at once and near 100 after
    // 30 frames.
    flying.first = -0.5f;
    bee->SetActive(true);
    Frames(2);
    EXPECT_EQ(bee->Alpha(), 1) << "it has been on its way";
    EXPECT_NEAR(bee->LocalPosition().x, 50, 8);
    Frames(28);
    EXPECT_NEAR(bee->LocalPosition().x, 100, 8);
}

TEST_F(EffectsTest, AnHourglassIsTurnedOverAgainAndAgainAndStandsUprightWhenItComesBack) {
    Object* glass = Box(canvas);
    glass->Add<Hourglass>();
    Frames(60);
    EXPECT_NEAR(glass->LocalRotation(), -90, 10);
    Frames(90);
    EXPECT_NEAR(glass->LocalRotation(), -180, 0.1f) << "the sand runs down";
    // The readings after 60 and 240 frames agree: a new turn begins from upright instead of going
    // on to -270.
    Frames(90);
    EXPECT_NEAR(glass->LocalRotation(), -90, 10);
    glass->SetActive(false);
    glass->SetActive(true);
    EXPECT_EQ(glass->LocalRotation(), 0);
}
