/*
 * Runs a one-day event around a stand on the map that is followed by a better one whenever it is
 * used up. The id of the current stand is kept in the run: Prepare sets it, ChangeCaijiItem raises
 * it, and Find, LeadIn and BoardStands pass it on as text. Callbacks added in the constructor
 * correct a loaded run, label the stands and name the successor.
 */
#include "game/events/fireworks/FireworksEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Strings.h"
#include "game/calendar/EventItems.h"
#include "game/core/Decimal.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/events/WhatHelps.h"
#include "game/land/KanFaItem.h"

static Table<GiftRow> s_gifts("fireworksLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<FireworksEvent>();

FireworksEvent& FireworksEvent::Instance() {
    static FireworksEvent event;
    return event;
}

FireworksEvent::FireworksEvent()
    : TrackEvent({.order = 29, .ids = {kId}, .length = Clock::kDay, .window = 75600, .needsCell = true, .dialog = "OpenFireworksDlg",
                  .popup = 20, .gift = Tells::Each, .button = "fireworksbtn", .place = 29, .removed = {kStands}, .changed = {kRockets},
                  .begins = EventType::OPENFIREWORKS, .ends = EventType::CLOSEFIREWORKS},
                 "fireworksinfo", {41, "fireworksInfo"}) {
    run.onRead.Add([this] {
        // An id outside 2280 to 2284 is pulled to the nearer end.
        if (run)
            run->caiJiItemId = std::clamp(run->caiJiItemId, kFirstStand, kLastStand);
    });
    // Better stands give more rockets for the same stamina.
    KanFaItem::badge.Add([](const KanFaItem& item) -> std::string {
        constexpr int kStage = 112;
        static constexpr const char* kWorth[] = {"1.0", "1.25", "1.5", "1.75", "2"};
        // Stand 2282 gives index 2, so its badge shows stage 3 and x1.5; other items give -1 and
        // no badge.
        int stand = item.Info()->itemType == kStands ? ToInt(item.Info()->itemId) - kFirstStand : -1;
        if (stand < 0 || stand >= int(std::size(kWorth)))
            return "";
        return Texts::Of(kStage) + " " + ToText(stand + 1) + "  x" + Decimal(kWorth[stand]);
    });
    KanFaItem::usedUp.Add([this](const KanFaItem& item, std::string& next) {
        if (item.Info()->itemType != kStands || !IsOpen())
            return;
        // The step comes first, as next is read from the run; map and run then agree.
        ChangeCaijiItem();
        next = ToText(run->caiJiItemId);
    });
}

std::vector<GiftTrack::Gift> FireworksEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

void FireworksEvent::Prepare(const ActivityServerInfo&) {
    run->caiJiItemId = kFirstStand;
    LogInfo("kaiyanhua");
}

void FireworksEvent::LeadIn() { EventItems::LeadBackTo(ToText(run->caiJiItemId)); }
void FireworksEvent::Find() { WhatHelps{.taken = {kBest}, .stand = ToText(run->caiJiItemId)}.Find(); }
void FireworksEvent::BoardStands() { EventItems::Restore(ToText(run->caiJiItemId)); }

void FireworksEvent::ChangeCaijiItem() {
    // After the last stand the same one follows: 2284 + 1 is clamped back to 2284.
    run->caiJiItemId = std::clamp(run->caiJiItemId + 1, kFirstStand, kLastStand);
    run.Save();
}
