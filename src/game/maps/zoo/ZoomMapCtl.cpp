#include "game/maps/zoo/ZoomMapCtl.h"

#include <algorithm>
#include <array>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooZooInfo.h"
#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooMagicItem.h"
#include "game/maps/zoo/ZooPlace.h"

COMPONENT(ZoomMapCtl, LandAreas);

constexpr Cell kFirstRabbits{-3, -3};

static RoleData& Zoo() { return RoleData::Instance(); }
static const auto& Unlocks() { return GameModelManager::Instance().GetZooMapUnLockList(); }

const LandAreas::Areas& ZoomMapCtl::Land() const {
    static Areas land;
    static const void* from = nullptr;  // tests replace the tables
    const auto& rows = GameModelManager::Instance().GetZoomMapTileList();
    if (std::exchange(from, rows.empty() ? nullptr : rows.front().get()) != (rows.empty() ? nullptr : rows.front().get())) {
        land.clear();
        for (const auto& row : rows)
            land[row->tileType].push_back(row);
    }
    return land;
}

Vec3 ZoomMapCtl::MiddleOf(int type) {
    auto* land = Scene::Find<ZoomMapCtl>();
    return land ? Middle(land->CellsOf(type)) : Vec3();
}

bool ZoomMapCtl::HasOpened(int type) const { return Zoo().MapTypeIsOpen(type); }
void ZoomMapCtl::Remember(int type) { Zoo().AddUnlockType(type); }

// Where no family lives everything opens at once.
static bool HasMetFamily(const ZooMapUnLockInfo& area) {
    return area.unLocalAnimal == 0 || Zoo().GetHandbookInfo(ToText(area.unLocalAnimal)) > 0;
}

int ZoomMapCtl::StateOf(const MapTileInfo& row) const {
    constexpr int kWithItsLevel = 1, kMagic = 3;
    auto area = GameModelManager::Instance().GetZooMapUnLockInfo(row.tileType);
    if (!HasOpened(row.tileType))
        return ForLevel;
    return !area || row.tileSubType == kWithItsLevel || HasMetFamily(*area) ? OpenState() : row.tileSubType == kMagic ? ForMagic : ForAnimal;
}

Rec<ZooMapUnLockInfo> ZoomMapCtl::WaitingAt(Cell cell) {
    auto* land = Scene::Find<ZoomMapCtl>();
    if (!land || GlobalManager::zoomMapCtl().m_openDic.Has(cell.Key()))
        return nullptr;
    for (const auto& area : Unlocks())
        if (First(land->CellsOf(area->maptype), [&](const auto& row) { return row->localPos == cell.Key(); }))
            return area;
    return nullptr;
}

void ZoomMapCtl::OnFirstFrame() {
    OpenWhatIsDue();
    Begin(firstArea);
    ShowLand();
    ShowForest();
    for (const auto& [type, cells] : Land())
        if (HasOpened(type))
            ZooPlaces::Show(type, Land(), Owner());
    if (auto* camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera"))) {
        camera->bounds = m_ground->Bounds();
        if (Zoo().zooUnlockTypeList.size() < 2)
            camera->ShowPlace(Grid::Centre(kFirstRabbits));
    }
}

// What had no time to open, or to come, before the game was closed
void ZoomMapCtl::OpenWhatIsDue() {
    for (const auto& area : Unlocks()) {
        auto animal = GameModelManager::Instance().ZooZooInfo().Get(area->unLocalAnimal);
        if (!animal || area->zooLevel > Zoo().ShownLevel() || !Holds(Zoo().activeAnimalList, animal->type))
            continue;
        if (!HasOpened(area->maptype))
            Remember(area->maptype);
        if (!HasMetFamily(*area))
            ZooMagicItem::Grant(area->zooLevel);
    }
}

void ZoomMapCtl::OpenMapByUnLockInfo(const ZooMapUnLockInfo& area) {
    Remember(area.maptype);
    Refresh(area.maptype);
    ZooPlaces::Show(area.maptype, Land(), Owner());
}

void ZoomMapCtl::OpenMapByOpenList(const std::vector<std::string>& openList) {
    Cells cells;
    for (const std::string& key : openList)
        for (const auto& [type, rows] : Land())
            if (auto row = First(rows, [&](const auto& one) { return one->localPos == key; }))
                cells.push_back(row);
    OpenCells(cells);
}

// Round about, as far as one can look. Trees before the land would hide it.
void ZoomMapCtl::ShowForest() {
    constexpr int kFar = 9;
    auto* forest = Owner().Find("forest")->Get<TileMap>();
    std::set<Cell> ground, near;
    for (const auto& [type, cells] : Land())
        for (const auto& row : cells)
            ground.insert(Cell::Of(row->localPos));
    for (Cell cell : ground)
        for (int x = -kFar; x <= kFar; ++x)
            for (int y = -kFar; y <= kFar; ++y)
                near.insert(cell + Cell{x, y});
    for (Cell cell : near)
        if (std::ranges::none_of(std::array{Cell{0, 0}, Cell{1, 0}, Cell{0, 1}, Cell{1, 1}}, [&](Cell way) { return ground.contains(cell + way); }))
            forest->Set(cell, "wood");
}
