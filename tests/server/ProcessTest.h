/*
 * Runs the server as a child process and ends it with SIGKILL, so that a test can see what
 * outlasts a sudden death. SetUp starts nothing: a test calls Run itself, and Kill before it calls
 * Run again, as there is room for one process. The database path stays the same between runs, and
 * Port leads the inherited requests to the child.
 */
#pragma once

#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <vector>

#include "ServerTest.h"

// The server as a program of its own.
class ProcessTest : public ServerTest {
protected:
    void SetUp() override {
        settings.database = folder + "/server.db";
        settings.content = "content/server";
    }
    void TearDown() override { Kill(); }

    void Run() {
        int out[2];
        ASSERT_EQ(pipe(out), 0);
        posix_spawn_file_actions_t actions;
        posix_spawn_file_actions_init(&actions);
        posix_spawn_file_actions_adddup2(&actions, out[1], 1);
        posix_spawn_file_actions_addclose(&actions, out[0]);
        std::vector<std::string> words = starter;
        words.insert(words.end(), {SERVER, "--port", "0", "--database", settings.database, "--content", settings.content});
        // The child's whole environment. Key and secrets equal those with which ServerTest signs.
        std::vector<std::string> keys{"FABLEMERE_APPKEY=key", "FABLEMERE_APP_SECRET=secret",
                                      "FABLEMERE_PLATFORM_SECRET=platform"};
        ASSERT_EQ(posix_spawnp(&process, words[0].c_str(), &actions, nullptr, Pointers(words).data(), Pointers(keys).data()), 0);
        posix_spawn_file_actions_destroy(&actions);
        // With the writing end still open here, read would wait forever for a child that died
        // without a word.
        close(out[1]);
        char line[200] = "";
        EXPECT_GT(read(out[0], line, sizeof line - 1), 0);
        close(out[0]);
        std::string told = line;
        // The port is what follows the last colon of the child's first output.
        port = std::atoi(told.substr(told.rfind(':') + 1).c_str());
        ASSERT_GT(port, 0) << told;
    }
    void Kill() {
        // For process 0, kill would hit the test's own process group.
        if (process)
            kill(process, SIGKILL);
        // Returns when the child is gone, so the next Run doesn't overlap with it.
        waitpid(process, nullptr, 0);
        process = 0;
    }
    int Port() override { return port; }

    // The pointers lead into the words, which must stay unchanged while they are used; the null
    // ends the list for posix_spawnp.
    static std::vector<char*> Pointers(std::vector<std::string>& words) {
        std::vector<char*> pointers;
        for (std::string& word : words)
            pointers.push_back(word.data());
        pointers.push_back(nullptr);
        return pointers;
    }

    std::vector<std::string> starter;  // the words of a command that becomes the server
    pid_t process = 0;
    int port = 0;
};
