#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/ItemInfo.h"

struct MapTileInfo;

// A building site: an item that is still to be built.
struct BuildInfo {
    enum State { Waiting = 1, Running = 2 };

    std::string itemId;
    std::string localPos;
    int64_t currentTime = 0;  // when the work began
    int leftTime = 0;         // how long it takes, counted from then
    int watchTvTime = 0;      // videos that may still shorten it
    int workerId = 0;
    int state = 0;
    int finishnowId = 0;  // offer to finish at once

    // Seconds that the running work still takes, never less than none.
    int Left();

    RECORD(BuildInfo, itemId, localPos, currentTime, leftTime, watchTvTime, workerId, state, finishnowId);
};

// The building sites of a board, found by their cell. Each board keeps the list in a record of its own.
class BuildSites {
public:
    virtual ~BuildSites() = default;

    Rec<BuildInfo> CreateBuildInfo(const ItemInfo& itemInfo, const std::string& localPos);
    Rec<BuildInfo> GetBuildinfoByLocalPos(const std::string& localPos);
    // Whether the player can give away what lies there: its land is open, nothing locks it, and it isn't a site.
    bool MayGive(const MapTileInfo& tile);
    void RemoveBuildInfo(const Rec<BuildInfo>& info);

    virtual std::vector<Rec<BuildInfo>>& List() = 0;
    virtual void Save() = 0;
};

// Those of the main map.
class BuildModel : public BuildSites {
public:
    static BuildModel& Instance();

    Saved<std::vector<Rec<BuildInfo>>> m_buildList{
        "BuildInfoList", WhenMissing::CreateEmpty, {2, "buildInfoList", "", WhenAbsent::Clear}};

    std::vector<Rec<BuildInfo>>& List() override { return m_buildList; }
    void Save() override { m_buildList.SaveSoon(); }
};
