#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/data/Record.h"
#include "engine/net/Http.h"
#include "game/core/GameServerData.h"
#include "game/core/ServerRecords.h"
#include "game/net/NetRecords.h"
#include "game/net/PhoneInfo.h"

class Image;
struct ArenaServerInfo;
struct EmailRewardInfo;
struct ExchangLiHeBackInfo;
struct GetRankInfo;
struct JoinTeamInfo;
struct OssConfig;
struct RankingListServerInfo;
struct UpLoadFeedBackData;

// How a request ended: unreachable and refused are different troubles.
enum class NetResult { Good, Refused, Unreachable };

// What a request tells about the player and the device.
enum class NetHeaders {
    Common,   // the device, and a digest that shows that it is this game
    Token,    // the same for a signed-in player
    Record,   // what the sign-in gave
    Device,   // little of the device, and the player's token
    Drivers,  // the kind of device alone
    Price,    // the keys of the price list
    Market,   // Record, and that it is the local market's game
    Tester,   // Common, from an Android phone
};

// The game's only client of its API server. Each operation sends one request and calls back on the frame loop.
class NetManager {
public:
    static void SetServer(std::string address, std::string appkey, std::string appSecret);
    // The price list has keys of its own.
    static void SetPriceKeys(std::string appkey, std::string appSecret);
    // The account that testers share, if this start was given one.
    static void SetTestAccount(int userid, std::string key);
    // From now on it tells the server when the player comes and goes, and keeps the progress in the cloud.
    static void Listen();
    // Gives what is under way so many seconds to arrive before the program ends.
    static void Finish(float seconds);

    // The way of every request: path, JSON body, and the whole answer's text. A player whom the server doesn't know any
    // more is signed in again and asks once more.
    using Callback = std::function<void(NetResult result, const std::string& text)>;
    static void Send(const std::string& path, const std::string& body, NetHeaders headers, Callback callback,
                     float timeout = 20);
    // The same with the answer's data as a record. There is one exactly when the result is good.
    template <class T>
    static void Ask(const std::string& path, const std::string& body, NetHeaders headers,
                    std::function<void(NetResult result, Rec<T> data)> callback, float timeout = 20);

    // Signing in
    // From now on this is the player. The token isn't stored: every start gets a new one.
    static void KeepLogin(Rec<LoginInfo> info);
    static inline Hook<void()> signedIn;
    static bool IsSignedIn();
    // Whose answers are awaited: the account, and the number of its sign-in. Whom the server has forgotten and signs in anew
    // stays the same.
    static std::pair<int, int> WhoIsHere();
    // Whoever plays on without the server is signed in as soon as it answers, and hears then what it has to tell.
    static void SignInAgain();
    // With the platform's account
    static void LoginRequestUserData(std::function<void(NetResult, Rec<LoginInfo>)> callback);
    static void VisitorLogin(std::function<void()> call);
    // With an account of somebody else's platform. It waits in UserLoginInfoData, and uploads wait with it, until the
    // player has chosen between the two progresses. The callback comes in any case.
    using LoginSuccessCall = std::function<void()>;
    static void IosLogin(const IosLoginInfo& info, LoginSuccessCall call);
    static void AndroidLogin(const AndroidLoginInfo& info, LoginSuccessCall call);
    static void FaceBookLogin(const FacebookLoginInfo& info, LoginSuccessCall call);
    // Welcomes a new account with gems, though the answer may take until another start.
    static void LoginJudgeFirst();
    // Signs in with the testers' account, beside the player's own, and gives its progress; none when there isn't any.
    static void GetTestData(std::function<void(Rec<GameServerData>)> callback);
    // Before a player leaves their account and goes on with another one: what they have paid for follows them. The callback
    // tells whether the server knows of it.
    static void MoveOut(std::function<void(bool good)> callback);
    // When they have signed in there. The callback comes when the server has answered.
    static void MoveIn(std::function<void()> callback);
    // Ends the account on the server, with all that it has there.
    static void DeleteAccount(std::function<void(NetResult)> callback);
    // The account that is to end, as the platform names it: kept until the server has answered. The next game asks once more, before
    // anything of the account is saved again.
    static constexpr const char* kEnds = "accountEnds";
    static bool IsToEnd();
    static void GetServerCurrentTime(std::function<void(NetResult, int64_t time)> callback);
    static void GetAppVersion();
    static void RequestUserIndex();

    // The cloud's copy of the progress
    // Good without a document when the cloud has none; refused when it has one that can't be read here.
    static void GetServerDate(std::function<void(NetResult, Rec<GameServerData>)> callback);
    // Sends the whole progress, when somebody is signed in and no choice of progress is pending, and tells whether it
    // has arrived. Where nobody has played and nobody asks, there is nothing to send. A player who goes on offline is signed
    // in first. What is sent beside play leaves a few frames later, so that none is held up.
    using Stored = std::function<void(bool stored)>;
    static void UpGameDataToServer(const Stored& stored = {}, bool besidePlay = false);
    // What the cloud holds beside the progress of this device
    enum class Cloud {
        Silent,      // it doesn't answer
        Own,         // nothing that isn't known here
        Newer,       // play has gone on elsewhere, and nobody has played here since: it takes the place of what is here
        Other,       // both have been played: the player chooses
        Unreadable,  // a newer game has saved it, or it is damaged: it stays as it is
    };
    static void LookIntoCloud(std::function<void(Cloud found, const Rec<GameServerData>& document)> callback);
    // What was Unreadable there last is a newer game's: an update reads it.
    static bool CloudWantsUpdate();
    // Another device of this player has saved something Newer, Other or Unreadable while the game runs here.
    static inline Hook<void(Cloud found, const Rec<GameServerData>& document)> playedElsewhere;
    // Whether the cloud was looked into, and nothing there waits for the player's choice.
    static bool CloudIsKnown();
    static void SettleCloud();
    // From now on the progress here builds on this document of the cloud: it was taken over, or given up for what is here.
    static void GoOnFrom(const GameServerData& document, bool taken);
    // What was lost on this device may still be there: nobody plays before it was looked into.
    static void AskCloudAgain();
    // The player had got further when the cloud last heard of it from here than the profile says now: it can't be right.
    static bool HasLostProgress();
    static bool IsFurther(const PlayInfo& one, const PlayInfo& other);
    // Looks into the cloud until the server answers. Uploads go on when nothing waits there for the player's choice.
    static void BeginUploads();

    // What the server decides. The first asks for all of it, until everything is there, and tells that the player is here.
    static void RequestFacts();
    static void GetActivityInfo();
    static void GetPriceDataInit();
    static void RequestAdData();
    static void RequestCummunityData();

    // Who is there, and what the server may remind them of
    static void InitNotificationData();
    static void UploadNotificationData();
    static NoticeDataInfo GetNoticeData();
    // Asks whether a receipt is good, and whether it counts for the signed-in player; refused when it never will be.
    static void UpdateBuyGoodsInfo(BuyGoodsInfo goodsInfo, std::function<void(NetResult, bool isOfThisPlayer)> callback);
    // All that the signed-in player has ever paid for, and for which story
    static void GetOrders(std::function<void(const std::vector<Rec<BuyGoodsInfo>>& orders)> callback);

    // Mail and gifts; the callbacks come in any case.
    // The mail that waits, or an older progress that support offers; none when there is nothing new. What the player has
    // received already is never given again, whatever became of the news. "Behind" is the code of a mail that is of no
    // use now: it stays where it is, and the next one comes.
    static void SendGetRewardEmail(std::function<void(Rec<EmailRewardInfo>)> callback, bool isReloadData,
                                   const std::string& behind = {});
    // From now on the mail is received.
    static void SendReciveEmail(const std::string& receiveCode);
    // The gift, or why there is none: a language text. Who takes it notes it as received; who can't use it yet gives it back.
    static void ClickExchangEvent(const std::string& words,
                                  std::function<void(Rec<ExchangLiHeBackInfo>, int reason)> callback);
    static void GiveBackGift(const std::string& words);

    // Rankings: of everybody, and of the teams that events have. 5008 as reason: there are none now.
    static void GetRankingList(int type, std::function<void(Rec<RankingListServerInfo>, int reason)> callback);
    static void SendoinToTeam(JoinTeamInfo points, std::function<void(int teamId)> callback);
    static void SendGetRankList(GetRankInfo team, std::function<void(Rec<ArenaServerInfo>)> callback);

    // Questions to support. What is written stays on the device until it is sent, or somebody else signs in.
    static constexpr const char* kUnsentLetter = "feedbackletter";
    static void StartGetOssSignature(std::function<void(Rec<OssConfig>)> callback);
    static void UpLoadQuestion(UpLoadFeedBackData question, std::function<void(NetResult)> callback);
    // Replaces CommondInfo's list and announces it.
    static void SendDownLoadQuestionList(std::function<void(NetResult)> callback = {});
    static void SendDeleteQuestion(int id, std::function<void(NetResult)> callback);
    static void UpdateReadFeedBackState(int id);

    // Fetches a picture from the network, once; its name is empty when there is none.
    static void LoadPicture(const std::string& url, std::function<void(const std::string& picture)> callback);
    // Shows such a face, or a stand-in.
    static void LoadServerHead(Image* image, const std::string& url);

    // Requests that tell who the player is use the sign-in that is under way, if there is one.
    static inline Rec<LoginInfo> UserLoginInfoData;
    static Rec<LoginInfo> Login();

private:
    static std::vector<std::string> HeadersOf(NetHeaders set);
    static void NativeLogin(const std::string& path, const std::string& body, LoginSuccessCall call);
    static void Post(const std::string& path, const std::string& body, NetHeaders headers, Callback callback,
                     float timeout, bool again);
    static void AskForWelcome();
    // What the server does only once is asked for when a loss of power can't undo any more what is noted of it here.
    static void WhenNoted(std::function<void()> ask);
    static void Renew(const std::string& refused, std::function<void(bool good)> then);
    // Tries again after a pause that grows with each failure.
    static Tween Later(int& failures, std::function<void()> again);
    // For what must come in the end: true when the server couldn't be reached and is asked again.
    static bool IsLater(NetResult result, int& failures, void (*again)());

    static inline int s_signIns = 0;
    static inline bool s_uploading = false;
    static inline std::vector<Stored> s_nextUpload;  // who waits for it
    static inline std::vector<std::function<void(bool)>> s_renewing;  // who waits for a new sign-in
};

template <class T>
void NetManager::Ask(const std::string& path, const std::string& body, NetHeaders headers,
                     std::function<void(NetResult, Rec<T>)> callback, float timeout) {
    Send(path, body, headers, [callback = std::move(callback)](NetResult result, const std::string& text) {
        auto answer = result == NetResult::Good ? FromJson<NetAnswer<T>>(text) : nullptr;
        callback(result, answer ? answer->data : nullptr);
    }, timeout);
}
