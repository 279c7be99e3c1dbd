/*
 * Plays the little suns over the main map and checks when they set out, what catching one gives
 * and when they hold still. The fixture puts the player at level 6 with videos playing and enters
 * the map; the tests then run frames, shift the clock and press the screen as a finger would. Suns
 * are looked up afresh as children of the SunManager object. Which kind comes is partly chance, so
 * the helper Sun lets flights go by until the wanted one turns up.
 */
#include "MapTest.h"
#include "device/DesktopDevice.h"
#include "engine/app/App.h"
#include "engine/assets/Layouts.h"
#include "engine/widgets/Veil.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/SunManager.h"
#include "game/land/SunShineDialog.h"
#include "game/maps/zoo/RoleData.h"
#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/shop/goods/ShopModel.h"
#include "game/ui/GuideBase.h"

namespace {
// Little suns over the main map, before a player who may have them.
class SunsTest : public MapTest {
protected:
    // The stored SunShineTime has to go before Enter, or a time left in the store could decide
    // whether suns come. The level is set and saved before Enter too.
    void SetUp() override {
        MapTest::SetUp();
        Device::Use(std::make_unique<DesktopDevice>(DesktopSettings{}));
        AdManager::Listen();
        AdManager::noAdsPass();  // the pass has been offered: now videos play
        player().playerLevel = 6;
        GameData::Instance().playInfo.Save();
        Store::Delete("SunShineTime");
        Frames(1);
        Enter();
    }
    void TearDown() override {
        Device::Use(nullptr);
        MapTest::TearDown();
    }
    static std::vector<Object*> Suns() { return Scene::Find("SunManager")->Children(); }
    // Gives a sun whose video sign is shown or hidden as asked, or null after 40 rounds. Each
    // round looks at the suns already there; if none fits, all are destroyed and the clock moves
    // on 500 seconds for another flight.
    static Object* Sun(bool video) {
        for (int flight = 0; flight < 40; ++flight) {
            for (Object* sun : Suns())
                if (sun->Find("sunADVideo")->Active() == video)
                    return sun;
            // Suns returns a list of its own, so destroying the children doesn't disturb this
            // loop.
            for (Object* sun : Suns())
                sun->Destroy();
            Frames(70);
            Clock::Shift(500);
            Frames(70);
        }
        return nullptr;
    }
    static void Catch(Object* sun) {
        Frames(31);  // a finger doesn't press the same thing twice at once
        // The view is centred on the sun so that it can be pressed wherever it was. ToScreen is
        // asked after the next frame, because the sun may have flown on in it.
        View::Main()->Owner().SetPosition(Vec3(sun->Position().XY()));
        Frames(1);
        Input::Press(0, View::ToScreen(sun->Position()));
        Frames(2);
        Input::Release(0);
        Frames(2);
    }
    static int OnLand() { return ItemCreateManager::Instance()->Count(); }
};
}

TEST_F(SunsTest, TheyComeNowAndThenAndGiveWhatTheyCarry) {
    Frames(70);
    size_t flight = Suns().size();
    EXPECT_GE(flight, 2u);
    // Suns fly to the right and the first to set out is the first child, so each must be more than
    // a third of the window ahead of the next.
    for (size_t next = 1; next < flight; ++next)
        EXPECT_GT(Suns()[next - 1]->Position().x - Suns()[next]->Position().x, View::ShownNow().w / 3) << "one after the other";
    EXPECT_EQ(player().sunNengliang, 100 - 14);
    Enter();
    Frames(70);
    EXPECT_TRUE(Suns().empty()) << "not anew at every start";
    Object* sun = Sun(false);
    ASSERT_NE(sun, nullptr);
    int before = OnLand();
    Catch(sun);
    EXPECT_EQ(OnLand(), before + 1);
    Frames(90 * 60);
    EXPECT_TRUE(Suns().empty()) << "the others have drifted by";
}

// Only one arrow ever explains them. It comes with one that is seen, wherever the player has moved the land meanwhile.
TEST_F(SunsTest, AnArrowPointsAtTheFirstThatIsSeen) {
    auto arrows = [] {
        std::vector<Object*> shown;
        for (Object* sun : Suns())
            if (auto arrow = sun->Find("jiantou"); arrow->Active())
                shown.push_back(arrow.Get());
        return shown;
    };
    Frames(130);
    ASSERT_GE(Suns().size(), 2u);
    const Vec3 home = View::Main()->Owner().Position();
    View::Main()->Owner().SetPosition(home + Vec3(0, 9, 0));
    Frames(1000);
    EXPECT_TRUE(arrows().empty()) << "they fly below the window";
    View::Main()->Owner().SetPosition(home);
    for (int seconds = 0; seconds < 20 && arrows().empty(); ++seconds)
        Frames(60);
    // A few more frames give a second arrow the chance to appear before they are counted.
    Frames(5);
    ASSERT_EQ(arrows().size(), 1u);
    EXPECT_GT(arrows()[0]->WorldAlpha(), 0) << "no counter covers it";
}

TEST_F(SunsTest, NoneFliesPastBehindAPage) {
    auto open = [] { return Ref<Object>(DialogManager::Open("WuxianTili")); };
    // Moving means more than 0.1 to the right within 60 frames. The call runs those frames itself,
    // so each true answer also leaves the sun further on.
    auto moves = [](Object& sun) {
        const float before = sun.Position().x;
        Frames(60);
        return sun.Position().x > before + 0.1f;
    };
    Ref<Object> page = open();
    Frames(150);
    EXPECT_TRUE(Suns().empty()) << "none sets out";
    page->Destroy();
    Frames(130);
    ASSERT_GE(Suns().size(), 2u);
    Object& sun = *Suns()[1];
    EXPECT_TRUE(moves(sun));
    page = open();
    EXPECT_FALSE(moves(sun)) << "it waits";
    page->Destroy();
    EXPECT_TRUE(moves(sun));
    Ref<Object> magnet = DialogManager::Open("MagentPanel");
    EXPECT_TRUE(moves(sun)) << "or it would hang before what is gathered";
    magnet->Destroy();

    View::Main()->Owner().SetPosition(Vec3(sun.Position().XY()));
    Frames(2);
    Object* lit = Object::Create("lit", Scene::Find("Canvas"));
    lit->SetSize({200, 200});
    lit->SetPosition(sun.Position());
    Layouts::Create("guidebase", Scene::Find("Canvas"))->Get<GuideBase>()->Guid(lit);
    EXPECT_TRUE(moves(sun)) << "or before what a lesson shows";
    const Veil& dark = *Scene::Find<Veil>();
    // The lit square rises in steps of 0.05 until the sun's middle is just outside the hole, while
    // a part of the sun still overlaps it. Two frames let the veil follow before it is asked
    // again.
    while (dark.InHole(sun.Position())) {
        lit->SetPosition(lit->Position() + Vec3(0, 0.05f));
        Frames(2);
    }
    EXPECT_TRUE(moves(sun)) << "nor before a part of that";
    lit->SetPosition(sun.Position() + Vec3(4, 0));
    Frames(2);
    EXPECT_FALSE(moves(sun)) << "in its dark";
}

TEST_F(SunsTest, TheyRestWhileThePlayerIsAway) {
    NetManager::Listen();
    auto leaveFor = [](int seconds) {
        App::paused();
        Clock::Shift(seconds);
        App::resumed();
    };
    player().sunNengliang = 10;
    // Half an hour on the map adds nothing to the 10. The 20 minutes away add one each, which
    // makes 30.
    Clock::Shift(1800);
    Frames(1);
    leaveFor(20 * 60);
    EXPECT_EQ(player().sunNengliang, 10 + 20) << "the game need not end for it";
    Scene::Load("ZoomScene");
    Frames(2);
    // Ten minutes in the other scene and six absences of 50 seconds make 900 seconds, so 15 more.
    // Each absence is shorter than a minute, so rounding them down one by one would lose five.
    Clock::Shift(600);
    for (int messages = 0; messages < 6; ++messages)
        leaveFor(50);
    Scene::Load("MainScene");
    Frames(2);
    EXPECT_EQ(player().sunNengliang, 30 + 15) << "all the time that was spent elsewhere";
}

TEST_F(SunsTest, AVideoBringsOneOfThreeEvenToAFullLand) {
    Ref<Object> sun = Sun(true);
    ASSERT_TRUE(sun);
    Catch(sun);
    auto dialog = Scene::Find<SunShineDialog>();
    ASSERT_NE(dialog, nullptr);
    EXPECT_EQ(dialog->Owner().Find("view/list")->ChildCount(), 3);
    dialog->CloseAction();
    Frames(60);
    ASSERT_TRUE(sun) << "it drifts on";
    Catch(sun);
    dialog = Scene::Find<SunShineDialog>();
    ASSERT_NE(dialog, nullptr);
    std::vector<std::string> all(size_t(GlobalManager::mainMapCtl().ManyCellsLeft()), "60");
    ItemCreateManager::Instance()->CreateItemByList(all, "0,0,0", {});
    dialog->ClickWatchTV(0);
    // A second choice right after the first must not bring a second reward: the list below has one
    // entry.
    dialog->ClickWatchTV(1);
    for (int i = 0; i < 300; ++i) {
        Device::Current()->Step();
        Frames(1);
    }
    EXPECT_FALSE(sun);
    EXPECT_EQ(ShopModel::Instance().shopStateInfo->feiJiList.size(), 1u) << "it waits in a plane";
}

TEST_F(SunsTest, RedOnesAreForAZooThatHasGrown) {
    // Starts 60 flights at the given zoo level and returns how many suns they added. No frame runs
    // in between, so none can leave and spoil the count.
    auto flights = [](int zooLevel) {
        RoleData::Instance()._level = zooLevel;
        size_t before = Suns().size();
        for (int flight = 0; flight < 60; ++flight)
            SunManager::setsOut(*Scene::Find<SunManager>());
        return Suns().size() - before;
    };
    EXPECT_EQ(flights(4), 0u);
    size_t red = flights(5);
    // The bounds are a fifth and four fifths of 60, wide enough for chance.
    EXPECT_GT(red, 12u);
    EXPECT_LT(red, 48u);
    int before = OnLand();
    Catch(Suns().back());
    EXPECT_EQ(OnLand(), before);
    ASSERT_EQ(RoleData::Instance().mainSceneItems.size(), 1u);
    EXPECT_EQ(RoleData::Instance().mainSceneItems[0], "3110");
}
