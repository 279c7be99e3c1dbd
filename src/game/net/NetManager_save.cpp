// The cloud's copy of the progress.

#include <algorithm>

#include "engine/core/Beside.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/core/Task.h"
#include "engine/data/Digest.h"
#include "engine/data/JsonChanges.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/net/CloudNotes.h"
#include "game/net/NetManager.h"
#include "game/net/PlayMarks.h"
#include "game/net/Received.h"

namespace {
struct CloudQuestion {
    int userid = 0;
    int module_id = 0;
    std::vector<std::string> known;
    RECORD(CloudQuestion, userid, module_id, known);
};
using Newest = Rec<LoginSceneInfo>;  // none when there is nothing
}
static bool s_isOfNewerGame = false;

bool NetManager::CloudWantsUpdate() { return s_isOfNewerGame; }

static void AskCloud(const std::vector<std::string>& known, std::function<void(NetResult, const Newest&)> callback) {
    CloudQuestion body{NetManager::Login() ? NetManager::Login()->userid : 0, 0, known};
    auto answered = [callback = std::move(callback)](NetResult result, const Rec<UpLoadListInfo>& found) {
        if (!found && result == NetResult::Good)
            result = NetResult::Refused;  // that isn't how one says that there is nothing
        Newest newest = found && !found->list.empty() ? found->list.front() : nullptr;
        s_isOfNewerGame = newest && newest->release > GameServerData::kRelease;
        if (s_isOfNewerGame)
            newest->scene = nullptr;
        if (newest && newest->scene) {
            GameServerData& document = *newest->scene;
            // saved before an update, perhaps: it is compared with what the update has made of this device's
            document.playInfo->KeepPartOfLevel();
            document.digest = newest->digest;
            document.time = newest->time;
            document.rested = newest->rested;
        }
        callback(result, newest);
    };
    NetManager::Ask<UpLoadListInfo>("v1/UserGameProgress/index", ToJson(body), NetHeaders::Token, answered, 10);
}

void NetManager::GetServerDate(std::function<void(NetResult, Rec<GameServerData>)> callback) {
    AskCloud({}, [callback = std::move(callback)](NetResult result, const Newest& newest) {
        Rec<GameServerData> document = newest ? newest->scene : nullptr;
        callback(newest && !document ? NetResult::Refused : result, document);
    });
}

// "loginin" once the cloud was looked into.
constexpr const char* kStatusKey = "loginStatus";

bool NetManager::CloudIsKnown() { return !Store::Text(kStatusKey).empty(); }

void NetManager::AskCloudAgain() { Store::Delete(kStatusKey); }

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

void NetManager::SettleCloud() {
    Store::SetText(kStatusKey, "loginin");
    CommondInfo::isLoginFoundOpen = true;
    NoteSent(*GameData::Instance().playInfo);
}

void NetManager::GoOnFrom(const GameServerData& document, bool taken) {
    if (taken) {
        PlayMarks::In(document).RecallOwn();
        CloudNotes::ForgetOthers();
    } else {
        if (Received::ComesAlong())
            Received::Join(Received::StoriesIn(document));
        PlayMarks::In(document).GiveUp(PlayMarks::AreOfOwnStory(document));
    }
    if (!document.digest.empty()) {
        CloudNotes::GoOnFrom(document.digest, document.time, !taken);
    } else {  // support has offered it, and the cloud doesn't have it
        CloudNotes::Played();
        const Rec<GameServerData> replaced = GameData::Instance().KeptProgress();
        if (const PlayMarks marks = replaced ? PlayMarks::In(*replaced) : PlayMarks(); marks.ShareWith(PlayMarks::Here()))
            marks.GiveUp(true);
    }
    SettleCloud();
}

bool NetManager::IsFurther(const PlayInfo& one, const PlayInfo& other) {
    return std::pair(one.playerLevel, one.curExp) > std::pair(other.playerLevel, other.curExp);
}

// Two devices have begun before either was saved, and on the other one it was no more than a look at the game.
static bool HasHardlyBegunElsewhere(const LoginSceneInfo& newest) {
    return newest.held.empty() && CloudNotes::HasBegunHere() && !CloudNotes::HasLeft() && PlayMarks::Here().AreOfStory() &&
           newest.scene->playInfo->playerLevel <= 1 && !PlayMarks::In(*newest.scene).AreOfStory();
}

static NetManager::Cloud Compare(const LoginSceneInfo& newest) {
    using enum NetManager::Cloud;
    const bool isKnown = CloudNotes::GoesOnFrom(newest.digest);
    if (isKnown && !CloudNotes::HasLeft()) {
        CloudNotes::Arrived(newest.digest, newest.time);
        return Own;
    }
    if (!newest.scene)
        return Unreadable;
    // Who logs out goes on without the account, and may come back to it.
    if (isKnown) {
        if (CloudNotes::LookOf(*newest.scene->playInfo) != CloudNotes::LookOf(*GameData::Instance().playInfo))
            return Other;
        CloudNotes::GoOnFrom(newest.digest, newest.time, true);
        return Own;
    }
    if (HasHardlyBegunElsewhere(newest)) {
        PlayMarks::In(*newest.scene).GiveUp(true);
        CloudNotes::GoOnFrom(newest.digest, newest.time, true);
        return Own;
    }
    // Somebody else may have put their story there, or a server that was set back to an earlier day has lost what this device had saved.
    const bool isLater = CloudNotes::HasMet() && newest.time >= CloudNotes::Time();
    const bool isLost = !PlayMarks::AreOfOwnStory(*newest.scene) || !PlayMarks::In(*newest.scene).HoldOwn(CloudNotes::MarkOf(newest.held));
    return isLater && !isLost && !CloudNotes::HasPlayedSince(newest.held) ? Newer : Other;
}

// A save, a choice or another sign-in may overtake the answer. It tells of a cloud that is no more then.
void NetManager::LookIntoCloud(std::function<void(Cloud, const Rec<GameServerData>&)> callback) {
    auto now = [] { return std::pair(CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0, CloudNotes::Known()); };
    const auto asked = now();
    const auto known = CloudNotes::HasLeft() ? std::vector<std::string>() : asked.second;
    AskCloud(known, [=, callback = std::move(callback)](NetResult result, const Newest& newest) {
        if (result != NetResult::Good)
            return callback(result == NetResult::Unreachable ? Cloud::Silent : Cloud::Unreadable, nullptr);
        if (asked != now())
            return LookIntoCloud(callback);
        const Cloud found = newest ? Compare(*newest) : Cloud::Own;
        if (!newest && !(CloudNotes::HasMet() && Holds(known, "")))  // or a first save may still be on its way
            CloudNotes::GoOnFrom("", 0, true);
        if (found == Cloud::Unreadable)
            Store::Delete(kStatusKey);
        callback(found, newest ? newest->scene : nullptr);
    });
}

// Uploads

namespace {
struct ProgressUpload {
    int userid = 0;
    int module_id = 1;
    std::string scene;
    std::string base, sum;  // with changes only: digests of what they belong to, and of what comes out
    std::vector<std::string> known;
    int64_t rested = -1;
    int release = GameServerData::kRelease;
    RECORD(ProgressUpload, userid, module_id, scene, base, sum, known, rested, release);
};
struct ProgressKept {
    int64_t time = 0;
    RECORD(ProgressKept, time);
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

static std::string Token() { return CommondInfo::loginInfo ? CommondInfo::loginInfo->accesstoken : ""; }

static Progress Known() { return s_confirmed.token == Token() ? s_confirmed.progress : nullptr; }

static Progress CompareWith(const Progress& known, std::string document) {
    std::string digest = Md5(document), changes = known ? JsonChanges(known->document, document) : "";
    return std::make_shared<Compared>(std::move(document), std::move(digest), std::move(changes));
}

// Whoever began an upload may have left meanwhile, or has a choice to make.
static bool GoesOn(int user) {
    return NetManager::IsSignedIn() && NetManager::Login()->userid == user && CommondInfo::isLoginFoundOpen;
}

static void TellOfOthers(int user, const std::function<void(NetManager::Cloud found)>& then) {
    using enum NetManager::Cloud;
    NetManager::LookIntoCloud([=](NetManager::Cloud found, const Rec<GameServerData>& document) {
        if (GoesOn(user) && found != Own && found != Silent)
            NetManager::playedElsewhere(found, document);
        then(found);
    });
}

// A new player has no land before they see it. Such a progress can't be read again, and nothing would replace it.
static bool IsWhole(const Compared& progress) { return !progress.changes.empty() || GameServerData::FromText(progress.document); }

static void Upload(const Progress& progress, const NetManager::Stored& stored) {
    const std::string token = Token();
    const Progress known = Known();
    const bool partly = !progress->changes.empty() && known;
    ProgressUpload body{CommondInfo::loginInfo->userid};
    if (partly)
        body.base = known->digest, body.sum = progress->digest;
    body.scene = partly ? progress->changes : progress->document;
    body.known = CloudNotes::Known();
    body.rested = CloudNotes::Rested();
    auto answered = [=, user = body.userid](NetResult result, const std::string& text) {
        constexpr int kNewerGame = 3, kOtherDevice = 4;
        // Unheard, it may have arrived: what follows is compared by the server.
        if (result != NetResult::Unreachable)
            s_confirmed = result == NetResult::Good ? Confirmed{token, progress} : Confirmed();
        const auto answer = FromJson<NetAnswer<ProgressKept>>(text);
        if (result == NetResult::Good) {
            NoteSent(*GameData::Instance().playInfo);
            CloudNotes::Arrived(progress->digest, answer->data ? answer->data->time : 0);
        }
        if (result != NetResult::Refused || !GoesOn(user))
            return stored(result == NetResult::Good);
        const bool isOthers = answer && (answer->error == kNewerGame || answer->error == kOtherDevice);
        if (partly && !isOthers)
            return Upload(progress, stored);
        if (isOthers)  // who may go on from an earlier try of this save, which had arrived unheard
            return TellOfOthers(user, [stored](NetManager::Cloud) { stored(false); });
        CloudNotes::Refused(progress->digest);
        stored(false);
    };
    NetManager::Send("v1/UserGameProgress/add", ToJson(body), NetHeaders::Token, answered);
}

// Comparing takes some milliseconds, which no frame has while one plays, and the disk even more. The device knows of what leaves
// before it does: should the game end now, or the battery, it may have arrived.
static Task UploadBesidePlay(std::string document, int moment, NetManager::Stored stored) {
    const int user = CommondInfo::loginInfo->userid;
    const std::string newest = CloudNotes::Known().back();
    Beside comparing(CompareWith, Known(), std::move(document));
    const Progress progress = co_await comparing;
    // A choice may be made during this, or while the disk is slow: what was played before it doesn't go on from it.
    if (!GoesOn(user) || !Holds(CloudNotes::Known(), newest) || !IsWhole(*progress)) {
        stored(false);
        co_return;
    }
    CloudNotes::Leaves(progress->digest, moment);
    Store::Settle();
    co_await Until(Store::Settled);
    GoesOn(user) && CloudNotes::GoesOnFrom(progress->digest) ? Upload(progress, stored) : stored(false);
}

namespace {
struct Preparing {
    TaskRef task;
    NetManager::Stored stored;
};
}
static Preparing s_besidePlay;

static void UploadNow(std::string document, int moment, const NetManager::Stored& stored) {
    const Progress progress = CompareWith(Known(), std::move(document));
    if (!IsWhole(*progress))
        return stored(false);
    CloudNotes::Leaves(progress->digest, moment);
    Store::Secure();
    Upload(progress, stored);
}

static void Save(bool isAsked, bool besidePlay, const NetManager::Stored& stored) {
    const int moment = CloudNotes::Moment();
    if (CloudNotes::HasPlayedSince(CloudNotes::Known().back()))
        PlayMarks::Leave();
    std::string document = GameData::Instance().SetGameServerData();
    if (const Progress known = Known(); !isAsked && known && document == known->document)
        return stored(false);
    if (besidePlay)
        s_besidePlay = {Tasks::Start(&Scene::Root(), UploadBesidePlay(std::move(document), moment, stored)), stored};
    else
        UploadNow(std::move(document), moment, stored);
}

// Whoever hears nothing for long only asks: of more saves, one that has arrived would be forgotten.
static void LookAndSave(bool isAsked, bool besidePlay, const NetManager::Stored& stored) {
    TellOfOthers(CommondInfo::loginInfo->userid, [=, user = CommondInfo::loginInfo->userid](NetManager::Cloud found) {
        if (found != NetManager::Cloud::Own || !GoesOn(user))
            return stored(false);
        if (CloudNotes::AreFull())
            CloudNotes::ForgetOldest();
        Save(isAsked, besidePlay, stored);
    });
}

static bool s_isUrgent = false;  // somebody who waits for the next one doesn't play meanwhile

// One at a time: a slow one must not arrive after a newer one and replace it.
void NetManager::UpGameDataToServer(const Stored& stored, bool besidePlay) {
    s_nextUpload.push_back(stored);
    s_isUrgent |= !besidePlay;
    if (s_isUrgent && s_besidePlay.task.Running()) {  // it hasn't left yet, and a game that pauses or ends never gets to it
        s_besidePlay.task.Stop();
        return s_besidePlay.stored(false);
    }
    if (s_uploading)
        return;
    besidePlay = !std::exchange(s_isUrgent, false);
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
    if (!asked && !CloudNotes::HasPlayed())
        return;
    s_uploading = true;
    auto answered = [tell](bool arrived) {
        s_uploading = false;
        tell(arrived);
        if (!s_nextUpload.empty())
            UpGameDataToServer({}, !s_isUrgent);
    };
    (CloudNotes::AreFull() ? LookAndSave : Save)(asked, besidePlay, answered);
}
