#pragma once

#include <map>

#include "engine/core/Component.h"
#include "game/core/EventManager.h"
#include "game/core/rows/MapUnLockInfo.h"

// The fog over the closed areas of the main map: which of them the player may open now, what the others still ask for,
// and the clouds that drift apart when one opens.
class MapOpen : public Component {
public:
    enum LevelState { OPEN, CLOSE, LOCKE, LOCKOPEN };

    void OnShow() override;
    void OnFirstFrame() override { ShowMarkers(); }
    void OnHide() override;

    static LevelState StateOf(const MapUnLockInfo& area);
    // The open control of an area's marker was pressed.
    void ClickOpenEvent(int mapType);

private:
    void UpdateLevelEvent(const EventData&) { ShowMarkers(); }
    void ShowMarkers();
    void ShowMarker(const MapUnLockInfo& area, LevelState state);

    std::map<int, Ref<Object>> m_markers;
};
