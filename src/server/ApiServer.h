#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

struct ServerSettings {
    std::string database;                // file; empty keeps all in memory
    bool isInGame = false;               // nobody else has the file
    bool diskIsFull = false;             // the file is only read, and no progress is accepted that it couldn't keep
    uint64_t reserve = 64 << 20;         // bytes of the disk that are kept for those who have played here before
    std::string content;                 // folder with what the server tells: events.json, prices.json …
    int port = 0;                        // 0 takes any free one
    std::string address;                 // under which players find it, when that isn't this machine's
    std::string appkey, appSecret;       // the game's
    std::string platformSecret;          // shared with the platform that signs players in and sells
    std::string priceKey, priceSecret;   // of the price list; not asked for when empty
    int testAccount = 0;                 // a number that testers sign in with; there is none without a key
    std::string testKey;
    std::string keeper;                  // who runs it and how they are reached, for the privacy policy
    std::string version = "1.4.4";       // the newest one
    bool offerUpdate = false;            // tells older games of it
    bool testUsers = false;              // everybody is a test player
    bool allEvents = false;              // timed events run whether they are ready or not
    float patience = 60;                 // seconds that a slow or silent line is given
    std::function<int64_t()> now;        // Unix seconds; the machine's clock when empty
};

// The game's API server for one machine: accounts, the cloud save, the calendar of timed events, mails, rankings and
// all else that the game asks for. The game starts one inside itself; fablemere-server runs it alone. It listens on
// this machine only.
class ApiServer {
public:
    ApiServer();
    ~ApiServer();
    bool Start(const ServerSettings& settings);
    void Stop();
    int Port() const;
    // With a "/" at its end, as the game wants it.
    std::string Address() const;

    // What a path does instead of its work, so many times: for tests of a bad network.
    struct Fault {
        float delay = 0;       // seconds before anything else
        int status = 0;        // an HTTP error
        bool drop = false;     // the line breaks in the middle of the answer
        bool lose = false;     // the work is done, and then the line breaks
        std::string body;      // this text instead of the answer
        int times = 1 << 30;
        std::function<void(bool isDone)> waits = {};  // before the work and after it: others overtake whoever stays there
    };
    void Break(const std::string& path, const Fault& fault);
    void Mend();

private:
    struct Impl;
    std::unique_ptr<Impl> m_impl;
};
