// The cloud's copy of each player's progress.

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
struct SavedPictures {
    int usedId = 0, usedHKId = 0;
    RECORD(SavedPictures, usedId, usedHKId);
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

static RankRow RanksOf(int user, const SavedGame& game) {
    RankRow row;
    row.userid = user;
    if (game.playInfo) {
        row.player_level = game.playInfo->playerLevel;
        row.role_level = game.playInfo->roleLevel;
    }
    if (game.headStateInfo) {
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
    return row;
}

namespace {
struct ProgressSent {
    int userid = 0;
    std::string scene;  // the whole progress, or what has changed of it since `base`
    std::string base;   // digest of the document that the sender knows to be here
    std::string sum;    // and of the one that comes out
    Rec<SavedGame> game;  // what the server reads of a whole one
    void AfterLoad() { game = base.empty() ? FromJson<SavedGame>(scene) : nullptr; }
    RECORD(ProgressSent, userid, scene, base, sum);
};
}

// Another device may have saved meanwhile: changes to its progress would make one that nobody has played.
static std::string Merged(ApiCall& call, const ProgressSent& sent) {
    constexpr int kSendAll = 2;
    std::string document = call.api.accounts.Progress(call.player.id);
    bool known = Md5(document) == sent.base && JsonReader(sent.scene).Peek() == JsonReader::BeginObject;
    std::string merged = known ? JsonChanged(document, sent.scene) : "";
    if (!known || Md5(merged) != sent.sum)
        throw Refusal{"send all of it", kSendAll};
    return merged;
}

static JsonText Save(ApiCall& call, const ProgressSent& sent) {
    std::string merged = sent.base.empty() ? "" : Merged(call, sent);
    const std::string& document = sent.base.empty() ? sent.scene : merged;
    Rec<SavedGame> game = sent.base.empty() ? sent.game : FromJson<SavedGame>(merged);
    if (!game || !game->playInfo)
        throw Refusal{"no progress"};
    call.api.accounts.SaveProgress(call.player, document, call.api.Now());
    const std::string& name = game->playInfo->playerName;
    call.api.accounts.Describe(call.player.id, name.empty() ? call.player.nickname : name,
                               ToJson(RanksOf(call.player.id, *game)));
    return {};
}

static JsonText Read(ApiCall& call, const Sender&) {
    std::string document = call.api.accounts.Progress(call.player.id);
    return {document.empty() ? R"({"list":[]})" : R"({"list":[{"module_id":1,"scene":)" + document + "}]}"};
}

static const ApiPaths s_paths{
    Post("v1/UserGameProgress/add", kGame | kPlayer, Save),
    Post("v1/UserGameProgress/index", kGame | kPlayer, Read),
};
