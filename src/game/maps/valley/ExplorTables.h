#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/rows/StoryInfo.h"

// What an expedition asks for, and what follows when it is done.
struct ExplorTaskConfig {
    enum Type { OnThings = 1 };  // any other is about an item of the blanket

    int taskid = 0, tasktype = 0;
    std::string needitem;   // the things or the item, by their ids
    int completetime = 0;   // how many times
    int rewardscore = 0, nameid = 0;
    std::string icon;
    int storyid = 0;
    std::string chufataskids;  // the tasks that begin then
    int explorid = 0;
    RECORD(ExplorTaskConfig, taskid, tasktype, needitem, completetime, rewardscore, nameid, icon, storyid, chufataskids, explorid);

    bool Needs(int id) const;
};

// A kind of thing that stands in the valley: what it costs, and what becomes of it.
struct ExplorItemConfig {
    enum Type { Endless = 0, Goes = 1, Stays = 3, GivesAgain = 4 };
    enum Action { ByItself = 0, Chop = 1, Gather = 2, Dig = 3 };

    int objid = 0;
    std::string needitems;  // of the blanket: "50001,4;50006,3"
    int needtili = 0;       // or stamina
    int type = 0;
    int repairid = 0;       // what it turns into, or 0
    int openpreid = 0;      // another one that changes with it, or 0
    int explorid = 0, dropid = 0, actiontype = 0, needtime = 0;
    int needtaskopen = 0;   // 1: only while a task asks for it
    int height = 0;         // canvas units
    RECORD(ExplorItemConfig, objid, needitems, needtili, type, repairid, openpreid, explorid, dropid, actiontype, needtime,
           needtaskopen, height);

    std::vector<ItemReawrdInfo> GetNeedItems() const;
};

struct ExplorDropConfig {
    int dropid = 0;
    std::string dropitems;
    RECORD(ExplorDropConfig, dropid, dropitems);
};

// A level of the track. A reward has an entry for each stage of the season.
struct ExplorLevelConfig {
    int explorid = 0, level = 0, needscord = 0;
    std::string normalrewards, normalrewardnums, payrewards, payrewardnums;
    RECORD(ExplorLevelConfig, explorid, level, needscord, normalrewards, normalrewardnums, payrewards, payrewardnums);
};

struct ExplorSprintConfig {
    int explorid = 0, level = 0, needtili = 0;
    std::string rewards, rewardnum;
    RECORD(ExplorSprintConfig, explorid, level, needtili, rewards, rewardnum);
};

// Gifts for so many tasks
struct ExplorTaskProgress {
    int explorid = 0;
    std::string progress, rewards;  // "4,10" and "2091,2~1730,1;2092,1"
    RECORD(ExplorTaskProgress, explorid, progress, rewards);

    struct Gift {
        int tasks;
        std::vector<ItemReawrdInfo> rewards;
    };
    std::vector<Gift> Gifts() const;
};

// An entry of the picture book; its type is the page.
struct ExplorAtlasConfig {
    int type = 0, sortid = 0, rewardcoin = 0, itemid = 0, languageid = 0, explorid = 0;
    RECORD(ExplorAtlasConfig, type, sortid, rewardcoin, itemid, languageid, explorid);
};

// Where something stands: canvas units from the middle of its part.
struct ExplorPlace {
    int itemindex = 0, objid = 0, arenaid = 0, x = 0, y = 0;
    int openareaid = 0;  // the part that opens when it is done, or 0
    RECORD(ExplorPlace, itemindex, objid, arenaid, x, y, openareaid);
};

struct ExplorBoxPlace {
    std::string kind;  // "box", or "special" for what is sold
    int boxindex = 0, boxtype = 0, boxid = 0, arenaid = 0, x = 0, y = 0, openareaid = 0;
    RECORD(ExplorBoxPlace, kind, boxindex, boxtype, boxid, arenaid, x, y, openareaid);

    bool IsSold() const { return kind == "special"; }
};

// What only makes it a valley: canvas units from the middle of its part
struct ExplorScenery {
    enum Lies { Flat = 1, Water = 2 };  // under all that stands, its middle at its place

    std::string picture;
    int arenaid = 0, x = 0, y = 0, height = 0, flat = 0;
    int below = 0;      // so much lower is the foot of what is seen behind things that stand before its place
    int since = 0;      // it comes when this thing is done
    std::string moves;  // a layout with a sprite that moves
    RECORD(ExplorScenery, picture, arenaid, x, y, height, flat, below, since, moves);
};

// Where somebody rests until a thing is done: canvas units from another thing's foot
struct ExplorRest {
    std::string who;
    int objid = 0, until = 0, x = 0, y = 0;
    RECORD(ExplorRest, who, objid, until, x, y);
};

// A ground: of a whole part, or of what lies around a place in it, so far to its sides
struct ExplorGroundInfo {
    int arenaid = 0, x = 0, y = 0, w = 0, h = 0;
    std::string ground;
    RECORD(ExplorGroundInfo, arenaid, x, y, w, h, ground);
};

// The tables of expeditions. What is asked for by a number that they don't have is none.
class ExplorConfigManager {
public:
    template <class Row>
    using Rows = std::vector<Rec<Row>>;

    static Rec<ExplorTaskConfig> GetTaskConfig(int taskid);
    static int CountTasks();
    static Rec<ExplorItemConfig> GetExplorItemConfig(int objid);
    static const Rows<ExplorLevelConfig>& GetExplorLevelConfigs();
    static const Rows<ExplorSprintConfig>& GetExplorSprintConfigs();
    static std::vector<ExplorTaskProgress::Gift> GetExplorTaskProgress();
    static const Rows<ExplorPlace>& Things();
    static const Rows<ExplorBoxPlace>& Boxes();
    static const Rows<ExplorScenery>& Scenery();
    static const Rows<ExplorRest>& Rests();
    static const Rows<StoryInfo>& Stories();
    // At a place, from the middle of its part
    static std::string GroundAt(int part, float x, float y);

    // What a thing gives: stamina, and items for the blanket one by one
    struct Drop {
        int tili = 0;
        std::vector<std::string> items;
    };
    static Drop GetDropItems(int dropid);
    // The things that give an item, or another one of its family.
    static std::vector<int> GetDropItemObj(int itemid);

    // The picture book, page by page; an item's page from its smallest on
    static std::vector<Rows<ExplorAtlasConfig>> GetAtlasTypeList();
    static Rec<ExplorAtlasConfig> GetAtlasConfig(int itemid);
    static std::vector<std::string> GetSameTypeItems(int itemid);
};
