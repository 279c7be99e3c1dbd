// Two packs of a costume party, each for a day: one when the fourth gift is reached, the other with the sixth.

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/events/costumes/DressEvent.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/PackDlg.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/OrderText.h"

constexpr int kPopup = 2002, kTitle = 5101;
// The two prices also serve as the names of the packs, in selltype and in the data of an order.
// kSold takes the price's place in selltype after a sale; kOver goes into isOpenPay once the
// second pack has been offered.
constexpr const char *kOffer = "dressPack", *kSmall = "9.99", *kLarge = "12.99", *kSold = "sell", *kOver = "over";

static DressEvent& Party() { return DressEvent::Instance(); }

// Whatever isn't kLarge gets the goods of the small pack, so a type that comes from outside has to
// be checked first.
static std::vector<ItemReawrdInfo> GoodsOf(const std::string& type) {
    return type == kLarge ? std::vector<ItemReawrdInfo>{{ItemIds::kStamina, 700}, {ItemIds::kGems, 500}, {ItemIds::kWildcard, 2}}
                          : std::vector<ItemReawrdInfo>{{ItemIds::kStamina, 600}, {ItemIds::kGems, 600}};
}

static const char* ProductOf(const std::string& type) { return type == kLarge ? "whimsy_pack_2" : "whimsy_pack_1"; }
static const char* PictureOf(const std::string& type) { return type == kLarge ? "shop/gems_stamina_wild" : "shop/gems_stamina"; }

// The server may also try each of them by itself.
static bool AddTrial(int id, const char* key, const char* type) {
    return Trial::Add({.id = id, .key = key, .title = kTitle, .picture = PictureOf(type),
                       .cards = [=] { return std::vector<Trial::Card>{{GoodsOf(type), ProductOf(type)}}; }, .length = 5 * 86400});
}
static const bool s_trials = AddTrial(99, "activity_test_99", kSmall) && AddTrial(98, "activity_test_98", kLarge);

static int64_t EndOfOffer() {
    const auto& run = Party().Run();
    // 0 without a run, before the first offer and after a sale. The second offer overwrites kSold,
    // which puts a pack on sale again.
    return run && !run->selltype.empty() && run->selltype != kSold ? Clock::End(run->sellTime, Clock::kDay) : 0;
}

static Object* Open() {
    constexpr int kPraise = 601;
    // The run isn't checked here, so open this only while EndOfOffer isn't 0.
    const DressStateInfo& run = *Party().Run();
    // The order carries the start and the type, such as "1700000000,9.99", which s_goods reads
    // back as pieces 0 and 1.
    return PackDlg::Open({"DressPay", kTitle, PictureOf(run.selltype), kPraise, 0, GoodsOf(run.selltype),
                          ProductOf(run.selltype), kOffer, ToText(run.sellTime) + "," + run.selltype,
                          EndOfOffer(), "scene/garden"});
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data);
    const std::string& type = sold.Piece(1);
    // Without this check an unknown type would be paid out as the small pack. It stands before
    // Give, so a bad order changes nothing.
    if (type != kSmall && type != kLarge)
        throw std::out_of_range("there is no such pack: " + data);
    Sold::Give(GoodsOf(type));
    // The goods follow the order, but the run is marked as sold only if the start matches: a late
    // order for the first pack leaves the second on sale.
    if (const auto& run = Party().Run(); run && run->sellTime == ToInt64(sold.Piece(0))) {
        run->selltype = kSold;
        Party().info.Save();
    }
    TimedOffer::Update();
});

static const bool s_offer = TimedOffer::Add({.button = "dressPayBtn", .place = 27, .popup = kPopup, .until = EndOfOffer, .open = Open,
                                             .picture = [] { return std::string(PictureOf(Party().Run()->selltype)); }});

static void Offer(const std::string& type, const std::string& state) {
    DressStateInfo& run = *Party().Run();
    // The fields are set before Show, because EndOfOffer and Open work from them.
    run.selltype = type;
    run.sellTime = Clock::Now();
    run.isOpenPay = state;
    Party().info.Save();
    TimedOffer::Show(kPopup);
}

static const bool s_points = GiftTrack::changed.Add([] {
    constexpr size_t kFirst = 3, kSecond = 5;
    if (!Party().IsOpen())
        return;
    auto gifts = Party().Gifts();
    // Empty until the first pack is offered, then its price, then kOver, so that later changes of
    // the points offer neither again. The list of gifts needs at least six entries.
    const std::string& first = Party().Run()->isOpenPay;
    if (first.empty() && Party().Points() >= gifts[kFirst].needed) {
        std::string drawn = Random::Range(0, 2) ? kSmall : kLarge;
        Offer(drawn, drawn);
    }
    // The second pack is the one that the first wasn't: after 12.99 comes 9.99.
    if (!first.empty() && first != kOver && Party().Points() >= gifts[kSecond].needed)
        Offer(first == kLarge ? kSmall : kLarge, kOver);
});
