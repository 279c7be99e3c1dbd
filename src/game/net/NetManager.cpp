/*
 * Posts JSON to the game's server and boils each answer down to Good, Refused or Unreachable
 * before the caller hears of it. A request goes from Send to Post; if the server no longer knows
 * the token, Renew signs the player in again and Post runs a second and last time. The headers
 * tell of the phone in PhoneInfo and of the player in CommondInfo or UserLoginInfoData. Listen
 * ties saving and uploading to the app's pauses, returns and frames, and IsLater spaces out
 * repeated tries.
 */
#include "game/net/NetManager.h"

#include <algorithm>
#include <chrono>
#include <map>
#include <thread>

#include "engine/anim/Tween.h"
#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/core/Task.h"
#include "engine/data/Digest.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Pictures.h"
#include "engine/input/Touch.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/CloudNotes.h"

constexpr double kUploadSeconds = 60;

// Put before every path, so SetServer has to come before the first request.
static std::string s_address;
// These go into the Price headers, in place of the key and secret in PhoneInfo.
static std::string s_priceKey, s_priceSecret;

PhoneInfo& PhoneInfo::Instance() {
    static PhoneInfo info;
    return info;
}

void NetManager::SetServer(std::string address, std::string appkey, std::string appSecret) {
    s_address = std::move(address);
    PhoneInfo::Instance().appkey = std::move(appkey);
    PhoneInfo::Instance().app_secret = std::move(appSecret);
}

void NetManager::SetPriceKeys(std::string appkey, std::string appSecret) {
    s_priceKey = std::move(appkey);
    s_priceSecret = std::move(appSecret);
}

// Coming and going

// Before that the progress may not have been read: saving any of it would replace what is stored.
static bool IsOnMap() { return !Scene::Name().empty() && Scene::Name() != "LoadingScene"; }

// The main map's suns rest from this moment on. Whoever is on another map has left them before.
static void SaveSunTime() {
    if (Scene::Name() != "MainScene")
        return;
    Saved<Rec<PlayInfo>>& playInfo = GameData::Instance().playInfo;
    playInfo->sunNengliangTime = App::LastSeen();
    playInfo.Save();
}

void NetManager::Listen() {
    static Living self;
    s_uploading = false;
    s_nextUpload.clear();
    s_renewing.clear();
    // Forgotten before they are listened to again, so that a second call of Listen doesn't make
    // these moments count twice.
    for (Signal<>* moment : {&App::paused, &App::resumed, &App::focused, &App::quitting})
        moment->Forget(&self);
    // The sun time is set before the upload begins, so that the progress already has it by then.
    // Quitting keeps the same order.
    App::paused.Listen(&self, [] {
        UploadNotificationData();
        SaveSunTime();
        UpGameDataToServer();
    });
    App::resumed.Listen(&self, [] {
        InitNotificationData();
        if (IsOnMap() && IsSignedIn() && CommondInfo::isLoginFoundOpen)
            BeginUploads();  // another device may have been played meanwhile
    });
    App::focused.Listen(&self, InitNotificationData);
    App::quitting.Listen(&self, [] {
        SaveSunTime();
        UpGameDataToServer();
    });
    App::EachFrame([] {
        if (IsOnMap() && Touches::Count() > 0)
            CloudNotes::Played();
    });
    App::EachFrame([next = Clock::Time() + kUploadSeconds]() mutable {
        // Off the map `next` stays as it is, so an overdue upload goes out in the first frame on
        // the map. Due at 70 and on the map at 95, it goes at 95, and the next one is due at 155.
        if (Clock::Time() < next || !IsOnMap())
            return;
        next = Clock::Time() + kUploadSeconds;
        UpGameDataToServer({}, true);
    });
}

// Blocks the caller and drives the network by hand until nothing runs or the time is up. The
// steady clock keeps the limit right even if the phone's time is changed.
void NetManager::Finish(float seconds) {
    auto end = std::chrono::steady_clock::now() + std::chrono::duration<float>(seconds);
    while (Http::Running() > 0 && std::chrono::steady_clock::now() < end) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        Http::Step();
    }
}

// Requests

Rec<LoginInfo> NetManager::Login() {
    // A userid of 0 counts as no sign-in, and then the login in CommondInfo is taken. That one may
    // be null, so callers have to test the result.
    return UserLoginInfoData && UserLoginInfoData->userid != 0 ? UserLoginInfoData : CommondInfo::loginInfo;
}

// Some values come from outside: none may begin a header of its own.
static std::string Header(const char* name, std::string value) {
    // The cast matters: where char is signed, the bytes of letters beyond ASCII are negative and
    // would be erased as control characters. A line break goes, so "1.0\r\nX: y" becomes "1.0X:
    // y".
    std::erase_if(value, [](char c) { return (unsigned char)c < ' ' || c == 127; });
    return std::string(name) + ": " + value;
}

static std::vector<std::string> CommonHeaders() {
    PhoneInfo& phone = PhoneInfo::Instance();
    phone.timestamp = ToText(Clock::Now());
    // The digest and the timestamp header must use the same time, so it is read once and kept in
    // PhoneInfo. The secret goes into the digest, not into a header of this set.
    std::string digest = Md5(phone.timestamp + Md5(phone.appkey + phone.app_secret));
    return {Header("appkey", phone.appkey),
            Header("timestamp", phone.timestamp),
            Header("apptoken", digest),
            Header("platformOS", phone.platform),
            Header("drivers", phone.drivers),
            Header("packageName", phone.packageName),
            Header("uuid", phone.uuid),
            Header("version", phone.version),
            Header("country", phone.country)};
}

std::vector<std::string> NetManager::HeadersOf(NetHeaders set) {
    const PhoneInfo& phone = PhoneInfo::Instance();
    // Stands in while nobody is signed in, so that the sets below needn't test for a player.
    const LoginInfo none;
    const LoginInfo& player = CommondInfo::loginInfo ? *CommondInfo::loginInfo : none;
    switch (set) {
        case NetHeaders::Common: return CommonHeaders();
        case NetHeaders::Tester: {
            auto headers = CommonHeaders();
            // The old header is erased first, or the request would carry two of that name. The
            // prefix must match what Header writes, with its colon and space.
            std::erase_if(headers, [](const std::string& header) { return header.starts_with("drivers: "); });
            headers.push_back(Header("drivers", "android"));
            return headers;
        }
        case NetHeaders::Token: {
            auto headers = CommonHeaders();
            headers.push_back(Header("accesstoken", Login() ? Login()->accesstoken : ""));
            return headers;
        }
        case NetHeaders::Record:
            return {Header("appkey", player.appkey), Header("accesstoken", player.accesstoken),
                    Header("drivers", player.drivers), Header("uuid", player.uuid), Header("version", player.version)};
        case NetHeaders::Market: {
            auto headers = HeadersOf(NetHeaders::Record);
            headers.push_back(Header("platformOS", player.platformOS));
            headers.push_back(Header("country", "CN"));
            return headers;
        }
        case NetHeaders::Device:
            return {Header("appkey", phone.appkey), Header("drivers", phone.drivers), Header("uuid", phone.uuid),
                    Header("version", phone.version), Header("accesstoken", player.accesstoken)};
        case NetHeaders::Drivers: return {Header("drivers", phone.drivers)};
        case NetHeaders::Price:
            return {Header("appkey", s_priceKey), Header("app_secret", s_priceSecret),
                    Header("drivers", phone.drivers)};
    }
    return {};
}

namespace {
constexpr size_t kWorthPacking = 1400;  // bytes: what fits into one parcel of the network isn't

struct AnswerHead {
    std::string error;  // a number, or it isn't our server's answer, but a hotel's, perhaps
    std::string msg;
    RECORD(AnswerHead, error, msg);
};
}
constexpr const char* kSignInFirst = "sign in first";  // the server's word for a token that it doesn't know

// Whom the headers tell of; none when they name no signed-in player.
static Rec<LoginInfo> PlayerIn(NetHeaders headers) {
    // Has to agree with HeadersOf: Token asks Login(), the others CommondInfo, and each set that
    // sends an accesstoken must be listed in `tells`. Otherwise a forgotten token would go
    // unnoticed, or the wrong player would be signed in anew.
    const Rec<LoginInfo>& told = headers == NetHeaders::Token ? NetManager::Login() : CommondInfo::loginInfo;
    bool tells = headers == NetHeaders::Token || headers == NetHeaders::Record || headers == NetHeaders::Device
                 || headers == NetHeaders::Market;
    return tells && told && !told->accesstoken.empty() ? told : nullptr;
}

void NetManager::Send(const std::string& path, const std::string& body, NetHeaders headers, Callback callback,
                      float timeout) {
    // A second try is granted only when the headers name a player, since only a player can be
    // signed in again.
    Post(path, body, headers, std::move(callback), timeout, PlayerIn(headers) != nullptr);
}

void NetManager::Post(const std::string& path, const std::string& body, NetHeaders headers, Callback callback,
                      float timeout, bool again) {
    HttpRequest request;
    request.url = s_address + path;
    request.headers = HeadersOf(headers);
    request.headers.push_back("Content-Type: application/json");
    request.body = body;
    request.pack = body.size() > kWorthPacking;
    request.timeout = timeout;
    // The player is held from the moment of sending, as somebody else may be signed in when the
    // answer comes.
    auto answered = [=, player = PlayerIn(headers)](const HttpAnswer& answer) {
        Rec<AnswerHead> head = answer.Good() ? FromJson<AnswerHead>(answer.body) : nullptr;
        if (head && !IsInt(head->error))
            head = nullptr;
        // Error "0" is Good and "17" is Refused. A failed transfer, or a body whose error is no
        // number, is Unreachable: the server itself hasn't decided anything.
        NetResult result = !head ? NetResult::Unreachable : ToInt(head->error) == 0 ? NetResult::Good : NetResult::Refused;
        if (result != NetResult::Good)
            LogInfo("%s: status %d %s", path.c_str(), answer.status, (head ? head->msg : answer.error).c_str());
        const bool isForgotten = player && head && head->msg == kSignInFirst;
        if (isForgotten && again)
            return Renew(player->accesstoken, [=, text = answer.body](bool good) {
                // Somebody else may have signed in meanwhile, and this isn't theirs.
                bool isTheirs = CommondInfo::loginInfo && CommondInfo::loginInfo->userid == player->userid;
                if (good && isTheirs)
                    Post(path, body, headers, callback, timeout, false);
                else if (callback)  // nothing is decided while they can't be signed in
                    callback(isTheirs ? NetResult::Unreachable : NetResult::Refused, text);
            });
        // Send grants another try whenever a player is named, so a player without one means that
        // this is the second try.
        if (player && !again && result == NetResult::Good)
            GetActivityInfo();  // a game that stays open for weeks has signed in anew, and hears what comes next
        if (callback)  // whom the server has forgotten again tries once more later
            callback(isForgotten ? NetResult::Unreachable : result, answer.body);
    };
    Http::Send(std::move(request), answered);
}

// `then` is taken by value, so that it lives in the coroutine while it waits; a reference could
// dangle.
static Task WaitForDisk(std::function<void()> then) {
    co_await Until(Store::Settled);
    then();
}

// `ask` may run before this returns, when the store has settled already, or in a later frame.
void NetManager::WhenNoted(std::function<void()> ask) {
    Store::Settle();
    if (Store::Settled())
        return ask();
    Tasks::Start(&Scene::Root(), WaitForDisk(std::move(ask)));
}

void NetManager::LoadPicture(const std::string& url, std::function<void(const std::string& picture)> callback) {
    // The name comes from the address, so the same address finds its picture again without a
    // request, and the callback then runs before this returns.
    std::string name = "net/" + Md5(url);
    if (Pictures::Find(name))
        return callback(name);
    HttpRequest request;
    request.method = "GET";
    request.url = url;
    request.limit = 8 << 20;
    // The callback hears of failure too: an empty name means that nothing arrived or that Pictures
    // didn't take it.
    Http::Send(std::move(request), [=, callback = std::move(callback)](const HttpAnswer& answer) {
        callback(answer.Good() && Pictures::Add(name, answer.body) ? name : "");
    });
}

void NetManager::LoadServerHead(Image* image, const std::string& url) {
    // The image may be gone before the answer comes, so it is held by a Ref and tested first.
    LoadPicture(url, [image = Ref<Image>(image)](const std::string& picture) {
        if (!image)
            return;
        // The built-in head is shown at 73 and a loaded one at 60, so size and picture have to
        // change together.
        float size = picture.empty() ? 73 : 60;
        image->SetPicture(picture.empty() ? "headImage" : picture);
        image->Owner().SetSize({size, size});
    });
}

Tween NetManager::Later(int& failures, std::function<void()> again) {
    constexpr float kLongest = 30;
    // Starting from 0 failures, the pauses are 2, 4, 8, 16 and then 30, since 32 and 64 are cut.
    // The inner limit of 6 keeps the shift from overflowing however long the failures go on.
    float pause = std::min(kLongest, float(1 << std::min(++failures, 6)));
    return After(nullptr, pause, std::move(again));
}

// One row of tries goes on, however many have asked.
bool NetManager::IsLater(NetResult result, int& failures, void (*again)()) {
    // Each function has its own timer here. It is a plain pointer because a std::function couldn't
    // serve as a key.
    static std::map<void (*)(), Tween> s_next;
    Tween& next = s_next[again];
    // The waiting try is dropped whatever the result: a new failure sets its own, and after an
    // answer none is needed.
    next.Kill();
    if (result == NetResult::Unreachable)
        next = Later(failures, again);
    else
        failures = 0;
    // True tells the caller that another try is on its way. A refusal gives false and resets the
    // count as well, since the server was reached.
    return result == NetResult::Unreachable;
}
