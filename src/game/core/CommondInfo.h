#pragma once

#include <string>
#include <vector>

#include "game/core/ServerRecords.h"

struct ActivityServerInfo;
class GameServerData;

// What a running game knows and never saves: who is signed in, why the loading scene runs again, which map is shown,
// and what the server has sent since the start.
class CommondInfo {
public:
    static inline bool isintest = false;
    static Rec<LoginInfo> loginInfo;
    static Rec<VEKUserInfo> vekUserInfo;
    static inline bool isLoginOut = false;       // the next loading scene starts a new player
    static inline bool isLoginCover = false;     // the next loading scene restores serverData
    static inline bool isLoginFoundOpen = true;  // no choice of progress is pending: uploads may run
    static Rec<GameServerData> serverData;
    static std::string NameScene;
    static inline int64_t servertime = 0;
    static inline bool offline = false;          // the player goes on without the server
    static inline bool isTestuser = false;
    static Dict<int, Rec<ActivityServerInfo>> activityDic;
    static std::vector<Rec<FeedBackInfo>> feedBackInfos;
    static inline bool forbidclick = false;  // a preview shows: the board takes no taps
    static inline bool usemagent = false;
    static inline bool zoousemagent = false;
    static inline bool isEuropeanUnion = false;
    static inline bool firstenter = true;
    static std::vector<Rec<CummunityInfo>> cummunityInfos;

    // A reply waits to be read.
    static bool hasNoReadInfo();
    // The news for this player now.
    static std::vector<Rec<CummunityInfo>> GetCummunityInfos();
    // 0 nobody yet, 1 a guest, 2 a signed-in account.
    static int GetLoginState();
};
