/*
 * Counts the stamina spent on the main map as points, and offers the gifts that a table sets
 * against them. The event comes in two kinds, for two days or for one. Prepare stores the kind in
 * the run, and both the length and the choice of table rows follow from it, so it has to be set
 * before either is asked for.
 */
#include "game/events/spending/TiLiActivity.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/calendar/EventItems.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/spending/TiLiSuns.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

static Table<TiLiConfigInfo> s_gifts("tiliConfigList", "acitivtyExcel");

static const bool s_model = Models::Add<TiLiActivity>();
static const bool s_opener = DialogManager::Add("OpenTiLiActivityDlg", {
    .layout = "TiLiActivityDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

TiLiActivity& TiLiActivity::Instance() {
    static TiLiActivity event;
    return event;
}

TiLiActivity::TiLiActivity()
    : TrackEvent({.order = 27, .ids = {kTwoDays, kOneDay}, .dialog = "OpenTiLiActivityDlg", .popup = 3000, .gift = Tells::Each,
                  .button = "tiliactivitybtn", .place = 27, .begins = EventType::OPENTILIACTIVITYEVENT,
                  .ends = EventType::CLOSETILIACTIVITYEVENT},
                 "tiliactivityinfo", {42, "tiLiActivityInfo"}) {
    Hooks::tiLiSpent.Add(MapKind::Main, [this](int stamina) { AddPoints(stamina); });
    EventItems::StaminaRises(27, "tiLiActivityTili", MapKind::Main, [this] { return IsOpen() && !AllTaken(); });
}

int64_t TiLiActivity::Length() const { return run->activityId == kTwoDays ? 2 * Clock::kDay : Clock::kDay; }

int64_t TiLiActivity::WindowOf(int id) const { return id == kTwoDays ? 154800 : 75600; }

void TiLiActivity::Prepare(const ActivityServerInfo& entry) { run->activityId = entry.activity_number; }

std::vector<GiftTrack::Gift> TiLiActivity::OwnGifts() const {
    std::vector<Gift> gifts;
    // Without a run no row passes, and the list stays empty.
    for (const auto& row : s_gifts.Rows())
        if (run && row->activityId == run->activityId) {
            std::string reward = ForSeason(row->rewardList);
            // For a sun the text is a plain number of minutes: "30" becomes 30 of kSun, which
            // TiLiSuns adds as one sun of 30 minutes. Other rows are read as items.
            gifts.push_back({row->needTiLi, row->rewardType == TiLiConfigInfo::Sun
                                                ? std::vector<ItemReawrdInfo>{{TiLiSuns::kSun, ToInt(reward)}}
                                                : ParseRewards(reward)});
        }
    return gifts;
}

// With the first gift a sun rises; whoever takes it is told what that brings.
void TiLiActivity::Take(const Gift& gift) {
    constexpr const char* kAbout = "TiLiSunActivityDlg";
    TrackEvent::Take(gift);
    // The first gift is known by the stamina it needs. IsOpen() is asked before Gifts(), since
    // front() must not meet an empty list.
    if (IsOpen() && gift.needed == Gifts().front().needed)
        PopupQueue::OpenDiaogByName(kAbout, 0, [] { return DialogManager::Open(kAbout); });
    // The button shows only while gifts are left, so it has to be looked at again after each one.
    SideButtons::Update();
}
