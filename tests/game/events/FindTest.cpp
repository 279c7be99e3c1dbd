/*
 * Plays events by pressing the "Find" on their page and doing what the arrow, a child named
 * "jianTou", then points at. Begin clears the land and starts a run, GoOn uses up what was won,
 * Press gives the item id below the arrow, Follow works on that thing and End lets the time run
 * out. OpenEachPage wraps this cycle around a callback, so that tests can put hindrances between
 * the opening of a page and its button. The events are singletons and share one board, so whatever
 * a step puts there has to be removed before the next event.
 */
#include "engine/widgets/Button.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FloatingPoints.h"
#include "game/calendar/Trail.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/events/balloons/BalloonEvent.h"
#include "game/events/cakes/MergeCakeEvent.h"
#include "game/events/candy/CandySprintEvent.h"
#include "game/events/chestnuts/WhackMoleEvent.h"
#include "game/events/christmas/ChristmasEvent.h"
#include "game/events/dice/DiceEvent.h"
#include "game/events/drinks/MakeDrinkEvent.h"
#include "game/events/festival/StreetEvent.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/events/fishing/FishEvent.h"
#include "game/events/forge/ForgeEvent.h"
#include "game/events/ice/KnockIceCubesEvent.h"
#include "game/events/missions/MissionEvent.h"
#include "game/events/missions/MissionSite.h"
#include "game/events/rescue/RescueEvent.h"
#include "game/events/tavern/BeerGameEvent.h"
#include "game/land/KanFaItem.h"
#include "game/land/KanFaModel.h"
#include "tests/game/calendar/EventTest.h"
#include "tests/game/play/EagerPlayer.h"

namespace {
// The using lines make these helpers public here, so FindTest, which descends from EagerPlayer,
// can call them as static functions.
struct Calendar : EventTest {
    using EventTest::Announce;
    using EventTest::Quiet;
};

// Somebody who does only what the events' "Find" says
class FindTest : public EagerPlayer {
protected:
    void SetUp() override {
        EagerPlayer::SetUp();
        player().playerLevel = 12;
        player().isopenFollow = true;
        GameData::Instance().playInfo.Save();
        for (int area : {3, 4, 5})
            Scene::Find<GridManager>()->OpenMapByType(area);
        Calendar::Quiet();
    }
    static ItemCreateManager& Board() { return *ItemCreateManager::Instance(); }
    // On a land on which nothing merges
    static bool Begin(const TimedEvent& event) {
        // Whatever has a composeId could be merged and might draw the arrow away from a source.
        // Tests that want a merge put their things down after Begin.
        for (Object* item : Board().Where([](const MapTileInfo&, const ItemInfo& info) { return !info.composeId.empty(); }))
            item->Send("DestroyItem");
        Calendar::Announce(event.GetPlan().ids.front(), 0, "0,1,5");
        CommondInfo::activityDic.Clear();
        Calendar::Quiet();
        // False when the event did not open, for instance for want of a condition; the loops over
        // all events then go on without End.
        return event.IsOpen();
    }
    static void End(const TimedEvent& event) {
        Clock::Shift(event.LeftTime() + 1);
        Calendar::Quiet();
        // Follow takes a cell with a build entry for a building site, so an entry left by one
        // event would mislead the next.
        BuildModel::Instance().m_buildList.clear();
    }
    // Some sleep until stamina is spent, and their sources come later.
    static void Wake(const TimedEvent& event) {
        constexpr const char *kStall = "11401", *kPresents = "11201";
        Hooks::tiLiSpent(MapKind::Main, 20);
        // Each event has a single instance, so comparing addresses is enough to tell which one
        // this is.
        if (&event == &StreetEvent::Instance())
            Put({kStall});
        if (&event == &ChristmasEvent::Instance())
            Put({kPresents});
    }
    static void OpenEachPage(const std::function<void(TimedEvent& event, Object& page)>& act) {
        for (TimedEvent* event : TimedEvent::All()) {
            SCOPED_TRACE(event->GetPlan().dialog);
            if (event->GetPlan().ids.empty() || !Begin(*event))
                continue;
            Wake(*event);
            GoOn(*event);
            // Frames pass before the page is used, and it may be gone by then, so it is held by
            // Ref and tested again.
            const Ref<Object> page = event->Open();
            Frames(60);
            if (page)
                act(*event, *page);
            End(*event);
        }
    }
    // With its "Find"; that of a fire or a ship says "Start". Returns how many events have one.
    static int OnEachPage(const std::function<void(Button& find)>& act) {
        int events = 0;
        OpenEachPage([&](TimedEvent& event, Object& page) {
            const bool isMission = dynamic_cast<MissionEvent*>(&event);
            if (Button* find = isMission ? &page.At<Button>("view/act") : Saying(page, {Texts::find})) {
                act(*find);
                ++events;
            }
        });
        return events;
    }
    // Nothing is said then. Returns how many lead to where a tap would be refused.
    static int CloseEachPage(const std::function<void()>& hinder) {
        int refused = 0;
        OpenEachPage([&](TimedEvent&, Object& page) {
            // The page is already open here, so the full land or the busy workers are met by its
            // closing and not by its opening.
            hinder();
            page.Get<BaseDialog>()->CloseAction();
            Frames(180);
            EXPECT_FALSE(Scene::Find("Canvas/PrefabUITips"));
            const Object* thing = PointedAt();
            // Adds one when the arrow is on a map item that lacks room. Without an arrow there is
            // no thing to ask, hence the test before it.
            refused += thing && thing->Get<BaseItem>()->LacksRoom();
            // Frees the land and the workers again, or the next event would begin with this
            // hindrance.
            RemoveHouses();
        });
        return refused;
    }
    // The item must lie on the board already, since the result of the search is used unchecked.
    static std::string CellOf(const std::string& item) { return Board().GetItemByItemId(item)->Get<BaseItem>()->Tile()->localPos; }
    static void Put(const std::vector<std::string>& items) {
        // A failed ASSERT leaves Put alone; the calling test goes on, so look at the first failure
        // in the log.
        for (const std::string& item : items)
            ASSERT_TRUE(Board().CreateItemByPosition(item, {})) << item;
    }
    // Finds arrows on board items. One above floating points or above the mission source gives
    // null here, which is why PlayFor looks at those two itself.
    static Object* PointedAt() {
        for (Object* item : Board().Where([](const MapTileInfo&, const ItemInfo&) { return true; }))
            if (item->Find("jianTou"))
                return item;
        return nullptr;
    }
    static Button* Saying(const Object& page, std::initializer_list<int> texts) {
        // The order of the texts is the order of preference: with {claim, find} a button that says
        // "claim" wins even if one that says "find" comes earlier on the page.
        for (int text : texts)
            for (Button* button : page.AllDown<Button>())
                for (const Label* label : button->Owner().AllDown<Label>())
                    if (label->GetText() == Texts::Of(text))
                        return button;
        return nullptr;
    }
    // Does what the thing below the arrow is there for.
    static void Follow(Ref<Object> thing) {
        // Row and cell are kept before anything is touched, because building, merging or tapping
        // can remove the thing.
        const Rec<ItemInfo> info = thing->Get<BaseItem>()->Info();
        const std::string cell = thing->Get<BaseItem>()->Tile()->localPos;
        LookAt(thing->Position());
        Frames(2);
        // A site is asked for first: what stands on it may have a composeId too, but it waits for
        // a builder and not for a merge.
        if (BuildModel::Instance().GetBuildinfoByLocalPos(cell)) {
            Build();
        } else if (!info->composeId.empty()) {
            m_wished = {info->itemId};
            const int before = Board().GetItemNumById(info->itemId);
            // One move need not complete the merge, so it goes on until the number of these items
            // changes, with 12 moves as the limit if it never does.
            for (int moves = 0; moves < 12 && Board().GetItemNumById(info->itemId) == before; ++moves)
                Merge();
        } else {
            Tap(thing);
            // The tap may have opened one of two tips, each with its own button to begin. The
            // thing can also be gone after the tap, so it is tested each time.
            for (const char* begin : {"CaiJiTips/view/btn", "SetOffUI/view/collbtn"})
                if (auto button = thing ? thing->Find(begin) : nullptr)
                    Tap(button);
            Clock::Shift(30);
            Frames(90);
            // Looks by cell and not by thing, as the work may have put something else there. A
            // source that has finished needs this second tap to give its harvest.
            if (Object* full = Board().GetItemByLocal(cell); full && full->Get<KanFaItem>())
                Tap(full);
        }
    }
    // What has been won is used up, and nothing stands before the next page.
    static void GoOn(TimedEvent& event) {
        Celebrate();
        ItemPanel::CloseAny();
        // Filled up before each page, so that work on the land does not stop for want of stamina.
        player().tiLi = 1000;
        // Steps or windows that can still be paid for are taken now; otherwise the page could
        // offer those instead of a search.
        if (auto* trail = dynamic_cast<Trail*>(&event))
            while (trail->CanStep())
                trail->Step();
        if (auto* house = dynamic_cast<CandySprintEvent*>(&event))
            while (house->CanOpenWindow())
                house->OpenWindow(*house->NextWindow());
    }
    // Gives "-" when no board item has the arrow, so that a comparison with an expected id fails
    // with readable text.
    static std::string Press(Button& button) {
        button.Click();
        Frames(60);
        while (Scene::Find("itemParent/standchute"))  // it comes down first
            Frames(30);
        const Object* thing = PointedAt();
        return thing ? thing->Get<BaseItem>()->Info()->itemId : "-";
    }
    // Its pages until it has brought points; gives what they led to.
    static std::string PlayFor(TimedEvent& event) {
        constexpr int kMost = 100;
        const auto begun = event.Goal();
        std::string way;
        // Ends as soon as the goal differs from its value at the start, whichever way it moved.
        // The limit of 100 pages stops an event whose search never brings points.
        for (int pages = 0; pages < kMost && event.Goal() == begun; ++pages) {
            GoOn(event);
            Object* page = event.Open();
            Frames(60);
            // What can be claimed goes before searching. If neither text is on the page, the
            // button at "view/act" is pressed.
            Button* press = Saying(*page, {Texts::claim, Texts::find});
            way += " " + Press(press ? *press : page->At<Button>("view/act"));
            const auto floating = Scene::FindAll<FloatingPoints>();
            const auto source = Scene::Find<MissionSource>();
            // The arrow can be on a board item, on floating points or on the mission source. They
            // are asked in this order, and one is followed per page.
            if (Object* thing = PointedAt())
                Follow(thing);
            else if (!floating.empty() && floating.front()->Owner().Find("jianTou"))
                floating.front()->Clicked();
            else if (source && source->Owner().Find("jianTou"))
                source->ClickTips();
        }
        return way;
    }
};
}

TEST_F(FindTest, WhoFollowsItGetsPointsInEachEvent) {
    int events = 0;
    for (TimedEvent* event : TimedEvent::All()) {
        const TimedEvent::Plan& plan = event->GetPlan();
        if (plan.ids.empty())
            continue;
        SCOPED_TRACE(plan.dialog);
        if (!Begin(*event))
            continue;
        Hooks::tiLiSpent(MapKind::Main, 20);  // which wakes those that sleep
        if (auto* bar = dynamic_cast<MakeDrinkEvent*>(event))
            bar->Make(0);  // for the first guest all is there
        GoOn(*event);
        const Ref<Object> page = event->Open();
        Frames(60);
        if (page && (Saying(*page, {Texts::find}) || dynamic_cast<MissionEvent*>(event))) {  // a fire's says "Start"
            const auto begun = event->Goal();
            const std::string way = PlayFor(*event);
            EXPECT_NE(event->Goal(), begun) << way;
            ++events;
        }
        End(*event);
    }
    // An exact number, because an event that does not open or loses its button is skipped silently
    // in the loop.
    EXPECT_EQ(events, 17);
}

// Wherever an event's things come from, somebody has to work for them.
TEST_F(FindTest, WhileAllWorkersAreBusyItLeadsToTheOneWhoIsDoneFirst) {
    const int events = OnEachPage([&](Button& find) {
        // The workers become busy after the page was opened, so the button has to look at the land
        // when it is pressed.
        KeepAllBusy();
        EXPECT_EQ(Press(find), kHouse);
        RemoveHouses();
    });
    EXPECT_EQ(events, 16);
}

// The source is full, and a tap there would only say that nothing fits.
TEST_F(FindTest, OnAFullLandItLeadsToAMergeInsteadOfAFullSource) {
    const int events = OnEachPage([&](Button& find) {
        // These three go down before the land is filled: afterwards Put would find no cell, and no
        // merge would be certain to exist.
        Put({"60", "60", "60"});
        FillLand();
        const std::string led = Press(find);
        const Object* thing = PointedAt();
        // Which thing it leads to is left open, as another merge would do as well; it just must
        // not be one that lacks room.
        EXPECT_TRUE(thing && !thing->Get<BaseItem>()->LacksRoom()) << led;
        RemoveHouses();
    });
    EXPECT_EQ(events, 16);
}

TEST_F(FindTest, WhoOnlyClosesAPageHearsNothingOfRoom) {
    RecordProperty("refuses", "meant");
    // The pages may still lead to a full source when closed, and at least two do, but
    // CloseEachPage expects that no tip appears.
    EXPECT_GE(CloseEachPage(FillLand), 2) << "but is shown where it goes on";
}

TEST_F(FindTest, WhoOnlyClosesAPageIsSentNowhereWhileAllWorkersAreBusy) { CloseEachPage(KeepAllBusy); }

TEST_F(FindTest, WhatLiesThereComesBeforeTheSource) {
    // "lie" is put on the board, "leads" is the id expected below the arrow, "site" is put down as
    // a building site, and "full" is the finished yield of the thing named by "leads".
    struct Case {
        int event;
        std::vector<std::string> lie;
        const char *leads, *why;
        const char* site = "";
        const char* full = "";  // what waits in the stand
    };
    // The first three cases have the same three 10016. Alone they draw the arrow, but a site of
    // 10020 goes before them, and so does a stand with a finished 10011.
    const Case cases[]{
        {BalloonEvent::kId, {"10016", "10016", "10016"}, "10016", "three merge"},
        {BalloonEvent::kId, {"10016", "10016", "10016"}, "10020", "it only waits for a builder", "10020"},
        {BalloonEvent::kId, {"10016", "10016", "10016"}, BalloonEvent::kStand, "it only waits for a tap", "", "10011"},
        {BalloonEvent::kId, {"10016", "10016", "10022"}, BalloonEvent::kStand, "the wonder balloon is of an earlier fair"},
        {FireworksEvent::kId, {"2275", "2275", "2275", "2278", "2278", "2278"}, "2278", "these make a rocket at once"},
        {FishEvent::kId, {"10331", "10331", "10331"}, "10331", "a net has parts of big rods"},
        {ForgeEvent::kId, {"10711", "10711", "10711", "10711"}, ForgeEvent::kSmithy, "he asks for these as they are"},
        {ForgeEvent::kId, {"10711", "10711", "10711", "10711", "10711"}, "10711", "three can be spared"},
        {CandySprintEvent::kId, {"1960", "1960", "1960", "200", "200", "200"}, "200", "coins don't fill the jar"},
        {RescueEvent::kWhales, {"10425", "10425", "10425"}, "10425", "also while something smaller is missing"}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.why);
        TimedEvent& event = *TimedEvent::Of(one.event);
        Begin(event);
        // The smith asks for two of 10711. Of four, two are left over, too few for a merge, so the
        // arrow goes to him; of five, three are left and can merge.
        if (one.event == ForgeEvent::kId)
            ForgeEvent::Instance().run->curTask->need = "10711,2;10712,1";
        Put(one.lie);
        if (*one.site) {
            // The site has to lie on the board before CellOf can tell where its build entry
            // belongs.
            Put({one.site});
            BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById(one.site), CellOf(one.site));
        }
        if (*one.full) {
            KanFaStateInfo& work = *KanFaModel::Instance().GetKanFaStateInfo(CellOf(one.leads));
            work.state = KanFaStateInfo::Done;
            work.dropList = {one.full};
        }
        Calendar::Quiet();
        // Tasks that are already fulfilled are claimed first, so that the page has something left
        // to search for.
        if (auto* rescue = dynamic_cast<RescueEvent*>(&event))
            for (const auto& task : rescue->Tasks())
                rescue->ClaimTask(*task);
        const Object* page = event.Open();
        Frames(60);
        // Where a page has this part, the button is looked for inside it, since another one on the
        // page could say the same.
        const auto cares = page->Find("view/cares");
        Button* find = Saying(cares ? *cares : *page, {Texts::find});
        ASSERT_TRUE(find);
        EXPECT_EQ(Press(*find), one.leads);
        End(event);
    }
}

// They like orbs and coins, too.
TEST_F(FindTest, WhatNoEventGivesComesFromTheLand) {
    RescueEvent& whales = RescueEvent::Of(RescueEvent::kWhales);
    Begin(whales);
    // The wish is set by hand to something the whales' event does not give. First there is nothing
    // to merge, so the arrow leads to felling; with three 1900 there it leads to them.
    whales.run->curTaskItem = "1910";
    const auto find = [&] {
        Object* page = whales.Open();
        Frames(60);
        const std::string id = Press(page->At<Button>("view/act"));
        Calendar::Quiet();
        return id;
    };
    EXPECT_EQ(ItemRows::GetItemInfoById(find())->kindType, ItemInfo::Felling);
    Put({"1900", "1900", "1900"});
    EXPECT_EQ(find(), "1900");
}

TEST_F(FindTest, WhoLooksInVainForWhatStaminaBringsIsLedToWork) {
    // "use" is the message that the page gets when the player tries to use a piece.
    struct Case {
        TimedEvent& event;
        StaminaPieces& pieces;
        const char* use;
    };
    const Case cases[]{{DiceEvent::Instance(), DiceEvent::Instance().dice, "ClickDiceEvent"},
                       {MergeCakeEvent::Instance(), MergeCakeEvent::Instance().cakes, "ClickCakeBtn"},
                       {WhackMoleEvent::Instance(), WhackMoleEvent::Instance().hammers, "ClickShaken"},
                       {KnockIceCubesEvent::Instance(), KnockIceCubesEvent::Instance().hammers, "ClickIceCubesItem"}};
    for (const Case& one : cases) {
        SCOPED_TRACE(one.use);
        ASSERT_TRUE(Begin(one.event));
        // The first round just closes the page, the second tries to use a piece before that. With
        // no pieces held in both, the attempt alone makes the difference.
        for (bool looks : {false, true}) {
            const Ref<Object> page = one.event.Open();
            Frames(60);
            // Spends all that is held, so that the attempt below is in vain.
            one.pieces.Use(one.pieces.Held());
            if (looks)
                page->Send(one.use, 0);
            ItemPanel::CloseAny();
            page->Get<BaseDialog>()->CloseAction();
            Frames(60);
            const Object* thing = PointedAt();
            ASSERT_EQ(bool(thing), looks);
            if (looks) {
                EXPECT_EQ(thing->Get<BaseItem>()->Info()->kindType, ItemInfo::Felling);
            }
            Calendar::Quiet();
        }
        End(one.event);
    }
}

// A tree is full of what friends have harvested there.
TEST_F(FindTest, WhatWorkHasBroughtComesBeforeOtherWork) {
    Begin(BeerGameEvent::Instance());
    // Work is stored by cell, so the tree is put down first and its entry then set to finished
    // with one thing waiting.
    const auto fill = [](const char* tree, const char* thing) {
        Put({tree});
        KanFaStateInfo& work = *KanFaModel::Instance().GetKanFaStateInfo(CellOf(tree));
        work.state = KanFaStateInfo::Done;
        work.dropList = {thing};
    };
    fill("1290", "1710");
    // The waiting 1710 is no reason to go to this tree, unless Work is told to accept any harvest
    // by true. The mug in the next tree is one.
    EXPECT_NE(EventItems::Work()->Get<BaseItem>()->Info()->itemId, "1290");
    EXPECT_EQ(EventItems::Work(true)->Get<BaseItem>()->Info()->itemId, "1290") << "who wants to harvest it to the end";
    fill("1280", BeerGameEvent::kMug);
    EXPECT_EQ(EventItems::Work()->Get<BaseItem>()->Info()->itemId, "1280");
}
