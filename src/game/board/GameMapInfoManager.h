#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/MapTileInfo.h"

// The cells of one board: every opened cell with what stands on it, and which of them are free. All changes of a cell go
// through here, so the free cells stay right, the screen hears of them, and the board is saved. It knows no scene.
class GameMapInfoManager {
public:
    using Tile = Rec<MapTileInfo>;

    // The name under which the board is saved, and its members in the cloud document.
    GameMapInfoManager(std::string mapName, DocumentMember::Place place);

    Saved<Dict<std::string, Tile>> m_openDic;
    std::vector<Tile> idleList;  // free cells; the very records of m_openDic

    // Cells
    Tile GetMapTileInfoByLocal(const std::string& key) const { return m_openDic.Get(key); }
    bool IsOpenByPost(const std::string& key) const;
    // Stores a cell and keeps the free ones right. The second tells the bus and saves as well.
    void UpdateMapInfo(const Tile& info);
    void UpdateOpenMapDic(const Tile& info);
    void SaveOpenMapDic() { m_openDic.SaveSoon(); }
    void ResetItemToEmpty();

    // Free cells
    void initIdleLise();
    void ClearIdleList() { idleList.clear(); }
    void AddToIdleList(const Tile& info);
    int IsInIdleList(const std::string& localPos) const;
    bool hasIdleTile() const { return !idleList.empty(); }
    int ManyCellsLeft() const { return int(idleList.size()); }

    // Which free cells to fill: by chance, or the nearest to a place. A cell that is about to be left may be counted in.
    std::vector<Tile> ChooseTiles(int numRequire) const;
    std::vector<Tile> GetNearTile(Cell local, int num, const std::string& parentLocal = "") const;
    Tile GetDropTitle(Cell local, int mapType = 0) const;
    // For one that a large item pushes aside, which leaves the cells of `leaving` and must not go to those of `taken`;
    // (0, 0, 0) when there is no other.
    Cell GetNearTileInfo(Cell local, const std::vector<Cell>& leaving, const std::vector<std::string>& taken) const;
    // The nearest empty cell that can be reached over open ones, or (0, 0, 0).
    Cell GetNearTile(Cell local, const std::vector<Cell>& leaving, const std::vector<std::string>& excluded) const;
    // Copies of the cells around a place, ring by ring, onto which a magnet gathers items.
    std::vector<Tile> GetRoundsItems(Cell start, int count) const;

    // Locks
    // The obstacle to clear on one ring around a locked cell, or none.
    Tile GetNeedOpenTile(Cell local, int ring) const;
    // Opens the locked neighbours of a cleared cell; those that hold no obstacle are added for the caller to go on with.
    void OpenNearTile(const std::string& localStr, std::vector<std::string>& checkList);
    // The same with everything that follows from it.
    void OpenAllNear(const std::string& localStr);
    bool CheckAroundIsOpen(const std::string& localPos) const;

private:
    void MendCells();
    std::vector<Tile> SortedByDistance(std::vector<Tile> tiles, Cell from) const;
};

// The cells of every board, each made when it is first needed.
class GlobalManager {
public:
    static GameMapInfoManager& mainMapCtl();
    static GameMapInfoManager& zoomMapCtl();
    static GameMapInfoManager& isolaMapCtl();
    static GameMapInfoManager& explormapctl();
};
