/*
 * Tests what an island's finds bring: gold for each, a prize or a box for a full book, and the
 * buttons, panels and shop that belong to them. The fixture puts a fresh run into the shared
 * island state, saves it and loads its scene. The tests then add finds or change the run directly
 * and look at dialogs, gold and deliveries. Where a test reads the state again, it sees only what
 * had been saved, as after a restart.
 */
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/land/AoxianDecorate.h"
#include "game/life/book/TuJIanItem.h"
#include "game/life/book/TuJianDialog.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandPrize.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandRuns.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandStatueItem.h"
#include "game/player/avatars/HeadModel.h"
#include "game/shop/goods/BuyCaiLiaoItem.h"
#include "game/shop/goods/ShopModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/SideButtons.h"
#include "tests/game/GameTest.h"

namespace {
// On an island of costumes that has just begun
class IslandBookTest : public GameTest {
protected:
    static constexpr int kIsland = 501;

    void SetUp() override {
        GameTest::SetUp();
        auto run = std::make_shared<LandActivityInfo>();
        run->activityId = kIsland;
        run->typindex = LandActivityInfo::Costumes;
        run->openTime = Clock::Now();
        // Three days in seconds, 259200; the test of the run's end shifts the clock by one second
        // more.
        run->gameTime = 3 * 86400;
        run->isOpen = true;
        data.isolaStateInfo = std::make_shared<IsolaStateInfo>();
        data.isolaStateInfo->landActivityInfo = run;
        data.isolaStateInfo->firstEnter = 2;
        data.SaveIsolaStateInfo();
        // This names the Clear of Dict outright, so one that the dictionary's own type may have is
        // passed over; TearDown calls it by the plain name.
        GlobalManager::isolaMapCtl().m_openDic.Dict::Clear();
        Scene::Load(IsolaDataCtl::SceneOf(*run));
        Frames(30);
    }
    void TearDown() override {
        data.isolaStateInfo.Clear();
        GlobalManager::isolaMapCtl().m_openDic.Clear();
        GameTest::TearDown();
    }
    IsolaDataCtl& data = IsolaDataCtl::Instance();
};
}

TEST_F(IslandBookTest, AFindIsPaidOnce) {
    // Item ids are the island's number times 1000 plus a place, here 501001.
    int item = kIsland * 1000 + 1;
    ASSERT_EQ(IslandFinds::GetHasReward(item), 1) << "it lies on the beach";
    EXPECT_TRUE(TuJianDialog::AnyGiftWaits()) << "the main map's book leads there";
    int gold = GameData::Instance().playInfo->gold;
    // Both clicks come without a frame between them, so the second meets the item before anything
    // on screen could have changed. Gold must still rise by 5 and not by 10.
    auto touch = [] {
        DialogManager::Open("ActivityAtlasDlg");
        Frames(60);
        Scene::Find<TuJIanItem>()->ClickItem();
        Scene::Find<TuJIanItem>()->ClickItem();
        Scene::Find("ActivityAtlasDlg")->Send("CickBtnCloseEvent");
        Frames(60);
    };
    touch();
    EXPECT_EQ(IslandFinds::GetHasReward(item), 2);
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold + 5);
    // The second round works on the state as it was saved, so it fails if the payment was only
    // noted in memory.
    data.isolaStateInfo.Read();  // after a kill
    touch();
    EXPECT_EQ(GameData::Instance().playInfo->gold, gold + 5);
}

TEST_F(IslandBookTest, StaminaSailsAlongWhenAllIsFoundAndItsButtonTellsSo) {
    data.isolaStateInfo->enertyispen = true;
    SideButtons::Update();
    Frames(2);
    auto icon = Scene::Find("landEnergyBtn/icon")->Get<Image>();
    EXPECT_EQ(icon->GetLook(), Look::Grey);
    for (const auto& row : IslandFinds::GetTuJianList(kIsland))
        IslandFinds::AddItemActivity(ToInt(row->itemId), {});
    // No update is called and no frame passes after the last find, so adding it must refresh the
    // button by itself.
    EXPECT_EQ(icon->GetLook(), Look::Normal);
    // The finds of this visit are emptied behind the game's back, which is why the button has to
    // be told by hand here.
    data.isolaStateInfo->tempActivityItemList.clear();
    SideButtons::Update();
    EXPECT_EQ(icon->GetLook(), Look::Grey) << "another visit";
    for (const auto& row : IslandFinds::GetTuJianList(kIsland))
        IslandFinds::AddItemActivity(ToInt(row->itemId), {});
    EXPECT_EQ(icon->GetLook(), Look::Normal);
}

TEST_F(IslandBookTest, TheLastFindBringsThePrize) {
    auto book = IslandFinds::GetTuJianList(kIsland);
    EXPECT_FALSE(IslandPrize(kIsland).isOwned);
    for (const auto& row : book)
        IslandFinds::AddItemActivity(ToInt(row->itemId), {});
    Frames(60);
    // Closing one dialog may let the next one in, so this goes on until the panel appears. The
    // limit of nine makes a panel that never comes fail below instead of hanging the test.
    for (int i = 0; i < 9 && !Scene::Find("LandDressPanel"); ++i) {  // tasks that are done by that come first
        for (BaseDialog* other : Scene::FindAll<BaseDialog>())
            other->CloseAction();
        Frames(60);
    }
    auto prize = Scene::Find("LandDressPanel");
    ASSERT_NE(prize, nullptr);
    Frames(30);
    TakePicture("prize");
    prize->Send("ClickFdj");
    Frames(2);
    ASSERT_TRUE(Scene::Find("DressYiGuiDlg")) << "the costume can be looked at";
    Scene::Find("DressYiGuiDlg")->Destroy();
    prize->Send("ClickCloseEvent");
    prize->Send("ClickGoBtn");
    Frames(60);
    EXPECT_TRUE(IslandPrize(kIsland).isOwned) << "whoever closes it takes the prize along";
    // The prize has three parts that must arrive together: the mark that it is owned, the costume
    // and the portrait.
    EXPECT_TRUE(GameData::Instance().playInfo->HasDressId(IslandRows::GetLandActivityConfig(kIsland)->GetDressId()));
    EXPECT_TRUE(HeadModel::Instance().stateInfo->IsInHeardList("touxiang501"));
}

// The same look comes from several islands, and each island comes again.
TEST_F(IslandBookTest, WhoHadThePrizeBeforeWinsABoxForABookThatIsFullAgain) {
    auto book = IslandFinds::GetTuJianList(kIsland);
    // Counts item 2139 over all deliveries under way, since a box is sent by plane and does not
    // land in the stock at once.
    auto boxes = [] {
        int count = 0;
        for (const auto& plane : Deliveries::Main().List())
            count += int(std::ranges::count(plane->itemList, "2139"));
        return count;
    };
    for (const auto& row : book)
        IslandFinds::AddItemActivity(ToInt(row->itemId), {});
    // The first full book yields the prize itself, so no box may be on its way yet.
    IslandPrize::Give(kIsland);
    EXPECT_EQ(boxes(), 0);
    // From here on the player counts as a former winner on a new visit: the prize is marked as had
    // and the list of finds is empty.
    data.Island()->hadPrize = true;
    data.isolaStateInfo->tempActivityItemList.clear();
    SideButtons::Update();
    Frames(2);
    EXPECT_TRUE(Scene::Find("landDecorate")) << "something is to be won";
    IslandPrize::Give(kIsland);
    EXPECT_EQ(boxes(), 0) << "nothing was found on this visit";
    for (const auto& row : book)
        IslandFinds::AddItemActivity(ToInt(row->itemId), {});
    Frames(60);
    for (int i = 0; i < 9 && !Scene::Find("LandBoxPanel"); ++i) {
        for (BaseDialog* other : Scene::FindAll<BaseDialog>())
            other->CloseAction();
        Frames(60);
    }
    ASSERT_TRUE(Scene::Find("LandBoxPanel"));
    Frames(30);
    TakePicture("box");
    Scene::Find("LandBoxPanel")->Send("ClickCloseEvent");
    Frames(60);
    // The panel has already handed out the box, so asking once more must leave the count at 1.
    IslandPrize::Give(kIsland);
    EXPECT_EQ(boxes(), 1) << "once";
    EXPECT_FALSE(Scene::Find("landDecorate"));
}

TEST_F(IslandBookTest, AStatuesButtonCountsItsPiecesAndGoesWithTheLast) {
    // The fixture's run is turned into another island; it has to be saved and its scene loaded
    // again, as the one on screen still belongs to 501.
    data.Island()->activityId = 402;
    data.SaveIsolaStateInfo();
    Scene::Load(IsolaDataCtl::SceneOf(*data.Island()));
    Frames(60);
    LandStatueItem::AddPiece();
    Frames(2);
    auto count = Scene::Find("landStatues/bar/text");
    ASSERT_TRUE(count);
    EXPECT_EQ(count->Get<Label>()->GetText(), "1/8");
    // The loop ends because each call raises the number of pieces; the first piece from above is
    // already counted.
    while (data.Island()->headPieceNum < LandActivityInfo::kStatueParts)
        LandStatueItem::AddPiece();
    Frames(60);
    EXPECT_FALSE(Scene::Find("landStatues"));
}

TEST_F(IslandBookTest, ALookForTheMainMapIsShownThere) {
    data.Island()->activityId = 300;
    data.SaveIsolaStateInfo();
    Scene::Load(IsolaDataCtl::SceneOf(*data.Island()));
    Frames(60);
    DialogManager::Open("IsolaDecorate")->Send("ClickFdj");
    Frames(30);
    ASSERT_TRUE(Scene::Find("ToSeeIt")) << "nobody leaves without having been asked";
    Scene::Find("ToSeeIt")->Send("ClickYesBtn");
    Frames(120);  // on the way
    Scene::Load("MainScene");
    // The sight is known by the layer of its sprite, and one without a sprite is passed over.
    auto isShown = [] {
        return std::ranges::any_of(Scene::FindAll<AoxianDecorate>(), [](AoxianDecorate* sight) {
            auto sprite = sight->Owner().Get<Sprite>();
            return sprite && sprite->GetLayer() == Layer::feiji;
        });
    };
    // Looks every ten frames, for 200 at most, because a single look at a fixed time could come
    // before it or after it.
    for (int i = 0; i < 20 && !isShown(); ++i)  // it stays for some seconds
        Frames(10);
    EXPECT_TRUE(isShown());
}

TEST_F(IslandBookTest, WhoIsAwayAtTheEndHasThePrizeAllTheSame) {
    auto book = IslandFinds::GetTuJianList(kIsland);
    // All but the last row are found, so that the next call has a book with exactly one gap.
    for (const auto& row : book)
        if (row != book.back())
            IslandFinds::AddItemActivity(ToInt(row->itemId), {});
    IslandPrize::Give(kIsland);
    EXPECT_FALSE(IslandPrize(kIsland).isOwned) << "one is still missing";
    IslandFinds::AddItemActivity(ToInt(book.back()->itemId), {});
    data.isolaStateInfo->tiLiNum = 40;
    // One second past the run's three days. Nobody calls Give after the last find, so ending the
    // run has to hand out the prize.
    Clock::Shift(3 * 86400 + 1);
    IslandRuns::EndRun();
    EXPECT_TRUE(IslandPrize(kIsland).isOwned);
    EXPECT_EQ(data.isolaStateInfo->extendTili, 40) << "it sails along to the next one";
}

TEST_F(IslandBookTest, ItsShopHasNewGoodsWithEachPeriod) {
    GameData::Instance().playInfo->gold = 10000;
    auto buy = [this] {
        data.isolaStateInfo->tiLiShopIsOpen = true;
        DialogManager::Call("OpenIsolaShop", 1);
        Frames(60);
        TakePicture("shop");
        int sold = 0, gold = GameData::Instance().playInfo->gold;
        auto chest = Scene::Find<BuyCaiLiaoItem>();
        EXPECT_TRUE(chest->Sells(ToText(kIsland * 1000 + 41)));
        // A click counts as a sale only if gold fell since the click before. Nine clicks with four
        // sales prove that the stock ends it, as 10000 gold is there to spend.
        for (int i = 0; i < 9; ++i) {
            chest->ClickBuyBtn();
            sold += GameData::Instance().playInfo->gold < gold;
            gold = GameData::Instance().playInfo->gold;
        }
        Scene::Find("IsolaShopDlg")->Send("CickBtnCloseEvent");
        Frames(90);
        return sold;
    };
    EXPECT_EQ(buy(), 4);
    // What was bought must have been saved, or the shop would sell another four here.
    data.isolaStateInfo.Read();
    EXPECT_EQ(buy(), 0);
    Clock::Shift(ShopStateInfo::kPeriod + 1);
    EXPECT_EQ(buy(), 4);
}
