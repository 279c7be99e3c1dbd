/*
 * Plays the costume party on the real board, with its dialogs, clock and saved records, and checks
 * what the player owns, sees and wears afterwards. A typical test calls Begin() to announce the
 * event, Supply() to lay out the cloth for the first errand, and End() to move the clock past the
 * run and have it settled. Enter() stands between two steps wherever a result has to outlast the
 * session. The party is one shared instance, so each test leaves its record empty for the next.
 */
#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/core/Hooks.h"
#include "game/core/rows/TaskRows.h"
#include "game/events/costumes/DressEvent.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/RoleAni.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/calendar/EventTest.h"

namespace {
class CostumesTest : public EventTest {
protected:
    void SetUp() override {
        EventTest::SetUp();
        Quiet();
    }
    // Clears the record while the base fixture is still up. The party outlives the fixture object,
    // so points, errands or a run left here would turn up in the next test.
    void TearDown() override {
        party.info.Clear();
        EventTest::TearDown();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    // The ASSERT macros return from the function they stand in without a value, which is why the
    // helpers are void. A failure here ends Begin() and not the test that called it.
    void Begin() {
        Announce(DressEvent::kId);
        ASSERT_TRUE(party.IsOpen());
        Quiet();
    }
    // Empties the announced activities first, so that none is left to start another run, then
    // moves the clock by 4 * 86400 = 345600 seconds. The last check makes sure the run is settled
    // before a test counts coins or costumes.
    void End() {
        CommondInfo::activityDic.Clear();
        Clock::Shift(4 * 86400);
        Quiet(true);
        ASSERT_FALSE(party.HasRun());
    }
    // Covers the first errand alone and reads its needs from the party, so a change in the errand
    // table doesn't break the tests. Needs a run that has begun, as Errands()[0] must exist. An id
    // with count 2 is created twice, each on a tile the board picks.
    void Supply() {
        for (const auto& [id, count] : party.Needs(*party.Errands()[0]))
            for (int i = 0; i < count; ++i)
                ASSERT_TRUE(Board().CreateItemByPosition(ToText(id), {}));
    }

    DressEvent& party = DressEvent::Instance();
};
}

TEST_F(CostumesTest, ErrandsTakeClothAndBringPoints) {
    Begin();
    EXPECT_TRUE(Board().GetItemByItemId("1601"));
    ASSERT_EQ(party.Errands().size(), 1);
    auto errand = party.Errands()[0];
    // With no cloth laid out yet the errand has to be refused. The same call is refused again
    // further down, then because the errand has already been paid.
    EXPECT_FALSE(party.Do(errand));
    Supply();
    Play(3);
    ASSERT_TRUE(Scene::Find("Canvas/DressDialog")) << "it comes when an errand can be done";
    TakePicture("party");
    TapOn("Canvas/DressDialog/view/errands/0/needs/cell");
    Play(0.5f);
    EXPECT_TRUE(Scene::Find("Canvas/DressDialog/view/ItemTips")) << "what it is made of";
    TakePicture("party-chain");
    // Taken just before the button is pressed, so that the difference afterwards comes from the
    // errand's reward and not from the cloth that Supply() put down.
    Ledger before = Owned();
    Scene::Find("Canvas/DressDialog")->Send("ClickGetBtn", 0);
    EXPECT_EQ(party.Points(), errand->rewardScore);
    EXPECT_NE(Owned(), before);
    EXPECT_FALSE(party.Do(errand));
    Enter();
    EXPECT_EQ(party.Points(), errand->rewardScore);
    EXPECT_EQ(party.Errands().size(), 1);
    // Starts at 1 because the dialog's button has already finished one errand. Four more make
    // five, and only then is a second errand expected beside the first.
    for (int done = 1; done < 5; ++done) {
        Supply();
        party.Do(party.Errands()[0]);
    }
    EXPECT_EQ(party.Errands().size(), 2) << "later there are two";
}

TEST_F(CostumesTest, ABagKeepsWhatIsInItUntilItHasFallen) {
    Begin();
    auto packed = [] { return Store::Text("dressdropList"); };
    auto cloth = [] { return Board().GetItemListByItemType(DressEvent::kCloth).size(); };
    ASSERT_TRUE(Board().CreateItemByPosition("1615", {}));
    Play(1);
    TakePicture("bag");
    const std::string before = packed();
    Enter();
    EXPECT_EQ(packed(), before) << "what the bubble has shown stays in it";
    const std::string cell = Board().GetItemByItemId("1615")->Get<BaseItem>()->Tile()->localPos;
    // Writes a record for the very tile the bag stands on, but with an item that is no cloth. The
    // search below looks for a quote followed by 161, so it finds an id such as "1612" and not the
    // planted "99999".
    Store::SetText("dressdropList", R"({"traget":[{"localPos":")" + cell + R"(","dropItemList":["99999"]}]})");
    Enter();
    EXPECT_NE(packed().find("\"161"), std::string::npos) << "a bag whose record is spoilt is packed anew";
    // Fills the board to the last tile and then frees two, so that exactly two pieces can fall out
    // and the rest must stay in the bag.
    while (GlobalManager::mainMapCtl().hasIdleTile())
        ASSERT_TRUE(Board().CreateItemByPosition("320", {}));
    for (int free = 0; free < 2; ++free)
        Board().RemoveItemById("320");
    Play(1);
    auto open = [] { Board().GetItemByItemId("1615")->Get<BaseItem>()->ClickPrefaItem(); };
    open();
    Play(1);
    // The bag itself counts as cloth: 1 bag + 2 pieces = 3.
    EXPECT_EQ(cloth(), 3u) << "the bag, and two pieces that found room";
    Enter();
    for (int free = 0; free < 5; ++free)
        Board().RemoveItemById("320");
    Play(1);
    open();
    Play(1);
    EXPECT_FALSE(Board().GetItemByItemId("1615"));
    // The bag is gone and no longer counts. Two pieces fell earlier, so 4 or 5 in all means that
    // two or three were still inside and none was lost or doubled by Enter().
    EXPECT_TRUE(cloth() == 4 || cloth() == 5) << cloth();
    EXPECT_EQ(packed().find("localPos"), std::string::npos);
}

TEST_F(CostumesTest, WhatIsSewnInTimeIsPaidAtTheEnd) {
    Begin();
    // A reward of the test's own makes the sum predictable: 77 of item 2015, which is counted as
    // gold. The score is set to 0 so that no gift for points can add coins of its own. Nobody
    // calls Do(), so the payment has to come from the end of the run.
    party.Errands()[0]->reward = "2015,77";
    party.Errands()[0]->rewardScore = 0;
    Supply();
    const int coins = player().gold;
    End();
    EXPECT_EQ(player().gold, coins + 77);
}

// The run is settled as soon as they are back: the next one can begin.
TEST_F(CostumesTest, WhatWasSewnInTimeIsPaidToWhoComesBackWeeksLater) {
    Begin();
    party.Errands()[0]->reward = "2015,77";
    party.Errands()[0]->rewardScore = 0;
    // The reward was changed in memory only and has to be in the saved record before Enter().
    party.info.Save();
    Supply();
    const int coins = player().gold;
    const int64_t before = party.Run()->openTime;
    Clock::Shift(20 * Clock::kDay);
    // Twenty days have passed, and the activity is now dated two days back. That makes it a
    // different, current run, so the old one must be paid and the new one begun in the same visit.
    CommondInfo::activityDic[DressEvent::kId]->activity_time = ToText(Clock::Now() - 2 * Clock::kDay);
    Enter();
    Quiet();
    EXPECT_TRUE(party.HasRun() && party.Run()->openTime != before);
    EXPECT_EQ(player().gold, coins + 77);
}

TEST_F(CostumesTest, TheButtonCallsAsLongAsAnErrandCanBeDone) {
    Begin();
    auto calls = [] { return Scene::Find("PrefabmainPanel")->Find("activitynode/dressbtn/redPoint")->Active(); };
    EXPECT_FALSE(calls());
    Supply();
    EXPECT_TRUE(calls());
    std::string cloth = ToText(party.Needs(*party.Errands()[0])[0].itemId);
    for (Object* piece : Board().GetItemListByItemId(cloth))
        piece->Send("DestroyItem");
    // The pieces were destroyed directly, so the test itself sends the event that makes the button
    // look again.
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    EXPECT_FALSE(calls()) << "somebody dug it away";
}

TEST_F(CostumesTest, TheLastGiftIsACostumeAndCostumesTakeTurns) {
    // These two runs end without a single point, yet the costume on offer moves from 1 to 2. It
    // follows the turn, not what has been won.
    for (int turn = 1; turn <= 2; ++turn) {
        Begin();
        EXPECT_EQ(party.Costume().dressId, turn);
        TakePicture("party-button" + ToText(turn));
        DialogManager::Open("DressDescDlg");
        Play(1);
        TakePicture("party-help" + ToText(turn));
        End();
    }
    // Turns 3 to 9 are seven wins, and since HasDressId() is false before each End(), no costume
    // is given twice. The two missed in turns 1 and 2 must therefore come round again.
    for (int turn = 3; turn < 10; ++turn) {
        Begin();
        int dress = party.Costume().dressInfoId;
        // Enough for the whole track. The costume still isn't owned at this point, because nobody
        // has claimed it; End() has to hand it over.
        party.AddPoints(10000);
        EXPECT_FALSE(player().HasDressId(dress));
        End();
        EXPECT_TRUE(player().HasDressId(dress)) << "also for those who didn't claim it";
    }
    Announce(DressEvent::kId);
    EXPECT_FALSE(party.HasRun()) << "all seven are won";
    EXPECT_FALSE(Board().GetItemByItemType(DressEvent::kWardrobes));
}

TEST_F(CostumesTest, WhoeverHasWonOneHasItsAvatarToo) {
    // A reference to the live list, so has() sees whatever addAvatars() appends later. The new
    // avatar is expected at the back.
    const auto& known = HeadModel::Instance().stateInfo->m_headInfoList;
    auto has = [&] { return std::ranges::any_of(known, [](const auto& head) { return head->icon == Wardrobe::HeadOf(1720); }); };
    Hooks::addAvatars();
    EXPECT_FALSE(has());
    Wardrobe::Add(1720);
    Hooks::addAvatars();
    EXPECT_TRUE(has());
    EXPECT_NE(known.back()->name, 0) << "it has a name";
}

TEST_F(CostumesTest, OneThatWasWonIsShownAlsoAfterAKillButNotToWhoWearsIt) {
    for (bool worn : {false, true}) {
        SCOPED_TRACE(worn);
        // Each pass uses a costume of its own, because the one won and shown in the first pass is
        // still in the wardrobe during the second.
        const int dress = worn ? 1720 : 1500;
        Wardrobe::Add(dress);
        Enter();
        if (worn)
            Wardrobe::PutOn(dress);
        Quiet();
        Tap(View::ShownNow().Centre());
        Play(35);
        EXPECT_EQ(bool(Scene::Find("Canvas/DressGetComplete")), !worn);
        Quiet();
    }
}

TEST_F(CostumesTest, WhoIsDressedBesideTheirOrderStandsThereInTheNewClothes) {
    // Copies the row before changing its role, so the shared order table stays as it is for other
    // tests.
    auto order = std::make_shared<OrderInfo>(*TaskRows::GetOrderListByLevel(12).front());
    order->roleId = "10";
    GameData::Instance().orderInfoList = {order};
    Ref<Object> shop = DialogManager::Call("OpenOrderDlg", std::string("10"));
    // Lets the dialog finish building before the costume changes. It has to follow the change
    // while open, both in the standing figure and in the row of heads.
    Frames(2);
    Wardrobe::PutOn(1500);
    EXPECT_EQ(shop->At<Figure>("view/who/role").DataName(), "costume_1500");
    EXPECT_EQ(shop->Find("view/friends")->ChildAt(1)->At<Image>("head").PictureName(), "UIIcon/" + Wardrobe::HeadOf(1500));
}

TEST_F(CostumesTest, WhatWasWonIsShownAndCanBeWorn) {
    Wardrobe::Add(1500);
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/DressGetComplete"));
    TakePicture("won");
    Scene::Find("Canvas/DressGetComplete")->Send("ClickCloseEvent");
    Play(2);
    auto wardrobe = Scene::Find("Canvas/DressYiGuiDlg");
    ASSERT_TRUE(wardrobe);
    EXPECT_TRUE(wardrobe->Find("view/useBtn")->Active());
    TakePicture("wardrobe");
    TapOn("Canvas/DressYiGuiDlg/view/stage/rightBtn");
    Play(0.3f);
    TakePicture("wardrobe-curtain");
    Play(0.5f);
    // The button is offered only for a costume that is won and not worn. This step covers what is
    // already worn; the second card further down covers what isn't won.
    EXPECT_FALSE(wardrobe->Find("view/useBtn")->Active()) << "the everyday look is worn";
    TapOn("Canvas/DressYiGuiDlg/view/stage/leftBtn");
    Play(1);
    EXPECT_TRUE(wardrobe->Find("view/useBtn")->Active());
    // Held from before the change, so the check below proves that the figure already standing on
    // the map is dressed anew, not merely one created later.
    const Figure& figure = *Board().CreateItemByPosition("10", {})->GetDown<RoleAni>(true)->Owner().Get<Figure>();
    wardrobe->Send("ClickUseBtn");
    Play(1);
    EXPECT_EQ(RoleAni::costume("10"), "costume_1500");
    EXPECT_EQ(figure.DataName(), "costume_1500") << "on the map, too";
    EXPECT_EQ(RoleAni::costume("20"), "");
    Enter();
    EXPECT_EQ(RoleAni::costume("10"), "costume_1500");
    Wardrobe::PutOn(1080);
    // Putting on 1080 gives an empty name again: for this friend it is the everyday look, and
    // costume() has no name for that.
    EXPECT_EQ(RoleAni::costume("10"), "");
    DialogManager::Call("OpenYiGuiDlog", "20");
    Play(1);
    wardrobe = Scene::Find("Canvas/DressYiGuiDlg");
    EXPECT_FALSE(wardrobe->Find("view/useBtn")->Active()) << "she wears it";
    auto second = wardrobe->Find("view/cards")->ChildAt(1);
    Tap(second->Position());
    EXPECT_TRUE(second->Find("chosen")->Active());
    EXPECT_FALSE(wardrobe->Find("view/useBtn")->Active()) << "it isn't won yet";
    // The level decides who can be picked: at 3, friend 30 can be chosen, while a tap on 40 leaves
    // the choice with 10.
    player().roleLevel = 3;
    Close("Canvas/DressYiGuiDlg");
    DialogManager::Call("OpenYiGuiDlog", "10");
    Play(1);
    TakePicture("friends");
    wardrobe = Scene::Find("Canvas/DressYiGuiDlg");
    auto friends = wardrobe->Find("view/friends/content");
    Tap(friends->Find("40")->Position());
    EXPECT_TRUE(friends->Find("10/chosen")->Active()) << "who hasn't come yet can't try anything on";
    Tap(friends->Find("30")->Position());
    EXPECT_TRUE(friends->Find("30/chosen")->Active());
}

// It waits for a friend who has something to change into.
TEST_F(CostumesTest, TheTailorsDialogLeadsToTheFriendOnceACostume) {
    Begin();
    const int role = party.Costume().roleId;
    Object* guest = Board().GetItemByItemId(ToText(role));
    if (!guest)
        guest = Board().CreateItemByPosition(ToText(role), {});
    ASSERT_TRUE(guest);
    Quiet();
    // Opens the party, closes it by its own button and returns the mask that points at the friend,
    // or nothing if none came. Each call is one full visit, so the calls below depend on their
    // order.
    auto closeParty = [&] {
        party.Open();
        Play(1);
        Scene::Find("Canvas/DressDialog")->Send("CickBtnCloseEvent");
        Play(2);
        return Scene::Find("Canvas/guideMask");
    };
    EXPECT_FALSE(closeParty()) << "nothing to change into";
    GameData::Instance().AddRoleDress(0, role);
    GameData::Instance().playInfo.Save();
    ASSERT_TRUE(closeParty());
    Enter();
    Quiet();
    PopupQueue::GreetAgain();  // they have been at play for a while
    ASSERT_TRUE(closeParty()) << "the game ended before the friend was tapped";
    // Looked up again, because the pointer from above was taken before Enter().
    guest = Board().GetItemByItemId(ToText(role));
    TakePicture("party-friend");
    Tap(guest->Position());
    Play(1);
    EXPECT_TRUE(Scene::Find("Canvas/DressYiGuiDlg"));
    Close("Canvas/DressYiGuiDlg");
    // Tapping the friend uses the hint up, while merely having seen it, as before Enter(), does
    // not.
    EXPECT_FALSE(closeParty());
    party.info->m_openTimes.clear();
    EXPECT_FALSE(closeParty()) << "a record that has lost its turns harms nobody";
}

TEST_F(CostumesTest, AFriendTriesACostumeOnThereOnTheMap) {
    Object* guest = Board().GetItemByItemId("10");
    if (!guest)
        guest = Board().CreateItemByPosition("10", {});
    ASSERT_TRUE(guest);
    Ref<Figure> figure = guest->GetDown<RoleAni>(true)->Owner().Get<Figure>();
    const float zoom = View::Main()->Size();
    // Called with a number, the dialog opens at that costume; the calls with a text such as "10"
    // open it for a friend.
    DialogManager::Call("OpenYiGuiDlog", 1500);
    Play(1);
    TakePicture("wardrobe-magnifier");
    TapOn("Canvas/DressYiGuiDlg/view/stage/fdjBtn");
    Play(1.5f);
    ASSERT_TRUE(Scene::Find("Canvas/DressOnMap"));
    EXPECT_EQ(figure->DataName(), "costume_1500");
    EXPECT_EQ(figure->GetLayer(), Layer::feiji);
    // The wardrobe stays open and is only made invisible, so closing the preview can bring it back
    // as it was.
    EXPECT_EQ(Scene::Find("Canvas/DressYiGuiDlg")->Alpha(), 0);
    TakePicture("wardrobe-onmap");
    Tap(Scene::Find("Canvas")->Position());
    Play(1.5f);
    EXPECT_FALSE(Scene::Find("Canvas/DressOnMap"));
    EXPECT_NE(figure->DataName(), "costume_1500") << "it isn't won yet";
    EXPECT_EQ(figure->GetLayer(), Layer::Default);
    EXPECT_EQ(Scene::Find("Canvas/DressYiGuiDlg")->Alpha(), 1);
    EXPECT_FLOAT_EQ(View::Main()->Size(), zoom);
    // After 0.2 seconds the camera is still on its way back when the second look begins. A zoom
    // remembered at that moment would be wrong, so after the longer rest the size must equal the
    // one from the very start.
    for (float rest : {0.2f, 1.5f}) {
        Scene::Find("Canvas/DressYiGuiDlg")->Send("ClickFaDaJing");
        Play(1.5f);
        Scene::Find("Canvas/DressOnMap")->Destroy();
        Play(rest);
    }
    EXPECT_FLOAT_EQ(View::Main()->Size(), zoom) << "it was looked at again before the camera was back";
    DialogManager::Call("OpenYiGuiDlog", 1500);
    guest->Destroy();
    Frames(2);
    Scene::Find("Canvas/DressYiGuiDlg")->Send("ClickFaDaJing");
    EXPECT_FALSE(Scene::Find("Canvas/DressOnMap"));
}

TEST_F(CostumesTest, APackComesWithTheFourthGiftAndTheOtherWithTheSixth) {
    Begin();
    auto gifts = party.Gifts();
    // One point short of the fourth gift, so that the next single point shows the exact border.
    party.AddPoints(gifts[3].needed - 1);
    EXPECT_EQ(party.Run()->selltype, "");
    party.AddPoints(1);
    std::string first = party.Run()->selltype;
    EXPECT_NE(first, "");
    Clock::Shift(180);  // since the party's own news
    Play(2);
    ASSERT_TRUE(Scene::Find("Canvas/DressPay"));
    TakePicture("dresspay");
    Close("Canvas/DressPay");
    EXPECT_TRUE(Scene::Find("Canvas/PrefabmainPanel/activitynode/dressPayBtn"));
    // Comes on top of the points for the fourth gift, so the sixth is certainly reached. The first
    // pack is then replaced by the second, not kept beside it.
    party.AddPoints(gifts[5].needed);
    EXPECT_NE(party.Run()->selltype, first);
    EXPECT_NE(party.Run()->selltype, "");
    Clock::Shift(86400);
    Play(2);
    EXPECT_FALSE(Scene::Find("Canvas/PrefabmainPanel/activitynode/dressPayBtn"));
}
