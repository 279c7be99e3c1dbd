/*
 * Opens a land area by area and keeps the record of its cells in step. OnCreate loads the saved
 * cells, lists the empty ones as idle and lets initData bring the rows of all areas; OpenMapByType
 * then takes over the rows of one area, marks it open in the store and saves. Later changes to a
 * cell go through UpdateOpenMapDic, which corrects the idle list along with the saved cells.
 * TrialLand builds on this with a land without items that is repainted after each opening.
 */
#include "game/board/BaseMapCtl.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/world/TileMap.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"

namespace {
// The areas of the main map, without its items: a tap on the button opens the next one.
class TrialLand : public BaseMapCtl {
public:
    void initData() override;
    void OnFirstFrame() override;
    void ClickNext();

private:
    void Paint();
};
}
COMPONENT(BaseMapCtl, Component);
SETTINGS(BaseMapCtl, mapName);
COMPONENT(TrialLand, BaseMapCtl, ClickNext);

void BaseMapCtl::OnCreate() {
    // Must come before the cells are loaded, since they are made with this name and the flag of
    // each area is stored under it.
    if (mapName.empty())
        mapName = "trialLand";
    m_cells = std::make_unique<GameMapInfoManager>(mapName, DocumentMember::Place{});
    for (const auto& [key, tile] : m_cells->m_openDic)
        if (tile->Empty())
            m_cells->idleList.push_back(tile);
    initData();
}

void BaseMapCtl::OpenMapByType(int type) {
    constexpr const char* kFirstSite = "-2,6,0";
    auto ground = Owner().GetDown<TileMap>();
    for (const Tile& row : mapTileList) {
        Cell cell = row->GetLocalVector3Int();
        row->wordpPos = Grid::Write(Grid::ToWorld(cell));
        // Rows already among the opened cells are passed over, so their saved state is not
        // replaced and they don't enter the idle list twice.
        if (row->tileType != type || m_cells->GetMapTileInfoByLocal(row->localPos))
            continue;
        m_cells->m_openDic[row->localPos] = row;
        row->limit |= row->isMove == 1;
        if (row->limit && ground)
            ground->Set(cell, row->limitIcon);
        if (auto item = ItemRows::GetItemInfoById(row->itemId); item && row->localPos == kFirstSite && item->needTime > 0)
            m_sites.CreateBuildInfo(*item, row->localPos);
        if (row->Empty())
            m_cells->idleList.push_back(row);
    }
    // For "trialLand" and area 3 the key is "trialLand3", the same that IsOpen reads.
    Store::SetInt(mapName + ToText(type), 1);
    m_cells->SaveOpenMapDic();
}

bool BaseMapCtl::IsOpen(int type) const { return Store::Int(mapName + ToText(type)) == 1; }

void BaseMapCtl::UpdateOpenMapDic(const Tile& info) {
    m_cells->m_openDic[info->localPos] = info;
    // An index into the idle list and not a yes or no: 0 is a hit, a negative number means absent.
    // A cell already listed is thus not added again.
    int listed = IsEmptyTile(*info);
    if (!info->Empty() && listed >= 0)
        m_cells->idleList.erase(m_cells->idleList.begin() + listed);
    else if (info->Empty() && listed < 0)
        m_cells->idleList.push_back(info);
    m_cells->SaveOpenMapDic();
}

void BaseMapCtl::OpenNearTile(const std::string& localStr, std::vector<std::string>& checkList) {
    for (Cell edge : {Cell{0, 1}, Cell{0, -1}, Cell{-1, 0}, Cell{1, 0}}) {
        Tile tile = m_cells->GetMapTileInfoByLocal((Cell::Of(localStr) + edge).Key());
        if (!tile || !tile->limit)
            continue;
        auto item = ItemRows::GetItemInfoById(tile->itemId);
        // A cell with something to fell is unlocked as well but not listed, so the caller gets no
        // cell to go on from there.
        if (!item || item->kindType != ItemInfo::Felling)
            checkList.push_back(tile->localPos);
        tile->limit = false;
        UpdateOpenMapDic(tile);
        EventManager::dispatchEvent(EventType::OPENLOCKTILE, tile);
    }
    std::erase(checkList, localStr);
}

void TrialLand::initData() {
    for (const auto& [type, tiles] : LandRows::MainMapTypeTileDic())
        for (const Tile& tile : tiles) {
            if (type < 1)
                continue;  // plots that are sold
            // Cloned because the lines below and OpenMapByType write to the rows, which must not
            // change the table.
            mapTileList.push_back(tile->Clone());
            mapTileList.back()->itemId.clear();
            mapTileList.back()->flagItemId.clear();
        }
}

void TrialLand::OnFirstFrame() {
    if (!IsOpen(1))
        OpenMapByType(1);
    // Needed on later starts too, when the cells come from the save and no area is opened here.
    Paint();
}

void TrialLand::Paint() {
    auto ground = Owner().GetDown<TileMap>();
    for (const auto& [key, tile] : Cells().m_openDic)
        ground->Set(Cell::Of(key), tile->limit ? tile->limitIcon : tile->openIcon);
    Scene::Find<GameCameraCtl>()->bounds = ground->Bounds();
}

void TrialLand::ClickNext() {
    auto next = std::ranges::find_if(mapTileList, [this](const Tile& tile) { return !IsOpen(tile->tileType); });
    if (next == mapTileList.end())
        return;
    const Vec3 place = Grid::Centre((*next)->GetLocalVector3Int());
    OpenMapByType((*next)->tileType);
    Paint();
    // Sent after Paint, which has already set the camera's bounds to include the new area.
    EventManager::dispatchEvent(EventType::MOVECAMERA, place);
}
