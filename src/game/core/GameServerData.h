#pragma once

#include <string>

#include "game/core/PlayInfo.h"

// The document in which a player's whole progress travels. It exists only when its text is sound: complete JSON with a
// plausible profile and board. All else in it may be missing or wrong, and costs only itself.
class GameServerData {
public:
    // Rises when something that older games know means something else from now on: they neither take over nor replace what this
    // one saves, and ask for the update. Until it comes, who has two devices plays two stories. It travels beside the document.
    static constexpr int kRelease = 1;

    // None when the text can't be somebody's progress.
    static Rec<GameServerData> FromText(std::string text);

    const std::string& Text() const { return m_text; }
    Rec<PlayInfo> playInfo;

    // Of one that lies in the cloud: what it is known by there, when it was saved by the server's clock, and how many seconds
    // ago it was last played; -1 when that isn't known.
    std::string digest;
    int64_t time = 0, rested = -1;

private:
    std::string m_text;
};

// As a field of the server's answers: an object there, or the same as text. One that isn't sound reads as none.
class GameServerDataKind final : public Kind {
public:
    void Write(JsonWriter& json, const void* value) const override;
    void Read(JsonReader& json, void* value) const override;
    bool ReadCell(std::string_view text, void* value) const override;
    void Copy(const void* from, void* to) const override;
};
template <>
struct KindFor<Rec<GameServerData>> {
    using type = GameServerDataKind;
};
