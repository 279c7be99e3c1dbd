// Mail and gift codes, rankings, and questions to support.

#include "engine/core/Strings.h"
#include "engine/data/Digest.h"
#include "engine/data/Store.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/net/NetManager.h"
#include "game/net/Received.h"
#include "game/net/ServiceRecords.h"

static int UserId() { return NetManager::Login() ? NetManager::Login()->userid : 0; }

// A refusal's reason as the game shows it: the server names a language text.
static int ReasonOf(NetResult result, const std::string& text) {
    auto answer = result == NetResult::Refused ? FromJson<NetAnswer<GetUseInfo>>(text) : nullptr;
    return answer && ToInt(answer->msg) > 0 ? ToInt(answer->msg) : Texts::serverIsAway;
}

// Mail

// Another device may go on from the cloud's progress: as long as that lacks the gifts, the mail waits for it.
void NetManager::SendReciveEmail(const std::string& receiveCode) {
    Received::Note(Received::Mails, receiveCode);
    WhenNoted([receiveCode, asked = WhoIsHere()] {
        auto saved = [=](bool arrived) {
            GetUseInfo body{.userid = UserId(), .receive_code = receiveCode};
            if (arrived && asked == WhoIsHere())
                Send("v1/user/receivedAward", ToJson(body), NetHeaders::Token, nullptr);
        };
        UpGameDataToServer(saved, true);
    });
}

void NetManager::SendGetRewardEmail(std::function<void(Rec<EmailRewardInfo>)> callback, bool isReloadData,
                                    const std::string& behind) {
    auto answered = [=, asked = WhoIsHere()](NetResult, const Rec<EmailRewardInfo>& mail) {
        if (!mail || mail->is_unreceived != 1 || asked != WhoIsHere())
            return callback(nullptr);
        if (!Received::Has(Received::Mails, mail->receive_code))
            return callback(mail);
        SendReciveEmail(mail->receive_code);  // the server hasn't heard of it yet
        if (isReloadData)
            return callback(nullptr);
        SendGetRewardEmail(callback, false, mail->receive_code);
    };
    GetUseInfo body{.userid = UserId(), .receive_code = behind, .is_reload_data = isReloadData};
    Ask<EmailRewardInfo>("v1/user/getUnreceivedAward", ToJson(body), NetHeaders::Token, answered);
}

// Gift codes

// The server repeats its answer to whoever has this device's secret: the first one may have been lost.
constexpr const char* kAskerKey = "giftAsker";

namespace {
struct ExchangLiBaoInfo {
    int userid = 0;
    std::string words, asker;
    RECORD(ExchangLiBaoInfo, userid, words, asker);
};
}

void NetManager::ClickExchangEvent(const std::string& words,
                                   std::function<void(Rec<ExchangLiHeBackInfo>, int reason)> callback) {
    constexpr int kReceived = 90062;
    if (Store::Text(kAskerKey).empty())
        Store::SetText(kAskerKey, RandomHex(16));
    const std::string body = ToJson(ExchangLiBaoInfo{UserId(), words, Store::Text(kAskerKey)});
    auto answered = [=](NetResult result, const std::string& text) {
        auto answer = result == NetResult::Good ? FromJson<NetAnswer<ExchangLiHeBackInfo>>(text) : nullptr;
        Rec<ExchangLiHeBackInfo> gift = answer ? answer->data : nullptr;
        if (gift && Received::Has(Received::Codes, gift->words))
            return callback(nullptr, kReceived);
        callback(gift, gift ? 0 : ReasonOf(result, text));
    };
    WhenNoted([=] { Send("v1/user/receivedWords", body, NetHeaders::Token, answered); });
}

void NetManager::GiveBackGift(const std::string& words) {
    Send("v1/user/returnedWords", ToJson(ExchangLiBaoInfo{UserId(), words, Store::Text(kAskerKey)}), NetHeaders::Token, nullptr);
}

// Rankings

void NetManager::GetRankingList(int type, std::function<void(Rec<RankingListServerInfo>, int reason)> callback) {
    Send("v1/ActivityTeam/getTotalRankingList", ToJson(GetRankingInfo{UserId(), type}), NetHeaders::Token,
         [=](NetResult result, const std::string& text) {
             auto answer = result == NetResult::Unreachable ? nullptr : FromJson<NetAnswer<RankingListServerInfo>>(text);
             if (answer && answer->error == 0 && answer->data)
                 callback(answer->data, 0);
             else
                 callback(nullptr, answer ? answer->error : -1);
         });
}

void NetManager::SendoinToTeam(JoinTeamInfo points, std::function<void(int teamId)> callback) {
    points.userid = UserId();
    Ask<TeamIdInfo>("v1/ActivityTeam/joinTeamToRefreshIntegral", ToJson(points), NetHeaders::Token,
                    [=](NetResult, const Rec<TeamIdInfo>& team) { callback(team ? team->team_id : 0); });
}

void NetManager::SendGetRankList(GetRankInfo team, std::function<void(Rec<ArenaServerInfo>)> callback) {
    team.userid = UserId();
    Ask<ArenaServerInfo>("v1/ActivityTeam/getRankingListData", ToJson(team), NetHeaders::Token,
                         [=](NetResult, const Rec<ArenaServerInfo>& ranking) { callback(ranking); });
}

// Questions to support

void NetManager::StartGetOssSignature(std::function<void(Rec<OssConfig>)> callback) {
    Ask<OssConfig>("v1/oss/signature", "", NetHeaders::Token,
                   [=](NetResult, const Rec<OssConfig>& storage) { callback(storage); });
}

void NetManager::UpLoadQuestion(UpLoadFeedBackData question, std::function<void(NetResult)> callback) {
    question.userid = UserId();
    Send("v1/index/question", ToJson(question), NetHeaders::Token, [=](NetResult result, const std::string&) {
        callback(result);
        if (result == NetResult::Good)
            SendDownLoadQuestionList();
    });
}

namespace {
struct FeedBackListInfo {
    std::vector<Rec<FeedBackInfo>> list;
    RECORD(FeedBackListInfo, list);
};
}

void NetManager::SendDownLoadQuestionList(std::function<void(NetResult)> callback) {
    Ask<FeedBackListInfo>("v1/QuestionReply/index", ToJson(GetUseInfo{UserId()}), NetHeaders::Record,
                          [=, asked = WhoIsHere()](NetResult result, const Rec<FeedBackListInfo>& questions) {
                              if (questions && asked == WhoIsHere()) {
                                  CommondInfo::feedBackInfos = questions->list;
                                  EventManager::dispatchEvent(EventType::DOWNLOADEFEEDBACKLIST);
                              }
                              if (callback)
                                  callback(result);
                          });
}

void NetManager::SendDeleteQuestion(int id, std::function<void(NetResult)> callback) {
    GetUseInfo body{.userid = UserId(), .id = id};
    Send("v1/user/deleteQuestion", ToJson(body), NetHeaders::Record,
         [=](NetResult result, const std::string&) { callback(result); });
}

void NetManager::UpdateReadFeedBackState(int id) {
    GetUseInfo body{.userid = UserId(), .id = id};
    Send("v1/QuestionReply/detail", ToJson(body), NetHeaders::Device, nullptr);
}
