#pragma once

#include "game/board/LandAreas.h"
#include "game/core/EventManager.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IsolaExcelData.h"

// An island's land. What lies under its clouds is asked for by an item: as soon as one stands on the island, and the part
// before it is open, the clouds can be cleared for nothing.
class IsolaMapCreateCtl : public LandAreas {
public:
    static constexpr int firstArea = 1;

    void OnShow() override;
    void OnFirstFrame() override;
    void OnHide() override;
    // Something was cleared there, or somebody has gone. On a wide island the clouds beside it part, unless they still wait for
    // an item.
    void OpenBeside(Cell cleared);
    // Its clouds part, and nothing covers it before it has been seen.
    void Reveal(int part);
    // Of a part of the island
    static Vec3 MiddleOf(int part);
    // The button over clouds that can be cleared.
    void ClickClearFogEvent(int type);

protected:
    const Areas& Land() const override;
    bool HasOpened(int type) const override;
    void Remember(int type) override;
    bool IsLocked(const MapTileInfo& row) const override { return LandAreas::IsLocked(row) || !IslandCells::BlocksOf(row).empty(); }
    void Opened(int type) override;

private:
    void Hear(bool on);
    void ShowLook();
    void ShowSea();
    void ShowSights();
    void SortSights();
    static Vec3 EdgeOf(const Cells& clouds, Vec3 from);
    void ShowMarkers();
    void ShowMarker(const IsolaMapUnLockInfo& area);
    void OnNewItem(const EventData& event);

    Ref<TileMap> m_sea = Child("sea");
    std::map<int, Ref<Object>> m_markers;
    std::map<std::string, Ref<Object>> m_sights;  // by cell, those on land,
    std::map<std::string, Ref<Object>> m_veils;   // and the clouds over what waits
};
