/*
 * Runs a week of suppers at a table of covered plates. Forks lift plates; a plate may bring
 * points, a dish to take home or the supper itself, after which ClearTable hands out the box and
 * lays the next table. Pieces of a picture arrive as a currency through AddPieces and unlock gifts
 * of their own. Dishes, pieces and taken gifts are kept in the run, which Check puts in order
 * after loading, while unseen lives outside it. PayRest gives out what was left unclaimed.
 */
#include "game/events/foodstall/FoodActEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FromButton.h"
#include "game/player/avatars/HeadModel.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/Rewards.h"

constexpr int kFrame = 140;

static Table<PassLevel> s_levels("foodActLevelList", "acitivtyExcel");
static Table<FoodActRewardInfo> s_picture("foodActRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<FoodActEvent>();
// The house of four gives presents for a week.
static const bool s_class = ItemCreateManager::items.OfIds({"12618"}, Use<HourLimitItem>);
// Registers pieces as a currency, so a reward that contains kPiece ends up in AddPieces and not on
// the map.
static const bool s_pieces = Rewards::AddCurrency(FoodActEvent::kPiece, [](int pieces) { FoodActEvent::Instance().AddPieces(pieces); });

FoodActEvent& FoodActEvent::Instance() {
    static FoodActEvent event;
    return event;
}

FoodActEvent::FoodActEvent()
    : PassEvent({.order = 58, .ids = {kId}, .length = 7 * Clock::kDay, .window = 5 * Clock::kDay, .level = 8, .duringIslandGuide = true,
                 .dialog = "OpenFoodActDlg", .popup = 71, .rest = "FoodEndDlg", .button = "foodActBtn", .place = 58, .figure = "foodNpc",
                 .removed = {"274"}, .changed = {"276"}, .undelivered = {"12601", "12602"}},
                "foodactdata", {102, "foodActData"}) {
    run.onRead.Add([this] { Check(); });
    // The list belongs to the player who won the pieces and isn't part of the run, so it has to be
    // emptied by hand.
    Hooks::playerChanged.Add([this] { unseen.clear(); });
    EventItems::Explain({"274"}, "FoodShow", 1);
    EventItems::Explain({"276"}, "FoodShow", 2);
}

const std::vector<Rec<PassLevel>>& FoodActEvent::Levels() const { return s_levels.Rows(); }

void FoodActEvent::Prepare(const ActivityServerInfo&) {
    constexpr int kWelcome = 2;
    run->chaziNum = kWelcome;
    // Remembers for the whole run whether the frame is still to be won. GiftOf reads this and not
    // the current possession, so the last gift doesn't change midway.
    run->isGetHeadk = HeadModel::Instance().IsHasKuang(kFrame) ? 0 : kFrame;
    unseen.clear();
    Table().LayNext();
    KeepQuiet();
}

void FoodActEvent::Begun() {
    constexpr int kSupper = 92198;
    CallFromButton(*this, kSupper, 10);
}

void FoodActEvent::Check() {
    if (!run)
        return;
    constexpr int kMost = 1000;  // of anything, in a week
    for (int* count : {&run->level, &run->coinBuy, &run->zsBuy})
        *count = std::clamp(*count, 0, kMost);
    // Either empty, meaning nothing to take home, or one count for each of the three dishes.
    // HasReward relies on the difference.
    run->foodRewardList.resize(run->foodRewardList.empty() ? 0 : 3);
    for (int& dishes : run->foodRewardList)
        dishes = std::clamp(dishes, 0, kMost);
    std::vector<int> pieces;
    // Drops numbers outside the picture and doubles, as StateOf goes by the length of the list: 3,
    // 3, 5 counts as two pieces.
    for (int piece : run->pintuList)
        if (piece >= 0 && piece < kPieces)
            AddOnce(pieces, piece);
    run->pintuList = pieces;
    run->isGetHeadk = run->isGetHeadk ? kFrame : 0;
    run->gaicolor = std::clamp(run->gaicolor, 1, 3);
    if (!run->panziInfo)
        run->panziInfo = std::make_shared<FoodActTaskInfo>();
    if (Table().IsLaid())
        return;
    // One step back before laying: 5 becomes 4, and 0 stays 0.
    run->level = std::max(run->level - 1, 0);
    Table().LayNext();
}

// Supper

Plates::State FoodActEvent::Lift(int plate) {
    constexpr int kForNothing = 2, kForSupper = 10;
    // Covered also means that nothing happened: closed, no fork, or a plate that Table() didn't
    // lift. No fork is spent in these cases.
    if (!IsOpen() || forks.Held() < 1)
        return Plates::Covered;
    Plates::State found = Table().Lift(plate);
    if (found == Plates::Covered)
        return found;
    if (found >= Plates::Pancakes && found <= Plates::Cheese) {
        // The list is empty after TakeDishes and has to get its three places back before counting.
        // The index is the distance from Pancakes, so the three dishes must stay together in the
        // enum, in this order.
        run->foodRewardList.resize(3);
        ++run->foodRewardList[size_t(found - Plates::Pancakes)];
    }
    forks.Use();
    // Supper brings 10 points, an empty plate 2, and a dish none, since it is already a gain.
    AddPoints(found == Plates::Supper ? kForSupper : found == Plates::Empty ? kForNothing : 0);
    return found;
}

std::vector<ItemReawrdInfo> FoodActEvent::ClearTable() {
    if (!Table().IsSupperFound())
        return {};
    // The box has to be read before LayNext replaces the table it belongs to. Until the supper is
    // found the result is empty and the table stays.
    std::vector<ItemReawrdInfo> box = Table().Box();
    Table().LayNext();
    run.Save();
    return box;
}

// To take home

int FoodActEvent::Dishes(Plates::State kind) const {
    return run && !run->foodRewardList.empty() ? run->foodRewardList[size_t(kind - Plates::Pancakes)] : 0;
}

ItemReawrdInfo FoodActEvent::WorthOf(Plates::State kind, int dishes) {
    // Cheese counts double: 3 dishes give 6 of its item, while 3 pies give 3.
    if (kind == Plates::Cheese)
        return {1900, 2 * dishes};
    return {kind == Plates::Pancakes ? 2144 : 2141, dishes};
}

std::vector<ItemReawrdInfo> FoodActEvent::TakeDishes() {
    std::vector<ItemReawrdInfo> taken;
    for (Plates::State kind : {Plates::Pancakes, Plates::Pie, Plates::Cheese})
        if (int dishes = Dishes(kind))
            taken.push_back(WorthOf(kind, dishes));
    // Cleared and not set to zeros, because HasReward asks whether the list is empty.
    run->foodRewardList.clear();
    SaveTrack();
    return taken;
}

// The picture

const std::vector<Rec<FoodActRewardInfo>>& FoodActEvent::PictureGifts() { return s_picture.Rows(); }

std::vector<ItemReawrdInfo> FoodActEvent::GiftOf(const FoodActRewardInfo& gift) {
    const auto& run = Instance().run;
    // The last gift is the frame if the player lacked it when the run began; otherwise its row in
    // the table counts, as for the other gifts.
    if (run && run->isGetHeadk && gift.id == PictureGifts().back()->id)
        return {{kFrames + run->isGetHeadk, 1}};
    return GiftTrack::ParseRewards(GiftTrack::ForSeason(gift.rewardList));
}

RewardCell::State FoodActEvent::StateOf(const FoodActRewardInfo& gift) const {
    if (Holds(run->getPintuRewardList, gift.id))
        return RewardCell::Taken;
    // Unseen pieces count too, so a gift can be ready before its piece is uncovered.
    return int(run->pintuList.size()) >= gift.needNum ? RewardCell::Ready : RewardCell::Waiting;
}

bool FoodActEvent::HasPictureGift() const {
    return run && std::ranges::any_of(PictureGifts(), [this](const auto& gift) { return StateOf(*gift) == RewardCell::Ready; });
}

// Marks the gift as taken but pays nothing; the caller gives out GiftOf, as PayRest does.
void FoodActEvent::Take(const FoodActRewardInfo& gift) {
    AddOnce(run->getPintuRewardList, gift.id);
    SaveTrack();
}

void FoodActEvent::AddPieces(int pieces) {
    if (!run)
        return;
    std::vector<int> free;
    for (int piece = 0; piece < kPieces; ++piece)
        if (!Holds(run->pintuList, piece))
            free.push_back(piece);
    // Draws from the pieces still missing, so none comes twice. If one is missing and three
    // arrive, one is added and the other two lapse.
    for (; pieces > 0 && !free.empty(); --pieces) {
        auto place = free.begin() + Random::Range(0, int(free.size()));
        run->pintuList.push_back(*place);
        unseen.push_back(*place);
        free.erase(place);
    }
    SaveTrack();
}

// Forks

FoodActEvent::Pack FoodActEvent::PackOf(bool large) const {
    return large ? Pack{140, 10, run->zsBuy, run->maxZsBuy} : Pack{30, 2, run->coinBuy, run->maxCoinBuy};
}

// The limit that PackOf also returns isn't compared here, so that is up to the caller.
void FoodActEvent::Buy(bool large) {
    Pack pack = PackOf(large);
    ++pack.bought;
    forks.Add(pack.forks);
}

int64_t FoodActEvent::NextVideo() const {
    constexpr int64_t kRest = 7200;
    // Counts 7200 seconds, two hours, from the time stored by Watched; 0 means that no video has
    // been watched yet.
    return run->cdtime ? Clock::End(run->cdtime, kRest) : 0;
}

// Time may have run out during the video.
void FoodActEvent::Watched() {
    // Asks for a run and not for an open event, so the fork is still given for a video that ended
    // too late.
    if (!HasRun())
        return;
    run->cdtime = Clock::Now();
    forks.Add(1);
}

// The end

bool FoodActEvent::HasReward() const {
    // Dishes count as a reward only once the event is over; before that they are still being
    // collected.
    return run && (AnyReady() || HasPictureGift() || (IsOver() && !run->foodRewardList.empty()));
}

void FoodActEvent::PayRest() {
    // The box goes first: if it holds pieces, they are in the picture before the loop below looks
    // for gifts that are ready.
    Rewards::Give(ClearTable());
    for (const Rec<FoodActRewardInfo>& gift : PictureGifts())
        if (StateOf(*gift) == RewardCell::Ready) {
            // Marked before it is paid, so StateOf no longer calls it ready when the reward goes
            // out.
            Take(*gift);
            Rewards::Give(GiftOf(*gift));
        }
    Rewards::Give(TakeDishes());
    PassEvent::PayRest();
}
