/*
 * Searches a way between something locked on a wide island and what has to be cleared, and draws
 * it step by step. PathFrom does the search for both directions: LandFindPaths lays steps from the
 * locked thing outwards, DrawArrowPaths turns the path round. Each drawing has its own task and
 * its own parent object, and the task has to be stopped before its parent is destroyed, since it
 * goes on adding marks there. Steps stay until a tap, arrows clear themselves away.
 */
#include "game/maps/island/LandDmapCtl.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/draw/Image.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/PathFinder.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"

COMPONENT(LandDmapCtl, Component);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
static Rec<MapTileInfo> TileAt(Cell cell) { return GlobalManager::isolaMapCtl().GetMapTileInfoByLocal(cell.Key()); }

// Only direct neighbours count, not the diagonal ones.
static constexpr Cell kSides[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}};

// By cell: whether somebody may play there one day
static bool IsLand(Cell cell) {
    // Kept for one island at a time and rebuilt when activityId changes, as NearIsAllOpen asks
    // this for many cells. Cells of part 0 or below are known but count as no land, like cells
    // that aren't listed.
    static std::pair<int, std::map<Cell, bool>> land;
    int island = Data().Island()->activityId;
    if (land.first != island) {
        land = {island, {}};
        for (const auto& [part, cells] : IsolaMapData::Of(island))
            for (const auto& row : cells)
                land.second[Cell::Of(row->localPos)] = part > 0;
    }
    auto known = land.second.find(cell);
    return known != land.second.end() && known->second;
}

// Land that is still locked, or lies under clouds, begins beside it.
bool LandDmapCtl::NearIsAllOpen(Cell cell) const {
    // True as soon as one side is still closed: a tile with a limit, or land that has no tile yet.
    // A side that is neither, such as open water, doesn't count.
    return std::ranges::any_of(kSides, [=](Cell side) {
        auto tile = TileAt(cell + side);
        return tile ? tile->limit : IsLand(cell + side);
    });
}

// Clouds and sights hold up nobody, boulders do.
static PathFinder Ways() {
    PathFinder ways;
    for (const auto& [part, cells] : IsolaMapData::Of(Data().Island()->activityId))
        for (const auto& row : cells) {
            Cell cell = Cell::Of(row->localPos);
            auto tile = TileAt(cell);
            auto item = tile ? ItemRows::GetItemInfoById(tile->itemId) : nullptr;
            // Cells without a tile or a known item stay passable, and so do locked ones; only
            // cliffs are closed.
            ways.Set(cell, !item || item->itemType != FamilyIds::cliffs);
        }
    return ways;
}

// What blocks a broken thing counts also when no other land lies behind it.
std::vector<Cell> LandDmapCtl::PathFrom(const BaseItem& locked) const {
    auto island = Data().Island();
    if (!island || island->typindex != LandActivityInfo::Wide)
        return {};
    // Goals have to be unlocked themselves. An obstacle counts if land opens beside it or if it
    // blocks the locked thing, a person only if land opens beside them.
    auto blocks = IslandCells::BlocksOf(*locked.Tile());
    std::vector<Cell> goals;
    for (Object* item : locked.Board().Where([&](const MapTileInfo& tile, const ItemInfo& info) {
             bool opens = NearIsAllOpen(Cell::Of(tile.localPos));
             return !tile.limit && (info.IsObstacle() ? opens || Holds(blocks, tile.localPos)
                                                         : info.itemType == FamilyIds::islanders && opens);
         }))
        goals.push_back(Cell::Of(item->Get<BaseItem>()->Tile()->localPos));
    return Ways().FindAny(Cell::Of(locked.Tile()->localPos), [&](Cell cell) { return Holds(goals, cell); }).cells;
}

bool LandDmapCtl::LandFindPaths(const BaseItem& locked) {
    // Searched before the old steps are removed, so a failed search leaves them standing.
    auto path = PathFrom(locked);
    if (path.empty())
        return false;
    RemovePathPoint();
    m_steps = Object::Create("paths", &Owner());
    // OnUpdate compares with this, so that the tap that asked for the steps doesn't wipe them at
    // the same moment.
    m_begun = Clock::Time();
    // The path ends on the goal's cell. It has to be read here, before the path is moved into the
    // task.
    Object* obstacle = locked.Board().GetItemByLoacl(path.back());
    m_walk = Start(DrawPath(std::move(path), obstacle));
    return true;
}

static Object* AddMark(Cell cell, const char* look, float height, Object* parent) {
    Object* mark = Object::Create("step", parent);
    mark->SetPosition(Grid::Stand(cell));
    auto& picture = mark->Add<Sprite>();
    picture.SetPicture(look);
    picture.SetHeight(height);
    picture.SetLayer(Layer::feiji);
    ScaleTo(mark, 0, 0.2f).From().SetEase(Ease::OutBack);
    return mark;
}

// Path and obstacle are taken by value because the task outlives the call that started it.
Task LandDmapCtl::DrawPath(std::vector<Cell> path, Ref<Object> obstacle) {
    constexpr float kBetween = 0.3f, kLook = 3;
    // The arrow lasts until the steps have arrived, and a look longer: 6 cells give 0.3 * 6 + 3 =
    // 4.8 s.
    obstacle->Send("ShowJianTou", kBetween * float(path.size()) + kLook);
    for (Cell cell : path) {
        AddMark(cell, "isle/steps", 22, m_steps);
        co_await Seconds(kBetween);
    }
}

bool LandDmapCtl::DrawArrowPaths(const BaseItem& locked) {
    auto path = PathFrom(locked);
    if (path.empty())
        return false;
    // Now it runs from the obstacle to the locked thing, the way the player is to look.
    std::ranges::reverse(path);
    m_run.Stop();
    if (m_arrows)
        m_arrows->Destroy();
    m_arrows = Object::Create("arrows", &Owner());
    m_run = Start(WalkArrows(std::move(path), &locked.Owner()));
    return true;
}

Task LandDmapCtl::WalkArrows(std::vector<Cell> path, Ref<Object> goal) {
    constexpr float kBetween = 0.2f, kLook = 2, kPointsDown = 90;
    // Each arrow needs a next cell to point to, so the last cell gets none; the goal there shows
    // its own arrow instead.
    for (size_t i = 0; i + 1 < path.size(); ++i) {
        Vec3 way = Grid::ToWorld(path[i + 1]) - Grid::ToWorld(path[i]);
        // Radians to degrees, plus 90 because the picture points down: a way straight down is -90
        // + 90 = 0 and leaves it unturned, a way to the right turns it by 90.
        AddMark(path[i], "skin/arrow", 40, m_arrows)->SetLocalRotation(std::atan2(way.y, way.x) * 57.2958f + kPointsDown);
        co_await Seconds(kBetween);
    }
    // The goal may have gone while the arrows were being laid.
    if (goal)
        goal->Send("ShowJianTou", 5.f);
    co_await Seconds(kLook);
    m_arrows->Destroy();
}

void LandDmapCtl::RemovePathPoint() {
    m_walk.Stop();
    if (m_steps)
        m_steps->Destroy();
}

void LandDmapCtl::OnUpdate() {
    for (int i = 0; m_steps && i < Touches::Count(); ++i)
        if (const Touch& touch = Touches::At(i); IsTap(touch) && Clock::Time() > m_begun)
            RemovePathPoint();
}
