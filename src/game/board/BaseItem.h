#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"

// How a board item looks, what it shows over itself, and what a tap on it does. Every kind of item on every board builds
// on it.
class BaseItem : public Component {
public:
    virtual void updateItemSprite(const Rec<MapTileInfo>& tileInfo);
    // 200 lifts it above all others; 0 puts it back among them.
    virtual void UpdateSortOrder(int index);
    virtual void updateCompose();
    virtual void ClickPrefaItem() { ClickAni(); }

    // Motion
    virtual void ClickAni();
    // The little pop of something that has just come into being.
    void PlayComoseEffect();
    // From where it stands to its cell, in a bow.
    void FlyToEndPos(Vec3 endPos);

    // What it gives, as numbers that rise over it one after another. They only show: whoever calls has paid already.
    void ShowAddItem(const std::string& itemId, int num);
    void PlayAddItem();
    void ShowAddNum(const std::string& itemId, int num) const;

    // Points at it for a while.
    void ShowJianTou(float seconds = 3);
    // It stands on a locked cell: shows what to clear first.
    void ShowLimitOpenTips();

    // The bubble over it, with an item's picture or any other.
    void ShowItemTips(const std::string& itemId);
    void ShowBubble(const std::string& picture);
    void HideItemTips();

    const Rec<ItemInfo>& Info() const { return m_itemInfo; }

protected:
    ItemCreateFactory& Board() const { return *Owner().GetUp<ItemCreateFactory>(); }

    Rec<MapTileInfo> m_tileInfo;
    Rec<ItemInfo> m_itemInfo;

private:
    std::vector<Ref<Object>> addItemList;
    Ref<Object> m_itemTips;
};
