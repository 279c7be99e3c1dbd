/*
 * Keeps the list of state records, finds them by place or mine id, and asks for a save after each
 * one that is added or removed.
 */
#include "game/core/KanFaModel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "game/core/GameModelManager.h"
#include "game/core/Models.h"

// Its initialiser registers the model when the program starts; the value itself isn't read.
[[maybe_unused]] static const bool s_model = Models::Add<KanFaModel>(4);

// Made at 1000 with 600 to go, it has 400 left at 1200 and -100 at 1700: it isn't held at 0.
int64_t KanFaStateInfo::GetLeftLimitTime() const { return mineLeftTime + createTime - Clock::Now(); }

int64_t KanFaStateInfo::StepLeft() { return leftTime - Clock::Since(curTime); }

KanFaModel& KanFaModel::Instance() {
    static KanFaModel model;
    return model;
}

template <class Fits>
static Rec<KanFaStateInfo> First(const std::vector<Rec<KanFaStateInfo>>& list, Fits&& fits) {
    auto at = std::find_if(list.begin(), list.end(), fits);
    return at == list.end() ? nullptr : *at;
}

Rec<KanFaStateInfo> KanFaModel::GetKanFaStateInfo(const std::string& localPos) const {
    return First(kanFaList, [&](const auto& info) { return info->localplace == localPos; });
}

Rec<KanFaStateInfo> KanFaModel::GetStateInfoByMineId(int mineId) const {
    return First(kanFaList, [=](const auto& info) { return info->mineId == mineId; });
}

Rec<KanFaInfo> KanFaModel::GetConfigKanFa(const std::string& itemId) const {
    for (const auto& row : GameModelManager::Instance().listKanfa())
        if (row->itemId == itemId)
            return row;
    return nullptr;
}

void KanFaModel::AddKanFaState(const Rec<KanFaStateInfo>& stateInfo) {
    kanFaList.push_back(stateInfo);
    kanFaList.SaveSoon();
}

void KanFaModel::RemoveKanFa(const Rec<KanFaStateInfo>& info) {
    // Compares pointers, so the very record from the list must be given; an equal copy removes
    // nothing.
    std::erase(kanFaList, info);
    kanFaList.SaveSoon();
}
