#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/data/Record.h"

// How often a coast of those that take turns has come, and whether its shore stands
struct SeaboardOpenInfo {
    int id = 0;
    int opennums = 0;
    bool iscomplete = false;
    RECORD(SeaboardOpenInfo, id, opennums, iscomplete);
};

// A coast that the player has rebuilt, and how many of its sights.
struct SeaboardAcquired {
    int seaboardid = 0;
    int type = 0;  // its stretch of the shore, 1 to 4
    int decorationnum = 0;
    RECORD(SeaboardAcquired, seaboardid, type, decorationnum);
};

// The coast that is being built
struct SeaboardInfo {
    int64_t openTime = 0;
    int seaboardid = 0;
    std::vector<int> activitypartids;  // its parts that stand
    std::vector<int> getrewardids;     // whose gifts were taken, counted from 1
    bool firstopenpass = false;        // its first heap has come
    int line = 0;                      // what is merged for it now
    int minelevel = 0;                 // heaps that the airship has dropped
    std::string feitingpos;            // where the player has put the airship
    int remaintime = 0;                // seconds from `openTime` on
    int usetili = 0;                   // stamina towards the next heap
    bool allcomplete = false;
    RECORD(SeaboardInfo, openTime, seaboardid, activitypartids, getrewardids, firstopenpass, line, minelevel, feitingpos, remaintime,
           usetili, allcomplete);
};

struct SeaboardState {
    static constexpr int kStretches = 4;

    std::vector<Rec<SeaboardOpenInfo>> seaboardOpenInfos;
    std::vector<Rec<SeaboardAcquired>> seaboardAcquireds;
    std::vector<int> decorationseabaordids = std::vector<int>(kStretches);  // what each stretch shows; 0 is the open sea
    Rec<SeaboardInfo> seaboardInfo = std::make_shared<SeaboardInfo>();
    bool isInDecorationing = false;  // its shore stands, and the sights are still to come
    RECORD(SeaboardState, seaboardOpenInfos, seaboardAcquireds, decorationseabaordids, seaboardInfo, isInDecorationing);

    Rec<SeaboardAcquired> GetAcquiredSeaboard(int seaboardid) const;
    std::vector<Rec<SeaboardAcquired>> GetAcquireSeaboards(int type) const;
    // The player owns it from now on, or one more of its sights.
    void AcquiredsSeaboard(int seaboardid, int type, int decorations);
};

// Rows

struct SeaboardConfig {
    int seaboardid = 0;
    int startstoryid = 0, completestoryid = 0;
    std::string headicon;
    int lanid1 = 0, lanid2 = 0, lanid3 = 0, lanid4 = 0;  // said at the preview, at the first heap, and when the airship is full
    int lantitle = 0;
    int type = 0;
    int namestr = 0;
    std::string icon, entericon;
    int activitytype = 0;
    RECORD(SeaboardConfig, seaboardid, startstoryid, completestoryid, headicon, lanid1, lanid2, lanid3, lanid4, lantitle, type,
           namestr, icon, entericon, activitytype);
};

struct SeaboardRewardInfo {
    enum Type { Plain, Basis, Decoration };

    int id = 0;
    int needitemid = 0;  // what the airship sets down there; 0 for bare ground
    int activitypos = 0;
    int type = Plain;
    int seaboardid = 0;
    std::string gifticon;
    int linenum = 0;                         // from 1
    std::vector<std::string> seasonrewards;  // for each stage of the season
    RECORD(SeaboardRewardInfo, id, needitemid, activitypos, type, seaboardid, gifticon, linenum, seasonrewards);
};

struct SeaboardMineInfo {
    int id = 0;
    int needtili = 0;
    std::vector<int> mineids;  // for each line
    int seaboardid = 0;
    RECORD(SeaboardMineInfo, id, needtili, mineids, seaboardid);
};

struct SeaboardTileInfo {
    std::string localpos;
    std::string normaltille;
    std::string tile2001;
    int type = 0;
    std::string tile1001, tile1002, tile1003, tile1004;
    RECORD(SeaboardTileInfo, localpos, normaltille, tile2001, type, tile1001, tile1002, tile1003, tile1004);

    // The ground of a coast
    const std::string& Of(int seaboardid) const;
};
