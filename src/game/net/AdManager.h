#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/CodePlace.h"
#include "game/core/Hooks.h"
#include "game/core/ServerRecords.h"
#include "game/net/DeviceRecords.h"
#include "game/net/NetRecords.h"

// The game's door to the phone's own layer: purchases, rewarded videos, accounts, notices, reports. It turns requests
// into calls by name, and the answers, which come by name in a later frame, into the callbacks that were handed over.
// There is one place for each kind of request: a new one takes it over.
class AdManager {
public:
    using Action = std::function<void()>;
    using TextAction = std::function<void(const std::string&)>;

    // Takes the device's answers from now on.
    static void Listen();

    // Who plays, and where
    static void GetIsEuropeanUnion();
    // Settles the language at the first start; one that the player chose stays.
    static void SetDefaultLanguage(Action call);
    static void TouristsNativeLogin(Action call);
    static void VekLoginGame(std::function<void(Rec<VEKUserInfo>)> call, TextAction failCall);
    static void VekLoginOut(Action callBack);
    // "IOS", "FACEBOOK", "GOOGLE" or "EMAIL". The answer is the new sign-in, or a code.
    static void VekBindLogin(const std::string& platform, std::function<void(Rec<LoginInfo>)> callback,
                             TextAction failcallback);
    static void LoginBackCallNative();
    static void BackGooGleIosNativeLogin(std::function<void(Rec<GooGleUserInfo>)> success, Action fail);
    static Rec<FaceBookUserInfo> BackFaceBookNativeLogin();
    // Phones that have these begin them by themselves.
    static void BackAppleNativeLogin(std::function<void(Rec<AppleUserInfo>)> success, Action fail);
    static void BackFaceBookIosNativeLogin(std::function<void(Rec<FaceBookUserInfo>)> success, Action fail);
    // The local market signs players in to the game's server itself. The answer is none when it hasn't.
    static void UserWxLogin(std::function<void(Rec<LoginInfo>)> call);
    static void ExitLogin();

    // The store and videos. Purchases.h buys; it hears here what the store says.
    // Opens the store for what a price key stands for: "4.99", "voucher_4.99".
    static bool OpenStore(const std::string& money);
    // What it costs there, in the store's own words; empty when it doesn't tell.
    static std::string GetPrice(const std::string& money);
    static inline Hook<void(bool bought)> storeClosed;
    // The proof that something is paid for. The store may repeat it, also at a later start.
    static inline Hook<void(const BuyGoodsInfo& receipt)> receiptCame;
    // The local market's own ways to pay, with a row of the server's price list. Nothing here leads to them.
    static void PayByWx(const std::string& productId, float money);
    static void PayByZfb(const std::string& productId, float money);
    static void playRewardAds(Action callBack, Action callFaile);

    // The device
    static void HideSplash();
    static void VersionInit(TextAction callBack);
    static void OpenPhoto(TextAction callBack);
    static void GetNotificationState();
    static void OpenNotificationSettings();
    static void OpenEuropeanAd();
    static void RateToScoreingPanel();
    static void MoreGame(const std::string& packageId);
    static void GoToLoad();
    static void OpenNet();

    // Consent: in the European Union nothing is counted before the player's yes. A no holds everywhere. Both are kept.
    static bool AsksConsent();
    static bool MayCount();
    static void AgreeAgreement();
    static void CancelAgreement();

    // Pages where players meet
    static void OpenFaceBook();
    static void OpenDcGroup();
    static void OpenIgGroup();
    static void OpenTwGroup();

    // Reports, of whoever may be counted
    static void GameBuryingPoint(const std::string& point);
    using Pairs = std::vector<std::pair<std::string, std::string>>;
    static void Report(const std::string& eventName, const Pairs& paramsDict);

    // The pass that spares its owner videos: 2 it runs, 1 now is the moment to offer it.
    static inline Hook<int()> noAdsPass;
    static inline Hook<void(Action bought, Action closed)> offerNoAdsPass;
    // Shows a player who got no video where to consent to them.
    static inline Hook<void()> showAdConsent;
};
