#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

struct MergeCakeItemInfo {
    std::string id;
    int jifen = 0;       // points for baking it by a merge
    int coin = 0;        // what it is cashed in for
    int tili = 0;
    std::string drop;    // cakes that come out of it when it is made: "31,2;41,1"
    std::string name, desc;
    RECORD(MergeCakeItemInfo, id, jifen, coin, tili, drop, name, desc);
};

struct CakeItemInfo {
    int id = 0;
    int gezi = 0;      // its cell
    std::string post;  // the cell's middle: "45,-45"
    int statue = 0;
    std::vector<int> dropList;  // cakes that wait in it for free cells
    RECORD(CakeItemInfo, id, gezi, post, statue, dropList);
};

// The table on which cakes are merged, without a screen. Two alike become the next of their chain; what is made opens the
// boxes beside it, and some cakes bring others. Each move tells what it has led to, and whoever shows it plays that back.
class CakeBoard {
public:
    static constexpr int kColumns = 8, kRows = 6, kCells = kColumns * kRows;
    static constexpr int kTallest = 12;  // of the first chain, which begins with 1
    static constexpr int kCastle = 2565;  // is what it becomes on the land
    enum State { Free, Locked, Boxed };  // a locked one is merged into where it stands
    enum Put { Back, Moved, Swapped, Merged };
    struct Outcome {
        Put put = Back;
        std::vector<int> opened;                   // boxes
        std::vector<std::pair<int, int>> dropped;  // cakes that have come out of others: from a cell to a cell
        std::vector<int> found;                    // cells with one of the first chain that had never been baked
        int points = 0;
    };
    using Cakes = std::vector<Rec<CakeItemInfo>>;

    // Where the run keeps them; free cells are filled in the order in which they became free.
    CakeBoard(Cakes& cakes, std::vector<int>& free, std::vector<std::string>& known) : m_cakes(cakes), m_free(free), m_known(known) {}

    static const MergeCakeItemInfo& RowOf(int id);
    static bool IsLast(int id);
    // A second tap takes what it is worth; others are only merged.
    static bool IsWorthMore(int id);
    // In units of the table, from its upper left corner
    static std::pair<int, int> MiddleOf(int cell);

    void LayOut();
    // After reading: every cell holds a cake that exists, or is free.
    void Mend();
    Rec<CakeItemInfo> At(int cell) const;
    bool HasRoom() const { return !m_free.empty(); }
    // A new cake, out of the oven. Gives its cell; needs room.
    int Bake(Outcome& outcome);
    // The free cake of a cell is put down on another.
    Outcome PutDown(int from, int to);
    // What somebody gets for it, if anything
    ItemReawrdInfo WorthOf(int cell) const;
    // And for the whole table, with the cakes that still wait in others
    std::vector<ItemReawrdInfo> WorthOfAll() const;
    Outcome TakeAway(int cell);
    // Two that could be merged by hand, or the same cell twice
    std::pair<int, int> Hint() const;

private:
    Outcome Merge(const Rec<CakeItemInfo>& cake, const Rec<CakeItemInfo>& into);
    int Place(int id, std::vector<int> inside, Outcome& outcome);
    void Remove(const Rec<CakeItemInfo>& cake);
    void Meet(const CakeItemInfo& cake, Outcome& outcome);
    void Spill(Outcome& outcome);

    Cakes& m_cakes;
    std::vector<int>& m_free;
    std::vector<std::string>& m_known;
};
