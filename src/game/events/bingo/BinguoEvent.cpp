/*
 * Keeps the state and rules of a bingo run. Packs bring points, ten points make an egg, an egg
 * wakes the next room in the order of the drawn card, and a full line earns a prize once. Prepare
 * draws the card that Wake later follows, and Mend puts the stored values back into their ranges
 * whenever the run is read. AddPoints, Wake and TakeLine save at once, so callers need not.
 * ReadyLines finds what is due, TakeLine marks it as paid, and the caller hands the prize over.
 */
#include "game/events/bingo/BinguoEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/CardPacks.h"
#include "game/ui/Rewards.h"

constexpr int64_t kWeek = 7 * Clock::kDay;

namespace {
// A card: the order in which its rooms wake up
struct BinguoLevelInfo {
    int id = 0;
    // Room numbers joined by commas, the first to wake first.
    std::string cjindex;
    RECORD(BinguoLevelInfo, id, cjindex);
};
}
static Table<BinguoLevelInfo> s_cards("binguoLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<BinguoEvent>();

BinguoEvent& BinguoEvent::Instance() {
    static BinguoEvent event;
    return event;
}

// No album counts as no time left.
static int64_t AlbumLeft() {
    const TimedEvent* album = TimedEvent::Of(BinguoEvent::kAlbum);
    return album ? album->LeftTime() : 0;
}

// A run begins only while the album has at least two days to go.
BinguoEvent::BinguoEvent()
    : EventOf({.order = 159, .ids = {kId}, .length = kWeek, .window = 4 * Clock::kDay, .level = 10,
               .mayBegin = [] { return AlbumLeft() >= 2 * Clock::kDay; }, .dialog = "OpenBinguoDlg", .popup = 5900, .rest = "BinguoEndDlg",
               .button = "binguoBtn", .place = 59},
              "binguodata", {103, "binguoData"}) {
    run.onRead.Add([this] { Mend(); });
    CardPacks::opened.Add(this, [this](int pack) { AddPoints(PointsOf(pack)); });
    Hooks::newDay.Add(this, [this] {
        // Saves only if the flag was set. Clearing it lets the dialog open its help once more when
        // the eggs are gone.
        if (IsOpen() && std::exchange(run->dayOpenShow, 0))
            run.Save();
    });
}

// Whoever is awake stays so, also when a new release lets them wake in another order.
void BinguoEvent::Mend() {
    if (!run)
        return;
    // Order reads the row at index - 1, so the index has to stay between 1 and the number of
    // cards.
    run->index = std::clamp(run->index, 1, int(s_cards.Rows().size()));
    // At most 9, since the tenth point would have become an egg.
    run->jifenSum = std::clamp(run->jifenSum, 0, kForEgg - 1);
    run->qiuNum = std::max(run->qiuNum, 0);
    std::vector<std::string> awake;
    // Rooms that aren't on the card and repeated ones are dropped, the rest keep their order.
    for (const std::string& room : run->chosedNum)
        if (Holds(Order(), room))
            AddOnce(awake, room);
    run->chosedNum = awake;
    std::vector<int> paid;
    // Repeated lines have to go because IsDone compares the length of this list with 12: a line
    // listed twice would end the run one line early.
    for (int line : run->getRewardList)
        if (line >= 0 && line < kLines)
            AddOnce(paid, line);
    run->getRewardList = paid;
}

// A run

// It may lie ahead: the device's clock was put back.
int64_t BinguoEvent::Length() const {
    // Time already run plus what the album has left, up to a week: three days in with two left
    // makes five days, three days in with six left makes seven.
    return run ? std::min(kWeek, std::max<int64_t>(0, Clock::Now() - run->openTime) + AlbumLeft()) : kWeek;
}

bool BinguoEvent::HasPlayed(int64_t start) const {
    // Another start counts as played too while the kept run began less than a week ago.
    return run && (run->openTime == start || Clock::Since(run->openTime) < kWeek);
}

// No card comes again before all have.
void BinguoEvent::Prepare(const ActivityServerInfo&) {
    // With cards 1, 2 and 3 and "1,3" used, only 2 can be drawn. The time after that none is
    // fresh, so the list is emptied and all three are open again.
    constexpr const char* kUsed = "binguoindex";
    std::vector<std::string> used = Split(Store::Text(kUsed), ','), fresh;
    for (const auto& card : s_cards.Rows())
        if (!Holds(used, ToText(card->id)))
            fresh.push_back(ToText(card->id));
    if (fresh.empty()) {
        used.clear();
        for (const auto& card : s_cards.Rows())
            fresh.push_back(ToText(card->id));
    }
    used.push_back(fresh.at(size_t(Random::Range(0, int(fresh.size())))));
    // Empty entries aren't stored. The card just drawn stays at the back, where the next line
    // reads it.
    std::erase(used, "");
    run->index = ToInt(used.back());
    KeepQuiet();
    Store::SetText(kUsed, Join(used, ","));
}

// A hotel that is wide awake stays so until the next run.
void BinguoEvent::Forget() {
    if (!IsDone())
        return run.OnNeverMet();
    // OpenTime answers 0 from now on, while the rooms and paid lines are kept.
    run->gameOver = 1;
    run.Save();
}

std::vector<ItemReawrdInfo> BinguoEvent::Left() const {
    constexpr int kEgg = 59001;
    return {{kEgg, run ? run->qiuNum : 0}};
}

// Eggs

int BinguoEvent::PointsOf(int pack) {
    constexpr int kFirstPack = 12011;
    static constexpr std::array kPoints{2, 4, 8, 12, 25};
    // A pack below the first one wraps to a huge number, so one check covers both ends: 12013 is
    // grade 2 and worth 8 points, 12010 is worth none.
    size_t grade = size_t(pack - kFirstPack);
    return grade < kPoints.size() ? kPoints[grade] : 0;
}

void BinguoEvent::AddPoints(int points) {
    if (!IsOpen() || points < 1)
        return;
    // The eggs come first, as the next line overwrites the points they are counted from. 7 points
    // and 25 new ones make 3 eggs and leave 2.
    run->qiuNum += (run->jifenSum + points) / kForEgg;
    run->jifenSum = (run->jifenSum + points) % kForEgg;
    run.Save();
    GiftTrack::changed();
}

std::pair<int, int> BinguoEvent::Goal() const { return {run ? run->jifenSum : 0, kForEgg}; }

std::vector<std::string> BinguoEvent::Order() const { return Split(s_cards.Rows().at(size_t(run->index) - 1)->cjindex, ','); }

int BinguoEvent::Wake() {
    if (!IsOpen() || run->qiuNum < 1 || run->chosedNum.size() >= kRooms)
        return 0;
    --run->qiuNum;
    // The first room on the card that still sleeps: with the order 12, 4, 19 and 12 awake it is
    // room 4. One save covers both the egg and the room.
    run->chosedNum.push_back(First(Order(), [this](const std::string& room) { return !Holds(run->chosedNum, room); }));
    run.Save();
    GiftTrack::changed();
    return ToInt(run->chosedNum.back());
}

bool BinguoEvent::IsAwake(int room) const { return Holds(run->chosedNum, ToText(room)); }

// Lines

constexpr int kFalling = 5, kRising = 11;

static int RoomOf(int line, int i) {
    constexpr int kSide = BinguoEvent::kSide;
    if (line < kFalling)
        return (kSide - 1 - line) * kSide + i + 1;
    // From the top left down: 1, 7, 13, 19, 25.
    if (line == kFalling)
        return i * (kSide + 1) + 1;
    // From the top right down: 5, 9, 13, 17, 21.
    if (line == kRising)
        return (i + 1) * (kSide - 1) + 1;
    return i * kSide + line - kFalling;
}

BinguoEvent::Line BinguoEvent::RoomsOf(int line) {
    Line rooms{};
    for (int i = 0; i < kSide; ++i)
        rooms[size_t(i)] = RoomOf(line, i);
    return rooms;
}

ItemReawrdInfo BinguoEvent::PrizeOf(int line) {
    static const std::vector<std::string> kFourth{"1730", "2403", "2408", "2413", "2418", "2423", "2428", "2433"},
        kFifth{"1740", "2404", "2409", "2414", "2419", "2424", "2429", "2434"};
    switch (line) {
        case 2: return {ToInt(GiftTrack::ForSeason(kFourth)), 1};
        case kRising: return {ToInt(GiftTrack::ForSeason(kFifth)), 1};
        default: break;
    }
    static const std::array<ItemReawrdInfo, kRising> kPrizes{
        {{1930, 1}, {1990, 1}, {}, {2090, 1}, {ItemIds::kStamina, 30}, {ItemIds::kStamina, 100}, {2040, 2}, {ItemIds::kStamina, 50},
         {1930, 1}, {ItemIds::kLuckyChest, 1}, {20002, 1}}};
    return kPrizes.at(size_t(line));
}

bool BinguoEvent::IsFull(int line) const {
    return std::ranges::all_of(RoomsOf(line), [this](int room) { return IsAwake(room); });
}

bool BinguoEvent::IsPaid(int line) const { return Holds(run->getRewardList, line); }

std::vector<int> BinguoEvent::ReadyLines() const {
    std::vector<int> ready;
    // The diagonals come last, and so they are paid last. Without a run the list is empty, which
    // lets HasReward be asked at any time.
    for (int line : {0, 1, 2, 3, 4, 6, 7, 8, 9, 10, kFalling, kRising})
        if (run && !IsPaid(line) && IsFull(line))
            ready.push_back(line);
    return ready;
}

std::vector<ItemReawrdInfo> BinguoEvent::TakeLine(int line) {
    // Asked anew at each call, so a line that is paid or not yet full gives nothing and saves
    // nothing.
    if (!Holds(ReadyLines(), line))
        return {};
    run->getRewardList.push_back(line);
    run.Save();
    return {PrizeOf(line)};
}

bool BinguoEvent::IsNearly() const {
    // Exactly four awake. A full line has five and doesn't count, whether it is paid or not.
    for (int line = 0; line < kLines; ++line)
        if (std::ranges::count_if(RoomsOf(line), [this](int room) { return IsAwake(room); }) == kSide - 1)
            return true;
    return false;
}

void BinguoEvent::PayRest() {
    for (int line : ReadyLines())
        Rewards::Give(TakeLine(line));
}
