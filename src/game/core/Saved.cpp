#include "game/core/Saved.h"

#include <algorithm>
#include <cctype>

#include "engine/data/Json.h"
#include "game/core/Unseen.h"

// Keys become part of pictures' addresses.
bool SaveHelp::IsPlain(const std::string& key) {
    auto isPlain = [](unsigned char c) { return std::isalnum(c) || c == '_' || c == ',' || c == '-'; };
    return key.size() < 64 && std::all_of(key.begin(), key.end(), isPlain);
}

void SaveHelp::Write(JsonWriter& json, const Kind& kind, const void* value) { kind.Write(json, value); }

// Numbers are counted on, and a damaged text may hold some that leave no room for more. A newer game may have saved it.
static void ReadsProgress(JsonReader& json) {
    json.mostInt = 2000000000;
    json.keepsUnknown = Unseen::keepsFields;
}

bool SaveHelp::Read(JsonReader& json, const Kind& kind, void* value, bool isList) {
    ReadsProgress(json);
    if (json.Peek() != (isList ? JsonReader::BeginArray : JsonReader::BeginObject))
        return false;
    kind.Read(json, value);
    return true;
}

// A bare list isn't a document of its own: it is stored as the one member "traget" of a record.
std::string SaveHelp::ToText(const Kind& kind, const void* value, bool isList) {
    JsonWriter json;
    if (isList) {
        json.BeginObject();
        json.Key("traget");
    }
    kind.Write(json, value);
    if (isList)
        json.EndObject();
    return json.Text();
}

bool SaveHelp::FromText(const std::string& text, const Kind& kind, void* value, bool isList) {
    JsonReader json(text);
    ReadsProgress(json);
    if (json.Peek() != JsonReader::BeginObject)
        return false;
    if (!isList) {
        kind.Read(json, value);
        return !json.Failed();
    }
    for (json.Next(); json.Peek() == JsonReader::Key;) {
        bool wanted = json.ToString() == "traget";
        json.Next();
        if (wanted)
            kind.Read(json, value);
        else
            json.Skip();
    }
    return !json.Failed();
}
