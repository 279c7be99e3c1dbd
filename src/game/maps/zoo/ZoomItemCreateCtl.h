#pragma once

#include <string>
#include <utility>
#include <vector>

#include "game/board/ItemClasses.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemTaps.h"

// The zoo's board: animals, their houses, bushes, chests and decorations. Nothing costs stamina there, and nobody builds.
// What is made brings experience for the zoo's own level.
class ZoomItemCreateCtl : public ItemCreateFactory {
public:
    static inline ItemClasses items;
    static inline ItemTaps taps;
    // Something has come onto the board.
    static inline Hook<void(const ItemInfo& info, ZoomItemCreateCtl& board, Came way)> arrived;
    // Experience flies to the widget with this tag.
    static constexpr const char* claws = "zoo_claws_icon";

    GameMapInfoManager& Map() const override;
    OpenChests& Chests() const override;
    const ItemClasses& Classes() const override { return items; }
    const ItemTaps& Taps() const override { return taps; }
    bool HasStamina(int) override { return true; }
    void SpendStamina(int, Vec3) override {}
    Deliveries* Parcels() const override;
    void CountMerge() override;
    ItemFamily FamilyOf(const std::string& itemId) const override;
    bool HasMet(const std::string& itemId) const override;
    void Pay(const ItemInfo& info, Vec3 from) override;
    std::pair<std::string, int> Earned(const ItemInfo& info) const override;

    // It is the zoo's at once, and flies to the level.
    static void AddExperience(int count, Vec3 from);
    // All of a kind that stand where the player has got to
    static Items OnOpenLand(int itemId);
    // So many are on the board, or on their way there.
    static int InUse(int itemId);
    // A large thing stands on a square of four cells; the first carries it.
    bool HasRoomForLarge(Cell anchor) const;
    Object* CreateLarge(const std::string& itemId, Cell anchor);

protected:
    void AddOrdinary(Object& item) const override;
    BaseMoveCtl& AddMove(Object& item) const override;
    void Arrives(const ItemInfo& info, Object* item, Came way) override;
    void IsComplete() override;

private:
    void Meet(const ItemInfo& info, Object* item);
};
