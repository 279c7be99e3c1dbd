/*
 * Turns what happens on the board into progress of a timed event. Making an item of type 71 or 72
 * pays points towards Gifts, and the arrival of one checks whether the wished item is now held.
 * Tapping a lamp hands in lamps for tickets, and Swap trades the wished item for its counterpart
 * and draws the next wish. The handlers are registered once in the constructor and ask IsOpen on
 * each call, since progress in run is read only while the event is open.
 */
#include "game/beast/BeastPrinceEvent.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/core/HeadModel.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/events/EventItems.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/DialogManager.h"

constexpr int64_t kDay = 86400;

namespace {
struct BeastFirstStateInfo {
    int id = 0;
    int needJf = 0;
    std::vector<std::string> rewardList;  // for each stage of the season
    RECORD(BeastFirstStateInfo, id, needJf, rewardList);
};

struct BeastExchangeTaskInfo {
    int id = 0;
    // Both are comma-separated ids paired by position: "11,12" with "21,22" trades 12 for 22.
    // reward needs at least as many entries as needItem.
    std::string needItem, reward;  // alternatives, side by side
    RECORD(BeastExchangeTaskInfo, id, needItem, reward);
};
}
static Table<BeastFirstStateInfo> s_gifts("beastFirstStateInfos", "acitivtyExcel");
static Table<TrailStep> s_steps("beastSecondStateInfos", "acitivtyExcel");
static Table<BeastExchangeTaskInfo> s_wishes("beastExchangeTaskInfos", "acitivtyExcel");

static const bool s_model = Models::Add<BeastPrinceEvent>(43);

BeastPrinceEvent& BeastPrinceEvent::Instance() {
    static BeastPrinceEvent event;
    return event;
}

static bool IsHis(const ItemInfo& info) { return info.itemType == "71" || info.itemType == "72"; }

static bool HandInLamps(BaseItem& tapped) {
    BeastPrinceEvent& event = BeastPrinceEvent::Instance();
    if (!event.IsOpen())
        return false;
    tapped.Board().CollectAll(
        &tapped.Owner(), tapped.Board().GetItemListByItemId(BeastPrinceEvent::kLamp),
        [&](const ItemInfo&, Vec3) { event.AddTickets(1); },
        [](const ItemInfo& info, Vec3 from) { Hooks::rewardFlies(info.itemId, from, 1); });
    return true;
}

// Houses that burn need everybody.
static bool MayBegin() {
    // A missing event 30 counts the same as a closed one, so only an open one holds this event
    // back.
    constexpr int kFire = 30;
    return !TimedEvent::Of(kFire) || !TimedEvent::Of(kFire)->IsOpen();
}

BeastPrinceEvent::BeastPrinceEvent()
    : TrackEvent({.order = 135, .ids = {kId}, .length = 3 * kDay, .window = 2 * kDay, .needsCell = true, .mayBegin = MayBegin,
                  .dialog = "OpenBeastPrinceDlg", .popup = 4000, .story = 3540, .button = "beastpricebtn", .place = 35,
                  .figure = "beastprince", .removed = {"70"}, .changed = {"71", "72"},
                  .begins = EventType::INITBEASTPRINCEACTIVITYEVENT, .ends = EventType::CLOSEBEASTPRINCEACTIVITY},
                 "beastPrinceData", {50, "beastPrinceData"}) {
    ItemCreateManager::taps.OfIds({kLamp}, HandInLamps, Texts::tapToCollect);
    ItemCreateManager::composed.Add(35, [this](const ItemInfo& info, Object* item) {
        if (IsHis(info) && IsOpen())
            Made(info, *item);
    });
    ItemCreateManager::arrived.Add(35, [this](const ItemInfo& info, Object*) {
        if (IsHis(info) && IsOpen())
            UpdateTaskComplete();
    });
    BaseItem::marks.Add(35, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        // BaseItem::IsWanted looks for the ending "/wanted", so another name would stop the item
        // from counting as wanted.
        if (IsOpen() && item.Info()->itemId == ToText(run->taskNeeedId))
            pictures.push_back("beast/wanted");
    });
}

// After the last row of the table its gift comes again and again.
std::vector<GiftTrack::Gift> BeastPrinceEvent::Gifts() const {
    constexpr int kAgain = 600;
    std::vector<Gift> gifts;
    for (const auto& row : s_gifts.Rows())
        gifts.push_back({row->needJf, ParseRewards(ForSeason(row->rewardList))});
    // The list ends with a gift that is still out of reach. With a last row at 5000 and 5600
    // points this adds 5600 and then 6200. The table needs at least one row, as back() has no
    // meaning on an empty list.
    while (gifts.back().needed <= Points())
        gifts.push_back({gifts.back().needed + kAgain, gifts.back().rewards});
    return gifts;
}

void BeastPrinceEvent::Made(const ItemInfo& info, Object& item) {
    Hooks::rewardFlies("beastprinceicon", item.Position(), info.eatExp);
    AddPoints(info.eatExp);
    // Other items leave here before the flag is touched. For kPrince, exchange sets the flag and
    // returns the old value, so what follows happens once per run.
    if (info.itemId != kPrince || std::exchange(run->princeComplete, true))
        return;
    run.Save();
    Layouts::Create("yanhua", item.Parent())->SetPosition(item.Position() + Vec3(0, 2));
    Sounds::Play("role_jihuo");
}

// The way through the castle

void BeastPrinceEvent::FindSource() const { EventItems::Place(kCastle); }

std::vector<Rec<TrailStep>> BeastPrinceEvent::Steps() const { return s_steps.Rows(); }

// Who reaches the end gets a frame for the avatar, or a royal box instead of a second one.
std::vector<ItemReawrdInfo> BeastPrinceEvent::Arrive() {
    constexpr int kRoyalBox = 2139;
    // Has to be asked before the frame is added, or it would be true on the first arrival too.
    bool again = HeadModel::Instance().IsHasKuang(kFrame);
    HeadModel::Instance().AddHeadKuangToList(kFrame);
    return again ? std::vector<ItemReawrdInfo>{{kRoyalBox, 1}} : std::vector<ItemReawrdInfo>();
}

// His wishes

// The last one comes again and again.
void BeastPrinceEvent::FreshBeastExchangeTask() {
    const auto& rows = s_wishes.Rows();
    // tasknum counts on past the table while min holds the row at the last: with 5 rows, a tasknum
    // of 7 takes row 4 and becomes 8. Nothing is saved here; Swap does that afterwards.
    const auto& row = *rows[size_t(std::min(run->tasknum++, int(rows.size()) - 1))];
    auto items = Split(row.needItem, ','), rewards = Split(row.reward, ',');
    size_t drawn = size_t(Random::Range(0, int(items.size())));
    run->taskNeeedId = ToInt(items[drawn]);
    run->taskExchangeId = ToInt(rewards.at(drawn));
    run->taskopen = false;
}

int BeastPrinceEvent::Held() const {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemNumById(ToText(run->taskNeeedId)) : 0;
}

// The dialog comes by itself when a wish can be fulfilled, once for each.
void BeastPrinceEvent::UpdateTaskComplete() {
    changed();
    if (run->taskopen || Held() < 1)
        return;
    // Set and saved before the dialog shows, so the next arrival does not bring it up again for
    // the same wish.
    run->taskopen = true;
    run.Save();
    ShowPopup();
}

bool BeastPrinceEvent::Swap() {
    auto* board = ItemCreateManager::Instance();
    // Held gives 0 without a board, so board is not null below.
    if (!IsOpen() || Held() < 1)
        return false;
    Object* given = board->GetItemListByItemId(ToText(run->taskNeeedId)).at(0);
    const std::string cell = given->Get<BaseItem>()->Tile()->localPos;
    given->Send("DestroyItem");
    board->CreateItemByIdLocal(ToText(run->taskExchangeId), cell);
    // Overwrites taskExchangeId, so it must come after the new item is made.
    FreshBeastExchangeTask();
    SaveTrack();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}
