#pragma once

#include <string>

#include "game/core/PlayInfo.h"

// The document in which a player's whole progress travels. It exists only when its text is sound: complete JSON with a
// plausible profile and board. All else in it may be missing or wrong, and costs only itself.
class GameServerData {
public:
    // Rises with each release of the game. It travels beside the document: an older game would drop what it doesn't know,
    // so it neither takes over nor replaces what a newer one has saved, and asks for the update.
    static constexpr int kRelease = 1;

    // None when the text can't be somebody's progress.
    static Rec<GameServerData> FromText(std::string text);

    const std::string& Text() const { return m_text; }
    Rec<PlayInfo> playInfo;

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
