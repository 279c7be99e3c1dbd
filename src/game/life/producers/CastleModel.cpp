/*
 * Keeps the state of the factories by cell and takes them through their round: Produce rolls
 * goods, Harvested clears them away, and when the count is used up, Build and Complete make the
 * factory ready again. Stop leads from a building back to the ruin. The methods change the shared
 * record itself, so whoever holds a Factory sees the new state at once.
 */
#include "game/life/producers/CastleModel.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/Goods.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/rows/ProducerRows.h"

using Factory = CastleModel::Factory;
using enum CastleStateInfo::StateType;

static const bool s_model = Models::Add<CastleModel>();

CastleModel& CastleModel::Instance() {
    static CastleModel model;
    return model;
}

int CastleStateInfo::FullBuildTime() const {
    const auto& times = castleInfo->levelUpTimes;
    // Each rebuilding since the last star moves on by one entry, and the last entry serves for all
    // further ones: with three times, counts 0, 1, 2 and 7 take entries 0, 1, 2 and 2.
    return times.empty() ? 0 : ToInt(times[std::min(size_t(std::max(0, castLevelExp)), times.size() - 1)]);
}

Job CastleStateInfo::JobOf(const Factory& info) {
    return {{info, &info->cdTime}, {info, &info->currentTime}, {info, &info->watchTvTime}, [] { CastleModel::Instance().Save(); }};
}

Factory CastleModel::GetCastleStateInfo(const std::string& localPos) const {
    return First(stateInfoList, [&](const auto& info) { return info->localplace == localPos; });
}

Factory CastleModel::At(const std::string& itemId, const std::string& localPos) {
    Factory factory = GetCastleStateInfo(localPos);
    if (!factory)
        return Create(itemId, localPos);
    // The row is saved along with the factory, so it is looked up anew here; otherwise an old save
    // would go on with old numbers.
    factory->castleInfo = ProducerRows::GetCastleInfoByItemId(itemId, factory->castleStarLevel);
    return factory;
}

Factory CastleModel::Create(const std::string& itemId, const std::string& localPos) {
    static const char* const kRuins[] = {"1540", "1570"};
    auto factory = std::make_shared<CastleStateInfo>();
    factory->localplace = localPos;
    factory->state = Holds(kRuins, itemId) ? NEEDJIANZAO : CANSHENGCHAN;
    factory->castleInfo = ProducerRows::GetCastleInfoByItemId(itemId, factory->castleStarLevel);
    stateInfoList.push_back(factory);
    Save();
    return factory;
}

void CastleModel::Move(const Factory& factory, const std::string& localPos) {
    factory->localplace = localPos;
    Save();
}

bool CastleModel::Produce(const Factory& factory) {
    const CastleInfo& row = *factory->castleInfo;
    PlayInfoCtl& player = GameData::Instance().playInfoCtl;
    if (factory->state != CANSHENGCHAN || !player.GetTiLiIsEnough(row.tili))
        return false;
    // Counted before UsedUp is asked, so that the last time of a round rolls from dropIdLast: with
    // chanChuNum 5, that is the fifth.
    ++factory->castNum;
    factory->createItemList = Goods::Roll(factory->UsedUp() ? row.dropIdLast : row.dorpIdNormal);
    Goods::AskEvents(factory->createItemList, row.tili);
    factory->state = INREWARD;
    Save();
    player.CostTiLi(row.tili);
    return true;
}

void CastleModel::Harvested(const Factory& factory) {
    // castNum stands until Complete clears it, so the count that chose the last goods now sends
    // the factory to be rebuilt.
    factory->state = factory->UsedUp() ? NEEDJIANZAO : CANSHENGCHAN;
    factory->buffList.clear();
    Save();
}

void CastleModel::Build(const Factory& factory) {
    factory->state = INJIANZAO;
    CastleStateInfo::JobOf(factory).Begin(GameData::Instance().GetBuildTime(factory->FullBuildTime()));
    factory->watchTvTime = Job::VideosFor(factory->FullBuildTime());
}

void CastleModel::Stop(const Factory& factory) {
    factory->state = NEEDJIANZAO;
    Save();
}

// The last star's row has no more rebuildings to count.
void CastleModel::Complete(const Factory& factory) {
    const CastleInfo& row = *factory->castleInfo;
    if (row.levelUpNum != -1 && ++factory->castLevelExp == row.levelUpNum) {
        factory->castLevelExp = 0;
        // row refers into the old castleInfo, which may be freed by this assignment. Its itemId is
        // read before that; don't use row further down.
        factory->castleInfo = ProducerRows::GetCastleInfoByItemId(row.itemId, ++factory->castleStarLevel);
    }
    factory->castNum = 0;
    factory->finishid = 0;
    factory->state = CANSHENGCHAN;
    Save();
}
