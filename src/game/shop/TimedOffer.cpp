#include "game/shop/TimedOffer.h"

#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/ui/Countdown.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

static std::map<std::string, TimedOffer>& Known() {
    static std::map<std::string, TimedOffer> offers;
    return offers;
}

static bool Stands(const TimedOffer& offer) { return offer.until() > Clock::Now(); }

bool TimedOffer::Add(TimedOffer offer) {
    std::string button = offer.button;
    const TimedOffer& known = Known()[button] = std::move(offer);
    if (known.popup)
        PopupQueue::AddOpener(known.popup, [&known](const DlgInfo&) { return Stands(known) ? known.open() : nullptr; });
    for (const std::string& row : known.rows)
        SideButtons::Add({row, -known.place, button, [&known] { return Stands(known); }});
    return true;
}

void TimedOffer::Update() { SideButtons::Update(); }

void TimedOffer::Show(int popup) {
    Update();
    auto* queue = Scene::Find<PopupQueue>();
    if (queue && !queue->IsInDlg(popup, popup))
        queue->AddDlgToList({popup, popup});
}

namespace {
class OfferBtn : public Component {
public:
    void UpdateView();
    void ClickOffer() { Offer().open(); }

private:
    const TimedOffer& Offer() const { return Known().at(Owner().Name()); }
};
}
COMPONENT(OfferBtn, Component, UpdateView, ClickOffer);

void OfferBtn::UpdateView() {
    if (Offer().picture)
        Owner().Find("icon")->Get<Image>()->SetPicture(Offer().picture());
    Owner().Find("redPoint")->SetActive(Offer().waits && Offer().waits());
    auto* time = Owner().Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    time->Until(Offer().until(), SideButtons::Update);
}
