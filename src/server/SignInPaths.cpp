// Who somebody is. An identity counts only with its proof: the platform signs the ids that it hands out, and a guest's
// device has an id that nobody can guess.

#include <algorithm>
#include <chrono>

#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "server/Api.h"

namespace {
// What each way to sign in answers with, once Welcome has filled it. Welcome leaves the two level
// fields at 0.
struct SignedIn {
    int userid = 0;
    std::string nickname, avatar;
    int level = 0, app_svip_level_dateline = 0;
    int64_t last_login_time = 0;
    std::string appkey, uuid, accesstoken;
    int64_t expires = 0;
    std::string drivers, version, platformOS, sdk_id;
    RECORD(SignedIn, userid, nickname, avatar, level, app_svip_level_dateline, last_login_time, appkey, uuid,
           accesstoken, expires, drivers, version, platformOS, sdk_id);
};
}

// Whoever was a guest on this device isn't new.
static void Admit(ApiCall& call, const std::string& identity) {
    // The limits below hold for new accounts only. One row under either name, the identity itself
    // or the guest of this device, is enough to pass, so a full server still lets in those whom it
    // has.
    if (call.Sql("SELECT 1 FROM users WHERE platform IN (?, ?)", identity, Accounts::GuestOn(call.header("uuid"))).Next())
        return;
    if (!call.api.HasRoom())
        throw Refusal{"no room"};
    // Only identities with the guest prefix get as far as MayCome; for others the && stops before
    // it.
    if (identity.starts_with(Accounts::kGuest) && !call.api.newcomers.MayCome(call.address, call.api.Now()))
        throw Refusal{"too many newcomers"};
}

// The common end of all ways to sign in. It doesn't check the identity, so the caller must have
// proven it. Admit comes first: when it throws, no token has been made and SignIn hasn't been
// called.
static SignedIn Welcome(ApiCall& call, const std::string& identity, const std::string& nickname = {},
                        const std::string& avatar = {}) {
    Admit(call, identity);
    SignedIn answer;
    answer.accesstoken = RandomHex(24);
    Accounts::User user =
        call.api.accounts.SignIn(identity, nickname, call.header("uuid"), answer.accesstoken, call.api.Now());
    call.player = user;
    call.token = answer.accesstoken;
    answer.userid = user.id;
    answer.nickname = user.nickname;
    // The nickname is the account's, but the avatar is just what this request brought, so it is
    // empty for guests, testers and FromPlatform.
    answer.avatar = avatar;
    answer.last_login_time = user.login;
    // Counted from the sign-in that the account has noted: with a login at 1000 and a lifetime of
    // 600, this is 1600.
    answer.expires = user.login + Accounts::kTokenSeconds;
    answer.appkey = call.header("appkey");
    answer.uuid = call.header("uuid");
    answer.drivers = call.header("drivers");
    answer.version = call.header("version");
    answer.platformOS = call.header("platformOS");
    answer.sdk_id = identity;
    return answer;
}

// The signature that belongs to an account's id. It is worked out anew for each check and compared
// with what the sender brings, so the same id must give the same text each time.
static std::string Proof(const ApiCall& call, const std::string& account) {
    return Sign(call.api.settings.platformSecret, {"account", account});
}

namespace {
struct PlatformLogin {
    std::string sdk_id, sdk_token;
    RECORD(PlatformLogin, sdk_id, sdk_token);
};
}
// Here the id and its signature come in two fields, not joined by a dot. The id goes to Welcome
// without a prefix, as it does from Proven, so the same id leads to the same account whichever of
// these ways it takes.
static SignedIn FromPlatform(ApiCall& call, const PlatformLogin& login) {
    if (login.sdk_id.empty() || !SameSecret(login.sdk_token, Proof(call, login.sdk_id)))
        throw Refusal{"unknown account"};
    return Welcome(call, login.sdk_id);
}

static SignedIn FromDevice(ApiCall& call) {
    // In characters: an id of 31 is refused, one of 32 is accepted. A guest has no signature, so
    // the device's id has to do as the proof.
    constexpr size_t kUnguessable = 32;
    std::string device = call.header("uuid");
    if (device.size() < kUnguessable)
        throw Refusal{"unknown device"};
    return Welcome(call, Accounts::GuestOn(device));
}

// "ID.SIGNATURE", as the platform hands it out: these requests have no place for a token.
static std::string Proven(const ApiCall& call, const std::string& signedId) {
    // The last dot counts, so that an id may have dots itself: "a.b.SIG" is the id "a.b" with the
    // signature "SIG".
    size_t dot = signedId.rfind('.');
    std::string id = signedId.substr(0, dot);
    // Without a dot, dot + 1 wraps to 0 and the whole text would be taken for the signature, so
    // that case is refused before anything is compared.
    if (dot == std::string::npos || !SameSecret(signedId.substr(dot + 1), Proof(call, id)))
        throw Refusal{"unknown account"};
    return id;
}

namespace {
// The first field holds the id with its signature, as Proven takes it apart, and not the bare id.
struct AppleLogin {
    std::string apple_client_user, nickname;
    RECORD(AppleLogin, apple_client_user, nickname);
};
}
static SignedIn FromApple(ApiCall& call, const AppleLogin& login) {
    return Welcome(call, Proven(call, login.apple_client_user), login.nickname);
}

namespace {
struct GoogleLogin {
    std::string google_id, nickname, avatar, email;
    RECORD(GoogleLogin, google_id, nickname, avatar, email);
};
}
static SignedIn FromGoogle(ApiCall& call, const GoogleLogin& login) {
    return Welcome(call, Proven(call, login.google_id), login.nickname, login.avatar);
}

namespace {
struct FacebookLogin {
    std::string facebook_id, nickname, avatar;
    RECORD(FacebookLogin, facebook_id, nickname, avatar);
};
}
static SignedIn FromFacebook(ApiCall& call, const FacebookLogin& login) {
    return Welcome(call, Proven(call, login.facebook_id), login.nickname, login.avatar);
}

namespace {
struct TestLogin {
    std::string captcha;
    int userid = 0;
    RECORD(TestLogin, captcha, userid);
};
}
// Testers share an account. There is none unless this server's own settings name it.
static SignedIn FromTester(ApiCall& call, const TestLogin& login) {
    const ServerSettings& settings = call.api.settings;
    // Both must be set. A request that leaves its fields out has userid 0 and an empty captcha,
    // and these would match settings that nobody has filled in.
    const bool isOpen = settings.testAccount != 0 && !settings.testKey.empty();
    if (!isOpen || login.userid != settings.testAccount || !SameSecret(login.captcha, settings.testKey))
        throw Refusal{"unknown account"};
    return Welcome(call, "tester-" + ToText(login.userid));
}

namespace {
struct FirstLoginAsked {
    int userid = 0;
    std::string asker;  // the secret of this question
    RECORD(FirstLoginAsked, userid, asker);
};
struct FirstLogin {
    int is_first_login = 0;
    RECORD(FirstLogin, is_first_login);
};
}
// A welcome gift hangs on the answer, so it is yes to one question for each account.
static FirstLogin IsFirstLogin(ApiCall& call, const FirstLoginAsked& asked) {
    // The 0 that FirstLogin begins with is neither answer. The account is the one that the call is
    // signed in as, not the userid in the question.
    constexpr int kYes = 1, kNo = 2;
    return {call.api.accounts.Receive(call.player.id, "first login", asked.asker, call.api.Now()) ? kYes : kNo};
}

namespace {
struct UserFlags {
    int is_test = 0;
    RECORD(UserFlags, is_test);
};
}
// The same for each player: it comes from the server's settings and not from the account.
static UserFlags Flags(ApiCall& call, const Sender&) { return {call.api.settings.testUsers}; }

namespace {
struct Leaver {
    int userid = 0;
    RECORD(Leaver, userid);

    // Large things go one by one, with as long a pause after each, whoever leaves: others save in between, and somebody else's
    // large request has its turn. On a busy machine each takes long; the pause needn't.
    void Prepare(ApiCall& call) {
        // Nothing is deleted before the request counts as large.
        if (!call.isLarge)
            throw TakesMuch();
        // Seconds on a clock that doesn't jump when somebody sets the time, so a pause can't
        // become hours.
        auto now = [] { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); };
        const double begun = now();
        // The end of the pause is shared by all who leave. At 10.00 with leaversRest at 10.03,
        // this request gives way for another 0.03 seconds.
        if (const double rest = call.api.leaversRest - begun; rest > 0)
            throw TakesMuch{rest};
        bool more = false;
        // One thing in each transaction, so that the database is free again between two of them.
        call.api.database.Transaction([&] { more = call.api.accounts.DeleteOne(call.player.id); });
        constexpr double kLongest = 0.05;
        // As long as the deletion took, but 0.05 seconds at most: 0.02 gives a rest of 0.02, and
        // 0.3 gives one of 0.05.
        const double rest = std::min(now() - begun, kLongest);
        call.api.leaversRest = now() + rest;
        // The request has to come back for the next thing. Only when DeleteOne reports nothing
        // more does this end without throwing, and then Leave deletes the account itself.
        if (more)
            throw TakesMuch{rest};
    }
};
}
static JsonText Leave(ApiCall& call, const Leaver&) {
    call.api.accounts.Delete(call.player.id);
    return {};
}

// The ways to sign in go without kPlayer, since the player is known only after Welcome.
// IsFirstLogin and Leave use call.player, so they must keep it.
static const ApiPaths s_paths{
    Post("v2/token/oauth", kGame, FromPlatform),
    Post("v1/token/visitor", kGame, FromDevice),
    Post("v1/token/appleLoginValid", kGame, FromApple),
    Post("v1/token/googleLoginValid", kGame, FromGoogle),
    Post("v1/token/facebookLoginValid", kGame, FromFacebook),
    Post("v1/token/innerLogin", kGame, FromTester),
    Post("v1/user/isFirstLogin", kGame | kPlayer, IsFirstLogin),
    Post("v1/user/index", kPlayer | kLooks, Flags),
    Post("v1/user/cancelAccount", kGame | kPlayer, Leave),
};
