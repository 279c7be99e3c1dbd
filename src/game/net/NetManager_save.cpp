// The cloud's copy of the progress.

#include <algorithm>
#include <chrono>
#include <future>

#include "engine/core/Scene.h"
#include "engine/core/Task.h"
#include "engine/data/Digest.h"
#include "engine/data/JsonChanges.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"

void NetManager::GetServerDate(std::function<void(NetResult, Rec<GameServerData>)> callback) {
    GetUseInfo body{Login() ? Login()->userid : 0};
    auto answered = [callback = std::move(callback)](NetResult result, const Rec<UpLoadListInfo>& found) {
        bool stored = found && !found->list.empty();
        bool isReadable = stored && found->list.front()->release <= GameServerData::kRelease;
        Rec<GameServerData> document = isReadable ? found->list.front()->scene : nullptr;
        if (document)  // saved before an update, perhaps: it is compared with what the update has made of this device's
            document->playInfo->KeepPartOfLevel();
        callback(stored && !document ? NetResult::Refused : result, document);
    };
    Ask<UpLoadListInfo>("v1/UserGameProgress/index", ToJson(body), NetHeaders::Token, answered, 10);
}

// "loginin" once the cloud was looked into.
constexpr const char* kStatusKey = "loginStatus";
constexpr const char* kLost = "lost";

bool NetManager::CloudIsKnown() {
    std::string status = Store::Text(kStatusKey);
    bool guest = CommondInfo::vekUserInfo && CommondInfo::vekUserInfo->isGuest;
    return status != kLost && (guest || !status.empty());
}

void NetManager::AskCloudAgain() { Store::SetText(kStatusKey, kLost); }

// How far the player had got when the cloud last heard of it from here
constexpr const char* kSentLevel = "sentLevel";
constexpr const char* kSentExp = "sentExp";
constexpr const char* kSentNeed = "sentNeed";  // levels may change with an update

static PlayInfo Sent() {
    PlayInfo sent;
    sent.playerLevel = Store::Int(kSentLevel);
    sent.curExp = Store::Int(kSentExp);
    sent.levelNeed = Store::Int(kSentNeed);
    sent.KeepPartOfLevel();
    return sent;
}

static void NoteSent(const PlayInfo& player) {
    Store::SetInt(kSentLevel, player.playerLevel);
    Store::SetInt(kSentExp, player.curExp);
    Store::SetInt(kSentNeed, player.levelNeed);
}

bool NetManager::HasLostProgress() { return IsFurther(Sent(), *GameData::Instance().playInfo); }

// Under this sign-in the player has chosen between the two, or had nothing to choose: the next save may replace the cloud's.
static std::string s_settled;

static std::string Token() { return CommondInfo::loginInfo ? CommondInfo::loginInfo->accesstoken : ""; }

void NetManager::SettleCloud() {
    Store::SetText(kStatusKey, "loginin");
    CommondInfo::isLoginFoundOpen = true;
    s_settled = Token();
    NoteSent(*GameData::Instance().playInfo);
}

bool NetManager::IsFurther(const PlayInfo& one, const PlayInfo& other) {
    return std::pair(one.playerLevel, one.curExp) > std::pair(other.playerLevel, other.curExp);
}

// Uploads

namespace {
struct ProgressUpload {
    int userid = 0;
    int module_id = 1;
    std::string scene;
    std::string base, sum;  // with changes only: digests of what they belong to, and of what comes out
    int release = GameServerData::kRelease;
    RECORD(ProgressUpload, userid, module_id, scene, base, sum, release);
};

// What is to be uploaded. Its changes are empty when it must travel whole.
struct Compared {
    std::string document, digest, changes;
};
// A rich player's document has a million signs: nobody copies it.
using Progress = std::shared_ptr<const Compared>;
// What the cloud is known to hold since the player has signed in.
struct Confirmed {
    std::string token;
    Progress progress;
};
}
static Confirmed s_confirmed;

static Progress Known() { return s_confirmed.token == Token() ? s_confirmed.progress : nullptr; }

static Progress CompareWith(const Progress& known, std::string document) {
    std::string digest = Md5(document), changes = known ? JsonChanges(known->document, document) : "";
    return std::make_shared<Compared>(std::move(document), std::move(digest), std::move(changes));
}

// Whoever began an upload may have left meanwhile, or has a choice to make.
static bool GoesOn(int user) {
    return NetManager::IsSignedIn() && NetManager::Login()->userid == user && CommondInfo::isLoginFoundOpen;
}

// A guest's account is this device's alone.
static bool MayHoldMore() {
    return s_settled != Token() && CommondInfo::vekUserInfo && !CommondInfo::vekUserInfo->isGuest;
}

// Another device may have got further since this one has last saved.
static void Compare(std::function<void(bool good)> then) {
    NetManager::GetServerDate([then = std::move(then), user = CommondInfo::loginInfo->userid](
                                  NetResult result, const Rec<GameServerData>& cloud) {
        bool ahead = cloud && NetManager::IsFurther(*cloud->playInfo, *GameData::Instance().playInfo);
        bool good = result == NetResult::Good && !ahead;
        if (!good && result != NetResult::Unreachable && GoesOn(user))
            NetManager::cloudIsAhead(cloud);
        then(good && GoesOn(user));
    });
}

static void Upload(const Progress& progress, const NetManager::Stored& stored, bool isAhead = false) {
    std::string token = Token();
    ProgressUpload body{CommondInfo::loginInfo->userid};
    const Progress known = Known();
    bool partly = !progress->changes.empty() && known;
    if (!partly && !isAhead) {
        // A new player has no land before they see it. Such a progress can't be read again, and nothing would replace it.
        if (!GameServerData::FromText(progress->document))
            return stored(false);
        if (MayHoldMore())
            return Compare([=](bool good) { good ? Upload(progress, stored, true) : stored(false); });
    }
    s_settled.clear();  // should this one go unheard, another device may save before the next
    if (partly)
        body.base = known->digest, body.sum = progress->digest;
    body.scene = partly ? progress->changes : progress->document;
    auto answered = [=](NetResult result, const std::string&) {
        if (result == NetResult::Good)
            NoteSent(*GameData::Instance().playInfo);
        // Unheard, it may have arrived, and another device may save next: the server compares the following changes.
        if (result != NetResult::Unreachable)
            s_confirmed = result == NetResult::Good ? Confirmed{token, progress} : Confirmed();
        // The cloud holds something else by now: it needs all of it, if at all.
        if (result == NetResult::Refused && partly && GoesOn(body.userid))
            return Upload(progress, stored);
        stored(result == NetResult::Good);
    };
    NetManager::Send("v1/UserGameProgress/add", ToJson(body), NetHeaders::Token, answered);
}

// Comparing takes some milliseconds, which no frame has while one plays.
static Task UploadBesidePlay(std::string document, NetManager::Stored stored) {
    const int user = CommondInfo::loginInfo->userid;
    auto comparing = std::async(std::launch::async, CompareWith, Known(), std::move(document));
    co_await Until([&] { return comparing.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
    GoesOn(user) ? Upload(comparing.get(), stored) : stored(false);
}

// One at a time: a slow one must not arrive after a newer one and replace it.
void NetManager::UpGameDataToServer(const Stored& stored, bool besidePlay) {
    s_nextUpload.push_back(stored);
    if (s_uploading)
        return;
    bool asked = std::any_of(s_nextUpload.begin(), s_nextUpload.end(), [](const Stored& call) { return bool(call); });
    auto tell = [waiting = std::exchange(s_nextUpload, {})](bool arrived) {
        for (const Stored& call : waiting)
            if (call)
                call(arrived);
    };
    if (CommondInfo::offline && !IsSignedIn())
        SignInAgain();
    if (!CommondInfo::isLoginFoundOpen || !IsSignedIn())
        return tell(false);
    std::string document = GameData::Instance().SetGameServerData();
    if (const Progress known = Known(); !asked && known && document == known->document)
        return;
    s_uploading = true;
    auto answered = [tell](bool arrived) {
        s_uploading = false;
        tell(arrived);
        if (!s_nextUpload.empty())
            UpGameDataToServer();
    };
    if (besidePlay)
        Tasks::Start(&Scene::Root(), UploadBesidePlay(std::move(document), answered));
    else
        Upload(CompareWith(Known(), std::move(document)), answered);
}
