/*
 * Plays the valley through from the first task to the last, and checks what survives a kill, when
 * gifts fly and how people turn as they walk. ValleyPlayer makes the decisions: Act tries the open
 * tasks, these lead through DoTask to WorkOn or Make, and Make notes in m_short what the board
 * lacks. When no task can be moved on, Act hands those notes to Gather, which sends somebody out
 * for them. The test drives this in a loop and moves the clock on when there is nothing to do.
 */
#include "ValleyVisit.h"

#include <algorithm>
#include <cstdio>

#include "engine/core/Lists.h"
#include "game/core/GameServerData.h"
#include "game/maps/valley/ExplorBoxItem.h"
#include "game/maps/valley/ExplorTargetCtl.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"

namespace {
// Does what the tasks ask for, and gathers what is missing for them.
class ValleyPlayer : public ValleyVisit {
protected:
    // Up to three smaller ones make one. When even the smallest are short, it remembers which.
    bool Make(int itemId, int count) {
        auto family = Config::GetSameTypeItems(itemId);
        auto at = std::ranges::find(family, ToText(itemId));
        // Suppose one item of the second size is wanted and two of the first are there. The inner
        // call asks for three, stands at the start of the family, notes the smallest id and fails,
        // and so does the outer call. Each level notes the id again, so it can appear more than
        // once. With three there, they are merged and the loop counts again.
        while (Have(itemId) < count) {
            if (at == family.begin() || !Make(ToInt(*(at - 1)), 3)) {
                m_short.push_back(ToInt(family.front()));
                return false;
            }
            Merge(ToInt(*(at - 1)), 3);
        }
        return true;
    }
    bool WorkOn(const ExplorSceneItemData& thing) {
        auto row = ExplorModel::RowOf(thing);
        Object& object = Thing(thing.itemindex).Owner();
        // Things that cost stamina are collected with one click and have no needs to look at. True
        // means that a click was sent, not that the work is done.
        if (row->needtili) {
            if (Ctl().openData->tili < row->needtili)
                return false;
            object.Send("ClickCollect");
            return true;
        }
        auto needs = row->GetNeedItems();
        // A need that was already delivered is clicked again only when the material is complete;
        // one that is still open is clicked once Make has put enough on the board. It returns
        // after the first click, so each call makes one step.
        for (int i = 0; i < int(needs.size()); ++i)
            if (ExplorModel::HasGot(thing, needs[size_t(i)]) ? ExplorModel::MaterialIsEnough(thing) : Make(needs[size_t(i)].itemId, needs[size_t(i)].itemNum)) {
                object.Send("ClickNeed", i);
                return true;
            }
        return false;
    }
    bool DoTask(const ExplorTaskConfig& task) {
        // What needitem means depends on the type: for tasks on things it selects the things in
        // the scene, for the others it is the item to make. Among the things, the first that
        // answers a tap decides the result.
        if (task.tasktype != ExplorTaskConfig::OnThings)
            return Make(ToInt(task.needitem), 1);
        for (const auto& thing : Model().GetOpneSceneDatas(ToInt(task.needitem)))
            if (Model().AnswersTap(*thing))
                return WorkOn(*thing);
        return false;
    }
    // What gives most for its stamina
    bool Gather(int itemId) {
        ExplorModel::Thing best;
        float least = 1e6f;
        for (const auto& thing : Model().explorData->sceneItemDatas) {
            auto row = ExplorModel::RowOf(*thing);
            auto items = Config::GetDropItems(row->dropid).items;
            // An item listed several times in the drops counts several times. A thing that costs 6
            // and lists it three times comes to 2 each and beats one that costs 4 and lists it
            // once. Testing gives first also avoids a division by zero, and on a tie the earlier
            // thing stays.
            auto gives = std::ranges::count(items, ToText(itemId));
            if (gives && row->needtili && Model().AnswersTap(*thing) && float(row->needtili) / float(gives) < least) {
                least = float(row->needtili) / float(gives);
                best = thing;
            }
        }
        return best && WorkOn(*best);
    }
    void TakeGifts() {
        // Rewards that are due are taken before the player acts, so that their stamina and items
        // count for this turn. The boxes are tried only when stamina has dropped below 25.
        Ctl().PayAll();
        for (int level = 0; level < ExplorOpenCtl::levels; ++level)
            if (Ctl().SprintState(level) == RewardCell::Ready) {
                Ctl().TakeSprint(level);
                Rewards::Grant({Ctl().SprintGift(level)});
            }
        if (Ctl().openData->tili < 25)
            for (auto* box : Scene::FindAll<ExplorBoxItem>())
                box->OnClickBoxTips();
    }
    bool Act() {
        // The notes belong to one turn. Old ones would send people out for things that have been
        // found since.
        m_short.clear();
        Board().Fetch({});
        if (!AnyFree())
            return false;
        auto tasks = Model().GetNoCompleteTask();
        auto isBig = [](const auto& task) { return Config::GetTaskConfig(task->taskid)->rewardscore == 20 && Config::GetTaskConfig(task->taskid)->tasktype != 1; };
        // Tasks worth 20 points whose type isn't 1 go to the end of the list, and both groups keep
        // their order. Smaller tasks thus get the first use of what lies on the board.
        std::ranges::stable_partition(tasks, [&](const auto& task) { return !isBig(task); });
        for (const auto& task : tasks)
            if (DoTask(*Config::GetTaskConfig(task->taskid)))
                return true;
        // Gather goes through WorkOn, which can reach Make, and Make appends to m_short. The loop
        // therefore walks over a copy.
        for (int itemId : std::vector(m_short))
            if (Gather(itemId))
                return true;
        return false;
    }
    static int CountDone() { return Model().CountDone(); }

    std::vector<int> m_short;
};
}

// Whoever plays on and on, and whoever comes for half an hour in the morning and in the evening
TEST_F(ValleyPlayer, EagerAndCasualPlayersBothWakeTheStone) {
    constexpr int64_t kHalfAnHour = 1800, kHalfADay = 43200;
    for (bool casual : {false, true}) {
        SCOPED_TRACE(casual);
        if (casual) {
            // The second player starts from nothing. The keys are part of the profile, which
            // Forget leaves alone, so they are set back separately.
            Forget();
            GameData::Instance().playInfo->explorkey = 0;
            Ctl().CreateOpenInfo();
            Enter();
        }
        const int64_t start = Ctl().openData->opentime;
        int64_t visit = Clock::Now();
        int seen = -1, parts = 0;
        // The limit is 432000 seconds, or five days, so a valley that can't be finished ends the
        // loop and fails the check of the tasks below.
        while (CountDone() < Config::CountTasks() && Clock::Now() - start < 432000) {
            Settle();
            TakeGifts();
            bool acts = Act();
            Pass(acts ? 1 : 5);
            if (!acts && AnyFree() && !casual)
                Clock::Shift(170);  // for the next point of stamina
            // A visit lasts 1800 seconds and the clock then jumps by 41400, so visits begin about
            // twelve hours apart.
            if (casual && Clock::Now() - visit > kHalfAnHour) {
                Clock::Shift(kHalfADay - kHalfAnHour);
                visit = Clock::Now();
            }
            if (int(Model().explorData->openareaids.size()) > parts) {
                parts = int(Model().explorData->openareaids.size());
                Settle();
                Pass(2);
                TakePicture("valley" + std::string(casual ? "_casual" : "") + ToText(parts));
            }
            // exchange stores the new count and returns the old one, so a line is printed only
            // after a turn in which the number of tasks changed.
            if (CountDone() != std::exchange(seen, CountDone()) && LookFolder())
                std::printf("%s: %d tasks after %.1f hours, %d stamina\n", casual ? "casual" : "eager", CountDone(),
                            double(Clock::Now() - start) / 3600, Ctl().openData->tili);
        }
        Pass(8);
        TakePicture("valley_end");
        std::printf("%s: done after %.1f hours\n", casual ? "casual" : "eager", double(Clock::Now() - start) / 3600);
        EXPECT_EQ(CountDone(), Config::CountTasks()) << "next: " << (Model().GetNoCompleteTask().empty() ? 0 : Model().GetNoCompleteTask()[0]->taskid);
        EXPECT_GE(parts, 6);
    }
}

// Sent out, at work, and with a thing half taken apart
TEST_F(ValleyVisit, NothingThatIsPaidIsLostWhenTheGameIsKilled) {
    Settle();
    const int ivy = 1;
    Thing(ivy).Owner().Send("ClickCollect");
    EXPECT_EQ(Ctl().openData->tili, 71);
    Frames(3);
    // Stamina was paid at the click and must be the same after the scene is loaded again, while
    // the ivy still stands and somebody has to finish the way.
    Enter();  // on the way there
    EXPECT_EQ(Ctl().openData->tili, 71) << "nobody pays twice";
    ASSERT_TRUE(Model().At(ivy));
    Pass(3);
    EXPECT_TRUE(Model().At(ivy)) << "they went on";
    Enter();  // at work
    Pass(12);
    EXPECT_FALSE(Model().At(ivy));
    EXPECT_EQ(Model().GetSceneItemData(ivy)->objid, 80002);
    EXPECT_EQ(Have(50005), 3);
    EXPECT_EQ(Done(1010), 1);
    EXPECT_EQ(Ctl().openData->score, 8) << "four for the stamina and four for the task";

    // The bridge is mended, and the mist behind it gone, before anybody sees it.
    Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>());
    Model().taskInfos.back()->taskid = 1050;
    Model().taskInfos.Save();
    const int bridge = 6;
    Put(50002, 4);
    Put(50006, 3);
    for (int need : {0, 1})
        Thing(bridge).Owner().Send("ClickNeed", need);
    // Both needs were delivered in full, so none of the four and three pieces may remain on the
    // board.
    EXPECT_EQ(Have(50002) + Have(50006), 0);
    Enter();
    Pass(4);
    // The minute for the work passes on the clock alone. The loop then waits at most 120 frames
    // for the area to open, and Enter follows at once, before the scene has had time to show it.
    Clock::Shift(60);
    for (int i = 0; i < 20 && !Model().AreaIsOpen(1); ++i)
        Frames(6);
    Enter();
    EXPECT_TRUE(Model().AreaIsOpen(1) && Thing(25).Data()->isopen);
    EXPECT_EQ(Done(1050), 1);

    // A find that is taken apart on a full blanket leaves its cell, and the rest of its pieces go into the basket.
    Settle();
    Put(50004, 1);
    Put(50001, 40);
    // These numbers are taken after the blanket has been filled. The find breaks into twelve
    // pieces: one takes the cell that it leaves, and eleven are added to those waiting.
    const int waiting = int(Model().explorData->storeHouses.size()), logs = Have(50001);
    ASSERT_FALSE(Blanket().hasIdleTile());
    Board().GetItemsById(50004).front()->Send("ClickFenjieEvent");
    EXPECT_EQ(Have(50004), 1) << "the player is asked first";
    Scene::Find("ItemFenjie")->Send("ClickOkEvent");
    Frames(5);
    Enter();
    EXPECT_EQ(Have(50004), 0);
    EXPECT_EQ(Have(50001), logs + 1);
    EXPECT_EQ(int(Model().explorData->storeHouses.size()), waiting + 11);
}

TEST_F(ValleyVisit, WhatFillsTheScreenIsSeenBeforeItsGiftsFly) {
    constexpr int kWaterfall = 25;
    // An icon may already exist at scale zero while it waits, so only one that can be seen counts
    // as flying.
    auto flies = [] { return std::ranges::any_of(Scene::FindAll<FlyingReward>(), [](const auto* icon) { return icon->Owner().LocalScale().x > 0; }); };
    Settle();
    // The work is reported as done directly, without anybody walking there or the time of
    // building.
    Scene::Find<ExplorTargetCtl>()->done(Model().StartBuildFun(*Model().GetSceneItemData(kWaterfall)));
    for (int i = 0; i < 60; ++i) {
        EXPECT_GE(Thing(kWaterfall).Owner().LocalScale().x, 0.85f) << i;
        EXPECT_FALSE(flies()) << i;
        Frames(1);
    }
    Frames(30);
    EXPECT_TRUE(flies());
}

TEST_F(ValleyVisit, WhoWalksAwayShowsTheirBack) {
    Settle();
    for (const auto& npc : Scene::Find<ExplorTargetCtl>()->Both()) {
        const Figure& body = *npc->Owner().Get<Figure>();
        const Vec3 home = npc->Owner().Position();
        // A way that leads upwards shows the back, one that leads down or straight to the side
        // shows the front.
        struct { Vec3 way; bool away; } kWays[] = {{{1, 0.5f}, true}, {{-1, 0.5f}, true}, {{1, -0.5f}, false}, {{-1, 0}, false}};
        for (auto [way, away] : kWays) {
            // The last walk ended somewhere else, so each one starts again from home.
            npc->PutAt(home);
            npc->Follow({home + way}, false, [&npc] { npc->Stand(); });
            Pass(0.6f);
            TakePicture("explorer_" + ToText(npc->info->roleId) + (away ? "_away" : "_to_us") + (way.x < 0 ? "_left" : ""));
            EXPECT_EQ(body.DataName().ends_with("_away"), away) << way.x << ", " << way.y;
            EXPECT_EQ(body.Playing(), "43walk");
            Pass(2);
            EXPECT_EQ(body.Playing(), "43stand");
            EXPECT_FALSE(body.DataName().ends_with("_away")) << "who stands looks at us";
        }
    }
}
