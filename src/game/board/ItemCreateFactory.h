#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/board/ItemClasses.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"

class BaseItem;
class BaseMoveCtl;
class BuildSites;
class Deliveries;
class GameMapInfoManager;
class ItemTaps;
class OpenChests;
class VideoPause;
class Workers;
struct EventData;
struct ItemFamily;

// How something comes onto a board
enum class Came {
    Back,     // it was there before the game's start, or a journey; unfinished, also as something else
    Opened,   // with its land
    Freed,    // what locked its cell is gone
    Dropped,  // out of something, or by plane
    Put,      // in the place of something else
    Made,     // by a merge
    Begun,    // by a merge too, but it takes time to build
    Built,    // that time is over
    Left,     // by a merge that had no use for it
};
// It is complete, and the player's from now on.
inline constexpr Some<Came> kNew{Came::Opened, Came::Freed, Came::Dropped, Came::Put, Came::Made, Came::Built};
inline constexpr Some<Came> kAnyWay{Came::Back, Came::Opened, Came::Freed, Came::Dropped, Came::Put,
                                    Came::Made, Came::Begun,  Came::Built, Came::Left};

// The items of one map: it makes them, finds them, drops them and takes them away. It sits on the object "itemParent",
// under which they all stand. Each map has a class of its own that tells what belongs to its board and what is different
// there; whatever is drawn, carried, tapped or built on a board asks here for it.
class ItemCreateFactory : public Component {
public:
    using Items = std::vector<Object*>;

    void OnShow() override;
    void OnHide() override;

    // That of the map on the screen; none when it has no board.
    static Sought<ItemCreateFactory> Shown();

    // What belongs to the board
    virtual MapKind Kind() const { return MapKind::Other; }
    virtual GameMapInfoManager& Map() const = 0;
    // A board without sites or chests that stay open has nothing to tell: on it everything is built at once.
    virtual BuildSites& Sites() const;
    virtual OpenChests& Chests() const;
    virtual const ItemClasses& Classes() const = 0;
    virtual const ItemTaps& Taps() const = 0;
    // Pays what making an item brings, when it stands.
    virtual void Pay(const ItemInfo& info, Vec3 from) = 0;
    // What it brings besides coins, for the number that rises over it.
    virtual std::pair<std::string, int> Earned(const ItemInfo& info) const;
    // What work costs there: stamina, of which the player is offered more when it is short, and somebody's time.
    virtual bool HasStamina(int amount) = 0;
    virtual void SpendStamina(int amount, Vec3 from) = 0;
    virtual Workers& Staff();
    // Tasks that ask for merges on this map alone: for the zoo, the day's 17 and the week's 10.
    virtual void CountMerge() {}
    virtual VideoPause& Videos();
    // What planes bring; none where they don't land.
    virtual Deliveries* Parcels() const { return nullptr; }
    // An item's family as this map's picture book has it, and whether the player has met one of them.
    virtual ItemFamily FamilyOf(const std::string& itemId) const;
    virtual bool HasMet(const std::string& itemId) const;
    // Whether what stands on a cell answers a finger. Where the land isn't open yet it is a picture only, unless the board
    // has an answer for it.
    virtual bool TakesTouch(const MapTileInfo& tile) const { return tile.IsOpen(); }

    // Shows from something locked how to free it; false when the nearest obstacle will do.
    virtual bool ShowWay(const BaseItem&) { return false; }

    // Making
    Object* CreateSceneItem(const Rec<ItemInfo>& info, const Rec<MapTileInfo>& tileInfo, Vec3 place, Came way);
    // What has been made pays, and everybody is told how it came.
    void HasCome(Object* item, Came way);
    // Puts the saved board on the screen, a batch a frame; the bus tells when it is complete.
    void InitCreateItem() { Start(initItems()); }
    // The outcome of a merge: `composeNum` of the new kind on the first cells, then `leftNum` of the old one.
    void CreateComposeEvent(const Rec<ItemInfo>& oldInfo, const Rec<ItemInfo>& newInfo, const std::vector<std::string>& positions,
                            int composeNum, int leftNum);
    void ShowFiveToTwo(Vec3 place);
    // Puts an item on a cell that is free, at once.
    Object* CreateItemByIdLocal(const std::string& itemId, const std::string& localPos);
    // Something else takes an item's place.
    Object* ChangeItem(Object* item, const std::string& newId);

    // Dropping: a new item flies from its source to the free cell that is nearest to one of its kind, or to the source
    // when there is none. None when the board is full.
    Object* CreateItemByItemId(const std::string& itemId, const std::string& localPost, Vec3 from, bool moveCamera = false);
    Object* CreateItemByPosition(const std::string& itemId, Vec3 from);
    // Drops items from the front of a list as long as there is room. With none at all it tells the player and answers false.
    bool CreateItemByList(std::vector<std::string>& itemList, const std::string& localPos, Vec3 from,
                          const std::function<void(Object* item)>& placed = {});

    // Finding, in the order in which they were made. What stands on land that isn't open yet isn't found.
    Object* GetItemByLoacl(Cell local) const { return GetItemByLocal(local.Key()); }  // locked ones and sites, too
    Object* GetItemByLocal(const std::string& localPos) const;                        // locked ones and sites, too
    Object* GetItemByItemId(const std::string& itemId) const;                         // locked ones and sites, too
    Object* GetItemByItemType(const std::string& itemType) const;                     // locked ones and sites, too
    Object* GetItemByKindType(int kindType) const;                                    // locked ones and sites, too
    Object* GetItemByIdAndDistance(const std::string& itemId, const std::string& localPos) const;  // of those to give, the nearest
    Object* GetBuildCompleteObj(const std::string& itemId) const;  // locked ones, too, but no sites
    Object* GetNoBuildItem() const;                                // a site, also one that is locked
    Items GetMergeable() const;                                    // three of them would make something new; no sites, nothing locked
    Items GetItemListById(const std::string& itemId) const;        // locked ones and sites, too
    Items GetItemListByItemId(const std::string& itemId) const;    // locked ones, too, but no sites
    Items GetItemListByItemType(const std::string& itemType) const;           // locked ones and sites, too
    Items GetItemListByKindType(int kindType) const;                          // locked ones and sites, too
    Items GetObjsWithOutSelf(const std::string& itemId, Object* self) const;  // sites, too, but nothing locked
    Items GetItemAroundItem(Cell local) const;                                // locked ones and sites, too
    // All that fit, locked ones and sites, too
    Items Where(const std::function<bool(const MapTileInfo& tile, const ItemInfo& info)>& fits) const;
    // What somebody can give away: no sites, nothing locked. Whoever takes things for something counts these, and takes from them.
    Items GetItemsToGive(const std::string& itemId) const;
    // How many there are to look at: sites, too, but nothing locked. What grows in its place counts from when it is met.
    virtual int GetItemNumById(const std::string& id) const;
    int Count() const { return int(listobj.size()); }

    // What events or people want has changed: all items are asked for their marks anew, a few a frame.
    void UpdateMarks();

    // Removing, with what is kept for them
    void RemoveItemById(const std::string& itemId);
    void RemoveAllItemById(const std::string& itemId);
    // What somebody has worked for there drops before it goes, and comes by plane where it finds no room.
    void removeItemByType(const std::string& itemType);
    void RemoveItemByKindType(int kindType);
    void RemoveInList(Object* item);  // it is about to go

    // Collecting: the one that was tapped and all others with it. Each leaves the board and is paid for at once, in one step;
    // then they fly off one after another.
    using Taken = std::function<void(const ItemInfo& info, Vec3 from)>;
    void CollectAll(Object* tapped, const Items& others, const Taken& pay, const Taken& fly);

    // Land that isn't open yet: what waits there is seen, and goes when its cell opens.
    void RemoveWaiting(const std::string& localPos);

protected:
    // What most items of this board are, and what carries them
    virtual void AddOrdinary(Object& item) const = 0;
    virtual BaseMoveCtl& AddMove(Object& item) const = 0;
    // An item has come, and pays already what it does.
    virtual void Arrives(const ItemInfo&, Object*, Came) {}
    // It comes out of something that the player has opened or felled.
    virtual void Found(const std::string&) {}
    // What drops needs no cell: somebody who is there already has taken it.
    virtual bool IsTaken(const ItemInfo&, Vec3 /*from*/) { return false; }
    // All that was saved stands.
    virtual void IsComplete() {}
    // The free cell for something that drops from a place
    virtual Rec<MapTileInfo> DropTile(const std::string& itemId, Cell from) const;
    // Where another one lies, or else that place. Among those that are still locked it would be gone.
    Cell BesideTwin(const std::string& itemId, Cell from, const std::function<bool(const MapTileInfo&)>& counts = {}) const;
    // What drops in place of something that has lost its purpose
    virtual std::string DropsAs(const ItemInfo& info) const { return info.itemId; }

private:
    template <class Fits>
    Object* First(Fits fits) const;
    template <class Fits>
    Items All(Fits fits) const;
    Task initItems();
    void HearNews(bool on);
    void OnNews(const EventData&) { UpdateMarks(); }
    void UpdateOpenTile(const EventData& event);
    Task AskForMarks();
    Object* PutItem(const std::string& itemId, const Rec<MapTileInfo>& tile);
    Object* CreateItemFun(const Rec<ItemInfo>& info, const std::string& localPos, bool isResult);
    bool IsSite(const MapTileInfo& tile) const;

    std::vector<Ref<BaseMoveCtl>> listobj;
    bool m_marksAreOld = false;
    TaskRef m_asking;
    std::map<std::string, Ref<Object>> m_waitOpenDic;  // by cell
};
