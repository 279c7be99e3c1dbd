#include "game/calendar/PassTrackDlg.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/net/Purchases.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/Rewards.h"

COMPONENT(PassTrackDlg, BaseDialog, GetAllReward, OpenJQPanel);
SETTINGS(PassTrackDlg, event, pass);

void PassTrackDlg::InitUI() {
    if (!Event() || !Event()->HasRun())
        return CloseAction();
    std::vector<TrackStep> steps;
    for (int level = 0; level < int(Track().Levels().size()); ++level)
        steps.push_back({Track().RewardOf(level, false), Track().RewardOf(level, true)});
    m_track->state = [this](int level, bool paid) { return Track().StateOf(level, paid); };
    m_track->take = [this](int level, bool paid) { Track().Claim(level, paid); };
    m_track->unlock = [this] { OpenJQPanel(); };
    m_track->SetSteps(steps);
    At<Countdown>("view/state/time").Until(Clock::Now() + Event()->LeftTime(), [this] { Refresh(); });
    GiftTrack::changed.Add(0, this, [this] { Refresh(); });
    Refresh();
}

void PassTrackDlg::Refresh() {
    constexpr int kComplete = 4015;
    if (!Event()->HasRun())
        return;
    m_track->Refresh();
    m_track->SetProgress(Track().Progress());
    auto [points, needed] = Track().NextLevel();
    TextAt("view/state/points/num")->SetText(Track().AllPassed() ? CommonUtils::SetLanguageText(kComplete)
                                                                 : ToText(points) + "/" + ToText(needed));
    At<Object>("view/btns/claimBtn").SetActive(m_track->AnyReady());
    At<Object>("view/btns/passBtn").SetActive(!Track().HasPass());
    At<Object>("view/btns/pass").SetActive(Track().HasPass());
}

void PassTrackDlg::OpenJQPanel() {
    if (!Closing() && Event()->IsOpen())
        DialogManager::Open(pass, "button");
}

// The pass

constexpr const char* kGoods = "eventPass";

// One that comes when its run is over, or once more, is for the next run.
static void BuyPass(int event) {
    auto* track = dynamic_cast<PassTrack*>(TimedEvent::Of(event));
    if (track && TimedEvent::Of(event)->IsOpen() && !track->HasPass())
        track->BuyPass();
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

private:
    Task LeaveWithTheRun();
};
}
COMPONENT(PassDlg, BaseDialog);
SETTINGS(PassDlg, event, money, gems);

void PassDlg::InitUI() {
    constexpr int kGems = 2075;
    auto& track = dynamic_cast<PassTrack&>(*TimedEvent::Of(event));
    std::vector<ItemReawrdInfo> rewards;
    for (int level = 0; level < int(track.Levels().size()); ++level)
        rewards.push_back(track.RewardOf(level, true));
    Rewards::Show(&At<Object>("view/rewards"), rewards);
    Start(LeaveWithTheRun());
    auto& button = At<PayButton>("view/buyBtn");
    if (gems == 0)
        return button.Sell(money, kGoods, [this] { CloseAction(); }, ToText(event));
    button.SellFor({kGems, gems}, [this] {
        BuyPass(event);
        CloseAction();
    });
}

Task PassDlg::LeaveWithTheRun() {
    co_await Until([this] { return !TimedEvent::Of(event)->IsOpen(); });
    CloseAction();
}
