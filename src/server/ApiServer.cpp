#include "server/ApiServer.h"

#include <httplib.h>

#include <condition_variable>
#include <ctime>
#include <map>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "server/Api.h"

constexpr size_t kLargestRequest = 8 << 20;
constexpr const char* kHere = "127.0.0.1";

int64_t Api::Now() const { return settings.now ? settings.now() : std::time(nullptr); }

int64_t Api::Born() {
    Query born(database, "SELECT born FROM server");
    return born.Next() ? born.Number(0) : 0;
}

std::string Api::File(const std::string& name) const {
    std::string path = settings.content + "/" + name, text;
    if (!ReadFile(path, text))
        LogWarn("%s is missing", path.c_str());
    else if (JsonReader(text).Peek() != JsonReader::BeginArray)
        LogWarn("%s has a mistake: it should be a list", path.c_str());
    else
        return text;
    return "[]";
}

ApiAnswer Good(const JsonText& data) { return {R"({"error":0,"msg":"","data":)" + data.text + "}"}; }

ApiAnswer Refused(const Refusal& refusal) {
    JsonWriter json;
    json.Put(std::string_view(refusal.msg));
    return {R"({"error":)" + ToText(refusal.error) + R"(,"msg":)" + json.Text() + R"(,"data":null})"};
}

struct ApiServer::Impl {
    std::unique_ptr<Api> api;
    std::unique_ptr<httplib::Server> server;
    std::thread thread;
    int port = 0;
    std::mutex mutex;
    std::condition_variable ending;
    bool ends = false;
    std::map<std::string, Fault> faults;

    // Each path as a pattern, for the requests of its method.
    void AddPath(const ApiPath& path) {
        auto answer = [this, &path](const httplib::Request& request, httplib::Response& response) {
            if (!Breaks(path.path, response))
                Serve(path, request, response);
        };
        std::string pattern = "/" + path.path;
        if (path.method == "POST")
            server->Post(pattern, answer);
        else if (path.method == "PUT")
            server->Put(pattern, answer);
        else
            server->Get(pattern, answer);
    }

    void Serve(const ApiPath& path, const httplib::Request& request, httplib::Response& response) {
        ApiCall call{*api, {}, request.body, request.matches.size() > 1 ? request.matches[1].str() : "",
                     [&](const char* name) { return request.get_header_value(name); }};
        ApiAnswer answer;
        try {
            api->database.Transaction([&] {
                Admit(path.needs, call);
                answer = path.answer(call);
            });
        } catch (const Refusal& refusal) {
            answer = Refused(refusal);
        } catch (const std::exception& error) {
            LogWarn("%s: %s", path.path.c_str(), error.what());
            answer = Refused({"the server is in trouble"});
            answer.status = 500;
        }
        response.status = answer.status;
        response.set_content(answer.body, answer.type);
    }

    void Admit(int needs, ApiCall& call) const {
        const ServerSettings& settings = api->settings;
        std::string digest = Md5(call.header("timestamp") + Md5(settings.appkey + settings.appSecret));
        if (needs & kGame && (!SameSecret(call.header("apptoken"), digest) || call.header("appkey") != settings.appkey))
            throw Refusal{"unknown app"};
        if (needs & kPlayer) {
            call.player = api->accounts.Find(call.header("accesstoken"), api->Now());
            if (call.player.id == 0)
                throw Refusal{"sign in first"};
        }
    }

    bool Breaks(const std::string& path, httplib::Response& response) {
        Fault fault;
        {
            std::unique_lock lock(mutex);
            auto at = faults.find(path);
            if (at == faults.end() || at->second.times-- <= 0)
                return false;
            fault = at->second;
            ending.wait_for(lock, std::chrono::duration<float>(fault.delay), [this] { return ends; });
        }
        if (fault.drop)
            response.set_content_provider(1000, "application/json",
                                          [](size_t, size_t, httplib::DataSink&) { return false; });
        else if (fault.status)
            response.status = fault.status;
        else if (!fault.body.empty())
            response.set_content(fault.body, "application/json");
        else
            return false;
        return true;
    }
};

ApiServer::ApiServer() : m_impl(std::make_unique<Impl>()) {}
ApiServer::~ApiServer() { Stop(); }

bool ApiServer::Start(const ServerSettings& settings) {
    Stop();
    Impl& impl = *m_impl;
    impl.ends = false;
    impl.api = std::make_unique<Api>();
    impl.api->settings = settings;
    try {
        impl.api->database.Open(settings.database);
    } catch (const std::exception& error) {
        LogWarn("the server can't use %s: %s", settings.database.c_str(), error.what());
        return false;
    }
    impl.server = std::make_unique<httplib::Server>();
    impl.server->set_payload_max_length(kLargestRequest);
    impl.server->set_tcp_nodelay(true);  // answers are small, and somebody waits for them
    for (const ApiPath& path : ApiPaths::All())
        impl.AddPath(path);
    impl.port = settings.port ? (impl.server->bind_to_port(kHere, settings.port) ? settings.port : -1)
                              : impl.server->bind_to_any_port(kHere);
    if (impl.port <= 0) {
        LogWarn("the server's port is taken");
        return false;
    }
    impl.api->address = Address();
    impl.thread = std::thread([&impl] { impl.server->listen_after_bind(); });
    // Stopping a server that hasn't begun to listen would have no effect.
    while (!impl.server->is_running())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return true;
}

void ApiServer::Stop() {
    if (!m_impl->thread.joinable())
        return;
    {
        std::lock_guard lock(m_impl->mutex);
        m_impl->ends = true;
    }
    m_impl->ending.notify_all();
    m_impl->server->stop();
    m_impl->thread.join();
}

int ApiServer::Port() const { return m_impl->port; }

std::string ApiServer::Address() const { return "http://127.0.0.1:" + std::to_string(m_impl->port) + "/"; }

void ApiServer::Break(const std::string& path, const Fault& fault) {
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults[path] = fault;
}

void ApiServer::Mend() {
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults.clear();
}
