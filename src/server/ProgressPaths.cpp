// The cloud's copy of each player's progress.

#include <algorithm>
#include <cctype>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/JsonChanges.h"
#include "server/Api.h"
#include "server/Ranks.h"

namespace {
// The little that the server reads of the game's document.
struct SavedProfile {
    std::string playerName;
    int playerLevel = 0, roleLevel = 0;
    RECORD(SavedProfile, playerName, playerLevel, roleLevel);
};
struct SavedPicture {
    int id = 0;
    std::string icon;
    RECORD(SavedPicture, id, icon);
};
struct SavedPictures {
    std::vector<SavedPicture> m_headInfoList;
    int usedId = 0, usedHKId = 0;
    RECORD(SavedPictures, m_headInfoList, usedId, usedHKId);

    // Those that were won have other numbers with each player: others know this one by its name.
    std::string Used() const;
};
struct SavedRanks {
    int playerLevel = 0, roleNum = 0, zoomLevel = 0, zoomQxdNum = 0, handbookNum = 0, headNum = 0, headkNum = 0;
    int minigameStarNum = 0, fairytownBuildNum = 0, roleDressNum = 0, petNum = 0;
    RECORD(SavedRanks, playerLevel, roleNum, zoomLevel, zoomQxdNum, handbookNum, headNum, headkNum, minigameStarNum,
           fairytownBuildNum, roleDressNum, petNum);
};
struct SavedGame {
    Rec<SavedProfile> playInfo;
    Rec<SavedPictures> headStateInfo;
    Rec<SavedRanks> rankingListInfo;
    RECORD(SavedGame, playInfo, headStateInfo, rankingListInfo);
};
}

std::string SavedPictures::Used() const {
    constexpr size_t kLongest = 40;
    auto isPlain = [](unsigned char sign) { return std::isalnum(sign) || sign == '_'; };
    for (const SavedPicture& picture : m_headInfoList)
        if (picture.id == usedId && picture.icon.size() <= kLongest && std::ranges::all_of(picture.icon, isPlain))
            return picture.icon;
    return "";
}

static RankRow RanksOf(const ApiCall& call, const SavedGame& game) {
    RankRow row;
    row.userid = call.player.id;
    if (game.playInfo) {
        row.player_level = game.playInfo->playerLevel;
        row.role_level = game.playInfo->roleLevel;
    }
    if (game.headStateInfo) {
        row.avatar = game.headStateInfo->Used();
        row.used_id = ToText(game.headStateInfo->usedId);
        row.used_hk_id = ToText(game.headStateInfo->usedHKId);
    }
    if (const auto& ranks = game.rankingListInfo; ranks && ranks->playerLevel > 0) {
        row.player_level = ranks->playerLevel;
        row.role_level = ranks->roleNum;
        row.zoom_level = ranks->zoomLevel;
        row.zoom_qxd_num = ranks->zoomQxdNum;
        row.handbook_num = ranks->handbookNum;
        row.head_num = ranks->headNum;
        row.headk_num = ranks->headkNum;
        row.minigame_star_num = ranks->minigameStarNum;
        row.fairytown_build_num = ranks->fairytownBuildNum;
        row.role_dress_num = ranks->roleDressNum;
        row.pet_num = ranks->petNum;
    }
    const double days = double(call.api.Now() - call.player.since) / 86400;
    for (const RankingOf& ranking : kRankings)
        if (int& value = row.*ranking.value; value < 0 || value > ranking.MostAfter(days))
            value = 0;
    return row;
}

// Digests of documents that the sender has saved or taken over, "" for none at all. Who tells nothing isn't asked.
using Digests = std::vector<std::string>;
constexpr size_t kMostKnown = 20;

namespace {
struct ProgressSent {
    int userid = 0;
    std::string scene;    // the whole progress, or what has changed of it since `base`
    std::string base;     // digest of the document that the sender knows to be here
    std::string sum;      // and of the one that comes out
    Digests known;        // it builds on one of these
    int64_t rested = -1;  // seconds since somebody has played it; -1 when that isn't known
    int release = 0;      // of the game; an older one would take some of it for something else
    RECORD(ProgressSent, userid, scene, base, sum, known, rested, release);
    void AfterLoad() { known.resize(std::min(known.size(), kMostKnown)); }

    static constexpr int kUnsaved = 3;
    int64_t changed = 0;  // number of the document that the changes were made to
    Accounts::Document document;
    Rec<SavedGame> game;  // what the server reads of it
    void Prepare(ApiCall& call);
    void Change(ApiCall& call);
};
}

static Refusal SendAll() { return {"send all of it", 2}; }

// Two devices of one player may save at once: the second one has to look first.
static void CheckKnown(const Digests& known, const std::string& newest) {
    if (!known.empty() && !Holds(known, newest))
        throw Refusal{"another device has saved", 4};
}

namespace {
struct LastSave {
    std::string digest;  // none when there is no document
    int64_t time = 0, played = 0;
};
}

static void WaitForTime(const ApiCall& call, Accounts& accounts) {
    if (!call.isLarge && accounts.ProgressSize(call.player.id) > kMuch)
        throw TakesMuch();
}

static LastSave NewestSave(ApiCall& call) {
    Query newest = call.Sql("SELECT digest, time, played FROM saves WHERE user = ? ORDER BY number DESC LIMIT 1", call.player.id);
    return newest.Next() ? LastSave{newest.Text(0), newest.Number(1), newest.Number(2)} : LastSave();
}

static void NoteSave(ApiCall& call, const ProgressSent& sent) {
    constexpr int kKeptSignIns = 200;
    const Accounts::User& player = call.player;
    const int64_t now = call.api.Now(), played = sent.rested < 0 ? 0 : now - std::min(sent.rested, now);
    call.Sql("INSERT OR REPLACE INTO saves (user, login, number, digest, time, played) VALUES (?, ?, ?, ?, ?, ?)", player.id,
             player.logins, call.api.accounts.NewestProgress(player.id), sent.sum, now, played)
        .Run();
    call.Sql("DELETE FROM saves WHERE user = ? AND login <= ?", player.id, player.logins - kKeptSignIns).Run();
}

// What the server reads of a sound document, without a look at the rest. None when a name stands there twice.
static Rec<SavedGame> Known(const std::string& document) {
    auto members = JsonMembers(document);
    std::ranges::sort(members, {}, [](const auto& member) { return member.first; });
    if (std::ranges::adjacent_find(members, {}, [](const auto& member) { return member.first; }) != members.end())
        return nullptr;
    std::string known = "{";
    for (const char* name : {"playInfo", "headStateInfo", "rankingListInfo"})
        for (const auto& [member, text] : std::ranges::equal_range(members, name, {}, [](const auto& one) { return one.first; }))
            known.append(known.size() == 1 ? "\"" : ",\"").append(member).append("\":").append(text);
    return FromJson<SavedGame>(known + "}");
}

// Another device may have saved meanwhile: changes to its progress would make one that nobody has played.
void ProgressSent::Change(ApiCall& call) {
    std::string stored;
    call.api.database.Look([&](Database& database) {
        Accounts accounts(database);
        WaitForTime(call, accounts);
        changed = accounts.NewestProgress(call.player.id);
        stored = accounts.Progress(call.player.id);
    });
    const std::string digest = stored.empty() ? "" : Md5(stored);
    CheckKnown(known, digest);
    if (digest != base)
        throw SendAll();
    scene = JsonChanged(stored, scene);
    if (scene.size() > kLargestProgress || Md5(scene) != sum)
        throw SendAll();
}

void ProgressSent::Prepare(ApiCall& call) {
    if (JsonReader(scene).Peek() != JsonReader::BeginObject)
        throw Refusal{"no progress"};
    if (base.empty())
        sum = Md5(scene);
    else
        Change(call);
    game = Known(scene);
    document = Accounts::Document(scene, release);
}

static JsonText Save(ApiCall& call, const ProgressSent& sent) {
    if (!sent.known.empty())
        CheckKnown(sent.known, NewestSave(call).digest);
    if (!sent.base.empty() && call.api.accounts.NewestProgress(call.player.id) != sent.changed)
        throw SendAll();
    if (!sent.game || !sent.game->playInfo)
        throw Refusal{"no progress"};
    if (call.api.accounts.ProgressRelease(call.player.id) > sent.release)
        throw Refusal{"a newer game has saved", 3};
    constexpr int64_t kNew = 86400;
    if (call.api.settings.diskIsFull || (call.player.since > call.api.Now() - kNew && !call.api.HasRoom()))
        throw Refusal{"no room"};
    call.api.accounts.SaveProgress(call.player, sent.document, call.api.Now());
    NoteSave(call, sent);
    const std::string& name = sent.game->playInfo->playerName;
    call.api.accounts.Describe(call.player.id, name.empty() ? call.player.nickname : name,
                               ToJson(RanksOf(call, *sent.game)));
    return {R"({"time":)" + ToText(call.api.Now()) + "}"};
}

namespace {
struct ProgressAsked {
    int userid = 0;
    Digests known;  // such a document needn't travel
    RECORD(ProgressAsked, userid, known);
    void AfterLoad() { known.resize(std::min(known.size(), kMostKnown)); }
};
}

// The newest of the documents known to a device that has ever been here
static std::string HeldOf(ApiCall& call, const Digests& known) {
    Query save = call.Sql("SELECT digest FROM saves WHERE user = ? ORDER BY number DESC", call.player.id);
    while (!known.empty() && save.Next())
        if (Holds(known, save.Text(0)))
            return save.Text(0);
    return "";
}

static JsonText Read(ApiCall& call, const ProgressAsked& asked) {
    Accounts accounts(*call.database);
    const LastSave newest = NewestSave(call);
    if (newest.digest.empty())
        return {R"({"list":[]})"};
    const int64_t rested = newest.played ? std::max<int64_t>(0, call.api.Now() - newest.played) : -1;
    std::string list = R"({"list":[{"module_id":1,"release":)" + ToText(accounts.ProgressRelease(call.player.id))
                       + R"(,"digest":")" + newest.digest + R"(","time":)" + ToText(newest.time) + R"(,"rested":)"
                       + ToText(rested) + R"(,"held":")" + HeldOf(call, asked.known) + "\"";
    if (Holds(asked.known, newest.digest))
        return {list + "}]}"};
    WaitForTime(call, accounts);
    const std::string document = accounts.Progress(call.player.id);
    constexpr size_t kAround = 1000;  // with what others put before it, so that it stays where it is
    list.reserve(document.size() + kAround);
    list.append(R"(,"scene":)").append(document).append("}]}");
    return {std::move(list)};
}

static const ApiPaths s_paths{
    Post("v1/UserGameProgress/add", kGame | kPlayer, Save),
    Post("v1/UserGameProgress/index", kGame | kPlayer | kLooks, Read),
};
