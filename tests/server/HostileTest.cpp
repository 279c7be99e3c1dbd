// Requests that nobody means well with, and what each gets. Whatever they do, the others are served.

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <vector>

#include "Packed.h"
#include "ServerTest.h"

namespace {
class HostileTest : public ServerTest {
protected:
    ~HostileTest() override {
        for (int line : lines)
            close(line);
    }
    int Connect() {
        int line = lines.emplace_back(socket(AF_INET, SOCK_STREAM, 0));
        timeval patience{5, 0};
        setsockopt(line, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        sockaddr_in here{};
        here.sin_family = AF_INET;
        here.sin_port = htons(uint16_t(server->Port()));
        here.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(connect(line, reinterpret_cast<sockaddr*>(&here), sizeof here), 0);
        return line;
    }
    static void Say(int line, std::string_view bytes) {
        while (!bytes.empty()) {
            ssize_t count = send(line, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (count <= 0)
                return;
            bytes.remove_prefix(size_t(count));
        }
    }
    // The status of the answer, or what else happened.
    static std::string Hear(int line) {
        char answer[4096];
        ssize_t count = recv(line, answer, sizeof answer, 0);
        return count > 12 ? std::string(answer + 9, 3) : count == 0 || errno == ECONNRESET ? "closed" : "silence";
    }
    std::string Ask(std::string_view bytes) {
        int line = Connect();
        Say(line, bytes);
        return Hear(line);
    }
    std::vector<int> lines;
};
}

TEST_F(HostileTest, NobodyGetsWhatTheyShouldNot) {
    const std::string token = SignIn("anna").token, upload = "POST /v1/AdAdjust/index HTTP/1.1\r\naccesstoken: " + token,
                      time = "POST /v1/index/getCurrentTime HTTP/1.1\r\n", chunked = "Transfer-Encoding: chunked\r\n",
                      zeros(9 << 20, '0'), bomb = Packed(zeros);
    auto length = [](size_t size) { return "Content-Length: " + std::to_string(size) + "\r\n\r\n"; };
    struct Case { const char* what; std::string request, answer; };
    for (const Case& c : {
             Case{"a good one", time + "\r\n", "200"},
             {"in chunks", time + chunked + "\r\n3;x=y\r\nabc\r\n0\r\nTrailer: 1\r\n\r\n", "200"},
             {"another protocol", "\x16\x03\x01\x02\x01\r\n\r\n", "400"},
             {"no path", "POST\r\n\r\n", "400"},
             {"a head without an end", time + "x: " + std::string(20000, 'x'), "431"},
             {"a header inside another", time + "x: a\nuserid: 1\r\n\r\n", "400"},
             {"a blank before the colon", time + "Content-Length : 5\r\n\r\n", "400"},
             {"two lengths", time + "Content-Length: 1\r\n" + length(2), "400"},
             {"a length and chunks", time + chunked + length(5), "400"},
             {"a length below nothing", time + "Content-Length: -1\r\n\r\n", "400"},
             {"a length beyond numbers", time + "Content-Length: 99999999999999999999999\r\n\r\n", "400"},
             {"much from a stranger", time + length(100000), "413"},
             {"too much from a player", upload + "\r\n" + length(9 << 20), "413"},
             {"too much in chunks", upload + "\r\n" + chunked + "\r\n900000\r\n" + zeros, "413"},
             {"a chunk of nonsense", time + chunked + "\r\nxyz\r\n", "400"},
             {"a chunk longer than it says", time + chunked + "\r\n1\r\nabc\r\n", "400"},
             {"little that unpacks to too much", upload + "\r\nContent-Encoding: gzip\r\n" + length(bomb.size()) + bomb, "413"},
             {"half of something packed", upload + "\r\nContent-Encoding: gzip\r\n" + length(9) + bomb.substr(0, 9), "400"},
             {"packed by an unknown way", time + "Content-Encoding: br\r\n" + length(1) + "x", "415"},
             {"a file of the machine", "GET /pictures/../../../etc/passwd HTTP/1.1\r\n\r\n", "404"},
             {"a way that the path hasn't", "DELETE /v1/index/getCurrentTime HTTP/1.1\r\n\r\n", "404"},
         })
        EXPECT_EQ(Ask(c.request), c.answer) << c.what;
    EXPECT_EQ(Field(Post("v1/index/getCurrentTime", ""), "error"), "0");
}

TEST_F(HostileTest, ASignatureIsGoodForOneThingOnly) {
    Player anna = SignIn("anna");
    std::string storage = anna.Ask("v1/oss/signature"), until = Field(storage, "Expiration"),
                permission = Field(storage, "SecurityToken").substr(until.size() + 1);
    auto account = [&](const std::string& id, const std::string& proof) {
        return Field(Post("v2/token/oauth", R"({"sdk_id":")" + id + R"(","sdk_token":")" + proof + R"("})"), "msg");
    };
    EXPECT_EQ(account("pictures " + anna.id + " " + until, permission), "unknown account");
    EXPECT_EQ(account(anna.id + until, permission), "unknown account");
    for (const char* order : {R"("transaction_id":"pictures","product_id":")", R"("transaction_id":"","product_id":")"})
        EXPECT_EQ(Field(anna.Ask("v1/account/add", order + anna.id + R"(","receipt_data":")" + permission + "\""), "msg"),
                  "unknown order");
    EXPECT_EQ(Field(anna.Ask("v1/AdAdjust/index"), "is_vip"), "0");

    // The storage's permission ends with the account, also for whoever has the next number.
    anna.Ask("v1/user/cancelAccount");
    SignIn("ben");
    httplib::Headers headers{{"x-oss-security-token", Field(storage, "SecurityToken")}};
    EXPECT_EQ(Client().Put("/pictures/" + anna.id + "/a.png", headers, kPicture, "image/png")->status, 403);
}

TEST_F(HostileTest, SlowAndSilentOnesHoldNobodyUp) {
    if (!CanMakeCrowd())
        GTEST_SKIP() << "too few files may be open here";
    settings.patience = 1;
    Restart();
    for (int i = 0; i < 900; ++i)  // more than there is room for
        Say(Connect(), i % 2 ? "" : "POST /v1/index/getCurrentTime HTTP/1.1\r\nContent-Length: 9\r\n\r\n1");
    EXPECT_EQ(Field(Post("v1/index/getCurrentTime", ""), "error"), "0");
    EXPECT_EQ(Hear(lines.front()), "closed") << "whoever has taken longest makes room";
    EXPECT_EQ(Hear(lines.back()), "closed") << "nobody is waited for for ever";
}

// Guests from everywhere begin to send much and fall silent. Two more of them wait for a turn.
TEST_F(HostileTest, PlayersSendMuchWhileGuestsDo) {
    const std::string land(300 << 10, '0'), half(200 << 10, '0');
    auto save = [&](const std::string& token) {
        return "POST /v1/UserGameProgress/add HTTP/1.1\r\naccesstoken: " + token + "\r\nContent-Length: " + std::to_string(land.size())
               + "\r\n\r\n";
    };
    Player anna = SignIn("anna");
    const int slow = Connect();
    Say(slow, save(SignIn("ben").token) + half);
    std::vector<int> guests;
    for (int i = 0; i < 10; ++i) {
        device = std::string(32, 'g') + std::to_string(i);
        address = "10.0.0." + std::to_string(i);
        Say(guests.emplace_back(Connect()), save(Field(Post("v1/token/visitor", ""), "accesstoken")) + half);
    }
    Say(guests.back(), land.substr(half.size()));

    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/add", R"("scene":"{\"land\":\")" + land + R"(\"}")"), "error"), "0");
    char nothing = 0;
    for (int guest : guests)
        EXPECT_LT(recv(guest, &nothing, 1, MSG_DONTWAIT), 0) << "nobody had to go for her";

    std::string answer = Hear(guests.back());
    EXPECT_EQ(answer == "silence" ? Hear(guests.back()) : answer, "200") << "silent guests make room for the next";
    Say(slow, land.substr(half.size()));
    EXPECT_EQ(Hear(slow), "200") << "but no player does";
}

TEST_F(HostileTest, BracketsKeepNobodyWaiting) {
    Player anna = SignIn("anna");
    std::string brackets(3 << 20, '[');
    auto begun = std::chrono::steady_clock::now();
    EXPECT_EQ(Field(Post("v1/UserGameProgress/add", brackets, anna.token), "error"), "1");
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/add", R"("scene":")" + brackets + "\""), "error"), "1");
    EXPECT_LT(std::chrono::steady_clock::now() - begun, std::chrono::seconds(5));
}
