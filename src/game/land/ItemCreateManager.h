#pragma once

#include "game/board/ItemClasses.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemTaps.h"
#include "game/core/Hooks.h"

class BaseItem;
struct EventData;

// The main map's items: it pays merges into the player's profile, counts them for tasks, and changes what has lost its
// purpose.
class ItemCreateManager : public ItemCreateFactory {
public:
    // What later parts of the game tell about the main map's items: the classes that they bring and the taps that they answer.
    static inline ItemClasses items;
    static inline ItemTaps taps;

    void OnCreate() override;
    void OnShow() override;
    void OnFirstFrame() override;
    void OnHide() override;
    static ItemCreateManager* Instance() { return s_instance; }

    MapKind Kind() const override { return MapKind::Main; }
    GameMapInfoManager& Map() const override;
    BuildSites& Sites() const override;
    OpenChests& Chests() const override;
    const ItemClasses& Classes() const override { return items; }
    const ItemTaps& Taps() const override { return taps; }
    bool HasStamina(int amount) override;
    void SpendStamina(int amount, Vec3 from) override;
    Workers& Staff() override;
    VideoPause& Videos() override;
    Deliveries* Parcels() const override;
    void Pay(const ItemInfo& info, Vec3 from) override;
    int GetItemNumById(const std::string& id) const override;

    // Changing: what has lost its purpose turns into something else, on the board and when it is dropped.
    // The id that an item should have now.
    static std::string ChangeItemInfo(const ItemInfo& info);
    static bool IsEventFamily(const std::string& itemType);
    void ChangeItemByType(const std::string& itemType);
    void ChangeItemByKindType(int kindType);
    // As long as this holds, things of a family have their purpose: events tell of those that they also leave in chests.
    static inline std::map<std::string, std::function<bool()>> ofUse;

    // The item on a cell, or the big mine, whose work has a record, too, though it stands on none.
    Object* PlaceOfWork(const std::string& localPos) const;
    // Leads the player there.
    void ShowJianTou(const std::string& localPos);
    void ShowFriend();  // the one whose order is furthest on

    // Ways of seeing the whole map
    // A new coast is tried on, and seen from afar: the items become glass, the display goes, the land takes no taps.
    void SeaboardPreView(int datatype, int type);
    // The magnet is in hand: what it could bring together stands out.
    void UseMagnetEvent();
    void EndUseMagnetEvent();

    // The area that the player wants an item to land in, or 0.
    static inline Hook<int(const std::string& itemId)> preferredArea;
    // Something has come onto the map, in one of these ways. What is still locked comes when it is free.
    static inline HookOf<Came, void(const ItemInfo& info, Object* item)> arrived;
    // What drops is taken by somebody before it needs a cell, such as an event that counts it.
    static inline Hook<bool(const ItemInfo& info, Vec3 from)> taken;

protected:
    void AddOrdinary(Object& item) const override;
    BaseMoveCtl& AddMove(Object& item) const override;
    void Arrives(const ItemInfo& info, Object* item, Came way) override;
    void Found(const std::string& itemId) override;
    bool IsTaken(const ItemInfo& info, Vec3 from) override { return taken(info, from); }
    void IsComplete() override;
    Rec<MapTileInfo> DropTile(const std::string& itemId, Cell from) const override;
    std::string DropsAs(const ItemInfo& info) const override;

private:
    void Hear(bool on);
    void OnLevelUp(const EventData&);
    void OnFriendCame(const EventData&);
    void CountTasks(const ItemInfo& info, Came way);

    float prezise = 0;                   // of the camera, before a preview
    std::vector<Ref<BaseItem>> m_lifted;  // for the magnet
    std::vector<Ref<Object>> m_planes;   // hidden meanwhile

    static inline Ref<ItemCreateManager> s_instance;
};
