#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

// Something that happens to one object and that others want to hear of. A listener ends with its owner. Those that
// come or go while it is told count from the next time on.
template <class... Args>
class Signal {
public:
    Signal() = default;
    // Listeners that code has added stay with the original.
    Signal(const Signal& other) : m_listeners(CopyingTree::Now() ? nullptr : other.m_listeners) {}
    Signal& operator=(const Signal&) = default;

    void Listen(Living* owner, std::function<void(Args...)> callback) {
        auto list = m_listeners ? std::make_shared<List>(*m_listeners) : std::make_shared<List>();
        std::erase_if(*list, [](const auto& listener) { return !listener.owner; });
        list->push_back({owner, std::move(callback)});
        m_listeners = std::move(list);
    }
    void Forget(const Living* owner) {
        if (!m_listeners)
            return;
        auto list = std::make_shared<List>(*m_listeners);
        std::erase_if(*list, [=](const auto& listener) { return listener.owner == owner; });
        m_listeners = std::move(list);
    }
    void Clear() { m_listeners = nullptr; }
    bool Empty() const { return !m_listeners || m_listeners->empty(); }

    void operator()(Args... args) const {
        auto list = m_listeners;
        if (!list)
            return;
        for (const auto& listener : *list)
            if (listener.owner)
                Guard("listener", [&] { listener.callback(args...); });
    }

private:
    struct Listener {
        Ref<Living> owner;
        std::function<void(Args...)> callback;
    };
    using List = std::vector<Listener>;
    std::shared_ptr<const List> m_listeners;
};
