#pragma once

#include <map>

#include "engine/core/Component.h"
#include "game/land/MapLockItem.h"

struct EventData;

// The clouds over the closed areas of the main map: which of them the player may lift now, what the others still ask
// for, and what a tap on them answers.
class MapOpen : public Component {
public:
    using LevelState = MapLockItem::LevelState;

    void OnShow() override;
    void OnFirstFrame() override { ShowMarkers(); }
    void OnUpdate() override;
    void OnHide() override;

    static LevelState StateOf(const MapUnLockInfo& area);
    // Areas open in the order of their levels: the one that has to be opened before this one can be, or none.
    static Rec<MapUnLockInfo> ComesBefore(const MapUnLockInfo& area);
    // What the screen of a new level tells of: the land that it opens, or the one that has to be opened before it
    static Rec<MapUnLockInfo> PromisedBy(int level);
    // Whether the player may lift the clouds of some area now, and has the energy for it
    static bool AnyToClear();
    // Says who has to wake up first.
    static void AskForFriend(int role);
    // The open control of an area's marker was pressed.
    void ClickOpenEvent(const Rec<MapUnLockInfo>& area);
    void ClickCloudsOf(const Rec<MapUnLockInfo>& area) { ClickClouds(*area); }

private:
    void Hear(bool on);
    void UpdateLevelEvent(const EventData&) { ShowMarkers(); }
    void OnLevelUp(const EventData&);
    void ShowPromised();
    void OnFriendCame(const EventData&);
    Task GoOn();
    bool IsOutOfReach(const MapUnLockInfo& area) const;
    void ShowMarkers();
    void ShowMarker(const Rec<MapUnLockInfo>& area);
    void ClickClouds(const MapUnLockInfo& area);
    static void TeachOpening(int mapType);
    static void Report(int mapType);
    Task TellStory(Rec<MapUnLockInfo> area);

    std::map<int, Ref<Object>> m_markers;
    Rec<MapUnLockInfo> m_promised;  // by the new level, and not shown yet
    int m_busy = 0;  // areas and friends that the player is just getting to know
};
