#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/core/Value.h"
#include "game/core/EventType.h"

// What a listener receives: the event and whatever its sender passed along.
struct EventData {
    EventType type;
    Value data;
};

// The listeners of one event type, called in the order in which they came.
class DelegateEvent {
public:
    // A method bound to its receiver. Two are equal when receiver and method are; one whose receiver has gone is
    // never called.
    class EventHandler {
    public:
        EventHandler() = default;
        template <class C, class B>
        EventHandler(C* receiver, void (B::*method)(const EventData&))
            : m_receiver(receiver),
              m_method(reinterpret_cast<const char*>(&method), sizeof method),
              m_call([receiver, method](const EventData& event) { (receiver->*method)(event); }) {}
        bool operator==(const EventHandler& other) const {
            return m_receiver == other.m_receiver && m_method == other.m_method;
        }

    private:
        friend class DelegateEvent;
        Ref<Living> m_receiver;
        std::string m_method;
        std::function<void(const EventData&)> m_call;
    };

    void addListener(const EventHandler& addHandle);
    void removeListener(const EventHandler& removeHandle);
    void Handle(const EventData& data);

private:
    // Changed in place only while nobody runs over it: a dispatch goes on over the list that it began with.
    std::shared_ptr<const std::vector<EventHandler>> eventHandle;
};

// The game's one notification channel between parts that don't hold each other. A dispatch calls every listener of the
// type at once:
//     EventManager::addEventListener(EventType::UPDATEPLAYLEVELEXP, {this, &MainUI::UpdateCounters});
//     EventManager::dispatchEvent(EventType::PLAYSTORY, 2310);
class EventManager {
public:
    static void addEventListener(EventType type, const DelegateEvent::EventHandler& listenerFunc);
    static void removeEventListener(EventType type, const DelegateEvent::EventHandler& listenerFunc);
    static void dispatchEvent(EventType type, const Value& data = {});

    // Adds or removes several listeners of one receiver, mostly as it is shown and hidden.
    template <class C>
    using Listeners = std::initializer_list<std::pair<EventType, void (C::*)(const EventData&)>>;
    template <class C>
    static void Hear(bool on, C* receiver, std::type_identity_t<Listeners<C>> listeners) {
        for (auto [type, method] : listeners)
            (on ? addEventListener : removeEventListener)(type, {receiver, method});
    }
};
