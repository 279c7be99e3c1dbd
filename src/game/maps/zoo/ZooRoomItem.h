#pragma once

#include "game/maps/zoo/RoleData.h"
#include "game/maps/zoo/ZooPrefabItem.h"

// The house of a family. It has a present for the player, then rests for most of a day; the better it is, the sooner it has the
// next one.
class ZooRoomItem : public ZooPrefabItem {
public:
    void OnShow() override;
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    const Rec<ZooRoomInfo>& Room() const { return m_room; }

    // What its next present is worth
    int Gold() const;
    // False while it rests.
    bool Collect();
    // Its rest has ended, by itself or because somebody has paid for it.
    void EndRest();

private:
    void ShowState();
    Task WaitForPresent();

    Rec<ZooRoomInfo> m_room;
};
