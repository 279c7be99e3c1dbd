/*
 * Runs a week of errands in which things from the board are traded for rewards and points. A run
 * begins on a Tuesday through MayBegin and Prepare; FreshStatueLine draws two statues and an
 * errand for each slot, and does so again on each new day. Needs are written in letters that
 * Decode turns into items by those statues, so they depend on the draw. Trade adds points, points
 * open gifts, and PayRest pays those not yet claimed. Trades and new draws go through Changed,
 * which saves and announces them.
 */
#include "game/events/recycle/RecycleDataCtl.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/calendar/Trade.h"
#include "game/core/BuildModel.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/StatueAssisedInfo.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/life/producers/StatueModel.h"
#include "game/ui/Rewards.h"
#include "game/ui/SawEnough.h"

constexpr int kLength = 6 * Clock::kDay;

static Table<RecycleConfig> s_errands("recycleConfigs", "recycledata");
static Table<RecycleReward> s_gifts("recycleRewards", "recycledata");

static const bool s_model = Models::Add<RecycleDataCtl>();

RecycleDataCtl& RecycleDataCtl::Instance() {
    static RecycleDataCtl event;
    return event;
}

static Rec<StatueAssisedInfo> Assisted(int statueId) {
    return First(ProducerRows::statueAssiseds(), [=](const auto& row) { return row->statueId == statueId; });
}

RecycleDataCtl::RecycleDataCtl()
    : EventOf({.order = 239, .length = kLength, .level = 1, .duringIslandGuide = true, .mayBegin = [this] { return MayBegin(); },
               .dialog = "OpenRecycleDlg", .popup = 5000, .button = "recyclebtn", .place = 80,
               .begins = EventType::OPENRECYCLEACTIVITYEVENT, .ends = EventType::CLOSERCYCLEACTIVITYEVENT},
              "recycledata", {55, "recycleData"}) {
    run.onRead.Add([this] {
        constexpr int kFirst = 390, kSecond = 490;
        // Decode uses a statue's row without asking for it, so if one saved id has none, both are
        // replaced by a fixed pair.
        if (run && (!Assisted(run->lineid1) || !Assisted(run->lineid2)))
            run->lineid1 = kFirst, run->lineid2 = kSecond;
    });
    // Traded errands are replaced as well, so each slot can be traded again and its price for
    // another one starts over. The points stay.
    Hooks::newDay.Add([this] {
        if (IsOpen())
            FreshStatueLine();
    });
}

// When it comes

// Not in the last half hour of a Tuesday, and not on one that it has already skipped.
bool RecycleDataCtl::MayBegin() {
    constexpr int kStatues = 2, kHalfAnHour = 1800;
    int64_t tuesday = CommonUtils::RecycleOpenTime();
    // FreshStatueLine takes two statues from the draw, so there must be two.
    if (StatueModel::Instance().GetHasJianZaoStataue() < kStatues || !CommonUtils::IsToday(tuesday) ||
        CommonUtils::GetDayFreshLeft() <= kHalfAnHour)
        return false;
    // Keeps one Tuesday from being counted at each question. Otherwise a single day could raise
    // notopentime far enough to open the event.
    if (parameters->lastopentime == tuesday)
        return false;
    if (IsCanOpen())
        return true;
    parameters->lastopentime = tuesday;
    ++parameters->notopentime;
    parameters.Save();
    return false;
}

// Two runs in a row without points shut it, and skipped Tuesdays open it again: with notCanYu at 2
// it stays away at notopentime 0, 1 and 2, and comes at 3.
bool RecycleDataCtl::IsCanOpen() const { return parameters->notCanYu < 2 || parameters->notopentime > 2; }

// It shows itself when there is something to trade, and at the end when gifts wait.
void RecycleDataCtl::Prepare(const ActivityServerInfo&) {
    KeepQuiet();
    run->openTime = CommonUtils::RecycleOpenTime();
    run->lastTime = kLength;
    ++parameters->opentimes;
    parameters.Save();
    // Stands last because its Changed saves the run, together with the fields set above.
    FreshStatueLine();
}

// What can be traded when the player comes is no answer to anything, also if they touch the map at once.
void RecycleDataCtl::Invite() {
    constexpr double kComes = 5;
    if (PlayedFor() > kComes)
        ShowNow();
    else
        ShowPopup();
}

void RecycleDataCtl::PayRest() {
    std::vector<ItemReawrdInfo> gifts;
    for (const auto& row : GetRecycleRewards())
        if (StateOf(*row) == RewardCell::Ready) {
            // Noted as taken and saved before anything is given, so a gift can't be paid twice.
            // All of them then come in one Give.
            Claim(*row);
            gifts.push_back(GiftOf(*row));
        }
    if (gifts.empty())
        return;
    Rewards::Give(gifts);
}

void RecycleDataCtl::Forget() {
    // A single point is enough to start the count of idle runs over.
    parameters->notCanYu = run->cureScore ? 0 : parameters->notCanYu + 1;
    parameters.Save();
    run->openTime = 0;
    Changed();
}

// Errands

static Rec<RecycleTask> DrawFrom(const std::vector<Rec<RecycleConfig>>& rows) {
    auto task = std::make_shared<RecycleTask>();
    // rows must not be empty, or at() throws. The new errand starts untraded, with freshTime 0.
    task->taskId = rows.at(size_t(Random::Range(0, int(rows.size()))))->id;
    return task;
}

void RecycleDataCtl::FreshStatueLine() {
    auto statues = StatueModel::Instance().RandomGetStatue(2);
    run->lineid1 = ToInt(statues.at(0)->itemId);
    run->lineid2 = ToInt(statues.at(1)->itemId);
    run->icon1 = Assisted(run->lineid1)->factoryId;
    run->icon2 = Assisted(run->lineid2)->factoryId;
    for (int slot = 0; slot < kSlots; ++slot)
        TaskOf(slot) = DrawFrom(ErrandsFor(slot));
    Changed();
}

void RecycleDataCtl::Changed() {
    run.Save();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

std::vector<Rec<RecycleConfig>> RecycleDataCtl::ErrandsFor(int slot) {
    // Slots count from 0, grades from 1.
    return s_errands.All([=](const RecycleConfig& row) { return row.grade == slot + 1; });
}

Rec<RecycleTask>& RecycleDataCtl::TaskOf(int slot) const {
    return slot == 0 ? run->task1 : slot == 1 ? run->taks2 : run->task3;
}

static Rec<RecycleConfig> RowOf(const RecycleTask& task) {
    // Null when the taskId is not in the table; callers then answer with no needs, no rewards or 0
    // points.
    return s_errands.First([&](const RecycleConfig& row) { return row.id == task.taskId; });
}

ItemReawrdInfo RecycleDataCtl::Decode(const std::string& need) const {
    auto parts = Split(need, ',');
    // In "D,1,2" the letter is neither A nor B, so the statue is the current one. Its boxs are
    // read, step 1 is index 0, and the result is two of that box.
    int statue = parts[0] == "A" ? run->lineid1 : parts[0] == "B" ? run->lineid2 : StatueModel::Instance().GetCurActivityStatueId();
    auto row = Assisted(statue);
    const auto& things = parts[0] == "D" ? row->boxs : row->items;
    return {ToInt(things.at(size_t(ToInt(parts.at(1)) - 1))), ToInt(parts.at(2))};
}

std::vector<ItemReawrdInfo> RecycleDataCtl::NeedsOf(const RecycleConfig& row) const {
    std::vector<ItemReawrdInfo> needs;
    for (const std::string* need : {&row.needitem1, &row.needitem2, &row.needitem3})
        if (!need->empty())
            needs.push_back(Decode(*need));
    return needs;
}

std::vector<ItemReawrdInfo> RecycleDataCtl::NeedsOf(int slot) const {
    auto row = RowOf(*TaskOf(slot));
    return row ? NeedsOf(*row) : std::vector<ItemReawrdInfo>();
}

std::vector<ItemReawrdInfo> RecycleDataCtl::RewardsOf(int slot) const {
    auto row = RowOf(*TaskOf(slot));
    if (!row)
        return {};
    // reward1 is written in letters like a need, reward2 is a plain item id and number.
    auto second = Split(row->reward2, ',');
    return {Decode(row->reward1), {ToInt(second.at(0)), ToInt(second.at(1))}};
}

int RecycleDataCtl::PointsOf(int slot) const {
    auto row = RowOf(*TaskOf(slot));
    return row ? row->reward3 : 0;
}

bool RecycleDataCtl::CanTrade(int slot) const { return IsOffered(slot) && Trade::CanGive(NeedsOf(slot)); }

bool RecycleDataCtl::Trade(int slot) {
    // Asked anew, so a click that comes too late takes nothing. The rewards are not handed out
    // here; true tells the caller that the goods are taken and the points booked.
    if (!CanTrade(slot))
        return false;
    Trade::Take(NeedsOf(slot));
    TaskOf(slot)->completesate = true;
    run->cureScore += PointsOf(slot);
    Changed();
    return true;
}

int RecycleDataCtl::PriceOfAnother(int slot) const {
    // In slot 0 the first costs 2 * 20 = 40 and the next 50. In slot 2, after three paid ones, it
    // is 4 * 20 + 3 * 3 * 10 = 170.
    return (2 + slot) * 20 + TaskOf(slot)->freshTime * (1 + slot) * 10;
}

std::vector<Rec<RecycleConfig>> RecycleDataCtl::DoableFor(int slot) const {
    auto rows = ErrandsFor(slot);
    // Leaves errands that the player could trade at once, so nobody pays for one that can't be
    // done. The present errand may be among them.
    std::erase_if(rows, [this](const auto& row) { return !Trade::CanGive(NeedsOf(*row)); });
    return rows;
}

bool RecycleDataCtl::HasAnother(int slot) const { return !DoableFor(slot).empty(); }

void RecycleDataCtl::DrawAnother(int slot) {
    // Read before the errand is replaced, since a drawn one starts at 0 and the price would fall
    // back. HasAnother must hold, or DrawFrom has no row to pick. The price is not charged here.
    int paid = TaskOf(slot)->freshTime + 1;
    TaskOf(slot) = DrawFrom(DoableFor(slot));
    TaskOf(slot)->freshTime = paid;
    Changed();
}

// True if the day changes before the run ends: 10 hours against 34 left is true, 10 against 10 on
// the last day is false.
bool RecycleDataCtl::BringsMore() const { return IsOpen() && CommonUtils::GetDayFreshLeft() < LeftTime(); }

int RecycleDataCtl::Traded() const {
    int traded = 0;
    for (int slot = 0; slot < kSlots; ++slot)
        traded += TaskOf(slot)->completesate;
    return traded;
}

bool RecycleDataCtl::ItemIsNeed(int itemId) const {
    // An item id of 0 means that no need fitted. IsOpen stands in the loop's condition, so no
    // errand is read when the event is closed.
    for (int slot = 0; IsOpen() && slot < kSlots; ++slot)
        if (First(NeedsOf(slot), [=](const auto& need) { return need.itemId == itemId; }).itemId)
            return true;
    return false;
}

int RecycleDataCtl::News() {
    int first = -1;
    // Goes from the last slot down, so first ends as the lowest. If slots 0 and 2 can newly be
    // traded, both are marked as told and 0 is returned; -1 means no news.
    for (int slot = kSlots - 1; IsOpen() && slot >= 0; --slot)
        if (!TaskOf(slot)->isFirstOpen && CanTrade(slot)) {
            TaskOf(slot)->isFirstOpen = true;
            first = slot;
        }
    if (first >= 0)
        run.Save();
    return first;
}

// Gifts

const std::vector<Rec<RecycleReward>>& RecycleDataCtl::GetRecycleRewards() { return s_gifts.Rows(); }

ItemReawrdInfo RecycleDataCtl::GiftOf(const RecycleReward& row) {
    // A negative stage counts as 0. Item and number are read at the same place of two parallel
    // lists.
    int stage = std::max(0, PlayerView::Now().seasonStage());
    return {ToInt(EntryAt(Split(row.seasonreards, ','), stage)), ToInt(EntryAt(Split(row.seansonnum, ','), stage))};
}

RewardCell::State RecycleDataCtl::StateOf(const RecycleReward& row) const {
    // Asked first, since the score still covers a gift after it is taken. A score equal to
    // needScore is enough.
    if (Holds(run->getscrorerewards, row.id))
        return RewardCell::Taken;
    return run->cureScore < row.needScore ? RewardCell::Waiting : RewardCell::Ready;
}

void RecycleDataCtl::Claim(const RecycleReward& row) {
    // Merely notes the gift. Checking StateOf and handing over GiftOf is up to the caller, as in
    // PayRest.
    run->getscrorerewards.push_back(row.id);
    run.Save();
    EventManager::dispatchEvent(EventType::RECYCLEDATAGETSCOREREARD);
}

bool RecycleDataCtl::HasReward() const {
    return run && std::any_of(s_gifts.Rows().begin(), s_gifts.Rows().end(),
                              [this](const auto& row) { return StateOf(*row) == RewardCell::Ready; });
}

static bool IsAskedFor(const BaseItem& item) {
    // Being wanted is not enough: the board must also let the item's tile give it. The mark and
    // the info line both ask here, so they agree.
    return RecycleDataCtl::Instance().ItemIsNeed(ToInt(item.Info()->itemId)) && item.Board().Sites().MayGive(*item.Tile());
}

// What an errand asks for is marked on the board. A tap would bring it to its statue.
static const bool s_marks = [] {
    BaseItem::marks.Add(MapKind::Main, [](const BaseItem& item, std::vector<std::string>& pictures) {
        if (IsAskedFor(item))
            pictures.push_back("recycle/wanted");
    });
    ItemInfoBar::awaited.Add(MapKind::Main, [](const BaseItem& item) {
        constexpr int kTidyUpWeek = 441;
        return IsAskedFor(item) ? Texts::Of(kTidyUpWeek) : "";
    });
    return true;
}();
