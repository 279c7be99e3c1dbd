/*
 * Runs the days with the prince. His things earn points as they arrive on the map, lamps handed in
 * become tickets for the steps of the trail, and a wished item is swapped for a gift, after which
 * a new wish is drawn. The saved run holds score, wish, goal and steps. The constructor's handlers
 * change it as things happen, and the dialog reads it and calls Swap or the Find methods.
 */
#include "game/events/beast/BeastPrinceEvent.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Trade.h"
#include "game/calendar/Wish.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Seasons.h"
#include "game/core/Tables.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/WhatHelps.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/GetHeadPanel.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

namespace {
struct BeastFirstStateInfo {
    enum Type { Track = 1, Further = 2 };  // the latter come one by one, when the track is done

    int id = 0;
    int type = Track;
    int needJf = 0;
    std::vector<std::string> rewardList;  // for each stage of the season
    RECORD(BeastFirstStateInfo, id, type, needJf, rewardList);
};

}
static Table<BeastFirstStateInfo> s_gifts("beastFirstStateInfos", "acitivtyExcel");
static Table<TrailStep> s_steps("beastSecondStateInfos", "acitivtyExcel");
static Table<WishRow> s_wishes("beastExchangeTaskInfos", "acitivtyExcel");

static const bool s_model = Models::Add<BeastPrinceEvent>();
// He thanks whoever has freed him with presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({BeastPrinceEvent::kPrince}, Use<HourLimitItem>);

BeastPrinceEvent& BeastPrinceEvent::Instance() {
    static BeastPrinceEvent event;
    return event;
}

constexpr int kPrincePopup = 4003;
constexpr const char* kBouquet = "10115";

// Where the scene has no popup queue, the request is dropped.
static void Ask(int popup) {
    if (auto queue = Scene::Find<PopupQueue>())
        queue->AddDlgToList({popup, popup});
}

static bool IsHis(const ItemInfo& info) { return info.itemType == "71" || info.itemType == "72"; }

BeastPrinceEvent::BeastPrinceEvent()
    : TrackEvent({.order = 135, .ids = {kId}, .length = 3 * Clock::kDay, .window = 2 * Clock::kDay, .needsCell = true, .notDuring = {kFire},
                  .dialog = "OpenBeastPrinceDlg", .popup = 4000, .help = "BeastPrinceDescDlg", .story = 3540, .farewell = true, .rest = "BeastPrinceEndDlg", .button = "beastpricebtn", .place = 35,
                  .figure = "beastprince", .removed = {"70"}, .changed = {"71", "72"},
                  .begins = EventType::INITBEASTPRINCEACTIVITYEVENT, .ends = EventType::CLOSEBEASTPRINCEACTIVITY},
                 "beastPrinceData", {50, "beastPrinceData"}) {
    // Mend runs when the saved run is read, so that ids without an item row are replaced.
    run.onRead.Add([this] { Mend(); });
    EventItems::HandIn({kLamp}, [this](const std::string&) { return IsOpen(); }, [this](const std::string&) {
        AddTickets(1);
        FirstLight().Done(TakeLight);
    });
    // Lights are of no more use when the castle is lit; what he is fond of goes on until he leaves.
    ItemCreateManager::ofUse["71"] = [this] { return IsOpen(); };
    ItemCreateManager::ofUse["72"] = [this] { return IsOpen() && !IsTrailDone(); };
    ItemCreateManager::arrived.Add({Came::Made, Came::Dropped, Came::Put}, [this](const ItemInfo& info, Object* item) {
        if (!IsHis(info) || !IsOpen())
            return;
        Came(info, *item);
        // Any of his things may be the wished one, so the wish is checked at each arrival and not
        // just for lamps.
        UpdateTaskComplete();
        if (info.itemId != kLamp)
            return;
        // The result isn't needed; the call sets and saves the flag that the dialog waits for
        // before it blows away the cloud.
        IsNew(&BeastPrinceData::exchangIsOpen);
        FirstLight().Begin();
        // Asked after Begin, so that the very lamp that starts the guide can be pointed out.
        if (FirstLight().IsAt(TakeLight))
            EventItems::PointOut(item);
    });
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        // The run keeps item ids as numbers while the items carry text, hence the conversion.
        if (IsOpen() && item.Info()->itemId == ToText(run->taskNeeedId))
            pictures.push_back("beast/wanted");
    });
}

// After the last row of the table its gift comes again and again.
std::vector<GiftTrack::Gift> BeastPrinceEvent::OwnGifts() const {
    constexpr int kAgain = 600;
    std::vector<Gift> gifts;
    // Further gifts show one ahead of the score. With the track ending at 1000 and further rows at
    // 1200 and 1500, a score of 1100 lists 1200 and stops there. The check looks at the last gift,
    // so the table has to begin with a row of the track.
    for (const auto& row : s_gifts.Rows()) {
        if (row->type == BeastFirstStateInfo::Further && gifts.back().needed > Points())
            break;
        gifts.push_back({row->needJf, ParseRewards(ForSeason(row->rewardList))});
    }
    // Goes on until one gift lies above the score. With a last row at 1500 and 2200 points it adds
    // 2100 and 2700, both with the last row's rewards. An exact hit adds one more.
    while (gifts.back().needed <= Points())
        gifts.push_back({gifts.back().needed + kAgain, gifts.back().rewards});
    return gifts;
}

// HasRun comes first because the rest reads the run. A held wish counts just while the event is
// open, since Swap refuses later.
bool BeastPrinceEvent::HasReward() const { return HasRun() && (AnyReady() || CanStep() || (IsOpen() && Held() > 0)); }

void BeastPrinceEvent::Prepare(const ActivityServerInfo&) {
    ChooseGoal();
    FreshBeastExchangeTask();
}

void BeastPrinceEvent::ChooseGoal() {
    // The choice is stored in the run, so that the picture at the gate and what Arrive gives
    // agree, even if the player gets the frame in between.
    run->finalyRewardId = HeadModel::Instance().IsHasKuang(kFrame) ? Seasons::Chest(ItemIds::kLuckyChest) : kFrame;
}

void BeastPrinceEvent::Mend() {
    auto exists = [](int item) { return bool(ItemRows::GetItemInfoById(ToText(item))); };
    // The frame isn't an item, so it is left out of the check; a good goal would otherwise be
    // chosen anew at each reading.
    if (run && run->finalyRewardId != kFrame && !exists(run->finalyRewardId))
        ChooseGoal();
    // One missing side is enough for a new wish, since item and gift are drawn as a pair.
    if (run && !(exists(run->taskNeeedId) && exists(run->taskExchangeId)))
        FreshBeastExchangeTask();
}

void BeastPrinceEvent::BoardStands() {
    EventItems::Restore(kCastle);
    FirstLight().GoOn();
}

// Merged, dropped or swapped: whatever comes onto the map counts.
void BeastPrinceEvent::Came(const ItemInfo& info, Object& item) {
    if (info.eatExp > 0) {
        EventItems::ShowPoints(*item.Get<BaseItem>(), "beastprinceicon", info.eatExp);
        AddPoints(info.eatExp);
    }
    // The exchange is reached by the prince alone, so other things don't set the flag. A second
    // prince still earns points above but gets no firework or popup.
    if (info.itemId != kPrince || std::exchange(run->princeComplete, true))
        return;
    run.Save();
    EventItems::ShowEffect("yanhua", item.Position() + Vec3(0, 2));
    Sounds::Play("firework");
    Ask(kPrincePopup);
}

// The way through the castle

void BeastPrinceEvent::LeadIn() { EventItems::LeadBackTo(kCastle); }
void BeastPrinceEvent::Find() {
    WhatHelps{.taken = {kLamp}, .asked = {{run->taskNeeedId, 1}}, .missing = {kPrince, kBouquet}, .stand = kCastle}.Find();
}
void BeastPrinceEvent::FindWished() { WhatHelps{.asked = {{run->taskNeeedId, 1}}, .stand = kCastle}.Find(); }

// Their finest chests are those of the season.
static std::vector<Rec<TrailStep>> StepsWith(const std::string& chest) {
    const std::string kFinest = ToText(ItemIds::kMagicChest);
    std::vector<Rec<TrailStep>> steps;
    for (const auto& row : s_steps.Rows()) {
        // The steps are copies, so the table's own rows keep their text. Just the leading chest id
        // is replaced; what follows it in the reward stays.
        steps.push_back(std::make_shared<TrailStep>(*row));
        if (row->reward1.starts_with(kFinest))
            steps.back()->reward1.replace(0, kFinest.size(), chest);
    }
    return steps;
}

std::vector<Rec<TrailStep>> BeastPrinceEvent::Steps() const {
    // Kept by the season's chest: repeated calls hand out the same step records, and a season that
    // changes while the game runs gets its own list.
    static std::map<int, std::vector<Rec<TrailStep>>> seasons;
    auto& steps = seasons[Seasons::Chest()];
    if (steps.empty())
        steps = StepsWith(ToText(Seasons::Chest()));
    return steps;
}

// Who reaches the end gets a frame for the avatar, or a chest of the season instead of a second one.
std::vector<ItemReawrdInfo> BeastPrinceEvent::Arrive() {
    // There may be no board at this moment; then the change of the lamps' family is skipped and
    // the reward is still given.
    if (auto* board = ItemCreateManager::Instance())
        board->ChangeItemByType("72");
    if (run->finalyRewardId != kFrame)
        return {{run->finalyRewardId, 1}};
    // The panel is given the frame, so the list of items to hand out stays empty.
    DialogManager::Open<GetHeadPanel>("BeastPrinceFrame")->OpenPanel(kFrame);
    return {};
}

std::string BeastPrinceEvent::GoalPicture() const {
    return run->finalyRewardId == kFrame ? HeadModel::PrizePicture(kFrame) : ItemRows::IconOf(ToText(run->finalyRewardId));
}

// His wishes

void BeastPrinceEvent::FreshBeastExchangeTask() {
    // The draw gets the number of wishes before this one, so the first wish of a run is drawn with
    // 0. Nothing is saved here; Swap does that afterwards.
    Wish wish = Wish::Draw(s_wishes.Rows(), run->tasknum++);
    run->taskNeeedId = ToInt(wish.item);
    run->taskExchangeId = ToInt(wish.gift);
    // Cleared so that UpdateTaskComplete can announce the new wish as well.
    run->taskopen = false;
}

int BeastPrinceEvent::Held() const { return Trade::Held(run->taskNeeedId); }

bool BeastPrinceEvent::IsNew(bool BeastPrinceData::*seen) {
    // Works for whichever flag is passed: the first call sets and saves it and gives true, later
    // ones give false without saving.
    if (std::exchange((*run).*seen, true))
        return false;
    run.Save();
    return true;
}

// The dialog comes by itself when a wish can be fulfilled, once for each.
void BeastPrinceEvent::UpdateTaskComplete() {
    // Listeners are told before the checks, so that they follow the map even when there is nothing
    // to announce.
    changed();
    if (run->taskopen || Held() < 1)
        return;
    // Marked and saved before the page opens, so the same wish doesn't open it again at the next
    // arrival.
    run->taskopen = true;
    run.Save();
    ShowNow();
}

bool BeastPrinceEvent::Swap() {
    // A closed event counts like having nothing to give: both leave this null and the wish as it
    // was.
    Object* given = IsOpen() ? EventFigure::Nearest(*this, ToText(run->taskNeeedId)) : nullptr;
    if (!given)
        return false;
    // The gift has to be read before the next wish is drawn, or the player would get the gift of
    // the new one. The save comes after both, and the event is sent last, when the new wish is in
    // place.
    EventFigure::Swap(*this, {given}, ToText(run->taskExchangeId));
    FreshBeastExchangeTask();
    SaveTrack();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}
