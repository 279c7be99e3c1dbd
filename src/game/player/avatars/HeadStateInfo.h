#pragma once

#include <string>

#include "engine/data/Record.h"
#include "game/player/avatars/HeadInfo.h"

// The player's avatars, locked ones too, with the frames won to go round them.
class HeadStateInfo {
public:
    std::vector<Rec<HeadInfo>> m_headInfoList;
    bool redShow = false;
    int usedId = 0;  // 0 none chosen yet
    int lastSee = 0;
    std::vector<int> m_getHeadKuangList;
    int usedHKId = 0;  // 0 no frame
    RECORD(HeadStateInfo, m_headInfoList, redShow, usedId, lastSee, m_getHeadKuangList, usedHKId);
    void AfterLoad() { AddNameDesctoInfo(); }

    // Those that the table knows; they stay as they are written.
    static const std::vector<Rec<HeadInfo>>& Rows();

    enum class News { None, Quiet, RedPoint };

    bool HasRedPoint() const;
    Rec<HeadInfo> Find(int id) const;
    Rec<HeadInfo> GetHeadInfo() const { return Find(usedId); }
    bool InHeadList(int id) const { return bool(Find(id)); }
    bool IsInHeardList(const std::string& imgName) const;

    // Adds what the avatar table has and this list lacks.
    void InitHeadInfoList();
    // Unlocks what the player has earned. Tells whether there was any, and whether it deserves a red point.
    News UpdateAllState();
    // Grants the avatar of a picture. False when it is there already.
    bool AddInfo(const std::string& img);
    void AddNameDesctoInfo();
};
