/*
 * Takes the coast event through whole runs: which coast begins and when, how the airship fills and
 * drops heaps, where the player is led, and what stays once parts are built. Begin() announces the
 * event and SendUp() delivers the part wanted at the moment, while AddPoints() is the short way to
 * the same progress. The saved state lives in a singleton, so it is cleared around each test. Its
 * Run() is the coast under way, while acquired coasts and the turns taken outlast it. Tests that
 * change the state by hand save it and call Enter() to see the land built from it.
 */
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/world/Grid.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/core/BuildModel.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/events/coast/SeaboardItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapLockItem.h"
#include "game/life/book/TuJIanItem.h"
#include "game/ui/DialogManager.h"
#include "game/ui/RewardTrack.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/play/Readable.h"

namespace {

class SeaboardTest : public EventTest {
protected:
    // The base class sets the game up first, then the coasts are emptied. TearDown() goes the
    // other way round, so the state is cleared while the game is still there.
    void SetUp() override {
        EventTest::SetUp();
        Coast().state.Clear();
    }
    void TearDown() override {
        Coast().state.Clear();
        EventTest::TearDown();
    }
    static SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }
    static SeaboardInfo& Run() { return Coast().Run(); }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    // `ago` moves the start into the past, in the clock's seconds, so a test can stand close to
    // the end of an event without shifting the clock.
    static void Begin(int entry, int64_t ago = 0, const char* days = "7") {
        Announce(entry, ago, days);
        Quiet();
    }
    // The finished thing that is wanted now goes up to the airship.
    static void SendUp() {
        auto part = Coast().GetCurActivityPart();
        ASSERT_NE(part, nullptr);
        Object* thing = Board().CreateItemByPosition(ToText(part->needitemid), {});
        ASSERT_NE(thing, nullptr);
        Play(0.5f);
        thing->Send("ClickPrefaItem");
    }
    // Puts a coast into the player's possession without a run. `type` is the stretch of shore it
    // stands on, and `sights` counts what was built beyond the shore itself, up to 4.
    static void Own(int coast, int type, int sights) { Coast().state->AcquiredsSeaboard(coast, type, sights); }
};
}

TEST_F(SeaboardTest, CoastsComeInTheirOrder) {
    player().playerLevel = 9;
    Begin(SeaboardEvent::kOnce);
    EXPECT_FALSE(Coast().HasRun()) << "from level 10 on";
    player().playerLevel = 10;
    // Exactly seven days after the start is too late, while a minute earlier, further down, still
    // begins a run with about 60 seconds left.
    Begin(SeaboardEvent::kOnce, 7 * Clock::kDay);
    EXPECT_FALSE(Coast().HasRun()) << "it could begin for a week";
    // Two days are well within that week, but this event lasts for one day.
    Begin(SeaboardEvent::kOnce, 2 * Clock::kDay, "1");
    EXPECT_FALSE(Coast().HasRun()) << "and not after its own end";
    Begin(SeaboardEvent::kOnce, 7 * Clock::kDay - 60);
    ASSERT_TRUE(Coast().IsOpen());
    EXPECT_EQ(Run().seaboardid, 2001);
    EXPECT_NEAR(double(Coast().LeftTime()), 60, 10);

    Coast().state.Clear();
    Own(2001, 1, 0);
    Announce(SeaboardEvent::kOnce, 0, "7");
    Announce(SeaboardEvent::kInTurn, 0, "7");
    EXPECT_FALSE(Coast().HasRun()) << "the first one is the player's already, and the others wait for its end";
    // With the first event no longer announced, the coasts that come in turn may begin.
    CommondInfo::activityDic.Clear();
    auto turn = [](int id, int times, bool stands) { return std::make_shared<SeaboardOpenInfo>(SeaboardOpenInfo{id, times, stands}); };
    // 1002 stands already and is passed over. Of the rest, 1001 has had two turns and the others
    // one each, so 1003 comes next as the first with the fewest, and its count goes from 1 to 2.
    Coast().state->seaboardOpenInfos = {turn(1001, 2, false), turn(1002, 1, true), turn(1003, 1, false), turn(1004, 1, false)};
    Begin(SeaboardEvent::kInTurn);
    EXPECT_EQ(Run().seaboardid, 1003);
    EXPECT_EQ(Coast().state->seaboardOpenInfos[2]->opennums, 2);

    // The run is emptied, because otherwise 1003 would simply go on.
    Run() = {};
    for (const auto& coast : Coast().state->seaboardOpenInfos)
        coast->iscomplete = true;
    Begin(SeaboardEvent::kInTurn);
    EXPECT_FALSE(Coast().HasRun()) << "all of them stand";
}

TEST_F(SeaboardTest, TheAirshipDropsAHeapWhenItIsFullAndTheLastOneIsCleared) {
    Begin(SeaboardEvent::kOnce);
    Play(1);
    ASSERT_NE(Board().GetItemByItemId("11301"), nullptr) << "the first one lies there";
    Hooks::tiLiSpent(MapKind::Island, Coast().NeededTiLi());
    EXPECT_FALSE(Coast().MayDrop()) << "until it is cleared";
    // Stamina beyond the full load is still counted in usetili, but the three labels stop at the
    // full number.
    Hooks::tiLiSpent(MapKind::Island, 7);
    DialogManager::Call("OpenSeaboardDlg");
    Play(1);
    const std::string full = ToText(Coast().NeededTiLi()) + "/" + ToText(Coast().NeededTiLi());
    for (const char* shown : {"SeaboardDlg/view/state/points/num", "seaboardbtn/bar/text", "seaboardfeiting/load/bar/text"})
        EXPECT_EQ(Scene::Find(shown)->Get<Label>()->GetText(), full) << shown;
    EXPECT_FALSE(Scene::Find("SeaboardDlg")->Find("view/task")->Active()) << "it asks for no more";
    TakePicture("full");
    Close("SeaboardDlg");
    // Takes the 7 away again, so that the load is exactly full for the next checks.
    Run().usetili -= 7;
    Board().RemoveItemById("11301");
    Hooks::tiLiSpent(MapKind::Other, 5);
    EXPECT_EQ(Run().usetili, Coast().NeededTiLi()) << "the zoo's doesn't count";
    // The ground is clear now, so the one missing point is the sole reason for not dropping.
    --Run().usetili;
    EXPECT_FALSE(Coast().MayDrop());
    Hooks::tiLiSpent(MapKind::Main, 6);
    ASSERT_TRUE(Coast().DropMine());
    // One below full plus 6 makes 5 more than needed. The drop costs one full load and keeps those
    // 5.
    EXPECT_EQ(Run().usetili, 5);
    EXPECT_EQ(Run().minelevel, 1);
    DialogManager::Call("OpenSeaboardDlg");
    Play(1);
    TakePicture("load");
    EXPECT_EQ(Scene::Find("SeaboardDlg/view/state/points/num")->Get<Label>()->GetText(), "5/" + ToText(Coast().NeededTiLi()));
    Close("SeaboardDlg");
    Board().RemoveItemById("11301");
    // While this flag is unset the next drop is the free one, so it works with a load of just 5
    // and leaves it untouched.
    Run().firstopenpass = false;  // there was no room for the first one
    ASSERT_TRUE(Coast().DropMine());
    EXPECT_EQ(Run().usetili, 5) << "which costs nothing";
    EXPECT_NE(Board().GetItemByItemId("11301"), nullptr);
}

// Whoever was shown how in an earlier run, or left before the tap
TEST_F(SeaboardTest, AFullAirshipDropsItsFirstHeapAlsoForWhoeverDoesNotTap) {
    Begin(SeaboardEvent::kOnce);
    Play(1);
    Store::SetInt("coastLoad2001", 2);
    Board().RemoveItemById("11301");
    Hooks::tiLiSpent(MapKind::Main, Coast().NeededTiLi());
    // Neither a tap nor DropMine() happens here, so the passing of time alone has to bring the
    // heap.
    Play(5);
    EXPECT_NE(Board().GetItemByItemType(SeaboardEvent::kHeaps), nullptr);
    EXPECT_EQ(Run().minelevel, 1);
}

TEST_F(SeaboardTest, AHeapUnderTheAirshipIsLaidBareByATap) {
    Begin(SeaboardEvent::kOnce);
    Store::SetInt("coastSteps2001", 3);
    Play(1);
    Object* heap = Board().GetItemByItemType(SeaboardEvent::kHeaps);
    auto airship = Scene::Find("seaboardfeiting");
    ASSERT_TRUE(heap && airship);
    const Vec3 place = heap->Position();
    // First the airship hangs right over the heap, then 1.3 higher. The tap goes to 0.3 above the
    // heap's position both times.
    for (float higher : {0.f, 1.3f}) {
        airship->SetPosition(place + Vec3(0, higher));
        Tap(place + Vec3(0, 0.3f));
        Play(2);
        TakePicture("bare");
        // The first tap goes to the airship alone: it moves away, and the heap underneath doesn't
        // react yet.
        EXPECT_FALSE(heap->Find("CaiJiTips"));
        EXPECT_GT(airship->Position().y, place.y + 2) << "also when it hid only half of it";
        // The new position is also written to the run, in the text form of the grid, so it isn't
        // lost with the scene.
        EXPECT_EQ(Grid::Write(airship->Position()), Run().feitingpos) << "it stays there";
    }
    Tap(place);
    Play(0.5f);
    EXPECT_TRUE(heap->Find("CaiJiTips")) << "it can be worked off";
    Object* tree = EventItems::Work();
    airship->SetPosition(tree->Position());
    // No tap is needed here. Pointing at something is enough to send the airship away from it.
    EventItems::PointOut(tree);
    Play(1);
    EXPECT_GT(airship->Position().y, tree->Position().y + 2) << "so is whatever an arrow points at";
}

TEST_F(SeaboardTest, ItLeadsToWhatTheShoreWaitsForBeforeAnyRubble) {
    Begin(SeaboardEvent::kOnce);
    Play(1);
    Object* heap = Board().GetItemByItemType(SeaboardEvent::kHeaps);
    ASSERT_TRUE(heap);
    // The arrow is looked for after one second. The other five let it pass, so that the next
    // question doesn't see an old one.
    auto leadsTo = [](Object* thing) {
        Coast().FindMine();
        Play(1);
        const bool isShown = bool(thing->Find("jianTou"));
        Play(5);
        return isShown;
    };
    leadsTo(heap);  // it comes down from the sky
    EXPECT_TRUE(leadsTo(heap));
    Object* thing = Board().CreateItemByPosition(ToText(Coast().GetCurActivityPart()->needitemid), {});
    // The part lies on its own building site now, and the site's state decides: while a worker is
    // on it the heap is shown, and as soon as it waits for one the part itself is.
    const auto site = BuildModel::Instance().CreateBuildInfo(*thing->Get<BaseItem>()->Info(), thing->Get<BaseItem>()->Tile()->localPos);
    site->state = BuildInfo::Running;
    EXPECT_TRUE(leadsTo(heap)) << "a worker is still at it";
    site->state = BuildInfo::Waiting;
    EXPECT_TRUE(leadsTo(thing)) << "it needs one";
    // Without a site the part is finished, and it comes before the heap because it can go up to
    // the airship.
    BuildModel::Instance().RemoveBuildInfo(site);
    EXPECT_TRUE(leadsTo(thing));
}

TEST_F(SeaboardTest, OnAFullLandWhatMakesRoomComesBeforeTheHeap) {
    constexpr const char *kPiece = "11321", *kOther = "100", *kRubble = "2110";
    Begin(SeaboardEvent::kOnce);
    Play(1);
    const auto find = [] { Coast().FindMine(); };
    LeadsTo(find);  // the heap comes down from the sky
    const std::string heap = LeadsTo(find);
    EXPECT_EQ(ItemRows::GetItemInfoById(heap)->itemType, SeaboardEvent::kHeaps);
    // Three of each, so both kinds could be merged. With free cells left that doesn't matter yet.
    for (const char* thing : {kPiece, kOther})
        for (int i = 0; i < 3; ++i)
            Board().CreateItemByPosition(thing, {});
    EXPECT_EQ(LeadsTo(find), heap) << "there is still room";
    while (Board().CreateItemByPosition(kRubble, {}))
        ;
    // Both groups of three would make room, but the event's own pieces are preferred.
    EXPECT_EQ(LeadsTo(find), kPiece);
    // Two pieces are left, too few for a merge, and rubble takes the freed cell so that the land
    // is full again.
    Board().GetItemByItemId(kPiece)->Send("DestroyItem");
    Board().CreateItemByPosition(kRubble, {});
    // Which group is shown is left open, since the rubble lies there in numbers too.
    EXPECT_NE(LeadsTo(find), heap) << "any merge makes room";
}

TEST_F(SeaboardTest, WhileAllWorkersAreBusyWhoAsksSeesWhoIsDoneFirst) {
    constexpr const char* kSite = "859";
    Begin(SeaboardEvent::kOnce);
    Play(1);
    const auto find = [] { Coast().FindMine(); };
    const std::string site = Board().CreateItemByPosition(kSite, {})->Get<BaseItem>()->Tile()->localPos;
    // Each worker gets the same site and state 1, so nobody is free and there is one possible
    // answer.
    for (const auto& worker : player().workers)
        std::tie(worker->state, worker->position) = std::pair(1, site);
    EXPECT_EQ(LeadsTo(find), kSite);
    // Tapping the airship must give the same answer as asking through FindMine().
    EXPECT_EQ(LeadsTo([] { Tap(Scene::Find("seaboardfeiting")->Position()); }), kSite);
}

TEST_F(SeaboardTest, NobodyIsAskedForStaminaWhileItsPiecesLieThere) {
    Begin(SeaboardEvent::kOnce);
    Store::SetInt("coastSteps2001", 3);
    Play(1);
    // A heap would be work that costs stamina and would hide what the pieces do to the answers.
    Board().RemoveAllItemById("11301");
    const auto asksForStamina = [] {
        Coast().Open();
        Play(1);
        const bool asks = Scene::Find("SeaboardDlg")->Find("view/task")->Active();
        Close("SeaboardDlg");
        return asks;
    };
    const auto find = [] { Coast().FindMine(); };
    const auto put = [](const char* id) { return Board().CreateItemByPosition(id, {})->Get<BaseItem>(); };
    put("11321");
    put("11321");
    // Two pieces can't be merged, so the arrow goes to no item at all. A tap on the airship then
    // leads on to what EventItems::Work() picks, and the dialog asks for stamina.
    EXPECT_EQ(LeadsTo(find), "") << "to the airship";
    const std::string work = LeadsTo([] { Tap(Scene::Find("seaboardfeiting")->Position()); });
    EXPECT_EQ(EventItems::Work()->Get<BaseItem>()->Info()->itemId, work) << "and from there to a tree";
    EXPECT_TRUE(asksForStamina());
    put("11321");
    // The third piece makes a merge possible, so nobody needs to spend stamina first.
    EXPECT_EQ(LeadsTo(find), "11321");
    EXPECT_FALSE(asksForStamina());
    Board().RemoveAllItemById("11321");
    BaseItem* piece = put("11323");
    const auto site = BuildModel::Instance().CreateBuildInfo(*piece->Info(), piece->Tile()->localPos);
    // With no heap on the land, a piece on a building site is what to wait for or to help along,
    // whether or not a worker is there.
    for (int state : {BuildInfo::Running, BuildInfo::Waiting}) {
        site->state = state;
        EXPECT_EQ(LeadsTo(find), "11323") << state;
        EXPECT_FALSE(asksForStamina());
    }
    BuildModel::Instance().RemoveBuildInfo(site);
    EXPECT_EQ(LeadsTo(find), "") << "one alone doesn't help";
}

TEST_F(SeaboardTest, WhatIsBuiltStaysForGood) {
    Begin(SeaboardEvent::kOnce);
    TakePicture("before");
    // A piece from the first stretch of parts, left lying on purpose. Its cell is noted, since the
    // item there is replaced later.
    Object* left = Board().CreateItemByPosition("11322", {});
    const std::string cell = left->Get<BaseItem>()->Tile()->localPos;
    Ledger before = Owned();
    for (int part = 0; part < 4; ++part) {
        // Checked before each of the four parts: the coast isn't the player's until the fourth one
        // has gone up.
        EXPECT_EQ(Coast().state->GetAcquiredSeaboard(2001), nullptr);
        SendUp();
        // The points rise with the tap. The seven seconds of flight come afterwards, so leaving in
        // between can't cost a part.
        EXPECT_EQ(Coast().Points(), part + 1) << "at once, whatever flies";
        Play(7);
        Quiet();
    }
    ASSERT_NE(Coast().state->GetAcquiredSeaboard(2001), nullptr);
    EXPECT_EQ(Coast().CoastOn(1), 2001);
    EXPECT_EQ(Run().line, 1);
    // What is left moves on to the item of the same rank for the second half: 11322 becomes 11332,
    // and below 11321 becomes 11331.
    EXPECT_EQ(Board().GetItemByLocal(cell)->Get<BaseItem>()->Info()->itemId, "11332") << "what is left is of use for the next part";
    EXPECT_NE(Board().GetItemByItemId("11302"), nullptr) << "and so is the heap";
    std::vector<std::string> late{"11321"};
    Board().CreateItemByList(late, "0,0,0", {});
    EXPECT_NE(Board().GetItemByItemId("11331"), nullptr) << "also what comes later";
    EXPECT_EQ(Board().GetItemByItemId("11321"), nullptr);

    Enter();
    Quiet();
    // The run goes on after a restart with part 5 of 8, so the second half also shows that the
    // first was kept.
    PopupQueue::GreetAgain();
    for (int part = 4; part < 8; ++part) {
        SendUp();
        Play(7);
        // Quiet() is left out after the last part, so that the dialog can be found as the flight
        // has left it.
        if (part < 7)
            Quiet();
    }
    ASSERT_NE(Scene::Find("SeaboardDlg"), nullptr) << "its gifts wait";
    TakePicture("complete");
    Close("SeaboardDlg");
    Quiet();
    EXPECT_TRUE(Run().allcomplete);
    EXPECT_FALSE(Coast().HasRun());
    EXPECT_EQ(Coast().state->GetAcquiredSeaboard(2001)->decorationnum, 4);
    // Four parts for the shore and four sights make 8.
    EXPECT_EQ(Coast().Built(2001), 8);
    EXPECT_EQ(Board().GetItemByItemType(SeaboardEvent::kHeaps), nullptr);
    EXPECT_EQ(Board().GetItemByItemType("238"), nullptr) << "nothing without a use stays on the map";
    EXPECT_EQ(Owned()["1720"] - before["1720"], 8) << "one chest for each part, once";
    // The event is still announced at this point, so it could begin again if the finished run
    // weren't remembered.
    TimedEvent::EachSecond();
    EXPECT_FALSE(Coast().HasRun()) << "the same week doesn't begin again";
}

TEST_F(SeaboardTest, TheSeaTakesBackRuinsButNoShore) {
    Begin(SeaboardEvent::kOnce);
    EXPECT_EQ(Coast().CoastOn(1), 2001) << "ruins that are being rebuilt";
    // Three parts are one short of a shore, so this coast is lost when the week is over.
    Coast().AddPoints(3);
    Ledger before = Owned();
    Clock::Shift(8 * Clock::kDay);
    TimedEvent::EachSecond();
    Play(2);
    Quiet();
    EXPECT_FALSE(Coast().HasRun());
    EXPECT_EQ(Coast().CoastOn(1), 0);
    // The coast is gone, but each of the three parts still pays its chest.
    EXPECT_EQ(Owned()["1720"] - before["1720"], 3) << "what was earned is paid";

    CommondInfo::activityDic.Clear();
    Begin(SeaboardEvent::kInTurn);
    ASSERT_EQ(Run().seaboardid, 1001);
    // Five parts are the four of the shore and one sight. The shore stands, so it outlasts the end
    // together with that sight, and the coast counts as complete for the turns.
    Coast().AddPoints(5);
    Clock::Shift(8 * Clock::kDay);
    Play(2);
    Quiet();
    EXPECT_FALSE(Coast().HasRun());
    EXPECT_EQ(Coast().CoastOn(2), 1001);
    EXPECT_EQ(Coast().Built(1001), 5);
    EXPECT_TRUE(std::ranges::find(Coast().state->seaboardOpenInfos, 1001, &SeaboardOpenInfo::id)->get()->iscomplete) << "it takes no turn again";
}

TEST_F(SeaboardTest, PlayersChooseWhatAStretchShows) {
    // Both coasts lie on the same stretch, where one of them can be seen at a time.
    Own(1004, 1, 4);
    Own(2001, 1, 2);
    Coast().Choose(1, 1004);
    Enter();
    Quiet();
    ASSERT_NE(Scene::Find("seaboard_1_1004"), nullptr);
    auto shore = Scene::Find("seaboard_1_1004");
    auto oak = Scene::Find("oak");
    ASSERT_TRUE(oak && Scene::Find<MapLockItem>());
    Object* sign = &Scene::Find<MapLockItem>()->Owner();
    // Noted before the choice opens, because the tree is lifted out of its layer while the shore
    // is shown and must be put back exactly.
    const int order = oak->Get<Sprite>()->Order();
    shore->Send("ClickChangeUIBtn");
    Play(1);
    TakePicture("choice");
    EXPECT_EQ(oak->Get<Sprite>()->GetLayer(), Layer::feiji) << "it stands beside the shore";
    EXPECT_EQ(Scene::Find("lighthouse")->Get<Sprite>()->GetLayer(), Layer::Default) << "and this one far away";
    EXPECT_FALSE(sign->Active());
    TapOn("SeaboardDecorationDlg/view/list/content/2001");
    // The choice counts with the tap on the row, before the dialog is closed.
    EXPECT_EQ(Coast().CoastOn(1), 2001);
    Play(1);
    TapOn("SeaboardDecorationDlg/view/close");
    Play(1);
    // Closing must undo all that the view has changed: taps, the tree's layer and order, the sign
    // and the size of the main panel.
    EXPECT_NE(Scene::Find("seaboard_1_2001"), nullptr);
    EXPECT_FALSE(CommondInfo::forbidclick);
    EXPECT_EQ(oak->Get<Sprite>()->GetLayer(), Layer::Default);
    EXPECT_EQ(oak->Get<Sprite>()->Order(), order);
    EXPECT_TRUE(sign->Active());
    EXPECT_EQ(Scene::Find("PrefabmainPanel")->LocalScale().x, 1);
}

TEST_F(SeaboardTest, AFinishedShoreCanHideTheRuinsOfAnother) {
    Own(2001, 1, 4);
    Begin(SeaboardEvent::kInTurn);
    // Begin() would take the coast whose turn it is. 1004 is set instead, because it shares its
    // stretch with the finished 2001, and it is saved so that Enter() builds the land with it.
    Run().seaboardid = 1004;
    Coast().state.Save();
    Enter();
    Quiet();
    auto choose = [](const char* row) {
        TapOn(std::string("SeaboardDecorationDlg/view/list/content/") + row);
        Play(1);
    };
    auto ruins = Scene::Find("seaboard_1_1004");
    ASSERT_TRUE(ruins);
    ruins->Get<SeaboardItem>()->OnClick({});
    Play(0.5f);
    ASSERT_TRUE(Scene::Find("seaboarditemui"));
    ruins->Send("ClickChangeUIBtn");
    Play(1);
    choose("2001");
    EXPECT_TRUE(Scene::Find("seaboard_1_2001"));
    // Row 0 stands for no finished shore. During a rebuild that shows the ruins.
    choose("0");
    EXPECT_TRUE(Scene::Find("seaboard_1_1004")) << "what is being rebuilt, not the open sea";
    TapOn("SeaboardDecorationDlg/view/close");
    Play(1);

    Coast().AddPoints(4);  // the shore stands, its sights are still to come
    Scene::Find("seaboard_1_1004")->Get<SeaboardItem>()->OnClick({});
    Play(0.5f);
    // After four points a tap no longer brings up the choice that it brought up for the ruins.
    EXPECT_FALSE(Scene::Find("seaboarditemui"));
}

TEST_F(SeaboardTest, AnOldShoreMakesWayWhenTheNewOneStands) {
    Own(2001, 1, 4);
    Coast().Choose(1, 2001);
    Begin(SeaboardEvent::kInTurn);
    Run().seaboardid = 1004;
    Coast().state.Save();
    Enter();
    Quiet();
    PopupQueue::GreetAgain();
    for (int part = 0; part < 4; ++part) {
        // The old shore stays in sight up to the fourth part, because the ruins of the new one are
        // no replacement for it.
        EXPECT_NE(Scene::Find("seaboard_1_2001"), nullptr);
        SendUp();
        Play(3);
        // The first three parts open the event's dialog, the fourth one the dialog for a finished
        // shore.
        EXPECT_NE(Scene::Find(part < 3 ? "SeaboardDlg" : "SeaboardBasisGetDlg"), nullptr) << part;
        Quiet();
    }
    EXPECT_NE(Scene::Find("seaboard_1_1004"), nullptr);
    EXPECT_EQ(Coast().state->GetAcquireSeaboards(1).size(), 2u) << "both are the player's";
}

TEST_F(SeaboardTest, ItCallsUntilTheGiftsOfItsBookAreTaken) {
    Begin(SeaboardEvent::kOnce);
    // With the book's rewards emptied there is nothing to take, so a call after the next line can
    // come from the new piece alone.
    GameData::Instance().tujianRewardList.Clear();
    EXPECT_FALSE(Coast().Calls());
    Board().CreateItemByPosition("11321", {});
    EXPECT_TRUE(Coast().Calls());
    Store::SetInt("coastSteps2001", 3);
    // The dot is held while the book opens above this dialog, to see that it goes out without the
    // dialog being opened again.
    auto dot = Coast().Open()->Find("view/tujian/redPoint");
    Play(1);
    EXPECT_TRUE(dot->Active());
    DialogManager::Open("SeaboardAtlas");
    Play(1);
    for (auto* entry : Scene::FindAll<TuJIanItem>())
        entry->Owner().Send("ClickItem");
    EXPECT_FALSE(dot->Active());
    EXPECT_FALSE(Coast().Calls());
}

TEST_F(SeaboardTest, ASignStandsWhereTheFirstStretchEnds) {
    Begin(SeaboardEvent::kOnce);
    Object* dialog = Coast().Open();
    Play(1);
    auto list = dialog->GetDown<RewardTrack>()->Owner().GetDown<RecyclingList>();
    // Steps count from 0, so step 3 is the fourth part, the last one of the shore. A cell without
    // such a sign counts as showing none.
    for (int step = 0; step < list->Count(); ++step) {
        auto sign = list->CellOf(step)->Find("stand/line");
        EXPECT_EQ(sign && sign->Active(), step == 3) << step;
    }
}

TEST_F(SeaboardTest, AnAnimalHopsAndThenRestsForFiveToNineSeconds) {
    Object* seal = Object::Create("seal", Scene::Find("Canvas"));
    seal->Add(*Type::Find("SeaBaoAniCtl"));
    // Time is counted in frames, 60 to a second. The squat before a hop happens on the ground and
    // adds up to 30 frames to a rest.
    constexpr int kSecond = 60, kSquat = kSecond / 2;
    int rests = 0, still = 0;
    for (int frame = 0; frame < 60 * kSecond; ++frame) {
        Frames(1);
        if (seal->LocalPosition().y == 0) {
            // Frames on the ground are counted until the animal leaves it. exchange() then hands
            // over the count and starts again from 0. Up to 60 frames are a pause between hops and
            // are passed over, and a rest must have 300 to 570.
            ++still;
        } else if (int rest = std::exchange(still, 0); rest > kSecond) {
            ++rests;
            EXPECT_GE(rest, 5 * kSecond);
            EXPECT_LE(rest, 9 * kSecond + kSquat);
        }
    }
    // Even rests of 9.5 seconds fit five times into the minute with 12 seconds to spare for the
    // hops. A rest that is still going on at the end isn't counted.
    EXPECT_GE(rests, 5);
}

TEST_F(SeaboardTest, EachCoastHasAWorldOfItsOwn) {
    Begin(SeaboardEvent::kOnce);
    for (int coast : {2001, 1001, 1002, 1003, 1004}) {
        SCOPED_TRACE(coast);
        // One run is turned into each coast in succession. Its parts are emptied so that each
        // coast starts at nothing, and 6 points then show the shore and two of its sights.
        Run().seaboardid = coast;
        Run().activitypartids.clear();
        Store::SetInt("coastSteps" + ToText(coast), 3);
        Coast().AddPoints(6);
        for (const char* language : {"yy", "dy", "ry"}) {
            Speak(language);
            Object* dialog = Coast().Open();
            ASSERT_NE(dialog, nullptr);
            Play(1);
            LooksRight(*dialog);
            TakePicture(ToText(coast) + language);
            Close("SeaboardDlg");
            Quiet();
        }
        // The loop leaves the last language set, so the book and the description go back to the
        // first one.
        Speak("yy");
        for (const char* layout : {"SeaboardAtlas", "SeaboardDescDlg"}) {
            Object* dialog = DialogManager::Open(layout);
            Play(1);
            LooksRight(*dialog);
            TakePicture(ToText(coast) + layout);
            Close(layout);
        }
    }
}

TEST_F(SeaboardTest, DamagedRecordsLeadNowhere) {
    // Four kinds of damage: a coast that doesn't exist, a known one with the wrong stretch, a
    // choice for a stretch where that coast doesn't lie, and a run of an unknown coast.
    Store::SetText("seaboarddata", R"({"seaboardAcquireds":[{"seaboardid":77,"type":9},{"seaboardid":1002,"type":1}],"decorationseabaordids":[1002,5],
        "seaboardInfo":{"openTime":5,"seaboardid":12,"line":-3}})");
    Coast().state.Read();
    EXPECT_EQ(Coast().state->seaboardAcquireds.size(), 1u);
    // The unknown coast is dropped, but 1002 is kept and its stretch put right from 1 to 3.
    EXPECT_EQ(Coast().state->seaboardAcquireds[0]->type, 3);
    // The list in the record has two entries. After reading it has four, all 0, so no stretch has
    // a choice.
    EXPECT_EQ(Coast().state->decorationseabaordids, std::vector<int>(4)) << "it belongs to another stretch";
    EXPECT_FALSE(Coast().HasRun());
}
