/*
 * Sends real requests to a small server that runs on a thread of its own, on this machine. Answers
 * come back on the test's thread, from inside Http::Step, so a test has to keep calling it. SetUp
 * waits until the server runs, and TearDown ends the requests before the server.
 */
#include <gtest/gtest.h>
#include <httplib.h>

#include <thread>

#include "engine/net/Http.h"

namespace {
class HttpTest : public testing::Test {
protected:
    void SetUp() override {
        setenv("http_proxy", "http://127.0.0.1:1", 1);  // leads nowhere, and nobody on this machine asks it
        m_server.Post("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.set_content(request.get_header_value("Game") + request.body, "text/plain");
        });
        m_server.Get("/long", [](const httplib::Request&, httplib::Response& response) {
            response.set_content(std::string(5000, 'x'), "text/plain");
        });
        m_server.Get("/slow", [](const httplib::Request&, httplib::Response& response) {
            std::this_thread::sleep_for(std::chrono::milliseconds(400));
            response.set_content("late", "text/plain");
        });
        // The system picks a free port; it is known before the thread starts, so m_url can be
        // built here.
        int port = m_server.bind_to_any_port("127.0.0.1");
        m_url = "http://127.0.0.1:" + std::to_string(port);
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
        // A server that is stopped before it runs would run on for ever.
        while (!m_server.is_running())
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    void TearDown() override {
        Http::Close();
        // This lets listen_after_bind return; a join before it would wait for ever.
        m_server.stop();
        m_thread.join();
    }
    HttpAnswer Ask(HttpRequest request) {
        HttpAnswer answer;
        bool came = false;
        request.url = m_url + request.url;
        Http::Send(request, [&](const HttpAnswer& got) {
            answer = got;
            came = true;
        });
        EXPECT_FALSE(came) << "never inside the call";
        // Steps up to 2000 times, a millisecond or more each, so a lost answer fails the test and
        // doesn't hang it.
        for (int i = 0; i < 2000 && !came; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            Http::Step();
        }
        EXPECT_TRUE(came);
        return answer;
    }

    httplib::Server m_server;
    std::thread m_thread;
    std::string m_url;
};
}

TEST_F(HttpTest, SendsAndTellsEveryOutcomeOnTheFrameLoop) {
    // The zero byte shows that lengths count, not terminators: 5 of hello and 3 of the body make
    // 8.
    HttpAnswer answer = Ask({.url = "/echo", .headers = {"Game: hello"}, .body = std::string("a\0b", 3)});
    EXPECT_TRUE(answer.Good());
    EXPECT_EQ(answer.body, std::string("helloa\0b", 8));
    EXPECT_EQ(Ask({.url = "/none"}).status, 404);
    // Status 0 stands for no answer: 5000 bytes exceed the limit of 4000, and 400 milliseconds the
    // timeout of 100.
    EXPECT_EQ(Ask({.method = "GET", .url = "/long", .limit = 4000}).status, 0);
    EXPECT_EQ(Ask({.method = "GET", .url = "/slow", .timeout = 0.1f}).status, 0);
    EXPECT_EQ(Http::Running(), 0);
}

TEST_F(HttpTest, AbortedRequestsNeverAnswer) {
    bool came = false;
    auto request = Http::Send({.method = "GET", .url = m_url + "/long"}, [&](const HttpAnswer&) { came = true; });
    request.Abort();
    EXPECT_FALSE(request.Running());
    // Steps until nothing runs, so the callback would have had its chance.
    for (int i = 0; i < 2000 && Http::Running() > 0; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Http::Step();
    }
    EXPECT_FALSE(came);
}

TEST(HttpAddressTest, PlainTextStaysOnThisMachine) {
    for (const char* good : {"https://game.example/v1", "http://127.0.0.1:80/a", "http://localhost/", "http://[::1]:9"})
        EXPECT_TRUE(Http::IsAllowed(good)) << good;
    // A host may begin like this machine's address and be another, and localhost before an @ is a
    // user name.
    for (const char* bad : {"http://game.example/", "http://127.0.0.1.game.example/", "http://localhost:1@game.example/",
                            "file:///etc/passwd", "ftp://localhost/", ""})
        EXPECT_FALSE(Http::IsAllowed(bad)) << bad;
}
