/*
 * Drives what reaches the main map by air: planes whose baskets hold won things until there is
 * room, and parachutes that offer an item for gems. The usual path is to give a reward, run frames
 * until the plane is there, tap it, and compare the things on the land with the list in ShopModel,
 * which holds the cargo. Enter() comes to the map anew in between, and what is left in the list
 * must then have its plane again. Since unloading depends on free cells, many tests first fix
 * their number with LeaveRoom.
 */
#include <algorithm>
#include <map>

#include "MapTest.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/core/BuildModel.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/ZooRows.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaModel.h"
#include "game/land/MapLockItem.h"
#include "game/land/ParachutePanel.h"
#include "game/life/producers/StatueModel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/shop/goods/ShopModel.h"
#include "game/shop/passes/Season.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/NewGetRewardDlg.h"

namespace {
// What comes to the main map through the air.
class DeliveryTest : public MapTest {
protected:
    static std::vector<FeiJIItem*> Planes() { return Scene::FindAll<FeiJIItem>(); }
    static Vec3 PlaneAt(size_t index = 0) { return Planes().at(index)->Owner().Position(); }
    static int OnLand(const std::string& itemId) { return ItemCreateManager::Instance()->GetItemNumById(itemId); }
    static auto& Deliveries() { return ShopModel::Instance().shopStateInfo->feiJiList; }
    static int Room() { return GlobalManager::mainMapCtl().ManyCellsLeft(); }
    // So many things lie behind a plane that stands there.
    static int Hidden(Vec3 place) {
        // A box around the plane, 1.3 to each side, 1.2 down and 2 up: a thing 1 to the left and
        // 1.5 higher is hidden, one that lies 1.5 lower is not.
        auto isBehind = [=](Object* item) {
            Vec3 away = item->Position() - place;
            return std::abs(away.x) < 1.3f && away.y > -1.2f && away.y < 2;
        };
        return int(std::ranges::count_if(ItemCreateManager::Instance()->GetMergeable(), isBehind));
    }
    // Fills cells with 2110 until so many are left, or takes such pieces away again. It can make
    // room only while 2110 lie on the land, for instance from an earlier call. Both loops ask
    // Room() anew each time and count on a cell being taken or freed at once.
    static void LeaveRoom(int cells) {
        while (Room() > cells)
            ItemCreateManager::Instance()->CreateItemByPosition("2110", {});
        while (Room() < cells)
            ItemCreateManager::Instance()->GetItemByItemId("2110")->Send("DestroyItem");
        Frames(40);
    }
};
}

TEST_F(DeliveryTest, APlaneComesBackUntilItsBasketIsEmpty) {
    int chests = OnLand("1720"), threads = OnLand("60");
    // The dialog is still open when Enter() follows, so the cargo must have been noted without
    // waiting for it to close.
    DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg")->InitRewardPanel({{2015, 30}, {1720, 2}, {60, 3}}, {});
    Frames(1);
    Enter();
    ASSERT_EQ(Planes().size(), 1u) << "killed before it was closed";
    // 2015 takes no cell. The four free ones go to both 1720 and to two of the three 60, so one 60
    // stays in the basket.
    LeaveRoom(4);
    Tap(PlaneAt());
    EXPECT_EQ(OnLand("1720"), chests + 2);
    EXPECT_EQ(OnLand("60"), threads + 2);
    Enter();
    ASSERT_EQ(Planes().size(), 1u);
    EXPECT_EQ(Deliveries().at(0)->itemList, (std::vector<std::string>{"60"}));
    Tap(PlaneAt());
    EXPECT_EQ(OnLand("60"), threads + 2) << "no room";
    EXPECT_NE(Scene::Find("PrefabUITips"), nullptr);
    LeaveRoom(1);
    Tap(PlaneAt());
    EXPECT_EQ(OnLand("60"), threads + 3);
    EXPECT_TRUE(Deliveries().empty());
    // The cargo leaves the list at once, but the plane needs some frames to go, and Enter() must
    // not bring it back.
    Frames(120);
    EXPECT_TRUE(Planes().empty());
    Enter();
    EXPECT_TRUE(Planes().empty());
    EXPECT_EQ(OnLand("60"), threads + 3);
}

TEST_F(DeliveryTest, ASlowFingerUnloadsAPlaneUnderItsArrow) {
    DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg")->InitRewardPanel({{60, 1}}, {});
    Frames(1);
    Enter();
    const int threads = OnLand("60");
    // Holds the finger for 50 frames, long enough to show FeiJiTips. The first such press unloads
    // nothing and leaves the arrow; the second, under the arrow, unloads.
    auto press = [] {
        Frames(31);
        Input::Press(0, View::ToScreen(PlaneAt()));
        Frames(50);
        EXPECT_TRUE(Scene::Find("FeiJiTips")) << "what it brings";
        Input::Release(0);
        Frames(2);
    };
    press();
    EXPECT_EQ(OnLand("60"), threads);
    EXPECT_TRUE(Planes().at(0)->Owner().Find("jianTou")->Active());
    press();
    EXPECT_EQ(OnLand("60"), threads + 1);
}

TEST_F(DeliveryTest, APlanesArrowStaysAtItsHeightHoweverOftenItComes) {
    Rewards::Give({{60, 1}}, {});
    Frames(90);
    FeiJIItem* plane = Planes().at(0);
    auto arrow = plane->Owner().Find("jianTou");
    // Starts the arrow again and follows it for 50 frames to its highest point. If each start
    // built on the height where the last one stopped, the third result would lie above the first.
    const auto highest = [=] {
        float height = 0;
        plane->ShowJianTou();
        for (int frame = 0; frame < 50; ++frame, Frames(1))
            height = std::max(height, arrow->LocalPosition().y);
        return height;
    };
    const float once = highest();
    highest();
    EXPECT_NEAR(highest(), once, 0.5f);
}

TEST_F(DeliveryTest, AFingerThatTremblesUnloadsAPlaneAndDoesNotPushIt) {
    DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg")->InitRewardPanel({{60, 1}}, {});
    Frames(1);
    Enter();
    const int threads = OnLand("60");
    // Fourteen units are a push: the plane moves and keeps its cargo. Eight are a tremble: it
    // unloads and stays. The push comes first, as the tap empties the basket. taps is added as 0
    // or 1.
    for (const auto& [units, taps] : std::vector<std::pair<float, bool>>{{14, false}, {8, true}}) {
        SCOPED_TRACE(units);
        const Vec3 before = PlaneAt();
        const Vec2 finger = View::ToScreen(before);
        Frames(31);
        Input::Press(0, finger);
        Frames(2);
        Input::Move(0, finger + Vec2(units, 0) * Window::Scale());
        Frames(20);
        Input::Release(0);
        Frames(1);
        EXPECT_EQ(OnLand("60"), threads + taps);
        EXPECT_EQ((PlaneAt() - before).Length() < 0.01f, taps);
    }
}

TEST_F(DeliveryTest, TheFirstOrbOfEnergyWaitsInAPlaneWhenThereIsNoRoom) {
    GameData::Instance().playInfo->playerLevel = 2;
    int orbs = OnLand("1900");
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    EXPECT_EQ(OnLand("1900"), orbs + 1);
    EXPECT_TRUE(Deliveries().empty());
    // The level is still 2, so the same event gives another orb, and without a free cell that one
    // goes into a plane.
    LeaveRoom(0);
    EventManager::dispatchEvent(EventType::UPDATELEVELUP);
    ASSERT_EQ(Deliveries().size(), 1u);
    EXPECT_EQ(Deliveries()[0]->itemList, (std::vector<std::string>{"1900"}));
}

TEST_F(DeliveryTest, APlaneAlsoMeetsWhoComesToAMapForTheFirstTime) {
    auto cargo = std::make_shared<FeiJiInfo>();
    cargo->itemList = {"60"};
    ShopModel::Instance().AddFeiJiList(cargo);
    // Leaves no open land, neither in memory nor in what is saved, so that Enter() meets a player
    // who comes for the first time.
    GlobalManager::mainMapCtl().m_openDic.Clear();
    GlobalManager::mainMapCtl().SaveOpenMapDic();
    player().openMapTypeList.clear();
    GameData::Instance().playInfo.Save();
    Enter();
    EXPECT_EQ(Planes().size(), 1u);
    // Counts the cells that hold something. Were a thing made twice for one cell, the board would
    // count more than that.
    int things = 0;
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        things += !tile->itemId.empty();
    EXPECT_GT(things, 0);
    EXPECT_EQ(ItemCreateManager::Instance()->Count(), things) << "each thing comes once";
}

TEST_F(DeliveryTest, WhatIsTakenOutOfADialogLandsInOnePlane) {
    auto dialog = DialogManager::Open<BaseDialog>("WuxianTili");
    Frames(30);
    for (const char* id : {"60", "70", "60"})
        dialog->FlyItemToUIShip(dialog->Owner().Find("view/icon"), id, 2);
    // Asked while the dialog is still open: its cargo is already in the list, but must not get a
    // second plane.
    Hooks::planesCome({});
    EXPECT_EQ(Planes().size(), 1u) << "it has its plane";
    ASSERT_EQ(Deliveries().size(), 1u);
    dialog->CloseAction();
    Frames(90);
    ASSERT_EQ(Planes().size(), 1u) << "it left before the icons had arrived";
    Vec3 landed = PlaneAt();
    Vec3 middle = View::Main()->ViewToWorld({0.5f, 0.5f});
    EXPECT_LT((landed - middle).Length(), 4);
    EXPECT_LT(Hidden(landed), Hidden(middle)) << "what merges stays in sight";
    EXPECT_EQ(Deliveries()[0]->Kinds(), (std::vector<std::pair<std::string, int>>{{"60", 4}, {"70", 2}}));

    // A finger that rests on it sees what it carries; one that moves takes it along.
    Input::Press(0, View::ToScreen(landed));
    Frames(40);
    EXPECT_EQ(Planes()[0]->Owner().Find("FeiJiTips")->ChildCount(), 2);
    Input::Move(0, View::ToScreen(landed + Vec3(1.5f, 1)));
    Frames(2);
    Input::Release(0);
    Frames(2);
    EXPECT_EQ(Planes()[0]->Owner().Find("FeiJiTips"), nullptr);
    EXPECT_EQ(Deliveries()[0]->itemList.size(), 6u);
    Rewards::Grant({{80, 1}});
    Rewards::Fly({}, {});
    Frames(60);
    // The place to which the finger brought the first plane must outlast a new Enter(), and the
    // second plane keeps clear of it.
    Enter();
    ASSERT_EQ(Planes().size(), 2u);
    EXPECT_LT((PlaneAt(0) - landed - Vec3(1.5f, 1)).Length(), 0.1f);
    EXPECT_GT((PlaneAt(0) - PlaneAt(1)).Length(), 1) << "none hides another";
}

namespace {
class ParcelTest : public DeliveryTest {
protected:
    // So often that one in twenty surely comes, unless it is held back.
    static Parachute* Try(const std::string& itemId, bool built, int seconds) {
        // Parcels come by chance. At one in twenty, 300 tries all fail about twice in ten million
        // runs, so null means that the parcel is held back. The clock moves before each try: 61
        // seconds let the pause pass, 0 leaves it in force, and 300 failed tries of 61 add up to
        // about five hours.
        for (int i = 0; i < 300 && !Scene::Find<Parachute>(); ++i) {
            Clock::Shift(seconds);
            Parachute::AddParachute(itemId, Grid::Centre({0, 0}), built);
        }
        return Scene::Find<Parachute>().Get();
    }
    // Lets the parcel drift for a while, then puts the view over it so that the tap can hit. Null
    // when no offer opens.
    static ParachutePanel* Offer(Parachute* parcel) {
        Frames(140);
        View::Main()->Owner().SetPosition(parcel->Owner().Position());
        Frames(1);
        Tap(parcel->Owner().Position());
        return Scene::Find<ParachutePanel>().Get();
    }
    // The frame lets the parcel go for good; as long as Find still meets it, Try gives back the
    // old one without trying.
    static void End(Parachute* parcel) {
        parcel->Owner().Destroy();
        Frames(1);
    }
};
}

TEST_F(ParcelTest, TheyKeepTheirPauseExceptForWhatWasBuiltMeanwhile) {
    EXPECT_EQ(Try("60", false, 61), nullptr) << "not in the table";
    EXPECT_EQ(Try("312", false, 61), nullptr) << "only when it has been built";
    // No second passes here, but the failed tries before have moved the clock by some ten hours,
    // so no pause holds this one back.
    Parachute* parcel = Try("312", true, 0);
    ASSERT_NE(parcel, nullptr);
    End(parcel);
    parcel = Try("300", false, 61);
    ASSERT_NE(parcel, nullptr);
    End(parcel);
    // Now a parcel has just come and the clock stands still, so the pause holds, for built items
    // too.
    EXPECT_EQ(Try("300", false, 0), nullptr);
    EXPECT_EQ(Try("300", true, 0), nullptr) << "forty sites may be done at once";

    auto& tables = GameModelManager::Instance();
    // A site that still runs when the app pauses and is built on the return gets past that same
    // pause, though the clock hasn't moved. Chance still decides, hence the many tries.
    BuildModel::Instance().CreateBuildInfo(*tables.GetItemInfoById("300"), "0,0,0")->state = BuildInfo::Running;
    for (int i = 0; i < 300 && !Scene::Find<Parachute>(); ++i) {
        App::paused();
        Parachute::Begin();
        Parachute::Built("300", "0,0,0", {});
    }
    EXPECT_NE(Scene::Find<Parachute>(), nullptr) << "while the player was away";
}

TEST_F(ParcelTest, NobodyIsSoldFrogsWhoHasTheFinestOne) {
    Parachute* parcel = Try("1027", true, 61);
    ASSERT_NE(parcel, nullptr);
    // The finest one comes while a parcel is already in the air. A tap on that parcel may open no
    // offer, and it has to be gone afterwards, or the next Try would return it.
    ItemCreateManager::Instance()->CreateItemByPosition("1029", {});
    EXPECT_EQ(Offer(parcel), nullptr);
    EXPECT_EQ(Try("1027", true, 61), nullptr);
    EXPECT_NE(Try("1037", true, 61), nullptr) << "snails come next";
}

TEST_F(ParcelTest, NobodyIsSoldAnotherSeasonsTreasuresOrPartsOfStatuesThatHaveAllTheirStars) {
    Season::Instance().seasonInfo->stage = 2;
    EXPECT_EQ(Try("2306", true, 61), nullptr) << "spring is over";
    // 460 has to come here first, or its absence further down would prove nothing about the stars.
    for (const char* sold : {"2316", "460"}) {
        Parachute* parcel = Try(sold, true, 61);
        ASSERT_NE(parcel, nullptr) << sold;
        End(parcel);
    }
    GameData::Instance().playInfo->diaoXiangList = GameData::statueIds;
    for (const std::string& id : GameData::statueIds)
        StatueModel::Instance().GetStateInfoByType(id)->curStar = StatueStateInfo::kMostStars;
    EXPECT_EQ(Try("460", true, 61), nullptr);
    Season::Instance().seasonInfo.Clear();
}

TEST_F(ParcelTest, ItsItemIsPaidOnceAndLands) {
    auto& player = GameData::Instance().playInfo;
    player->zuanShi = 0;
    std::map<int, int> prices;
    // The price differs from parcel to parcel, so twelve are bought, among which both prices must
    // come up.
    for (int i = 0; i < 12; ++i) {
        Parachute* parcel = Try("310", true, 61);
        ASSERT_NE(parcel, nullptr);
        ParachutePanel* offer = Offer(parcel);
        ASSERT_NE(offer, nullptr);
        int items = OnLand("310");
        offer->onClickedBuyBtn();
        EXPECT_FALSE(offer->Closing()) << "without gems the offer stands";
        PartOf<BaseDialog>(Scene::Find("DiamondShopDialog"))->CloseAction();
        player->zuanShi = 20;
        offer->onClickedBuyBtn();
        offer->onClickedBuyBtn();
        // What is missing from the 20 gems is the price: 4 left mean 16, 12 left mean 8. The
        // exchange also sets the gems back to 0, so that the next round begins without any.
        ++prices[20 - std::exchange(player->zuanShi, 0)];
        EXPECT_EQ(OnLand("310"), items + 1);
        Frames(30);
        EXPECT_EQ(Scene::Find<Parachute>(), nullptr);
    }
    EXPECT_EQ(prices.size(), 2u);
    EXPECT_GT(prices[16], 0);
    EXPECT_GT(prices[8], 0) << "now and then at half the price";
}

TEST_F(ParcelTest, ItDriftsOnWhenNobodyWantsItAndGoesWhenItsFriendHasCome) {
    Parachute* parcel = Try("300", false, 61);
    ASSERT_NE(parcel, nullptr);
    ParachutePanel* offer = Offer(parcel);
    ASSERT_NE(offer, nullptr);
    Frames(40);
    float x = parcel->Owner().Position().x;
    Frames(60);
    EXPECT_EQ(parcel->Owner().Position().x, x) << "it waits while one looks at the offer";
    offer->CickBtnCloseEvent();
    Frames(90);
    EXPECT_GT(parcel->Owner().Position().x, x);
    auto friendOf = [](const char* id) { return ItemRows::GetItemInfoById(id); };
    // The event carries the row of the friend who came. For the parcel 300 that friend is 50, so
    // 40 leaves it in the air.
    EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, friendOf("40"));
    Frames(1);
    EXPECT_NE(Scene::Find<Parachute>(), nullptr);
    EventManager::dispatchEvent(EventType::COMPOSEROLEISOK, friendOf("50"));
    Frames(1);
    EXPECT_EQ(Scene::Find<Parachute>(), nullptr);
}

TEST_F(DeliveryTest, WhatADialogGivesWhileItClosesHasAPlaneToo) {
    auto dialog = DialogManager::Open<BaseDialog>("WuxianTili");
    Frames(30);
    dialog->CloseAction();
    dialog->Give({60, 2}, {});
    Frames(60);
    ASSERT_EQ(Planes().size(), 1u);
    EXPECT_EQ(Deliveries().at(0)->itemList.size(), 2u);
}

TEST_F(DeliveryTest, AnimalsGoToTheZooAndEventThingsJoinTheirLike) {
    // A reference into the singleton: the event runs from now on, and is saved so that it still
    // runs after Enter().
    auto& wood = WhackMoleEvent::Instance().run;  // whose things these are
    wood = std::make_shared<WhackMoleData>();
    wood->openTime = Clock::Now();
    wood.Save();
    std::string animal = ToText(ZooRows::GetZooZooInfoByQuality(1, 1, 1)->itemId);
    auto cargo = std::make_shared<FeiJiInfo>();
    cargo->itemList = {animal, "12401", "12402", "12401"};
    ShopModel::Instance().AddFeiJiList(cargo);
    Enter();
    // One cell is enough: the animal goes to mainSceneItems, and the three event things share a
    // single frame of type 267.
    LeaveRoom(1);
    Tap(PlaneAt());
    EXPECT_TRUE(Deliveries().empty()) << "three of them need one cell";
    EXPECT_EQ(RoleData::Instance().mainSceneItems, std::vector{animal});
    EXPECT_EQ(Room(), 0);

    // Each has its turn in the same place, also after a start.
    for (const char* shown : {"12401", "12402", "12401"}) {
        Enter();
        Object* frame = ItemCreateManager::Instance()->GetItemByItemType("267");
        ASSERT_NE(frame, nullptr);
        Rec<KanFaStateInfo> info = KanFaModel::Instance().GetKanFaStateInfo(frame->Get<BaseItem>()->Tile()->localPos);
        EXPECT_EQ(frame->Get<BaseItem>()->Info()->itemId, shown);
        // Puts the thing at its last step without any work, so that the tap clears it and the next
        // in the row takes its place.
        info->step = int(ProducerRows::GetKanFaInfoByItemId(shown).size());
        info->state = KanFaStateInfo::Done;
        frame->Send("ClickPrefaItem");
        Frames(2);
    }
    EXPECT_EQ(ItemCreateManager::Instance()->GetItemByItemType("267"), nullptr);
}

TEST_F(DeliveryTest, APlanePutsDownAnEventsThingsWhenItLands) {
    // There is room for everything, yet only the event's things come down by themselves at the
    // landing, and 60 stays in the basket.
    LeaveRoom(3);
    DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg")->InitRewardPanel({{60, 1}, {12401, 2}}, {});
    Frames(60);
    Ref<Object> coin = FlyingReward::Create("2015", 0, Scene::Find("Canvas"), {});
    Scene::Find("NewGetRewardDlg")->Get<BaseDialog>()->CloseAction();
    Frames(20);
    EXPECT_EQ(coin->Alpha(), 0) << "nothing crosses the plane's way";
    coin->Destroy();
    Frames(220);
    EXPECT_NE(ItemCreateManager::Instance()->GetItemByItemType("267"), nullptr);
    ASSERT_EQ(Deliveries().size(), 1u);
    EXPECT_EQ(Deliveries()[0]->itemList, std::vector<std::string>{"60"}) << "the rest waits for a tap";
}

TEST_F(DeliveryTest, EventThingsStayForHalfAnHourEach) {
    std::vector<std::string> things{"12401", "12402"};
    auto* board = ItemCreateManager::Instance();
    board->CreateItemByList(things, "0,0,0", {});
    auto shown = [&] {
        Frames(70);
        Object* thing = board->GetItemByItemType("267");
        return thing ? thing->Get<BaseItem>()->Info()->itemId : "";
    };
    Frames(300);  // its time begins when it has been seen
    // 1790 seconds stop ten short of the half hour; 20 more pass it, and the second thing gets its
    // turn with a half hour of its own.
    Clock::Shift(1790);
    EXPECT_EQ(shown(), "12401");
    Clock::Shift(20);
    EXPECT_EQ(shown(), "12402");
    // Work on it has begun, so passing its half hour doesn't take it away; it goes when a tap has
    // fetched what it gave.
    board->GetItemByItemType("267")->Send("ClickCaiJi");
    Clock::Shift(1810);
    EXPECT_EQ(shown(), "12402") << "what it has given waits";
    Frames(300);  // the worker finishes his stroke
    board->GetItemByItemType("267")->Send("ClickPrefaItem");
    EXPECT_EQ(shown(), "");
}

TEST_F(DeliveryTest, APlaneMakesWayForWhatComesToLieBehindIt) {
    Rewards::Grant({{60, 1}});
    Hooks::planesCome({});
    Frames(90);
    ItemCreateManager::Instance()->CreateItemByPosition("60", PlaneAt());
    ASSERT_GT(Hidden(PlaneAt()), 0);
    Frames(150);
    EXPECT_EQ(Hidden(PlaneAt()), 0);
    Vec3 place = PlaneAt();
    Enter();
    EXPECT_LT((PlaneAt() - place).Length(), 0.1f);

    // So does one before a new button.
    Object* sign = Layouts::Create("islecloud", &ItemCreateManager::Instance()->Owner());
    sign->SetPosition(PlaneAt());
    Frames(150);
    auto hides = [](const Object& thing) {
        const Vec3 away = thing.Position() - PlaneAt();
        return std::abs(away.x) < 1.3f && away.y > -1.8f && away.y < 1.5f;
    };
    EXPECT_FALSE(hides(*sign));
    sign->Destroy();

    // And before what one is led to.
    auto* board = ItemCreateManager::Instance();
    // A worker behind the plane doesn't make it move; it does so once ShowJianTou points at him.
    Object* sought = board->CreateItemByPosition(ItemIds::redWorker, PlaneAt());
    Frames(150);
    ASSERT_TRUE(hides(*sought));
    board->ShowJianTou(Grid::At(sought->Position()).Key());
    Frames(60);
    EXPECT_FALSE(hides(*sought));

    // Where a finger has put it, it stays.
    place = ItemCreateManager::Instance()->GetItemByItemId("60")->Position();
    // The finger drags the plane onto the 60 on the land, from which it moved away by itself
    // before.
    Input::Press(0, View::ToScreen(PlaneAt()));
    Frames(2);
    Input::Move(0, View::ToScreen(place));
    Frames(2);
    Input::Release(0);
    Frames(150);
    EXPECT_LT((PlaneAt() - place).Length(), 0.1f);
}

// However much lies there: on the beach further on nobody would look for it.
TEST_F(DeliveryTest, APlaneThatComesToThePictureStaysInIt) {
    // With no free cell there is hardly a bare spot to land on, and still each plane has to stay
    // within the view.
    LeaveRoom(0);
    for (int plane = 0; plane < 3; ++plane) {
        Rewards::Give({{60, 1}}, {});
        Frames(90);
    }
    ASSERT_EQ(Planes().size(), 3u);
    for (size_t i = 0; i < 3; ++i)
        EXPECT_TRUE(MapLockItem::ClearOf(View::ShownNow()).Holds(PlaneAt(i).XY())) << i;
}

TEST_F(DeliveryTest, APlanesArrowCoversNoButton) {
    for (Object* thing : ItemCreateManager::Instance()->GetMergeable())
        thing->Send("DestroyItem");
    auto arrowOfNext = [] {
        Rewards::Give({{60, 1}}, {});
        Frames(90);
        return Planes().at(0)->Owner().Find("jianTou")->Position();
    };
    const Vec3 place = arrowOfNext();
    // Plane and cargo go together, so that at(0) gives the next plane and not the old one.
    Planes().at(0)->Owner().Destroy();
    Deliveries().clear();
    Object* sign = Layouts::Create("islecloud", &ItemCreateManager::Instance()->Owner());
    sign->SetPosition(place);
    sign->Find("lockItem")->SetActive(false);
    auto button = sign->Find("ClearFog");
    button->SetActive(true);
    Frames(2);
    EXPECT_FALSE(button->Box().Holds(button->ToLocal(arrowOfNext())));
}

TEST_F(DeliveryTest, OnePlaneComesAFrameHoweverManyBringThem) {
    for (float x : {-2.f, 0.f, 2.f}) {
        Rewards::Give({{60, 1}}, {x, 0});
        Rewards::Fly({}, {9, 9});  // has nothing to bring, and hurries nobody
    }
    // The first plane is there before a frame has passed, and each frame adds one. The expected x
    // is 2 * planes - 4, thus -2, 0 and 2, in the order in which they were given.
    for (size_t planes = 1; planes <= 3; ++planes, Frames(1)) {
        ASSERT_EQ(Planes().size(), planes);
        EXPECT_LT((PlaneAt(planes - 1) - Vec3(2 * float(planes) - 4, 0)).Length(), 0.1f) << "each sets out where it was won";
    }
    Frames(60);
    EXPECT_EQ(Planes().size(), 3u);
}

TEST_F(DeliveryTest, PlanesKeepOutOfTheWayOfWhatThePlayerIsAbout) {
    Rewards::Grant({{60, 1}});
    Hooks::planesCome({});
    Frames(60);
    auto* board = ItemCreateManager::Instance();
    Object* plane = &Planes().at(0)->Owner();
    Object* pair = board->CreateItemByIdLocal("60", GlobalManager::mainMapCtl().idleList.back()->localPos);
    Object* lonely = board->CreateItemByPosition("1720", {});
    Frames(60);
    auto layer = [](Object* item) { return item->Get<Sprite>()->GetLayer(); };
    // While the magnet is in use the plane is hidden and 60 rises to the layer feiji, but 1720
    // doesn't. Ending it undoes both.
    board->UseMagnetEvent();
    EXPECT_FALSE(plane->Shown());
    EXPECT_EQ(layer(pair), Layer::feiji);
    EXPECT_EQ(layer(lonely), Layer::Default);
    board->EndUseMagnetEvent();
    EXPECT_TRUE(plane->Shown());
    EXPECT_EQ(layer(pair), Layer::Default);

    float size = View::Main()->Size();
    // 1 begins the preview and 0 ends it. Here the plane fades to alpha 0, and the view grows
    // wider. Afterwards layer, alpha and view size must be exactly as before, and the main panel
    // at its full scale.
    board->SeaboardPreView(1, 2);
    Frames(60);
    TakePicture("coast");
    EXPECT_EQ(plane->Alpha(), 0);
    EXPECT_EQ(layer(Scene::Find("100")), Layer::feiji) << "the coast is seen through the castle";
    EXPECT_GT(View::Main()->Size(), size);
    board->SeaboardPreView(0, 2);
    Frames(60);
    EXPECT_EQ(plane->Alpha(), 1);
    EXPECT_EQ(layer(Scene::Find("100")), Layer::Default);
    EXPECT_EQ(View::Main()->Size(), size);
    EXPECT_EQ(Scene::Find("PrefabmainPanel")->LocalScale().x, 1);
}
