/*
 * Plays the star events in a running game: a test announces a start, lets frames pass, taps
 * widgets, and then compares the event's run and the player's goods with what they should be. The
 * fixture clears runs and announcements around each test and lists five entries without a start,
 * so nothing runs until a test announces one again. Tests get at a run through the StarEvent that
 * Begin returns and often set its levels and stars directly. Enter stands for closing and
 * reopening the game, so whatever must survive it has to be in the stored data, and Clock::Shift
 * carries a run past its end.
 */
#include "game/events/stars/StarEvent.h"

#include <ranges>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Image.h"
#include "engine/widgets/RecyclingList.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/CountTimeScript.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/UseBaoshi.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/StarRows.h"
#include "game/events/stars/BuildActOverItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardTrack.h"
#include "tests/game/calendar/EventTest.h"

namespace {

using State = BuildActStateInfo;

class StarEventTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        player().playerLevel = 8;
        player().tiLi = 1000;  // so much that none comes back by itself
        GameData::Instance().playInfo.Save();
        Forget();
        PopupQueue::GreetAgain();
        // Listed with no start, these entries begin nothing, yet they must be there: an entry that
        // is lacking holds back those after it.
        for (int entry : {101, 102, 103, 106, 107})
            Announce(entry, {});
    }
    void TearDown() override {
        Forget();
        Hooks::playerChanged();
        MapTest::TearDown();
    }
    static void Forget() {
        // Runs are kept under the event's id, not under the announced entry. Entry 106 starts
        // event 105, which is why this list differs from the announced ones.
        for (int id : {101, 102, 103, 105, 107})
            StarEvent::Of(id).run.Clear();
        ForgetRuns();
        CommondInfo::activityDic.Clear();
    }
    // Each number in ago becomes an absolute start time that many seconds before now, followed by
    // a comma. {0} therefore means "starts now", and {} leaves the text empty: known, but with no
    // start. Announcing an entry again replaces what was listed for it.
    static void Announce(int entry, const std::vector<int64_t>& ago, int scope = 1) {
        auto listed = std::make_shared<ActivityServerInfo>();
        listed->activity_number = entry;
        listed->scope = scope;
        for (int64_t seconds : ago)
            listed->activity_time += ToText(Clock::Now() - seconds) + ",";
        CommondInfo::activityDic[entry] = listed;
    }
    // The tick has to come first, because it is what begins and ends runs; Current then tells the
    // outcome. The result is the event's id, or 0 when none is on.
    static int Running() {
        TimedEvent::EachSecond();
        StarEvent* event = StarEvent::Current();
        return event ? int(event->GetKind().id) : 0;
    }
    // No other event may be on when this is called, or that one stays and is returned in place of
    // the announced one.
    static StarEvent& Begin(int entry) {
        Announce(entry, {0});
        EXPECT_NE(Running(), 0);
        return *StarEvent::Current();
    }
    // The first of two free cells side by side, away from where things drop
    static Cell FreePair() {
        const auto& map = GlobalManager::mainMapCtl();
        const auto isFree = [&](Cell cell) { return map.IsInIdleList(cell.Key()) >= 0; };
        // The tile comes from the idle list itself, so its own cell is free and only the neighbour
        // at x + 1 has to be asked for. Going backwards takes the last such pair.
        for (const auto& tile : map.idleList | std::views::reverse)
            if (const Cell cell = Cell::Of(tile->localPos); isFree(cell + Cell{1, 0}))
                return cell;
        ADD_FAILURE() << "no room";
        return {};
    }
    // Sixty frames make a second and fractions of a frame are cut off, so 0.5 plays 30 frames.
    static void Play(float seconds) { Frames(int(seconds * 60)); }
    // A failed ASSERT leaves only this helper, not the test that called it; the path in the
    // message tells which tap went missing.
    static void TapOn(const std::string& path) {
        auto widget = Scene::Find(path);
        ASSERT_NE(widget, nullptr) << path;
        Tap(widget->Position());
    }
};

}

TEST_F(StarEventTest, OneRunsAtATimeAndInTheOrderOfTheList) {
    struct Case { int entry; int64_t ago; int begins; };
    // A start may lie back 248400 seconds (69 hours) for 101 and 334800 seconds (93 hours) for 102
    // and still begin a run; one second more and nothing begins. Both sides of the limit are tried
    // for these two, the others at one age each.
    for (const Case& c : {Case{101, 0, 101}, {101, 248400, 101}, {101, 248401, 0}, {102, 334800, 102}, {102, 334801, 0},
                          {103, 248400, 103}, {106, 5, 105}, {107, 334800, 107}}) {
        Forget();
        for (int entry : {101, 102, 103, 106, 107})
            Announce(entry, {});
        Announce(c.entry, {c.ago});
        EXPECT_EQ(Running(), c.begins) << c.entry << " " << c.ago;
    }
    // Event 107 is still on from the last case above, so the new start of 101 must not push it
    // aside.
    Announce(101, {0});
    EXPECT_EQ(Running(), 107) << "one is on already";
    Forget();
    // Forget has emptied the list, so 102 stands there alone and 101 before it is missing.
    Announce(102, {0});
    EXPECT_EQ(Running(), 0) << "those after one that the list lacks wait";
    Announce(101, {}, 3);
    EXPECT_EQ(Running(), 0) << "or has for other phones";
    // Now 101 is listed for this phone without a start, which frees the way for 102. Only the
    // guide flag set below still holds it back.
    Announce(101, {});
    player().playerLevel = 7;
    GameData::Instance().isIsolaLandGuid = true;
    EXPECT_EQ(Running(), 0);
    GameData::Instance().isIsolaLandGuid = false;
    // The level is still 7 here; clearing the flag alone lets 102 begin.
    EXPECT_EQ(Running(), 102);
}

TEST_F(StarEventTest, WorkEarnsStarsForTheEventThatRuns) {
    StarEvent& merging = Begin(102);
    auto* board = ItemCreateManager::Instance();
    Object* made = board->CreateItemByPosition("80", {});
    board->HasCome(made, Came::Made);
    int stars = StarRows::GetMergeActStarById(80);
    // Without this guard, a row worth no stars would let the next check pass though nothing had
    // been earned.
    ASSERT_GT(stars, 0);
    EXPECT_EQ(merging.run->starNum, stars);
    // The same call with the same 20 earns 20 stars further down, when 107 runs: one star for each
    // point of stamina.
    made->Get<BaseItem>()->UserTiLiScore(20);
    EXPECT_EQ(merging.run->starNum, stars) << "stamina is for another event";
    Enter();
    EXPECT_EQ(merging.run->starNum, stars) << "stars that still fly count already";

    Forget();
    // Forget took the entries away too. They are listed again because 107 comes last and would
    // wait for any that is lacking.
    for (int entry : {101, 102, 103, 106})
        Announce(entry, {});
    StarEvent& spending = Begin(107);
    ItemCreateManager::Instance()->GetItemByItemId("80")->Get<BaseItem>()->UserTiLiScore(20);
    EXPECT_EQ(spending.run->starNum, 20);
}

TEST_F(StarEventTest, TheMergeThatBringsAFriendPaysLikeThoseBefore) {
    constexpr const char *kPiece = "130", *kFriend = "20";
    auto& board = *ItemCreateManager::Instance();
    const StarEvent& merging = Begin(102);
    // The first round completes the group with a third piece, the second with the wildcard. Both
    // must end in the same friend and the same stars.
    for (const std::string last : {kPiece, ItemIds::wildcard}) {
        SCOPED_TRACE(last);
        player().roleLevel = 1;
        merging.run->starNum = 0;
        // Both rounds need a board without leftovers, since the count of friends is compared with
        // exactly one. In the first round the piece is named twice, and the second removal finds
        // nothing more to do.
        for (const std::string& id : {std::string(kPiece), last, std::string(kFriend)})
            board.RemoveAllItemById(id);
        const Cell first = FreePair();
        // Two pieces lie side by side, and the third item is carried onto the first of them, which
        // makes the three that merge.
        for (Cell cell : {first, first + Cell{1, 0}})
            board.CreateItemByIdLocal(kPiece, cell.Key());
        board.CreateItemByPosition(last, {})->Get<BaseMoveCtl>()->CarryTo(first);
        // The game may ask before it uses up the item. The question is answered if it comes, and
        // the merge goes on either way.
        if (auto question = Scene::Find<UseBaoshi>())
            question->ClickYesBtn();
        Play(1);
        EXPECT_EQ(board.GetItemListById(kFriend).size(), 1u);
        EXPECT_EQ(merging.run->starNum, StarRows::GetMergeActStarById(ToInt(kFriend)));
        // The friend's row must be worth more than the piece's, or the check above could not tell
        // which of the two was paid.
        EXPECT_GT(merging.run->starNum, StarRows::GetMergeActStarById(ToInt(kPiece)));
    }
}

TEST_F(StarEventTest, WhatBringsStarsBearsOneWhereverItLies) {
    auto& board = *ItemCreateManager::Instance();
    auto bears = [](Object* item) { return item->Find("ItemMark") != nullptr; };
    Begin(101);
    const std::string cell = board.Map().idleList[0]->localPos;
    // The build info has to be there for the cell before the item is created on it. That makes
    // this 859 a site, while the other one, made without it, counts as ready and bears no star.
    board.Sites().CreateBuildInfo(*ItemRows::GetItemInfoById("859"), cell);
    Object* site = board.CreateItemByIdLocal("859", cell);
    Object* ready = board.CreateItemByPosition("859", {});
    EXPECT_TRUE(bears(site) && !bears(ready));
    auto& moved = *site->Get<BaseMoveCtl>();
    // After the swap each lies where the other lay, so a mark tied to the cell instead of the item
    // would now show on the wrong one.
    moved.SwitchItem(moved, *ready->Get<BaseMoveCtl>());
    Play(0.5f);
    EXPECT_TRUE(bears(site) && !bears(ready)) << "they have changed places";

    site->Send("StartJianZao");
    site->GetDown<CountTimeScript>()->ClickForFree();
    Play(0.5f);
    EXPECT_TRUE(Scene::Find("CdDialog/view/stars")->Shown());
    TakePicture("site-brings-stars");
    Scene::Find("CdDialog")->Destroy();

    Object* meal = board.CreateItemByPosition("2150", {});
    EXPECT_FALSE(bears(meal));
    // The state is set by hand, because Begin can't start a second event while 101 is on. The meal
    // was created earlier, so its marks have to be asked for again; items created after such a
    // change get theirs at once, as the two below show.
    StarEvent::Of(105).run->actState = State::Running;
    meal->Get<BaseItem>()->ShowMarks();
    EXPECT_TRUE(bears(meal));

    StarEvent::Of(107).run->actState = State::Running;
    EXPECT_TRUE(bears(board.CreateItemByPosition("2280", {}))) << "it costs stamina";
    EXPECT_FALSE(bears(board.CreateItemByPosition("10861", {}))) << "it is free";
}

TEST_F(StarEventTest, StarsOfBuildingsLieThereUntilSomebodyTakesThem) {
    StarEvent& event = Begin(101);
    // Counts what was earned since the run began. Stars spent on a level leave starNum when the
    // level is reached, so the needs of all reached levels are added back; otherwise a climb would
    // look like a loss.
    auto earned = [&] {
        int stars = event.run->starNum;
        for (int level = 0; level < event.run->nowLevel; ++level)
            stars += event.run->m_buildActList[size_t(level)]->needStar;
        return stars;
    };
    Play(3);
    Scene::Find("ElfContest")->Destroy();
    BuildActOverItem::Drop(4, View::ShownNow().Centre());
    BuildActOverItem::Drop(3, Vec3(View::ShownNow().Centre()) + Vec3(2, 1));
    // Dropped stars belong to nobody yet; they count from the tap on, or when the time is up.
    EXPECT_EQ(earned(), 0);
    // The drops must outlast a restart, so they are looked up in the scene again afterwards.
    Enter();
    auto lying = Scene::FindAll<BuildActOverItem>();
    ASSERT_EQ(lying.size(), 2u);
    TakePicture("stars-lie");
    Tap(lying[0]->Owner().Position());
    // Twelve frames are a fifth of a second: the stars are still on their way, but all 4 are
    // counted already and only the other drop remains in the player's list.
    Frames(12);
    TakePicture("stars-fly");
    EXPECT_EQ(earned(), 4);
    EXPECT_EQ(player().buildActOverList.size(), 1u);
    Object* under = ItemCreateManager::Instance()->CreateItemByPosition("60", {});
    under->Get<BaseItem>()->ShowJianTou();
    EXPECT_TRUE(DrawOrder::Above(*under->Find("jianTou")->GetDown<Visual>(), *lying[1]->Owner().GetDown<Visual>()))
        << "who is led to a thing sees where";
    // Three days are 72 hours, more than the 69 that event 101 lasts. The 3 stars still lying
    // there are then added to the 4 taken, which gives 7.
    Clock::Shift(3 * Clock::kDay);
    TimedEvent::EachSecond();
    EXPECT_EQ(earned(), 7) << "they were earned in time";
    EXPECT_TRUE(player().buildActOverList.empty());
    // These 2 fall after the time is up but before the run is settled, so they still count: 7 + 2
    // = 9. Opening the page, even if it goes at once, is what settles the run.
    BuildActOverItem::Drop(2, View::ShownNow().Centre());
    event.Open()->Destroy();
    Frames(2);
    EXPECT_EQ(event.run->actState, State::Over);
    EXPECT_EQ(earned(), 9);
    EXPECT_TRUE(Scene::FindAll<BuildActOverItem>().empty()) << "nothing stays that nobody could use";
}

TEST_F(StarEventTest, ManyStarsClimbManyLevelsAndEachHasItsGift) {
    StarEvent& event = Begin(101);
    Play(3);
    Scene::Find("ElfContest")->Destroy();
    Play(1);
    int needed = 0, gifts = 0;
    for (int level = 0; level < 3; ++level) {
        needed += event.run->m_buildActList[size_t(level)]->needStar;
        gifts += event.run->m_buildActList[size_t(level)]->rewardTili;
    }
    // One call fills three levels and leaves 5 over: each level takes its need from the stars, and
    // the rest stays for the fourth.
    event.Add(needed + 5, {});
    EXPECT_EQ(event.run->nowLevel, 3);
    EXPECT_EQ(event.run->starNum, 5);
    // Read after the levels are reached, because their stamina isn't paid then. It comes with the
    // tap on each gift, so the sum at the end must be exactly the three gifts.
    int stamina = player().tiLi;
    Play(2);
    for (int gift = 0; gift < 3; ++gift) {
        ASSERT_NE(Scene::Find("GetTili"), nullptr) << gift;
        TapOn("GetTili/view/num1");
        Play(0.8f);
        if (gift == 0) {  // the others wait, also when the game is closed
            // After the first gift the game is restarted, and the two not yet taken have to come
            // up again by themselves.
            Enter();
            Play(2);
        }
    }
    Play(1);
    EXPECT_EQ(Scene::Find("GetTili"), nullptr);
    EXPECT_EQ(player().tiLi, stamina + gifts);
    EXPECT_EQ(event.WaitingGifts(), 0);
}

// Whoever plays meanwhile needs no more than a new run asks for.
TEST_F(StarEventTest, WhatAnUpdateMakesEasierIsReachedAtOnce) {
    StarEvent& event = Begin(101);
    const auto& table = StarRows::buildActList();
    const int first = table[0]->needStar;
    // The run keeps its own copy of the needs. Raising them to ten times the first level's makes
    // it look like a run begun under a harder table.
    for (const auto& level : event.run->m_buildActList)
        level->needStar = 10 * first;
    event.run->m_buildActList[1]->needStar = 1;
    event.run->m_buildActList[3]->needStar = 0;  // a table that nobody could read
    // After the restart the first level needs only its table value again, which leaves 3 stars.
    // The second keeps its need of 1, which leaves 2, and the run stands at level 2.
    event.run->starNum = first + 3;
    // Enter reads the stored run, so the changes made above would be lost without this.
    event.run.Save();
    // The second start finds the needs already lowered and must change nothing more.
    for (int start = 0; start < 2; ++start) {
        Enter();
        Play(1);
        EXPECT_EQ(event.run->nowLevel, 2) << "start " << start;
        EXPECT_EQ(event.run->starNum, 2) << "start " << start;
    }
    EXPECT_EQ(event.run->m_buildActList[1]->needStar, 1) << "nobody needs more than before";
    EXPECT_EQ(event.Needed(), table[2]->needStar);
    EXPECT_EQ(event.run->m_buildActList[3]->needStar, table[3]->needStar);
    EXPECT_EQ(event.StateOf(0, false), RewardCell::Ready);
}

TEST_F(StarEventTest, ATrackIsClaimedAtOneTapAndThePassOpensItsSecondRow) {
    StarEvent& event = Begin(102);
    event.Add(event.Needed(), {});
    Play(2);
    if (auto gift = Scene::Find("GetTili"))
        gift->Destroy();
    Play(32);  // news don't follow on the heels of a gift
    ASSERT_NE(Scene::Find("ElfContest"), nullptr);
    // The pass costs 499, so 600 leaves 101 once the purchase is confirmed. The first button only
    // opens the question and takes nothing.
    player().zuanShi = 600;
    TapOn("ElfContest/view/btns/passBtn");
    Play(1);
    TapOn("VoucherPanel/view/buyBtn");
    EXPECT_EQ(player().zuanShi, 600) << "it asks first";
    Play(1);
    TapOn("CostDiamond/view/goldbtn");
    Play(1);
    EXPECT_EQ(player().zuanShi, 101);
    // Taken after the purchase, so that the difference holds just what the claim pays.
    Ledger before = Owned();
    TapOn("ElfContest/view/btns/claimBtn");
    // One tap has to pay the level's reward in the free row and in the paid one, and leave neither
    // ready.
    for (bool paid : {false, true}) {
        ItemReawrdInfo reward = event.RewardOf(0, paid);
        EXPECT_EQ(Owned()[ToText(reward.itemId)] - before[ToText(reward.itemId)], reward.itemNum);
        EXPECT_FALSE(event.IsReady(0, paid));
    }
    Play(2);
    EXPECT_EQ(Scene::Find("ElfContest"), nullptr);
}

// The player looks at their tower when time runs out.
TEST_F(StarEventTest, StarsThatStillLayOnTheMapRaiseTheTowerAtTheEnd) {
    StarEvent& event = Begin(101);
    Play(2);
    // Exactly as many stars as the first level needs are left lying. Nobody taps them; the clock
    // is moved one second past the end, and that alone has to bring them in.
    BuildActOverItem::Drop(event.Needed(), {});
    Clock::Shift(event.LeftTime() + 1);
    Play(3);
    EXPECT_EQ(event.run->nowLevel, 1);
    // The page was open the whole time, so its row must change from plan to finished storey
    // without being opened again.
    auto row = Scene::Find("ElfContest")->GetDown<RecyclingList>()->CellOf(0);
    EXPECT_FALSE(row->Find("storey/plan")->Active());
}

TEST_F(StarEventTest, TheWorkStaysInSightWhenAPhoneIsFolded) {
    StarEvent& event = Begin(101);
    // Set before the page opens by itself, so that row 5 is the one being worked on.
    event.run->nowLevel = 5;
    Play(3);
    for (Vec2 size : {Vec2(750, 750), Vec2(1334, 750), Vec2(1624, 750), Vec2(1000, 750)}) {
        Window::Resize(int(size.x), int(size.y));
        Play(0.1f);
        const Object* site = Scene::Find("ElfContest")->GetDown<RecyclingList>()->CellOf(5);
        ASSERT_TRUE(site) << size.x;
        // In view coordinates 0.5 is the middle of the screen, so after each change of size the
        // row has to lie between 0.3 and 0.7 of the height.
        EXPECT_NEAR(View::Main()->WorldToView(site->Position()).y, 0.5f, 0.2f) << size.x;
    }
}

// What is reached stands, the next storey is walled as far as its stars go, and the rest is a plan.
TEST_F(StarEventTest, ATowerGrowsWithItsStars) {
    StarEvent& event = Begin(103);
    Play(3);
    Scene::Find("ElfContest")->Destroy();
    // The list may have no cell for a row that it doesn't show; the result is then null.
    auto storey = [](int level) {
        auto row = Scene::Find("ElfContest")->GetDown<RecyclingList>()->CellOf(level);
        return row ? row->Find("storey") : nullptr;
    };
    auto wall = [&](int level) {
        auto shown = storey(level)->Find("wall");
        return shown->Active() ? shown->Get<Image>()->FillAmount() : 0;
    };
    struct Case { int reached; float part; bool pass; const char* picture; };
    for (const Case& c : {Case{0, 0, false, "tower-begins"}, {2, 0.5f, false, "tower-2"}, {9, 0.3f, true, "tower-9"}, {12, 0, true, "tower-stands"}}) {
        SCOPED_TRACE(c.picture);
        for (int level = 0; level < 12; ++level) {
            auto& row = *event.run->m_buildActList[size_t(level)];
            // Both reward states get the same value: 2 for the first two levels, 1 for the other
            // reached ones, 0 beyond. With 9 reached that makes two times 2, seven times 1 and
            // three times 0.
            row.state1 = row.state2 = level < c.reached ? level < 2 ? 2 : 1 : 0;
        }
        event.run->nowLevel = c.reached;
        // Needed depends on the level the run is at, so nowLevel has to be set first. The product
        // is cut to whole stars, and the wall is compared with that number below, not with the
        // part.
        event.run->starNum = int(c.part * float(event.Needed()));
        event.run->isbuyJQ = c.pass;
        event.Open();
        Play(3);
        TakePicture(c.picture);
        if (c.reached > 0) {
            EXPECT_FALSE(storey(c.reached - 1)->Find("plan")->Active());
            const Object& home = *storey(c.reached - 1);
            Tap(home.Parent()->Find("home")->Position());
            EXPECT_NE(home.Find("who2")->Active() ? home.Find("who2")->LocalScale().x : home.Find("guest")->LocalScale().x, 1) << "they look out";
        }
        // A complete tower has no storey after it, so the checks on the next one would look for a
        // row that doesn't exist.
        if (c.reached == 12) {
            EXPECT_TRUE(storey(11)->Find("roof")->Active());
            break;
        }
        EXPECT_TRUE(storey(c.reached)->Find("plan")->Active());
        EXPECT_TRUE(storey(c.reached)->Find("site")) << "that is where they build";
        // With no stars there is no wall. Otherwise it starts at 0.05 and grows by 0.9 of the
        // share reached, so half the stars fill 0.5 and a level nearly done stays below 0.95.
        EXPECT_NEAR(wall(c.reached), c.part > 0 ? 0.05f + 0.9f * float(event.run->starNum) / float(event.Needed()) : 0, 0.01f);
        EXPECT_EQ(wall(c.reached + 1), 0);
        Scene::Find("ElfContest")->Destroy();
        Play(1);
    }
}

TEST_F(StarEventTest, AnEndThatNobodySawIsSettledOnce) {
    StarEvent& event = Begin(101);
    event.Add(event.Needed(), {});
    // Asked after the first level is filled, so it is what the second level lacks, and thus what
    // finishing it will cost.
    int missing = event.Missing();
    Clock::Shift(3 * Clock::kDay);
    Enter();
    TimedEvent::EachSecond();
    Ledger before = Owned();
    Play(3);
    ASSERT_NE(Scene::Find("ElfContest"), nullptr);
    player().zuanShi = 1000;
    // With the pass, the paid row counts as well, so finishing the second level brings two gifts.
    event.run->isbuyJQ = true;
    TapOn("ElfContest/view/close");  // asks whether the second level is to be finished
    Play(1);
    TapOn("Gameover/view/buyBtn");
    Play(1);
    EXPECT_EQ(Scene::Find("CostDiamond/view/wares")->ChildCount(), 2) << "both of its gifts";
    TakePicture("star-level");
    TapOn("CostDiamond/view/goldbtn");
    Play(1);
    // Here each missing star costs one, but the whole never less than 10.
    EXPECT_EQ(player().zuanShi, 1000 - std::max(10, missing));
    EXPECT_EQ(event.run->nowLevel, 2);
    Play(3);
    EXPECT_EQ(Scene::Find("ElfContest"), nullptr) << "it pays and goes by itself";
    EXPECT_EQ(event.run->actState, State::Over);
    // Rewards are added up by item, because two of the four may be the same item and would else be
    // compared one at a time with the whole gain.
    Ledger won;
    for (int level : {0, 1})
        for (bool paid : {false, true})
            won[ToText(event.RewardOf(level, paid).itemId)] += event.RewardOf(level, paid).itemNum;
    for (const auto& [itemId, count] : won)
        EXPECT_EQ(Owned()[itemId] - before[itemId], count) << itemId;
    Ledger settled = Owned();
    // Another start after the settlement must neither pay again nor show the page again.
    Enter();
    Play(3);
    EXPECT_EQ(Owned(), settled);
    EXPECT_EQ(Scene::Find("ElfContest"), nullptr);
}

// Whoever has few minutes a day isn't told of everything.
TEST_F(StarEventTest, AnEndThatNobodySawDoesntKeepTheNextAway) {
    // Being static, the opener is registered once, even if the test is repeated in the same
    // process.
    static const bool s_opener = PopupQueue::AddOpener(-82, [](const DlgInfo&) { return DialogManager::Open("HelpDlg"); });
    ASSERT_TRUE(s_opener);
    auto see = [](const char* dialog) {
        // News keep a distance from one another, so each wait is long enough for the next dialog
        // in the queue.
        Play(32);
        ASSERT_NE(Scene::Find(dialog), nullptr) << dialog;
        Scene::Find(dialog)->Destroy();
    };
    StarEvent& merging = Begin(102);
    see("ElfContest");
    // A minute before the end another dialog asks for its turn, and it may come up until 600
    // seconds from now.
    Clock::Shift(merging.LeftTime() - 60);
    PopupQueue::AskFor({-82, 0}, Clock::Now() + 600);
    see("HelpDlg");
    // Now 102 is out of time and 103 gets a start. The page for the old end is shown first, and
    // the new event has to run soon after it is closed.
    Clock::Shift(60);
    Announce(103, {0});
    see("ElfContest");
    Play(2);
    EXPECT_EQ(Running(), StarEvent::Chest);
}

TEST_F(StarEventTest, WhoNeverTookPartIsSoldNothingAtItsEnd) {
    StarEvent& event = Begin(101);
    Play(3);
    Scene::Find("ElfContest")->Destroy();
    Play(1);
    Clock::Shift(3 * Clock::kDay);
    Play(32);
    ASSERT_NE(Scene::Find("ElfContest"), nullptr);
    EXPECT_FALSE(Scene::Find("ElfContest")->GetDown<RewardTrack>(true)->unlock) << "golden gifts only tell what they are";
    TapOn("ElfContest/view/close");
    Play(2);
    EXPECT_EQ(Scene::Find("Gameover"), nullptr);
    EXPECT_EQ(event.run->actState, State::Over);
    Enter();
    Play(3);
    EXPECT_EQ(Scene::Find("ElfContest"), nullptr);
}

TEST_F(StarEventTest, ACompleteTrackOffersThePassOnceMoreAndDoesNotBeginAgain) {
    StarEvent& event = Begin(101);
    Play(3);
    Scene::Find("ElfContest")->Destroy();
    Ledger before = Owned();
    // Needed changes with each level, so it is asked again for each of the twelve.
    while (event.run->nowLevel < 12)
        event.Add(event.Needed(), {});
    // No frame has passed since the stars were added, so Add itself must have paid these three;
    // they don't wait for a tap.
    EXPECT_EQ(Owned()["2078"] - before["2078"], event.run->m_buildActList[9]->rewardTili);
    EXPECT_EQ(Owned()["2015"] - before["2015"], 50);
    EXPECT_EQ(Owned()["2075"] - before["2075"], 20);
    event.Add(500, {});
    EXPECT_EQ(event.run->starNum, 0) << "nothing is left to fill";
    Play(2);
    Scene::Find("GetTili")->Destroy();  // what isn't taken there comes with the end
    Play(32);
    ASSERT_NE(Scene::Find("ElfContest"), nullptr);
    // Closing the page offers the pass, refusing it asks whether that is meant, and closing that
    // question brings the offer back. Refusing a second time ends the run without another
    // question.
    TapOn("ElfContest/view/close");
    Play(1);
    TapOn("VoucherPanel/view/close");
    Play(1);
    TapOn("RefusePromotion/view/close");
    Play(1);
    TapOn("VoucherPanel/view/close");
    Play(3);
    EXPECT_EQ(Scene::Find("RefusePromotion"), nullptr) << "it was asked once";
    EXPECT_EQ(event.run->actState, State::Over);
    EXPECT_FALSE(event.AnyReady());
    // The list still holds the start that was played, and that one must not begin a second run. A
    // new start, one full length later, may.
    EXPECT_EQ(Running(), 0) << "the same start was played";
    Clock::Shift(event.GetPlan().length);
    Announce(101, {0});
    EXPECT_EQ(Running(), 101);
}

TEST_F(StarEventTest, WhoHasJustComeIsOfferedThePassWithoutASecondQuestion) {
    StarEvent& event = Begin(101);
    while (event.run->nowLevel < 12)
        event.Add(event.Needed(), {});
    Enter();
    // The page comes up here as part of the welcome. Refusing the pass then leads straight to the
    // end, without the question that follows in the test above.
    PopupQueue::GreetAgain();
    Scene::Find<PopupQueue>()->Welcome();
    Play(3);
    TapOn("ElfContest/view/close");
    Play(1);
    ASSERT_NE(Scene::Find("VoucherPanel"), nullptr);
    TapOn("VoucherPanel/view/close");
    Play(1);
    EXPECT_EQ(Scene::Find("RefusePromotion"), nullptr);
    Play(3);
    EXPECT_EQ(event.run->actState, State::Over);
}

TEST_F(StarEventTest, InItsLastHoursThePassIsSoldForWhatWasReached) {
    StarEvent& event = Begin(101);
    Play(3);
    Scene::Find("ElfContest")->Destroy();
    Clock::Shift(event.LeftTime() - 60);
    // With a minute left and no level reached, the pass would bring nothing, so it isn't sold. One
    // filled level changes that, and the offer then lists that level's single reward.
    EXPECT_FALSE(event.SellsPass());
    event.Add(event.Needed(), {});
    Play(2);
    Scene::Find("GetTili")->Destroy();
    event.Open();
    Play(1);
    TapOn("ElfContest/view/btns/passBtn");
    Play(1);
    ASSERT_TRUE(Scene::Find("VoucherPanel"));
    EXPECT_EQ(Scene::Find("VoucherPanel/view/rewards")->ChildCount(), 1);
    TakePicture("late");
    TapOn("VoucherPanel/view/close");
    Play(1);
    TapOn("ElfContest/view/close");
    Play(1);
}

TEST_F(StarEventTest, FinishingALevelHasItsPrice) {
    struct Case { int id, missing, price; };
    // The prices for 102, 105 and 107 fit a tenth of the missing stars, rounded down and held
    // between 10 and 350: 239 gives 23, 50 gives 10 instead of 5, and 4000 gives 350 instead of
    // 400. For 101 a star costs one, with the same least price.
    for (const Case& c : {Case{101, 5, 10}, {105, 50, 10}, {102, 1000, 100}, {107, 239, 23}, {107, 4000, 350}}) {
        auto level = std::make_shared<BuildActInfo>();
        // Three stars are there already, so the need is set 3 higher and exactly c.missing are
        // lacking.
        level->needStar = c.missing + 3;
        auto& event = StarEvent::Of(c.id);
        event.run->m_buildActList = {level};
        event.run->starNum = 3;
        EXPECT_EQ(event.PriceOfLevel(), c.price) << c.id << " " << c.missing;
    }
}
