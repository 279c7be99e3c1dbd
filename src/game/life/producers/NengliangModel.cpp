/*
 * Keeps the energy packs with their daily counts and the start of the shop's day in one saved
 * record. initInfoList has to fill it before the rest is of use; Buy only counts and gives, the
 * payment is the caller's affair.
 */
#include "game/life/producers/NengliangModel.h"

#include "engine/core/Clock.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/rows/ProducerRows.h"

static const bool s_model = Models::Add<NengliangModel>();

NengliangModel& NengliangModel::Instance() {
    static NengliangModel model;
    return model;
}

void NengliangModel::initInfoList() {
    if (!m_nlStateInfo->m_nengliangList.empty())
        return;
    for (const auto& row : ProducerRows::nengliangList())
        m_nlStateInfo->m_nengliangList.push_back(Clone(row));
    m_nlStateInfo->freshTime = Clock::Now();
    m_nlStateInfo.Save();
}

int64_t NengliangModel::DayLeft() const { return Clock::kDay - Clock::Since(m_nlStateInfo->freshTime); }

bool NengliangModel::EndDay() {
    int64_t left = DayLeft();
    if (left > 0)
        return false;
    for (const auto& pack : m_nlStateInfo->m_nengliangList)
        pack->buyNum = 0;
    // Keeps the hour of the day. If the day ended two days and 50 seconds ago, the remainder is 50
    // and the new day began 50 seconds ago.
    m_nlStateInfo->freshTime = Clock::Now() - -left % Clock::kDay;
    m_nlStateInfo.Save();
    return true;
}

bool NengliangModel::Buy(NengliangInfo& pack) {
    if (pack.buyNum >= pack.limitNum)
        return false;
    ++pack.buyNum;
    m_nlStateInfo.Save();
    auto& player = GameData::Instance().playInfo;
    player->nengLiang += pack.nengliang;
    player.Save();
    return true;
}
