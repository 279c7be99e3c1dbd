#pragma once

#include <string>

#include "engine/core/Component.h"

// Puts one more item into the middle of the simplest board, whatever lies there. Testers type its number.
class PrefabGrid : public Component {
public:
    void Put(const std::string& id);

    std::string itemId;
    int gridIndex = 0;
    bool enable = true;
    std::string itemprefab = "prefabItem";
};
