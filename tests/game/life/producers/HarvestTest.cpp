/*
 * Tests where Harvest leads a player who needs wheat or milk, and whether it finds any source at
 * all. SetUp clears the board of crops, farm goods and fields and leaves one cow with milk ready,
 * so each test adds just the sources it compares. Next turns the cell that Harvest picks into the
 * item lying there, which makes the choice easy to check. The errands, the magic dialog and an
 * order are then held to the same choice.
 */
#include "game/board/BaseItem.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/BuyDialog.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/producers/Harvest.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/shop/goods/DialogShop.h"
#include "game/ui/DialogManager.h"
#include "tests/game/play/MapTest.h"

namespace {
constexpr const char *kWheat = "860", *kMilk = "1060", *kWheatField = "850";

// No field is left, and a cow stands in the barn.
class HarvestTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 8;
        player().openMapTypeList = {1, 2, 3, 4, 5, 6, 7};
        player().openFunList.push_back(PlayInfo::Shop);
        GameData::Instance().playInfo.Save();
        // The areas opened above are built only by a new start, and the clearing below has to
        // reach what lies in them.
        Enter();
        for (int kind : {ItemInfo::Crop, ItemInfo::FarmGood, ItemInfo::Field})
            for (Object* thing : Board().GetItemListByKindType(kind))
                thing->Send("DestroyItem");
        const auto farm = LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(ItemIds::cowShed);
        LivesFarmsModel::Instance().Complete(farm);
        cow = farm->liveFarmsList.front();
        LivesFarmsModel::Instance().Grown(cow);
        Frames(2);
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    static std::string Put(const char* id) { return Board().CreateItemByPosition(id, {})->Get<BaseItem>()->Tile()->localPos; }
    // Gives the id of the item in the chosen cell, or an empty text if Harvest names no cell.
    // Without goods, any harvest will do.
    static std::string Next(std::vector<std::string> goods = {}) {
        auto tile = GlobalManager::mainMapCtl().m_openDic.Get(Harvest(std::move(goods)).Cell());
        return tile ? tile->itemId : "";
    }

    Rec<LivesFramsInfo> cow;
};
}

TEST_F(HarvestTest, AllWhoAskForItAreLedToTheSame) {
    DailyTaskInfo today;
    today.taskId = 7;
    WeeklyTaskInfo thisWeek;
    thisWeek.taskId = 16;
    const std::pair<const char*, std::function<void()>> kAskers[]{
        {"the day's errand", [&] { DailyTaskModel::Instance().Lead(today); }},
        {"the week's errand", [&] { WeeklyTaskModel::Instance().Lead(thisWeek); }},
        {"who needs magic", [] { DialogManager::Open("NengliangShow")->Send("ClickBtnOne"); }},
        {"an order", [] {
             auto order = DialogManager::Open<BuyDialog>("BuyDialog");
             order->itemDic = {{kMilk, 1}};
             order->ClickFindBtn();
         }},
    };
    Object* barn = Board().GetItemByItemId(ItemIds::cowShed);
    ASSERT_TRUE(barn);
    for (const auto& [who, ask] : kAskers) {
        ask();
        auto arrow = barn->Find("jianTou");
        ASSERT_TRUE(arrow) << who;
        // Removed, so that the next one who asks has to bring an arrow of its own.
        arrow->Destroy();
        Frames(60);
    }
}

TEST_F(HarvestTest, ItIsWhereSomeIsToBeHadFirst) {
    auto& farms = LivesFarmsModel::Instance();
    const auto wheat = FarmModel::Instance().GetFarmStateInfo(Put(kWheatField));
    EXPECT_EQ(Next({kMilk}), ItemIds::cowShed);
    // The cow has just been milked, so the field comes first.
    farms.Harvested(farms.GetLiveFarmSateInfoByItemId(ItemIds::cowShed), cow);
    EXPECT_EQ(Next(), kWheatField) << "a cow takes longer";
    FarmModel::Instance().Harvested(wheat);
    EXPECT_EQ(Next(), kWheatField);
    // One second is less than the field needs, so the barn leads again. Goods already lying on the
    // board come before both, but only if they are what was asked for: wheat still leads to the
    // field.
    cow->leftTime = 1;
    EXPECT_EQ(Next(), ItemIds::cowShed);
    Put(kMilk);
    EXPECT_EQ(Next(), kMilk);
    EXPECT_EQ(Next({kWheat}), kWheatField);
}

TEST_F(HarvestTest, WhereNothingGrowsTheWayLeadsOn) {
    cow->state = LivesFramsInfo::Spent;
    EXPECT_EQ(Next(), ItemIds::cowShed) << "she can be replaced";
    EXPECT_EQ(Next({kMilk}), ItemIds::cowShed);
    const std::string field = Put(kWheatField);
    // With the shop open, a withered field is passed over for a new one. When the shop is taken
    // away further down, the old field is the way again.
    FarmModel::Instance().GetFarmStateInfo(field)->state = FarmStateInfo::Withered;
    Harvest({kWheat}).Lead();
    ASSERT_TRUE(Scene::Find<DialogShop>()) << "a new one gives more than a worn-out one";
    EXPECT_EQ(Scene::Find<DialogShop>()->wanted, kWheatField);
    std::erase(player().openFunList, PlayInfo::Shop);
    EXPECT_EQ(Next({kWheat}), kWheatField);
    Board().GetItemByLocal(field)->Send("DestroyItem");
    Frames(2);
    EXPECT_FALSE(Harvest({kWheat}).Exists());
    // Closes an area again. A field under its clouds can't be reached yet, but it counts as
    // existing.
    std::erase(player().openMapTypeList, 4);
    EXPECT_TRUE(Harvest({kWheat}).Exists()) << "clouds hide one";
    cow->state = LivesFramsInfo::Empty;
    EXPECT_FALSE(Harvest().Exists()) << "an empty barn gives nothing";
    EXPECT_EQ(Next({kMilk}), ItemIds::cowShed) << "but milk will come from there";
    Board().RemoveAllItemById(ItemIds::cowShed);
    Frames(2);
    EXPECT_FALSE(Harvest().Exists()) << "no errand asks for it";
}

TEST_F(HarvestTest, TheDaysErrandAsksForNoMoreThanStillGrows) {
    constexpr int kHarvest = 7, kDays = 60;
    player().openFunList.push_back(PlayInfo::Tasks);
    auto& daily = DailyTaskModel::Instance();
    // The day's list is drawn by luck, so one list without the errand proves nothing. Sixty are
    // drawn before it counts as not asked.
    auto isAsked = [&] {
        for (int day = 0; day < kDays; ++day) {
            daily.dailyStateInfo->m_dailyTaskList.clear();
            daily.InitDailyList();
            if (daily.AskFor(kHarvest))
                return true;
        }
        return false;
    };
    EXPECT_TRUE(isAsked()) << "a young cow gives enough for a day";
    // Leaves the cow two more pickings, too few for the errand.
    cow->pickTime = cow->Row()->num - 2;
    EXPECT_FALSE(isAsked()) << "an old one doesn't";
    const auto wheat = FarmModel::Instance().GetFarmStateInfo(Put(kWheatField));
    EXPECT_TRUE(isAsked());
    wheat->state = FarmStateInfo::Withered;
    EXPECT_FALSE(isAsked());
    for (int i = 0; i < 8; ++i)
        Put(kWheat);
    EXPECT_TRUE(isAsked()) << "it only has to be picked up";
}
