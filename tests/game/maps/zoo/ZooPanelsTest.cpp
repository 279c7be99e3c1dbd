/*
 * Goes through the zoo's panels, first lessons, airships, offers and purchases as a player meets
 * them. The tests set up the zoo's data, act by touch, by button or by a direct call, let frames
 * run for what moves, and then check the scene, the data or both. Enter in between starts the zoo
 * again, so what is checked after it must have been stored. The lessons go through Input, because
 * there it matters where a finger lies, for how long, and which other finger is down.
 */
#include "ZooVisit.h"

#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Input.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/RecyclingList.h"
#include "game/core/Hooks.h"
#include "game/land/FeiJIItem.h"
#include "game/life/book/TuJIanItem.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooOffers.h"
#include "game/maps/zoo/ZooRoomItem.h"
#include "game/ui/WaitPrice.h"
#include "tests/game/net/TestStore.h"
#include "tests/game/play/Readable.h"

namespace {
class ZooPanels : public ZooVisit {
protected:
    void SetUp() override {
        ZooVisit::SetUp();
        Settle();
    }
    // The finger takes ten steps of two frames each, 0.6 above the points of the cells. Each step
    // is turned into a screen point only when it is made, so a view that moves meanwhile doesn't
    // lead the finger astray. The long wait at the end is for whatever the drop sets off.
    static void Drag(Cell from, Cell to) {
        Input::Press(0, View::ToScreen(Grid::ToWorld(from) + Vec3(0, 0.6f)));
        Frames(3);
        for (int step = 1; step <= 10; ++step) {
            Vec3 start = Grid::ToWorld(from), way = Grid::ToWorld(to) - start;
            Input::Move(0, View::ToScreen(start + way * (float(step) / 10) + Vec3(0, 0.6f)));
            Frames(2);
        }
        Input::Release(0);
        Frames(120);
    }
    // Runs through all 20 rounds, 800 frames, even while no dialog stands, so a story that begins
    // late or follows another is tapped through as well.
    static void Read() {
        for (int i = 0; i < 20; ++i) {
            for (auto* story : Scene::FindAll<BaseStoryDialog>())
                story->OnClickStep();
            Frames(40);
        }
    }
    static void TapDark() {
        const Rect seen = View::ShownNow();
        // A point 0.2 inside a corner of what is shown, worked out from the view and so right for
        // each shape of the window.
        Input::Press(0, View::ToScreen({seen.x + 0.2f, seen.y + seen.h - 0.2f, 0}));
        Frames(2);
        Input::Release(0);
        Frames(120);
    }
    // Both saves come before Enter, since the role and the open map are stored by separate calls
    // and the restart has to find both as new.
    static void BeginAnew() {
        Forget();
        RoleData::SaveRoleData();
        Map().SaveOpenMapDic();
        Enter();
    }
    // Asks the cargo directly, so it doesn't matter where the ship hovers. In this class the name
    // hides the Tap for items that ZooPaceTest uses.
    static void Tap(FeiJiInfo& plane) { ZooCargo::Instance().TakeOut(plane, {}); }
    // A reference, so that a test can set the gems as well as read them.
    static int& Gems() { return GameData::Instance().playInfo->zuanShi; }
    static auto Shown(const char* name) { return Scene::Find(name); }
};
}

// The lesson about it may have been put away, and nothing else leads on.
TEST_F(ZooPanels, WhoFindsNothingToDoIsTakenToTheChest) {
    // With nothing left to merge, no pair on the board can be what the player is led to.
    for (Object* item : Board().GetMergeable())
        item->Send("DestroyItem");
    const Object* chest = Board().GetItemByItemId("3211");
    ASSERT_TRUE(chest);
    // Far from the chest, so that it comes into sight only if the view is led there.
    View::Main()->Owner().SetPosition({60, 60, 0});
    auto present = Scene::Find("Canvas/ui")->Find("giftBtn");
    present->SetActive(true);
    present->Find("redPoint")->SetActive(true);
    for (const char* leadsTo : {"the present", "the chest"}) {
        SCOPED_TRACE(leadsTo);
        // Compared as text, since two char pointers would compare their addresses.
        const bool isPresent = leadsTo == std::string("the present");
        // Up to 720 frames. The round for the present ends as soon as the arrow shows. The one for
        // the chest runs to its end, which gives the arrow time to go and the view time to arrive.
        for (int i = 0; i < 60 * 12 && !(isPresent && Scene::Find("buttonArrow")); ++i)
            Frames(1);
        EXPECT_EQ(bool(Scene::Find("buttonArrow")), isPresent) << "once a visit";
        EXPECT_EQ(View::ShownNow().Holds(chest->Position().XY()), !isPresent);
    }
}

TEST_F(ZooPanels, NewcomersAreLedFromTheFirstMergeToTheChest) {
    BeginAnew();
    Settle();
    // Each round takes one step of the lesson through a restart, a drag to a wrong place, a finger
    // resting on the screen and a change of the window, before the right drag ends it.
    for (int merge = 0; merge < 2; ++merge) {
        ASSERT_TRUE(Shown("Canvas/guideDlg")) << merge;
        Enter();  // killed while the hand points
        Settle(4);
        Frames(90);
        auto hand = Shown("Canvas/guideDlg/hand");
        EXPECT_TRUE(hand->Active());
        const Cell from = merge == 0 ? Cell{-5, -4} : Cell{-3, -3};
        Drag(from, from + Cell{0, 2});  // where nothing merges
        EXPECT_FALSE(hand->Active());
        Input::Press(7, {60, 60});  // the thumb that holds the phone
        // The hand has to come back although a finger is down, as that finger drags nothing.
        Frames(200);
        EXPECT_TRUE(hand->Active());
        Input::Release(7);
        Window::Resize(merge == 0 ? 280 : 1334, 750);  // a phone is folded, and unfolded again
        Frames(3);
        if (merge == 0)
            Drag({-5, -4}, {-3, -3});
        else
            Drag({-3, -3}, {-2, -3});
        // Counts the finished steps: 1 after the drag to {-3, -3}, 2 after the one to {-2, -3}.
        EXPECT_EQ(Zoo().zooGuide, merge + 1);
    }
    EXPECT_EQ(At({-2, -3}), "4013");
    Enter();  // the story of the chest wasn't told to its end
    Read();
    EXPECT_EQ(Zoo().zooGuide, 3);
    EXPECT_TRUE(Shown("Canvas/guideMask")) << "the chest is pointed out";
    EXPECT_FALSE(Shown("Canvas/guideDlg"));
    constexpr int kPatience = 9 * 60;
    // Waiting alone, here 540 frames, mustn't put the mask away or spoil the tap that comes later.
    Frames(kPatience);
    // A lookup and not a kept pointer, so at the end it can tell that the opened chest has gone.
    auto chest = [] { return ItemCreateFactory::Shown()->GetItemByItemId("3211"); };
    ASSERT_TRUE(chest());
    // This press is held for 30 frames and then lost to a second finger, so letting go of it
    // mustn't open the chest.
    Input::Press(0, View::ToScreen(chest()->Position()));
    Frames(30);
    Input::Press(1, {60, 60});  // the other thumb, which takes the press away
    Frames(2);
    Input::Release(0);
    Frames(120);
    // Ends the second finger without a release, so that no tap comes of it either.
    Input::Cancel(1);
    EXPECT_TRUE(Shown("Canvas/guideMask")) << "the chest is still closed";
    Frames(30);
    Input::Press(0, View::ToScreen(chest()->Position()));
    Frames(2);
    Input::Release(0);
    Frames(120);
    EXPECT_FALSE(Shown("Canvas/guideMask"));
    ASSERT_TRUE(Scene::Find<OpenBoxDlgNew>()) << "whoever takes their time gets there with the same tap";
    Scene::Find<OpenBoxDlgNew>()->ClickOpenEvent();
    Frames(120);
    EXPECT_FALSE(chest());
}

// Before the lesson comes the zoo can be touched for a moment, and one of three rabbits is carried away.
TEST_F(ZooPanels, TheFirstMergesHoldNobodyWhoseRabbitsLieElsewhere) {
    BeginAnew();
    // Takes the last place in idleList. The map is saved right after, so that the rabbit still
    // lies there in the round that begins with a restart.
    Board().GetItemByLoacl({-3, -4})->Get<BaseMoveCtl>()->CarryTo(Cell::Of(Map().idleList.back()->localPos));
    Map().SaveOpenMapDic();
    for (const char* when : {"at once", "after a kill"}) {
        SCOPED_TRACE(when);
        // The first round has moved zooGuide on, so it goes back to 0, and is saved before a
        // restart can read it.
        Zoo().zooGuide = 0;
        RoleData::SaveRoleData();
        if (when == std::string("after a kill"))
            Enter();
        Settle();
        EXPECT_FALSE(Shown("Canvas/guideDlg"));
        EXPECT_GE(Zoo().zooGuide, 2) << "the chest is next";
    }
}

TEST_F(ZooPanels, WhoOnlyTapsTheDarkGetsOutOfTheFirstMerges) {
    for (bool gone : {false, true}) {
        SCOPED_TRACE(gone ? "what they are about has gone" : "all is there");
        BeginAnew();
        Settle();
        ASSERT_TRUE(Shown("Canvas/guideDlg"));
        if (gone)
            Board().GetItemByLoacl({-3, -4})->Send("DestroyItem");
        Frames(240);  // time to read
        // TapDark takes 122 frames, so the second tap comes too early for the next step and
        // changes nothing: 1 stays 1. With a rabbit gone the first tap passes over both merges and
        // gives 2 at once.
        for (int tap = 0; tap < 2; ++tap) {
            TapDark();
            EXPECT_EQ(Zoo().zooGuide, gone ? 2 : 1) << "nobody has read the second step yet";
        }
        Frames(360);
        TapDark();
        EXPECT_FALSE(Shown("Canvas/guideDlg"));
        // Who taps through the lesson still gets its merges, which leave 4013 here. Where a rabbit
        // was missing nothing has merged, and 4012 stays.
        EXPECT_EQ(At({-2, -3}), gone ? "4012" : "4013");
    }
}

TEST_F(ZooPanels, LargeDecorationsGoIntoTheStoreAndEarlyAirshipsWait) {
    Zoo()._level = 2;
    std::string key = ZooCargo::Send({4011, 5280, 5280}, {1, 1});
    auto plane = ZooCargo::Instance().List().front();
    FeiJIItem::CreateFeiJi();
    auto lock = Scene::Find("sceneFeiji/view/lock");
    ASSERT_TRUE(lock);
    // At level 2 nothing comes off the ship. All three items stay on board and a panel opens
    // instead.
    Tap(*plane);
    EXPECT_EQ(plane->itemList.size(), 3u) << "its landing place isn't swept";
    EXPECT_TRUE(Shown("ZooInformationPanel"));
    // Gives as much experience as the level asks for, which lifts 2 to 3 and takes the lock away.
    Zoo().SetExperience(Zoo().CountLevelExperience());
    EXPECT_EQ(Zoo()._level, 3);
    EXPECT_FALSE(lock->Active());
    int before = Zoo()._decorateList.Get(5280);
    Tap(*plane);
    Tap(*plane);
    // Both 5280 have left the ship although 4011 comes before them in the list.
    EXPECT_EQ(plane->itemList, std::vector<std::string>{"4011"});
    Enter();
    // Store and ship have to agree after the restart too: two more in the one, only 4011 in the
    // other, so nothing is doubled or lost.
    EXPECT_EQ(Zoo()._decorateList.Get(5280), before + 2);
    EXPECT_EQ(Zoo()._airList.begin()->second, std::vector{4011});
}

TEST_F(ZooPanels, WhatWasEarnedElsewhereFliesIntoTheViewAsSoonAsItMayLand) {
    // Waits 90 frames first, so that a ship on its way has time to arrive.
    auto isSeen = [] {
        Frames(90);
        return View::ShownNow().Holds(Scene::Find("sceneFeiji")->Position().XY());
    };
    auto isSeenFromAfar = [=] {  // from where none waits by chance
        View::Main()->Owner().SetPosition({-8, 0});
        return isSeen();
    };
    Zoo()._level = 2;
    Hooks::toZoo("4011", 1);
    Enter();
    EXPECT_FALSE(isSeenFromAfar());
    // One more restart at level 2 mustn't bring it nearer either.
    Enter();
    EXPECT_FALSE(isSeenFromAfar());
    Zoo().SetExperience(Zoo().CountLevelExperience());
    EXPECT_TRUE(isSeen());
    Settle();  // no other level comes while this one is being told
    // The old ship goes first, so that the lookup by name finds the new one.
    ZooCargo::Instance().Remove(ZooCargo::Instance().List().front());
    Hooks::toZoo("4011", 1);
    Enter();
    EXPECT_TRUE(isSeen()) << "at once from then on";
    Zoo()._level = 2;
    // The place is set in the stored record and on the object in the scene, so that both tell of a
    // ship that was pushed away.
    ZooCargo::Instance().List().front()->pos = "-30,0,0";
    ZooCargo::Instance().Save();
    Scene::Find("sceneFeiji")->SetPosition({-30, 0});
    Zoo().SetExperience(Zoo().CountLevelExperience());
    EXPECT_FALSE(isSeen()) << "who has pushed it away doesn't want it there";
}

TEST_F(ZooPanels, EachAirshipKeepsItsCaptainWhereverItIsPushed) {
    constexpr int kLong = 5000;
    ZooCargo& cargo = ZooCargo::Instance();
    Hooks::toZoo("4011", 1);
    Enter();
    ZooCargo::Send({3240}, {1, 1}, true);
    EXPECT_EQ(cargo.PilotOf(*cargo.List().at(0)), "figure/zoo_sefa");
    EXPECT_EQ(cargo.PilotOf(*cargo.List().at(1)), "figure/zoo_pim");
    // Time goes by before the push, so a wait that began anew with it would fall short of kLong
    // below.
    Clock::Shift(kLong);
    cargo.List().at(0)->pos = "2,2,0";
    cargo.Save();
    Enter();
    // Tells the ships apart by what is on board and not by their index, so their order after the
    // restart doesn't matter.
    for (const auto& plane : cargo.List()) {
        EXPECT_GE(cargo.WaitsFor(*plane), kLong);
        EXPECT_EQ(cargo.PilotOf(*plane), plane->itemList.front() == "4011" ? "figure/zoo_sefa" : "figure/zoo_pim");
    }
}

TEST_F(ZooPanels, TheHandbookPaysEachMeetingOnce) {
    // Begins at 1, with the gift still to be had; once it is taken the entry has to stand at 2.
    Zoo().SetHandbookInfo("4021", 1, {});
    int before = GameData::Instance().playInfo->gold;
    for (int visit = 0; visit < 2; ++visit) {
        DialogManager::Call("ZooHandbookPanel");
        Frames(60);
        // Clicks only where a gift is shown, as a player would, so the second visit pays only if a
        // gift is offered again.
        for (auto* entry : Shown("ZooHandbookPanel")->AllDown<TuJIanItem>())
            if (entry->Owner().Find("gift")->Shown())
                entry->ClickItem();
        Settle(1);
        Enter();
    }
    EXPECT_EQ(Zoo().GetHandbookInfo("4021"), 2);
    int more = GameData::Instance().playInfo->gold - before;
    EXPECT_GT(more, 0);
    // Opening the book once more, without a click, mustn't change the coins.
    DialogManager::Call("ZooHandbookPanel");
    Frames(60);
    EXPECT_EQ(GameData::Instance().playInfo->gold - before, more);
}

TEST_F(ZooPanels, WhoDoesntWantToWaitPaysForThePresent) {
    Put("4015", {-3, -5});
    Settle();
    auto house = [] { return Board().GetItemByItemId("4901")->Get<ZooRoomItem>(); };
    // Collecting starts the waiting time, without which there would be nothing to pay for.
    house()->Collect();
    GameData::Instance().isOpenGoldAct = 0;  // some days it costs coins
    Gems() = 1000;
    GameData::Instance().playInfo.Save();
    house()->ClickPrefaItem();
    Frames(60);
    ASSERT_TRUE(Shown("ZooQiDiPanel"));
    TakePicture("zoohouse");
    EXPECT_EQ(Shown("ZooQiDiPanel/view/present/num")->Get<Label>()->GetText(), "x1");
    auto pay = [](const char* button) {
        // Two clicks with no frame between them, as from a hasty thumb. The price must still be
        // taken only once.
        for (int tap = 0; tap < 2; ++tap)
            Shown(button)->Get<Button>()->Click();
        Frames(60);
    };
    pay("ZooQiDiPanel/view/buyBtn");
    EXPECT_EQ(Gems(), 1000) << "it is asked once more";
    TakePicture("zoohouse-asks");
    EXPECT_EQ(Shown("CdDialog/view/stars/row/num")->Get<Label>()->GetText(), "+1") << "what so many gems buy";
    Shown("CdDialog")->Get<BaseDialog>()->CloseAction();
    Frames(60);
    pay("ZooQiDiPanel/view/buyBtn");
    // Worked out before paying, since afterwards the house is ready and no waiting time is left to
    // price.
    const int price = WaitPrice::Of(house()->Room()->GetLeftTime());
    pay("CdDialog/view/ways/payBtn");
    EXPECT_EQ(Gems(), 1000 - price);
    EXPECT_FALSE(Shown("ZooQiDiPanel") || Shown("CdDialog"));
    int left = Gems();
    Enter();
    EXPECT_EQ(Gems(), left);
    EXPECT_EQ(house()->Room()->state, ZooRoomInfo::Ready);
}

TEST_F(ZooPanels, OffersComeWithTheirLevelsAndWaitForAnAnswer) {
    // _level is set one below the level that is meant, so 6 is tried with 5. _noviceTime is
    // cleared first, so a value other than 0 afterwards comes from this call.
    auto offered = [](int level) {
        Zoo()._level = level - 1;
        Zoo()._noviceTime = 0;
        ZooOffers::LevelReached();
        return Zoo()._noviceTime != 0;
    };
    for (int level : {3, 7, 8})
        EXPECT_FALSE(offered(level)) << level;
    for (int level : {6, 9, 12})
        EXPECT_TRUE(offered(level)) << level;
    Zoo().isBuyNovice = 1;
    // 15 would be next after 6, 9 and 12, so it is isBuyNovice that holds the offer back.
    EXPECT_FALSE(offered(15));

    int declined = 0;
    // Declared after the number its callback writes to, and therefore destroyed before it.
    Living listener;
    ZooOffers::declined.Add(99, &listener, [&](int animal, Vec3) { declined = animal; });
    DialogManager::Call("ZooSellAnimalPanel", std::pair(4416, Vec3()));
    Frames(40);
    auto close = [] { Shown("ZooSellAnimalPanel")->Send("ClickClose"); };
    // The first ClickClose leads to another question. Only CloseAction, further down, ends the
    // matter, and by then the refusal has been told with the number of the animal.
    close();
    Frames(60);
    ASSERT_TRUE(Shown("ZooSellAnimalPanel")) << "it asks once more";
    Shown("ZooSellAnimalPanel")->Get<BaseDialog>()->CloseAction();
    Frames(60);
    EXPECT_EQ(declined, 4416);
    Enter();
    EXPECT_TRUE(Zoo().GetIsInSellCd(4416));
    // For an animal already refused one ClickClose is enough, and the list must not get a second
    // entry for it.
    DialogManager::Call("ZooSellAnimalPanel", std::pair(4416, Vec3()));
    Frames(40);
    close();
    Frames(60);
    EXPECT_FALSE(Shown("ZooSellAnimalPanel"));
    EXPECT_EQ(Zoo().sellCdList.size(), 1u);
}

TEST_F(ZooPanels, BoughtAnimalsMakeTheirHouseBetter) {
    TestStore store;
    // The house is there before the purchase. It starts at level 1, and what is bought adds 3,
    // which makes 4.
    Zoo().AddZooRoomInfo(*GameModelManager::Instance().GetZooRoomConfig("4416"));
    DialogManager::Call("ZooSellAnimalPanel", std::pair(4416, Vec3()));
    Frames(60);
    Shown("ZooSellAnimalPanel/view/buyBtn")->Get<Button>()->Click();
    // The click only asks for the purchase; the animals come when the store reports the payment.
    store.Pay("animals", "p", "9.99");
    Frames(60);
    EXPECT_EQ(Zoo().GetZooRoomInfo("4931")->level, 1 + 3);
}

TEST_F(ZooPanels, ABoughtIslandIsOpenWithAllItsCrates) {
    TestStore store;
    Zoo()._level = 4;
    auto crates = [] { return Standing("3180").size() + Standing("3190").size(); };
    size_t before = crates();
    ASSERT_TRUE(Shown("dao2"));
    DialogManager::Call("OpenZooBuyLand", 100);
    Frames(60);
    Shown("ZooBuyLandPanel/view/buyBtn")->Get<Button>()->Click();
    EXPECT_FALSE(Zoo().MapTypeIsOpen(100)) << "nothing is paid yet";
    store.Pay("isle", "p", "9.99");
    Frames(120);
    // The second round follows a restart: the island must still be open, and its four crates
    // mustn't be laid out once more.
    for (int visit = 0; visit < 2; ++visit) {
        EXPECT_TRUE(Zoo().MapTypeIsOpen(100));
        EXPECT_FALSE(Shown("dao2")) << "the captain has gone";
        EXPECT_TRUE(Shown("dao1"));
        EXPECT_EQ(crates(), before + 4);
        Enter();
    }
    // Bought on another phone
    std::erase(Zoo().zooUnlockTypeList, 100);
    Enter();
    EXPECT_TRUE(Zoo().MapTypeIsOpen(100));
}

TEST_F(ZooPanels, CanBeReadInEveryLanguageOnEveryScreen) {
    // What opens a panel isn't always named like it, so both names are kept: OpenZooBoxListPanel
    // shows ZooBoxListPanel for 3190 but ZooItemInfoPanel for 4813.
    struct Panel { const char* opener; Value data; const char* name; };
    Zoo()._level = 9;
    const Panel panels[] = {{"ZooHabitatPanel", 13, "ZooHabitatPanel"}, {"ZooHandbookPanel", {}, "ZooHandbookPanel"},
                            {"ZooMysticlePanel", {}, "ZooMysticlePanel"},
                            {"OpenZooBoxListPanel", "3190", "ZooBoxListPanel"}, {"OpenZooBoxListPanel", "4813", "ZooItemInfoPanel"},
                            {"OpenZooColorBoxDesc", "3243", "ZooColorBoxDesc"}, {"OpenZooHourReward", {}, "ZooHourRewardPanel"},
                            {"OpenZooBuyLand", 101, "ZooBuyLandPanel"}, {"ZooSellAnimalPanel", std::pair(4817, Vec3()), "ZooSellAnimalPanel"},
                            {"ZooShopPanel", {}, "ZooShopPanel"}};
    for (int width : {1000, 1334, 1624}) {
        Window::Resize(width, 750);
        Frames(2);
        // Three widths, ten languages and ten panels make 300 pictures, each under a name of its
        // own.
        for (const char* language : {"en", "cn", "dy", "ry", "ft", "fy", "hy", "yy", "pty", "xby"}) {
            Speak(language);
            for (const Panel& panel : panels) {
                SCOPED_TRACE(std::string(language) + " " + panel.name + " " + ToText(width));
                DialogManager::Call(panel.opener, panel.data);
                Frames(60);
                ASSERT_TRUE(Shown(panel.name));
                LooksRight(*Shown(panel.name));
                TakePicture(panel.name + std::string(language) + ToText(width));
                // Destroyed directly, since the offer would ask again if it were closed. After two
                // frames the next lookup can't find the old panel.
                Shown(panel.name)->Destroy();
                Frames(2);
            }
        }
    }
    // Language and width are put back, so that what runs next doesn't begin with the last ones
    // tried here.
    Speak("en");
    Window::Resize(1334, 750);
}
