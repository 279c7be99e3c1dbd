#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"

class JsonReader;
class JsonWriter;

// What a save does when there is no record in memory.
enum class WhenMissing {
    Skip,         // the stored text stays
    CreateEmpty,  // an empty record is made, kept and written
    ReadAgain,    // the stored record is read first, and written if there is one
};

// What a document without the record does to it when the document becomes the player's progress.
enum class WhenAbsent {
    Keep,   // the local record stays
    Clear,  // it starts empty: the record belongs to what every document holds
};

// One piece of the player's progress: the key under which it lives in the store, and its place in the cloud document.
// A slot registers itself for as long as it lives, so reading all, clearing all and the document are loops over slots,
// and a new part of the game brings its own.
class SaveSlot {
public:
    struct Place {
        int order = 0;              // position of the member in the document; 0 keeps the slot out of it
        std::string member;
        std::string valuesMember;   // a map travels as two lists, its keys under `member`
        WhenAbsent whenAbsent = WhenAbsent::Keep;
    };

    SaveSlot(std::string key, WhenMissing whenMissing, Place place);
    virtual ~SaveSlot();
    SaveSlot(const SaveSlot&) = delete;
    SaveSlot& operator=(const SaveSlot&) = delete;

    const std::string& Key() const { return m_key; }
    const Place& InDocument() const { return m_place; }

    // Writes the record as it stands now.
    void Save();
    // Takes the stored record; one that can't be read is set aside and the slot starts empty.
    void Read();
    virtual void Clear() = 0;
    virtual bool Missing() const = 0;

    // All slots that live now, in the order of their places in the document, then of their making.
    static std::vector<SaveSlot*> All();

    // The document's side. A map has two members: `second` names its values.
    virtual void WriteMember(JsonWriter& json, bool second) const = 0;
    virtual void ReadMember(JsonReader& json, bool second) = 0;

protected:
    virtual void MakeEmpty() = 0;
    virtual std::string ToStored() const = 0;
    virtual bool FromStored(const std::string& text) = 0;

private:
    std::string m_key;
    WhenMissing m_whenMissing;
    Place m_place;
};

// A record, list or map that is saved whole under its key after each change. It is used like what it holds:
//     Saved<Rec<PlayInfo>> playInfo{"playInfo", WhenMissing::CreateEmpty, {12, "playInfo"}};
//     playInfo->gold += 5;
//     playInfo.Save();
template <class V>
class Saved : public V, public SaveSlot {
public:
    using SaveSlot::SaveSlot;
    using V::operator=;

    void Clear() override { static_cast<V&>(*this) = V(); }
    bool Missing() const override;
    void WriteMember(JsonWriter& json, bool second) const override;
    void ReadMember(JsonReader& json, bool second) override;

protected:
    void MakeEmpty() override;
    std::string ToStored() const override;
    bool FromStored(const std::string& text) override;
};

#include "game/core/Saved.h"
