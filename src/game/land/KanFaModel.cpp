/*
 * Keeps the saved progress of trees and rocks, looked up by cell. Adding and removing records
 * saves the list soon afterwards. ForgetFelled compares it with the board and drops records whose
 * cell has nothing left to fell. The list also tells tasks how far the begun ones are.
 */
#include "game/land/KanFaModel.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/Models.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"

static const bool s_model = Models::Add<KanFaModel>();

// Until it has been seen, the full time remains. Seen 600 seconds ago, 1800 leave 1200; the result
// goes below 0 once the time is over.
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
    // An item id without an item row doesn't count as felled, so its record is kept.
    return tile.Empty() || (ItemRows::GetItemInfoById(tile.itemId) && ProducerRows::GetKanFaInfoByItemId(tile.itemId).empty());
}

void KanFaModel::ForgetFelled() {
    const auto& board = GlobalManager::mainMapCtl().m_openDic;
    const auto felled = std::erase_if(kanFaList, [&](const Rec<KanFaStateInfo>& info) {
        Rec<MapTileInfo> tile = board.Get(info->localplace);
        // A cell that isn't among the open ones proves nothing, and its record stays.
        return tile && IsFelled(*tile);
    });
    if (felled)
        kanFaList.SaveSoon();
}

// How much is done of each of these that is begun. One that is used up has been counted.
static std::vector<float> SharesOf(const std::vector<std::string>& items) {
    std::vector<float> shares;
    for (const auto& tree : KanFaModel::Instance().kanFaList) {
        const int taken = tree->StepsTaken();
        Rec<MapTileInfo> tile = taken > 0 ? GlobalManager::mainMapCtl().m_openDic.Get(tree->localplace) : nullptr;
        const int steps = tile && Holds(items, tile->itemId) ? int(ProducerRows::GetKanFaInfoByItemId(tile->itemId).size()) : 0;
        // Two of five steps taken give 0.4. Untouched trees, items not asked for and used-up ones
        // all fail this test, since steps stays 0 or equals taken.
        if (taken < steps)
            shares.push_back(float(taken) / float(steps));
    }
    return shares;
}

// Those that are furthest on will be the next to count.
static const bool s_tells = TaskModel::begun.Add([](const TaskInfo& task, int wanted) {
    auto shares = task.taskType == TaskInfo::Fell ? SharesOf(Listed(task.canshu)) : std::vector<float>();
    std::ranges::sort(shares, std::greater());
    // Shares of 0.2, 0.75 and 0.5 with two wanted give 1.25. If fewer are begun than wanted, all
    // of them count.
    shares.resize(std::min(shares.size(), size_t(wanted)));
    return std::accumulate(shares.begin(), shares.end(), 0.f);
});
