/*
 * Plays the three picture games through simulated fingers on real screens. A test opens a level,
 * presses, moves and releases fingers or sends a screen its button messages, and then reads the
 * outcome from the level's record, the player's coins or the objects in the scene. Input only
 * takes effect as frames run, so the number of frames between two steps is part of what is tested.
 * The record outlives the screen, which lets a test leave and open a picture again, or change the
 * record in between.
 */
#include "engine/draw/Drawing.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/games/jigsaw/JigsawPieces.h"
#include "game/games/jigsaw/LivingPicture.h"
#include "game/games/jigsaw/PuzzlePiece.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/LevelScreen.h"
#include "game/player/gallery/RootItem.h"
#include "game/ui/BackKey.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/ui/PlayerTest.h"

namespace {
// Plays the pictures with a finger, as somebody does who sees them.
class PictureGamesTest : public PlayerTest {
protected:
    void SetUp() override {
        PlayerTest::SetUp();
        game.playInfo->playerLevel = 40;
        game.playInfo->roleLevel = 12;
        for (int land = 1; land < 40; ++land)
            game.playInfo->openMapTypeList.push_back(land);
        // Both lessons count as over: in the lesson tests below the first ends at step 2 and the
        // other at step 6, and 9 is beyond either. Those tests set the step back before they open
        // a picture.
        model.findFaultData->differentguidindex = model.findFaultData->findgoodguideindex = 9;
        model.findFaultData->puzzleGuid = 1;
    }
    // The 80 frames give the screen time to be built and to settle. A test that wants to act
    // earlier calls ShowLevel itself.
    void Open(const FindFaultLevelInfo& row) {
        LevelScreen::ShowLevel(row.type, row.chapter, row.level);
        Frames(80);
    }
    static void Leave() {
        LevelScreen::CloseAll();
        Frames(1);
    }
    // Gives null if no panel has come after 600 frames. The panel stays open, so whoever plays on
    // must destroy it, or the next call would find the old one at once.
    static Object* AwaitEnd() {
        constexpr int kMost = 600;
        for (int i = 0; i < kMost && !Scene::Find("EndPanel"); ++i)
            Frames(1);
        Frames(2);
        return Scene::Find("EndPanel").Get();
    }
    // Takes a place in the world, not on the screen. The frame between press and release lets the
    // game see the finger down.
    static void TapAt(Vec3 place) {
        Input::Press(0, View::ToScreen(place));
        Frames(1);
        Input::Release(0);
        Frames(2);
    }
    // Both ends are places in the world. After the short pull to the left the finger jumps to its
    // goal in a single move.
    static void Drag(Vec3 from, Vec3 to) {
        Input::Press(0, View::ToScreen(from));
        Frames(1);
        // Sideways first: up and down pushes the list.
        Input::Move(0, View::ToScreen(from - Vec3(0.4f, 0)));
        Frames(1);
        Input::Move(0, View::ToScreen(to));
        Frames(1);
        Input::Release(0);
        Frames(1);
    }
    // Knows two games only: for Jigsaws it would give the path of the hidden things, so callers
    // keep that type away. Of a pair it names the second picture.
    static const char* PictureOf(int type) { return type == Differences ? "FindDifferent/view/root/k2/img2" : "FindGoods/view/img/picroot"; }

    // Taps the things from `from` up to but not including `to`: 2 and 4 tap the children 2 and 3.
    // A child's place under hotArea is also its number in findIndex.
    void Find(const FindFaultLevelInfo& row, int from, int to) {
        auto areas = Scene::Find("Canvas")->Find(PictureOf(row.type))->Find("hotArea");
        for (int i = from; i < to; ++i)
            TapAt(areas->ChildAt(i)->Position());
    }
    // The pieces as they wait, from the top of the list.
    void Lay(const FindFaultLevelInfo& row, int until) {
        auto puzzle = Scene::Find("Puzzle");
        auto board = puzzle->Find("view/pieceroot"), list = puzzle->Find("view/list/content");
        JigsawGrid grid = JigsawGrid::For(row.threeStarNeed);
        auto info = InfoOf(row);
        // `until` is the number of pieces that lie in the end, not how many to add: with 6 laid
        // and 12 wanted, six more are dragged.
        while (int(info->findIndex.size()) < until && list->ChildCount() > 0) {
            // The list shows the tray in order, so its top child is the front of poolIndex. That
            // is read before the drag, which takes the piece out.
            int piece = info->poolIndex.front();
            // Let go 9 to the right and 7 below its home, so the piece has to snap in by itself.
            Drag(list->ChildAt(0)->Position(), board->ToWorld(grid.HomeOf(piece) + Vec2(9, -7)));
            // Leaves the loop at the first piece that didn't snap in. Without this the count might
            // never reach `until`.
            ASSERT_TRUE(info->IndexIsFind(piece)) << "piece " << piece;
        }
    }
    // A jigsaw has no use for `from`, as Lay goes on from what the record holds already.
    void Solve(const FindFaultLevelInfo& row, int from, int to) {
        if (row.type == Jigsaws)
            Lay(row, to);
        else
            Find(row, from, to);
    }
    // This is the record the game itself works on, not a snapshot. Tests clear its lists or set
    // its stars through the pointer, and the screens opened later go by that.
    Rec<FindFaultInfo> InfoOf(const FindFaultLevelInfo& row) {
        return model.GetFindFualtInfo(row.type, row.chapter, row.level, true);
    }

    FindFaultDataCtl& model = FindFaultDataCtl::Instance();
};
}

// Left in the middle, taken up again, finished: three stars, and each star pays once.
TEST_F(PictureGamesTest, EveryPictureCanBeSolved) {
    int pictures = 0;
    for (int type : {Differences, HiddenThings, Jigsaws})
        for (int chapter : model.GetChapterByType(type))
            for (const auto& row : model.GetLevelList(type, chapter)) {
                SCOPED_TRACE(model.Key(type, chapter, row->level));
                // Taken before the first half, so the difference at the end covers what both
                // sittings paid.
                int coins = game.playInfo->gold;
                Open(*row);
                // Rounded down, and the second half starts from the same number: of 5 things, 2
                // are found now and 3 later.
                Solve(*row, 0, row->threeStarNeed / 2);
                Leave();
                ReadPlayer();  // as after a kill
                EXPECT_EQ(int(InfoOf(*row)->findIndex.size()), row->threeStarNeed / 2);
                Open(*row);
                Solve(*row, row->threeStarNeed / 2, row->threeStarNeed);
                EXPECT_EQ(InfoOf(*row)->starNum, 3);
                EXPECT_EQ(game.playInfo->gold - coins, row->AllRewards());
                Object* panel = AwaitEnd();
                ASSERT_TRUE(panel);
                EXPECT_EQ(panel->At<Label>("view/coin/num").GetText(), "+" + std::to_string(row->AllRewards()));
                // Otherwise AwaitEnd would take this panel for that of the next picture.
                panel->Destroy();
                if (type == Jigsaws) {
                    float seconds = Scene::Find("Puzzle/view/whole/picture")->Get<LivingPicture>()->Play();
                    EXPECT_TRUE(seconds > 1 && seconds < 2.7f) << "it moves for " << seconds;
                }
                Leave();
                ++pictures;
            }
    // Loops over empty lists would pass without a single check, so the number of pictures is
    // checked too.
    EXPECT_EQ(pictures, 60);
}

TEST_F(PictureGamesTest, AFingerThatMovesFindsNothing) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Differences, 1, 1);
    Open(row);
    auto one = Scene::Find("FindDifferent/view/root/k1/img1"), other = Scene::Find("FindDifferent/view/root/k2/img2");
    Vec3 place = one->Find("hotArea/1")->Position();
    Vec2 on = View::ToScreen(place), aside = on + Vec2(-60, 0) * Window::Scale();
    float whole = one->LocalScale().x;

    // The second finger goes from 30 to 90 pixels away, three times as far. Both fingers started
    // on or near a thing, yet neither may count as a tap when it is lifted.
    Input::Press(0, on);
    Input::Press(1, on + Vec2(30, 0));
    Frames(1);
    for (float apart : {60.f, 90.f}) {
        Input::Move(1, on + Vec2(apart, 0));
        Frames(1);
    }
    Input::Release(1);
    Frames(1);
    Input::Release(0);
    Frames(2);
    EXPECT_GT(one->LocalScale().x, whole * 1.1f) << "two fingers that spread";
    // The two pictures of a pair must keep the same size and place, whichever of them is touched.
    EXPECT_EQ(other->LocalScale().x, one->LocalScale().x);

    Vec2 before = one->LocalPosition().XY();
    Input::Press(0, on);
    Frames(1);
    Input::Move(0, aside);
    Frames(1);
    Input::Release(0);
    Frames(2);
    // The finger went 60 units to the left; 20 are enough here, which leaves room for the part of
    // the way before a drag is recognised.
    EXPECT_LT(one->LocalPosition().x, before.x - 20);
    EXPECT_EQ(other->LocalPosition(), one->LocalPosition());
    EXPECT_TRUE(InfoOf(row)->findIndex.empty());
    // The same thing is found by a finger that keeps still, which proves that the list was empty
    // because of the movement and not because of the place. Its position is asked for anew, since
    // the picture has moved.
    TapAt(one->Find("hotArea/1")->Position());
    EXPECT_EQ(InfoOf(row)->findIndex, std::vector{1});
}

TEST_F(PictureGamesTest, APairGrowsAsFastWhereverTheFingersLie) {
    std::map<float, float> grown;
    for (float apart : {100.f, 598.f}) {  // on one picture, and on each of them
        Open(*model.GetLevelInfo(Differences, 1, 2));
        auto one = Scene::Find("FindDifferent/view/root/k1/img1");
        const float whole = one->LocalScale().x;
        const Vec2 on = View::ToScreen(one->Position());
        Input::Press(0, on);
        // The first round puts the second finger down and the other four move it by 10 each, so
        // the fingers part by 40 units in both cases. As a ratio that would be 1.4 from 100 but
        // only about 1.07 from 598; the growth has to depend on the way alone.
        for (float way = 0; way < 50; way += 10) {
            way == 0 ? Input::Press(1, on + Vec2(apart, 0) * Window::Scale()) : Input::Move(1, on + Vec2(apart + way, 0) * Window::Scale());
            Frames(1);
        }
        grown[apart] = one->LocalScale().x - whole;
        Leave();
        // Neither finger was lifted, and the next round presses both again.
        Input::CancelAll();
        Frames(1);
    }
    EXPECT_GT(grown[100], 0.1f);
    EXPECT_NEAR(grown[598], grown[100], 0.01f);
}

// The second thumb comes before the first is lifted, on either picture, and both slip a little.
TEST_F(PictureGamesTest, TwoThumbsFindInTurn) {
    for (int type : {Differences, HiddenThings}) {
        const FindFaultLevelInfo& row = *model.GetLevelInfo(type, 1, 2);
        Open(row);
        const float whole = Scene::Find(PictureOf(type))->LocalScale().x;
        // Of a pair the thumbs take one picture each. The hidden things have a single picture, so
        // there both thumbs work on the same one.
        const char* other = type == Differences ? "FindDifferent/view/root/k1/img1" : PictureOf(type);
        for (int thing = 0; thing < 4; ++thing) {
            // Even things belong to finger 0, odd ones to finger 1.
            const Vec2 at = View::ToScreen(Scene::Find(thing % 2 ? other : PictureOf(type))->Find("hotArea")->ChildAt(thing)->Position());
            Input::Press(thing % 2, at);
            Frames(3);
            Input::Move(thing % 2, at + Vec2(4, 3) * Window::Scale());
            Frames(3);
            // Lifts the finger of the thing before, six frames after the next one came down. So
            // finger 0 goes up while 1 is down, then 1 while 0 is down, and after the last thing
            // finger 1 is still left to be released below.
            if (thing > 0)
                Input::Release((thing - 1) % 2);
            Frames(9);
        }
        Input::Release(1);
        Frames(2);
        EXPECT_EQ(InfoOf(row)->findIndex, (std::vector{0, 1, 2, 3}));
        // Two fingers were down together again and again, and none of that may have been taken for
        // a pinch.
        EXPECT_EQ(Scene::Find(PictureOf(type))->LocalScale().x, whole);
        Leave();
    }
}

TEST_F(PictureGamesTest, OneThumbFindsWhileTheOtherHoldsThePicture) {
    for (int type : {Differences, HiddenThings})
        for (int rests : {3, 60}) {
            SCOPED_TRACE(std::to_string(type) + ", after " + std::to_string(rests));
            const FindFaultLevelInfo& row = *model.GetLevelInfo(type, 1, 2);
            Open(row);
            Object& picture = *Scene::Find(PictureOf(type));
            const Vec3 middle = picture.Parent()->Position();
            // Enlarged by a message instead of fingers, so no touch is left over when the holding
            // thumb comes down.
            picture.SendUp("AdjustZoom", Pinched{30, middle});
            Frames(60);
            const Vec2 from = View::ToScreen(middle);
            const float scale = picture.LocalScale().x;
            Input::Press(1, from);
            // Pulls the picture in seven moves to (60, 30) and then holds it there, for a moment
            // or for a long while.
            for (float way = 0; way <= 60; way += 10) {
                Input::Move(1, from + Vec2(way, way / 2) * Window::Scale());
                Frames(1);
            }
            Frames(rests);
            const auto& things = picture.Find("hotArea")->Children();
            // After the zoom and the pull some things may lie outside the frame, so the one
            // nearest to its middle is tapped. Its distance from the start of the list is the
            // number expected in findIndex.
            const auto nearest = std::ranges::min_element(things, {}, [&](Object* thing) { return (thing->Position() - middle).Length(); });
            Input::Press(0, View::ToScreen((*nearest)->Position()));
            Frames(4);
            Input::Release(0);
            Frames(2);
            EXPECT_EQ(InfoOf(row)->findIndex, std::vector{int(nearest - things.begin())});
            // The resting thumb and the tapping one must not be read as a pair that zooms.
            EXPECT_EQ(picture.LocalScale().x, scale);
            Input::Release(1);
            Frames(2);
            Leave();
        }
}

TEST_F(PictureGamesTest, ATapThatSlipsOffAFindHasFoundIt) {
    Open(*model.GetLevelInfo(Differences, 1, 2));
    const auto info = model.getFindDiffLevelInfo(1, 2);
    std::vector<Vec2> outline;
    for (const PicturePoint& point : info->pointsList[0].points)
        outline.push_back(point.At());
    Vec2 edge;
    // Walks to the right one unit at a time and stops at the first point outside the outline.
    while (Collider::Inside(outline, edge))
        edge.x += 1;
    // Comes down 3 units inside that edge. The slip of 13 below then carries the finger over it,
    // after it has rested for 20 frames.
    const Vec2 on = View::ToScreen(Scene::Find(PictureOf(Differences))->ToWorld(info->postList[0].At() + edge - Vec2(3, 0)));
    Input::Press(0, on);
    Frames(20);
    Input::Move(0, on + Vec2(13, 0) * Window::Scale());
    Frames(1);
    Input::Release(0);
    Frames(1);
    EXPECT_EQ(InfoOf(*model.GetLevelInfo(Differences, 1, 2))->findIndex, std::vector{0});
    Leave();
}

// Unless it comes down there to spread the picture.
TEST_F(PictureGamesTest, AThumbBesideAPictureOnlyHoldsThePhone) {
    const Vec2 margin = Window::Size() / 2 + Vec2(-640, 340) * Window::Scale();
    // Moves finger 0 in four equal steps, then lifts it before finger 1. The way is given in units
    // of the layout and scaled to the window here; the start is already in pixels.
    auto pull = [](Vec2 from, Vec2 way) {
        for (float part : {0.25f, 0.5f, 0.75f, 1.f}) {
            Input::Move(0, from + way * (part * Window::Scale()));
            Frames(1);
        }
        Input::Release(0);
        Frames(1);
        Input::Release(1);
        Frames(60);
    };
    for (int type : {Differences, HiddenThings})
        for (int later : {3, 40, 320}) {
            SCOPED_TRACE(std::to_string(type) + ", after " + std::to_string(later));
            Open(*model.GetLevelInfo(type, 1, 2));
            Object& picture = *Scene::Find(PictureOf(type));
            const Vec3 middle = picture.Parent()->Position();
            picture.SendUp("AdjustZoom", Pinched{30, middle});
            Frames(60);
            const float scale = picture.LocalScale().x, before = picture.LocalPosition().x;
            // The thumb on the margin comes first and has rested for 40 frames, so the finger on
            // the picture pushes it as if it were alone: same size, other place.
            Input::Press(1, margin);
            Frames(40);
            Input::Press(0, View::ToScreen(middle));
            Frames(2);
            pull(View::ToScreen(middle), {-80, 0});
            EXPECT_EQ(picture.LocalScale().x, scale);
            EXPECT_LT(picture.LocalPosition().x, before - 50);

            // Now the order is turned round. With a finger already on the picture, the one on the
            // margin makes a pair with it, no matter if it comes after 3, 40 or 320 frames.
            Input::Press(0, View::ToScreen(middle));
            Frames(later);
            Input::Press(1, margin);
            Frames(2);
            // This way leads towards the margin, so the fingers come closer and the picture must
            // shrink.
            pull(View::ToScreen(middle), {-160, 80});
            EXPECT_LT(picture.LocalScale().x, scale) << "two fingers";
            Leave();
        }
}

// Whoever taps everywhere has to wait between two taps, and is shown the magnifier.
TEST_F(PictureGamesTest, WrongTapsFindNothing) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(HiddenThings, 1, 1);
    Open(row);
    auto picture = Scene::Find("FindGoods/view/img/picroot");
    // Five units inside a corner of the picture, where there is nothing to find.
    Vec3 corner = picture->ToWorld({-picture->Size().x / 2 + 5, picture->Size().y / 2 - 5});
    TapAt(corner);
    // This would be a hit, but it follows the wrong tap too closely: it neither finds the thing
    // nor counts as a second error.
    TapAt(picture->Find("hotArea/3")->Position());
    EXPECT_EQ(model.findFaultData->clickErrorTimes, 1);
    EXPECT_TRUE(InfoOf(row)->findIndex.empty());
    for (float apart : {20.f, -20.f}) {  // and looks closer meanwhile
        // Zooms in and out again by the same amount. The 90 frames this takes are also the wait
        // after which a tap counts again.
        picture->Send("AdjustZoom", Pinched{apart, picture->Position()});
        Frames(45);
    }
    TapAt(picture->Find("hotArea/3")->Position());
    // A hit sets the count of wrong taps back to nothing.
    EXPECT_EQ(model.findFaultData->clickErrorTimes, 0);
    EXPECT_EQ(InfoOf(row)->findIndex, std::vector{3});
}

TEST_F(PictureGamesTest, PlayingAgainPaysNothing) {
    for (int type : {Differences, HiddenThings, Jigsaws}) {
        SCOPED_TRACE(type);
        const FindFaultLevelInfo& row = *model.GetLevelInfo(type, 1, 1);
        Open(row);
        Solve(row, 0, row.threeStarNeed);
        // Taken after the first win, so from here on nothing may be added.
        const int coins = game.playInfo->gold;
        auto screen = Scene::Find(type == Differences ? "FindDifferent" : type == HiddenThings ? "FindGoods" : "Puzzle");
        screen->Send("ClickSetBtn");
        Frames(40);
        // No question has to be answered here, unlike in WhatWasFoundIsntLostByASlip, where the
        // jigsaw is only half done.
        Scene::Find("SetPanel")->Send("ClickReset");
        // Long enough for the closing of the first round to appear, if the reset had left it under
        // way.
        Frames(240);
        EXPECT_TRUE(InfoOf(row)->findIndex.empty());
        EXPECT_FALSE(Scene::Find("EndPanel") || screen->Find("view/end")->Shown()) << "before anybody said it was complete";
        Solve(row, 0, row.threeStarNeed);
        EXPECT_EQ(AwaitEnd()->At<Label>("view/coin/num").GetText(), "+0");
        EXPECT_EQ(game.playInfo->gold, coins);
        // The stars stay as they were won, although the picture was emptied in between.
        EXPECT_EQ(InfoOf(row)->starNum, 3);
        Scene::Find("EndPanel")->Destroy();
        Leave();
    }
}

// A pause belongs to its picture, and ends with it.
TEST_F(PictureGamesTest, ThePauseNeverOutlivesItsPicture) {
    for (int type : {Differences, HiddenThings, Jigsaws}) {
        SCOPED_TRACE(type);
        const FindFaultLevelInfo& row = *model.GetLevelInfo(type, 1, 1);
        Open(row);
        Solve(row, 0, row.threeStarNeed);
        Scene::Find(type == Differences ? "FindDifferent" : type == HiddenThings ? "FindGoods" : "Puzzle")->Send("ClickSetBtn");
        // The pause was asked for right after the last thing was found. It must not keep the end
        // from coming, nor still be there afterwards.
        EXPECT_TRUE(AwaitEnd());
        Frames(30);
        EXPECT_FALSE(Scene::Find("SetPanel"));
        Scene::Find("EndPanel")->Destroy();
        Leave();
    }
}

TEST_F(PictureGamesTest, TheBackKeyPutsThePictureAwayAndThenPauses) {
    Open(*model.GetLevelInfo(Jigsaws, 1, 1));
    auto picture = Scene::Find("Puzzle")->Find("close");
    Scene::Find("Puzzle")->Send("ClickShowImage");
    Frames(2);
    BackKey::Press();
    Frames(30);
    // One press does one thing: the picture goes, and the pause doesn't open yet.
    EXPECT_FALSE(picture->Shown() || Scene::Find("SetPanel"));
    BackKey::Press();
    Frames(30);
    EXPECT_TRUE(Scene::Find("SetPanel"));
    Leave();
}

TEST_F(PictureGamesTest, TheMapIsCoveredAndHasItsTuneBackAfterwards) {
    Sounds::PlayMusic("bgm_frost");
    EXPECT_FALSE(PopupQueue::MapCovered());
    DialogManager::Call("OpenFindFaultDlg", 1);
    Frames(30);
    EXPECT_TRUE(PopupQueue::MapCovered()) << "no story begins here";
    // Only has to differ from the tune of the map. What counts is that the level keeps it and that
    // the map's own tune is back after leaving.
    const std::string tune = Sounds::Music();
    EXPECT_NE(tune, "bgm_frost");
    Scene::Find("FindFaultDlg")->Send("ClickChapterItem", 1);
    Frames(30);
    Scene::Find("FindFaultLevelPanel")->Send("ClickLevelItem", 1);
    Frames(60);
    EXPECT_TRUE(Scene::Find<LevelScreen>());
    EXPECT_EQ(Sounds::Music(), tune);
    Leave();
    EXPECT_FALSE(PopupQueue::MapCovered());
    EXPECT_EQ(Sounds::Music(), "bgm_frost");
}

TEST_F(PictureGamesTest, APieceIsPulledOutOfTheListInAnyDirection) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Jigsaws, 1, 1);
    Open(row);
    auto list = Scene::Find("Puzzle/view/list/content");
    Vec3 from = list->ChildAt(0)->Position();
    Input::Press(0, View::ToScreen(from));
    // The first real move goes 1 down and only 0.2 to the left, which Drag avoids by pulling
    // sideways first. Here the finger gets further to the left later on, and the piece has to come
    // along.
    for (Vec3 way : {Vec3(0, 0), Vec3(-0.2f, -1), Vec3(-1, -3), Vec3(-4, -4)}) {
        Input::Move(0, View::ToScreen(from + way));
        Frames(1);
    }
    Input::Release(0);
    Frames(1);
    ASSERT_EQ(InfoOf(row)->waitPieces.size(), 1u);
    // Null when no piece has reached the board, so that the check below fails instead of a null
    // being followed.
    Object* piece = Scene::Find("Puzzle/view/pieceroot")->GetDown<PuzzlePiece>(true) ? &Scene::Find("Puzzle/view/pieceroot")->GetDown<PuzzlePiece>(true)->Owner() : nullptr;
    ASSERT_TRUE(piece);
    EXPECT_LT((piece->Position() - from - Vec3(-4, -4)).XY().Length(), 0.5f) << "it lies where the finger was";
    Leave();
}

// The other thumb has taken hold of it already.
TEST_F(PictureGamesTest, TheNextPieceComesWhenTheFirstIsPutDown) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Jigsaws, 1, 1);
    auto pull = [](int finger, Vec3 to) {
        Input::Move(finger, View::ToScreen(to));
        Frames(2);
    };
    // The second finger either comes when the first piece is already out, or has rested on its own
    // piece for 40 frames before the first is even touched.
    for (bool hasLain : {false, true}) {
        SCOPED_TRACE(hasLain);
        Open(row);
        auto list = Scene::Find("Puzzle/view/list/content");
        const Vec3 first = list->ChildAt(0)->Position(), next = list->ChildAt(1)->Position();
        // The record is kept between the rounds, so pieces of the first may still be loose. All
        // counts below are relative to this.
        const size_t before = InfoOf(row)->waitPieces.size();
        if (hasLain) {
            Input::Press(1, View::ToScreen(next));
            Frames(40);
        }
        Input::Press(0, View::ToScreen(first));
        Frames(1);
        pull(0, first - Vec3(3, 0));
        if (!hasLain)
            Input::Press(1, View::ToScreen(next));
        Frames(1);
        pull(1, next - Vec3(1, 0));
        pull(1, next - Vec3(5, 1));
        // The second finger has pulled its piece well away from the list, but only the first piece
        // is out while that is still held.
        EXPECT_EQ(InfoOf(row)->waitPieces.size(), before + 1);
        Input::Release(0);
        Frames(2);
        // A finger that came later gets its piece as soon as the first is put down. For one that
        // has lain there, the test waits for its next move.
        if (!hasLain) {
            EXPECT_EQ(InfoOf(row)->waitPieces.size(), before + 2) << "at once";
        }
        pull(1, next - Vec3(5, 0));
        ASSERT_EQ(InfoOf(row)->waitPieces.size(), before + 2);
        Input::Release(1);
        Frames(20);
        bool lies = false;
        // Either piece may come first in the list, so it is enough that one of them lies at the
        // finger's last place, 5 to the left of where it started.
        for (const PuzzlePiece* piece : Scene::Find("Puzzle/view/pieceroot")->AllDown<PuzzlePiece>())
            lies |= (piece->Owner().Position() - next + Vec3(5, 0)).XY().Length() < 0.5f;
        EXPECT_TRUE(lies) << "where the finger was";
        Leave();
    }
}

TEST_F(PictureGamesTest, NoPieceGetsLostUnderTheButtons) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Jigsaws, 1, 1);
    const JigsawGrid grid = JigsawGrid::For(row.threeStarNeed);
    auto info = InfoOf(row);
    // The height stays the same, so the place beside the board gets narrower or wider.
    for (int width : {1000, 1334, 1624}) {
        SCOPED_TRACE(width);
        Window::Resize(width, 750);
        Frames(2);
        Open(row);
        auto puzzle = Scene::Find("Puzzle");
        auto board = puzzle->Find("view/pieceroot"), list = puzzle->Find("view/list/content"), buttons = puzzle->Find("right");
        for (const char* button : {"pause", "btn1", "btn2", "fdj"}) {
            Drag(list->ChildAt(0)->Position(), buttons->Find(button)->Position());
            // A piece dropped on a button goes back to the tray, which is full again each time.
            EXPECT_EQ(int(info->poolIndex.size()), grid.Count()) << button;
        }
        // Cells are measured in units of the board; this turns them into those of the world.
        const float unit = board->WorldScale().x;
        Drag(list->ChildAt(0)->Position(), View::Main()->ViewToWorld({0, 0}));
        ASSERT_EQ(info->waitPieces.size(), 1u);
        const int corner = info->waitPieces[0]->name;
        Object* piece = board->Find(std::to_string(grid.RowOf(corner)) + "_" + std::to_string(grid.ColumnOf(corner))).Get();
        // Gives the piece time to come back into view, as it was dropped right in a corner.
        Frames(10);
        const Rect cell{piece->Position().x - grid.cell.x * unit / 2, piece->Position().y - grid.cell.y * unit / 2, grid.cell.x * unit,
                        grid.cell.y * unit};
        // The whole cell has to be visible, not just its middle. The 0.01 allows for rounding.
        const Rect shown = View::ShownNow().Grown(0.01f, 0.01f);
        EXPECT_TRUE(shown.Holds({cell.x, cell.y}) && shown.Holds({cell.x + cell.w, cell.y + cell.h}));

        // Two that hang together stay outside, where a finger reaches them.
        const int next = grid.NeighboursOf(corner).front();
        // Out of the tray first, or the piece would be in two places at once when it is added to
        // the loose ones.
        std::erase(info->poolIndex, next);
        info->waitPieces[0]->trage = {corner, next};
        // The copy takes over the group as well, so each of the two names the other. A group that
        // only one side knows of is split up, as JigsawTest shows.
        auto joined = std::make_shared<PieceInfo>(*info->waitPieces[0]);
        joined->name = next;
        info->waitPieces.push_back(joined);
        for (const auto& loose : info->waitPieces)
            loose->post = {3000, -100, 0};  // out of sight
        // The places were changed in the record only; the board is built from it when the screen
        // opens again.
        Leave();
        Open(row);
        EXPECT_EQ(info->waitPieces.size(), 2u);
        // The objects found before belonged to the screen that was closed.
        board = Scene::Find("Puzzle/view/pieceroot");
        buttons = Scene::Find("Puzzle/right");
        // One of the two is enough, since a finger that takes hold of it moves the whole group.
        EXPECT_TRUE(std::ranges::any_of(info->waitPieces, [&](const auto& loose) {
            return board->ToWorld({loose->post.x, loose->post.y}).x < buttons->Position().x - grid.cell.x * unit / 2;
        }));
        for (const auto& loose : info->waitPieces) {
            // Each is a group of its own now. Out of sight and alone, they go back to the tray,
            // and the next width starts with a full one.
            loose->trage = {loose->name};
            loose->post = {3000, -100, 0};
        }
        Leave();
        Open(row);
        EXPECT_EQ(int(info->poolIndex.size()), grid.Count()) << "single ones are in the tray again";
        Leave();
    }
}

TEST_F(PictureGamesTest, TheyCoverTheMapOnEachScreen) {
    // Two wide windows, a square one and an upright one.
    for (Vec2 size : {Vec2(1260, 540), Vec2(1600, 600), Vec2(750, 750), Vec2(422, 750)}) {
        Window::Resize(int(size.x), int(size.y));
        Frames(2);
        for (int type : {Differences, HiddenThings, Jigsaws}) {
            SCOPED_TRACE(std::to_string(size.x) + ", game " + std::to_string(type));
            Open(*model.GetLevelInfo(type, 1, 1));
            const Object& screen = Scene::Find<LevelScreen>()->Owner();
            for (Vec2 corner : {Vec2(2, 2), Vec2(2, size.y - 2), Vec2(size.x - 2, 2), size - Vec2(2, 2)}) {
                Input::Press(0, corner);
                Frames(1);
                // What lies under the finger has to belong to the level's screen, or a tap near
                // the edge would reach the map behind it.
                EXPECT_TRUE(Touches::At(0).over && Touches::At(0).over->IsUnder(screen)) << corner.x << ' ' << corner.y;
                // Cancelled instead of released, so that a press in a corner doesn't end as a tap
                // on whatever is there.
                Input::Cancel(0);
                Frames(1);
            }
            Leave();
        }
    }
}

// A lesson's sheet lets taps through at one place only: it must never be left over a screen without a way on.
TEST_F(PictureGamesTest, NoLessonLocksAnybodyIn) {
    // This step wants a magnifier used. With none left it could never be finished, so the sheet
    // must not come up at all.
    model.findFaultData->differentguidindex = 1;
    model.findFaultData->fdjNum = 0;
    Open(*model.GetLevelInfo(Differences, 1, 1));
    EXPECT_FALSE(Scene::Find("FindDifferent")->Find("guidebase")->Active()) << "there is no magnifier to use";
    Leave();

    // Whoever finds everything without a closer look
    model.findFaultData->findgoodguideindex = 2;
    const FindFaultLevelInfo& row = *model.GetLevelInfo(HiddenThings, 1, 1);
    Open(row);
    auto guide = Scene::Find("FindGoods")->Find("guidebase");
    EXPECT_TRUE(guide->Active());
    // Finds all things although the lesson still waits for a closer look. The sheet has to go by
    // itself once the picture is complete.
    Solve(row, 0, row.threeStarNeed);
    ASSERT_EQ(InfoOf(row)->starNum, 3);
    EXPECT_FALSE(guide->Active());
    AwaitEnd()->Destroy();
    Leave();
}

TEST_F(PictureGamesTest, TheFirstPicturesLessonOnlyEndsForWhoTapsTheDark) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Differences, 1, 1);
    const int magnifiers = model.findFaultData->fdjNum;
    for (int step : {0, 1}) {
        SCOPED_TRACE(step);
        model.findFaultData->differentguidindex = step;
        Open(row);
        const Vec3 dark = Scene::Find("FindDifferent/view/root/k1/img1")->ToWorld({-200, -150});
        // Too early: Open has only run 80 frames. After 300 more the same tap ends the lesson,
        // from step 0 as well as from step 1, and no magnifier is spent on it.
        TapAt(dark);
        EXPECT_EQ(model.findFaultData->differentguidindex, step) << "nobody has read that yet";
        Frames(300);
        TapAt(dark);
        Frames(60);
        EXPECT_EQ(model.findFaultData->differentguidindex, 2);
        EXPECT_EQ(model.findFaultData->fdjNum, magnifiers);
        InfoOf(row)->findIndex.clear();
        Solve(row, 0, row.threeStarNeed);
        EXPECT_EQ(int(InfoOf(row)->findIndex.size()), row.threeStarNeed) << "nothing is in the way";
        AwaitEnd()->Destroy();
        Leave();
        // The picture has to be unsolved again for the second round.
        InfoOf(row)->findIndex.clear();
    }
}

// The lesson's sheet lets both fingers through.
TEST_F(PictureGamesTest, ACloserLookIsLearnedWithTwoFingers) {
    // A reference to the game's own counter, so the checks below see each step the lesson takes.
    int& step = model.findFaultData->findgoodguideindex = 2;
    Open(*model.GetLevelInfo(HiddenThings, 1, 1));
    auto picture = Scene::Find("FindGoods/view/img/picroot");
    Vec2 middle = View::ToScreen(picture->Position());
    auto pinch = [=](float from, float to) {
        const float back = from < to ? -1 : 1;
        Input::Press(0, middle);
        Input::Press(1, middle + Vec2(from, 0));
        Frames(1);
        // From 40 to 120 the distances are 80, 120, 114, 118 and 112; from 120 to 40 they are 80,
        // 40, 46, 42 and 48. The tremble back at the end must not undo the step.
        for (float apart : {(from + to) / 2, to, to + back * 6, to + back * 2, to + back * 8}) {  // they tremble
            Input::Move(1, middle + Vec2(apart, 0));
            Frames(1);
        }
        Input::Release(1);
        Frames(1);
        Input::Release(0);
        Frames(90);
    };
    float whole = picture->LocalScale().x;
    pinch(40, 120);
    EXPECT_EQ(step, 3);
    EXPECT_GT(picture->LocalScale().x, whole * 1.4f);
    // Step 3 asks for a find in the enlarged picture, and step 4 for zooming out again.
    TapAt(picture->Find("hotArea/4")->Position());
    Frames(90);
    EXPECT_EQ(step, 4);
    pinch(120, 40);
    EXPECT_EQ(step, 5);
    EXPECT_NEAR(picture->LocalScale().x, whole, 0.01f);
    Leave();
}

// Who has one thumb taps on the words when they could be read, and a pause is possible at any time.
TEST_F(PictureGamesTest, ACloserLookIsLearnedWithOneThumb) {
    int& step = model.findFaultData->findgoodguideindex = 2;
    Open(*model.GetLevelInfo(HiddenThings, 1, 1));
    auto screen = Scene::Find("FindGoods"), picture = screen->Find("view/img/picroot");
    const float whole = picture->LocalScale().x;
    auto tapWords = [=] {
        TapAt(screen->Find("guidebase/step1")->Position());
        Frames(90);
    };
    tapWords();
    EXPECT_EQ(step, 2) << "nobody has read that yet";
    // The pause button has to work while the lesson's sheet is up.
    TapAt(screen->Find("right/pause")->Position());
    Frames(40);
    ASSERT_TRUE(Scene::Find("SetPanel"));
    Scene::Find("SetPanel")->Send("CickBtnCloseEvent");
    Frames(300);
    // Tapping the words does what the two fingers would have done: the picture grows as well as
    // the step.
    tapWords();
    EXPECT_EQ(step, 3);
    EXPECT_GT(picture->LocalScale().x, whole * 1.4f);
    TapAt(picture->Find("hotArea/4")->Position());
    Frames(300);
    // The find has led to step 4, so this tap zooms out again and brings step 5. The next one ends
    // the lesson.
    tapWords();
    EXPECT_EQ(step, 5);
    EXPECT_NEAR(picture->LocalScale().x, whole, 0.01f);
    tapWords();
    EXPECT_EQ(step, 6);
    EXPECT_FALSE(screen->Find("guidebase")->Active());
    Leave();
}

TEST_F(PictureGamesTest, OneMagnifierShowsAThingAsLongAsItBlinks) {
    for (int type : {Differences, HiddenThings}) {
        SCOPED_TRACE(type);
        const auto row = model.GetLevelInfo(type, 1, 2);
        Open(*row);
        // With thing 0 out of the way, the magnifier has to choose thing 1.
        Find(*row, 0, 1);
        const int magnifiers = model.findFaultData->fdjNum;
        // Clicks every 10 frames for 180 frames, all while the thing is still being shown. Only
        // the first click may cost a magnifier.
        for (int i = 0; i < 18; ++i) {
            Frames(10);
            Scene::Find<LevelScreen>()->ClickFdjBtn();
        }
        EXPECT_EQ(magnifiers - model.findFaultData->fdjNum, 1);
        if (type == HiddenThings) {
            EXPECT_EQ(Scene::Find(PictureOf(type))->Find("hotArea")->ChildAt(1)->At<Image>("img").GetLook(), Look::Blink)
                << "the first that isn't found yet";
        }
        Leave();
    }
}

// Pushed out of sight it would leave all dark.
TEST_F(PictureGamesTest, PicturesStayWhereTheyAreWhileTheMagnifierShinesOnThem) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Differences, 1, 2);
    Open(row);
    Object *picture = Scene::Find("FindDifferent/view/root/k1/img1"), *frame = picture->Parent();
    auto swipe = [=] {
        // Starts from the frame, which keeps its place, and not from the picture that is being
        // pushed.
        const Vec2 from = View::ToScreen(frame->Position());
        Input::Press(0, from);
        for (float way : {30.f, 90.f, 150.f}) {
            Frames(1);
            Input::Move(0, from + Vec2(0, -way) * Window::Scale());
        }
        Frames(1);
        Input::Release(0);
        Frames(1);
    };
    // Enlarged first, so that there is room to push the picture within its frame.
    picture->SendUp("AdjustZoom", Pinched{60, frame->Position()});
    Scene::Find<LevelScreen>()->ClickFdjBtn();
    // The picture may still be moved now. The lit thing must nevertheless be inside the frame
    // afterwards, which is checked further down.
    swipe();  // before it shines
    Frames(60);
    ASSERT_TRUE(Scene::Find("FindDifferent/view/fdjmask"));
    const Vec3 place = picture->LocalPosition();
    const float scale = picture->LocalScale().x;
    swipe();
    // A pinch must be refused just like a swipe.
    picture->SendUp("AdjustZoom", Pinched{10, frame->Position()});
    EXPECT_EQ(picture->LocalPosition(), place);
    EXPECT_EQ(picture->LocalScale().x, scale);
    auto shown = picture->Find("hotArea/0");
    EXPECT_TRUE(frame->Box().Holds(frame->ToLocal(shown->Position())));
    // Finding the lit thing ends the light, and after that the same swipe works again.
    TapAt(shown->Position());
    EXPECT_EQ(InfoOf(row)->findIndex, std::vector{0});
    swipe();
    EXPECT_NE(picture->LocalPosition(), place) << "it is light again";
    Leave();
}

// The closing line stays until it can have been read, or a tap goes on. From a chapter's last picture a button leads back.
TEST_F(PictureGamesTest, TheClosingLineIsRead) {
    for (int type : {Differences, HiddenThings, Jigsaws}) {
        SCOPED_TRACE(type);
        // The last picture of the chapter, so there is no next one: its button stays hidden and
        // the way leads back to the chapter.
        const FindFaultLevelInfo& row = *model.GetLevelList(type, 1).back();
        for (bool taps : {false, true}) {
            Open(row);
            Object* screen = &Scene::Find<LevelScreen>()->Owner();
            Solve(row, 0, row.threeStarNeed);
            for (int i = 0; i < 400 && !screen->Find("view/end")->Shown(); ++i)
                Frames(1);
            // With a tap the panel is there after these 40 frames. Without one it must still be
            // missing after 130, as the line is being read.
            Frames(40);
            if (taps)
                TapAt(screen->Find("view")->Position());
            else
                Frames(90);
            EXPECT_EQ(Scene::Find("EndPanel") != nullptr, taps);
            AwaitEnd()->Send("ClickClose");
            Frames(60);
            EXPECT_FALSE(screen->Find("right/nextBtn")->Shown());
            TapAt(screen->Find("right/chapterBtn")->Position());
            Frames(30);
            ASSERT_TRUE(Scene::Find("FindFaultLevelPanel"));
            Scene::Find("FindFaultLevelPanel")->Destroy();
            // Emptied for the second round, which has to solve the same picture from the
            // beginning.
            InfoOf(row)->findIndex.clear();
            InfoOf(row)->poolIndex.clear();
            Frames(1);
        }
    }
}

// Its gift would hang out of sight.
TEST_F(PictureGamesTest, TheGalleryOpensOnAChapterWhoseGiftWaits) {
    // Stars are written straight into the records; nothing has to be played for the chapter to be
    // complete.
    for (const auto& row : model.GetLevelList(Differences, 2))
        InfoOf(*row)->starNum = 3;
    model.findFaultData->openPuzzle = 1;
    ASSERT_TRUE(model.RewardWaits(Differences, 2));
    DialogManager::Call("OpenFindFaultDlg", 1);
    Frames(30);
    auto hall = Scene::Find("FindFaultDlg"), card = hall->Find("view/content/chapter2");
    // The card of chapter 2 is in the middle of the hall, to within one unit, instead of that of
    // chapter 1.
    EXPECT_NEAR(hall->ToLocal(card->Position()).x, 0, 1);
    EXPECT_TRUE(card->Find("play")->Shown());
    EXPECT_FALSE(hall->Find("view/content/chapter1/play")->Shown());
    hall->Destroy();
}

// What was won since the player stood here last is painted before their eyes.
TEST_F(PictureGamesTest, ThePainterGoesOnWithNewStars) {
    auto stars = [] { return Scene::Find("FindFaultLevelPanel/studio/stars/bar/text")->Get<Label>()->GetText(); };
    // The first visit leaves 0 as the number last seen. The second therefore starts at 0 too,
    // although 3 are won by then, and counts up while the player watches.
    for (int won : {0, 3}) {
        InfoOf(*model.GetLevelInfo(HiddenThings, 1, 1))->starNum = won;
        DialogManager::Call("OpenFindFaultLevelDlg", "2,1");
        Frames(10);
        EXPECT_EQ(stars(), "0/12");
        Frames(240);
        EXPECT_EQ(stars(), std::to_string(won) + "/12");
        Scene::Find("FindFaultLevelPanel")->Destroy();
        Frames(1);
    }
}

TEST_F(PictureGamesTest, WhatWasFoundIsntLostByASlip) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Jigsaws, 1, 1);
    Open(row);
    Solve(row, 0, 2);
    // The order matters: the check at the top of the second round shows that cancelling has kept
    // both pieces, before the other answer takes them away.
    for (const char* answer : {"cancelBtn", "okBtn"}) {
        EXPECT_EQ(InfoOf(row)->findIndex.size(), 2u);
        // After cancelling, the pause may still be open and is then used again.
        if (!Scene::Find("SetPanel"))
            Scene::Find("Puzzle")->Send("ClickSetBtn");
        Frames(40);
        Scene::Find("SetPanel")->Send("ClickReset");
        Frames(40);
        ASSERT_TRUE(DialogManager::IsOpen("QuestionDlg"));
        Scene::Find("QuestionDlg")->Find("view/" + std::string(answer))->Get<Button>()->Click();
        Frames(40);
    }
    EXPECT_TRUE(InfoOf(row)->findIndex.empty());
    Leave();
}

TEST_F(PictureGamesTest, AJigsawBeginsAnewWhileAPieceIsInTheHand) {
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Jigsaws, 1, 1);
    Open(row);
    auto puzzle = Scene::Find("Puzzle"), list = puzzle->Find("view/list/content");
    Vec3 from = list->ChildAt(0)->Position();
    Input::Press(0, View::ToScreen(from));
    Frames(1);
    Input::Move(0, View::ToScreen(from - Vec3(2, 0)));
    Frames(1);
    ASSERT_EQ(InfoOf(row)->waitPieces.size(), 1u);
    // The finger stays down from here through the pause, the question and the reset.
    puzzle->Send("ClickSetBtn");
    Frames(40);
    Scene::Find("SetPanel")->Send("ClickReset");
    Frames(40);
    ASSERT_TRUE(DialogManager::IsOpen("QuestionDlg")) << "a piece lies on the board";
    Scene::Find("QuestionDlg/view/okBtn")->Get<Button>()->Click();
    Frames(1);
    // The finger moves and lets go of a piece that is back in the tray by now. That must not put
    // it among the loose ones again.
    Input::Move(0, View::ToScreen(from - Vec3(3, 0)));
    Frames(1);
    Input::Release(0);
    Frames(30);
    EXPECT_TRUE(InfoOf(row)->waitPieces.empty());
    EXPECT_EQ(int(InfoOf(row)->poolIndex.size()), row.threeStarNeed);
    Leave();
}

// The pieces are cut while the screen is already there.
TEST_F(PictureGamesTest, AnEarlyMagnifierIsNotLost) {
    Drawing::patience = 0.004f;  // as on a phone: the picture comes when it comes
    const FindFaultLevelInfo& row = *model.GetLevelInfo(Jigsaws, 1, 1);
    // Not through Open, whose 80 frames would give the cutting time to finish before the click.
    LevelScreen::ShowLevel(row.type, row.chapter, row.level);
    Frames(1);
    const int magnifiers = model.findFaultData->fdjNum;
    Scene::Find("Puzzle")->Send("ClickFdjBtn");
    // It is static and would slow down later tests as well, so it is set back.
    Drawing::patience = 0;
    Frames(80);
    auto info = InfoOf(row);
    EXPECT_EQ(int(info->poolIndex.size() + info->findIndex.size()), row.threeStarNeed);
    // What was spent has to match what was laid, one magnifier for one piece.
    EXPECT_EQ(magnifiers - model.findFaultData->fdjNum, int(info->findIndex.size()));
    Leave();
}
