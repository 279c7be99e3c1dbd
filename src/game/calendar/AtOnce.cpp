/*
 * Keeps an event's hour in which felling takes no time. Each AtOnce joins a shared list and hooks
 * itself into step times, help, item marks and side buttons; these all ask Left(), so nothing has
 * to be switched off when the hour is over. The dialog starts the hour when it is destroyed, and
 * the button counts it down.
 */
#include "game/calendar/AtOnce.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/board/BaseItem.h"
#include "game/calendar/GiftTrack.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/SideButtons.h"

static std::vector<const AtOnce*>& All() {
    // Built on first use, so an AtOnce that is itself a static object can join in whatever order
    // statics are set up.
    static std::vector<const AtOnce*> all;
    return all;
}

const AtOnce* AtOnce::Of(int event) {
    auto found = std::ranges::find_if(All(), [=](const AtOnce* hour) { return Holds(hour->m_event.GetPlan().ids, event); });
    return found == All().end() ? nullptr : *found;
}

// The hooks keep `this`, so the object has to live as long as they may be called.
void AtOnce::Join() {
    const int order = m_event.GetPlan().order;
    All().push_back(this);
    KanFaItem::stepTime.Add(order, [this](const KanFaItem& item, int& seconds) {
        // The seconds are written only when the hour helps; otherwise the value that came in
        // stands.
        if (Helps(item))
            seconds = 0;
    });
    KanFaItem::explained.Add(order, [this](const KanFaItem& item, std::function<void()>& help) {
        if (Helps(item))
            help = [this] { DialogManager::Open(m_rules.help); };
    });
    BaseItem::marks.Add(order, MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (auto* felled = item.Owner().Get<KanFaItem>(); felled && Helps(*felled))
            pictures.push_back("festival/atonce");
    });
    SideButtons::Add({"serverbtn", order, m_rules.button, [this] { return Left() > 0; }});
}

int64_t AtOnce::Left() const {
    int64_t* began = m_event.IsOpen() ? m_began() : nullptr;
    // A start of 0 means not begun. Begun 600 seconds ago leaves 3000, but only 1000 if the event
    // itself ends in 1000; after 4000 seconds the difference is -400 and becomes 0.
    return began && *began ? std::clamp<int64_t>(kHour - Clock::Since(*began), 0, m_event.LeftTime()) : 0;
}

void AtOnce::Begin() const {
    if (!m_event.IsOpen())
        return;
    *m_began() = Clock::Now();
    // The start is written before the save and before the listeners are told, since they ask
    // Left(). Calling Begin again starts a full hour anew.
    m_save();
    GiftTrack::changed();
    SideButtons::Update();
    EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
}

bool AtOnce::Helps(const KanFaItem& item) const { return Left() > 0 && item.Row() && item.Row()->roleType; }

namespace {
// Says that the hour begins, and where.
class AtOnceDlg : public BaseDialog {
public:
    void OnDestroy() override;

    int event = 0;
};

class AtOnceBtn : public Component {
public:
    void UpdateView();
    void ClickBtn() { DialogManager::Open(help, "popup_open"); }

    int event = 0;
    std::string help;
};
}
COMPONENT(AtOnceDlg, BaseDialog);
SETTINGS(AtOnceDlg, event);
COMPONENT(AtOnceBtn, Component, UpdateView, ClickBtn);
SETTINGS(AtOnceBtn, event, help);

void AtOnceDlg::OnDestroy() {
    auto* board = ItemCreateManager::Instance();
    // Without a board or after the event's end the hour isn't begun. If nothing is there to fell,
    // only the camera move is left out.
    if (!board || !TimedEvent::Of(event)->IsOpen())
        return;
    if (Object* felled = board->GetItemByKindType(ItemInfo::Felling))
        EventManager::dispatchEvent(EventType::MOVECAMERA, felled->Position());
    AtOnce::Of(event)->Begin();
}

void AtOnceBtn::UpdateView() {
    // When the time is up Left() is 0, so the update takes the button out of the strip.
    Owner().Find("time")->Get<Countdown>()->Until(Clock::Now() + AtOnce::Of(event)->Left(), [] {
        SideButtons::Update();
        EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
    });
}
