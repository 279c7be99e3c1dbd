#pragma once

#include "game/board/ItemClasses.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemTaps.h"

// The items of an island. Work costs the island's own stamina, nobody has to be sent for it, and what is made earns stars
// for the island's track.
class IsolaItemCreateCtl : public ItemCreateFactory {
public:
    static inline ItemClasses items;
    static inline ItemTaps taps;
    // Stars fly to the widget with this tag.
    static constexpr const char* star = "landstar";

    MapKind Kind() const override { return MapKind::Island; }
    GameMapInfoManager& Map() const override;
    BuildSites& Sites() const override;
    OpenChests& Chests() const override;
    const ItemClasses& Classes() const override { return items; }
    const ItemTaps& Taps() const override { return taps; }
    bool HasStamina(int amount) override;
    void SpendStamina(int amount, Vec3 from) override;
    VideoPause& Videos() override;
    Deliveries* Parcels() const override;
    ItemFamily FamilyOf(const std::string& itemId) const override;
    bool HasMet(const std::string& itemId) const override;
    void Pay(const ItemInfo& info, Vec3 from) override;
    std::pair<std::string, int> Earned(const ItemInfo& info) const override;
    bool ShowWay(const BaseItem& locked) override;
    // Something fine was made: one more like it may drift by, for gems. What took time to build has to be lucky.
    static void CreateBallnoon(const ItemInfo& info, Vec3 place, bool built);
    std::string DropsAs(const ItemInfo& info) const override;

protected:
    void AddOrdinary(Object& item) const override;
    BaseMoveCtl& AddMove(Object& item) const override;
    void Arrives(const ItemInfo& info, Object* item, Came way) override;
    void IsComplete() override;
};
