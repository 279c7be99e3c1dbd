#include "game/net/NetManager.h"

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"

static std::string s_address;

PhoneInfo& PhoneInfo::Instance() {
    static PhoneInfo info;
    return info;
}

void NetManager::SetServer(std::string address, std::string appkey, std::string appSecret) {
    s_address = std::move(address);
    PhoneInfo::Instance().appkey = std::move(appkey);
    PhoneInfo::Instance().app_secret = std::move(appSecret);
}

std::vector<std::string> NetManager::Headers() {
    PhoneInfo& phone = PhoneInfo::Instance();
    phone.timestamp = ToText(Clock::Now());
    std::string digest = Md5(phone.timestamp + Md5(phone.appkey + phone.app_secret));
    std::vector<std::string> headers{"appkey: " + phone.appkey,       "timestamp: " + phone.timestamp, "apptoken: " + digest,
                                     "platformOS: " + phone.platform, "drivers: " + phone.drivers,     "packageName: " + phone.packageName,
                                     "uuid: " + phone.uuid,           "version: " + phone.version,     "country: " + phone.country,
                                     "Content-Type: application/json"};
    if (CommondInfo::loginInfo && !CommondInfo::loginInfo->accesstoken.empty())
        headers.push_back("accesstoken: " + CommondInfo::loginInfo->accesstoken);
    return headers;
}

struct AnswerHead {
    int error = -1;
    RECORD(AnswerHead, error);
};

Http::Request NetManager::Send(const std::string& path, const std::string& body, Callback callback) {
    HttpRequest request;
    request.url = s_address + path;
    request.headers = Headers();
    request.body = body;
    return Http::Send(std::move(request), [callback = std::move(callback), path](const HttpAnswer& answer) {
        Rec<AnswerHead> head = answer.Good() ? FromJson<AnswerHead>(answer.body) : nullptr;
        NetResult result = !head ? NetResult::Unreachable : head->error == 0 ? NetResult::Good : NetResult::Refused;
        if (result != NetResult::Good)
            LogInfo("%s: status %d %s", path.c_str(), answer.status, answer.error.c_str());
        if (callback)
            callback(result, answer.body);
    });
}

struct LoginUserInfo {
    int userid = 0;
    std::string sdk_id, sdk_token, device_token, nickname;
    RECORD(LoginUserInfo, userid, sdk_id, sdk_token, device_token, nickname);
};

void NetManager::LoginRequestUserData(std::function<void(NetResult, Rec<LoginInfo>)> callback) {
    LoginUserInfo body;
    body.userid = CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0;
    if (CommondInfo::vekUserInfo) {
        body.sdk_id = CommondInfo::vekUserInfo->id;
        body.sdk_token = CommondInfo::vekUserInfo->token;
        body.nickname = CommondInfo::vekUserInfo->name;
    }
    Send("v2/token/oauth", ToJson(body), [callback = std::move(callback)](NetResult result, const std::string& text) {
        auto answer = result == NetResult::Good ? FromJson<NetAnswer<LoginInfo>>(text) : nullptr;
        callback(answer ? result : std::max(result, NetResult::Refused), answer ? answer->data : nullptr);
    });
}

struct ServerTimeInfo {
    int64_t current_time = 0;
    RECORD(ServerTimeInfo, current_time);
};

void NetManager::GetServerCurrentTime(std::function<void(NetResult, int64_t)> callback) {
    Send("v1/index/getCurrentTime", "", [callback = std::move(callback)](NetResult result, const std::string& text) {
        auto answer = result == NetResult::Good ? FromJson<NetAnswer<ServerTimeInfo>>(text) : nullptr;
        callback(result, answer ? answer->data->current_time : 0);
    });
}

struct GetUseInfo {
    int userid = 0, module_id = 0;
    std::string scene, receive_code;
    int is_reload_data = 0, id = 0;
    RECORD(GetUseInfo, userid, module_id, scene, receive_code, is_reload_data, id);
};

void NetManager::GetServerDate(std::function<void(NetResult, Rec<GameServerData>)> callback) {
    GetUseInfo body{CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0};
    Send("v1/UserGameProgress/index", ToJson(body), [callback = std::move(callback)](NetResult result, const std::string& text) {
        auto answer = result == NetResult::Good ? FromJson<NetAnswer<UpLoadListInfo>>(text) : nullptr;
        bool some = answer && !answer->data->list.empty();
        callback(result, some ? answer->data->list.front()->scene : nullptr);
    });
}

void NetManager::UpGameDataToServer() {
    if (!CommondInfo::isLoginFoundOpen || !CommondInfo::loginInfo || CommondInfo::loginInfo->userid == 0)
        return;
    GetUseInfo body{CommondInfo::loginInfo->userid, 1, GameData::Instance().SetGameServerData()};
    Send("v1/UserGameProgress/add", ToJson(body), nullptr);
}
