// Whether what is sold and merged is worth it, in gems: at what players can change it for, whatever the tables ask.
#include <cmath>
#include <map>

#include "engine/core/Strings.h"
#include "game/core/DropTypeInfo.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/BuildActInfo.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/KanFaInfo.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/ShopInfo.h"
#include "game/core/rows/ShopRows.h"
#include "game/core/rows/ZooBoxInfo.h"
#include "game/core/rows/ZooShopInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/calendar/GiftTrack.h"
#include "game/events/stars/StarEvent.h"
#include "game/life/pets/PetSystemCtl.h"
#include "game/shop/goods/MySteryShop.h"
#include "tests/game/core/ContentFixture.h"

namespace {
// How many gems one unit of each currency is worth, passed down through every nested drop so that
// a whole chest is counted at one set of rates.
struct Rates {
    double coin, magic, stamina;
    double first;  // of a family, with which one can only merge
};
// Six coins, five energy or three stamina make a gem. kOnlyGems is all zeros, so under it nothing
// counts but the gems that come out themselves.
constexpr Rates kRates{1 / 6., 1 / 5., 1 / 3., 5}, kOnlyGems{};

class WorthTest : public ContentFixture {
protected:
    // The first three are compared with itemType, kSpring with itemId.
    static constexpr const char *kJuice = "51", *kSparks = "2023", *kBoxes = "102", *kSpring = "9200";

    // What is collected for its stamina, at home or on an island
    static int StaminaIn(const ItemInfo& item) {
        // The points follow from the id: 2093 of type kJuice gives 10 * 3 = 30, 2073 of type
        // kSparks 5 * 3 = 15. Callers read 0 as "not collected for stamina".
        const int id = ToInt(item.itemId);
        return item.itemType == kJuice ? 10 * (id - 2090) : item.itemType == kSparks ? 5 * (id - 2070) : item.itemId == kSpring ? 30 : 0;
    }
    static bool IsPack(int item) { return item >= PetSystemCtl::FirstPack && item <= PetSystemCtl::LastPack; }
    // "3-4" or "3,4"
    static double Middle(const std::string& range, char to) {
        // A single number is both the first and the last piece, so "3" gives 3 and "3-4" gives
        // 3.5.
        auto ends = Split(range, to);
        return (ToInt(ends[0]) + ToInt(ends.back())) / 2.;
    }

    // "ID,WEIGHT;ID,WEIGHT"
    template <class F>
    static double Mean(const std::string& entries, F&& worth) {
        // The weights needn't add up to 100, as the sum is divided by their total: weights 1 and 3
        // on worths 10 and 20 give 70 / 4 = 17.5.
        double sum = 0, weights = 0;
        for (const std::string& entry : Split(entries, ';')) {
            auto parts = Split(entry, ',');
            sum += ToInt(parts.at(1)) * worth(parts[0]);
            weights += ToInt(parts[1]);
        }
        return sum / weights;
    }
    // What becomes this, and isn't of another family
    static std::string Before(const ItemInfo& item) {
        // The table only knows what an item becomes, so the way back is built once, on the first
        // call. A step into another itemType is left out, which makes that next item the first of
        // its own family.
        static const auto s_before = [] {
            std::map<std::string, std::string> before;
            for (const auto& [id, row] : ItemRows::itemDic())
                if (auto next = ItemRows::GetItemInfoById(row->composeId); next && next->itemType == row->itemType)
                    before[next->itemId] = id;
            return before;
        }();
        auto at = s_before.find(item.itemId);
        return at == s_before.end() ? "" : at->second;
    }
    // The mean worth of one opening, in gems. It calls Worth for each item and Worth calls it for
    // items with a drop, so the recursion ends only as long as no drop leads back to itself.
    static double Inside(const DropInfo& drop, const Rates& rates) {
        auto worth = [&](const std::string& id) { return Worth(id, rates); };
        auto count = [](const std::string& number) { return double(ToInt(number)); };
        double sum = 0;
        for (const std::string& entry : drop.fixedDrop.empty() ? std::vector<std::string>() : Split(drop.fixedDrop, ';'))
            sum += ToInt(Split(entry, ',').at(1)) * worth(Split(entry, ',')[0]);
        if (!drop.randomDrop.empty()) {
            // The two columns run in parallel: group i is drawn as often as count i says. With
            // "1,3" that is 2 draws on average, each at the weighted mean of the group. A group
            // without a count throws.
            auto counts = Split(drop.randomDropNum, '~'), groups = Split(drop.randomDrop, '~');
            for (size_t i = 0; i < groups.size(); ++i)
                sum += Middle(counts.at(i), ',') * Mean(groups[i], worth);
        }
        // Here Mean is used twice: with count it averages how many come, with worth what one of
        // them is worth. Only the first list of materials is priced.
        if (!drop.roleNum.empty())
            sum += Mean(drop.roleNum, count) * Mean(drop.roleCaiLiaos.at(0), worth);
        if (!drop.diaoXiangNum.empty())
            sum += Mean(drop.diaoXiangNum, count) * Mean(drop.diaoXiangCaiLiaos.at(0), worth);
        return sum;
    }
    // The order of the cases matters: currencies first, then stamina, boxes and drops, and only
    // what has none of these is priced by its family.
    static double Worth(const std::string& id, const Rates& rates = kRates) {
        // Built anew on each call because it depends on the rates; a static map would keep those
        // of the first caller.
        const std::map<std::string, double> kPlain{{ItemIds::gems, 1}, {ItemIds::coins, rates.coin},
                                                   {ItemIds::energy, rates.magic}, {ItemIds::stamina, rates.stamina}};
        if (auto plain = kPlain.find(id); plain != kPlain.end())
            return plain->second;
        // From here on the id must be in the item table, as the result is dereferenced unchecked.
        const ItemInfo& item = *ItemRows::GetItemInfoById(id);
        if (int stamina = StaminaIn(item))
            return stamina * rates.stamina;
        if (item.itemType == kBoxes) {
            // The first choice stands for the whole box, times the number of it that one gets.
            const DropTypeInfo choice = DropRows::GetStatueBoxDrop(ToInt(id)).at(0);
            return choice.dropNum * Worth(ToText(choice.itemdId), rates);
        }
        if (auto drop = DropRows::GetDropInfo(item.dropId))
            return Inside(*drop, rates);
        const std::string before = Before(item);
        // Three merge into one, so each level is worth three of the one before: 5, 15, 45 at
        // kRates.
        return before.empty() ? rates.first : 3 * Worth(before, rates);
    }
    static std::vector<Rec<ShopInfo>> IslandsShop() { return ReadTable<ShopInfo>("content/tables/IsolaExcel/activityShopList.csv"); }
    // What one of each thing costs there in this currency
    static std::multimap<std::string, double> PricesIn(const std::vector<Rec<ShopInfo>>& shop, const std::string& currency) {
        // A multimap, since one thing can be sold in several rows at different prices. A row that
        // asks 100 for 5 pieces is entered as 20.
        std::multimap<std::string, double> prices;
        for (const auto& row : shop)
            if (!row->costList.empty() && row->costList[0] == currency)
                prices.emplace(row->forSell.at(0), double(ToInt(row->costList.at(1))) / ToInt(row->forSell.at(1)));
        return prices;
    }
    // The same of all that is sold for gems
    static std::multimap<std::string, double> Prices() {
        auto prices = PricesIn(ShopRows::shopInfoList(), ItemIds::gems);
        prices.merge(PricesIn(IslandsShop(), ItemIds::gems));
        // Rows whose needdiamond is 0 aren't sold for gems and would come in as free.
        for (const auto& good : ReadTable<MySteryShopInfo>("content/tables/mysteryshopdata/mySteryShopInfos.csv"))
            if (good->needdiamond)
                prices.emplace(ToText(good->itemid), double(good->needdiamond) / good->itemnum);
        return prices;
    }
};
}

TEST_F(WorthTest, NobodyLosesByMerging) {
    for (const auto& [id, item] : ItemRows::itemDic()) {
        // Items priced by their family are three times the one before by definition, so only kinds
        // with a worth of their own are compared.
        const bool holds = item->kindType == ItemInfo::Chest || item->kindType == ItemInfo::Pickup || item->itemType == kJuice;
        if (holds && !item->composeId.empty()) {
            EXPECT_LE(3 * Worth(id), Worth(item->composeId) + 1e-6) << id;
        }
    }
}

// They are merged for what their stamina brings, which is mostly things for friends and monuments.
TEST_F(WorthTest, AMergedTreeOrOreGivesNoLessForItsStamina) {
    // Total worth over total stamina of all steps, not the mean of their ratios: steps worth 10
    // and 20 at 5 stamina each give 30 / 10 = 3. Without any step this is 0 / 0, and the
    // comparison below fails.
    auto forAPoint = [](const ItemInfo& item) {
        double sum = 0;
        int stamina = 0;
        for (const auto& step : ProducerRows::GetKanFaInfoByItemId(item.itemId)) {
            sum += Inside(*DropRows::GetDropInfo(step->dropId), kRates);
            stamina += step->needTiLi;
        }
        return sum / stamina;
    };
    int merged = 0;
    for (const auto& [id, item] : ItemRows::itemDic())
        if (const auto next = ItemRows::GetItemInfoById(item->composeId); next && item->kindType == ItemInfo::RichTree) {
            EXPECT_LE(forAPoint(*item), forAPoint(*next)) << id;
            ++merged;
        }
    // Keeps the test from passing because the loop found nothing to compare.
    EXPECT_GE(merged, 4);
}

TEST_F(WorthTest, ChestsAreWorthTheirGems) {
    for (const auto& [id, price] : Prices()) {
        const ItemInfo& item = *ItemRows::GetItemInfoById(id);
        if (item.kindType != ItemInfo::Chest && item.itemType != kBoxes)
            continue;
        // A chest at 100 gems must hold at least 80 in worth, but fewer than 50 as gems
        // themselves.
        EXPECT_GE(Worth(id), 0.8 * price) << id;
        EXPECT_LT(Worth(id, kOnlyGems), 0.5 * price) << id << ": with a discount it would make gems out of gems";
    }
}

TEST_F(WorthTest, BitsCostNoMoreThanTwiceWhatTheyMake) {
    const auto prices = Prices();
    for (const auto& [id, price] : prices) {
        // How many of id go into made, three times more with each step. The first round compares
        // the thing with itself, so its dearest row may ask at most twice its cheapest. Two steps
        // on, 9 bits at 10 gems need a whole that costs 45 or more.
        double bits = 1;
        for (auto made = ItemRows::GetItemInfoById(id); made; made = ItemRows::GetItemInfoById(made->composeId), bits *= 3)
            for (auto [whole, end] = prices.equal_range(made->itemId); whole != end; ++whole)
                EXPECT_LE(bits * price, 2 * whole->second) << bits << " of " << id << " make " << made->itemId;
    }
}

TEST_F(WorthTest, IslandsRefreshForWhatHomeAsks) {
    // The dearest offer at home sets the limit for coins. For gems it is the rate itself: 30
    // points may cost 10 gems.
    double coins = 0;  // for a point of stamina
    for (const auto& [id, price] : PricesIn(ShopRows::shopInfoList(), ItemIds::coins))
        if (int stamina = StaminaIn(*ItemRows::GetItemInfoById(id)))
            coins = std::max(coins, price / stamina);
    for (auto [currency, most] : {std::pair(ItemIds::coins, coins), {ItemIds::gems, kRates.stamina}})
        for (const auto& [id, price] : PricesIn(IslandsShop(), currency))
            if (int stamina = StaminaIn(*ItemRows::GetItemInfoById(id))) {
                EXPECT_LE(price / stamina, most) << id;
            }
}

// Of three colours the second and third are sold one by one; the first is worth no more than the second.
TEST_F(WorthTest, ZooChestsCostNoMoreThanTheAnimalsBesideThem) {
    const auto shop = ReadTable<ZooShopInfo>("content/tables/ZoomExcel/zooShopList.csv");
    std::map<int, double> young;
    // Brings each price down to level 1 by dividing by 3 per level: an animal of level 3 at 90
    // gives 90 / 9 = 10 for its colour.
    for (const auto& row : shop)
        if (auto animal = tables().ZooZooInfo().Get(ToInt(row->forSell.at(0))))
            young[animal->quality] = ToInt(row->cost.at(1)) / std::pow(3., animal->level - 1);
    // Stops here if the shop doesn't sell two colours, since young[2] and young[3] below would
    // quietly create a missing price as 0.
    ASSERT_EQ(young.size(), 2u);
    int chests = 0;
    for (const auto& row : shop)
        if (auto chest = tables().ZooBoxInfo().Get(ToInt(row->forSell.at(0))); chest && row->cost.size() == 2 && row->cost[0] == ItemIds::gems) {
            ++chests;
            // The first colour has no price of its own, so green ones are counted at that of blue.
            // The middle of each range is taken as the number that comes.
            const double inside = (Middle(chest->greenNum, '-') + Middle(chest->blueNum, '-')) * young[2] + Middle(chest->redNum, '-') * young[3];
            EXPECT_LE(ToInt(row->cost[1]), inside) << row->forSell[0];
        }
    EXPECT_EQ(chests, 3);
}

TEST_F(WorthTest, GoldenPassesAreWorthTheirGems) {
    constexpr size_t kStages = 8;  // of the season, and none
    Living album;  // whose packs take the place of some gifts, and cost nothing
    PetSystemCtl::petOfAlbum.Add(&album, [] { return PetSystemCtl::kFirstPet; });
    for (int id : {StarEvent::Build, StarEvent::Merge, StarEvent::Chest, StarEvent::Order, StarEvent::Stamina})
        for (size_t stage = 0; stage < kStages; ++stage) {
            const StarEvent::Kind& kind = StarEvent::Of(id).GetKind();
            double sum = 0;
            for (const auto& level : kind.levels()) {
                // Both columns hold one entry per stage, separated by commas; at() throws when a
                // stage is missing from either.
                const ItemReawrdInfo own{ToInt(Split(level->rewardItem2, ',').at(stage)), ToInt(Split(level->rewardNum2, ',').at(stage))};
                // What Replaced::Or puts in the gift's place is what counts, and a pack among it
                // adds nothing. The sum over all levels must reach the price in each stage by
                // itself.
                for (const auto& [item, count] : Replaced::Or({own}, kind.entry, level->level, true))
                    sum += IsPack(item) ? 0 : count * Worth(ToText(item));
            }
            EXPECT_GE(sum, kind.price) << id << " in stage " << stage;
        }
}
