#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Record.h"

struct PiecePlace {
    float x = 0, y = 0, z = 0;
    RECORD(PiecePlace, x, y, z);
};

// A piece of a jigsaw that lies loose on the board.
struct PieceInfo {
    int name = -1;
    PiecePlace post;
    std::vector<int> trage;  // the pieces that hang together with it, itself included
    RECORD(PieceInfo, name, post, trage);
};

// How far a player has come with one level.
struct FindFaultInfo {
    int type = 0;
    int chapter = 0;
    int level = 0;
    int starNum = 0;             // never gets less
    std::vector<int> findIndex;  // what was found, or the pieces that lie in their place
    int getCoinTimes = 0;        // 1 once it was complete
    std::vector<int> poolIndex;  // the pieces that still wait beside the board, in their order
    std::vector<Rec<PieceInfo>> waitPieces;
    RECORD(FindFaultInfo, type, chapter, level, starNum, findIndex, getCoinTimes, poolIndex, waitPieces);

    bool IndexIsFind(int index) const;
    // The piece touched last is the last one.
    void UpdateWaitPiece(const Rec<PieceInfo>& piece);
    Rec<PieceInfo> GetPieceInfo(int name) const;
    void DeletWaitPiece(int name);
};

struct FindFaultData {
    int fdjNum = 6;  // magnifiers
    std::vector<Rec<FindFaultInfo>> infoList, findgoodsInfos, puzzleInfos;
    std::vector<std::string> unlockedCdChapter;  // "1,101": opened by a video
    std::vector<std::string> unlockedCdLevel;    // "1,102,3"
    int clickErrorTimes = 0;                     // wrong taps in a row
    int differentguidindex = 0;                  // steps of the lessons
    bool isIngoodsguide = false;
    int findgoodguideindex = 0;
    std::vector<int> GetRewardDiff, GetRewardGoods, GetRewardPuzzle;  // chapters whose chest is open
    int puzzleGuid = 0;
    int openPuzzle = 0;  // 1 once the jigsaws have shown themselves
    int64_t cdTime = 0;  // when a video last gave a magnifier
    RECORD(FindFaultData, fdjNum, infoList, findgoodsInfos, puzzleInfos, unlockedCdChapter, unlockedCdLevel, clickErrorTimes,
           differentguidindex, isIngoodsguide, findgoodguideindex, GetRewardDiff, GetRewardGoods, GetRewardPuzzle,
           puzzleGuid, openPuzzle, cdTime);

    static constexpr int kRest = 300;  // seconds between two videos for a magnifier

    bool GetRewardState(int type, int chapter) const;
    // Below 0 when the next one may be watched.
    int64_t GetCdLeftTime();
    std::vector<Rec<FindFaultInfo>>& InfosOf(int type);
    std::vector<int>& RewardsOf(int type);
};
