// Three packs side by side for two days, of which a player may have one. Beginners see smaller ones.

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Seasons.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/OfferCard.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/BoxContents.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"

// Sells one of three packs during a timed event whose state is two stored numbers, the end and the
// type. Begin writes both, the type by the player's level; the dialog shows that type's row and
// sends end, type and pack with the purchase. The handler gives the goods from that data and sets
// the type to 0, which closes the offer while the event itself runs on. The rows are also sold as
// two trials.
constexpr int kPopup = 49, kPacks = 3, kLength = 2 * 86400, kSeasonChest = 0, kStoryBefore = 170;
constexpr int kMagnifier = FindFaultDataCtl::kMagnifier;
constexpr const char *kOffer = "threeChoseOne", *kEnd = "threeChoseOneClosetime", *kType = "threeChoseOneType";

namespace {
struct Wish {
    float former;  // in dollars
    const char* price;
    std::vector<ItemReawrdInfo> goods;
};

class ThreeChoseOne : public TimedEvent {
public:
    // The event can begin once the player has the story kStoryBefore behind them.
    ThreeChoseOne()
        : TimedEvent({.ids = {121}, .length = kLength, .window = kLength, .level = 1,
                      .mayBegin = [] { return Holds(GameData::Instance().playInfo->storyList, kStoryBefore); },
                      .begins = EventType::OPENTHREECHOSEONE, .ends = EventType::CLOSETHREECHOSEONE}) {}
    static ThreeChoseOne& Instance() {
        static ThreeChoseOne offer;
        return offer;
    }

protected:
    // Only the end is stored, so the start is reckoned back from it; 0 means that no run is
    // stored.
    int64_t OpenTime() const override { return Store::Int64(kEnd) ? Store::Int64(kEnd) - kLength : 0; }
    // Moves the end along with the start and leaves the type alone, so the player keeps the row
    // they were given.
    void MoveStart(int64_t now) override { Store::SetInt(kEnd, now + kLength); }
    void Begin(int64_t start, const ActivityServerInfo&) override {
        constexpr int kBeginners = 10;
        // Level 9 gets type 1 and level 10 type 2. It is fixed here, so that rising a level during
        // the two days doesn't change the packs. A value of 0 is left for "bought".
        Store::SetInt(kType, GameData::Instance().playInfo->playerLevel < kBeginners ? 1 : 2);
        Store::SetInt(kEnd, start + kLength);
    }
    void ShowPopup() const override { TimedOffer::Show(kPopup); }
    void Forget() override {
        Store::Delete(kEnd);
        Store::Delete(kType);
    }
};

class ThreeChoseOnePay : public BaseDialog {
public:
    void InitUI() override;
};
}
static const bool s_model = Models::Add<ThreeChoseOne>();
COMPONENT(ThreeChoseOnePay, BaseDialog);

// Row 0 belongs to type 1 and row 1 to type 2, so the index is the type minus one.
static const Wish kWishes[][kPacks] = {
    {{3.59f, "type1_three_choice_gift_package1_1.99", {{ItemIds::kGems, 110}, {ItemIds::kMagicChest, 1}, {2149, 1}}},
     {5.99f, "type1_three_choice_gift_package2_2.99", {{ItemIds::kGems, 220}, {ItemIds::kLuckyChest, 1}, {ItemIds::kMonumentChest, 2}, {1700, 2}}},
     {12.49f, "type1_three_choice_gift_package3_4.99", {{ItemIds::kGems, 330}, {kMagnifier, 8}, {2147, 2}, {2000, 2}, {2100, 2}}}},
    {{3.59f, "type2_three_choice_gift_package1_1.99", {{ItemIds::kGems, 180}, {ItemIds::kLuckyChest, 1}, {20001, 1}}},
     {10, "type2_three_choice_gift_package2_4.99", {{ItemIds::kGems, 420}, {20002, 1}, {ItemIds::kRedWorker, 2}, {3210, 2}}},
     {25, "9.99", {{ItemIds::kGems, 900}, {kSeasonChest, 2}, {kMagnifier, 12}, {1930, 2}, {20003, 1}}}}};

static std::vector<ItemReawrdInfo> GoodsOf(int type, int pack) {
    // A copy, because the season's chest is written into it and the table must keep its
    // placeholder.
    auto goods = kWishes[type == 1 ? 0 : 1][pack].goods;
    for (auto& one : goods)
        if (one.itemId == kSeasonChest)
            one.itemId = Seasons::Chest();
    return Sold::Useful(goods);
}

static std::vector<Trial::Card> CardsOf(int type) {
    std::vector<Trial::Card> cards;
    // Each card has a price of its own, so none of them comes free with the first.
    for (int pack = 0; pack < kPacks; ++pack)
        cards.push_back({GoodsOf(type, pack), kWishes[type - 1][pack].price});
    return cards;
}

// Who tries it may have all three.
static bool AddTrial(const char* key, int type) {
    return Trial::Add({.id = 85, .key = key, .title = 8179, .picture = "offers/wishes", .cards = [=] { return CardsOf(type); }, .length = kLength});
}
static const bool s_trials = AddTrial("activity_test_85_1", 1) && AddTrial("activity_test_85_2", 2);

// One of the three: then the offer is over.
static int64_t EndOfOffer() { return Store::Int(kType) ? Store::Int64(kEnd) : 0; }

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const OrderText sold(data);
    // Piece 1 is the type and piece 2 the pack: "...,2,0" gives the first pack of the second row.
    // The stored type isn't asked, as it may be 0 or belong to another run by now.
    Sold::Give(GoodsOf(sold.Number(1, 1, int(std::size(kWishes))), sold.Number(2, 0, kPacks - 1)));
    // A payment for an earlier run has another end, so it brings its goods without closing the
    // present offer.
    if (ToInt64(sold.Piece(0)) == Store::Int64(kEnd))
        Store::SetInt(kType, 0);
    TimedOffer::Update();
});

static const bool s_opener =
    DialogManager::Add("OpenThreeChoseOne", {.layout = "ThreeChoseOnePay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

static const bool s_offer = TimedOffer::Add({.button = "threeChoseOne", .place = 26, .popup = kPopup, .until = EndOfOffer,
                                             .open = [] { return DialogManager::Call("OpenThreeChoseOne"); }});

void ThreeChoseOnePay::InitUI() {
    constexpr int kOneWish = 8180;
    At<Countdown>("view/time").Until(EndOfOffer(), [this] { CloseAction(); });
    // Anything but 1 counts as type 2, as in GoodsOf, so that type - 1 stays within the table.
    int type = Store::Int(kType) == 1 ? 1 : 2;
    for (int pack = 0; pack < kPacks; ++pack) {
        const Wish& wish = kWishes[type - 1][pack];
        PayButton::ShowFormer(At<Object>("view/former" + ToText(pack)), wish.price, wish.former);
        auto& card = At<OfferCard>("view/" + ToText(pack));
        card.Show(GoodsOf(type, pack));
        // These three pieces are what the purchase handler reads, in this order. A sale closes the
        // dialog, because the other two packs are gone with it.
        card.Sell(wish.price, kOffer, ToText(Store::Int64(kEnd)) + "," + ToText(type) + "," + ToText(pack), [this] { CloseAction(); });
    }
    LockClosed(*m_baseView, At<Label>("view/words"), Texts::Of(kOneWish));
}
