#include "game/calendar/PassTrackDlg.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Arrange.h"
#include "game/core/CommonUtils.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/ProgressPicture.h"
#include "game/ui/Rewards.h"

COMPONENT(PassTrackDlg, BaseDialog, ClickGetReward, OpenJQPanel);
SETTINGS(PassTrackDlg, event, pass);

// How many levels the pass would open: all of them, or when time is up those that were reached.
static int LevelsToSell(int event) {
    const TimedEvent* run = TimedEvent::Of(event);
    const auto* track = dynamic_cast<const PassTrack*>(run);
    if (!track || !run->HasRun() || track->HasPass())
        return 0;
    return run->IsOpen() ? int(track->Levels().size()) : track->LevelsReached();
}

void PassTrackDlg::InitUI() {
    if (!Event() || !Event()->HasRun())
        return CloseAction();
    std::vector<TrackStep> steps;
    for (int level = 0; level < int(Track().Levels().size()); ++level)
        steps.push_back({Track().GiftOf(level, false), Track().GiftOf(level, true)});
    m_track->state = [this](int level, bool paid) { return Event()->HasRun() ? Track().StateOf(level, paid) : RewardCell::Taken; };
    m_track->take = [this](int level, bool paid) { Track().Claim(level, paid); };
    m_track->SetSteps(steps);
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void PassTrackDlg::Refresh() {
    if (!Event()->HasRun())
        return;
    const bool sells = Track().SellsPass() && LevelsToSell(event) > 0;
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

void PassTrackDlg::OpenJQPanel() {
    if (!Closing() && LevelsToSell(event) > 0)
        DialogManager::Open(pass, "button");
}

// The pass

constexpr const char* kGoods = "eventPass";

// One that comes when its run has nothing more to open, or once more, is for the next run.
static void BuyPass(int event) {
    if (LevelsToSell(event) > 0)
        dynamic_cast<PassTrack&>(*TimedEvent::Of(event)).BuyPass();
    else
        PassTrack::OwePass(event);
}

static const bool s_goods = Purchases::AddOffer(kGoods, [](const std::string& event) { BuyPass(ToInt(event)); });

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
    constexpr int kThoseReached = 4028, kInOneRow = 7;
    const TimedEvent& run = *TimedEvent::Of(event);
    const auto& track = dynamic_cast<const PassTrack&>(run);
    const bool open = run.IsOpen();
    LastsWhile([&run, open] { return run.HasRun() && run.IsOpen() == open; });
    At<Countdown>("view/time").Until(Clock::Now() + (open ? run.LeftTime() : 0));
    if (!open)
        At<Label>("view/desc").SetText(Texts::Of(kThoseReached));
    std::vector<ItemReawrdInfo> rewards;
    for (int level = 0; level < LevelsToSell(event); ++level)
        std::ranges::copy(track.GiftOf(level, true), std::back_inserter(rewards));
    const int gifts = int(rewards.size());
    At<Arrange>("view/rewards").columns = gifts > kInOneRow ? (gifts + 1) / 2 : gifts;
    Rewards::Show(&At<Object>("view/rewards"), rewards);
    auto& button = At<PayButton>("view/buyBtn");
    if (gems == 0)
        return button.Sell(money, kGoods, [this] { CloseAction(); }, ToText(event));
    button.SellFor({ItemIds::kGems, gems}, [this] {
        BuyPass(event);
        CloseAction();
    });
}
