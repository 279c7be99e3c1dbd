#pragma once

#include <string>

#include "engine/app/App.h"

// How this start of the game was asked for, and what it keeps in the player's folder.
struct GameSettings {
    AppOptions app;
    std::string scene = "LoadingScene";
    std::string folder;          // of the player's data; empty keeps nothing
    std::string server;          // address of another API server; an own one is started when empty
    std::string device;          // settings of the device's stand-in, "purchases=fail,language=de"
    std::string appkey, appSecret, platformSecret;
    std::string priceKey, priceSecret;  // of another server's price list
    int testAccount = 0;                // that testers share
    std::string testKey;
    std::string webHost, socialLink;    // pages outside the game
    std::string pingUrl;                // what testers ask whether the network is there

    // From the command line and the environment. False with a message when something isn't understood.
    static bool Read(int count, char** arguments, GameSettings& settings);
    // Plays without a trace: nothing is read from the player's folder or written into it.
    void KeepNothing();
    // The keys that this machine's game, server and accounts share: made at the first start, kept for the owner alone.
    // Those of another server, and the pages outside the game, come from the environment, FABLEMERE_APPKEY and so on.
    void ReadKeys();
};
