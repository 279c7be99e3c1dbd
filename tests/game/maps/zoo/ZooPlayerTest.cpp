/*
 * Plays the zoo through in fast motion and checks two promises: a kill loses nothing, and there is
 * soon something to merge again. Each round taps, unloads and merges, takes a ledger of all that
 * is owned, starts the game anew and compares the ledgers. Only then does the clock move on by
 * half an hour. The environment sets the length of the run, which otherwise is one day.
 */
#include "ZooVisit.h"

#include <cstdlib>

#include "engine/core/Lists.h"
#include "engine/draw/View.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooMagicItem.h"
#include "game/maps/zoo/ZooMainUI.h"
#include "game/maps/zoo/ZooRoomItem.h"

namespace {
// Somebody who looks in every half hour, takes what there is and merges all that can be merged. After each visit the game is
// killed, and everything is counted.
class ZooPlayer : public ZooVisit {
protected:
    using Ledger = std::map<std::string, int>;

    void SetUp() override {
        ZooVisit::SetUp();
        Settle();
    }
    static Ledger Owned() {
        Ledger owned{{"level", Zoo()._level}, {"experience", Zoo()._experience}, {"coins", GameData::Instance().playInfo->gold},
                     {"gems", GameData::Instance().playInfo->zuanShi}, {"leaves", Zoo()._greenGold}, {"berries", Zoo()._blueGold},
                     {"flowers", Zoo()._yellowGold}, {"gifts", Zoo()._giftCount}};
        // Each open cell adds one under the id it holds, so the ledger notices a lost or doubled
        // cell as well as a lost thing.
        for (const auto& [cell, tile] : Map().m_openDic)
            ++owned[tile->itemId];
        for (const auto& [key, cargo] : Zoo()._airList)
            for (int item : cargo)
                ++owned["on board of an airship: " + ToText(item)];
        for (int animal : Zoo()._bagList)
            ++owned["in the bag: " + ToText(animal)];
        for (const auto& [item, count] : Zoo()._decorateList)
            owned["in store: " + ToText(item)] = count;
        return owned;
    }
    static void TapFireflies() {
        for (auto* firefly : Scene::FindAll<ZooMagicItem>()) {
            Touch finger;
            finger.screen = {600, 300};
            firefly->OnPress(finger);
            finger.phase = Phase::Ended;
            firefly->OnRelease(finger);
        }
    }
    static void UnloadAirships() {
        auto& airships = ZooCargo::Instance();
        // Walks over a copy, because Remove takes airships out of the very list that is being
        // visited.
        for (const auto& plane : std::vector(airships.List())) {
            if (!airships.TakeOut(*plane, {}))
                continue;
            Board().CreateItemByList(plane->itemList, Cell{-3, -3}.Key(), {});
            // What is still in itemList after unloading stays aboard and is saved; an airship with
            // nothing left is removed.
            plane->itemList.empty() ? airships.Remove(plane) : airships.Save();
        }
    }
    static int Visit() {
        Settle(2);
        TapFireflies();
        UnloadAirships();
        for (const char* source : {"3120", "3170", "3180", "3190", "3211", "3240", "3200", "3150"})
            for (const Ref<Object>& item : Standing(source))
                if (item)
                    Tap(item);
        for (Object* house : Board().GetItemListByKindType(ItemInfo::ZooObstacle))
            house->Get<ZooRoomItem>()->Collect();
        if (Zoo().ShownLevel() >= 5)
            Scene::Find<ZooMainUI>()->OnClickedGiftBtn();
        int merges = MergeAll();
        Frames(90);
        Settle(2);
        return merges;
    }
    static void Look(const char* name) {
        View::Main()->Owner().SetPosition({12, 0, -10});
        View::Main()->SetSize(22);
        TakePicture(name);
    }
};
}

// HOURS=2000 plays to the last land and tells when each level came; LOOK=FOLDER leaves pictures of the whole zoo.
TEST_F(ZooPlayer, LosesNothingAndAlwaysFindsSomething) {
    constexpr int kHalfHour = 1800, kPatience = 6;
    const char* hours = std::getenv("HOURS");
    // Two visits make an hour: 48 by default, 4000 for HOURS=2000.
    const int visits = 2 * (hours ? std::atoi(hours) : 24);
    Look("zoo-start");
    int idle = 0, level = 1;
    for (int visit = 1; visit <= visits; ++visit) {
        // Any merge sets the count back to 0. Five idle visits in a row still pass, the sixth
        // fails.
        idle = Visit() > 0 ? 0 : idle + 1;
        ASSERT_LT(idle, kPatience) << "hour " << visit / 2 << ", level " << Zoo().ShownLevel() << ", " << Things() << " things on "
                                   << Map().m_openDic.Count() << " cells";
        Ledger before = Owned();
        Enter();
        ASSERT_EQ(Owned(), before) << "hour " << visit / 2;
        // Without HOURS the level isn't followed, so a short run prints nothing. A visit that
        // jumps from level 11 to 13 leaves no middle picture.
        if (Zoo().ShownLevel() > level && hours) {
            level = Zoo().ShownLevel();
            std::printf("hour %d: level %d, %d houses, %d things on %d cells\n", visit / 2, level, int(Zoo().zooRoomList.size()), int(Things()),
                        int(Map().m_openDic.Count()));
            if (level == 12)
                Look("zoo-middle");
        }
        if (Zoo().zooRoomList.size() == 29)
            break;
        // The clock moves only after the comparison, so nothing that ripens in the half hour can
        // blur it.
        Clock::Shift(kHalfHour);
    }
    Look("zoo-end");
    EXPECT_GT(Zoo().ShownLevel(), 3);
}
