#include <set>

#include "engine/core/Strings.h"
#include "game/core/rows/DropInfo.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"

bool ItemInfo::IsOverLayKuang() const {
    static const std::set<std::string> kTypes{"249", "251", "267", "270", "274"};
    return kTypes.contains(itemType);
}

bool ItemInfo::IsLimitKuang() const {
    static const std::set<std::string> kTypes{"219", "220", "221", "229", "230", "231", "232", "236",
                                              "300", "249", "251", "267", "270", "274", "299"};
    return kTypes.contains(itemType);
}

std::string DropInfo::GetSeasonDrops(int stage) const {
    auto stages = Split(seasondropstr, '|');
    return stages[size_t(std::clamp(stage - 1, 0, int(stages.size()) - 1))];
}

void MapTileInfo::ResetToEmpty() {
    itemId.clear();
    flagItemId.clear();
    exchangtime = 0;
}

Cell MapTileInfo::GetLocalVector3Int() const {
    Cell cell = Cell::Of(localPos);
    return {cell.x, cell.y};
}

Vec3 MapTileInfo::GetWorldVec3() const {
    Vec3 point = Grid::Read(wordpPos);
    return {point.x, point.y};
}

Rec<MapTileInfo> MapTileInfo::Clone() const {
    auto copy = std::make_shared<MapTileInfo>(*this);
    copy->exchangtime = 0;
    return copy;
}
