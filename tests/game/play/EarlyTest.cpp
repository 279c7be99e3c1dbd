/*
 * Checks that whoever comes early or late still gets all that a drop holds. The first three tests
 * set the state of player, town, farms or statues directly, then roll each drop twice from one
 * seed: by the bare table, and through the code that hands things out. The two counts must agree.
 * WhyClosed goes before the chests, with an empty text for an open one; a closed chest passes if
 * it gives a reason. The last test takes one chest across the level that opens it.
 */
#include "MapTest.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/Goods.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/BoxInfo.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/KanFaInfo.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/SeasonRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/Ways.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Rewards.h"

namespace {
// Whoever has friends, monuments and streets before the levels that their things need, or late.
class EarlyTest : public MapTest {
protected:
    static constexpr int kFriends = 14, kLevels = 34;

    // How many things the drop is rolled for, and how many of them come. The same luck decides both.
    struct Fall { size_t rolled, came; };
    // Seeding twice with the same number gives both rolls the same luck, so chance can't make them
    // differ. The table's pieces are summed, while the result's entries are counted: 3 of one
    // thing and 1 of another make rolled 4, and roll must return 4 entries to match.
    template <class Roll>
    static Fall Compare(int dropId, Roll&& roll) {
        static unsigned s_luck = 0;
        Random::Seed(++s_luck);
        size_t rolled = 0;
        for (const auto& [id, count] : DropRows::GetDropItemList(dropId))
            rolled += size_t(count);
        Random::Seed(s_luck);
        return {rolled, roll(dropId).size()};
    }
    // The house that is looked for
    static void StandAt(int street, int house) {
        FairytownData& town = *FairytownDataCtl::Instance().fairytownData;
        town.isopen = true;
        town.curactivityarea = street;
        town.curactivitypart = house;
    }
    static void BuildFarms(bool whole) {
        for (const char* farm : {ItemIds::cowShed, ItemIds::coop})
            LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(farm)->state = whole ? LivesFarmsStateInfo::Built : LivesFarmsStateInfo::Asleep;
    }
    static void ExpectFullOrClosed(const std::string& chest) {
        if (!WhyClosed(chest).empty())
            return;
        const Fall fall = Compare(ItemRows::GetItemInfoById(chest)->dropId, FillChest);
        EXPECT_EQ(fall.came, fall.rolled) << "chest " << chest << " at level " << player().playerLevel << " with " << player().roleLevel << " friends";
    }
};
}

TEST_F(EarlyTest, AChestIsFullOrTellsWhenItOpens) {
    constexpr int kOpens = 2;  // the player opens it, and doesn't choose
    player().openFunList.push_back(PlayInfo::RedWorkers);
    StandAt(1, 1);
    for (player().roleLevel = 0; player().roleLevel <= kFriends; ++player().roleLevel)
        for (player().playerLevel = 1; player().playerLevel <= kLevels; ++player().playerLevel) {
            // The parity of the sum shows both states without a third loop: 3 friends at level 4
            // make 7, so both farms are built; at level 5 they make 8, and both sleep.
            BuildFarms((player().roleLevel + player().playerLevel) % 2);
            for (const auto& [id, box] : GameModelManager::Instance().boxDic())
                if (box->boxType <= kOpens)
                    ExpectFullOrClosed(id);
        }
    // The loops leave their counters one past the end, so the player now has level 35 and 15
    // friends. No boxType is left out here, and a reason for being closed no longer excuses a
    // chest.
    for (const auto& [id, box] : GameModelManager::Instance().boxDic())
        EXPECT_EQ(WhyClosed(id), "") << id << " for whoever has reached the last level";
}

TEST_F(EarlyTest, TownChestsAreFullInEveryStreet) {
    for (int street = 1; street <= FairytownDataCtl::kAreas; ++street)
        for (const auto& house : SeasonRows::GetZuruvTownConfig(street))
            for (player().playerLevel = 1; player().playerLevel <= kLevels; ++player().playerLevel) {
                SCOPED_TRACE(street);
                StandAt(street, house->partid);
                for (const char* chest : {"20001", "20002", "20003"}) {
                    // Needs its own check, since ExpectFullOrClosed returns quietly for a closed
                    // chest.
                    EXPECT_EQ(WhyClosed(chest), "");
                    ExpectFullOrClosed(chest);
                }
            }
}

TEST_F(EarlyTest, AWonderMineIsFullForEveryMonument) {
    constexpr int kFirst = 2261;
    const auto& ids = GameData::statueIds;
    for (size_t built = 0; built < ids.size(); ++built) {
        // All states are set anew in each round, before the active level is read for the mine's
        // id. With built at 2, ids[0] and ids[1] are INCD and the rest WAITOPEN.
        for (size_t i = 0; i < ids.size(); ++i)
            StatueModel::Instance().GetStateInfoByType(ids[i])->state = i < built ? StatueStateInfo::INCD : StatueStateInfo::WAITOPEN;
        const std::string mine = ToText(kFirst + StatueModel::Instance().GetActiveLevel());
        for (player().playerLevel = 1; player().playerLevel <= kLevels; ++player().playerLevel)
            for (const auto& step : ProducerRows::GetKanFaInfoByItemId(mine)) {
                const Fall fall = Compare(step->dropId, Goods::Roll);
                EXPECT_EQ(fall.came, fall.rolled) << built << " monuments at level " << player().playerLevel;
            }
    }
}

TEST_F(EarlyTest, NobodyIsLedToAChestThatStaysClosed) {
    constexpr const char* kStoryChest = "1750";
    constexpr int kCinderella = 6, kHerLevel = 13;
    player().roleLevel = kCinderella;
    player().playerLevel = kHerLevel - 1;
    const Object* chest = ItemCreateManager::Instance()->CreateItemByPosition(kStoryChest, {});
    const Ways ways{Way::Item(kStoryChest)}, aboard{Way::Aboard([](const ItemInfo& item) { return item.itemId == kStoryChest; })};
    Rewards::Give({{ToInt(kStoryChest), 1}}, {});
    EXPECT_EQ(WhyClosed(kStoryChest), "Reach level 13 to open this.");
    EXPECT_FALSE(ways.Exist());
    EXPECT_FALSE(aboard.Exist());
    // Calls Tell again before each reading, so the label's text belongs to the player's present
    // level and not to the one before the change.
    const auto hint = [&] {
        ItemInfoBar::Tell(chest->Get<BaseItem>());
        return Scene::Find("PrefabmainPanel/itemInfo/hint")->Get<Label>()->GetText();
    };
    EXPECT_TRUE(hint().starts_with("Reach level 13 to open this.")) << hint();
    player().playerLevel = kHerLevel;
    EXPECT_TRUE(aboard.Exist());
    EXPECT_TRUE(hint().starts_with("Tap to open")) << hint();
    EXPECT_EQ(ways.Goal(), chest->Get<BaseItem>()->Tile()->localPos);
}
