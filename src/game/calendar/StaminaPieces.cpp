/*
 * Turns stamina spent on the main map and on islands into pieces kept in an event's run. Join
 * lists the object for Of and hooks it to both maps; from there Gather fills the gauge and moves
 * full ones into `held`, which Add and Use change too. The counts live in the run: m_purse hands
 * out references, so writing to a Purse writes to the run, and Changed has to follow to save it.
 */
#include "game/calendar/StaminaPieces.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FromButton.h"
#include "game/core/CommonUtils.h"
#include "game/core/Texts.h"
#include "game/ui/SideButtons.h"

// Static inside the function, so it is there even for objects made before main.
static std::vector<const StaminaPieces*>& All() {
    static std::vector<const StaminaPieces*> all;
    return all;
}

const StaminaPieces* StaminaPieces::Of(const TimedEvent& event) {
    auto found = std::ranges::find_if(All(), [&](const StaminaPieces* pieces) { return &pieces->m_event == &event; });
    return found == All().end() ? nullptr : *found;
}

StaminaPieces::~StaminaPieces() { std::erase(All(), this); }

void StaminaPieces::Join() {
    const TimedEvent::Plan& plan = m_event.GetPlan();
    All().push_back(this);
    JoinOn(MapKind::Main, m_rules.onLand);
    JoinOn(MapKind::Island, m_rules.onIslands);
    if (m_rules.onIslands > 0)
        SideButtons::Add({"landbtn", plan.place, plan.button, [this] { return m_event.IsOpen(); }});
}

void StaminaPieces::JoinOn(MapKind map, float worth) {
    const int order = m_event.GetPlan().order;
    Hooks::tiLiSpent.Add(order, this, map, [=, this](int stamina) {
        // Rounded down: 5 stamina at 1.5 count 7, and 1 at 0.5 counts nothing.
        if (int counts = int(float(stamina) * worth); counts > 0 && Gathers())
            Gather(counts);
    });
    BaseItem::tiLiUsed.Add(order, this, map, [=, this](BaseItem& item, int stamina) {
        if (int counts = int(float(stamina) * worth); counts > 0 && Gathers())
            EventItems::ShowPoints(item, m_rules.icon, counts);
    });
}

// A damaged run may have any number of them.
void StaminaPieces::Limit() const {
    constexpr int kMost = 10000;
    Purse purse = m_purse();
    for (int* count : {&purse.gathered, &purse.held})
        *count = std::clamp(*count, 0, kMost);
}

bool StaminaPieces::Gathers() const {
    // A price above 0 also guards the division in Gather.
    return m_event.IsOpen() && !m_purse().off && Price() > 0 && (m_rules.most == 0 || Held() < m_rules.most);
}

int StaminaPieces::Price() const {
    int own = m_purse().price;
    return own ? own : m_rules.price;
}

void StaminaPieces::Gather(int stamina) {
    Purse purse = m_purse();
    purse.gathered += stamina;
    // At a price of 90, 80 gathered and 110 more make 190: two pieces, and 10 left over. `extra`
    // comes once, however many times the gauge filled.
    if (int full = purse.gathered / Price()) {
        purse.gathered %= Price();
        purse.held += full + m_rules.extra;
    }
    Changed();
}

void StaminaPieces::Changed() const {
    m_save();
    GiftTrack::changed();
}

// Without a run m_purse isn't asked, for its references lead into it.
int StaminaPieces::Held() const { return m_event.HasRun() ? m_purse().held : 0; }

std::pair<int, int> StaminaPieces::Gauge() const {
    return m_event.HasRun() ? std::pair(m_purse().gathered, Price()) : std::pair(0, 0);
}

std::string StaminaPieces::GaugeText() const {
    constexpr int kFull = 8024;
    auto [gathered, needed] = Gauge();
    return IsFull() ? Texts::Of(kFull) : ToText(gathered) + "/" + ToText(needed);
}

void StaminaPieces::Add(int pieces) {
    if (!m_event.HasRun() || pieces < 1)
        return;
    m_purse().held += pieces;
    Changed();
}

bool StaminaPieces::Use(int pieces) {
    if (Held() < pieces)
        return false;
    m_purse().held -= pieces;
    Changed();
    return true;
}

bool StaminaPieces::IsMissed() {
    m_missed |= Held() < 1;
    return Held() < 1;
}

void StaminaPieces::LeadBack(const char* family) {
    // The exchange stands first, so that the note is cleared even when pieces have come since.
    const bool missed = std::exchange(m_missed, false) && Held() < 1;
    if (m_event.IsOpen())
        LeadBackTo(family, missed ? EventItems::LeadToWork : std::function<void()>());
}

bool StaminaPieces::HasFree() const {
    // Rules with `daily` need a Purse with `lastFree`, for it is dereferenced here.
    return m_rules.daily > 0 && m_event.IsOpen() && !CommonUtils::HasComeToday(*m_purse().lastFree);
}

void StaminaPieces::TakeFree() {
    if (!HasFree())
        return;
    *m_purse().lastFree = Clock::Now();
    // Add saves, so the time is set before it.
    Add(m_rules.daily);
}
