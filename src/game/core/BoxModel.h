#pragma once

#include <string>
#include <vector>

#include "game/core/SaveSlot.h"

// An opened chest that still holds items, because the board had no room for them.
struct BoxStateInfo {
    std::string localPos;
    std::string itemId;
    std::vector<std::string> dropList;  // in the order in which they come out
    RECORD(BoxStateInfo, localPos, itemId, dropList);
};

// The main map's opened chests.
class BoxModel {
public:
    static BoxModel& Instance();

    Saved<std::vector<Rec<BoxStateInfo>>> m_boxList{
        "BoxList", WhenMissing::CreateEmpty, {1, "boxStateList", "", WhenAbsent::Clear}};

    Rec<BoxStateInfo> GetBoxStateInfo(const std::string& localPos) const;
    // Once, however often it is asked for.
    void AddToBoxList(const Rec<BoxStateInfo>& info);
    void RemoveFromList(const Rec<BoxStateInfo>& info);
};
