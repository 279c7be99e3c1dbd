/*
 * Checks two rules of registration. A name or number that is taken a second time ends the process
 * with a message that tells what collided, and a call added to a hook with an owner is heard only
 * as long as that owner lives.
 */
#include <gtest/gtest.h>

#include "engine/core/Component.h"
#include "game/core/Hooks.h"
#include "game/core/Saved.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

namespace {
struct Crumbs {
    int count = 0;
    RECORD(Crumbs, count);
};
using Box = Saved<Rec<Crumbs>>;
}

TEST(RegistrationTest, TwoUnderOneNameEndTheGameAtItsStart) {
    std::pair<const char*, std::function<void()>> cases[] = {
        {"key \"crumbs\" is taken twice: by .*RegistrationTest.cpp:.* and by .*RegistrationTest.cpp:",
         [] { Box one{"crumbs", WhenMissing::Skip, {}}, other{"crumbs", WhenMissing::Skip, {}}; }},
        {"document is taken twice: by 900 crumbs and by 900 cakes",
         [] { Box one{"a", WhenMissing::Skip, {900, "crumbs"}}, other{"b", WhenMissing::Skip, {900, "cakes"}}; }},
        {"document is taken twice: by 900 crumbs and by 901 crumbs",
         [] { Box one{"a", WhenMissing::Skip, {900, "crumbs"}}, other{"b", WhenMissing::Skip, {901, "crumbs"}}; }},
        {"opener \"crumbs\" is taken twice",
         [] {
             DialogManager::Add("crumbs", {.layout = "a"});
             DialogManager::Add("crumbs", {.layout = "b"});
         }},
        {"number 900 is taken twice",
         [] {
             PopupQueue::AddOpener(900, {});
             PopupQueue::AddOpener(900, {});
         }},
        {"currency 900 is taken twice",
         [] {
             Rewards::AddCurrency(900, {});
             Rewards::AddCurrency(900, {});
         }},
        {"component Image is taken twice", [] { Type::Name(typeid(Crumbs), "Image", "other.cpp"); }},
    };
    // EXPECT_DEATH runs each case in a child process, so the registrations leave nothing behind in
    // this one. The message is a regular expression that is searched in what the child writes to
    // stderr.
    for (const auto& [message, twice] : cases)
        EXPECT_DEATH(twice(), message);
}

TEST(RegistrationTest, AHooksCallEndsWithItsOwner) {
    Hook<int(int)> hook;
    std::string heard;
    auto say = [&](const char* word, int answer) {
        return [=, &heard](int number) { return heard += word, number * answer; };
    };
    auto owner = std::make_unique<Living>();
    hook.Add(2, owner.get(), say("second ", 10));
    hook.Add(1, say("first ", 1));
    // Runs after "second" has been heard, then ends its owner and adds a call in the middle of the
    // run.
    hook.Add(3, [&](int number) {
        owner = nullptr;
        hook.Add(say("new ", 100));
        return number;
    });
    // Ordered by their numbers: 2 * 1 + 2 * 10 + 2 = 24. The call added during this run is not
    // heard yet. In the next run it comes first and the owner's is gone: 2 * 100 + 2 * 1 + 2 =
    // 204.
    EXPECT_EQ(hook(2), 24);
    EXPECT_EQ(heard, "first second ");
    heard.clear();
    EXPECT_EQ(hook(2), 204);
    EXPECT_EQ(heard, "new first ");
}
