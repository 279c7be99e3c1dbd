#pragma once

#include <string>

#include "game/core/PlayInfo.h"

// The document in which a player's whole progress travels. It exists only when its text is sound: complete JSON with a
// plausible profile and board.
class GameServerData {
public:
    // None when the text can't be somebody's progress.
    static Rec<GameServerData> FromText(std::string text);

    const std::string& Text() const { return m_text; }
    Rec<PlayInfo> playInfo;

private:
    std::string m_text;
};
