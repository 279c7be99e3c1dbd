#pragma once

#include "game/core/Saved.h"
#include "game/maps/zoo/RoleData.h"

// Keeps the zoo's record, and answers what the rest of the game asks about the zoo.
class ZooData {
public:
    static ZooData& Instance();
    ZooData();

    Saved<Rec<RoleData>> roleData{"roleData", WhenMissing::CreateEmpty, {32, "roleData"}};

private:
    void FetchFromBag();
};
