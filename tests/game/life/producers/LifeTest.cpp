// Producers as a player has them, with a finger on the map.
#include <set>

#include "engine/draw/Label.h"
#include "engine/input/Collider.h"
#include "engine/widgets/Button.h"
#include "engine/world/Grid.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemPanel.h"
#include "game/board/Workers.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/StoryRows.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/CastleModel.h"
#include "game/life/producers/DiaoXiangItem.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/producers/HowtoUngradeDlg.h"
#include "game/life/producers/LiveFarmProduce.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/maps/zoo/RoleData.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PopupQueue.h"
#include "tests/game/play/MapTest.h"
#include "tests/game/play/Shovel.h"

namespace {
// Plays statues, a factory, fields and a cow shed through touches, drags and a shifted clock, and
// checks their models against what shows on the map. A test calls Open first, which brings up a
// land and sets the static id; the helpers then look the object up by that id each time, so they
// still work after Enter has started the map again. PlaysTheSameWhenKilled runs a list of steps
// twice, the second time with Enter after each step, and demands the same states and the same
// belongings. Other tests set a model's state directly to skip the way there.
class LifeTest : public MapTest {
protected:
    // One move of the player and the state number expected after it. In the killed run the number
    // is compared after Enter, so it has to be a state that outlasts a restart.
    struct Step {
        std::function<void()> play;
        int state;  // then
    };

    void Open(int land, const char* itemId) {
        constexpr int kBeforeDailyGifts = 190;  // after a start their page would cover the map
        for (const auto& line : StoryRows::listStory())
            if (line->id != kBeforeDailyGifts)
                player().storyList.push_back(line->id);
        player().openFunList.push_back(1);
        // Belongings compares with this same 1000 to tell whether gems were spent, so the two
        // numbers must change together.
        player().zuanShi = 1000;
        Scene::Find("Grid")->Get<GridManager>()->OpenMapByType(land);
        EventManager::dispatchEvent(EventType::OPENYUNEVENT, LandRows::GetMainUnLock(land));
        Frames(10);
        // Set last, so a test that opens two lands goes on with the item of the second: Open(6,
        // "490") and then Open(2, "390") leave "390".
        id = itemId;
    }
    static ItemCreateManager& board() { return *ItemCreateManager::Instance(); }
    static Object* item() { return board().GetItemByItemId(id); }
    // The key of the tile it stands on now. It changes when the item is moved, so a kept copy goes
    // stale.
    static std::string cell() { return item()->Get<BaseMoveCtl>()->Tile()->localPos; }
    static void LookAtIt() {
        Vec3 place = item()->Position();
        // The item's own z is dropped, so the camera is put at z 0 whatever depth the item has.
        View::Main()->Owner().SetPosition({place.x, place.y, 0});
    }
    static void TapIt() {
        LookAtIt();
        bool large = item()->Get<BaseMoveCtl>()->dragType != 0;
        // Items with a dragType other than 0 are touched 0.3 lower: one at y 2 is tapped at 1.7, a
        // small one right at its position.
        Tap(item()->Position() - Vec3(0, large ? 0.3f : 0));
    }
    // Taps it, unless its panel is open, and presses the button there.
    static void Press(const char* panel, const char* button) {
        if (!item()->Find(panel))
            TapIt();
        // A failed ASSERT leaves only this helper; the test that called it goes on with its next
        // line.
        ASSERT_TRUE(item()->Find(panel)) << panel;
        Frames(20);
        // The button's path starts with a slash because it is joined to the panel's name, as in
        // "JianZaoUi" + "/view/btn". Work searches from the panel itself, so its paths have none.
        Tap(item()->Find(std::string(panel) + button)->Position());
    }
    // The same, and what comes out is the same each time.
    static void Work(const char* panel, const char* button) {
        if (!item()->Find(panel))
            TapIt();
        ASSERT_TRUE(item()->Find(panel)) << panel;
        TakePicture(std::string("panel") + id);
        // Seeded right before the click, so that random numbers drawn while the panel opened can't
        // shift the result. This is what makes the goods of both runs comparable.
        Random::Seed(7);
        item()->Find(panel)->At<Button>(button).OnClick({});
        Frames(200);
    }
    static void Build() { Press("JianZaoUi", "/view/btn"); }
    // Moving the clock is not enough: the frames after it give the game a chance to notice the
    // time that has passed.
    static void Wait(int seconds) {
        Clock::Shift(seconds);
        Frames(90);
    }
    // Calls the handler directly and searches the whole scene, unlike Press, which taps the place
    // of a button below the item.
    static void Click(const char* button) {
        ASSERT_TRUE(Scene::Find(button)) << button;
        Scene::Find(button)->Get<Button>()->OnClick({});
        Frames(60);
    }
    // For gems
    static void FinishNow() {
        item()->At<Button>("CountTime/view").OnClick({});
        Frames(30);
        Click("CdDialog/view/ways/payBtn");
    }
    // Ends a statue's rest for gems: in AStatue it leads from INCD to CREATECOMPLETE with no Wait.
    static void WakeUp() {
        item()->Send("ClickPrefaItem");  // a new level covers the map
        Frames(60);
        Click("DialogStatueReward/view/rest/ways/payBtn");
        Click("DialogStatueReward/view/costPanel/okBtn");
    }
    static void Take() {
        TapIt();
        Frames(90);
    }
    // As a finger does that carries it there.
    static void Bring(const char* itemId) {
        // With the item at {0, -2} the corner is {-1, -3}, what is brought starts on the tile
        // nearest to {-3, -5}, and the finger goes over {-2, -4} to the corner.
        Cell corner = Cell::Of(cell()) + Cell{-1, -1};
        std::string before = GlobalManager::mainMapCtl().GetNearTile(corner + Cell{-2, -2}, 1).front()->localPos;
        board().CreateItemByIdLocal(itemId, before);
        Frames(60);
        LookAtIt();
        Input::Press(0, View::ToScreen(Grid::Stand(Cell::Of(before))));
        Frames(2);
        // Frames pass after each move, so the drag is seen on its way and not only where it ends.
        for (Cell way : {corner + Cell{-1, -1}, corner}) {
            Input::Move(0, View::ToScreen(Grid::Centre(way)));
            Frames(2);
        }
        Input::Release(0);
        Frames(40);
    }
    // A tally that two runs can be compared by. Prefixes keep the same id apart on the map, in the
    // bag and in the zoo.
    static std::map<std::string, int> Belongings() {
        std::map<std::string, int> counts;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            ++counts[tile->itemId];
        // The id of this loop, and of the next one, hides the static id of the class.
        for (const auto& [id, count] : GameData::Instance().bagDic)
            counts["in the bag " + id] = count;
        for (const std::string& id : RoleData::Instance().mainSceneItems)
            ++counts["for the zoo " + id];
        counts["stamina"] = player().tiLi;
        // Kept as 1 or 0 and not as an amount, so a price that differs between the runs doesn't
        // matter.
        counts["gems are spent"] = player().zuanShi < 1000;
        counts["experience"] = player().curExp;
        counts["free workers"] = GameData::Instance().playInfoCtl.GetFreeWorkNum();
        return counts;
    }
    // Once undisturbed, and once killed after each step. What it gives has come both times, and some things come by chance.
    void PlaysTheSameWhenKilled(int land, const char* itemId, const char* gives, const std::function<int()>& state,
                                const std::vector<Step>& steps, const std::set<std::string>& byChance = {}) {
        std::map<std::string, int> undisturbed;
        // The undisturbed run has to come first, since its belongings are what the killed run is
        // measured by.
        for (bool killed : {false, true}) {
            if (killed) {
                // Both runs are within one test, so the fixture is taken down and set up by hand
                // to let the second start afresh.
                TearDown();
                SetUp();
            }
            Open(land, itemId);
            // Counted after Open, so what the land holds from the start isn't taken for a yield. A
            // missing key counts as 0.
            const int before = Belongings()[gives];
            for (size_t i = 0; i < steps.size(); ++i) {
                steps[i].play();
                if (killed)
                    Enter();
                // A wrong state ends the whole comparison, since the later steps build on it.
                ASSERT_EQ(state(), steps[i].state) << "step " << i << (killed ? ", killed" : "");
                LookAtIt();
                // Starting at 100 keeps three digits, so the pictures sort in the order of the
                // steps: 390_100 to 390_111, and with a k at the end for the killed run.
                TakePicture(std::string(id) + "_" + std::to_string(100 + i) + (killed ? "k" : ""));
            }
            if (!killed)
                undisturbed = Belongings();
            EXPECT_GT(Belongings()[gives], before) << "nothing has come of it";
        }
        // The map of the killed run is still open here, so this is what that run ended with.
        auto killed = Belongings();
        // Erased from both tallies, for one left in either would make them differ. The yield was
        // checked inside the loop, so even a thing left to chance must have come.
        for (const std::string& id : byChance)
            killed.erase(id), undisturbed.erase(id);
        EXPECT_EQ(killed, undisturbed);
        // Whoever was hired during the steps must be back by the end.
        EXPECT_EQ(undisturbed["free workers"], 2);
    }

    // Static, so that the static helpers and the lambdas without captures can read it. Only the
    // pointer is kept, so it needs text that lives on, such as a literal. It holds its value until
    // the next Open.
    static inline const char* id = "";
};
}

TEST_F(LifeTest, AStatue) {
    using State = StatueStateInfo;
    auto state = [] { return StatueModel::Instance().GetStateInfoByType("390")->state; };
    auto bring = [] { Bring("380"); };
    auto produce = [] { Work("StatueCollectUI", "view/collbtn"); };
    // Three parts leave it at WAITOPEN and the fourth makes it wait for a builder. It rests twice:
    // the first rest ends after 28800 seconds of waiting, the second for gems.
    PlaysTheSameWhenKilled(2, "390", "for the zoo 4011", state, {
        {bring, State::WAITOPEN}, {bring, State::WAITOPEN}, {bring, State::WAITOPEN}, {bring, State::WAITCREATE},
        {Build, State::INCREATE}, {FinishNow, State::CREATECOMPLETE}, {produce, State::INREWARD}, {Take, State::INCD},
        {[] { Wait(8 * 3600); }, State::CREATECOMPLETE}, {produce, State::INREWARD}, {Take, State::INCD},
        {WakeUp, State::CREATECOMPLETE}});
    // The parts must be used up by the building and not lie about on the map.
    EXPECT_FALSE(Belongings().contains("380"));
}

TEST_F(LifeTest, AFactory) {
    using enum CastleStateInfo::StateType;
    auto state = [] { return CastleModel::Instance().GetCastleStateInfo(cell())->state; };
    auto hint = [] { return item()->Get<BaseItem>()->TapHint(); };
    // Checks the hint on both sides of the work, so in the killed run it is also checked on a
    // factory that was just loaded.
    auto produce = [=] {
        EXPECT_EQ(hint(), Texts::sendWorker) << "it has nothing to collect yet";
        Work("CaiJiTips", "view/btn");
        EXPECT_EQ(hint(), Texts::tapToCollect);
    };
    std::vector<Step> steps;
    for (int i = 1; i <= 8; ++i) {
        steps.push_back({produce, INREWARD});
        // The factory works eight times. The first seven harvests leave it ready for more, the
        // eighth leaves it in need of building, so these are 16 steps and the two below make 18.
        steps.push_back({Take, i < 8 ? CANSHENGCHAN : NEEDJIANZAO});
    }
    Living here;
    int begun = 0, finished = 0;
    // Type 21 adds num to begun and type 15 adds it to finished. Any other type picks finished
    // too, but adds 0.
    Hooks::newbieTask.Add(9, &here, [&](int type, int num) { (type == 21 ? begun : finished) += type == 21 || type == 15 ? num : 0; });
    steps.push_back({Build, INJIANZAO});
    steps.push_back({FinishNow, CANSHENGCHAN});
    PlaysTheSameWhenKilled(3, "1510", "1900", state, steps);
    // Counted over both runs with one building in each. A 3 would mean that the restart had
    // reported the same work again.
    EXPECT_EQ(begun, 2) << "once in each round";
    EXPECT_EQ(finished, 2);
}

TEST_F(LifeTest, AField) {
    using State = FarmStateInfo;
    // Gives 0 when there is no item or no farm at its cell, so a lost field shows up as a wrong
    // state and not as a crash.
    auto state = [] {
        auto field = item() ? FarmModel::Instance().GetFarmStateInfo(cell()) : nullptr;
        return field ? field->state : 0;
    };
    auto grow = [] { Wait(60); };
    std::vector<Step> steps{{[] {
        board().CreateItemByPosition("850", Grid::Centre({0, -2}));
        Frames(60);
    }, State::Ripe}};
    // Pays to end the growing, where grow waits for it.
    auto hurry = [] {
        Press("ChengZhangUI", "/view/btn");
        Frames(30);
        Click("CdDialog/view/ways/payBtn");
    };
    // Five harvests let it grow again, and the sixth below withers it. Only the first growth is
    // paid for. The two lambdas have different types, so one is turned into std::function to give
    // the conditional a common type.
    for (int i = 1; i <= 5; ++i)
        steps.push_back({Take, State::Growing}), steps.push_back({i == 1 ? std::function<void()>(hurry) : grow, State::Ripe});
    steps.push_back({Take, State::Withered});
    steps.push_back({[] { Press("CaiJiTips", "/view/btn"); }, State::Clearing});
    steps.push_back({grow, State::Cleared});
    const std::string free, wheat = "860";
    // Take doesn't seed the random numbers as Work does, so the amount of wheat may differ between
    // the runs. It is left out of the comparison but must have grown in each.
    PlaysTheSameWhenKilled(2, "850", "860", state, steps, {free, wheat});
}

TEST_F(LifeTest, AFieldShowsAClockOnlyWhileItIsCleared) {
    Open(2, "850");
    board().CreateItemByPosition(id, Grid::Centre({0, -2}));
    Frames(60);
    auto clock = [] { return item()->Find("CountTime/view"); };
    Take();
    // Taps the place where the clock would be although its scale is 0, to show that a hidden clock
    // doesn't answer either.
    Tap(clock()->Position());
    Frames(30);
    EXPECT_FALSE(Scene::Find("CdDialog")) << "nothing is for sale beside a field";
    EXPECT_EQ(clock()->WorldScale().x, 0);
    // Harvests in the model until the field withers, which spares the test the growing in between.
    for (const auto field = FarmModel::Instance().GetFarmStateInfo(cell()); field->state != FarmStateInfo::Withered;)
        FarmModel::Instance().Harvested(field);
    // Starts the map again with the withered field, so that its panel can be opened below.
    Enter();
    Press("CaiJiTips", "/view/btn");
    EXPECT_GT(clock()->WorldScale().x, 0);
}

TEST_F(LifeTest, ACowShed) {
    using State = LivesFarmsStateInfo;
    auto state = [] { return LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId("1120")->state; };
    auto bring = [] {
        player().playerLevel = 8;  // a new one would cover the map
        // Saved as well as set, since in the killed run the level has to outlast the restart that
        // follows.
        GameData::Instance().playInfo.Save();
        Bring("1110");
    };
    auto cow = [] {
        // Seeded before the cow is brought, so that what it sets off draws the same numbers in
        // both runs.
        Random::Seed(7);
        Bring("1050");
    };
    auto milk = [] {
        Random::Seed(7);
        item()->Find("LiveFarmStalls")->ChildAt(1)->Get<LiveFarmProduce>()->OnClick({});
        Frames(60);
    };
    // Three times 1110 leaves the shed collecting and the fourth completes it. 1060 has to appear
    // in each run, but how many there are isn't compared.
    PlaysTheSameWhenKilled(7, "1120", "1060", state, {
        {bring, State::Collecting}, {bring, State::Collecting}, {bring, State::Collecting}, {bring, State::Assembled},
        {Build, State::Building}, {FinishNow, State::Built}, {cow, State::Built}, {cow, State::Built}, {milk, State::Built}},
        {"", "1060"});
}

TEST_F(LifeTest, AFinishedShedTellsOfItsCows) {
    constexpr int kCows = 1291;
    Open(7, "1120");
    board().CreateItemByPosition(id, Grid::Centre({0, -2}));
    Frames(60);
    // Set directly, which skips the collecting and the building: only the answer of a finished
    // shed is looked at here.
    LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(id)->state = LivesFarmsStateInfo::Built;
    TapIt();
    Frames(30);
    ASSERT_TRUE(Scene::Find("StatueDialog"));
    EXPECT_EQ(Scene::Find("StatueDialog/view/caitiao/title")->Get<Label>()->GetText(), Texts::Of(kCows));
}

TEST_F(LifeTest, AGrownCowGoesToTheBarnByATapAndAnotherOneTakesTheMilk) {
    Open(7, "1120");
    board().CreateItemByPosition(id, Grid::Centre({0, -2}));
    Frames(60);
    const auto barn = LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(id);
    // Puts an animal on the barn, taps it and tells whether it was taken in. Being refused means
    // two things at once, which are checked together: a dialog explains it and the animal is still
    // there.
    auto tap = [](const char* animal) {
        const Ref<Object> thing = board().CreateItemByPosition(animal, item()->Position());
        Frames(60);
        View::Main()->Owner().SetPosition(Vec3(thing->Position().XY()));
        Tap(thing->Position());
        Frames(60);
        const bool isExplained = bool(Scene::Find("StatueDialog"));
        // Otherwise the next call would find this dialog and take its own animal for refused.
        if (isExplained)
            Scene::Find("StatueDialog")->Destroy();
        EXPECT_EQ(bool(thing), isExplained);
        return !isExplained;
    };
    EXPECT_FALSE(tap("1050")) << "the barn isn't built";
    // The refused cow is still on the map and could get in the way of the next animals.
    board().RemoveItemById("1050");
    LivesFarmsModel::Instance().Complete(barn);
    // Complete works on the model; the event announces it to whoever listens.
    EventManager::dispatchEvent(EventType::ACTIVELIVEFARMS, barn);
    EXPECT_FALSE(tap("1040")) << "a calf has to grow";
    EXPECT_TRUE(tap("1050"));
    EXPECT_TRUE(tap("1050"));
    // Makes sure that the milk counted below comes from the tap on the barn.
    ASSERT_EQ(board().GetItemNumById("1060"), 0);
    TapIt();
    EXPECT_GE(board().GetItemNumById("1060"), 2) << "of both";
    EXPECT_FALSE(Scene::Find("StatueDialog"));
    // The tap before has emptied both cows, so this one finds nothing to gather.
    TapIt();
    EXPECT_TRUE(Scene::Find("StatueDialog")) << "with nothing ready it explains";
}

TEST_F(LifeTest, OneTapGathersAllCrops) {
    Open(2, "860");
    player().playerLevel = 6;
    for (int i = 0; i < 3; ++i)
        board().CreateItemByPosition(id, Grid::Centre({0, -2}));
    Frames(60);
    // The id is the crop itself here, so this taps just one of the three, and the other two must
    // come along.
    TapIt();
    EXPECT_EQ(Belongings()["in the bag 860"], 3);
}

TEST_F(LifeTest, WhatMakesFieldsQuickerHelpsThoseThatGrowAlready) {
    Open(2, "850");
    board().CreateItemByPosition(id, Grid::Centre({0, -2}));
    Frames(60);
    Take();
    const auto field = FarmModel::Instance().GetFarmStateInfo(cell());
    ASSERT_EQ(field->state, FarmStateInfo::Growing);
    const int left = field->leftTime;
    // Set before the event goes out, so that whoever handles it already finds the flag on.
    GameData::Instance().isOpenFastFarming = 1;
    EventManager::dispatchEvent(EventType::OPENFASTFRAMINGACT);
    // Whole seconds, rounded down: 59 left become 29.
    EXPECT_EQ(field->leftTime, left / 2);
}

TEST_F(LifeTest, WhoeverWantsWhatIsInHandShowsIt) {
    Open(2, "390");
    auto invites = [] { return Tweens::Running(item()->Find("Producer/house")); };
    // 380 is a part of this statue and 2110 is not, so only the first may set the house moving.
    for (const char* food : {"380", "2110"}) {
        Cell place = Cell::Of(GlobalManager::mainMapCtl().GetNearTile(Cell::Of(cell()) + Cell{-4, 0}, 1).front()->localPos);
        board().CreateItemByIdLocal(food, place.Key());
        Frames(60);
        LookAtIt();
        Input::Press(0, View::ToScreen(Grid::Stand(place)));
        Frames(2);
        // One cell is enough. The statue must answer as soon as something is carried, not only
        // when it comes near.
        Input::Move(0, View::ToScreen(Grid::Centre(place + Cell{0, 1})));
        Frames(2);
        // Has to be asked while the finger is down, for letting go ends the invitation.
        EXPECT_EQ(invites(), food == std::string("380")) << food;
        Input::Release(0);
        Frames(40);
        EXPECT_FALSE(invites());
    }
}

TEST_F(LifeTest, APartThatIsDugOutIsNoLongerPromised) {
    Open(2, "390");
    GameData::Instance().playInfoCtl.AddOpenFun(8);
    Frames(60);
    const auto statue = StatueModel::Instance().GetStateInfoByType(id);
    Ref<Object> part = board().CreateItemByPosition("380", Grid::Centre({0, -2}));
    Frames(60);
    // The part only lies on the map and wasn't given to the statue, but it counts as promised
    // already.
    ASSERT_EQ(statue->preItemNum, 1);
    RemoveItemDlg* question = Dig(part);
    ASSERT_TRUE(question);
    question->ClickYes();
    Frames(120);
    ASSERT_FALSE(part);
    // The count must follow the part when it goes by the shovel and not into the statue.
    EXPECT_EQ(statue->preItemNum, 0);
}

// Whoever has too many gets rid of them, whatever grows there, and who is clearing one has nothing left to do.
TEST_F(LifeTest, TheShovelTakesFields) {
    using State = FarmStateInfo;
    Open(2, "850");
    GameData::Instance().playInfoCtl.AddOpenFun(8);
    player().tiLi = 100;
    for (const char* field : {"850", "920", "990"})
        for (int state : {State::Ripe, State::Growing, State::Withered, State::Clearing}) {
            SCOPED_TRACE(std::string(field) + " in state " + std::to_string(state));
            // A local item, which hides the helper of that name: the fields differ from round to
            // round while id stays "850".
            Ref<Object> item = board().CreateItemByPosition(field, Grid::Centre({0, -2}));
            Frames(60);
            const std::string place = item->Get<BaseMoveCtl>()->Tile()->localPos;
            const auto farm = FarmModel::Instance().GetFarmStateInfo(place);
            // Rests on the order of the state numbers. Harvesting leads no further than Withered,
            // so for Clearing the loop stops there and the message below does the rest.
            while (farm->state < std::min(state, int(State::Withered)))
                FarmModel::Instance().Harvested(farm);
            if (state == State::Clearing)
                item->Send("ClickCaiJi");
            ASSERT_EQ(farm->state, state);
            // Only clearing keeps a worker at the field, so only then is there one to send home.
            EXPECT_EQ(bool(board().Staff().At(place)), state == State::Clearing);
            RemoveItemDlg* question = Dig(item);
            ASSERT_TRUE(question);
            question->ClickYes();
            Frames(120);
            // The field must be gone from four places: the map's objects, the farm model, the
            // staff and the tile. Anything left would hold the cell or a worker.
            EXPECT_FALSE(item);
            EXPECT_FALSE(FarmModel::Instance().GetFarmStateInfo(place));
            EXPECT_FALSE(board().Staff().At(place));
            EXPECT_TRUE(GlobalManager::mainMapCtl().GetMapTileInfoByLocal(place)->Empty());
        }
}

TEST_F(LifeTest, AStatueThatHasRestedAsksWhenTheCameraHasCome) {
    Open(2, "390");
    for (bool playsOn : {false, true}) {
        SCOPED_TRACE(playsOn);
        // Fetched anew in each round, because the round before ended in a restarted map.
        const auto statue = StatueModel::Instance().GetStateInfoByType(id);
        statue->state = StatueStateInfo::INCD;
        StatueStateInfo::JobOf(statue).Begin(3);
        Frames(1);
        Enter();
        Object& camera = View::Main()->Owner();
        // Far enough away that the statue is out of sight and the camera has to travel.
        camera.SetPosition(item()->Position() - Vec3(14, 8));
        const Vec3 before = camera.Position();
        // Stops at the first frame in which the camera moves, and gives up after 900.
        for (int i = 0; i < 900 && camera.Position() == before; ++i)
            Frames(1);
        EXPECT_FALSE(item()->Find("StatueCollectUI"));
        // The tap falls into the camera's journey. Whoever plays on is not to be asked.
        if (playsOn)
            Tap(View::ShownNow().Centre());
        Frames(90);
        auto panel = item()->Find("StatueCollectUI");
        EXPECT_EQ(bool(panel), !playsOn);
        if (!panel)
            continue;
        const Vec3 from = camera.Position(), middle = (item()->Position() + panel->Position()) * 0.5f;
        EXPECT_LT((from.XY() - middle.XY()).Length(), 1.5f) << "both are in the middle";
    }
}

TEST_F(LifeTest, NothingTakesTheMapAwayFromWhoWaitsForAStatuesPresents) {
    Open(2, "390");
    for (bool turnsAway : {false, true}) {
        SCOPED_TRACE(turnsAway);
        StatueModel::Instance().GetStateInfoByType(id)->state = StatueStateInfo::CREATECOMPLETE;
        Frames(60);
        item()->Get<DiaoXiangItem>()->ClickCaiJi();
        Frames(60);
        if (turnsAway)
            Tap(View::ShownNow().Centre());
        Frames(60 * 3);
        // 240 frames after the click the popups are still held back, unless the player has tapped
        // elsewhere. 120 frames later they are free in either case.
        EXPECT_NE(PopupQueue::isBusy(), turnsAway);
        Frames(60 * 2);
        EXPECT_FALSE(PopupQueue::isBusy());
    }
}

TEST_F(LifeTest, AStatueThatHasRestedLeavesTheMapToAHandThatPlays) {
    constexpr int kRests = 3;
    Open(2, "390");
    for (bool inSight : {true, false}) {
        SCOPED_TRACE(inSight);
        const auto statue = StatueModel::Instance().GetStateInfoByType(id);
        statue->state = StatueStateInfo::INCD;
        StatueStateInfo::JobOf(statue).Begin(kRests);
        Frames(1);
        Enter();
        Object& camera = View::Main()->Owner();
        // In sight means one unit inside the edge: in a view 10 wide the camera stands 4 to the
        // left of the statue, whose half width of view is 5.
        camera.SetPosition(item()->Position() - (inSight ? Vec3(View::ShownNow().w / 2 - 1, 0) : Vec3(14, 8)));
        Frames(1);
        const Vec3 before = camera.Position();
        // Six taps, meant to go on beyond the 3 seconds of rest. That the rest did end meanwhile
        // is checked after the loop.
        for (int second = 0; second < 2 * kRests; ++second) {
            Tap(View::ShownNow().Centre());
            Frames(25);
        }
        EXPECT_EQ(StatueModel::Instance().GetStateInfoByType(id)->state, StatueStateInfo::CREATECOMPLETE);
        EXPECT_EQ(camera.Position(), before);
    }
    // The last round left the statue out of sight, so a camera that moves from here on is noticed.
    const Vec3 before = View::Main()->Owner().Position();
    Frames(60 * 4);
    EXPECT_EQ(View::Main()->Owner().Position(), before) << "another one may just bring forth something";
    Frames(60 * 3);
    EXPECT_TRUE(item()->Find("StatueCollectUI")) << "what is out of sight comes in the next rest";
}

TEST_F(LifeTest, OfTwoStatuesThatHaveRestedOneAsks) {
    Open(6, "490");
    Open(2, "390");
    // The first rests 3 seconds and the second 4, so the second is ready while the first may still
    // be asking.
    for (int seconds = 3; const char* statue : {"390", "490"}) {
        const auto info = StatueModel::Instance().GetStateInfoByType(statue);
        info->state = StatueStateInfo::INCD;
        StatueStateInfo::JobOf(info).Begin(seconds++);
    }
    Frames(1);
    Enter();
    for (int i = 0; i < 900 && !Scene::Find("StatueCollectUI"); ++i) {
        Frames(1);
        if (auto bin = Scene::Find("RecycleDlg"))  // comes with the second land
            bin->Destroy();
    }
    // It doesn't matter which statue asks. The Ref tells later whether this very question is still
    // there.
    const Ref<Object> question = Scene::Find("StatueCollectUI");
    ASSERT_TRUE(question);
    Frames(300);
    EXPECT_TRUE(question) << "it hasn't made way for another one";
}

TEST_F(LifeTest, WhoPaysForAStatueIsAskedThereThoughAnotherOneAwaitsARest) {
    Open(6, "490");
    Open(2, "390");
    // 390 is ready during the taps below, while 490 would rest for an hour and can only be woken
    // for gems.
    for (auto [statue, rests] : {std::pair("390", 3), {"490", 3600}}) {
        const auto info = StatueModel::Instance().GetStateInfoByType(statue);
        info->state = StatueStateInfo::INCD;
        StatueStateInfo::JobOf(info).Begin(rests);
    }
    Frames(1);
    Enter();
    View::Main()->Owner().SetPosition(item()->Position() - Vec3(14, 8));
    // The taps keep the camera from going to 390, which leaves that statue waiting for its turn.
    for (int second = 0; second < 6; ++second) {
        Tap(View::ShownNow().Centre());
        Frames(25);
    }
    EXPECT_EQ(StatueModel::Instance().GetStateInfoByType("390")->state, StatueStateInfo::CREATECOMPLETE);
    // Changed by hand, so that item() and WakeUp now mean the other statue.
    id = "490";
    WakeUp();
    Frames(60);
    EXPECT_TRUE(item()->Find("StatueCollectUI"));
}

TEST_F(LifeTest, WhoSendsSeveralPartsStaysWithThemAndIsToldWhereTheyGo) {
    Open(2, "390");
    std::vector<Ref<Object>> parts;
    for (const auto& tile : GlobalManager::mainMapCtl().GetNearTile(Cell::Of(cell()) + Cell{-9, -9}, 2)) {
        board().CreateItemByIdLocal("380", tile->localPos);
        parts.emplace_back(board().GetItemByLocal(tile->localPos));
    }
    Frames(60);
    const Vec3 place = parts[0]->Position();
    auto watched = [] { return View::Main()->Owner().Position().XY(); };
    View::Main()->SetSize(2);
    View::Main()->Owner().SetPosition({place.x, place.y, 0});
    const Vec2 before = watched();
    Tap(parts[0]->Position());
    EXPECT_NE(Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText().find(Texts::Sprite("390")), std::string::npos);
    Frames(60);
    EXPECT_FALSE(parts[0]);
    // Another part is still there to be sent, so the camera stays where it is.
    EXPECT_LT((watched() - before).Length(), 0.1f);
    EXPECT_TRUE(Scene::Find("Canvas/PrefabUITips"));
    Tap(parts[1]->Position());
    Frames(60);
    EXPECT_FALSE(parts[1]);
    EXPECT_GT((watched() - before).Length(), 1) << "the last one is followed";
    // One part short, so the next one sent completes the statue.
    StatueModel::Instance().GetStateInfoByType(id)->curItemNum = StatueStateInfo::kParts - 1;
    for (Ref<Object>& part : parts)
        part = board().CreateItemByPosition("380", place);
    Frames(60);
    View::Main()->SetSize(View::normalSize);
    View::Main()->Owner().SetPosition({place.x - 4, place.y - 3, 0});
    // Without this a camera that never moved could pass the check at the end.
    ASSERT_FALSE(View::ShownNow().Holds(item()->Position().XY()));
    Tap(parts[0]->Position());
    Frames(90);
    EXPECT_TRUE(item()->Find("JianZaoUi"));
    EXPECT_LT((watched() - item()->Position().XY()).Length(), 2) << "it asks for a builder now";
}

TEST_F(LifeTest, AStatueTellsWhyItTakesNothingAndWhenItHasAllStars) {
    constexpr int kUnderClouds = 99060, kAllStarsShine = 1295;
    Open(2, "390");
    // 480 isn't the part this statue collects, so it must stay on the map while a tip explains
    // why.
    const Ref<Object> part = board().CreateItemByPosition("480", item()->Position());
    Frames(60);
    View::Main()->Owner().SetPosition(Vec3(part->Position().XY()));
    Tap(part->Position());
    EXPECT_TRUE(part);
    ASSERT_TRUE(Scene::Find("PrefabUITips/Text"));
    EXPECT_EQ(Scene::Find("PrefabUITips/Text")->Get<Label>()->GetText(), Texts::Of(kUnderClouds));
    auto help = [] {
        HowtoUngradeDlg::Explain(id, HowtoUngradeDlg::OnTheMap);
        const std::string text = Scene::Find("HowtoUpgrade/view/des")->Get<Label>()->GetText();
        // Removed so that the second call reads its own text and not the first one's.
        Scene::Find("HowtoUpgrade")->Destroy();
        Frames(2);
        return text;
    };
    EXPECT_EQ(help(), Texts::Of(HowtoUngradeDlg::OnTheMap));
    StatueModel::Instance().GetStateInfoByType(id)->curStar = StatueStateInfo::kMostStars;
    EXPECT_EQ(help(), Texts::Of(kAllStarsShine));
}

TEST_F(LifeTest, AStatueTakesItsFullTimeHoweverLongItsBuilderWasAwaited) {
    Open(2, "390");
    const auto statue = StatueModel::Instance().GetStateInfoByType(id);
    // One short, so the part brought next leaves the statue waiting for its builder.
    statue->curItemNum = StatueStateInfo::kParts - 1;
    Bring("380");
    ASSERT_EQ(statue->state, StatueStateInfo::WAITCREATE);
    // An hour in which nobody builds. It must not be taken off the time that the panel shows or
    // the job gets.
    Clock::Shift(3600);
    Frames(60);
    const int needed = item()->Get<BaseMoveCtl>()->Info()->needTime;
    ASSERT_TRUE(item()->Find("JianZaoUi"));
    EXPECT_EQ(item()->At<Label>("JianZaoUi/view/times/time").GetText(), TimeUtil::FormatTime(needed));
    Build();
    // The 5 allow for seconds that pass while the button is pressed: of 600 needed, more than 595
    // must be left.
    EXPECT_GT(StatueStateInfo::JobOf(statue).Left(), needed - 5);
}

TEST_F(LifeTest, ABuilderIsCalledWhateverLiesBehindTheHammer) {
    Open(2, "390");
    for (int part = 0; part < StatueStateInfo::kParts; ++part)
        Bring("380");
    auto hammer = item()->Find("ProducerTips");
    ASSERT_TRUE(hammer);
    const Vec3 middle = hammer->Find("bubble")->Position();
    board().CreateItemByIdLocal("60", Grid::At(middle).Key());
    Frames(60);
    LookAtIt();
    // Makes sure that something else does lie under the finger, or the tap would prove nothing.
    ASSERT_GT(Collider::AllAt(middle).size(), 1u);
    Tap(middle);
    EXPECT_EQ(StatueModel::Instance().GetStateInfoByType("390")->state, StatueStateInfo::INCREATE);
}

TEST_F(LifeTest, WhatFindsNoRoomWaits) {
    Open(2, "390");
    auto statue = StatueModel::Instance().GetStateInfoByType("390");
    statue->state = StatueStateInfo::CREATECOMPLETE;
    // Fills rewardList without the panel. The check for at least three leaves something waiting
    // once two have found room.
    ASSERT_TRUE(StatueModel::Instance().Produce(statue));
    const size_t all = statue->rewardList.size();
    ASSERT_GE(all, 3u);
    Enter();
    auto& map = GlobalManager::mainMapCtl();
    // Fills the map until two cells are left, so exactly two of the goods can come out.
    while (map.ManyCellsLeft() > 2)
        board().CreateItemByPosition("2110", Grid::Centre({0, 0}));
    Frames(60);
    auto waiting = [] { return StatueModel::Instance().GetStateInfoByType("390")->rewardList.size(); };
    Take();
    EXPECT_EQ(waiting(), all - 2);
    Take();
    EXPECT_EQ(waiting(), all - 2) << "there is no room";
    Enter();
    // As many removals as there were goods. With 5 goods, 3 are waiting now and up to 5 cells
    // become free for them.
    for (size_t i = 0; i < all; ++i)
        board().RemoveItemById("2110");
    Frames(30);
    Take();
    EXPECT_EQ(waiting(), 0u);
    // It rests only once the last of the goods has come out.
    EXPECT_EQ(StatueModel::Instance().GetStateInfoByType("390")->state, StatueStateInfo::INCD);
}

TEST_F(LifeTest, WhatStandsThereUnbuiltIsNotInTheBook) {
    Open(2, "390");
    EXPECT_FALSE(GameData::Instance().GetTuJianRewardInfo("390"));
}

// Two pieces of work change places: each has its own worker, and keeps him.
TEST_F(LifeTest, ABuilderLeavesWithHisOwnWork) {
    Open(2, "390");
    auto& workers = GameData::Instance().playInfoCtl;
    auto& map = GlobalManager::mainMapCtl();
    // Copied before anything is placed, so later changes to the idle list don't matter.
    const std::string one = map.idleList[0]->localPos, other = map.idleList[1]->localPos;
    BuildModel::Instance().CreateBuildInfo(*ItemRows::GetItemInfoById("859"), one);
    Object* site = board().CreateItemByIdLocal("859", one);
    site->Send("StartJianZao");
    Object* field = board().CreateItemByIdLocal("850", other);
    ASSERT_TRUE(workers.GetWorkerInfoByLocal(one));
    auto& moves = *site->Get<BaseMoveCtl>();
    moves.SwitchItem(moves, *field->Get<BaseMoveCtl>());
    // The worker is found by cell, so his entry has to move with the site, and none may stay
    // behind at the old cell, where the field is now.
    EXPECT_TRUE(workers.GetWorkerInfoByLocal(other));
    EXPECT_FALSE(workers.GetWorkerInfoByLocal(one));
    Wait(86400);
    // After a day the work is done, and both workers are free only if the one on the moved site
    // was found and let go.
    EXPECT_EQ(workers.GetFreeWorkNum(), 2);
}

TEST_F(LifeTest, ABuilderStaysWithItWhereverItGoes) {
    Open(2, "390");
    Frames(90);  // until the clouds have let it go
    auto statue = StatueModel::Instance().GetStateInfoByType("390");
    statue->state = StatueStateInfo::WAITCREATE;
    item()->Get<BaseMoveCtl>()->SetItem(item()->Get<BaseMoveCtl>()->Tile());
    Build();
    auto& workers = GameData::Instance().playInfoCtl;
    ASSERT_TRUE(workers.GetWorkerInfoByLocal(cell()));
    Wait(100);
    EXPECT_LE(workers.GetWorkerInfoByLocal(cell())->leftTime, 500) << "he knows when he is done";
    const std::string before = cell();
    const Cell there{8, -4};
    // Clears the four cells {8, -4}, {8, -5}, {7, -5} and {7, -4} for the statue. The statue
    // itself is skipped in case it already covers one of them.
    for (Cell step : {Cell{0, 0}, Cell{0, -1}, Cell{-1, -1}, Cell{-1, 0}})
        if (Object* small = board().GetItemByLoacl(there + step); small && small != item())
            small->Send("DestroyItem");
    Frames(40);
    LookAtIt();
    Input::Press(0, View::ToScreen(item()->Position()));
    Frames(2);
    for (Cell way : {Cell{7, -4}, there}) {
        Input::Move(0, View::ToScreen(Grid::Centre(way)));
        Frames(2);
    }
    Input::Release(0);
    Frames(60);
    // If the drag had failed, the worker would be found at the old cell and the next check would
    // mean nothing.
    EXPECT_NE(cell(), before);
    EXPECT_TRUE(workers.GetWorkerInfoByLocal(cell()));
    Enter();
    // Together with the 100 seconds before, enough for the building to end, though the statue was
    // moved and the map restarted in between.
    Wait(600);
    EXPECT_EQ(StatueModel::Instance().GetStateInfoByType("390")->state, StatueStateInfo::CREATECOMPLETE);
    EXPECT_EQ(workers.GetFreeWorkNum(), 2);
}

TEST_F(LifeTest, WhatItsBubbleTellsIsItsOwnButSmallThingsCanBeCarriedFromBelowIt) {
    Open(2, "390");
    auto info = StatueModel::Instance().GetStateInfoByType("390");
    info->state = StatueStateInfo::CREATECOMPLETE;
    EventManager::dispatchEvent(EventType::UPDATESTATUEPRENUM, info);
    Frames(150);
    LookAtIt();
    auto bubble = item()->Find("ProducerTips");
    ASSERT_TRUE(bubble);
    const Vec3 place = bubble->Find("bubble")->Position(), rim = place + Vec3(-0.33f, 0.1f);
    // Closes the panel after looking, so that each tap starts from the same situation.
    auto asked = [] {
        const bool open = bool(item()->Find("StatueCollectUI"));
        ItemPanel::CloseAny();
        Frames(30);
        return open;
    };
    for (const char* other : {"60", "1510"}) {
        SCOPED_TRACE(other);
        const Ref<Object> thing = board().CreateItemByPosition(other, {});
        Frames(60);
        thing->SetPosition(place - Vec3(0, 0.1f));
        const Collider* touched = Collider::Topmost(place);
        // A drag from the bubble belongs to a small thing below it, but not to a large one such as
        // 1510.
        EXPECT_EQ(&touched->Owner(), std::string(other) == "60" ? thing.Get() : bubble.Get()) << "whose a drag is";
        for (const char* part : {"icon", "count"}) {
            Tap(bubble->Find("bubble/" + std::string(part))->Position());
            EXPECT_TRUE(asked()) << part;
        }
        Tap(rim);
        // The icon and the count open the panel in both cases. The rim leaves the tap to a small
        // thing and opens the panel only over a large one.
        EXPECT_EQ(asked(), std::string(other) != "60") << "its empty rim";
        thing->Send("DestroyItem");
        Frames(2);
    }
}

TEST_F(LifeTest, ItsBubblePromisesOnlyWhatComes) {
    Open(2, "390");
    auto info = StatueModel::Instance().GetStateInfoByType("390");
    info->state = StatueStateInfo::INREWARD;
    // Three alike are shown with their number. With a different one among them no number would be
    // true, so the label stays empty.
    for (const auto& [goods, number] : {std::pair{std::vector<std::string>{"60", "60", "60"}, "×3"}, {{"60", "60", "1900"}, ""}}) {
        info->rewardList = goods;
        EventManager::dispatchEvent(EventType::UPDATESTATUEPRENUM, info);
        Frames(30);
        EXPECT_EQ(item()->At<Label>("ProducerTips/bubble/count").GetText(), number);
        LookAtIt();
        // The length of the text keeps the picture names apart, as both lists hold three goods:
        // the empty one gives goods3.
        TakePicture("goods" + ToText(int(goods.size() + std::string(number).size())));
    }
}

TEST_F(LifeTest, StatuesThatStandMove) {
    for (auto [land, statue] : {std::pair{2, "390"}, {6, "490"}, {9, "690"}, {13, "800"}, {16, "810"}}) {
        Open(land, statue);
        std::string moves = std::string("Producer/house/alive_") + statue;
        EXPECT_FALSE(item()->Find(moves)) << "a statue that is still dreamt of";
        auto info = StatueModel::Instance().GetStateInfoByType(statue);
        info->state = StatueStateInfo::CREATECOMPLETE;
        EventManager::dispatchEvent(EventType::UPDATESTATUEPRENUM, info);
        Frames(150);
        // Dialogs would cover the picture. Closing one may bring up another, so it goes on until
        // none is found.
        while (auto dialog = Scene::Find<BaseDialog>()) {
            dialog->Owner().Destroy();
            Frames(2);
        }
        LookAtIt();
        Frames(30);
        // "Producer/house/" has 15 characters, so the picture is called alive_390 for the first
        // statue.
        TakePicture(moves.substr(15));
        EXPECT_TRUE(item()->Find(moves));
    }
}
