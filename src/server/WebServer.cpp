#include "server/WebServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"

constexpr size_t kMostLines = 400;
constexpr size_t kMostHeld = 128 << 20;  // bytes that are still arriving or leaving
constexpr int kWorkers = 8;

static double Now() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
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
    return head + "Content-Length: " + std::to_string(length) + "\r\n\r\n" + answer.body;
}

// Lines

namespace {
struct WebLine {
    int socket;
    RequestReader reader;
    double since;             // what it does now, it does since then
    std::string answer = {};  // on its way
    size_t sent = 0;
    bool works = false;       // its request is being worked out
    bool ends = false;        // with this answer
    bool isDeaf = false;      // what still comes leads nowhere

    bool IsIdle() const { return !works && answer.empty(); }
};
}

struct WebServer::Impl {
    Settings settings;
    int listener = -1;
    int bell[2] = {-1, -1};  // wakes the thread that reads and writes
    std::map<int64_t, WebLine> lines;
    int64_t lastLine = 0;
    std::thread courier;
    std::vector<std::thread> workers;

    std::mutex mutex;
    std::condition_variable waiting;
    bool stops = false;
    std::deque<std::pair<int64_t, WebRequest>> requests;
    struct Done {
        int64_t line;
        std::string answer;
        bool ends;
    };
    std::vector<Done> answers;

    ~Impl() {
        for (int file : {listener, bell[0], bell[1]})
            if (file >= 0)
                close(file);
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
                bool isLate = !line->second.works && Now() - line->second.since > settings.patience;
                if (isLate || (events[i].revents && !Attend(line->first, line->second)))
                    Drop(line);
            }
            SendAnswers();
            if (events[1].revents)
                Accept();
            MakeRoom();
            if (!end && Stops())
                end = Now() + kFarewell;
            if (end)
                DropIdle();
        }
        while (!lines.empty())
            Drop(lines.begin());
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
        std::vector<pollfd> events{{bell[0], POLLIN, 0}, {listener, POLLIN, 0}};
        for (const auto& [number, line] : lines)
            events.push_back({line.works ? -1 : line.socket, short(line.answer.empty() ? POLLIN : POLLOUT), 0});
        constexpr int kLook = 500;  // milliseconds, for those who take too long
        poll(events.data(), events.size(), lines.empty() ? -1 : kLook);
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
        int socket;
        while ((socket = accept4(listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0) {
            int yes = 1;  // answers are small, and somebody waits for them
            setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
            lines.emplace(++lastLine, WebLine{socket, RequestReader(settings.largestBody), Now()});
        }
        if (errno == EMFILE || errno == ENFILE)
            DropSlowest();
    }

    void MakeRoom() {
        auto held = [this] {
            size_t bytes = 0;
            for (const auto& [number, line] : lines)
                bytes += line.reader.Size() + line.answer.size();
            return bytes;
        };
        while ((lines.size() > kMostLines || held() > kMostHeld) && DropSlowest()) {
        }
    }

    bool DropSlowest() {
        auto slowest = lines.end();
        for (auto line = lines.begin(); line != lines.end(); ++line)
            if (!line->second.works && (slowest == lines.end() || line->second.since < slowest->second.since))
                slowest = line;
        if (slowest == lines.end())
            return false;
        Drop(slowest);
        return true;
    }

    // False when the line has ended.
    bool Attend(int64_t number, WebLine& line) {
        return line.answer.empty() ? Receive(number, line) : Send(number, line);
    }

    bool Receive(int64_t number, WebLine& line) {
        char bytes[64 << 10];
        ssize_t count = recv(line.socket, bytes, sizeof bytes, 0);
        if (count <= 0)
            return count < 0 && (errno == EAGAIN || errno == EINTR);
        if (line.isDeaf)
            return true;
        if (line.reader.IsEmpty())
            line.since = Now();
        return Read(number, line, {bytes, size_t(count)});
    }

    bool Read(int64_t number, WebLine& line, std::string_view arrived) {
        int status = line.reader.Read(arrived);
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
        requests.emplace_back(number, std::move(request));
        waiting.notify_one();
        return true;
    }

    bool Answer(int64_t number, WebLine& line, std::string answer, bool ends) {
        line.works = false;
        line.since = Now();
        line.answer = std::move(answer);
        line.sent = 0;
        line.ends = ends;
        return Send(number, line);
    }

    bool Send(int64_t number, WebLine& line) {
        size_t left = line.answer.size() - line.sent;
        ssize_t count = send(line.socket, line.answer.data() + line.sent, left, MSG_NOSIGNAL);
        if (count < 0)
            return errno == EAGAIN || errno == EINTR;
        line.sent += size_t(count);
        if (line.sent < line.answer.size())
            return true;
        line.answer.clear();
        line.since = Now();
        if (!line.ends)
            return Read(number, line, {});  // perhaps the next request is there already
        // Closed at once, the line would be torn under an answer that hasn't been read.
        line.isDeaf = true;
        return shutdown(line.socket, SHUT_WR) == 0;
    }

    void SendAnswers() {
        std::vector<Done> done;
        {
            std::lock_guard lock(mutex);
            done.swap(answers);
        }
        for (Done& one : done)
            if (auto line = lines.find(one.line); line != lines.end())
                if (!Answer(one.line, line->second, std::move(one.answer), one.ends))
                    Drop(line);
    }

    // The threads that work

    void Work() {
        std::unique_lock lock(mutex);
        while (true) {
            waiting.wait(lock, [this] { return stops || !requests.empty(); });
            if (requests.empty())
                return;
            auto [line, request] = std::move(requests.front());
            requests.pop_front();
            lock.unlock();
            WebAnswer answer = settings.answer(request);
            std::string bytes = Write(answer, request);
            lock.lock();
            answers.push_back({line, std::move(bytes), request.isLast || answer.breaksOff});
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
