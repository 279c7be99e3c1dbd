#pragma once

#include "engine/data/Record.h"

// A frame around the avatar.
struct HeadKuangInfo {
    int id = 0;
    std::string pic;
    int name = 0;
    int desc = 0;

    RECORD(HeadKuangInfo, id, pic, name, desc);
};
