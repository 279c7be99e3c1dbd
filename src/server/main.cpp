// The API server on its own. Keys and secrets come from the environment.

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <unistd.h>

#include "server/ApiServer.h"

static std::string Setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

int main(int count, char** arguments) {
    ServerSettings settings;
    settings.port = 8080;
    settings.content = "content/server";
    settings.database = "fablemere-server.db";
    for (int i = 1; i + 1 < count; i += 2) {
        if (!std::strcmp(arguments[i], "--port"))
            settings.port = std::atoi(arguments[i + 1]);
        else if (!std::strcmp(arguments[i], "--database"))
            settings.database = arguments[i + 1];
        else if (!std::strcmp(arguments[i], "--content"))
            settings.content = arguments[i + 1];
    }
    settings.appkey = Setting("FABLEMERE_APPKEY");
    settings.appSecret = Setting("FABLEMERE_APP_SECRET");
    settings.platformSecret = Setting("FABLEMERE_PLATFORM_SECRET");
    if (settings.appSecret.empty() || settings.platformSecret.empty()) {
        std::fprintf(stderr, "Set FABLEMERE_APPKEY, FABLEMERE_APP_SECRET and FABLEMERE_PLATFORM_SECRET.\n");
        return 1;
    }
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    sigprocmask(SIG_BLOCK, &ends, nullptr);
    ApiServer server;
    if (!server.Start(settings))
        return 1;
    std::printf("Listening at %s\n", server.Address().c_str());
    std::fflush(stdout);
    int signal;
    sigwait(&ends, &signal);
    server.Stop();
}
