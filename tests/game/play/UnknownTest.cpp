// One phone is updated before the other, and updates take rows away: what a version doesn't know is there again in the next one
// that does.
#include <filesystem>

#include "MapTest.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/GameServerData.h"
#include "game/core/Unseen.h"
#include "game/core/rows/TaskRows.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/costumes/DressEvent.h"
#include "game/events/petcards/PetAlbum.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/life/producers/StatueGifts.h"
#include "game/life/producers/StatueModel.h"
#include "game/maps/fairyland/Fairyland.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/shop/passes/MonthlyPass.h"
#include "tests/TempFolder.h"

namespace fs = std::filesystem;

namespace {
// The usual course here: Without builds a content folder that lacks some rows, the test sets
// progress that needs them, GoOnWith moves to that folder and the test sees what is left, then
// GoOnWith("content") must bring the rest back.
class UnknownTest : public MapTest {
protected:
    // GoOnWith leaves the folders pointing into the temporary one. They are put back before the
    // base class tears down, and so that the next test reads full tables.
    void TearDown() override {
        SetFolders("content", ASSETS);
        MapTest::TearDown();
    }
    // Takes the rows away that begin so.
    static void Without(const fs::path& folder, const std::map<std::string, std::vector<std::string>>& rows) {
        // The tables folder is made first, as a real one, because its files are rewritten below.
        // The rest of the content is only linked.
        fs::create_directories(folder / "tables");
        // The link targets are absolute, as a relative one would be looked up from the folder in
        // which the link lies.
        for (const auto& entry : fs::directory_iterator("content"))
            if (entry.path().filename() != "tables")
                fs::create_directory_symlink(fs::absolute(entry), folder / entry.path().filename());
        // A true copy: writing through a link would take the rows out of the content that the
        // other tests read.
        fs::copy("content/tables", folder / "tables", fs::copy_options::recursive);
        // A beginning includes the comma after the id, so "4," takes row 4 away and leaves 40 or
        // 41 alone.
        for (const auto& [table, begins] : rows) {
            const std::string file = folder / "tables" / (table + ".csv");
            std::string text, left;
            ASSERT_TRUE(ReadFile(file, text)) << file;
            for (const std::string& line : Split(text, '\n'))
                if (std::ranges::none_of(begins, [&](const std::string& begin) { return line.starts_with(begin); }))
                    left += line + "\n";
            // If no line begins so, nothing gets shorter. The test would then prove nothing, so it
            // fails here.
            ASSERT_LT(left.size(), text.size()) << table;
            ASSERT_TRUE(WriteFile(file, left));
        }
    }
    // Another phone with another version goes on with the progress.
    static void GoOnWith(const std::string& content) {
        // The tests set fields directly and mostly without saving, so the slots are written before
        // the progress is turned into text.
        for (SaveSlot* slot : SaveSlot::All())
            slot->Save();
        // The order counts: the text is taken while the old data is still there, and the folders
        // are changed before the models are reset and the text is parsed, so that parsing meets
        // the other tables.
        auto progress = GameServerData::FromText(GameData::Instance().SetGameServerData());
        ASSERT_TRUE(progress);
        SetFolders(content, ASSETS);
        GameModelManager::Reset();
        GameData::Instance().ClearData();
        GameData::Instance().ParseServerData(*progress);
        Enter();
        Frames(150);
    }
    static MonthlyPass& Pass() { return MonthlyPass::Instance(); }
    static SeaboardState& Coasts() { return *SeaboardEvent::Instance().state; }
    static RoleData& Zoo() { return RoleData::Instance(); }
    // Joins the houses of all streets, so a house counts wherever it stands.
    static std::vector<int> AllHouses() {
        std::vector<int> houses;
        for (const auto& street : FairytownDataCtl::Instance().fairytownData->fairytownAreaInfos)
            houses.insert(houses.end(), street->activityparts.begin(), street->activityparts.end());
        return houses;
    }
    TempFolder older;
};
}

// One kind of progress after another gets an id whose row is taken away, next to one that stays
// where there is room for both. The older game must show only what it knows, and the full one must
// show both again.
TEST_F(UnknownTest, AllIsThereAgain) {
    Without(older.path, {{"acitivtyExcel/seaboardConfigs", {"1002,"}}, {"acitivtyExcel/zuruvLandLevels", {"4,"}},
                         {"acitivtyExcel/zuruvLandDecorationInfos", {"9606,"}}, {"ItemExcel/fairytownConfigs", {"2,"}},
                         {"ZoomExcel/zooZooList", {"4012,"}}, {"ZoomExcel/zooLevelList", {"52,"}}, {"ItemExcel/itemList", {"20003,"}}});
    Coasts().seaboardAcquireds = {std::make_shared<SeaboardAcquired>(SeaboardAcquired{1002, 3, 2})};
    // Chosen counts places from 1: index 2 here is what Chosen(3) gives, 0 in the older game and
    // 1002 in the full one.
    Coasts().decorationseabaordids = {0, 0, 1002, 0};
    auto& dream = *Fairyland::Instance().fairylandInfo;
    dream.activityLevels = {1, 4};
    dream.levelRewards = {4};
    dream.acquiredDecorations = {9601, 9606};
    // The first place holds a decoration that the older game doesn't know. There it shows 9601,
    // the other acquired one, and 9606 must return to the place later.
    dream.decorations = {9606, 0, 0, 0, 0};
    auto street = FairytownDataCtl::Instance().fairytownData->AddFairytownAreaInfo(1);
    street->activityparts = {1, 2};
    // 4012 is there twice, so keeping only which ids were unknown, and not how many, would fail at
    // the end.
    Zoo()._bagList = {4011, 4012, 4012};
    Zoo()._level = 99;
    // These two are known by the game's own lists.
    StatueModel::Instance().statueList.push_back(std::make_shared<StatueStateInfo>(StatueStateInfo{.itemId = "869", .curStar = 3}));
    // One friend more than the list of statues has. That list is in the code and not in a table,
    // so the number is cut in both contents and the surplus is still kept apart at the end.
    player().roleLevel = int(GameData::statueIds.size()) + 1;
    // Of the three things on the plane the older game knows one, 1720. The two 20003 have to wait.
    ShopModel::Instance().AddFeiJiList(std::make_shared<FeiJiInfo>(FeiJiInfo{"0,0,0", {"1720", "20003", "20003"}}));

    GoOnWith(older.path);
    EXPECT_TRUE(Coasts().seaboardAcquireds.empty());
    EXPECT_EQ(SeaboardEvent::Instance().Chosen(3), 0) << "the open sea";
    EXPECT_EQ(Fairyland::Instance().fairylandInfo->activityLevels, std::vector{1});
    EXPECT_EQ(Fairyland::Instance().fairylandInfo->decorations[0], 9601);
    EXPECT_EQ(AllHouses(), std::vector{1});
    EXPECT_EQ(Zoo()._bagList, std::vector{4011});
    EXPECT_EQ(Zoo()._level, 98);
    EXPECT_EQ(player().roleLevel, int(GameData::statueIds.size()));
    EXPECT_FALSE(StatueModel::Instance().GetStateInfoByType("869"));
    EXPECT_EQ(Owned()["1720"], 1);
    // The player unloads the plane, and a tree gives another one.
    Tap(Scene::FindAll<FeiJIItem>().front()->Owner().Position());
    // This one is unknown as well and goes to the same place as the first plane, so it must join
    // the two that wait there and not replace them.
    std::vector<std::string> goods{"20003"};
    EXPECT_TRUE(ItemCreateManager::Instance()->CreateItemByList(goods, "0,0,0", {}));
    Enter();
    EXPECT_TRUE(Scene::FindAll<FeiJIItem>().empty()) << "nobody sees the plane with the rest";

    GoOnWith("content");
    EXPECT_EQ(Coasts().seaboardAcquireds.size(), 1u);
    EXPECT_EQ(SeaboardEvent::Instance().Chosen(3), 1002);
    const FairylandInfo& awake = *Fairyland::Instance().fairylandInfo;
    EXPECT_TRUE(awake.LevelIsActivated(4) && awake.RewardIsGet(4));
    EXPECT_EQ(awake.decorations[0], 9606);
    EXPECT_EQ(AllHouses(), (std::vector{1, 2}));
    EXPECT_EQ(Zoo()._bagList, (std::vector{4011, 4012, 4012}));
    EXPECT_EQ(Zoo()._level, 99);
    // Two from the first plane and one from the tree's. The 1720 was unloaded in the older game
    // and isn't asked for again.
    EXPECT_EQ(Owned()["20003"], 3);
    // No table brings statue 869 back, so even the full content leaves it among the unseen, with
    // its three stars.
    auto statues = Unseen(StatueModel::Instance().statueList).Kept<StatueModel::Statue>();
    ASSERT_EQ(statues.size(), 1u) << "a newer game finds it";
    EXPECT_EQ(statues[0]->curStar, 3);
    EXPECT_EQ(Unseen(GameData::Instance().playInfo, "friends").Kept<int>(), std::vector{int(GameData::statueIds.size()) + 1});
}

// What lies on the map, is on the fire or was claimed belongs to rows, too.
TEST_F(UnknownTest, WorkThatWasDoneIsntLost) {
    Without(older.path, {{"ItemExcel/itemList", {"1250,"}}, {"ItemExcel/orderInfoList", {"2,"}},
                         {"ActivityExcel/statueLevelGiftInfos", {"800,1,"}}});
    // The cell is noted while the tree still stands: without row 1250 there is no such item to ask
    // for it.
    const std::string cell = ItemCreateManager::Instance()->GetItemByItemId("1250")->Get<BaseMoveCtl>()->Tile()->localPos;
    // Looked up again at each call, since GoOnWith resets the models and a record held from before
    // would be out of date.
    auto tree = [&] { return KanFaModel::Instance().GetKanFaStateInfo(cell); };
    auto& meals = GameData::Instance().orderInfoList;
    auto gift = [] { return StatueGifts::Instance().GetGiftStatueState(800)->giftStates.front(); };
    ASSERT_TRUE(tree());
    tree()->dropList = {"1720"};
    // A copy, so that setting the state doesn't change the row of the table itself.
    Rec<OrderInfo> meal = Clone(Rec<OrderInfo>(TaskRows::GetOrderInfoByItemId("2160")));
    meal->state = OrderInfo::complete;
    meals = {meal};
    gift()->state = StatueGiftState::Claimed;

    GoOnWith(older.path);
    EXPECT_TRUE(meals.empty());
    // With gift 1 gone from the table, another one is first in the list. The claimed state must
    // not be lost by that.
    EXPECT_NE(gift()->id, 1);
    GoOnWith("content");
    ASSERT_TRUE(tree());
    EXPECT_EQ(tree()->dropList, std::vector<std::string>{"1720"});
    ASSERT_EQ(meals.size(), 1u);
    EXPECT_EQ(meals[0]->iconId, "2160");
    EXPECT_EQ(gift()->state, StatueGiftState::Claimed);
}

TEST_F(UnknownTest, WhatIsCutOffIsAskedForInTheCloud) {
    // The known orders are saved whole, so that the only broken text is that of the unseen ones.
    GameData::Instance().orderInfoList.Save();
    Store::SetText("unseen_OrderInfo", R"({"traget":[{"orderId":2,)");
    // Setting a text doesn't check it. The damage is noticed when Enter reads it.
    ASSERT_FALSE(Store::Damaged());
    Enter();
    EXPECT_TRUE(Store::Damaged());
}

// Pass 3002 begins on day 0 and 3003 on day 5, in a game that doesn't know the first. Back in the
// full game on day 6, 3002 runs to its end on day 30 while 3003 rests with the 29 days it had
// left.
TEST_F(UnknownTest, OfTwoPassesNoneWasPaidForInVain) {
    Without(older.path, {{"acitivtyExcel/montyLyConfigs", {"3002,"}}});
    const int month = 30 * int(Clock::kDay);
    auto begin = [&](int pass, int level) {
        Pass().state->monthlyPassInfo = std::make_shared<MonthlyPassInfo>(MonthlyPassInfo{
            .actid = pass, .opentime = Clock::Now(), .curlevel = level, .isvip = true, .remaintime = month});
        Pass().state.Save();
    };
    begin(3002, 7);
    Clock::Shift(5 * Clock::kDay);
    GoOnWith(older.path);
    EXPECT_FALSE(Pass().HasRun());
    begin(3003, 2);
    Clock::Shift(Clock::kDay);

    GoOnWith("content");
    ASSERT_TRUE(Pass().HasRun());
    EXPECT_EQ(Pass().Run()->actid, 3002);
    EXPECT_EQ(Pass().Run()->curlevel, 7);
    EXPECT_TRUE(Pass().HasPass());
    // The second change finds both passes known. The one that rests must not push out the one that
    // runs.
    GoOnWith("content");
    EXPECT_EQ(Pass().Run()->actid, 3002) << "they don't change places again";
    // 5 + 1 + 24 days make the 30 of pass 3002, so it is over now.
    Clock::Shift(24 * Clock::kDay);
    Object* farewell = Pass().Open();
    ASSERT_TRUE(farewell);
    Frames(30);
    farewell->Destroy();
    Frames(60);
    ASSERT_TRUE(Pass().HasRun());
    EXPECT_EQ(Pass().Run()->actid, 3003);
    EXPECT_EQ(Pass().Run()->curlevel, 2);
    EXPECT_TRUE(Pass().HasPass());
    EXPECT_NEAR(double(Pass().LeftTime()), double(29 * Clock::kDay), 600) << "as much as it had";
}

TEST_F(UnknownTest, AnAlbumKeepsItsCards) {
    Without(older.path, {{"petexcelconfig/petActivityConfigs", {"1202,"}}});
    PetSystemCtl::Instance().OpenPetSystem();
    auto page = std::make_shared<PetCardLevelData>(PetCardLevelData{.levelid = 1, .star1list = {0, 1}});
    // A reference to the field, so it shows the album that was read after each change and not the
    // one made here.
    auto& album = PetAlbum::Instance().run;
    album = std::make_shared<PetGetActivityData>(PetGetActivityData{.pactid = 1200, .actid = 1202, .opentime = Clock::Now(), .score = 9});
    album->leveldatas = {page};
    GoOnWith(older.path);
    EXPECT_FALSE(PetAlbum::Instance().HasRun());
    // Twice in the older game: what it doesn't know must also outlive being read and saved again
    // by it.
    GoOnWith(older.path);
    GoOnWith("content");
    ASSERT_TRUE(PetAlbum::Instance().HasRun());
    EXPECT_EQ(album->actid, 1202);
    EXPECT_EQ(album->score, 9);
    EXPECT_EQ(album->GetCurNum(), 2);
}

// Rubbish stays unseen, and doesn't pile up.
TEST_F(UnknownTest, WhatNobodyKnowsDoesntGrow) {
    std::string things;
    // Three thousand different unknown ids, 900000 to 902999. The text below ends with 900000 once
    // more, which closes the list after the last comma.
    for (int i = 0; i < 3000; ++i)
        things += "\"" + ToText(900000 + i) + "\",";
    Store::SetText("ShopStateInfo", R"({"feiJiList":[{"pos":"","itemList":[)" + things + R"("900000"]},{"pos":"0,0,0","itemList":["1720"]}]})");
    Enter();
    // Measured after the first Enter, because what the game writes itself needn't be as long as
    // the text put in above.
    const size_t first = Store::Text("ShopStateInfo").size();
    EXPECT_EQ(Owned()["1720"], 1);
    std::vector<std::string> goods(100, "900001");
    // Neither of these is an id an item could have, while 900001 is among the unknown ones
    // already. None of them may make the text longer.
    goods.insert(goods.end(), {"-5", "rubbish"});
    ItemCreateManager::Instance()->CreateItemByList(goods, "0,0,0", {});
    Enter();
    EXPECT_EQ(Store::Text("ShopStateInfo").size(), first);
}
