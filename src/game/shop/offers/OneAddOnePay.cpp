/*
 * Runs a timed offer of two packs, one to be bought and one given with it.
 * UpdateOneAddOnePayIsOpen starts a run from the calendar or brings it up again, EndOfOffer tells
 * the button, opener and countdown how long it lasts, and Take records and hands out a part. The
 * gift is fetched by a tap in the dialog or given by EndRun when time is up. All work on one saved
 * run, whose openTime also marks the orders made in it.
 */
#include "game/shop/offers/OneAddOnePay.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/Calendar.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/net/Purchases.h"
#include "game/player/letters/Gifts.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/OfferCard.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"

constexpr int kEvent = 124, kPopup = 124, kSold = 0, kGift = 1;
constexpr int64_t kLength = 324000, kShown = 14400;
constexpr int64_t kPause = 100801;  // from one time that it is brought up to the next
constexpr const char *kOffer = "oneAddOnePay", *kPrice = "event_surprise_pack_5.99";

// While no island is there to use it on, the gift helps on the main land too.
static std::vector<ItemReawrdInfo> PartOf(int part) {
    return {{part == kGift && Gifts::islandRuns() ? ItemIds::kIslandStamina : ItemIds::kStamina, 300}, {ItemIds::kGems, 100}};
}

static const bool s_model = Models::Add<OneAddOnePayDataCtl>();

OneAddOnePayDataCtl& OneAddOnePayDataCtl::Instance() {
    static OneAddOnePayDataCtl offer;
    return offer;
}

static OneAddOnePayDataCtl& Offer() { return OneAddOnePayDataCtl::Instance(); }

bool OneAddOnePayData::Has(int part) const { return Holds(getRewardList, part); }

// Whoever has paid sees it until the gift is taken.
int64_t OneAddOnePayDataCtl::EndOfOffer() const {
    if (!run || run->Has(kGift))
        return 0;
    int64_t last = Clock::End(run->openTime, kLength);
    // In hours, with a length of 90 and a showing of 4: brought up at 28 it ends at 32, brought up
    // at 88 it ends at 90. Once paid for, it ends at 90 in both cases.
    return run->isBuy ? last : std::min(last, Clock::End(run->showTime, kShown));
}

void OneAddOnePayDataCtl::UpdateOneAddOnePayIsOpen() {
    // An old run is ended first, so that a new one can begin in the same call.
    EndRun();
    if (!run) {
        int64_t start = Calendar::Begun(kEvent, kLength);
        if (!start)
            return;
        run = std::make_shared<OneAddOnePayData>();
        // This is the event's own start and not the present time, so a player who comes late gets
        // what remains.
        run->openTime = start;
    } else if (run->isBuy || Clock::Since(run->showTime) < kPause) {
        return;
    }
    // Reached by a new run, or by an unpaid one a little over 28 hours after its last showing,
    // which gives it another 4.
    run->showTime = Clock::Now();
    run.Save();
    TimedOffer::Show(kPopup);
}

void OneAddOnePayDataCtl::EndRun() {
    if (!run || Clock::Since(run->openTime) < kLength)
        return;
    // A gift that was paid for but not fetched is given now. Take needs the run, so it comes
    // before OnNeverMet.
    if (run->isBuy)
        Take(kGift);
    run.OnNeverMet();
}

static const bool s_clock = Hooks::eachSecondAnywhere.Add([] { Offer().EndRun(); });

void OneAddOnePayDataCtl::Take(int part) {
    if (!run || run->Has(part))
        return;
    run->isBuy = true;
    // The part is noted and saved before the goods are given, and from then on the check above
    // turns a second call away.
    run->getRewardList.push_back(part);
    run.Save();
    Sold::Give(PartOf(part));
    TimedOffer::Update();
}

// When the offer has gone before the payment arrived, both parts come at once.
static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& start) {
    // The order carries the openTime of its run. A second payment for the same run finds isBuy set
    // and also gets both parts, without touching the record.
    if (Offer().run && Offer().run->openTime == ToInt64(start) && !Offer().run->isBuy)
        return Offer().Take(kSold);
    for (int part : {kSold, kGift})
        Sold::Give(PartOf(part));
});

namespace {
class OneAddOnePay : public BaseDialog {
public:
    void InitUI() override;

private:
    void UpdatePanel();
};
}
COMPONENT(OneAddOnePay, BaseDialog);

static const bool s_opener = DialogManager::Add("OpenOneAddOnePayDlg", {
    .layout = "OneAddOnePay", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Offer().EndOfOffer() > Clock::Now() ? "OneAddOnePay" : ""; }});

static const bool s_offer = TimedOffer::Add({.button = "oneAddOnePayBtn", .place = 26, .popup = kPopup,
                                             .until = [] { return Offer().EndOfOffer(); },
                                             .open = [] { return DialogManager::Call("OpenOneAddOnePayDlg"); },
                                             .waits = [] { return Offer().run->isBuy; },
                                             .rows = {"activitynode", "landbtn"}});

static const bool s_trial = Trial::Add({.id = 80, .key = "activity_test_80", .title = 4116, .picture = "offers/pair",
                                        .cards = [] { return std::vector<Trial::Card>{{PartOf(kSold), kPrice}, {PartOf(kGift), ""}}; },
                                        .length = 172800});

void OneAddOnePay::InitUI() {
    At<Countdown>("view/time").Until(Offer().EndOfOffer(), [this] { CloseAction(); });
    UpdatePanel();
}

// Runs again after a purchase: once Take has set isBuy, the first card turns to taken and the gift
// is unlocked.
void OneAddOnePay::UpdatePanel() {
    constexpr int kFirstBuy = 4098;
    const auto& run = Offer().run;
    if (!run)
        return;
    auto &sold = At<OfferCard>("view/0"), &gift = At<OfferCard>("view/1");
    sold.Show(PartOf(kSold));
    gift.Show(PartOf(kGift));
    if (run->isBuy)
        sold.SetTaken();
    else
        sold.Sell(kPrice, kOffer, ToText(run->openTime), [this] { UpdatePanel(); });
    gift.GiveAwayIf(run->isBuy, kFirstBuy, [this] {
        Offer().Take(kGift);
        CloseAction();
    });
}
