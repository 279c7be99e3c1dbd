/*
 * Looks up and changes the saved progress of the picture games. Lists are chosen by type, and a
 * type that is neither Differences nor HiddenThings gets those of the jigsaws.
 */
#include "game/player/gallery/FindFaultData.h"

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/player/gallery/FindFaultRows.h"

bool FindFaultInfo::IndexIsFind(int index) const { return Holds(findIndex, index); }

void FindFaultInfo::UpdateWaitPiece(const Rec<PieceInfo>& piece) {
    Rec<PieceInfo> kept = piece;  // the list may hold the only other one
    // Removing and appending puts the touched piece last: 4, 7, 9 with 4 touched becomes 7, 9, 4.
    DeletWaitPiece(kept->name);
    waitPieces.push_back(kept);
}

Rec<PieceInfo> FindFaultInfo::GetPieceInfo(int name) const {
    return First(waitPieces, [=](const Rec<PieceInfo>& piece) { return piece->name == name; });
}

void FindFaultInfo::DeletWaitPiece(int name) {
    std::erase_if(waitPieces, [=](const Rec<PieceInfo>& piece) { return piece->name == name; });
}

std::vector<Rec<FindFaultInfo>>& FindFaultData::InfosOf(int type) {
    return type == Differences ? infoList : type == HiddenThings ? findgoodsInfos : puzzleInfos;
}

std::vector<int>& FindFaultData::RewardsOf(int type) {
    return type == Differences ? GetRewardDiff : type == HiddenThings ? GetRewardGoods : GetRewardPuzzle;
}

bool FindFaultData::GetRewardState(int type, int chapter) const {
    return Holds(const_cast<FindFaultData*>(this)->RewardsOf(type), chapter);
}

// With 120 seconds gone, 180 are left. While cdTime is still 0 the result is far below 0, so the
// first video needn't wait.
int64_t FindFaultData::GetCdLeftTime() { return kRest - Clock::Since(cdTime); }
