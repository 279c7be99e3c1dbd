/*
 * Read-only questions to the picture book's table, most answered with a fresh list of matching
 * rows. A caller takes a list from one of the filters and hands it to GetTuJianTypeList to get it
 * page by page.
 */
#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"
#include "game/core/rows/TuJianInfo.h"

// The picture book's pages.
class BookRows : public Lookups {
public:
    // The table's own list by reference, not a copy.
    static List<TuJianInfo>& listTuJian();
    static Rec<TuJianInfo> GetTuJIanInfoByItemId(const std::string& itemId);
    // Relies on the lookup giving an empty record when no row has the item.
    static bool IsInTujian(const std::string& itemId) { return bool(GetTuJIanInfoByItemId(itemId)); }
    static List<TuJianInfo> GetTuJianBuyBigType(int bigType);
    static List<TuJianInfo> GetTuJianListByDressId(int bigType, const std::vector<int>& dressIdList);
    static List<TuJianInfo> GetTuJianListByList(int bigType, const std::vector<int>& ids);
    static List<TuJianInfo> GetTuJianListByFireworks(int bigType, int type);
    static List<TuJianInfo> GetSeasonTuJianList(const std::vector<int>& openStates);
    static List<TuJianInfo> GetTypeSeavenBigType();
    // Pages: runs of one type, each in its own order.
    static Groups<TuJianInfo> GetTuJianTypeList(const List<TuJianInfo>& tuJianList);
};
