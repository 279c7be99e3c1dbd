#pragma once

#include "game/board/LandAreas.h"

// The main map's land, with its seasons and with what opens cell by cell.
class GridManager : public LandAreas {
public:
    // Areas that open cell by cell, for season points and for gems, and the paid one in whose bay the latter lie.
    static constexpr int seasonPlots = 100, gemPlots = 101, pirateBay = 25;

    static bool IsOpen(int mapType);
    static Vec3 MiddleOf(int type);

    void OnShow() override;
    void OnFirstFrame() override;
    void OnHide() override;

    // The ground of land that opens cell by cell, whether it has opened or not. The season's looks like the season.
    void ShowPlots(int type);
    // The island that gems open, with a cloud over each cell still closed.
    void OpenHaidaoDikuai();

protected:
    const Areas& Land() const override;
    bool HasOpened(int type) const override { return IsOpen(type); }
    void Remember(int type) override;
    int OpenState() const override { return 0; }
    int WaitingState() const override { return 2; }
    bool IsShown(int type) const override { return type != gemPlots && type != seasonPlots; }
    // Plots open one by one.
    int StateOf(const MapTileInfo& row) const override { return IsShown(row.tileType) ? LandAreas::StateOf(row) : hidden; }
    std::string ItemOn(const MapTileInfo& row) const override;
    void Entered(const MapTileInfo& tile) override;
    void Opened(int type) override;

private:
    void Hear(bool on);
    void GiveUpCells();
    void BringBuildings(const EventData&);
    bool Clear(const Cells& square);
    void CoverFirstLand();
    void BoundCamera();
    void LoadMainBg();
    void OpenPlot(int type, const std::string& cell);
    void OpenMap(const EventData& event);
    void OnOpenZsDikuaiTile(const EventData& event);
    void OnOpenSeasonTile(const EventData& event);
};
