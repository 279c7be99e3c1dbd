#pragma once

#include "engine/core/Component.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"

// How a board item looks and what a tap on it does. Every kind of item on every board builds on it.
class BaseItem : public Component {
public:
    virtual void updateItemSprite(const Rec<MapTileInfo>& tileInfo);
    // 200 lifts it above all others; 0 puts it back among them.
    virtual void UpdateSortOrder(int index);
    virtual void updateCompose();
    virtual void ClickPrefaItem() {}
    // The little pop of something that has just come into being.
    void PlayComoseEffect();

    const Rec<ItemInfo>& Info() const { return m_itemInfo; }

protected:
    Rec<MapTileInfo> m_tileInfo;
    Rec<ItemInfo> m_itemInfo;
};
