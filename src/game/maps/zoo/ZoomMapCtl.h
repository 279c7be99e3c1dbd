#pragma once

#include "game/board/LandAreas.h"
#include "game/core/rows/ZooMapUnLockInfo.h"

// The zoo's land. An area belongs to a family of animals: when the zoo reaches its level, its middle opens; the rest waits, to be
// seen under a thin cloud, until the first of them has grown up. Some cells wait for a firefly. Islands are seen in the same way until somebody buys them.
class ZoomMapCtl : public LandAreas {
public:
    static constexpr int firstArea = 1, firstIsland = 100;
    // How a cell waits that isn't the player's yet
    enum Waiting { ForLevel = hidden, ForAnimal = 2, ForMagic = 3, ForBuyer = ForAnimal };

    void OnFirstFrame() override;

    // The zoo has reached its level, or somebody has paid for it.
    void OpenMapByUnLockInfo(const ZooMapUnLockInfo& area);
    // Single cells
    void OpenMapByOpenList(const std::vector<std::string>& openList);
    static Vec3 MiddleOf(int type);
    // The zoo has reached its level, and its family has been met.
    static bool IsDue(const ZooMapUnLockInfo& area);
    // The area of a cell that isn't open yet, or none
    static Rec<ZooMapUnLockInfo> WaitingAt(Cell cell);
    // It waits for a firefly.
    static bool IsUnderSpell(Cell cell);

protected:
    const Areas& Land() const override;
    bool HasOpened(int type) const override;
    void Remember(int type) override;
    int StateOf(const MapTileInfo& row) const override;
    Look WaitingLook() const override { return Look::Grey; }
    std::string CloudOf(int state) const override { return state == ForMagic ? "spell" : "mist"; }

private:
    void OpenWhatIsDue();
    void ShowForest();
    void ShowLake(const Cells& isle);
};
