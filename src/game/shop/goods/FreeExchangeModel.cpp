/*
 * Keeps the offers of the film coin market, its coins and the right to the next video in one saved
 * record. FreshList replaces the offers once their period is over; Watched and Buy change the
 * coins and save at once.
 */
#include "game/shop/goods/FreeExchangeModel.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/Weighted.h"
#include "game/core/rows/ShopRows.h"

static const bool s_model = Models::Add<FreeExchangeModel>();

FreeExchangeModel& FreeExchangeModel::Instance() {
    static FreeExchangeModel model;
    return model;
}

static bool FitsPlayer(const FreeExchangeInfo& row) {
    // "10,20" fits levels 10 to 20, both included. A section without exactly two parts fits
    // nobody.
    std::vector<std::string> levels = Split(row.appearLevelSection, ',');
    int level = GameData::Instance().playInfo->playerLevel;
    return row.weight > 0 && levels.size() == 2 && ToInt(levels[0]) <= level && level <= ToInt(levels[1]);
}

void FreeExchangeModel::Draw() {
    constexpr size_t kOffers = 6;
    std::vector<Rec<FreeExchangeInfo>> rows;
    for (const auto& row : ShopRows::freeExchangeList())
        if (FitsPlayer(*row))
            rows.push_back(row);
    auto& offers = m_freeStateInfo->m_freeExchangeList;
    offers.clear();
    // Drawn rows leave the pool, so none comes twice; a small pool gives fewer offers.
    while (offers.size() < kOffers && !rows.empty()) {
        std::vector<int> weights;
        for (const auto& row : rows)
            weights.push_back(row->weight);
        auto drawn = rows.begin() + Weighted::PickPlace(weights);
        // A copy, because Buy marks the offer itself and the table must stay unmarked.
        offers.push_back(Clone(*drawn));
        rows.erase(drawn);
    }
}

// However long nobody has looked, the periods follow one another without a gap.
bool FreeExchangeModel::FreshList() {
    int64_t since = Clock::Since(m_freeStateInfo->changeTime);
    if (since < kPeriod)
        return false;
    Draw();
    // After 20 hours, 20 % 6 = 2: the offers count as 2 hours old and last 4 more.
    m_freeStateInfo->changeTime = Clock::Now() - since % kPeriod;
    m_freeStateInfo->isCanWatch = 1;
    m_freeStateInfo.Save();
    return true;
}

bool FreeExchangeModel::CanWatch() {
    auto& market = *m_freeStateInfo;
    return market.isCanWatch == 1 || Clock::Since(market.adTime) >= kPeriod || Clock::Since(market.changeTime) >= kPeriod;
}

void FreeExchangeModel::Watched() {
    // First, because fresh offers would otherwise give the video back afterwards.
    FreshList();
    m_freeStateInfo->adTime = Clock::Now();
    m_freeStateInfo->isCanWatch = 0;
    m_freeStateInfo->coinNum += kCoinsEach;
    m_freeStateInfo.Save();
}

bool FreeExchangeModel::Buy(FreeExchangeInfo& offer) {
    if (offer.isBuy || m_freeStateInfo->coinNum < offer.needHuobi)
        return false;
    m_freeStateInfo->coinNum -= offer.needHuobi;
    offer.isBuy = 1;
    m_freeStateInfo.Save();
    return true;
}
