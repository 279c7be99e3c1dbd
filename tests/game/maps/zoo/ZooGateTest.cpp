/*
 * Follows the zoo's gate from shut, with nobody counted, to open, and then through two restarts.
 * The test changes the zoo, tells it by an event or a story, lets frames run and reads the gate
 * from the scene again. Its steps build on each other: the story brings on the show, the show
 * opens the gate, and the last story waits for the second Enter.
 */
#include "ZooVisit.h"

#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "game/core/EventManager.h"
#include "game/maps/zoo/ZooGate.h"
#include "game/maps/zoo/ZooStories.h"

namespace {
class ZooGateTest : public ZooVisit {
protected:
    static std::string Board() { return Scene::Find<ZooGate>()->At<Label>("board/text").GetText(); }
    // The wing gets narrower as it opens, so less than half its width counts as open.
    static bool IsOpen() { return Scene::Find<ZooGate>()->Owner().Find("left")->LocalScale().x < 0.5f; }
    static void Read() {
        // Gives up after 60 rounds of 20 frames, so a story without an end can't hang the test.
        for (int i = 0; i < 60 && !Scene::FindAll<BaseStoryDialog>().empty(); ++i) {
            for (auto* story : Scene::FindAll<BaseStoryDialog>())
                story->OnClickStep();
            Frames(20);
        }
    }
    static void Look(const std::string& name) {
        View::Main()->SetSize(5.3f);
        TakePicture(name);
    }
};
}

TEST_F(ZooGateTest, CountsVisitorsAndOpensOnTheGreatDay) {
    Settle();
    EXPECT_EQ(Board(), "Visitors today: 0");
    Look("gate-rusty");
    Zoo()._level = 8;
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);
    EXPECT_EQ(Board(), "Visitors today: 6½");
    Put("4015", {-3, -5});
    Settle();

    EventManager::dispatchEvent(EventType::PLAYSTORY, int{ZooStories::behindTheEar});
    Frames(60);
    Read();
    Frames(60);
    ASSERT_TRUE(Scene::Find("ZooGreatDay"));
    // The show has begun, yet the wing is expected to be open only some 360 frames later.
    EXPECT_FALSE(IsOpen());
    Frames(160);
    Look("gate-roar");
    Frames(200);
    Look("gate-open");
    EXPECT_TRUE(IsOpen());
    EXPECT_EQ(Board(), "Visitors today: Everybody");

    Enter();  // killed before anybody could say a word about it
    EXPECT_TRUE(IsOpen());
    Frames(60);
    EXPECT_TRUE(ZooStories::IsTold(ZooStories::lastPage));
    EXPECT_FALSE(ZooStories::IsTold(ZooStories::dayAfter)) << "that is for another visit";
    Read();
    Enter();
    Frames(60);
    EXPECT_TRUE(ZooStories::IsTold(ZooStories::dayAfter));
    Look("gate-later");
}
