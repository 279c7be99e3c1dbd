/*
 * Lets felling take no time for an hour within an event. Join lists the hour and adds its hooks
 * once; they ask how much is left whenever they are called, so nothing is switched on or off as it
 * begins or ends. The dialog begins the hour when it is destroyed, and the button counts it down.
 */
#include "game/calendar/FellingHour.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/EventManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/SideButtons.h"

// Built on first use, so it is ready even for hours created during start-up. Nothing is ever taken
// out, so an hour must live as long as anybody may look for it.
static std::vector<FellingHour*>& All() {
    static std::vector<FellingHour*> all;
    return all;
}

FellingHour* FellingHour::Of(int event) {
    // Compares the events themselves, so any number that TimedEvent::Of resolves to the same event
    // finds the hour.
    auto found = std::ranges::find_if(All(), [=](const FellingHour* hour) { return &hour->m_event == TimedEvent::Of(event); });
    return found == All().end() ? nullptr : *found;
}

// The event needs a run, which holds the time. That is written before anybody is told, so that
// listeners already find the hour running. Another call starts it afresh.
void FellingHour::Begin() {
    *m_began() = Clock::Now();
    m_save();
    GiftTrack::changed();
    SideButtons::Update();
    EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
}

int64_t FellingHour::Left() const {
    int64_t* began = m_began();
    if (!began || !*began || !m_event.IsOpen())
        return 0;
    // Begun 600 seconds ago, it has 3000 left, but only 1200 if the event ends by then. A clock
    // that was set back can't stretch it beyond the full hour.
    return std::clamp<int64_t>(kHour - Clock::Since(*began), 0, std::min(kHour, m_event.LeftTime()));
}

bool FellingHour::Helps(const KanFaItem& item) const { return Left() > 0 && item.Row() && item.Row()->roleType; }

void FellingHour::Join(const std::string& help, const std::string& button) {
    const int order = m_event.GetPlan().order;
    // From here on the list and the hooks hold this very address, which is why an hour can't be
    // copied.
    All().push_back(this);
    if (!button.empty())
        SideButtons::Add({"serverbtn", order, button, [this] { return Left() > 0; }});
    KanFaItem::stepTime.Add(order, [this](const KanFaItem& item, int& seconds) {
        if (Helps(item))
            seconds = 0;
    });
    BaseItem::marks.Add(order, MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (auto felled = item.Owner().Get<KanFaItem>(); felled && Helps(*felled))
            pictures.push_back("festival/atonce");
    });
    // What doesn't depend on a help page has to be added above.
    if (help.empty())
        return;
    KanFaItem::explained.Add(order, [this, help](const KanFaItem& item, std::function<void()>& explain) {
        if (Helps(item))
            explain = [help] { DialogManager::Open(help); };
    });
}

namespace {
// Says that it begins, and where.
class FellingHourDlg : public BaseDialog {
public:
    void OnDestroy() override;

    int event = 0;
};

class FellingHourBtn : public Component {
public:
    void UpdateView();
    void ClickBtn() { DialogManager::Open(help, "popup_open"); }

    int event = 0;
    std::string help;
};
}
COMPONENT(FellingHourDlg, BaseDialog);
SETTINGS(FellingHourDlg, event);
COMPONENT(FellingHourBtn, Component, UpdateView, ClickBtn);
SETTINGS(FellingHourBtn, event, help);

void FellingHourDlg::OnDestroy() {
    auto* board = ItemCreateManager::Instance();
    // If the board is gone or the event is over by now, the hour doesn't begin.
    if (!board || !TimedEvent::Of(event)->IsOpen())
        return;
    // Without anything to fell the map stays where it is, but the hour begins all the same.
    if (Object* felled = EventItems::Work())
        EventItems::ShowPlace(felled->Position());
    FellingHour::Of(event)->Begin();
}

void FellingHourBtn::UpdateView() {
    // At the end Left() is 0, so the update finds the button's own condition false.
    At<Countdown>("time").Until(Clock::Now() + FellingHour::Of(event)->Left(), [] {
        SideButtons::Update();
        EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
    });
}
