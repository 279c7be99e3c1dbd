/*
 * Shows an event's levels with their gifts and sells the pass for the golden row. The track dialog
 * redraws on GiftTrack::changed and opens the selling dialog only while LatePass still finds
 * levels to open. Payment in money arrives through the offer's handler, in gems through the
 * button's callback; both end in BuyPass, which opens the pass or books it as owed. A hook that
 * runs each second pays back passes that wait in vain.
 */
#include "game/calendar/PassTrackDlg.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Arrange.h"
#include "game/calendar/LatePass.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/ui/Countdown.h"
#include "game/ui/OrderText.h"
#include "game/ui/PayButton.h"
#include "game/ui/ProgressPicture.h"
#include "game/ui/Rewards.h"

COMPONENT(PassTrackDlg, BaseDialog, ClickGetReward, OpenJQPanel);
SETTINGS(PassTrackDlg, event, pass);

void PassTrackDlg::InitUI() {
    if (!Event() || !Event()->HasRun())
        return CloseAction();
    std::vector<TrackStep> steps;
    for (int level = 0; level < int(Track().Levels().size()); ++level)
        steps.push_back({Track().GiftOf(level, false), Track().GiftOf(level, true)});
    // Without a run every gift counts as taken, so a dialog that is still open neither offers one
    // nor reads a run that is gone.
    m_track->state = [this](int level, bool paid) { return Event()->HasRun() ? Track().StateOf(level, paid) : RewardCell::Taken; };
    m_track->take = [this](int level, bool paid) { Track().Claim(level, paid); };
    m_track->SetSteps(steps);
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void PassTrackDlg::Refresh() {
    if (!Event()->HasRun())
        return;
    const bool sells = LatePass::Levels(Track()) > 0;
    m_track->unlock = sells ? std::function<void()>([this] { OpenJQPanel(); }) : nullptr;
    m_track->Refresh();
    m_track->SetProgress(Track().Progress());
    if (auto lights = Owner().Find("view/lights"))
        lights->Get<ProgressPicture>()->Show(Track().Progress());
    auto show = [this](const char* part, bool shown) {
        if (auto found = Owner().Find("view/btns")->Find(part))
            found->SetActive(shown);
    };
    show("claimBtn", m_track->AnyReady());
    show("passBtn", sells);
    show("pass", Track().HasPass());
}

// Time may have run short since the button was shown.
void PassTrackDlg::OpenJQPanel() {
    if (Closing())
        return;
    if (LatePass::Levels(Track()) > 0)
        DialogManager::Open(pass, "button");
    else
        Refresh();
}

// The pass

constexpr const char* kGoods = "eventPass";

// One that comes when its run has nothing more to open, or once more, is for the next run.
static void BuyPass(int event, const std::string& priceKey = {}) {
    // A null event stays null through the cast, so an unknown event and one without a track both
    // end in the exception.
    auto* track = dynamic_cast<PassTrack*>(TimedEvent::Of(event));
    if (!track)
        throw std::out_of_range("no pass is sold for event " + ToText(event));
    if (LatePass::Levels(*track) > 0)
        track->BuyPass();
    else
        PassTrack::OwePass(event, priceKey);
}

static const bool s_goods = Purchases::AddOffer(kGoods, [](const std::string& data) {
    const OrderText sold(data);
    // The pieces come in the order in which InitUI joins them for Sell: event, then price key. The
    // key is stored with an owed pass, so that PayBack can look up its product.
    BuyPass(ToInt(sold.Piece(0)), sold.Piece(1));
    PassTrack::PayBack();
});

static const bool s_paysBack = Hooks::eachSecondAnywhere.Add([] {
    constexpr int kHasCome = 95902;
    // One owed pass at most is paid back per second, with a tip for each.
    if (PassTrack::PayBack())
        Hooks::showTipInPlay(kHasCome);
});

namespace {
// Sells it, for money or for gems, and shows all that it opens.
class PassDlg : public BaseDialog {
public:
    void InitUI() override;

    int event = 0;
    std::string money;  // a key of the price list
    int gems = 0;
};
}
COMPONENT(PassDlg, BaseDialog);
SETTINGS(PassDlg, event, money, gems);

void PassDlg::InitUI() {
    constexpr int kInOneRow = 7;
    const TimedEvent& run = *TimedEvent::Of(event);
    const auto& track = dynamic_cast<const PassTrack&>(run);
    const int late = LatePass::Words(run);
    // The text and the gifts are chosen for this stage of the run, so the condition fails as soon
    // as the next one begins.
    LastsWhile([&run, late] { return run.HasRun() && LatePass::Words(run) == late; });
    At<Countdown>("view/time").Until(Clock::Now() + (run.IsOpen() ? run.LeftTime() : 0));
    if (late)
        At<Label>("view/desc").SetText(Texts::Of(late));
    std::vector<ItemReawrdInfo> rewards;
    for (int level = 0; level < LatePass::Levels(track); ++level)
        std::ranges::copy(track.GiftOf(level, true), std::back_inserter(rewards));
    const int gifts = int(rewards.size());
    // Seven gifts stand in one row; 9 give (9 + 1) / 2 = 5 columns, so rows of 5 and 4.
    At<Arrange>("view/rewards").columns = gifts > kInOneRow ? (gifts + 1) / 2 : gifts;
    Rewards::Show(&At<Object>("view/rewards"), rewards);
    auto& button = At<PayButton>("view/buyBtn");
    if (gems == 0)
        return button.Sell(money, kGoods, [this] { CloseAction(); }, ToText(event) + "," + money);
    // No price key goes along for gems, so a pass owed from here is stored with the event's number
    // alone.
    button.AskFor(CostDiamond::GoldenPass(), gems, [this] {
        BuyPass(event);
        CloseAction();
    });
}
