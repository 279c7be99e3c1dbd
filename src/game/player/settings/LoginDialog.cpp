/*
 * Passes a sign-in from the platform on to the server, and its outcome to PlayerAccount. Each
 * button gives AdManager one callback for a known user and Failed for the other case. The first
 * copies the device's data into PhoneInfo, then logs in at the server with the fields that this
 * kind of user has. Answered goes on with the account that NetManager holds by then.
 */
#include "game/player/settings/LoginDialog.h"

#include "game/net/AdManager.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/player/start/PlayerAccount.h"

COMPONENT(LoginDialog, BaseDialog, ClickGoogleBtn, ClickIosBtn, ClickFaceBook);

// The three user records are different types with the same field names, so one template serves
// them all. It runs before the login call, so PhoneInfo is filled by then.
template <class User>
static void TakeDevice(const User& user) {
    PhoneInfo& phone = PhoneInfo::Instance();
    phone.platform = user.platformOs;
    phone.drivers = user.drivers;
    phone.uuid = user.uuid;
    phone.country = user.country;
    phone.packageName = user.packageName;
    phone.version = user.version;
}

// An account that the server has let in waits there.
static void Answered() { PlayerAccount::GoOnWith(NetManager::UserLoginInfoData); }
static void Failed() { PlayerAccount::GoOnWith(nullptr); }

void LoginDialog::ClickGoogleBtn() {
    Platfrom::ShowTopMask();
    auto known = [](const Rec<GooGleUserInfo>& user) {
        TakeDevice(*user);
        NetManager::AndroidLogin({user->google_id, user->nickname, user->avatar, user->email}, Answered);
    };
    AdManager::BackGooGleIosNativeLogin(known, Failed);
    CloseAction();
}

void LoginDialog::ClickIosBtn() {
    Platfrom::ShowTopMask();
    auto known = [](const Rec<AppleUserInfo>& user) {
        TakeDevice(*user);
        NetManager::IosLogin({user->apple_client_user, user->nickname}, Answered);
    };
    AdManager::BackAppleNativeLogin(known, Failed);
    CloseAction();
}

// Some phones answer at once, others when their player has signed in there.
void LoginDialog::ClickFaceBook() {
    auto known = [](const Rec<FaceBookUserInfo>& user) {
        TakeDevice(*user);
        NetManager::FaceBookLogin({user->facebook_id, user->nickname, user->avatar}, Answered);
    };
    AdManager::BackFaceBookIosNativeLogin(known, Failed);
    Rec<FaceBookUserInfo> user = AdManager::BackFaceBookNativeLogin();
    if (!user || user->facebook_id.empty())
        return Failed();
    Platfrom::ShowTopMask();
    // An answer that is there at once takes the same path as a later one.
    known(user);
    CloseAction();
}
