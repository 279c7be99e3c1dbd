/*
 * Decides which of the zoo's land is open, how the rest is veiled, and what grows round about it.
 * Land groups the table of tiles by area, RoleData knows which areas are open, and StateOf joins
 * both with the unlock table to tell how a cell waits. On the first frame whatever is due is
 * opened in RoleData, and then clouds, land, forest, lakes and places are shown from that. Later
 * on, whole areas open through OpenMapByUnLockInfo and single cells through OpenMapByOpenList.
 */
#include "game/maps/zoo/ZoomMapCtl.h"

#include <algorithm>
#include <unordered_set>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooLevelInfo.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPlace.h"

COMPONENT(ZoomMapCtl, LandAreas);

constexpr Cell kFirstRabbits{-3, -3};

static RoleData& Zoo() { return RoleData::Instance(); }
static const auto& Unlocks() { return GameModelManager::Instance().GetZooMapUnLockList(); }

const LandAreas::Areas& ZoomMapCtl::Land() const {
    static Areas land;
    static const void* from = nullptr;  // tests replace the tables
    const auto& rows = GameModelManager::Instance().GetZoomMapTileList();
    // The address of the first row tells one table from another. The exchange stores the new
    // address and gives back the old one, so the groups are built on the first call and again only
    // after the rows were replaced. An empty table counts as a null address.
    if (std::exchange(from, rows.empty() ? nullptr : rows.front().get()) != (rows.empty() ? nullptr : rows.front().get())) {
        land.clear();
        for (const auto& row : rows)
            land[row->tileType].push_back(row);
    }
    return land;
}

Vec3 ZoomMapCtl::MiddleOf(int type) {
    auto land = Scene::Find<ZoomMapCtl>();
    return land ? Middle(land->CellsOf(type)) : Vec3();
}

bool ZoomMapCtl::HasOpened(int type) const { return Zoo().MapTypeIsOpen(type); }
void ZoomMapCtl::Remember(int type) { Zoo().AddUnlockType(type); }

// Where no family lives everything opens at once.
static bool HasMetFamily(const ZooMapUnLockInfo& area) {
    return area.unLocalAnimal == 0 || Zoo().GetHandbookInfo(ToText(area.unLocalAnimal)) > 0;
}

// In an open area whose family hasn't been met, cells of subtype 1 are open, those of subtype 3
// wait for the firefly and the others for the animal. With the family met, or no unlock row, all
// of them are open. A closed area waits for its level, except an island from type 100 on whose
// level is reached: that one waits for a buyer.
int ZoomMapCtl::StateOf(const MapTileInfo& row) const {
    constexpr int kWithItsLevel = 1, kMagic = 3;
    auto area = GameModelManager::Instance().GetZooMapUnLockInfo(row.tileType);
    if (!HasOpened(row.tileType))
        return row.tileType >= firstIsland && area && area->zooLevel <= Zoo().ShownLevel() ? ForBuyer : ForLevel;
    return !area || row.tileSubType == kWithItsLevel || HasMetFamily(*area) ? OpenState() : row.tileSubType == kMagic ? ForMagic : ForAnimal;
}

Rec<ZooMapUnLockInfo> ZoomMapCtl::WaitingAt(Cell cell) {
    auto land = Scene::Find<ZoomMapCtl>();
    // The cell is asked about, not its area: in an area that is open, cells may still wait for the
    // animal or the firefly, and for those the area is found as well.
    if (!land || GlobalManager::zoomMapCtl().m_openDic.Has(cell.Key()))
        return nullptr;
    for (const auto& area : Unlocks())
        if (First(land->CellsOf(area->maptype), [&](const auto& row) { return row->localPos == cell.Key(); }))
            return area;
    return nullptr;
}

bool ZoomMapCtl::IsUnderSpell(Cell cell) {
    auto land = Scene::Find<ZoomMapCtl>();
    // This goes by the cloud that is drawn over the cell, so a cell without a cloud, or a scene
    // without this map, is under no spell.
    const std::string* cloud = land ? land->m_fog->Tile(cell) : nullptr;
    return cloud && *cloud == land->CloudOf(ForMagic);
}

void ZoomMapCtl::OnFirstFrame() {
    // This has to come first, because StateOf and the list of open places below read what it
    // writes to RoleData.
    OpenWhatIsDue();
    Begin(firstArea);
    m_fog->GiveWayTo(*m_ground);
    ShowLand();
    ShowForest();
    std::vector<int> open;
    for (const auto& [type, cells] : Land())
        if (HasOpened(type))
            open.push_back(type);
    ZooPlaces::Show(open, Land(), Owner());
    if (auto camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera"))) {
        camera->bounds = m_ground->Bounds();
        // With fewer than two areas unlocked, the camera starts at the first rabbits.
        if (Zoo().zooUnlockTypeList.size() < 2)
            camera->ShowPlace(Grid::Centre(kFirstRabbits));
    }
}

// The animal must have a row in the table, the level must be reached and the animal's type must be
// active. An area whose animal has no row is not due at any level, which leaves it to be opened in
// another way.
bool ZoomMapCtl::IsDue(const ZooMapUnLockInfo& area) {
    auto animal = GameModelManager::Instance().ZooZooInfo().Get(area.unLocalAnimal);
    return animal && area.zooLevel <= Zoo().ShownLevel() && Holds(Zoo().activeAnimalList, animal->type);
}

// What had no time to open, or to come, before the game was closed
void ZoomMapCtl::OpenWhatIsDue() {
    const auto& levels = GameModelManager::Instance().ZooLevelInfo();
    // Level n has passed rows 0 to n - 1, so at level 3 the first three are looked through. This
    // loop goes before the areas, since IsDue asks for the animal types it adds. An unlock of 0
    // brings no animal.
    for (int level = 0; level < Zoo()._level; ++level)
        if (int type = levels[size_t(level)]->unlock; type > 0 && !Holds(Zoo().activeAnimalList, type))
            Zoo().AddActiveAnimalType(type);
    for (const auto& area : Unlocks()) {
        if (!IsDue(*area))
            continue;
        if (!HasOpened(area->maptype))
            Remember(area->maptype);
        // This stands outside the check for opening, so an area opened on an earlier day is asked
        // about again on each start until its family has been met.
        if (!HasMetFamily(*area))
            Zoo().GrantMagic(area->zooLevel);
    }
}

void ZoomMapCtl::OpenMapByUnLockInfo(const ZooMapUnLockInfo& area) {
    // Remember goes first: until then StateOf takes the whole area for closed, and a refresh would
    // find nothing to open.
    Remember(area.maptype);
    Refresh(area.maptype);
    ZooPlaces::Show({area.maptype}, Land(), Owner());
}

void ZoomMapCtl::OpenMapByOpenList(const std::vector<std::string>& openList) {
    Cells cells;
    // A key that is on no area's list of cells is passed over.
    for (const std::string& key : openList)
        for (const auto& [type, rows] : Land())
            if (auto row = First(rows, [&](const auto& one) { return one->localPos == key; }))
                cells.push_back(row);
    OpenCells(cells);
}

static bool IsAtTheEdge(Cell cell, const std::unordered_set<Cell>& cells) {
    // All eight neighbours count, so a cell that lacks only a diagonal one is still at the edge.
    for (int x = -1; x <= 1; ++x)
        for (int y = -1; y <= 1; ++y)
            if (!cells.contains(cell + Cell{x, y}))
                return true;
    return false;
}

// First to both sides, then up and down. What lies deep inside is left out.
static std::unordered_set<Cell> Around(const std::unordered_set<Cell>& cells, int far) {
    // The two sweeps together give a square round each edge cell: with far = 3 that is 7 by 7
    // cells. Gathering the rows in a set first spares the second sweep the cells that overlap. The
    // edge cells themselves are in the result, so callers have to leave out the land on their own.
    std::unordered_set<Cell> row, around;
    for (Cell cell : cells)
        if (IsAtTheEdge(cell, cells))
            for (int x = -far; x <= far; ++x)
                row.insert(cell + Cell{x, 0});
    for (Cell cell : row)
        for (int y = -far; y <= far; ++y)
            around.insert(cell + Cell{0, y});
    return around;
}

// Round about, as far as one can look. Trees before the land would hide it: there is moss, and islands lie in lakes.
void ZoomMapCtl::ShowForest() {
    constexpr int kFar = 9, kShore = 3, kClearing = 2;
    auto forest = Owner().Find("forest")->Get<TileMap>(), clearing = Owner().Find("clearing")->Get<TileMap>();
    std::unordered_set<Cell> ground, isles;
    for (const auto& [type, cells] : Land()) {
        for (const auto& row : cells)
            (type < firstIsland ? ground : isles).insert(Cell::Of(row->localPos));
        if (type >= firstIsland)
            ShowLake(cells);
    }
    std::unordered_set<Cell> water = Around(isles, kShore);
    // The cells just before the mainland are taken back from the water, even where an island's
    // shore reaches them. No tree fits there, with ground next to it, but moss can cover them.
    for (Cell cell : ground)
        for (Cell before : {cell + Cell{-1, 0}, cell + Cell{0, -1}})
            water.erase(before);
    // From here on ground holds the islands too. Merging any earlier would empty isles before the
    // water was measured, and would take the islands' own shores out of the water.
    ground.merge(isles);
    const Cell ways[]{{0, 0}, {1, 0}, {0, 1}, {1, 1}};
    auto isFree = [&](Cell cell) {
        // A tree stands on its cell and on the next ones along x, y and both, so none of the four
        // may be ground. Water is asked about for the first cell alone.
        return !water.contains(cell) && std::ranges::none_of(ways, [&](Cell way) { return ground.contains(cell + way); });
    };
    // Even coordinates keep the trees from sharing cells: one at 4 covers 4 and 5, the next one at
    // 6 covers 6 and 7.
    for (Cell cell : Around(ground, kFar))
        if (cell.x % 2 == 0 && cell.y % 2 == 0 && isFree(cell))  // a tree for four cells
            forest->Set(cell, "wood");
    // Moss comes after the trees because it only fills what they have left free.
    for (Cell cell : Around(ground, kClearing))
        if (!forest->Has(cell) && !water.contains(cell) && !ground.contains(cell))
            clearing->Set(cell, "moss");
}

void ZoomMapCtl::ShowLake(const Cells& isle) {
    constexpr float kWater = 4;  // cells of it above and below
    // Both start far outside the land, so the first cell replaces them. Land makes an area only
    // together with its first row, so no isle comes here empty.
    float low = 1e9f, high = -1e9f;
    for (const auto& row : isle) {
        float y = Grid::Centre(Cell::Of(row->localPos)).y;
        low = std::min(low, y);
        high = std::max(high, y);
    }
    Object* lake = Object::Create("lake", &Owner());
    lake->SetPosition({Middle(isle).x, (low + high) / 2 - 0.3f});  // its earth hangs down
    auto& picture = lake->Add<Sprite>();
    picture.SetPicture("zoo/lake");
    // The height runs from the lowest to the highest centre, with four cells of water added at
    // each end: a span of 10 cell heights gives a lake of 18.
    picture.SetHeight((high - low + 2 * kWater * Grid::height) / View::unit);
    picture.SetLayer(Layer::zuidiceng);
    picture.SetOrder(-10);
}
