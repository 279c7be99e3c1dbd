#pragma once

#include "engine/core/Strings.h"
#include "game/board/ItemClasses.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemTaps.h"

// The picnic blanket, on which finds are merged into what the next obstacle asks for. What finds no room waits in the basket
// beside it.
class ExplorItemCreate : public ItemCreateFactory {
public:
    static inline ItemClasses items;
    static inline ItemTaps taps;
    static constexpr int wide = 6, high = 5;
    static constexpr Cell corner{-5, -8};
    // The one of the map that is shown
    static ExplorItemCreate& Blanket() { return static_cast<ExplorItemCreate&>(*Shown()); }

    void OnCreate() override;

    GameMapInfoManager& Map() const override;
    const ItemClasses& Classes() const override { return items; }
    const ItemTaps& Taps() const override { return taps; }
    void Pay(const ItemInfo&, Vec3) override {}
    bool HasStamina(int) override { return true; }
    void SpendStamina(int, Vec3) override {}
    ItemFamily FamilyOf(const std::string& itemId) const override;
    bool HasMet(const std::string& itemId) const override;

    Items GetItemsById(int itemId) const { return GetItemsToGive(ToText(itemId)); }
    // What comes out of something flies onto free cells and into the basket.
    void Drop(std::vector<std::string> items, Vec3 from, const std::function<void(Object* item)>& placed = {});
    // What a thing of the valley gives is thrown out first, one after the other, and bounces.
    void Throw(const std::vector<std::string>& items, Vec3 from);
    // Three that a merge would bring nearer to an item hop, and are looked at. False when there are none.
    bool ShowWhatMakes(int itemId) const;
    // Out of the basket, as much as there is room for
    void Fetch(Vec3 from);

protected:
    void AddOrdinary(Object& item) const override;
    BaseMoveCtl& AddMove(Object& item) const override;
    void Arrives(const ItemInfo& info, Object* item, Came way) override;

private:
    void LayBlanket() const;
};
