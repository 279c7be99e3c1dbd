/*
 * Keeps a listener list for each event type and calls it when that type is dispatched. The lists
 * are made on first use and shared by the whole program. A dispatch holds the list it began with,
 * so a listener may add or remove others while it runs.
 */
#include "game/core/EventManager.h"

#include <algorithm>
#include <array>
#include <optional>

// Type values must stay below this: at() throws std::out_of_range for 300 or more, and for a
// negative value, which turns huge as size_t.
constexpr size_t kEventTypes = 300;

static std::optional<DelegateEvent>& ListenersOf(EventType type) {
    static std::array<std::optional<DelegateEvent>, kEventTypes> eventTypeListeners;
    return eventTypeListeners.at(size_t(type));
}

// The list, to be changed. A running dispatch holds it, too, and goes on over what it began with: a copy is changed then.
template <class List>
static List& ToChange(std::shared_ptr<const List>& list) {
    // A count above 1 means that a Handle further up the stack still walks over this list.
    if (!list || list.use_count() > 1)
        list = list ? std::make_shared<List>(*list) : std::make_shared<List>();
    // Casting const away is allowed because the vector itself was made non-const by make_shared.
    return const_cast<List&>(*list);
}

void DelegateEvent::addListener(const EventHandler& addHandle) {
    if (!addHandle.m_call)
        return;
    auto& list = ToChange(eventHandle);
    // Before the list grows, those that have gone make room.
    if (list.size() == list.capacity())
        std::erase_if(list, [](const EventHandler& handler) { return !handler.m_receiver; });
    list.push_back(addHandle);
}

void DelegateEvent::removeListener(const EventHandler& removeHandle) {
    if (!eventHandle)
        return;
    // Searched from the back, so of equal entries the one added last goes, and one call takes away
    // one entry.
    auto last = std::find(eventHandle->rbegin(), eventHandle->rend(), removeHandle);
    if (last == eventHandle->rend())
        return;
    // Kept as an index, since ToChange may put a copy in the list's place and iterators would
    // still point into the old one. A match at index 2 of 4 gives 3 - 1 = 2.
    const ptrdiff_t place = eventHandle->rend() - last - 1;
    auto& list = ToChange(eventHandle);
    list.erase(list.begin() + place);
}

void DelegateEvent::Handle(const EventData& data) {
    // This copy of the pointer raises the use count that ToChange looks at. A listener added
    // during the round is first called in the next; one removed is still called in this round
    // while its receiver lives.
    auto list = eventHandle;
    if (!list)
        return;
    for (const EventHandler& handler : *list)
        if (handler.m_receiver)
            handler.m_call(data);
}

void EventManager::addEventListener(EventType type, const DelegateEvent::EventHandler& listenerFunc) {
    auto& listeners = ListenersOf(type);
    if (!listeners)
        listeners.emplace();
    listeners->addListener(listenerFunc);
}

void EventManager::removeEventListener(EventType type, const DelegateEvent::EventHandler& listenerFunc) {
    if (auto& listeners = ListenersOf(type))
        listeners->removeListener(listenerFunc);
}

void EventManager::dispatchEvent(EventType type, const Value& data) {
    if (auto& listeners = ListenersOf(type))
        listeners->Handle({type, data});
}
