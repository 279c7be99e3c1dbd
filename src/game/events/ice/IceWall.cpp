/*
 * Holds the rules of the ice walls and works directly on the fields of the caller's run. Build()
 * lays the things and fills the pool for the current level, Knock() breaks a block, draws from the
 * pool and reports what came free, and Next() moves the level on and builds again. The blocks of a
 * thing come from BlocksOf() in rising order, so the first and the last are opposite corners.
 */
#include "game/events/ice/IceWall.h"

#include <algorithm>
#include <cstdlib>

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Tables.h"
#include "game/ui/Rewards.h"

static Table<KnockIceCubesRewardInfo> s_walls("knockIceCubesRewardList", "acitivtyExcel");
static Table<KnockIceCubesGridInfo> s_things("knockIceCubesGridList", "acitivtyExcel");

// at() throws for a row outside the table. The walls that come once stand first, so level 1 of the
// endless ones is row 6.
const KnockIceCubesRewardInfo& IceWall::RowOf(int row) { return *s_walls.Rows().at(size_t(row)); }

std::vector<ItemReawrdInfo> IceWall::PrizeOf(int row) {
    const KnockIceCubesRewardInfo& wall = RowOf(row);
    std::vector<ItemReawrdInfo> prize = Rewards::Read(wall.rewardLevel);
    prize.push_back({ToInt(GiftTrack::ForSeason(Split(wall.reward4, ','))), wall.rewardnum4});
    return prize;
}

namespace {
struct Side {
    int columns = 0, rows = 0;
};
}

// 1 to 4 are long and thin, 5 to 7 twice as thick, 8 and 9 squares. Those below 0 stand.
static Side SideOf(int shape) {
    static constexpr Side kLying[] = {{}, {2, 1}, {3, 1}, {4, 1}, {5, 1}, {2, 2}, {3, 2}, {4, 2}, {3, 3}, {4, 4}};
    // Shape 6 is 3 wide and 2 high, -6 is 2 wide and 3 high. 0 and numbers beyond 9 have no sides,
    // and BlocksOf() gives no blocks for them.
    size_t code = size_t(std::abs(shape));
    Side side = code < std::size(kLying) ? kLying[code] : Side{};
    return shape > 0 ? side : Side{side.rows, side.columns};
}

std::vector<int> IceWall::BlocksOf(int shape, int corner, int size) {
    Side side = SideOf(shape);
    // In a wall of 4, shape 2 at corner 5 covers 5, 6 and 7. At corner 6 it is refused, or it
    // would run on into the next row.
    if (corner < 0 || side.columns < 1 || corner % size + side.columns > size || corner / size + side.rows > size)
        return {};
    std::vector<int> blocks;
    for (int row = 0; row < side.rows; ++row)
        for (int column = 0; column < side.columns; ++column)
            blocks.push_back(corner + row * size + column);
    return blocks;
}

// Things of these shapes, each where there is still room. None when the first ones have left too little.
static std::vector<Rec<GoodsItemInfo>> Lay(const std::vector<std::string>& shapes, int size) {
    std::vector<Rec<GoodsItemInfo>> things;
    std::vector<bool> taken(size_t(size * size), false);
    for (const std::string& shape : shapes) {
        std::vector<int> corners;
        for (int corner = 0; corner < size * size; ++corner) {
            std::vector<int> blocks = IceWall::BlocksOf(ToInt(shape), corner, size);
            if (!blocks.empty() && std::ranges::none_of(blocks, [&](int block) { return taken[size_t(block)]; }))
                corners.push_back(corner);
        }
        // One shape without a place discards the whole attempt, and Build() starts over.
        if (corners.empty())
            return {};
        int corner = corners[size_t(Random::Range(0, int(corners.size())))];
        std::vector<int> blocks = IceWall::BlocksOf(ToInt(shape), corner, size);
        for (int block : blocks)
            taken[size_t(block)] = true;
        things.push_back(std::make_shared<GoodsItemInfo>(GoodsItemInfo{shape, ToText(corner), 0, blocks}));
    }
    return things;
}

void IceWall::Build(bool lesson) {
    // Sizes from 4 to 8 occur, and the table needs a row for each, as the one found is read at
    // once.
    const KnockIceCubesGridInfo& row = **std::ranges::find(s_things.Rows(), Size(), [](const auto& grid) { return grid->type; });
    size_t chosen = lesson ? 0 : size_t(Random::Range(0, int(row.goodList.size())));
    std::vector<std::string> shapes = Split(row.goodList[chosen], ',');
    m_run.knocked.clear();
    m_run.things.clear();
    if (lesson && !row.postList.empty()) {
        std::vector<std::string> corners = Split(row.postList[0], ',');
        for (size_t i = 0; i < shapes.size(); ++i)
            m_run.things.push_back(std::make_shared<GoodsItemInfo>(
                GoodsItemInfo{shapes[i], corners[i], 0, BlocksOf(ToInt(shapes[i]), ToInt(corners[i]), Size())}));
    }
    // This ends only when an attempt succeeds, so the shapes of a list have to fit into their wall
    // together. A lesson with given places has its things already and skips it.
    while (m_run.things.empty())
        m_run.things = Lay(shapes, Size());

    const KnockIceCubesRewardInfo& wall = RowOf(Row());
    m_run.pool.clear();
    // One entry for each piece: "11721,3;1910,1" adds four.
    auto hide = [this](const std::string& item, int count) { m_run.pool.insert(m_run.pool.end(), size_t(count), item); };
    for (const ItemReawrdInfo& gift : Rewards::Read(wall.reward1))
        hide(ToText(gift.itemId), gift.itemNum);
    hide(kHammer, ToInt(wall.reward2));
    for (const ItemReawrdInfo& gift : Rewards::Read(wall.reward3))
        hide(ToText(gift.itemId), gift.itemNum);
}

// The fewer blocks are left, the likelier it is that one holds something.
std::string IceWall::Draw(bool lesson) {
    int knocks = int(m_run.knocked.size()), left = Size() * Size() - knocks;
    // Knock() has already counted this block. At the first knock on 16 blocks 15 are left, so a
    // pool of 6 gives something in 6 of 15 cases. Outside a lesson, a pool no larger than the wall
    // is used up by the last block at the latest.
    size_t at = size_t(Random::Range(0, std::max(1, left)));
    if (lesson && knocks <= 2)
        return "";
    if (lesson && knocks == 3)
        at = size_t(std::ranges::find(m_run.pool, kIceberg) - m_run.pool.begin());
    if (at >= m_run.pool.size())
        return "";
    std::string item = m_run.pool[at];
    m_run.pool.erase(m_run.pool.begin() + int(at));
    return item;
}

IceWall::Found IceWall::Knock(int block, bool lesson) {
    // AddOnce() stands last because it changes the run: a refused knock leaves everything as it
    // was.
    if (block < 0 || block >= Size() * Size() || IsDown() || !AddOnce(m_run.knocked, block))
        return {};
    Found found{true, Draw(lesson)};
    for (size_t i = 0; i < m_run.things.size(); ++i) {
        GoodsItemInfo& thing = *m_run.things[i];
        if (thing.state == 0 && std::ranges::all_of(thing.iceCubes, [this](int under) { return Holds(m_run.knocked, under); })) {
            thing.state = 1;
            found.free.push_back(int(i));
        }
    }
    return found;
}

bool IceWall::IsDown() const {
    // A wall without things counts as down too.
    return std::ranges::all_of(m_run.things, [](const auto& thing) { return thing->state != 0; });
}

void IceWall::Next() {
    ++m_run.level;
    // After level 4 the endless walls begin at level 0, and they go 0, 1, 2 and back to 0. Build()
    // comes afterwards, as size and row follow from the level.
    if (m_run.level >= (m_run.endless ? kAgain : kOnce)) {
        m_run.endless = 1;
        m_run.level = 0;
    }
    Build(false);
}

bool IceWall::IsWhole() const {
    // The blocks are worked out anew from shape, corner and current size, so a list that disagrees
    // with them is noticed. Missing and empty entries are ruled out first.
    return !m_run.things.empty() && std::ranges::all_of(m_run.things, [this](const auto& thing) {
        return thing && !thing->iceCubes.empty() && thing->iceCubes == BlocksOf(ToInt(thing->goods), ToInt(thing->post), Size());
    });
}
