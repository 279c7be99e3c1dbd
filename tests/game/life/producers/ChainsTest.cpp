// Nothing on the board is dead: whatever play brings there merges, does something when it is touched, or is taken in.
#include <deque>
#include <set>

#include "engine/core/Strings.h"
#include "game/core/rows/CastleInfo.h"
#include "game/core/rows/DropInfo.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/FarmInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/KanFaInfo.h"
#include "game/core/rows/ShopInfo.h"
#include "game/core/rows/StatueInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/Rewards.h"
#include "tests/game/play/MapTest.h"

namespace {
// Collects every item that can come to the board by following the tables. Add puts an id into
// m_known and, the first time only, into m_new; Reachable takes ids from m_new and adds whatever
// they lead to until none is left. Since no id is queued twice, chains that run in a circle end
// too.
class ChainsTest : public GameTest {
protected:
    // From the land's own items on, through merges, felling, chests, statues, factories and farms.
    std::set<std::string> Reachable() {
        auto& tables = GameModelManager::Instance();
        for (const auto& [area, cells] : tables.MainMapTypeTileDic())
            for (const auto& cell : cells)
                Add(cell->itemId);
        for (const auto& offer : tables.shopInfoList())
            Add(offer->forSell[0]);
        while (!m_new.empty()) {
            std::string id = m_new.front();
            m_new.pop_front();
            Rec<ItemInfo> item = tables.GetItemInfoById(id);
            Add(item->composeId);
            if (item->kindType != ItemInfo::Pickup)  // those pay into the profile
                AddDrops(item->dropId);
            // What falls at each step of the work counts, and also what is left standing after the
            // last one.
            for (const auto& step : tables.GetKanFaInfoByItemId(id)) {
                AddDrops(step->dropId);
                Add(step->lastDropId);
            }
            for (const auto& row : tables.statueInfo())
                if (row->itemId == id)
                    AddDrops(row->dropId);
            for (const auto& row : tables.listCastle())
                if (row->itemId == id)
                    AddDrops(row->dorpIdNormal), AddDrops(row->dropIdLast);
            if (Rec<FarmInfo> farm = tables.farmDic().Get(id))
                AddDrops(farm->dropId1), AddDrops(farm->dropId2);
        }
        return m_known;
    }

private:
    // Ids without a row are passed over, so callers needn't check what they read from a table.
    void Add(const std::string& id) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
        // Counters of the profile never lie on the board; the zoo and the seasons have rules of their own.
        bool onBoard = item && !Rewards::IsCounted(ToInt(id)) && !item->itemType.empty() && item->isZoo != 1 && item->kindType != ItemInfo::Seasonal;
        if (onBoard && m_known.insert(id).second)
            m_new.push_back(id);
    }
    // "id,weight;id,weight" in every column
    void AddDrops(int dropId) {
        Rec<DropInfo> drops = DropRows::GetDropInfo(dropId);
        if (!drops)
            return;
        // Groups are parted by '~', entries by ';', and the id stands before the comma:
        // "860,5;1060,1~850,2" adds 860, 1060 and 850. The weight is ignored, so even a rare drop
        // counts as reachable.
        auto add = [&](const std::string& text) {
            for (const std::string& group : Split(text, '~'))
                for (const std::string& entry : Split(group, ';'))
                    Add(Split(entry, ',')[0]);
        };
        add(drops->fixedDrop), add(drops->randomDrop);
        for (const auto* lists : {&drops->roleCaiLiaos, &drops->diaoXiangCaiLiaos})
            for (const std::string& list : *lists)
                add(list);
    }

    std::deque<std::string> m_new;
    std::set<std::string> m_known;
};
}

TEST_F(ChainsTest, EveryChainLeadsSomewhere) {
    // Only returns true, so asking the rules shows whether one fits the item without doing
    // anything to it.
    auto known = [](auto&&) { return true; };
    for (const std::string& id : Reachable()) {
        const ItemInfo& item = *ItemRows::GetItemInfoById(id);
        // One way on is enough: a next item to merge into, being a friend, a rule for touching it,
        // or a rule for taking it in.
        bool leads = !item.composeId.empty() || item.IsFriend() || ItemCreateManager::taps.Ask(item, known) ||
                     ItemCreateManager::items.Ask(item, known);
        EXPECT_TRUE(leads) << id << " of family " << item.itemType << ", kind " << item.kindType << ", ends as " << item.itemName;
    }
}
