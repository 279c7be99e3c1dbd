#include "game/calendar/FellingHour.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/core/EventManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/DialogManager.h"

constexpr int64_t kHour = 3600;

void FellingHour::Begin() {
    *m_began() = Clock::Now();
    m_save();
    EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
}

int64_t FellingHour::Left() const {
    int64_t* began = m_began();
    if (!began || !*began || !m_event.IsOpen())
        return 0;
    return std::clamp<int64_t>(kHour - Clock::Since(*began), 0, std::min(kHour, m_event.LeftTime()));
}

bool FellingHour::Helps(const KanFaItem& item) const { return Left() > 0 && item.Row() && item.Row()->roleType; }

void FellingHour::Join(const std::string& help) {
    const int order = m_event.GetPlan().order;
    KanFaItem::stepTime.Add(order, [this](const KanFaItem& item, int& seconds) {
        if (Helps(item))
            seconds = 0;
    });
    BaseItem::marks.Add(order, MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (auto* felled = item.Owner().Get<KanFaItem>(); felled && Helps(*felled))
            pictures.push_back("festival/atonce");
    });
    if (help.empty())
        return;
    KanFaItem::explained.Add(order, [this, help](const KanFaItem& item, std::function<void()>& explain) {
        if (Helps(item))
            explain = [help] { DialogManager::Open(help); };
    });
}
