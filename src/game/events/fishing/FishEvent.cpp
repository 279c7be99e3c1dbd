/*
 * Turns rods on the map into fish and fish into points. Cast gathers the tapped rod and the others
 * that are ready, and Caught draws a fish for each, counts it in the run and adds its points. The
 * same counts go to the catch panel, whose reference in m_catch keeps the event from being done
 * while it is open. Callbacks added in the constructor cast a tapped rod, limit the stay of nets
 * and point out the first rod and the first net.
 */
#include "game/events/fishing/FishEvent.h"

#include <numeric>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/DialogManager.h"
#include "game/ui/FlyingReward.h"

constexpr int kTapToGive = 98108;
constexpr int kNetStays = 600;  // seconds
// Indexed by kind, in the same order as fishNum and the list that Cast fills.
constexpr int kWorth[FishEvent::kKinds] = {10, 30, 50};  // points

static Table<ChosenGiftRow> s_gifts("fishLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<FishEvent>();

FishEvent& FishEvent::Instance() {
    static FishEvent event;
    return event;
}

FishEvent::FishEvent()
    : GoalEvent({.order = 36, .ids = {kId}, .length = Clock::kDay, .window = 75600, .dialog = "OpenFishDlg", .popup = 27,
                 .help = "FishShowDlg", .story = 3620, .gift = Tells::Each, .button = "fishbtn", .place = 36,
                 .figure = "fishNpc", .removed = {"73", "77"}, .changed = {"74", "75", "76"},
                 .begins = EventType::OPENFISHEVENT, .ends = EventType::CLOSEFISHEVENT},
                "fishinfo", {53, "fishInfo"}) {
    ItemCreateManager::taps.OfIds({kRod, kBigRod}, [this](BaseItem& rod) {
        if (!IsOpen())
            return false;
        Cast(rod);
        return true;
    }, kTapToGive);
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object* item) {
        // Comes before the checks below, so that a net gets its ten minutes even if the event is
        // closed or the hint was shown.
        if (info.itemId == kNet)
            item->Get<KanFaItem>()->StayFor(kNetStays);
        bool isRod = info.itemId == kRod || info.itemId == kBigRod;
        // The exchange comes last: the flag is set only for a fitting item while the event is
        // open. It returns the old value, so a second rod of either size stops here.
        if ((!isRod && info.itemId != kNet) || !IsOpen() || std::exchange(isRod ? run->fishGanGuid : run->rateFishKGuid, true))
            return;
        run.Save();
        EventItems::PointOut(item);
    });
}

std::vector<GiftTrack::Gift> FishEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

void FishEvent::LeadIn() { EventItems::LeadBackTo(kSpot); }
// A net doesn't stay for long, and has parts of big rods.
void FishEvent::Find() {
    WhatHelps{.missing = {kBigRod, kRod, kNet}, .source = [this] {
        Object* net = ItemCreateManager::Instance()->GetItemByItemId(kNet);
        net ? EventItems::LeadTo(net) : EventItems::Place(kSpot);
    }}.Find();
}
void FishEvent::BoardStands() { EventItems::Restore(kSpot); }

// A small rod catches a sprat or a perch, a big one always a carp.
void FishEvent::Caught(const std::string& rod, std::vector<int>& fish) {
    // The upper bound is left out: a small rod gives 0 or 1, worth 10 or 30 points, and a big one
    // gives 2, worth 50.
    size_t kind = rod == kBigRod ? 2 : size_t(Random::Range(0, 2));
    ++fish[kind];
    ++run->fishNum[kind];
    AddPoints(kWorth[kind]);
}

int FishEvent::Worth(const std::vector<int>& fish) {
    // Counts of 2, 1 and 1 make 20 + 30 + 50 = 100. The list must not be longer than kWorth, since
    // its length sets how far both are read.
    return std::inner_product(fish.begin(), fish.end(), kWorth, 0);
}

std::vector<Object*> FishEvent::Rods() {
    auto* board = ItemCreateManager::Instance();
    if (!board)
        return {};
    auto rods = board->GetItemsToGive(kRod), big = board->GetItemsToGive(kBigRod);
    // Small rods come first, so the dialog casts a big one as its front rod only when no small one
    // is ready.
    rods.insert(rods.end(), big.begin(), big.end());
    return rods;
}

void FishEvent::Cast(BaseItem& tapped) {
    constexpr float kFlight = 0.9f;
    auto& board = tapped.Board();
    auto rods = Rods();
    // The tapped rod is handed to CollectAll separately and would otherwise be in there twice.
    std::erase(rods, &tapped.Owner());
    auto fisher = board.Owner().Find("fishNpc");
    // Without a fisher the place of the tapped rod stands in, and the pieces don't fly.
    Vec3 lake = fisher ? fisher->Position() + Vec3(0, 1) : tapped.Owner().Position();
    std::vector<int> fish(kKinds);
    // The first callback counts and holds fish by reference, so it must not outlive this method.
    // The second just shows the flight and copies what it needs.
    board.CollectAll(&tapped.Owner(), rods, [&](const ItemInfo& info, Vec3) { Caught(info.itemId, fish); },
                     [lake, parent = Ref(fisher)](const ItemInfo& info, Vec3 from) {
                         if (!parent)
                             return;
                         Object* piece = FlyingReward::Create(info.itemId, 0, parent, from);
                         MoveTo(piece, lake, kFlight).SetEase(Ease::InOutSine).OnEnd([piece] { piece->Destroy(); });
                     });
    // It is there at once, and keeps away what would come by itself meanwhile.
    m_catch = DialogManager::Call("OpenFishComplete", fish);
    EventItems::ShowPlace(lake);
    if (fisher)
        fisher->Send("Fish");
}
