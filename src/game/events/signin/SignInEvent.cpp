/*
 * Keeps how many gifts were taken and when the last one was, and derives each drawer's state from
 * that. The count is also the index of the next gift, which is ready when the event is open and
 * nothing was taken today. Claim raises the count, gives the reward, saves, and then tells the
 * listeners. The run is kept when the event is over, and as a new one may begin only without a
 * run, it doesn't come twice.
 */
#include "game/events/signin/SignInEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/LocalTime.h"
#include "game/core/Models.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

constexpr int kStoryBefore = 190;

static const bool s_model = Models::Add<SignInEvent>();

SignInEvent& SignInEvent::Instance() {
    static SignInEvent event;
    return event;
}

SignInEvent::SignInEvent()
    : EventOf({.length = 10 * Clock::kDay, .level = 2,
               .mayBegin = [this] { return !run && Holds(GameData::Instance().playInfo->storyList, kStoryBefore); },
               .dialog = "OpenSignInDlg", .popup = 50, .gift = Tells::Each, .button = "signInBtn", .place = 100,
               .begins = EventType::OPENSIGNINACTEVENT},
              "signindata", {83, "signInData"}) {
    run.onRead.Add([this] {
        // A stored count is brought back into 0 to 7, because it serves as an index of days.
        if (run)
            run->getRewardTimes = std::clamp(run->getRewardTimes, 0, kDays);
    });
}

void SignInEvent::Prepare(const ActivityServerInfo&) { run->openTime = LocalTime::AtHour(0); }

// There is something to take from the first day on.
void SignInEvent::ShowPopup() const { PopupQueue::AskFor({GetPlan().popup, GetPlan().popup}, PopupQueue::kOver); }

void SignInEvent::Forget() {
    run->openTime = kPast;
    run.Save();
}

// Expects a day from 0 to 5; the callers deal with the last day before they come here.
ItemReawrdInfo SignInEvent::RewardOf(int day) {
    static const ItemReawrdInfo kRewards[kLast] = {{1730, 1}, {ItemIds::kStamina, 80}, {ItemIds::kLuckyChest, 1},
                                                   {ItemIds::kStamina, 100}, {ItemIds::kGems, 100}, {ItemIds::kStamina, 150}};
    return kRewards[day];
}

RewardCell::State SignInEvent::StateOf(int day) const {
    if (run && day < run->getRewardTimes)
        return RewardCell::Taken;
    return IsOpen() && day == run->getRewardTimes && !CommonUtils::HasComeToday(run->lastGetTime) ? RewardCell::Ready : RewardCell::Waiting;
}

bool SignInEvent::WaitsToday() const { return run && run->getRewardTimes < kDays && StateOf(run->getRewardTimes) == RewardCell::Ready; }

bool SignInEvent::IsInReach(int day) const {
    const int64_t mornings = LeftTime() / Clock::kDay;  // after today's
    // With two and a half days left there are 2 mornings. If three gifts are taken and today's
    // waits, day - 3 must be below 3, so days 3 to 5 can still be had and day 6 can't.
    return day - Taken() < mornings + WaitsToday();
}

bool SignInEvent::Claim(int day) {
    if (day >= kDays || StateOf(day) != RewardCell::Ready)
        return false;
    ++run->getRewardTimes;
    run->lastGetTime = Clock::Now();
    if (day == kLast)
        GiveCostume();
    else
        Rewards::Grant({RewardOf(day)});
    run.Save();
    EventManager::dispatchEvent(EventType::UPDATESIGNINREDEVENT);
    return true;
}

void SignInEvent::GiveCostume() {
    auto& player = GameData::Instance().playInfo;
    player->AddDressId(kCostume);
    player.Save();
    HeadModel::Instance().AddInfoToList(kAvatar);
    // Eleven days back is more than the event's ten, so it is over at once. Claim saves the run
    // afterwards, and this change with it.
    run->openTime = Clock::Now() - 11 * Clock::kDay;
}
