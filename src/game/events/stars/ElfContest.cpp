#include "game/events/stars/ElfContest.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/events/stars/BuyVoucher.h"
#include "game/events/stars/ContestPanel.h"
#include "game/events/stars/Gameover.h"
#include "game/events/stars/StarOffers.h"
#include "game/ui/Countdown.h"

COMPONENT(ElfContest, BaseDialog, ClickGetReward, ClickClose, OpenBuyVou, OpenJieshao);

static const bool s_opener = DialogManager::Add("OpenStarEvent", {
    .layout = "ElfContest", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return StarEvent::Current() ? "ElfContest" : ""; }});

void ElfContest::InitUI() {
    m_event = StarEvent::Current();
    if (!m_event)
        return CloseAction();
    const StarEvent::Kind& kind = m_event->GetKind();
    TextAt("view/caitiao/title")->SetText(Texts::Of(kind.title));
    TextAt("view/desc")->SetText(ContestPanel::Describe(kind));
    At<Image>("view/picture").SetPicture(kind.picture);
    ContestPanel::ShowWorld(kind, *m_baseView);
    At<Countdown>("view/state/time").Until(Clock::Now() + m_event->LeftTime(), [this] { Refresh(); });

    std::vector<TrackStep> steps;
    for (int level = 0; level < int(m_event->run->m_buildActList.size()); ++level)
        steps.push_back({{m_event->RewardOf(level, false)}, {m_event->RewardOf(level, true)}});
    m_track->state = [this](int level, bool paid) {
        const BuildActInfo& row = *m_event->run->m_buildActList[size_t(level)];
        if (paid && !m_event->run->isbuyJQ)
            return RewardCell::Locked;
        return RewardCell::State(paid ? row.state2 : row.state1);
    };
    m_track->take = [this](int level, bool paid) {
        m_event->Claim(level, paid);
        if (!m_leaving.Running())
            m_leaving = Start(CloseSoon());
    };
    m_track->unlock = [this] { OpenBuyVou(); };
    m_track->SetSteps(steps);
    m_track->SetProgress(m_event->run->lastPro * float(steps.size()));
    Refresh();
}

// The bar goes on from where the player last saw it.
void ElfContest::PanelInit() {
    if (!m_event)
        return;
    m_track->SetProgress(m_event->Progress());
    m_event->run->lastPro = m_event->Progress() / float(m_event->run->m_buildActList.size());
    m_event->run.Save();
}

void ElfContest::Refresh() {
    constexpr int kAllDone = 4015, kLevel = 1610;
    int needed = m_event->Needed();
    TextAt("view/state/level")->SetText(needed ? Texts::Of(kLevel) + ToText(m_event->run->nowLevel + 1)
                                               : Texts::Of(kAllDone));
    At<Object>("view/state/stars").SetActive(needed > 0);
    TextAt("view/state/stars/num")->SetText(ToText(std::min(m_event->run->starNum, needed)) + "/" + ToText(needed));
    At<Object>("view/btns/claimBtn").SetActive(m_track->AnyReady());
    At<Object>("view/btns/passBtn").SetActive(m_event->SellsPass());
    At<Object>("view/btns/pass").SetActive(m_event->run->isbuyJQ);
    m_track->Refresh();
}

void ElfContest::ClickGetReward() { m_track->TakeAll(); }

Task ElfContest::CloseSoon() {
    co_await NextFrame();
    Refresh();
    co_await Seconds(0.9f);  // until the rewards are aboard
    ClickClose();
}

void ElfContest::ClickClose() {
    if (Closing() || (m_event && OffersMore()))
        return;
    if (m_event && m_event->IsOver() && m_track->AnyReady())
        return m_track->TakeAll();
    CloseAction([event = m_event] {
        EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
        if (event)
            StarOffers::Show(*event);
    });
}

// Only when the run is over, and once. Who never took part has nothing to finish.
bool ElfContest::OffersMore() {
    bool pass = m_event->IsComplete() && !m_event->run->isbuyJQ;
    bool level = !m_event->IsComplete() && m_event->Needed() && m_event->TookPart();
    if (!m_event->IsOver() || std::exchange(m_offered, true) || !(pass || level))
        return false;
    if (pass) {
        OpenBuyVou();
        return true;
    }
    if (auto* offer = DialogManager::Open<Gameover>("Gameover"))
        offer->decided.Listen(this, [this] { Settle(); });
    return true;
}

void ElfContest::OpenBuyVou() {
    if (Closing() || !m_event->SellsPass())
        return;
    if (auto* offer = DialogManager::Open<BuyVoucher>("VoucherPanel"))
        offer->decided.Listen(this, [this] {
            if (m_event->IsOver())
                Settle();
            else
                Refresh();
        });
}

// The last question is answered: what was won is paid, and the dialog goes without being asked.
void ElfContest::Settle() {
    m_offered = true;
    Refresh();
    PanelInit();
    ClickClose();
}

void ElfContest::OpenJieshao() { DialogManager::Open("ContestPanel"); }
