#include "device/DesktopDevice.h"

#include <cstdlib>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"
#include "engine/data/Record.h"

// The records that travel to the game, under the names that it expects.
struct AccountAnswer {
    std::string id, name;
    bool agreementChecked = true, isGuest = true;
    std::string token;
    bool newUser = false;
    int bindStaus = 0;
    std::string platform;
    RECORD(AccountAnswer, id, name, agreementChecked, isGuest, token, newUser, bindStaus, platform);
};
struct IdentityAnswer {
    std::string platformOs, drivers, packageName, uuid, version, country;
    RECORD(IdentityAnswer, platformOs, drivers, packageName, uuid, version, country);
};
struct BindAnswer {
    std::string platform;
    int bindStaus = 1;
    RECORD(BindAnswer, platform, bindStaus);
};

// "de_DE.UTF-8" gives "de".
static std::string SystemLanguage() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && std::string(value).size() >= 2 && value[0] != 'C')
            return std::string(value, 2);
    return "en";
}

DesktopDevice::DesktopDevice(DesktopSettings given) : settings(std::move(given)) {
    ReadIdentity();
    if (settings.signIn != "guest" && settings.signIn != "fail")
        m_bound = settings.signIn;

    m_methods["getIsEu"] = [this](const Texts&) { return settings.european ? "1" : "0"; };
    m_methods["getLanguage"] = [this](const Texts&) { return settings.language.empty() ? SystemLanguage() : settings.language; };
    m_methods["getNotificationStatus"] = [this](const Texts&) { return settings.notices ? "1" : "0"; };
    m_methods["getVerName"] = [this](const Texts&) {
        Later(settings.answerSeconds, "VersionLocal", settings.version);
        return "";
    };
    m_methods["TouristsNativeLogin"] = [this](const Texts&) {
        IdentityAnswer answer{"computer", "android", "mer", m_identity, settings.version, "GB"};
        Later(settings.answerSeconds, "TouristsNativeLoginSuccessCall", ToJson(answer));
        return "";
    };
    m_methods["VekLoginGame"] = [this](const Texts&) {
        if (settings.signIn == "fail")
            Later(settings.answerSeconds, "VekLoginFail", "1");
        else
            Later(settings.answerSeconds, "LoginCallBack", Account(m_bound.empty()));
        return "";
    };
    m_methods["VekBindLogin"] = [this](const Texts& arguments) {
        m_bound = arguments.at(0);
        Later(settings.purchaseSeconds, "VekBindLoginSuccess", ToJson(BindAnswer{m_bound}));
        return "";
    };
    m_methods["VekLoginOut"] = [this](const Texts&) {
        m_bound.clear();
        Later(settings.answerSeconds, "LogoutCallBack");
        return "";
    };
    m_methods["shopBuyRequest"] = [this](const Texts& arguments) {
        std::string order = RandomHex(8);
        m_orders[order] = arguments.size() > 1 ? arguments[1] : "";
        // The store's own window closes in between; a cancelled purchase is answered like a failed one.
        Later(settings.purchaseSeconds, "androidPurchaseSuccessful", settings.purchases == "succeed" ? "1" : "0");
        return "";
    };
    m_methods["PlayAdVideo"] = [this](const Texts&) {
        if (settings.videos == "finish")
            Later(settings.videoSeconds, "playAdsOver");
        else
            Later(settings.answerSeconds, "PlayAdFaile");
        return "";
    };
    m_methods["OpenSetting"] = [this](const Texts&) {
        settings.notices = !settings.notices;
        Later(settings.answerSeconds, "SettingSuccess", settings.notices ? "1" : "0");
        return "";
    };
    m_methods["openIg"] = [](const Texts& arguments) {
        App::OpenLink(arguments.at(0));
        return "";
    };
}

// Kept across starts, so that the same computer is the same guest.
void DesktopDevice::ReadIdentity() {
    std::string file = settings.folder + "/identity";
    if (settings.folder.empty() || !ReadFile(file, m_identity) || m_identity.size() != 32) {
        m_identity = RandomHex(16);
        if (!settings.folder.empty())
            WriteFile(file, m_identity);
    }
}

std::string DesktopDevice::Account(bool guest) const {
    AccountAnswer answer;
    answer.id = (guest ? "guest-" : m_bound + "-") + m_identity.substr(0, 12);
    answer.name = guest ? "Guest" : "Player";
    answer.isGuest = guest;
    answer.bindStaus = !guest;
    answer.platform = m_bound;
    answer.token = Hmac(settings.platformSecret, answer.id);
    return ToJson(answer);
}

void DesktopDevice::Later(float seconds, std::string method, std::string argument) {
    m_pending.push_back({Clock::Time() + seconds, Clock::Frame(), std::move(method), std::move(argument)});
}

void DesktopDevice::Step() {
    for (size_t i = 0; i < m_pending.size();) {
        if (m_pending[i].at > Clock::Time() || m_pending[i].frame >= Clock::Frame()) {
            ++i;
            continue;
        }
        Pending due = m_pending[i];
        m_pending.erase(m_pending.begin() + std::ptrdiff_t(i));
        Answer(due.method, due.argument);
    }
}

std::string DesktopDevice::Call(const std::string& method, const Texts& arguments) {
    auto known = m_methods.find(method);
    return known == m_methods.end() ? "" : known->second(arguments);
}

void DesktopDevice::Report(const std::string& event, const Pairs& pairs) {
    constexpr size_t kKept = 200;
    std::string line = event;
    for (const auto& [name, value] : pairs)
        line += " " + name + "=" + value;
    m_reports.push_back(line);
    if (m_reports.size() > kKept)
        m_reports.pop_front();
}
