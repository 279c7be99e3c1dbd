#include "server/WebServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <ctime>
#include <mutex>
#include <optional>
#include <thread>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/core/Strings.h"
#include "engine/data/Files.h"
#include "server/FairQueue.h"

constexpr size_t kMostLines = 800;         // whose requests aren't being worked out
constexpr size_t kMuch = 128 << 10;        // bytes that every line may send before it needs a turn
constexpr size_t kMostLeaving = 32 << 20;  // bytes of answers that nobody has taken yet
constexpr size_t kMostInVain = 16 << 20;   // bytes that somebody may still send after they were refused
constexpr int kWorkers = 24;  // most of them wait for the disk

static double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

// What this thread has worked, and not waited
static double Worked() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// Answers

static std::string Pack(const std::string& plain) {
    constexpr int kGzip = MAX_WBITS + 16, kUsualMemory = 8;
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, kGzip, kUsualMemory, Z_DEFAULT_STRATEGY) != Z_OK)
        return "";
    std::string packed(deflateBound(&stream, plain.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(plain.data()));
    stream.avail_in = uInt(plain.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = uInt(packed.size());
    int result = deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return result == Z_STREAM_END ? packed : "";
}

static std::string Write(WebAnswer answer, const WebRequest& request) {
    constexpr size_t kWorthPacking = 1 << 10;
    std::string head = "HTTP/1.1 " + ToText(answer.status) + " \r\nX-Content-Type-Options: nosniff\r\n";
    if (!answer.type.empty())
        head += "Content-Type: " + answer.type + "\r\n";
    if (answer.body.size() > kWorthPacking && !answer.type.starts_with("image/")
        && request.Header("accept-encoding").find("gzip") != std::string::npos) {
        if (std::string packed = Pack(answer.body); !packed.empty()) {
            head += "Content-Encoding: gzip\r\n";
            answer.body = std::move(packed);
        }
    }
    if (request.isLast)
        head += "Connection: close\r\n";
    size_t length = answer.body.size() + (answer.breaksOff ? 1000 : 0);
    answer.body.insert(0, head + "Content-Length: " + std::to_string(length) + "\r\n\r\n");
    return std::move(answer.body);
}

// Lines

namespace {
struct WebLine {
    int socket;
    RequestReader reader;
    double since;             // what it does now, it does since then
    size_t who = 0;           // of its request, as it says itself
    size_t address = 0;       // from which that came
    bool hasTurn = false;     // to send much
    bool isHurried = false;   // somebody else waits for that turn
    std::string answer = {};  // on its way
    size_t sent = 0;          // of it; or by who isn't heard any more
    bool works = false;       // its request is being worked out
    bool ends = false;        // with this answer
    bool isDeaf = false;      // what still comes leads nowhere

    bool IsIdle() const { return !works && answer.empty(); }
    bool WantsTurn() const { return IsIdle() && !hasTurn && reader.Size() >= kMuch; }
};

// To send much, one for each sender. Anybody can be many guests: some turns are never theirs, and they hurry no player. Names
// that nobody has proven share a few.
class Turns {
public:
    enum Kind { kPlayer, kGuest, kStranger, kNobody };
    using Sender = std::pair<Kind, size_t>;

    void Keep(Sender sender, WebLine& line) {
        line.isHurried = false;
        m_served.emplace(sender, &line);
        ++m_count[sender.first];
    }
    void Ask(Sender sender, WebLine& line) {
        if (auto [own, end] = m_served.equal_range(sender); own != end) {
            std::for_each(own, end, [](const auto& served) { served.second->isHurried = true; });
        } else if (HasRoom(sender.first)) {
            line.hasTurn = true;
            line.since = Now();
            Keep(sender, line);
        } else {
            const bool areGuestsInTheWay = sender.first == kStranger && m_count[kStranger] < kOfStrangers;
            m_hurried = std::min(m_hurried, areGuestsInTheWay ? kGuest : sender.first);
        }
    }
    // Nobody keeps a turn for long that somebody else could have.
    void Hurry() {
        for (auto& [sender, line] : m_served)
            line->isHurried |= sender.first >= m_hurried;
    }

private:
    static constexpr size_t kMost = 12, kOfGuests = 8, kOfStrangers = 2;

    bool HasRoom(Kind kind) const {
        const size_t guests = m_count[kGuest] + m_count[kStranger];
        return guests + m_count[kPlayer] < kMost && (kind == kPlayer || guests < kOfGuests)
               && (kind != kStranger || m_count[kStranger] < kOfStrangers);
    }

    std::multimap<Sender, WebLine*> m_served;
    size_t m_count[kNobody] = {};
    Kind m_hurried = kNobody;  // and whoever is less known
};
}

struct WebServer::Impl {
    Settings settings;
    int listener = -1;
    int bell[2] = {-1, -1};  // wakes the thread that reads and writes
    std::map<int64_t, WebLine> lines;
    int64_t lastLine = 0;
    // All others wait outside: half of the files that may be open are the database's.
    const size_t mostSockets = std::min<size_t>(2000, AllowOpenFiles(4096) / 2);
    bool isFull = false;  // so nobody is let in for a moment
    using Who = FairQueue::Who;
    std::map<size_t, Who> known;  // who has proven who they are
    std::thread courier;
    std::vector<std::thread> workers;

    std::mutex mutex;
    std::condition_variable waiting;
    bool stops = false;
    bool isDeserted = false;  // nobody hears an answer any more
    FairQueue requests;
    std::multimap<double, FairQueue::Job> resting;  // large ones, by when they wait for their turn again
    struct Done {
        int64_t line;
        std::string answer;
        size_t sent;
        bool ends;
        bool isKnown;
        int player;
        std::string token;
    };
    std::vector<Done> answers;

    ~Impl() {
        for (int file : {listener, bell[0], bell[1]})
            if (file >= 0)
                close(file);
        while (!lines.empty())
            Drop(lines.begin());
    }

    // Gives the port, or 0 when it is taken.
    int Listen(int port) {
        listener = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
        int yes = 1;
        setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
        sockaddr_in here{};
        here.sin_family = AF_INET;
        here.sin_port = htons(uint16_t(port));
        here.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof here;
        auto* address = reinterpret_cast<sockaddr*>(&here);
        if (bind(listener, address, size) != 0 || listen(listener, SOMAXCONN) != 0
            || getsockname(listener, address, &size) != 0 || pipe2(bell, O_NONBLOCK | O_CLOEXEC) != 0)
            return 0;
        return ntohs(here.sin_port);
    }

    void Ring() { [[maybe_unused]] ssize_t sent = write(bell[1], "", 1); }

    // The thread that reads and writes

    void Carry() {
        constexpr double kFarewell = 2;  // seconds for the last answers
        double end = 0;
        while (!end || (!lines.empty() && Now() < end)) {
            std::vector<pollfd> events = Wait();
            size_t i = 2;
            for (auto at = lines.begin(); at != lines.end(); ++i) {
                auto line = at++;
                if (IsLate(line->second) || (events[i].revents && !Attend(line->first, line->second)))
                    Drop(line);
            }
            SendAnswers();
            if (events[1].revents)
                Accept();
            GiveTurns();
            MakeRoom();
            if (!end && Stops()) {
                end = Now() + kFarewell;
                close(std::exchange(listener, -1));  // whoever comes next may have the port
            }
            if (end)
                DropIdle();
        }
        std::lock_guard lock(mutex);
        isDeserted = true;
    }

    bool IsLate(const WebLine& line) const {
        constexpr double kTurn = 5;
        double patience = line.hasTurn && line.isHurried ? std::min<double>(kTurn, settings.patience) : settings.patience;
        return !line.works && Now() - line.since > patience;
    }

    // Whose turns the line takes. Strangers are guests, too.
    Who PlayerOf(const WebLine& line) const {
        auto player = known.find(line.who);
        return player == known.end() ? Who{line.address, true} : player->second;
    }

    void GiveTurns() {
        Turns turns;
        std::vector<WebLine*> wait;
        for (auto& [number, line] : lines) {
            if (line.hasTurn)
                turns.Keep(SenderOf(line), line);
            else if (line.WantsTurn())
                wait.push_back(&line);
        }
        std::ranges::stable_sort(wait, {}, &WebLine::since);
        for (WebLine* line : wait)
            turns.Ask(SenderOf(*line), *line);
        turns.Hurry();
    }

    Turns::Sender SenderOf(const WebLine& line) const {
        if (!known.contains(line.who))
            return {Turns::kStranger, line.who};
        const Who player = PlayerOf(line);
        return {player.isGuest ? Turns::kGuest : Turns::kPlayer, player.name};
    }

    bool Stops() {
        std::lock_guard lock(mutex);
        return stops;
    }

    void DropIdle() {
        for (auto at = lines.begin(); at != lines.end();)
            if (auto line = at++; line->second.IsIdle())
                Drop(line);
    }

    std::vector<pollfd> Wait() {
        std::vector<pollfd> events{{bell[0], POLLIN, 0}, {isFull ? -1 : listener, POLLIN, 0}};
        for (const auto& [number, line] : lines) {
            int awaited = line.WantsTurn() ? POLLRDHUP : line.answer.empty() ? POLLIN : POLLOUT;
            events.push_back({line.works ? -1 : line.socket, short(awaited), 0});
        }
        constexpr int kLook = 500;  // milliseconds, for those who take too long
        poll(events.data(), events.size(), lines.empty() && !isFull ? -1 : kLook);
        isFull = false;
        char rings[64];
        while (read(bell[0], rings, sizeof rings) > 0) {
        }
        return events;
    }

    void Drop(std::map<int64_t, WebLine>::iterator line) {
        close(line->second.socket);
        lines.erase(line);
    }

    void Accept() {
        constexpr int kAtOnce = 200;  // those who are there already wait no longer
        for (int i = 0; i < kAtOnce; ++i) {
            int socket = lines.size() < mostSockets ? accept4(listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC) : -1;
            if (socket < 0) {
                bool hasRoom = lines.size() < mostSockets && errno != EMFILE && errno != ENFILE;
                isFull = !hasRoom && DropSlowest(kAtOnce, [](Claim claim) { return claim <= Claim::New; }) == 0;
                return;
            }
            int yes = 1;  // answers are small, and somebody waits for them
            setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
            auto line = lines.emplace(++lastLine, WebLine{socket, RequestReader(settings.largestBody), Now()}).first;
            if (!Receive(line->first, line->second))  // most have said all by now
                Drop(line);
        }
    }

    void MakeRoom() {
        auto waits = [now = Now()](const auto& entry) { return !entry.second.works && ClaimOf(entry.second, now) != Claim::New; };
        if (size_t count = size_t(std::ranges::count_if(lines, waits)); count > kMostLines)
            DropSlowest(count - kMostLines, [](Claim claim) { return claim != Claim::New; });
        size_t leaving = 0;
        for (const auto& [number, line] : lines)
            leaving += line.answer.size();
        while (leaving > kMostLeaving) {
            auto largest = std::ranges::max_element(lines, {}, [](const auto& entry) { return entry.second.answer.size(); });
            leaving -= largest->second.answer.size();
            Drop(largest);
        }
    }

    // To stay, the weakest first: who has come without a word, who has been served, who has come just now and will speak in a
    // moment. Others are on their way, each as long as it takes.
    enum class Claim { Silent, Served, New, Asks, IsAnswered };
    static Claim ClaimOf(const WebLine& line, double now) {
        constexpr double kFirstWord = 1;  // seconds
        if (!line.IsIdle())
            return Claim::IsAnswered;
        if (line.isDeaf)
            return Claim::Silent;
        if (line.reader.Head())
            return Claim::Asks;
        return line.who ? Claim::Served : now - line.since < kFirstWord ? Claim::New : Claim::Silent;
    }

    // Gives how many have gone. Nobody goes while their request is being worked out.
    size_t DropSlowest(size_t count, bool (*mayGo)(Claim)) {
        std::vector<std::tuple<Claim, double, int64_t>> slow;
        for (double now = Now(); const auto& [number, line] : lines)
            if (Claim claim = ClaimOf(line, now); !line.works && mayGo(claim))
                slow.emplace_back(claim, line.since, number);
        std::ranges::partial_sort(slow, slow.begin() + std::ptrdiff_t(std::min(count, slow.size())));
        slow.resize(std::min(count, slow.size()));
        std::erase_if(slow, [this](const auto& one) {
            auto line = lines.find(std::get<int64_t>(one));
            bool stays = (std::get<Claim>(one) == Claim::Served || std::get<Claim>(one) == Claim::New) && HasSpoken(line->second);
            if (!stays)
                Drop(line);
            return stays;
        });
        return slow.size();
    }

    // Their next word is here already, and will be read in a moment.
    static bool HasSpoken(const WebLine& line) {
        char first = 0;
        return recv(line.socket, &first, sizeof first, MSG_PEEK) > 0;
    }

    // False when the line has ended.
    bool Attend(int64_t number, WebLine& line) {
        if (line.WantsTurn())
            return false;  // it has left
        return line.answer.empty() ? Receive(number, line) : Send(number, line);
    }

    bool Receive(int64_t number, WebLine& line) {
        char bytes[64 << 10];
        ssize_t count = recv(line.socket, bytes, sizeof bytes, 0);
        if (count <= 0)
            return count < 0 && (errno == EAGAIN || errno == EINTR);
        if (line.isDeaf)
            return (line.sent += size_t(count)) < kMostInVain;
        if (line.reader.IsEmpty())
            line.since = Now();
        return Read(number, line, {bytes, size_t(count)});
    }

    bool Read(int64_t number, WebLine& line, std::string_view arrived) {
        int status = line.reader.Read(arrived);
        if (const WebRequest* head = line.reader.Head()) {
            line.who = WhoseIs(number, *head);
            line.address = Hash(head->Address());
        }
        if (status == RequestReader::kMore)
            return true;
        if (status == RequestReader::kGoOn)
            return Answer(number, line, "HTTP/1.1 100 Continue\r\n\r\n", false);
        WebRequest request = line.reader.Take();
        if (status != RequestReader::kWhole) {
            request.isLast = true;
            return Answer(number, line, Write({"", "", status}, request), true);
        }
        std::lock_guard lock(mutex);
        if (stops)
            return false;
        line.works = true;
        requests.Add({number, line.socket, PlayerOf(line), std::move(request)});
        waiting.notify_one();
        return true;
    }

    // Of who doesn't say, each line is another.
    size_t WhoseIs(int64_t number, const WebRequest& head) const {
        std::string player = head.Header(settings.player);
        return Hash(player.empty() ? std::to_string(number) : player);
    }

    // Never 0
    static size_t Hash(const std::string& name) { return std::hash<std::string>()(name) | 1; }

    bool Answer(int64_t number, WebLine& line, std::string answer, bool ends, size_t sent = 0) {
        line.works = line.hasTurn = false;
        line.since = Now();
        line.answer = std::move(answer);
        line.sent = sent;
        line.ends = ends;
        return Send(number, line);
    }

    // False when the line has ended.
    static bool SendMore(int socket, const std::string& answer, size_t& sent) {
        if (sent == answer.size())
            return true;
        ssize_t count = send(socket, answer.data() + sent, answer.size() - sent, MSG_NOSIGNAL);
        if (count < 0)
            return errno == EAGAIN || errno == EINTR;
        sent += size_t(count);
        return true;
    }

    bool Send(int64_t number, WebLine& line) {
        if (!SendMore(line.socket, line.answer, line.sent))
            return false;
        if (line.sent < line.answer.size())
            return true;
        std::string().swap(line.answer);  // it may have been long
        line.since = Now();
        if (!line.ends)
            return Read(number, line, {});  // perhaps the next request is there already
        // Closed at once, the line would be torn under an answer that hasn't been read.
        line.isDeaf = true;
        line.sent = 0;
        return shutdown(line.socket, SHUT_WR) == 0;
    }

    void SendAnswers() {
        std::vector<Done> done;
        {
            std::lock_guard lock(mutex);
            done.swap(answers);
        }
        for (Done& one : done)
            if (auto line = lines.find(one.line); line != lines.end()) {
                if (one.isKnown)
                    Know(one.token.empty() ? line->second.who : Hash(one.token),
                         one.player ? Who{size_t(one.player), false} : Who{line->second.address, true});
                if (!Answer(one.line, line->second, std::move(one.answer), one.ends, one.sent))
                    Drop(line);
            }
    }

    // When there are too many, whoever adds one more is forgotten first. Their next word is as good.
    void Know(size_t token, Who player) {
        constexpr size_t kMost = 100000;
        if (known.size() >= kMost && ForgetAll(player) == 0)
            known.clear();
        known[token] = player;
    }
    size_t ForgetAll(Who player) {
        return std::erase_if(known, [=](const auto& entry) { return entry.second == player; });
    }

    // The threads that work

    std::optional<FairQueue::Job> Take() {
        for (; !resting.empty() && resting.begin()->first <= Now(); resting.erase(resting.begin()))
            requests.AddAgain(std::move(resting.begin()->second));
        return requests.Take();
    }

    void Work() {
        constexpr int kBehindTheCourier = 5;
        setpriority(PRIO_PROCESS, 0, kBehindTheCourier);  // of this thread: on a small machine all lines would wait for it
        std::unique_lock lock(mutex);
        while (true) {
            std::optional<FairQueue::Job> job;
            while (!(job = Take()) && !(stops && requests.IsEmpty() && resting.empty()))
                if (resting.empty())
                    waiting.wait(lock);
                else
                    waiting.wait_for(lock, std::chrono::duration<double>(resting.begin()->first - Now()));
            if (!job)
                return waiting.notify_all();  // nor will there be for anybody else
            if (!requests.IsEmpty())
                waiting.notify_one();  // perhaps there is something for another hand, too
            if (isDeserted && settings.onlyLooks(job->request)) {
                requests.Done(*job, 0);
                continue;
            }
            lock.unlock();
            const double begun = Worked();
            WebAnswer answer = settings.answer(job->request);
            if (answer.isLarge) {
                lock.lock();
                requests.Done(*job, Worked() - begun);
                resting.emplace(Now() + answer.rest, std::move(*job));
                waiting.notify_one();
                continue;
            }
            Done done{job->line, "", 0, job->request.isLast || answer.breaksOff, answer.isKnown, answer.player, answer.token};
            done.answer = Write(std::move(answer), job->request);
            SendMore(job->socket, done.answer, done.sent);  // long ones would keep all lines waiting
            lock.lock();
            requests.Done(*job, Worked() - begun);
            answers.push_back(std::move(done));
            Ring();
        }
    }
};

WebServer::WebServer() = default;
WebServer::~WebServer() { Stop(); }

bool WebServer::Listen(int port) {
    Stop();
    m_impl = std::make_unique<Impl>();
    m_port = m_impl->Listen(port);
    return m_port != 0;
}

void WebServer::Serve(const Settings& settings) {
    m_impl->settings = settings;
    m_impl->courier = std::thread([this] { m_impl->Carry(); });
    for (int i = 0; i < kWorkers; ++i)
        m_impl->workers.emplace_back([this] { m_impl->Work(); });
}

void WebServer::Stop() {
    if (!m_impl)
        return;
    {
        std::lock_guard lock(m_impl->mutex);
        m_impl->stops = true;
    }
    m_impl->waiting.notify_all();
    m_impl->Ring();
    for (std::thread& worker : m_impl->workers)
        worker.join();
    if (m_impl->courier.joinable())
        m_impl->courier.join();
    m_impl = nullptr;
}
