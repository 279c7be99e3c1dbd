/*
 * Turns stamina first into a guest and then into mugs that guests pay for. The constructor ties
 * the event to the board: Knock counts stamina while there is no guest, Brew counts it once there
 * is one, and handing in a mug raises beerNum. Serve gives away one of these mugs, returns the tip
 * for it and calls NextGuest after the last tip of an order. Knock and Brew share run->useTili,
 * and HasGuest decides which of them may touch it. Serve needs CanServe to hold when it is called.
 */
#include "game/events/tavern/BeerGameEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/data/Store.h"
#include "game/calendar/ChainShow.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/Wish.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WorkBrings.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Guide.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

constexpr int kFrames[] = {100, 90};  // for an avatar

static Table<ChosenGiftRow> s_gifts("beerGameLevelList", "acitivtyExcel");
static Table<BeerGameOrderInfo> s_orders("beerGameOrderList", "acitivtyExcel");

static const bool s_model = Models::Add<BeerGameEvent>();
// The whole inn gives presents for a week.
static const bool s_class = ItemCreateManager::items.OfIds({BeerGameEvent::kInn}, Use<HourLimitItem>);

// Null when there is no board or no mug lies on it.
static Object* Mug() {
    auto* board = ItemCreateManager::Instance();
    Object* mug = board ? board->GetItemByItemId(BeerGameEvent::kMug) : nullptr;
    return mug ? EventItems::Spot(*mug) : nullptr;
}

static Guide& FirstMug() {
    static Guide guide({[] { return BeerGameEvent::Instance().run->guid; },
                        [](int mark) {
                            BeerGameEvent::Instance().run->guid = mark;
                            BeerGameEvent::Instance().run.Save();
                        }}, [] { return BeerGameEvent::Instance().IsOpen(); },
                       {{.mark = 1, .find = Mug, .text = 4100, .ends = Guide::Told, .away = 56}});
    return guide;
}

BeerGameEvent& BeerGameEvent::Instance() {
    static BeerGameEvent event;
    return event;
}

BeerGameEvent::BeerGameEvent()
    : TrackEvent({.order = 54, .ids = {kId}, .length = 2 * Clock::kDay, .window = 129600, .dialog = "OpenBeerGameDlg", .popup = 56,
                  .help = "BeerGameShow", .gift = Tells::First, .rest = "BeerGameEndDlg", .button = "beerGameBtn", .place = 54,
                  .figure = "beerGameNpc", .removed = {"251"}, .changed = {"252", "253"}, .undelivered = {"11901", "11902", "11903"}},
                 "beergamedata", {89, "beerGameData"}) {
    run.onRead.Add([this] {
        if (!run)
            return;
        // Saved values are brought back into the ranges on which the methods below count: useTili
        // 0 to 19, roleId 0 to 4.
        run->useTili = std::clamp(run->useTili, 0, kPrice - 1);
        run->beerNum = std::max(run->beerNum, 0);
        run->roleId = std::clamp(run->roleId, 0, kGuests);
        if (std::ranges::count(kFrames, run->isGetHeadk) == 0)
            run->isGetHeadk = 0;
        // Tips is empty without an order, so even a completeTime of 0 is then out of range.
        // Drawing a guest here keeps the at() in Serve within bounds.
        if (HasGuest() && (run->completeTime < 0 || run->completeTime >= int(Tips().size())))
            NextGuest();
    });
    Hooks::tiLiSpent.Add(MapKind::Main, [this](int stamina) { Knock(stamina); });
    EventItems::StaminaFlies(kId, "beerGameTili", MapKind::Main, [this] { return IsOpen() && !HasGuest(); });
    WorkBrings(*this, {kMug}, [this](int stamina) { return Brew(stamina); });
    EventItems::HandIn({kMug}, [this](const std::string&) { return IsOpen(); }, [this](const std::string&) {
        ++run->beerNum;
        SaveTrack();
        FirstMug().Done(0);
    });
    ItemCreateManager::arrived.Add(kNew, [](const ItemInfo& info, Object*) {
        if (info.itemId == kMug && BeerGameEvent::Instance().IsOpen())
            FirstMug().Begin();
    });
}

// Who has the first frame already gets the other one.
void BeerGameEvent::Prepare(const ActivityServerInfo&) {
    // The last missing frame wins: who has neither gets 90, who has 90 gets 100, and with both
    // isGetHeadk stays as it was.
    for (int frame : kFrames)
        if (!HeadModel::Instance().IsHasKuang(frame))
            run->isGetHeadk = frame;
}

std::vector<GiftTrack::Gift> BeerGameEvent::OwnGifts() const {
    auto gifts = GiftsOf(s_gifts.Rows());
    // The frame depends on the player, so it replaces what the table gives for the last gift.
    if (run && run->isGetHeadk)
        gifts.back().rewards = {{PassTrack::kFrames + run->isGetHeadk, 1}};
    return gifts;
}

std::pair<int, int> BeerGameEvent::Goal() const {
    return run && !HasGuest() ? std::pair(run->useTili, kPrice) : TrackEvent::Goal();
}

// Guests

void BeerGameEvent::Knock(int stamina) {
    if (!IsOpen() || HasGuest())
        return;
    run->useTili += stamina;
    if (run->useTili >= kPrice) {
        // What goes beyond the price is dropped: 15 and then 30 more leave 0, not 25. From here on
        // useTili counts towards a mug.
        run->useTili = 0;
        NextGuest();
        PopupQueue::OpenDiaogByName("beerGuest", 0, [] { return DialogManager::Open("BeerGameOpen", "role_jihuo"); });
        PopupQueue::OpenDiaogByName("beerGame", 1, [this] { return Open(); });
    }
    SaveTrack();
}

// Never the same one twice in a row
void BeerGameEvent::NextGuest() {
    // Range leaves out its upper bound, so 1 to 3 is added to the guest counted from 0. Guest 3
    // becomes 2 + 1, 2 or 3, which modulo 4 and plus 1 gives 4, 1 or 2.
    run->roleId = run->roleId ? (run->roleId - 1 + Random::Range(1, kGuests)) % kGuests + 1 : Random::Range(1, kGuests + 1);
    run->orderInfo = DrawStep(s_orders.Rows(), &BeerGameOrderInfo::id, run->orderLevel + 1);
    // Taken from the drawn row, so that the level agrees with the order even if DrawStep returns
    // another one than was asked for.
    run->orderLevel = run->orderInfo->id;
    run->completeTime = 0;
}

std::vector<ItemReawrdInfo> BeerGameEvent::Tips() const {
    if (!run || !run->orderInfo)
        return {};
    return Rewards::Of(Split(run->orderInfo->rewardItem, ';'), Split(run->orderInfo->rewardNum, ';'));
}

ItemReawrdInfo BeerGameEvent::Serve() {
    // Read before anything changes, because NextGuest replaces the order and sets completeTime
    // back to 0.
    auto tips = Tips();
    ItemReawrdInfo tip = tips.at(size_t(run->completeTime));
    --run->beerNum;
    if (++run->completeTime == int(tips.size()))
        NextGuest();
    SaveTrack();
    return tip;
}

// The first inn that grows to its last room shows how it has got there.
void BeerGameEvent::Celebrate() const {
    constexpr const char* kShown = "beergameguid";
    constexpr int kWhole = 2;
    // This is asked when an inn is made and again when the board stands, so the show gets another
    // chance until the mark is stored.
    if (inn.IsMade(kInn) && Store::Int(kShown) != kWhole)
        ChainShow::Await("BeerGameComplete", [] { Store::SetInt(kShown, kWhole); });
}

void BeerGameEvent::BoardStands() {
    FirstMug().GoOn();
    Celebrate();
}

// Mugs

int BeerGameEvent::Brew(int stamina) {
    if (!IsOpen() || !HasGuest())
        return 0;
    const int gathered = run->useTili + stamina;
    // With 15 left over, 30 more make 45: that is 2 mugs, and 5 stay for the next one.
    run->useTili = gathered % kPrice;
    run.Save();
    return gathered / kPrice;
}
