/*
 * Finds a place for a plane by giving the open cells a cost and taking the cheapest. The cost
 * starts as the distance from the wanted place and grows with what the plane or its arrow would
 * cover there; cells too close to another plane are out. What must stay visible is gathered by
 * Signs from the map's buttons, the tellers hook and the arrow last passed to Uncover. HidesThings
 * and Hides apply the same cover test to a plane that already has its place.
 */
#include "game/land/PlanePlace.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/MergeRule.h"
#include "game/core/Deliveries.h"
#include "game/core/FeiJiInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/MapLockItem.h"
#include "game/ui/MapSigns.h"

constexpr float kAside = 1.3f;

// One would hide the other.
static bool AreClose(Vec3 plane, Vec3 other) {
    // Both distances must be small. Planes 1.5 apart across but 3 apart in height are not close.
    constexpr Vec2 kRoom{1.9f, 2.7f};
    return std::abs(plane.x - other.x) < kRoom.x && std::abs(plane.y - other.y) < kRoom.y;
}

// Whether a plane that stands there hides what lies on that cell.
static bool IsBefore(Vec3 plane, Vec3 cell) {
    // The covered strip is 2.6 wide and runs from 1.8 below the plane's position to 1.5 above it,
    // edges excluded.
    Vec3 away = cell - plane;
    return std::abs(away.x) < kAside && away.y > -1.8f && away.y < 1.5f;
}

// Its arrow stands over it for a while: whether that covers one of these buttons.
static bool ArrowCoversAny(const std::vector<Vec3>& signs, Vec3 plane) {
    return std::ranges::any_of(signs, [=](Vec3 sign) {
        // This strip begins at 1.5, just where IsBefore ends, so a sign is not charged for both
        // the plane and its arrow.
        const Vec3 away = sign - plane;
        return std::abs(away.x) < 0.85f && away.y >= 1.5f && away.y < 2.9f;
    });
}

// An item without a row or without an allowed merge result counts as lesser cover.
static bool Merges(const MapTileInfo& tile) {
    const auto item = ItemRows::GetItemInfoById(tile.itemId);
    return item && MergeRule::MayMake(item->composeId);
}

static Ref<Object> s_arrow;  // over what players are shown

// The latest call wins. A thing without such an arrow clears the one before.
void PlanePlace::Uncover(const Object& thing) { s_arrow = thing.Find("jianTou"); }

void PlanePlace::TellOf(const Object& somebody, std::initializer_list<const char*> bubbles, std::vector<Vec3>& places) {
    constexpr Vec3 kHeart{0, 0.5f};
    places.push_back(somebody.Position() + kHeart);
    for (const char* bubble : bubbles)
        if (auto says = somebody.Find(bubble); says && says->Shown()) {
            // A bubble is wide, so one point would not do: its middle and both lower corners are
            // entered. At a size of 100 by 40 the corners are (-50, -20) and (50, -20) in its own
            // units.
            const Vec2 half = says->Size() * 0.5f;
            places.insert(places.end(), {says->Position(), says->ToWorld(-half), says->ToWorld({half.x, -half.y})});
        }
}

// Buttons over things of the map, where that arrow points, and who tells something there
static std::vector<Vec3> Signs() {
    std::vector<Vec3> places = MapSign::Buttons();
    PlanePlace::tellers(places);
    if (s_arrow)
        places.insert(places.end(), {s_arrow->Position(), s_arrow->Parent()->Position()});
    return places;
}

Vec3 PlanePlace::Near(ItemCreateFactory& board, Vec3 wanted, const FeiJiInfo& cargo) {
    constexpr float kWorth = 0.7f, kMergesWorth = 4, kSignsWorth = 12;  // how much further it flies to uncover one thing,
    constexpr float kArrowsWorth = 2;                                   // or so that its arrow covers no button
    constexpr float kOutOfSight = 1000;
    const Rect seen = MapLockItem::ClearOf(View::ShownNow());
    // Staying in view matters just when the wanted place is in view itself.
    const bool isWatched = seen.Holds(wanted.XY());
    std::vector<Vec3> planes;
    // The cargo's own entry is left out, or its present place would count as taken by another
    // plane.
    for (const auto& info : board.Parcels()->List())
        if (info.get() != &cargo && !info->pos.empty())
            planes.push_back(Grid::Read(info->pos));
    std::vector<std::pair<Vec3, float>> things;
    std::vector<std::pair<float, Vec3>> places;
    for (const auto& [cell, tile] : board.Map().m_openDic) {
        const Vec3 place = Grid::Centre(Cell::Of(cell));
        // The 1000 is a price and not a ban: a cell out of sight can still win when those in view
        // are ruled out.
        places.emplace_back((place - wanted).Length() + (isWatched && !seen.Holds(place.XY()) ? kOutOfSight : 0), place);
        if (!tile->Empty())
            things.emplace_back(place, Merges(*tile) ? kMergesWorth : kWorth);
    }
    for (const MapClock* clock : Scene::FindAll<MapClock>())  // a finger would hit it in place of the plane
        things.emplace_back(clock->Owner().Position(), kMergesWorth);
    const std::vector<Vec3> signs = Signs();
    for (Vec3 sign : signs)
        things.emplace_back(sign, kSignsWorth);
    // Two different orders are needed: things by x, for the binary search below, and places by
    // starting cost, for the early break.
    auto across = [](const auto& thing) { return thing.first.x; };
    std::ranges::sort(things, {}, across);
    std::ranges::sort(places, {}, &std::pair<float, Vec3>::first);
    // This stays the answer when no open cell qualifies.
    Vec3 best = wanted;
    float least = 1e9f;
    for (auto [cost, place] : places) {
        // Cover can only add to a cost, so once a starting cost reaches the best total, no later
        // place can beat it. A cell 2 away that hides one mergeable thing costs 6; a clear one at
        // 5 replaces it, and the search ends at the first cell that starts at 5 or more.
        if (cost >= least)
            break;
        if (std::ranges::any_of(planes, [place = place](Vec3 plane) { return AreClose(place, plane); }))
            continue;
        if (ArrowCoversAny(signs, place))
            cost += kArrowsWorth;
        // Only things within 1.3 to either side can be hidden, so the scan starts there, and it
        // stops once this place has lost.
        auto thing = std::ranges::lower_bound(things, place.x - kAside, {}, across);
        for (; thing != things.end() && across(*thing) < place.x + kAside && cost < least; ++thing)
            if (IsBefore(place, thing->first))
                cost += thing->second;
        if (cost < least) {
            least = cost;
            best = place;
        }
    }
    return best;
}

// Tests the 7 by 7 cells around the one below the plane instead of the whole map. Cells without a
// tile are skipped, and so is what does not merge.
int PlanePlace::HidesThings(ItemCreateFactory& board, Vec3 plane) {
    constexpr int kReach = 3;  // cells
    const Cell below = Grid::At(plane);
    int hidden = 0;
    for (int x = below.x - kReach; x <= below.x + kReach; ++x)
        for (int y = below.y - kReach; y <= below.y + kReach; ++y)
            if (Cell cell{x, y}; IsBefore(plane, Grid::Centre(cell)))
                if (auto tile = board.Map().GetMapTileInfoByLocal(cell.Key()); tile && Merges(*tile))
                    ++hidden;
    return hidden;
}

// Counts signs and things alike as one, without the weights that Near gives them. The arrow's own
// cover is left out.
int PlanePlace::Hides(ItemCreateFactory& board, Vec3 plane) {
    return HidesThings(board, plane) + int(std::ranges::count_if(Signs(), [=](Vec3 sign) { return IsBefore(plane, sign); }));
}
