/*
 * Calls an event's things onto the main map and gives each arrival of their family its time to
 * stay. Once a second Call checks the event, whose turn it is, the room and who is there already.
 * Only then is the guest paid for and created.
 */
#include "game/calendar/Guests.h"

#include <algorithm>

#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventItems.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/Moment.h"

// Both hooks keep this object's address, so it and the event must outlive them.
Guests::Guests(const TimedEvent& event, Rules rules) : m_event(event), m_rules(std::move(rules)) {
    const int order = event.GetPlan().order;
    ItemCreateManager::arrived.Add(order, kNew, [this](const ItemInfo& info, Object* item) {
        if (info.itemType == m_rules.family)
            item->Get<KanFaItem>()->StayFor(m_rules.stay);
    });
    Hooks::eachSecond.Add(order, [this] { Call(); });
}

// After a start it takes some frames until all that was saved can be seen.
bool Guests::IsAnyHere() const {
    auto& board = *ItemCreateManager::Instance();
    return board.GetItemByItemType(m_rules.family) || std::ranges::any_of(board.Map().m_openDic, [this](const auto& cell) {
        Rec<ItemInfo> info = ItemRows::GetItemInfoById(cell.second->itemId);
        return info && info->itemType == m_rules.family;
    });
}

void Guests::Call() const {
    auto* board = m_event.IsOpen() ? ItemCreateManager::Instance() : nullptr;
    std::string guest = board ? m_rules.next() : "";
    // Without a board the guest is empty, which ends the test before the board is used.
    if (guest.empty() || !board->Map().hasIdleTile() || (!m_rules.together && (LooksOn() || IsAnyHere())))
        return;
    m_rules.comes();
    if (Object* came = m_rules.from ? board->CreateItemByPosition(guest, m_rules.from()) : EventItems::Send(m_event, guest))
        EventItems::PointOut(came);
}
