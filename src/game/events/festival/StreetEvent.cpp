/*
 * Runs a street festival around a sleeper who is woken by the stamina spent on the map. Once he is
 * awake, work that is used up there opens stalls, and chalks handed in raise dropBoxNum, for which
 * the figure draws and calls DropPresents; that also starts the music. Stalls in kuangList and the
 * count in dropBoxNum stand for what is still owed: TryAgain looks each second whether there is
 * room for it, and Ending delivers the presents that are left.
 */
#include "game/events/festival/StreetEvent.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/ChainShow.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Trade.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"

constexpr int64_t kSilence = 46800;
constexpr const char* kPresent = "11431";

static Table<ChosenGiftRow> s_gifts("streetLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<StreetEvent>();
// Whoever has the whole band gets presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({StreetEvent::kKing}, Use<HourLimitItem>);

static Ref<Object> s_pointedOut;

// The first present, until somebody taps it
static void PointOut(Object* present) {
    constexpr float kSeconds = 3;
    // The arrow lasts three seconds and is then sent again by a new call. The chain ends as soon
    // as s_pointedOut is cleared or names another present.
    s_pointedOut = present;
    present->Send("ShowJianTou", kSeconds);
    After(present, kSeconds, [present] {
        if (s_pointedOut == present)
            PointOut(present);
    });
}

static const bool s_tapped = ItemCreateManager::taps.OfIds({kPresent}, [](BaseItem& item) {
    // Only the present with the arrow matters here; a tap on another leaves the arrow going.
    if (s_pointedOut != &item.Owner())
        return false;
    s_pointedOut = nullptr;
    if (auto arrow = item.Owner().Find("jianTou"))
        arrow->Destroy();
    return false;
});

StreetEvent& StreetEvent::Instance() {
    static StreetEvent event;
    return event;
}

StreetEvent::StreetEvent()
    : TrackEvent({.order = 52, .ids = {kId}, .length = 2 * Clock::kDay, .window = 158400, .dialog = "OpenStreetDlg", .popup = 48,
                  .gift = Tells::First, .farewell = true, .button = "streetbtn", .place = 52, .figure = "streetNpc", .removed = {kStalls},
                  .changed = {"244", "245", "246"}},
                 "streetdata", {81, "streetData"}) {
    Hooks::tiLiSpent.Add(MapKind::Main, [this](int stamina) { MakeNoise(stamina); });
    EventItems::StaminaFlies(52, "streetTili", MapKind::Main, [this] { return IsOpen() && !IsAwake(); });
    EventItems::HandIn({kChalks}, [this](const std::string&) { return IsOpen(); }, [this](const std::string&) {
        ++run->dropBoxNum;
        SaveTrack();
        FirstChalks().Done(0);
    });
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object*) {
        if (IsOpen() && info.itemId == kChalks)
            FirstChalks().Begin();
    });
    KanFaItem::usedUp.Add([this](const KanFaItem& item, std::string&) {
        if (IsOpen() && IsAwake() && !run->isCloseGetK && item.Row()->roleType)
            OpenStall(item);
    });
    Hooks::eachSecond.Add([this] { TryAgain(); });
}

std::vector<GiftTrack::Gift> StreetEvent::OwnGifts() const { return GiftsOf(s_gifts.Rows()); }

// He wakes up

void StreetEvent::MakeNoise(int stamina) {
    if (!IsOpen() || IsAwake())
        return;
    run->tilinum += stamina;
    SaveTrack();
    // He was asleep on entry, so getting past this line means that this very stamina woke him, and
    // the two dialogs are queued once.
    if (!IsAwake())
        return;
    PopupQueue::OpenDiaogByName("StreetAwake", 0, [] { return DialogManager::Open("StreetAwake", "role_jihuo"); });
    PopupQueue::OpenDiaogByName("street", 1, [this] { return Open(); });
}

// Whoever has woken him is on the way to the first chalk by now.
void StreetEvent::LeadIn() {
    if (const EventFigure* nino = IsAwake() ? nullptr : EventFigure::Of(*this))
        EventItems::LeadTo(nino->Owner().Position());
}

// Stalls

// The longer one has worked at something, the finer the stall that opens there. Those that come later wait behind the first.
void StreetEvent::OpenStall(const KanFaItem& felled) {
    constexpr int kLater[] = {3, 5, 7, 10};
    static constexpr const char* kStallOf[] = {"11401", "11402", "11403", "11404", "11405"};
    // Counts the thresholds that have been reached: step 2 reaches none and gives "11401", step 6
    // reaches 3 and 5 and gives "11403", step 10 gives "11405". So kStallOf needs one entry more
    // than kLater.
    run->kuangList.push_back(kStallOf[std::ranges::count_if(kLater, [step = *felled.Work().step](int from) { return step >= from; })]);
    SetUpStalls(felled.Tile()->localPos, felled.Owner().Position());
}

void StreetEvent::SetUpStalls(const std::string& cell, Vec3 from) {
    ItemCreateManager::Instance()->CreateItemByList(run->kuangList, cell, from);
    run.Save();
    FirstStall().Begin();
}

// What has found no room comes as soon as there is some.
void StreetEvent::TryAgain() {
    if (!IsOpen() || !ItemCreateManager::Instance() || !GlobalManager::mainMapCtl().hasIdleTile())
        return;
    // The place where the work was done isn't kept, so late stalls come out by the figure; without
    // it they go on waiting.
    if (const EventFigure* nino = EventFigure::Of(*this); nino && !run->kuangList.empty())
        SetUpStalls(Grid::At(nino->Owner().Position()).Key(), nino->Owner().Position());
    if (run->dropBoxNum > 0)
        changed();  // he draws them once more
}

void StreetEvent::SwitchStalls() {
    run->isCloseGetK = !run->isCloseGetK;
    SaveTrack();
}

// The band

void StreetEvent::Came(const ItemInfo& info) {
    // The mark is set only when kKing itself arrives, and a second one in the same run shows
    // nothing.
    if (info.itemId != kKing || std::exchange(run->isComplete, true))
        return;
    run.Save();
    ChainShow::Await("StreetComplete");
}

// Presents

int StreetEvent::Chalks() { return Trade::Held(ToInt(kChalks)); }

void StreetEvent::Paint() {
    // front() needs at least one item, hence the test before it.
    if (Chalks() > 0)
        ItemCreateManager::Instance()->GetItemsToGive(kChalks).front()->Send("ClickPrefaItem");
}

void StreetEvent::BoardStands() {
    FirstStall().GoOn();
    FirstChalks().GoOn();
}

void StreetEvent::DropPresents() {
    auto* board = ItemCreateManager::Instance();
    if (!board || !IsOpen() || run->dropBoxNum < 1)
        return;
    const EventFigure* nino = EventFigure::Of(*this);
    const Vec3 from = nino ? nino->Owner().Position() : Vec3();
    std::vector<std::string> presents(size_t(run->dropBoxNum), kPresent);
    board->CreateItemByList(presents, Grid::At(from).Key(), from);
    // What stays in the list found no room: of three presents with room for two, one is still
    // owed, and TryAgain has him draw again.
    run->dropBoxNum = int(presents.size());
    SaveTrack();
    // A buffStartTime of 0 means that the music hasn't begun in this run, so the first drawing
    // starts it. Later ones do so only when more than kHour plus kSilence has passed since it
    // began.
    if (run->buffStartTime && Clock::Since(run->buffStartTime) <= FellingHour::kHour + kSilence)
        return;
    bool isFirst = run->buffStartTime == 0;
    music.Begin();
    if (Object* present = isFirst ? board->GetItemByItemId(kPresent) : nullptr)
        PointOut(present);
    if (isFirst)
        PopupQueue::OpenDiaogByName("StreetMusic", 0, [] { return DialogManager::Open("StreetMusic", "drift_click"); });
}

// What he has drawn is the player's, whether there is room or not.
void StreetEvent::Ending() {
    // The count is set to 0 and saved before the delivery, so the same presents can't be delivered
    // twice.
    std::vector<std::string> presents(size_t(std::exchange(run->dropBoxNum, 0)), kPresent);
    run.Save();
    EventItems::Deliver(presents);
}
