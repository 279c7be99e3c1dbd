// The API server on its own. Keys and secrets come from the environment.

#include <malloc.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <exception>

#include "engine/core/Log.h"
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

static int Serve(ServerSettings& settings) {
    settings.appkey = Setting("FABLEMERE_APPKEY");
    settings.appSecret = Setting("FABLEMERE_APP_SECRET");
    settings.platformSecret = Setting("FABLEMERE_PLATFORM_SECRET");
    settings.priceKey = Setting("FABLEMERE_PRICE_KEY");
    settings.priceSecret = Setting("FABLEMERE_PRICE_SECRET");
    settings.testAccount = std::atoi(Setting("FABLEMERE_TEST_ACCOUNT").c_str());
    settings.testKey = Setting("FABLEMERE_TEST_KEY");
    if (settings.appSecret.empty() || settings.platformSecret.empty()) {
        std::fputs(kHelp, stderr);
        return 2;
    }
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    sigprocmask(SIG_BLOCK, &ends, nullptr);
    SetLogInfo(true);
    mallopt(M_MMAP_THRESHOLD, 256 << 10);  // what large requests have taken goes back to the machine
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

static int Help(Support support, int count, char** words) {
    std::string what = words[0];
    if (what == "questions" && count == 1) {
        for (const Support::Question& question : support.Unanswered()) {
            std::printf("%d  player %d  %s\n%s\n", question.id, question.user, question.contact.c_str(),
                        question.text.c_str());
            for (const std::string& picture : question.pictures)
                std::printf("pictures/%s\n", picture.c_str());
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
