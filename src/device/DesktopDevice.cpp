/*
 * Plays the phone's part on a computer: the game calls a method by name, a table finds the member
 * function, and what that returns is the immediate answer. What a phone would tell later is queued
 * by Later and handed over by Step, once its time has come and the frame has changed. A receipt
 * stays in the remembered state until a frame after the game was given it, so that the next start
 * can hand it out again if the game stops in between. Settings decide how purchases and videos
 * turn out. Reports go to a short list in memory and, if wanted, to a file.
 */
#include "device/DesktopDevice.h"

#include <strings.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>

#include "engine/app/App.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"

// Carries "1" when something was bought and "0" otherwise.
constexpr const char* kPurchaseAnswer = "androidPurchaseSuccessful";
// Carries the receipt as JSON. Step recognises this name and queues kHeard after it, which strikes
// the receipt off the list.
constexpr const char* kReceiptAnswer = "BuyGoodsSuccess";
// No answer but a reminder to itself, a frame after that one: the game has stored what was bought.
constexpr const char* kHeard = "";

// What the game calls. Methods that need nothing on a computer are known all the same.
const std::map<std::string, DesktopDevice::Method> DesktopDevice::kMethods{
    {"TouristsNativeLogin", &DesktopDevice::Identify},
    {"VekLoginGame", &DesktopDevice::SignIn},
    {"VekLoginOut", &DesktopDevice::SignOut},
    {"VekBindLogin", &DesktopDevice::Bind},
    {"GoogleLogin", &DesktopDevice::SignInWithGoogle},
    {"FaceBookLogin", &DesktopDevice::SignInWithFacebook},
    {"wxLogin", &DesktopDevice::SignInAtMarket},
    {"setUserid", &DesktopDevice::Nothing},
    {"exitLogin", &DesktopDevice::Nothing},
    {"shopBuyRequest", &DesktopDevice::Buy},
    {"getPrice", &DesktopDevice::Price},
    {"payBywx", &DesktopDevice::BuyPlainly},
    {"payByzfb", &DesktopDevice::BuyPlainly},
    {"PlayAdVideo", &DesktopDevice::PlayVideo},
    {"getLanguage", &DesktopDevice::Language},
    {"getIsEu", &DesktopDevice::IsEuropean},
    {"agreeAgreement", &DesktopDevice::Nothing},
    {"cancelAgreement", &DesktopDevice::Nothing},
    {"openAdFrom", &DesktopDevice::Nothing},
    {"getNotificationStatus", &DesktopDevice::Notices},
    {"OpenSetting", &DesktopDevice::SwitchNotices},
    {"getVerName", &DesktopDevice::Version},
    {"OpenGallery", &DesktopDevice::PickPicture},
    {"BuryingPoint", &DesktopDevice::Point},
    {"openFb", &DesktopDevice::Open<&DesktopSettings::facebook>},
    {"openDc", &DesktopDevice::Open<&DesktopSettings::discord>},
    {"openTw", &DesktopDevice::Open<&DesktopSettings::twitter>},
    {"openIg", &DesktopDevice::OpenGiven},
    {"JumpPlay", &DesktopDevice::Open<&DesktopSettings::store>},
    {"openDHC", &DesktopDevice::Open<&DesktopSettings::store>},
    {"ToMoreGame", &DesktopDevice::Open<&DesktopSettings::store>},
    {"openNet", &DesktopDevice::Nothing},
    {"hideSplash", &DesktopDevice::Nothing},
};

// Field names match in any case, and the value is all that follows the first "=". Commas separate
// settings, so a value given here can't contain one.
void DesktopSettings::Read(const std::string& text) {
    for (const std::string& setting : Split(text, ',')) {
        std::string name = setting.substr(0, setting.find('='));
        const auto& fields = Fields().fields;
        auto field =
            std::find_if(fields.begin(), fields.end(), [&](auto& one) { return !strcasecmp(one.name, name.c_str()); });
        // Without a "=" the name is as long as the whole setting, so a bare word counts as
        // unknown. The order of these tests matters: the field is used only after it has been
        // found.
        bool known = field != fields.end() && name.size() < setting.size()
                     && field->kind->ReadCell(setting.substr(name.size() + 1), field->In(this));
        if (!known && !setting.empty())
            LogWarn("the device has no setting \"%s\"", setting.c_str());
    }
}

// Receipts that were remembered but not yet struck off are handed out again at the start, which is
// also how a "silent" purchase finally arrives. Recall has to come first, because it brings them
// back.
DesktopDevice::DesktopDevice(DesktopSettings given) : settings(std::move(given)) {
    Recall();
    for (const std::string& receipt : m_memory.receipts) {
        Later(settings.answerSeconds, kReceiptAnswer, receipt);
        Later(settings.answerSeconds, kPurchaseAnswer, "1");
    }
}

std::string DesktopDevice::Call(const std::string& method, const Texts& arguments) {
    auto known = kMethods.find(method);
    if (known == kMethods.end()) {
        LogWarn("the device doesn't know %s", method.c_str());
        return "";
    }
    return (this->*known->second)(arguments);
}

// Keeps the present frame beside the due time, so that even a delay of 0 is answered in a later
// frame and not while the game is still within its call.
void DesktopDevice::Later(float seconds, std::string method, std::string argument) {
    m_pending.push_back({Clock::Time() + seconds, Clock::Frame(), std::move(method), std::move(argument)});
}

void DesktopDevice::Step() {
    for (size_t i = 0; i < m_pending.size();) {
        if (m_pending[i].at > Clock::Time() || m_pending[i].frame >= Clock::Frame()) {
            ++i;
            continue;
        }
        // The entry is copied and removed before it is answered, because an answer may queue
        // something new, and that would invalidate a reference into the deque. The index stays
        // where it is, since the next entry has moved to it.
        Pending due = m_pending[i];
        m_pending.erase(m_pending.begin() + std::ptrdiff_t(i));
        if (due.method == kHeard) {
            std::erase(m_memory.receipts, due.argument);
            Remember();
        } else {
            Answer(due.method, due.argument);
        }
        if (due.method == kReceiptAnswer)
            Later(0, kHeard, due.argument);
    }
}

static std::string Argument(const Device::Texts& arguments, size_t index) {
    return index < arguments.size() ? arguments[index] : "";
}

// Purchases and videos

namespace {
struct Receipt {
    std::string receipt_data, transaction_id, product_id, account;
    RECORD(Receipt, receipt_data, transaction_id, product_id, account);
};
}

// The store's own window would be open in between.
std::string DesktopDevice::Sell(const std::string& product) {
    // Each purchase gets an order of its own, recorded even when it fails, with the setting that
    // was in force at the time.
    std::string order = RandomHex(8);
    m_orders[order] = {product, settings.purchases};
    bool silent = settings.purchases == "silent", bought = silent || settings.purchases == "succeed";
    if (bought) {
        // The signature covers account, order and product, so a receipt altered in one of them no
        // longer fits its proof.
        std::string proof = Sign(settings.platformSecret, {"purchase", m_memory.account, order, product});
        // Stored before any answer is queued: from here on the receipt outlasts a restart.
        m_memory.receipts.push_back(ToJson(Receipt{proof, order, product, m_memory.account}));
        Remember();
    }
    if (silent)
        return "";
    // Both answers fall due at the same time and Step goes through the queue from the front, so
    // the game gets the receipt before it hears of success.
    if (bought)
        Later(settings.purchaseSeconds, kReceiptAnswer, m_memory.receipts.back());
    Later(settings.purchaseSeconds, kPurchaseAnswer, bought ? "1" : "0");
    return "";
}

namespace {
struct Payment {
    std::string productId;
    RECORD(Payment, productId);
};
}
std::string DesktopDevice::Buy(const Texts& arguments) {
    // The second argument is JSON that names the product.
    Rec<Payment> payment = FromJson<Payment>(Argument(arguments, 1));
    return Sell(payment ? payment->productId : "");
}

std::string DesktopDevice::Price(const Texts&) { return settings.price; }

std::string DesktopDevice::BuyPlainly(const Texts& arguments) { return Sell(Argument(arguments, 0)); }

std::string DesktopDevice::PlayVideo(const Texts&) {
    // Any word but "finish" counts as a failure, which comes after the general delay and not after
    // the length of a video.
    if (settings.videos == "finish")
        Later(settings.videoSeconds, "playAdsOver");
    else
        Later(settings.answerSeconds, "PlayAdFaile");
    return "";
}

// The machine

// "de_DE.UTF-8" gives "de_DE".
static std::string Locale() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && *value)
            return std::string(value).substr(0, 5);
    return "";
}

// The game knows a few languages by codes of its own.
std::string DesktopDevice::Language(const Texts&) {
    static const std::map<std::string, std::string> kCodes{{"zh_TW", "ft"}, {"zh_HK", "ft"}, {"fr", "fy"}, {"ko", "hy"},
                                                           {"it", "yy"},    {"pt", "pty"},   {"es", "xby"}};
    if (!settings.language.empty())
        return settings.language;
    std::string locale = Locale(), language = locale.substr(0, 2);
    // The full locale goes first, since a region can have a code of its own: "zh_TW" gives "ft",
    // while "pt_BR" is only found by its "pt" and gives "pty".
    for (const std::string& code : {locale, language})
        if (auto known = kCodes.find(code); known != kCodes.end())
            return known->second;
    // Unlisted languages keep their two letters if the locale has the form "de_DE", which gives
    // "de". Others, such as "C" or none at all, become "en".
    return locale.size() == 5 && locale[2] == '_' ? language : "en";
}

std::string DesktopDevice::IsEuropean(const Texts&) { return settings.european ? "1" : "0"; }

std::string DesktopDevice::Notices(const Texts&) {
    // Below zero the player hasn't chosen yet, and the setting holds.
    return ToText(m_memory.notices < 0 ? int(settings.notices) : m_memory.notices);
}

std::string DesktopDevice::SwitchNotices(const Texts& none) {
    // Turns round what holds now and makes it the player's choice. With nothing chosen and the
    // setting on, Notices gives "1", so 0 is stored and "0" is answered; from then on the setting
    // no longer counts.
    m_memory.notices = Notices(none) == "0";
    Remember();
    Later(settings.answerSeconds, "SettingSuccess", Notices(none));
    return "";
}

std::string DesktopDevice::Version(const Texts&) {
    Later(settings.answerSeconds, "VersionLocal", settings.version);
    return "";
}

std::string DesktopDevice::PickPicture(const Texts&) {
    Later(settings.answerSeconds, "GetImagePath", settings.picture);
    return "";
}

// The page is a member of the settings chosen at compile time, so one function serves several
// entries of the table. A page left empty opens nothing.
template <std::string DesktopSettings::*Page>
std::string DesktopDevice::Open(const Texts&) {
    return OpenGiven({settings.*Page});
}

std::string DesktopDevice::OpenGiven(const Texts& arguments) {
    if (std::string page = Argument(arguments, 0); !page.empty())
        App::OpenLink(page);
    return "";
}

// Reports

std::string DesktopDevice::Point(const Texts& arguments) {
    Write("point " + Argument(arguments, 0));
    return "";
}

void DesktopDevice::Report(const std::string& event, const Pairs& pairs) {
    std::string line = event;
    for (const auto& [name, value] : pairs)
        line += " " + name + "=" + value;
    Write(line);
}

void DesktopDevice::Write(const std::string& line) {
    constexpr size_t kKept = 200;
    constexpr long kLargestFile = 1 << 20;
    m_reports.push_back(line);
    // At the 201st line the oldest one goes.
    if (m_reports.size() > kKept)
        m_reports.pop_front();
    if (!settings.reports || settings.folder.empty())
        return;
    std::string name = settings.folder + "/reports.txt";
    FILE* file = std::fopen(name.c_str(), "a");
    if (!file)
        return;
    std::fprintf(file, "%s %s\n", ToText(Clock::Now()).c_str(), line.c_str());
    // Having just written at the end, the position is the size of the file. Beyond 1048576 bytes
    // it is renamed once closed, and the next report begins a new one.
    bool full = std::ftell(file) > kLargestFile;
    std::fclose(file);
    if (full)
        std::rename(name.c_str(), (name + ".old").c_str());
}
