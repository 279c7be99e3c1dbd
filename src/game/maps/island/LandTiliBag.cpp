/*
 * Sells one of three stamina packs for a limited time and remembers which were offered and bought.
 * The state lies in the Store as a text of three signs and the time the offer began. OfferNew
 * writes both, the dialog and the button read them, and a purchase settles them. The order carries
 * the beginning and the pack's index, so what is given depends on the order and not on the offer
 * of the moment.
 */
#include "game/maps/island/LandTiliBag.h"

#include <algorithm>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/ItemIds.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/OrderText.h"

namespace {
struct Bag {
    const char* picture;
    int praise;
    const char* price;
    int stamina;
};
}
static const Bag kBags[] = {{"shop/isle_bag1", 603, "stamina_supplement_pack_1", 120},
                            {"shop/isle_bag2", 611, "stamina_pack_2", 350},
                            {"shop/isle_bag3", 601, "event_surprise_pack_5.99", 650}};
constexpr const char *kOffer = "landTiliBag", *kBegun = "landTiliBagTime";
// In seconds, twelve hours.
constexpr int64_t kStands = 43200;

// A sign for each pack: "0" not yet, "1" on offer, "2" bought.
static std::string Signs() { return Store::Text("landTiliBagType"); }
static int64_t Begun() { return Store::Int64(kBegun); }
static int64_t EndOfOffer() {
    auto island = IsolaDataCtl::Instance().Island();
    const bool stands = island && Begun() && Signs().find('1') != std::string::npos;
    // Comes to the beginning plus kStands: begun 10000 seconds ago, 33200 are left. The island's
    // EndsWith has the last word, and 0 stands for no offer.
    return stands ? island->EndsWith(Clock::Now() + kStands - Store::Since(kBegun)) : 0;
}

// One that wasn't bought gives way to the other; the largest comes when another was bought.
static std::string NextSigns(const std::string& last) {
    // Each entry holds two followers, one of which is drawn with even chances. After "200", where
    // the first was bought, comes "210" or "201"; "100", not bought, becomes "010" either way.
    // Signs that aren't listed start at "100".
    static const std::map<std::string, std::pair<const char*, const char*>> kNext{
        {"", {"100", "010"}}, {"222", {"100", "010"}}, {"100", {"010", "010"}}, {"010", {"100", "100"}},
        {"200", {"210", "201"}}, {"020", {"120", "021"}}, {"210", {"201", "201"}}, {"201", {"210", "210"}},
        {"120", {"021", "021"}}, {"021", {"120", "120"}}, {"022", {"122", "122"}}, {"202", {"212", "212"}},
        {"220", {"221", "221"}}, {"122", {"122", "122"}}, {"212", {"212", "212"}}, {"221", {"221", "221"}}};
    auto next = kNext.find(last);
    if (next == kNext.end())
        return "100";
    return Random::Range(0, 100) < 50 ? next->second.first : next->second.second;
}

static Object* OpenLandTiliBag() {
    constexpr int kTitle = 4073, kKeepsYouGoing = 4074;
    // The place of the "1" is the pack's index: "021" gives 2. Without one, find returns npos,
    // which is past the end, and nothing opens.
    size_t which = Signs().find('1');
    if (which >= std::size(kBags))
        return nullptr;
    const Bag& bag = kBags[which];
    return PackDlg::Open({"LandTiliBag", kTitle, bag.picture, bag.praise, kKeepsYouGoing, {{ItemIds::kIslandStamina, bag.stamina}},
                          bag.price, kOffer, ToText(Begun()) + "," + ToText(int(which)), EndOfOffer(), "scene/shore"});
}

// The first island offers it only to those who know its stamina shop.
Object* LandTiliBag::OfferNew() {
    const IsolaDataCtl& data = IsolaDataCtl::Instance();
    auto island = data.Island();
    // An offer that wasn't bought blocks the next for a day. A purchase sets the beginning to 0,
    // so after it a new one may come at once.
    if (!island || (Begun() && Store::Since(kBegun) <= Clock::kDay))
        return nullptr;
    const auto& cells = data.isolaStateInfo->GetBuyTiLiList();
    bool knowsShop = std::ranges::any_of(cells, [](const auto& cell) { return cell->type == BuyTiLiInfo::Pack && cell->buyTime > 0; });
    if (island->activityId == LandActivityInfo::kPermanent && !knowsShop)
        return nullptr;
    // Both must be stored before the dialog opens, as it reads the pack and the end from them.
    Store::SetText("landTiliBagType", NextSigns(Signs()));
    Store::SetInt(kBegun, Clock::Now());
    TimedOffer::Update();
    return OpenLandTiliBag();
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data);
    const Bag& bag = kBags[sold.Number(1, 0, int(std::size(kBags)) - 1)];
    Sold::Give({{ItemIds::kIslandStamina, bag.stamina}});
    // The stamina is given in any case, but the signs change only if the order belongs to the
    // offer that is still running. "210" then becomes "220".
    if (ToInt64(sold.Piece(0)) == Begun()) {
        std::string signs = Signs();
        std::ranges::replace(signs, '1', '2');
        Store::SetText("landTiliBagType", signs);
        Store::SetInt("landTiliBagTime", 0);
    }
    TimedOffer::Update();
});

// With no pack on offer, npos is brought down to 2, so the index stays inside kBags.
static const bool s_offer = TimedOffer::Add({.button = "landTiliBag", .place = -3, .until = EndOfOffer, .open = OpenLandTiliBag,
    .picture = [] { return std::string(kBags[std::min<size_t>(Signs().find('1'), 2)].picture); }, .rows = {"landbtn"}});
