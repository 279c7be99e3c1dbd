/*
 * Fills the player's book with chosen entries, opens it through the same call as the game, and
 * checks its tabs, gifts, texts and layout. Meet writes an entry into GameData, the book's red
 * points and gifts follow from the entries, and a click on a gift changes both the entry and the
 * purse. Most checks read the widgets of the open window, so entries have to be there before Open
 * is called. The lists make cells for what is scrolled to, so a row must be brought into sight
 * before its things can be counted.
 */
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "game/core/rows/BookRows.h"
#include "game/life/book/TuJIanItem.h"
#include "game/life/book/TuJianDialog.h"
#include "game/ui/DialogManager.h"
#include "tests/game/play/MapTest.h"

namespace {
// A player whose book is empty but for what a test puts there.
class TuJianTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        // A new player may have met things already, and their gifts would light red points that no
        // test expects.
        GameData::Instance().tujianRewardList.clear();
    }
    static void Meet(const std::string& itemId) { GameData::Instance().updateTuJianReward(itemId, 1, {}); }
    static Object* Open() {
        Object* book = DialogManager::Call("OpenTuJian");
        Frames(40);
        return book;
    }
    // Tabs count from 1, as in TuJianDialog, but children from 0: tab 3 is ChildAt(2).
    static bool Red(Object* book, int tab) { return book->Find("view/tabs")->ChildAt(tab - 1)->Find("red")->Active(); }
    // Finds what a player could click on the page that is open now; null if no gift waits there.
    static TuJIanItem* FirstGift(Object* book) {
        for (TuJIanItem* item : book->AllDown<TuJIanItem>())
            if (item->Owner().Find("gift")->Active())
                return item;
        return nullptr;
    }
};
}

TEST_F(TuJianTest, AGiftIsPaidOnceAndTheBookOpensWhereOneWaits) {
    Meet("850");  // the farm's wheat
    Meet("1900");
    Object* book = Open();
    EXPECT_TRUE(Red(book, 3) && Red(book, 6));
    EXPECT_FALSE(Red(book, 1));
    // Gifts wait on tabs 3 and 6, and the book opens at the lower one.
    EXPECT_TRUE(book->Find("view/tabs")->ChildAt(2)->Get<Toggle>()->IsOn());
    int coins = BookRows::GetTuJIanInfoByItemId("850")->coinReward, gold = player().gold;
    TuJIanItem* gift = FirstGift(book);
    ASSERT_TRUE(gift);
    gift->ClickItem();
    // The second click comes before any frame has passed and must not pay again; the sum below
    // allows for one reward.
    gift->ClickItem();
    EXPECT_FALSE(Red(book, 3));
    // The gift of 1900 on tab 6 is still there, so the book as a whole keeps its red point.
    EXPECT_TRUE(TuJianDialog::AnyGiftWaits());
    Frames(1);
    Enter();  // as after a kill
    EXPECT_EQ(player().gold, gold + coins);
    // The state is read after the new start, so it shows that the taken gift was saved and not
    // just shown.
    EXPECT_EQ(GameData::Instance().GetTuJianRewardInfo("850")->state, 2);
    Meet("850");
    EXPECT_FALSE(TuJianDialog::GiftWaits(3)) << "it has been met before";
}

TEST_F(TuJianTest, AFriendIsSeenAndLeavesNoRedPoint) {
    Meet("30");
    EXPECT_TRUE(TuJianDialog::AnyGiftWaits());
    // With no other gift the book opens at the friends' tab, and being seen there is enough to
    // settle the entry.
    Object* book = Open();
    EXPECT_FALSE(Red(book, 1));
    EXPECT_FALSE(TuJianDialog::AnyGiftWaits());
}

TEST_F(TuJianTest, ItsButtonSoundsLikeABook) {
    Layouts::Create("tujian", Scene::Find("Canvas"))->Get<Button>()->Click();
    EXPECT_TRUE(Sounds::Playing("popup_tabs"));
    EXPECT_FALSE(Sounds::Playing("button"));
}

// On a tablet, and when a phone is folded and opened again
TEST_F(TuJianTest, ItFitsAWindowThatChanges) {
    Object* book = Open();
    for (const float width : {1000.f, 1200.f, 1334.f}) {
        book->SetSize({width, 750});
        std::vector<Object*> parts = book->Find("view/tabs")->Children();
        for (const char* part : {"close", "node/caitiao", "islandsBtn"})
            parts.push_back(&book->At<Object>(std::string("view/") + part));
        for (const Object* part : parts) {
            Vec3 corners[4];
            part->Corners(corners);
            // Corners 0 and 2 lie opposite each other, so they span the part. In the book's own
            // space the middle is 0, so a width of 1000 allows -500 to 500, and a height of 750
            // allows -375 to 375.
            const Vec2 low = book->ToLocal(corners[0]), high = book->ToLocal(corners[2]);
            EXPECT_TRUE(low.x >= -width / 2 && high.x <= width / 2 && low.y >= -375 && high.y <= 375) << part->Path() << " at " << width;
        }
    }
}

// Each tab shows all its families, and what other maps know counts too.
TEST_F(TuJianTest, EveryPageOpens) {
    Object* book = Open();
    auto list = book->GetDown<RecyclingList>();
    for (int tab = 1; tab <= TuJianDialog::kTabs; ++tab) {
        book->Find("view/tabs")->ChildAt(tab - 1)->Get<Toggle>()->SetOn(true);
        auto families = BookRows::GetTuJianTypeList(TuJianDialog::EntriesOf(tab));
        EXPECT_EQ(list->Count(), int(families.size())) << tab;
        for (int row = 0; row < list->Count(); ++row) {
            // Without this a row further down has no cell to ask.
            list->ScrollTo(row);
            EXPECT_EQ(list->CellOf(row)->AllDown<TuJIanItem>().size(), families[size_t(row)].size()) << tab << " " << row;
        }
    }
    // Nothing was met in this test, so the gift on tab 1 can only come from what this listener
    // says about 60.
    Living listener;
    TuJIanItem::otherBooks.Add(&listener, [](const std::string& itemId) { return itemId == "60" ? 1 : 0; });
    EXPECT_TRUE(TuJianDialog::GiftWaits(1));
}

TEST_F(TuJianTest, ItSaysWhereUnseenThingsComeFrom) {
    struct Case { const char* itemId; int tab; std::string way; };
    const Case cases[] = {{"70", 1, Texts::Of(95018)},     {"1900", 6, Texts::Of(95019)},          {"2150", 3, Texts::Of(95020)},
                          {"2151", 3, Texts::WithSprites(95021)}, {"2304", 7, Texts::Of(95022)}, {"2403", 7, Texts::Of(95022)},
                          {"11321", 7, Texts::Of(95023)}};
    Object* book = Open();
    for (const Case& c : cases) {
        book->Find("view/tabs")->ChildAt(c.tab - 1)->Get<Toggle>()->SetOn(true);
        // Shown directly, because a thing that was never met has to explain itself here.
        book->Get<TuJianDialog>()->Show(BookRows::GetTuJIanInfoByItemId(c.itemId));
        EXPECT_EQ(book->At<Label>("view/page/desc").GetText(), c.way) << c.itemId;
        TakePicture(std::string("bookway") + c.itemId);
    }
}

// The bricks and the cows have a line each, and the barn that both make stands behind their ends.
TEST_F(TuJianTest, TwoChainsLeadToWhatTheyMakeTogether) {
    for (const char* itemId : {"1090", "1100", "1110", "1030", "1120"})
        Meet(itemId);
    auto list = Open()->GetDown<RecyclingList>();
    auto families = BookRows::GetTuJianTypeList(TuJianDialog::EntriesOf(3));
    // A family is known by its last member, here the barn.
    auto barnParts = std::ranges::find_if(families, [](const auto& family) { return family.back()->itemId == "1120"; });
    auto things = list->CellOf(int(barnParts - families.begin()))->AllDown<TuJIanItem>();
    ASSERT_EQ(things.size(), 8u);
    // Places in the order of the family: 0 to 2 are the bricks' chain, 3 to 6 the cows', and 7 is
    // the barn.
    auto place = [&](size_t i) { return things[i]->Owner().Position(); };
    const Vec3 frame = place(2), milk = place(6), barn = place(7);
    EXPECT_GT(frame.y, barn.y);
    EXPECT_LT(milk.y, barn.y);
    EXPECT_GT(barn.x, milk.x);
    EXPECT_EQ(place(0).x, place(3).x) << "each chain begins a line";
    TakePicture("bookfarm");
}
