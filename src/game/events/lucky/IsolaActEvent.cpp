/*
 * Sets up the lagoon event: its plan, its tables of gifts and steps, and the way tickets come in.
 * While the event is open, each ticket handed in goes to AddTickets, and Find leads the player to
 * more. Arrive gives the frame for the finished trail, and StartOver clears the progress for
 * another round.
 */
#include "game/events/lucky/IsolaActEvent.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/core/GameData.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"

static Table<ChosenGiftRow> s_gifts("isolaActLevelList", "acitivtyExcel");
static Table<TrailStep> s_steps("isolaActRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<IsolaActEvent>();
constexpr const char* kIsland = "10528";
// It gives presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({kIsland}, Use<HourLimitItem>);

IsolaActEvent& IsolaActEvent::Instance() {
    static IsolaActEvent event;
    return event;
}

// Once in a player's life
static void PointAtFirst(Object& ticket) {
    constexpr const char* kPointed = "isolaItemGuid";
    if (Store::Int(kPointed) != 0)
        return;
    // From here on later tickets return above, in later runs of the event too, since this key is
    // kept apart from the run.
    Store::SetInt(kPointed, 2);
    EventItems::PointOut(&ticket);
}

IsolaActEvent::IsolaActEvent()
    : TrackEvent({.order = 37, .ids = {kId}, .length = 2 * Clock::kDay, .window = 129600, .needsCell = true, .notDuring = {kFire},
                  .dialog = "OpenIsolaActDlg", .popup = 32, .story = 3630, .gift = Tells::First, .farewell = true, .rest = "IsolaActEndDlg", .button = "isolaActBtn", .place = 37,
                  .figure = "isolaActNpc", .removed = {"82"}, .changed = {"83"}, .begins = EventType::OPENISOLAACTEVENT,
                  .ends = EventType::CLOSEISOLAACTEVENT},
                 "isolaactinfo", {56, "isolaActInfo"}) {
    EventItems::HandIn({kTicket}, [this](const std::string&) { return IsOpen(); }, [this](const std::string&) { AddTickets(1); });
    // What still lies in chests is worth something only now.
    ItemCreateManager::ofUse["83"] = [this] { return IsOpen(); };
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object* item) {
        // Checked at each arrival, since the hook is registered once in the constructor and stays
        // in place between events.
        if (IsOpen() && info.itemId == kTicket)
            PointAtFirst(*item);
    });
}

std::vector<GiftTrack::Gift> IsolaActEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

// The trail

void IsolaActEvent::LeadIn() { EventItems::LeadBackTo(kIdol); }
// Tickets are looked for only while the event is open, since that is the only time they can be
// handed in.
void IsolaActEvent::Find() {
    if (IsOpen())
        WhatHelps{.taken = {kTicket}, .missing = {kIsland}, .stand = kIdol}.Find();
}
void IsolaActEvent::BoardStands() { EventItems::Restore(kIdol); }

std::vector<Rec<TrailStep>> IsolaActEvent::Steps() const { return s_steps.Rows(); }

// Who reaches the end gets a frame for the avatar, once.
std::vector<ItemReawrdInfo> IsolaActEvent::Arrive() {
    // Whoever walks the trail again already owns the frame, so a second round ends here without
    // one.
    if (HeadModel::Instance().IsHasKuang(kFrame))
        return {};
    run->finalyRewardId = ToText(kFrame);
    // The frame goes through its own panel and not through the returned list, which is empty in
    // both cases.
    DialogManager::Open<GetHeadPanel>("IsolaActFrame")->OpenPanel(kFrame);
    return {};
}

void IsolaActEvent::StartOver() {
    // Only this list is cleared here; tickets and points aren't touched.
    run->getChangePro.clear();
    SaveTrack();
}
