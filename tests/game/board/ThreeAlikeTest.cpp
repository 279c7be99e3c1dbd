// Which of three alike one takes, on a bed of five cells by five.
#include "game/board/ThreeAlike.h"

#include "Garden.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Collider.h"
#include "game/board/UseBaoshi.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"

namespace {
// Each is what three of the one before it merge into: three 320 give a 330, three 330 give a 340.
constexpr const char *kDrop = "320", *kPail = "330", *kWell = "340";

// Works with two maps. Map() is the garden on the screen, with real things that can be carried or
// covered. Saved() is the player's land, of which only the record exists here, so tests can fill
// it with cells far beyond the garden's bed.
class ThreeAlikeTest : public GardenTest {
protected:
    static void PutAll(const std::string& itemId, const std::vector<Cell>& cells) {
        for (Cell cell : cells)
            Put(itemId, cell);
        Frames(2);
    }
    // A new ThreeAlike is made for each question, so that it sees the board as it is now. What
    // Next remembers of earlier looks outlives the object; that is how one call can go on from the
    // last.
    static Cell First() { return Cell::Of(ThreeAlike(Map()).First()); }
    // As players do who overlook what lies further away
    static void DropOnNearest(const std::string& cell) {
        auto thing = Board().GetItemByLocal(cell)->Get<BaseMoveCtl>();
        auto others = Board().GetObjsWithOutSelf(thing->Info()->itemId, &thing->Owner());
        // Nearness goes by position, not by cells. There must be at least one other of the kind,
        // since the result of min_element is used unchecked.
        const auto way = [&](const Object* other) { return (other->Position() - thing->Owner().Position()).Length(); };
        thing->CarryTo(Cell::Of((*std::ranges::min_element(others, {}, way))->Get<BaseMoveCtl>()->Tile()->localPos));
        Frames(40);
    }
    // The player's land, while the garden is shown
    static GameMapInfoManager& Saved() { return GlobalManager::mainMapCtl(); }
    // Writes straight into the record and makes no things. Cells from earlier calls stay, so a
    // test can add to what it has saved.
    static void Save(const std::string& itemId, const std::vector<Cell>& cells) {
        for (Cell cell : cells) {
            auto tile = std::make_shared<MapTileInfo>();
            tile->localPos = cell.Key();
            tile->itemId = itemId;
            Saved().m_openDic[cell.Key()] = tile;
        }
    }
    void SetUp() override {
        GardenTest::SetUp();
        // Starts with an empty land, so that only what a test saves itself can be found there.
        Saved().m_openDic.Clear();
    }
};
}

// Each is dropped onto the nearest of the others, which merges at once, wherever it is let go.
TEST_F(ThreeAlikeTest, TheOneThatMergesIsTakenAndThenTheNextOne) {
    struct Case {
        const char* what;
        std::vector<Cell> lie, shown;
    };
    // Three must lie side by side to merge. With drops at (0, 0), (1, 0) and (2, 0), taking the
    // middle one away parts the other two, so only the ends are shown. With a pair and one apart,
    // the single one comes first, then the cell of the pair it goes to, then the single one again.
    const Case cases[] = {
        {"two are too few", {{0, 0}, {1, 0}}, {{}}},
        {"the middle one of three merges with nothing", {{1, 0}, {2, 0}, {0, 0}}, {{0, 0}, {2, 0}, {0, 0}}},
        {"one of a pair doesn't either, but it is where the third goes", {{0, 0}, {1, 0}, {4, 2}}, {{4, 2}, {1, 0}, {4, 2}}},
        {"the nearer of two", {{0, 0}, {1, 0}, {4, 2}, {3, 0}}, {{3, 0}, {1, 0}, {4, 2}, {3, 0}}},
        {"one that would be dropped onto the single one in vain comes later", {{0, 0}, {1, 0}, {2, 0}, {4, 2}}, {{4, 2}, {2, 0}, {0, 0}}},
        {"the two nearest come together first", {{0, 0}, {3, 1}, {4, 3}}, {{4, 3}, {3, 1}, {0, 0}, {4, 3}}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        Board().RemoveAllItemById(kDrop);
        Frames(2);
        EXPECT_EQ(ThreeAlike(Map()).Next(), "");
        PutAll(kDrop, one.lie);
        for (Cell cell : one.shown)
            EXPECT_EQ(ThreeAlike(Map()).Next(), cell == Cell{} && one.lie.size() < 3 ? "" : cell.Key());
    }
}

// Two lie here and two there: who drops one onto its neighbour has done as told, and is shown the others.
TEST_F(ThreeAlikeTest, WhoHasPutOneDownInVainIsShownWhereItGoes) {
    PutAll(kDrop, {{0, 0}, {1, 0}, {3, 4}, {4, 4}});
    ASSERT_EQ(ThreeAlike(Map()).Next(), (Cell{3, 4}.Key()));
    // The nearest to (3, 4) is its own neighbour (4, 4). That makes only two side by side, so
    // nothing merges and all four drops are still there.
    DropOnNearest(Cell{3, 4}.Key());
    EXPECT_EQ(ThreeAlike(Map()).Next(), (Cell{1, 0}.Key()));
}

// They were told to put two side by side, at the middle one of three in a row.
TEST_F(ThreeAlikeTest, WhoHasBroughtOneThereIsShownTheNextOne) {
    PutAll(kDrop, {{0, 0}, {1, 0}, {4, 2}});
    ASSERT_EQ(ThreeAlike(Map()).Next(), (Cell{4, 2}.Key()));
    // Being put down on a free cell doesn't merge it: three now lie in a row at (0, 0), (1, 0) and
    // (2, 0). The next one shown is the other end, not the one just carried.
    Board().GetItemByLoacl({4, 2})->Get<BaseMoveCtl>()->CarryTo({2, 0});
    Frames(40);
    const ThreeAlike likes(Map());
    const std::string next = likes.Next();
    EXPECT_EQ(next, (Cell{0, 0}.Key()));
    EXPECT_TRUE(likes.Merges(next));
}

// They went round the same four for ever.
TEST_F(ThreeAlikeTest, WhoWasLedToAKindThreeTimesInVainIsLedToOthers) {
    PutAll(kDrop, {{0, 0}, {1, 0}, {3, 4}, {4, 4}});
    PutAll(kPail, {{0, 2}, {2, 2}, {4, 2}});
    // The drops lie in two pairs, and each is dropped onto its own neighbour, so three looks bring
    // nothing. The pails then need two: the first brings two together, the second adds the third
    // and makes the kWell checked below. After that only the drops are left to show.
    for (const char* kind : {kDrop, kDrop, kDrop, kPail, kPail, kDrop}) {
        const std::string cell = ThreeAlike(Map()).Next();
        EXPECT_EQ(At(Cell::Of(cell)), kind);
        DropOnNearest(cell);
    }
    EXPECT_EQ(Board().GetItemListById(kWell).size(), 1u);
}

TEST_F(ThreeAlikeTest, WhoAsksAgainIsShownWhereItGoesAndLedBackToItBeforeOtherKinds) {
    PutAll(kDrop, {{0, 0}, {1, 0}, {4, 2}});
    PutAll(kPail, {{0, 2}, {2, 2}, {4, 4}});
    // Three looks go to the drops: the single one, where it goes, and the single one again. The
    // fourth turns to the pails. BeginAnew clears that memory, and so the drops come first once
    // more.
    for (Cell cell : {Cell{4, 2}, Cell{1, 0}, Cell{4, 2}, Cell{4, 4}})
        EXPECT_EQ(ThreeAlike(Map()).Next(), cell.Key());
    ThreeAlike::BeginAnew();
    EXPECT_EQ(ThreeAlike(Map()).Next(), (Cell{4, 2}.Key()));
}

// They had done as told, and were led to other things.
TEST_F(ThreeAlikeTest, WhoHasPutTwoSideBySideIsLedToTheThird) {
    PutAll(kDrop, {{0, 0}, {3, 1}, {4, 3}});
    PutAll(kPail, {{0, 2}, {0, 4}, {2, 4}});
    for (int looks = 0; looks < 3; ++looks)
        EXPECT_EQ(At(Cell::Of(ThreeAlike(Map()).Next())), kDrop);
    // The kind has had its three looks by now, but this move puts two drops side by side at (3, 1)
    // and (3, 2). That counts as progress, so the third drop is shown rather than a pail.
    Board().GetItemByLoacl({4, 3})->Get<BaseMoveCtl>()->CarryTo({3, 2});
    Frames(40);
    EXPECT_EQ(ThreeAlike(Map()).Next(), (Cell{0, 0}.Key()));
}

// Three become one where the last was dropped, and that one is the third of its own kind.
TEST_F(ThreeAlikeTest, WhatAMergeHasMadeIsntTakenForWhatWasShownBefore) {
    PutAll(kDrop, {{0, 0}, {1, 0}, {4, 2}});
    ASSERT_EQ(ThreeAlike(Map()).Next(), (Cell{4, 2}.Key()));
    Board().RemoveAllItemById(kDrop);
    Frames(2);
    // A pail now lies at (1, 0), where a drop of the pair lay when (4, 2) was shown. If the memory
    // went by cells alone, that pail could pass for the place the drop should go to.
    PutAll(kPail, {{1, 0}, {1, 1}, {4, 4}});
    EXPECT_EQ(ThreeAlike(Map()).Next(), (Cell{4, 4}.Key()));
}

TEST_F(ThreeAlikeTest, WhatAFingerGetsComesFirst) {
    PutAll(kDrop, {{2, 0}, {1, 0}, {0, 0}});
    ASSERT_EQ(First(), (Cell{0, 0}));
    Object* cloud = Object::Create("cloud");
    cloud->SetPosition(Board().GetItemByLoacl({0, 0})->Position());
    // The cloud's box lies before the thing at (0, 0) and would catch the finger, so the other end
    // of the row is chosen; when the cloud moves there, the choice goes back. The middle one is no
    // way out, as it merges with nothing.
    cloud->Add<Sprite>().SetLayer(Layer::feiji);
    cloud->Add<Collider>().SetBox({-0.3f, 0, 0.6f, 0.6f});
    EXPECT_EQ(First(), (Cell{2, 0}));
    cloud->SetPosition(Board().GetItemByLoacl({2, 0})->Position());
    EXPECT_EQ(First(), (Cell{0, 0}));
    cloud->Destroy();
    // Gives Destroy a frame to take effect, so that the cloud is gone before the clock is tried
    // alone.
    Frames(1);
    Object* clock = Layouts::Create("CountTime", Board().GetItemByLoacl({1, 0}));
    clock->SetPosition(Board().GetItemByLoacl({0, 0})->Position() + Vec3(0, 0.25f));
    EXPECT_EQ(First(), (Cell{2, 0})) << "a neighbour's clock hangs before it";
}

TEST_F(ThreeAlikeTest, TheAskersOrderComesBeforeThoseSideBySideAndWhatSomebodyWaitsForLast) {
    PutAll(kDrop, {{0, 0}, {1, 0}, {2, 0}});
    PutAll(kPail, {{0, 2}, {2, 2}, {4, 2}});
    PutAll(kWell, {{3, 0}, {4, 0}});
    const auto kind = [](const ThreeAlike& likes) { return At(Cell::Of(likes.First())); };
    // The smaller value comes first: 340 gives 660, 330 gives 670 and 320 gives 680. Only two
    // wells lie there, so the pails are the finest that can merge.
    const auto finest = [](const ItemInfo& item) { return -ToInt(item.itemId) + 1000; };
    EXPECT_EQ(kind(ThreeAlike(Map())), kDrop);
    EXPECT_EQ(kind(ThreeAlike(Map(), finest)), kPail) << "of the finest there are too few";
    Living somebody;
    std::string wanted = kPail;
    BaseItem::marks.Add(&somebody, MapKind::Other, [&](const BaseItem& item, std::vector<std::string>& marks) {
        // A mark says that somebody waits for the thing. With wanted at "330" the pails fall
        // behind the drops; with an empty text everything is marked, so the asker's order decides
        // again. Wanted::Never then leaves nothing at all.
        if (wanted.empty() || item.Info()->itemId == wanted)
            marks.push_back("test/wanted");
    });
    EXPECT_EQ(kind(ThreeAlike(Map(), finest)), kDrop);
    wanted = "";
    EXPECT_EQ(kind(ThreeAlike(Map(), finest)), kPail) << "there is nothing else";
    EXPECT_EQ(ThreeAlike(Map(), ThreeAlike::Any, ThreeAlike::Wanted::Never).First(), "");
}

// It led across the whole land.
TEST_F(ThreeAlikeTest, ThoseWithinAViewComeBeforeTheAskersOrder) {
    const auto smallest = [](const ItemInfo& item) { return ToInt(item.itemId); };
    // Reads the kind from the record, because the saved land has no things on a board that At
    // could find.
    const auto kind = [&] { return Saved().m_openDic.Get(ThreeAlike(Saved(), smallest).First())->itemId; };
    Save(kDrop, {{0, 0}, {30, 0}, {0, 30}});
    EXPECT_EQ(kind(), kDrop);
    // The drops are first in the asker's order but lie about 30 cells apart, so the pails, close
    // together, win. Two more drops near (0, 0) turn it round again.
    Save(kPail, {{5, 5}, {7, 5}, {9, 5}});
    EXPECT_EQ(kind(), kPail);
    Save(kDrop, {{2, 0}, {2, 2}});
    EXPECT_EQ(kind(), kDrop);
    Save(kDrop, {{31, 0}});
    EXPECT_EQ(kind(), kDrop);
    const ThreeAlike likes(Saved(), smallest);
    EXPECT_FALSE(likes.Merges(likes.First())) << "the pair is far away, so two of these come together first";
}

TEST_F(ThreeAlikeTest, ThoseSideBySideComeBeforeThoseWithTheShorterWay) {
    // These touch only at their corners, which doesn't count as side by side. The pair of drops
    // comes before them although the third is three cells away, and the wells, all three in a row,
    // come before both.
    Save(kPail, {{0, 0}, {1, 1}, {2, 2}});
    EXPECT_EQ(Saved().m_openDic.Get(ThreeAlike(Saved()).First())->itemId, kPail);
    Save(kDrop, {{5, 5}, {6, 5}, {9, 5}});
    EXPECT_EQ(ThreeAlike(Saved()).First(), (Cell{9, 5}.Key()));
    Save(kWell, {{0, 9}, {1, 9}, {2, 9}});
    EXPECT_EQ(Saved().m_openDic.Get(ThreeAlike(Saved()).First())->itemId, kWell);
}

// Players had two of what the next friend comes out of and a heap of wildcards, and were led to trees.
TEST_F(ThreeAlikeTest, AWildcardIsTheThirdForTheNextFriendUnlessItIsRefused) {
    const std::string next = CommonUtils::GetRoleItemIdByRoleLv(GameData::Instance().playInfo->roleLevel + 1);
    const auto family = ItemRows::GetComposeChain(next);
    // The one before next in its chain, three of which make next. This needs next to be in the
    // chain and not at its head.
    const std::string home = *(std::ranges::find(family, next) - 1);
    PutAll(ItemIds::wildcard, {{4, 4}, {4, 2}});
    PutAll(kDrop, {{0, 2}, {1, 2}});
    EXPECT_FALSE(ThreeAlike(Map()).Exist()) << "it is worth too much for anything else";
    PutAll(home, {{0, 0}, {3, 0}});
    const auto likes = [] { return ThreeAlike(Map()); };
    EXPECT_EQ(At(First()), home);
    EXPECT_FALSE(likes().Merges(likes().First())) << "the two come together first";
    // Two homes and a wildcard take three looks: both homes are brought together before the
    // wildcard is spent on them.
    for (const char* shown : {home.c_str(), home.c_str(), ItemIds::wildcard})
        EXPECT_EQ(At(Cell::Of(likes().Next())), shown);
    Board().RemoveAllItemById(home);
    Frames(2);
    PutAll(home, {{4, 0}, {4, 1}});
    EXPECT_EQ(First(), (Cell{4, 2})) << "the nearer one, though it lies beside them";
    EXPECT_TRUE(likes().Merges(likes().First()));
    // Lists the cell itself and its like. The wildcard isn't counted, even though it lies beside
    // them at (4, 2).
    EXPECT_EQ(likes().With(Cell{4, 0}.Key(), 3).size(), 2);

    UseBaoshi* question = DialogManager::Open<UseBaoshi>("UseBaoshi");
    question->itemId = next;
    question->closeCallBack1 = [] {};
    // Saying no to the question rules the wildcard out for this merge. The two homes alone are too
    // few, so nothing exists until playerChanged lifts the refusal.
    question->ClickNoBtn();
    EXPECT_FALSE(likes().Exist());
    Hooks::playerChanged();
    EXPECT_TRUE(likes().Exist());
    PutAll(kDrop, {{2, 2}});
    EXPECT_EQ(At(First()), kDrop) << "what merges without one comes first";
}

TEST_F(ThreeAlikeTest, OneIsShownWithThoseOntoWhichItGoes) {
    PutAll(kDrop, {{0, 0}, {2, 0}, {3, 3}, {4, 3}});
    const auto likes = ThreeAlike::Like(*Board().GetItemByLoacl({2, 0})->Get<BaseItem>());
    // The cell asked about comes first, then those it should go to. The pair at (4, 3) and (3, 3)
    // is chosen over (0, 0), though that is only two cells away, because joining a pair merges at
    // once.
    EXPECT_EQ(likes.With(Cell{2, 0}.Key(), 3), (std::vector{Cell{2, 0}.Key(), Cell{4, 3}.Key(), Cell{3, 3}.Key()}));
    // On the screen the one across the corner is nearer than the one beside it.
    Save(kPail, {{0, 0}, {2, 2}, {3, 3}, {3, 2}});
    EXPECT_EQ(ThreeAlike(Saved()).With(Cell{0, 0}.Key(), 3), (std::vector{Cell{0, 0}.Key(), Cell{2, 2}.Key(), Cell{3, 2}.Key()}));
}

TEST_F(ThreeAlikeTest, WhatCantMergeJustNowDoesntCount) {
    PutAll(kDrop, {{0, 0}, {1, 0}, {2, 0}, {4, 4}});
    auto site = Board().GetItemByLoacl({1, 0});
    // Without the one at (1, 0) three still count, at (0, 0), (2, 0) and (4, 4): enough to merge,
    // but no two side by side. Once (4, 4) is limited as well, two are left and nothing exists.
    site->Get<BaseMoveCtl>()->updateComposeState(false);
    EXPECT_FALSE(ThreeAlike::Like(*Board().GetItemByLoacl({0, 0})->Get<BaseItem>()).Merges(Cell{0, 0}.Key())) << "no two lie side by side";
    EXPECT_TRUE(ThreeAlike(Map()).Exist());
    Map().GetMapTileInfoByLocal(Cell{4, 4}.Key())->limit = true;
    Board().GetItemByLoacl({4, 4})->Get<BaseItem>()->updateCompose();
    EXPECT_FALSE(ThreeAlike(Map()).Exist());
}

TEST_F(ThreeAlikeTest, ThePlayersLandAnswersAsItIsSavedWhileAnotherMapIsShown) {
    Save(kDrop, {{1, 0}, {2, 0}, {0, 0}});
    EXPECT_EQ(ThreeAlike(Saved()).First(), (Cell{0, 0}.Key()));
    // Here the limit is set in the record alone, with no thing to tell. It counts at the next
    // question and leaves two of three.
    Saved().m_openDic[Cell{1, 0}.Key()]->limit = true;
    EXPECT_FALSE(ThreeAlike(Saved()).Exist());
}
