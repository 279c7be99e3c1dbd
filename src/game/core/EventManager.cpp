#include "game/core/EventManager.h"

#include <algorithm>
#include <array>
#include <optional>

constexpr size_t kEventTypes = 300;

static std::optional<DelegateEvent>& ListenersOf(EventType type) {
    static std::array<std::optional<DelegateEvent>, kEventTypes> eventTypeListeners;
    return eventTypeListeners.at(size_t(type));
}

void DelegateEvent::addListener(const EventHandler& addHandle) {
    if (!addHandle.m_call)
        return;
    auto list = std::make_shared<std::vector<EventHandler>>();
    if (eventHandle)
        std::copy_if(eventHandle->begin(), eventHandle->end(), std::back_inserter(*list),
                     [](const EventHandler& handler) { return bool(handler.m_receiver); });
    list->push_back(addHandle);
    eventHandle = std::move(list);
}

void DelegateEvent::removeListener(const EventHandler& removeHandle) {
    if (!eventHandle)
        return;
    auto last = std::find(eventHandle->rbegin(), eventHandle->rend(), removeHandle);
    if (last == eventHandle->rend())
        return;
    auto list = std::make_shared<std::vector<EventHandler>>(*eventHandle);
    list->erase(list->begin() + (eventHandle->rend() - last - 1));
    eventHandle = std::move(list);
}

void DelegateEvent::Handle(const EventData& data) {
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
