#pragma once

#include <string>
#include <vector>

class JsonReader;
class JsonWriter;

// What a document without the member does when it becomes the player's progress. Every document of today tells of all
// members, and null of those that its player has never met; older ones lack some.
enum class WhenAbsent {
    Keep,   // what stands here stays
    Clear,  // it starts empty: it belongs to what every document holds
};

// A part of the one document in which the whole progress travels to the game server and back. It takes part for as long
// as it lives. Saved records are members already; derive from this class for what is worked out when the document is
// built, or only handed on when one comes back.
class DocumentMember {
public:
    struct Place {
        int order = 0;  // position in the document; 0 keeps it out
        std::string member;
        std::string valuesMember;  // a map travels as two lists, its keys under `member`
        WhenAbsent whenAbsent = WhenAbsent::Keep;
    };
    explicit DocumentMember(Place place);
    virtual ~DocumentMember();
    DocumentMember(const DocumentMember&) = delete;
    DocumentMember& operator=(const DocumentMember&) = delete;

    const Place& InDocument() const { return m_place; }
    // All members of the document in their order.
    static std::vector<DocumentMember*> All();

    // A map is written and read in two turns: `second` means its values.
    virtual void WriteMember(JsonWriter& json, bool second) const = 0;
    // Puts what it reads in place. False when that can't be the member.
    virtual bool ReadMember(JsonReader& json, bool second) = 0;
    // When all members are read
    virtual void OnRestored() {}
    virtual void OnAbsent() {}
    // Its player has never met what this stands for, or holds something that can't be read.
    virtual void OnNeverMet() {}

private:
    Place m_place;
};
