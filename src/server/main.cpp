// The API server on its own. Keys and secrets come from the environment.

#include <malloc.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/core/Utf8.h"
#include "engine/data/Files.h"
#include "server/ApiServer.h"
#include "server/Support.h"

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
    "fablemere-server [--database FILE] questions             players' questions without a reply\n"
    "fablemere-server [--database FILE] reply QUESTION TEXT\n"
    "fablemere-server [--database FILE] offer PLAYER BACK     their progress of so many uploads ago\n"
    "FABLEMERE_APPKEY, FABLEMERE_APP_SECRET and FABLEMERE_PLATFORM_SECRET must be set for the server;\n"
    "FABLEMERE_PRICE_KEY and FABLEMERE_PRICE_SECRET may be, and FABLEMERE_TEST_ACCOUNT (a number) and FABLEMERE_TEST_KEY,\n"
    "with which testers sign in.\n";

static std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// The index of the first word that is no option; 0 when something isn't understood.
static int ReadOptions(int count, char** arguments, ServerSettings& settings) {
    int i = 1;
    for (; i < count && !std::strncmp(arguments[i], "--", 2); ++i) {
        std::string option = arguments[i];
        if (option == "--all-events") {
            settings.allEvents = true;
        } else if (option == "--test-users") {
            settings.testUsers = true;
        } else if (i + 1 == count) {
            return 0;
        } else if (option == "--port") {
            settings.port = std::atoi(arguments[++i]);
        } else if (option == "--address") {
            settings.address = arguments[++i];
            if (!settings.address.ends_with('/'))
                settings.address += '/';
        } else if (option == "--database") {
            settings.database = arguments[++i];
        } else if (option == "--content") {
            settings.content = arguments[++i];
        } else if (option == "--offer-update") {
            settings.version = arguments[++i];
            settings.offerUpdate = true;
        } else {
            return 0;
        }
    }
    return i;
}

// Without these it would run, and refuse everybody or tell them nothing.
static std::string Missing(const ServerSettings& settings) {
    std::vector<std::string> missing;
    for (const char* key : {"FABLEMERE_APPKEY", "FABLEMERE_APP_SECRET", "FABLEMERE_PLATFORM_SECRET"})
        if (Setting(key).empty())
            missing.push_back(key);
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
    std::signal(SIGHUP, SIG_IGN);  // it means a new log file, or that somebody has left
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    sigprocmask(SIG_BLOCK, &ends, nullptr);
    SetLogInfo(true);
    // What a progress has taken is used for the next one. Only what was larger goes back to the machine at once.
    mallopt(M_MMAP_THRESHOLD, 4 << 20);
    mallopt(M_TRIM_THRESHOLD, 8 << 20);
    ApiServer server;
    if (!server.Start(settings))
        return 1;
    std::printf("Listening at %s\n", server.Address().c_str());
    std::fflush(stdout);
    int signal;
    sigwait(&ends, &signal);
    server.Stop();
    LogInfo("ended by signal %d", signal);
    return 0;
}

// What players write goes to a terminal, and nothing in it may command that.
static std::string Harmless(std::string_view text) {
    auto commands = [](char32_t c) { return c < ' ' || (c >= 0x7F && c < 0xA0); };
    std::string harmless;
    while (!text.empty()) {
        const char32_t c = NextCharacter(text);
        AppendCharacter(harmless, commands(c) ? ' ' : c);
    }
    return harmless;
}

static int Help(Support support, int count, char** words) {
    std::string what = words[0];
    if (what == "questions" && count == 1) {
        for (const Support::Question& question : support.Unanswered()) {
            std::printf("%d  player %d  %s\n", question.id, question.user, Harmless(question.contact).c_str());
            for (const std::string& line : Split(question.text, '\n'))  // further in, so that none looks like another question
                std::printf("    %s\n", Harmless(line).c_str());
            for (const std::string& picture : question.pictures)
                std::printf("    pictures/%s\n", Harmless(picture).c_str());
            std::puts("");
        }
        return 0;
    }
    bool done = false;
    if (what == "reply" && count == 3)
        done = support.Reply(std::atoi(words[1]), words[2]);
    else if (what == "offer" && count == 3)
        done = support.OfferProgress(std::atoi(words[1]), std::atoi(words[2]));
    else
        std::fputs(kHelp, stderr);
    std::puts(done ? "Done." : "Nothing was done.");
    return !done;
}

int main(int count, char** arguments) {
    ServerSettings settings;
    settings.port = 8080;
    settings.content = "content/server";
    settings.database = "fablemere-server.db";
    int next = ReadOptions(count, arguments, settings);
    if (next == 0) {
        std::fputs(kHelp, stderr);
        return 2;
    }
    try {
        return next == count ? Serve(settings) : Help(Support(settings.database), count - next, arguments + next);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
