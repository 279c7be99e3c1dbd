/*
 * Holds a finger on things of the island, the zoo and the valley and reads the line that comes up
 * at the bottom. TouchTells does this for all three maps: a test arrives, takes the first thing
 * that the board calls mergeable and hands it over, or nullptr if there is none, which fails
 * there. Trees are tried apart, by comparing the hint before and after work on one has begun.
 */
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "game/board/FellingItem.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemInfo.h"
#include "tests/game/maps/island/IslandVisit.h"
#include "tests/game/maps/valley/ValleyVisit.h"
#include "tests/game/maps/zoo/ZooVisit.h"

// A finger on a thing is told, at the bottom of the screen, what three of it make.
static void TouchTells(Object* thing, const std::string& map) {
    ASSERT_TRUE(thing);
    for (int width : {1000, 1334}) {
        Window::Resize(width, 750);
        // The view moves before the press, since ToScreen depends on where it stands. One unit
        // lower, it shows the thing a little above the middle, away from the line at the bottom.
        View::Main()->Owner().SetPosition(thing->Position() + Vec3(0, -1, -10));
        Frames(31);
        Input::Press(0, View::ToScreen(thing->Position()));
        Frames(16);
        auto line = Scene::Find("ui/itemInfo");
        ASSERT_TRUE(line) << map;
        TakePicture("line_" + map + ToText(width));
        // No finger may stay down for the next width. No frame passes until the texts are read, so
        // the line still has them.
        Input::Cancel(0);
        EXPECT_NE(line->At<Label>("name").GetText(), "");
        std::string hint = line->At<Label>("hint").GetText();
        EXPECT_NE(hint.find(thing->Get<BaseMoveCtl>()->Info()->composeId), std::string::npos) << hint;
    }
}

TEST_F(IslandVisit, ATouchTellsWhatThreeOfAThingMake) {
    Arrive(LandActivityInfo::Wide);
    auto things = Board().GetMergeable();
    TouchTells(things.empty() ? nullptr : things.front(), "island");
}

TEST_F(IslandVisit, NobodyIsSentToATreeWhereThereAreNoWorkers) {
    Arrive(LandActivityInfo::Wide);
    Object* tree = Board().GetItemListByKindType(ItemInfo::Felling).front();
    auto hint = [&] {
        Frames(31);
        Input::Press(0, View::ToScreen(tree->Position()));
        Frames(16);
        Input::Cancel(0);
        return Scene::Find("ui/itemInfo")->At<Label>("hint").GetText();
    };
    View::Main()->Owner().SetPosition(tree->Position() + Vec3(0, -1, -10));
    const std::string idle = hint();
    EXPECT_EQ(idle.find(Texts::Of(Texts::sendWorker)), std::string::npos) << idle;
    *PartOf<FellingItem>(tree)->Work().state = FellingItem::Progress::Working;
    // Same tree, same view: only its state was changed by hand, so a new hint can come from
    // nothing else.
    EXPECT_NE(hint(), idle);
}

TEST_F(ZooVisit, ATouchTellsWhatThreeOfAThingMake) {
    Settle();
    auto things = Board().GetMergeable();
    TouchTells(things.empty() ? nullptr : things.front(), "zoo");
}

TEST_F(ValleyVisit, ATouchTellsWhatThreeOfAThingMake) {
    Settle();
    Put(50002, 3);
    auto things = Board().GetMergeable();
    TouchTells(things.empty() ? nullptr : things.front(), "valley");
}
