/*
 * Runs a repeating cycle of stages, each with free and paid gifts that open as its things are
 * made. TakeUp turns the calendar's start and list of days into the current stage, and Begin saves
 * it. AddSeasonReward notes a new thing, StateOf tells from these notes which gifts are open, and
 * Take notes what is handed over. They share seasonInfo, where a startTime of 0 means that no
 * stage runs. PayRest has to come before Forget, which drops the notes that it reads.
 */
#include "game/shop/passes/Season.h"

#include <algorithm>
#include <numeric>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/calendar/PassTrack.h"
#include "game/core/Calendar.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/SeasonRewardInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/net/Purchases.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/core/rows/SeasonRows.h"

constexpr int64_t kEver = 36500 * Clock::kDay;  // a season can be joined at any time
constexpr int kStages = 7, kLongest = 366;

static const bool s_model = Models::Add<Season>();
static const bool s_pass = Purchases::AddOffer("seasonPass", [](const std::string&) { Season::Instance().BuyPass(); });
static std::string AvatarOf(int stage) { return "touxiang_jijie" + ToText(stage); }
static const bool s_avatars = [] {
    for (int stage = 1; stage <= kStages; ++stage)
        Rewards::AddCurrency(Season::kAvatars + stage, [=](int) { HeadModel::Instance().AddInfoToList(AvatarOf(stage)); });
    return true;
}();

// Stages

void SeasonInfo::AfterLoad() {
    for (int& days : stageList)
        days = std::clamp(days, 0, kLongest);
    getDailyTime = std::clamp(getDailyTime, 0, kLongest + 1);
    // The stage may outlive its list, because Forget keeps the one and drops the other. Only a
    // stage within the list can run; otherwise startTime becomes 0, so that Length doesn't look
    // past the end.
    stage = std::clamp(stage, 0, std::max(kStages, int(stageList.size())));
    if (stage < 1 || stage > int(stageList.size()))
        startTime = 0;
}

// Needs a stage that runs, which OpenTime checks first. With stages of 30 days, stage 3 began 60
// days after startTime.
int64_t SeasonInfo::Began() const {
    return startTime + Clock::kDay * std::accumulate(stageList.begin(), stageList.begin() + std::max(0, stage - 1), int64_t(0));
}

int64_t SeasonInfo::Length() const { return startTime ? stageList.at(size_t(stage - 1)) * Clock::kDay : 0; }

// The last stage is followed by the first one again.
bool SeasonInfo::TakeUp(int64_t start, const std::string& days) {
    stageList.clear();
    for (const std::string& length : Split(days, ','))
        stageList.push_back(std::clamp(ToInt(length), 0, kLongest));
    cycleDay = std::accumulate(stageList.begin(), stageList.end(), 0);
    if (cycleDay == 0 || Clock::Now() < start)
        return false;
    // Skips the whole cycles that have passed. With 30,30,30 and a start 220 days ago, two cycles
    // make 180 days, so startTime lies 40 days back.
    startTime = start + (Clock::Now() - start) / (cycleDay * Clock::kDay) * cycleDay * Clock::kDay;
    int64_t end = startTime;
    // In the same example stage 1 ended after 30 days and stage 2 ends after 60, so 20 days are
    // left. A stage of 0 days is passed over, as its end is already reached.
    for (stage = 1; (end += stageList[size_t(stage - 1)] * Clock::kDay) <= Clock::Now(); ++stage) {
    }
    stageLeftTime = int(end - Clock::Now());
    return true;
}

constexpr int kTrialDays = 3;

static std::string DaysOf(const ActivityServerInfo& entry) {
    return entry.activity_number == Season::kTrial ? ToText(kTrialDays) : entry.activity_param;
}

bool Season::HasStageNow() {
    // The season goes before the trial: once it has begun, it alone decides. The stage is worked
    // out in a throwaway SeasonInfo, so the saved one stays as it is.
    for (int id : {Season::kId, Season::kTrial})
        if (int64_t start = Calendar::Begun(id, kEver))
            return SeasonInfo().TakeUp(start, DaysOf(*Calendar::Find(id)));
    return false;
}

Season& Season::Instance() {
    static Season season;
    return season;
}

Season::Season()
    : TimedEvent({.order = 201, .ids = {kId, kTrial}, .level = kFirstLevel, .inStages = true, .mayBegin = HasStageNow, .dialog = "OpenSeasonDlg",
                  .popup = 33, .farewell = true, .button = "seasonbtn", .place = 201}) {
    // Looks up the record at each call, since Forget puts a new one in its place.
    PlayerView::Now().seasonStage = [this] { return seasonInfo->stage; };
    ItemCreateManager::arrived.Add(kId, {Came::Made, Came::Built, Came::Dropped},
                                   [this](const ItemInfo& info, Object*) { AddSeasonReward(info); });
    ItemPrefaScript::buildTime.Add(kId, this, [this](const ItemPrefaScript& site, int& seconds) {
        if (HasPass() && site.Info()->kindType == ItemInfo::Seasonal)
            seconds = CommonUtils::GetReduceSeasonTime(seconds);
    });
}

int64_t Season::WindowOf(int id) const { return id == kTrial ? kTrialDays * Clock::kDay : kEver; }

void Season::MoveStart(int64_t now) {
    // startTime belongs to the cycle, OpenTime to the stage. Moving by the difference lets the
    // stage begin now: if stage 2 of 30-day stages began 10 days ago, startTime goes from 40 to 30
    // days back.
    seasonInfo->startTime += now - OpenTime();
    seasonInfo.Save();
}

void Season::Begin(int64_t start, const ActivityServerInfo& entry) {
    SeasonInfo& info = *seasonInfo;
    info.TakeUp(start, DaysOf(entry));
    AddOnce(info.openSeasonIds, info.stage);
    // Noted at the start, so that winning the avatar during this stage doesn't turn its own gift
    // into a royal box.
    info.hadAvatar = HeadModel::Instance().stateInfo->IsInHeardList(AvatarOf(info.stage));
    info.isBuyQuan = PassTrack::TakeOwedPass(kId);
    seasonInfo.Save();
}

// The garden at sea changes its clothes.
void Season::Begun() { EventManager::dispatchEvent(EventType::UPDATESEASONREDSTATE); }

// What was made and bought holds for one stage. Whoever bought the pass in a trial has it in the season after it, too.
void Season::Forget() {
    if (HasPass() && seasonInfo->stageList == std::vector{kTrialDays})
        PassTrack::OwePass(kId);
    auto next = std::make_shared<SeasonInfo>();
    next->stage = seasonInfo->stage;
    next->openSeasonIds = seasonInfo->openSeasonIds;
    seasonInfo = next;
    seasonInfo.Save();
    PopupQueue::AskFor({kEnded, next->stage}, PopupQueue::kOver);
}

// Things

// One that was built while the player was away counts until they have seen how the season ended.
void Season::AddSeasonReward(const ItemInfo& item) {
    SeasonInfo& info = *seasonInfo;
    // Stage 3 takes only things of family 43, and a second one of the same kind brings no stamina.
    if (!HasRun() || item.kindType != ItemInfo::Seasonal || ToInt(item.itemType) != kFamilies + info.stage
        || Holds(info.seasonRewardList, item.itemId))
        return;
    info.seasonRewardList.push_back(item.itemId);
    SaveGifts();
    Rewards::Grant({{ItemIds::kStamina, StaminaFor(item.itemId)}});
    PopupQueue::AskFor({kMade, ToInt(item.itemId)});
}

// Five chests in a row share a stage: 2401 to 2405 give 1, 2407 gives 6 / 5 + 1 = 2, and 2435
// gives 7.
int Season::StageOfChest(int itemId) { return itemId < kFirstChest || itemId > kLastChest ? 0 : (itemId - kFirstChest) / kChests + 1; }

Rec<SeasonRewardInfo> Season::Row() const { return SeasonRows::GetSeasonRewardList(seasonInfo->stage); }

int Season::StaminaFor(const std::string& thing) const {
    Rec<SeasonRewardInfo> row = Row();
    // A thing and its stamina stand at the same place in two lists. One that isn't found lands at
    // the end of itemList, which gives 0 if rewardList is no longer than that.
    auto at = row ? std::ranges::find(row->itemList, thing) - row->itemList.begin() : 0;
    return row && at < std::ssize(row->rewardList) ? ToInt(row->rewardList[size_t(at)]) : 0;
}

std::pair<int, int> Season::Goal() const {
    Rec<SeasonRewardInfo> row = Row();
    return row && HasRun() ? std::pair(ThingsMade(), int(row->itemList.size())) : std::pair(0, 0);
}

// Gifts

// Its avatar is the finest gift. Who has it already gets a royal box.
std::vector<Season::Column> Season::Columns() const {
    Rec<SeasonRewardInfo> row = HasRun() ? Row() : nullptr;
    if (!row)
        return {};
    auto free = Rewards::Read(row->freeReward + ";" + row->freeRewards);
    auto paid = Rewards::Read(row->dailyPay + ";" + row->payRewards);
    paid.at(0).itemNum = DailyShown();
    paid.push_back({seasonInfo->hadAvatar ? ItemIds::kRoyalBox : kAvatars + seasonInfo->stage, 1});
    std::vector<Column> columns;
    // Column 0 needs no thing, and column i opens with itemList[i - 1], so there is at most one
    // column more than things. Paid gifts may run out earlier and leave their side empty.
    for (size_t i = 0; i < free.size() && i <= row->itemList.size(); ++i) {
        int level = int(i) + 1;
        columns.push_back({i ? row->itemList[i - 1] : "", Replaced::Or({free[i]}, kId, level),
                           i < paid.size() ? Replaced::Or({paid[i]}, kId, level, true) : std::vector<ItemReawrdInfo>()});
    }
    return columns;
}

int Season::DaysEarned() const {
    Rec<SeasonRewardInfo> row = Row();
    auto daily = row ? Rewards::Read(row->dailyPay) : std::vector<ItemReawrdInfo>();
    int64_t days = Length() / Clock::kDay;
    // With 30 days and an itemNum of 1, the second day has 28 whole days left and gives 30 - 1 -
    // 28 + 1 = 2. The max catches the first moment, when all 30 are left.
    return daily.empty() ? 0 : int(std::max<int64_t>(0, days - 1 - LeftTime() / Clock::kDay)) + daily.front().itemNum;
}

int Season::DailyGifts() const { return DaysEarned() - seasonInfo->getDailyTime; }

int Season::DailyShown() const { return std::max(1, DailyGifts()); }

RewardCell::State Season::StateOf(int column, bool paid) const {
    const SeasonInfo& info = *seasonInfo;
    if (paid && !HasPass())
        return RewardCell::Locked;
    // Goes by the count of days, not by the list, where Take puts column 0 as well: a new day
    // makes it ready again.
    if (column == 0 && paid)
        return DailyGifts() > 0 ? RewardCell::Ready : RewardCell::Taken;
    if (Holds(paid ? info.getVipRewardList : info.getFreeRewardList, column))
        return RewardCell::Taken;
    Rec<SeasonRewardInfo> row = Row();
    bool open = column == 0 || (row && Holds(info.seasonRewardList, row->itemList.at(size_t(column - 1))));
    return open ? RewardCell::Ready : RewardCell::Waiting;
}

bool Season::HasReward() const {
    int columns = int(Columns().size());
    for (int column = 0; column < columns; ++column)
        if (StateOf(column, false) == RewardCell::Ready || StateOf(column, true) == RewardCell::Ready)
            return true;
    return false;
}

void Season::Take(int column, bool paid, int daily) {
    if (column == 0 && paid)
        seasonInfo->getDailyTime += daily;
    AddOnce(paid ? seasonInfo->getVipRewardList : seasonInfo->getFreeRewardList, column);
    SaveGifts();
}

void Season::SaveGifts() {
    seasonInfo.Save();
    GiftTrack::changed();
    SideButtons::Update();
}

void Season::PayRest() {
    // Read before the first Take, while the daily amount still tells how many wait. Afterwards
    // DailyShown would give 1.
    auto columns = Columns();
    std::vector<ItemReawrdInfo> rest;
    for (int column = 0; column < int(columns.size()); ++column)
        for (bool paid : {false, true})
            if (StateOf(column, paid) == RewardCell::Ready) {
                const Column& gifts = columns[size_t(column)];
                std::ranges::copy(paid ? gifts.paid : gifts.free, std::back_inserter(rest));
                Take(column, paid, DailyGifts());
            }
    Rewards::Grant(rest);
    Rewards::Fly(rest, View::ShownNow().Centre());
}

// One that comes too late, or once more, is for the next season. Until the player has seen how one ended, it isn't too late.
void Season::BuyPass() {
    if (!HasRun() || HasPass())
        return PassTrack::OwePass(kId);
    seasonInfo->isBuyQuan = 1;
    SaveGifts();
}
