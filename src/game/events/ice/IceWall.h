#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

struct KnockIceCubesRewardInfo {
    int id = 0;
    int gezi = 0;      // blocks a side
    int isWuxian = 0;  // of the walls that come again and again
    std::string reward1;      // what else lies in the ice: "11721,3;1910,1"
    std::string reward2;      // and how many hammers
    std::string reward3;
    std::string rewardLevel;  // behind the wall: "2015,60;1720,1"
    std::string reward4;      // and something of the season, one for each of its stages
    int rewardnum4 = 0;
    RECORD(KnockIceCubesRewardInfo, id, gezi, isWuxian, reward1, reward2, reward3, rewardLevel, reward4, rewardnum4);
};

struct KnockIceCubesGridInfo {
    int type = 0;                       // blocks a side
    std::vector<std::string> goodList;  // what is frozen in, one wall after another: "-1,2,5"
    std::vector<std::string> postList;  // where, in the wall of a lesson: "11,0,4"
    RECORD(KnockIceCubesGridInfo, type, goodList, postList);
};

// Something that is frozen in
struct GoodsItemInfo {
    std::string goods;  // its shape
    std::string post;   // its lowest block on the left
    int state = 0;      // 1 when it is free
    std::vector<int> iceCubes;
    RECORD(GoodsItemInfo, goods, post, state, iceCubes);
};

// A wall of ice, without a screen. Each knock breaks a block, and may set free what lies in it; a thing is free when all its
// blocks are gone, and the wall falls with the last one. Blocks are numbered from the left, and row by row from below.
class IceWall {
public:
    static constexpr int kSmallest = 4, kOnce = 5, kAgain = 3;  // walls that come once, and the last ones
    static constexpr const char *kIceberg = "11701", *kHammer = "knockIceCubesicon";
    struct Fields {
        int &level, &endless;
        std::vector<int>& knocked;
        std::vector<Rec<GoodsItemInfo>>& things;
        std::vector<std::string>& pool;  // what else lies in the ice
    };
    struct Found {
        bool broke = false;
        std::string item = {};        // out of the pool
        std::vector<int> free = {};   // things
    };
    explicit IceWall(Fields run) : m_run(run) {}

    int Size() const { return m_run.level + kSmallest; }
    int Row() const { return m_run.level + (m_run.endless ? kOnce : 0); }
    static const KnockIceCubesRewardInfo& RowOf(int row);
    static std::vector<ItemReawrdInfo> PrizeOf(int row);
    // None when it would stick out.
    static std::vector<int> BlocksOf(int shape, int corner, int size);

    // In a lesson things lie where they are shown, and the third knock finds an iceberg.
    void Build(bool lesson);
    Found Knock(int block, bool lesson);
    bool IsDown() const;
    void Next();
    // False for a record that is damaged
    bool IsWhole() const;

private:
    std::string Draw(bool lesson);

    Fields m_run;
};
