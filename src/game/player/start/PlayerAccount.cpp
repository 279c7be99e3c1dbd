#include "game/player/start/PlayerAccount.h"

#include <functional>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/land/GuideDlg.h"
#include "game/net/AdManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"
#include "game/player/start/FoundDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/QuestionDlg.h"

constexpr int kNotSignedIn = 1930;
constexpr const char* kBoundElsewhere = "4009";

static void Fail(int text) {
    Platfrom::HideTopMask();
    Hooks::showTip(text);
}

static void NotSignedIn(const std::string& = {}) {
    CommondInfo::offline = !NetManager::IsSignedIn();
    Fail(kNotSignedIn);
}

// Whoever gives up waiting plays on: what they had asked for must not happen to them later.
static int s_asked = 0;

static std::function<void(bool)> IfAwaited(std::function<void(bool)> then) {
    return [then = std::move(then), asked = ++s_asked](bool good) {
        if (asked == s_asked)
            then(good);
    };
}

// Signing in

// Who hears that their story is safe when the cloud has it
static std::pair<int, int> s_waits;

static Object* Welcome() {
    const bool isHere = std::exchange(s_waits, {}) == NetManager::WhoIsHere();
    return isHere ? DialogManager::Open("LoginSucess") : nullptr;
}

static const bool s_welcomes = Hooks::eachSecondAnywhere.Add([] {
    if (s_waits.first && NetManager::CloudIsKnown() && CommondInfo::isLoginFoundOpen)
        PopupQueue::OpenDiaogByName("LoginSucess", 0, Welcome);
});

static void WelcomeWhenSafe(const std::function<void()>& tellMeanwhile) {
    s_waits = NetManager::WhoIsHere();
    if (NetManager::CloudIsKnown())
        return void(Welcome());
    NetManager::LoginJudgeFirst();
    tellMeanwhile();
}

// Who is signed in stays so, though the cloud doesn't answer now: it is asked again meanwhile.
static void LookIntoCloud(const Rec<LoginInfo>& info) {
    LoadingCanvas::GetServerGameData(info, [] { WelcomeWhenSafe(LoadingCanvas::TellUnreadable); }, [] {
        WelcomeWhenSafe([] { Hooks::showTip(Texts::offline); });
        NetManager::BeginUploads();
    });
}

void PlayerAccount::GoOnWith(Rec<LoginInfo> info) {
    if (!info)
        return NotSignedIn();
    LookIntoCloud(info);
    // The game may have begun without the server: nothing is known of events and prices then.
    NetManager::GetServerCurrentTime([](NetResult result, int64_t time) {
        if (result == NetResult::Good)
            CommondInfo::servertime = time;
    });
    NetManager::RequestFacts();
}

void PlayerAccount::SignIn() {
    Store::Delete(NetManager::kEnds);  // whoever connects goes on with their account
    CommondInfo::offline = false;  // uploads don't sign in meanwhile
    Platfrom::ShowTopMask();
    AdManager::VekLoginGame(
        [](Rec<VEKUserInfo> user) {
            CommondInfo::vekUserInfo = std::move(user);
            NetManager::LoginRequestUserData([](NetResult result, const Rec<LoginInfo>& info) {
                GoOnWith(result == NetResult::Good ? info : nullptr);
            });
        },
        NotSignedIn);
}

// Uploads wait from here on: what is signed in next may have a progress of its own. Nobody can take back what the platform is asked
// for: whoever didn't wait plays on with the account that they have then, and hears of it. What the settings offer isn't for that one.
static void Leave(std::function<void()> then, int lateWord = 0) {
    CommondInfo::isLoginFoundOpen = false;
    if (Platfrom::Instance().IsChinese)
        AdManager::ExitLogin();
    AdManager::VekLoginOut([=, asked = ++s_asked] {
        if (asked == s_asked)
            return then();
        CommondInfo::offline = true;
        NetManager::SignInAgain();
        if (!lateWord)
            return;
        for (const char* page : {"QuestionDlg", "SettingDlg"})
            if (auto open = Scene::Find(page))
                open->Get<BaseDialog>()->CloseAction();
        Hooks::showTip(lateWord);
    });
}

static void MoveOver() {
    Platfrom::ShowTopMask();
    auto movedOut = IfAwaited([](bool good) { good ? Leave(PlayerAccount::SignIn) : NotSignedIn(); });
    NetManager::UpGameDataToServer([movedOut](bool) { NetManager::MoveOut(movedOut); });
}

bool PlayerAccount::HasStory() { return Store::Int("GuideId") != GuideDlg::FirstMerges; }

bool PlayerAccount::HasToldName() {
    const std::string& name = GameData::Instance().playInfo->playerName;
    const bool isProposed = name.starts_with(kUnnamed) && name.size() == kUnnamed.size() + kNameLetters;
    return !name.empty() && !isProposed;
}

// Who holds the binding may be somebody else who plays here, with a story of their own. A guest who has left finds no way back.
static void AskToMoveOver() {
    constexpr int kLink = 1904, kOnlyOneGoesOn = 92822, kYes = 1926;
    if (!PlayerAccount::HasStory() || CloudNotes::LooksAsLeft())
        return MoveOver();
    Platfrom::HideTopMask();
    QuestionDlg::Ask(kLink, Texts::Of(kOnlyOneGoesOn), Texts::back, kYes, MoveOver);
}

void PlayerAccount::Bind(const std::string& platform) {
    Store::Delete(NetManager::kEnds);
    Platfrom::ShowTopMask();
    // What the cloud holds of the same player came from here: there is nothing to choose.
    int known = NetManager::CloudIsKnown() && CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0;
    auto bound = [known](const Rec<LoginInfo>& info) {
        if (info->userid != known)
            return LookIntoCloud(info);
        NetManager::SettleCloud();
        Platfrom::HideTopMask();
        WelcomeWhenSafe(0);
    };
    auto refused = IfAwaited([](bool isHeld) { isHeld ? AskToMoveOver() : NotSignedIn(); });
    AdManager::VekBindLogin(platform, bound, [refused, bound, known](const std::string& code) {
        // The server may not have answered after that, or for longer: the earlier sign-in is the same account's.
        if (CommondInfo::GetLoginState() == 2 && CommondInfo::loginInfo && (known || NetManager::IsSignedIn()))
            return bound(CommondInfo::loginInfo);
        refused(code == kBoundElsewhere);
    });
}

void PlayerAccount::GiveUp() {
    ++s_asked;
    Store::Delete(NetManager::kEnds);
    CommondInfo::isLoginOut = false;
    CommondInfo::offline = !NetManager::IsSignedIn();
    NetManager::IsSignedIn() ? NetManager::BeginUploads() : NetManager::SignInAgain();
}

// Leaving

static void BeginAnew() { Scene::Load("LoadingScene"); }

static void LeaveForNow(std::function<void()> then) {
    constexpr int kLoggedOut = 98900;
    Store::SetInt(PlayerAccount::kPlayedBefore, 1);
    Leave(std::move(then), kLoggedOut);
}

void PlayerAccount::LogOut() {
    Platfrom::ShowTopMask();
    NetManager::UpGameDataToServer(IfAwaited([](bool) {
        CloudNotes::Leave();
        LeaveForNow([] {
            BeginAnew();
            AdManager::Report("logout", {{"logout_reason", "1"}});
            AdManager::Report("logout", {{"online_time", ToText(int(Clock::Time()))}});
        });
    }));
}

void PlayerAccount::SwitchPlayer() {
    Platfrom::ShowTopMask();
    NetManager::UpGameDataToServer(IfAwaited([](bool stored) {
        if (!stored && FoundDialog::AskNow())
            return Platfrom::HideTopMask();
        if (!stored)
            return Fail(Texts::serverIsAway);
        CommondInfo::isLoginOut = true;
        LeaveForNow(BeginAnew);
    }));
}

void PlayerAccount::Delete() {
    Platfrom::ShowTopMask();
    auto ended = IfAwaited([](bool good) {
        if (!good)
            return Fail(Texts::serverIsAway);
        Store::SetInt(kEnded, 1);
        BeginAnew();
    });
    if (CommondInfo::vekUserInfo)
        Store::SetText(NetManager::kEnds, CommondInfo::vekUserInfo->id);
    Store::Secure();
    NetManager::DeleteAccount([ended](NetResult result) {
        Store::Delete(NetManager::kEnds);
        ended(result == NetResult::Good);
    });
}
