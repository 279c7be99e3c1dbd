// The server is killed while many players save, claim mails and redeem codes. Whatever it had answered is still true
// when it runs again.

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <thread>

#include "ServerTest.h"
#include "engine/data/Files.h"

namespace {
class KillTest : public ServerTest {
protected:
    static constexpr int kPlayers = 16, kGifts = 400;

    void SetUp() override {
        settings.database = folder + "/server.db";
        std::string mails, codes;
        for (int i = 0; i < kGifts; ++i) {
            std::string comma = i ? "," : "", number = std::to_string(i);
            mails += comma + R"({"receive_code":"mail)" + number + R"(","gold":1})";
            codes += comma + R"({"words":"CODE)" + number + R"(","gold":1})";
        }
        ASSERT_TRUE(WriteFile(folder + "/mails.json", "[" + mails + "]"));
        ASSERT_TRUE(WriteFile(folder + "/codes.json", "[" + codes + "]"));
    }
    void TearDown() override { Kill(); }

    void Run() {
        int out[2];
        ASSERT_EQ(pipe(out), 0);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, out[1], 1);
        posix_spawn_file_actions_addclose(&actions, out[0]);
        std::vector<std::string> words{SERVER, "--port", "0", "--database", settings.database, "--content", folder};
        std::vector<std::string> keys{"FABLEMERE_APPKEY=key", "FABLEMERE_APP_SECRET=secret",
                                      "FABLEMERE_PLATFORM_SECRET=platform"};
        ASSERT_EQ(posix_spawn(&process, SERVER, &actions, nullptr, Pointers(words).data(), Pointers(keys).data()), 0);
        posix_spawn_file_actions_destroy(&actions);
        close(out[1]);
        char line[200] = "";
        EXPECT_GT(read(out[0], line, sizeof line - 1), 0);
        close(out[0]);
        std::string told = line;
        port = std::atoi(told.substr(told.rfind(':') + 1).c_str());
        ASSERT_GT(port, 0) << told;
    }
    void Kill() {
        if (process)
            kill(process, SIGKILL);
        waitpid(process, nullptr, 0);
        process = 0;
    }
    int Port() override { return port; }

    static std::vector<char*> Pointers(std::vector<std::string>& words) {
        std::vector<char*> pointers;
        for (std::string& word : words)
            pointers.push_back(word.data());
        pointers.push_back(nullptr);
        return pointers;
    }

    // What a player has been told, and does until nobody answers any more.
    struct Story {
        int saved = 0;             // the last level that arrived
        int mails = 0, codes = 0;  // the first so many are received
        int answers = 0;
    };
    void Play(const Player& player, Story& story) {
        auto good = [&](const std::string& answer) {
            ++story.answers;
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
    static std::string Mail(int i) { return R"("receive_code":"mail)" + std::to_string(i) + "\""; }
    static std::string Code(int i) { return R"("words":"CODE)" + std::to_string(i) + "\""; }

    pid_t process = 0;
    int port = 0;
};
}

TEST_F(KillTest, WhateverItAnsweredIsStillTrue) {
    Run();
    std::vector<Player> players;
    for (int i = 0; i < kPlayers; ++i)
        players.push_back(SignIn("player" + std::to_string(i)));
    std::vector<Story> stories(kPlayers);
    for (int round = 0; round < 3; ++round) {
        std::vector<std::thread> threads;
        for (int i = 0; i < kPlayers; ++i)
            threads.emplace_back([&, i] { Play(players[i], stories[i]); });
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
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
    int answers = 0;
    for (const Story& story : stories)
        answers += story.answers;
    RecordProperty("answers", answers);
    EXPECT_GT(answers, 100);
}
