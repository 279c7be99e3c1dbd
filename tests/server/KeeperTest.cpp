// What somebody meets who keeps a server running.

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

#include "ProcessTest.h"
#include "engine/core/Log.h"
#include "server/Journal.h"
#include "server/WebRequest.h"

namespace {
class KeeperTest : public ProcessTest {
protected:
    // What a command prints, errors too.
    static std::string Told(const std::string& command) {
        std::string told;
        FILE* output = popen((command + " 2>&1").c_str(), "r");
        char piece[1000];
        while (size_t count = fread(piece, 1, sizeof piece, output))
            told.append(piece, count);
        pclose(output);
        return told;
    }
    void Stop() {
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
        process = 0;
    }
};
}

TEST_F(KeeperTest, AStoppedServerLeavesOneWholeFile) {
    Run();
    Player anna = SignIn("anna");
    for (int level = 1; level <= 8; ++level)
        anna.Save("Anna", level);
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), "8");
    Stop();
    const std::string copy = folder + "/copy.db";
    std::filesystem::copy_file(settings.database, copy);
    settings.database = copy;
    Run();
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), "8");
}

TEST_F(KeeperTest, ItSaysWhatIsMissingAndDoesNotStart) {
    const std::string keys = "FABLEMERE_APPKEY=a FABLEMERE_APP_SECRET=b FABLEMERE_PLATFORM_SECRET=c ";
    const std::string program = "timeout 9 " SERVER " --port 0 --database " + settings.database;
    for (const auto& [command, missing] : {std::pair("env -u FABLEMERE_APPKEY FABLEMERE_APP_SECRET=b FABLEMERE_PLATFORM_SECRET=c " + program, "without FABLEMERE_APPKEY."),
                                           {keys + program + " --content " + folder, "/events.json, "}}) {
        const std::string told = Told(command);
        EXPECT_NE(told.find(missing), told.npos) << told;
        EXPECT_EQ(told.find("Listening"), told.npos);
    }
}

TEST_F(KeeperTest, ItSaysThatTheDiskIsFull) {
    const std::string disk = "unshare --map-root-user --mount sh -c 'mount -t tmpfs -o size=64k none " + folder + " && ";
    if (const std::string told = Told(disk + "true'"); !told.empty())
        GTEST_SKIP() << "no disk can be made here: " << told;
    const std::string told = Told(disk + "cat /dev/zero >" + folder + "/other; FABLEMERE_APPKEY=a FABLEMERE_APP_SECRET=b"
                                  " FABLEMERE_PLATFORM_SECRET=c timeout 9 " SERVER " --port 0 --database " + settings.database + "'");
    EXPECT_NE(told.find("server.db: the disk is full"), told.npos) << told;
}

TEST_F(KeeperTest, ADeletedFileConfirmsNothingAndLosesNothing) {
    Run();
    const Player anna = SignIn("anna");
    int level = 5;
    for (const std::vector<std::string>& deleted : {std::vector<std::string>{""}, {"-wal"}, {"-shm"}, {"", "-wal", "-shm"}}) {
        EXPECT_EQ(Field(anna.Save("Anna", ++level), "error"), "0");
        for (const std::string& part : deleted)
            std::filesystem::remove(settings.database + part);
        EXPECT_EQ(anna.Save("Anna", 1), "500");
        kill(process, SIGSTOP);
        waitpid(process, nullptr, WUNTRACED);
        const std::string saved = folder + "/saved" + std::to_string(level) + ".db";
        for (const char* part : {"", "-wal"})
            for (const auto& open : std::filesystem::directory_iterator("/proc/" + std::to_string(process) + "/fd")) {
                const std::string name = std::filesystem::read_symlink(open), whole = settings.database + part;
                if (name == whole || name == whole + " (deleted)")
                    std::filesystem::copy_file(open, saved + part, std::filesystem::copy_options::skip_existing);
            }
        Kill();
        settings.database = saved;
        Run();
        EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), std::to_string(level));
    }
}

TEST_F(KeeperTest, AskingForQuestionsMakesNoDatabase) {
    const std::string told = Told(SERVER " --database " + settings.database + " questions");
    EXPECT_NE(told.find("server.db is missing"), told.npos) << told;
    EXPECT_FALSE(std::filesystem::exists(settings.database));
}

TEST(JournalTest, AMinuteIsToldWhenItIsOver) {
    SetLogInfo(true);
    Journal journal(0.01);
    testing::internal::CaptureStderr();
    journal.Note("v1/token/visitor", 0, "no room", 0);
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    const std::string told = testing::internal::GetCapturedStderr();
    SetLogInfo(false);
    EXPECT_NE(told.find("refused 1 times: v1/token/visitor: no room"), told.npos) << told;
}

TEST_F(KeeperTest, ALogThatTurnsDoesNotEndIt) {
    Run();
    kill(process, SIGHUP);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    EXPECT_EQ(Field(Post("v1/index/getCurrentTime", ""), "error"), "0");
}

TEST_F(KeeperTest, AQuestionCommandsNoTerminal) {
    Run();
    EXPECT_EQ(Field(SignIn("anna").Ask("v1/index/question", R"("contact":"a\n2  player 7  b","question":"\u001b[2JHelp\u009b2J\n3  player 7  c\nWhere?")"), "error"), "0");
    const std::string told = Told(SERVER " --database " + settings.database + " questions");
    EXPECT_NE(told.find("  a 2  player 7  b\n     [2JHelp 2J\n    3  player 7  c\n    Where?\n"), told.npos) << told;
}

TEST(WebRequestTest, OneClientHasOneAddress) {
    auto address = [](const char* asked) { return WebRequest{.headers = {{"x-forwarded-for", asked}}}.Address(); };
    EXPECT_EQ(address("10.0.0.9, 10.0.0.1"), "10.0.0.1");
    EXPECT_EQ(address("2001:db8:1:2:3:4:5:6"), address("2001:db8:1:2::7"));
    EXPECT_NE(address("2001:db8:1:2::7"), address("2001:db8:1:3::7"));
    EXPECT_NE(address("::ffff:10.0.0.1"), address("::ffff:10.0.0.2"));
}
