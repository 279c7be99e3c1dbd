/*
 * Tries what brings new things into the zoo: bushes, chests, the wish box, the theatre, fireflies
 * and collected gifts. Most tests put a source on a cell, tap it and count what stands on the
 * board before and after. Whatever finds no room is kept in the saved state of its source, so the
 * counts are often taken again after a restart. Waiting times are passed by shifting the clock,
 * with some frames after it where the running scene has to notice. The last test plays many visits
 * in a row to see that the sources suffice.
 */
#include "ZooVisit.h"

#include "engine/draw/View.h"
#include "engine/input/Input.h"
#include "game/board/ItemSprite.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/land/ItemButton.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemInfoBar.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/maps/zoo/ZooMagicItem.h"
#include "game/maps/zoo/ZooMainUI.h"
#include "game/maps/zoo/ZooPrefabItem.h"
#include "game/ui/OpenBoxDlgNew.h"

namespace {
// What gives the zoo new things to merge
class ZooSources : public ZooVisit {
protected:
    // The cell where a bush stands from the beginning.
    static constexpr Cell bushPlace{-7, 9};
    // In seconds: a bush needs three hours to bear again, the theatre a day.
    static constexpr int growing = 10800, day = 86400;

    void SetUp() override {
        ZooVisit::SetUp();
        Settle();
    }
    static void TapAt(Cell cell) { Tap(Board().GetItemByLoacl(cell)); }
    // It is enough that one label anywhere below the object begins with the text, so whatever
    // follows it doesn't matter. The object must be there.
    static bool Says(const char* part, const std::string& text) {
        const auto said = Scene::Find(part)->AllDown<Label>();
        return std::ranges::any_of(said, [&](const Label* label) { return label->GetText().starts_with(text); });
    }
    static size_t Count(const std::string& itemId) { return Board().GetItemListById(itemId).size(); }
    // Sets statues until just the given number of open cells is free. With 40 open cells and free
    // = 2 it stops at 38 things. A failed ASSERT leaves only this function, and the test goes on.
    static void Fill(size_t free) {
        while (Map().m_openDic.Count() > Things() + free && Map().hasIdleTile())
            ASSERT_TRUE(Board().CreateItemByItemId("3480", bushPlace.Key(), {}));
    }
};
}

TEST_F(ZooSources, ABushBearsAgainAndAgainAlsoAfterAKill) {
    ASSERT_EQ(At(bushPlace), "3120");
    for (int harvest = 1; harvest <= 5; ++harvest) {
        size_t before = Things();
        TapAt(bushPlace);
        EXPECT_GE(Things(), before + (harvest == 1 ? 3 : 6)) << "the first grew before there were rabbits";
        // Counted again after the harvest, so that the tap on the resting bush has its own
        // starting point.
        before = Things();
        // The fifth harvest uses the bush up, so there is no rest to wait for and the checks below
        // find its successor.
        if (harvest == 5)
            break;
        Enter();
        TapAt(bushPlace);
        EXPECT_EQ(Things(), before) << "it rests";
        Clock::Shift(growing);
        Frames(90);
    }
    EXPECT_EQ(At(bushPlace), "3120") << "a new one grows where it stood";
    EXPECT_EQ(Zoo().GetZooFarmStateInfo(bushPlace.Key())->clickTimes, 0);
    // There are as many states as bushes, so the old bush has left none behind.
    EXPECT_EQ(Zoo().zooFarmStateList.size(), Board().GetItemListById("3120").size());
}

TEST_F(ZooSources, WhatFindsNoRoomWaits) {
    // The chest comes before the board is filled, as it needs a cell of its own.
    Put("3180", {-3, -5});
    // A first harvest brings at least three things, so two free cells can't take them all.
    Fill(2);
    TapAt(bushPlace);
    auto left = Zoo().GetZooFarmStateInfo(bushPlace.Key())->dropItemList;
    EXPECT_FALSE(left.empty());
    Enter();
    // What waits is the same after the restart, neither lost nor drawn anew.
    EXPECT_EQ(Zoo().GetZooFarmStateInfo(bushPlace.Key())->dropItemList, left);
    TapAt(bushPlace);
    EXPECT_EQ(Zoo().GetZooFarmStateInfo(bushPlace.Key())->dropItemList, left) << "the board is full";

    // A chest that was opened meanwhile isn't drawn anew.
    TapAt({-3, -5});
    ASSERT_EQ(Zoo().boxStateList.size(), 1u);
    auto inside = Zoo().boxStateList[0]->dropList;
    Enter();
    ASSERT_EQ(Zoo().boxStateList.size(), 1u);
    EXPECT_EQ(Zoo().boxStateList[0]->dropList, inside);
    // The statues go, and there is room for all that waits in the chest.
    for (Object* statue : Board().GetItemListById("3480"))
        statue->Send("DestroyItem");
    size_t before = Things();
    TapAt({-3, -5});
    // The chest itself vanishes with its last thing: five things inside make the board four
    // richer.
    EXPECT_EQ(Things(), before + inside.size() - 1);
    EXPECT_TRUE(Zoo().boxStateList.empty());
}

TEST_F(ZooSources, AChestWaitsForTheFamiliesThatItIsMeantFor) {
    const Cell place{-3, -5};
    Put("3230", place);
    TapAt(place);
    EXPECT_EQ(At(place), "3230") << "no red animals yet";
    const std::string says = "Opens at zoo level 5.";
    EXPECT_TRUE(Says("PrefabUITips", says));
    ItemInfoBar::Tell(Board().GetItemByLoacl(place)->Get<BaseItem>());
    EXPECT_TRUE(Says("ui/itemInfo", says));
    // The family of 4811 is what the chest waits for. Once it counts as active, the same tap opens
    // the chest.
    Zoo().AddActiveAnimalType(GameModelManager::Instance().ZooZooInfo().Get(4811)->type);
    size_t before = Count("4811");
    TapAt(place);
    EXPECT_GT(Count("4811"), before);
}

TEST_F(ZooSources, AChestTellsWhatToExpectBeforeItOpens) {
    struct Case { const char* chest; std::vector<std::string> counts; const char* more; };
    constexpr int kGreen = 3241, kBlue = 3242;
    const Cell place{-3, -5};
    // With this family in the zoo the chests have two colours to offer, which is why two counts
    // are expected of some of them.
    Zoo().AddActiveAnimalType(GameModelManager::Instance().ZooZooInfo().Get(4411)->type);
    for (const auto& [chest, counts, more] : {Case{"3170", {"x5-6", "x1-2"}, "ZooBoxListPanel"}, Case{"3190", {"x1-2", "x3-4"}, "ZooBoxListPanel"},
                                              Case{"3211", {"x21", "x9", "x6"}, nullptr}, Case{"3240", {"x2-3"}, nullptr},
                                              Case{"3241", {}, "ZooColorBoxDesc"}}) {
        SCOPED_TRACE(chest);
        // Taken before the chest is put down, hence the one more at the end of the round.
        const size_t before = Things();
        Put(chest, place)->Get<BaseItem>()->ClickPrefaItem();
        Frames(40);
        auto dialog = Scene::Find<OpenBoxDlgNew>();
        ASSERT_TRUE(dialog);
        std::vector<std::string> shown;
        for (Object* bubble : dialog->Owner().Find("view/typelist0/content")->Children())
            if (bubble->Shown())
                shown.push_back(bubble->At<Label>("num").GetText());
        EXPECT_EQ(shown, counts) << "red ones don't live here yet";
        TakePicture(std::string("zoochest") + chest);
        EXPECT_EQ(dialog->Owner().Find("view/helpBtn")->Active(), more != nullptr);
        if (more) {
            dialog->ClickHelp();
            Frames(40);
            ASSERT_TRUE(Scene::Find(more));
            // Compared as a string, because two equal literals needn't have the same address.
            if (more == std::string("ZooBoxListPanel")) {
                size_t named = 0;
                for (const Object* colour : Scene::Find("ZooBoxListPanel/view/list/content")->Children())
                    named += size_t(colour->Find("items")->ChildCount());
                // The list names each animal of the two colours that live here, and so as many as
                // both colour lists hold together.
                EXPECT_EQ(named, Zoo().GetColorBoxList(kGreen).size() + Zoo().GetColorBoxList(kBlue).size()) << "nobody else comes out";
                TakePicture(std::string("zoolist") + chest);
                Input::Press(0, View::ToScreen(Scene::Find("ZooBoxListPanel/view/opens/boxes")->ChildAt(0)->Position()));
                Frames(2);
                Input::Release(0);
                Frames(2);
                // The chest's dialog and the list are the two. A touch on a box inside the list
                // mustn't open a third.
                EXPECT_EQ(Scene::FindAll<BaseDialog>().size(), 2u) << "it doesn't explain itself again";
            }
            Scene::Find(more)->Destroy();
        }
        dialog->CloseAction();
        Frames(40);
        EXPECT_EQ(Things(), before + 1) << "whoever only looks keeps it";
        // The cell has to be empty for the next chest.
        Board().GetItemByLoacl(place)->Send("DestroyItem");
        Frames(2);
    }
}

TEST_F(ZooSources, AWishBoxHoldsTheChosenAnimal) {
    Put("3241", {-3, -5});
    size_t before = Count("4011");
    TapAt({-3, -5});
    Frames(30);
    auto dialog = Scene::Find<OpenBoxDlgNew>();
    ASSERT_TRUE(dialog);
    dialog->ClickCallBack(4011, 15);
    // Some of the 15 may find no room and wait in the state of the box, so both places are added
    // up.
    EXPECT_EQ(Count("4011") + (Zoo().boxStateList.empty() ? 0 : Zoo().boxStateList[0]->dropList.size()), before + 15);
}

TEST_F(ZooSources, TheTheatrePlaysThreeTimesAndTheLastStarStays) {
    const Cell place{-3, -5};
    Put("3244", place);
    for (int evening = 1; evening <= 3; ++evening) {
        size_t before = Things();
        TapAt(place);
        // The first two evenings add one thing each. On the third the star takes the place of the
        // theatre, and the number stays the same.
        EXPECT_EQ(Things(), before + (evening < 3));
        if (evening == 3)
            break;
        Enter();
        TapAt(place);
        EXPECT_EQ(Things(), before + 1) << "until tomorrow";
        Clock::Shift(day);
    }
    // Which of the two stars it is may differ from run to run.
    EXPECT_TRUE(At(place) == "4813" || At(place) == "4823") << At(place);
}

TEST_F(ZooSources, WhatNeedsAWordIsExplained) {
    Zoo().AddUnlockType(4);
    // The land was unlocked behind the scene's back, so the zoo is entered again to build it.
    Enter();
    EXPECT_TRUE(ZoomMapCtl::IsUnderSpell({-8, 3}));
    EXPECT_FALSE(ZoomMapCtl::IsUnderSpell({-5, 5})) << "waits for a grown monkey";
    Tap(Put("3420", {-5, -2}));
    Scene::Find<ItemButton>()->Click();
    Frames(30);
    EXPECT_TRUE(Scene::Find("StatueDialog"));
    TakePicture("hedge");
}

TEST_F(ZooSources, WhoWaitsForTheirLandIsGrey) {
    Zoo().AddUnlockType(4);
    Enter();
    int waiting = 0;
    for (Object* item : Board().Owner().Children())
        if (auto picture = item->Get<ItemSprite>()) {
            // Whatever stands on land that isn't open yet can't be moved, so a missing BaseMoveCtl
            // tells who waits. Grey must go with it in both directions.
            const bool waits = item->Get<BaseMoveCtl>() == nullptr;
            EXPECT_EQ(picture->GetLook() == Look::Grey, waits) << item->Name();
            waiting += waits;
        }
    // Without anybody waiting the loop would prove little.
    EXPECT_GT(waiting, 0);
    View::Main()->Owner().SetPosition(ZoomMapCtl::MiddleOf(4) + Vec3(0, 0, -10));
    TakePicture("zoowaits");
}

TEST_F(ZooSources, AFingerFindsWhatItIsMeantFor) {
    // Brings the place into view first and then presses on the screen itself, so that whatever
    // lies on top there gets the touch, as with a real finger.
    auto tap = [](Vec3 place) {
        EventManager::dispatchEvent(EventType::MOVECAMERA, place);
        Frames(90);
        Input::Press(0, View::ToScreen(place));
        Frames(2);
        Input::Release(0);
        Frames(30);
    };
    auto sign = Scene::Find("Grid/yun2");
    ASSERT_TRUE(sign);
    tap(sign->Position());
    ASSERT_TRUE(Scene::Find("ZooHabitatPanel")) << "the sign over the rabbits' open meadow tells whom it waits for";
    Settle(1);

    // The firefly hovers over land that still lies in mist, and both could answer the tap. Only
    // the firefly may.
    ZooMagicItem::Create(Zoo().GrantMagic(3), Board());
    tap(Scene::Find<ZooMagicItem>()->Owner().Position());
    EXPECT_FALSE(Scene::Find("PrefabUITips")) << "no word about the mist while the wand works on it";
}

TEST_F(ZooSources, AFireflyOpensItsLandWhenItHasLanded) {
    const Cell land{-8, 3};
    // A failed ASSERT in here ends only the tap, not the test.
    auto tap = [] {
        auto firefly = Scene::Find<ZooMagicItem>();
        ASSERT_TRUE(firefly);
        Touch finger;
        finger.screen = {600, 300};
        firefly->OnPress(finger);
        finger.phase = Phase::Ended;
        firefly->OnRelease(finger);
        Frames(30);
    };
    Zoo().GrantMagic(3);
    Enter();
    tap();
    // Half a second after the tap it is still on its way, and the land stays closed.
    EXPECT_EQ(At(land), "no land");
    Enter();  // killed while it flies
    // The flight was cut short, so the firefly has to be there again after the restart and can be
    // tapped a second time.
    tap();
    Frames(60);
    EXPECT_NE(At(land), "no land");
    Enter();
    EXPECT_FALSE(Scene::Find<ZooMagicItem>());
    EXPECT_NE(At(land), "no land");
    // A land that has had its magic is granted none again.
    EXPECT_FALSE(Zoo().GrantMagic(3)) << "once";
}

TEST_F(ZooSources, ALessonWaitsForARipeBush) {
    // The harvest sends the bush to rest, and the lesson is marked as still to be given.
    TapAt(bushPlace);
    Store::SetInt("zooBushGuide", 1);
    Enter();
    View::Main()->Owner().SetPosition(Grid::Centre(bushPlace) + Vec3(0, 0, -10));
    Settle(3);
    EXPECT_FALSE(Scene::Find("guideMask")) << "a tap would only bring a price";
    Clock::Shift(growing);
    Frames(180);
    EXPECT_TRUE(Scene::Find("guideMask"));
}

// Its own land may be far away by then.
TEST_F(ZooSources, WhoIsAskedForGiftsHearsOfTheBushWhenOneIsRipe) {
    constexpr int kStory = 2340, kCollectGifts = 18;
    struct Heard : Living {
        // Adds 1 for the story in question and 0 for any other.
        void Story(const EventData& event) { times += event.data.To<int>() == kStory; }
        int times = 0;
    } heard;
    EventManager::addEventListener(EventType::PLAYSTORY, {&heard, &Heard::Story});
    auto& tasks = DailyTaskModel::Instance().dailyStateInfo->m_dailyTaskList;
    // The list is replaced by a single running task, so nothing but the wish for gifts can set off
    // the story.
    tasks = {std::make_shared<DailyTaskInfo>()};
    tasks[0]->taskId = kCollectGifts;
    tasks[0]->isReward = Goal::Running;
    TapAt(bushPlace);
    Store::SetInt("zooBushGuide", 0);
    Enter();
    Settle(3);
    EXPECT_EQ(heard.times, 0) << "there is nothing to collect yet";
    Clock::Shift(growing);
    Frames(240);
    EXPECT_EQ(heard.times, 1);
    Settle();
    Enter();
    // A restart doesn't tell it again, though the task is still running.
    EXPECT_EQ(heard.times, 1) << "once";
    // The model is shared by the whole program, so the task is taken out for whoever comes next.
    tasks.clear();
}

TEST_F(ZooSources, CollectedGiftsBecomeChests) {
    // Looks at the first airship only, and gives an empty list if there is none.
    auto cargo = [] { return Zoo()._airList.Count() ? Zoo()._airList.begin()->second : std::vector<int>(); };
    auto click = [] { Scene::Find<ZooMainUI>()->OnClickedGiftBtn(); };
    click();
    EXPECT_TRUE(cargo().empty()) << "nothing was collected";
    Zoo()._level = 5;
    EventManager::dispatchEvent(EventType::ZOOTEXTCHANGE);  // the button comes
    Frames(5);
    Tap(Put("3150", {-3, -5}));
    Frames(5);
    EXPECT_TRUE(Scene::Find("Canvas/buttonArrow")) << "that is where the first one went";
    // The gift needs a moment to fly to the button before it counts.
    Frames(90);
    EXPECT_EQ(Zoo()._giftCount, 1);
    click();
    EXPECT_EQ(cargo(), std::vector{3240}) << "the first is cheap";
    Enter();
    EXPECT_EQ(cargo(), std::vector{3240});
    EXPECT_EQ(Zoo()._giftCount, 0);
    Zoo()._airList.Clear();
    Zoo().SetGiftCount(32);
    const Vec3 rabbit = Board().GetItemByItemId("4011")->Position();
    View::Main()->Owner().SetPosition(rabbit);
    click();
    click();
    // The second chest joins the first on the same airship instead of bringing another.
    EXPECT_EQ(cargo(), (std::vector{3240, 3240}));
    Frames(120);
    for (const FeiJIItem* airship : Scene::FindAll<FeiJIItem>()) {
        const Vec3 away = airship->Owner().Position() - rabbit;
        // Far enough to one side, or far enough above or below, is enough to leave the rabbit in
        // sight.
        EXPECT_TRUE(std::abs(away.x) > 1.2f || std::abs(away.y) > 1.4f) << "it stands before what the player looks at";
    }
    // The two chests cost 15 gifts each: 32 less 30 leaves 2.
    EXPECT_EQ(Zoo()._giftCount, 2);
}

// Three hours pass again and again; whoever taps and merges what there is always finds something new.
TEST_F(ZooSources, ThereIsAlwaysSomethingToMerge) {
    constexpr int kVisits = 60, kPatience = 3;
    // What can be merged from the start is used up first, so that the visits live on what the
    // sources bring.
    MergeAll();
    int idle = 0;
    for (int visit = 0; visit < kVisits; ++visit) {
        Clock::Shift(growing);
        Enter();
        Settle(2);
        for (const char* source : {"3120", "3150", "3170", "3211", "3240"})
            for (const Ref<Object>& item : Standing(source))
                if (item)
                    Tap(item);
        Frames(30);
        // Only three visits in a row without a merge fail, as one may well find nothing that fits.
        idle = MergeAll() > 0 ? 0 : idle + 1;
        ASSERT_LT(idle, kPatience) << "visit " << visit << ", level " << Zoo().ShownLevel() << ", " << Things() << " things on "
                                   << Map().m_openDic.Count() << " cells";
    }
    EXPECT_GT(Zoo().ShownLevel(), 4);
}
