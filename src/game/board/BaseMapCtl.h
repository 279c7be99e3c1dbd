#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/BuildModel.h"

class TileMap;

// A land that needs no other model than itself: it opens its areas, knows its cells and saves them under its own name. Unlike
// on the other boards a locked cell counts as free as long as it is empty, and nobody is told of changes.
class BaseMapCtl : public Component {
public:
    using Tile = Rec<MapTileInfo>;

    void OnCreate() override;
    // Brings the rows of all areas.
    virtual void initData() {}

    void OpenMapByType(int type);
    bool IsOpen(int type) const;
    void UpdateOpenMapDic(const Tile& info);
    int IsEmptyTile(const MapTileInfo& info) const { return Cells().IsInIdleList(info.localPos); }
    bool hasIdleTile() const { return Cells().hasIdleTile(); }
    // Unlocks what lies beside a cleared cell. Only what has to be felled stops it.
    void OpenNearTile(const std::string& localStr, std::vector<std::string>& checkList);
    // What is saved, and the searches for a free cell
    const GameMapInfoManager& Cells() const { return *m_cells; }

    std::string mapName;  // never empty: that is the player's land

protected:
    std::vector<Tile> mapTileList;

private:
    // Its building sites are no matter of the player's workers.
    class Sites : public BuildSites {
    public:
        std::vector<Rec<BuildInfo>>& List() override { return m_list; }
        void Save() override {}

    private:
        std::vector<Rec<BuildInfo>> m_list;
    };

    std::unique_ptr<GameMapInfoManager> m_cells;
    Sites m_sites;
};
