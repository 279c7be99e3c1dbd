#pragma once

#include <string>

#include "engine/data/Record.h"

// What a storybook friend can wear.
struct DressListInfo {
    int dressId = 0;
    int roleId = 0;
    int dressname = 0;
    int type = 0;       // 0 the friend's own look
    int sortIndex = 0;  // in the wardrobe
    std::string headIcon;
    std::string spineurl;  // the figure that wears it; none for everyday clothes

    RECORD(DressListInfo, dressId, roleId, dressname, type, sortIndex, headIcon, spineurl);
};
