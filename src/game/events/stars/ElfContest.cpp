/*
 * Shows the reward track of one star event, lets the player claim from it, and leads to the pass
 * or to the unfinished level when time is up. Claims go through the track's callbacks to the
 * event, whose change hook brings Refresh. Closing runs through ClickClose, which may be entered
 * several times: first for an offer, then to take what is ready, and at last to close. Settle
 * joins that path after an answer.
 */
#include "game/events/stars/ElfContest.h"

#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Host.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/events/stars/BuyVoucher.h"
#include "game/events/stars/ContestPanel.h"
#include "game/events/stars/Gameover.h"
#include "game/events/stars/StarOffers.h"
#include "game/ui/ActButton.h"

COMPONENT(ElfContest, BaseDialog, ClickGetReward, ClickClose, OpenBuyVou, OpenJieshao);
SETTINGS(ElfContest, event);

static const bool s_opener = DialogManager::Add("OpenStarEvent", {
    .layout = "StarBuild", .name = "ElfContest", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) {
        const StarEvent* event = StarEvent::Current();
        return event ? event->GetKind().world : "";
    }});

void ElfContest::InitUI() {
    m_event = dynamic_cast<StarEvent*>(TimedEvent::Of(event));
    if (!m_event || !m_event->HasRun()) {
        m_event = nullptr;
        return CloseAction();
    }
    At<Label>("view/btns/passBtn/price").SetText(ToText(m_event->GetKind().price));
    if (!m_event->IsOver())
        m_host->stays = ContestPanel::Describe(m_event->GetKind());
    std::vector<TrackStep> steps;
    for (int level = 0; level < int(m_event->run->m_buildActList.size()); ++level)
        steps.push_back({{m_event->RewardOf(level, false)}, {m_event->RewardOf(level, true)}});
    m_track->state = [this](int level, bool paid) { return m_event->StateOf(level, paid); };
    m_track->take = [this](int level, bool paid) {
        m_event->Claim(level, paid);
        // TakeAll may call this for several rewards; one running task is enough to close the
        // dialog.
        if (!m_leaving.Running())
            m_leaving = Start(CloseSoon());
    };
    m_track->SetSteps(steps);
    // lastPro is a share of the whole track: 3 of 12 levels are kept as 0.25 and stand at 3 here.
    m_track->StandAt(m_event->run->lastPro * float(steps.size()));
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

// The tower goes on from where the player last saw it.
void ElfContest::PanelInit() {
    if (!m_event)
        return;
    m_track->SetProgress(m_event->Progress());
    // This needs the old lastPro as its starting point, so it must come before the new value is
    // stored.
    m_track->Celebrate(m_event->run->lastPro * float(m_event->run->m_buildActList.size()), m_event->Progress());
    m_event->run->lastPro = m_event->Progress() / float(m_event->run->m_buildActList.size());
    m_event->run.Save();
    m_stands = true;
}

void ElfContest::Refresh() {
    const int ready = m_track->CountReady();
    At<Object>("view/btns/claimBtn").SetActive(ready > 0);
    if (ready > 0)
        At<ActButton>("view/btns/claimBtn").Show(Texts::claim, "tasks/gift", ready);
    At<Object>("view/btns/passBtn").SetActive(m_event->SellsPass());
    At<Object>("view/btns/pass").SetActive(m_event->run->isbuyJQ);
    m_track->unlock = m_event->SellsPass() ? std::function<void()>([this] { OpenBuyVou(); }) : nullptr;
    m_track->Refresh();
    // m_stands keeps this from running before the first PanelInit. PanelInit stores the same
    // quotient that is compared here, so the next Refresh finds no difference.
    if (m_stands && m_event->run->lastPro != m_event->Progress() / float(m_event->run->m_buildActList.size()))
        PanelInit();  // stars that still lay on the map count when time is up
}

void ElfContest::ClickGetReward() { m_track->TakeAll(); }

Task ElfContest::CloseSoon() {
    // By the next frame all claims made in one go are noted, and Refresh shows them together.
    co_await NextFrame();
    Refresh();
    co_await Seconds(0.9f);  // until the rewards are aboard
    ClickClose();
}

void ElfContest::ClickClose() {
    if (Closing() || (m_event && OffersMore()))
        return;
    // Taking them starts CloseSoon, which comes back here when nothing is ready any more.
    if (m_event && m_event->IsOver() && m_track->AnyReady())
        return m_track->TakeAll();
    // The event is copied into the callback, which then needs nothing from the dialog.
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
    // IsOver is tested first, so closing the dialog during the run doesn't use up the single
    // offer.
    if (!m_event->IsOver() || std::exchange(m_offered, true) || !(pass || level))
        return false;
    if (pass) {
        OpenBuyVou();
        return true;
    }
    DialogManager::Open<Gameover>("Gameover")->decided.Listen(this, [this] { Settle(); });
    return true;
}

void ElfContest::OpenBuyVou() {
    if (Closing() || !m_event->SellsPass())
        return;
    DialogManager::Open<BuyVoucher>("VoucherPanel")->decided.Listen(this, [this] {
        // After the end there is nothing to come back to, whether the pass was bought or not.
        if (m_event->IsOver())
            return Settle();
        Refresh();
        if (m_event->run->isbuyJQ)
            m_track->CelebratePaid();
    });
}

// The last question is answered: what was won is paid, and the dialog goes without being asked.
void ElfContest::Settle() {
    // The pass may have been opened by its button after the end, without OffersMore, so the offer
    // is marked as made here too.
    m_offered = true;
    Refresh();
    PanelInit();
    ClickClose();
}

void ElfContest::OpenJieshao() { DialogManager::Open("ContestPanel"); }
