// The API server on its own. Keys and secrets come from the environment.

#include <malloc.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <exception>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/core/Utf8.h"
#include "engine/data/Files.h"
#include "server/Api.h"
#include "server/ApiServer.h"
#include "server/Backup.h"
#include "server/Options.h"
#include "server/Support.h"

// Runs the server until SIGINT or SIGTERM comes, or carries out one command on the database file
// and ends. main reads the options and chooses by whether they hold a command: Serve without one,
// Help with one. Serve checks what is missing before it starts anything, fills the settings from
// the environment, blocks both signals and then sleeps until one arrives. The exit code is 0 for
// success, 1 when nothing was done or something failed, 2 when the options can't be used or needed
// settings are missing.
static const char kHelp[] =
    "fablemere-server [options]     runs until it is interrupted\n"
    "  --port NUMBER                8080 if not given\n"
    "  --address URL                under which players find it, when something stands in between\n"
    "                               that must end X-Forwarded-For with the address for which it asks\n"
    "  --database FILE              fablemere-server.db if not given\n"
    "  --content FOLDER             content/server if not given\n"
    "  --offer-update VERSION       the newest version of the game\n"
    "  --all-events                 timed events run whether they are ready or not\n"
    "  --test-users                 everybody is a test player\n"
    "fablemere-server [--database FILE] backup FOLDER         a whole copy, while people save\n"
    "fablemere-server [--database FILE] restore BACKUP        puts one into the database's place, while no server runs\n"
    "fablemere-server [--database FILE] questions             players' questions without a reply\n"
    "fablemere-server [--database FILE] reply QUESTION TEXT\n"
    "fablemere-server [--database FILE] offer PLAYER BACK     their progress of so many uploads ago\n"
    "FABLEMERE_APPKEY, FABLEMERE_APP_SECRET and FABLEMERE_PLATFORM_SECRET must be set for the server;\n"
    "FABLEMERE_KEEPER, who runs it and how they are reached, is told below the privacy policy.\n"
    "FABLEMERE_PRICE_KEY and FABLEMERE_PRICE_SECRET may be, and FABLEMERE_TEST_ACCOUNT (a number) and FABLEMERE_TEST_KEY,\n"
    "with which testers sign in.\n";

// An unset variable and an empty one both give an empty string, so Missing reports
// FABLEMERE_APPKEY= as well.
static std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// Without these it would run, and refuse everybody or tell them nothing.
static std::string Missing(const ServerSettings& settings) {
    std::vector<std::string> missing;
    for (const char* key : {"FABLEMERE_APPKEY", "FABLEMERE_APP_SECRET", "FABLEMERE_PLATFORM_SECRET"})
        if (Setting(key).empty())
            missing.push_back(key);
    // Read only to see whether they can be; the text is dropped. Without prices.json in
    // content/server, the list gains content/server/prices.json.
    for (const char* name : {"/events.json", "/prices.json"})
        if (std::string text; !ReadFile(settings.content + name, text))
            missing.push_back(settings.content + name);
    return Join(missing, ", ");
}

static int Serve(ServerSettings& settings) {
    if (const std::string missing = Missing(settings); !missing.empty()) {
        std::fprintf(stderr, "It can't begin without %s. --help tells more.\n", missing.c_str());
        return 2;
    }
    settings.appkey = Setting("FABLEMERE_APPKEY");
    settings.appSecret = Setting("FABLEMERE_APP_SECRET");
    settings.platformSecret = Setting("FABLEMERE_PLATFORM_SECRET");
    settings.priceKey = Setting("FABLEMERE_PRICE_KEY");
    settings.priceSecret = Setting("FABLEMERE_PRICE_SECRET");
    settings.testAccount = std::atoi(Setting("FABLEMERE_TEST_ACCOUNT").c_str());
    settings.testKey = Setting("FABLEMERE_TEST_KEY");
    settings.keeper = Setting("FABLEMERE_KEEPER");
    std::signal(SIGHUP, SIG_IGN);  // it means a new log file, or that somebody has left
    // A thread inherits the mask of the one that starts it, so both signals are blocked before the
    // server starts. In a thread without the block, either would end the process without Stop.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    sigprocmask(SIG_BLOCK, &ends, nullptr);
    SetLogInfo(true);
    DesignedLists::Check(settings.content);
    // What a progress has taken is used for the next one. Only what was larger goes back to the machine at once.
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    // Blocks of 4 MiB (4 << 20) and more are mapped singly and go back when freed; the heap keeps
    // up to 8 MiB free at its top.
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
    mallopt(M_ARENA_MAX, 8);  // each keeps what was used in it
    ApiServer server;
    if (!server.Start(settings))
        return 1;
    std::printf("Listening at %s\n", server.Address().c_str());
    // Into a file or pipe stdout is buffered, and the line would stay unseen while this thread
    // sleeps.
    std::fflush(stdout);
    int signal;
    // A signal that came during Start is still pending and taken at once. Stop runs on an ordinary
    // thread, not in a handler, so it may lock and allocate, and a second Ctrl+C stays blocked
    // meanwhile.
    sigwait(&ends, &signal);
    server.Stop();
    LogInfo("ended by signal %d", signal);
    return 0;
}

// What players write goes to a terminal, and nothing in it may command that.
static std::string Harmless(std::string_view text) {
    // 0x80 to 0x9F are control characters too, and take two bytes in UTF-8, so the text is decoded
    // first. "a\x1b[2Jb" turns into "a [2Jb", which a terminal merely prints.
    auto commands = [](char32_t c) { return c < ' ' || (c >= 0x7F && c < 0xA0); };
    std::string harmless;
    while (!text.empty()) {
        const char32_t c = NextCharacter(text);
        AppendCharacter(harmless, commands(c) ? ' ' : c);
    }
    return harmless;
}

static void Show(const std::vector<Support::Question>& questions) {
    for (const Support::Question& question : questions) {
        std::printf("%d  player %d  %s\n", question.id, question.user, Harmless(question.contact).c_str());
        // Split goes first, since Harmless would turn the line breaks into spaces.
        for (const std::string& line : Split(question.text, '\n'))  // further in, so that none looks like another question
            std::printf("    %s\n", Harmless(line).c_str());
        for (const std::string& picture : question.pictures)
            std::printf("    pictures/%s\n", Harmless(picture).c_str());
        std::puts("");
    }
}

// False when nothing was done.
static bool Help(const std::string& database, const std::vector<std::string>& command) {
    // main calls this only when there is a first word. The count decides too: reply 12 Thanks has
    // three words, reply 12 Thank you has four and gets the help text.
    const std::string& what = command[0];
    if (what == "backup" && command.size() == 2) {
        std::puts(Backup(database, command[1]).c_str());
    } else if (what == "restore" && command.size() == 2) {
        Restore(database, command[1]);
        std::puts("Done.");
    } else if (what == "questions" && command.size() == 1) {
        Show(Support(database).Unanswered());
    } else {
        bool done = false;
        if (what == "reply" && command.size() == 3)
            done = Support(database).Reply(std::atoi(command[1].c_str()), command[2]);
        else if (what == "offer" && command.size() == 3)
            done = Support(database).OfferProgress(std::atoi(command[1].c_str()), std::atoi(command[2].c_str()));
        else
            std::fputs(kHelp, stderr);
        std::puts(done ? "Done." : "Nothing was done.");
        return done;
    }
    // The first three commands get here whenever they return, even with no questions to show; they
    // fail only by an exception, which main turns into 1.
    return true;
}

int main(int count, char** arguments) {
    auto options = ReadOptions({arguments + 1, arguments + count});
    if (!options) {
        std::fputs(kHelp, stderr);
        return 2;
    }
    try {
        return options->command.empty() ? Serve(options->settings) : !Help(options->settings.database, options->command);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
