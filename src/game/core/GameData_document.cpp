#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "engine/data/Json.h"
#include "engine/data/Store.h"
#include "game/core/DeviceKeys.h"
#include "game/core/GameData.h"
#include "game/core/GameServerData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/ServerRecords.h"

// One copy of the progress that was replaced last, and whose it was.
constexpr const char* kKeptKey = "keptProgress";

namespace {
struct KeptRecord {
    int userid = 0;
    std::string document;
    RECORD(KeptRecord, userid, document);
};
}

static int StoredUser() {
    Rec<LoginInfo> login = FromJson<LoginInfo>(Store::Text("loginInfo"));
    return login ? login->userid : 0;
}

// "{…}" of members that this game doesn't know: a newer one wrote them, and finds them again.
constexpr const char* kLaterKey = "laterMembers";

std::string GameData::SetGameServerData() const {
    JsonWriter json;
    json.BeginObject();
    for (const DocumentMember* member : DocumentMember::All()) {
        const DocumentMember::Place& place = member->InDocument();
        for (const std::string& name : {place.member, place.valuesMember})
            if (!name.empty()) {
                json.Key(name);
                member->WriteMember(json, name == place.valuesMember);
            }
    }
    json.EndObject();
    std::string known = json.Text(), later = Store::Text(kLaterKey);
    if (later.empty())
        return known;
    known.back() = ',';
    return known + later.substr(1);
}

namespace {
using Texts = std::map<std::string, std::string, std::less<>>;  // a document's members
enum class Found { Absent, NeverMet, Good };
}

static Texts MembersOf(const std::string& document) {
    auto members = JsonMembers(document);
    return Texts(members.begin(), members.end());
}

// Takes the text out of those that are left.
static std::string Take(Texts& texts, const std::string& name) {
    auto text = texts.extract(name);
    return text ? text.mapped() : "";
}

static bool Read(DocumentMember& member, const std::string& text, bool second) {
    JsonReader json(text);
    return member.ReadMember(json, second);
}

static Found Read(DocumentMember& member, Texts& texts) {
    const DocumentMember::Place& place = member.InDocument();
    std::string text = Take(texts, place.member), values = Take(texts, place.valuesMember);
    if (text.empty() || text == "null")
        return text.empty() ? Found::Absent : Found::NeverMet;
    bool hasValues = !values.empty() && values != "null";
    if (Read(member, text, false) && (place.valuesMember.empty() || Read(member, hasValues ? values : "[]", true)))
        return Found::Good;
    LogWarn("the document's \"%s\" can't be right; it is kept aside", place.member.c_str());
    Store::SetText(place.member + ".damaged-" + ToText(Clock::Now()), text + values);
    return Found::NeverMet;
}

static void KeepForLater(const Texts& texts) {
    std::string members;
    for (const auto& [name, text] : texts)
        members += (members.empty() ? "{\"" : ",\"") + name + "\":" + text;
    members.empty() ? Store::Delete(kLaterKey) : Store::SetText(kLaterKey, members + "}");
}

// After an update, what an older game has kept for this one comes to its place.
static void TakeWhatIsKnownNow() {
    Texts texts = MembersOf(Store::Text(kLaterKey));
    if (texts.empty())
        return;
    for (DocumentMember* member : DocumentMember::All())
        if (Read(*member, texts) == Found::Good)
            member->OnRestored();
    KeepForLater(texts);
}

void GameData::ParseServerData(const GameServerData& document) {
    KeepProgress();
    Texts texts = MembersOf(document.Text());
    std::vector<std::pair<DocumentMember*, Found>> members;
    for (DocumentMember* member : DocumentMember::All())
        members.emplace_back(member, Read(*member, texts));
    KeepForLater(texts);
    ForgetPlayer();
    for (auto [member, found] : members) {
        if (found == Found::Good)
            member->OnRestored();
        else if (found == Found::NeverMet)
            member->OnNeverMet();
        else
            member->OnAbsent();
    }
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

// A player comes and goes

void GameData::ReadLocalData() {
    Models::Make();
    for (SaveSlot* slot : SaveSlot::All())
        slot->Read();
    TakeWhatIsKnownNow();
}

void GameData::ClearData(bool ended) {
    if (ended)
        Store::Delete(kKeptKey);
    else
        KeepProgress();
    for (const std::string& key : Store::Keys())
        if (!(ended ? DeviceKeys::StayAtEnd(key) : DeviceKeys::StayAtLogOut(key)))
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

// While the disk refuses what is played, there is still time to help it.
static const bool s_warnsOfDisk = Hooks::eachSecond.Add([] {
    constexpr int kStorageIsFull = 90059;
    constexpr int kPause = 60;
    static int s_seconds = 0;
    s_seconds = Store::Failing() ? s_seconds + 1 : 0;
    if (s_seconds % kPause == 1)
        Hooks::showTip(kStorageIsFull);
});
