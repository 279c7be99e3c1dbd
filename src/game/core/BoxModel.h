#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"

// An opened chest that still holds items, because the board had no room for them.
struct BoxStateInfo {
    std::string localPos;
    std::string itemId;
    std::vector<std::string> dropList;  // in the order in which they come out
    RECORD(BoxStateInfo, localPos, itemId, dropList);
};

// The opened chests of a board, found by their cell. Each board keeps the list in a record of its own.
class OpenChests {
public:
    virtual ~OpenChests() = default;

    Rec<BoxStateInfo> GetBoxStateInfo(const std::string& localPos);
    // Once, however often it is asked for.
    void AddToBoxList(const Rec<BoxStateInfo>& info);
    void RemoveFromList(const Rec<BoxStateInfo>& info);

    virtual std::vector<Rec<BoxStateInfo>>& List() = 0;
    virtual void Save() = 0;
};

// Those of the main map.
class BoxModel : public OpenChests {
public:
    static BoxModel& Instance();

    Saved<std::vector<Rec<BoxStateInfo>>> m_boxList{
        "BoxList", WhenMissing::CreateEmpty, {1, "boxStateList", "", WhenAbsent::Clear}};

    std::vector<Rec<BoxStateInfo>>& List() override { return m_boxList; }
    void Save() override { m_boxList.Save(); }
};
