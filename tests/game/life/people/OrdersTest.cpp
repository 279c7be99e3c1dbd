/*
 * Follows a friend's order through its states: wished for, enough or not enough in the bag, on the
 * fire, complete, handed over and resting. OrdersTest has no map and calls Orders::Step by hand,
 * so each test says which friend gets a turn and when. CustomerTest puts a friend on the map,
 * where frames, taps and windows move the same orders. Both share GameData, the farm models and
 * the clock, so a test sets the levels, bag and open functions that it counts on before the first
 * wish. Clock::Shift takes the place of waiting, and Restart or Enter that of a kill.
 */
#include "game/life/people/Orders.h"

#include <cmath>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Toggle.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/ThreeAlike.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/land/InSight.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/life/people/BuyDialog.h"
#include "game/life/people/CookBookPanel.h"
#include "game/life/people/OpenRoleDialog.h"
#include "game/life/people/OrderDialog.h"
#include "game/life/people/OrderIngredientPay.h"
#include "game/life/people/OrderItem.h"
#include "game/life/people/OrderLesson.h"
#include "game/life/people/OrderRewardModel.h"
#include "game/life/people/RoleAni.h"
#include "game/life/people/SuperOrder.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/DialogShop.h"
#include "game/ui/MapSigns.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/calendar/PlannedCalendar.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/MapTest.h"

static GameData& Game() { return GameData::Instance(); }

namespace {
// The machine alone: no map, no friend in sight.
class OrdersTest : public GameTest {
protected:
    // Level, friends and the open function decide together whether anybody wishes and for what.
    // They are saved, because Restart reads the player back.
    void SetUp() override {
        GameTest::SetUp();
        Game().playInfo->playerLevel = 8;
        Game().playInfo->roleLevel = 14;
        Game().playInfo->openFunList = {PlayInfo::Orders};
        Game().playInfo.Save();
    }
    void TearDown() override {
        // The speed-up lies in the shared GameData and would make the next test's meals cook
        // faster.
        Game().isOpenOrderSpeed = 0;
        GameTest::TearDown();
    }
    static Rec<OrderInfo> Of(const std::string& roleId) { return Game().GetOrderByRoleId(roleId); }
    // One that can be cooked at once, and takes five minutes.
    static Rec<OrderInfo> Cookable() {
        // The bag is filled before the step, because the wish is chosen by what is there. The
        // check on order 5 guards all tests that count on its five minutes.
        Game().bagDic["1000"] = 4;
        Orders::Step("10");
        EXPECT_EQ(Of("10")->orderId, 5);
        return Of("10");
    }
    // By all friends together
    static int Wanted(const std::string& material) {
        // Materials and their numbers are two lists side by side, the numbers as text. If one
        // friend wants 1 of a thing and another 2, this gives 3.
        int wanted = 0;
        for (const auto& order : Game().orderInfoList)
            for (size_t i = 0; i < order->materialList.size(); ++i)
                wanted += order->materialList[i] == material ? ToInt(order->materialNumList[i]) : 0;
        return wanted;
    }
    // As after the meal was handed over
    static void Rest(OrderInfo& order) {
        // The rest is counted from lastTime, so it ends ten seconds after this call.
        order.state = OrderInfo::incd;
        order.lastTime = Clock::Now();
        order.cdTime = 10;
    }
    // As after a kill
    static void Restart() {
        // A frame without length lets the game run once more, without any time passing, before the
        // player is read back.
        App::Frame(0);
        ReadPlayer();
    }
};
}

TEST_F(OrdersTest, FriendsWishForWhatIsNearestToBeingCooked) {
    Game().playInfo->openFunList = {};
    EXPECT_EQ(Orders::Step("10"), Orders::Nothing) << "nobody has asked for orders yet";
    Game().playInfo->openFunList = {PlayInfo::Orders};
    Game().bagDic["860"] = 4;
    EXPECT_EQ(Orders::Step("10"), Orders::Wished);
    EXPECT_EQ(Of("10")->orderId, 1) << "all of it is in the bag";
    EXPECT_EQ(Of("10")->state, OrderInfo::materialEnough);
    Orders::Step("20");
    EXPECT_EQ(Of("20")->orderId, 3) << "two pieces are missing, of what grows";
    EXPECT_EQ(Of("20")->state, OrderInfo::materialNotEnough);
    for (const char* friendly : {"30", "40", "50", "51"})
        EXPECT_EQ(Orders::Step(friendly), Orders::Wished) << friendly;
    EXPECT_EQ(Orders::Step("52"), Orders::Nothing) << "six at once are enough";
    // Ids in a set count once, so six of them mean that no two friends wish for the same meal.
    std::set<int> ids;
    for (const auto& order : Game().orderInfoList)
        ids.insert(order->orderId);
    EXPECT_EQ(ids.size(), 6u);
    Rest(*Of("10"));
    Game().playInfo->playerLevel = 9;  // with one more meal that needs no animals
    EXPECT_EQ(Orders::Step("52"), Orders::Wished) << "one who rests leaves room for another";
    EXPECT_NE(Of("52")->orderId, 1) << "but not for the same meal";
}

TEST_F(OrdersTest, NobodyWaitsForMilkWhileNoCowGivesAny) {
    Game().bagDic["860"] = 4;
    // With these two fields their crops can be had. The cows are still missing, so a meal with
    // milk must not be chosen yet, however little it lacks.
    for (const char* field : {"850", "920"})
        FarmModel::Instance().Create(field, field);
    Orders::Step("10");
    Orders::Step("20");
    EXPECT_EQ(Of("20")->orderId, 3) << "two things are missing, and grow";
    LivesFarmsModel& farms = LivesFarmsModel::Instance();
    auto shed = farms.GetLiveFarmSateInfoByItemId(ItemIds::cowShed);
    // Finished and taken in, the shed has cows that give milk. From here a meal that lacks one
    // glass is nearer than one that lacks two crops.
    farms.Complete(shed);
    farms.TakeIn(shed);
    Orders::Step("30");
    EXPECT_EQ(Of("30")->orderId, 6) << "a glass of milk is missing";
}

// Who rests keeps their meal from the others, and several may be handed over in a row.
TEST_F(OrdersTest, WithoutAnimalsTheyWishForWhatGrowsOrThinkOnUntilOthersHaveRested) {
    constexpr int kFirstWithMilk = 8, kLast = 20;
    const std::vector<std::string> friends{"10", "20", "30", "40", "50", "51", "52", "53", "54"};
    for (int level = kFirstWithMilk; level <= kLast; ++level) {
        SCOPED_TRACE("level " + ToText(level));
        // Each level starts without orders, so a wish from the level before can't fill one of the
        // six places.
        Game().orderInfoList.clear();
        Game().playInfo->playerLevel = level;
        for (int second = 0; second < 20; ++second) {
            for (const std::string& friendly : friends)
                Orders::Step(friendly);
            EXPECT_EQ(Wanted("1060") + Wanted("1160"), 0) << "after " << second << " seconds";
            // In the seconds 0, 1 and 2 one friend each goes to rest for ten seconds. The last of
            // them is back after second 12, so by second 19 all places can be taken again.
            if (second < 3)
                Rest(*Of(friends[size_t(second)]));
            Clock::Shift(1);
        }
        EXPECT_EQ(Game().GetOrderLen(), 6) << "nobody thinks for ever";
    }
}

TEST_F(OrdersTest, MilkInTheBagIsPromisedToOneFriendOnly) {
    Game().playInfo->playerLevel = 9;
    // Six friends ask one after the other, and each wish has to leave out the milk that earlier
    // ones have claimed. All three pieces are used, and none twice.
    Game().bagDic["1060"] = 3;
    Game().bagDic["860"] = 4;
    for (const char* friendly : {"10", "20", "30", "40", "50", "51"})
        Orders::Step(friendly);
    EXPECT_EQ(Wanted("1060"), 3);
}

// Herb chests, too, in which there is always something to sow. Later much else brings some.
TEST_F(OrdersTest, MealsBringBackMostOfTheFieldsThatTheyTake) {
    constexpr int kFirst = 6, kLast = 12;
    // Counts how many fields a meal uses up. If a field yields 10 pieces and the meal wants 5 of
    // them, that is half a field.
    auto taken = [](const OrderInfo& meal) {
        float fields = 0;
        for (const char* id : {"850", "920", "990"}) {
            const FarmInfo& field = *ProducerRows::farmDic().Get(id);
            for (size_t i = 0; i < meal.materialList.size(); ++i)
                if (meal.materialList[i] == field.chanChuId)
                    fields += float(ToInt(meal.materialNumList[i])) / float(FarmModel::LeftOf(field, 0, {}));
        }
        return fields;
    };
    // What a meal leaves behind counts only if it is a chest, and then with the first of its
    // numbers of drops; anything else, or nothing at all, counts as 0.
    auto left = [](const OrderInfo& meal) {
        const auto chest = ItemRows::GetItemInfoById(meal.yuandiId);
        return chest && chest->kindType == ItemInfo::Chest ? ToInt(Split(DropRows::GetDropInfo(chest->dropId)->randomDropNum, ',').front()) : 0;
    };
    for (int level = kFirst; level <= kLast; ++level) {
        float takes = 0, leaves = 0;
        for (const auto& meal : TaskRows::GetOrderListByLevel(level)) {
            takes += taken(*meal);
            leaves += float(left(*meal));
        }
        // The sum goes over all meals of the level, each once: meals that take 10 fields must
        // bring back 6 or more.
        EXPECT_GE(leaves, 0.6f * takes) << "at level " << level;
    }
}

TEST_F(OrdersTest, TheLastMilkIsPromisedToOneFriendOnly) {
    Game().playInfo->playerLevel = 9;
    for (const char* field : {"850", "920"})
        FarmModel::Instance().Create(field, field);
    LivesFarmsModel& farms = LivesFarmsModel::Instance();
    auto shed = farms.GetLiveFarmSateInfoByItemId(ItemIds::cowShed);
    farms.Complete(shed);
    farms.TakeIn(shed);
    // The first round has a cow as it comes, the second one that is at its last picking and holds
    // a single glass.
    for (bool last : {false, true}) {
        SCOPED_TRACE(last);
        Game().orderInfoList.clear();
        // Takes it for granted that a cow is ready, which Complete and TakeIn have seen to above.
        auto cow = *std::ranges::find(shed->liveFarmsList, LivesFramsInfo::Ready, &LivesFramsInfo::state);
        if (last) {
            cow->pickTime = cow->Row()->num - 1;
            cow->RewardList = {"1060"};
        }
        for (const char* friendly : {"10", "20", "30", "40", "50"})
            Orders::Step(friendly);
        EXPECT_LE(Wanted("1060"), farms.StillGives("1060"));
        // Without a lower bound the test would also pass if nobody dared to wish for milk.
        EXPECT_GE(Wanted("1060"), 1);
    }
}

// Starts from a meal of 300 seconds: level 16 makes it 450, the speed-up halves 300 to 150, and a
// pet with 0.1 takes a tenth off that, which leaves 135.
TEST_F(OrdersTest, CookingTakesWhatItNeedsOnceAndLastsAsLongAsItSays) {
    struct Case {
        const char* name;
        int level, speed;
        float pet;
        int seconds;
    };
    for (const Case& c : std::vector<Case>{{"a beginner", 15, 0, 0, 300}, {"grown", 16, 0, 0, 450}, {"twice as fast", 15, 1, 0, 150},
                                           {"and a pet helps", 15, 1, 0.1f, 135}}) {
        SCOPED_TRACE(c.name);
        Game().orderInfoList.clear();
        // Back to the level at which Cookable gets its meal. The level of the case is set after
        // the wish, so it changes the time and not the choice.
        Game().playInfo->playerLevel = 8;
        Rec<OrderInfo> order = Cookable();
        Game().playInfo->playerLevel = c.level;
        Game().isOpenOrderSpeed = c.speed;
        // Lives for one round only, so the next case isn't helped by this pet.
        Living pet;
        Hooks::petBuff.Add(&pet, [&](int buff) { return buff == 12032 ? c.pet : 0; });
        EXPECT_TRUE(Orders::Cook(*order));
        EXPECT_FALSE(Game().bagDic.Has("1000"));
        EXPECT_FALSE(Orders::Cook(*order)) << "it is on the fire already";
        EXPECT_EQ(order->leftTime, c.seconds);
        // One second before the end nothing may happen; the very next one must finish the meal.
        Clock::Shift(c.seconds - 1);
        EXPECT_EQ(Orders::Step("10"), Orders::Nothing);
        Clock::Shift(1);
        EXPECT_EQ(Orders::Step("10"), Orders::Cooked);
        EXPECT_EQ(order->state, OrderInfo::complete);
    }
}

TEST_F(OrdersTest, NothingIsTakenForWhatCannotBeCooked) {
    Rec<OrderInfo> order = Cookable();
    // One piece of four goes after the wish was marked as ready, so Cook has to count again and
    // can't rely on the state.
    Game().RemoveFromDic("1000", 1);
    EXPECT_FALSE(Orders::Cook(*order));
    EXPECT_EQ(Game().bagDic.Get("1000"), 3);
    EXPECT_EQ(order->state, OrderInfo::materialNotEnough);
    // sortIndex holds how many pieces are missing, here 4 - 3 = 1; the shop's price is worked out
    // from the same number further down.
    EXPECT_EQ(order->sortIndex, 1);
}

TEST_F(OrdersTest, WhatCameIntoTheBagElsewhereIsFoundOnReturn) {
    Rec<OrderInfo> order = Cookable();
    // Empty first and full second, so the state has to change in both directions. Step still
    // answers Nothing, because no wish and no meal has come of it.
    for (int held : {0, 4}) {  // no friend is on this map to hear of it
        Game().bagDic["1000"] = held;
        EXPECT_EQ(Orders::Step("10"), Orders::Nothing);
        EXPECT_EQ(order->state, held == 4 ? OrderInfo::materialEnough : OrderInfo::materialNotEnough);
    }
}

TEST_F(OrdersTest, TimeGoesOnWhileTheGameIsClosedAndNeverBackwards) {
    Orders::Cook(*Cookable());
    Clock::Shift(100);
    Orders::Step("10");
    Restart();
    // 300 seconds, less 100 before the restart and 100 after it, leave 100.
    Clock::Shift(100);
    Orders::Step("10");
    EXPECT_EQ(Of("10")->leftTime, 100);
    // Two hours back may neither add to the time left nor take from it. The meal goes on from the
    // new hour, so another 100 seconds finish it.
    Clock::Shift(-7200);
    Orders::Step("10");
    EXPECT_EQ(Of("10")->leftTime, 100) << "the device's clock was put back";
    Clock::Shift(100);
    EXPECT_EQ(Orders::Step("10"), Orders::Cooked);
    Restart();
    EXPECT_EQ(Of("10")->state, OrderInfo::complete);
}

TEST_F(OrdersTest, WhatNobodyCanCookIsForgotten) {
    Orders::Step("10");
    Orders::Step("20");
    // The materials now have no numbers to go with them. Such an order is dropped when the player
    // is read, and its friend is free to wish again.
    Of("10")->materialNumList.clear();
    Game().orderInfoList.Save();
    Restart();
    EXPECT_FALSE(Of("10"));
    EXPECT_TRUE(Of("20"));
    EXPECT_EQ(Orders::Step("10"), Orders::Wished);
}

TEST_F(OrdersTest, TheKingTakesTwoHundredAtATimeAndPaysAtOnce) {
    // One piece short of two deliveries: the first takes 200 and leaves 199, and the second must
    // be refused without taking those.
    Game().bagDic["860"] = 399;
    SuperOrder& king = SuperOrder::Instance();
    // A single delivery brings the 500 checked below, and both bag and payment are read after a
    // restart, so neither may wait to be saved.
    EXPECT_TRUE(king.Deliver("860"));
    EXPECT_FALSE(king.Deliver("860"));
    Restart();
    EXPECT_EQ(Game().bagDic.Get("860"), 199);
    EXPECT_EQ(Game().playInfo->nengLiang, 500);
}

// He does so only then: a calendar that forgets it never lets him.
TEST_F(OrdersTest, TheKingIsPlannedForDaysOnWhichOrdersGiveStars) {
    PlannedCalendar calendar;
    // Both events have to be in the calendar; there is nothing to fall back on if an id isn't
    // found.
    auto plan = [&](int id) { return *std::ranges::find(calendar.events, id, [](const auto& event) { return event->activity_number; }); };
    Rec<PlannedEvent> king = plan(108), stars = plan(106);
    // Days since the stars first came, counted within their own round. If they came every 14 days
    // for 3 days, a king who starts on day 16 would be at 16 - 14 = 2, which is less than 3 and
    // fits.
    for (int run = 0; run < 10; ++run)
        EXPECT_LT(std::fmod(king->first + run * king->every - stars->first, stars->every), stars->days) << "run " << run;
}

TEST_F(OrdersTest, EveryFriendHasHabitsThatNeverEnd) {
    for (const char* id : {"10", "20", "30", "40", "50", "51", "52", "53", "54", "55", "56", "57", "58", "59"}) {
        // Mood and clip are handed from call to call, since the next habit depends on what went
        // before.
        RoleAni::Mood mood;
        std::string clip = RoleAni::FirstOf(id);
        const auto looks = Clips::Figure(CommonUtils::LoadRoleSpineAni(id));
        EXPECT_NE(Clips::Find(*looks, clip)->mood, "sad") << id << " begins with it also when supper is ready";
        std::map<std::string, int> seen;
        // Of 400 habits at least five must differ, none may be without a name, and the most
        // frequent has to stay below 300.
        for (int i = 0; i < 400; ++i)
            ++seen[clip = RoleAni::Next(id, mood, clip)];
        EXPECT_GE(seen.size(), 5u) << id;
        EXPECT_FALSE(seen.contains("")) << id;
        EXPECT_LT(std::ranges::max_element(seen, {}, [](auto& entry) { return entry.second; })->second, 300) << id;
    }
}

namespace {
// With the friend, on the map.
class CustomerTest : public MapTest {
protected:
    // The friend gets a little over a second on the map, enough for the first wish. All tests
    // below count on that order, so a missing one stops them here.
    void SetUp() override {
        MapTest::SetUp();
        player().openFunList = {PlayInfo::Orders};
        player().playerLevel = 8;
        player().roleLevel = 1;
        Board().CreateItemByIdLocal("10", Free());
        Frames(70);
        ASSERT_TRUE(Order());
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    static GameMapInfoManager& Map() { return GlobalManager::mainMapCtl(); }
    // The cell that a drop in the middle of the map would take. It is looked up anew each time, as
    // the last thing put down may have taken it.
    static std::string Free() { return Map().GetDropTitle({0, 0})->localPos; }
    static Rec<OrderInfo> Order() { return Game().GetOrderByRoleId("10"); }
    static Object* Friend() { return Board().GetItemByItemId("10"); }
    static int Meals() { return int(Board().GetItemListByKindType(7).size()); }
    // Leaves so many cells free.
    static void Fill(int free) {
        // Fills up with 60s, and tests make room again by destroying one of them. If fewer cells
        // are free than asked for, it does nothing.
        while (int(Map().idleList.size()) > free)
            Board().CreateItemByIdLocal("60", Free());
    }
};
}

TEST_F(CustomerTest, AMealIsHandedOverOnceThereIsRoomAndCounts) {
    int counted = 0;
    Living ear;
    // Listens for type 4, which comes when a meal is handed over, so the count shows whether the
    // tasks hear of it once.
    Hooks::mainTask.Add(9, &ear, [&](int type, const std::string&) { counted += type == 4; });
    Orders::Finish(*Order());
    Fill(0);
    // With no cell left the tap must change nothing: the order stays complete, no meal appears and
    // no task counts.
    Friend()->Send("ClickPrefaItem");
    EXPECT_EQ(Order()->state, OrderInfo::complete);
    EXPECT_EQ(Meals() + counted, 0);
    Board().GetItemByItemId("60")->Send("DestroyItem");
    Friend()->Send("ClickPrefaItem");
    // The same tap again, before any frame, while the friend already rests; it may not bring a
    // second meal.
    Friend()->Send("ClickPrefaItem");
    EXPECT_EQ(Meals(), 1);
    EXPECT_EQ(counted, 1);
    EXPECT_EQ(Order()->state, OrderInfo::incd);
    Frames(1);
    Enter();
    EXPECT_EQ(Meals(), 1) << "a kill loses nothing and doubles nothing";
    EXPECT_EQ(Order()->state, OrderInfo::incd);
    Clock::Shift(10);
    Frames(70);
    // After ten seconds the rest is over. The friend may have no order or a new one by now, so
    // both are allowed.
    EXPECT_TRUE(!Order() || Order()->state != OrderInfo::incd);
}

TEST_F(CustomerTest, AMealGivesWhatHasRoomAndKeepsTheRestWhereverItGoes) {
    Object* meal = Board().CreateItemByIdLocal("2200", Free());  // three orbs and two coins
    // Five pieces and two free cells: the first tap gives two, and three stay in the meal.
    Fill(2);
    auto pieces = [] { return Board().GetItemListById("1900").size() + Board().GetItemListById("1960").size(); };
    // Such pieces may lie on the map already, so only the difference counts.
    size_t before = pieces();
    meal->Send("ClickPrefaItem");
    EXPECT_EQ(pieces(), before + 2);
    EXPECT_TRUE(PopupQueue::MapCovered()) << "no star's gift hides what falls out";
    Frames(1);
    Enter();
    Frames(60);
    meal = Board().GetItemByItemId("2200");
    ASSERT_TRUE(meal);
    // One cell is freed and the meal moves into it. What it still holds is kept by cell, so that
    // entry must move along.
    Board().GetItemByItemId("60")->Send("DestroyItem");
    meal->Get<BaseMoveCtl>()->moveToEmpty(Map().GetMapTileInfoByLocal(Free()));
    // Three more cells, together with the one that the meal has left, are room enough for the last
    // three pieces.
    for (int i = 0; i < 3; ++i)
        Board().GetItemByItemId("60")->Send("DestroyItem");
    Frames(60);
    meal->Send("ClickPrefaItem");
    Frames(2);
    EXPECT_EQ(pieces(), before + 5);
    EXPECT_EQ(Board().GetItemByItemId("2200"), nullptr);
    EXPECT_TRUE(OrderRewardModel::Instance().foodRewards.empty());
}

TEST_F(CustomerTest, WhatATastedMealStillHoldsGoesWithIt) {
    Object* meal = Board().CreateItemByIdLocal("2200", Free());
    // With one free cell the tap gives a single piece, and from then on the meal has an entry for
    // what is left. A meal that nobody has touched needs none.
    Fill(1);
    meal->Send("ClickPrefaItem");
    EXPECT_EQ(OrderRewardModel::Instance().foodRewards.size(), 1u);
    meal->Send("DestroyItem");
    EXPECT_TRUE(OrderRewardModel::Instance().foodRewards.empty());
}

TEST_F(CustomerTest, EveryFriendIsThereInPerson) {
    player().playerLevel = 20;
    player().roleLevel = 14;
    for (const char* id : {"20", "30", "40", "50", "51", "52", "53", "54", "55", "56", "57", "58", "59"}) {
        Object* friendly = Board().CreateItemByIdLocal(id, Free());
        ASSERT_TRUE(friendly) << id;
        // A friend whose figure lacks this clip has a length of 0, so missing art shows up here.
        EXPECT_GT(friendly->At<Figure>("role").Length("greet"), 0);
        EXPECT_TRUE(Clips::Knows(friendly->At<Figure>("role").DataName())) << id;
    }
    View::Main()->Owner().SetPosition(Friend()->Position() + Vec3(0, 0, -10));
    View::Main()->SetSize(5);
    Frames(90);
    TakePicture("friends");
    Frames(70);
    TakePicture("friends-later");
}

TEST_F(CustomerTest, AFriendHearsATapOnTheFace) {
    // A little above the point where the friend stands. A collider around the feet alone would
    // miss it.
    constexpr Vec3 kFace{0, 0.7f};
    EXPECT_TRUE(Friend()->Get<Collider>()->Holds(Friend()->Position() + kFace));
}

TEST_F(CustomerTest, WhatIsReadyLiesOnTopAndNoClockBeforeAFriendsFace) {
    Object& bubble = *Friend()->Find("ItemSceneTips");
    const int waiting = bubble.Get<Canvas>()->Order();
    bubble.Get<ItemSceneTips>()->ShowDone();
    Object& clock = *Layouts::Create("CountTime", Friend());
    Frames(70);
    EXPECT_GT(bubble.Get<Canvas>()->Order(), waiting);
    EXPECT_LT(clock.Get<Canvas>()->Order(), bubble.Get<Canvas>()->Order());
    // Before the face the clock must end up higher than it was hung. Far to the side, or at the
    // feet, it stays where it was put.
    for (const auto& [place, isBeforeFace] : {std::pair(Vec3(0.2f, 0.9f), true), {Vec3(4, 0.9f), false}, {Vec3(0.2f, -0.3f), false}}) {
        clock.Get<MapClock>()->Hang(place);
        Frames(70);
        EXPECT_EQ(clock.LocalPosition().y > place.y, isBeforeFace) << "it hangs above a face, and feet hide no digits";
    }
}

TEST_F(CustomerTest, ABubbleStepsAsideForWhatAnArrowPointsAt) {
    auto bubble = Friend()->Find("ItemSceneTips");
    ASSERT_TRUE(bubble && bubble->Shown());
    Object* near = Board().CreateItemByIdLocal("1720", Free());
    Object* far = Board().CreateItemByIdLocal("1720", Free());
    // The near thing lies right on the bubble and the far one nine units away, so only an arrow at
    // the first has a reason to move the bubble.
    near->SetPosition(bubble->Position());
    far->SetPosition(bubble->Position() + Vec3(9, 0, 0));
    const float before = bubble->WorldScale().x;
    far->Send("ShowJianTou", 3.f);
    EXPECT_EQ(bubble->WorldScale().x, before);
    // This arrow lasts until second 3 and the next, shown at second 1, until second 4. After 60 +
    // 150 frames it is second 3.5 and the bubble must still be gone; at 4.5 it is back.
    near->Send("ShowJianTou", 3.f);
    Frames(60);
    near->Send("ShowJianTou", 3.f);
    Frames(150);
    EXPECT_EQ(bubble->WorldScale().x, 0) << "as long as the last arrow";
    Frames(60);
    EXPECT_EQ(bubble->WorldScale().x, before);
    near->Send("ShowJianTou", 1.f);
    ItemInfoBar::Tell(near->Get<BaseItem>());
    // Seven seconds, far longer than the arrow of one second, so only the line at the bottom can
    // still keep the bubble away.
    Frames(420);
    EXPECT_EQ(bubble->WorldScale().x, 0) << "as long as the line at the bottom says to tap it";
    ItemInfoBar::Tell(far->Get<BaseItem>());
    Frames(12);
    EXPECT_EQ(bubble->WorldScale().x, before);
    near->Send("ShowJianTou", 1000.f);
    Frames(60);
    EXPECT_EQ(bubble->WorldScale().x, 0);
    // The arrow had 1000 seconds to go, so the bubble must watch the arrow itself and not just its
    // time.
    near->Find("jianTou")->Destroy();
    Frames(10);
    EXPECT_EQ(bubble->WorldScale().x, before) << "the player has found it";
}

// "Drop onto two side by side", and nobody saw any.
TEST_F(CustomerTest, ABubbleStepsAsideForWhatAThingIsToMergeWith) {
    auto bubble = Friend()->Find("ItemSceneTips");
    const float before = bubble->WorldScale().x;
    for (int i = 0; i < 3; ++i)
        Board().CreateItemByIdLocal("330", Free());
    Frames(60);
    const auto things = Board().GetItemListByItemId("330");
    // ThreeAlike names the cell of one of the three. The other two are laid on the bubble, as they
    // are what this one is to be dropped onto.
    const Object* third = Board().GetItemByLocal(ThreeAlike::Like(*things[0]->Get<BaseItem>()).First());
    for (Object* thing : things)
        if (thing != third)
            thing->SetPosition(bubble->Position());
    // Told without the wish to merge, the line concerns the third thing alone, so the bubble over
    // the other two stays.
    ItemInfoBar::Tell(third->Get<BaseItem>());
    EXPECT_EQ(bubble->WorldScale().x, before);
    ItemInfoBar::Tell(third->Get<BaseItem>(), ItemInfoBar::Wants::Merge);
    Frames(240);
    EXPECT_EQ(bubble->WorldScale().x, 0);
    ItemInfoBar::Tell(nullptr);
    Frames(12);
    EXPECT_EQ(bubble->WorldScale().x, before);
}

TEST_F(CustomerTest, WhoNeedsMagicIsLedToAFriendWithAWishBeforeOneWhoOnlySaysHello) {
    // Copied before the first friend is put to rest, or the copy would rest as well and nobody
    // would have a wish.
    auto wish = std::make_shared<OrderInfo>(*Order());
    wish->roleId = "20";
    Order()->state = OrderInfo::incd;
    Game().orderInfoList.push_back(wish);
    Board().removeItemByType(FamilyIds::orbs);
    Board().CreateItemByIdLocal("20", Free());
    Frames(70);
    Board().ShowFriend();
    EXPECT_TRUE(Board().GetItemByItemId("20")->Find("jianTou"));
}

TEST_F(CustomerTest, AMealIsPutDownWhereOneSeesIt) {
    Store::SetInt(Orders::kServed, Orders::KnowsMeals);  // or an arrow would hang there
    Board().CreateItemByIdLocal("20", Free());
    Frames(70);
    Orders::Finish(*Order());
    // Finds out where the meal would go by distance alone. A bubble is then hung over that cell,
    // so the meal has to choose one that can be seen.
    const std::string nearest = Map().GetDropTitle(Cell::Of(Friend()->Get<BaseItem>()->Tile()->localPos))->localPos;
    Object* sign = Layouts::Create("ItemSceneTips", Board().GetItemByItemId("20"));
    sign->SetPosition(Grid::Stand(Cell::Of(nearest)) + Vec3(0, 0.3f));
    Friend()->Send("ClickPrefaItem");
    Frames(60);
    const Object* meal = Board().GetItemListByKindType(7).at(0);
    EXPECT_TRUE(InSight().Shows(*meal)) << meal->Get<BaseItem>()->Tile()->localPos << ", not " << nearest;
}

TEST_F(CustomerTest, AFirstOrderIsShownStepByStep) {
    GameData& game = Game();
    game.bagDic.Clear();
    Board().CreateItemByIdLocal("850", Free());
    OrderLesson::Begin();
    Object* tree = Board().CreateItemByPosition("1250", {});
    // The tree gets an arrow of its own first. Work on it has to remove that one, while the
    // friend's stays.
    tree->Send("ShowJianTou", 9.f);
    tree->Send("ClickCaiJi");
    EXPECT_FALSE(tree->Find("jianTou"));
    EXPECT_TRUE(Friend()->Find("jianTou")) << "who wishes for something shows it, whatever else is done first";
    // Replaces whatever was wished for by two pieces of 860. The field put down above grows them
    // and the bag is empty, so the lesson has something to find.
    Order()->materialList = {"860"};
    Order()->materialNumList = {"2"};
    Orders::Refresh(*Order());
    Friend()->Send("ClickPrefaItem");
    Frames(60);
    EXPECT_TRUE(OrderLesson::At(OrderLesson::Window));
    OrderItem* card = Scene::Find("DialogOrder")->AllDown<OrderItem>().at(0);
    EXPECT_TRUE(card->Owner().Find("jianTou")->Shown());
    // With ingredients missing this button opens the shop instead of cooking.
    card->OnClickZhiZuoBtn();
    Frames(60);
    auto shop = Scene::Find("BuyDialog");
    ASSERT_TRUE(shop);
    EXPECT_FALSE(shop->Find("view/ways/buyBtn")->Shown()) << "nobody pays in a lesson";
    TakePicture("lesson-find");
    shop->Send("ClickFindBtn");
    Frames(60);
    EXPECT_EQ(Store::Int("GuideId"), OrderLesson::Field);
    Object* crop = nullptr;
    std::vector<std::string> harvest{"860"};
    // The callback hands out the crop that was made. As it may come later than the call, frames
    // pass before the pointer is used.
    Board().CreateItemByList(harvest, Free(), {}, [&](Object* made) { crop = made; });
    Frames(40);
    ASSERT_TRUE(crop);
    EXPECT_TRUE(crop->Find("jianTou"));
    EXPECT_EQ(Store::Int("GuideId"), OrderLesson::Over);
}

TEST_F(CustomerTest, WhoFindsTheOrdersByTheirButtonNeedsNoArrowToThem) {
    OrderLesson::Begin();
    ASSERT_TRUE(Friend()->Find("jianTou"));
    // The lesson has moved on without the friend being tapped, so the arrow is still there.
    // Opening the window has to take it down.
    OrderLesson::GoTo(OrderLesson::Over);  // the first field was harvested before
    DialogManager::Call("OpenOrderDlg");
    Frames(2);
    EXPECT_FALSE(Friend()->Find("jianTou"));
}

TEST_F(CustomerTest, WhoseFirstFieldLiesUnderCloudsIsLedToThem) {
    // The clouds and their signs are put up on this event; without it there would be no level4 to
    // look for.
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    auto clouds = Scene::Find("Grid/level4");
    ASSERT_TRUE(clouds);
    // Puts the player at the stage at which ingredients are missing, without playing the steps
    // before it.
    OrderLesson::GoTo(OrderLesson::Missing);
    auto shop = DialogManager::Open<BuyDialog>("BuyDialog");
    shop->itemDic = {{"860", 2}};
    Frames(60);
    EXPECT_FALSE(shop->Owner().Find("view/ways/buyBtn")->Shown()) << "nobody pays in a lesson";
    shop->ClickFindBtn();
    EXPECT_TRUE(clouds->Find("jianTou"));
}

TEST_F(CustomerTest, WhoLacksACropIsLedToTheFieldThatHasItSoonest) {
    std::vector<Object*> fields;
    for (int state : {FarmStateInfo::Withered, FarmStateInfo::Growing, FarmStateInfo::Ripe}) {
        fields.push_back(Board().CreateItemByIdLocal("850", Free()));
        FarmModel::Instance().GetFarmStateInfo(fields.back()->Get<BaseItem>()->Tile()->localPos)->state = state;
    }
    // Goes from the back, so the ripe field is tried first, then the growing one and last the
    // withered one. Each is destroyed after its turn, which leaves the next best.
    for (; !fields.empty(); fields.pop_back()) {
        auto shop = DialogManager::Open<BuyDialog>("BuyDialog");
        shop->itemDic = {{"860", 2}};
        Frames(60);
        shop->ClickFindBtn();
        EXPECT_TRUE(fields.back()->Find("jianTou")) << fields.size();
        Frames(60);
        fields.back()->Send("DestroyItem");
    }
}

TEST_F(CustomerTest, WhoseLastFieldHasWitheredIsLedToTheShopForANewOne) {
    for (Object* field : Board().GetItemListById("920"))
        field->Send("DestroyItem");
    // With these lands open no clouds are left to be led to, so the way can end at a field or at
    // the shop.
    player().openMapTypeList = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
    player().gold = 1000;
    auto ask = [] {
        auto window = DialogManager::Open<BuyDialog>("BuyDialog");
        window->itemDic = {{"930", 5}};
        Frames(60);
        return window;
    };
    auto window = ask();
    EXPECT_FALSE(window->Owner().Find("view/ways/findBtn")->Shown()) << "there is no shop yet";
    window->CloseAction();
    player().openFunList.push_back(PlayInfo::Shop);
    // A withered field still stands there but can't give the crop, so the button must lead on to
    // the shop, which is open by now.
    Object* worn = Board().CreateItemByIdLocal("920", Free());
    FarmModel::Instance().GetFarmStateInfo(worn->Get<BaseItem>()->Tile()->localPos)->state = FarmStateInfo::Withered;
    window = ask();
    window->ClickFindBtn();
    Frames(60);
    BuyCaiLiaoItem* patch = nullptr;
    for (auto* ware : Scene::FindAll<BuyCaiLiaoItem>())
        patch = ware->Owner().Shown() && ware->Sells("920") ? ware : patch;
    ASSERT_TRUE(patch);
    EXPECT_TRUE(patch->Owner().Find("jiantou")->Shown());
    TakePicture("shop-patch");
    // The old field goes and the new one is bought but not on the map yet. With nothing to be led
    // to, the button has to hide instead of offering a second purchase.
    worn->Send("DestroyItem");
    patch->ClickBuyBtn();
    Scene::Find<DialogShop>()->CloseAction();
    Frames(60);
    EXPECT_FALSE(ask()->Owner().Find("view/ways/findBtn")->Shown()) << "there was one, and a plane has it";
}

TEST_F(CustomerTest, WhoLacksMilkIsLedToTheCows) {
    // Lets the clouds over the shed appear, as the way to the milk ends there while they are
    // closed.
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    auto shop = DialogManager::Open<BuyDialog>("BuyDialog");
    shop->itemDic = {{"1060", 1}};
    Frames(60);
    auto clouds = Scene::Find("Grid/level7");
    ASSERT_TRUE(clouds) << "they hide the shed";
    EXPECT_TRUE(shop->Owner().Find("view/ways/findBtn")->Shown());
    shop->ClickFindBtn();
    EXPECT_TRUE(clouds->Find("jianTou"));
    Frames(200);
    // Still held back after 200 frames and free again after 400: the pause must be long enough to
    // look, and must end by itself.
    EXPECT_TRUE(PopupQueue::MapCovered()) << "nothing comes by itself while they look there";
    Frames(200);
    EXPECT_FALSE(PopupQueue::MapCovered());
}

TEST_F(CustomerTest, TheWindowCooksBuysAndHandsOver) {
    player().zuanShi = 100;
    Game().bagDic.Clear();
    // The wish was made before the bag was emptied, so its state and the number of missing pieces
    // have to be worked out again.
    Orders::Refresh(*Order());
    // Stands for an order that was saved with other rewards. The card must show the numbers of the
    // meal's row, not these.
    Order()->rewardList = {"2091"};  // before an update
    Order()->rewardNumList = {"90"};
    Object* window = DialogManager::Call("OpenOrderDlg", std::string("10"));
    ASSERT_TRUE(window);
    Frames(60);
    auto card = [&] { return window->AllDown<OrderItem>().at(0); };
    EXPECT_EQ(card()->Owner().Find("rewards")->ChildAt(0)->At<Label>("num").GetText(),
              "+" + TaskRows::GetOrderInfoByItemId(Order()->iconId)->rewardNumList[0])
        << "what the meal will pay";
    card()->OnClickZhiZuoBtn();
    Frames(60);
    auto shop = Scene::Find("BuyDialog");
    ASSERT_TRUE(shop) << "nothing is in the bag";
    // Read before paying, because the purchase brings the missing pieces and the number is worked
    // out anew.
    int missing = Order()->sortIndex;
    shop->At<PayButton>("view/ways/buyBtn").ClickPay();
    Frames(60);
    // Each missing piece costs 3: if two are missing, 100 - 6 = 94 are left.
    EXPECT_EQ(player().zuanShi, 100 - 3 * missing);
    EXPECT_EQ(Order()->state, OrderInfo::materialEnough);
    card()->OnClickZhiZuoBtn();
    EXPECT_EQ(Order()->state, OrderInfo::inproduction);
    EXPECT_EQ(Game().bagDic.Count(), 0u);
    auto pointed = [&] { return card()->Owner().Find("jianTou")->Active(); };
    EXPECT_FALSE(pointed()) << "beginners aren't led to pay";
    // Leaves exactly the last 30 seconds, in which finishing costs nothing; the purse is compared
    // again right after.
    Clock::Shift(Order()->leftTime - 30);
    Frames(130);
    EXPECT_TRUE(pointed());
    card()->onClickCdBtn();
    EXPECT_EQ(Order()->state, OrderInfo::complete) << "the last half minute is free";
    EXPECT_EQ(player().zuanShi, 100 - 3 * missing);
    auto turnTo = [&](int page) {
        window->Find("view/shop/tabs")->ChildAt(page)->Get<Toggle>()->SetOn(true);
        Frames(10);
    };
    turnTo(1);
    window->AllDown<CookBookPanel>().at(0)->OnClickEvent(3);
    TakePicture("recipes");
    EXPECT_EQ(window->Find("view/shop/cookBook/meals/content")->ChildCount(),
              int(TaskRows::listOrder().size()));
    // Three pieces of one material fill one place in the list, so the count below is 1.
    Game().AddToBagDic("860", 3);
    turnTo(2);
    TakePicture("materials");
    EXPECT_EQ(window->Find("view/shop/materials/held/content")->ChildCount(), 1);
    Tap(window->Find("view/friends")->ChildAt(1)->Position());
    EXPECT_TRUE(card()->Owner().Shown()) << "whose wishes one wants to see";
    card()->OnClickLingQu();
    Frames(60);
    EXPECT_EQ(Meals(), 1);
    EXPECT_FALSE(DialogManager::IsOpen("DialogOrder"));
}

// Somebody's finger is over the upper part of that button of a card, on each card and on screens of three widths.
static void OnEachCard(const char* button, const std::function<void()>& prepare, const std::function<void(Vec3 finger)>& tap) {
    // Three widths times three cards make nine rounds, since a button can lie over a different
    // part of the next window in each of them.
    for (int width : {1000, 1334, 1624})
        for (size_t card : {0, 1, 2}) {
            SCOPED_TRACE(ToText(width) + ", " + ToText(int(card)));
            Window::Resize(width, 750);
            // Comes before the window, which shows the orders as they are when it opens.
            prepare();
            Object* window = DialogManager::Call("OpenOrderDlg");
            Frames(60);
            const auto cards = window->AllDown<OrderItem>();
            // Three orders have to be there, or some card would go untested; the tests that call
            // this see to it.
            ASSERT_EQ(cards.size(), 3u);
            const auto pressed = cards[card]->Owner().Find(button);
            ASSERT_TRUE(pressed->Shown());
            // The button reaches half its height above its middle, so 0.4 is still on it, close to
            // the upper edge.
            tap(pressed->ToWorld({0, pressed->Size().y * 0.4f}));
            window->Destroy();
            // A tap may have opened one of these. It would lie over the cards in the next round.
            for (const char* page : {"BuyDialog", "CdDialog"})
                if (auto opened = Scene::Find(page))
                    opened->Destroy();
            Frames(2);
        }
}

TEST_F(CustomerTest, ASecondTapOnIngredientsBuysNone) {
    player().zuanShi = 100;
    player().roleLevel = 3;
    Game().bagDic.Clear();
    // Together with the friend from SetUp these make the three orders that OnEachCard asks for.
    for (const char* guest : {"20", "30"})
        Orders::Step(guest);
    Orders::Refresh(*Order());
    OnEachCard("buy", [] {}, [](Vec3 finger) {
        Tap(finger);
        EXPECT_TRUE(Scene::Find("BuyDialog"));
        // More than a second, so that the shop has opened fully and its buttons take taps. The
        // second tap at the same spot must hit no price.
        Frames(72);
        TapAgain(finger);
        EXPECT_EQ(player().zuanShi, 100);
    });
}

// In its place comes the price of the wait, and then a page with the same price: above the finger.
TEST_F(CustomerTest, WhoTapsMakeAgainAndAgainBuysNoTime) {
    player().roleLevel = 3;
    // Each round cooks a meal, so purse, orders and ingredients are set up again before each
    // window. A hundred of each food is plenty for any order.
    const auto canAllBeMade = [] {
        player().zuanShi = 100;
        Game().orderInfoList.clear();
        for (const char* guest : {"10", "20", "30"})
            Orders::Step(guest);
        for (const auto& order : Game().orderInfoList) {
            for (const std::string& food : order->materialList)
                Game().AddToBagDic(food, 100);
            Orders::Refresh(*order);
        }
    };
    OnEachCard("zhiZuo", canAllBeMade, [](Vec3 finger) {
        bool isAsked = false;
        // Eight taps, a little under a second apart, at one spot: the first cooks, and the others
        // meet whatever has come under the finger.
        for (int tap = 0; tap < 8; ++tap) {
            TapAgain(finger);
            Frames(54);
            isAsked |= bool(Scene::Find("CdDialog"));
        }
        // Shows that the taps did reach the page with the price. Without it an untouched purse
        // would prove little.
        EXPECT_TRUE(isAsked);
        EXPECT_EQ(player().zuanShi, 100);
    });
}

TEST_F(CustomerTest, FindAndThePriceStayInTheirPlacesWhereTheOtherIsMissing) {
    player().openMapTypeList = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
    // With no field left there is nothing to find, so the shop can show its price alone.
    for (Object* field : Board().GetItemListById("850"))
        field->Send("DestroyItem");
    std::map<std::string, std::set<float>> places;
    auto look = [&] {
        auto shop = DialogManager::Open<BuyDialog>("BuyDialog");
        shop->itemDic = {{"860", 2}};
        Frames(60);
        std::string shown;
        for (const Object* button : shop->Owner().Find("view/ways")->Children())
            if (button->Shown()) {
                shown += button->Name() + " ";
                // Keeps all positions at which a button was seen. One that never moves leaves a
                // single number in its set.
                places[button->Name()].insert(button->Position().x);
            }
        shop->Owner().Destroy();
        Frames(2);
        return shown;
    };
    EXPECT_EQ(look(), "buyBtn ");
    Board().CreateItemByIdLocal("850", Free());
    EXPECT_EQ(look(), "findBtn buyBtn ");
    // In a lesson the price is hidden, which gives the third case, find alone.
    OrderLesson::GoTo(OrderLesson::Missing);
    EXPECT_EQ(look(), "findBtn ");
    for (const auto& [button, seen] : places)
        EXPECT_EQ(seen.size(), 1u) << button;
}

TEST_F(CustomerTest, AWishThatComesMeanwhileMovesNothingInTheWindow) {
    // Takes the places of the faces and the cards together, and waits first so that nothing is
    // still moving.
    auto places = [] {
        Frames(70);
        std::vector<Vec2> all;
        for (const char* row : {"view/friends", "view/shop/orderPanel/orders/content"})
            for (Object* child : Scene::Find("DialogOrder")->Find(row)->Children())
                if (child->Active())
                    all.push_back(child->Position().XY());
        return all;
    };
    DialogManager::Call("OpenOrderDlg");
    const auto before = places();
    player().roleLevel = 2;
    // A second order now exists while the window is open. It may show up only when the window is
    // opened again.
    ASSERT_EQ(Orders::Step("20"), Orders::Wished);
    EXPECT_EQ(places(), before);
    Scene::Find<OrderDialog>()->CloseAction();
    Frames(60);
    DialogManager::Call("OpenOrderDlg");
    EXPECT_EQ(places().size(), before.size() + 2) << "a card and a face";
}

TEST_F(CustomerTest, FriendsWaitWhileTheMagnetIsInUse) {
    // With the magnet first no window is open yet, so the tap that must do nothing can be judged.
    // The other way round the window would stay open.
    for (const bool inUse : {true, false}) {
        CommondInfo::usemagent = inUse;
        Friend()->Send("ClickPrefaItem");
        EXPECT_EQ(DialogManager::IsOpen("DialogOrder"), !inUse);
    }
}

TEST_F(CustomerTest, TheWindowComesBackForTheNextMealUnlessThePlayerTurnsElsewhere) {
    Store::SetInt(Orders::kServed, Orders::KnowsMeals);
    player().roleLevel = 5;
    for (const char* guest : {"20", "30", "40", "50"})
        Board().CreateItemByIdLocal(guest, Free());
    Frames(70);
    // Goes through a copy of the list, so that the orders can change while it runs.
    for (const auto& order : std::vector(Game().orderInfoList))
        Orders::Finish(*order);
    ASSERT_EQ(Game().orderInfoList.size(), 5u);
    PopupQueue::GreetAgain();  // they are at play
    DialogManager::Call("OpenOrderDlg");
    // One tap comes so soon that it belongs to the first, one when the next meal could be taken.
    constexpr int kNever = 0, kDoubleTap = 12, kNextMeal = 36;  // frames until they tap again
    // Hands over the first meal and puts a finger down again after so many frames, beside the
    // button by `aside` and moved on by `swipe`. Answers whether the window has come back.
    auto claim = [](int tapsAgain, Vec2 aside = {}, Vec2 swipe = {}) {
        Frames(60);
        OrderItem& card = *Scene::Find("DialogOrder")->AllDown<OrderItem>().at(0);
        // Worked out before the claim, because the card and its button may be gone afterwards.
        const Vec2 button = View::ToScreen(card.Owner().Find("lingQu")->Position());
        card.OnClickLingQu();
        Frames(tapsAgain);
        if (tapsAgain)
            Input::Press(0, button + aside);
        Frames(2);
        if (tapsAgain && aside == Vec2()) {
            EXPECT_TRUE(Touches::At(0).tooMany && !Touches::At(0).fromWidget) << "the map hears no tap, but a swipe";
        }
        Input::Move(0, button + aside + swipe);
        Frames(2);
        Input::Release(0);
        Frames(150);
        return DialogManager::IsOpen("DialogOrder");
    };
    // Five meals are ready and each claim uses one: two here, one with a tap elsewhere, one with a
    // swipe, and the last with nothing to follow it.
    for (int tapsAgain : {kDoubleTap, kNextMeal})
        EXPECT_TRUE(claim(tapsAgain)) << tapsAgain;
    EXPECT_FALSE(claim(kNextMeal, {0, 200}));
    DialogManager::Call("OpenOrderDlg");
    EXPECT_FALSE(claim(kNextMeal, {}, {100, 0})) << "whoever moves the map wants to see that";
    DialogManager::Call("OpenOrderDlg");
    EXPECT_FALSE(claim(kNever)) << "it was the last one";
}

TEST_F(CustomerTest, ANewFriendIsIntroducedOnceAndPaidFor) {
    // The task and the call below it bring the new friend up to the welcome; the new start then
    // cuts in before it was shown.
    TaskModel::Instance().CreateTaskInfo(3150);
    Hooks::mainTask(2, "30");
    player().roleLevel = 3;
    GameData::Instance().playInfo.Save();
    Enter();  // killed before anybody could say hello
    Frames(120);
    // Stories come first, one after another, and the welcome waits behind them.
    while (auto story = Scene::Find("StroyDialogNew")) {
        story->Destroy();
        Frames(120);
    }
    // Counted before the click, so that the payment is the only difference. Two clicks must add 10
    // of 2075 once, and another start nothing more.
    Ledger expected = Owned();
    expected["2075"] += 10;
    auto dialog = Scene::Find<OpenRoleDialog>();
    ASSERT_TRUE(dialog);
    dialog->ClickBtnEvent();
    dialog->ClickBtnEvent();
    EXPECT_EQ(Owned(), expected);
    EXPECT_FALSE(Scene::Find("purse")) << "the map's own counters are in sight again";
    EXPECT_TRUE(Scene::Find<PopupQueue>()->IsInDlg(36, 30)) << "a bundle for the third friend";
    Enter();
    Frames(120);
    EXPECT_FALSE(Scene::Find<OpenRoleDialog>());
    EXPECT_EQ(Owned(), expected);
}

TEST_F(CustomerTest, WhoeverIsMissingSleepsUntilTheirThingsAreMerged) {
    player().roleLevel = 6;
    for (int friendly = 2; friendly <= 14; ++friendly) {
        Object* dialog = DialogManager::Call("MergeRole", friendly);
        Frames(3);
        // With a roleLevel of 6 the friends 2 to 6 are here and 7 to 14 are missing.
        const char* shown = friendly <= 6 ? "awake" : "asleep";
        EXPECT_TRUE(dialog->Find(std::string("view/") + shown)->Active()) << friendly;
        // Exactly one of the two pictures may be shown, never both or none.
        EXPECT_NE(dialog->Find("view/awake")->Active(), dialog->Find("view/asleep")->Active()) << friendly;
        dialog->Destroy();
        Frames(1);
    }
}

TEST_F(CustomerTest, ANewFriendKeepsNobodyWaiting) {
    DialogManager::Call("OpenRoleDialog", std::pair(4160, std::string("10")));
    Object& dialog = *Scene::Find("OpenRoleDialog");
    auto touch = [&](const char* part) {
        Input::Press(0, View::ToScreen(dialog.Find(part)->Position()));
        Frames(2);
        Input::Release(0);
        Frames(2);
    };
    // Stops while the friend is still growing to full size. The first touch completes that and
    // closes nothing; only the button closes.
    Frames(18);
    EXPECT_NE(dialog.Find("view/who/role")->LocalScale().x, 1);
    touch("view/anywhere");
    EXPECT_EQ(dialog.Find("view/who/role")->LocalScale().x, 1) << "a touch ends what still moves";
    EXPECT_FALSE(dialog.Get<OpenRoleDialog>()->Closing());
    touch("view/desc/okBtn");
    EXPECT_TRUE(dialog.Get<OpenRoleDialog>()->Closing());
}

TEST_F(CustomerTest, NobodyIsSadWhileTheyAreWelcomed) {
    DialogManager::Call("OpenRoleDialog", std::pair(4160, std::string("10")));
    auto littleRed = Scene::Find("OpenRoleDialog/view/who/role")->Get<Figure>();
    for (int second = 0; second < 60; ++second) {
        Frames(60);
        ASSERT_NE(littleRed->Playing(), "4bukaixin") << "after " << second << " s";
    }
}

TEST_F(CustomerTest, NobodyIsSadBesideAMealThatIsReady) {
    Orders::Finish(*Order());
    // The friend may finish the habit that was running when the meal got ready, so watching begins
    // after it.
    Frames(150);  // what they were about
    auto littleRed = Friend()->GetDown<RoleAni>()->Owner().Get<Figure>();
    for (int second = 0; second < 60; ++second) {
        Frames(60);
        ASSERT_NE(littleRed->Playing(), "4bukaixin") << "after " << second << " s";
    }
}

TEST_F(CustomerTest, WhoLacksIngredientsIsOfferedABasketOnceADay) {
    // Sets the level, makes the offer and clears it away again, so the next call judges a new one.
    auto offered = [](int level) {
        player().playerLevel = level;
        OrderIngredientPay::Offer();
        auto dialog = Scene::Find("OrderIngredientPay");
        const bool isOpen = dialog;
        if (isOpen)
            dialog->Destroy();
        Frames(1);
        return isOpen;
    };
    EXPECT_FALSE(offered(5));
    EXPECT_FALSE(offered(8));
    // The refusals at 5 and 8 must not use up the day's offer, and this one does. So level 9 is
    // refused now and accepted after 36 hours, which always reach another day.
    EXPECT_TRUE(offered(7));
    EXPECT_FALSE(offered(9));
    Clock::Shift(36 * 3600);
    EXPECT_TRUE(offered(9));

    // Levels 6 and 9 have something to look forward to and must name it at the end of the text. An
    // empty entry means that the plain sentence is expected.
    for (auto [level, later] : {std::pair{6, "1000\"> from level 7."}, {7, ""}, {9, "1160\"> from level 11."}, {11, ""}}) {
        player().playerLevel = level;
        Object* dialog = DialogManager::Call("OpenOrderIngredientPay");
        Frames(1);
        const std::string says = dialog->At<Label>("view/words").GetText();
        EXPECT_TRUE(*later ? says.ends_with(later) : says == "A lovely bundle, only for a short while!") << says;
        dialog->Destroy();
        Frames(1);
    }

    TestStore store;
    struct Case {
        int level, wheat, milk, coins;
    };
    for (const Case& c : {Case{7, 25, 0, 300}, {9, 20, 20, 0}}) {
        SCOPED_TRACE(c.level);
        player().playerLevel = c.level;
        Game().bagDic.Clear();
        int coins = player().gold;
        Object* dialog = DialogManager::Call("OpenOrderIngredientPay");
        Frames(30);
        dialog->At<PayButton>("view/buyBtn").ClickPay();
        // The level rises between the press and the payment. The basket must still hold what it
        // showed, so at level 7 that is 25 wheat, no milk and 300 coins.
        player().playerLevel = 20;  // what was shown is what comes
        store.Pay(ToText(c.level), "p", "quick_production_package2_1.99");
        Frames(60);
        EXPECT_EQ(Game().bagDic.Get("860"), c.wheat);
        EXPECT_EQ(Game().bagDic.Get("1060"), c.milk);
        EXPECT_EQ(player().gold, coins + c.coins);
        EXPECT_FALSE(DialogManager::IsOpen("OrderIngredientPay"));
    }
}

// A hasty finger, a full meadow, kills and a clock that jumps: each meal that was cooked is served once and gives all it has.
TEST_F(CustomerTest, WhateverHappensNoMealIsLostOrDoubled) {
    player().playerLevel = 15;
    player().roleLevel = 4;
    for (const char* id : {"20", "30", "40"})
        Board().CreateItemByIdLocal(id, Free());
    int cooked = 0, served = 0, due = 0;
    Living ear;
    Hooks::mainTask.Add(9, &ear, [&](int type, const std::string&) { served += type == 4; });
    auto onTheFire = [] {
        return int(std::ranges::count_if(Game().orderInfoList, [](const auto& order) {
            return order->state == OrderInfo::inproduction || order->state == OrderInfo::complete;
        }));
    };
    // Everything that lies there, and what the meals still hold
    auto worth = [] {
        int pieces = 0;
        for (const auto& [cell, tile] : Map().m_openDic) {
            // Cells without a known thing and friends are left out, as neither is something that
            // could be lost.
            Rec<ItemInfo> item = ItemRows::GetItemInfoById(tile->itemId);
            if (!item || item->IsFriend())
                continue;
            auto meal = OrderRewardModel::Instance().GetFoodRewards(cell);
            // A meal that was never tapped has no entry, so its full contents are taken from its
            // row. One with three rewards and a last item counts 4, and giving out a piece moves 1
            // from the meal to the map without changing the sum.
            if (!meal && item->kindType == 7)
                meal = OrderRewardModel::Fresh(item->itemId);
            pieces += meal ? int(meal->rewardList.size()) + !meal->lastItemId.empty() : 1;
        }
        return pieces;
    };
    auto any = [](const auto& list) { return list[size_t(Random::Range(0, int(list.size())))]; };
    Fill(6);
    due = worth();
    for (int step = 0; step < 1500; ++step) {
        SCOPED_TRACE(step);
        std::string who = any(std::vector<std::string>{"10", "20", "30", "40"});
        Rec<OrderInfo> order = Game().GetOrderByRoleId(who);
        int before = served;
        auto meals = Board().GetItemListByKindType(7);
        // The upper end isn't included, as in any() above, so 0 to 8 come up and 8 falls to
        // default.
        switch (Random::Range(0, 9)) {
            case 0: case 1:
                // Brings what is missing first, so cooking fails only because of the state the
                // order is in. Just the successes are counted.
                for (size_t i = 0; order && i < order->materialList.size(); ++i)
                    Game().AddToBagDic(order->materialList[i], Orders::Missing(*order, i));
                cooked += order && Orders::Cook(*order);
                break;
            case 2: case 3: Board().GetItemByItemId(who)->Send("ClickPrefaItem"); break;
            case 4: case 5: if (!meals.empty()) any(meals)->Send("ClickPrefaItem"); break;
            // Moving a half-eaten meal must take its entry to the new cell, or worth() would count
            // it as a full one.
            case 6: if (!meals.empty() && Map().hasIdleTile()) any(meals)->template Get<BaseMoveCtl>()->moveToEmpty(Map().GetMapTileInfoByLocal(Free())); break;
            // From one hour back to two hours on: time may finish a meal or a rest, but it must
            // never change the sums.
            case 7: Clock::Shift(Random::Range(-3600, 7200)); break;
            default:  // the meadow fills up, and is tidied when it is full
                if (Map().hasIdleTile()) {
                    Board().CreateItemByIdLocal("60", Free());
                    ++due;
                    break;
                }
                // Only a full meadow is tidied. Each thing destroyed here was worth 1, so `due`
                // falls by one for each.
                for (const char* id : {"60", "1959", "1900", "1960", "1910", "1970", "2091", "1720", "2080"})
                    for (Object* thing : Board().GetItemListById(id)) {
                        thing->Send("DestroyItem");
                        --due;
                    }
        }
        if (served > before) {
            // A served meal brings its whole contents to the map at once. The order was fetched
            // before the tap and still names the meal.
            auto meal = OrderRewardModel::Fresh(order->iconId);
            due += int(meal->rewardList.size()) + !meal->lastItemId.empty();
        }
        // Goes through a copy, since destroying a window changes the list of children.
        for (Object* dialog : std::vector(Scene::Find("Canvas")->Children()))
            if (dialog->Get<BaseDialog>())
                dialog->Destroy();
        // No frame, half a second or a second, so some steps follow each other before anything has
        // finished.
        Frames(step % 3 * 30);
        // Every fortieth step ends in a new start, 37 in all, and the sums are compared right
        // after it.
        if (step % 40 == 39)
            Enter();
        ASSERT_EQ(worth(), due);
        ASSERT_EQ(onTheFire(), cooked - served);
    }
    // Makes sure that the run has really served meals; sums that never move would agree as well.
    EXPECT_GT(served, 50);
}
