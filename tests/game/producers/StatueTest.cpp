/*
 * Takes the first statue from its parts through building, reward and waiting to a second reward,
 * once undisturbed and once with the game entered anew after each step, and demands the same
 * outcome. The fixture opens the land and offers taps, presses and drags on the statue; the steps
 * are a list of these, and kStates holds the state expected after the step of the same index. Time
 * passes by shifting the clock and then running some frames.
 */
#include "../screen/MapTest.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/EventManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Hooks.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/producers/DiaoXiangItem.h"

using State = StatueStateInfo;

// The land on which the first statue stands.
class StatueTest : public MapTest {
protected:
    void SetUp() override {
        MapTest::SetUp();
        for (const auto& line : GameModelManager::Instance().listStory())
            player().storyList.push_back(line->id);
        Scene::Find("Grid")->Get<GridManager>()->OpenMapByType(2);
        EventManager::dispatchEvent(EventType::OPENYUNEVENT, GameModelManager::Instance().GetMainUnLock(2));
        Frames(10);
        LookAtIt();
    }
    static ItemCreateManager& board() { return *ItemCreateManager::Instance(); }
    // Looked up on each call, so that no step holds on to a pointer from before Enter().
    static Object* item() { return board().GetItemByItemId("390"); }
    static Rec<State> statue() { return StatueModel::Instance().GetStateInfoByType("390"); }
    static void LookAtIt() {
        Vec3 place = item()->Position();
        View::Main()->Owner().SetPosition({place.x, place.y, 0});
    }
    static void TapIt() {
        LookAtIt();
        Tap(item()->Position());
    }
    static void Press(const char* path) {
        // A failed ASSERT leaves just this method; the test itself goes on.
        ASSERT_TRUE(item()->Find(path)) << path;
        Frames(20);
        Tap(item()->Find(path)->Position());
    }
    // As a finger does that carries it there.
    static void Bring(const char* itemId) {
        // With the statue's tile at 10,10 the corner is 9,9. The item is made near 7,7 and carried
        // over 8,8 to 9,9, with frames between the moves so that the drag doesn't happen in one
        // jump.
        Cell corner = Cell::Of(item()->Get<BaseItem>()->Tile()->localPos) + Cell{-1, -1};
        auto& map = GlobalManager::mainMapCtl();
        std::string before = map.GetNearTile(corner + Cell{-2, -2}, 1).front()->localPos;
        board().CreateItemByIdLocal(itemId, before);
        Frames(60);
        LookAtIt();
        Input::Press(0, View::ToScreen(Grid::Stand(Cell::Of(before))));
        Frames(2);
        Input::Move(0, View::ToScreen(Grid::Centre(corner + Cell{-1, -1})));
        Frames(2);
        Input::Move(0, View::ToScreen(Grid::Centre(corner)));
        Frames(2);
        Input::Release(0);
        Frames(40);
    }
    // The same presents each time
    static void Produce() {
        if (!item()->Find("CollectUI"))
            TapIt();
        // Seeded after the tap, whose frames may draw numbers themselves, and right before the
        // click that is to give the same presents.
        Random::Seed(7);
        item()->Find("CollectUI/view/collbtn")->SendNearest("ClickCollectEvent");
        Frames(30);
    }
};

TEST_F(StatueTest, WhoeverIsKilledAtAnyStepEndsWithTheSame) {
    const std::vector<std::function<void()>> steps{
        [] { Bring("380"); }, [] { Bring("380"); }, [] { Bring("380"); }, [] { Bring("380"); },
        [] { if (!item()->Find("JianZaoUi")) TapIt(); Press("JianZaoUi/view/btn"); },
        [] { Clock::Shift(600); Frames(70); },
        Produce,
        [] { TapIt(); Frames(90); },
        [] { Clock::Shift(8 * 3600); Frames(70); },
        Produce,
        [] { TapIt(); Frames(90); },
    };
    // The fourth part turns WAITOPEN into WAITCREATE. There must be as many entries as steps, 11
    // each.
    const int kStates[]{State::WAITOPEN, State::WAITOPEN, State::WAITOPEN, State::WAITCREATE, State::INCREATE,
                        State::CREATECOMPLETE, State::INREWARD, State::INCD, State::CREATECOMPLETE, State::INREWARD, State::INCD};
    auto play = [&](bool killed) {
        for (size_t i = 0; i < steps.size(); ++i) {
            steps[i]();
            // The state is checked after entering, so this run sees what was saved.
            if (killed) {
                Enter();
                LookAtIt();
            }
            EXPECT_EQ(statue()->state, kStates[i]) << "step " << i;
            TakePicture("statue" + std::to_string(i) + (killed ? "k" : ""));
        }
        // Items are counted by id and not by cell, so where something came to lie makes no
        // difference.
        std::map<std::string, int> counts;
        for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
            ++counts[tile->itemId];
        counts["stamina"] = player().tiLi;
        counts["experience"] = player().curExp;
        counts["free workers"] = GameData::Instance().playInfoCtl.GetFreeWorkNum();
        return counts;
    };
    auto undisturbed = play(false);
    EXPECT_FALSE(undisturbed.contains("380"));
    EXPECT_EQ(undisturbed["free workers"], 2);
    // Called by hand so that the second run begins with a new fixture; the framework's own
    // TearDown then closes the second SetUp.
    TearDown();
    SetUp();
    EXPECT_EQ(play(true), undisturbed);
}
