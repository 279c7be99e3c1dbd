#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

struct HttpJob;

struct HttpRequest {
    std::string method = "POST";
    std::string url;
    std::vector<std::string> headers;  // "Name: value"
    std::string body;
    bool pack = false;          // sends the body compressed
    float timeout = 20;         // seconds in all
    size_t limit = 16u << 20;   // a longer answer is a failure
};

struct HttpAnswer {
    int status = 0;      // 0 when no answer came
    std::string body;
    std::string error;   // why, in the library's words; for the log only
    bool Good() const { return status >= 200 && status < 300; }
};

// Requests over the network. They run beside the game; every answer comes on the frame loop. Connections are
// encrypted and verified, except to this machine itself.
class Http {
public:
    // A running request. Letting go of it changes nothing; Abort() makes sure that the callback never runs.
    class Request {
    public:
        void Abort();
        bool Running() const;

    private:
        friend class Http;
        std::shared_ptr<HttpJob> m_job;
    };

    static Request Send(HttpRequest request, std::function<void(const HttpAnswer&)> callback);
    // Hands out the answers that have come since the last frame.
    static void Step();
    static int Running();
    static void Close();

    static bool IsAllowed(const std::string& url);
};
