/*
 * Plays a patient player over several days and checks the pace of the zoo: enough to merge each
 * day, a level within bounds, and nothing gained or lost by a kill. Play splits each day into
 * visits, and Visit goes up to four rounds of landing cargo, collecting, merging and swapping.
 * What Trade sends off by airship comes down when Land runs in a later round or visit. After each
 * visit Owned is compared across a restart, and then the clock is moved on. The tests choose the
 * number of visits and the bounds for the result.
 */
#include "ZooVisit.h"

#include <cstdlib>
#include <map>

#include "engine/core/Lists.h"
#include "engine/draw/View.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/ZooCargo.h"
#include "game/maps/zoo/ZooMagicItem.h"
#include "game/maps/zoo/ZooMainUI.h"
#include "game/maps/zoo/ZooRoomItem.h"

namespace {
// Somebody who buys nothing, and tells how the zoo grows day by day
class ZooPaceTest : public ZooVisit {
protected:
    // Whoever has grown up and has no house to move into is swapped for a young one of the next colour.
    static void Trade() {
        constexpr int kHalfGrown = 3;
        if (Zoo().ShownLevel() < 8)
            return;
        for (const auto& [itemId, places] : Kinds()) {
            // Those of hedge and of clay count as one that has grown up.
            const std::string animal = itemId == "3440" ? "4015" : itemId == "3480" ? "4416" : itemId;
            auto row = GameModelManager::Instance().ZooZooInfo().Get(ToInt(animal));
            auto house = GameModelManager::Instance().GetZooRoomConfig(animal);
            // An animal passes if a house is configured for it, the zoo already has that house,
            // and its quality is 2 at most, so that the young one is of quality 3 at most. For
            // 3440 and 3480 the animal differs from itemId, so it isn't asked whether the house is
            // there.
            if (!row || row->quality > 2 || !house || (animal == itemId && !Zoo().GetZooRoomInfo(house->itemId)))
                continue;
            std::vector<int> offered;
            for (int type : Zoo().activeAnimalList)
                if (auto young = GameModelManager::Instance().GetZooZooInfoByType(type, kHalfGrown, row->quality + 1))
                    offered.push_back(young->itemId);
            for (const std::string& place : places)
                if (!offered.empty()) {
                    // One goes for each one sent, so the number stays the same if those on the way
                    // are counted. With nothing on offer nobody is given away.
                    Board().GetItemByLocal(place)->Send("DestroyItem");
                    ZooCargo::Send({offered[size_t(Random::Range(0, int(offered.size())))]}, {1, 1});
                }
        }
    }
    static void Land() {
        // Walks over a copy, because Remove changes the list of planes.
        for (const auto& plane : std::vector(ZooCargo::Instance().List())) {
            // What finds a place comes off itemList. A plane with goods left stays in the list,
            // and the next Land tries it again.
            Board().CreateItemByList(plane->itemList, Cell{-3, 1}.Key(), {});
            if (plane->itemList.empty())
                ZooCargo::Instance().Remove(plane);
        }
        ZooCargo::Instance().Save();
    }
    // Of five minutes or so
    static int Visit() {
        constexpr int kPatience = 60;
        int merges = 0;
        // kPatience holds for the whole visit: after 45 merges in the first round the second may
        // do 15. A round without a merge ends the visit early.
        for (int round = 0; round < 4; ++round) {
            for (auto* firefly : Scene::FindAll<ZooMagicItem>()) {
                Touch finger;
                firefly->OnPress(finger);
                finger.phase = Phase::Ended;
                firefly->OnRelease(finger);
            }
            Land();
            // A tap may do away with another item of the same list, so each Ref is checked before
            // its use.
            for (const char* source : {"3120", "3150", "3170", "3180", "3190", "3211", "3210", "3220", "3230", "3240", "3200"})
                for (const Ref<Object>& item : Standing(source))
                    if (item && item->Get<BaseMoveCtl>()->Tile()->IsOpen())
                        Tap(item);
            for (auto* house : Scene::FindAll<ZooRoomItem>())
                house->Collect();
            if (Zoo().ShownLevel() >= 5)
                Scene::Find<ZooMainUI>()->OnClickedGiftBtn();
            int more = MergeAll(kPatience - merges);
            merges += more;
            Settle(3);
            Trade();
            if (more == 0)
                break;
        }
        return merges;
    }
    // All that the player has, wherever it is
    using Ledger = std::map<std::string, int>;
    // One map holds numbers and things alike, so a single comparison covers them and a failure
    // names the entries.
    static Ledger Owned() {
        Ledger owned{{"level", Zoo()._level}, {"experience", Zoo()._experience}, {"coins", GameData::Instance().playInfo->gold},
                     {"gems", GameData::Instance().playInfo->zuanShi}, {"leaves", Zoo()._greenGold}, {"berries", Zoo()._blueGold},
                     {"flowers", Zoo()._yellowGold}, {"gifts", Zoo()._giftCount}};
        for (const auto& [cell, tile] : Map().m_openDic)
            ++owned[tile->itemId];
        // Counted by item and not by airship, so it makes no difference which ship carries what.
        for (const auto& [key, cargo] : Zoo()._airList)
            for (int item : cargo)
                ++owned["on board of an airship: " + ToText(item)];
        for (int animal : Zoo()._bagList)
            ++owned["in the bag: " + ToText(animal)];
        for (const auto& [item, count] : Zoo()._decorateList)
            owned["in store: " + ToText(item)] = count;
        return owned;
    }
    // From above, with LOOK=FOLDER
    static void Look(const std::string& name) {
        View::Main()->Owner().SetPosition({12, 0, -10});
        View::Main()->SetSize(22);
        TakePicture(name);
    }
    // Within fourteen hours of each day, and killed after each visit. Gives the level.
    static int Play(int visits) {
        constexpr int kHour = 3600, kAwake = 14;
        // Without DAYS it is five days. A text that is no number gives 0, and then no day is
        // played.
        const char* asked = std::getenv("DAYS");
        const int days = asked ? std::atoi(asked) : 5;
        Settle();
        for (int day = 1; day <= days; ++day) {
            // With 4 visits the pause is 14 * 3600 / 4 = 12600 seconds. Three pauses make 37800,
            // and after the last visit the remaining 48600 of the day go by.
            int merges = 0, pause = kAwake * kHour / visits;
            for (int visit = 1; visit <= visits; ++visit) {
                merges += Visit();
                Ledger before = Owned();
                // This Enter comes before the clock moves, so a difference is due to the restart
                // and not to time gone by. The one after the shift is the player coming back.
                Enter();
                EXPECT_EQ(Owned(), before) << "killed on day " << day;
                Clock::Shift(visit < visits ? pause : 24 * kHour - pause * (visits - 1));
                Enter();
                Settle(2);
            }
            EXPECT_GT(merges, 5 * 4) << "there is always something to do, also on day " << day;
            // Of five days 1, 2 and 5 get a picture, as 5 / 2 gives 2.
            if (day == 1 || day == days / 2 || day == days)
                Look("zoo-" + ToText(visits) + "-day" + ToText(day));
            std::printf("%d visits, day %2d: level %2d, %2zu houses, %3d merges, %zu cells\n", visits, day, Zoo().ShownLevel(),
                        Zoo().zooRoomList.size(), merges, Map().m_openDic.Count());
        }
        return Zoo().ShownLevel();
    }
};
}

// DAYS=30 tells how it goes on.
TEST_F(ZooPaceTest, ACasualPlayerAlwaysFindsSomethingToMerge) {
    // Play has to come first, since the next check counts the houses in the zoo it leaves behind.
    EXPECT_GE(Play(4), 8);
    EXPECT_GE(Zoo().zooRoomList.size(), 4u) << "families find a home while they are news";
}
TEST_F(ZooPaceTest, AnEagerOneIsNotFarAhead) { EXPECT_LE(Play(12), 14); }
