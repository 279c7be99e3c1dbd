/*
 * Records which follow offers were taken and claimed, each type once, and decides when to offer
 * one again.
 */
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/core/ProgressRecords.h"

bool FollowData::IsFollowed(FollowType type) const { return Holds(followlist, int(type)); }
bool FollowData::IsClaimed(FollowType type) const { return Holds(cliamedlist, int(type)); }
void FollowData::AddFollowed(FollowType type) { AddOnce(followlist, int(type)); }
void FollowData::AddCliamed(FollowType type) { AddOnce(cliamedlist, int(type)); }

bool FollowData::NeedOpenFollow(FollowType type) const {
    constexpr int kMonth = 2592000;
    // A time of 0 means not offered yet; otherwise more than 30 days (30 * 86400 seconds) must
    // have passed.
    int64_t offered = type == FollowType::FB ? openfbtime : opendiscordtime;
    return !IsFollowed(type) && (offered == 0 || Clock::Since(offered) > kMonth);
}
