#pragma once

#include <string>

#include "engine/core/Math.h"
#include "game/core/AssetRecords.h"
#include "game/core/MagnetInfo.h"
#include "game/core/PlayInfoCtl.h"
#include "game/core/ProgressRecords.h"
#include "game/core/Saved.h"

struct EmailRewardInfo;
struct ItemInfo;
class GameServerData;

// What a running game remembers of its player and never saves. It ends when another progress takes its place.
struct RunningGame {
    int guidId = 0;
    int guidStep = 0;
    Rec<ItemInfo> SelectItemInfo;  // of the board item in the player's hand
    int openYunNum = 0;            // cloud locks shown so far
    int isOpenBuildBuy = 0;        // the paid offers that run now
    int isOpenReduceBuild = 0;
    int isOpenExtraTili = 0;
    int isOpenFastFarming = 0;
    int isOpenSpeedupTili = 0;
    int isOpenEnchantedPixies = 0;
    int isOpenExtraWorker = 0;
    int isOpenGoldAct = 0;
    int isOpenOrderSpeed = 0;
    Rec<EmailRewardInfo> emailRewardInfo;
    Rec<EmailRewardInfo> reloadInfo;
    int redWorkTipTime = 0;
    int isMoveToAoxian = 0;
    int isChristmas = 0;  // the season's look: 1 Christmas, 2 Halloween
    int isShowFifToTwo = 0;
    int isCanClickSDBtn = 0;
    int isCanClickSWBtn = 0;
    bool isIsolaLandGuid = false;
};

// What it takes to save these is compiled once, in GameData.cpp.
extern template class Saved<Rec<PlayInfo>>;
extern template class Saved<std::vector<Rec<OrderInfo>>>;
extern template class Saved<std::vector<Rec<TuJianRewardInfo>>>;
extern template class Saved<Dict<std::string, int>>;
extern template class Saved<Rec<MagnetInfo>>;
extern template class Saved<Rec<FollowData>>;

// The game's state between scenes: the player's profile with its shown copy, the bag, the orders and the picture book,
// and the player's settings. The other parts of the game keep their records in models of their own. Here too is what
// concerns all of them at once: start, log-out, and the cloud document.
class GameData : public RunningGame {
public:
    static GameData& Instance();

    Saved<Rec<PlayInfo>> playInfo{"playInfo", WhenMissing::CreateEmpty, {12, "playInfo", "", WhenAbsent::Clear}};
    Saved<std::vector<Rec<OrderInfo>>> orderInfoList{
        "OrderInfo", WhenMissing::CreateEmpty, {11, "orderInfoList", "", WhenAbsent::Clear}};
    Saved<std::vector<Rec<TuJianRewardInfo>>> tujianRewardList{
        "tujianRewardInfo", WhenMissing::CreateEmpty, {15, "tuJianList", "", WhenAbsent::Clear}};
    Saved<Dict<std::string, int>> bagDic{
        "BagDic", WhenMissing::CreateEmpty, {16, "bagDicKeyList", "bagDicValueList", WhenAbsent::Clear}};
    Saved<Rec<MagnetInfo>> magnetInfo{"magentinfokey", WhenMissing::Skip, {107, "magnetInfo", "", WhenAbsent::Clear}};
    Saved<Rec<FollowData>> followData{
        "followdatakey", WhenMissing::CreateEmpty, {114, "followData", "", WhenAbsent::Clear}};

    PlayInfoCtl playInfoCtl{playInfo};
    // The counters that the screen shows: only gold, nengLiang, zuanShi, curExp and tiLi are used.
    PlayInfo UIInfo;
    AssetErrorLog logInfo;  // of this run

    // Items whose making the statues take notice of, and the statues in the order in which roles bring them.
    static const std::vector<std::string> statuePreList;
    static const std::vector<std::string> statueIds;

    float musicVolume = 1;
    float effectVolume = 1;
    std::string currentLanguage = "en";
    int scoringisopen = 0;  // the server lets the game ask for a rating
    int isOpenNotice = 0;

    // Start and end of a player's game
    void ReadLocalData();
    // What follows once the progress stands: settings, shown counters, the season's look, then the other parts.
    void initGameData();
    // Everything as for a new player; the language and the consents stay. Unless its player has ended the account, the
    // progress that goes is kept.
    void ClearData(bool ended = false);

    // The cloud document
    std::string SetGameServerData() const;
    // Makes a document the player's progress. What it replaces is kept. A member that can't be read is set aside and
    // starts empty; those that only newer games know are kept for them.
    void ParseServerData(const GameServerData& document);
    // The progress that was replaced last, if it is this player's own: ParseServerData brings it back.
    Rec<GameServerData> KeptProgress() const;

    // Map areas, bag, orders, picture book
    void AddMapOpenType(int mapType);
    void AddToBagDic(const std::string& itemId, int count);
    void RemoveFromDic(const std::string& itemId, int count);
    Rec<OrderInfo> GetOrderByRoleId(const std::string& roleId) const;
    Rec<OrderInfo> GetOrderInfoByOrderId(int orderId) const;
    int GetOrderLen() const;
    void RemoveFromOrderList(const Rec<OrderInfo>& info);
    void UpdateOrderInfoList(const Rec<OrderInfo>& info, const std::string& roleId);
    Rec<TuJianRewardInfo> GetTuJianRewardInfo(const std::string& itemId) const;
    std::vector<int> GetTujianIdList() const;
    // State 1 when an item is first made, 2 when its reward is taken.
    void updateTuJianReward(const std::string& itemId, int state, Vec3 position);

    // Roles
    // Whether the player has won a costume of theirs.
    bool HasDress(int roleId) const;
    void AddRoleDress(int dressId, int roleId);
    static int GetRoleLevel(int roleId);

    // Seconds in which a point of stamina comes back by itself
    static constexpr int kTiLiSeconds = 180;
    // What offers, passes and pets make quicker, in seconds
    int GetBuildTime(int needTime) const;
    int GetTiliLeftTime() const;
    bool IsInSpeedUpState() const;
    // Whether now is the moment to offer magnet hours.
    bool AutoPopMagnetBuy() const;

private:
    GameData();
    void ForgetPlayer();
    void KeepProgress();
};
