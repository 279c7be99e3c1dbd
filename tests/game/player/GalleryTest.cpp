/*
 * Tries the picture games by setting the player and the stars directly, then asking the model for
 * states or opening the real windows. The tests share one fixture: Player sets friends, level and
 * lands, GiveStars writes a level's record, and PassVideos lets videos end at once. Some tests
 * check rules alone, others send clicks to windows and must destroy them before opening them
 * again. The last one looks through the content itself.
 */
#include <algorithm>

#include "engine/draw/Drawing.h"
#include "game/net/AdManager.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/player/gallery/LevelScreen.h"
#include "game/player/gallery/Locks.h"
#include "game/player/gallery/PictureChapters.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"
#include "tests/game/ui/PlayerTest.h"

namespace {
class GalleryTest : public PlayerTest, public Living {
protected:
    // Sets all three at once: without the last argument no land is open, whatever an earlier call
    // gave.
    void Player(int friends, int playerLevel, std::vector<int> lands = {}) {
        game.playInfo->roleLevel = friends;
        game.playInfo->playerLevel = playerLevel;
        game.playInfo->openMapTypeList = std::move(lands);
    }
    void GiveStars(int type, int chapter, int level, int stars = 3) {
        model.GetFindFualtInfo(type, chapter, level, true)->starNum = stars;
    }
    // Every video is over at once.
    void PassVideos() {
        AdManager::noAdsPass();  // the pass has been offered
        AdManager::noAdsPass.Add(1, this, [] { return 2; });
    }
    FindFaultDataCtl& model = FindFaultDataCtl::Instance();
};
}

TEST_F(GalleryTest, ALevelSaysWhatItStillNeeds) {
    struct Case {
        int friends, playerLevel;
        std::vector<int> lands;
        int starBefore, type, chapter, level;
        LevelState state;
    };
    // Neighbouring cases differ in little, to show what decides. In chapter 11 a player of level 9
    // is held back despite friends and stars, while level 10 with one star and no friend is
    // enough.
    const Case cases[] = {
        {0, 1, {}, 0, Differences, 1, 1, Open},          {0, 1, {}, 0, Differences, 1, 2, NeedsStar},
        {0, 1, {}, 1, Differences, 1, 2, Open},          {0, 1, {1, 2}, 3, Differences, 1, 3, NeedsLand},
        {0, 1, {4}, 0, Differences, 1, 3, NeedsStar},    {0, 1, {4}, 1, Differences, 1, 3, Open},
        {9, 9, {}, 3, Differences, 11, 3, NeedsLevel},   {0, 10, {}, 1, Differences, 11, 3, Open},
        {9, 40, {}, 3, Differences, 102, 3, NeedsVideo}, {9, 40, {}, 3, Differences, 102, 4, NoSuchLevel},
        {9, 40, {}, 3, Jigsaws, 77, 1, NoSuchLevel},
    };
    for (const Case& row : cases) {
        SCOPED_TRACE(model.Key(row.type, row.chapter, row.level));
        Player(row.friends, row.playerLevel, row.lands);
        // A level opens with a star in the one before it, so the stars go there. For level 1 that
        // is a level 0 with no stars.
        GiveStars(row.type, row.chapter, row.level - 1, row.starBefore);
        EXPECT_EQ(model.GetLevelState(row.type, row.chapter, row.level), row.state);
    }
    // The key is type, chapter, level. The type is part of it, so the same numbers in the other
    // game stay locked.
    model.findFaultData->unlockedCdLevel = {"1,102,3"};
    EXPECT_EQ(model.GetLevelState(Differences, 102, 3), Open);
    EXPECT_EQ(model.GetLevelState(HiddenThings, 102, 3), NeedsVideo) << "the other game's level";
}

TEST_F(GalleryTest, ChaptersAppearAndCallAsThePlayerGetsOn) {
    // The model gives the chapters of a game, and this leaves those which the player gets to see.
    auto listed = [this](int type) {
        std::vector<int> chapters = model.GetChapterByType(type);
        std::erase_if(chapters, [=](int chapter) { return !PictureChapters::IsListed(type, chapter); });
        return chapters;
    };
    // Locked chapters are listed as well, but not all of them: with one friend chapter 2 is shown
    // and 3 isn't. The second friend opens 2, and 3 comes into the list.
    Player(1, 3);
    EXPECT_EQ(listed(Differences), (std::vector{1, 2, 11, 101}));
    EXPECT_EQ(PictureChapters::StateOf(Differences, 2), NeedsFriend);
    EXPECT_EQ(PictureChapters::StateOf(Differences, 11), NeedsLevel);
    EXPECT_FALSE(PictureChapters::IsNew(Differences, 2));
    EXPECT_TRUE(PictureChapters::IsNew(HiddenThings, 1)) << "the first friend opens it";
    Player(2, 7);
    EXPECT_EQ(listed(Differences), (std::vector{1, 2, 3, 11, 101}));
    EXPECT_TRUE(PictureChapters::IsNew(Differences, 2));
    EXPECT_TRUE(PictureChapters::Calls(Differences));
    // Making a level's record is what counts as having looked at its chapter.
    model.GetFindFualtInfo(Differences, 2, 1, true);
    model.GetFindFualtInfo(Differences, 11, 1, true);
    EXPECT_FALSE(PictureChapters::Calls(Differences)) << "both were looked at";
    PassVideos();
    Frames(1);  // what was to be saved is
    Locks::OpenUnlockedWatchCd("1,101", [] {});
    Scene::Find("UnlockedWatchCd")->Send("ClickWatchCd");
    Frames(60);
    // Reads the saved data over the one in memory, so the chapter is open only if the unlocking
    // was really saved.
    model.findFaultData.Read();
    EXPECT_EQ(PictureChapters::StateOf(Differences, 101), Open) << "and stays so";
    EXPECT_EQ(listed(Differences).back(), 102);
    EXPECT_EQ(PictureChapters::StateOf(Differences, 102), NeedsVideo);
}

TEST_F(GalleryTest, AChestOpensOnceAllItsStarsAreThere) {
    Player(2, 7);
    // Tells whether the window is still there after the tap: a chest that pays closes it.
    // Otherwise it is destroyed here, so that each call begins the same way.
    auto tapBox = [] {
        DialogManager::Call("OpenFindFaultDlg", int(Differences));
        Frames(60);
        Scene::Find("FindFaultDlg")->Send("ClickBox", 1);
        Frames(2);
        bool open = Scene::Find("FindFaultDlg");
        LevelScreen::CloseAll();
        if (open)
            Scene::Find("FindFaultDlg")->Destroy();
        Frames(1);
        return open;
    };
    // Three levels with 3 stars and a fourth with 2 make 11, one short of the 12 that open the
    // chest.
    for (int level = 1; level < 4; ++level)
        GiveStars(Differences, 1, level);
    GiveStars(Differences, 1, 4, 2);
    const int before = game.playInfo->gold;
    EXPECT_TRUE(tapBox()) << "it only tells what is in it";
    EXPECT_EQ(game.playInfo->gold, before);
    GiveStars(Differences, 1, 4, 3);
    EXPECT_TRUE(PictureChapters::Calls(Differences));
    EXPECT_FALSE(tapBox());
    EXPECT_EQ(game.playInfo->gold, before + 150);
    // The window stays open and the gold stays at 150 more, as a chest pays only once.
    EXPECT_TRUE(tapBox());
    EXPECT_EQ(game.playInfo->gold, before + 150);
}

TEST_F(GalleryTest, ItsWallsAreHungAnewWhenAPhoneIsFolded) {
    struct Case { const char *opener, *key, *screen, *part; };
    for (const Case& c : {Case{"OpenFindFaultDlg", "1", "FindFaultDlg", "view/content/chapter1"},
                          {"OpenFindFaultLevelDlg", "3,1", "FindFaultLevelPanel", "levels"}}) {
        SCOPED_TRACE(c.screen);
        auto place = [&] {
            // Puts the scale on top of the depth, so that one distance compares both place and
            // size.
            Frames(60);
            auto part = Scene::Find(c.screen)->Find(c.part);
            return part->Position() + Vec3(0, 0, part->WorldScale().x);
        };
        // A key of one character has its closing zero at index 1 and goes as a number. "3,1" is
        // longer and goes as text.
        auto open = [&] { c.key[1] ? DialogManager::Call(c.opener, std::string(c.key)) : DialogManager::Call(c.opener, 1); };
        for (int width : {1334, 1000, 1624}) {
            open();
            // Called for its 60 frames: the window must have settled before the size changes under
            // it.
            place();
            Window::Resize(width, 750);
            const Vec3 folded = place();
            Scene::Find(c.screen)->Destroy();
            Frames(1);
            open();
            // A window that was open while the width changed must look like one opened at that
            // width.
            EXPECT_LT((folded - place()).Length(), 0.02f) << width;
            Scene::Find(c.screen)->Destroy();
            Frames(1);
        }
    }
}

// An unfinished one ends in strokes, each drawn in many pieces.
TEST_F(GalleryTest, APaintingIsWholeWithItsLastStar) {
    constexpr int kStrokes = 100;
    auto pieces = [this](int type, int chapter, int starsMissing) {
        // Only the first level lacks stars, so the two pictures compared differ by no more than
        // that.
        for (const auto& row : model.GetLevelList(type, chapter))
            GiveStars(type, chapter, row->level, row->level == 1 ? 3 - starsMissing : 3);
        DialogManager::Call("OpenFindFaultLevelDlg", FindFaultDataCtl::Key(type, chapter));
        Frames(240);
        // Drawing is switched on for two frames only, so that there is a last frame whose pieces
        // can be counted.
        App::SetBlind(false);
        Frames(2);
        App::SetBlind(true);
        Scene::Find("FindFaultLevelPanel")->Destroy();
        Frames(1);
        return Drawing::LastFrame().quads;
    };
    for (auto [type, chapter] : {std::pair(Differences, 1), {Differences, 11}, {HiddenThings, 2}, {Jigsaws, 1}})
        EXPECT_GT(pieces(type, chapter, 1), pieces(type, chapter, 0) + kStrokes) << FindFaultDataCtl::Key(type, chapter);
}

TEST_F(GalleryTest, MagnifiersComeFromVideosAndTheShopButNotWithoutARest) {
    Clock::SetNow(1'800'000'000);
    Player(2, 7);
    PassVideos();
    model.findFaultData->differentguidindex = 9;
    model.findFaultData->fdjNum = 1;
    LevelScreen::ShowLevel(Differences, 1, 1);
    Frames(60);
    auto tap = [] {
        Clock::Shift(10);  // longer than one lasts
        Scene::Find("FindDifferent")->Send("ClickFdjBtn");
        Frames(30);
        if (auto light = Scene::Find("FindDifferent/view/fdjmask"))
            light->SetActive(false);  // what it shows is found
    };
    // A reference into the data, so it follows each tap.
    int& left = model.findFaultData->fdjNum;
    // The one in stock is used up, the second tap gets one by video, the third uses that, and the
    // fourth finds the video resting: 0, 1, 0, 0.
    tap();
    EXPECT_EQ(left, 0);
    tap();
    EXPECT_EQ(left, 1) << "a video brings one";
    tap();
    tap();
    EXPECT_EQ(left, 0) << "and the next one rests";
    // The clock goes far back, yet the rest left is 300 seconds and not the years in between.
    // After 301 the next video brings one.
    Clock::SetNow(1'700'000'000);
    EXPECT_EQ(model.findFaultData->GetCdLeftTime(), 300);
    Clock::Shift(301);
    tap();
    EXPECT_EQ(left, 1);
    // Bought ones are added to the one that is there: 1 + 5 are 6.
    Rewards::Grant(Rewards::Read("2728,5"));
    EXPECT_EQ(left, 6);
}

// As many finds as its stars ask for, each large enough for a thumb
TEST_F(GalleryTest, EveryPictureIsFair) {
    for (int type : {Differences, HiddenThings})
        for (int chapter : model.GetChapterByType(type))
            for (const auto& row : model.GetLevelList(type, chapter)) {
                SCOPED_TRACE(model.Key(type, chapter, row->level));
                // The two games keep their areas in different tables, and the calls take chapter
                // and level in opposite order.
                const auto& sizes = type == Differences ? model.getFindDiffLevelInfo(chapter, row->level)->sizeList
                                                        : model.GetFindGoodHotAreaInfo(row->level, chapter)->sizeList;
                EXPECT_EQ(int(sizes.size()), row->threeStarNeed);
                // The shorter side decides: an area of 200 by 50 would fail.
                for (const PicturePoint& size : sizes)
                    EXPECT_GE(std::min(size.x, size.y), 56);
            }
}
