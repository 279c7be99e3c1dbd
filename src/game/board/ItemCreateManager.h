#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Hooks.h"

// The main map's items: it makes them, finds them, and pays what a merge brings. It sits on the object "itemParent",
// under which they all stand.
class ItemCreateManager : public Component, public ItemCreateFactory {
public:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    static ItemCreateManager* Instance() { return s_instance; }

    // Making
    Object* CreateSceneItem(const Rec<ItemInfo>& info, const Rec<MapTileInfo>& tileInfo, Vec3 place);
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
    // Finding, in the order in which they were made
    void AddItemToItemList(Object* item);
    void RemoveInList(Object* item) override;
    Object* GetItemByLoacl(Cell local) override { return GetItemByLocal(local.Key()); }
    Object* GetItemByLocal(const std::string& localPos);
    Object* GetItemByItemId(const std::string& itemId);
    // Leads the player to the item on a cell.
    void ShowJianTou(const std::string& localPos);
    std::vector<Object*> GetItemAroundItem(Cell local) override;
    Object* GetItemByKindType(int kindType);
    Object* GetCanComposeItem();
    int GetItemNumById(const std::string& id) const override;
    int Count() const { return int(listobj.size()); }

    // Something has come onto the board, or is shown again after a start.
    static inline Hook<void(const ItemInfo& info, Object* item)> appeared;
    // What later parts of the game do with a merge's result.
    static inline Hook<void(const Rec<ItemInfo>& info, Object* item)> composed;

private:
    void OnLevelUp(const struct EventData&);
    Task initItems();
    void CreateItemFun(const Rec<ItemInfo>& info, const std::string& localPos, bool isResult);

    std::vector<Ref<Object>> listobj;
    static inline Ref<ItemCreateManager> s_instance;
};
