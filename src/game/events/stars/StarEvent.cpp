/*
 * Runs the five star events from one class and a table of kinds: stars come in through Add, Reach
 * turns them into levels, and levels open stamina gifts and rewards. A run goes from Never or Over
 * to Running in Begin, to Complete in Finished when the last level is reached by stars, and to
 * Over in Forget. All progress lives in the saved run; most changes end in Changed, which saves
 * and tells the views. When the run is settled, PayRest must come before Forget, as it still adds
 * stars to a Running run.
 */
#include "game/events/stars/StarEvent.h"

#include <algorithm>
#include <memory>

#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/LatePass.h"
#include "game/core/ActivityServerInfo.h"
#include "game/core/Calendar.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/Texts.h"
#include "game/core/rows/StarRows.h"
#include "game/events/stars/BuildActOverItem.h"
#include "game/net/AdManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

using State = BuildActStateInfo;

constexpr int64_t kTooLate = 10800;  // the last three hours: nobody joins then
constexpr int kLevels = 12;
constexpr int kFirstLevel = 7;

// In the order in which they are looked at
static const StarEvent::Kind kKinds[] = {
    {StarEvent::Build, 101, "BuildActStateInfo", "buildActStateInfo", 27, &StarRows::buildActList, 3, 599, "20101",
     4001, 4009, "stars/build", "stars/land_build", "crew_build", "StarBuild"},
    {StarEvent::Merge, 102, "MergeActStateInfo", "mergeActStateInfo", 28, &StarRows::mergeActList, 4, 499, "20102",
     4022, 4023, "stars/merge", "stars/land_merge", "crew_merge", "StarMerge"},
    {StarEvent::Chest, 103, "BoxActStateInfo", "boxActStateInfo", 29, &StarRows::boxActList, 3, 599, "20103", 4029,
     4030, "stars/chest", "stars/land_chest", "crew_chest", "StarChest"},
    {StarEvent::Order, 106, "OrderActStateInfo", "orderActStateInfo", 30, &StarRows::orderActList, 3, 599, "20104",
     4037, 4038, "stars/order", "stars/land_order", "crew_order", "StarOrder"},
    {StarEvent::Stamina, 107, "UseTiliActStateInfo", "useTiliActStateInfo", 31, &StarRows::useTiliActList, 4, 499,
     "20105", 4058, 4059, "stars/stamina", "stars/land_stamina", "crew_stamina", "StarStamina"},
};

// They are made once, at first use, and stay until the program ends, so the pointers that Current
// and Of hand out can be kept by dialogs.
static const std::vector<std::unique_ptr<StarEvent>>& Five() {
    static const auto events = [] {
        std::vector<std::unique_ptr<StarEvent>> made;
        for (const StarEvent::Kind& kind : kKinds)
            made.push_back(std::make_unique<StarEvent>(kind));
        return made;
    }();
    return events;
}

static const bool s_models = Models::Register([] { Five(); });
static const bool s_build = BuildActOverItem::taken.Add([](int stars, Vec3 from) { StarEvent::Of(StarEvent::Build).Add(stars, from); });

// An unknown id gives the first kind, Build, so callers needn't check for null.
StarEvent& StarEvent::Of(int id) {
    auto event = std::find_if(Five().begin(), Five().end(), [=](const auto& known) { return known->m_kind.id == id; });
    return event == Five().end() ? *Five().front() : **event;
}

StarEvent* StarEvent::Current() {
    for (const auto& event : Five())
        if (event->OpenTime())
            return event.get();
    return nullptr;
}

// A start counts up to and including the last second in which one may join.
StarEvent::StarEvent(const Kind& kind)
    : TimedEvent({.order = kind.id, .ids = {kind.entry}, .length = kind.days * Clock::kDay,
                  .window = kind.days * Clock::kDay - kTooLate + 1,
                  .level = kFirstLevel, .duringIslandGuide = true, .mayBegin = [this] { return MayBegin(); },
                  .dialog = "OpenStarEvent", .farewell = true}),
      run(kind.key, WhenMissing::CreateEmpty, {kind.place, kind.member, "", WhenAbsent::Clear}),
      m_kind(kind) {}

// Their order in the calendar's list counts: one that is missing there keeps back those after it.
bool StarEvent::MayBegin() const {
    const GameData& game = GameData::Instance();
    // A run that waits to be settled still counts as current and holds back the next one.
    if (Current() || (game.isIsolaLandGuid && game.playInfo->playerLevel == kFirstLevel))
        return false;
    for (const Kind& kind : kKinds) {
        if (!Calendar::Find(kind.entry))
            return false;
        if (kind.id == m_kind.id)
            break;
    }
    return true;
}

// Its run

int64_t StarEvent::OpenTime() const {
    // The start is kept after Forget for HasPlayed, so the state decides here whether there is a
    // run.
    return run->actState == State::Running || run->actState == State::Complete ? run->startTime : 0;
}

void StarEvent::MoveStart(int64_t now) {
    run->startTime = now;
    run.Save();
}

bool StarEvent::HasPlayed(int64_t start) const { return run->actState == State::Over && run->startTime == start; }

// Its last level is celebrated first.
bool StarEvent::IsDone() const {
    constexpr int kFireworks = 2;
    // m_finished isn't saved: after a restart it is 0, and a complete run is done at once.
    return IsComplete() && Clock::Since(m_finished) >= kFireworks;
}

void StarEvent::Begin(int64_t start, const ActivityServerInfo&) {
    // A fresh record drops all progress of the run before.
    run = std::make_shared<BuildActStateInfo>();
    for (const Rec<BuildActInfo>& level : m_kind.levels())
        run->m_buildActList.push_back(std::make_shared<BuildActInfo>(*level));
    run->actId = m_kind.id;
    run->startTime = start;
    run->actState = State::Running;
    run.Save();
}

void StarEvent::Begun() {
    // Stars that still lie there belong to no run that counts them.
    BuildActOverItem::TakeAll();
    EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
    changed();
}

// One number for all five: it opens the track, or a gift that waits.
constexpr int kPopup = 9;
namespace {
enum Popup { Track, Gift, Begins };
}

static const bool s_popup = PopupQueue::AddOpener(kPopup, [](const DlgInfo& info) {
    StarEvent& event = StarEvent::Of(info.actId);
    // The gift may have been taken while this request stood in the queue.
    if (info.data == Gift)
        return event.WaitingGifts() > 0 ? DialogManager::Call("OpenStarGift", info.actId) : nullptr;
    // Who has opened it by its button knows it.
    return info.data == Begins && !event.IsNews() ? nullptr : event.Open();
});

static void Ask(Popup popup, int id, int64_t gone = PopupQueue::kDeed) {
    PopupQueue::AskFor({kPopup, popup, id}, gone);
}

void StarEvent::BoardStands() {
    // Adds nothing, but reaches levels whose need AfterLoad has lowered to what is already there.
    Add(0, View::ShownNow().Centre());
    if (IsComplete())
        return;
    if (m_kind.id == Build)
        BuildActOverItem::ShowAll();
    if (WaitingGifts() > 0)  // the player has left before they came
        Ask(Gift, m_kind.id, PopupQueue::kOver);
}

void StarEvent::ShowTrack() const { Ask(Track, m_kind.id); }

void StarEvent::ShowPopup() const {
    if (IsOver())
        Ask(Track, m_kind.id, PopupQueue::kOver);
    else
        Ask(Begins, m_kind.id, PopupQueue::News(OpenTime(), LeftTime()));
}

// Stars that still lie on the map were earned in time.
void StarEvent::Ending() {
    Add(m_kind.id == Build ? BuildActOverItem::TakeAll() : 0, View::ShownNow().Centre());
}

void StarEvent::PayRest() {
    Ending();  // what was built while its end waited to be seen
    std::vector<ItemReawrdInfo> rewards;
    // Unlike TakeGift, this doesn't touch the player's stamina: the gifts are gathered and handed
    // over with the rest.
    while (WaitingGifts() > 0) {
        rewards.push_back({ItemIds::kStamina, GiftOf(run->tiliPanel)});
        ++run->tiliPanel;
    }
    for (int level = 0; level < run->nowLevel; ++level)
        for (bool paid : {false, true})
            if (IsReady(level, paid)) {
                Claim(level, paid);
                rewards.push_back(RewardOf(level, paid));
            }
    if (rewards.empty())
        return;
    Rewards::Give(rewards);
}

void StarEvent::Forget() {
    // startTime stays as it is; together with Over it tells HasPlayed that this start was used.
    run->actState = State::Over;
    Changed();
    EventManager::dispatchEvent(EventType::SHOWSTARTEVENT);
}

// Stars

int StarEvent::Needed() const {
    return run->nowLevel < int(run->m_buildActList.size()) ? run->m_buildActList[size_t(run->nowLevel)]->needStar : 0;
}

int StarEvent::Missing() const { return std::max(0, Needed() - run->starNum); }

float StarEvent::Progress() const {
    int needed = Needed();
    return float(run->nowLevel) + (needed ? float(run->starNum) / float(needed) : 0);
}

// An update may ask for less than there is already: then none have to come.
void StarEvent::Add(int stars, Vec3 from) {
    // Such a call passes even with no stars, as the next level is already paid for.
    const bool reaches = Needed() && !Missing();
    if ((stars < 1 && !reaches) || run->actState != State::Running)
        return;
    run->starNum += stars;
    int before = run->nowLevel;
    // One call may reach several levels. With needs of 20 and 30, and 15 stars there, 40 more make
    // 55: two levels are reached and 5 stars stay.
    while (Reach()) {
    }
    Changed();
    if (stars > 0)
        Hooks::rewardFlies("buildActStar", from, stars);
    // Listeners hear of each level, after the new state is saved.
    for (int level = before; level < run->nowLevel; ++level)
        EventManager::dispatchEvent(EventType::BUILDACTIVELEVELUPEVENT, int(m_kind.id));
    // The last level has its own celebration in place of the stamina gift.
    if (run->nowLevel >= kLevels)
        Finished(from);
    else if (run->nowLevel > before)
        Ask(Gift, m_kind.id);
}

// What is over stays for the next level.
bool StarEvent::Reach() {
    // Needed is 0 past the last level, which also ends the loop in Add.
    if (!Needed() || Missing())
        return false;
    BuildActInfo& level = *run->m_buildActList[size_t(run->nowLevel)];
    run->starNum -= level.needStar;
    // Both rows become ready, with or without the pass; StateOf keeps the paid one locked until it
    // is bought, so a later purchase opens the levels already reached.
    level.state1 = level.state2 = 1;
    ++run->nowLevel;
    return true;
}

void StarEvent::Finished(Vec3 from) {
    constexpr size_t kTenth = 9;
    // The last level isn't among the WaitingGifts, so stamina is given here, as much as the tenth
    // level brings.
    std::vector<ItemReawrdInfo> rewards{{ItemIds::kStamina, run->m_buildActList[kTenth]->rewardTili},
                                        {ItemIds::kCoins, 50}, {ItemIds::kGems, 20}};
    // From here on Add turns stars away.
    run->actState = State::Complete;
    Changed();
    m_finished = Clock::Now();
    // The rewards are granted before they are shown flying.
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, from);
    if (auto canvas = Scene::Find("Canvas"))
        Layouts::Create("yanhua", canvas);
    Sounds::Play("firework");
    BuildActOverItem::TakeAll();
}

// Gifts and rewards

int StarEvent::WaitingGifts() const { return std::min(run->nowLevel, kLevels - 1) - run->tiliPanel; }

int StarEvent::GiftOf(int level) const { return run->m_buildActList.at(size_t(level))->rewardTili; }

void StarEvent::TakeGift() {
    if (WaitingGifts() < 1)
        return;
    auto& player = GameData::Instance().playInfo;
    player->tiLi += GiftOf(run->tiliPanel);
    player.Save();
    ++run->tiliPanel;
    run.Save();
}

ItemReawrdInfo StarEvent::RewardOf(int level, bool paid) const {
    const BuildActInfo& row = *run->m_buildActList.at(size_t(level));
    // A negative season stage is read as the first one.
    int stage = std::max(0, PlayerView::Now().seasonStage());
    auto inForce = [=](const std::string& column) { return ToInt(EntryAt(Split(column, ','), stage)); };
    ItemReawrdInfo own = paid ? ItemReawrdInfo{inForce(row.rewardItem2), inForce(row.rewardNum2)}
                              : ItemReawrdInfo{inForce(row.rewardItem1), inForce(row.rewardNum1)};
    // Replacements count levels from 1, the run from 0.
    return Replaced::Or({own}, m_kind.entry, level + 1, paid).front();
}

std::vector<NextGift> StarEvent::AllGifts() const {
    std::vector<NextGift> gifts;
    for (int level = 0; level < int(run->m_buildActList.size()); ++level)
        for (bool paid : {false, true})
            if (!paid || IsReady(level, true))
                gifts.push_back({{RewardOf(level, paid)}, StateOf(level, paid)});
    return gifts;
}

std::string StarEvent::Lead() const {
    // Names the level being worked on, and stays at 12 when all are reached.
    return Texts::Of(Texts::level) + ToText(std::min(run->nowLevel + 1, kLevels));
}

RewardCell::State StarEvent::StateOf(int level, bool paid) const {
    const BuildActInfo& row = *run->m_buildActList.at(size_t(level));
    return paid && !run->isbuyJQ ? RewardCell::Locked : RewardCell::State(paid ? row.state2 : row.state1);
}

bool StarEvent::AnyReady() const {
    for (int level = 0; level < run->nowLevel; ++level)
        if (IsReady(level, false) || IsReady(level, true))
            return true;
    return false;
}

void StarEvent::Changed() {
    // The red dot is worked out before saving and before the hooks, whose listeners read it.
    run->isRed = AnyReady();
    run.Save();
    changed();
    GiftTrack::changed();
}

void StarEvent::Claim(int level, bool paid) {
    // The state isn't checked here, so callers must make sure that the reward is ready, or it
    // would be handed out twice.
    BuildActInfo& row = *run->m_buildActList.at(size_t(level));
    (paid ? row.state2 : row.state1) = 2;
    Changed();
}

int StarEvent::LevelsToSell() const {
    // A run that ended unfinished sells no pass, even for levels that were reached.
    if (run->isbuyJQ || (IsOver() && !IsComplete()))
        return 0;
    // When LatePass has words for it, only the levels reached so far are for sale; otherwise the
    // whole track.
    return LatePass::Words(*this) ? run->nowLevel : int(run->m_buildActList.size());
}

void StarEvent::BuyPass() {
    run->isbuyJQ = 1;
    Changed();
    AdManager::GameBuryingPoint(m_kind.point);
}

// A level's gift is the same in all five, however many stars it takes there.
int StarEvent::PriceOfLevel() const {
    constexpr int kStarsForGem = 10;
    // One gem for ten missing stars, within limits: 250 missing cost 25, 40 cost the least, 10,
    // and 5000 the most, 350.
    return std::clamp(Missing() / kStarsForGem, 10, 350);
}

void StarEvent::FinishLevel() {
    // This brings the stars up to the need exactly, so Reach succeeds and none are left over. With
    // no level left, both do nothing.
    run->starNum += Missing();
    Reach();
    Changed();
}

// Fits a loaded run to the present table: its length, needs and gifts first, then the counters
// that depend on them.
void BuildActStateInfo::AfterLoad() {
    constexpr size_t kOnce = 10;
    if (actState == Never)
        return;
    const auto& levels = StarEvent::Of(actId).GetKind().levels();
    // The tenth was the last level then; its stamina is taken from the table before more levels
    // are added behind it.
    if (m_buildActList.size() == kOnce)
        m_buildActList.back()->rewardTili = levels.at(kOnce - 1)->rewardTili;
    for (size_t level = m_buildActList.size(); level < levels.size(); ++level)
        m_buildActList.push_back(std::make_shared<BuildActInfo>(*levels[level]));
    // Cuts a run that has more levels than the table.
    m_buildActList.resize(levels.size());
    for (size_t level = 0; level < levels.size(); ++level)
        if (int now = levels[level]->needStar, &need = m_buildActList[level]->needStar; now > 0)
            need = need > 0 ? std::min(need, now) : now;  // it may have begun while nobody could read what it needs
    constexpr int kMost = 100000;  // stars or stamina
    for (const auto& level : m_buildActList) {
        for (int* number : {&level->needStar, &level->rewardTili})
            *number = std::clamp(*number, 0, kMost);
        for (int* state : {&level->state1, &level->state2})
            *state = std::clamp(*state, int(RewardCell::Waiting), int(RewardCell::Taken));
    }
    // nowLevel comes first, because it is the upper bound for the gifts taken.
    nowLevel = std::clamp(nowLevel, 0, int(levels.size()));
    tiliPanel = std::clamp(tiliPanel, 0, nowLevel);
}
