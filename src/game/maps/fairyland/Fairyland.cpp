#include "game/maps/fairyland/Fairyland.h"

#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/rankings/RankingListDataCtl.h"

static const bool s_model = Models::Add<Fairyland>(70);

static Table<ZuruvLandLevelInfo> s_levels("zuruvLandLevels", "acitivtyExcel");
static Table<ZuruvLandDecorationInfo> s_decorations("zuruvLandDecorationInfos", "acitivtyExcel");

constexpr int kFriends = 14;

Fairyland& Fairyland::Instance() {
    static Fairyland fairyland;
    return fairyland;
}

// Whoever has woken all of it counts one friend more in the rankings.
Fairyland::Fairyland() {
    ItemCreateManager::arrived.Add(0, kAnyWay, [this](const ItemInfo& info, Object*) { ActivityLevel(ToInt(info.itemId)); });
    RankingListDataCtl::counted.Add(0, [this](int type) {
        return type == RankingListDataCtl::Friends && fairylandInfo->IsAllLevelActivity() ? 1 : 0;
    });
}

void Fairyland::ActivityLevel(int itemId) {
    if (GameData::Instance().playInfo->roleLevel < kFriends)
        return;
    auto level = s_levels.First([=](const auto& row) { return row.needItemId == itemId; });
    if (!level || fairylandInfo->LevelIsActivated(level->level))
        return;
    fairylandInfo->ActivityLevel(*level);
    fairylandInfo.Save();
    Hooks::rankingChanged(RankingListDataCtl::Friends);
    EventManager::dispatchEvent(EventType::ACTIVITYFAIRYLANDPOSITION, level);
}

const std::vector<Rec<ZuruvLandLevelInfo>>& Fairyland::Levels() { return s_levels.Rows(); }

int Fairyland::DefaultDecoration(int partsId) {
    auto row = s_decorations.First([=](const auto& decoration) {
        return decoration.partsId == partsId && decoration.type == ZuruvLandDecorationInfo::kDefault;
    });
    return row ? row->decorationId : 0;
}
