/*
 * Changes and answers questions about the player's saved state: bag, orders, picture book,
 * costumes and the times that bonuses shorten. The bag and picture book methods change their
 * record, save it, and then dispatch an event, so that listeners find the new state. The design
 * tables ask about the player through functions that are installed at program start, while the
 * single GameData is built on first use. Call initGameData once the progress has been read, since
 * it copies the shown counters from the profile.
 */
#include "game/core/GameData.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/Currency.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Language.h"
#include "game/core/PlayerView.h"
#include "game/core/SoundManager.h"
#include "game/core/Unseen.h"
#include "game/core/rows/DressListInfo.h"
#include "game/core/rows/PlayerRows.h"

// These match the extern template declarations in the header; a new Saved type declared there
// needs its line here, or linking fails.
template class Saved<Rec<PlayInfo>>;
template class Saved<std::vector<Rec<OrderInfo>>>;
template class Saved<std::vector<Rec<TuJianRewardInfo>>>;
template class Saved<Dict<std::string, int>>;
template class Saved<Rec<MagnetInfo>>;
template class Saved<Rec<FollowData>>;

constexpr int kBuildTimeBuff = 12021;
constexpr int kTiLiSpeedBuff = 12022;
constexpr int kPictureBookRanking = 4;
constexpr int kMagnetOfferLevel = 10;

const std::vector<std::string> GameData::statuePreList = {"380", "480", "580", "680", "790", "809", "819",
                                                          "829", "839", "851", "852", "854", "856", "859"};
const std::vector<std::string> GameData::statueIds = {"390", "490", "590", "690", "800", "810", "861",
                                                      "862", "863", "864", "865", "866", "867", "868"};

// What the design tables ask about the player.
static bool AnswerTables() {
    // The functions call Instance() when a table asks, not now. Static initialisation is too early
    // to read the profile, and a value taken here would never change again.
    PlayerView& view = PlayerView::Now();
    view.roleLevel = [] { return GameData::Instance().playInfo->roleLevel; };
    view.playerLevel = [] { return GameData::Instance().playInfo->playerLevel; };
    view.functionOpen = [](int funId) { return GameData::Instance().playInfo->FunIsOpen(funId); };
    view.language = [] { return GameData::Instance().currentLanguage; };
    view.bookState = [](const std::string& itemId) {
        auto info = GameData::Instance().GetTuJianRewardInfo(itemId);
        return info ? info->state : 0;
    };
    view.openMapTypes = [] { return GameData::Instance().playInfo->openMapTypeList; };
    view.sunEnergyStep = [] { return GameData::Instance().playInfo->sunEnergyActIndex; };
    return true;
}
// The variable exists just so that its initialiser runs AnswerTables before main.
static const bool s_answers = AnswerTables();

// A document with another level is refused as a whole; what the device itself has saved is all that there is.
GameData::GameData() {
    playInfo.onRead.Add([this] {
        constexpr int kHighestLevel = 1000;  // far beyond the tables
        // A read level of 0 becomes 1, and 5000 becomes 1000.
        playInfo->playerLevel = std::clamp(playInfo->playerLevel, 1, kHighestLevel);
        Unseen(playInfo, "friends").Level(playInfo->roleLevel, int(statueIds.size()));
        playInfo->KeepPartOfLevel();
    });
}

GameData& GameData::Instance() {
    static GameData data;
    return data;
}

static bool IsRunning(const char* closeTimeKey) { return Store::Int64(closeTimeKey) > Clock::Now(); }

static int SeasonLook() {
    // Halloween is asked first, so it wins while both seasons run.
    if (IsRunning("halloweenClosetime"))
        return 2;
    return IsRunning("christmasClosetime") ? 1 : 0;
}

void GameData::initGameData() {
    guidId = Store::Int("GuideId");
    guidStep = Store::Int("GuideStep");
    SoundManager::ReadVolumes();
    Language::Recall();
    // UIInfo is a whole PlayInfo, but just the members that a Currency points to are copied.
    for (const Currency& currency : Currency::All())
        UIInfo.*currency.amount = (*playInfo).*currency.amount;
    isChristmas = SeasonLook();
    playInfo.Save();
    // Comes last, so that whoever hooks in finds settings, counters and season already set.
    Hooks::gameReady();
}

void GameData::AddMapOpenType(int mapType) {
    auto& types = playInfo->openMapTypeList;
    if (!Holds(types, mapType))
        types.push_back(mapType);
    playInfo.Save();
}

// Bag

void GameData::AddToBagDic(const std::string& itemId, int count) {
    bagDic[itemId] += count;
    bagDic.Save();
    EventManager::dispatchEvent(EventType::UPDATEBAGEINFO);
}

void GameData::RemoveFromDic(const std::string& itemId, int count) {
    if (int* held = bagDic.Find(itemId)) {
        *held -= count;
        // Taking more than is held removes the entry and leaves no debt: 3 held less 5 gives -2,
        // and the item is gone.
        if (*held < 1)
            bagDic.Remove(itemId);
    }
    bagDic.Save();
    EventManager::dispatchEvent(EventType::UPDATEBAGEINFO);
}

// Orders

template <class Test>
static Rec<OrderInfo> LastOrder(const std::vector<Rec<OrderInfo>>& orders, Test test) {
    // Searches from the back, so among several orders that fit, the one added last is returned.
    auto at = std::find_if(orders.rbegin(), orders.rend(), test);
    return at == orders.rend() ? nullptr : *at;
}

Rec<OrderInfo> GameData::GetOrderByRoleId(const std::string& roleId) const {
    return LastOrder(orderInfoList, [&](const auto& order) { return order->roleId == roleId; });
}

Rec<OrderInfo> GameData::GetOrderInfoByOrderId(int orderId) const {
    return LastOrder(orderInfoList, [&](const auto& order) { return order->orderId == orderId; });
}

int GameData::GetOrderLen() const {
    int count = 0;
    // Counts role levels, not list entries: each level adds at most 1, for the latest order of its
    // role, and orders in state incd don't count.
    for (int level = 1; level <= playInfo->roleLevel; ++level) {
        auto order = GetOrderByRoleId(CommonUtils::GetRoleItemIdByRoleLv(level));
        count += order && order->state != OrderInfo::incd;
    }
    return count;
}

void GameData::RemoveFromOrderList(const Rec<OrderInfo>& info) {
    std::erase(orderInfoList, info);
    orderInfoList.Save();
}

void GameData::UpdateOrderInfoList(const Rec<OrderInfo>& info, const std::string& roleId) {
    if (!info)
        return;
    bool replaced = false;
    // Goes on after a match: if the role has several entries, all of them become this record.
    for (auto& order : orderInfoList) {
        if (order->roleId != roleId)
            continue;
        order = info;
        replaced = true;
    }
    if (!replaced)
        orderInfoList.push_back(info);
    orderInfoList.Save();
}

// Picture book

Rec<TuJianRewardInfo> GameData::GetTuJianRewardInfo(const std::string& itemId) const {
    return First(tujianRewardList, [&](const auto& info) { return info->itemId == itemId; });
}

std::vector<int> GameData::GetTujianIdList() const {
    std::vector<int> ids;
    for (const auto& info : tujianRewardList)
        ids.push_back(ToInt(info->itemId));
    return ids;
}

void GameData::updateTuJianReward(const std::string& itemId, int state, Vec3 position) {
    auto info = GetTuJianRewardInfo(itemId);
    // State 2 is final, and setting the same state again neither saves nor dispatches.
    if (info && (info->state == 2 || info->state == state))
        return;
    if (info)
        info->state = state;
    else
        tujianRewardList.push_back(std::make_shared<TuJianRewardInfo>(TuJianRewardInfo{itemId, state}));
    tujianRewardList.Save();
    // info is still null for an item that was just added, so the activity event and the ranking
    // follow only its first entry, not a later change of state.
    if (!info) {
        EventManager::dispatchEvent(EventType::ACTIVITYITEMEVENT, std::pair<int, Vec3>(ToInt(itemId), position));
        Hooks::rankingChanged(kPictureBookRanking);
    }
    EventManager::dispatchEvent(EventType::UPDATEATLASREWARDEVENT, "additem");
}

// Roles

bool GameData::HasDress(int roleId) const {
    return std::ranges::any_of(PlayerRows::GetDressListInfoByRoleId(roleId),
                               [this](const auto& row) { return playInfo->HasDressId(row->dressId); });
}

void GameData::AddRoleDress(int dressId, int roleId) {
    auto info = playInfo->GetRoleDressInfo(roleId);
    if (!info) {
        info = std::make_shared<RoleDressInfo>(RoleDressInfo{roleId});
        playInfo->AddRoleDressInfo(info);
    }
    info->dressId = dressId;
}

int GameData::GetRoleLevel(int roleId) {
    // The place in this list is the level: 10 gives 0, 50 gives 4, 59 gives 13, and an id that
    // isn't listed gives -1. Inserting a role shifts the levels of those behind it.
    static const std::vector<int> roles = {10, 20, 30, 40, 50, 51, 52, 53, 54, 55, 56, 57, 58, 59};
    auto at = std::find(roles.begin(), roles.end(), roleId);
    return at == roles.end() ? -1 : int(at - roles.begin());
}

// Time

// Always whole steps of 5 seconds.
int GameData::GetBuildTime(int needTime) const {
    // The cuts multiply: 100 seconds with the offer are 80, with the pass as well 60. The result
    // is rounded down, so 47 gives 45 and anything below 5 gives 0.
    float time = float(needTime);
    if (isOpenReduceBuild == 1)
        time *= 0.8f;
    if (Hooks::passCutsBuildTime())
        time *= 0.75f;
    float left = 1 - Hooks::petBuff(kBuildTimeBuff);
    // A pet buff of exactly 1 is passed over: the time stays as the offer and the pass have left
    // it instead of falling to 0.
    if (left != 0)
        time *= left;
    return int(time / 5) * 5;
}

int GameData::GetTiliLeftTime() const {
    // Bonuses add up as speed, and the time is divided by it: the offer alone gives 180 / 1.25 =
    // 144 seconds, with a pet buff of 0.25 it is 180 / 1.5 = 120. The result never falls below 1.
    float speed = 1 + Hooks::petBuff(kTiLiSpeedBuff) + (isOpenSpeedupTili == 1 ? 0.25f : 0);
    return std::max(1, int(kTiLiSeconds / speed));
}

bool GameData::IsInSpeedUpState() const { return isOpenSpeedupTili == 1 || Hooks::petBuff(kTiLiSpeedBuff) > 0; }

bool GameData::AutoPopMagnetBuy() const {
    // magnetInfo may be empty, because its slot is declared with WhenMissing::Skip, so it is
    // tested before use.
    return playInfo->playerLevel >= kMagnetOfferLevel && magnetInfo && magnetInfo->AutoPopBuyPanel();
}
