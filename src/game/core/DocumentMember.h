#pragma once

#include <functional>
#include <string>
#include <vector>

class JsonReader;
class JsonWriter;

// What a document without the member does when it becomes the player's progress.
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
    using Step = std::function<void()>;

    explicit DocumentMember(Place place);
    virtual ~DocumentMember();
    DocumentMember(const DocumentMember&) = delete;
    DocumentMember& operator=(const DocumentMember&) = delete;

    const Place& InDocument() const { return m_place; }
    // All members of the document in their order.
    static std::vector<DocumentMember*> All();

    // With nothing to tell, the document goes without it.
    virtual bool Told() const { return true; }
    // A map is written and read in two turns: `second` means its values.
    virtual void WriteMember(JsonWriter& json, bool second) const = 0;
    // Changes nothing yet: it gives back the step that puts what it read in place, to be taken once the whole document
    // has proved good. No step means that the member can't be right, and with it the document.
    virtual Step ReadMember(JsonReader& json, bool second) = 0;
    // All steps are taken.
    virtual void OnRestored() {}
    virtual void OnAbsent() {}

private:
    Place m_place;
};
