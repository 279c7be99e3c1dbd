/*
 * Declares static lookups into the tables of the star events: lists and dictionaries by reference,
 * single star counts by value.
 */
#pragma once

#include "game/core/Tables.h"

// The rows are only declared here, so whoever reads their fields must include the row's own
// header.
struct BoxActStarInfo;
struct BuildActInfo;
struct BuildActStarInfo;
struct MergeActStarInfo;

// What earns stars, and what the levels of the star events give.
class StarRows : public Lookups {
public:
    static List<BuildActInfo>& buildActList();
    static List<BuildActInfo>& mergeActList();
    static List<BuildActInfo>& boxActList();
    static List<BuildActInfo>& orderActList();
    static List<BuildActInfo>& useTiliActList();
    static const Dict<int, Rec<BuildActStarInfo>>& buildActStarDic();
    static const Dict<int, Rec<MergeActStarInfo>>& mergeActStarDic();
    static const Dict<int, Rec<BoxActStarInfo>>& boxActStarDic();
    static int GetBuildActStarByTime(int time);
    // This and the next two give 0 for an id without a row.
    static int GetMergeActStarById(int mergeId);
    static int GetCandySprintStarById(int mergeId);
    static int GetBoxActStarById(int boxId, int type);  // type 1 when it is opened
    static int GetOrderActStarById(int foodId);
};
