#pragma once

#include "engine/core/Component.h"
#include "engine/world/TileMap.h"
#include "game/board/GameMapInfoManager.h"

// The main map's land: it opens areas, shows the ground of all of them, and covers with fog what is still closed.
class GridManager : public Component {
public:
    void OnFirstFrame() override;
    // Turns an area's cells into cells of the board, with what stands on them.
    void OpenMapByType(int type);

private:
    void ShowLand();

    Ref<TileMap> m_ground = Child("ground");
    Ref<TileMap> m_fog = Child("fog");
};
