#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"
#include "game/core/rows/DropInfo.h"

struct DropTypeInfo;

// What drops: the rolls, and what may come, for those who look before they open.
class DropRows : public Lookups {
public:
    using Drops = Dict<std::string, int>;  // item ids with their counts, certain ones first

    static const Dict<int, Rec<DropInfo>>& dropDic();
    static Rec<DropInfo> GetDropInfo(int dropId);
    static Drops GetDropItemList(int dropId);
    static std::string GetByWeight(const std::string& str);
    // The parts of a roll, each added to what has dropped already. A statue level of -1 is drawn.
    static void GetSeasonDrop(const DropInfo& dropInfo, Drops& dropListDic);
    static void GetRoleDrop(const DropInfo& dropInfo, Drops& dropListDic);
    static void GetStatueDrop(const DropInfo& dropInfo, Drops& dropListDic, int statueLevel);
    static Drops GetZooDropListById(int dropId);
    static void AddColorDrop(const std::string& colorstr, int quality, Drops& dic);
    // So many of each drop on average, beside what is for the next friend and the statues.
    static Dict<std::string, float> OnAverage(int dropId);
    // What may drop, for those who look before they open
    static std::vector<std::string> DropAllItemType(int dropId);
    static std::vector<std::string> DropMaterials(int dropId);  // for the next friend and the statues of this player
    static std::vector<std::string> DropRandomItemList(int dropId);
    static std::vector<DropTypeInfo> GetDropTypeList(int itemId);
    static std::vector<DropTypeInfo> GetStatueBoxDrop(int itemId);
    // The fairy town's drops and boxes name their goods by place; the part that is being built says what they are.
    static std::string ChangDropStr(const std::string& changstr, int dropId);
    static std::vector<std::string> ChangeItemList(const std::string& boxid, const std::vector<std::string>& droplist);
};
