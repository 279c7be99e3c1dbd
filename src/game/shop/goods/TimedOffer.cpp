/*
 * Keeps the offers that are on sale for a while under the names of their buttons, shows those
 * buttons while they stand, and lets an offer's popup come by itself when the player has had some
 * peace. Show writes the popup into the store and asks OfferTurns, whose task hands one after
 * another to the PopupQueue; the queue's opener comes back to OpenByItself. A popup leaves the
 * store when it has had its turn, was found through its button or is over. Resume asks again for
 * what the store still holds. An offer has to be added before its button's name is used, for an
 * unknown name throws.
 */
#include "game/shop/goods/TimedOffer.h"

#include <algorithm>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/ui/Countdown.h"
#include "game/ui/LeadBack.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SawEnough.h"
#include "game/ui/SideButtons.h"

// Built at the first call, since offers are added while static values are still being set up, in
// whatever order the files come. A map leaves its entries where they are, and Add relies on that:
// its lambdas keep references to them.
static std::map<std::string, TimedOffer>& Known() {
    static std::map<std::string, TimedOffer> offers;
    return offers;
}

static bool Stands(const TimedOffer& offer) { return offer.until() > Clock::Now(); }

void TimedOffer::Update() { SideButtons::Update(); }

bool TimedOffer::IsOn(const std::string& button) { return Stands(Known().at(button)); }

// Nothing is sold any more, or it is of no use to this player today.
static bool IsIdle(const TimedOffer& offer) {
    const PlayInfo& player = *GameData::Instance().playInfo;
    return !Stands(offer) || (offer.forTheTired && player.tiLi > player.GetLimitMaxTiLi());
}

// A popup that belongs to no known offer doesn't count as over.
static bool IsOver(int popup) {
    return std::ranges::any_of(Known(), [=](const auto& known) { return known.second.popup == popup && IsIdle(known.second); });
}

// The popups that haven't had their turn: the next start goes on with them.
constexpr const char* kUnseen = "unseenOffers";

static std::vector<std::string> Unseen() {
    std::string popups = Store::Text(kUnseen);
    return popups.empty() ? std::vector<std::string>() : Split(popups, ';');
}

// Writes only when the popup was in the list: of "12;70", seeing 12 leaves "70".
static void SetSeen(int popup) {
    std::vector<std::string> unseen = Unseen();
    if (std::erase(unseen, ToText(popup)))
        Store::SetText(kUnseen, Join(unseen, ";"));
}

namespace {
// Lets one offer come by itself in a visit, when the player has been at play for some minutes. The newest comes first.
class OfferTurns : public Component {
public:
    static OfferTurns& Of(PopupQueue& queue) {
        auto turns = queue.Owner().Get<OfferTurns>();
        return turns ? *turns : queue.Owner().Add<OfferTurns>();
    }
    // AddOnce comes before the look at the task on purpose: while the task runs, the popup is
    // still put in line, and the loop finds it there.
    void Ask(PopupQueue& queue, int popup) {
        if (!queue.IsInDlg(popup, popup) && AddOnce(m_waiting, popup) && !m_taking.Running())
            m_taking = Start(TakeTurns(queue));
    }
    // The player has found it.
    void Drop(int popup) {
        SetSeen(popup);
        PopupQueue::DropFromList(popup);
        std::erase(m_waiting, popup);
    }
    // Also called from outside, when something else has been offered: the next popup then waits a
    // full visit from now.
    static void BeginPeace() { s_offered = Clock::Now(); }
    // Another one has come meanwhile.
    bool Postpones() { return m_postponed = IsPeace(); }

private:
    // Offered at 10000, the next may come from 17200 on, if the player has been at play for 180 by
    // then. With s_offered at 0 only the time at play counts.
    static bool IsPeace() {
        constexpr int kVisit = 7200, kAtPlay = 180;
        return PlayedFor() < kAtPlay || Clock::Since(s_offered) < kVisit;
    }
    // Takes one popup at a time and stays with it until the queue has let go of it. It ends when
    // none is left, and the next Ask starts it again.
    Task TakeTurns(PopupQueue& queue) {
        constexpr int64_t kWeek = 7 * Clock::kDay;
        while (!m_waiting.empty()) {
            co_await Until([] { return !IsPeace(); });
            // Drop may have emptied the list during the wait.
            if (m_waiting.empty())
                break;
            int popup = m_waiting.back();
            m_waiting.pop_back();
            // Struck from the store as well, or the next visit would ask for it again.
            if (IsOver(popup)) {
                SetSeen(popup);
                continue;
            }
            queue.AddDlgToList({popup, popup}, Clock::Now() + kWeek);
            co_await Until([&queue, popup] { return !queue.IsInDlg(popup, popup); });
            // Back at the end of the list, it is the first to be taken again, and it is still in
            // the store. The loop waits for the end of the peace before it does so.
            if (std::exchange(m_postponed, false)) {
                m_waiting.push_back(popup);
                continue;
            }
            SetSeen(popup);
            // Counted from when the popup is gone, not from when it came.
            BeginPeace();
        }
    }
    std::vector<int> m_waiting;
    TaskRef m_taking;
    // When the player last saw one that they hadn't asked for
    static inline int64_t s_offered = 0;
    // The value means nothing; setting it adds the hook, so that one player's peace doesn't hold
    // back the popups of the next.
    static inline const bool s_forgets = (Hooks::playerChanged.Add([] { s_offered = 0; }), true);
    bool m_postponed = false;
};
}
COMPONENT(OfferTurns, Component);

static OfferTurns* Turns() {
    auto queue = Scene::Find<PopupQueue>();
    return queue ? &OfferTurns::Of(*queue) : nullptr;
}

void TimedOffer::BeginPeace() { OfferTurns::BeginPeace(); }

// Its button has its place beside another map, where it is of use.
static bool BelongsElsewhere(int popup) {
    // While the scene has no displays, each row passes as being here, so an offer with rows isn't
    // held back.
    const auto displays = Scene::FindAll<SideButtons>();
    auto isHere = [&](const std::string& row) {
        return displays.empty() || std::ranges::any_of(displays, [&](const SideButtons* display) { return display->Owner().Find(row); });
    };
    return std::ranges::any_of(Known(), [&](const auto& known) {
        return known.second.popup == popup && std::ranges::none_of(known.second.rows, isHere);
    });
}

// The store comes first: without a queue, or over the wrong map, the popup stays there until
// Resume finds a place for it. One that is stored already is not written again, but still asked
// for.
void TimedOffer::Show(int popup) {
    std::vector<std::string> unseen = Unseen();
    if (AddOnce(unseen, ToText(popup))) {
        Store::SetText(kUnseen, Join(unseen, ";"));
        Update();
    }
    if (auto queue = Scene::Find<PopupQueue>(); queue && !BelongsElsewhere(popup))
        OfferTurns::Of(*queue).Ask(*queue, popup);
}

// Each visit to a map goes on with those of its own that still wait.
static void Resume() {
    // Holds the queue that has been served. This runs each second, yet goes on only when that
    // queue is gone and another one is found.
    static Ref<PopupQueue> s_resumed;
    if (s_resumed || !(s_resumed = Scene::Find<PopupQueue>()))
        return;
    for (const std::string& popup : Unseen())
        if (!BelongsElsewhere(ToInt(popup)))
            OfferTurns::Of(*s_resumed).Ask(*s_resumed, ToInt(popup));
        else if (IsOver(ToInt(popup)))
            SetSeen(ToInt(popup));
}
static const bool s_resumes = Hooks::eachSecondAnywhere.Add(Resume);

// Its time may run out under the finger.
void TimedOffer::Found(const std::string& button) {
    const TimedOffer& offer = Known().at(button);
    if (OfferTurns* turns = Turns())
        turns->Drop(offer.popup);
    if (Stands(offer))
        offer.open();
}

namespace {
// Knows its offer by the name of its object, which therefore has to be that of an added button.
class OfferBtn : public Component {
public:
    void UpdateView();
    void ClickOffer() { TimedOffer::Found(Owner().Name()); }

private:
    const TimedOffer& Offer() const { return Known().at(Owner().Name()); }
};
}
COMPONENT(OfferBtn, Component, UpdateView, ClickOffer);

void TimedOffer::Lead(Object* dialog, const std::string& button) { LeadBack(dialog, button); }

static Sought<Object> OpenByItself(const TimedOffer& offer) {
    OfferTurns* turns = Turns();
    // Postpones is asked only for an offer that still stands. One that has ended opens nothing,
    // and TakeTurns then counts it as seen.
    auto dialog = Stands(offer) && !(turns && turns->Postpones()) ? offer.open() : nullptr;
    if (dialog)
        TimedOffer::Lead(dialog, offer.button);
    return dialog;
}

bool TimedOffer::Add(TimedOffer offer) {
    std::string button = offer.button;
    // A second offer with the same button takes the place of the first in the same entry, so
    // lambdas made earlier see the new one too.
    const TimedOffer& known = Known()[button] = std::move(offer);
    if (known.popup)
        PopupQueue::AddOpener(known.popup, [&known](const DlgInfo&) { return OpenByItself(known); });
    // The place is turned round, for the highest comes first: 33 becomes -33 and stands before
    // -32.
    for (const std::string& row : known.rows)
        SideButtons::Add({row, -known.place, known.layout.empty() ? button : known.layout, [&known] { return Stands(known); }, button});
    return true;
}

void OfferBtn::UpdateView() {
    if (Offer().picture)
        At<Image>("icon").SetPicture(Offer().picture());
    if (Offer().called)
        At<Label>("called").SetText(Texts::Of(Offer().called()));
    Owner().Find("redPoint")->SetActive(Offer().waits && Offer().waits());
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    // When the time is up, the side buttons are looked through again and Stands no longer holds
    // for this one.
    time.Until(Offer().until(), SideButtons::Update);
}
