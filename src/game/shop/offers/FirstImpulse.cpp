// Three small packs for newcomers, each sold once. They stay for most of a day, and come back a day later until all are bought.

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/land/Pickups.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

// Sells three packs in rounds that share one start, firstImpulseTime, where zero means that no
// round is running. Each pack ends at its own time after that start, and its state is kept in
// firstImPage. LookAtTime runs every second: it begins a round when one is due, lets the first
// pack run out and closes the round when no pack is left. The purchase handler calls it too, so
// buying the last pack closes the round at once.
constexpr int kPopup = 11;
constexpr int64_t kHour = 3600, kDay = 24 * kHour;
constexpr const char* kOffer = "firstImpulse";

namespace {
struct GiftPage {
    const char* price;
    std::vector<ItemReawrdInfo> goods;
    const char *point, *event;
    // Seconds from the start of the round: 43200 for the first pack, 72000 for the other two.
    int64_t stays;
};

// Only the first page is ever set to RanOut, and Begin puts it back on sale. Bought is final.
enum PageState { OnSale, Bought, RanOut };

// Shows the packs that are still on sale, a page for each.
class FirstImpulse : public BaseDialog {
public:
    void AwakeUI() override;
    void InitUI() override;
};
}
COMPONENT(FirstImpulse, BaseDialog);

static const GiftPage kPages[] = {
    {"first_flush_gift_pack_1", {{ItemIds::kGems, 80}, {ItemIds::kStamina, 100}}, "20022", "firstlibao1_0.99", 12 * kHour},
    {"1.99", {{ItemIds::kGems, 280}, {ItemIds::kCoins, 600}}, "20023", "firstlibao2_1.99", 20 * kHour},
    {"first3_2.99", {{ItemIds::kGems, 200}, {ItemIds::kCoins, 1700}}, "20024", "firstlibao3_2.99", 20 * kHour},
};

static Saved<Rec<PlayInfo>>& Player() { return GameData::Instance().playInfo; }

// Zero means that the pack can't be had: no round is running, or it is bought or has run out. The
// dialog leaves out such pages.
static int64_t EndOf(size_t page) {
    PlayInfo& player = *Player();
    bool stands = player.firstImpulseTime && player.firstImPage.at(page) == OnSale;
    return stands ? Clock::End(player.firstImpulseTime, kPages[page].stays) : 0;
}

static int64_t EndOfOffer() { return std::max({EndOf(0), EndOf(1), EndOf(2)}); }

static void Begin() {
    constexpr int kFirstLevel = 6;
    PlayInfo& player = *Player();
    // A round needs level 6, a pack still to be bought and a full day since the last round ended.
    if (player.playerLevel < kFirstLevel || player.GetAllFirstReCharge() || Clock::Since(player.firstImpulseEndTime) < kDay)
        return;
    if (player.firstImPage[0] == RanOut)
        player.firstImPage[0] = OnSale;
    // The start must be set before the popup is shown, because the dialog opens only if EndOfOffer
    // finds a running round.
    player.firstImpulseTime = player.lastOpenFirstImp = Clock::Now();
    Player().Save();
    TimedOffer::Show(kPopup);
}

// The day until the offer comes back begins with the end of the last pack that nobody bought.
static void LookAtTime() {
    PlayInfo& player = *Player();
    if (!player.firstImpulseTime)
        return Begin();
    // The end is read before the first pack may be marked below. If the other two are bought, the
    // end is that of the first pack, and after the marking EndOfOffer gives zero.
    int64_t open = Clock::Since(player.firstImpulseTime), end = EndOfOffer();
    if (player.firstImPage[0] == OnSale && open >= kPages[0].stays) {
        player.firstImPage[0] = RanOut;
        Player().Save();
    }
    // Asked again, since the marking above may have taken away the last pack on sale.
    if (EndOfOffer() > Clock::Now())
        return;
    // There is no end when no pack was on sale any more, as after the last purchase. The day is
    // then counted from 12 hours after the start of the round.
    player.firstImpulseEndTime = end ? end : player.firstImpulseTime + kPages[0].stays;
    player.firstImpulseTime = 0;
    Player().Save();
    TimedOffer::Update();
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    const auto page = size_t(OrderText(data).Number(0, 0, int(std::size(kPages)) - 1));
    const GiftPage& sold = kPages[page];
    // The page must be marked before LookAtTime is called below, or the round would still count
    // this pack as on sale.
    Player()->firstImPage.at(page) = Bought;
    Player().Save();
    Sold::Give(sold.goods);
    AdManager::GameBuryingPoint(sold.point);
    AdManager::Report(sold.event, {{sold.event, ToText(int(page) + 1)}});
    LookAtTime();
});

static const bool s_opener = DialogManager::Add("OpenFirstImpulse", {
    .layout = "FirstImpulse", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return EndOfOffer() ? "FirstImpulse" : ""; }});

// Who has run out of stamina is shown the pack that has some, unless the shop has it for less.
static const bool s_helper = DialogManager::Add("OpenTiLiGift", {
    .layout = "FirstImpulse", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) {
        constexpr int kFirstLevel = 7, kCheap = 350;
        const TiLiShop* shop = TiLiShop::Here();
        // The first pack must still be on sale, the player at level 7 or above, and the shop's own
        // pack dearer than 350.
        if (!shop || !EndOf(0) || Player()->playerLevel < kFirstLevel || shop->PackPrice() <= kCheap)
            return "";
        // A video that is ready in the shop also keeps this dialog away.
        auto video = shop->Cell(BuyTiLiInfo::Video);
        return video && video->getState == BuyTiLiInfo::Ready ? "" : "FirstImpulse";
    }});

static const bool s_offer = TimedOffer::Add({.button = "firstImpulseBtn", .place = 40, .popup = kPopup, .until = EndOfOffer,
                                             .open = [] { return DialogManager::Call("OpenFirstImpulse"); }});

static const bool s_clock = Hooks::eachSecond.Add(Heard::First, LookAtTime);  // of offers that are new in the same second the last one comes first

// Takes out the pages that can't be bought. The layout counts them from 1, so kPages[0] is
// content/1, and InitUI fills only those it still finds.
void FirstImpulse::AwakeUI() {
    for (size_t i = 0; i < std::size(kPages); ++i)
        if (!EndOf(i))
            Owner().Find("view/pages/list/content/" + ToText(int(i) + 1))->Destroy();
}

void FirstImpulse::InitUI() {
    const std::string free = EndOf(0) ? TellWhatLies(ItemIds::stamina, 1) : "";  // only the first has stamina
    At<Label>("view/words").SetText(free);
    Owner().Find("view/pages/dots")->SetActive(free.empty());  // they would stand in the same place
    for (size_t i = 0; i < std::size(kPages); ++i) {
        std::string page = "view/pages/list/content/" + ToText(int(i) + 1);
        if (!Owner().Find(page))
            continue;
        Rewards::Show(Owner().Find(page + "/goods"), kPages[i].goods, 0.3f);
        // When the time of one page is up, the whole dialog closes, even if other packs have hours
        // left.
        At<Countdown>(page + "/time").Until(EndOf(i), [this] { CloseAction(); });
        At<PayButton>(page + "/buyBtn").Sell(kPages[i].price, kOffer, [this] { CloseAction(); }, ToText(int(i)));
    }
}
