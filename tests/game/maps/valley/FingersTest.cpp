/*
 * Two randomized tests drive the valley with simulated input. The first plays rounds of touches
 * chosen by Spot and Touch, with GoOn pushing tasks forward, then uses Check to compare the
 * display with the model. In some rounds it also enters the valley again and expects the ledger
 * from Everything to be unchanged. The second saves a good set of records, spoils them anew each
 * round and enters the valley from them. Both depend on the sequence of Random, so an added or
 * removed draw changes all later choices under the same seed.
 */
#include <map>
#include <set>

#include "ValleyVisit.h"
#include "engine/draw/View.h"
#include "engine/widgets/Button.h"
#include "game/board/ItemPanel.h"
#include "tests/Setting.h"
#include "tests/game/Spoiler.h"

namespace {
// Somebody who touches whatever is there, now and then with two fingers, and whose game may end at any moment. SEED=3 tries
// other luck, ROUNDS=300 goes on for longer.
class ValleyFingers : public ValleyVisit {
protected:
    void SetUp() override {
        ValleyVisit::SetUp();
        if (const char* seed = std::getenv("SEED"))
            Random::Seed(unsigned(std::atoi(seed)));
        Settle();
    }
    // The upper bound of Range is excluded, as the indexing in Any relies on, so Luck(4) draws 0
    // to 3 and holds one time in four.
    static bool Luck(int oneIn) { return Random::Range(0, oneIn) == 0; }
    // Gives null for an empty list, which Spot takes as a reason to try something else.
    static Object* Any(const std::vector<Object*>& all) { return all.empty() ? nullptr : all[size_t(Random::Range(0, int(all.size())))]; }

    // Of the display, of dialogs and of panels over the land, but for what leaves the valley
    static Object* AnyButton(bool offers) {
        static const std::set<std::string> kLeads{"headBtn", "enterBtn", "setBtn", "zuanshi", "goldBox", "goBtn"};
        std::vector<Object*> buttons;
        for (Button* button : Scene::FindAll<Button>()) {
            bool leads = false, inPanel = false;
            // The walk goes up to the root because the name or the panel may belong to any
            // ancestor: a button somewhere below "setBtn" is left out too.
            for (Object* up = &button->Owner(); up; up = up->Parent()) {
                leads |= kLeads.contains(up->Name());
                inPanel |= up->Get<ItemPanel>() != nullptr;
            }
            if (!leads && inPanel == offers && button->Owner().Shown())
                buttons.push_back(&button->Owner());
        }
        return Any(buttons);
    }
    static Object* AnyThing() {
        std::vector<Object*> things;
        for (auto* thing : Scene::FindAll<ExplorSceneItem>())
            if (Model().AnswersTap(*thing->Data()))
                things.push_back(&thing->Owner());
        for (auto* box : Scene::FindAll<ExplorBoxItem>())
            if (Luck(3))
                things.push_back(&box->Owner());
        return Any(things);
    }
    static Object* AnyFind() {
        std::vector<Object*> finds;
        for (auto* item : Scene::FindAll<BaseMoveCtl>())
            finds.push_back(&item->Owner());
        return Any(finds);
    }
    // Picks a screen point, preferring buttons in item panels, then other buttons, then the land.
    // For something on the land it moves the camera and runs a frame, so time passes even while
    // Touch is still placing fingers.
    static Vec2 Spot() {
        Object* at = Luck(2) ? AnyButton(true) : nullptr;
        if (!at && Luck(3))
            at = AnyButton(false);
        if (at)
            return View::ToScreen(at->Position());
        // Half the draws go to a thing, an eighth to the storehouse and three eighths to a find.
        // If that yields nothing, a random point on the screen is used.
        at = Luck(2) ? AnyThing() : Luck(4) ? Scene::Find("storehouse").Get() : AnyFind();
        if (!at)
            return {float(Random::Range(0, 1334)), float(Random::Range(0, 750))};
        // The view is centred on the target first, and the frame lets that take effect before the
        // position is converted to screen coordinates.
        View::Main()->Owner().SetPosition(Vec3(at->Position().XY()));
        Frames(1);
        return View::ToScreen(at->Position() + Vec3(0, at->Size().y * 0.4f));
    }
    static void Touch() {
        const int fingers = Luck(4) ? 2 : 1;
        for (int finger = 0; finger < fingers; ++finger)
            Input::Press(finger, Spot());
        Frames(Random::Range(0, 4));
        // Only the first finger drags; a second one stays where it was pressed.
        for (int steps = Luck(3) ? 4 : 0; steps > 0; --steps) {
            Input::Move(0, Spot());
            Frames(1);
        }
        // Every pressed finger is ended here, by release or now and then by cancel, so none stays
        // down into the next touch.
        for (int finger = 0; finger < fingers; ++finger)
            Luck(20) ? Input::Cancel(finger) : Input::Release(finger);
        Frames(Random::Range(0, 40));
    }
    // Looks at what a task asks for, with all that it needs on the blanket
    static void GoOn() {
        for (const auto& task : Model().GetNoCompleteTask())
            for (const auto& data : Model().GetOpneSceneDatas(ToInt(Config::GetTaskConfig(task->taskid)->needitem))) {
                if (!Model().AnswersTap(*data))
                    continue;
                for (const auto& need : ExplorModel::RowOf(*data)->GetNeedItems()) {
                    // Makes room by destroying random finds. With 3 needed and 1 cell idle, two
                    // removals that each free a cell are enough; the bound on i ends the loop even
                    // if a removal frees nothing.
                    for (int i = 0; i < need.itemNum && int(Blanket().idleList.size()) < need.itemNum; ++i)
                        AnyFind()->Send("DestroyItem");
                    Put(need.itemId, need.itemNum);
                }
                // Stops at the first thing that answers a tap, so one call advances at most one
                // thing.
                return Thing(data->itemindex).Tell();
            }
    }

    // All that the player has, and has done
    using Ledger = std::map<std::string, int>;
    static Ledger Everything() {
        const PlayInfo& player = *GameData::Instance().playInfo;
        const ExplorOpenData& run = *Ctl().openData;
        Ledger all{{"gems", player.zuanShi}, {"coins", player.gold}, {"keys", player.explorkey}, {"level", run.curscorelevel},
                   {"points", run.score}, {"sprint", run.explorSprintData->completelevel}, {"spent", run.explorSprintData->completetili}};
        // Items on the blanket and in the storehouse share one count per id, so moving an item
        // between the two is no difference, while losing or doubling it is.
        for (const auto& [key, cell] : Blanket().m_openDic)
            ++all["item " + cell->itemId];
        for (const std::string& item : Model().explorData->storeHouses)
            ++all["item " + item];
        // Packs the state into one number: objid 7 with two needs, isrepair 1 and isremove 0 gives
        // 700 + 20 + 2 = 722.
        for (const auto& thing : Model().explorData->sceneItemDatas)
            all["thing " + ToText(thing->itemindex)] = 100 * thing->objid + 10 * int(thing->needitems.size()) + 2 * thing->isrepair + thing->isremove;
        for (const auto& task : Model().taskInfos)
            all["task " + ToText(task->taskid)] = 2 * task->completenum + task->state;
        return all;
    }
    // What is on the screen is what is known, and nobody owes anything.
    static void Check() {
        size_t free = 0;
        for (const auto& [key, cell] : Blanket().m_openDic) {
            EXPECT_EQ(bool(Board().GetItemByLocal(key)), !cell->Empty()) << key << " " << cell->itemId;
            free += cell->Empty();
        }
        // The idle list is kept apart from the cells, so its size must match the number of empty
        // cells counted above.
        EXPECT_EQ(Blanket().idleList.size(), free);
        std::set<int> busy;
        for (const auto& worker : Model().Works())
            if (worker->workdstate) {
                // The insert fails if another busy worker already has this object.
                EXPECT_TRUE(busy.insert(worker->workobjindex).second) << "two at " << worker->workobjindex;
            }
        for (const auto& thing : Model().explorData->sceneItemDatas)
            EXPECT_EQ(Thing(thing->itemindex).Owner().Active(), !thing->isremove) << thing->itemindex;
        const PlayInfo& player = *GameData::Instance().playInfo;
        EXPECT_GE(std::min({Ctl().openData->tili, player.explorkey, player.zuanShi, player.gold}), 0);
    }
    static void GoHome() {
        CommondInfo::NameScene = "MainScene";
        Scene::Load("MainScene");
        Frames(Random::Range(1, 30));
    }
    // On the way there counts, too: it may be done before anybody looks.
    static bool SomethingEnds() {
        return std::ranges::any_of(Model().Works(), [](const auto& worker) { return worker->workdstate && Model().GetLeftTime(*worker) < 2; });
    }
};
}

TEST_F(ValleyFingers, WhateverTheyTouchTheValleyStaysWhole) {
    auto& player = GameData::Instance().playInfo;
    for (int round = Setting("ROUNDS", 40); round > 0 && Ctl().IsOpen() && !HasFailure(); --round) {
        SCOPED_TRACE(round);
        // Refilled each round so that spending can go on, and saved because the Read further down
        // takes the player from the store again.
        player->zuanShi = player->gold = 5000;
        player.Save();
        // The call takes a change, not a total: with 50 left, a target of 200 passes 150 and a
        // target of 3 passes -47. The low target lets some rounds run short.
        Ctl().UpdateTiLiData((Luck(5) ? 3 : 200) - Ctl().openData->tili);
        Put(50001 + Random::Range(0, 19), Random::Range(0, 12));
        for (int touches = Random::Range(1, 25); touches > 0; --touches) {
            if (Luck(4))
                GoOn();
            Touch();
        }
        Pass(float(Random::Range(0, 20)));
        // One round in four is checked without settling, so the rules in Check must hold in the
        // middle of things as well.
        if (!Luck(4))
            Settle();
        Check();
        Input::Reset();
        // Work that finished between the two ledgers would make them differ although nothing was
        // lost, so such rounds skip the comparison.
        if (Luck(2) && !SomethingEnds()) {
            Ledger before = Everything();
            // Half of these rounds leave through the main scene; the others enter again directly,
            // as after a kill.
            if (Luck(2))
                GoHome();
            player.Read();
            Enter();
            EXPECT_EQ(Everything(), before) << "after a journey, or a kill";
            Check();
        }
        // Shifted only after the ledgers are compared, so the jump in time, back or forward, bears
        // on the next round alone.
        Clock::Shift(Random::Range(-900, 900));
    }
    // Guards against a run that passes merely because the touches achieved nothing.
    EXPECT_GT(Model().CountDone(), 2);
}

TEST_F(ValleyFingers, WhateverARecordHoldsTheValleyCanBeEntered) {
    constexpr int kHill = 80404;
    for (int part = 1; part <= 4; ++part)
        Model().OpenArea(part);
    Model().taskInfos.push_back(std::make_shared<ExplorTaskInfo>(ExplorTaskInfo{.taskid = 1240}));
    Enter();
    Thing(1).Owner().Send("ClickCollect");
    Put(50007, 2);
    Put(50013, 1);
    for (int need : {0, 1})
        Thing(Model().FirstOf(kHill)->itemindex).Owner().Send("ClickNeed", need);
    Put(50001, 40);
    Frames(1);
    std::map<std::string, std::string> sound;
    // Keeps a good copy of each record and insists that it has content, since spoiling an empty
    // text would test nothing.
    for (const char* key : {"ExplorOpenData", "ExplorOpenTimes", "explorscenedata", "explortaskinfo", "explornpcpos", "ExplorSceneOpenMapDic"})
        ASSERT_FALSE((sound[key] = Store::Text(key)).empty()) << key;
    for (int round = Setting("ROUNDS", 30); round > 0 && !HasFailure(); --round) {
        SCOPED_TRACE(round);
        // Seeding with the round number replaces any SEED from SetUp and ties the draws to the
        // number shown in the trace.
        Random::Seed(unsigned(round));
        for (const auto& [key, text] : sound)
            Store::SetText(key, Luck(9) ? "" : Spoiler::Spoil(text, 5 + round % 60));
        Enter();
        for (const char* dialog : {"ExplorTaskDlg", "ExplorSprintDlg", "ExplorAtlasPanel", "OpenExplorActivityDlg", "OpenFirstRecharge", "OpenStrengthShop"}) {
            Settle();
            // A touch may have led out of the valley, and then the remaining dialogs are skipped.
            if (!Ctl().IsOpen() || Scene::Name() != ExplorOpenCtl::scene)
                break;
            if (Object* thing = AnyThing())
                thing->Send("Tell");
            Touch();
            // Opened after the touch, so that the next turn's touch can land on this dialog.
            DialogManager::Call(dialog);
            Pass(1);
        }
    }
}
