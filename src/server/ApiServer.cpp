#include "server/ApiServer.h"

#include <httplib.h>

#include <ctime>
#include <functional>
#include <map>
#include <mutex>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Record.h"
#include "server/Accounts.h"

constexpr size_t kLargestRequest = 8 << 20;

// What requests carry. Each path reads the fields that it needs.
struct Asked {
    int userid = 0;
    int module_id = 0;
    std::string scene;
    std::string receive_code;
    int is_reload_data = 0;
    int id = 0;
    std::string sdk_id, sdk_token, nickname;
    RECORD(Asked, userid, module_id, scene, receive_code, is_reload_data, id, sdk_id, sdk_token, nickname);
};

struct SignedIn {
    int userid = 0;
    std::string nickname, avatar;
    int level = 0, app_svip_level_dateline = 0;
    int64_t last_login_time = 0;
    std::string appkey, uuid, accesstoken;
    int64_t expires = 0;
    std::string drivers, version, platformOS, sdk_id;
    RECORD(SignedIn, userid, nickname, avatar, level, app_svip_level_dateline, last_login_time, appkey, uuid, accesstoken,
           expires, drivers, version, platformOS, sdk_id);
};

// One timed event of the calendar file: its runs begin so many days from now, midnight UTC.
struct PlannedEvent {
    int activity_number = 0;
    std::string description;
    std::vector<int> days;
    std::string activity_param;
    int scope = 1;
    RECORD(PlannedEvent, activity_number, description, days, activity_param, scope);
};
struct Calendar {
    std::vector<PlannedEvent> events;
    RECORD(Calendar, events);
};

struct ApiServer::Impl {
    using Call = std::function<std::string(const httplib::Request&, const Asked&, const Accounts::User&)>;
    enum Right { Anybody, Player };

    httplib::Server server;
    std::thread thread;
    ServerSettings settings;
    Accounts accounts;
    int port = 0;
    std::mutex mutex;
    std::map<std::string, Fault> faults;

    static std::string Good(const std::string& data) { return R"({"error":0,"msg":"","data":)" + data + "}"; }
    static std::string Refused(const std::string& why) {
        JsonWriter json;
        json.Put(std::string_view(why));
        return R"({"error":1,"msg":)" + json.Text() + R"(,"data":null})";
    }

    // A file that designers edit, as it stands; an empty list when it is missing.
    std::string File(const std::string& name) const {
        std::string text;
        return ReadFile(settings.content + "/" + name, text) ? text : "[]";
    }

    // The request's key and digest show that it comes from the game.
    bool IsGame(const httplib::Request& request) const {
        std::string digest = Md5(request.get_header_value("timestamp") + Md5(settings.appkey + settings.appSecret));
        return SameSecret(request.get_header_value("apptoken"), digest) && request.get_header_value("appkey") == settings.appkey;
    }

    std::string SignIn(const httplib::Request& request, const Asked& asked) {
        if (!IsGame(request))
            return Refused("unknown app");
        if (asked.sdk_id.empty() || !SameSecret(asked.sdk_token, Hmac(settings.platformSecret, asked.sdk_id)))
            return Refused("unknown account");
        SignedIn answer;
        answer.accesstoken = RandomHex(24);
        std::string name = asked.nickname.empty() ? "Player" : asked.nickname;
        Accounts::User user = accounts.SignIn(asked.sdk_id, name, answer.accesstoken);
        if (user.id == 0)
            return Refused("the account can't be kept");
        answer.userid = user.id;
        answer.nickname = user.nickname;
        answer.last_login_time = user.lastLogin;
        answer.expires = user.lastLogin + 30 * 86400;
        answer.appkey = settings.appkey;
        answer.uuid = request.get_header_value("uuid");
        answer.drivers = request.get_header_value("drivers");
        answer.version = request.get_header_value("version");
        answer.platformOS = request.get_header_value("platformOS");
        answer.sdk_id = asked.sdk_id;
        return Good(ToJson(answer));
    }

    std::string SaveProgress(const Asked& asked, const Accounts::User& user) {
        if (asked.userid != user.id)
            return Refused("not your progress");
        JsonReader json(asked.scene);
        if (json.Peek() != JsonReader::BeginObject)
            return Refused("no progress");
        return accounts.SaveProgress(user.id, asked.scene) ? Good("{}") : Refused("the progress can't be kept");
    }

    std::string ReadProgress(const Asked& asked, const Accounts::User& user) {
        if (asked.userid != user.id)
            return Refused("not your progress");
        std::string document = accounts.Progress(user.id);
        return Good(document.empty() ? R"({"list":[]})" : R"({"list":[{"module_id":1,"scene":)" + document + "}]}");
    }

    std::string Events() const {
        Rec<Calendar> calendar = FromJson<Calendar>(R"({"events":)" + File("events.json") + "}");
        if (!calendar)
            return Refused("no calendar");
        int64_t today = std::time(nullptr) / 86400 * 86400;
        JsonWriter json;
        json.BeginObject();
        json.Key("list");
        json.BeginArray();
        for (const PlannedEvent& event : calendar->events) {
            std::vector<std::string> times;
            for (int day : event.days)
                times.push_back(ToText(today + day * 86400));
            json.BeginObject();
            json.Key("activity_number");
            json.Put(int64_t(event.activity_number));
            json.Key("id");
            json.Put(int64_t(event.activity_number));
            json.Key("description");
            json.Put(std::string_view(event.description));
            json.Key("is_always_valid");
            json.Put(int64_t(0));
            json.Key("activity_time");
            json.Put(std::string_view(Join(times, ",")));
            json.Key("status");
            json.Put(int64_t(1));
            json.Key("activity_param");
            json.Put(std::string_view(event.activity_param));
            json.Key("scope");
            json.Put(int64_t(event.scope));
            json.EndObject();
        }
        json.EndArray();
        json.EndObject();
        return Good(json.Text());
    }

    void Path(const std::string& path, Right right, Call call) {
        server.Post("/" + path, [=, this](const httplib::Request& request, httplib::Response& response) {
            if (Breaks(path, response))
                return;
            Rec<Asked> asked = request.body.empty() ? std::make_shared<Asked>() : FromJson<Asked>(request.body);
            Accounts::User user = right == Player ? accounts.Find(request.get_header_value("accesstoken")) : Accounts::User();
            std::string answer = !asked                              ? Refused("not understood")
                               : right == Player && user.id == 0 ? Refused("sign in first")
                                                                     : call(request, *asked, user);
            response.set_content(answer, "application/json");
        });
    }

    bool Breaks(const std::string& path, httplib::Response& response) {
        Fault fault;
        {
            std::lock_guard lock(mutex);
            auto at = faults.find(path);
            if (at == faults.end() || at->second.times-- <= 0)
                return false;
            fault = at->second;
        }
        std::this_thread::sleep_for(std::chrono::duration<float>(fault.delay));
        if (fault.drop)
            response.set_content_provider(1000, "application/json", [](size_t, size_t, httplib::DataSink&) { return false; });
        else if (fault.status)
            response.status = fault.status;
        else if (!fault.body.empty())
            response.set_content(fault.body, "application/json");
        else
            return false;
        return true;
    }

    void AddPaths() {
        auto nothing = [](auto&&...) { return Good("{}"); };
        auto time = [](auto&&...) { return Good(R"({"current_time":)" + ToText(int64_t(std::time(nullptr))) + "}"); };
        auto list = [this](const std::string& file) {
            return [this, file](auto&&...) { return Good(R"({"list":)" + File(file) + "}"); };
        };
        Path("v1/index/getCurrentTime", Anybody, time);
        Path("v1/index/version", Anybody, [this](auto&&...) {
            return Good(R"({"version":")" + settings.version + R"(","version_status":0})");
        });
        Path("v2/token/oauth", Anybody, [this](const httplib::Request& r, const Asked& a, auto&) { return SignIn(r, a); });
        Path("v1/UserGameProgress/index", Player, [this](auto&, const Asked& a, const Accounts::User& u) { return ReadProgress(a, u); });
        Path("v1/UserGameProgress/add", Player, [this](auto&, const Asked& a, const Accounts::User& u) { return SaveProgress(a, u); });
        Path("v2/Activity/index", Player, [this](auto&&...) { return Events(); });
        Path("v1/account/vipnew", Anybody, list("prices.json"));
        Path("v1/AdAdjust/index", Player, [this](auto&&...) {
            return Good(R"({"list":)" + File("videos.json") + R"(,"is_vip":0,"current_real_frequency_param":0})");
        });
        Path("v1/user/index", Player, [](auto&&...) { return Good(R"({"is_test":0})"); });
        Path("v1/user/isFirstLogin", Player, [](auto&&...) { return Good(R"({"is_first_login":2})"); });
        Path("v1/user/onlineOrOffline", Player, nothing);
        Path("v1/account/add", Player, nothing);
        Path("v1/user/cancelAccount", Player, [this](auto&, auto&, const Accounts::User& u) {
            accounts.Delete(u.id);
            return Good("{}");
        });
        Path("/v2/message/index", Anybody, [this](auto&&...) { return Good(File("news.json")); });
    }
};

ApiServer::ApiServer() : m_impl(std::make_unique<Impl>()) {}
ApiServer::~ApiServer() { Stop(); }

bool ApiServer::Start(const ServerSettings& settings) {
    Impl& impl = *m_impl;
    impl.settings = settings;
    if (!impl.accounts.Open(settings.database)) {
        LogWarn("the server can't open %s", settings.database.c_str());
        return false;
    }
    impl.server.set_payload_max_length(kLargestRequest);
    impl.server.set_tcp_nodelay(true);  // answers are small, and somebody waits for them
    impl.AddPaths();
    constexpr const char* kHere = "127.0.0.1";
    impl.port = settings.port ? (impl.server.bind_to_port(kHere, settings.port) ? settings.port : -1)
                              : impl.server.bind_to_any_port(kHere);
    if (impl.port <= 0) {
        LogWarn("the server's port is taken");
        return false;
    }
    impl.thread = std::thread([&impl] { impl.server.listen_after_bind(); });
    // Stopping a server that hasn't begun to listen would have no effect.
    while (!impl.server.is_running())
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    return true;
}

void ApiServer::Stop() {
    m_impl->server.stop();
    if (m_impl->thread.joinable())
        m_impl->thread.join();
}

std::string ApiServer::Address() const { return "http://127.0.0.1:" + std::to_string(m_impl->port) + "/"; }

void ApiServer::Break(const std::string& path, const Fault& fault) {
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults[path] = fault;
}

void ApiServer::Mend() {
    std::lock_guard lock(m_impl->mutex);
    m_impl->faults.clear();
}
