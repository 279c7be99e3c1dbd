#include "engine/net/Http.h"

#include <curl/curl.h>
#include <zlib.h>

#include <atomic>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/core/Log.h"

struct HttpJob {
    HttpRequest request;
    HttpAnswer answer;
    std::function<void(const HttpAnswer&)> callback;  // main thread only
    std::atomic<bool> aborted = false;
    std::atomic<bool> done = false;
    curl_slist* headers = nullptr;
};

using Job = std::shared_ptr<HttpJob>;

static bool Pack(std::string& body) {
    constexpr int kGzip = 16;
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_COMPRESSION, Z_DEFLATED, MAX_WBITS + kGzip, MAX_MEM_LEVEL, Z_DEFAULT_STRATEGY) != Z_OK)
        return false;
    std::string packed(deflateBound(&stream, body.size()), 0);
    stream.next_in = reinterpret_cast<Bytef*>(body.data());
    stream.avail_in = uInt(body.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = uInt(packed.size());
    bool whole = deflate(&stream, Z_FINISH) == Z_STREAM_END;
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    if (whole)
        body = std::move(packed);
    return whole;
}

namespace {
// One thread that drives all transfers, and the two lists through which it and the game meet.
class Courier {
public:
    Courier() : m_multi(curl_multi_init()), m_thread([this] { Run(); }) {}
    ~Courier() {
        m_stop = true;
        curl_multi_wakeup(m_multi);
        m_thread.join();
        curl_multi_cleanup(m_multi);
    }
    void Send(Job job) {
        ++m_running;
        std::lock_guard lock(m_mutex);
        m_waiting.push_back(std::move(job));
        curl_multi_wakeup(m_multi);
    }
    std::vector<Job> TakeFinished() {
        std::lock_guard lock(m_mutex);
        m_running -= int(m_finished.size());
        return std::exchange(m_finished, {});
    }
    int Running() const { return m_running; }

private:
    void Run() {
        // Servers keep few lines open at once: a request beyond them would wait until another line is given up.
        curl_multi_setopt(m_multi, CURLMOPT_MAX_HOST_CONNECTIONS, 6L);
        std::vector<std::pair<CURL*, Job>> transfers;
        while (!m_stop) {
            for (Job& job : TakeWaiting())
                transfers.emplace_back(Begin(*job), job);
            int running = 0;
            curl_multi_perform(m_multi, &running);
            std::erase_if(transfers, [&](auto& transfer) { return transfer.second->aborted && End(transfer, CURLE_ABORTED_BY_CALLBACK); });
            int left = 0;
            while (CURLMsg* message = curl_multi_info_read(m_multi, &left)) {
                if (message->msg != CURLMSG_DONE)
                    continue;
                CURL* handle = message->easy_handle;
                CURLcode result = message->data.result;
                std::erase_if(transfers, [&](auto& transfer) { return transfer.first == handle && End(transfer, result); });
            }
            curl_multi_poll(m_multi, nullptr, 0, 1000, nullptr);
        }
        for (auto& transfer : transfers)
            End(transfer, CURLE_ABORTED_BY_CALLBACK);
    }

    std::vector<Job> TakeWaiting() {
        std::lock_guard lock(m_mutex);
        return std::exchange(m_waiting, {});
    }

    static size_t Receive(char* data, size_t size, size_t count, void* to) {
        auto* job = static_cast<HttpJob*>(to);
        if (job->answer.body.size() + size * count > job->request.limit)
            return 0;
        job->answer.body.append(data, size * count);
        return size * count;
    }

    CURL* Begin(HttpJob& job) {
        CURL* handle = curl_easy_init();
        HttpRequest& request = job.request;
        if (request.pack && Pack(request.body))
            request.headers.push_back("Content-Encoding: gzip");
        for (const std::string& header : request.headers)
            job.headers = curl_slist_append(job.headers, header.c_str());
        curl_easy_setopt(handle, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        if (request.url.starts_with("http:"))
            curl_easy_setopt(handle, CURLOPT_PROXY, "");  // plain text stays on this machine, and its own server is there
        curl_easy_setopt(handle, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, job.headers);
        if (request.method != "GET") {
            curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body.data());
            curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body.size()));
        }
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, long(request.timeout * 1000));
        curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);  // nobody waits for a name that is still being looked up
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &Receive);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, &job);
        curl_multi_add_handle(m_multi, handle);
        return handle;
    }

    bool End(std::pair<CURL*, Job>& transfer, CURLcode result) {
        auto& [handle, job] = transfer;
        long status = 0;
        curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        job->answer.status = result == CURLE_OK ? int(status) : 0;
        if (result != CURLE_OK)
            job->answer.error = curl_easy_strerror(result);
        curl_multi_remove_handle(m_multi, handle);
        curl_easy_cleanup(handle);
        curl_slist_free_all(std::exchange(job->headers, nullptr));
        std::lock_guard lock(m_mutex);
        m_finished.push_back(job);
        return true;
    }

    CURLM* m_multi;
    std::mutex m_mutex;
    std::vector<Job> m_waiting;
    std::vector<Job> m_finished;
    std::atomic<bool> m_stop = false;
    std::atomic<int> m_running = 0;
    std::thread m_thread;
};
}

static std::unique_ptr<Courier> s_courier;

void Http::Request::Abort() {
    if (m_job)
        m_job->aborted = true;
}

bool Http::Request::Running() const { return m_job && !m_job->aborted && !m_job->done; }

// Plain text never leaves this machine.
bool Http::IsAllowed(const std::string& url) {
    if (url.starts_with("https://"))
        return true;
    for (const char* local : {"http://127.0.0.1", "http://localhost", "http://[::1]"}) {
        size_t end = std::string_view(local).size();
        if (url.starts_with(local) && (url.size() == end || url[end] == ':' || url[end] == '/'))
            return url.find('@') == std::string::npos || url.find('@') > url.find('/', end);
    }
    return false;
}

Http::Request Http::Send(HttpRequest request, std::function<void(const HttpAnswer&)> callback) {
    if (!s_courier)
        s_courier = std::make_unique<Courier>();
    auto job = std::make_shared<HttpJob>();
    if (!IsAllowed(request.url)) {
        LogWarn("a request to an unprotected address was not sent");
        request.url = "https://[::1]:1/";  // fails as an unreachable server does
    }
    job->request = std::move(request);
    job->callback = std::move(callback);
    s_courier->Send(job);
    Request handle;
    handle.m_job = job;
    return handle;
}

void Http::Step() {
    if (!s_courier || s_courier->Running() == 0)
        return;
    for (const Job& job : s_courier->TakeFinished()) {
        job->done = true;
        auto callback = std::exchange(job->callback, nullptr);
        if (callback && !job->aborted)
            Guard("answer of " + job->request.url.substr(0, job->request.url.find('?')), [&] { callback(job->answer); });
    }
}

int Http::Running() { return s_courier ? s_courier->Running() : 0; }

void Http::Close() { s_courier = nullptr; }
