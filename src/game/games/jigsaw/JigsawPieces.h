#pragma once

#include <vector>

#include "engine/core/Math.h"
#include "game/player/gallery/FindFaultData.h"

// How a picture is cut: as many rows and columns as its pieces need. The board's origin is the picture's upper left corner,
// y grows upwards.
struct JigsawGrid {
    int rows = 4, columns = 6;
    Vec2 cell{167, 143};
    float waiting = 0.45f;  // the size of pieces that wait beside the board

    static JigsawGrid For(int pieces);
    int Count() const { return rows * columns; }
    int RowOf(int piece) const { return piece / columns; }
    int ColumnOf(int piece) const { return piece % columns; }
    Vec2 HomeOf(int piece) const { return {cell.x * (float(ColumnOf(piece)) + 0.5f), -cell.y * (float(RowOf(piece)) + 0.5f)}; }
    bool IsEdge(int piece) const;
    std::vector<int> NeighboursOf(int piece) const;
};

// Where the pieces of a jigsaw are, by their record: waiting in the list, loose on the board, some of them hanging
// together, or in their place. Each is in exactly one of these, whatever the record says.
class JigsawPieces {
public:
    JigsawPieces(Rec<FindFaultInfo> info, JigsawGrid grid) : m_info(std::move(info)), m_grid(grid) {}

    // Puts right what can't be: a piece that is nowhere, in two places, or of another picture.
    void Repair();
    // All pieces wait, in a new order.
    void Deal();

    bool IsPlaced(int piece) const { return m_info->IndexIsFind(piece); }
    bool IsLoose(int piece) const { return bool(m_info->GetPieceInfo(piece)); }
    Vec2 PlaceOf(int piece) const;
    // Those that hang together with it, itself included.
    std::vector<int> GroupOf(int piece) const;

    // Onto the board, above all others.
    void Lift(int piece, Vec2 place);
    void Move(int piece, Vec2 place);  // with its group
    // Its group takes hold of pieces that lie almost right beside one of its own. False when there are none.
    bool Join(int piece);
    // Whether its group lies close enough to home to stay there.
    bool IsHome(int piece) const;
    void PutBack(int piece, int position);

    const JigsawGrid& Grid() const { return m_grid; }

private:
    void Tie(const std::vector<int>& group);

    Rec<FindFaultInfo> m_info;
    JigsawGrid m_grid;
};
