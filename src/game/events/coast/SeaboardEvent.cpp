/*
 * Runs the coast event: merged things are delivered to build a coast part by part, and spent
 * stamina pays for heaps that drop from an airship. The constructor hooks the event into taps,
 * item creation, stamina and map decoration; from then on the saved run record, its list of built
 * part ids above all, decides what is wanted, finished or shown. A delivery adds a part, which may
 * hand the coast to the player and may move the run to its next line, changing leftover things on
 * the board. Loading goes through Check, which brings saved values back into the range that tables
 * and indices allow.
 */
#include "game/events/coast/SeaboardEvent.h"

#include <algorithm>
#include <map>
#include <tuple>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/ChooseRun.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Turns.h"
#include "game/core/Calendar.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/Models.h"
#include "game/story/Stories.h"
#include "game/core/Tables.h"
#include "game/land/InSight.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/MapBgCtl.h"
#include "game/ui/Guide.h"

constexpr int64_t kWeek = 7 * Clock::kDay;
constexpr int kTapToSend = 18291;
// What is merged for one line after the other
static constexpr const char* kLines[] = {"237", "238", "239", "240", "241"};

constexpr const char* kAirship = "seaboardfeiting";
Sought<Object> SeaboardEvent::Airship() {
    auto* board = ItemCreateManager::Instance();
    // Without a board there is no airship either, so callers have to test the result.
    return board ? board->Owner().Find(kAirship) : nullptr;
}

static KeyedTable s_coasts("seaboardConfigs", &SeaboardConfig::seaboardid, "acitivtyExcel");
static Table<SeaboardRewardInfo> s_parts("seaboardRewardInfos", "acitivtyExcel");
static Table<SeaboardMineInfo> s_mines("seaboardMineInfos", "acitivtyExcel");
static Table<SeaboardTileInfo> s_tiles("seaboardTileInfos", "acitivtyExcel");

static const bool s_model = Models::Add<SeaboardEvent>();

SeaboardEvent& SeaboardEvent::Instance() {
    static SeaboardEvent event;
    return event;
}

// The finished things of all lines, of which the parts are built
static EventItems::Items Loads() {
    EventItems::Items loads;
    for (const auto& part : s_parts.Rows())
        if (part->needitemid != 0)
            AddOnce(loads, ToText(part->needitemid));
    return loads;
}

// The hooks capture this and are not taken out again here; that works because the one event is a
// static inside Instance() and outlives the boards.
SeaboardEvent::SeaboardEvent()
    : TimedEvent({.order = 200, .ids = {kOnce, kInTurn}, .level = 10, .needsCell = true, .mayBegin = [this] { return MayBegin(); },
                  .dialog = "OpenSeaboardDlg", .popup = 7201, .farewell = true, .button = "seaboardbtn", .place = 60,
                  .figure = kAirship,
                  .removed = {kHeaps}, .changed = {std::begin(kLines), std::end(kLines)}}) {
    state.onRead.Add([this] { Check(); });
    MapBgCtl::decoration.Add([this](int type) { return CoastOn(type); });
    const Some<MapKind> maps{MapKind::Main, MapKind::Island};
    Hooks::tiLiSpent.Add(maps, [this](int stamina) { GatherStamina(stamina); });
    EventItems::StaminaFlies(kInTurn, "seaboardtili", maps, [this] { return IsOpen(); });
    for (int line = 0; line < int(std::size(kLines)); ++line)
        ItemCreateManager::ofUse[kLines[line]] = [this, line] { return IsOfUse(line); };
    ItemCreateManager::taken.Add(kInTurn, [this](const ItemInfo& info, Vec3 from) { return TakesAsNext(info, from); });
    ItemCreateManager::taps.OfIds(Loads(), [this](BaseItem& item) {
        // Refuses the tap while the previous delivery is still being shown, and for things other
        // than the one the current part needs.
        if (IsShowing() || !CanActivitySeaboard(item.Info()->itemId))
            return false;
        Deliver(item);
        return true;
    }, kTapToSend);
    BaseItem::marks.Add(kInTurn, MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (item.Info()->composeId.empty() && CanActivitySeaboard(item.Info()->itemId))
            pictures.push_back("coast/wanted");
    });
}

// One that is whole is remembered until the next one comes.
static void GoOn(Saved<Rec<SeaboardState>>& state) {
    auto isKnown = [](const SeaboardInfo& run) { return bool(SeaboardEvent::GetSeaboardConfig(run.seaboardid)); };
    const Rec<SeaboardInfo> last = state->seaboardInfo;
    // A finished run is held back from ChooseRun so that another can take its place. If none does,
    // it is put back below, and if there is nothing at all an empty record is stored, so the
    // pointer is never null.
    Rec<SeaboardInfo> now = last->allcomplete ? nullptr : last;
    const bool changes = ChooseRun(state, now, &SeaboardInfo::openTime, [](const auto& run) { return run.remaintime; }, isKnown);
    if (!now && last->allcomplete && isKnown(*last))
        now = last;
    state->seaboardInfo = now ? now : std::make_shared<SeaboardInfo>();
    if (changes)
        state.Save();
}

// What comes from a file leads into tables and layouts.
void SeaboardEvent::Check() {
    auto isCoast = [](int coast) { return bool(GetSeaboardConfig(coast)); };
    // The loop below dereferences the config of each coast in the list, so unknown ones have to be
    // sorted out first.
    Unseen(state).Sort(state->seaboardAcquireds, [=](const auto& owned) { return isCoast(owned->seaboardid); });
    for (const auto& owned : state->seaboardAcquireds)
        owned->type = GetSeaboardConfig(owned->seaboardid)->type;
    // Types count from 1 and slots from 0, so type 1 is slot 0. A slot ends as 0, meaning no
    // choice, unless its coast is owned and belongs to that very stretch.
    state->decorationseabaordids.resize(SeaboardState::kStretches);
    for (int type = 1; type <= SeaboardState::kStretches; ++type) {
        int& shown = state->decorationseabaordids[size_t(type - 1)];
        Unseen(state, "shown" + ToText(type)).Choice(shown, 0, isCoast);
        Rec<SeaboardAcquired> owned = state->GetAcquiredSeaboard(shown);
        shown = owned && owned->type == type ? shown : 0;
    }
    GoOn(state);
    SeaboardInfo& run = Run();
    // Line and level are later cast to size_t for an index; a negative one would become huge and
    // select the last row.
    run.line = std::max(run.line, 0);
    run.minelevel = std::max(run.minelevel, 0);
    run.usetili = std::max(run.usetili, 0);
    auto parts = GetSeaboardActivityParts(run.seaboardid);
    // Part ids that don't belong to this coast are dropped, or they would stay in the record
    // without matching any part.
    std::erase_if(run.activitypartids, [&](int id) { return std::ranges::none_of(parts, [=](const auto& part) { return part->id == id; }); });
}

// Coasts

Rec<SeaboardConfig> SeaboardEvent::GetSeaboardConfig(int seaboardid) { return s_coasts.Find(seaboardid); }

std::vector<Rec<SeaboardTileInfo>> SeaboardEvent::GetSeaboardTileInfos(int type) {
    return s_tiles.All([=](const SeaboardTileInfo& row) { return row.type == type; });
}

SeaboardEvent::Parts SeaboardEvent::GetSeaboardActivityParts(int seaboardid) {
    // Rows without a needed item are no parts at all here, so they count neither for gifts nor for
    // completion.
    return s_parts.All([=](const SeaboardRewardInfo& row) { return row.seaboardid == seaboardid && row.needitemid != 0; });
}

// The player's choice wins over the coast being built; if there is neither, the result is 0.
int SeaboardEvent::CoastOn(int type) const { return Chosen(type) ? Chosen(type) : BuildingOn(type); }

int SeaboardEvent::BuildingOn(int type) const {
    return HasRun() && GetSeaboardConfig(Run().seaboardid)->type == type ? Run().seaboardid : 0;
}

void SeaboardEvent::Choose(int type, int seaboardid) {
    // A type outside the slots makes at() throw instead of writing elsewhere.
    state->decorationseabaordids.at(size_t(type - 1)) = seaboardid;
    state.Save();
}

int SeaboardEvent::Built(int seaboardid) const {
    if (IsBuilding(seaboardid))
        return Points();
    Rec<SeaboardAcquired> owned = state->GetAcquiredSeaboard(seaboardid);
    auto parts = GetSeaboardActivityParts(seaboardid);
    // For a coast that isn't being built the basis counts as whole once it is owned: eight basis
    // parts and three decorations give 11. A coast not owned gives 0.
    auto basis = std::ranges::count(parts, SeaboardRewardInfo::Basis, [](const auto& part) { return part->type; });
    return owned ? int(basis) + owned->decorationnum : 0;
}

void SeaboardEvent::ShowCoast(int type, int seaboardid, int decorations, bool preview) {
    EventManager::dispatchEvent(EventType::DECORATIONBOARDEVENT, std::tuple(seaboardid, type, decorations, preview));
}

// The run

// The first coast comes first: as long as it could begin and is the player's already, nothing else does.
bool SeaboardEvent::MayBegin() const {
    if (Calendar::Begun(kOnce, WindowOf(kOnce)))
        return !state->GetAcquiredSeaboard(kOnce);
    auto stands = [](const auto& coast) { return coast->iscomplete; };
    // Four is also the number of coasts that Begin takes in turn. With fewer records, or one that
    // isn't complete, something is left to build.
    return state->seaboardOpenInfos.size() < 4 || !std::ranges::all_of(state->seaboardOpenInfos, stands);
}

static int64_t LengthOf(const ActivityServerInfo& entry) { return std::clamp(ToInt(entry.activity_param), 0, 365) * Clock::kDay; }

// A run that is shorter than a week doesn't begin again after its end.
int64_t SeaboardEvent::WindowOf(int id) const {
    Rec<ActivityServerInfo> entry = Calendar::Find(id);
    // A parameter of 3 gives a window of three days, one of 30 gives seven; an unknown id gives 0.
    return entry ? std::min(kWeek, LengthOf(*entry)) : 0;
}

bool SeaboardEvent::HasPlayed(int64_t start) const {
    // Counts a start as played if it is the run's own, or if the run's time isn't over yet. A
    // record without an open time has played nothing.
    return Run().openTime && (Run().openTime == start || Clock::Since(Run().openTime) < Run().remaintime);
}

// Everybody sees the last part come to its place first.
bool SeaboardEvent::IsDone() const { return ActivitySeaboardAllPart() && !IsShowing(); }

void SeaboardEvent::MoveStart(int64_t now) {
    Run().openTime = now;
    state.Save();
}

void SeaboardEvent::Begin(int64_t start, const ActivityServerInfo& entry) {
    auto stands = [](const SeaboardOpenInfo& coast) { return coast.iscomplete; };
    // Replaces the whole record, so built parts, line, heap level and stamina of the last run
    // don't carry over.
    Run() = {.openTime = start, .seaboardid = kOnce, .remaintime = int(LengthOf(entry))};
    if (entry.activity_number != kOnce)
        Run().seaboardid = NextTurn(state->seaboardOpenInfos, {1001, 1002, 1003, 1004}, &SeaboardOpenInfo::id,
                                    &SeaboardOpenInfo::opennums, stands)->id;
    state.Save();
}

int SeaboardEvent::Story() const { return GetSeaboardConfig(Run().seaboardid)->startstoryid; }

void SeaboardEvent::Begun() {
    int type = GetSeaboardConfig(Run().seaboardid)->type;
    ShowCoast(type, CoastOn(type));
}

// The airship has brought the first heap along, for whoever knows what it is about.
void SeaboardEvent::BoardStands() {
    // Only until the first heap is paid out; later ones have to be earned with stamina.
    if (!Run().firstopenpass)
        DropMine();
    FirstSteps().GoOn();
}

// What was built stays. Of ruins the sea takes back the rest.
void SeaboardEvent::Forget() {
    // Fetched before the run may be emptied below, because its stretch and its closing story are
    // still needed afterwards.
    Rec<SeaboardConfig> coast = GetSeaboardConfig(Run().seaboardid);
    if (ActivitySeaboardAllPart())
        Run().allcomplete = true;
    else
        Run() = {};
    // Read before GoOn, which may put another run in place of this one.
    const bool isWhole = Run().allcomplete;
    state->isInDecorationing = false;
    GoOn(state);
    SaveTrack();
    ShowCoast(coast->type, CoastOn(coast->type));
    if (isWhole)
        Stories::Play(coast->completestoryid);
}

bool SeaboardEvent::Calls() const { return HasReward() || (IsOpen() && bookCalls()); }

void SeaboardEvent::SaveTrack() {
    state.Save();
    changed();
}

std::vector<GiftTrack::Gift> SeaboardEvent::OwnGifts() const {
    std::vector<Gift> gifts;
    for (const auto& part : GetSeaboardActivityParts(Run().seaboardid)) {
        gifts.push_back({int(gifts.size()) + 1, ParseRewards(ForSeason(part->seasonrewards))});
        std::ranges::reverse(gifts.back().rewards);  // all have a chest; what is their own is seen first
    }
    return gifts;
}

// Building

Rec<SeaboardRewardInfo> SeaboardEvent::GetCurActivityPart() const {
    if (!IsOpen())
        return nullptr;
    // The first part in table order that isn't in the record yet, which makes the parts go up
    // strictly in that order. Null when the event is closed or nothing is left.
    return First(GetSeaboardActivityParts(Run().seaboardid), [this](const auto& part) { return !Holds(Run().activitypartids, part->id); });
}

bool SeaboardEvent::CanActivitySeaboard(const std::string& itemId) const {
    Rec<SeaboardRewardInfo> part = GetCurActivityPart();
    return part && ToText(part->needitemid) == itemId;
}

template <class Fits>
static bool AllStand(const SeaboardInfo& run, Fits fits) {
    // True as well when no part fits, so callers for whom an empty set matters need a check of
    // their own.
    return std::ranges::all_of(SeaboardEvent::GetSeaboardActivityParts(run.seaboardid),
                               [&](const auto& part) { return !fits(*part) || Holds(run.activitypartids, part->id); });
}

bool SeaboardEvent::BasisSeaboardComplete() const {
    return AllStand(Run(), [](const SeaboardRewardInfo& part) { return part.type == SeaboardRewardInfo::Basis; });
}

bool SeaboardEvent::LinePartsAllComplete() const {
    return AllStand(Run(), [this](const SeaboardRewardInfo& part) { return part.linenum == Run().line + 1; });
}

bool SeaboardEvent::ActivitySeaboardAllPart() const {
    // A run that never began may have no parts, and would pass as fully built without the test for
    // its open time.
    return Run().openTime && AllStand(Run(), [](const SeaboardRewardInfo&) { return true; });
}

void SeaboardEvent::AddPoints(int parts) {
    while (parts-- > 0)
        ActivitySeaboardParts();
}

void SeaboardEvent::ActivitySeaboardParts() {
    Rec<SeaboardRewardInfo> part = GetCurActivityPart();
    if (!part)
        return;
    // Recorded before the checks that follow, as they have to see this part among the built ones.
    Run().activitypartids.push_back(part->id);
    if (part->type == SeaboardRewardInfo::Decoration)
        state->AcquiredsSeaboard(Run().seaboardid, GetSeaboardConfig(Run().seaboardid)->type, 1);
    else if (part->type == SeaboardRewardInfo::Basis && BasisSeaboardComplete())
        AcquireCoast();
    if (LinePartsAllComplete())
        BeginNextLine();
    SaveTrack();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

// It is the player's from now on, and shown on its stretch.
void SeaboardEvent::AcquireCoast() {
    const int coast = Run().seaboardid, type = GetSeaboardConfig(coast)->type;
    state->AcquiredsSeaboard(coast, type, 0);
    state->decorationseabaordids.at(size_t(type - 1)) = coast;
    state->isInDecorationing = true;
    // Only the record of this coast is newly marked; those marked before stay so. MayBegin and
    // Begin read these marks.
    for (const auto& turn : state->seaboardOpenInfos)
        turn->iscomplete = turn->iscomplete || turn->id == coast;
}

void SeaboardEvent::BeginNextLine() {
    constexpr int kNextStretch = 8115;
    ++Run().line;
    // Needs the line already raised: ChangeLine takes the things of the line before it and turns
    // them into the present one.
    ChangeLine();
    if (!ActivitySeaboardAllPart())
        Hooks::showTip(kNextStretch);
}

// However the way there ends, for instance with a journey.
bool SeaboardEvent::IsShowing() const {
    constexpr double kLongest = 6;
    // Six seconds is the upper limit; TellBuilt ends the showing sooner by moving the time of
    // delivery far into the past.
    return Clock::Time() - m_delivered < kLongest;
}

// It is the shore's before it flies there.
void SeaboardEvent::Deliver(BaseItem& item) {
    // Set before the part is counted, so that IsDone stays false when this delivery completes the
    // coast and its flight can still be seen.
    m_delivered = Clock::Time();
    item.Board().CollectAll(
        &item.Owner(), {}, [this](const ItemInfo&, Vec3) { ActivitySeaboardParts(); },
        [](const ItemInfo& info, Vec3 from) {
            // The flight is only for show. The part is counted by the other callback, whether or
            // not there is an airship.
            if (auto airship = Airship())
                airship->Send("TakeAboard", std::pair(info.itemId, from));
        });
}

void SeaboardEvent::TellBuilt() {
    m_delivered = -1e9;
    if (!HasRun())
        return;
    Rec<SeaboardAcquired> owned = state->GetAcquiredSeaboard(Run().seaboardid);
    // Ownership with no decorations yet means that the basis is complete and nothing has been
    // added to it, so the coast is announced here and not after later parts.
    if (owned && owned->decorationnum == 0)
        finished(owned->seaboardid);
    ShowNow();
}

// Lines: what is left of one becomes a thing of the next, as grand as it was.

std::string SeaboardEvent::FormOf(const ItemInfo& info) const {
    auto line = std::ranges::find(kLines, info.itemType) - std::begin(kLines);
    std::string form = info.itemId;
    for (; line < std::min<int64_t>(Run().line, std::size(kLines)); ++line)
        if (Rec<ItemChangeInfo> change = ItemRows::GetChangeInfo(form))
            form = change->nItemId2;
    return form;
}

// Things of an earlier line may still come out of a heap or a plane.
bool SeaboardEvent::TakesAsNext(const ItemInfo& info, Vec3 from) const {
    std::string form = IsOpen() ? FormOf(info) : info.itemId;
    // False when the form is unchanged, or when the new thing couldn't be created.
    return form != info.itemId && ItemCreateManager::Instance()->CreateItemByPosition(form, from);
}

void SeaboardEvent::ChangeLine() const {
    auto* board = ItemCreateManager::Instance();
    // Beyond the last line there is no next form to aim for. Below, line - 1 is used as an index,
    // so the line must be at least 1, which BeginNextLine sees to.
    if (!board || Run().line >= int(std::size(kLines)))
        return;  // what is left changes when the run ends
    for (Object* item : board->GetItemListByItemType(kLines[Run().line - 1]))
        if (Object* changed = board->ChangeItem(item, FormOf(*item->Get<BaseItem>()->Info())))
            changed->Get<BaseItem>()->PlayComoseEffect();
    Object* heap = board->GetItemByItemType(kHeaps);
    if (!heap)
        return;
    const auto& work = heap->Get<KanFaItem>()->Work();
    // A heap that is being worked on, or still has drops waiting, is left alone, as replacing it
    // would lose them.
    if (*work.state == FellingItem::Progress::Idle && work.drops->empty())
        board->ChangeItem(heap, GetMineId());
}

// The airship

static Rec<SeaboardMineInfo> MineOf(const SeaboardInfo& run, int level) {
    auto mines = s_mines.All([&](const SeaboardMineInfo& mine) { return mine.seaboardid == run.seaboardid; });
    // Levels past the last row keep using it: with four rows, level 9 reads row 3. Without any row
    // a blank record is given, so callers can read it without a test.
    return mines.empty() ? std::make_shared<SeaboardMineInfo>() : mines[std::min(size_t(level), mines.size() - 1)];
}

// The price is that of the next level, while GetMineId reads the present one.
int SeaboardEvent::NeededTiLi() const { return MineOf(Run(), Run().minelevel + 1)->needtili; }

std::string SeaboardEvent::GetMineId() const {
    const auto ids = MineOf(Run(), Run().minelevel)->mineids;
    // Each level has an id per line; if there are fewer ids than lines, the last one serves for
    // the rest.
    return ids.empty() ? "" : ToText(ids[std::min(size_t(Run().line), ids.size() - 1)]);
}

void SeaboardEvent::GatherStamina(int stamina) {
    if (!IsOpen())
        return;
    Run().usetili += stamina;
    SaveTrack();
}

bool SeaboardEvent::MayDrop() const {
    auto* board = ItemCreateManager::Instance();
    // The first heap waits for the news to be over and costs nothing; from then on the gathered
    // stamina must cover the price. Only one heap may lie on the board at a time.
    const bool isReady = Run().firstopenpass ? Run().usetili >= NeededTiLi() : !IsNews();
    return board && IsOpen() && isReady && !ActivitySeaboardAllPart() && board->Map().hasIdleTile() && !board->GetItemByItemType(kHeaps);
}

// Out of the airship; what has no room below it may lie anywhere that one sees.
bool SeaboardEvent::PutMine() const {
    const auto airship = Airship();
    const Vec3 from = airship ? airship->Position() + kBasket : Vec3();
    const Rec<MapTileInfo> free = InSight::Nearest(Grid::At(from + kBelow));
    // Uses the board without a test, so MayDrop must have passed first, as it does in DropMine.
    return free && ItemCreateManager::Instance()->CreateItemByItemId(GetMineId(), free->localPos, from);
}

bool SeaboardEvent::DropMine() {
    if (!MayDrop())
        return false;
    // The exchange tells the first drop from later ones and marks it in one go. Stamina is taken
    // off before the level rises, since the price depends on the level: at level 0 it is row 1's,
    // and raising first would charge row 2's. What is left over stays for the next heap.
    if (std::exchange(Run().firstopenpass, true)) {
        Run().usetili -= NeededTiLi();
        ++Run().minelevel;
    }
    SaveTrack();
    return PutMine();
}

// Lessons. Each coast has words of its own for them.

static Object* Heap() {
    auto* board = ItemCreateManager::Instance();
    Object* heap = board ? board->GetItemByItemType(SeaboardEvent::kHeaps) : nullptr;
    // Null while no heap lies there, so the lesson step has nothing to point at.
    return heap ? EventItems::Spot(*heap) : nullptr;
}

static Sought<Object> FullAirship() {
    return SeaboardEvent::Instance().MayDrop() ? SeaboardEvent::Airship() : nullptr;
}

static Guide& Lesson(const char* name, std::vector<Guide::Step> steps) {
    static std::map<std::string, Guide> lessons;
    const int coast = SeaboardEvent::Instance().Run().seaboardid;
    const std::string key = name + ToText(coast);
    auto goes = [coast] { return SeaboardEvent::Instance().IsOpen() && SeaboardEvent::Instance().IsBuilding(coast); };
    // One guide is kept per name and coast, such as "coastSteps1002". If the key exists, the steps
    // passed in are ignored. References stay valid because a map doesn't move its entries.
    return lessons.try_emplace(key, Guide::Kept(key), goes, std::move(steps)).first->second;
}

Guide& SeaboardEvent::FirstSteps() const {
    // The config is dereferenced at once, so this may only be called while the run has a known
    // coast.
    Rec<SeaboardConfig> coast = GetSeaboardConfig(Run().seaboardid);
    return Lesson("coastSteps", {{.mark = 1, .target = "SeaboardDlg/view/fdjbtn", .text = coast->lanid1},
                                 {.mark = 2, .find = Heap, .text = coast->lanid2, .away = 56}});
}

Guide& SeaboardEvent::FirstLoad() const {
    // Points at the airship only while a heap can be dropped; until then FullAirship gives null.
    return Lesson("coastLoad", {{.mark = 1, .find = FullAirship, .text = GetSeaboardConfig(Run().seaboardid)->lanid3, .away = 56}});
}
