/*
 * Signs the player in and runs the questions that hang on the account, such as its welcome, its
 * move and its end. Good sign-ins through LoginRequestUserData and VisitorLogin end in KeepLogin,
 * which makes the account the current one; NativeLogin and GetTestData only park theirs in
 * UserLoginInfoData. While the game is offline, SignInAgain repeats itself until the server
 * answers, then starts RequestFacts and BeginUploads. The welcome question and the word for a move
 * must survive a restart, so they lie in the Store and are deleted once they are answered.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Digest.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/net/AdManager.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"

constexpr float kStartTimeout = 10;  // seconds, for requests that the player waits for
constexpr int kVisitorTries = 10;
constexpr int kWelcomeGems = 100;

// Letters and mails are their owner's. What was written before anybody had signed in is the first one's.
static void ForgetServices() {
    // KeepLogin calls this before it writes loginInfo, so at the first sign-in on a device the key
    // is missing and the letter stays.
    if (Store::Has("loginInfo"))
        Store::Delete(NetManager::kUnsentLetter);
    CommondInfo::feedBackInfos.clear();
    GameData::Instance().emailRewardInfo = GameData::Instance().reloadInfo = nullptr;
}

void NetManager::KeepLogin(Rec<LoginInfo> info) {
    // The comparisons with the old sign-in come before loginInfo is replaced. A new token for
    // account 7 makes isNew true but leaves s_signIns alone, so answers that are awaited for 7
    // still count; account 9 in its place raises it.
    bool isNew = !IsSignedIn() || CommondInfo::loginInfo->accesstoken != info->accesstoken;
    if (!CommondInfo::loginInfo || CommondInfo::loginInfo->userid != info->userid)
        ForgetServices();
    s_signIns += !IsSignedIn() || CommondInfo::loginInfo->userid != info->userid;
    CommondInfo::loginInfo = info;
    UserLoginInfoData = nullptr;
    // A copy, since info is now the current sign-in itself: clearing its token would sign the
    // player out again.
    LoginInfo kept = *info;
    kept.accesstoken.clear();
    Store::SetText("loginInfo", ToJson(kept));
    if (isNew)
        signedIn();
}

bool NetManager::IsSignedIn() { return CommondInfo::loginInfo && !CommondInfo::loginInfo->accesstoken.empty(); }

std::pair<int, int> NetManager::WhoIsHere() { return {Login() ? Login()->userid : 0, s_signIns}; }

void NetManager::LoginRequestUserData(std::function<void(NetResult, Rec<LoginInfo>)> callback) {
    LoginUserInfo body;
    body.userid = CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0;
    if (CommondInfo::vekUserInfo) {
        body.sdk_id = CommondInfo::vekUserInfo->id;
        body.sdk_token = CommondInfo::vekUserInfo->token;
    }
    auto answered = [callback = std::move(callback)](NetResult result, Rec<LoginInfo> info) {
        // An account number of 0 means that nobody was signed in, although the answer is good. The
        // callback then gets Refused and no record; otherwise KeepLogin has run before it, and it
        // finds the player signed in.
        if (info && info->userid == 0)
            result = NetResult::Refused;
        if (result == NetResult::Good)
            KeepLogin(info);
        if (callback)
            callback(result, result == NetResult::Good ? info : nullptr);
    };
    Ask<LoginInfo>("v2/token/oauth", ToJson(body), NetHeaders::Common, answered, kStartTimeout);
}

void NetManager::BeginUploads() {
    static int s_failures = 0;
    CommondInfo::isLoginFoundOpen = CloudIsKnown();
    LookIntoCloud([asked = WhoIsHere()](Cloud found, const Rec<GameServerData>& document) {
        bool isHere = IsSignedIn() && WhoIsHere() == asked;
        // Only a silent cloud is asked again. When the player has changed meanwhile, the first
        // test ends the matter before IsLater can arrange another try for an account that is gone.
        if (!isHere || IsLater(found == Cloud::Silent ? NetResult::Unreachable : NetResult::Good, s_failures, BeginUploads))
            return;
        if (found != Cloud::Own)
            return playedElsewhere(found, document);
        SettleCloud();
        UpGameDataToServer({}, true);
    });
}

// Several requests may have been refused at once: they wait for the same sign-in. The account must be the same, or what
// they have to say is somebody else's.
void NetManager::Renew(const std::string& refused, std::function<void(bool)> then) {
    if (!CommondInfo::loginInfo || UserLoginInfoData)
        return then(false);
    // Another request has renewed the token since this one left: it was refused with A while B is
    // here already. It can be repeated at once.
    if (CommondInfo::loginInfo->accesstoken != refused)
        return then(IsSignedIn());
    s_renewing.push_back(std::move(then));
    if (s_renewing.size() > 1)
        return;
    LoginRequestUserData([user = CommondInfo::loginInfo->userid](NetResult result, const Rec<LoginInfo>& info) {
        // The list is emptied before the calls, so that one which is refused again and comes back
        // to Renew starts a new sign-in instead of growing the list under the loop. If the sign-in
        // now leads to another userid, all of them hear false.
        for (const auto& call : std::exchange(s_renewing, {}))
            call(result == NetResult::Good && info->userid == user);
    });
}

void NetManager::SignInAgain() {
    static int s_failures = 0;
    // Ends the chain: the try that was scheduled last still runs after a success and stops here.
    if (!CommondInfo::offline)
        return;
    // Also when this try is never answered. Whoever calls meanwhile begins the pause anew.
    constexpr const char* kNext = "SignInAgain";
    Tweens::KillId(kNext);
    Later(s_failures, SignInAgain).SetId(kNext);
    auto online = [](NetResult result, int64_t time) {
        if (result != NetResult::Good || !CommondInfo::offline)
            return;
        if (IsToEnd()) {  // the start had nobody to tell
            Tweens::KillId(kNext);
            // The account's end is settled before anything is uploaded. Offline stays true
            // meanwhile; an unreachable server leads back to SignInAgain, and any other answer
            // loads LoadingScene if the mark is still there.
            return DeleteAccount([](NetResult ended) {
                if (!IsLater(ended, s_failures, SignInAgain) && IsToEnd())
                    Scene::Load("LoadingScene");
            });
        }
        s_failures = 0;
        CommondInfo::offline = false;
        CommondInfo::servertime = time;
        RequestFacts();
        BeginUploads();
    };
    if (IsSignedIn())
        return GetServerCurrentTime(online);
    auto signedIn = [=](NetResult result, const Rec<LoginInfo>&) {
        if (result == NetResult::Good)
            GetServerCurrentTime(online);
    };
    auto known = [=](Rec<VEKUserInfo> user) {
        CommondInfo::vekUserInfo = std::move(user);
        LoginRequestUserData(signedIn);
    };
    AdManager::VekLoginGame(known, {});
}

void NetManager::VisitorLogin(std::function<void()> call) {
    static int s_failures = 0;
    Ask<LoginInfo>("v1/token/visitor", "", NetHeaders::Common, [call](NetResult result, Rec<LoginInfo> info) {
        if (result == NetResult::Unreachable) {
            if (s_failures < kVisitorTries)
                Later(s_failures, [call] { VisitorLogin(call); });
            return;
        }
        if (!info || info->userid == 0)
            return;
        KeepLogin(info);
        Store::SetInt("loginState", 1);
        if (call)
            call();
        AdManager::LoginBackCallNative();
    });
}

void NetManager::NativeLogin(const std::string& path, const std::string& body, LoginSuccessCall call) {
    Ask<LoginInfo>(path, body, NetHeaders::Common, [call = std::move(call)](NetResult, Rec<LoginInfo> info) {
        // Not KeepLogin: the current player stays in loginInfo until the choice between the
        // progresses is made. A failed sign-in leaves UserLoginInfoData as it was, and the
        // callback, which gets no result, has to look there.
        if (info && info->userid != 0) {
            CommondInfo::isLoginFoundOpen = false;
            UserLoginInfoData = info;
        }
        if (call)
            call();
    });
}

void NetManager::IosLogin(const IosLoginInfo& info, LoginSuccessCall call) {
    NativeLogin("v1/token/appleLoginValid", ToJson(info), std::move(call));
}

void NetManager::AndroidLogin(const AndroidLoginInfo& info, LoginSuccessCall call) {
    NativeLogin("v1/token/googleLoginValid", ToJson(info), std::move(call));
}

void NetManager::FaceBookLogin(const FacebookLoginInfo& info, LoginSuccessCall call) {
    NativeLogin("v1/token/facebookLoginValid", ToJson(info), std::move(call));
}

namespace {
struct Info {
    std::string captcha;
    int userid = 0;
    RECORD(Info, captcha, userid);
};
}
static Info s_testAccount;

void NetManager::SetTestAccount(int userid, std::string key) { s_testAccount = {std::move(key), userid}; }

void NetManager::GetTestData(std::function<void(Rec<GameServerData>)> callback) {
    auto found = [callback](NetResult, const Rec<GameServerData>& document) {
        UserLoginInfoData = nullptr;
        if (document)
            document->digest.clear();  // this player's cloud doesn't have it
        callback(document);
    };
    auto signedIn = [=](NetResult, const Rec<LoginInfo>& info) {
        if (!info || info->userid == 0) {
            LogInfo("出错了");
            return callback(nullptr);
        }
        // GetServerDate asks as whoever waits here. The player's own loginInfo isn't touched, and
        // found clears this again whatever the result was, before the callback runs.
        UserLoginInfoData = info;
        GetServerDate(found);
    };
    Ask<LoginInfo>("v1/token/innerLogin", ToJson(s_testAccount), NetHeaders::Tester, signedIn);
}

// The server says yes to one question for each account. The question is stored until it is answered, and goes in the
// frame in which the gems come.
constexpr const char* kWelcomeKey = "welcomeAsked";

namespace {
struct FirstLoginAsked {
    int userid = 0;
    std::string asker;
    RECORD(FirstLoginAsked, userid, asker);
};
struct is_first_loginClass {
    int is_first_login = 0;
    RECORD(is_first_loginClass, is_first_login);
};
}

static bool IsAsked(const std::string& question) {
    Rec<FirstLoginAsked> asked = FromJson<FirstLoginAsked>(question);
    return asked && NetManager::Login() && asked->userid == NetManager::Login()->userid;
}

void NetManager::LoginJudgeFirst() {
    if (!IsAsked(Store::Text(kWelcomeKey))) {
        if (!Login() || GameData::Instance().playInfo->isGetLoginReward == 1)
            return;
        // The random text is made once and stored with the question, so a repeated try, even after
        // a restart, sends exactly the same words.
        Store::SetText(kWelcomeKey, ToJson(FirstLoginAsked{Login()->userid, RandomHex(16)}));
    }
    WhenNoted(AskForWelcome);
}

void NetManager::AskForWelcome() {
    static int s_failures = 0;
    if (!Store::Settled())
        return WhenNoted(AskForWelcome);
    std::string question = Store::Text(kWelcomeKey);
    if (!IsSignedIn() || !IsAsked(question))  // a refusal would be the last word; the next sign-in asks again
        return;
    Ask<is_first_loginClass>("v1/user/isFirstLogin", question, NetHeaders::Token, [=](NetResult result, auto judgement) {
        // RequestFacts and LoginJudgeFirst can both have this question under way. The first answer
        // deletes it, and the second finds the stored text changed and stops, so the gems come
        // once.
        if (IsLater(result, s_failures, AskForWelcome) || Store::Text(kWelcomeKey) != question)
            return;
        Store::Delete(kWelcomeKey);
        if (!judgement || judgement->is_first_login != 1)
            return;
        GameData& game = GameData::Instance();
        game.playInfo->isGetLoginReward = 1;
        game.playInfoCtl.AddPlayInfoDiamond(kWelcomeGems);
        game.playInfo.Save();
        Hooks::rewardFlies(ItemIds::gems, {}, kWelcomeGems);
        CloudNotes::Played();  // nobody gives them again
        UpGameDataToServer({}, true);
    });
}

// Who is on the move. The word is good for one claim.
constexpr const char* kMovingKey = "accountLeft";

namespace {
struct Moving {
    int userid = 0;
    std::string word;
    RECORD(Moving, userid, word);
};
}

void NetManager::MoveOut(std::function<void(bool)> callback) {
    if (!IsSignedIn())
        return callback(false);
    std::string moving = ToJson(Moving{Login()->userid, RandomHex(16)});
    auto answered = [=](NetResult result, const std::string&) {
        if (result == NetResult::Good)
            Store::SetText(kMovingKey, moving);
        // The server's yes isn't enough: MoveIn needs the stored word, so the answer is good only
        // when the Store is secure too.
        callback(result == NetResult::Good && Store::Secure());
    };
    Send("v1/account/moveOut", moving, NetHeaders::Token, answered, kStartTimeout);
}

// A refusal means that an earlier claim has come through unheard.
void NetManager::MoveIn(std::function<void()> callback) {
    std::string stored = Store::Text(kMovingKey);
    Rec<Moving> moving = FromJson<Moving>(stored);
    if (!moving || !IsSignedIn())
        return callback();
    if (moving->userid == Login()->userid) {
        Store::Delete(kMovingKey);  // they have stayed
        return callback();
    }
    static int s_failures = 0;
    // Only the number changes, the word stays: a move noted for 12 is claimed by 30 with 12's
    // word. The variable stored keeps the old text for the comparison below.
    moving->userid = Login()->userid;
    Send("v1/account/moveIn", ToJson(*moving), NetHeaders::Token, [=](NetResult result, const std::string&) {
        if (result == NetResult::Unreachable)
            return void(Later(s_failures, [=] { MoveIn(callback); }));
        s_failures = 0;
        // Another MoveOut may have stored a new word while this claim was under way; that one must
        // stay.
        if (Store::Text(kMovingKey) == stored)
            Store::Delete(kMovingKey);
        callback();
    });
}

bool NetManager::IsToEnd() { return CommondInfo::vekUserInfo && Store::Text(kEnds) == CommondInfo::vekUserInfo->id; }

void NetManager::DeleteAccount(std::function<void(NetResult)> callback) {
    const bool isMarket = Platfrom::Instance().IsChinese;
    // The callback keeps this body with the number that was asked about. If 12 is refused and
    // Login() is 15 by then, the numbers differ and 15 is asked about next; a refusal of the same
    // number goes to the caller.
    GetUseInfo body{Login() ? Login()->userid : 0};
    auto answered = [=](NetResult result, const std::string&) {
        // It had ended already, unheard, and signing in again has made a new one.
        if (result == NetResult::Refused && Login() && Login()->userid != body.userid)
            return DeleteAccount(callback);
        callback(result);
    };
    Send("v1/user/cancelAccount", ToJson(body), isMarket ? NetHeaders::Record : NetHeaders::Token, answered, kStartTimeout);
}

namespace {
struct ServerTimeInfo {
    int64_t current_time = 0;
    RECORD(ServerTimeInfo, current_time);
};
}

void NetManager::GetServerCurrentTime(std::function<void(NetResult, int64_t)> callback) {
    auto answered = [callback = std::move(callback)](NetResult result, const Rec<ServerTimeInfo>& time) {
        // A time of 0 or less is no time: the result becomes Refused, and Clock learns nothing
        // from it. The callback still gets the number, so it has to go by the result.
        if (time && time->current_time <= 0)
            result = NetResult::Refused;
        if (time && result == NetResult::Good)
            Clock::LearnTrueTime(time->current_time);
        callback(result, time ? time->current_time : 0);
    };
    Ask<ServerTimeInfo>("v1/index/getCurrentTime", "", NetHeaders::Drivers, answered, kStartTimeout);
}

namespace {
struct VersionInfo {
    std::string version;
    int version_status = 0;
    RECORD(VersionInfo, version, version_status);
};
}

void NetManager::GetAppVersion() {
    static int s_failures = 0;
    Ask<VersionInfo>("v1/index/version", "", NetHeaders::Drivers, [](NetResult result, const Rec<VersionInfo>& newest) {
        if (IsLater(result, s_failures, GetAppVersion) || !newest)
            return;
        // Both fields are set before the event, as its listeners may read them.
        Platfrom::Instance().serverVersion = newest->version;
        Platfrom::Instance().needupdate = newest->version_status;
        EventManager::dispatchEvent(EventType::SHOWVERSIONPANEL);
    });
}

namespace {
struct UserIndex {
    int is_test = 0;
    RECORD(UserIndex, is_test);
};
}

void NetManager::RequestUserIndex() {
    static int s_failures = 0;
    GetUseInfo body{CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0};
    auto answered = [](NetResult result, const Rec<UserIndex>& index) {
        // A refusal brings no index and leaves isTestuser as it was.
        if (!IsLater(result, s_failures, RequestUserIndex) && index)
            CommondInfo::isTestuser = index->is_test == 1;
    };
    Ask<UserIndex>("v1/user/index", ToJson(body), NetHeaders::Device, answered);
}
