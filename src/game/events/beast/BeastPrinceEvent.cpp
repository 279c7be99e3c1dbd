#include "game/events/beast/BeastPrinceEvent.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/core/GameModelManager.h"
#include "game/core/HeadModel.h"
#include "game/core/Models.h"
#include "game/core/Seasons.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GetHeadPanel.h"
#include "game/ui/PopupQueue.h"

constexpr int64_t kDay = 86400;

namespace {
struct BeastFirstStateInfo {
    enum Type { Track = 1, Further = 2 };  // the latter come one by one, when the track is done

    int id = 0;
    int type = Track;
    int needJf = 0;
    std::vector<std::string> rewardList;  // for each stage of the season
    RECORD(BeastFirstStateInfo, id, type, needJf, rewardList);
};

struct BeastExchangeTaskInfo {
    int id = 0;
    std::string needItem, reward;  // alternatives, side by side
    RECORD(BeastExchangeTaskInfo, id, needItem, reward);
};
}
static Table<BeastFirstStateInfo> s_gifts("beastFirstStateInfos", "acitivtyExcel");
static Table<TrailStep> s_steps("beastSecondStateInfos", "acitivtyExcel");
static Table<BeastExchangeTaskInfo> s_wishes("beastExchangeTaskInfos", "acitivtyExcel");

static const bool s_model = Models::Add<BeastPrinceEvent>(43);
// He thanks whoever has freed him with presents for some days.
static const bool s_class = ItemCreateManager::items.OfIds({BeastPrinceEvent::kPrince}, Use<HourLimitItem>);

BeastPrinceEvent& BeastPrinceEvent::Instance() {
    static BeastPrinceEvent event;
    return event;
}

constexpr const char* kGuide = "beastGuide";
BeastPrinceEvent::GuideStep BeastPrinceEvent::Guide() { return GuideStep(Store::Int(kGuide)); }
void BeastPrinceEvent::SetGuide(GuideStep step) { Store::SetInt(kGuide, step); }

constexpr int kHelpPopup = 4001, kMaskPopup = 4002, kPrincePopup = 4003;

static void Ask(int popup, int data) {
    if (auto* queue = Scene::Find<PopupQueue>())
        queue->AddDlgToList({popup, data});
}
static void Ask(int popup) { Ask(popup, popup); }

static bool IsHis(const ItemInfo& info) { return info.itemType == "71" || info.itemType == "72"; }

static bool HandInLamps(BaseItem& tapped) {
    BeastPrinceEvent& event = BeastPrinceEvent::Instance();
    if (!event.IsOpen())
        return false;
    tapped.Board().CollectAll(
        &tapped.Owner(), tapped.Board().GetItemListByItemId(BeastPrinceEvent::kLamp),
        [&](const ItemInfo&, Vec3) { event.AddTickets(1); },
        [](const ItemInfo& info, Vec3 from) { Hooks::rewardFlies(info.itemId, from, 1); });
    if (BeastPrinceEvent::Guide() == BeastPrinceEvent::LightFound) {
        BeastPrinceEvent::SetGuide(BeastPrinceEvent::LightTaken);
        Ask(kMaskPopup, BeastPrinceEvent::LightTaken);
    }
    return true;
}

// The camera is there before anything else is darkened.
static void PointAtFirst(Object* light) {
    constexpr float kOnTheWay = 1;
    if (BeastPrinceEvent::Guide() != BeastPrinceEvent::NoLight)
        return;
    BeastPrinceEvent::SetGuide(BeastPrinceEvent::LightFound);
    EventItems::LeadTo(light);
    After(light, kOnTheWay, [] { Ask(kMaskPopup, BeastPrinceEvent::LightFound); });
}

// Houses that burn need everybody.
static bool MayBegin() {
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
    // Roses and lights are of no more use when the castle is lit, or the prince has gone.
    ItemCreateManager::changeRules["72"] = [this](const ItemInfo& info) {
        Rec<ItemChangeInfo> change = IsOpen() && !IsTrailDone() ? nullptr : GameModelManager::Instance().GetChangeInfo(info.itemId);
        return change ? change->nItemId : info.itemId;
    };
    ItemCreateManager::arrived.Add(35, [this](const ItemInfo& info, Object* item) {
        if (!IsHis(info) || !IsOpen())
            return;
        Came(info, *item);
        UpdateTaskComplete();
        if (info.itemId != kLamp)
            return;
        IsNew(&BeastPrinceData::exchangIsOpen);
        PointAtFirst(item);
    });
    BaseItem::marks.Add(35, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (IsOpen() && item.Info()->itemId == ToText(run->taskNeeedId))
            pictures.push_back("beast/wanted");
    });
}

// After the last row of the table its gift comes again and again.
std::vector<GiftTrack::Gift> BeastPrinceEvent::Gifts() const {
    constexpr int kAgain = 600;
    std::vector<Gift> gifts;
    for (const auto& row : s_gifts.Rows()) {
        if (row->type == BeastFirstStateInfo::Further && gifts.back().needed > Points())
            break;
        gifts.push_back({row->needJf, ParseRewards(ForSeason(row->rewardList))});
    }
    while (gifts.back().needed <= Points())
        gifts.push_back({gifts.back().needed + kAgain, gifts.back().rewards});
    return gifts;
}

bool BeastPrinceEvent::HasReward() const { return HasRun() && (AnyReady() || CanStep() || (IsOpen() && Held() > 0)); }

void BeastPrinceEvent::Prepare(const ActivityServerInfo&) {
    constexpr int kLuckyChest = 2140;
    run->finalyRewardId = HeadModel::Instance().IsHasKuang(kFrame) ? Seasons::Chest(kLuckyChest) : kFrame;
    FreshBeastExchangeTask();
}

void BeastPrinceEvent::Begun() {
    FindSource();
    Ask(kHelpPopup);
}

// Merged, dropped or swapped: whatever comes onto the map counts.
void BeastPrinceEvent::Came(const ItemInfo& info, Object& item) {
    if (info.eatExp > 0) {
        Hooks::rewardFlies("beastprinceicon", item.Position(), info.eatExp);
        AddPoints(info.eatExp);
    }
    if (info.itemId != kPrince || std::exchange(run->princeComplete, true))
        return;
    run.Save();
    Layouts::Create("yanhua", item.Parent())->SetPosition(item.Position() + Vec3(0, 2));
    Ask(kPrincePopup);
}

// The way through the castle

void BeastPrinceEvent::FindSource() const { EventItems::Place(kCastle); }

std::vector<Rec<TrailStep>> BeastPrinceEvent::Steps() const { return s_steps.Rows(); }

// Who reaches the end gets a frame for the avatar, or a chest of the season instead of a second one.
std::vector<ItemReawrdInfo> BeastPrinceEvent::Arrive() {
    if (auto* board = ItemCreateManager::Instance())
        board->ChangeItemByType("72");
    if (run->finalyRewardId != kFrame)
        return {{run->finalyRewardId, 1}};
    HeadModel::Instance().AddHeadKuangToList(kFrame);
    if (auto* panel = DialogManager::Open<GetHeadPanel>("GetHeadPanel"))
        panel->OpenPanel(kFrame);
    return {};
}

std::string BeastPrinceEvent::GoalPicture() const {
    return run->finalyRewardId == kFrame ? "UIIcon/" + HeadModel::Instance().GetHeadKuangInfoById(kFrame)->pic
                                         : GameModelManager::Instance().IconOf(ToText(run->finalyRewardId));
}

// His wishes

// The last one comes again and again.
void BeastPrinceEvent::FreshBeastExchangeTask() {
    const auto& rows = s_wishes.Rows();
    const auto& row = *rows[size_t(std::clamp(run->tasknum++, 0, int(rows.size()) - 1))];
    auto items = Split(row.needItem, ','), rewards = Split(row.reward, ',');
    size_t drawn = size_t(Random::Range(0, int(items.size())));
    run->taskNeeedId = ToInt(items[drawn]);
    run->taskExchangeId = ToInt(rewards.at(drawn));
    run->taskopen = false;
}

int BeastPrinceEvent::Held() const {
    auto* board = ItemCreateManager::Instance();
    return board ? int(board->GetItemListByItemId(ToText(run->taskNeeedId)).size()) : 0;
}

bool BeastPrinceEvent::IsNew(bool BeastPrinceData::*seen) {
    if (std::exchange((*run).*seen, true))
        return false;
    run.Save();
    return true;
}

// The dialog comes by itself when a wish can be fulfilled, once for each.
void BeastPrinceEvent::UpdateTaskComplete() {
    changed();
    if (run->taskopen || Held() < 1)
        return;
    run->taskopen = true;
    run.Save();
    ShowPopup();
}

// Of several the one goes that everybody sees fly the farthest.
bool BeastPrinceEvent::Swap() {
    auto* board = ItemCreateManager::Instance();
    if (!IsOpen() || Held() < 1)
        return false;
    const std::string wish = ToText(run->taskNeeedId);
    Object* him = board->Owner().Find("beastprince");
    Object* given = std::ranges::max(board->GetItemListByItemId(wish), {}, [at = him ? him->Position() : Vec3()](Object* item) {
        return (item->Position() - at).Length();
    });
    const Vec3 from = given->Position();
    const std::string cell = given->Get<BaseItem>()->Tile()->localPos;
    given->Send("DestroyItem");
    Object* gift = board->CreateItemByIdLocal(ToText(run->taskExchangeId), cell);
    FreshBeastExchangeTask();
    SaveTrack();
    swapped(wish, from, gift);
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}
