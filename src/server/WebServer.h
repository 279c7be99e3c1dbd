#pragma once

#include <functional>
#include <memory>
#include <string>

#include "server/WebRequest.h"

struct WebAnswer {
    std::string body;
    std::string type = "application/json";
    int status = 200;
    bool breaksOff = false;  // the line ends in the middle of it
    bool isLarge = false;    // it would be: the request waits until there is time for such
    double rest = 0;         // and so many seconds before that
    bool isKnown = false;    // it was somebody's who has proven who they are
    int player = 0;          // their number. Guests have none: all those of one address share its turns
    std::string token = {};  // with which they go on, when that is new
};

// Takes requests and answers them. One thread reads and writes all lines, so that a slow or silent one costs others nothing; a
// few more work out the answers to requests that are whole, those of each player in fair turns. Much at once is read for a few
// only, and the others wait outside. Whoever takes too long is cut off, and when there is no more room, whoever has said nothing
// for longest, but nobody who is being served.
//
// It reads HTTP itself, since what keeps a crowd in bounds happens while a request is still on its way: turns for large uploads,
// patience with slow senders, room made by the idlest line. All that would be ours with a library, too. Of three that were tried
// beside it, two took requests that can be read in two ways and waited for slow senders for ever, and the third saved a fifth of
// the lines and ended the whole server at an oddly split chunk.
//
// It listens on this machine only. Where others are to reach it, a proxy stands before it: that has the certificate, and ends
// X-Forwarded-For with the address for which it asks.
class WebServer {
public:
    WebServer();
    ~WebServer();
    // False when the port is taken; 0 takes any free one.
    bool Listen(int port);
    int Port() const { return m_port; }

    struct Settings {
        float patience = 60;  // seconds for a request to arrive, for an answer to be taken, and between the two
        RequestReader::Limit largestBody;
        std::function<WebAnswer(WebRequest&)> answer;  // on several threads at once
        std::string player;                            // the header that tells whose a request is
        std::function<bool(const WebRequest&)> onlyLooks;  // its answer is all that comes of it
    };
    void Serve(const Settings& settings);
    // What has arrived is still done, and answered within two seconds. The port is free at once.
    void Stop();

private:
    struct Impl;
    std::unique_ptr<Impl> m_impl;
    int m_port = 0;
};
