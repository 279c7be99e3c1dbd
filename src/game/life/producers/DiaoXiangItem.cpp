/*
 * Runs a statue on the map: it swallows parts until it can be built, is built by a worker, then
 * brings forth animals and goods, and rests, while food earns it stars. The state lives in m_info,
 * a record shared with StatueModel; ShowState draws the statue from it, so it has to be called
 * after a change. Tapped picks the answer to a tap by that state, and WorkOver does the same when
 * a clock runs out. After a rest, CdComplete may lead the player back to the statue to collect
 * again.
 */
#include "game/life/producers/DiaoXiangItem.h"

#include <algorithm>
#include <functional>
#include <set>

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Rest.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/CollectUI.h"
#include "game/board/Feast.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/DxUpgrade.h"
#include "game/life/producers/GetRedAnimalDlg.h"
#include "game/life/producers/HowtoUngradeDlg.h"
#include "game/life/producers/StatueDlg.h"
#include "game/life/producers/StatueUpGradeDialog.h"
#include "game/ui/AnimalCell.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SawEnough.h"
#include "game/ui/UITipsManager.h"

COMPONENT(DiaoXiangItem, ProducerItem);

static const bool s_class = ItemCreateManager::items.OfKind(ItemInfo::Statue, Use<DiaoXiangItem>);

using State = StatueStateInfo;

// True when the statue isn't on the map and the player has been told so; the caller can stop
// there.
bool DiaoXiangItem::TellOfClouds(const std::string& statueId) {
    constexpr int kUnderClouds = 99060;
    if (ItemCreateManager::Instance()->GetItemByItemId(statueId))
        return false;
    UITipsManager::ShowUiTips(Texts::Of(kUnderClouds), Tone::Locked);
    return true;
}

static StatueModel& Statues() { return StatueModel::Instance(); }
static std::string Icon(const std::string& itemId) { return ItemRows::IconOf(itemId); }

void DiaoXiangItem::OnCreate() {
    EventManager::addEventListener(EventType::UPDATESTATUEPRENUM, {this, &DiaoXiangItem::OnPartsChanged});
}

void DiaoXiangItem::OnPartsChanged(const EventData& event) {
    // The event goes to all statues, so each looks whether the record is its own. Data of another
    // type gives null and is passed over.
    if (auto* statue = event.data.If<Rec<State>>(); statue && *statue == m_info)
        ShowState();
}

void DiaoXiangItem::Follow() {
    if (!m_info)
        m_info = Statues().GetStateInfoByType(m_tileInfo->itemId);
}

// The finest animal is seen first.
static std::vector<std::string> ReadyAt(const StatueStateInfo& statue) {
    std::vector<std::string> goods = statue.animalList;
    // Ids are compared as text, the greatest first, which agrees with their numbers as long as
    // they are equally long. The rewards follow in reverse order.
    std::ranges::sort(goods, std::greater());
    goods.insert(goods.end(), statue.rewardList.rbegin(), statue.rewardList.rend());
    return goods;
}

void DiaoXiangItem::ShowState() {
    // Everything that belongs to a single state is cleared first, since the cases below show their
    // own things but don't hide those of the others.
    ShowMarks();
    Shape().HideParts();
    Shape().HideBubble();
    Shape().ShowStars(m_info->Built() ? std::min(m_info->curStar, State::kMostStars) : 0);
    switch (m_info->state) {
    case State::NOOPEN:
    case State::WAITOPEN:
        return ShowCollecting();
    case State::WAITCREATE:
        Shape().Show(Stage::Waiting);
        Shape().ShowParts(m_info->preItemId, State::kParts, 0);
        return Shape().ShowBuilder(WhoComes());
    case State::INCREATE:
        Shape().Show(Stage::Building);
        return ShowClock();
    case State::INREWARD:
        // The goods are in the record as soon as Produce has run. While the statue is still at it
        // they aren't shown yet, and Tapped doesn't hand them out either.
        if (AtIt())
            return;
        Shape().Show(Stage::Ready);
        return Shape().ShowGoods(ReadyAt(*m_info));
    case State::INCD:
        Shape().Show(Stage::Working);
        return ShowRest("prop/gift");
    default:
        Shape().Show(Stage::Working);
        Shape().ShowWish(Icon(ItemIds::stamina), CostText());
    }
}

bool DiaoXiangItem::TakesStamina() const { return m_info->state == State::CREATECOMPLETE && Statues().CostOf(*m_info) > 0; }

std::string DiaoXiangItem::CostText() const {
    int cost = Statues().CostOf(*m_info);
    return cost > 0 ? ToText(cost) : Texts::Of(Texts::free);
}

void DiaoXiangItem::ShowCollecting() {
    Shape().Show(Stage::Dreaming);
    Shape().ShowParts(m_info->preItemId, m_info->curItemNum, m_info->preItemNum);
    if (!m_tileInfo->limit)
        Shape().ShowWish(Icon(m_info->preItemId), ToText(m_info->curItemNum) + "/" + ToText(State::kParts));
}

int DiaoXiangItem::TapHint() const {
    if (m_tileInfo->limit)
        return BaseItem::TapHint();
    switch (m_info->state) {
    case State::WAITCREATE: return Texts::sendWorker;
    case State::INCREATE: return Texts::workerIsBusy;
    case State::CREATECOMPLETE:
    case State::INREWARD: return Texts::tapToCollect;
    default: return 0;
    }
}

void DiaoXiangItem::Tapped() {
    switch (m_info->state) {
    case State::WAITCREATE: return ShowBuildPanel();
    case State::INCREATE: return ClickClock();
    case State::CREATECOMPLETE: return ShowCaiJi();
    case State::INREWARD: return AtIt() ? void() : Harvest();
    case State::INCD: return ShowUpgrade();
    default: StatueDlg::Explain(*m_itemInfo);
    }
}

// Food

// Small stars are brought to it too, and have to grow first.
static bool IsSmallStar(const ItemInfo& food) {
    static const std::set<std::string> kSmallStars{"2011", "2012", "2013"};
    return kSmallStars.contains(food.itemId);
}

// Before it is built it takes nothing but its part, and that just in WAITOPEN. Afterwards it takes
// other statues, the star treat and small stars; the last are wanted here so that Swallow can say
// why they won't do.
bool DiaoXiangItem::Wants(const ItemInfo& food) const {
    if (!m_info->Built())
        return m_info->state == State::WAITOPEN && food.itemId == m_info->preItemId;
    return food.itemType == m_itemInfo->itemType || food.itemId == ItemIds::starTreat || IsSmallStar(food);
}

bool DiaoXiangItem::Swallow(BaseMoveCtl& item) {
    constexpr int kOnlyTheFinest = 253;
    const ItemInfo& food = *item.Info();
    if (!m_info->Built())
        return TakePart(item);
    if (IsSmallStar(food))
        Hooks::showTip(kOnlyTheFinest);
    // Wants says yes to small stars, so they have to be turned away here once more. On false the
    // item isn't taken away.
    if (IsSmallStar(food) || !Wants(food))
        return false;
    // The tip doesn't stop the meal: with all its stars the statue still eats the treat.
    if (food.itemId == ItemIds::starTreat && m_info->curStar >= State::kMostStars)
        Hooks::showTip(HowtoUngradeDlg::kAllStarsShine);
    Eat(food);
    TakeAway(item);
    return true;
}

bool DiaoXiangItem::TakePart(BaseMoveCtl& item) {
    // AddPart may refuse too, so the item is taken away only after it has agreed.
    if (!Wants(*item.Info()) || !Statues().AddPart(m_info))
        return false;
    TakeAway(item);
    Statues().UpdateAllPreItem();
    ShowState();
    // That was the last part, so the question for a builder follows at once.
    if (m_info->state == State::WAITCREATE)
        ShowBuildPanel();
    return true;
}

void DiaoXiangItem::Eat(const ItemInfo& food) {
    bool newStar = Statues().Feed(m_info, food.itemId);
    ShowAddItem(ItemIds::experience, food.eatExp);
    if (!newStar)
        return;
    Shape().ShowStars(m_info->curStar);
    DxUpgrade::Show(m_info->itemId, m_info->curStar);
}

// Building

void DiaoXiangItem::WorkStopped() {
    // Back to where a builder can be sent again. The state is changed before ShowState draws it;
    // the parts stay in the statue.
    m_info->state = State::WAITCREATE;
    Save();
    FreeWorker();
    EndClock();
    ShowState();
}

void DiaoXiangItem::WorkOver() {
    // Building and resting share one clock, and the state tells which of them has ended. In other
    // states nothing happens.
    if (m_info->state == State::INCREATE)
        BuildComplete();
    else if (m_info->state == State::INCD)
        CdComplete();
}

void DiaoXiangItem::BuildComplete() {
    const FlyingReward::Later later(kFeast);
    Statues().Complete(m_info);
    FreeWorker();
    EndClock();
    GameData::Instance().updateTuJianReward(m_itemInfo->itemId, 1, Owner().Position());
    Sounds::Play("time_get");
    built(*this, m_itemInfo->needTime);
    ShowState();
    Celebrate(*this);
}

// Presents

void DiaoXiangItem::ShowCaiJi() {
    Object* panel = ItemPanel::Toggle("StatueCollectUI", &Owner());
    if (!panel)
        return;
    // The second animal shows before it can come.
    const StatueInfo& now = *m_info->Row();
    // The animal is taken from the row of the last star, as today's row may not name it yet, but
    // the number beside it is today's.
    Rec<StatueInfo> later = ProducerRows::GetStatueInfoByStar(now.statueType, State::kMostStars);
    AnimalCell::Show(*panel->Find("view/animals/first"), now.animalId, now.dropAniamlNum);
    AnimalCell::Show(*panel->Find("view/animals/second"), later->animalId2, now.dropAnimalNum2);
    const bool isFree = Statues().CostOf(*m_info) == 0;
    panel->Find("view/collbtn/row/icon")->SetActive(!isFree);
    panel->At<Label>("view/collbtn/row/text").SetText(CostText());
    auto question = panel->Get<CollectUI>();
    question->collectCallBack = [this] { ClickCaiJi(); };
    // The id is copied, so the help doesn't depend on the statue still being there.
    question->OfferHelp([id = m_info->itemId] { HowtoUngradeDlg::Explain(id, HowtoUngradeDlg::OnTheMap); });
}

void DiaoXiangItem::ClickCaiJi() {
    // Asked before Produce, which changes the record that the cost is worked out from.
    int cost = Statues().CostOf(*m_info);
    if (!Statues().Produce(m_info))
        return;
    // Reached only when Produce has worked; otherwise the panel stays open.
    DestroyPanel();
    StaminaSpent(cost);
    Hooks::weeklyTask(5, 1);
    Hooks::dailyTask(16, 1);
    PlayEffect("ItemStars");
    Sounds::Play("build_main");
    BringForth({1.03f, 1.05f, 1}, 2.68f);
}

void DiaoXiangItem::Harvest() {
    SendAnimals();
    // When Place returns false, the statue isn't counted as harvested: it stays in INREWARD, and
    // the next tap comes here again. The animals have left their list by then, so they aren't sent
    // twice.
    if (!Place(m_info->rewardList))
        return ShowState();
    int exp = Statues().Harvested(m_info);
    Hooks::rewardFlies(ItemIds::experience, Owner().Position(), exp);
    ShowAddItem(ItemIds::experience, exp);
    Hooks::mainTask(14, m_info->itemId);
    ShowState();
}

void DiaoXiangItem::SendAnimals() {
    // The list is emptied and put down for saving before the first animal leaves, so that neither
    // another tap nor a new start gives them again.
    std::vector<std::string> animals = std::exchange(m_info->animalList, {});
    if (animals.empty())
        return;
    Save();
    // All of them are in the zoo before the first dialog opens.
    for (const std::string& id : animals)
        Hooks::toZoo(id, 1);
    for (const std::string& id : animals) {
        ShowAddItem(id, 1);
        GetRedAnimalDlg::Show(id);
    }
}

// Rest

static TaskRef s_leads;  // to one of several that have rested meanwhile, or to the one that was paid for

void DiaoXiangItem::CdComplete(bool isPaid) {
    Statues().Rested(m_info);
    ShowState();
    // One lead serves all statues. A paid rest breaks off the one that is running, while an unpaid
    // one gives way to it below.
    if (isPaid)
        s_leads.Stop();
    // The queue is used just to wait for a turn: null is returned, as no dialog is opened here.
    // The statue may have gone by then, hence the Ref.
    PopupQueue::OpenDiaogByName(isPaid ? "paidStatue" : "restedStatue", 1, [=, self = Ref<DiaoXiangItem>(this)] {
        if (self && !s_leads.Running())
            s_leads = self->Start(self->LeadHere(isPaid || PlayedFor() == 0));
        return nullptr;
    });
}

// The map stays below a hand that plays: unless the player has just come, or has paid, one that is out of sight waits for a rest, and
// one in sight asks where it stands, if there is room. Whoever turns to something else meanwhile isn't asked.
Task DiaoXiangItem::LeadHere(bool atOnce) {
    constexpr double kRest = 5;  // by then another one has brought forth what its player waits for
    constexpr float kCameraComes = 0.6f, kMiddle = 1.7f;  // of the statue with its question
    auto gives = [this] { return m_info->state == State::CREATECOMPLETE; };
    auto rest = [] { return FingersRestFor() >= kRest && !PopupQueue::MapCovered() && !PopupQueue::isBusy(); };
    // Decided once, before any waiting. With fingers still for 2 seconds and the statue in sight,
    // it's true and the question comes without moving the map; after 6 seconds it's false and the
    // camera may move.
    const bool mapStays = !atOnce && FingersRestFor() < kRest && View::Shows(Owner().Position());
    // The wait also ends when the statue has nothing to give any more. Otherwise this task would
    // go on running and hold up the leads to other statues.
    if (!atOnce && !mapStays)
        co_await Until([=] { return !gives() || rest(); });
    // Things may have changed during the wait: the statue was used, an item is selected or a panel
    // is open.
    if (!gives() || GameData::Instance().SelectItemInfo || Scene::Find<ItemPanel>())
        co_return;
    LookOn(kCameraComes);
    if (!mapStays)
        EventManager::dispatchEvent(EventType::MOVECAMERA, Owner().Position() + Vec3(0, kMiddle));
    co_await Seconds(kCameraComes);
    // A rest shorter than the time just waited means that the player has touched the screen
    // meanwhile, so the question is dropped.
    if (FingersRestFor() < kCameraComes || !gives())
        co_return;
    ShowCaiJi();
    if (auto question = Scene::Find<ItemPanel>())
        question->mapStays = mapStays;
}

bool DiaoXiangItem::TakesRedWorker() const {
    constexpr int kLastHour = 3600;
    // While it rests, a red worker is taken only in the last hour: with 3599 seconds left, but not
    // with 3600.
    return m_info->state == State::INCREATE || (m_info->state == State::INCD && Work().Left() < kLastHour);
}

void DiaoXiangItem::ShowUpgrade() {
    m_upgrade = DialogManager::Open<StatueUpGradeDialog>("DialogStatueReward");
    if (!m_upgrade)
        return;
    m_upgrade->UpdateState(m_info);
    // The job is copied into the callback, so the paid rest is cut short even if the statue's
    // object has gone. Only what has to be shown on the map needs self.
    m_upgrade->callBackClickEvent = [self = Ref<DiaoXiangItem>(this), work = Work()] {
        work.Hurry(work.Left());
        if (self)
            self->EndRest(), self->CdComplete(true);
    };
    // Here nothing happens when the statue has gone, as the worker is used through it.
    m_upgrade->callBackClickRedEvent = [self = Ref<DiaoXiangItem>(this)] {
        if (self)
            self->UseRedWorker(GameData::Instance().playInfoCtl.GetRedWorkLongTime());
    };
}
