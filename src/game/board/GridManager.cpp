/*
 * Brings the main map to the screen, either by opening its first area or by rebuilding what a
 * saved board needs. OpenMapByType copies an area's rows into the board, and ShowLand then draws
 * the ground and the fog from the rows and the board together. It therefore runs last in
 * OnFirstFrame.
 */
#include "game/board/GridManager.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemCreateManager.h"
#include "game/core/BuildModel.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

COMPONENT(GridManager, Component);

void GridManager::OnFirstFrame() {
    auto& player = GameData::Instance().playInfo;
    if (player->workers.empty()) {
        player->initWorker();
        player.Save();
    }
    GameMapInfoManager& map = GlobalManager::mainMapCtl();
    if (map.m_openDic.Empty()) {
        OpenMapByType(1);
    } else {
        map.initIdleLise();
        ItemCreateManager::Instance()->InitCreateItem();
    }
    ShowLand();
}

// The camera goes as far as the land does.
void GridManager::ShowLand() {
    // The limits start the wrong way round, so that the first cell sets both. Without cells high
    // stays below low, and the camera keeps its own bounds.
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    for (const auto& [type, tiles] : GameModelManager::Instance().MainMapTypeTileDic())
        for (const auto& tile : tiles) {
            Cell cell = Cell::Of(tile->localPos);
            m_ground->Set(cell, tile->openIcon);
            if (!GlobalManager::mainMapCtl().m_openDic.Has(tile->localPos))
                m_fog->Set(cell, "fog");
            Vec3 centre = Grid::Centre(cell);
            low = {std::min(low.x, centre.x), std::min(low.y, centre.y)};
            high = {std::max(high.x, centre.x), std::max(high.y, centre.y)};
        }
    if (auto* camera = PartOf<GameCameraCtl>(Scene::Find("MainCamera")); camera && high.x > low.x)
        camera->bounds = {low.x, low.y, high.x - low.x, high.y - low.y};
}

void GridManager::OpenMapByType(int type) {
    GameMapInfoManager& map = GlobalManager::mainMapCtl();
    const auto& areas = GameModelManager::Instance().MainMapTypeTileDic();
    auto area = areas.find(type);
    if (area == areas.end())
        return;
    for (const auto& row : area->second) {
        // A cell that is open already keeps what the player has on it.
        if (map.m_openDic.Has(row->localPos))
            continue;
        // A copy, since the row belongs to the table and the board's record will change.
        Rec<MapTileInfo> tile = row->Clone();
        Cell cell = Cell::Of(tile->localPos);
        tile->wordpPos = Grid::Write(Grid::ToWorld(cell));
        // Set before UpdateMapInfo, which decides by it whether the cell is free.
        tile->limit = tile->isMove == 1;
        tile->openType = 0;
        map.UpdateMapInfo(tile);
        m_fog->Clear(cell);
        Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(tile->itemId);
        if (info && info->needTime > 0)
            BuildModel::Instance().CreateBuildInfo(*info, tile->localPos);
        if (info)
            ItemCreateManager::Instance()->CreateSceneItem(info, tile, Grid::ToWorld(cell) + Vec3(0, 0.53f));
    }
    GameData::Instance().AddMapOpenType(type);
    // Saved once for the whole area, which is why the loop uses UpdateMapInfo and not
    // UpdateOpenMapDic.
    map.SaveOpenMapDic();
}
