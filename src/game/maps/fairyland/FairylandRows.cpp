/*
 * Answers questions about the fairyland's levels and decorations from two tables. A search for a
 * single row may find none, so its result has to be checked before use.
 */
#include "game/maps/fairyland/FairylandRows.h"

#include "game/core/Tables.h"

static Table<ZuruvLandLevelInfo> s_levels("zuruvLandLevels", "acitivtyExcel");
static Table<ZuruvLandDecorationInfo> s_decorations("zuruvLandDecorationInfos", "acitivtyExcel");

const std::vector<Rec<ZuruvLandLevelInfo>>& FairylandRows::Levels() { return s_levels.Rows(); }

Rec<ZuruvLandLevelInfo> FairylandRows::RowOf(int level) {
    return s_levels.First([=](const auto& row) { return row.level == level; });
}

// The default look is among them, too.
std::vector<Rec<ZuruvLandDecorationInfo>> FairylandRows::DecorationsOf(int partsId) {
    return s_decorations.All([=](const auto& row) { return row.partsId == partsId; });
}

Rec<ZuruvLandDecorationInfo> FairylandRows::DecorationOf(int decorationId) {
    return s_decorations.First([=](const auto& row) { return row.decorationId == decorationId; });
}

// If several rows are marked as default for a part, the first in the table counts. The 0 for none
// is also what a bare part wears.
int FairylandRows::DefaultDecoration(int partsId) {
    auto row = s_decorations.First([=](const auto& decoration) {
        return decoration.partsId == partsId && decoration.type == ZuruvLandDecorationInfo::kDefault;
    });
    return row ? row->decorationId : 0;
}
