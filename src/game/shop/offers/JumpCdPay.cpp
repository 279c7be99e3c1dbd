/*
 * Sells passes that spare the player videos, and keeps in one saved record, run, which pass is
 * offered or owned. An ad asks JumpCdPayIsBuy, which opens a new offer by itself when neither a
 * pass nor a recent offer stands in the way. Payments from the dialog and from the trial both end
 * in Bought, which turns the record from an offer into a running pass. Buttons, openers and
 * countdowns read it through End.
 */
#include "game/shop/offers/JumpCdPay.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/Models.h"
#include "game/core/Texts.h"
#include "game/net/AdManager.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/shop/offers/Trial.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"

constexpr int64_t kOffered = 3 * Clock::kDay, kPause = 2 * Clock::kDay;
constexpr const char* kOffer = "jumpCdPay";

namespace {
struct Pass {
    int64_t length;
    int title, word, praise;  // texts
    const char *price, *trialPrice;
};

class JumpCdPay : public BaseDialog {
public:
    void InitUI() override;
    // The callback is moved out of the member, so a second call, say a tap just as the countdown
    // ends, finds nothing left to run.
    void ClickClose() { CloseAction(std::exchange(closed, {})); }

    std::function<void()> bought, closed;
};

class JumpCdOverPay : public BaseDialog {
public:
    void InitUI() override;
};
}
static const Pass kPasses[] = {{Clock::kDay, 3990, 4003, 607, "no_ads_day_pass", "no_ads_day_pass"},
                               {7 * Clock::kDay, 3991, 3998, 605, "event_surprise_pack_5.99", "no_ads_weekly_pass"},
                               {30 * Clock::kDay, 3992, 3999, 606, "19.99", "no_ads_monthly_pass"},
                               {365 * Clock::kDay, 3993, 4000, 609, "no_ads_annual_pass", "no_ads_annual_pass"}};
constexpr int kLast = 3;  // the year isn't offered by itself

static const bool s_model = Models::Add<JumpCdPayDataCtl>();
COMPONENT(JumpCdPay, BaseDialog, ClickClose);
COMPONENT(JumpCdOverPay, BaseDialog);

JumpCdPayDataCtl& JumpCdPayDataCtl::Instance() {
    static JumpCdPayDataCtl passes;
    return passes;
}

static JumpCdPayDataCtl& Passes() { return JumpCdPayDataCtl::Instance(); }
static const Pass& PassOf(int level) { return kPasses[std::clamp(level, 1, int(std::size(kPasses))) - 1]; }
static std::string LengthOf(int level) { return "1" + Texts::Of(PassOf(level).word); }

int64_t JumpCdPayDataCtl::End(bool bought) {
    // isBuy tells whether the record stands for a pass or for an offer, so at most one of
    // End(false) and End(true) is other than 0.
    return run && run->openTime && run->isBuy == bought ? Clock::Now() + GetLeftTime() : 0;
}

int64_t JumpCdPayDataCtl::GetLeftTime() {
    if (!run->isBuy)
        return kOffered - Clock::Since(run->openTime);
    // Time left from an earlier pass is added: a week bought with one day left makes 8 days, and 3
    // days later 5 remain.
    return PassOf(run->level).length + run->leftBefore - Clock::Since(run->buyTime);
}

int JumpCdPayDataCtl::JumpCdPayIsBuy() {
    bool known = run && run->openTime;
    int64_t left = known ? GetLeftTime() : 0;
    if (known && run->isBuy && left > 0)
        return 2;
    // An offer that wasn't taken holds back the next one for two days after its end, so that one
    // opens 5 days after openTime at the earliest.
    if (known && !run->isBuy && left + kPause > 0)
        return 0;
    OpenJumpCdPay();
    return 1;
}

// Who had one is offered a longer one.
void JumpCdPayDataCtl::OpenJumpCdPay() {
    if (!run)
        run = std::make_shared<JumpCdPayData>();
    run->openTime = Clock::Now();
    // isBuy counts as 0 or 1: after a bought day level 1 becomes 2, after an offer passed up it
    // stays, and after the year 4 + 1 is cut to 3. This has to come before isBuy is cleared.
    run->level = std::min(run->level + run->isBuy, kLast);
    run->isBuy = false;
    run.Save();
    TimedOffer::Update();
}

void JumpCdPayDataCtl::Bought(int level) {
    if (!run)
        run = std::make_shared<JumpCdPayData>();
    // GetLeftTime works from the old level, isBuy and buyTime, so the rest is taken before they
    // are overwritten. A new record has isBuy set but no openTime, and brings nothing along.
    run->leftBefore = run->isBuy && run->openTime ? std::max<int64_t>(0, GetLeftTime()) : 0;
    // openTime is set too, since End would otherwise treat a pass bought without an offer as none.
    run->openTime = run->buyTime = Clock::Now();
    run->isBuy = true;
    run->level = level;
    run.Save();
    TimedOffer::Update();
}

static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string& data) {
    Passes().Bought(OrderText(data).Number(1, 1, int(std::size(kPasses))));
    Sounds::Play("gift_open");
});

static bool AddOpener(const char* opener, const char* layout, bool bought) {
    return DialogManager::Add(opener, {.layout = layout, .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
                                       .choose = [=](const Value&) { return Passes().End(bought) ? layout : ""; }});
}
static const bool s_openers[] = {AddOpener("OpenJumpCdPayDlg", "JumpCdPay", false), AddOpener("OpenJumpCdOverPayDlg", "JumpCdOverPay", true)};

static const bool s_videos = [] {
    // Asking has an effect: the call may open a new offer and save it.
    AdManager::noAdsPass.Add([] { return Passes().JumpCdPayIsBuy(); });
    AdManager::offerNoAdsPass.Add([](AdManager::Action bought, AdManager::Action closed) {
        auto dialog = PartOf<JumpCdPay>(DialogManager::Call("OpenJumpCdPayDlg"));
        if (!dialog)
            return closed();
        // The closures in InitUI read these members when they run, so they can be set once the
        // dialog is there.
        dialog->bought = std::move(bought);
        dialog->closed = std::move(closed);
    });
    return true;
}();

static std::string Picture() { return "offers/pass" + ToText(std::clamp(Passes().run->level, 1, kLast)); }
static int Name() { return PassOf(Passes().run->level).title; }

static const bool s_buttons[] = {
    TimedOffer::Add({.button = "jumpCdPay", .place = 25, .until = [] { return Passes().End(false); },
                     .open = [] { return DialogManager::Call("OpenJumpCdPayDlg"); }, .picture = Picture, .called = Name}),
    TimedOffer::Add({.button = "jumpCdOverPay", .place = 52, .until = [] { return Passes().End(true); },
                     .open = [] { return DialogManager::Call("OpenJumpCdOverPayDlg"); }, .picture = Picture, .called = Name})};

// The loop runs over all of kPasses, so the year can be had here. Cards are counted from 0 and
// levels from 1, hence card + 1.
static const bool s_trial = Trial::Add({.id = 81, .key = "activity_test_81", .title = 98400, .picture = "offers/pass1", .cards = [] {
    constexpr int kTicket = 2102;
    std::vector<Trial::Card> cards;
    for (int level = 1; level <= int(std::size(kPasses)); ++level)
        cards.push_back({{{kTicket, 1}}, PassOf(level).trialPrice, LengthOf(level)});
    return cards;
}, .give = [](int card) { Passes().Bought(card + 1); }, .length = 172800});

void JumpCdPay::InitUI() {
    if (!Passes().run)
        return CloseAction();
    int level = Passes().run->level;
    const Pass& pass = PassOf(level);
    At<Label>("view/caitiao/title").SetText(Texts::Of(pass.title));
    At<Label>("view/tag/text").SetText(Texts::Of(pass.praise));
    At<Label>("view/length/text").SetText(LengthOf(level));
    At<Image>("view/icon").SetPicture(Picture());
    At<Countdown>("view/time").Until(Passes().End(false), [this] { ClickClose(); });
    auto closes = [this] {
        TimedOffer::Lead(&Owner(), "jumpCdOverPay");
        CloseAction(std::exchange(bought, {}));
    };
    // The level goes into the order, so the pass that was shown is the one handed out, even if the
    // record has moved on by then.
    At<PayButton>("view/buyBtn").Sell(pass.price, kOffer, closes,
                                      ToText(Passes().run->openTime) + "," + ToText(level));
}

void JumpCdOverPay::InitUI() {
    if (!Passes().run)
        return CloseAction();
    constexpr int kSkips = 3996;
    int level = Passes().run->level;
    At<Label>("view/words").SetText(Texts::Of(kSkips) + "(" + LengthOf(level) + ")");
    At<Image>("view/icon").SetPicture(Picture());
    At<Countdown>("view/time").Until(Passes().End(true), [this] { CloseAction(); });
}
