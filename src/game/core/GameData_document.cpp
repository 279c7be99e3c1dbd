#include <map>
#include <set>

#include "engine/core/Log.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/GameServerData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/ServerRecords.h"

// While the disk refuses what is played, there is still time to make room.
static const bool s_warnsOfFullDisk = [] {
    Hooks::eachSecond.Add(0, [] {
        constexpr int kStorageIsFull = 90059;
        constexpr int kPause = 60;
        static int s_seconds = 0;
        s_seconds = Store::Failing() ? s_seconds + 1 : 0;
        if (s_seconds % kPause == 1)
            Hooks::showTip(kStorageIsFull);
    });
    return true;
}();

// One copy of the progress that was replaced last, and whose it was.
constexpr const char* kKeptKey = "keptProgress";

namespace {
struct KeptRecord {
    int userid = 0;
    std::string document;
    RECORD(KeptRecord, userid, document);
};
}

// What stays on the device when the player leaves: the language, the consents, and what the store has yet to deliver.
static bool StaysAtLogOut(const std::string& key) {
    static const std::set<std::string> kKeys{"language", "Privacy_show", "IsChinese", "pendingPurchase", kKeptKey};
    return kKeys.contains(key);
}

static int StoredUser() {
    Rec<LoginInfo> login = FromJson<LoginInfo>(Store::Text("loginInfo"));
    return login ? login->userid : 0;
}

void GameData::ReadLocalData() {
    Models::Make();
    for (SaveSlot* slot : SaveSlot::All())
        slot->Read();
}

void GameData::ClearData(bool ended) {
    if (ended)
        Store::Delete(kKeptKey);
    else
        KeepProgress();
    for (const std::string& key : Store::Keys())
        if (!StaysAtLogOut(key))
            Store::Delete(key);
    for (SaveSlot* slot : SaveSlot::All())
        slot->Clear();
    ForgetPlayer();
    for (SaveSlot* slot : SaveSlot::All())
        slot->Replaced();
}

// What was remembered of the last player without being saved.
void GameData::ForgetPlayer() {
    static_cast<RunningGame&>(*this) = {};
    Hooks::playerChanged();
}

std::string GameData::SetGameServerData() const {
    JsonWriter json;
    json.BeginObject();
    for (const DocumentMember* member : DocumentMember::All()) {
        if (!member->Told())
            continue;
        json.Key(member->InDocument().member);
        member->WriteMember(json, false);
        if (member->InDocument().valuesMember.empty())
            continue;
        json.Key(member->InDocument().valuesMember);
        member->WriteMember(json, true);
    }
    json.EndObject();
    return json.Text();
}

// The steps that put a document in place, by member name. False when a member has another shape than it must.
static bool ReadMembers(const std::string& text, std::map<std::string, DocumentMember::Step>& steps) {
    std::map<std::string, std::pair<DocumentMember*, bool>> members;
    for (DocumentMember* member : DocumentMember::All()) {
        members[member->InDocument().member] = {member, false};
        if (!member->InDocument().valuesMember.empty())
            members[member->InDocument().valuesMember] = {member, true};
    }
    JsonReader json(text);
    if (json.Peek() != JsonReader::BeginObject)
        return false;
    for (json.Next(); json.Peek() == JsonReader::Key;) {
        std::string name = json.ToString();
        json.Next();
        auto at = members.find(name);
        if (at == members.end() || json.Peek() == JsonReader::Null) {
            json.Skip();
            continue;
        }
        auto [member, second] = at->second;
        steps[name] = member->ReadMember(json, second);
        if (!steps[name]) {
            LogWarn("the document's \"%s\" can't be right", name.c_str());
            return false;
        }
    }
    return true;
}

// The values of a map whose keys came alone.
static DocumentMember::Step NoValues(DocumentMember& member) {
    JsonReader none("[]");
    return member.ReadMember(none, true);
}

bool GameData::ParseServerData(const GameServerData& document) {
    std::map<std::string, DocumentMember::Step> steps;
    if (!ReadMembers(document.Text(), steps))
        return false;
    KeepProgress();
    std::vector<DocumentMember*> members = DocumentMember::All();
    for (DocumentMember* member : members) {
        const DocumentMember::Place& place = member->InDocument();
        if (!steps.contains(place.member))
            continue;
        steps[place.member]();
        if (!place.valuesMember.empty())
            (steps.contains(place.valuesMember) ? steps[place.valuesMember] : NoValues(*member))();
    }
    ForgetPlayer();
    for (DocumentMember* member : members) {
        if (steps.contains(member->InDocument().member))
            member->OnRestored();
        else
            member->OnAbsent();
    }
    return true;
}

// A game that has hardly begun is nothing to come back to, and doesn't push out an older copy.
void GameData::KeepProgress() {
    std::string document = SetGameServerData();
    if (GameServerData::FromText(document))
        Store::SetText(kKeptKey, ToJson(KeptRecord{StoredUser(), std::move(document)}));
}

Rec<GameServerData> GameData::KeptProgress() const {
    Rec<KeptRecord> kept = FromJson<KeptRecord>(Store::Text(kKeptKey));
    return kept && kept->userid == StoredUser() ? GameServerData::FromText(kept->document) : nullptr;
}
