// Crowds that take all they can get, and somebody who just plays meanwhile: every one of their requests is answered, and
// soon. SECONDS=5 attacks longer, ONLY=guests with some crowds only; the table tells how long the player waited.

#include <fcntl.h>
#include <poll.h>
#include <sys/socket.h>
#include <arpa/inet.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <functional>
#include <thread>
#include <vector>

#include "Packed.h"
#include "ProcessTest.h"
#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "server/Database.h"

using Clock = std::chrono::steady_clock;

static double Since(Clock::time_point begun) { return std::chrono::duration<double>(Clock::now() - begun).count(); }

// The beginning of a photograph of 16 by 16 pixels
static const std::string kPhoto("\xff\xd8\xff\xc0\0\x0b\x08\0\x10\0\x10\x01\x01\x11\0\xff\xda\0\x02", 19);

namespace {
// Many lines that say the same again and again.
struct Crowd {
    // ONLY is looked for anywhere in this text, so ONLY=guests picks each crowd whose name
    // contains "guests".
    const char* name;
    size_t lines;
    // Asked once for each line before the first connection is made; the line then sends the same
    // words over and over.
    std::function<std::string(size_t line)> says;
    bool listens = true;   // or never takes an answer
    bool leaves = false;   // after each request, and comes back
};

// Attack runs in a thread of its own while Play measures in the test's thread. The attack goes on
// until the test sets the shared flag, and must be joined before the crowd and the flag go out of
// scope.
class AttackTest : public ProcessTest {
protected:
    void SetUp() override {
        ProcessTest::SetUp();
        // The last "sh" becomes $0, so whatever follows it lands in "$@". With exec the shell is
        // replaced and its process number stays, which /proc and kill depend on. Only the soft
        // limit is lowered.
        starter = {"sh", "-c", "ulimit -Sn 1024; exec \"$@\"", "sh"};  // as whoever starts it by hand
        if (!CanMakeCrowd())
            GTEST_SKIP() << "too few files may be open here";
    }
    // One thread serves all lines: each round reopens what was closed, polls all sockets and moves
    // every line one step on.
    void Attack(const Crowd& crowd, const std::atomic<bool>& ends) const {
        struct Line {
            int socket = -1;
            std::string words;
            size_t said = 0;
        };
        std::vector<Line> lines(crowd.lines);
        for (size_t i = 0; i < lines.size(); ++i)
            lines[i].words = crowd.says(i);
        while (!ends) {
            std::vector<pollfd> events;
            for (Line& line : lines) {
                // The words move through a temporary back into the same line, so a new connection
                // begins the request from its first byte. If no socket could be had, the line
                // keeps -1: poll skips negative descriptors, and the next round tries again.
                if (line.socket < 0)
                    line = {Connect(), std::move(line.words), 0};
                bool talks = line.said < line.words.size();
                // One entry for each line, in the same order, because the loop after poll matches
                // them by index. POLLOUT is asked for only while words are left; otherwise an idle
                // socket would be writable at once and poll would never wait.
                events.push_back({line.socket, short((talks ? POLLOUT : 0) | (crowd.listens || !talks ? POLLIN : 0)), 0});
                // Even with no events asked for, poll reports POLLERR and POLLHUP, so a line that
                // never reads still notices its end and comes back.
                if (!crowd.listens && !talks)
                    events.back().events = 0;
            }
            // At most 10 ms, so that the end flag is seen soon even when no socket stirs or the
            // crowd has no lines.
            poll(events.data(), events.size(), 10);
            for (size_t i = 0; i < lines.size(); ++i)
                if (!GoOn(lines[i].socket, lines[i].words, lines[i].said, events[i].revents, crowd.leaves)) {
                    close(lines[i].socket);
                    lines[i].socket = -1;
                }
        }
        for (Line& line : lines)
            close(line.socket);
    }
    // False when the line has ended.
    static bool GoOn(int socket, const std::string& words, size_t& said, short events, bool leaves) {
        // What arrives is thrown away; only the fact that something came steers the line.
        char answer[64 << 10];
        if (events & POLLIN) {
            ssize_t count = recv(socket, answer, sizeof answer, 0);
            // EAGAIN is no end, there is just nothing to read yet. A line that leaves goes at the
            // first bytes, without waiting for the rest of the answer.
            if (count == 0 || (count < 0 && errno != EAGAIN) || leaves)
                return false;
            // Any piece of an answer starts the request again once it was sent in full. An answer
            // of several megabytes comes in pieces of 64 KB at most, so the next request is
            // already on its way while the rest is still being read.
            if (said == words.size())
                said = 0;
        }
        if (events & POLLOUT && said < words.size()) {
            // Without MSG_NOSIGNAL, writing to a connection that the server has closed would raise
            // SIGPIPE and end the whole test.
            ssize_t count = send(socket, words.data() + said, words.size() - said, MSG_NOSIGNAL);
            if (count < 0 && errno != EAGAIN)
                return false;
            // The socket may take only a part, and said remembers how far it got. On EAGAIN the
            // count is -1, which must not be added.
            said += size_t(std::max<ssize_t>(0, count));
        }
        return !(events & (POLLERR | POLLHUP));
    }
    int Connect() const {
        int line = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
        sockaddr_in here{};
        here.sin_family = AF_INET;
        here.sin_port = htons(uint16_t(port));
        here.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        // The socket does not block, so this returns before the connection stands. A refusal shows
        // up in a later poll as POLLERR or POLLHUP, and GoOn then ends the line.
        connect(line, reinterpret_cast<sockaddr*>(&here), sizeof here);
        return line;
    }

    // Plays until time is up, but for nine answers at least: the middle of one or two says little. Tells how long each took.
    struct Evening {
        // In seconds, and in ascending order once Play has returned; the middle and the worst are
        // read by position.
        std::vector<double> waits;
        int failed = 0;
    };
    Evening Play(const Player& player, double seconds) {
        Evening evening;
        // Packed once before the clock starts, so that the work of packing is in no measured wait.
        const std::string progress = Packed(Progress(player, 250 << 10));
        auto begun = Clock::now();
        httplib::Client usual = Client();
        usual.set_keep_alive(true);
        for (int i = 0; i < 9 || Since(begun) < seconds; ++i) {
            httplib::Client fresh = Client();
            // Every third request opens a new connection, the others share the kept one. As 3 and
            // 4 have no common factor, each of the four requests below meets both: the save goes
            // out fresh at i = 3 and on the kept line at i = 7.
            httplib::Client& client = i % 3 ? usual : fresh;
            // Otherwise small packets might be held back on this side, and that delay would count
            // as the server's.
            client.set_tcp_nodelay(true);
            httplib::Headers headers = HeadersOf(player.token);
            auto asked = Clock::now();
            auto ask = [&](const char* path, const std::string& body) { return client.Post(path, headers, body, "application/json"); };
            const std::string self = R"({"userid":)" + player.id + "}";
            if (i % 4 == 3)
                headers.emplace("Content-Encoding", "gzip");
            const auto answer = i % 4 == 0   ? ask("/v2/Activity/index", self)
                                : i % 4 == 1 ? ask("/v1/UserGameProgress/index", self)
                                : i % 4 == 2 ? ask("/v1/index/getCurrentTime", "")
                                             : ask("/v1/UserGameProgress/add", progress);
            // Taken before the answer is looked at. Failed requests count among the waits too.
            evening.waits.push_back(Since(asked));
            if (!answer || answer->status != 200 || !answer->body.starts_with(R"({"error":0)"))
                ++evening.failed;
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        std::ranges::sort(evening.waits);
        return evening;
    }
    // The most memory that the server has used since it was asked last, in MB
    int Memory() const {
        std::string status, folder = "/proc/" + std::to_string(process);
        ReadFile(folder + "/status", status);
        // Writing 5 sets the peak back to what is in use now. It has to come after the reading
        // above, or the peak would be lost.
        std::ofstream(folder + "/clear_refs") << 5;
        size_t peak = status.find("VmHWM:");
        // The value follows the six characters of "VmHWM:" and is in kB: 409600 gives 400, which
        // is already too much for the test. Without that entry the result is 0.
        return peak == std::string::npos ? 0 : std::atoi(status.c_str() + peak + 6) / 1024;
    }
    static httplib::Headers HeadersOf(const std::string& token) {
        // The signature begins with the same timestamp that is sent beside it, so the two can only
        // change together.
        return {{"appkey", "key"}, {"timestamp", "5"}, {"apptoken", Md5("5" + Md5("keysecret"))}, {"accesstoken", token}};
    }
    // The scene is JSON text inside a JSON string, hence the escaped quotes. Size is the least
    // length of the land list in bytes; the whole request is somewhat longer. The entries are
    // multiples of 7919, so none comes twice.
    static std::string Progress(const Player& player, size_t size) {
        std::string land;
        for (size_t i = 0; land.size() < size; ++i)
            land += ",\\\"" + std::to_string(i * 7919) + "\\\"";
        return R"({"userid":)" + player.id + R"(,"scene":"{\"playInfo\":{\"playerLevel\":5},\"land\":[0)" + land + "]}\"}";
    }
    // Saves a progress with many names, and gives a request that changes others.
    std::string ManyChanges(const Player& player) {
        // Begin must be an open object with a member in it already, since each name brings its
        // comma in front.
        auto names = [](int first, int count, const std::string& begin) {
            std::string object = begin;
            for (int i = first; i < first + count; ++i)
                object += ",\"" + std::to_string(i) + "\":0";
            return object + "}";
        };
        const std::string before = names(0, 300000, R"({"playInfo":{"playerLevel":5})");
        auto body = [&](const std::string& scene, const std::string& more) {
            return R"({"userid":)" + player.id + R"(,"scene":")" + Replace(scene, "\"", "\\\"") + "\"" + more + "}";
        };
        EXPECT_EQ(Field(Post("v1/UserGameProgress/add", body(before, ""), player.token), "error"), "0");
        // The base is the sum of exactly the text saved above, before its quotes were escaped. The
        // new names run from 1000000 to 1139999 and meet none of the saved 0 to 299999.
        return body(names(1000000, 140000, R"({"a":0)"), R"(,"base":")" + Md5(before) + R"(","sum":"no")");
    }
    // Puts one into the storage and tells where it lies.
    std::string LargePicture(const Player& player) {
        std::string storage = Post("v1/oss/signature", R"({"userid":)" + player.id + "}", player.token);
        // Without a slash in front; whoever asks for the picture adds it.
        std::string name = "pictures/" + Field(storage, "UploadUrl") + "large.jpg";
        std::string bytes = kPhoto + std::string(7 << 20, 'x') + "\xff\xd9";
        auto answer = Client().Put("/" + name, {{"x-oss-security-token", Field(storage, "SecurityToken")}}, bytes, "image/jpeg");
        EXPECT_TRUE(answer && answer->status == 200) << (answer ? answer->body : "no answer");
        return name;
    }
    // On a device of its own, seven times: so many tokens are good for each player.
    std::vector<Player> Guest(int number) {
        // All seven sign-ins come from this one device, and it stays set after the return.
        // Separate guests need separate numbers.
        device = std::string(32, 'd') + std::to_string(number);
        std::vector<Player> tokens;
        for (int i = 0; i < 7; ++i) {
            std::string answer = Post("v1/token/visitor", "");
            tokens.push_back({*this, Field(answer, "userid"), Field(answer, "accesstoken")});
        }
        return tokens;
    }
    void FillAlbum(const Player& player) {
        Database file;
        file.Open(settings.database);
        // Written straight into the file of the running server: 30 rows of 2,000,000 bytes, 60 MB
        // for each player.
        file.Transaction([&] {
            Query(file, "WITH n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < 30)"
                        " INSERT INTO pictures SELECT ?1 || '/' || i, ?1, 0, zeroblob(2000000) FROM n", std::atoi(player.id.c_str()))
                .Run();
        });
    }
    int64_t Pictures() const {
        Database file;
        file.Open(settings.database);
        Query count(file, "SELECT count(*) FROM pictures");
        return count.Next() ? count.Number(0) : 0;
    }
    void FillRanking(int players) {
        Database file;
        file.Open(settings.database);
        file.Transaction([&] {
            // Ids start at 1000001 and levels go round from 1 to 100.
            Query(file, "WITH n(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < ?)"
                        " INSERT INTO users (id, platform, nickname, ranks)"
                        " SELECT 1000000 + i, 'p' || i, 'P' || i, '{\"player_level\":' || (1 + i % 100) || '}' FROM n", players)
                .Run();
            // The place repeats the level stored above, because 1000000 is a multiple of 100: i =
            // 250 has level 51, and id 1000250 gives 1 + 50 as well.
            Query(file, "INSERT INTO places SELECT id, 0, 1 + id % 100 FROM users WHERE id > 1000000").Run();
        });
    }
    static std::string Request(const std::string& path, const std::string& token, const std::string& body, const char* more = "") {
        // More goes in right after the request line, so it must be whole header lines, each with
        // its own line end.
        std::string request = "POST /" + path + " HTTP/1.1\r\n" + more;
        for (const auto& [name, value] : HeadersOf(token))
            request += name + ": " + value + "\r\n";
        // The length is that of the whole body. Cutting the finished text short therefore leaves a
        // request whose rest never comes.
        return request + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }
};
}

// How many want each processor: a busy machine makes everybody wait.
static double Crowding() {
    double load = 0;
    getloadavg(&load, 1);
    // Never below 1, also when the load can't be read. A load of 24 on 8 processors gives 3, and
    // 100 ms become 300.
    return std::max(1., load / std::thread::hardware_concurrency());
}

TEST_F(AttackTest, NobodyWhoPlaysIsHeldUp) {
    Run();
    const double seconds = std::getenv("SECONDS") ? std::atof(std::getenv("SECONDS")) : 2;
    const char* only = std::getenv("ONLY");
    Player anna = SignIn("anna"), greedy = SignIn("greedy");
    std::vector<Player> gang;
    for (int i = 0; i < 60; ++i)
        gang.push_back(SignIn("gang" + std::to_string(i)));
    const std::string large = Progress(greedy, 3 << 20), huge = Progress(greedy, 6 << 20), bomb = Packed(std::string(8 << 20, '['));
    const std::string save = "v1/UserGameProgress/add", read = "v1/UserGameProgress/index";
    // The crowd that never reads its documents asks for these, so they must be saved before it
    // comes.
    for (const Player& one : gang)
        Post(save, Progress(one, 2 << 20), one.token);
    auto self = [](const Player& player) { return R"({"userid":)" + player.id + "}"; };
    std::vector<std::string> savings;
    for (const Player& one : gang)
        savings.push_back(Request(save, one.token, Progress(one, 3 << 20)));
    std::vector<std::string> changes;
    // This saves another progress for the first 24 players, in place of the one from above.
    for (size_t i = 0; i < 24; ++i)
        changes.push_back(Request(save, gang[i].token, ManyChanges(gang[i])));
    const std::string picture = LargePicture(greedy);
    std::vector<Player> guests, leavers;
    for (int i = 0; i < 20; ++i) {
        std::vector<Player> tokens = Guest(i);
        Post(save, Progress(tokens.back(), 900 << 10), tokens.back().token);
        // All seven tokens of each guest become lines of their own, 140 in all, though the
        // progress was saved with the last one only.
        std::ranges::copy(tokens, std::back_inserter(guests));
    }
    // Numbers from 100 on keep these devices apart from the guests 0 to 19, whose accounts must
    // stay.
    for (int i = 100; i < 104; ++i)
        FillAlbum(leavers.emplace_back(Guest(i).back()));
    FillRanking(200000);
    // They come one after another in this order. "nobody" has no lines, so its empty function is
    // never called, and its row shows how the player fares alone. The functions refer to the
    // variables above, which must outlive the loop.
    const Crowd crowds[] = {
        {"nobody", 0, {}},
        {"120 lines of one player save 3 MB each", 120, [&](size_t) { return Request(save, greedy.token, large); }},
        {"120 lines of one player save 6 MB each", 120, [&](size_t) { return Request(save, greedy.token, huge); }},
        {"60 players save 3 MB each", 60, [&](size_t i) { return savings[i]; }},
        {"120 little parcels that unpack to 8 MB", 120,
         [&](size_t i) { return Request(save, gang[i % gang.size()].token, bomb, "Content-Encoding: gzip\r\n"); }},
        {"120 documents are asked for and never read", 120,
         [&](size_t i) { return Request(read, gang[i % gang.size()].token, self(gang[i % gang.size()])); }, false},
        {"1500 lines say nothing", 1500, [](size_t) { return std::string("P"); }},
        {"300 lines come, ask and go", 300, [](size_t) { return std::string("POST /v1/index/getCurrentTime HTTP/1.1\r\n\r\n"); }, true, true},
        {"24 players change 140,000 names of 480,000", 24, [&](size_t i) { return changes[i]; }},
        {"300 strangers look at one large picture", 300,
         [&](size_t) { return "GET /" + picture + " HTTP/1.1\r\n\r\n"; }},
        {"120 half uploads under made-up names", 120,
         [&](size_t i) { return Request(save, "nobody" + std::to_string(i), large).substr(0, 2 << 20); }, true, true},
        {"1000 lines of guests who sign in without end", 1000,
         [&](size_t i) {
             std::string device = "uuid: " + std::string(32, 'g') + std::to_string(i % 100) + "\r\n";
             return Request("v1/token/visitor", "", "", device.c_str());
         }},
        {"new guests without end", 60,
         [&, guest = 0](size_t) mutable {
             // The counter lives on in the function between calls, so the 60 lines get devices 1
             // to 12000, 200 each, with all 200 requests sent without waiting for answers.
             std::string many;
             for (int i = 0; i < 200; ++i)
                 many += Request("v1/token/visitor", "", "", ("uuid: " + std::string(32, 'n') + std::to_string(++guest) + "\r\n").c_str());
             return many;
         }},
        {"20 guests with 7 tokens each read their progress", guests.size(),
         [&](size_t i) { return Request(read, guests[i].token, self(guests[i]), "Accept-Encoding: gzip\r\n"); }},
        {"20 players among 200,000 look at the rankings", 20,
         [&](size_t i) { return Request("v1/ActivityTeam/getTotalRankingList", gang[i].token, self(gang[i])); }},
        {"4 guests with 30 large pictures leave", leavers.size(),
         [&](size_t i) { return Request("v1/user/cancelAccount", leavers[i].token, self(leavers[i])); }},
    };
    std::printf("%-46s %8s %8s %8s %8s %8s\n", "", "answers", "middle", "worst", "failed", "memory");
    for (const Crowd& crowd : crowds) {
        if (only && !std::strstr(crowd.name, only))
            continue;
        std::atomic<bool> ends = false;
        std::thread attack([&] { Attack(crowd, ends); });
        // A head start, so that the crowd is already there when the player's first request is
        // measured.
        std::this_thread::sleep_for(std::chrono::milliseconds(200));
        Evening evening = Play(anna, seconds);
        ends = true;
        attack.join();
        // With nine waits this is the fifth. Play makes nine at least, so there is always a middle
        // and a last.
        double middle = evening.waits[evening.waits.size() / 2] * 1000, worst = evening.waits.back() * 1000;
        // The peak covers the time since the previous row; for the first row it also includes the
        // preparations above.
        int memory = Memory();
        std::printf("%-46s %8zu %5.0f ms %5.0f ms %8d %5d MB\n", crowd.name, evening.waits.size(), middle, worst, evening.failed,
                    memory);
        EXPECT_EQ(evening.failed, 0) << crowd.name;
        EXPECT_LT(middle, 100 * Crowding()) << crowd.name;
#ifndef __SANITIZE_ADDRESS__  // which keeps for a while what was freed
        EXPECT_LT(memory, 400) << crowd.name;
#endif
    }
    // A token that is refused belongs to an account that is gone. Each call is also a request to
    // leave, so it works when ONLY has left out the last crowd.
    auto hasLeft = [](const Player& leaver) { return Field(leaver.Ask("v1/user/cancelAccount"), "msg") == "sign in first"; };
    // A busy machine needs long, but it goes on.
    auto begun = Clock::now();
    for (int64_t left = Pictures(); !std::ranges::all_of(leavers, hasLeft) && Since(begun) < 60;) {
        // Every picture that disappears starts the 60 seconds anew; only a full minute without any
        // progress ends the waiting.
        if (const int64_t now = Pictures(); now < left) {
            left = now;
            begun = Clock::now();
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    // Asked again, since the loop also ends when time runs out.
    EXPECT_TRUE(std::ranges::all_of(leavers, hasLeft));
}

TEST_F(AttackTest, AGuestsLargeRequestHasItsTurnWhileOthersLeave) {
    Run();
    const Player anna = Guest(0).front();
    Post("v1/UserGameProgress/add", Progress(anna, 3 << 20), anna.token);
    std::vector<Player> guests;
    for (int i = 1; i <= 3; ++i) {
        guests.push_back(Guest(i).front());
        FillAlbum(guests.back());
    }
    // Three threads add to it while this one reads it.
    std::atomic<int> gone = 0;
    std::vector<std::thread> leavers;
    for (const Player& guest : guests)
        leavers.emplace_back([&] { gone += Field(guest.Ask("v1/user/cancelAccount"), "error") == "0"; });
    // Time for the requests to leave to reach the server, so that the reading below falls into the
    // middle of their work.
    std::this_thread::sleep_for(std::chrono::milliseconds(50));
    EXPECT_EQ(Field(anna.Ask("v1/UserGameProgress/index"), "playerLevel"), "5");
    // This has to be looked at before the joins: still 0 means that the answer came while all
    // three were leaving.
    EXPECT_EQ(gone, 0) << "nobody keeps the place for what is large until they have gone";
    for (std::thread& leaver : leavers)
        leaver.join();
}

TEST_F(AttackTest, ToldToEndItEndsSoon) {
    Run();
    const std::string photo = "GET /" + LargePicture(SignIn("anna")) + " HTTP/1.1\r\n\r\n";
    std::atomic<bool> ends = false;
    // The crowd is a temporary that lives until Attack returns, which is long enough.
    std::thread attack([&] { Attack({"", 1000, [&](size_t) { return photo; }}, ends); });
    std::this_thread::sleep_for(std::chrono::seconds(1));
    auto begun = Clock::now();
    kill(process, SIGTERM);
    waitpid(process, nullptr, 0);
    // Once waited for, the number is no longer the server's and the system may give it to another
    // process.
    process = 0;
    EXPECT_LT(Since(begun), 4 * Crowding());
    // Only now: the crowd keeps pressing while the server shuts down, and afterwards tries in vain
    // to connect until it is told to stop.
    ends = true;
    attack.join();
}
