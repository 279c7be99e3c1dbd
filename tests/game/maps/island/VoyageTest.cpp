// From the story that tells of the islands to the last gift of the first one, and on to one of each kind, with a game that may
// end at any moment.

#include "IslandPlayer.h"
#include "game/core/ActivityServerInfo.h"
#include "game/maps/EnterSceneItem.h"
#include "game/maps/island/IslandRuns.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"

namespace {

class VoyageTest : public IslandPlayer {
protected:
    // The calendar's island comes.
    void Welcome(int event) {
        auto listed = std::make_shared<ActivityServerInfo>();
        listed->activity_number = event;
        listed->scope = 1;
        listed->activity_time = ToText(Clock::Now() - 5);
        CommondInfo::activityDic.Clear();
        CommondInfo::activityDic[event] = listed;
        IslandRuns::UpdateLandIsOpen();
        ASSERT_TRUE(data.IsolaIsOpen());
    }
    // On the main map, a second at a time; offers that come first are declined.
    static void Await(const char* object) {
        for (int seconds = 0; seconds < 60 && !Scene::Find(object); ++seconds) {
            for (BaseDialog* offer : Scene::Find("Canvas")->AllDown<BaseDialog>(false))
                offer->CloseAction();
            Frames(60);
        }
        ASSERT_TRUE(Scene::Find(object)) << object;
    }
    static void Read() {
        while (auto story = Scene::Find("StroyDialogNew")) {
            story->Send("OnClickStep");
            Frames(40);
        }
    }
    // For so many hours, or until nothing is left to do there. In each of them the game ends somewhere.
    void Live(int hours) {
        for (int hour = 0; hour < hours && data.State() == LandActivityState::OPEN; ++hour) {
            for (int acts = Random::Range(0, 200); acts > 0 && data.State() == LandActivityState::OPEN && Act(); --acts)
                continue;
            Frames(Random::Range(0, 40));
            Return();
            Clock::Shift(3600);
            Frames(65);
        }
    }
    // Takes what is left, and goes home.
    void Leave() {
        for (int seconds = 0; seconds < 60 && !Scene::Find("LandActivityEnd"); ++seconds) {
            Frames(60);
            if (!Scene::Find("LandActivityEnd"))
                Answer();
        }
        ASSERT_TRUE(Scene::Find("LandActivityEnd"));
        TakePicture("left" + ToText(data.Island()->activityId));
        auto [coins, gems] = IslandRuns::CountEndReward();
        Ledger before = Owned();
        Scene::Find("LandActivityEnd")->Send("ClickCloseEvent");
        Scene::Find("LandActivityEnd")->Send("ClickCloseEvent");
        Ledger after = Owned();
        EXPECT_GE(after["2015"], before["2015"] + coins);
        EXPECT_GE(after["2075"], before["2075"] + gems);
        EXPECT_EQ(Info().starLevel, 0);
        Enter();
        after["2078"] = player().tiLi;  // comes back by itself
        EXPECT_EQ(Owned(), after);
        EXPECT_FALSE(data.IsolaIsOpen());
    }
};

}

TEST_F(VoyageTest, LeadsFromTheFirstStoryToOneIslandOfEachKind) {
    player().playerLevel = 7;
    player().storyList = {31, 32, 33};
    GameData::Instance().playInfoCtl.AddOpenFun(13);
    Frames(65);
    Clock::Shift(9 * 3600);  // the islands wait for an evening of their own
    Await("StroyDialogNew");
    Read();
    MapTest::Tap(View::ShownNow().Centre());
    Frames(10 * 60);
    Await("zooMask");
    DialogManager::Call("OpenJumpPanel");
    Frames(60);
    Scene::Find("ZooJumpPanel")->At<EnterSceneItem>("view/maps/content/land").ClickGoBtnEvent();
    ASSERT_EQ(CommondInfo::NameScene, "LandActivity701Scene");
    Land();
    Live(200);
    EXPECT_TRUE(Info().TrackIsDone());
    Leave();
    player().playerLevel = 12;
    for (int event : {402, 500, 608, 703}) {
        SCOPED_TRACE(event);
        Welcome(event);
        Land();
        Live(12);
        EXPECT_GT(Info().starLevel, 0);
        Clock::Shift(5 * 86400);
        Leave();
    }
}
