/*
 * Turns a text into a progress document or refuses it, and lets such a document stand as a field
 * in other JSON. FromText walks the top-level members once, reads the profile and compares the
 * sizes of the board's two lists. An accepted text is kept unchanged, so members that are skipped
 * here travel on with it. Both forms that Read takes end in FromText, and Write copies the kept
 * text out again.
 */
#include "game/core/GameServerData.h"

#include <algorithm>
#include <set>

#include "engine/core/Strings.h"
#include "engine/data/Json.h"

// Far beyond any real progress; more would only be meant to choke the game.
constexpr size_t kMostBytes = 32 << 20;
constexpr int kHighestLevel = 1000;

static std::vector<std::string> ReadTexts(JsonReader& json) {
    std::vector<std::string> texts;
    KindOf<std::vector<std::string>>().Read(json, &texts);
    return texts;
}

// Leaves the reader behind the value in either case. What isn't an array counts as 0, which makes
// FromText refuse the document.
static size_t CountElements(JsonReader& json) {
    size_t count = 0;
    if (json.Peek() != JsonReader::BeginArray) {
        json.Skip();
        return 0;
    }
    // Skip passes a whole element, however deep it is: [[1,2],3] counts as 2.
    for (json.Next(); json.Peek() != JsonReader::EndArray; json.Skip())
        ++count;
    json.Next();
    return count;
}

// Three whole numbers with commas between them.
static bool IsCell(const std::string& key) {
    // "10,3,0" is a cell; "10,3" lacks a number, and "10,3,10000" is out of range.
    std::vector<std::string> numbers = Split(key, ',');
    return numbers.size() == 3 && std::all_of(numbers.begin(), numbers.end(), [](const std::string& number) {
        return IsInt(number) && std::abs(ToInt64(number)) < 10000;
    });
}

Rec<GameServerData> GameServerData::FromText(std::string text) {
    if (text.size() > kMostBytes)
        return nullptr;
    auto document = std::make_shared<GameServerData>();
    auto profile = std::make_shared<PlayInfo>();
    // A document without a profile or a level keeps this 0 and fails the check at the end.
    profile->playerLevel = 0;
    size_t cells = 0, tiles = 0;
    bool good = true;
    JsonReader json(text);
    if (json.Peek() != JsonReader::BeginObject)
        return nullptr;
    for (json.Next(); json.Peek() == JsonReader::Key;) {
        std::string member = json.ToString();
        json.Next();
        if (member == "playInfo") {
            PlayInfo::Fields().Read(json, profile.get());
        } else if (member == "openMapKeyList") {
            std::vector<std::string> keys = ReadTexts(json);
            cells = keys.size();
            // A set drops duplicates: three keys of which two are equal leave 2, which differs
            // from 3 cells.
            good = good && std::all_of(keys.begin(), keys.end(), IsCell) && std::set(keys.begin(), keys.end()).size() == cells;
        } else if (member == "openMapValueList") {
            tiles = CountElements(json);
        } else {
            json.Skip();
        }
    }
    // Checked after the loop, because the members may come in any order. A missing list leaves its
    // count at 0 and is refused, too.
    good = good && cells > 0 && cells == tiles && profile->playerLevel > 0 && profile->playerLevel <= kHighestLevel;
    if (!good)
        return nullptr;
    document->playInfo = std::move(profile);
    // Moved only now, since the reader was made over this text.
    document->m_text = std::move(text);
    return document;
}

void GameServerDataKind::Write(JsonWriter& json, const void* value) const {
    const auto& document = *static_cast<const Rec<GameServerData>*>(value);
    // No document is written as null. Read hands that to FromText, which wants an object, and so
    // gets none again.
    JsonReader text(document ? document->Text() : "null");
    json.Copy(text);
}

void GameServerDataKind::Read(JsonReader& json, void* value) const {
    auto& document = *static_cast<Rec<GameServerData>*>(value);
    if (json.Peek() == JsonReader::String) {
        document = GameServerData::FromText(json.ToString());
        json.Next();
        return;
    }
    // FromText needs the text itself in order to keep it, so the value is first copied out of the
    // surrounding JSON.
    JsonWriter text;
    text.Copy(json);
    document = GameServerData::FromText(text.Text());
}

bool GameServerDataKind::ReadCell(std::string_view, void*) const { return false; }

void GameServerDataKind::Copy(const void* from, void* to) const {
    *static_cast<Rec<GameServerData>*>(to) = *static_cast<const Rec<GameServerData>*>(from);
}
