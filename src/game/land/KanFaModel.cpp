#include "game/land/KanFaModel.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/Models.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"

static const bool s_model = Models::Add<KanFaModel>();

int64_t KanFaStateInfo::GetLeftLimitTime() { return mineLeftTime - (seenTime ? Clock::Since(seenTime) : 0); }

KanFaModel& KanFaModel::Instance() {
    static KanFaModel model;
    return model;
}

Rec<KanFaStateInfo> KanFaModel::GetKanFaStateInfo(const std::string& localPos) const {
    return First(kanFaList, [&](const auto& info) { return info->localplace == localPos; });
}

Rec<KanFaStateInfo> KanFaModel::GetStateInfoByMineId(int mineId) const {
    return First(kanFaList, [=](const auto& info) { return info->mineId == mineId; });
}

Rec<KanFaInfo> KanFaModel::GetConfigKanFa(const std::string& itemId) const {
    return First(ProducerRows::listKanfa(), [&](const auto& row) { return row->itemId == itemId; });
}

void KanFaModel::AddKanFaState(const Rec<KanFaStateInfo>& stateInfo) {
    kanFaList.push_back(stateInfo);
    kanFaList.SaveSoon();
}

void KanFaModel::RemoveKanFa(const Rec<KanFaStateInfo>& info) {
    std::erase(kanFaList, info);
    kanFaList.SaveSoon();
}

static bool IsFelled(const MapTileInfo& tile) {
    return tile.Empty() || (ItemRows::GetItemInfoById(tile.itemId) && ProducerRows::GetKanFaInfoByItemId(tile.itemId).empty());
}

void KanFaModel::ForgetFelled() {
    const auto& board = GlobalManager::mainMapCtl().m_openDic;
    const auto felled = std::erase_if(kanFaList, [&](const Rec<KanFaStateInfo>& info) {
        Rec<MapTileInfo> tile = board.Get(info->localplace);
        return tile && IsFelled(*tile);
    });
    if (felled)
        kanFaList.SaveSoon();
}
