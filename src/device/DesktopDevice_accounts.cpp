// Accounts of the platform. A device begins as a guest. The guest's account can be bound to a platform and keeps its id
// then. Another guest who wants the same binding is refused, and signs in to the account that holds it.

#include "device/DesktopDevice.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Files.h"

constexpr const char* kAlreadyBound = "4009";
constexpr const char* kFailed = "1";

namespace {
// The records that travel to the game, under the names that it expects.
struct IdentityAnswer {
    std::string platformOs, drivers, packageName, uuid, version, country;
    RECORD(IdentityAnswer, platformOs, drivers, packageName, uuid, version, country);
};
struct AccountAnswer {
    std::string id, name;
    bool agreementChecked = true, isGuest = true;
    std::string token;
    bool newUser = false;
    int bindStaus = 0;
    std::string platform;
    RECORD(AccountAnswer, id, name, agreementChecked, isGuest, token, newUser, bindStaus, platform);
};
struct BindAnswer {
    std::string platform;
    int bindStaus = 1;
    RECORD(BindAnswer, platform, bindStaus);
};
struct GoogleAnswer {
    std::string country, drivers, platformOs, uuid, nickname, version, packageName, google_id, avatar, email;
    RECORD(GoogleAnswer, country, drivers, platformOs, uuid, nickname, version, packageName, google_id, avatar, email);
};
struct FacebookAnswer {
    std::string country, drivers, platformOs, uuid, nickname, version, packageName, facebook_id, avatar;
    RECORD(FacebookAnswer, country, drivers, platformOs, uuid, nickname, version, packageName, facebook_id, avatar);
};
}

constexpr const char *kSystem = "computer", *kDrivers = "android", *kPackage = "mer", *kCountry = "GB";

// The same computer is the same guest at every start.
void DesktopDevice::Recall() {
    std::string text;
    if (settings.folder.empty() || !ReadFile(settings.folder + "/identity", m_identity) || m_identity.size() != 32) {
        m_identity = RandomHex(16);
        if (!settings.folder.empty())
            WriteFile(settings.folder + "/identity", m_identity);
    }
    if (!settings.folder.empty() && ReadFile(settings.folder + "/accounts", text))
        if (Rec<Memory> memory = FromJson<Memory>(text))
            m_memory = *memory;
    if (m_memory.account.empty())
        m_memory.account = "guest-" + m_identity.substr(0, 12);
}

// Each start signs in, and would wait for the disk.
void DesktopDevice::Remember() const {
    const std::string file = settings.folder + "/accounts", memory = ToJson(m_memory);
    if (std::string stored; !settings.folder.empty() && !(ReadFile(file, stored) && stored == memory))
        WriteFile(file, memory);
}

std::string DesktopDevice::AccountOf(const std::string& platform) {
    std::string& account = m_memory.bound[platform];
    if (account.empty())
        account = platform + "-" + m_identity.substr(0, 12);
    return account;
}

std::string DesktopDevice::PlatformOf(const std::string& account) const {
    for (const auto& [platform, bound] : m_memory.bound)
        if (bound == account)
            return platform;
    return "";
}

std::string DesktopDevice::Proof(const std::string& account) const {
    return Sign(settings.platformSecret, {"account", account});
}

std::string DesktopDevice::Identify(const Texts&) {
    IdentityAnswer answer{kSystem, kDrivers, kPackage, m_identity, settings.version, kCountry};
    Later(settings.answerSeconds, "TouristsNativeLoginSuccessCall", ToJson(answer));
    return "";
}

std::string DesktopDevice::SignIn(const Texts&) {
    if (settings.signIn == "fail") {
        Later(settings.answerSeconds, "VekLoginFail", kFailed);
        return "";
    }
    if (settings.signIn != "guest")
        m_memory.account = AccountOf(settings.signIn);
    Remember();
    AccountAnswer answer;
    answer.id = m_memory.account;
    answer.platform = PlatformOf(answer.id);
    answer.isGuest = answer.platform.empty();
    answer.bindStaus = !answer.isGuest;
    answer.name = answer.isGuest ? "Guest" : "Player";
    answer.token = Proof(answer.id);
    Later(settings.answerSeconds, "LoginCallBack", ToJson(answer));
    return "";
}

// Whoever signs in next holds the binding that was refused before. Without one, a bound account leaves a new guest.
std::string DesktopDevice::SignOut(const Texts&) {
    if (!m_wanted.empty())
        m_memory.account = std::exchange(m_wanted, "");
    else if (!PlatformOf(m_memory.account).empty())
        m_memory.account = "guest-" + RandomHex(6);
    Remember();
    Later(settings.answerSeconds, "LogoutCallBack");
    return "";
}

std::string DesktopDevice::Bind(const Texts& arguments) {
    std::string platform = arguments.empty() ? "" : arguments[0], holder = m_memory.bound.Get(platform);
    m_wanted.clear();
    if (platform.empty() || settings.binding != "succeed") {
        Later(settings.purchaseSeconds, "VekBindLoginFail", kFailed);
    } else if (!holder.empty() && holder != m_memory.account) {
        m_wanted = holder;
        Later(settings.purchaseSeconds, "VekBindLoginFail", kAlreadyBound);
    } else {
        m_memory.bound[platform] = m_memory.account;
        Remember();
        Later(settings.purchaseSeconds, "VekBindLoginSuccess", ToJson(BindAnswer{platform}));
    }
    return "";
}

// These sign in with an id alone, so it carries its proof: "ID.SIGNATURE".

std::string DesktopDevice::SignInWithGoogle(const Texts&) {
    if (settings.signIn == "fail") {
        Later(settings.answerSeconds, "GooGleNativeIosLoginFail");
        return "";
    }
    std::string id = AccountOf("GOOGLE");
    Remember();
    std::string proven = id + "." + Proof(id);
    GoogleAnswer answer{kCountry, kDrivers, kSystem, m_identity, "Player", settings.version, kPackage, proven};
    Later(settings.answerSeconds, "GooGleNativeIosLoginSuccess", ToJson(answer));
    return "";
}

std::string DesktopDevice::SignInWithFacebook(const Texts&) {
    if (settings.signIn == "fail")
        return "{}";
    std::string id = AccountOf("FACEBOOK");
    Remember();
    return ToJson(FacebookAnswer{kCountry, kDrivers, kSystem, m_identity, "Player", settings.version, kPackage,
                                 id + "." + Proof(id)});
}

// A guest keeps the account, which is the market's from now on. A record of nobody says that it has failed.
std::string DesktopDevice::SignInAtMarket(const Texts&) {
    auto answered = [this](const std::string& record) { Later(settings.answerSeconds, "LoginCall", record); };
    if (settings.signIn == "fail" || !signInAtServer) {
        answered("{}");
        return "";
    }
    std::string& bound = m_memory.bound["MARKET"];
    if (bound.empty())
        bound = m_memory.account;
    m_memory.account = bound;
    Remember();
    signInAtServer(bound, Proof(bound), answered);
    return "";
}
