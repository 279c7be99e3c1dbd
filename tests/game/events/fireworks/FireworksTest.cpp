/*
 * Runs event 29, in which a stand on the map gives rockets and launching them brings points
 * towards gifts. Clicks are sent straight to the objects on the map, while the dialog is tapped or
 * only looked at. Points are often written into the run directly, and the dragon in the dialog
 * must then show as many lit pieces as gifts are reached. The fixture closes the dialog that the
 * announcement opens, so each test begins on the map.
 */
#include <set>

#include "game/calendar/SetOff.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/DialogManager.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class FireworksTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Announce(29);
        Play(2);
        Close("FireworksDlg");
    }
    void TearDown() override {
        event.run.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }

    FireworksEvent& event = FireworksEvent::Instance();
};
}

TEST_F(FireworksTest, AStandGivesRocketsAndABetterOneFollows) {
    Object* stand = Board().GetItemByItemId("2280");
    ASSERT_NE(stand, nullptr);
    // Turns false once the stand is gone, which is checked below; the plain pointer couldn't tell.
    Ref<Object> first = stand;
    // Each round starts the stand, waits until it is done and takes what it gives. The third round
    // uses it up, and 2281 takes over, both in the run and on the map.
    for (int step = 0; step < 3; ++step) {
        first->Send("ClickCaiJi");
        Play(12);
        first->Send("ClickPrefaItem");
        Play(1);
    }
    EXPECT_GE(Board().GetItemListByItemType(FireworksEvent::kRockets).size(), 6u);
    EXPECT_FALSE(first);
    EXPECT_EQ(event.run->caiJiItemId, 2281);
    EXPECT_NE(Board().GetItemByItemId("2281"), nullptr);
}

TEST_F(FireworksTest, ALaunchBringsPointsAndASurprise) {
    Object* rocket = Board().CreateItemByPosition(FireworksEvent::kBest, {});
    // Copied because the rocket is gone after the launch, and its cell is needed to see what it
    // left there.
    const std::string cell = rocket->Get<BaseItem>()->Tile()->localPos;
    Play(4);  // the stand has been pointed out
    rocket->Send("ClickPrefaItem");
    Frames(2);
    TakePicture("rocket");
    // Presses twice, opening the panel again if the first press closed it. After both the points
    // must be exactly 100.
    for (int times = 0; times < 2; ++times) {
        if (!rocket->Find("SetOffUI"))
            rocket->Send("ClickPrefaItem");
        rocket->Find("SetOffUI")->Send("ClickSetOff");
    }
    // Queues an unrelated dialog, which must not cover the sky while the rocket flies.
    PopupQueue::OpenDiaogByName("other", 0, [] { return DialogManager::Open("SettingDlg"); });
    Play(2);
    EXPECT_FALSE(Scene::Find("SettingDlg")) << "everybody looks up";
    EXPECT_EQ(event.Points(), 100);
    const std::string left = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cell)->itemId;
    EXPECT_FALSE(left.empty());
    EXPECT_NE(left, FireworksEvent::kBest);
    std::set<std::string> surprises;
    // A single draw proves nothing about chance, so a hundred are collected and more than one kind
    // must be among them.
    for (int i = 0; i < 100; ++i)
        surprises.insert(SetOff::DrawSurprise(FireworksEvent::kId));
    EXPECT_GT(surprises.size(), 1u);
}

TEST_F(FireworksTest, ItsDialogLeadsToARocketThatIsReady) {
    event.AddPoints(650);
    Quiet();
    Board().CreateItemByPosition(FireworksEvent::kBest, {});
    event.Open();
    Play(1);
    TakePicture("fireworks");
    // The count on the button shows that a rocket is ready; a tap then closes the dialog to give
    // way to the map.
    EXPECT_TRUE(Scene::Find("Canvas/FireworksDlg/view/act/count"));
    TapOn("Canvas/FireworksDlg/view/act");
    Play(1);
    EXPECT_FALSE(Scene::Find("FireworksDlg"));
}

TEST_F(FireworksTest, TheDragonHasAPieceForEachGiftThatIsReached) {
    for (size_t reached : {0u, 5u, 9u}) {
        SCOPED_TRACE(reached);
        // Gifts are counted from zero, so five reached means the points of entry 4. None reached
        // has no entry and is handled apart, as 0 - 1 would wrap around.
        event.run->jifenSum = reached ? event.Gifts()[reached - 1].needed : 0;
        event.Open();
        Play(8);  // a whole one flies a round first
        TakePicture("dragon" + ToText(int(reached)));
        auto dragon = Scene::Find("FireworksDlg/view/sky/dragon");
        for (int piece = 1; piece <= 9; ++piece)
            EXPECT_EQ(dragon->Find("fires/" + ToText(piece))->Alpha() > 0, piece <= int(reached)) << piece;
        // The complete dragon has to be back in its place when its round is over.
        EXPECT_EQ(dragon->LocalPosition().x, 0);
        Close("FireworksDlg");
    }
}

TEST_F(FireworksTest, WhoComesForAGiftSeesItsPieceLightUp) {
    // Entry 2 is the third gift. Piece 3 is still dark just after opening, while piece 2 is lit
    // already, and it lights up while the dialog is watched.
    event.run->jifenSum = event.Gifts()[2].needed;
    event.Open();
    Frames(10);
    auto shown = [](const std::string& part) { return Scene::Find("FireworksDlg/view/" + part)->Alpha() > 0; };
    EXPECT_TRUE(shown("sky/dragon/fires/2"));
    EXPECT_FALSE(shown("sky/dragon/fires/3"));
    Play(2);
    EXPECT_TRUE(shown("sky/dragon/fires/3"));
    EXPECT_TRUE(shown("lake/lights/3"));
    EXPECT_TRUE(Scene::Find("FireworksDlg/view/crowd")->ChildAt(0)->Find("glad")->Shown());
    Close("FireworksDlg");
}

TEST_F(FireworksTest, ItsThingsLeaveWithIt) {
    Object* rocket = Board().CreateItemByPosition("2276", {});
    const std::string cell = rocket->Get<BaseItem>()->Tile()->localPos;
    Clock::Shift(86400);
    Play(2);
    EXPECT_EQ(Board().GetItemByItemId("2280"), nullptr);
    // The rocket is exchanged where it lay, so its cell holds 1959, whereas the stand is taken
    // away altogether.
    EXPECT_EQ(GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cell)->itemId, "1959");
    EXPECT_FALSE(event.HasRun());
}
