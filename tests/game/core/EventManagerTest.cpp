/*
 * Checks how a dispatch behaves when its listeners are added, removed or destroyed while it runs.
 * Each listener appends its letter to the shared s_heard, so the resulting text is the order of
 * the calls.
 */
#include <gtest/gtest.h>

#include "game/core/EventManager.h"

static std::string s_heard;

namespace {
class Listener : public Living {
public:
    explicit Listener(char name) : m_name(name) {}
    void Hear(const EventData& event) {
        s_heard += m_name;
        // The callback is taken out before it runs, so it runs once and a dispatch from inside it
        // doesn't recurse without end.
        if (then)
            std::exchange(then, nullptr)();
        if (event.data.Is<int>())
            s_heard += std::to_string(event.data.To<int>());
    }
    std::function<void()> then;

private:
    char m_name;
};
}

static std::string Dispatch(const Value& data = {}) {
    s_heard.clear();
    EventManager::dispatchEvent(EventType::PLAYSTORY, data);
    return s_heard;
}

TEST(EventManagerTest, CallsInOrderOverTheListItBeganWith) {
    constexpr auto kType = EventType::PLAYSTORY;
    Listener a('a'), c('c'), d('d');
    auto b = std::make_unique<Listener>('b');
    EXPECT_EQ(Dispatch(), "");
    for (Listener* listener : {&a, b.get(), &c})
        EventManager::addEventListener(kType, {listener, &Listener::Hear});
    EXPECT_EQ(Dispatch(5), "a5b5c5");

    a.then = [&] {
        EventManager::removeEventListener(kType, {&c, &Listener::Hear});
        EventManager::addEventListener(kType, {&d, &Listener::Hear});
        b = nullptr;
    };
    EXPECT_EQ(Dispatch(), "ac") << "the gone one is silent, the removed one hears this dispatch still";
    EXPECT_EQ(Dispatch(), "ad");

    a.then = [&] { EventManager::dispatchEvent(kType); };
    EXPECT_EQ(Dispatch(), "aadd") << "an inner dispatch runs to its end first";

    // A second a at the end gives ada; taking away the first one instead would leave da.
    EventManager::addEventListener(kType, {&a, &Listener::Hear});
    EXPECT_EQ(Dispatch(), "ada");
    EventManager::removeEventListener(kType, {&a, &Listener::Hear});
    EXPECT_EQ(Dispatch(), "ad") << "one removal takes away the last occurrence";
    // The registry outlives the test, so the list is emptied here; the second removal of d finds
    // nothing.
    for (Listener* listener : {&a, &d, &d})
        EventManager::removeEventListener(kType, {listener, &Listener::Hear});
    EXPECT_EQ(Dispatch(), "");
}
