/*
 * Keeps each piece in one of three lists of the record: findIndex for those in place, waitPieces
 * for loose ones, poolIndex for those waiting. Repair or Deal sets this up and has to run first;
 * Lift and PutBack then carry pieces between pool and board. Move and Join work on whole groups,
 * which exist only as the list trage in each loose piece's entry.
 */
#include "game/games/jigsaw/JigsawPieces.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"

JigsawGrid JigsawGrid::For(int pieces) {
    // The count alone finds the grid, so no two may have the same: 35 gives 5 by 7, and a number
    // not listed, like 30, gives the default 4 by 6.
    static constexpr JigsawGrid kGrids[] = {{3, 4, {251, 191}, 0.3f}, {4, 6, {167, 143}, 0.45f}, {5, 7, {143, 114}, 0.52f},
                                            {6, 8, {125, 95}, 0.6f},  {7, 10, {100, 81}, 0.75f}, {8, 12, {83, 71}, 0.9f}};
    auto grid = std::ranges::find(kGrids, pieces, &JigsawGrid::Count);
    return grid == std::end(kGrids) ? JigsawGrid() : *grid;
}

bool JigsawGrid::IsEdge(int piece) const {
    int row = RowOf(piece), column = ColumnOf(piece);
    return row == 0 || column == 0 || row == rows - 1 || column == columns - 1;
}

std::vector<int> JigsawGrid::NeighboursOf(int piece) const {
    int row = RowOf(piece), column = ColumnOf(piece);
    std::vector<int> neighbours;
    // The tests keep rows apart: with 6 columns, 5 ends row 0 and 6 starts row 1, so they are no
    // neighbours.
    if (column > 0)
        neighbours.push_back(piece - 1);
    if (column < columns - 1)
        neighbours.push_back(piece + 1);
    if (row > 0)
        neighbours.push_back(piece - columns);
    if (row < rows - 1)
        neighbours.push_back(piece + columns);
    return neighbours;
}

void JigsawPieces::Repair() {
    std::vector<bool> seen(size_t(m_grid.Count()));
    auto isNew = [&](int piece) {
        bool fresh = piece >= 0 && piece < m_grid.Count() && !seen[size_t(piece)];
        if (fresh)
            seen[size_t(piece)] = true;
        return fresh;
    };
    // The order decides who keeps a piece named twice: in place wins over loose, loose over
    // waiting.
    std::erase_if(m_info->findIndex, [&](int piece) { return !isNew(piece); });
    std::erase_if(m_info->waitPieces, [&](const auto& piece) { return !isNew(piece->name); });
    std::erase_if(m_info->poolIndex, [&](int piece) { return !isNew(piece); });
    for (int piece = 0; piece < m_grid.Count(); ++piece)
        if (!seen[size_t(piece)])
            m_info->poolIndex.push_back(piece);
    // Only what is loose hangs together, and each member knows of all others.
    for (const auto& piece : m_info->waitPieces) {
        std::erase_if(piece->trage, [this](int other) { return !IsLoose(other); });
        AddOnce(piece->trage, piece->name);
    }
    // If 3 lists 4 but 4 lists only itself, 3 is alone again.
    for (const auto& piece : std::vector(m_info->waitPieces))
        if (std::ranges::any_of(piece->trage, [&](int other) { return !Holds(GroupOf(other), piece->name); }))
            piece->trage = {piece->name};
}

void JigsawPieces::Deal() {
    m_info->findIndex.clear();
    m_info->waitPieces.clear();
    m_info->poolIndex.clear();
    for (int piece = 0; piece < m_grid.Count(); ++piece)
        m_info->poolIndex.insert(m_info->poolIndex.begin() + Random::Range(0, piece + 1), piece);
}

Vec2 JigsawPieces::PlaceOf(int piece) const {
    auto loose = m_info->GetPieceInfo(piece);
    return loose ? Vec2(loose->post.x, loose->post.y) : m_grid.HomeOf(piece);
}

std::vector<int> JigsawPieces::GroupOf(int piece) const {
    auto loose = m_info->GetPieceInfo(piece);
    return loose ? loose->trage : std::vector{piece};
}

// The place counts only for a piece that isn't loose yet; a loose one keeps its post and its
// group.
void JigsawPieces::Lift(int piece, Vec2 place) {
    std::erase(m_info->poolIndex, piece);
    auto loose = m_info->GetPieceInfo(piece);
    if (!loose) {
        loose = std::make_shared<PieceInfo>();
        loose->name = piece;
        loose->trage = {piece};
        loose->post = {place.x, place.y, 0};
    }
    m_info->UpdateWaitPiece(loose);
}

// Sets the other members by their homes, so that small errors don't add up: with cells 167 wide,
// piece 1 at x 300 puts member 0 at 133. The piece must be loose, as the place is written into its
// entry.
void JigsawPieces::Move(int piece, Vec2 place) {
    for (int member : GroupOf(piece)) {
        Vec2 at = place + m_grid.HomeOf(member) - m_grid.HomeOf(piece);
        m_info->GetPieceInfo(member)->post = {at.x, at.y, 0};
    }
}

void JigsawPieces::Tie(const std::vector<int>& group) {
    for (int member : group)
        if (auto loose = m_info->GetPieceInfo(member))
            loose->trage = group;
}

bool JigsawPieces::Join(int piece) {
    constexpr float kClose = 15;
    auto fits = [&](int member, int neighbour) {
        // How far the two are from lying exactly side by side: homes 167 apart and places 175
        // apart make 8, which is close enough.
        Vec2 off = PlaceOf(member) - PlaceOf(neighbour) - m_grid.HomeOf(member) + m_grid.HomeOf(neighbour);
        return std::abs(off.x) < kClose && std::abs(off.y) < kClose;
    };
    bool joined = false;
    for (int member : GroupOf(piece))
        for (int neighbour : m_grid.NeighboursOf(member)) {
            // PlaceOf gives the home of a waiting piece too, so without this test the group could
            // snap to one still in the list.
            bool there = IsLoose(neighbour) || IsPlaced(neighbour);
            if (!there || Holds(GroupOf(piece), neighbour) || !fits(member, neighbour))
                continue;
            // The moving group comes to the one that lies.
            Move(piece, PlaceOf(neighbour) + m_grid.HomeOf(piece) - m_grid.HomeOf(neighbour));
            if (!IsPlaced(neighbour)) {
                std::vector<int> all = GroupOf(piece);
                for (int other : GroupOf(neighbour))
                    AddOnce(all, other);
                Tie(all);
            }
            joined = true;
        }
    return joined;
}

bool JigsawPieces::IsHome(int piece) const {
    constexpr float kClose = 18;
    Vec2 off = PlaceOf(piece) - m_grid.HomeOf(piece);
    // One piece answers for its group, because Move keeps the members in step.
    return IsLoose(piece) && std::abs(off.x) <= kClose && std::abs(off.y) <= kClose;
}

// Other entries' trage stays as it is, so the piece should hang together with no other.
void JigsawPieces::PutBack(int piece, int position) {
    m_info->DeletWaitPiece(piece);
    auto& pool = m_info->poolIndex;
    pool.insert(pool.begin() + std::clamp(position, 0, int(pool.size())), piece);
}
