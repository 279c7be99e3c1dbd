/*
 * Carries the game's requests to the device as method names with text arguments, and takes the
 * device's answers back to whoever asked. A request that is answered later first puts its
 * callbacks into s_calls; the answer comes in through Answer, which picks a handler by name, and
 * the handler reads the text, updates the shared data and runs the callback. A new request of the
 * same kind replaces the callbacks of the one before. Listen has to run before answers can come
 * in, and it empties all the slots. Reports go out only while MayCount agrees.
 */
#include "game/net/AdManager.h"

#include <map>

#include "device/Device.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Language.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ProductInfo.h"
#include "game/core/rows/ShopRows.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"

namespace {
// Who waits for an answer, one for each kind.
struct Callbacks {
    // Slots that are run by RunOnce are empty after their answer. Those run by Run, such as
    // signedOut, version and photo, stay filled and run again when the same answer comes again.
    AdManager::Action identity, signedOut, rewarded, noVideo, googleFailed, appleFailed, facebookFailed;
    AdManager::TextAction signInFailed, bindFailed, version, photo;
    std::function<void(Rec<VEKUserInfo>)> signedIn;
    std::function<void(Rec<LoginInfo>)> bound, marketSignedIn;
    std::function<void(Rec<GooGleUserInfo>)> google;
    std::function<void(Rec<AppleUserInfo>)> apple;
    std::function<void(Rec<FaceBookUserInfo>)> facebook;
};
}
static Callbacks s_calls;

static std::string Call(const std::string& method, const Device::Texts& arguments = {}) {
    // Without a device the answer is an empty text, so callers that read the result must be ready
    // for one.
    return Device::Current() ? Device::Current()->Call(method, arguments) : "";
}

// Runs a callback, if there is one.
template <class F, class... A>
static void Run(const F& callback, A&&... arguments) {
    // The copy keeps the function alive while it runs. It may well make a new request of the same
    // kind, which would otherwise replace the very function that is running.
    if (F call = callback)
        call(std::forward<A>(arguments)...);
}

// The same, once.
template <class F, class... A>
static void RunOnce(F& callback, A&&... arguments) {
    // The slot is emptied before the call and not after it, so a callback that asks again doesn't
    // lose what it has just put there.
    Run(std::exchange(callback, nullptr), std::forward<A>(arguments)...);
}

// Who plays, and where

static bool s_isStartCounted = false;

// As soon as the player may be counted: what they said stands in the progress, which another game may still hold.
static void CountStart() {
    // The flag is set only if counting is allowed. A player who hasn't agreed yet leaves it clear,
    // and the start is still counted when AgreeAgreement comes here later; after that it isn't
    // counted again until Listen clears the flag.
    if (AdManager::MayCount() && !std::exchange(s_isStartCounted, true))
        AdManager::GameBuryingPoint("960");
}

void AdManager::GetIsEuropeanUnion() {
    // This has to be known before CountStart, because MayCount asks for it.
    CommondInfo::isEuropeanUnion = Call("getIsEu") == "1";
    CountStart();
}

// Only the first start asks the device, which may answer once more until the player is there to choose.
static bool s_asksLanguage = false;
// Once the game is ready a late LanguageInit is ignored, so it can't undo what the player has
// chosen. The constant is there to have the hook added while the program starts up.
static const bool s_asked = Hooks::gameReady.Add([] { s_asksLanguage = false; });

void AdManager::SetDefaultLanguage(Action call) {
    // A language that is already stored wins: then the device isn't asked, and its later answer
    // isn't listened to either.
    s_asksLanguage = !Store::Has("language") && Device::Current();
    if (s_asksLanguage)
        Language::Choose(Call("getLanguage"));
    Platfrom::Instance().IsChinese = false;
    Language::Recall();
    // Unlike the callbacks kept in s_calls, this one runs before the method returns.
    Run(call);
}

void AdManager::TouristsNativeLogin(Action call) {
    s_calls.identity = std::move(call);
    Call("TouristsNativeLogin");
}

void AdManager::VekLoginGame(std::function<void(Rec<VEKUserInfo>)> call, TextAction failCall) {
    // The callbacks are stored before the call goes out, here as in the other requests, so that
    // even an immediate answer finds them.
    s_calls.signedIn = std::move(call);
    s_calls.signInFailed = std::move(failCall);
    Call("VekLoginGame");
}

void AdManager::VekLoginOut(Action callBack) {
    s_calls.signedOut = std::move(callBack);
    Call("VekLoginOut");
}

void AdManager::VekBindLogin(const std::string& platform, std::function<void(Rec<LoginInfo>)> callback,
                             TextAction failcallback) {
    s_calls.bound = std::move(callback);
    s_calls.bindFailed = std::move(failcallback);
    Call("VekBindLogin", {platform});
}

void AdManager::LoginBackCallNative() {
    // Without a login there is no id to pass on, and the device hears nothing.
    if (CommondInfo::loginInfo)
        Call("setUserid", {ToText(CommondInfo::loginInfo->userid)});
}

void AdManager::BackGooGleIosNativeLogin(std::function<void(Rec<GooGleUserInfo>)> success, Action fail) {
    s_calls.google = std::move(success);
    s_calls.googleFailed = std::move(fail);
    Call("GoogleLogin");
}

// The user comes back as the result of the call itself, with no callback.
// BackFaceBookIosNativeLogin gets its user through the answers instead.
Rec<FaceBookUserInfo> AdManager::BackFaceBookNativeLogin() { return FromJson<FaceBookUserInfo>(Call("FaceBookLogin")); }

void AdManager::BackAppleNativeLogin(std::function<void(Rec<AppleUserInfo>)> success, Action fail) {
    s_calls.apple = std::move(success);
    s_calls.appleFailed = std::move(fail);
}

void AdManager::BackFaceBookIosNativeLogin(std::function<void(Rec<FaceBookUserInfo>)> success, Action fail) {
    s_calls.facebook = std::move(success);
    s_calls.facebookFailed = std::move(fail);
}

void AdManager::UserWxLogin(std::function<void(Rec<LoginInfo>)> call) {
    CommondInfo::isLoginFoundOpen = false;
    s_calls.marketSignedIn = std::move(call);
    Call("wxLogin");
}

void AdManager::ExitLogin() { Call("exitLogin"); }

static void TakeMarketLogin(const std::string& text) {
    // Set before the callback runs, so that the callback already sees whether the login page may
    // open.
    CommondInfo::isLoginFoundOpen = NetManager::CloudIsKnown();  // whoever looks into the cloud next decides
    RunOnce(s_calls.marketSignedIn, Platfrom::Instance().ChineseLoginWX(text));
}

static void TakeIdentity(const std::string& text) {
    Rec<TouristsInfo> info = FromJson<TouristsInfo>(text);
    // An answer without a uuid changes nothing: the phone's data stays as it was and the callback
    // goes on waiting for a better one.
    if (!info || info->uuid.empty())
        return;
    PhoneInfo& phone = PhoneInfo::Instance();
    phone.platform = info->platformOs;
    phone.drivers = info->drivers;
    phone.packageName = info->packageName;
    phone.uuid = info->uuid;
    phone.version = info->version;
    phone.country = info->country;
    RunOnce(s_calls.identity);
}

static void TakeAccount(const std::string& text) {
    Rec<VEKUserInfo> user = FromJson<VEKUserInfo>(text);
    // An account without an id counts as a failed sign-in, told with an empty text where
    // VekLoginFail would bring a code. The success callback is used up by its answer, while the
    // one for failure stays for another try.
    if (user && !user->id.empty())
        RunOnce(s_calls.signedIn, user);
    else
        Run(s_calls.signInFailed, "");
}

static void TakeBinding(const std::string& text) {
    Rec<VekBindInfo> binding = FromJson<VekBindInfo>(text);
    // There must be an account for the binding to go to, so a binding that arrives after signing
    // out is reported as failed.
    if (!binding || !CommondInfo::vekUserInfo)
        return Run(s_calls.bindFailed, "");
    // The account is changed before the player's data is asked for, and stays changed if that
    // request fails. The bound callback runs only once the data has come.
    CommondInfo::vekUserInfo->bindStaus = binding->bindStaus;
    CommondInfo::vekUserInfo->platform = binding->platform;
    CommondInfo::vekUserInfo->isGuest = false;
    NetManager::LoginRequestUserData([](NetResult result, const Rec<LoginInfo>& info) {
        if (result == NetResult::Good)
            Run(s_calls.bound, info);
        else
            Run(s_calls.bindFailed, "");
    });
}

static void SignedOut(const std::string&) {
    // Everything about the player is cleared before the callback runs, so it finds nobody signed
    // in. Both references to the login go together, or one of them would keep it alive.
    CommondInfo::vekUserInfo = nullptr;
    CommondInfo::loginInfo = NetManager::UserLoginInfoData = nullptr;
    Store::Delete("loginStatus");
    Run(s_calls.signedOut);
}

// Somebody without an id hasn't signed in.
template <class User>
static void TakeUser(const std::string& text, std::string User::*id, std::function<void(Rec<User>)>& signedIn,
                     AdManager::Action& failed) {
    // The member pointer names the field that holds the id, which lets one function serve Google,
    // Apple and Facebook alike.
    Rec<User> user = FromJson<User>(text);
    // Taken out whatever the answer says: a failed one ends the request as well. Failure is also
    // what is reported when nobody waits for the success.
    auto success = std::exchange(signedIn, nullptr);
    if (user && !((*user).*id).empty() && success)
        success(user);
    else
        RunOnce(failed);
}

static void TakeGoogle(const std::string& text) {
    TakeUser(text, &GooGleUserInfo::google_id, s_calls.google, s_calls.googleFailed);
}

static void TakeApple(const std::string& text) {
    TakeUser(text, &AppleUserInfo::apple_client_user, s_calls.apple, s_calls.appleFailed);
}

static void TakeFacebook(const std::string& text) {
    TakeUser(text, &FaceBookUserInfo::facebook_id, s_calls.facebook, s_calls.facebookFailed);
}

// The store

bool AdManager::OpenStore(const std::string& money) {
    Rec<ProductInfo> product = ShopRows::GetProduct("android", money);
    // The product, an account and a device are all needed, or nothing is sent. True only means
    // that the request went out; how it ended is told later by storeClosed and receiptCame.
    const Rec<VEKUserInfo>& user = CommondInfo::vekUserInfo;
    if (!product || !user || !Device::Current())
        return false;
    VekRoleInfo role{user->id, user->name, GameData::Instance().playInfo->playerLevel};
    // The text called money is the key by which the product is found, while the amount to pay is
    // read from the product's row.
    VEKPayParamters pay{money, product->name, ToDouble(product->money)};
    Call("shopBuyRequest", {ToJson(role), ToJson(pay)});
    return true;
}

std::string AdManager::GetPrice(const std::string& money) { return Call("getPrice", {money}); }

static void PayLocally(const char* method, const std::string& productId, float money) {
    // The mask goes up before the device is called, so it already covers the game when the payment
    // begins.
    Platfrom::ShowTopMask();
    Call(method, {productId, ToText(money)});
}

void AdManager::PayByWx(const std::string& productId, float money) { PayLocally("payBywx", productId, money); }
void AdManager::PayByZfb(const std::string& productId, float money) { PayLocally("payByzfb", productId, money); }

// Three answers end here: purchaseSuccessful as bought, purchaseFail as not bought, and
// androidPurchaseSuccessful as bought only if its text is "1". Listeners hear of it either way,
// but only a purchase is reported.
static void CloseStore(bool bought) {
    if (bought)
        AdManager::GameBuryingPoint("930");
    AdManager::storeClosed(bought);
}

static void TakeReceipt(const std::string& text) {
    Rec<BuyGoodsInfo> receipt = FromJson<BuyGoodsInfo>(text);
    // A receipt without a transaction id is dropped, and nobody hears of it.
    if (receipt && !receipt->transaction_id.empty())
        AdManager::receiptCame(*receipt);
}

// Videos

static void Rewarded() {
    // The callback is used up here, so if the end of the same video is told twice the player still
    // gets one reward.
    RunOnce(s_calls.rewarded);
    AdManager::GameBuryingPoint("915");
}

void AdManager::playRewardAds(Action callBack, Action callFaile) {
    // Both are stored before the pass is looked at, because with a full pass the reward is given
    // within this very call.
    s_calls.rewarded = std::move(callBack);
    s_calls.noVideo = std::move(callFaile);
    auto play = [] {
        GameBuryingPoint("85");
        Call("PlayAdVideo");
    };
    int pass = noAdsPass();
    // A 2 gives the reward at once with no video. A 1 offers the pass first, but only in
    // MainScene, and hands over both ways on: reward or video. With any other value, or a 1 in
    // another scene, the video simply plays.
    if (pass == 2)
        Rewarded();
    else if (pass == 1 && CommondInfo::NameScene == "MainScene")
        offerNoAdsPass(Rewarded, play);
    else
        play();
}

static void NoVideo(const std::string&) {
    constexpr int kNoVideoText = 748;
    Sounds::Play("gold_shortage");
    Hooks::showTip(kNoVideoText);
    // The sound and the tip come in any case. If nobody has asked for a video, the matter ends
    // here and the question of consent isn't raised.
    if (!s_calls.noVideo)
        return;
    Run(s_calls.noVideo);
    if (CommondInfo::isEuropeanUnion)
        AdManager::showAdConsent();
}

// The device

void AdManager::HideSplash() { Call("hideSplash"); }

void AdManager::VersionInit(TextAction callBack) {
    s_calls.version = std::move(callBack);
    Call("getVerName");
}

void AdManager::OpenPhoto(TextAction callBack) {
    s_calls.photo = std::move(callBack);
    Call("OpenGallery");
}

// Text that isn't a number is dropped without an event, so the last known state stays.
static void TakeNotices(const std::string& state) {
    if (!IsInt(state))
        return;
    GameData::Instance().isOpenNotice = ToInt(state);
    EventManager::dispatchEvent(EventType::NOTIFICATIONS);
}

// Here the event goes out even if the text is neither "0" nor "1". The state then stays as it was,
// but whoever waits for the settings to close still hears of it.
static void TakeNoticeSetting(const std::string& state) {
    if (state == "0" || state == "1")
        GameData::Instance().isOpenNotice = ToInt(state);
    EventManager::dispatchEvent(EventType::NOTIFICATIONS);
}

// The state is taken from the call's own result. The device may also send it later as
// PostNotificationStatus, which ends in the same handler.
void AdManager::GetNotificationState() { TakeNotices(Call("getNotificationStatus")); }
void AdManager::OpenNotificationSettings() { Call("OpenSetting"); }
void AdManager::OpenEuropeanAd() { Call("openAdFrom"); }
void AdManager::RateToScoreingPanel() { Call("JumpPlay"); }
void AdManager::MoreGame(const std::string& packageId) { Call("ToMoreGame", {packageId}); }
void AdManager::GoToLoad() { Call("openDHC"); }
void AdManager::OpenNet() { Call("openNet"); }

// Consent

constexpr const char* kConsentKey = "Privacy_show";
// A stored 0 is neither of these and stands for a player who hasn't answered yet; AsksConsent
// relies on that.
constexpr int kYes = 1, kNo = 2;

// The answer is stored before CountStart asks for it. In this way a start that was held back for
// want of consent is counted now.
void AdManager::AgreeAgreement() {
    Store::SetInt(kConsentKey, kYes);
    Call("agreeAgreement");
    CountStart();
}

void AdManager::CancelAgreement() {
    Store::SetInt(kConsentKey, kNo);
    Call("cancelAgreement");
}

bool AdManager::AsksConsent() { return CommondInfo::isEuropeanUnion && Store::Int(kConsentKey) == 0; }
// Within the European Union nothing is counted until the player has agreed. Elsewhere a missing
// answer is enough, but a stored no holds everywhere.
bool AdManager::MayCount() { return !AsksConsent() && Store::Int(kConsentKey) != kNo; }

// Pages where players meet

static void CompleteVisit(int task, const char* key) {
    // A task the player doesn't have leaves no mark either. Opening the page is all it takes;
    // nothing is heard back from it.
    if (!TaskModel::Instance().taskStateDic.Has(task))
        return;
    Store::SetInt(key, 1);
    TaskModel::Instance().Finish(task);
}

void AdManager::OpenFaceBook() {
    Call("openFb");
    CompleteVisit(18010, "addFaceBook");
}

void AdManager::OpenDcGroup() {
    Call("openDc");
    CompleteVisit(18040, "adddcgroup");
}

void AdManager::OpenIgGroup() {
    Call("openIg", {Platfrom::Instance().socialLink});
    Store::SetInt("addiggroup", 1);
}

void AdManager::OpenTwGroup() {
    Call("openTw");
    Store::SetInt("addtwgroup", 1);
}

// Reports

void AdManager::GameBuryingPoint(const std::string& point) {
    // What comes up while counting isn't allowed is dropped and not kept for later.
    if (MayCount())
        Call("BuryingPoint", {point});
}

void AdManager::Report(const std::string& eventName, const Pairs& paramsDict) {
    if (Device::Current() && MayCount())
        Device::Current()->Report(eventName, paramsDict);
}

// Answers

static void RestoredIsland(const std::string& product) {
    // Product "6" brings back land 25 and "7" land 27. Anything else gives 0: no land is added,
    // but the event still goes out, so listeners must be ready for 0.
    int mapType = product == "6" ? 25 : product == "7" ? 27 : 0;
    if (mapType != 0)
        GameData::Instance().playInfoCtl.AddBuyLandType(mapType);
    EventManager::dispatchEvent(EventType::RESTORYBUYSATTE, mapType);
}

static void Answer(const std::string& method, const std::string& argument) {
    // The names are the device's own and have to match letter for letter. The table is built once,
    // at the first answer.
    static const std::map<std::string, void (*)(const std::string&)> kAnswers{
        {"TouristsNativeLoginSuccessCall", TakeIdentity},
        {"LoginCallBack", TakeAccount},
        {"VekLoginFail", [](const std::string& code) { Run(s_calls.signInFailed, code); }},
        {"VekBindLoginSuccess", TakeBinding},
        {"VekBindLoginFail", [](const std::string& code) { Run(s_calls.bindFailed, code); }},
        {"LogoutCallBack", SignedOut},
        {"GooGleNativeIosLoginSuccess", TakeGoogle},
        {"GooGleNativeIosLoginFail", [](const std::string&) { RunOnce(s_calls.googleFailed); }},
        {"AppleNativeLoginSuccess", TakeApple},
        {"AppleNativeLoginFail", [](const std::string&) { RunOnce(s_calls.appleFailed); }},
        {"FaceBookNativeLoginSuccess", TakeFacebook},
        {"FaceBookNativeLoginFail", [](const std::string&) { RunOnce(s_calls.facebookFailed); }},
        {"LoginCall", TakeMarketLogin},
        {"androidPurchaseSuccessful", [](const std::string& result) { CloseStore(result == "1"); }},
        {"purchaseSuccessful", [](const std::string&) { CloseStore(true); }},
        {"BuyGoodsSuccess", TakeReceipt},
        {"purchaseFail", [](const std::string&) { CloseStore(false); }},
        {"RestoreSuccessFull", RestoredIsland},
        {"LanguageInit", [](const std::string& code) {
             // True only from a first start until the game is ready; outside that time the
             // device's language is ignored.
             if (s_asksLanguage)
                 Language::Choose(code);
         }},
        {"playAdsOver", [](const std::string&) { Rewarded(); }},
        {"PlayAdFaile", NoVideo},
        {"PostNotificationStatus", TakeNotices},
        {"SetIosNotNotificationStatus", TakeNotices},
        {"SettingSuccess", TakeNoticeSetting},
        {"VersionLocal", [](const std::string& version) { Run(s_calls.version, version); }},
        {"GetImagePath", [](const std::string& path) {
             // An empty path means no picture, and the callback isn't told.
             if (!path.empty())
                 Run(s_calls.photo, path);
         }},
    };
    // An answer with an unknown name is passed over in silence.
    if (auto answer = kAnswers.find(method); answer != kAnswers.end())
        answer->second(argument);
}

void AdManager::Listen() {
    // Whoever still waited from before is forgotten, even when there is no device to listen to.
    s_calls = {};
    if (!Device::Current())
        return;
    // The receiver is set before the first questions go out, so that answers to them are heard.
    Device::Current()->SetReceiver(Answer);
    // Cleared before the next call, which counts the start as soon as it knows where the player
    // is.
    s_isStartCounted = false;
    GetIsEuropeanUnion();
    GetNotificationState();
}
