/*
 * Listens for arriving items, records each member of the chain once in the run's list, and pays
 * points for merged or built ones. The list, its saving and the points are reached through
 * callbacks bound in the constructor, so this code doesn't need the event's own type. A new entry
 * is saved first and then announced through GiftTrack::changed.
 */
#include "game/calendar/MergeChain.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"

void MergeChain::Join() {
    const int order = m_event.GetPlan().order;
    ItemCreateManager::arrived.Add(order, this, kNew, [this](const ItemInfo& info, Object*) { Note(info); });
    ItemCreateManager::arrived.Add(order, this, {Came::Made, m_rules.built ? Came::Built : Came::Begun},
                                   [this](const ItemInfo& info, Object* item) { Made(info, *item); });
}

// What each is merged to, up to what can't be merged any more
const std::vector<std::string>& MergeChain::Items() const {
    // Built on first use and kept. The Holds test ends a walk that meets an item already listed,
    // so chains that join or loop add nothing twice.
    if (m_items.empty())
        for (int first : m_rules.first)
            for (Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(first)); item && !Holds(m_items, item->itemId);
                 item = ItemRows::GetItemInfoById(item->composeId))
                m_items.push_back(item->itemId);
    return m_items;
}

bool MergeChain::Has(const ItemInfo& info) const { return Holds(Items(), info.itemId); }

bool MergeChain::IsMade(const std::string& item) const {
    const auto* list = m_list();
    return list && Holds(*list, item);
}

bool MergeChain::IsWhole() const {
    return std::ranges::all_of(Items(), [this](const std::string& item) { return IsMade(item); });
}

// What was built while the player was away counts until the end is settled.
void MergeChain::Note(const ItemInfo& info) const {
    // HasRun comes first because m_list gives null without a run, and the push below doesn't
    // check.
    if (!m_event.HasRun() || !Has(info) || IsMade(info.itemId))
        return;
    m_list()->push_back(info.itemId);
    m_save();
    GiftTrack::changed();
}

void MergeChain::Made(const ItemInfo& info, Object& item) const {
    if (!m_event.HasRun() || !Has(info))
        return;
    // With paysFrom 10523, item 10522 earns nothing and 10523 earns its eatExp, if that is above
    // 0.
    const bool pays = ToInt(info.itemId) >= m_rules.paysFrom && info.eatExp > 0 && (!m_rules.pays || m_rules.pays());
    if (!m_event.IsOpen()) {
        if (pays && m_rules.late)
            m_rules.late(info.eatExp);
        return;
    }
    Note(info);
    if (pays) {
        if (!m_rules.icon.empty())
            EventItems::ShowPoints(*item.Get<BaseItem>(), m_rules.icon, info.eatExp);
        m_pay(info.eatExp);
    }
    if (m_rules.made)
        m_rules.made(info, item);
}
