/*
 * Plays limited islands from their announcement through farewell, welcome and visit to the final
 * payment, and checks dialogs, scene names and what the player owns. The fixture sets up a player
 * at the last star level of the first island; the tests then announce islands, shift the clock and
 * play on, so that the game notices the changes by itself. A restart reads the saved state over
 * the one in memory, so what a test sets by hand has to be saved if it should outlast the restart.
 * The state hangs on singletons, which is why it is cleared after a test.
 */
#include "engine/core/Clock.h"
#include "engine/draw/Label.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/land/ParachutePanel.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/zoo/RoleData.h"
#include "game/player/letters/Letterbox.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"
#include "tests/game/calendar/EventTest.h"

namespace {

// A player who has done all that the first island has to offer, and an island that comes for three days.
class IslandRunTest : public EventTest {
protected:
    // The run state must exist before Info() is used, as that dereferences the pointer. Saving
    // comes last, so that Restart() reads back the finished state.
    void SetUp() override {
        EventTest::SetUp();
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        IslandRuns::InitFixLandInfo();
        Info().starLevel = IsolaStateInfo::kLastLevel;
        for (int level = 1; level <= IsolaStateInfo::kLastLevel; ++level)
            IslandStars::AddGetNormalReward(level);
        data.SaveIsolaStateInfo();
    }
    // IsolaDataCtl and the board's map outlive the test, so what one test leaves there would be
    // found by the next.
    void TearDown() override {
        data.isolaStateInfo.Clear();
        GlobalManager::isolaMapCtl().m_openDic.Clear();
        EventTest::TearDown();
    }
    IsolaStateInfo& Info() { return *data.isolaStateInfo; }
    // The player has pressed it, until it has gone.
    static void Press(const std::string& dialog, const char* button) {
        ASSERT_TRUE(Scene::Find(dialog)) << dialog;
        // The message goes out twice, so gold compared after a Press also shows that a double tap
        // pays once. The second Find relies on the dialog staying in the scene right after the
        // first message.
        Scene::Find(dialog)->Send(button);
        Scene::Find(dialog)->Send(button);
        Play(0.5f);
        EXPECT_FALSE(Scene::Find(dialog)) << dialog;
    }
    // Nothing keeps the player on the first island any more.
    static void FillBook() {
        for (const auto& entry : IslandFinds::GetTuJianList(LandActivityInfo::kPermanent))
            IslandFinds::AddItemActivity(ToInt(entry->itemId), {});
        IslandPrize::Give(LandActivityInfo::kPermanent);
    }
    void Restart() {
        // Both stores are read again over what is in memory; a change that was made but not saved
        // is lost here, as after a kill.
        data.isolaStateInfo.Read();
        GlobalManager::isolaMapCtl().m_openDic.Read();
        Enter();
    }

    IsolaDataCtl& data = IsolaDataCtl::Instance();
};

}

TEST_F(IslandRunTest, AnIslandComesIsVisitedAndEndsFairlyWhileNobodyIsThere) {
    Announce(301, 5);
    Play(3);
    EXPECT_EQ(data.Island()->activityId, 701) << "the first one hasn't said farewell";
    TakePicture("farewell");
    Press("LandActivityEnd", "ClickCloseEvent");
    Play(32);
    ASSERT_EQ(data.Island()->activityId, 301);
    ASSERT_TRUE(Scene::Find("LandActivityDlg"));
    TakePicture("welcome");
    Scene::Find("LandActivityDlg")->Send("ClickGoBtn");
    Play(0.6f);
    EXPECT_EQ(CommondInfo::NameScene, "LandActivity301Scene");

    Scene::Load("LandActivity301Scene");
    Frames(20);
    int needed = IslandRows::GetLandStarLevelInfo(1, 301)->needStar;
    // One star more than level 1 needs: the level must go to 1 and no further.
    IslandStars::AddStarNum(needed + 1);
    EXPECT_EQ(Info().starLevel, 1);
    Info().tiLiNum = 40;
    data.SaveIsolaStateInfo();
    auto& cells = GlobalManager::isolaMapCtl().m_openDic;
    // The tile is written straight into the board's map under its own localPos, without an object
    // in the scene, and saved because Restart() reads the map again.
    auto gold = std::make_shared<MapTileInfo>();
    gold->localPos = "90,90,0";
    gold->itemId = "1990";
    cells[gold->localPos] = gold;
    cells.Save();

    Clock::Shift(4 * Clock::kDay);
    Restart();
    Play(2);
    ASSERT_TRUE(Scene::Find("LandActivityDlg"));
    TakePicture("ended");
    Restart();  // closed by a kill
    Play(2);
    ASSERT_TRUE(Scene::Find("LandDiscountBuy"));
    TakePicture("discount");
    Press("LandDiscountBuy", "CickBtnCloseEvent");
    EXPECT_FALSE(Info().AllRewardHasGet()) << "the gifts behind the offer are seen first";
    Press("LandActivityDlg", "ClickClose");
    // Closing the dialog is what hands over the gifts still waiting; after this the restart
    // mustn't bring it again.
    EXPECT_TRUE(Info().AllRewardHasGet());
    Restart();
    Play(2);
    EXPECT_FALSE(Scene::Find("LandActivityDlg"));
    // CountEndReward() is read before the farewell is closed, and the press must then pay just
    // these sums.
    auto [coins, gems] = IslandRuns::CountEndReward();
    // The 1990 on the board is worth 30 coins, and stamina one coin for ten, so 40 give 4. It is a
    // lower bound, as more may have been lying there.
    EXPECT_GE(coins, 30 + 4);
    int before = player().gold, jewels = player().zuanShi;
    TakePicture("end");
    Press("LandActivityEnd", "ClickCloseEvent");
    EXPECT_EQ(player().gold, before + coins);
    EXPECT_EQ(player().zuanShi, jewels + gems);
    // The last restart shows that the payment itself was saved: the gold stays the same and no
    // second farewell comes.
    Restart();
    Play(3);
    EXPECT_EQ(player().gold, before + coins);
    EXPECT_FALSE(Scene::Find("LandActivityEnd"));
    EXPECT_FALSE(data.IsolaIsOpen());
    EXPECT_EQ(Info().starLevel, 0);
}

TEST_F(IslandRunTest, TheZooHearsOfIslandsToo) {
    RoleData& zoo = RoleData::Instance();
    zoo.hasEntered = true;
    zoo.zooGuide = 9;
    zoo.activeAnimalList = {1};
    player().storyList.push_back(2320);  // the hole in the hedge
    Announce(301, 5);
    CommondInfo::NameScene = "ZoomScene";
    Scene::Load("ZoomScene");
    Play(3);
    int coins = IslandRuns::CountEndReward().first, before = player().gold;
    Press("LandActivityEnd", "ClickCloseEvent");
    EXPECT_EQ(player().gold, before + coins);
    Play(32);
    ASSERT_TRUE(Scene::Find("LandActivityDlg"));
    Press("LandActivityDlg", "ClickClose");
    EXPECT_TRUE(SideButtons::Of("LandEnterBtn"));
    TakePicture("zoo");
}

// Whoever sees the end there is brought home.
TEST_F(IslandRunTest, AnIslandThatEndsUnderOnesFeetSendsOneHome) {
    FillBook();
    Scene::Load("LandActivity701Scene");
    Play(2);
    Press("LandActivityEnd", "ClickCloseEvent");
    Play(0.6f);
    EXPECT_EQ(CommondInfo::NameScene, "MainScene");
}

// Whoever left before the last levels were shown hasn't lost them.
TEST_F(IslandRunTest, StarsForMoreLevelsCountWhenTimeIsUp) {
    Info().starLevel = 10;
    // What levels 11 and 12 need together and one more: from level 10 this must reach the last
    // level and leave one star.
    Info().starNum = IslandRows::GetLandStarLevelInfo(11, 701)->needStar + IslandRows::GetLandStarLevelInfo(12, 701)->needStar + 1;
    Info().fixedLandInfo->gameTime = 1;
    Clock::Shift(2);
    // UIInfo holds the number on the counter, kept apart from what the player owns; both have to
    // rise by the same amount.
    int gems = player().zuanShi, shown = GameData::Instance().UIInfo.zuanShi;
    Play(3);
    EXPECT_EQ(Info().starLevel, IsolaStateInfo::kLastLevel);
    EXPECT_EQ(Info().starNum, 1);
    EXPECT_TRUE(IslandFinds::ItemIsActivity(5608)) << "it was won, and counts for the book";
    EXPECT_EQ(player().zuanShi, gems + IslandRows::GetLandStarLevelInfo(12, 701)->addTiLit);
    EXPECT_EQ(GameData::Instance().UIInfo.zuanShi, shown + player().zuanShi - gems) << "the counter tells of them";
}

// Whoever comes back a day later has the stars, the find and the stamina that came in time.
TEST_F(IslandRunTest, WhatWasDoneBeforeItsEndCountsThoughNobodyWasThere) {
    constexpr int kHour = 3600, kFinest = 5608, kLate = 5618;
    Info().starLevel = Info().starNum = Info().tiLiNum = 0;
    Info().recoverTiLiTime = Clock::Now();
    // The run ends after two hours. The first build needs one and the other three, and by the next
    // day both times are over, so only a comparison with the end of the run tells them apart.
    Info().fixedLandInfo->gameTime = 2 * kHour;
    Info().fixedLandInfo->enterred = true;
    for (auto [item, hours] : {std::pair(kFinest, 1), {kLate, 3}})
        Info().buildList.push_back(std::make_shared<BuildInfo>(
            BuildInfo{.itemId = ToText(item), .localPos = ToText(item), .currentTime = Clock::Now(), .leftTime = hours * kHour, .state = BuildInfo::Running}));
    data.SaveIsolaStateInfo();
    Clock::Shift(Clock::kDay);
    Restart();
    Play(3);
    // A level takes its needStar out of starNum when it is reached. What was earned in total is
    // therefore the rest plus the needs of the levels gained.
    int stars = Info().starNum;
    for (int level = 1; level <= Info().starLevel; ++level)
        stars += IslandRows::GetLandStarLevelInfo(level, 701)->needStar;
    EXPECT_EQ(stars, 180);
    EXPECT_TRUE(IslandFinds::ItemIsActivity(kFinest));
    EXPECT_FALSE(IslandFinds::ItemIsActivity(kLate));
    // Stamina grows for the two hours of the run and not for the whole day: at 180 seconds a
    // point, 7200 / 180 makes 40.
    EXPECT_EQ(Info().tiLiNum, 2 * kHour / GameData::kTiLiSeconds);
}

// What nobody took is paid with the end; what is of use on the island alone, in coins.
TEST_F(IslandRunTest, TheEndPaysTheStarTrackToo) {
    constexpr int kForOneFind = 100;
    // Levels 6, 11 and 12 of the normal row and level 2 of the bought one are left out, and their
    // gifts are what the end has to pay.
    Info().getStarNoramlReward = {1, 2, 3, 4, 5, 7, 8, 9, 10};
    Info().isBuy = true;
    Info().getStarBuyReward = {1, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
    Info().fixedLandInfo->gameTime = 1;
    // One crystal waits in a plane and one in a box. Neither was unpacked, and both must come
    // home, hence the two more of 2110.
    data.isolaStateInfo->feijiList.push_back(std::make_shared<FeiJiInfo>(FeiJiInfo{"", {"2110"}}));
    data.isolaStateInfo->boxList.push_back(std::make_shared<BoxStateInfo>(BoxStateInfo{.dropList = {"2110"}}));
    Clock::Shift(2);
    Ledger before = Owned();
    const int shown = GameData::Instance().UIInfo.gold;
    auto [coins, gems] = IslandRuns::EndRun();
    EXPECT_EQ(IslandRuns::EndRun(), std::pair(0, 0));
    Play(3);
    EXPECT_EQ(GameData::Instance().UIInfo.gold, shown + kForOneFind) << "those for the board fly from the end's dialog";
    Ledger after = Owned();
    // EndRun() returns the coins for the board; the 100 for the gift that would be of use on the
    // island alone are granted besides.
    EXPECT_EQ(after["2015"], before["2015"] + coins + kForOneFind);
    EXPECT_EQ(after["2075"], before["2075"] + gems + 20 + 5) << "of both rows";
    EXPECT_EQ(after["2110"], before["2110"] + 2) << "crystals that nobody has used there";
    EXPECT_EQ(after[ToText(IslandRows::PedestalOf(701))], 1) << "the treasure that everybody has seen there";
}

TEST_F(IslandRunTest, AnIslandWhereNobodyHasBeenGoesWithoutThanks) {
    constexpr int kNextTime = 99175;
    for (bool sawIt : {true, false}) {
        Info().fixedLandInfo->isColse = true;
        PopupQueue::DropFromList(Letterbox::kFollow);  // an invitation waits since they came
        Announce(301, 5);
        Play(5);
        Press("LandActivityDlg", "ClickClose");
        // After three days the run has just ended and a farewell is still said; after five it
        // closes without one.
        Clock::Shift((sawIt ? 3 : 5) * Clock::kDay);
        Enter();
        Play(5);
        auto farewell = Scene::Find("LandActivityEnd");
        ASSERT_EQ(bool(farewell), sawIt);
        if (farewell) {
            EXPECT_EQ(farewell->At<Label>("view/said/text").GetText(), Texts::Of(kNextTime));
            Press("LandActivityEnd", "ClickCloseEvent");
            Play(2);
        }
        EXPECT_FALSE(data.IsolaIsOpen());
    }
}

TEST_F(IslandRunTest, WhoeverLooksAtTheTrackWhenTimeIsUpIsLedOn) {
    Info().fixedLandInfo->isColse = true;
    Announce(301, 5);
    Play(3);
    Press("LandActivityDlg", "ClickClose");
    DialogManager::Call("OpenLandStarDlg");
    Play(1);
    Clock::Shift(3 * Clock::kDay);
    Play(3);
    // Asked after the end, StarGift() names coins in place of the thing that level 1 gives during
    // the run.
    const auto gift = IslandStars::StarGift(*IslandRows::GetLandStarLevelInfo(1, 301), false);
    EXPECT_EQ(std::pair(gift.itemId, gift.itemNum), std::pair(2015, 100)) << "it would have helped on the island";
    ASSERT_TRUE(Scene::Find("LandDiscountBuy")) << "the next level is on sale when time is up";
    Press("LandDiscountBuy", "CickBtnCloseEvent");
    EXPECT_FALSE(Scene::Find("LandActivityDlg")->Find("view/goBtn")->Active()) << "nobody goes there any more";
    Press("LandActivityDlg", "ClickClose");
    Play(2);
    EXPECT_FALSE(Scene::Find("LandActivityDlg")) << "it was seen already";
    EXPECT_TRUE(Scene::Find("LandActivityEnd"));
}

// Then it has a time like the others, and nobody is asked to leave before.
TEST_F(IslandRunTest, TheFirstIslandMayComeAgain) {
    Info().fixedLandInfo->isColse = true;
    Announce(701, 5);
    Play(3);
    ASSERT_GT(data.Island()->gameTime, 0);
    Press("LandActivityDlg", "ClickClose");
    // The last level is part of what ends the lasting first island; with a time limit it must
    // bring no farewell and no leaving.
    Info().starLevel = IsolaStateInfo::kLastLevel;
    Play(3);
    EXPECT_FALSE(Scene::Find("LandActivityDlg"));
    EXPECT_TRUE(data.GoesOn() && !data.IsLeaving());
}

// Whichever way its gifts are taken
TEST_F(IslandRunTest, NobodyLeavesTheFirstIslandWithoutItsGoldenRow) {
    Info().getStarNoramlReward.clear();
    FillBook();
    Scene::Load("LandActivity701Scene");
    Play(0.5f);
    data.Island()->mainTaskIds.clear();
    DialogManager::Call("OpenLandStarDlg");
    Play(1);
    Scene::Find("LandActivityDlg")->Find("view/track")->Send("TakeAll");
    EXPECT_EQ(Info().getStarNoramlReward.size(), size_t(IsolaStateInfo::kLastLevel));
    EXPECT_EQ(Info().getStarBuyReward.size(), size_t(IsolaStateInfo::kLastLevel));
    // Whatever helps on the island alone must not be sent there by plane now. Crystals may, since
    // the end pays out what planes still hold.
    for (const auto& plane : Info().feijiList)
        for (const std::string& item : plane->itemList)
            EXPECT_EQ(item, "2110") << "nobody will unload it there any more";
}

// The player was looking at them when it ended.
TEST_F(IslandRunTest, NothingIsSoldForAnIslandWhoseTimeIsUp) {
    Info().fixedLandInfo->isColse = true;
    for (const char* offer : {"OpenIsolaShop", "OpenStrengthShop", ""}) {
        SCOPED_TRACE(offer);
        Info().landActivityInfo = nullptr;
        Announce(301, 5);
        IslandRuns::UpdateLandIsOpen();
        data.Island()->isOpen = true;
        Info().firstEnter = 2;
        Scene::Load("LandActivity301Scene");
        Play(1);
        if (*offer)
            DialogManager::Call(offer, 1);
        else
            DialogManager::Open<ParachutePanel>("ParachutePanel")->init("301002", 10, false, nullptr);
        Play(0.5f);
        auto dialog = Scene::Find<BaseDialog>();
        ASSERT_TRUE(dialog);
        EXPECT_TRUE(dialog->Lasts());
        // The Ref becomes empty when its object is destroyed, so the check is for this very dialog
        // and not for one of its kind.
        Ref<Object> shown = &dialog->Owner();
        Clock::Shift(3 * Clock::kDay);
        Play(2);
        EXPECT_FALSE(shown);
    }
}

TEST_F(IslandRunTest, SunsRestWhileThePlayerIsAway) {
    Info().getStarNoramlReward.clear();
    Scene::Load("LandActivity701Scene");
    Frames(2);
    data.Island()->sunNengliang = 10;
    Clock::Shift(1800);
    Scene::Load("MainScene");
    Frames(2);
    Clock::Shift(1200);
    Scene::Load("LandActivity701Scene");
    Frames(2);
    // The 1800 seconds on the island bring 20 suns, one for 90. If the 1200 at home counted too,
    // there would be 13 more.
    EXPECT_EQ(data.Island()->sunNengliang, 10 + 20);
}

TEST_F(IslandRunTest, AClockThatIsPutBackChangesNobodysIsland) {
    Info().fixedLandInfo->isColse = true;
    for (bool isThere : {true, false}) {
        SCOPED_TRACE(isThere ? "on the island" : "at home, with its golden row");
        Info().landActivityInfo = nullptr;
        CommondInfo::activityDic.Clear();
        Announce(301, 5);
        IslandRuns::UpdateLandIsOpen();
        Scene::Load(isThere ? "LandActivity301Scene" : "MainScene");
        Play(1);
        Info().isBuy = !isThere;
        data.SaveIsolaStateInfo();
        // Another island is announced before the clock goes back, so there is something that could
        // wrongly take the place of 301.
        Announce(300, 2 * Clock::kDay + 5);
        Clock::Shift(-2 * Clock::kDay);
        Play(3);
        EXPECT_EQ(data.Island()->activityId, 301);
        EXPECT_EQ(Info().isBuy, !isThere);
        EXPECT_TRUE(data.IsolaIsOpen());
        // A visit fills the board; in the second pass the run is new and the player stays at home,
        // so the map must be empty.
        EXPECT_EQ(GlobalManager::isolaMapCtl().m_openDic.Empty(), !isThere);
    }
}

// A newer game has begun it on another device, or the record is damaged.
TEST_F(IslandRunTest, AnIslandThatNobodyKnowsEndsByItself) {
    constexpr int kUnknown = 799;
    Info().fixedLandInfo->isColse = true;
    for (int length : {int(4 * Clock::kDay), 0}) {
        SCOPED_TRACE(length);
        CommondInfo::activityDic.Clear();
        Info().landActivityInfo = std::make_shared<LandActivityInfo>(
            LandActivityInfo{.activityId = kUnknown, .openTime = Clock::Now(), .gameTime = length, .typindex = LandActivityInfo::Wide});
        Info().starLevel = 1;  // whose gift would have been a thing of that island
        Info().getStarNoramlReward.clear();
        data.SaveIsolaStateInfo();
        auto coins = std::make_shared<MapTileInfo>();
        coins->itemId = "1990";
        GlobalManager::isolaMapCtl().m_openDic["1,1,0"] = coins;
        GlobalManager::isolaMapCtl().m_openDic.Save();
        Restart();
        Quiet();
        EXPECT_EQ(data.IslandId(), kUnknown) << "the other device goes on";
        EXPECT_FALSE(data.IsolaIsOpen());
        Clock::Shift(4 * Clock::kDay);
        Announce(301, 5);
        const int before = player().gold;
        Play(3);
        // 30 for the 1990, 100 in place of the gift for level 1 and 75 / 10 = 7 for full stamina,
        // 137 coins together.
        EXPECT_EQ(player().gold, before + 30 + 100 + 75 / 10) << "for what is left there, and the stamina";
        EXPECT_EQ(data.IslandId(), 301);
    }
}

// What waits for the player to say farewell costs nothing each frame.
TEST_F(IslandRunTest, AnEndedIslandRefreshesNoButtonsAllTheTime) {
    static int s_asked = 0;
    // This button doesn't appear, as its condition compares a growing count with 0; it merely
    // counts how often the buttons are refreshed. Being static, it is added once even when the
    // test is repeated in one process.
    [[maybe_unused]] static const bool s_counts = SideButtons::Add({"activitynode", 0, "nothing", [] { return ++s_asked < 0; }});
    Info().fixedLandInfo->isColse = true;
    Announce(301, 5);
    IslandRuns::UpdateLandIsOpen();
    data.Island()->enterred = true;
    Clock::Shift(3 * Clock::kDay);
    SideButtons::Update();
    Play(2);
    ASSERT_TRUE(Scene::Find("PrefabmainPanel/activitynode/LandEnterBtn"));
    s_asked = 0;
    Play(2);
    EXPECT_LT(s_asked, 10);
}

TEST_F(IslandRunTest, NobodyPaysMoreGemsForALevelThanItGives) {
    // The sixth level gives 20 gems, and a gem stands for 5 missing stars, so the offer is fair up
    // to 100 missing stars.
    constexpr int kBeforeGems = 5, kGives = 20, kStarsForGem = 5;
    Info().fixedLandInfo->isColse = true;
    Announce(702, 5);
    Play(3);
    Press("LandActivityDlg", "ClickClose");
    DialogManager::Call("OpenLandStarDlg");
    Play(1);
    Info().starLevel = kBeforeGems;
    Clock::Shift(data.Island()->GetLeftTime() + 1);
    Play(3);
    const int need = IslandRows::GetLandStarLevelInfo(kBeforeGems + 1, 702)->needStar;
    ASSERT_GT(need, kGives * kStarsForGem);
    EXPECT_FALSE(Scene::Find("LandDiscountBuy"));
    // Now exactly 100 stars are missing, which cost 20 gems. The dialog is already open, so
    // PanelInit() has to run again for it to look at the new number.
    Info().starNum = need - kGives * kStarsForGem;
    Scene::Find("LandActivityDlg")->Get<BaseDialog>()->PanelInit();
    Play(1);
    EXPECT_TRUE(Scene::Find("LandDiscountBuy")) << "as many as it gives";
}
