#pragma once

#include <functional>
#include <string>

#include "engine/data/Record.h"
#include "engine/net/Http.h"
#include "game/core/GameServerData.h"
#include "game/core/ServerRecords.h"

// The device as every request describes it. The keys are settings; the secret is never sent or logged.
struct PhoneInfo {
    std::string platform, timestamp, drivers = "android", uuid, version, country;
    std::string appkey, app_secret;
    std::string packageName = "mer";
    static PhoneInfo& Instance();
};

// What every answer of the server has around its data. error 0 is success.
template <class T>
struct NetAnswer {
    int error = -1;
    std::string msg;
    Rec<T> data;
    RECORD(NetAnswer, error, msg, data);
};

struct LoginSceneInfo {
    int module_id = 0;
    Rec<GameServerData> scene;
    RECORD(LoginSceneInfo, module_id, scene);
};
struct UpLoadListInfo {
    std::vector<Rec<LoginSceneInfo>> list;
    RECORD(UpLoadListInfo, list);
};

// How a request ended: unreachable and refused are different troubles.
enum class NetResult { Good, Refused, Unreachable };

// The game's only client of its API server. Each operation sends one request and calls back on the frame loop.
class NetManager {
public:
    static void SetServer(std::string address, std::string appkey, std::string appSecret);

    using Callback = std::function<void(NetResult result, const std::string& text)>;
    // The common way: path, JSON body, and the whole answer's text.
    static Http::Request Send(const std::string& path, const std::string& body, Callback callback);

    // Sign-in
    static void LoginRequestUserData(std::function<void(NetResult, Rec<LoginInfo>)> callback);
    static void GetServerCurrentTime(std::function<void(NetResult, int64_t time)> callback);

    // The cloud save
    static void GetServerDate(std::function<void(NetResult, Rec<GameServerData>)> callback);
    // Sends the whole progress, when somebody is signed in and no choice of progress is pending.
    static void UpGameDataToServer();

    static std::vector<std::string> Headers();
};
