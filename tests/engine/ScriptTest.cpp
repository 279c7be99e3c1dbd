/*
 * Plays scripts from a file and from a named pipe, and counts in s_notes how often the word "note"
 * was run. SetUp opens a whole app for each test and TearDown closes it again. In the pipe test a
 * second thread writes the lines while the main one plays them.
 */
#include "engine/app/Script.h"

#include <sys/stat.h>

#include <atomic>
#include <fstream>
#include <thread>

#include "tests/TempFolder.h"
#include "tests/engine/Screen.h"

// Atomic, since the pipe test's thread reads it while the script counts it up.
static std::atomic<int> s_notes = 0;

namespace {
// Each has a game of its own, since one that was quit plays no more.
class ScriptTest : public ScreenTest {
protected:
    // Empty, so that the base's do not open one app for the whole suite; SetUp and TearDown call
    // them instead.
    static void SetUpTestSuite() {}
    static void TearDownTestSuite() {}
    void SetUp() override {
        ScreenTest::SetUpTestSuite();
        ScreenTest::SetUp();
        s_notes = 0;
        Script::AddWord("note", [](const auto&) { return ++s_notes > 0; });
        Script::AddWord("quit", [](const auto&) {
            App::Quit();
            return true;
        });
    }
    void TearDown() override {
        ScreenTest::TearDown();
        ScreenTest::TearDownTestSuite();
    }
    TempFolder folder;
    const std::string file = folder.path + "/script";
};
}

TEST_F(ScriptTest, AFileEndsWithTheFirstLineThatFails) {
    std::ofstream(file) << "note\nnonsense\nnote\n";
    EXPECT_FALSE(Script::Play(file));
    EXPECT_EQ(s_notes, 1);
    EXPECT_FALSE(Script::Play(folder.path)) << "a folder";
    EXPECT_FALSE(Script::Play(file + "s")) << "no such file";
}

TEST_F(ScriptTest, APipeIsPlayedAsItsLinesComeAndGoesOnAfterOneThatFails) {
    ASSERT_EQ(mkfifo(file.c_str(), 0600), 0);
    std::thread hand([&] {
        for (int line = 1; line <= 3; ++line) {
            // The first one waits until the play has begun.
            std::fstream(file, line == 1 ? std::ios::out : std::ios::in | std::ios::out) << "nonsense\nnote\n";
            for (int i = 0; i < 5000 && s_notes < line; ++i)
                std::this_thread::sleep_for(std::chrono::milliseconds(1));
            EXPECT_EQ(s_notes, line) << "played before the next comes";
        }
        // Opened for reading too, so that it does not wait for a reader that may have gone.
        std::fstream(file, std::ios::in | std::ios::out) << "quit\nnote\n";
    });
    Script::Play(file);
    hand.join();
    EXPECT_EQ(s_notes, 3) << "nothing after the end";
}
