/*
 * Plays the Christmas event on the real board: stamina is spent through the hooks, items are made
 * and tapped, and time is played forward until the effect can be checked. SetUp() announces the
 * event, and Land() brings it past the landing and its story, which tests about cookies and piles
 * need first. Progress is shared through the singleton's `run`, which tests also write directly to
 * reach a state quickly. One simulation skips the board and works through the same event and its
 * goods rolls to see how many gifts a given stamina brings.
 */
#include "game/events/christmas/ChristmasEvent.h"

#include "engine/core/Clock.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/board/FellingItem.h"
#include "game/board/Goods.h"
#include "game/calendar/EventItems.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/story/Stories.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/calendar/MergeAll.h"

namespace {
class ChristmasTest : public EventTest {
protected:
    static ChristmasEvent& Stop() { return ChristmasEvent::Instance(); }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    void SetUp() override {
        EventTest::SetUp();
        Announce(ChristmasEvent::kId);
        Quiet();
    }
    static void Spend(int stamina) { Hooks::tiLiSpent(MapKind::Main, stamina); }
    // The whole way to the landing is spent in one go. The story is marked as told by hand, since
    // nobody taps through the dialog here.
    static void Land() {
        Spend(ChristmasEvent::kBells);
        Play(3);
        Stories::Told(3780);
        Quiet();
        Quiet();
    }
    // The list starts empty, so its size is exactly what the asking has added. It may be a
    // different number each time.
    static size_t Baked(int stamina) {
        Goods::List goods;
        Goods::AskEvents(goods, stamina);
        return goods.size();
    }
    // With so much stamina a day. Gives the gifts that they reach.
    static int PlayTwoDays(int dailyStamina) {
        // With 180 stamina a day the loop has 2 * 180 / 5 = 72 steps, with 720 it has 288.
        constexpr int kStep = 5, kFewestSteps = 2, kFirstPile = 11201;
        // The singleton keeps its numbers from one simulated run to the next, so these three start
        // at zero each time.
        Stop().run->jifenSum = Stop().run->binganNum = Stop().run->kuangLevel = 0;
        std::map<std::string, int> snow;
        int steps = 0, pile = 0;
        for (int stamina = 2 * dailyStamina; stamina > 0; stamina -= kStep) {
            // While a pile is being worked off, the step's stamina goes into it and bakes no
            // cookies. The snow found is kept across steps and piles, so leftovers can still merge
            // with later finds.
            if (steps > 0) {
                --steps;
                for (const std::string& item : Goods::Roll(pile))
                    ++snow[item];
                Stop().AddPoints(MergeAll(snow));
                continue;
            }
            Stop().run->binganNum += int(Baked(kStep));
            const ChristmasKuang next = Stop().NextPile();
            if (Stop().run->binganNum < next.needBg)
                continue;
            // Just the price is taken, and what is left over counts towards the next pile. `next`
            // was read before the level rises, so this pile is still that of the old level.
            Stop().run->binganNum -= next.needBg;
            Stop().run->kuangLevel = std::min(Stop().run->kuangLevel + 1, 5);
            pile = ToInt(next.kuangId);
            // Later piles take longer: 11201 takes 2 steps, 11203 takes 2 + 2 = 4.
            steps = kFewestSteps + pile - kFirstPile;
        }
        return Stop().GiftTrack::Reached();
    }
};
}

TEST_F(ChristmasTest, BellsComeNearerUntilHeLandsAndTellsWhatHeWants) {
    EXPECT_EQ(Baked(30), 0u);
    // Stamina adds up over several portions: 15 leaves him in the air, and 10 more, 25 in all,
    // bring him down.
    Spend(15);
    Stop().Open();
    Play(1.5f);
    TakePicture("sleigh_bells");
    Quiet();
    EXPECT_FALSE(Stop().HasLanded());
    Spend(10);
    EXPECT_TRUE(Stop().HasLanded());
    Play(1);
    TakePicture("sleigh_lands");
    Play(3);
    TakePicture("sleigh_story");
    EXPECT_TRUE(Scene::Find("Canvas/StroyDialogNew"));
    Stories::Told(3780);
    Close("Canvas/StroyDialogNew");
    Play(2);
    TakePicture("sleigh_help");
    EXPECT_TRUE(Scene::Find("Canvas/ChristmasDlg"));
    EXPECT_TRUE(Scene::Find("Canvas/ChristmasShowDlg"));
    Quiet();
    TakePicture("sleigh_map");
    // The same 30 stamina gave nothing before the landing. Switching the cookies off brings that
    // back to nothing.
    EXPECT_GE(Baked(30), 2u);
    Stop().SwitchCookies();
    EXPECT_EQ(Baked(30), 0u);
}

// No time is played between the spending and Enter(), so the story can't have been shown before
// the restart.
TEST_F(ChristmasTest, WhoLeavesWhileHeLandsIsToldWithTheNextStart) {
    Spend(ChristmasEvent::kBells);
    Enter();
    Play(5);
    EXPECT_TRUE(Scene::Find("Canvas/StroyDialogNew"));
}

TEST_F(ChristmasTest, CookiesAreCountedWhenTheyAreEaten) {
    Land();
    const int price = Stop().NextPile().needBg;
    // Three more than the price, so that the two cookies on the board and the rest after paying
    // can be told apart: price + 3 + 2 = price + 5, and 5 remain.
    Stop().run->binganNum = price + 3;
    for (const char* cookie : {"11231", "11234"}) {
        Object* item = Board().CreateItemByPosition(cookie, {});
        EXPECT_EQ(bool(item->Find("jianTou")), cookie == std::string("11231")) << "only the first one is pointed out";
    }
    Board().GetItemByItemId("11231")->Send("ClickPrefaItem");
    EXPECT_EQ(Stop().run->binganNum, price + 5) << "one tap takes all of them";
    auto said = SideButtons::Of("christmasbtn")->Find("cookies/said");
    EXPECT_TRUE(said->Active());
    Frames(5);
    TakePicture("cookies");
    EXPECT_EQ(said->At<Label>("num").GetText(), ToText(price + 5) + "/" + ToText(price));
    Play(1.1f);
    EXPECT_EQ(Stop().run->binganNum, 5);
    ASSERT_TRUE(Board().GetItemByItemId("11201"));
    // Even with plenty of cookies nothing is paid while pile 11201 still lies there. Once it is
    // destroyed, the next one, 11202, comes within about a second.
    Stop().run->binganNum = 100;
    Play(2);
    EXPECT_EQ(Stop().run->binganNum, 100) << "one pile after the other";
    Quiet();
    Stop().AddPoints(60);
    Quiet();
    Stop().Open();
    Play(1.5f);
    TakePicture("sleigh");
    Board().GetItemByItemId("11201")->Send("DestroyItem");
    Play(1.1f);
    EXPECT_TRUE(Board().GetItemByItemId("11202"));
}

// What was harvested before he came holds none.
TEST_F(ChristmasTest, WhoLacksCookiesIsLedToAFullTreeOnlyWhereOneIsInIt) {
    auto& board = *ItemCreateManager::Instance();
    // All other trees go first, so that Work() has just these two to choose from.
    for (Object* tree : board.GetItemListByKindType(ItemInfo::Felling))
        tree->Send("DestroyItem");
    Object *full = board.CreateItemByPosition("1250", {}), *fresh = board.CreateItemByPosition("1260", {});
    auto& work = full->Get<FellingItem>()->Work();
    *work.state = FellingItem::Progress::Done;
    *work.drops = {"60"};
    EXPECT_EQ(EventItems::Work(), fresh);
    // A full tree without a cookie loses to the fresh one. One cookie among its drops turns the
    // choice around.
    work.drops->push_back(ChristmasEvent::Cookies().back());
    EXPECT_EQ(EventItems::Work(), full);
    // The full tree is listed second, so the order of the list can't be what decides.
    EXPECT_EQ(FellingItem::Soonest({fresh, full}), full) << "it costs a tap, and no stamina";
}

TEST_F(ChristmasTest, TheFirstSnowMaidenShowsHowSheHasGrown) {
    Land();
    // The arrival is reported by hand as made. The second maiden arrives in the same way and must
    // not open the dialog again.
    for (bool first : {true, false}) {
        ItemCreateManager::arrived(Came::Made, *ItemRows::GetItemInfoById(ChristmasEvent::kMaiden),
                                   Board().CreateItemByPosition(ChristmasEvent::kMaiden, {}));
        Play(2);
        EXPECT_EQ(bool(Scene::Find("Canvas/ChristmasComplete")), first);
        if (first) {
            Play(8);
            TakePicture("sleigh_maiden");
        }
        Quiet();
        Quiet();
    }
    Stop().run->isComplete = false;  // a kill before it could be shown
    // Saved before Enter(), so that the restart finds the flag unset and shows the dialog without
    // another maiden arriving.
    Stop().run.Save();
    Enter();
    Play(3);
    EXPECT_TRUE(Scene::Find("Canvas/ChristmasComplete"));
}

TEST_F(ChristmasTest, ASparkLeavesASurprise) {
    for (const char* spark : {"11221", "11222", "11223"}) {
        Object* item = Board().CreateItemByPosition(spark, {});
        // The cell is noted beforehand, because what comes out is looked up by its place and not
        // through the spark.
        const std::string cell = item->Get<BaseItem>()->Tile()->localPos;
        Quiet();
        item->Send("ClickPrefaItem");
        Frames(2);
        ASSERT_TRUE(item->Find("SetOffUI"));
        item->Find("SetOffUI")->Send("ClickSetOff");
        Play(2);
        ASSERT_TRUE(Board().GetItemByLocal(cell));
        EXPECT_NE(Board().GetItemByLocal(cell)->Get<BaseItem>()->Info()->itemType, ChristmasEvent::kSparks);
    }
}

// It falls at once, or waits where it is until there is room, also after a restart.
TEST_F(ChristmasTest, MergedSnowHasHadOneMoreThingInIt) {
    auto make = [] {
        Object* snow = Board().CreateItemByPosition("11213", {});
        ItemCreateManager::arrived(Came::Made, *ItemRows::GetItemInfoById("11213"), snow);
        return snow;
    };
    auto coins = [] { return Board().GetItemListByItemId("1960").size(); };
    const size_t before = coins();
    make();
    // The coin takes a moment: none after 0.3 seconds, one after 1.3.
    Play(0.3f);
    EXPECT_EQ(coins(), before);
    Play(1);
    EXPECT_EQ(coins(), before + 1);

    Object* snow = make();
    // Cookies fill the land until there is no free cell and creating one gives null.
    while (Board().CreateItemByPosition("11231", {})) {}
    Play(2);
    EXPECT_EQ(coins(), before + 1);
    // Objects are not carried over a restart, so the snow is found again by its cell.
    const std::string cell = snow->Get<BaseItem>()->Tile()->localPos;
    Enter();
    Quiet();
    snow = Board().GetItemByLocal(cell);
    ASSERT_TRUE(snow && snow->Find("ItemSceneTips"));
    // Snow that still holds its coin can't be merged, or the coin would be lost with it. After the
    // tap has let the coin out, merging is allowed again.
    EXPECT_FALSE(snow->Get<BaseItem>()->CanMerge());
    TakePicture("snowgift");
    Board().RemoveItemById("11231");
    snow->Get<BaseItem>()->ClickPrefaItem();
    Play(1);
    EXPECT_EQ(coins(), before + 2);
    EXPECT_TRUE(snow->Get<BaseItem>()->CanMerge());

    Board().RemoveItemById("11231");
    // No time is played between making and changing this snow, so the coin must be credited at
    // once and not by falling.
    const int flying = Owned()["1960"];
    Board().ChangeItem(make(), "11231");
    EXPECT_EQ(Owned()["1960"], flying + 1) << "the snow has melted before it could fall";
}

// What two days bring for so much stamina a day. Tells designers how far players come.
TEST_F(ChristmasTest, TwoDaysAreWorthwhileForEverybody) {
    // An odd number of runs has a true middle: index 150 of the sorted list, with 150 runs on
    // either side. The median is checked because single runs depend on luck.
    constexpr size_t kRuns = 301, kMiddle = kRuns / 2;
    struct { const char* who; int stamina, gifts; } const kPlayers[] = {{"casual", 180, 5}, {"eager", 720, 8}};
    // Nothing is baked before the landing, so without this every simulated player would end with
    // no gifts.
    Land();
    for (const auto& player : kPlayers) {
        std::vector<int> gifts;
        for (size_t run = 0; run < kRuns; ++run)
            gifts.push_back(PlayTwoDays(player.stamina));
        std::ranges::sort(gifts);
        std::printf("%s: gift %d, %d at least, %d at most\n", player.who, gifts[kMiddle], gifts.front(), gifts.back());
        EXPECT_GE(gifts[kMiddle], player.gifts);
    }
}

TEST_F(ChristmasTest, AnEndUnderTheOpenDialogPaysOnceAndTheMaidenStays) {
    Land();
    for (const char* item : {"11231", "11213", ChristmasEvent::kMaiden})
        Board().CreateItemByPosition(item, {});
    // Exactly enough points for the first gift, whose reward is then expected once although the
    // dialog is open when the event ends.
    Stop().AddPoints(Stop().Gifts().front().needed);
    EndUnderOpenDialog(Stop(), Stop().Gifts().front().rewards.front());
    EXPECT_FALSE(Board().GetItemByItemType("242"));
    EXPECT_FALSE(Board().GetItemByItemId("11213"));
    EXPECT_TRUE(Board().GetItemByItemId(ChristmasEvent::kMaiden));
}
