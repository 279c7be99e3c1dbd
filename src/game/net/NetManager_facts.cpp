// What the server decides, and what it wants to know about the player's coming and going.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/CommondInfo.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/net/NetManager.h"
#include "game/net/Platfrom.h"

static int UserId() { return CommondInfo::loginInfo ? CommondInfo::loginInfo->userid : 0; }

// The requests go out together and none waits for another's answer. Those that are handed to
// IsLater repeat themselves, so the failure of one needs no second call here.
void NetManager::RequestFacts() {
    InitNotificationData();
    RequestAdData();
    GetActivityInfo();
    GetPriceDataInit();
    RequestUserIndex();
    RequestCummunityData();
    SendDownLoadQuestionList();
    AskForWelcome();
}

// Calendar

static int ParamOf(int event) {
    // A missing event gives -1, so that a stored 0 can still be told from no entry at all.
    auto info = CommondInfo::activityDic.Get(event);
    return info ? ToInt(info->activity_param) : -1;
}

static void TakeCalendar(const std::vector<Rec<ActivityServerInfo>>& list) {
    // An empty list leaves the calendar as it was. Otherwise the old one goes completely, so that
    // events which the server has dropped don't stay; of two entries with one number the later
    // wins.
    if (!list.empty())
        CommondInfo::activityDic.Clear();
    for (const auto& info : list)
        CommondInfo::activityDic[info->activity_number] = info;
    constexpr int kRatingSwitch = 62;
    // A parameter of 0 or 1 is copied as it is, while a calendar without this event gives -1 and
    // leaves scoringisopen alone.
    if (int open = ParamOf(kRatingSwitch); open >= 0)
        GameData::Instance().scoringisopen = open;
    EventManager::dispatchEvent(EventType::UPDATEACTIVITYEVENT);
}

void NetManager::GetActivityInfo() {
    static int s_failures = 0;
    if (!Login())
        return;
    // WhoIsHere is noted when the question leaves and compared when the answer comes. If account 7
    // asked and account 9 is here by then, the answer is dropped and the question goes out anew
    // for 9.
    auto answered = [asked = WhoIsHere()](NetResult result, const Rec<ActivityTempData>& data) {
        if (asked != WhoIsHere())
            return GetActivityInfo();  // each player has a calendar of their own
        // IsLater stands first because it also arranges the next try. A refusal passes it but
        // brings no data, so the old calendar stays.
        if (!IsLater(result, s_failures, GetActivityInfo) && data)
            TakeCalendar(data->list);
    };
    Ask<ActivityTempData>("v2/Activity/index", ToJson(*Login()), NetHeaders::Token, answered);
}

// Prices and videos

namespace {
struct PriceListData {
    std::vector<Rec<PriceData>> list;
    RECORD(PriceListData, list);
};
}

void NetManager::GetPriceDataInit() {
    static int s_failures = 0;
    auto answered = [](NetResult result, const Rec<PriceListData>& data) {
        auto& prices = Platfrom::Instance().PriceList;
        if (!IsLater(result, s_failures, GetPriceDataInit) && data)
            prices.insert(prices.end(), data->list.begin(), data->list.end());
    };
    Ask<PriceListData>("v1/account/vipnew", ToJson(GetUseInfo{UserId()}), NetHeaders::Price, answered);
}

void NetManager::RequestAdData() {
    static int s_failures = 0;
    auto answered = [](NetResult result, const Rec<AdDataInfo>& data) {
        if (!IsLater(result, s_failures, RequestAdData) && data)
            Platfrom::Instance().SetAdData(*data);
    };
    Ask<AdDataInfo>("v1/AdAdjust/index", ToJson(GetUseInfo{UserId()}), NetHeaders::Device, answered);
}

namespace {
struct CummunityAnswer {
    int error = -1;
    std::vector<Rec<CummunityInfo>> data;
    RECORD(CummunityAnswer, error, data);
};
}

void NetManager::RequestCummunityData() {
    static int s_failures = 0;
    Send("/v2/message/index", "", NetHeaders::Common, [](NetResult result, const std::string& text) {
        // IsLater is false for a refusal as well, so the second test keeps a refused answer's text
        // from being read as messages.
        if (IsLater(result, s_failures, RequestCummunityData) || result != NetResult::Good)
            return;
        if (auto answer = FromJson<CummunityAnswer>(text))
            CommondInfo::cummunityInfos = answer->data;
    });
}

// Coming and going

namespace {
struct Reminding {
    int reminds = 0;
    RECORD(Reminding, reminds);
};
}

void NetManager::InitNotificationData() {
    if (IsSignedIn())
        Ask<Reminding>("v1/user/onlineOrOffline", ToJson(NoticeDataInfo{Login()->userid, 1}), NetHeaders::Token,
                       [](NetResult, const Rec<Reminding>& answer) {
                           if (answer)
                               Platfrom::Instance().reminds = answer->reminds != 0;
                       });
}

void NetManager::UploadNotificationData() {
    if (!IsSignedIn() || GameData::Instance().isOpenNotice != 1)
        return;
    NoticeDataInfo notice = GetNoticeData();
    notice.userid = UserId();
    Send("v1/user/onlineOrOffline", ToJson(notice), NetHeaders::Token, nullptr);
}

NoticeDataInfo NetManager::GetNoticeData() {
    NoticeDataInfo notice;
    GameData& game = GameData::Instance();
    const int64_t now = Clock::Now();
    auto remind = [](int& status, int64_t& time, int64_t at) {
        status = 1;
        time = at;
    };
    const PlayInfo& player = *game.playInfo;
    // The one that is growing counts with leftTime, the others with the full kTiLiSeconds. With 3
    // missing and leftTime 40 the moment is 2 * kTiLiSeconds + 40 seconds from now. A full or
    // overfull player, or one with infiniteTiliTime, gets no reminder.
    if (int missing = player.GetLimitMaxTiLi() - player.tiLi; missing > 0 && player.infiniteTiliTime == 0)
        remind(notice.first_status, notice.first_time, now + (missing - 1) * GameData::kTiLiSeconds + player.leftTime);
    if (auto worker = game.playInfoCtl.GetWorkWorkerById(0); worker && worker->leftTime > 0)
        remind(notice.third_status, notice.third_time, now + worker->leftTime);
    if (auto worker = game.playInfoCtl.GetWorkWorkerById(1); worker && worker->leftTime > 0)
        remind(notice.third_new_status, notice.third_new_time, now + worker->leftTime);
    int longest = 0;
    // The reminder is for the end of the last order: 30, 90 and 60 seconds left give now + 90.
    // Orders in another state don't count.
    for (const auto& order : game.orderInfoList)
        if (order->state == OrderInfo::inproduction)
            longest = std::max(longest, order->leftTime);
    if (longest > 0)
        remind(notice.sixth_status, notice.sixth_time, now + longest);
    NoticeDataInfo::fill(notice);
    return notice;
}

// Purchases

namespace {
struct OrderNoted {
    int userid = 0;  // for whom it counts
    RECORD(OrderNoted, userid);
};
}

void NetManager::UpdateBuyGoodsInfo(BuyGoodsInfo goodsInfo, std::function<void(NetResult, bool)> callback) {
    const bool isMarket = Platfrom::Instance().IsChinese;
    goodsInfo.userid = isMarket ? UserId() : Login() ? Login()->userid : 0;
    auto answered = [callback = std::move(callback)](NetResult result, const std::string& text) {
        // Whoever is refused for another reason, such as an old sign-in, may ask again.
        bool forged = result == NetResult::Refused && text.find("unknown order") != std::string::npos;
        const auto answer = result == NetResult::Good ? FromJson<NetAnswer<OrderNoted>>(text) : nullptr;
        const bool isOfThisPlayer = answer && answer->data && Login() && answer->data->userid == Login()->userid;
        // Only an unknown order stays Refused and is final. Every other refusal is passed on as
        // Unreachable, so that the caller can treat the receipt as still open.
        callback(result == NetResult::Refused && !forged ? NetResult::Unreachable : result, isOfThisPlayer);
    };
    Send("v1/account/add", ToJson(goodsInfo), isMarket ? NetHeaders::Market : NetHeaders::Token, answered);
}

namespace {
struct OrderList {
    std::vector<Rec<BuyGoodsInfo>> list;
    RECORD(OrderList, list);
};
}

void NetManager::GetOrders(std::function<void(const std::vector<Rec<BuyGoodsInfo>>&)> callback) {
    static int s_failures = 0;
    auto answered = [callback = std::move(callback)](NetResult result, const Rec<OrderList>& orders) {
        // Each try goes through GetOrders again and so reads the account anew. A refusal isn't
        // repeated, and the callback doesn't come then: no list is not the same as an empty one.
        if (result == NetResult::Unreachable)
            return void(Later(s_failures, [callback] { GetOrders(callback); }));
        s_failures = 0;
        if (orders)
            callback(orders->list);
    };
    Ask<OrderList>("v1/account/orders", ToJson(GetUseInfo{UserId()}), NetHeaders::Token, answered);
}
