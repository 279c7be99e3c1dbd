// What somebody meets who keeps a server running.

#include <fcntl.h>
#include <sys/ptrace.h>
#include <sys/syscall.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <set>
#include <thread>

#include "ProcessTest.h"
#include "engine/core/Log.h"
#include "engine/data/Files.h"
#include "server/Database.h"
#include "server/RequestLog.h"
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
    std::string CommandLine(const std::string& command) { return SERVER " --database " + settings.database + " " + command; }
    std::string Command(const std::string& command) {
        const std::string told = Told(CommandLine(command));
        return told.substr(0, told.find('\n'));
    }
    void Stop() {
        kill(process, SIGTERM);
        waitpid(process, nullptr, 0);
        process = 0;
    }
    // Kills a program before one of its calls that name or remove a file.
    static void KillBefore(int call, std::vector<std::string> words) {
        static const std::set<uint64_t> kCalls{
#ifdef SYS_unlink
            SYS_link, SYS_unlink, SYS_rename,
#endif
            SYS_linkat, SYS_unlinkat, SYS_renameat2};
        const std::vector<char*> pointers = Pointers(words);
        const pid_t program = fork();
        if (program == 0) {
            ptrace(PTRACE_TRACEME, 0, nullptr, nullptr);
            execv(pointers[0], pointers.data());
            _exit(1);
        }
        int status = 0;
        waitpid(program, &status, 0);
        ptrace(PTRACE_SETOPTIONS, program, nullptr, PTRACE_O_TRACESYSGOOD);
        while (WIFSTOPPED(status)) {
            __ptrace_syscall_info now{};
            ptrace(PTRACE_GET_SYSCALL_INFO, program, sizeof now, &now);
            if (now.op == PTRACE_SYSCALL_INFO_ENTRY && kCalls.contains(now.entry.nr) && call-- == 0)
                kill(program, SIGKILL);
            ptrace(PTRACE_SYSCALL, program, nullptr, nullptr);
            waitpid(program, &status, 0);
        }
        EXPECT_TRUE(WIFSIGNALED(status)) << "it wasn't killed";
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
    Run();
    const std::string backups = folder + "/backups";
    std::filesystem::create_directory(backups);
    const std::string refused = Told("unshare --map-root-user --mount sh -c 'mount -t tmpfs -o size=64k none " + backups + " && "
                                     + CommandLine("backup " + backups) + "'");
    EXPECT_NE(refused.find("no room in " + backups), told.npos) << refused;
}

TEST_F(KeeperTest, WhateverIsDoneToItsFilesABackupHasAllThatWasConfirmed) {
    const std::string data = folder + "/data", backups = folder + "/backups";
    std::filesystem::create_directories(data);
    std::filesystem::create_directories(backups);
    settings.database = data + "/server.db";
    Run();
    const Player anna = SignIn("anna");
    int level = 5;
    for (const char* loss : {"true", "rm server.db", "rm server.db-wal", "rm server.db-shm", "rm server.db*", "mv server.db x.db",
                             "cp ../backups/*-00001-* x.db; mv x.db server.db", "cd ..; rm -r data", "cd ..; mv data elsewhere"}) {
        SCOPED_TRACE(loss);
        const bool isLost = loss != std::string("true");
        EXPECT_EQ(Field(anna.Save("Anna", ++level), "error"), "0");
        EXPECT_EQ(Told("cd " + data + "; " + loss), "");
        anna.Ask("v1/UserGameProgress/index");  // those who read open what lies there now
        if (isLost) {
            EXPECT_EQ(anna.Save("Anna", 1), "500");
        }
        const std::string backup = Command("backup " + backups);
        EXPECT_EQ(anna.Save("Anna", level) == "500", isLost) << "it doesn't go on";
        EXPECT_NE(Command("restore " + backup).find("a server has it open"), std::string::npos);
        Stop();
        if (!std::filesystem::exists(data)) {
            EXPECT_NE(Command("restore " + backup).find("is missing. The server makes it"), std::string::npos);
            std::filesystem::create_directory(data);
        }
        EXPECT_EQ(Command("restore " + backup), "Done.");
        Run();
        EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), std::to_string(level));
    }
}

TEST_F(KeeperTest, WhicheverIsKilledWhileADeletedFileIsCopiedTheOtherGoesOn) {
    Run();
    const Player anna = SignIn("anna");
    EXPECT_EQ(Field(anna.Save("Anna", 7), "error"), "0");
    Told("rm " + settings.database + "*");
    const std::string number = std::to_string(process), stands = "grep -q stopped /proc/" + number + "/status";
    auto copy = [&](const std::string& killed) {
        return Told("timeout 60 sh -c '" + CommandLine("backup " + folder) + " & until " + stands + "; do :; done; kill -9 " + killed
                    + "; wait'");
    };
    copy("$!");
    EXPECT_EQ(Told(stands + " || echo it goes on"), "it goes on\n");
    const std::string backup = copy(number);
    Kill();
    EXPECT_EQ(Command("restore " + backup), "Done.");
    Run();
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), "7");
}

TEST_F(KeeperTest, AFileThatWasMovedIsWholeWhenItIsBack) {
    Run();
    const Player anna = SignIn("anna");
    EXPECT_EQ(Field(anna.Save("Anna", 7), "error"), "0");
    std::filesystem::rename(settings.database, folder + "/moved.db");
    Stop();
    const std::string told = Told("FABLEMERE_APPKEY=a FABLEMERE_APP_SECRET=b FABLEMERE_PLATFORM_SECRET=c timeout 9 " + CommandLine("--port 0"));
    EXPECT_NE(told.find("server.db: it was deleted or moved"), told.npos) << told;
    std::filesystem::rename(folder + "/moved.db", settings.database);
    Run();
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), "7");
}

TEST_F(KeeperTest, AFileThatWasMovedIsWholeElsewhereAndGetsNoOthersJournal) {
    const std::string moved = folder + "/moved.db";
    Run();
    const Player anna = SignIn("anna");
    EXPECT_EQ(Field(anna.Save("Anna", 7), "error"), "0");
    std::filesystem::rename(settings.database, moved);
    Stop();
    EXPECT_EQ(Command("restore " + moved), "Done.");
    std::filesystem::remove(settings.database);
    Run();
    SignIn("ben").Save("Ben", 3);
    std::filesystem::rename(moved, settings.database);  // over the one that is open
    Stop();
    Run();
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), "7");
}

TEST_F(KeeperTest, ABackupDoesNotGuessBetweenTwoServers) {
    Run();
    const pid_t first = std::exchange(process, 0);
    Told("rm " + settings.database + "*");
    Run();
    const std::string told = Command("backup " + folder);
    EXPECT_NE(told.find("two servers have"), std::string::npos) << told;
    kill(first, SIGKILL);
    waitpid(first, nullptr, 0);
}

// A service sees its own folder under its name wherever that was moved.
TEST_F(KeeperTest, AServiceWhoseFolderWasMovedGetsItBack) {
    const std::string place = folder + "/private", data = place + "/data";
    std::filesystem::create_directories(data);
    settings.database = data + "/server.db";
    starter = {"unshare", "--map-root-user", "--mount", "sh", "-c",
               "top=$PWD; cd $0/data && mount -t tmpfs none $0 && mkdir $0/data && mount -c --bind . $0/data && cd \"$top\" && exec \"$@\"", place};
    if (const std::string told = Told("unshare --map-root-user --mount mount -t tmpfs none " + place); !told.empty())
        GTEST_SKIP() << "no service can be made here: " << told;
    Run();
    const Player anna = SignIn("anna");
    std::filesystem::rename(data, folder + "/moved");
    EXPECT_EQ(Field(anna.Save("Anna", 7), "error"), "0");
    const std::string told = Command("backup " + folder);
    EXPECT_NE(told.find("Move it back"), std::string::npos) << told;
    std::filesystem::rename(folder + "/moved", data);
    EXPECT_TRUE(Command("backup " + folder).ends_with(".db"));
}

TEST_F(KeeperTest, ABackupIsWholeOrSaysWhyThereIsNone) {
    const std::string backups = folder + "/backups";
    std::filesystem::create_directory(backups);
    EXPECT_NE(Command("backup " + backups).find("it is missing, and no server has it open"), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists(settings.database));
    Run();
    const Player anna = SignIn("anna");
    std::atomic<int> saved = 0;
    std::atomic<bool> ends = false;
    std::thread play([&] {
        while (!ends && Field(anna.Save("Anna", saved + 1), "error") == "0")
            ++saved;
        ends = true;
    });
    // What a killed one has left, and a clock that is behind
    for (const char* name : {"/fablemere.part", "/fablemere-00041-2031-01-01.db"})
        ASSERT_TRUE(WriteFile(backups + name, "?"));
    while (saved < 20 && !ends)
        std::this_thread::yield();
    const int before = saved;
    const std::string backup = Command("backup " + backups);
    EXPECT_TRUE(backup.starts_with(backups + "/fablemere-00042-")) << backup;
    EXPECT_FALSE(std::filesystem::exists(backups + "/fablemere.part"));
    EXPECT_EQ(std::filesystem::status(backup).permissions(), std::filesystem::perms(0600));
    const std::string busy = Told("flock " + backups + " " + CommandLine("backup " + backups));
    EXPECT_NE(busy.find("another backup is being written there"), std::string::npos) << busy;
    ends = true;
    play.join();
    Kill();

    // The server that was killed has left a journal. It isn't mixed into what takes the file's place.
    EXPECT_EQ(Command("restore " + backup), "Done.");
    auto level = [&] {
        Run();
        const int found = std::atoi(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel").c_str());
        Stop();
        return found;
    };
    const int restored = level();
    EXPECT_TRUE(restored >= before && restored < saved) << restored << " of " << saved;
    settings.database += ".before-1";
    EXPECT_EQ(level(), saved);
}

TEST_F(KeeperTest, NothingIsReplacedByWhatIsNoWholeDatabase) {
    Run();
    const Player anna = SignIn("anna");
    EXPECT_EQ(Field(anna.Save("Anna", 7), "error"), "0");
    Stop();
    const std::string bad = folder + "/bad.db";
    for (const auto& [spoil, told] : {std::pair("rm ", "unable to open"), {"echo hello >", "not a database"},
                                      {": >", "no database of this server"}, {"truncate -s 64K ", "malformed"}}) {
        std::filesystem::copy_file(settings.database, bad, std::filesystem::copy_options::overwrite_existing);
        EXPECT_EQ(Told(spoil + bad), "");
        const std::string answer = Command("restore " + bad);
        EXPECT_NE(answer.find(told), std::string::npos) << answer;
    }
    EXPECT_EQ(Told("ls " + folder + " | grep -v bad"), "server.db\n") << "something is left";
    Run();
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), "7");
}

// How many players are in a database, none when it can't be read. The files stay as they are.
static int Players(const std::string& file, const std::string& journal) {
    const TempFolder copy;
    const std::string name = copy.path + "/a.db";
    try {
        std::filesystem::copy_file(file, name);
        if (std::filesystem::exists(journal))
            std::filesystem::copy_file(journal, name + "-wal");
        Database database;
        database.OpenToRead(name);
        Query players(database, "SELECT count(*) FROM users");
        return players.Next() ? int(players.Number(0)) : 0;
    } catch (const std::exception&) {
        return 0;
    }
}

TEST_F(KeeperTest, WhereverARestoreIsKilledNothingIsLostAndItCanBeDoneAgain) {
    const std::string data = folder + "/data", kept = folder + "/kept", file = data + "/server.db", moved = data + "/moved.db";
    std::filesystem::create_directory(data);
    std::filesystem::create_symlink(file, settings.database);
    Run();
    SignIn("anna");
    Stop();
    const std::string backup = Command("backup " + folder);
    Run();
    SignIn("ben");  // in the journal
    Kill();
    std::filesystem::rename(data, kept);
    // The most that one file has with its journal. That of a moved one has another name.
    auto most = [&] {
        int found = 0;
        for (const auto& entry : std::filesystem::directory_iterator(data))
            if (const std::string name = entry.path(); name.ends_with("-wal"))
                found = std::max(found, Players(moved, name));
            else
                found = std::max(found, Players(name, name + "-wal"));
        return found;
    };
    const std::string stop = "cd - >/dev/null; " + CommandLine("questions"), move = "mv server.db moved.db; ",
                      damage = "cp server.db moved.db; head -c 9999 /dev/zero | dd conv=notrunc status=none of=server.db";
    for (const auto& [beginning, players] :
         {std::pair(std::string("true"), 2), {stop, 2}, {move, 2}, {move + "head -c 99999 moved.db >server.db", 2},
          {move + ": >server.db", 2}, {"rm server.db", 0}, {damage, 2}}) {
        constexpr int kFirst = 4;  // those before make room for the copy
        bool isHalfDone = true;
        for (int call = kFirst; isHalfDone; ++call) {
            SCOPED_TRACE(beginning + ", killed before call " + std::to_string(call));
            std::filesystem::remove_all(data);
            std::filesystem::copy(kept, data);
            EXPECT_EQ(Told("cd " + data + "; " + beginning), "");
            KillBefore(call, {SERVER, "--database", settings.database, "restore", backup});
            isHalfDone = std::filesystem::exists(file + ".new");
            Command("restore " + folder + "/misspelt.db");
            try {  // the service starts
                Database database;
                database.Open(settings.database);
                Query found(database, "SELECT count(*) FROM users");
                EXPECT_TRUE(found.Next() && found.Number(0) > 0) << "it began anew";
            } catch (const std::exception&) {
            }
            EXPECT_GE(most(), players) << "after a start";
            EXPECT_EQ(Command("restore " + backup), "Done.");
            EXPECT_GE(most(), players) << "after the next restore";
            EXPECT_EQ(Players(file, file + "-wal"), 1);
        }
    }
}

TEST_F(KeeperTest, AskingForQuestionsMakesNoDatabase) {
    const std::string told = Command("questions");
    EXPECT_NE(told.find("server.db is missing"), told.npos) << told;
    EXPECT_FALSE(std::filesystem::exists(settings.database));
}

TEST(RequestLogTest, AMinuteIsToldWhenItIsOver) {
    SetLogInfo(true);
    RequestLog log(0.01);
    testing::internal::CaptureStderr();
    log.Note("v1/token/visitor", 0, "no room", 0);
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
