/*
 * Ties offers that end at a set moment to the popup queue and to the side buttons. Add stores an
 * offer under the name of its button and registers its opener and its rows; Show puts the popup
 * into the queue. Each OfferBtn finds its offer by the name of its own object, so that name has to
 * be a key of the table.
 */
#include "game/shop/TimedOffer.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "game/ui/Countdown.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

// Built at the first call, so an Add that runs while other statics are still being set up finds
// the table ready.
static std::map<std::string, TimedOffer>& Known() {
    static std::map<std::string, TimedOffer> offers;
    return offers;
}

static bool Stands(const TimedOffer& offer) { return offer.until() > Clock::Now(); }

void TimedOffer::Update() { SideButtons::Update(); }

void TimedOffer::Show(int popup) {
    Update();
    auto* queue = Scene::Find<PopupQueue>();
    // A popup that already waits in the queue isn't added a second time.
    if (queue && !queue->IsInDlg(popup, popup))
        queue->AddDlgToList({popup, popup});
}

namespace {
class OfferBtn : public Component {
public:
    void UpdateView();
    void ClickOffer() {
        PopupQueue::DropFromList(Offer().popup);
        Offer().open();
    }
    // When the offer that came by itself is gone, it flies here, where it can be found again.
    Task Follow(Ref<Object> dialog);

private:
    const TimedOffer& Offer() const { return Known().at(Owner().Name()); }
};
}
COMPONENT(OfferBtn, Component, UpdateView, ClickOffer);

Task OfferBtn::Follow(Ref<Object> dialog) {
    constexpr float kSeconds = 0.7f, kLarge = 2.4f;
    while (dialog)
        co_await NextFrame();
    // The offer may have ended while the dialog was open; then there is no place to point to and
    // nothing flies.
    if (!Stands(Offer()))
        co_return;
    Object* canvas = Scene::Find("Canvas");
    Object* picture = Owner().CopyLook(canvas);
    picture->Find("time")->SetActive(false);
    picture->SetLocalPosition({});
    picture->SetLocalScale(kLarge);
    ScaleTo(picture, 0.8f, kSeconds);
    Vec3 place(canvas->ToLocal(Owner().Position()));
    // The copy lives only for the flight: it shrinks from 2.4 to 0.8 on its way to the button and
    // is destroyed on arrival.
    MoveLocal(picture, place, kSeconds).SetEase(Ease::InQuad).OnEnd([picture] { picture->Destroy(); });
}

static Object* OpenByItself(const TimedOffer& offer) {
    Object* dialog = Stands(offer) ? offer.open() : nullptr;
    if (!dialog)
        return nullptr;
    for (auto* button : Scene::FindAll<OfferBtn>())
        if (button->Owner().Name() == offer.button)
            button->Start(button->Follow(dialog));
    return dialog;
}

bool TimedOffer::Add(TimedOffer offer) {
    std::string button = offer.button;
    // The callbacks below keep this reference. It stays valid because a std::map doesn't move its
    // entries when others are added.
    const TimedOffer& known = Known()[button] = std::move(offer);
    if (known.popup)
        PopupQueue::AddOpener(known.popup, [&known](const DlgInfo&) { return OpenByItself(known); });
    for (const std::string& row : known.rows)
        SideButtons::Add({row, -known.place, button, [&known] { return Stands(known); }});
    return true;
}

void OfferBtn::UpdateView() {
    if (Offer().picture)
        Owner().Find("icon")->Get<Image>()->SetPicture(Offer().picture());
    Owner().Find("redPoint")->SetActive(Offer().waits && Offer().waits());
    auto* time = Owner().Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    // When the time runs out the side buttons are updated, and Stands then answers false for this
    // offer's rows.
    time->Until(Offer().until(), SideButtons::Update);
}
