#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

// A place where later parts of the game take part in an operation of an earlier one. Calls run in the order that their
// numbers give; one that throws doesn't stop the next. Answers add up (a truth holds as soon as one says so), and
// nobody answering gives 0, false or "". Those that come or go while it runs count from the next time on.
template <class Signature>
class Hook;
template <class R, class... A>
class Hook<R(A...)> {
public:
    using Call = std::function<R(A...)>;

    // For as long as the game runs
    void Add(int order, Call call) { Insert({order, false, nullptr, std::move(call)}); }
    // Ends with its owner.
    void Add(int order, Living* owner, Call call) { Insert({order, true, owner, std::move(call)}); }
    // Everybody's calls, for tests that end as they began
    void Clear() { m_calls = std::make_shared<List>(); }

    R operator()(A... arguments) const {
        auto calls = m_calls;
        if constexpr (std::is_void_v<R>) {
            for (const Entry& entry : *calls)
                if (entry.Lives())
                    Guard("hook", [&] { entry.call(arguments...); });
        } else {
            R sum{};
            for (const Entry& entry : *calls)
                if (entry.Lives())
                    Guard("hook", [&] { sum = R(sum + entry.call(arguments...)); });
            return sum;
        }
    }

private:
    struct Entry {
        int order;
        bool owned;
        Ref<Living> owner;
        Call call;
        bool Lives() const { return !owned || owner; }
    };
    using List = std::vector<Entry>;

    void Insert(Entry entry) {
        auto calls = std::make_shared<List>(*m_calls);
        std::erase_if(*calls, [](const Entry& other) { return !other.Lives(); });
        auto at = std::upper_bound(calls->begin(), calls->end(), entry.order,
                                   [](int order, const Entry& other) { return order < other.order; });
        calls->insert(at, std::move(entry));
        m_calls = std::move(calls);
    }

    std::shared_ptr<const List> m_calls = std::make_shared<List>();
};
