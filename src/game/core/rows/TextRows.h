#pragma once

#include "game/core/Tables.h"
#include "game/core/rows/LanguageInfo.h"

// Every text of the game, in all its languages. Texts::Of gives the player's.
class TextRows : public Lookups {
public:
    static const Dict<int, Rec<LanguageInfo>>& languageDic();
    static Rec<LanguageInfo> GetLanguageInfoById(int id);
};
