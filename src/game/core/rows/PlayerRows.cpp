/*
 * Looks up the rows for player levels, costumes and help. Levels are found by their number, while
 * costumes and help are filtered by role or title, since several rows may share one.
 */
#include "game/core/rows/PlayerRows.h"

#include "engine/core/Lists.h"
#include "game/core/rows/DressListInfo.h"
#include "game/core/rows/HelpInfo.h"

static KeyedTable s_levels("levelList", &LevelInfo::level);
static Table<DressListInfo> s_dresses("dressListInfos", "acitivtyExcel");
static Table<HelpInfo> s_help("helpInfoList");

const Dict<int, Rec<LevelInfo>>& PlayerRows::levelUpDic() { return s_levels.ByKey(); }
Rec<LevelInfo> PlayerRows::GetLevelUpInfo(int level) { return levelUpDic().Get(level); }

PlayerRows::List<DressListInfo> PlayerRows::GetDressListInfoByRoleId(int roleId) {
    return s_dresses.All([=](const DressListInfo& row) { return row.roleId == roleId; });
}

PlayerRows::List<HelpInfo> PlayerRows::GetHelpInfoByTitle(int title) {
    return s_help.All([=](const HelpInfo& row) { return row.title == title; });
}

std::vector<int> PlayerRows::GetHelpTitleList() {
    std::vector<int> titles;
    // Titles come in the order in which the table first names them, each once: rows with 2, 1, 2
    // give 2, 1.
    for (const auto& row : s_help.Rows())
        if (!Holds(titles, row->title))
            titles.push_back(row->title);
    return titles;
}
