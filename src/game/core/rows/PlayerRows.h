/*
 * Declares the static lookups for levels, costumes and help, so no object is needed to ask.
 */
#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"
#include "game/core/rows/LevelInfo.h"

// Only declared here: code that reads their fields must include their own headers.
struct DressListInfo;
struct HelpInfo;

// A player's levels, costumes for the friends, and help.
class PlayerRows : public Lookups {
public:
    static const Dict<int, Rec<LevelInfo>>& levelUpDic();
    static Rec<LevelInfo> GetLevelUpInfo(int level);
    static List<DressListInfo> GetDressListInfoByRoleId(int roleId);
    static List<HelpInfo> GetHelpInfoByTitle(int title);
    static std::vector<int> GetHelpTitleList();
};
