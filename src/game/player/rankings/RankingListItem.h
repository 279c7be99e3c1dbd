#pragma once

#include "engine/core/Component.h"
#include "game/net/ServiceRecords.h"

// A player's row in a ranking: place, face, name, and the number that counts there.
class RankingListItem : public Component {
public:
    void UpdateRankInfo(const Rec<RankingListServerRankInfo>& rankInfo, int type);
    // The player knows their own name and face better than the server does.
    static void TakeOwnLook(RankingListServerRankInfo& rankInfo);
    // The number that a ranking compares.
    static int& ValueOf(RankingListServerRankInfo& rankInfo, int type);
};
