#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Hooks.h"

class BaseMoveCtl;
struct EventData;

// The main map's items: it makes them, finds them, and pays what a merge brings. It sits on the object "itemParent",
// under which they all stand.
class ItemCreateManager : public Component, public ItemCreateFactory {
public:
    void OnCreate() override;
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    static ItemCreateManager* Instance() { return s_instance; }

    // Making
    Object* CreateSceneItem(const Rec<ItemInfo>& info, const Rec<MapTileInfo>& tileInfo, Vec3 place);
    // Only what an item of a closed area looks like.
    static void ShowWaitingItem(const Rec<MapTileInfo>& tileInfo, Object* parent, Vec3 place);
    // Puts the saved board on the screen, a batch a frame; the bus tells when it is complete.
    void InitCreateItem() { Start(initItems()); }
    void CreateComposeEvent(const Rec<ItemInfo>& oldInfo, const Rec<ItemInfo>& newInfo, const std::vector<std::string>& positions,
                            int composeNum, int leftNum) override;
    void ShowFiveToTwo(Vec3 place) override;
    void Pay(const ItemInfo& info, Vec3 from) override;

    // Dropping: a new item flies from its source to the free cell that is nearest to one of its kind, or to the source
    // when there is none. None when the board is full.
    Object* CreateItemByItemId(const std::string& itemId, const std::string& localPost, Vec3 from, bool moveCamera = false);
    Object* CreateItemByPosition(const std::string& itemId, Vec3 from);
    Object* CreateItemByIdLocal(const std::string& itemId, const std::string& localPos) override;
    bool CreateItemByList(std::vector<std::string>& itemList, const std::string& localPos, Vec3 from) override;
    // Changing: what has lost its purpose turns into something else, on the board and when it is dropped.
    // The id that an item should have now.
    static std::string ChangeItemInfo(const ItemInfo& info);
    static bool IsEventFamily(const std::string& itemType);
    void ChangeItemByType(const std::string& itemType);
    void ChangeItemByKindType(int kindType);
    // What running events make of the families that are theirs, by family.
    static inline std::map<std::string, std::function<std::string(const ItemInfo&)>> changeRules;

    // Finding, in the order in which they were made
    using Items = std::vector<Object*>;
    void AddItemToItemList(Object* item);
    void RemoveInList(Object* item) override;
    Object* GetItemByLoacl(Cell local) override { return GetItemByLocal(local.Key()); }
    Object* GetItemByLocal(const std::string& localPos) const;
    Object* GetItemByItemId(const std::string& itemId) const;
    Object* GetItemByItemType(const std::string& itemType) const;
    Object* GetItemByKindType(int kindType) const;
    Object* GetItemByItemIdAndMapType(const std::string& itemId, int mapType) const;
    Object* GetItemByIdAndDistance(const std::string& itemId, const std::string& localPos) const;
    Object* GetBuildCompleteObj(const std::string& itemId) const;  // no longer a site
    Object* GetNoBuildItem() const;                                // still a site
    Object* GetCanComposeItem() const;
    Items GetMergeable() const;  // of which three would make something new
    Items GetItemListById(const std::string& itemId) const;
    Items GetItemListByItemId(const std::string& itemId) const;  // without sites
    Items GetItemListByItemType(const std::string& itemType) const;
    Items GetItemListByKindType(int kindType) const;
    Items GetObjsWithOutSelf(const std::string& itemId, Object* self) const;
    Items GetItemAroundItem(Cell local) override;
    int GetItemNumById(const std::string& id) const override;
    int Count() const { return int(listobj.size()); }

    // Removing, with what is kept for them
    void RemoveItemById(const std::string& itemId);
    void RemoveAllItemById(const std::string& itemId);
    void removeItemByType(const std::string& itemType);
    void RemoveItemByKindType(int kindType);

    // Leads the player to the item on a cell.
    void ShowJianTou(const std::string& localPos);
    // The same to something that brings energy: an orb or, without one, a friend.
    void ShowJIantou();

    // TEMPORARY
    static inline std::map<int, void (*)(Object&)> kinds;
    static inline std::map<std::string, void (*)(Object&)> ids;
    // The area that the player wants an item to land in, or 0.
    static inline Hook<int(const std::string& itemId)> preferredArea;
    // Something has come onto the board, or is shown again after a start.
    static inline Hook<void(const ItemInfo& info, Object* item)> appeared;
    // What later parts of the game do with a merge's result.
    static inline Hook<void(const Rec<ItemInfo>& info, Object* item)> composed;

private:
    void Hear(bool on);
    void OnLevelUp(const EventData&);
    void OnFriendCame(const EventData&);
    void UpdateOpenTile(const EventData& event);
    void Arrived(const MapTileInfo& tile, Vec3 place);
    Task initItems();
    Object* PutItem(const std::string& itemId, const Rec<MapTileInfo>& tile);
    Object* ChangeItem(Object* item, const std::string& newId);
    template <class Fits>
    Object* First(Fits fits) const;
    template <class Fits>
    Items All(Fits fits) const;
    Object* CreateItemFun(const Rec<ItemInfo>& info, const std::string& localPos, bool isResult);
    void CountTasks(const ItemInfo& info);

    std::vector<Ref<BaseMoveCtl>> listobj;
    static inline Ref<ItemCreateManager> s_instance;
};
