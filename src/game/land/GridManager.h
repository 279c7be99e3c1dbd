#pragma once

#include <set>

#include "engine/core/Component.h"
#include "engine/world/TileMap.h"
#include "game/board/GameMapInfoManager.h"

struct EventData;

// The main map's land: it opens areas, shows the ground of all of them, and covers with clouds what is still closed.
class GridManager : public Component {
public:
    // Areas that open cell by cell, for season points and for gems, and the paid one in whose bay the latter lie.
    static constexpr int seasonPlots = 100, gemPlots = 101, pirateBay = 25;
    // Whatever rises out of the clouds adds this to its order.
    static constexpr int aboveClouds = 500;

    static bool IsOpen(int mapType);
    static Vec3 MiddleOf(int type);

    void OnShow() override { Hear(true); }
    void OnFirstFrame() override;
    void OnHide() override { Hear(false); }

    // Turns an area's cells into cells of the board, with what stands on them.
    void OpenMapByType(int type);
    // The clouds over an area that may be opened grow thin: one sees what waits there.
    void ShowWaitOpenMap(int type);
    // The island that gems open, with a cloud over each cell still closed.
    void OpenHaidaoDikuai();

private:
    void Hear(bool on);
    static const std::vector<Rec<MapTileInfo>>& CellsOf(int type);
    void InitGridManager();
    void ShowLand();
    void BoundCamera();
    void LoadMainBg();
    void CatchUp();
    // A row of the land becomes a cell of the board; the second shows what stands on it too.
    static Rec<MapTileInfo> AddCell(const Rec<MapTileInfo>& row);
    static Object* Open(const Rec<MapTileInfo>& row);
    void OpenPlot(int type, const std::string& cell);
    bool PartClouds(int type, Vec3 middle);
    void OpenMap(const EventData& event);
    void OnWaitOpen(const EventData& event);
    void OnUnlocked(const EventData& event);
    void OnOpenZsDikuaiTile(const EventData& event);
    void OnOpenSeasonTile(const EventData& event);

    std::set<int> waitOpenMapTypes;
    Ref<TileMap> m_ground = Child("ground");
    Ref<TileMap> m_fog = Child("fog");
};
