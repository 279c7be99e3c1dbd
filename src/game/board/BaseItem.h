#pragma once

#include <utility>
#include <vector>

#include "engine/core/Component.h"
#include "engine/draw/Visual.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"

class BaseMoveCtl;

// How a board item looks, what it shows over itself, and what a tap on it does. Every kind of item on every board builds
// on it.
class BaseItem : public Component {
public:
    virtual void updateItemSprite(const Rec<MapTileInfo>& tileInfo);
    virtual bool CanMerge() const;
    virtual bool HasWorker() const { return false; }    // somebody is busy with it
    virtual bool LacksWorker() const { return false; }  // somebody would have to come, and all are busy elsewhere
    virtual bool NeedsRoom() const { return false; }    // a tap puts things onto the map
    bool LacksRoom() const;                             // and there is none for them
    // Tells it to what carries the item.
    void updateCompose();
    virtual void ClickPrefaItem() { ClickAni(); }

    // 0 is its place among the others; more lifts it over them.
    virtual void UpdateSortOrder(int index);
    // Where it belongs when it stands still. More than 0 while a veil lies over the others.
    int orderAtRest = 0;

    // What a tap does now, as a language text; 0 when there is nothing to tell.
    virtual int TapHint() const;
    bool AwaitsTap() const;  // to give something, to begin, or to tell what it wants

    // Something may be dropped on it that it takes in, as a statue takes its food. Then the thing is its own: it flies in
    // and ends, or is sent home.
    virtual bool TakesIn(const BaseMoveCtl&) const { return false; }
    virtual void TakeIn(BaseMoveCtl&) {}

    // Small pictures at its side, by which events tell that they want it or give stars for it. They are asked again when
    // the board hears RECYCLETASKFRESH or SHOWSTARTEVENT.
    static inline HookOf<MapKind, void(const BaseItem& item, std::vector<std::string>& pictures)> marks;
    void ShowMarks();
    // Somebody waits for it as it is, and a merge would take it away.
    bool IsWanted() const;
    bool IsToSpare() const;  // a tap spends nothing that somebody waits for, or there is another one for them

    // Looks so until it is marked as normal again.
    virtual void Mark(Look look);

    // What the player is about with all items of the board
    virtual void RemoveItemEvent(int held);                  // 1 while the remove tool is in hand
    void ShowSeaboardPreviewEvent(int shown);                // 1 while a new coast is tried on below them
    virtual void SelectRedWorkEvent(bool) {}                 // a red worker is in hand
    void OnClickLongItem(std::pair<std::string, int> rest);  // a finger rests (1) on an item, or has left it (2)

    // Motion
    virtual void ClickAni();
    // The little pop of something that has just come into being.
    void PlayComoseEffect();
    // From where it stands to its cell, in a bow, with sparks behind it.
    void FlyToEndPos(Vec3 endPos);
    // An effect where it stands, which outlives it.
    void PlayEffect(const char* layout) const;

    // What it gives, as numbers that rise over it one after another. They only show: whoever calls has paid already.
    void ShowAddItem(const std::string& itemId, int num);
    void PlayAddItem();
    void ShowAddNum(const std::string& itemId, int num) const { ShowNumber(Owner(), itemId, num); }
    static void ShowNumber(const Object& over, const std::string& itemId, int num);
    // The experience that making an item brings.
    static int ExpOf(const ItemInfo& info);

    // Stamina was spent on it, which running events count.
    void UserTiLiScore(int tili);
    static inline HookOf<MapKind, void(BaseItem& item, int tili)> tiLiUsed;
    // Pets may find some of it again, or coins.
    void PetBuffBackMainTili(int tili);
    void PetBuffBackCoin(int tili);

    // Points at it for a while.
    void ShowJianTou(float seconds = 3);
    // It stands on a locked cell: shows what to clear first.
    void ShowLimitOpenTips();

    // The bubble over it, with an item's picture or any other.
    void ShowItemTips(const std::string& itemId);
    void ShowSuccessor(const std::string& itemId);  // a tap puts it in this one's place
    void ShowBubble(const std::string& picture);
    void HideItemTips();
    bool HasItemTips() const { return bool(m_itemTips); }

    // A finger gets it: nothing stands, hangs or floats before it. That takes long to find out.
    bool IsWithinReach() const;

    const Rec<ItemInfo>& Info() const { return m_itemInfo; }
    const Rec<MapTileInfo>& Tile() const { return m_tileInfo; }
    ItemCreateFactory& Board() const { return *Owner().GetUp<ItemCreateFactory>(); }

protected:
    // Grey and still, because it can't be used yet.
    virtual bool Rests() const { return m_tileInfo->limit; }
    virtual void ShowLook();

    Rec<MapTileInfo> m_tileInfo;
    Rec<ItemInfo> m_itemInfo;

private:
    void ShowPanels(bool shown) const;
    Task LeaveSparks();

    std::vector<Ref<Object>> addItemList;
    std::vector<Ref<Object>> m_marks;
    Ref<Object> m_itemTips;
};
