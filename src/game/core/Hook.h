#pragma once

#include <functional>
#include <initializer_list>
#include <memory>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

// When a call is heard for which it matters; beside it stands why. All others say nothing: they come in between, and nothing may
// hang on which of them is first. Events that do something to the same thing give their number instead.
struct Heard {
    static constexpr int First = -10000, Late = 10000, Last = 20000;
};

// What hooks of all signatures have in common. They stand in headers that half the game reads, so they need no code to
// begin or to end: their calls stay until the process ends.
class HookCalls {
protected:
    struct Entry {
        int order;
        bool owned;
        Ref<Living> owner;
        std::shared_ptr<const void> call;
        bool Lives() const { return !owned || owner; }
    };
    // Never changed while it runs: a running hook goes on over the list that it began with.
    using List = std::shared_ptr<const std::vector<Entry>>;

    bool Insert(Entry entry);
    template <class Run>
    void ForEach(Run&& run) const {
        if (!m_calls)
            return;
        List calls = *m_calls;
        for (const Entry& entry : *calls)
            if (entry.Lives())
                Guard("hook", [&] { run(entry.call.get()); });
    }

private:
    List* m_calls = nullptr;
};

// A place where later parts of the game take part in an operation of an earlier one. One that throws doesn't stop the next.
// Answers add up (a truth holds as soon as one says so), and nobody answering gives 0, false or "". Those that come or go while
// it runs count from the next time on.
template <class Signature>
class Hook;
template <class R, class... A>
class Hook<R(A...)> : public HookCalls {
public:
    using Call = std::function<R(A...)>;

    // For as long as the game runs. True, so that a source can join in one line:
    //     static const bool s_counts = Hooks::eachSecond.Add(CountDown);
    bool Add(Call call) { return Add(0, std::move(call)); }
    bool Add(int order, Call call) { return Insert({order, false, nullptr, std::make_shared<Call>(std::move(call))}); }
    // Ends with its owner.
    bool Add(Living* owner, Call call) { return Add(0, owner, std::move(call)); }
    bool Add(int order, Living* owner, Call call) {
        return Insert({order, true, owner, std::make_shared<Call>(std::move(call))});
    }

    R operator()(A... arguments) const {
        if constexpr (std::is_void_v<R>) {
            ForEach([&](const void* call) { (*static_cast<const Call*>(call))(arguments...); });
        } else {
            R sum{};
            ForEach([&](const void* call) { sum = R(sum + (*static_cast<const Call*>(call))(arguments...)); });
            return sum;
        }
    }
};

// One or several of a kind: Came::Made, or {Came::Made, Came::Built}
template <class Kind>
class Some {
public:
    constexpr Some(Kind one) : Some({one}) {}
    constexpr Some(std::initializer_list<Kind> these) {
        for (Kind one : these)
            m_bits |= 1u << unsigned(one);
    }
    constexpr bool Has(Kind one) const { return (m_bits >> unsigned(one)) & 1u; }

private:
    unsigned m_bits = 0;
};

// A hook for what happens in several ways, or on several maps. Whoever joins says which are meant, and hears of no other.
template <class Kind, class Signature>
class HookOf;
template <class Kind, class R, class... A>
class HookOf<Kind, R(A...)> : Hook<R(Kind, A...)> {
    using Base = Hook<R(Kind, A...)>;

public:
    using Call = std::function<R(A...)>;

    bool Add(Some<Kind> which, Call call) { return Add(0, which, std::move(call)); }
    bool Add(Living* owner, Some<Kind> which, Call call) { return Add(0, owner, which, std::move(call)); }
    bool Add(int order, Some<Kind> which, Call call) { return Base::Add(order, Only(which, std::move(call))); }
    bool Add(int order, Living* owner, Some<Kind> which, Call call) {
        return Base::Add(order, owner, Only(which, std::move(call)));
    }
    using Base::operator();

private:
    static typename Base::Call Only(Some<Kind> which, Call call) {
        return [which, call = std::move(call)](Kind kind, A... arguments) -> R {
            if (which.Has(kind))
                return call(arguments...);
            return R();
        };
    }
};
