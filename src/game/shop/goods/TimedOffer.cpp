#include "game/shop/goods/TimedOffer.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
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

void TimedOffer::Update() { SideButtons::Update(); }

static bool IsOver(int popup) {
    return std::ranges::any_of(Known(), [=](const auto& known) { return known.second.popup == popup && !Stands(known.second); });
}

namespace {
// Lets offers come by themselves one at a time, and leaves the player in peace after each. The newest comes first.
class OfferTurns : public Component {
public:
    static void Ask(PopupQueue& queue, int popup) {
        auto* turns = queue.Owner().Get<OfferTurns>();
        if (!turns)
            turns = &queue.Owner().Add<OfferTurns>();
        if (queue.IsInDlg(popup, popup) || !AddOnce(turns->m_waiting, popup) || turns->m_taking.Running())
            return;
        turns->m_taking = turns->Start(turns->TakeTurns(queue));
    }
    // The player has found it.
    static void Drop(int popup) {
        PopupQueue::DropFromList(popup);
        if (auto* turns = Scene::Find<OfferTurns>())
            std::erase(turns->m_waiting, popup);
    }

private:
    Task TakeTurns(PopupQueue& queue) {
        constexpr int kPeace = 300;
        while (!m_waiting.empty()) {
            int popup = m_waiting.back();
            m_waiting.pop_back();
            if (IsOver(popup))
                continue;
            queue.AddDlgToList({popup, popup}, PopupQueue::Offer);
            co_await Until([&queue, popup] { return !queue.IsInDlg(popup, popup); });
            int64_t closed = Clock::Now();
            co_await Until([&closed] { return Clock::Since(closed) >= kPeace; });
        }
    }
    std::vector<int> m_waiting;
    TaskRef m_taking;
};
}
COMPONENT(OfferTurns, Component);

void TimedOffer::Show(int popup) {
    Update();
    if (auto* queue = Scene::Find<PopupQueue>())
        OfferTurns::Ask(*queue, popup);
}

namespace {
class OfferBtn : public Component {
public:
    void UpdateView();
    // Its time may run out under the finger.
    void ClickOffer() {
        OfferTurns::Drop(Offer().popup);
        if (Stands(Offer()))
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
    if (!Stands(Offer()))
        co_return;
    Object* canvas = Scene::Find("Canvas");
    Object* picture = Owner().CopyLook(canvas);
    picture->Find("time")->SetActive(false);
    picture->SetLocalPosition({});
    picture->SetLocalScale(kLarge);
    ScaleTo(picture, 0.8f, kSeconds);
    Vec3 place(canvas->ToLocal(Owner().Position()));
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
    time->Until(Offer().until(), SideButtons::Update);
}
