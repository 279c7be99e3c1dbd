/*
 * Follows the dream land from its treasures to what is stored and shown. ActivityLevel takes a
 * treasure's number, 2441 to 2454 for levels 1 to 14, and the levels in fairylandInfo decide which
 * parts are open, which gifts can be taken and what the parts wear. Treasures wake nothing while
 * friends are missing, so tests that wake something first raise roleLevel to 14. Those that look
 * at the land itself save the player and call Enter before they search the scene.
 */
#include "engine/core/Strings.h"
#include "engine/draw/Pictures.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Toggle.h"
#include "game/core/EventManager.h"
#include "game/core/GameServerData.h"
#include "game/land/ItemCreateManager.h"
#include "game/maps/fairyland/Fairyland.h"
#include "game/maps/fairyland/ZuruvLand.h"
#include "game/player/avatars/HeadModel.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Rewards.h"
#include "tests/game/play/MapTest.h"

#include <set>


namespace {
class FairylandTest : public MapTest, public Living {
protected:
    void SetUp() override {
        MapTest::SetUp();
        EventManager::addEventListener(EventType::ACTIVITYFAIRYLANDPOSITION, {this, &FairylandTest::OnLevel});
    }
    void OnLevel(const EventData&) { ++woken; }
    // Fetched anew at each call, so that a test still sees the right record after Enter, ClearData
    // or ReadPlayer. Don't keep the reference across these.
    static FairylandInfo& Land() { return *Fairyland::Instance().fairylandInfo; }
    // Counts the events since SetUp, which shows that a level wakes once and not again.
    int woken = 0;
};
}

TEST_F(FairylandTest, TreasuresOnTheLandWakeItOnceAllFriendsAreThere) {
    ASSERT_TRUE(ItemCreateManager::Instance()->CreateItemByPosition("2441", {}));
    Frames(60);
    EXPECT_EQ(woken, 0) << "somebody is still missing";
    player().roleLevel = 14;
    GameData::Instance().playInfo.Save();
    Enter();
    // Nobody calls ActivityLevel here: Enter itself has to notice the treasure that was laid down
    // too early.
    EXPECT_EQ(woken, 1) << "it lies there already";
    EXPECT_EQ(Land().activityLevels, std::vector{1});
    EXPECT_TRUE(Land().ActivityPartIsOpen(1));
    EXPECT_TRUE(Land().IsHadDecoration(Land().decorations[0]));
    EXPECT_TRUE(Land().HasNoGetReward());
    Land().AddGetRewards(1);
    EXPECT_FALSE(Land().HasNoGetReward());
    // Level 1 is awake already, so its treasure must not send the event a second time.
    Fairyland::Instance().ActivityLevel(2441);
    EXPECT_EQ(woken, 1);

    // Read before the loop, because the dream counts as one more friend when its last level wakes.
    // The 13 treasures of the loop and 2441 make 14, yet the number grows by 1 only.
    int friends = RankingListDataCtl::counted(RankingListDataCtl::Friends);
    for (int treasure = 2442; treasure <= 2454; ++treasure)
        Fairyland::Instance().ActivityLevel(treasure);
    EXPECT_TRUE(Land().IsAllLevelActivity());
    EXPECT_EQ(RankingListDataCtl::counted(RankingListDataCtl::Friends), friends + 1);
    // A set drops doubles, so this holds only if no two parts wear the same.
    EXPECT_EQ(std::set(Land().decorations.begin(), Land().decorations.end()).size(), size_t(FairylandInfo::kParts));
}

TEST_F(FairylandTest, EachLevelHasATreasureOfItsOwnAndGifts) {
    auto& tables = GameModelManager::Instance();
    std::set<int> treasures;
    for (const auto& level : FairylandRows::Levels()) {
        SCOPED_TRACE(level->level);
        EXPECT_TRUE(treasures.insert(level->needItemId).second);
        // Together with the line before, this asks for levels numbered 1, 2, 3 and so on without a
        // gap, each with a treasure that no earlier one has.
        EXPECT_EQ(level->level, int(treasures.size()));
        EXPECT_TRUE(tables.GetItemInfoById(std::to_string(level->needItemId)));
        // Rewards are written as "item,number;item,number", so the item is what stands before the
        // comma.
        for (const std::string& reward : Split(level->rewards, ';'))
            EXPECT_TRUE(tables.GetItemInfoById(Split(reward, ',')[0])) << reward;
        EXPECT_TRUE(Pictures::Find("UIIcon/" + level->rewardIcon)) << level->rewardIcon;
        if (constexpr int kFinale = 12; level->level < kFinale)
            for (const ItemReawrdInfo& reward : Rewards::Read(level->rewards)) {
                // One treasure lies there when its level wakes. A gift of one more makes two,
                // which is harmless, but a gift of two makes three, and three merge. Levels from
                // 12 on are left out of this rule.
                EXPECT_FALSE(reward.itemId == level->needItemId && reward.itemNum > 1) << "three of them would wake the next one at once";
            }
    }
    for (int part = 1; part <= FairylandInfo::kParts; ++part)
        EXPECT_TRUE(tables.GetItemInfoById(std::to_string(FairylandRows::DefaultDecoration(part)))) << part;
}

TEST_F(FairylandTest, ItTravelsWithItsPlayerAndStaysWithNobodyElse) {
    player().roleLevel = 14;
    Fairyland::Instance().ActivityLevel(2444);
    // Written out before ClearData, which empties the record that the document is made from.
    auto document = GameServerData::FromText(GameData::Instance().SetGameServerData());
    ASSERT_TRUE(document);
    GameData::Instance().ClearData();
    EXPECT_TRUE(Land().activityLevels.empty());
    EXPECT_FALSE(Store::Text("fairylandInfo").empty()) << "a new one is saved";
    GameData::Instance().ParseServerData(*document);
    EXPECT_EQ(Land().activityLevels, std::vector{4});
    // The level has to outlast another reading of the player, and not just stand in the record
    // that ParseServerData has filled.
    ReadPlayer();
    EXPECT_EQ(Land().activityLevels, std::vector{4});
}

TEST_F(FairylandTest, SpoiledRecordsShowEachPartAsItsLevelsHaveLeftIt) {
    Store::SetText("fairylandInfo", R"({"activityLevels":[1,4,4,99],"levelRewards":[1,7],"activityparts":[5],"acquiredDecorations":[9601,9606,77],
        "score":-5,"decorations":[9606,77,9606]})");
    Enter();
    EXPECT_EQ(Land().activityLevels, (std::vector{1, 4}));
    // The stored part 5 is dropped and parts are worked out from the levels: 1 opens the first and
    // 4 the second.
    EXPECT_EQ(Land().activityparts, (std::vector{1, 2})) << "nothing else opens them any more";
    // 9606 belongs to the first part and was acquired, so it stays. 77 is no look at all, so the
    // second part falls back to its own 9602. The third and later parts are asleep and get 0,
    // whatever was stored for them.
    EXPECT_EQ(Land().decorations, (std::vector{9606, 9602, 0, 0, 0}));
    EXPECT_FALSE(Land().RewardIsGet(7)) << "it is still to come";
    EXPECT_EQ(Land().score, 0);
}

TEST_F(FairylandTest, GiftsAreTakenOnceAndSomeAreForGood) {
    player().roleLevel = 14;
    auto& model = Fairyland::Instance();
    EXPECT_FALSE(model.TakeReward(7)) << "still asleep";
    for (int treasure = 2441; treasure <= 2454; ++treasure)
        model.ActivityLevel(treasure);
    // Taken before any gift, as the checks below compare sums over all levels.
    int experience = player().addextraexp, limit = player().GetLimitMaxTiLi();
    for (const auto& level : FairylandRows::Levels()) {
        EXPECT_TRUE(model.TakeReward(level->level));
        // A second try must give nothing, or the sums below would come out too high.
        EXPECT_FALSE(model.TakeReward(level->level));
    }
    EXPECT_EQ(player().addextraexp, experience + 20);
    EXPECT_EQ(player().GetLimitMaxTiLi(), limit + 5);
    EXPECT_TRUE(HeadModel::Instance().IsHasKuang(60));
    EXPECT_FALSE(Land().HasNoGetReward());
}

TEST_F(FairylandTest, MergedTreasuresPayForOtherLooksOnceAllOfItIsAwake) {
    player().roleLevel = 14;
    auto& model = Fairyland::Instance();
    auto merge = [] {
        auto& tables = GameModelManager::Instance();
        std::vector<std::string> cells;
        // Any three open and empty tiles will do, as the merged things go there.
        for (const auto& [cell, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (tile->Empty() && tile->IsOpen() && cells.size() < 3)
                cells.push_back(cell);
        ItemCreateManager::Instance()->CreateComposeEvent(tables.GetItemInfoById("2446"), tables.GetItemInfoById("2447"), cells, 1, 0);
        Frames(30);
    };
    // All but level 7 are awake, so that the first merge, which makes a 2447, wakes the last one
    // and the second finds nothing left to wake.
    for (int treasure = 2441; treasure <= 2454; ++treasure)
        if (treasure != 2447)
            model.ActivityLevel(treasure);
    merge();
    EXPECT_TRUE(Land().IsAllLevelActivity());
    EXPECT_EQ(Land().score, 0) << "it woke the last part";
    merge();
    // Only now does a merge pay, since all levels were awake before it began.
    EXPECT_EQ(Land().score, 65);
    ItemCreateManager::Instance()->CreateItemByPosition("2447", {});
    EXPECT_EQ(Land().score, 65) << "what drops brings none";

    // 65 is too little for this look. It costs 250, as the score shows that is set below and is 0
    // after buying.
    EXPECT_FALSE(model.Buy(9606));
    Land().score = 250;
    // Wear refuses what isn't bought, even if there is score enough to buy it.
    model.Wear(9606);
    EXPECT_EQ(Land().decorations[0], 9601) << "not the player's";
    EXPECT_TRUE(model.Buy(9606));
    EXPECT_FALSE(model.Buy(9606));
    EXPECT_EQ(Land().score, 0);
    EXPECT_EQ(Land().decorations[0], 9601) << "bought, not worn";
    model.Wear(9606);
    // Reading the player anew shows that the look was stored, and not only put on for now.
    ReadPlayer();
    EXPECT_EQ(Land().decorations[0], 9606);
}

TEST_F(FairylandTest, TheLandShowsWhatIsAwakeAndPartsWakeBeforeThePlayer) {
    player().roleLevel = 14;
    GameData::Instance().playInfo.Save();
    // Set and saved before Enter, because the land is built from the record as it is then.
    Land().isfirstopen = true;
    Fairyland::Instance().fairylandInfo.Save();
    Enter();
    auto part = Scene::Find("fairylandnode/parts1");
    ASSERT_TRUE(part);
    // A part shows "sp" while it sleeps and "spine" once it is awake, as the last check of this
    // test finds.
    EXPECT_TRUE(part->Find("sp")->Active());
    Tap({1, -3});  // who plays sees all news
    Fairyland::Instance().ActivityLevel(2441);
    Fairyland::Instance().ActivityLevel(2444);
    // Asks every 10 frames, for 600 at most, and gives back nothing if it never came. So the test
    // needn't know how long the news takes.
    auto until = [](const char* name) {
        for (int i = 0; i < 60 && !Scene::Find(name); ++i)
            Frames(10);
        return Scene::Find(name);
    };
    // Two treasures woke at once, and each brings its news and then a dialog. The second news has
    // to wait until the first dialog is closed.
    for (int i = 0; i < 2; ++i) {
        auto news = until("ZuruvLandActivityParts");
        ASSERT_TRUE(news);
        news->Send("ClickClose");
        Frames(60);
        EXPECT_FALSE(Scene::Find("ZuruvLandActivityParts")) << "one after the other";
        auto dialog = until("fairylanddlg");
        ASSERT_TRUE(dialog);
        dialog->Get<BaseDialog>()->CloseAction();
        // With the mask left behind, the land would stay covered.
        EXPECT_FALSE(Scene::Find("fairylandMask"));
    }
    EXPECT_TRUE(part->Find("spine")->Active());
}

TEST_F(FairylandTest, AnotherPartCanBeTappedWhileOneIsDressed) {
    player().roleLevel = 14;
    GameData::Instance().playInfo.Save();
    Enter();
    for (int treasure = 2441; treasure <= 2454; ++treasure)
        Fairyland::Instance().ActivityLevel(treasure);
    // From one part to another, and then the same one again, all without closing the panel in
    // between.
    for (const char* part : {"2", "4", "4"}) {
        ZuruvLand::Instance()->ClickPart(ToInt(part));
        Frames(40);
        auto panel = Scene::Find("ZuruvLandDecoration");
        ASSERT_TRUE(panel);
        // Just the tab named after the part may be on, so the one before has to go off by itself.
        for (Object* tab : panel->Find("view/tabs")->Children())
            EXPECT_EQ(tab->Get<Toggle>()->IsOn(), tab->Name() == part) << tab->Name();
        // The first button carries the number of a look, which tells whether the list was filled
        // anew for this part.
        EXPECT_EQ(panel->Find("view/looks")->ChildAt(0)->Get<Button>()->argument, ToText(FairylandRows::DecorationsOf(ToInt(part)).front()->decorationId));
    }
}

TEST_F(FairylandTest, TheDisplayStaysAwayWhileOnePartFollowsAnother) {
    player().roleLevel = 14;
    GameData::Instance().playInfo.Save();
    Enter();
    for (int treasure = 2441; treasure <= 2454; ++treasure)
        Fairyland::Instance().ActivityLevel(treasure);
    auto display = Scene::Find("PrefabmainPanel");
    ZuruvLand::Instance()->ClickPart(2);
    Frames(40);
    Scene::Find("ZuruvLandDecoration")->Send("ClickCloseEvent");
    // Only 6 frames, so the display is still on its way back when the next part is tapped. The
    // return that was begun by the first closing must not win: after 60 frames the scale has to be
    // 0.
    Frames(6);
    ZuruvLand::Instance()->ClickPart(3);
    Frames(60);
    EXPECT_EQ(display->LocalScale().x, 0);
    Scene::Find("ZuruvLandDecoration")->Send("ClickCloseEvent");
    Frames(60);
    EXPECT_EQ(display->LocalScale().x, 1);
}

// With LOOK=FOLDER it leaves pictures of the dream at its beginning, half way and whole.
TEST_F(FairylandTest, ACloudLiftsForEachTreasureAndGiftsTellWhatIsInThem) {
    player().roleLevel = 14;
    int awake = 0;
    for (int level : {1, 6, 14}) {
        // The number is taken before it is raised: level 1 needs 2441, level 6 then adds 2442 to
        // 2446, and level 14 the rest up to 2454.
        while (awake < level)
            Fairyland::Instance().ActivityLevel(2441 + awake++);
        // Gifts 1 to 5 are taken beforehand and the sixth is left, so that there is one to take in
        // the dialog below.
        if (level == 6)
            for (int taken = 1; taken < 6; ++taken)
                Fairyland::Instance().TakeReward(taken);
        Object* dialog = DialogManager::Call("OpenZuruvLandDlg", level);
        Frames(150);
        int clouds = 0;
        // The effect lies among the clouds but isn't one. What remains must be 13, 8 and 0 for the
        // three levels.
        for (Object* cloud : dialog->Find("view/land/bannerbg")->Children())
            clouds += cloud->Active() && cloud->Name() != "effect";
        EXPECT_EQ(clouds, 14 - level);
        TakePicture("dream_" + ToText(level));
        if (level == 6) {
            // Level 7 is still asleep here, so a tap on its gift only tells what is in it. The tap
            // on gift 6 further down takes it, as that level is awake.
            dialog->Send("ClickGift", 7);
            dialog->Send("ClickHint", 8);
            EXPECT_FALSE(dialog->Find("view/gifttips")->Active()) << "one line doesn't lie over the other";
            dialog->Send("ClickGift", 8);
            EXPECT_FALSE(dialog->Find("view/rewardTips")->Active());
            EXPECT_EQ(dialog->Find("view/gifttips/giftcontent")->ChildAt(1)->At<Label>("num").GetText(), "x2");
            Frames(20);
            TakePicture("dream_gift");
            dialog->Send("ClickGift", 6);
            EXPECT_TRUE(Land().RewardIsGet(6));
            EXPECT_FALSE(dialog->Find("view/land/bannerbg/6")->Active()) << "its cloud has lifted";
        }
        // Closed in each round, so that the next one opens with the levels that woke since.
        dialog->Get<BaseDialog>()->CloseAction();
        Frames(40);
    }
}

TEST_F(FairylandTest, AllOfItIsShownAwakeUntilATap) {
    player().roleLevel = 14;
    GameData::Instance().playInfo.Save();
    Land().isfirstopen = true;
    Fairyland::Instance().fairylandInfo.Save();
    Enter();
    auto part = Scene::Find("fairylandnode/parts1");
    // No treasure was woken here. The preview only shows the land as if it were whole, which is
    // why all of it has to be gone again after ClosePreView.
    EventManager::dispatchEvent(EventType::PREVIEWFAIRYLAND);
    for (const char* effect : {"effect1", "effect2", "effect3"})
        EXPECT_TRUE(Scene::Find("fairylandnode")->Find(effect)->Active()) << effect;
    EXPECT_TRUE(part->Find("spine")->Active());
    for (int i = 0; i < 3; ++i) {
        Frames(50);
        TakePicture("fairyland_whole_" + ToText(i));
    }
    ZuruvLand::Instance()->ClosePreView();
    Frames(2);
    EXPECT_FALSE(Scene::Find("fairylandMask"));
    EXPECT_FALSE(part->Find("spine")->Active());
    EXPECT_FALSE(Scene::Find("fairylandnode")->Find("effect1")->Active());
}
