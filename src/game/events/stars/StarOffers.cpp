/*
 * Puts up an offer for a star event once in a run and keeps it within reach of a side button for a
 * day. Show only queues a request; the opener tests the conditions again when its turn comes, and
 * after the panel has opened it stamps the time in the Store and saves the mark in the run. The
 * end of the offer is worked out from that stamp, and the button stands while the end lies ahead
 * and nothing was bought. One table ties each event to its panel, stamp and button.
 */
#include "game/events/stars/StarOffers.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "game/core/Hooks.h"
#include "game/ui/Countdown.h"
#include "game/ui/DialogManager.h"
#include "game/ui/LeadBack.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

constexpr int kPopup = 4010;

namespace {
struct Offer {
    StarEvent::Id event;
    const char* panel;
    const char* since;  // under which the store knows when it was shown
    const char* button;
};
}
static const Offer kOffers[] = {{StarEvent::Build, "PayOage", "buildBuytime", "starBuildBtn"},
                                {StarEvent::Merge, "MergePay", "mergeBuytime", "starMergeBtn"},
                                {StarEvent::Chest, "BoxPay", "boxBuytime", "starChestBtn"},
                                {StarEvent::Order, "OrderPay", "orderBuytime", "starOrderBtn"},
                                {StarEvent::Stamina, "UseTiliPay", "useTiliBuytime", "starStaminaBtn"}};

// An event without a row gets the first one, so it would open and stamp the offer of Build.
static const Offer& OfferOf(const StarEvent& event) {
    for (const Offer& offer : kOffers)
        if (offer.event == event.GetKind().id)
            return offer;
    return kOffers[0];
}

static bool IsDue(const StarEvent& event) {
    const BuildActStateInfo& run = *event.run;
    return !run.isOpenBuyPage && run.nowLevel > 0 && run.actState == BuildActStateInfo::Running && !event.IsOver();
}

// What has just been claimed comes first.
void StarOffers::Show(const StarEvent& event) {
    if (IsDue(event))
        PopupQueue::AskFor({kPopup, event.GetKind().id}, PopupQueue::kStays);
}

static const bool s_opener = PopupQueue::AddOpener(kPopup, [](const DlgInfo& info) -> Object* {
    StarEvent& event = StarEvent::Of(StarEvent::Id(info.data));
    Object* panel = IsDue(event) ? DialogManager::Open(OfferOf(event).panel) : nullptr;
    // Nothing is stamped or saved unless the panel has opened, so a failed attempt leaves the
    // offer due.
    if (!panel)
        return nullptr;
    Store::SetInt(OfferOf(event).since, Clock::Now());
    event.run->isOpenBuyPage = 1;
    event.run.Save();
    SideButtons::Update();
    LeadBack(panel, OfferOf(event).button);
    return panel;
});

void StarOffers::Open(const StarEvent& event) { DialogManager::Open(OfferOf(event).panel); }

// Without a stamp the end is 0, which Stands takes as over. A panel shown 5 hours ago ends 19
// hours from now.
int64_t StarOffers::EndOf(const StarEvent& event) {
    const char* since = OfferOf(event).since;
    return Store::Int64(since) ? Clock::Now() + Clock::kDay - Store::Since(since) : 0;
}

bool StarOffers::Stands(const StarEvent& event) { return !event.run->isBuyOver && EndOf(event) > Clock::Now(); }

void StarOffers::Bought(StarEvent& event) {
    // isOpenBuyPage is set as well, so IsDue stays false for this run; isBuyOver takes the button
    // away.
    event.run->isOpenBuyPage = event.run->isBuyOver = 1;
    event.run.Save();
    SideButtons::Update();
}

namespace {
// Leads back to an offer: each has a button of its own, called after its panel.
class StarOfferBtn : public Component {
public:
    void UpdateView() {
        At<Image>("icon").SetPicture(StarOffers::PictureOf(Event()));
        Countdown& time = At<Countdown>("time");
        time.format = TimeUtil::FormaTimeToEntrance;
        time.Until(StarOffers::EndOf(Event()), [] { SideButtons::Update(); });
    }
    void ClickOffer() { StarOffers::Open(Event()); }

private:
    const StarEvent& Event() const {
        // The object must bear one of the button names in kOffers, since the row is used as found.
        auto offer = std::ranges::find_if(kOffers, [this](const Offer& one) { return Owner().Name() == one.button; });
        return StarEvent::Of(offer->event);
    }
};
}
COMPONENT(StarOfferBtn, Component, UpdateView, ClickOffer);

static const bool s_buttons = [] {
    for (const Offer& offer : kOffers)
        SideButtons::Add({"btns", 20, offer.button, [&offer] { return StarOffers::Stands(StarEvent::Of(offer.event)); }});
    return true;
}();
