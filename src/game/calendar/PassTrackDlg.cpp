#include "game/calendar/PassTrackDlg.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Arrange.h"
#include "game/core/CommonUtils.h"
#include "game/core/ItemIds.h"
#include "game/net/Purchases.h"
#include "game/ui/Countdown.h"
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
    m_track->state = [this](int level, bool paid) { return Event()->HasRun() ? Track().StateOf(level, paid) : RewardCell::Taken; };
    m_track->take = [this](int level, bool paid) { Track().Claim(level, paid); };
    m_track->unlock = [this] { OpenJQPanel(); };
    m_track->SetSteps(steps);
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void PassTrackDlg::Refresh() {
    if (!Event()->HasRun())
        return;
    m_track->Refresh();
    m_track->SetProgress(Track().Progress());
    if (Object* lights = Owner().Find("view/lights"))
        lights->Get<ProgressPicture>()->Show(Track().Progress());
    auto show = [this](const char* part, bool shown) {
        if (Object* found = Owner().Find("view/btns")->Find(part))
            found->SetActive(shown);
    };
    show("claimBtn", m_track->AnyReady());
    show("passBtn", Track().SellsPass() && !Track().HasPass());
    show("pass", Track().HasPass());
}

void PassTrackDlg::OpenJQPanel() {
    if (!Closing() && Event()->HasRun())
        DialogManager::Open(pass, "button");
}

// The pass

constexpr const char* kGoods = "eventPass";

// One that comes when its run is gone, or once more, is for the next run.
static void BuyPass(int event) {
    auto* track = dynamic_cast<PassTrack*>(TimedEvent::Of(event));
    if (track && TimedEvent::Of(event)->HasRun() && !track->HasPass())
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
    auto& track = dynamic_cast<PassTrack&>(*TimedEvent::Of(event));
    std::vector<ItemReawrdInfo> rewards;
    for (int level = 0; level < int(track.Levels().size()); ++level)
        std::ranges::copy(track.GiftOf(level, true), std::back_inserter(rewards));
    At<Arrange>("view/rewards").columns = int(rewards.size() + 1) / 2;
    Rewards::Show(&At<Object>("view/rewards"), rewards);
    Start(LeaveWithTheRun());
    auto& button = At<PayButton>("view/buyBtn");
    if (gems == 0)
        return button.Sell(money, kGoods, [this] { CloseAction(); }, ToText(event));
    button.SellFor({ItemIds::kGems, gems}, [this] {
        BuyPass(event);
        CloseAction();
    });
}

Task PassDlg::LeaveWithTheRun() {
    co_await Until([this] { return !TimedEvent::Of(event)->HasRun(); });
    CloseAction();
}
