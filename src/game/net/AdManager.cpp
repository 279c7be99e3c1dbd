#include "game/net/AdManager.h"

#include <map>

#include "device/Device.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Glyphs.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"

struct TouristsInfo {
    std::string platformOs, drivers, packageName = "mer", uuid, version, country;
    RECORD(TouristsInfo, platformOs, drivers, packageName, uuid, version, country);
};

static std::function<void()> s_identity;
static std::function<void(Rec<VEKUserInfo>)> s_signedIn;
static std::function<void(const std::string&)> s_signInFailed;

static std::string Call(const std::string& method, const Device::Texts& arguments = {}) {
    return Device::Current() ? Device::Current()->Call(method, arguments) : "";
}

void AdManager::Listen() {
    if (Device::Current())
        Device::Current()->SetReceiver(Answer);
}

void AdManager::GetIsEuropeanUnion() { CommondInfo::isEuropeanUnion = Call("getIsEu") == "1"; }

void AdManager::SetDefaultLanguage(std::function<void()> call) {
    static const std::map<std::string, std::string> kCodes{{"ja", "ry"}, {"zh", "cn"}, {"de", "dy"}};
    if (!Store::Has("language") && Device::Current()) {
        std::string code = Call("getLanguage");
        auto known = kCodes.find(code);
        Store::SetText("language", known == kCodes.end() ? code : known->second);
    }
    GameData::Instance().currentLanguage = Store::Text("language", "en");
    Glyphs::SetLanguage(GameData::Instance().currentLanguage);
    call();
}

void AdManager::TouristsNativeLogin(std::function<void()> call) {
    Call("TouristsNativeLogin");
    s_identity = std::move(call);
}

void AdManager::VekLoginGame(std::function<void(Rec<VEKUserInfo>)> call, std::function<void(const std::string&)> failCall) {
    s_signedIn = std::move(call);
    s_signInFailed = std::move(failCall);
    Call("VekLoginGame");
}

void AdManager::LoginBackCallNative() {
    if (CommondInfo::loginInfo)
        Call("setUserid", {ToText(CommondInfo::loginInfo->userid)});
}

void AdManager::HideSplash() { Call("hideSplash"); }

void AdManager::GameBuryingPoint(const std::string& point) { Call("BuryingPoint", {point}); }

static void TakeIdentity(const std::string& text) {
    Rec<TouristsInfo> info = FromJson<TouristsInfo>(text);
    if (!info || info->uuid.empty())
        return;
    PhoneInfo& phone = PhoneInfo::Instance();
    phone.platform = info->platformOs;
    phone.drivers = info->drivers;
    phone.packageName = info->packageName;
    phone.uuid = info->uuid;
    phone.version = info->version;
    phone.country = info->country;
    if (auto call = std::exchange(s_identity, nullptr))
        call();
}

void AdManager::Answer(const std::string& method, const std::string& argument) {
    static const std::map<std::string, void (*)(const std::string&)> kAnswers{
        {"TouristsNativeLoginSuccessCall", TakeIdentity},
        {"LoginCallBack", [](const std::string& text) {
             if (Rec<VEKUserInfo> user = FromJson<VEKUserInfo>(text); user && s_signedIn)
                 s_signedIn(user);
         }},
        {"VekLoginFail", [](const std::string& code) {
             if (s_signInFailed)
                 s_signInFailed(code);
         }},
    };
    if (auto answer = kAnswers.find(method); answer != kAnswers.end())
        answer->second(argument);
}
