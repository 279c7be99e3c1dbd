/*
 * Turns a merge's base experience into whole points and a remainder in ten-thousandths; Of reads
 * the stored remainder but leaves it as it is until Keep is called on the result.
 */
#include "game/board/MergeExp.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Store.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"

constexpr const char* kRest = "mergeExpRest";

MergeExp MergeExp::Of(int addExp) {
    constexpr int kPetBuff = 12031, kInAPoint = 10000;
    if (addExp < 1)
        return {0, Store::Int(kRest)};
    const int percent = 100 + int(std::lround(100 * Hooks::petBuff(kPetBuff)));
    // If the extra experience comes to 120 and percent is 100, that is 12000 parts: with a rest of
    // 0, one point and 2000 kept.
    const int parts = std::clamp(Store::Int(kRest), 0, kInAPoint - 1) + GameData::Instance().playInfo->GetExtraMergeExp(100 * addExp) * percent;
    return {parts / kInAPoint, parts % kInAPoint};
}

void MergeExp::Keep() const { Store::SetInt(kRest, rest); }
