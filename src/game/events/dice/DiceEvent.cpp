/*
 * Holds the rules of the dice event and its run, for the mountain and for the two shores by the
 * sea. Roll() decides a throw completely and saves it: the square, the harm to the mountain, the
 * points and what was found. Finds wait in run->landed until TakeLanded() hands them out, so an
 * interrupted throw can still be settled by BoardStands() or PayRest(). run->chapternum picks the
 * chapter, its squares and its prize, while run->scoreLine counts the completed sets and thereby
 * decides which things the mountain gives. By the sea there are no sets to complete; the track
 * brings the parts of a shore instead.
 */
#include "game/events/dice/DiceEvent.h"

#include <algorithm>
#include <array>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FromButton.h"
#include "game/calendar/Turns.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/Shores.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/Stance.h"
#include "game/ui/TestCtl.h"

// The order is that of the sets: run->scoreLine is the index of the family being collected.
constexpr const char* kSetFamilies[] = {"222", "223", "224"};

static Table<DiceMapInfo> s_squares("diceMapInfos", "acitivtyExcel");
static Table<DiceChapterInfo> s_chapters("diceChapterInfos", "acitivtyExcel");
// The chapter number is clamped by the rows of s_chapters for both events, so this table needs at
// least as many rows.
static Table<DiceChapterInfo> s_seaChapters("diceExtendChapters", "acitivtyExcel");
static Table<PassLevel> s_levels("diceScoreInfos", "acitivtyExcel");
static Table<PassLevel> s_bay("diceExtendScoreinofs1101", "acitivtyExcel");
static Table<PassLevel> s_pier("diceExtendScoreinofs1102", "acitivtyExcel");

static const bool s_model = Models::Add<DiceEvent>();
// What the sets of the sea end with gives presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({"11828", "11848"}, Use<HourLimitItem>);

// The four parts of a shore
static const bool s_plans = [] {
    for (int part = 1; part <= Shores::kParts; ++part)
        Rewards::AddCurrency(DiceEvent::kFirstPlan + part - 1, [part](int) {
            if (DiceEvent& event = DiceEvent::Instance(); event.IsByTheSea())
                Shores::planWon(event.run->childid, part);
        });
    return true;
}();

DiceEvent& DiceEvent::Instance() {
    static DiceEvent event;
    return event;
}

DiceEvent::DiceEvent()
    : PassEvent({.order = 46, .ids = {kId, kByTheSea}, .length = 4 * Clock::kDay, .window = 3 * Clock::kDay, .level = 8,
                 .dialog = "OpenDiceActivityDlg", .popup = 6001, .rest = "DiceDiceExchange", .button = "diceenterbtn", .place = 46,
                 .removed = {kTroves}, .changed = {"222", "223", "224", "250"}, .undelivered = {"11015", "11016", "11017", "20004"}},
                "dicedata", {72, "diceData"}) {
    run.onRead.Add([this] {
        if (!run)
            return;
        run->childid = run->childid == kBay || run->childid == kPier ? run->childid : 0;
        // A saved run is brought into range before use. The chapter goes before the life, because
        // Chapter() looks up its row by this number and would throw on a bad one.
        run->chapternum = std::clamp(run->chapternum, 0, int(s_chapters.Rows().size()) - 1);
        run->currentminelife = std::clamp(run->currentminelife, 0, Chapter().life);
        run->currentIndex = std::clamp(run->currentIndex, 0, kSquares - 1);
        // kSets itself is allowed: it means that all sets are complete.
        run->scoreLine = std::clamp(run->scoreLine, 0, kSets);
    });
    // What is left of a set that is complete belongs to the next one.
    int set = 0;
    for (const char* family : kSetFamilies)
        ItemCreateManager::ofUse[family] = [this, set = set++] { return IsOpen() && run->scoreLine <= set; };
    Replaced::gift.Add([this](int event, int level, bool golden, std::vector<ItemReawrdInfo>& gift) {
        if (event == kByTheSea && !golden)
            ReplacePlan(level, gift);
    });
    ItemCreateManager::ofUse["250"] = [this] { return IsOpen() && IsByTheSea(); };
}

static std::vector<int> OpenShores() {
    std::vector<int> open{DiceEvent::kBay, DiceEvent::kPier};
    std::erase_if(open, [](int shore) { return !Shores::canBeWon(shore); });
    return open;
}

static bool IsWon(OpenTimesInfo& shore) {
    // The answer is also written into the record, so the flag is brought up to date whenever
    // somebody asks.
    shore.complete = Shores::partsWon(shore.id) >= Shores::kParts;
    return shore.complete;
}

// By the sea it is played only for a shore that the player lacks.
int64_t DiceEvent::WindowOf(int id) const {
    // A shore without a record counts as lacking. The window closes when each open shore has a
    // record and is won, and also when none is open at all.
    bool anyLeft = std::ranges::any_of(OpenShores(), [this](int shore) {
        return std::ranges::none_of(shores, [=](const auto& known) { return known->id == shore && IsWon(*known); });
    });
    return id == kByTheSea && !anyLeft ? 0 : PassEvent::WindowOf(id);
}

void DiceEvent::Prepare(const ActivityServerInfo& entry) {
    run->activityId = entry.activity_number;
    if (run->activityId == kByTheSea) {
        auto shore = NextTurn(shores, OpenShores(), &OpenTimesInfo::id, &OpenTimesInfo::opentimes, IsWon);
        run->childid = shore ? shore->id : 0;
        // Counted before this run can bring a part, so that ReplacePlan() can tell old parts from
        // new ones.
        run->partsbefore = Shores::partsWon(run->childid);
        shores.Save();
    }
    // Comes last, since Chapter() depends on which of the two events the run belongs to.
    run->currentminelife = Chapter().life;
}

void DiceEvent::Begun() { CallFromButton(*this, Greeting(), 10); }

int DiceEvent::Greeting() const {
    constexpr int kHic = 92142, kToTheBay = 92149, kToThePier = 92156;
    return !IsByTheSea() ? kHic : run->childid == kBay ? kToTheBay : kToThePier;
}

int DiceEvent::Story() const {
    constexpr int kHarbour = 3771;
    return IsByTheSea() ? kHarbour : 0;
}

void DiceEvent::ShowPopup() const {
    if (IsOver())
        PassEvent::ShowPopup();
}

// The track

const std::vector<Rec<PassLevel>>& DiceEvent::Levels() const {
    return (!IsByTheSea() ? s_levels : run->childid == kBay ? s_bay : s_pier).Rows();
}

// Of a part that an earlier run has brought, nobody needs the plan again: the mountain's track tells what comes instead.
void DiceEvent::ReplacePlan(int level, std::vector<ItemReawrdInfo>& gift) const {
    // Only the gift's first thing is looked at. With two parts won before, plans 1 and 2 are
    // replaced and 3 and 4 stay; this takes it that parts are won in order. An empty gift gives 0
    // and is left alone.
    const int part = gift.empty() ? 0 : gift.front().itemId - kFirstPlan + 1;
    if (!run || part < 1 || part > run->partsbefore)
        return;
    // Levels count from 1 and rows from 0.
    const PassLevel& row = *s_levels.Rows().at(size_t(level - 1));
    gift = {{ToInt(GiftTrack::ForSeason(Split(row.rewardItem1, ','))), ToInt(row.rewardNum1)}};
}

void DiceEvent::AddPoints(int points) {
    if (points < 1 || !IsOpen())
        return;
    // Read before the climb, so that Reached() gets the levels on both sides of it.
    int before = LevelsReached();
    Climb(points);
    SaveTrack();
    Reached(before, LevelsReached());
}

// The road

std::vector<Rec<DiceMapInfo>> DiceEvent::Squares() const {
    // The table counts chapters from 1, the run from 0. The result is sorted by index, and Roll()
    // uses the position in it as the square, so a chapter needs a row for each square, even an
    // empty one.
    auto squares = s_squares.All([this](const DiceMapInfo& square) { return square.chapter == run->chapternum + 1; });
    std::ranges::sort(squares, {}, [](const auto& square) { return square->index; });
    return squares;
}

DiceEvent::Throw DiceEvent::Roll() {
    constexpr int kSides = 6, kPair = 2;
    // Use() stands last, so no dice are spent when the event is closed or the mountain is cured.
    // The empty Throw has the number 0.
    if (!IsOpen() || IsCured() || !dice.Use())
        return {};
    Throw thrown{.number = Random::Range(1, kSides + 1), .from = run->currentIndex};
    run->currentIndex = (run->currentIndex + thrown.number) % kSquares;
    // A copy, because the list it comes from is gone after this line.
    const DiceMapInfo square = *Squares().at(size_t(run->currentIndex));
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(square.itemId));
    std::vector<ItemReawrdInfo> landed;
    if (item && item->itemType == kFrights) {
        thrown.fright = square.itemId;
        // Life stops at zero: 5 left and a harm of 15 give 0.
        run->currentminelife = std::max(0, run->currentminelife - HarmOf(square.itemId));
        landed = CoughsUp(square.itemId);
    } else if (square.itemId == kPairOfDice) {
        thrown.pair = true;
        run->dicenum += kPair;
    } else if (square.itemId) {
        // A square with a thing but no number gives one of it; a square without a thing gives
        // nothing.
        landed = {{square.itemId, std::max(1, square.itemnum)}};
    }
    for (const ItemReawrdInfo& reward : landed)
        run->landed.push_back(ToText(reward.itemId) + "," + ToText(reward.itemNum));
    Climb(thrown.number);
    run.Save();
    return thrown;
}

std::vector<ItemReawrdInfo> DiceEvent::Landed() const {
    return run && !run->landed.empty() ? Rewards::Read(Join(run->landed, ";")) : std::vector<ItemReawrdInfo>();
}

std::vector<ItemReawrdInfo> DiceEvent::TakeLanded() {
    auto landed = Landed();
    if (landed.empty())
        return {};
    // Cleared and saved before the caller gets the list, so a second call returns nothing. The
    // caller has to hand out what it receives.
    run->landed.clear();
    run.Save();
    return landed;
}

// What the player left while it was still on its way to them
void DiceEvent::BoardStands() {
    auto landed = TakeLanded();
    Rewards::Grant(landed);
    Rewards::Fly(landed, {});
    GiftTrack::changed();
}

// The mountain

const DiceChapterInfo& DiceEvent::Chapter() const {
    return *(IsByTheSea() ? s_seaChapters : s_chapters).Rows().at(size_t(run->chapternum));
}

int DiceEvent::HarmOf(int fright) {
    constexpr int kFine = 11013, kGrand = 11014;
    // An unknown fright does as little harm as the smallest, 5.
    return fright == kGrand ? 15 : fright == kFine ? 10 : 5;
}

// When all sets are complete there is something else.
std::vector<ItemReawrdInfo> DiceEvent::CoughsUp(int fright) const {
    constexpr int kSmall = 11012, kGrand = 11014;
    static constexpr int kFirst[] = {11021, 11031, 11041, 1959}, kSecond[] = {11022, 11032, 11042, 1960};
    const int size = std::clamp(fright, kSmall, kGrand) - kSmall;
    if (IsByTheSea())
        return {{SmallChest() + size, 1}};
    const size_t set = size_t(run->scoreLine);
    // The smallest fright brings five of the set's first thing, the others four or six of its
    // second. Fright 11013 with one set complete has size 1 and gives four of 11032. The fourth
    // column is for scoreLine 3, when the sets are done.
    return {{size == 0 ? kFirst[set] : kSecond[set], std::array{5, 4, 6}.at(size_t(size))}};
}

std::vector<ItemReawrdInfo> DiceEvent::ChapterPrize() const {
    const DiceChapterInfo& chapter = Chapter();
    auto prize = Rewards::Read(chapter.fixrewards);
    for (ItemReawrdInfo& reward : prize)
        if (Rec<ItemInfo> thing = ItemRows::GetItemInfoById(ToText(reward.itemId)))
            reward.itemId = ToInt(ItemCreateManager::ChangeItemInfo(*thing));  // of a set that is complete
    std::ranges::copy(Rewards::Read(GiftTrack::ForSeason(Split(chapter.seasonrewards, ';'))), std::back_inserter(prize));
    return prize;
}

std::vector<ItemReawrdInfo> DiceEvent::TakeChapterPrize() {
    if (!IsCured())
        return {};
    // Read before the chapter moves on, or it would be the next one's prize.
    auto prize = ChapterPrize();
    // The last row is not left any more: it comes again each time, with its life filled up.
    run->chapternum = std::min(run->chapternum + 1, int(s_chapters.Rows().size()) - 1);
    run->currentminelife = Chapter().life;
    SaveTrack();
    return prize;
}

// Sets

MergeChain::Rules DiceEvent::RulesOf(int first) {
    return {.first = {first}, .built = true,
            .late = [this](int points) {
                Climb(points);
                SaveTrack();
            },
            .icon = "dicesocreicon", .pays = [this] { return !AllPassed(); },
            .made = [this](const ItemInfo&, Object&) {
                // Other things of the chain pass through here too; only the one that completes the
                // set brings up the dialog, and it waits its turn in the queue.
                if (IsSetDone())
                    PopupQueue::OpenDiaogByName("diceSet", 0, [] { return DialogManager::Call("OpenDiceActivityScoreDlg"); });
            }};
}

const MergeChain& DiceEvent::Set() const {
    if (IsByTheSea())
        return run->childid == kBay ? m_passenger : m_lamp;
    // After the last set scoreLine is kSets, one past the end, so the last set is returned again.
    // IsSetDone() therefore checks the count for itself.
    return *std::array{&m_picnic, &m_bath, &m_king}.at(size_t(std::min(run->scoreLine, kSets - 1)));
}

// It is put together where its things lie.
bool DiceEvent::IsSetDone() const {
    // The order matters: the manager and the run have to exist before the set is looked up, and by
    // the sea the answer is always no.
    return ItemCreateManager::Instance() && HasRun() && !IsByTheSea() && run->scoreLine < kSets && Set().IsMade(Set().Items().back());
}

// One of what the set ends with is the set's. The others stay as something else.
void DiceEvent::TakeWhole() const {
    // Callers ask IsSetDone() first, which makes sure of the manager used here.
    if (Object* whole = ItemCreateManager::Instance()->GetBuildCompleteObj(Set().Items().back()))
        whole->Send("DestroyItem");
}

bool DiceEvent::PutTogether() {
    if (!IsSetDone())
        return false;
    // This has to happen before the count goes up, because Set() would then name the next set.
    TakeWhole();
    // The old count picks the family, and the new one is in place before the items are changed, so
    // the family already counts as no longer of use by then.
    ItemCreateManager::Instance()->ChangeItemByType(kSetFamilies[run->scoreLine++]);
    SaveTrack();
    // True only for the set that completes them all.
    return run->scoreLine == kSets;
}

// The knight has something of each set that is back; when there is no mountain any more, all of them are.
static std::string KnightStands() {
    static constexpr const char* kStands[] = {"stand2", "stand2_picnic", "stand2_bath", "stand2_king"};
    const DiceEvent& event = DiceEvent::Instance();
    // There is one stand more than there are sets, so scoreLine fits from 0 to kSets; without a
    // run the last one is used.
    return kStands[event.run ? event.run->scoreLine : DiceEvent::kSets];
}

static const bool s_stances = Stance::Add("perhaps", KnightStands) && Stance::Add("speekid_111", KnightStands);

// The end

// The player may see only then how it is put together.
void DiceEvent::Ending() {
    if (IsSetDone())
        TakeWhole();
}

void DiceEvent::PayRest() {
    // The finds and the prize are removed from the run as they are taken, so paying again would
    // not give them twice.
    Rewards::Give(TakeLanded());
    if (IsCured())
        Rewards::Give(TakeChapterPrize());
    // A finished set that was never put together is counted now, and the extra die is given only
    // if it was the last one missing.
    if (PutTogether())
        Rewards::Give({{kLuckyDice, 1}});
    PassEvent::PayRest();
}

std::vector<ItemReawrdInfo> DiceEvent::Left() const { return {{kPairOfDice, run ? run->dicenum : 0}}; }

// Testers

static bool AddTestPoints(const std::string& typed) {
    DiceEvent::Instance().AddPoints(TestCtl::Amount(typed, 10));
    // AddPoints() drops points without a word when the event is not open, so this tells whether
    // they could count.
    return DiceEvent::Instance().IsOpen();
}

static bool AddTestDice(const std::string&) {
    DiceEvent::Instance().dice.Add(10);
    return DiceEvent::Instance().HasRun();
}

static const bool s_rows = TestCtl::Add(4, {"dice/button", "446", AddTestPoints}) &&
                           TestCtl::Add(5, {"dice/button", "+10", AddTestDice});
