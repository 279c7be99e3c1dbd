#include "IslandPlayer.h"
#include "engine/core/Scene.h"
#include "engine/draw/Window.h"
#include "game/maps/island/LandPlotPanel.h"
#include "game/maps/island/LandStories.h"
#include "game/story/Stories.h"
#include "tests/game/play/Readable.h"

// On the clock keeper's island the stories are played on a stage, act by act, and one reads only what is said.
TEST_F(IslandPlayer, WatchesTheClockGoAgain) {
    Visit({728, LandActivityInfo::Wide});
    Info().firstEnter = 0;
    Land();
    auto read = [](Object* story) {
        for (int tap = 0; tap < 8 && !story->Find("taskbox")->Active() && story->Active(); ++tap) {
            story->Send("OnClickStep");
            Frames(40);
            if (!Scene::Find(story->Name()))
                return;
        }
        EXPECT_FALSE(story->Find("InScene728")->Active()) << "the tasks lie before the island";
        story->Send("OnClickStep");
        Frames(60);
    };
    constexpr struct { const char* language; int width; } kReaders[] = {{"yy", 1334}, {"dy", 1000}, {"ry", 1624}};
    for (int act = 1; act <= 3; ++act) {
        Speak(kReaders[act - 1].language);
        Window::Resize(kReaders[act - 1].width, 750);
        Frames(1);
        while (auto other = Scene::Find<BaseDialog>()) {
            other->CloseAction();
            Frames(60);
        }
        if (act > 1)
            LandStories::Follow(99100 + act, 50 + act);
        Frames(60);
        TakePicture("act" + ToText(act) + "a");
        Frames(60);
        TakePicture("act" + ToText(act) + "b");
        Object* story = Scene::Find("StroyDialogNoRole");
        ASSERT_NE(story, nullptr) << act;
        EXPECT_TRUE(story->Find("InScene728")->Active());
        LooksRight(*story);
        read(story);
        EXPECT_EQ(Scene::Find("StroyDialogNoRole"), nullptr) << act;
    }
    LandStories::Follow(99104, 55);
    Frames(30);
    EXPECT_NE(Scene::Find("StroyDialogNew"), nullptr) << "the others are told as everywhere";
}

// On one island each new part holds a piece of the statue: the first tap brings it near, the next one builds it in.
TEST_F(IslandPlayer, TakesUpThePieceOfANewPart) {
    Visit({407, LandActivityInfo::Stars});
    data.Island()->completeplots = {1};
    Store::Delete(Stories::BeingTold(IsolaDataCtl::SceneOf(*data.Island())));
    Land();
    while (auto other = Scene::Find<BaseDialog>()) {
        other->CloseAction();
        Frames(60);
    }
    int pieces = data.Island()->headPieceNum;
    Scene::Find<IsolaMapCreateCtl>()->OpenMapByType(2);
    Frames(120);
    Ref<LandPlotPanel> panel = Scene::Find<LandPlotPanel>();
    ASSERT_TRUE(panel);
    TakePicture("plot1");
    EXPECT_FALSE(panel->Owner().Find("view")->Active());
    panel->ClickClose();
    Frames(90);
    TakePicture("plot2");
    EXPECT_TRUE(panel->Owner().Find("view")->Active());
    EXPECT_EQ(Scene::Find("itemParent/plot_2"), nullptr);
    panel->ClickClose();
    Frames(60);
    EXPECT_FALSE(panel);
    EXPECT_EQ(data.Island()->headPieceNum, pieces + 1);
}

// The first piece comes with a story, whenever the game was closed before that was read to its end.
TEST_F(IslandPlayer, GetsTheFirstPieceHoweverTheyLeft) {
    Visit({407, LandActivityInfo::Stars});
    for (bool whileItIsTold : {false, true}) {
        SCOPED_TRACE(whileItIsTold);
        if (!whileItIsTold)
            Store::Delete(Stories::BeingTold(IsolaDataCtl::SceneOf(*data.Island())));
        Return();
        Frames(60);
        ASSERT_NE(Scene::Find("StroyDialogNew"), nullptr);
        EXPECT_EQ(data.Island()->headPieceNum, 0);
    }
    while (Object* story = Scene::Find("StroyDialogNew")) {
        story->Send("OnClickStep");
        Frames(40);
    }
    EXPECT_EQ(data.Island()->headPieceNum, 1);
    Return();
    Frames(60);
    EXPECT_EQ(Scene::Find("StroyDialogNew"), nullptr);
    EXPECT_EQ(data.Island()->headPieceNum, 1);
}
