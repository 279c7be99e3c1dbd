/*
 * Runs the riddle of the pot: cherries pay for invited colours, brooms sweep out wrong ones, and a
 * full row is judged at once. What must last is kept in the run's MagicData; the Pot that Riddle()
 * makes holds only references into it, so a move on the pot changes the record that is then saved.
 * InitLevelInfo deals a level, Invite plays it and deals the next when it is won. Cherries and
 * brooms come in through UpdateGuoshiNum, from the land, videos or purchases.
 */
#include "game/events/riddle/MagicEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/calendar/EventItems.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MaxMineraItem.h"
#include "game/land/PointAt.h"
#include "game/ui/Rewards.h"

static Table<PassLevel> s_track("magicLevelList", "acitivtyExcel");
// InitLevelInfo takes the id of the last row as the highest level, so that row must belong to the
// last level.
static Table<MagicRewardInfo> s_levels("magicRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<MagicEvent>();
// The tower has a present every day.
static const bool s_class = ItemCreateManager::items.OfIds({"12218"}, Use<HourLimitItem>);

MagicEvent& MagicEvent::Instance() {
    static MagicEvent event;
    return event;
}

// The end of the range is exclusive, hence the + 1: a tree bears 7 or 8 cherries, and one tree in
// ten has a broom besides.
static std::vector<std::string> GrowCherries(const std::string& cherry) {
    constexpr int kLeast = 7, kMost = 8, kBrooms = 10;  // in a hundred trees
    std::vector<std::string> tree(size_t(Random::Range(kLeast, kMost + 1)), cherry);
    if (Random::Range(0, 100) < kBrooms)
        tree.emplace_back(MagicEvent::kBroom);
    return tree;
}

MagicEvent::MagicEvent()
    : PassEvent({.order = 55, .ids = {kId}, .length = 2 * Clock::kDay, .window = 151200, .needsCell = true, .dialog = "OpenMagicDlg",
                 .popup = 64, .story = 3940, .rest = "MagicEndDlg", .button = "magicBtn", .place = 55, .changed = {"264", "265", "266"}},
                "magicdata", {97, "magicData"}),
      m_trees({kTree}, "magicdropinfo", {98, "magicDropList"}, GrowCherries) {
    // A record whose pot can't be won is dealt anew at the same level: level 5 goes down to 4, and
    // InitLevelInfo raises it to 5 again with a new row and prize.
    run.onRead.Add([this] {
        if (run && !Riddle().IsWhole()) {
            --run->level;
            InitLevelInfo();
        }
    });
    // Cherries and brooms from the land become mere counts in the run, and only while the event is
    // open.
    EventItems::HandIn({kCherry, kBroom}, [this](const std::string&) { return IsOpen(); },
                       [this](const std::string& item) { UpdateGuoshiNum(item, 1); });
    EventItems::Explain({"264"}, "MagicShowDlg", 0);
    MaxMineraItem::magicLeft.Add([this] { return LeftTime(); });
}

// Brings a loaded record back into the ranges that the code relies on. trueNum is counted again
// from trueList because Invite uses it as the bound when it indexes that list.
void MagicData::AfterLoad() {
    constexpr int kPots = 4, kMostLevels = 10000;
    guoIndex = std::clamp(guoIndex, 1, kPots);
    robe = std::clamp(robe, 0, MagicEvent::kAllColours);
    level = std::clamp(level, 1, kMostLevels);
    trueNum = int(trueList.size());
}

const std::vector<Rec<PassLevel>>& MagicEvent::Levels() const { return s_track.Rows(); }

// A new run has level 0, and InitLevelInfo makes it 1. The three cherries are enough for the two
// slots of the first lesson.
void MagicEvent::Prepare(const ActivityServerInfo&) {
    run->guoshiNum = 3;
    run->removeItemNum = 1;
    InitLevelInfo();
}

bool MagicEvent::IsLesson() const { return run && run->level <= 2 && Store::Int(kLesson) < 3; }

// Beyond the last level come others like it.
void MagicEvent::InitLevelInfo() {
    // The level itself goes on counting, only the row is capped: if the last id were 20, level 23
    // would draw from the rows of 20.
    int level = std::min(++run->level, s_levels.Rows().back()->id);
    auto rows = s_levels.All([=](const MagicRewardInfo& row) { return row.id == level; });
    const MagicRewardInfo& row = *rows.at(size_t(Random::Range(0, int(rows.size()))));
    run->rewardItem = row.rewardItem;
    run->rewardNum = row.rewardNum;
    run->guoIndex = row.guoIndex;
    if (IsLesson()) {
        // Two colours are hidden, with no other at level 1 and one other at level 2. The prizes of
        // the drawn row are replaced as well.
        Riddle().Hide(2, run->level - 1);
        run->rewardItem = run->level == 1 ? "1720,1690" : "1751,2080";
        run->rewardNum = "1,1";
    } else {
        Riddle().Hide(row.colorNum, row.ganraoNum);
    }
    // Counted from the list, since the pot hides fewer colours than asked for when it runs out of
    // them.
    run->trueNum = int(run->trueList.size());
}

std::vector<ItemReawrdInfo> MagicEvent::Prize() const { return Rewards::Of(Split(run->rewardItem, ','), Split(run->rewardNum, ',')); }

// Puts a colour into the first free slot for one cherry; a refused colour costs nothing. When that
// fills the row it is judged here, so a saved row is not left full. The prize and the cherries to
// return must be read before InitLevelInfo, which overwrites rewardItem, rewardNum and trueNum.
MagicEvent::Move MagicEvent::Invite(int colour) {
    if (!IsOpen() || run->guoshiNum < 1)
        return {};
    Pot pot = Riddle();
    Move move{pot.Invite(colour)};
    if (move.slot < 0)
        return move;
    --run->guoshiNum;
    if (pot.IsFull()) {
        if (IsLesson())
            run->trueList = pot.Row();  // whoever was invited is right
        // Must run before Judge, which adds a row and thereby changes what IsFound answers. If
        // slots 0 and 2 are newly right, the robe takes the colour of slot 2, as the later one
        // wins.
        for (int slot = 0; slot < run->trueNum; ++slot)
            if (pot.Row()[size_t(slot)] == run->trueList[size_t(slot)] && !pot.IsFound(slot))
                run->robe = pot.Row()[size_t(slot)];
        move.right = pot.Judge();
        if (!Holds(move.right, false)) {
            move.prize = Prize();
            move.cherries = IsLesson() ? run->trueNum : 0;
            run->guoshiNum += move.cherries;
            // Still the level that was just won, as InitLevelInfo hasn't raised it yet.
            if (run->level >= Pot::kColours)
                run->robe = kAllColours;
            InitLevelInfo();
        }
    }
    SaveTrack();
    Rewards::Grant(move.prize);
    return move;
}

// The cherry comes back only if a colour really left its slot; UpdateGuoshiNum also saves the
// changed row.
int MagicEvent::SendBack(int slot) {
    int colour = IsOpen() ? Riddle().SendBack(slot) : 0;
    if (colour)
        UpdateGuoshiNum(kCherry, 1);
    return colour;
}

// A broom is used up only when a colour went. If that colour stood in the row, its slot becomes
// free but its cherry isn't returned.
int MagicEvent::Sweep() {
    int colour = IsOpen() && run->removeItemNum > 0 && !Riddle().IsFull() ? Riddle().Sweep() : 0;
    if (colour)
        UpdateGuoshiNum(kBroom, -1);
    return colour;
}

// Whatever isn't a cherry counts as a broom. A negative count spends, and the caller has made sure
// that there is enough.
void MagicEvent::UpdateGuoshiNum(const std::string& item, int count) {
    (item == kCherry ? run->guoshiNum : run->removeItemNum) += count;
    SaveTrack();
}

// Brooms

int MagicEvent::GetCdLeftTime() const {
    // In seconds: 600 after the last video, 1200 are left.
    constexpr int64_t kPause = 1800;
    return int(std::max<int64_t>(0, kPause - Clock::Since(run->cdtime)));
}

// Time may have run out during the video.
void MagicEvent::TakeVideoBroom() {
    if (!HasRun())
        return;
    // Set before the broom is added, because that call saves both.
    run->cdtime = Clock::Now();
    UpdateGuoshiNum(kBroom, 1);
}

bool MagicEvent::BuyBrooms(bool forGems) {
    constexpr int kForCoins = 2, kForGems = 5;
    // Only bought is a reference, so raising it changes the run; most is a copy of the limit.
    // Payment isn't taken here, and false means that the limit was reached.
    int &bought = forGems ? run->zsBuy : run->coinBuy, most = forGems ? run->maxZsBuy : run->maxCoinBuy;
    if (bought >= most)
        return false;
    ++bought;
    UpdateGuoshiNum(kBroom, forGems ? kForGems : kForCoins);
    return true;
}

// The big mine by the lake gives cherry stones as long as the pot is open. Only who asks hears why nobody gets on there.
static void LeadToHill(bool isAsked) {
    auto* board = ItemCreateManager::Instance();
    Object* hill = board ? board->Owner().Find("MaxmineraItem").Get() : nullptr;
    const auto mine = PartOf<BaseItem>(hill);
    // Someone who asked goes through MustWait, otherwise the mine's worker and room are checked
    // directly. The pointer appears only if nothing stands in the way.
    if (mine && !(isAsked ? MustWait(hill) : mine->LacksWorker() || mine->LacksRoom()))
        PointAt(*hill);
}

// Brooms are asked for. Who has no cherry left has only closed the page.
void MagicEvent::Find(const std::string& item) {
    const bool isAsked = item == kBroom;
    if (IsOpen())
        WhatHelps{.taken = {item}, .opened = {kTree}, .missing = {kTree}, .source = [=] { LeadToHill(isAsked); }, .isAsked = isAsked}.Find();
}

void MagicEvent::LeadIn() { LeadToHill(false); }
