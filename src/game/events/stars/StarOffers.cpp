#include "game/events/stars/StarOffers.h"

#include "engine/core/Clock.h"
#include "engine/data/Store.h"
#include "game/core/Hooks.h"
#include "game/ui/Countdown.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

constexpr int64_t kDay = 86400;

namespace {
struct Offer {
    StarEvent::Id event;
    const char* panel;
    const char* since;  // under which the store knows when it was shown
};
}
static const Offer kOffers[] = {{StarEvent::Build, "PayOage", "buildBuytime"},
                                {StarEvent::Merge, "MergePay", "mergeBuytime"},
                                {StarEvent::Chest, "BoxPay", "boxBuytime"},
                                {StarEvent::Order, "OrderPay", "orderBuytime"},
                                {StarEvent::Stamina, "UseTiliPay", "useTiliBuytime"}};

static const Offer& OfferOf(const StarEvent& event) {
    for (const Offer& offer : kOffers)
        if (offer.event == event.GetKind().id)
            return offer;
    return kOffers[0];
}

void StarOffers::Show(StarEvent& event) {
    BuildActStateInfo& run = *event.run;
    if (run.isOpenBuyPage || run.nowLevel == 0 || run.actState != BuildActStateInfo::Running || event.IsOver())
        return;
    const Offer& offer = OfferOf(event);
    if (!DialogManager::Open(offer.panel))
        return;
    Store::SetInt(offer.since, Clock::Now());
    run.isOpenBuyPage = 1;
    event.run.Save();
    SideButtons::Update();
}

void StarOffers::Open(const StarEvent& event) { DialogManager::Open(OfferOf(event).panel); }

int64_t StarOffers::EndOf(const StarEvent& event) {
    const char* since = OfferOf(event).since;
    return Store::Int64(since) ? Clock::Now() + kDay - Store::Since(since) : 0;
}

StarEvent* StarOffers::Standing() {
    for (const Offer& offer : kOffers)
        if (StarEvent& event = StarEvent::Of(offer.event); !event.run->isBuyOver && EndOf(event) > Clock::Now())
            return &event;
    return nullptr;
}

void StarOffers::Bought(StarEvent& event) {
    event.run->isOpenBuyPage = event.run->isBuyOver = 1;
    event.run.Save();
    SideButtons::Update();
}

namespace {
// Leads back to the offer.
class StarOfferBtn : public Component {
public:
    void UpdateView() {
        StarEvent* event = StarOffers::Standing();
        if (!event)
            return;
        auto* time = Owner().Find("time")->Get<Countdown>();
        time->format = TimeUtil::FormaTimeToEntrance;
        time->Until(StarOffers::EndOf(*event), [] { SideButtons::Update(); });
    }
    void ClickOffer() {
        if (StarEvent* event = StarOffers::Standing())
            StarOffers::Open(*event);
    }
};
}
COMPONENT(StarOfferBtn, Component, UpdateView, ClickOffer);

static const bool s_button = SideButtons::Add({"btns", 20, "starOfferBtn", [] { return StarOffers::Standing() != nullptr; }});
