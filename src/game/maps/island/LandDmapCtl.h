#pragma once

#include <map>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/world/Grid.h"

class BaseItem;

// The way out of a thicket on a wide island: steps from what is locked there to the nearest tree, rock or person behind
// which new land opens, and an arrow over that. The steps go with the next tap. Arrows run the other way, to what the player has just been sent to.
class LandDmapCtl : public Component {
public:
    void OnUpdate() override;
    // False when there is no way, or the island isn't wide.
    bool LandFindPaths(const BaseItem& locked);
    void RemovePathPoint();
    bool DrawArrowPaths(const BaseItem& locked);

private:
    std::vector<Cell> PathFrom(const BaseItem& locked) const;
    bool NearIsAllOpen(Cell cell) const;
    Task DrawPath(std::vector<Cell> path, Ref<Object> obstacle);
    Task WalkArrows(std::vector<Cell> path, Ref<Object> goal);

    Ref<Object> m_steps, m_arrows;
    double m_begun = 0;
    TaskRef m_walk, m_run;
};
