// The server is killed while many players save, claim mails and redeem codes. Whatever it had answered is still true
// when it runs again.

#include <atomic>
#include <chrono>
#include <thread>

#include "ProcessTest.h"
#include "engine/data/Files.h"

namespace {
class KillTest : public ProcessTest {
protected:
    static constexpr int kPlayers = 16, kGifts = 400;

    void SetUp() override {
        ProcessTest::SetUp();
        settings.content = folder;
        std::string mails, codes;
        for (int i = 0; i < kGifts; ++i) {
            std::string comma = i ? "," : "", number = std::to_string(i);
            mails += comma + R"({"receive_code":"mail)" + number + R"(","gold":1})";
            codes += comma + R"({"words":"CODE)" + number + R"(","gold":1})";
        }
        ASSERT_TRUE(WriteFile(folder + "/mails.json", "[" + mails + "]"));
        ASSERT_TRUE(WriteFile(folder + "/codes.json", "[" + codes + "]"));
        for (const char* needed : {"/events.json", "/prices.json"})
            ASSERT_TRUE(WriteFile(folder + needed, "[]"));
    }
    // What a player has been told, and does until nobody answers any more.
    struct Story {
        int saved = 0;             // the last level that arrived
        int mails = 0, codes = 0;  // the first so many are received
    };
    void Play(const Player& player, Story& story) {
        auto good = [&](const std::string& answer) {
            ++answers;
            return Field(answer, "error") == "0";
        };
        while (good(player.Save("Anna", story.saved + 1))) {
            ++story.saved;
            if (!good(player.Ask("v1/user/receivedAward", Mail(story.mails))))
                return;
            ++story.mails;
            if (!good(player.Ask("v1/user/receivedWords", Code(story.codes))))
                return;
            ++story.codes;
        }
    }
    // A busy machine needs long for them.
    void AwaitAnswers(int count) const {
        constexpr int kLongest = 60000;
        for (int i = 0; i < kLongest && answers < count; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        EXPECT_GE(answers, count);
    }
    static std::string Mail(int i) { return R"("receive_code":"mail)" + std::to_string(i) + "\""; }
    static std::string Code(int i) { return R"("words":"CODE)" + std::to_string(i) + "\""; }

    std::atomic<int> answers = 0;
};
}

TEST_F(KillTest, WhateverItAnsweredIsStillTrue) {
    constexpr int kAnswers = 300;  // in each round
    Run();
    std::vector<Player> players;
    for (int i = 0; i < kPlayers; ++i)
        players.push_back(SignIn("player" + std::to_string(i)));
    std::vector<Story> stories(kPlayers);
    for (int round = 0; round < 3; ++round) {
        std::vector<std::thread> threads;
        for (int i = 0; i < kPlayers; ++i)
            threads.emplace_back([&, i] { Play(players[i], stories[i]); });
        AwaitAnswers((round + 1) * kAnswers);
        Kill();
        for (std::thread& thread : threads)
            thread.join();
        Run();
        for (int i = 0; i < kPlayers; ++i) {
            Story& story = stories[i];
            int level = std::atoi(Field(players[i].Ask("v1/UserGameProgress/index"), "playerLevel").c_str());
            EXPECT_TRUE(level == story.saved || level == story.saved + 1) << level << " after " << story.saved;
            story.saved = level;
            if (story.mails > 0) {
                EXPECT_EQ(Field(players[i].Ask("v1/user/receivedAward", Mail(story.mails - 1)), "msg"), "no such mail");
            }
            if (story.codes > 0) {
                EXPECT_EQ(Field(players[i].Ask("v1/user/receivedWords", Code(story.codes - 1)), "msg"), "90062");
            }
            // What was on its way when it was killed has happened or not; the player asks again.
            players[i].Ask("v1/user/receivedAward", Mail(story.mails++));
            players[i].Ask("v1/user/receivedWords", Code(story.codes++));
        }
    }
}
