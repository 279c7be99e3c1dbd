/*
 * Starts a server inside the test's process, on a database in a temporary folder, and talks to it
 * over real HTTP. SignIn trades a platform account for a user id and token; the Player it returns
 * puts both into each request, which Post signs and sends. Answers come back as plain text, from
 * which Field picks single values. The server takes its time from a clock that the test can move,
 * and a derived fixture can put another server behind Port.
 */
#pragma once

#include <gtest/gtest.h>
#include <httplib.h>

#include <atomic>
#include <ctime>
#include <memory>
#include <string>

#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"
#include "server/ApiServer.h"
#include "tests/TempFolder.h"

constexpr int64_t kDay = 86400;

// One red pixel.
inline const std::string kPicture(
    "\x89PNG\r\n\x1a\n\0\0\0\rIHDR\0\0\0\x01\0\0\0\x01\b\x02\0\0\0\x90wS\xde\0\0\0\fIDAT\b\xd7\x63\xf8\xcf\xc0\0\0\x03\x01"
    "\x01\0\x18\xdd\x8d\xb0\0\0\0\0IEND\xae\x42\x60\x82",
    69);

// A server with a file of its own, and people who ask it things.
class ServerTest : public testing::Test {
protected:
    void SetUp() override {
        settings.database = folder + "/server.db";
        settings.content = "content/server";
        settings.appkey = "key";
        settings.appSecret = "secret";
        settings.platformSecret = "platform";
        // Read through the fixture at each call, so a changed now counts without a restart; it is
        // atomic because the server may ask from other threads.
        settings.now = [this] { return now.load(); };
        Restart();
    }
    void TearDown() override { server = nullptr; }
    // Each of its lines is an open file.
    static bool CanMakeCrowd() {
        constexpr size_t kFiles = 4096;
        return AllowOpenFiles(kFiles) >= kFiles;
    }
    void Restart() {
        // The assignment destroys the old server before Start runs, so the new one finds the
        // database as the old one left it, and takes up changed settings.
        server = std::make_unique<ApiServer>();
        ASSERT_TRUE(server->Start(settings));
    }

    virtual int Port() { return server->Port(); }
    httplib::Client Client() {
        httplib::Client client("127.0.0.1", Port());
        client.set_read_timeout(60);  // a busy machine needs long for what is large
        return client;
    }
    // The answer's text, or its status when that isn't 200.
    std::string Post(const std::string& path, const std::string& body, const std::string& token = "",
                     const std::string& secret = "secret") {
        // The signature is the MD5 of the timestamp and the MD5 of key and secret, here of "5" and
        // Md5("keysecret"). Another secret gives a request with a wrong signature.
        httplib::Headers headers{{"appkey", "key"}, {"timestamp", "5"}, {"apptoken", Md5("5" + Md5("key" + secret))},
                                 {"accesstoken", token}, {"uuid", device}, {"X-Forwarded-For", address}};
        auto answer = Client().Post("/" + path, headers, body, "application/json");
        // "none" means that no answer came, as after a kill; Field finds nothing in it.
        return answer ? answer->status == 200 ? answer->body : std::to_string(answer->status) : "none";
    }
    // A text search, not a parser: it takes the first such name at any depth, needs the colon
    // right behind it, and ends a text at the next quote, even an escaped one. A missing name
    // gives "".
    static std::string Field(const std::string& json, const std::string& name) {
        size_t at = json.find("\"" + name + "\":");
        if (at == std::string::npos)
            return "";
        // Skips the name, its two quotes and the colon. In {"msg":"ok"} that is from 1 to 7, the
        // opening quote; text then adds one more, and "ok" is left.
        at += name.size() + 3;
        bool text = json[at] == '"';
        return json.substr(at + text, json.find_first_of(text ? "\"" : ",}", at + text) - at - text);
    }
    static std::string Platform(const std::string& id) {
        return R"({"sdk_id":")" + id + R"(","sdk_token":")" + Sign("platform", {"account", id}) + R"("})";
    }

    // Somebody who plays: asks in their own name, with their own token.
    struct Player {
        // A player must not outlive its test.
        ServerTest& test;
        std::string id, token;
        // The fields are bare JSON members: id 7 with "gold":1 sends {"userid":7,"gold":1}. The id
        // stands without quotes, so it has to be a number.
        std::string Ask(const std::string& path, const std::string& fields = "") const {
            return test.Post(path, R"({"userid":)" + id + (fields.empty() ? "" : "," + fields) + "}", token);
        }
        // The scene is JSON inside a JSON string, hence the escaped quotes; a name with quotes or
        // backslashes would break it.
        std::string Save(const std::string& name, int level) const {
            return Ask("v1/UserGameProgress/add", R"("scene":"{\"playInfo\":{\"playerName\":\")" + name
                                                      + R"(\",\"playerLevel\":)" + std::to_string(level) + R"(}}")");
        }
    };
    Player SignIn(const std::string& id) {
        std::string answer = Post("v2/token/oauth", Platform(id));
        EXPECT_EQ(Field(answer, "error"), "0") << answer;
        return {*this, Field(answer, "userid"), Field(answer, "accesstoken")};
    }

    // Declared before folder, which is set from it, and before server, so that it is destroyed
    // after both.
    TempFolder own;
    std::string folder = own.path;
    ServerSettings settings;
    std::string device = std::string(32, 'u');  // on which everybody plays now
    std::string address;                        // and where they are
    std::atomic<int64_t> now = std::time(nullptr);
    std::unique_ptr<ApiServer> server;
};
