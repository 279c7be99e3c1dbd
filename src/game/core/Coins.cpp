/*
 * Puts the amount into the profile's gold and saves it before the daily and weekly task hooks get
 * the same count.
 */
#include "game/core/Coins.h"

#include "game/core/GameData.h"
#include "game/core/Hooks.h"

void Coins::Earn(int count) {
    Saved<Rec<PlayInfo>>& profile = GameData::Instance().playInfo;
    profile->gold += count;
    profile.Save();
    Hooks::dailyTask(5, count);
    Hooks::weeklyTask(20, count);
}
