#pragma once

#include <string>
#include <vector>

#include "engine/core/CodePlace.h"
#include "engine/data/Record.h"
#include "game/core/DocumentMember.h"
#include "game/core/Hook.h"

// What a save does when there is no record in memory.
enum class WhenMissing {
    Skip,         // the stored text stays
    CreateEmpty,  // there is always a record: an empty one where none was stored
    ReadAgain,    // the stored record is read first, and written if there is one
};

// One piece of the player's progress: the key under which it lives in the store, and its place in the cloud document.
// A slot registers itself for as long as it lives, so reading all, clearing all and the document are loops over slots,
// and a new part of the game brings its own.
class SaveSlot : public DocumentMember {
public:
    SaveSlot(std::string key, WhenMissing whenMissing, Place place, CodePlace code);
    ~SaveSlot() override;

    const std::string& Key() const { return m_key; }

    // Writes the record as it stands now.
    void Save();
    // The same at this frame's end: for large records that change many times in a frame.
    void SaveSoon();
    // Takes the stored record; one that can't be read is set aside and the slot starts empty.
    void Read();
    // Back to a new player's start, in memory.
    void Clear();
    // A text of the progress that can't be read any more: the start asks the cloud for a whole one.
    static void SetAside(const std::string& key);
    virtual bool Missing() const = 0;

    // What comes from a file is checked once, where it is read, from the store or out of a document: by the record's
    // AfterLoad(), and here where only its owner can tell, such as numbers that lead into a table, or lists that must be whole.
    Hook<void()> onRead;
    // Work that follows when the record was replaced as a whole, by a document or at log-out (it may be missing then).
    // It is saved afterwards.
    Hook<void()> onReplaced;
    void Replaced();

    // All slots that live now, in the order of their making.
    static std::vector<SaveSlot*> All();

    void OnRestored() override {
        onRead();
        Replaced();
    }
    void OnAbsent() override;
    void OnNeverMet() override;

protected:
    virtual void StartEmpty(bool withRecord) = 0;
    virtual std::string ToStored() const = 0;
    virtual bool FromStored(const std::string& text) = 0;

private:
    std::string m_key;
    WhenMissing m_whenMissing;
    CodePlace m_code;  // whose it is
    bool m_soon = false;
};
