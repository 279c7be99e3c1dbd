/*
 * Keeps the night's record and changes it: tickets come in through handed-in items, and Draw turns
 * each into a lantern's prize, a step of the swan and points. The lanterns themselves are handled
 * by a Lanterns object that Hanging builds afresh around references to the record, so its changes
 * land in the run directly. When a stored run is read, Mend makes sure that its lanterns can be
 * used.
 */
#include "game/events/lanterns/LotteryDrawEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "game/calendar/EventItems.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/Rewards.h"

static Table<PassLevel> s_levels("lotteryDrawLevelList", "acitivtyExcel");
static Table<LotteryDrawRewardInfo> s_flowers("lotteryDrawRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<LotteryDrawEvent>();
// Both tales end with something that gives presents.
static const bool s_class = ItemCreateManager::items.OfIds({"12528", "12538"}, Use<HourLimitItem>);

LotteryDrawEvent& LotteryDrawEvent::Instance() {
    static LotteryDrawEvent event;
    return event;
}

LotteryDrawEvent::LotteryDrawEvent()
    : PassEvent({.order = 57, .ids = {kId}, .length = Clock::kDay, .window = 75600, .dialog = "OpenLotteryDrawDlg", .popup = 70,
                 .story = 3950, .gift = Tells::First, .rest = "LotteryDrawEndDlg", .button = "lotteryDrawBtn", .place = 57,
                 .removed = {kStalls, kWishes}, .changed = {"271", "272"},
                 .undelivered = {"12502", "12503", "12504", "12505", "12506", "12507"}},
                "lotterydrawdata", {101, "lotteryDrawData"}) {
    run.onRead.Add([this] { Mend(); });
    EventItems::HandIn({kLantern, ToText(kTicket)}, [this](const std::string&) { return IsOpen(); }, [this](const std::string&) { AddQuanNum(1); });
    EventItems::Explain({"271"}, "LotteryDrawShowDlg", 0);
    EventItems::Explain({"272"}, "LotteryDrawShowDlg", 3);
}

const std::vector<Rec<PassLevel>>& LotteryDrawEvent::Levels() const { return s_levels.Rows(); }
const std::vector<Rec<LotteryDrawRewardInfo>>& LotteryDrawEvent::Flowers() { return s_flowers.Rows(); }

void LotteryDrawEvent::Prepare(const ActivityServerInfo&) {
    run->quanNum = 1;
    // The route must be known before the lanterns are hung, because HangNew swaps the wishes by
    // it.
    run->curXianlu = ChooseRoute();
    Hanging().HangNew();
}

void LotteryDrawEvent::Mend() {
    constexpr int kMost = 1000;  // sets, in a night
    if (!run)
        return;
    // Hanging dereferences the row, so there has to be one before IsWhole can look at it.
    if (!run->quanInfo)
        run->quanInfo = std::make_shared<LotteryDrawQuanInfo>();
    if (Hanging().IsWhole())
        return;
    // HangNew counts up first, so one step back brings the same set again: 3 becomes 2 and then 3.
    // The clamp keeps a broken number within reach, and a level of 0 ends at 1.
    run->level = std::clamp(run->level - 1, 0, kMost);
    Hanging().HangNew();
}

// The first tale that hasn't been told to its end; who knows both hears them in turn.
int LotteryDrawEvent::ChooseRoute() {
    constexpr const char* kLast = "lotteryDrawline";
    auto known = [](const char* item) { return PlayerView::Now().bookState(item) != 0; };
    // With only the first tale known it is the second's turn. With both known, a last route of 0
    // gives 1 and a last route of 1 gives 0; with none known it is 0.
    bool second = known("12528") && (!known("12538") || Store::Int(kLast) == 0);
    int route = second ? 1 : 0;
    Store::SetInt(kLast, route);
    return route;
}

void LotteryDrawEvent::LeadIn() { EventItems::LeadBackTo(kStall); }
void LotteryDrawEvent::Find() {
    if (IsOpen())
        WhatHelps{.taken = {ToText(kTicket), kLantern}, .stand = kStall, .isAsked = false}.Find();
}
void LotteryDrawEvent::BoardStands() { EventItems::Restore(kStall); }

// All lanterns that were freed rise over the land once more, each in its colour.
void LotteryDrawEvent::Ending() {
    PassEvent::Ending();
    static constexpr const char* kLanterns[] = {"skyLanternRed", "skyLanternRose", "skyLanternGold", "skyLanternTeal"};
    constexpr int kMost = 60;  // whatever a damaged record says
    Rect view = View::ShownNow();
    for (int i = 0; i < std::min(run->usedQuan, kMost); ++i)
        EventItems::ShowEffect(kLanterns[i % 4], {Random::Range(view.x, view.x + view.w), view.y + Random::Range(-0.6f * view.h, 0.4f * view.h)});
}

void LotteryDrawEvent::AddQuanNum(int tickets) {
    run->quanNum += tickets;
    SaveTrack();
}

LotteryDrawEvent::Drawn LotteryDrawEvent::Draw() {
    constexpr int kPoints = 2;
    if (!IsOpen() || run->quanNum < 1)
        return {};
    Drawn drawn{Hanging().Free()};
    // Read before new lanterns may be hung, since they replace the row from which the prize comes.
    drawn.prize = {Hanging().PrizeOf(drawn.lantern)};
    --run->quanNum;
    // Swim compares this number with the flowers, so it has to rise before.
    ++run->usedQuan;
    // Hung at once, so the saved record doesn't hold an empty pool, which Mend would take for
    // damage.
    if (run->rewardPool.empty())
        Hanging().HangNew();
    drawn.flower = Swim();
    run.Save();
    Rewards::Grant(drawn.prize);
    Rewards::Grant(drawn.flower);
    AddPoints(kPoints);
    return drawn;
}

std::vector<ItemReawrdInfo> LotteryDrawEvent::Swim() {
    std::vector<ItemReawrdInfo> found;
    // A flower at 5 is due from the fifth ticket on. Its number is noted in the record as it
    // gives, so it gives once, and one that was passed over earlier is still caught up here.
    for (const Rec<LotteryDrawRewardInfo>& flower : Flowers())
        if (run->usedQuan >= flower->reward && AddOnce(run->getRewardList, flower->reward))
            std::ranges::copy(GiftTrack::ParseRewards(GiftTrack::ForSeason(flower->rewardList)), std::back_inserter(found));
    return found;
}
